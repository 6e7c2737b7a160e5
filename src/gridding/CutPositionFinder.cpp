/*
 * Searches the slabs of a box for places to cut. Each search along one axis answers the slab below
 * the cut with a weight, and `chooseAxis` keeps the cut with the largest weight of the three axes;
 * the change of tags is chosen by its cost in cells instead. Several searches start at the middle
 * slab and step outwards on both sides at once, the lower side first, so that the first hit, or
 * the first of equals, is close to the middle. The inflection and difference searches carry their
 * strength from one axis to the next.
 */
#include "gridding/CutPositionFinder.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <vector>

#include "base/EnvironmentSetup.h"
#include "files/NumberText.h"

// The function-local statics are set once, so a later change of the environment has no effect.
// Without its variable the strength is 1, but a variable that holds no number gives 0. The divisor
// is 0 in both cases.
FinderSettings::FinderSettings() {
  static const float developersDivisor = [] {
    const auto text = readEnvironment("ZYNTEST_GRIDDING_MINGAP");
    return static_cast<float>(text ? leadingDouble(*text).value_or(0) : 0);
  }();
  static const std::int64_t developersStrength = [] {
    const auto text = readEnvironment("ZYNTEST_GRIDDING_MINLAPL");
    return text ? leadingInteger(*text).value_or(0) : 1;
  }();
  gapDivisor = developersDivisor;
  leastStrength = developersStrength;
}

namespace {

int countOf(Slabs slabs) { return static_cast<int>(slabs.size()); }

}  // namespace

SlabCut findEnd(Slabs slabs) {
  const int n = countOf(slabs);
  if (n == 2 && slabs[1].isEmpty()) return {1, 0, 1};
  if (n < 3) return {};
  // A run ends at the first slab with tagged cells; one that stays uncut without any is no end.
  int top = n, bottom = 0;
  while (top > 0 && slabs[top - 1].isEmpty()) --top;
  while (bottom < n && slabs[bottom].isEmpty()) ++bottom;
  // Every slab is empty, so there is no part to separate from the rest.
  if (bottom == n) return {};
  const int above = slabs[top - 1].refined > 0 ? n - top : 0;
  const int below = slabs[bottom].refined > 0 ? bottom : 0;
  // With ten slabs, three empty at the bottom and two at the top, the answer is {2, 0, 3}: the cut
  // lies above slab 2. When both runs are equally long, the upper one is taken.
  if (below > above) return {bottom - 1, 0, below};
  if (above > 0) return {top - 1, 1, above};
  return {};
}

SlabCut findHole(Slabs slabs, const FinderSettings& settings) {
  const int n = countOf(slabs);
  const float quotient = settings.gapDivisor > 0 ? n / settings.gapDivisor : 0;
  // For 20 slabs and a divisor of 8 the quotient 2.5 becomes a least length of 2. A divisor so
  // small that the quotient overflows counts as no minimum.
  const float least = std::isfinite(quotient) ? std::trunc(quotient) : 0;
  if (n < 3) return n == 2 && least <= 1 && slabs[1].isEmpty() ? SlabCut{1, 0, 1} : SlabCut{};

  for (int left = n / 2, right = n / 2; left > 0 || right < n; --left, ++right) {
    if (left > 0 && slabs[left].isEmpty()) {
      int end = left;
      while (end >= 0 && slabs[end].isEmpty()) --end;
      // The cut goes along the edge of the hole that faces the middle. With ten slabs of which 2
      // and 3 are empty, the search meets slab 3 and answers {3, 1, 2}.
      if (left - end >= least) return {left, 1, left - end};
      // The hole was too short. The search goes on from the slab that ended it, so its slabs are
      // not measured again as a shorter hole.
      left = end;
    }
    if (right < n && slabs[right].isEmpty()) {
      int end = right;
      while (end < n && slabs[end].isEmpty()) ++end;
      if (end - right >= least) return {right - 1, 0, end - right};
      right = end;
    }
  }
  return {};
}

