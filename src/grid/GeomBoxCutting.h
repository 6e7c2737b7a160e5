// Decides where a grid cut box is cut next: the finders of a set are asked in turn, and the first proposal counts.
#pragma once

#include <optional>
#include <span>

#include "grid/CutPositionFinder.h"

using FinderSet = std::span<const Finder* const>;

inline constexpr const Finder* allFinders[] = {&endFinder, &holeFinder, &maskChangeFinder, &inflectionFinder,
                                               &noGoFinder};
inline constexpr const Finder* findersWithoutInflection[] = {&endFinder, &holeFinder, &noGoFinder, &maskChangeFinder};
inline constexpr const Finder* endAndMaskFinders[] = {&endFinder, &maskChangeFinder};
inline constexpr const Finder* endFinders[] = {&endFinder};

struct ChosenCut {
  CutPosition position;
  CutPlane plane;
  const Finder* finder;
};

// Nothing when no finder has a proposal, or the first one is not inside the box.
std::optional<ChosenCut> chooseCut(const GridCutBox& box, FinderSet finders, const FinderSettings& settings);
