/*
 * Takes the first proposal from an ordered set of finders, so the order of the set ranks them.
 */
#include "grid/GeomBoxCutting.h"

std::optional<ChosenCut> chooseCut(const GridCutBox& box, FinderSet finders, const FinderSettings& settings) {
  for (const Finder* finder : finders) {
    CutPosition found;
    if (!finder->find(box, settings, found)) continue;
    const std::optional<CutPlane> plane = box.planeAt(found);
    // Ends the search; later finders are not asked instead.
    if (!plane) return {};
    return ChosenCut{found, *plane, finder};
  }
  return {};
}