SlabCut findMaskChange(Slabs slabs, const FinderSettings& settings) {
  const int n = countOf(slabs), margin = std::max(settings.maskChangeMargin, 0);
  const auto changesAbove = [&](int i) { return slabs[i].mask() != slabs[i + 1].mask() && !slabs[i + 1].isUncut(); };
  if (n < 2) return {};
  // The limits leave at least `margin` + 1 slabs on either side of the cut. With eight slabs and a
  // margin of 1, the outermost cuts lie above slabs 1 and 5.
  for (int left = n / 2, right = n / 2; left > margin || right < n - 1 - margin; --left, ++right) {
    if (left > margin && changesAbove(left - 1)) return {left - 1, 1, left - 1};
    if (right < n - 1 - margin && changesAbove(right)) return {right, 1, right};
  }
  return {};
}

SlabCut findNoGo(Slabs slabs) {
  const int n = countOf(slabs);
  const auto isBorder = [&](int i) { return slabs[i - 1].isUncut() != slabs[i].isUncut(); };
  if (n < 2) return {};
  for (int left = n / 2, right = n / 2; left > 0 || right < n; --left, ++right) {
    // The weight is the index itself, so between axes the border with the higher slab number wins.
    if (left > 0 && isBorder(left)) return {left - 1, 1, left - 1};
    if (right < n && isBorder(right)) return {right - 1, 1, right - 1};
  }
  return {};
}

SlabCut findInflection(Slabs slabs, const FinderSettings& settings, std::int64_t& strongest) {
  const int n = countOf(slabs), margin = std::max(settings.inflectionMargin, 0);
  if (n < 3) return {};
  const auto count = [&](int i) { return static_cast<std::int64_t>(slabs[i].refined); };
  // The second difference of the tagged counts; the outermost slabs have no neighbour on one side
  // and count as straight.
  const auto curvature = [&](int i) { return i < 1 || i > n - 2 ? 0 : count(i - 1) - 2 * count(i) + count(i + 1); };
  int best = -1;
  const auto lookBelow = [&](int i) {
    const std::int64_t below = curvature(i - 1), above = curvature(i);
    const bool turns = (below < 0 && above > 0) || (below > 0 && above < 0);
    // For the counts 0, 0, 0, 8, 8, 8 the curvature is 8 at slab 2 and -8 at slab 3. The sign
    // turns between them with strength 16, so the cut lies above slab 2. Requiring more than
    // `strongest` keeps the earlier find among equals.
    if (!turns || slabs[i].isUncut() || std::abs(above - below) <= strongest) return;
    strongest = std::abs(above - below);
    best = i - 1;
  };
  for (int left = n / 2, right = n / 2; left >= margin || right < n - margin; --left, ++right) {
    if (left > 0) lookBelow(left);
    if (right < n) lookBelow(right);
  }
  // When an earlier axis was at least as strong, `best` is still -1. The cut then has weight -1,
  // and `chooseAxis` passes over it.
  return strongest > settings.leastStrength ? SlabCut{best, 1, best} : SlabCut{};
}

SlabCut findDifference(Slabs slabs, const FinderSettings& settings, std::int64_t& strongest) {
  int best = -1;
  for (int i = 1; i < countOf(slabs) - 1; ++i) {
    const std::int64_t step = std::abs(static_cast<std::int64_t>(slabs[i].refined - slabs[i - 1].refined));
    if (slabs[i].isUncut() || step <= strongest) continue;
    strongest = step;
    best = i - 1;
  }
  return strongest > settings.leastStrength ? SlabCut{best, 1, best} : SlabCut{};
}

