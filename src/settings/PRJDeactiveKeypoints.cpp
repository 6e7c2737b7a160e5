/*
 * Keeps the switched-off positions in one list per direction, in the order they were added.
 * Directions are checked before they index the array; the walk over all lists uses fixed ones.
 */
#include "settings/PRJDeactiveKeypoints.h"

#include <algorithm>
#include <cmath>

#include "model/ZYNVisitor.h"

void PRJDeactiveKeypoints::addKeypoints(uint32_t direction, std::span<const float> positions) {
  if (direction >= positions_.size()) return;
  auto& list = positions_[direction];
  list.insert(list.end(), positions.begin(), positions.end());
}

void PRJDeactiveKeypoints::removeKeypoints(uint32_t direction, std::span<const float> positions) {
  if (direction >= positions_.size()) return;
  auto& list = positions_[direction];
  for (const float position : positions) {
    // One entry goes for each position given, so a position that was added twice has to be removed
    // twice. The search starts anew each time because erasing invalidates iterators.
    const auto entry = std::ranges::find_if(list, [=](float other) { return std::abs(other - position) <= 1e-6f; });
    if (entry != list.end()) list.erase(entry);
  }
}

void PRJDeactiveKeypoints::clearKeypoints(uint32_t direction) {
  if (direction < positions_.size()) positions_[direction].clear();
}

std::size_t PRJDeactiveKeypoints::getNumKeypoints(uint32_t direction) const {
  return direction < positions_.size() ? positions_[direction].size() : 0;
}

const float* PRJDeactiveKeypoints::getKeypoint(uint32_t direction, std::size_t index) const {
  // The pointer leads into the list itself and may dangle once entries are removed.
  const auto& list = positions_[direction < positions_.size() ? direction : 0];
  return index < list.size() ? &list[index] : nullptr;
}

void PRJDeactiveKeypoints::forEachKeypoint(const std::function<void(uint32_t, float)>& visit) const {
  // The callback must not add or remove entries, which would invalidate the loop's iterators.
  for (const uint32_t direction : {1, 2, 3, 0}) {
    for (const float position : positions_[direction]) visit(direction, position);
  }
}

void PRJDeactiveKeypoints::accept(ZYNVisitor& visitor) { visitor.visitPRJDeactiveKeypoints(*this); }
