#include "DetachedObject.h"

#include <algorithm>

#include "HostNodes.h"
#include "smartparts/GOGenericObject.h"

HeldAttachments::HeldAttachments(PRJEntity& holder) {
  for (const auto& [kind, face, entity] : holder.attachments().getOwn()) {
    all_.push_back({kind, face, entity->getSerial()});
    holder.attachments().detach(kind, face);
  }
}

void HeldAttachments::attachAgain(PRJEntity& holder, const Project& project) const {
  for (const auto& [kind, face, serial] : all_) {
    PRJEntity* entity = project.attributeLibrary.find(serial);
    if (!entity) entity = project.groups.find(serial);
    if (entity) holder.attachments().attach(entity, kind, face);
  }
}

DetachedObject::DetachedObject(std::unique_ptr<PRJTransfObj> object) : object_(std::move(object)) {
  const std::vector<PRJTransfObj*> all = withContent(*object_);
  for (std::size_t holder = 0; holder < all.size(); ++holder) {
    PRJTransfObj& one = *all[holder];
    if (HeldAttachments held(one); !held.empty()) attachments_.emplace_back(holder, std::move(held));
    one.grid = {.level = one.grid.level};
    // Its primitives know the attributes, which may be deleted meanwhile.
    if (auto* const part = dynamic_cast<GOGenericObject*>(&one)) part->deletePrimitives();
  }
}

DetachedObject DetachedObject::clone() const {
  DetachedObject copy;
  copy.object_ = object_->clone();
  copy.attachments_ = attachments_;
  return copy;
}

PRJTransfObj& DetachedObject::insertInto(PRJComposite& parent, std::size_t row, const Project& project) {
  const std::vector<PRJTransfObj*> all = withContent(*object_);
  for (const auto& [holder, held] : std::exchange(attachments_, {})) held.attachAgain(*all[holder], project);
  return insertAtRow(parent, row, std::move(object_));
}

PRJTransfObj& insertAtRow(PRJComposite& parent, std::size_t row, std::unique_ptr<PRJTransfObj> object) {
  const std::size_t before = std::min(row, parent.userChildren().size());
  return *parent.insertChildAfter(parent.findChildByPosition(static_cast<uint32_t>(before)), std::move(object));
}
