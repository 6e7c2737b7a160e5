/*
 * Keeps three ordered lists of patches, each with a position, and remembers which direction is
 * current. Inserting and removing rest on findPatch, which leaves the position and the direction
 * at the patch it found. A lookup therefore changes what getCurrentPatch returns.
 */
#include "settings/PRJGridPatchList.h"

#include <ostream>

uint32_t PRJGridPatchList::getNumPatches(uint32_t direction) const {
  return static_cast<uint32_t>(directions_[directionToIndex(direction)].patches.size());
}

PRJGridPatch* PRJGridPatchList::getPatch(int number, uint32_t direction) {
  auto& [patches, current] = directionOf(direction);
  if (number < 1 || number > static_cast<int>(patches.size())) return nullptr;
  // Only the position within this direction moves. The current direction stays, so getCurrentPatch
  // can still answer for another one.
  current = number - 1;
  return patches[current].get();
}

PRJGridPatch* PRJGridPatchList::findPatch(const ZYNSerial& serial) {
  for (int i = 0; i < 3; ++i) {
    auto& [patches, current] = directions_[i];
    for (current = 0; current < patches.size(); ++current) {
      if (!patches[current]->hasSerial(serial)) continue;
      current_ = i;
      return patches[current].get();
    }
    // A miss has run the position past the end. With three patches it goes from 3 back to 2, the
    // last one.
    current = patches.empty() ? 0 : patches.size() - 1;
  }
  return nullptr;
}

bool PRJGridPatchList::addPatch(std::unique_ptr<PRJGridPatch> patch) {
  if (!patch) return false;
  current_ = directionToIndex(patch->getDirection());
  auto& [patches, current] = directions_[current_];
  current = patches.size();
  patches.push_back(std::move(patch));
  return true;
}

bool PRJGridPatchList::insertPatchAfter(std::unique_ptr<PRJGridPatch>&& patch, const ZYNSerial& serial) {
  const PRJGridPatch* const before = patch ? findPatch(serial) : nullptr;
  // setRecord can change a patch's direction without moving it to another list. Next to such a
  // patch nothing is inserted.
  if (!before || directionToIndex(before->getDirection()) != current_) return false;
  auto& [patches, current] = directions_[current_];
  patches.insert(patches.begin() + current + 1, std::move(patch));
  return true;
}

std::unique_ptr<PRJGridPatch> PRJGridPatchList::removePatch(const ZYNSerial& serial) {
  if (!findPatch(serial)) return nullptr;
  auto& [patches, current] = directions_[current_];
  std::unique_ptr<PRJGridPatch> removed = std::move(patches[current]);
  patches.erase(patches.begin() + current);
  // The position now names the patch that followed. When the last of three is removed it steps
  // from 2 to 1; in an emptied list it stays 0.
  if (current > 0 && current == patches.size()) --current;
  return removed;
}

PRJGridPatch* PRJGridPatchList::getCurrentPatch() const {
  const auto& [patches, current] = directions_[current_];
  return current < patches.size() ? patches[current].get() : nullptr;
}

PRJGridPatch* PRJGridPatchList::selectDirection(uint32_t direction) {
  current_ = directionToIndex(direction);
  return getCurrentPatch();
}

std::ostream& PRJGridPatchList::print(std::ostream& stream) const {
  stream << "GridPatchList \n";
  for (int i = 0; i < 3; ++i) {
    const auto& patches = directions_[i].patches;
    stream << " direction " << i + 1 << "\n number of patches " << patches.size() << '\n';
    for (const auto& patch : patches) stream << *patch;
  }
  return stream;
}
