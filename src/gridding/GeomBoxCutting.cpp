/*
 * Stops at the first finder that answers, even when its position gives no plane.
 */
#include "gridding/GeomBoxCutting.h"

ChosenCut chooseCut(const GridCutBox& box, FinderSet finders, const FinderSettings& settings) {
  for (const Finder* finder : finders) {
    CutPosition found;
    if (finder->find(box, settings, found)) return {finder, found, box.planeAt(found)};
  }
  return {};
}
