// Decides where a grid cut box is cut next: the finders of a set are asked in turn, and the first proposal counts.
#pragma once

#include <optional>
#include <span>

#include "gridding/CutPositionFinder.h"

using FinderSet = std::span<const Finder* const>;

inline constexpr const Finder* allFinders[] = {&endFinder, &holeFinder, &maskChangeFinder, &inflectionFinder,
                                               &noGoFinder};
inline constexpr const Finder* findersWithoutInflection[] = {&endFinder, &holeFinder, &noGoFinder, &maskChangeFinder};
inline constexpr const Finder* endAndMaskFinders[] = {&endFinder, &maskChangeFinder};
inline constexpr const Finder* endFinders[] = {&endFinder};

struct ChosenCut {
  const Finder* finder = nullptr;  // none has a proposal
  CutPosition position{};
  std::optional<CutPlane> plane{};  // none where the position is not inside the box: it is not cut then
};

ChosenCut chooseCut(const GridCutBox& box, FinderSet finders, const FinderSettings& settings);