namespace {

// Of equal weights the lower axis is cut.
template <class Search>
bool chooseAxis(const GridCutBox& box, CutPosition& found, Search search) {
  found.axis = found.index = -1;
  // A search without a result has weight -1 and is skipped, while a cut of weight 0 still counts.
  int weight = -1;
  for (int axis = 0; axis < 3; ++axis) {
    const SlabCut cut = search(box.getSlabs(axis));
    if (cut.weight <= weight) continue;
    weight = cut.weight;
    found = {axis, cut.index, cut.side};
  }
  return found.axis >= 0;
}

// The number of cells that come out of refining `cells` along the axes in `tags`.
double refinedCells(double cells, std::uint8_t tags, const FinderSettings& settings) {
  for (int axis = 0; axis < 3; ++axis) {
    if (tags & tagBitOfAxis(axis)) cells *= settings.refinementRatio;
  }
  return cells;
}

bool chooseMaskChange(const GridCutBox& box, const FinderSettings& settings, CutPosition& found) {
  found.axis = found.index = -1;
  const double all = box.getCells().volume();
  // The price of leaving the box whole, which a cut has to beat. Take 80 cells in eight slabs, the
  // lower four tagged for x and the upper four for y, with a ratio of 2: whole they become 320,
  // cut in the middle 160.
  float fewest = refinedCells(all, box.getTagMask(), settings);
  for (int axis = 0; axis < 3; ++axis) {
    const Slabs slabs = box.getSlabs(axis);
    const int below = findMaskChange(slabs, settings).index;
    if (below < 0) continue;
    const double lower = all / slabs.size() * (below + 1);
    // The two slabs beside the cut stand for their whole parts here; `findCheapestMaskChange`
    // gathers the tags of every slab instead.
    const float cells = refinedCells(lower, slabs[below].mask(), settings) +
                        refinedCells(all - lower, slabs[below + 1].mask(), settings);
    if (cells >= fewest) continue;
    fewest = cells;
    found = {axis, below, found.side};
  }
  return found.axis >= 0;
}

}  // namespace

const Finder endFinder{"E", [](const GridCutBox& box, const FinderSettings&, CutPosition& found) {
                         return chooseAxis(box, found, findEnd);
                       }};
const Finder holeFinder{"H", [](const GridCutBox& box, const FinderSettings& settings, CutPosition& found) {
                          return chooseAxis(box, found, [&](Slabs slabs) { return findHole(slabs, settings); });
                        }};
const Finder maskChangeFinder{"M", chooseMaskChange};
const Finder inflectionFinder{
    "I", [](const GridCutBox& box, const FinderSettings& settings, CutPosition& found) {
      std::int64_t strongest = -1;
      return chooseAxis(box, found, [&](Slabs slabs) { return findInflection(slabs, settings, strongest); });
    }};
const Finder noGoFinder{"N", [](const GridCutBox& box, const FinderSettings&, CutPosition& found) {
                          return chooseAxis(box, found, findNoGo);
                        }};
const Finder differenceFinder{
    "D", [](const GridCutBox& box, const FinderSettings& settings, CutPosition& found) {
      std::int64_t strongest = -1;
      return chooseAxis(box, found, [&](Slabs slabs) { return findDifference(slabs, settings, strongest); });
    }};

CostedCut findCheapestMaskChange(const GridCutBox& box, int axis, const FinderSettings& settings) {
  const Slabs slabs = box.getSlabs(axis);
  const int n = countOf(slabs), margin = std::max(settings.maskChangeMargin, 0);
  std::vector<std::uint8_t> tagsFrom(n + 1);  // of all slabs from here on
  // Filled from the top down; the extra last entry stays 0 and starts the chain.
  for (int i = n; i-- > 0;) tagsFrom[i] = tagsFrom[i + 1] | slabs[i].mask();

  constexpr double none = std::numeric_limits<double>::infinity();
  std::vector<double> cells(n, none);  // after a cut above the slab
  std::uint8_t tagsBelow = 0;
  for (int i = 1; i < n; ++i) {
    // This comes before the `continue`, because tags of slabs that offer no cut still belong to
    // the part below later ones.
    tagsBelow |= slabs[i - 1].mask();
    if (slabs[i].mask() == slabs[i - 1].mask() || slabs[i].isUncut()) continue;
    const double section = static_cast<double>(box.getCells().volume()) / n;
    // Take four slabs of 10 cells tagged x, x, y, x and a ratio of 2. A cut above slab 1 costs 20
    // * 2 + 20 * 4 = 120, one above slab 2 costs 30 * 4 + 10 * 2 = 140.
    cells[i - 1] =
        refinedCells(i * section, tagsBelow, settings) + refinedCells((n - i) * section, tagsFrom[i], settings);
  }

  CostedCut cheapest{-1, none};
  for (int left = n / 2, right = n / 2; left >= margin || right < n - margin; --left, ++right) {
    for (const int i : {left, right}) {
      // One side may have run past the slabs while the other still searches, hence the range
      // check.
      if (i >= 0 && i < n && cells[i] < cheapest.cells) cheapest = {i, cells[i]};
    }
  }
  return cheapest;
}
