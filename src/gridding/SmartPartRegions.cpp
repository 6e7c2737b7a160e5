// What the grid visitors learn of smart parts beside the faces of their pieces.
#include "grid/BoxIndex.h"
#include "gridding/GenSolGridVisitor.h"
#include "gridding/GridConstVisitor.h"
#include "gridding/GridRun.h"

namespace {

std::vector<PRJHole*> findActiveSlots(const GOBlockWithHoles& block) {
  std::vector<PRJHole*> slots;
  for (const auto& child : block.userChildren()) {
    auto& hole = static_cast<PRJHole&>(*child);
    if (hole.isSlot() && hole.state.deactivated != 1) slots.push_back(&hole);
  }
  return slots;
}

// An end that lies on another slot needs no line of its own. Slots that end together side by side share one.
void trimSlotEnds(const std::vector<PRJHole*>& slots, const std::array<float, 3>& cellSize, bool endTogether) {
  std::vector<ZYNDoubleBox> boxes;
  for (PRJHole* const slot : slots) boxes.push_back(slot->getGlobalBox());
  const BoxIndex index(boxes);
  for (std::size_t i = 0; i < slots.size(); ++i) {
    const int along = axisToIndex(slots[i]->getSlotLengthAxis());
    if (along < 0) continue;
    const double margin = cellSize[static_cast<std::size_t>(along)] * 0.05;
    const double low = boxes[i].lo[along], high = boxes[i].hi[along];
    for (const std::size_t other : index.findMeeting(boxes[i])) {
      if (other == i) continue;
      const bool runAlike = endTogether && axisToIndex(slots[other]->getSlotLengthAxis()) == along;
      const double beyond = runAlike ? margin : -margin;  // how much further the other one has to reach
      const double otherLow = boxes[other].lo[along], otherHigh = boxes[other].hi[along];
      if (otherLow + beyond <= low && low <= otherHigh + margin) slots[i]->slotEndLow = false;
      if (otherLow - margin <= high && high <= otherHigh - beyond) slots[i]->slotEndHigh = false;
    }
  }
}

}  // namespace

// The pieces around a hole have its faces. A hole with constraints or a grid of its own counts as an object.
void GenSolGridVisitor::visitGOBlockWithHoles(GOBlockWithHoles& block) {
  block.walkPrimitives(*this);
  if (pass_ != recording && pass_ != slotWidths) return;
  const std::array<float, 3>& cellSize = run_.root->minimumCellSize;
  const std::vector<PRJHole*> slots = findActiveSlots(block);
  if (pass_ == slotWidths) {
    constexpr float wider = 1.01f;  // the slot gets a little less, and its two lines must not fall into one
    for (PRJHole* const slot : slots) {
      const int across = axisToIndex(slot->getSlotWidthAxis());
      if (across >= 0) slot->addSlotWidthKeyPoints(run_.rootLines, cellSize[static_cast<std::size_t>(across)] * wider);
    }
    return;
  }
  for (const auto& child : block.userChildren()) {
    PRJTransfObj& hole = *child;
    hole.grid.givesKeyPoints = hole.state.localizedGrid != 0 || needsInflationSpace(hole);
    hole.grid.givesKeyPoints ? visitWhole(hole) : visitPRJTransfObj(hole);
  }
  for (PRJHole* const slot : slots) slot->enableBothSlotEnds();
  trimSlotEnds(slots, cellSize, run_.rules.row().sinceVersion6);
  for (PRJHole* const slot : slots) {
    std::unique_ptr<PRJRegionCuboid> ends = slot->createSlotEndPoints();
    if (!ends) continue;
    ends->resetInflationBox(run_.boxes);
    record(run_.keep(std::move(ends)));
  }
}

void GridConstVisitor::visitGOBlockWithHoles(GOBlockWithHoles& block) {
  block.walkPrimitives(*this);
  for (const auto& child : block.userChildren()) visitWhole(*child);
}
