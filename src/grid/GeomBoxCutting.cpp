#include "grid/GeomBoxCutting.h"

std::optional<ChosenCut> chooseCut(const GridCutBox& box, FinderSet finders, const FinderSettings& settings) {
  for (const Finder* finder : finders) {
    CutPosition found;
    if (!finder->find(box, settings, found)) continue;
    if (!box.planeAt(found)) return {};
    return ChosenCut{found, finder};
  }
  return {};
}
