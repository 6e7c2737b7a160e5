/*
 * Owns time patches in the order in which they were added, each under a serial that occurs once.
 * Adding, finding and removing all search linearly through findIn, and the pointers handed out by
 * findPatch and getPatch still belong to the list.
 */
#include "grid/PRJTimePatchList.h"

#include <algorithm>
#include <ostream>

namespace {

auto findIn(auto& patches, const ZYNSerial& serial) {
  return std::ranges::find_if(patches, [&](const auto& patch) { return patch->hasSerial(serial); });
}

}  // namespace

bool PRJTimePatchList::addPatch(std::unique_ptr<PRJTimePatch>&& patch) {
  // A refused patch is not moved from, so the caller keeps it.
  if (!patch || findPatch(patch->getSerial())) return false;
  patches_.push_back(std::move(patch));
  return true;
}

std::unique_ptr<PRJTimePatch> PRJTimePatchList::removePatch(const ZYNSerial& serial) {
  const auto found = findIn(patches_, serial);
  if (found == patches_.end()) return nullptr;
  // The patch has to leave its slot before erase destroys the slot.
  std::unique_ptr<PRJTimePatch> patch = std::move(*found);
  patches_.erase(found);
  return patch;
}

PRJTimePatch* PRJTimePatchList::findPatch(const ZYNSerial& serial) const {
  const auto found = findIn(patches_, serial);
  return found != patches_.end() ? found->get() : nullptr;
}

PRJTimePatch* PRJTimePatchList::getPatch(int index) const {
  return index >= 0 && index < static_cast<int>(patches_.size()) ? patches_[index].get() : nullptr;
}

std::ostream& PRJTimePatchList::print(std::ostream& stream) const {
  stream << " Time PatchList \n";
  for (const auto& patch : patches_) stream << *patch;
  return stream;
}
