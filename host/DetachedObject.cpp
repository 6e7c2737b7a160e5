/*
 * Keeps an object outside the model, with its attachments noted by serial instead of by pointer.
 * The constructor takes the attachments off the object and its content, and insertInto looks the
 * serials up in the project and attaches them again before the object goes in. Both number the
 * holders by the walk of holdersIn, so the content must not change in between.
 */
#include "DetachedObject.h"

#include <algorithm>
#include <iterator>

#include "HostNodes.h"
#include "smartparts/GOFan.h"

std::vector<PRJEntity*> attachmentHoldersOf(PRJTransfObj& object) {
  auto* const fan = dynamic_cast<GOFan*>(&object);
  if (fan && fan->getFanAttribute()) return {fan, fan->getFanAttribute()};
  return {&object};
}

namespace {

std::vector<PRJEntity*> holdersIn(PRJTransfObj& object) {
  std::vector<PRJEntity*> holders;
  for (PRJTransfObj* const one : withContent(object))
    std::ranges::copy(attachmentHoldersOf(*one), std::back_inserter(holders));
  return holders;
}

}  // namespace

HeldAttachments::HeldAttachments(PRJEntity& holder) {
  for (const auto& [kind, face, entity] : holder.attachments().getOwn()) {
    all_.push_back({kind, face, entity->getSerial()});
    holder.attachments().detach(kind, face);
  }
}

void HeldAttachments::attachAgain(PRJEntity& holder, const Project& project) const {
  for (const auto& [kind, face, serial] : all_) {
    // Groups are searched only where no attribute has the serial. What neither knows any more is
    // passed over, and the object comes back without it.
    PRJEntity* entity = project.attributeLibrary.find(serial);
    if (!entity) entity = project.groups.find(serial);
    if (entity) holder.attachments().attach(entity, kind, face);
  }
}

DetachedObject::DetachedObject(std::unique_ptr<PRJTransfObj> object) : object_(std::move(object)) {
  const std::vector<PRJEntity*> holders = holdersIn(*object_);
  // The index counts all holders, also those without attachments, because insertInto looks it up
  // in the full list.
  for (std::size_t i = 0; i < holders.size(); ++i) {
    if (HeldAttachments held(*holders[i]); !held.empty()) attachments_.emplace_back(i, std::move(held));
  }
  for (PRJTransfObj* const one : withContent(*object_)) {
    one->grid = {.level = one->grid.level};
    // Its primitives know the attributes, which may be deleted meanwhile.
    if (auto* const part = dynamic_cast<GOGenericObject*>(one)) part->deletePrimitives();
  }
}

DetachedObject DetachedObject::clone() const {
  DetachedObject copy;
  copy.object_ = object_->clone();
  copy.attachments_ = attachments_;
  return copy;
}

PRJTransfObj& DetachedObject::insertInto(PRJComposite& parent, std::size_t row, const Project& project) {
  const std::vector<PRJEntity*> holders = holdersIn(*object_);
  // Leaves no attachments behind, and the next line gives the object away, so this works once.
  for (const auto& [holder, held] : std::exchange(attachments_, {})) held.attachAgain(*holders[holder], project);
  return insertAtRow(parent, row, std::move(object_));
}

PRJTransfObj& insertAtRow(PRJComposite& parent, std::size_t row, std::unique_ptr<PRJTransfObj> object) {
  // A row past the end is cut: row 7 among 3 children becomes 3.
  const std::size_t before = std::min(row, parent.userChildren().size());
  return *parent.insertChildAfter(parent.findChildByPosition(static_cast<uint32_t>(before)), std::move(object));
}
