// Cuts the members of a layer until no box is worth cutting, as grid generation does: breadth first, at the proposals
// of all finders while a box is filled less than `target`, and at empty ends alone from there on.
#pragma once

#include <deque>
#include <memory>
#include <utility>
#include <vector>

#include "base/TaskPool.h"
#include "grid/GeomBoxCutting.h"

inline std::vector<std::unique_ptr<GridCutBox>> cutToTheEnd(const TaggedCells& layer,
                                                            const std::vector<ZYNDoubleBox>& members, double target) {
  std::deque<std::unique_ptr<GridCutBox>> pending;
  for (auto& box :
       inParallel(members.size(), [&](std::size_t i) { return std::make_unique<GridCutBox>(layer, members[i]); })) {
    box->ensureId();
    pending.push_back(std::move(box));
  }
  const FinderSettings settings;
  std::vector<std::unique_ptr<GridCutBox>> finished;
  while (!pending.empty()) {
    std::unique_ptr<GridCutBox> box = std::move(pending.front());
    pending.pop_front();
    const bool filled = box->getFillRatio() >= target;
    std::optional<ChosenCut> chosen;
    if (!box->hasMark(CutBox::covered)) {
      chosen = chooseCut(*box, filled ? FinderSet(endFinders) : FinderSet(allFinders), settings);
    }
    if (std::unique_ptr<GridCutBox> piece = chosen ? box->cut(chosen->position) : nullptr) {
      pending.push_back(std::move(piece));
      pending.push_back(std::move(box));
    } else {
      box->updateTagMask();
      finished.push_back(std::move(box));
    }
  }
  return finished;
}
