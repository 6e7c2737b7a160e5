/*
 * Works out how deep each layer lies below the top of its board and fills this, with the length
 * unit, into the data set. The offsets are computed afresh from the boxes at each fill, while the
 * even spacing is a stored flag passed through exchange.
 */
#include "board/EDALayerAssembly.h"

#include "board/EDABoard.h"
#include "datasets/EDALayerAssemblyDataSet.h"
#include "smartparts/GOBlockWithHoles.h"

using zyndata::EDALayerAssemblyDataSet;

// In the board's frame, which may stand askew in the model.
std::vector<double> EDALayerAssembly::getLayerOffsets() {
  const auto* const board = dynamic_cast<const EDABoard*>(getParent());
  GOBlockWithHoles* const body = board ? board->getBoardBlock() : nullptr;
  std::vector<double> offsets;
  if (!body) return offsets;
  const auto [axis, isFlipped] = getRelativeTransform().transformAxis(3);
  const int i = axisToIndex(axis);
  const ZYNDoubleBox whole = body->getBoxInParent();
  for (const auto& layer : userChildren()) {
    // The layer's box comes in the frame of this assembly, that of the body already in the
    // board's.
    const ZYNDoubleBox box = layer->getBoxInParent().transformed(getRelativeTransform());
    // With the board from 0 to 1.6, a layer ending at 1.2 gives 0.4. When flipped, the low end is
    // the top.
    const double offset = isFlipped ? box.lo[i] - whole.lo[i] : whole.hi[i] - box.hi[i];
    // Tiny negative remainders also become 0, but an offset of -0.5 stays.
    const bool isRounding = nearlyZero(offset) || (offset < 0 && offset > -1e-8);
    offsets.push_back(isRounding ? 0 : offset);
  }
  return offsets;
}

void EDALayerAssembly::offerSettings(zyndata::LocationDataSet& set) const {
  EDAObject::offerSettings(set);
  set.position.setValid(false);
  set.lightweight.setValid(false);
}

void EDALayerAssembly::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<EDALayerAssemblyDataSet*>(&all)) {
    set->layerOffsetLengthUnit.initValue(state.lengthUnit);
    set->setLayerOffsets(getLayerOffsets());
  }
  EDAObject::fillDataSet(all);
}

void EDALayerAssembly::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<EDALayerAssemblyDataSet*>(&all)) x(set->equispaced, isEquispaced);
  EDAObject::exchange(x, all);
}
