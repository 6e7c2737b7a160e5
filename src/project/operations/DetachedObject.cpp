/*
 * Takes an object out of the reach of the project's attributes and groups and later connects it
 * again. The constructor walks the object with its content, replaces each link to the library or
 * the groups by a number, and clears the grid state; release walks it again and looks the numbers
 * up. Between the two, attributes can be deleted freely. Holders are remembered by their place in
 * that walk, so the content must keep its order until release.
 */
#include "project/operations/DetachedObject.h"

#include <algorithm>
#include <iterator>

#include "model/GeometrySearch.h"
#include "smartparts/electronics/SmartAssembly.h"

namespace {

// The position in this list is the only key to a holder, which is why the constructor and release
// both build it here.
std::vector<PRJEntity*> holdersIn(PRJTransfObj& object) {
  std::vector<PRJEntity*> holders;
  for (PRJTransfObj* const one : withContent(object))
    std::ranges::copy(attachmentHoldersOf(*one), std::back_inserter(holders));
  return holders;
}

// Library first, then groups. Callers that compare the result with a pointer learn whether the
// project owns that very entity, not just one with its serial.
PRJEntity* findIn(const Project& project, const ZYNSerial& serial) {
  PRJEntity* const attribute = project.attributeLibrary.find(serial);
  return attribute ? attribute : project.groups.find(serial);
}

}  // namespace

PRJEntity* findThing(const Project& project, unsigned number) {
  return findIn(project, project.objects.serialOf(number));
}

HeldAttachments::HeldAttachments(PRJEntity& holder, const Project& project) {
  for (const auto& [kind, face, entity] : holder.attachments().getOwn()) {
    // An attribute kept by a smart assembly is not the one found in the project, so it stays
    // attached.
    if (findIn(project, entity->getSerial()) != entity) continue;
    all_.push_back({kind, face, project.objects.numberOf(entity->getSerial()), entity->getName()});
    holder.attachments().detach(kind, face);
  }
  bool hasAny = false;
  // Notes one number for every use visited, also for those that are kept. With a library attribute
  // of number 7, an empty use and one kept by an assembly, the list is 7, 0, 0.
  holder.replaceUses([&](PRJEntity* used) {
    const bool isHeld = used && findIn(project, used->getSerial()) == used;
    uses_.push_back(isHeld ? project.objects.numberOf(used->getSerial()) : 0);
    hasAny |= isHeld;
    return isHeld ? nullptr : used;
  });
  // Only zeros would mean nothing to restore; clearing them lets empty() tell so.
  if (!hasAny) uses_.clear();
}

void HeldAttachments::attachAgain(PRJEntity& holder, const Project& project, std::vector<LostAttachment>* lost) const {
  for (const auto& [kind, face, number, name] : all_) {
    if (PRJEntity* const entity = findThing(project, number)) {
      holder.attachments().attach(entity, kind, face);
    } else if (lost) {
      lost->push_back({&holder, kind, face, name});
    }
  }
  if (uses_.empty()) return;
  // Steps through the numbers in parallel with the uses, so replaceUses has to visit them in the
  // same order and number as before. One that is gone becomes null and is not listed among the
  // lost.
  holder.replaceUses([&, next = uses_.begin()](PRJEntity* used) mutable {
    const unsigned number = *next++;
    return number == 0 ? used : findThing(project, number);
  });
}

DetachedObject::DetachedObject(std::unique_ptr<PRJTransfObj> object, const Project& project)
    : object_(std::move(object)) {
  const std::vector<PRJEntity*> holders = holdersIn(*object_);
  for (std::size_t i = 0; i < holders.size(); ++i) {
    if (HeldAttachments held(*holders[i], project); !held.empty()) attachments_.emplace_back(i, std::move(held));
  }
  for (PRJTransfObj* const one : withContent(*object_)) {
    one->leaveGrid();
    // Everything about the grid falls back to its defaults except the level.
    one->grid = {.level = one->grid.level};
    // Its primitives know the attributes, which may be deleted meanwhile.
    if (auto* const part = dynamic_cast<GOGenericObject*>(one)) part->deletePrimitives();
  }
}

DetachedObject DetachedObject::clone() const {
  DetachedObject copy;
  copy.object_ = object_->clone();
  // The places stay valid because they count holders in the walk and do not point at them; the
  // copy must have its content in the same order.
  copy.attachments_ = attachments_;
  return copy;
}

std::unique_ptr<PRJTransfObj> DetachedObject::release(const Project& project, std::vector<LostAttachment>* lost) {
  const std::vector<PRJEntity*> holders = holdersIn(*object_);
  for (const auto& [holder, held] : std::exchange(attachments_, {})) held.attachAgain(*holders[holder], project, lost);
  return std::move(object_);
}

PRJTransfObj* insertAtRow(PRJComposite& parent, std::size_t row, std::unique_ptr<PRJTransfObj>&& object) {
  // A row past the end is cut to the number of children: row 9 among 3 becomes 3, which puts the
  // object after the last.
  const std::size_t before = std::min(row, parent.userChildren().size());
  return parent.insertChildAfter(parent.findChildByPosition(static_cast<uint32_t>(before)), std::move(object));
}
