/*
 * Applies stored settings to the key point lists of a grid. Switched-off lines go from a host
 * record through editDeactivatedKeypoints into the stored list, and from there onto the lines
 * through applyDeactivatedKeypoints; validateDeactivatedKeypoints then drops entries that no
 * longer match the lines. Patches and sizes act on the lines directly, one direction after the
 * other.
 */
#include "gridding/LinesBySettings.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <limits>
#include <string>
#include <vector>

#include "base/ModelMessageSink.h"
#include "grid/PRJKeyPointList.h"
#include "records/GridSmoothRecord.h"
#include "settings/PRJDeactiveKeypoints.h"
#include "settings/PRJGridPatchList.h"

bool editDeactivatedKeypoints(PRJDeactiveKeypoints& switchedOff, uint32_t code, std::span<const uint32_t> record) {
  constexpr uint32_t add = 802, remove = 803;
  constexpr std::size_t head = 2;
  // The length is tested before record[1] is read, and the head is subtracted from the size rather
  // than added to the count, so that nothing can wrap around. A record of 4 words with a count of
  // 2 passes, with a count of 3 it is refused; words beyond the count are ignored.
  if ((code != add && code != remove) || record.size() < head || record[1] > record.size() - head) return false;
  std::vector<float> positions;
  for (const uint32_t word : record.subspan(head, record[1])) positions.push_back(std::bit_cast<float>(word));
  // One that is no number would match no line, nor itself, and never go again.
  if (!std::ranges::all_of(positions, [](float position) { return std::isfinite(position); })) return false;
  if (code == add) {
    switchedOff.addKeypoints(record[0], positions);
  } else {
    switchedOff.removeKeypoints(record[0], positions);
  }
  return true;
}

// A line that only divides cells stays on, wherever a key point has been.
void applyDeactivatedKeypoints(PRJKeyPointList& lines, const PRJDeactiveKeypoints& switchedOff) {
  switchedOff.forEachKeypoint([&](uint32_t direction, float position) {
    if (direction == 0) return;
    PRJGridList& list = lines.getGridList(static_cast<int>(direction));
    if (list.hasKeyPointAt(position)) list.deactivatePoints(position);
  });
}

// Stale entries are gathered first and removed after the walk, because removing them inside
// forEachKeypoint would change the list while it is being walked. An entry stays if its key point
// exists and is inactive.
void validateDeactivatedKeypoints(const PRJKeyPointList& lines, PRJDeactiveKeypoints& switchedOff) {
  std::array<std::vector<float>, 4> stale;
  std::array<bool, 4> hasVanished{};
  switchedOff.forEachKeypoint([&](uint32_t direction, float position) {
    if (direction == 0) return;
    const PRJGridList& list = lines.getGridList(static_cast<int>(direction));
    const bool isThere = list.hasKeyPointAt(position);
    if (isThere && !list.isPointActive(list.findCellIndex(position))) return;
    stale[direction].push_back(position);
    hasVanished[direction] |= !isThere;
  });
  for (const uint32_t direction : {1, 2, 3}) {
    switchedOff.removeKeypoints(direction, stale[direction]);
    if (!hasVanished[direction]) continue;
    const std::string text = std::string("Direction ") + "XYZ"[direction - 1];
    ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::information, 3, text.c_str());
  }
}

void applyGridPatches(PRJKeyPointList& lines, PRJGridPatchList& patches, int direction) {
  const auto axis = static_cast<uint32_t>(direction);
  // Patch numbers start at 1, and the last one equals the count.
  for (int number = 1; number <= static_cast<int>(patches.getNumPatches(axis)); ++number) {
    PRJGridPatch& patch = *patches.getPatch(number, axis);
    lines.applyPatch(patch.getRule(), patch.applied, direction);
  }
}

void applyGridSizing(PRJKeyPointList& lines, const GridSmoothRecord& settings, const GridSmoothRecord& thermal) {
  for (int i = 0; i < 3; ++i) {
    const GridSmoothRecord::Direction& asked = settings.directions[i];
    if (asked.minNoMaxSize != 0) {
      // Just the largest size comes from `thermal`; the choice between the two ways and the
      // smallest size come from `settings`.
      lines.refine(i + 1, thermal.directions[i].maximumSize, asked.minimumSize);
    } else {
      // The count is unsigned and is capped before the cast, so 3000000000 becomes 2147483647 and
      // not a negative number.
      const uint32_t most = std::numeric_limits<int>::max();
      lines.distribute(i + 1, static_cast<int>(std::min(asked.minimumNumber, most)), asked.minimumSize);
    }
  }
}
