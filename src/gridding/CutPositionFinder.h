// Finders propose where a grid cut box should be cut: beside an empty part, where the number of tagged cells or their
// tags change, along a part that stays uncut. They look at the slabs of one axis after the other and read no cell.
#pragma once

#include <cstdint>
#include <span>

#include "gridding/GridCutBox.h"

struct FinderSettings {
  FinderSettings();  // with the developers' numbers from the environment, which are read once a process

  int refinementRatio = 2;
  int inflectionMargin = 0;  // the number of slabs at either end between which no cut is looked for
  int maskChangeMargin = 0;
  float gapDivisor;            // a hole spans at least this fraction of the slabs; 0 for no minimum
  std::int64_t leastStrength;  // an inflection or a difference has to be stronger
};

// Finders are constant, so a cut can be told from another by the address of its finder.
struct Finder {
  const char* name;  // a letter
  // Whether there is a proposal; `found` has no axis and no index otherwise.
  bool (*find)(const GridCutBox& box, const FinderSettings& settings, CutPosition& found);
};

extern const Finder endFinder;         // "E": the longest empty run at an end
extern const Finder holeFinder;        // "H": the longest of the gaps nearest the middle
extern const Finder maskChangeFinder;  // "M": a change of the tags whose cut leaves the fewest cells after refinement
extern const Finder inflectionFinder;  // "I": where the number of tagged cells turns most sharply
extern const Finder noGoFinder;        // "N": the border, nearest the middle, of a part that stays uncut
extern const Finder differenceFinder;  // "D": the largest step between neighbouring numbers

// The searches along one axis.
using Slabs = std::span<const SlabCount>;
struct SlabCut {
  int index = -1;   // of the slab below the cut
  int side = 1;     // of an end: 1 when the empty part lies above the cut. Of a hole: 1 when it lies below.
  int weight = -1;  // the axis with the largest is cut
};
SlabCut findEnd(Slabs slabs);
SlabCut findHole(Slabs slabs, const FinderSettings& settings);
SlabCut findMaskChange(Slabs slabs, const FinderSettings& settings);
SlabCut findNoGo(Slabs slabs);
// Only what is stronger than `strongest`, which then takes the new strength.
SlabCut findInflection(Slabs slabs, const FinderSettings& settings, std::int64_t& strongest);
SlabCut findDifference(Slabs slabs, const FinderSettings& settings, std::int64_t& strongest);

// For programs, no finder asks it: the change of tags with the fewest cells after refinement, when each part is refined
// along all axes that any of its cells asks for; of equal ones the nearest to the middle.
struct CostedCut {
  int index = -1;
  double cells = 0;  // infinite where there is none
};
CostedCut findCheapestMaskChange(const GridCutBox& box, int axis, const FinderSettings& settings);
