/*
 * Fills the data set of a potting compound from its extent and from its first child, whose
 * material counts as that of the compound, and exchanges its length unit, turn and board side.
 */
#include "board/EDAPottingCompound.h"

#include "board/ShownSettings.h"
#include "data/DataChangeRecord.h"
#include "datasets/SizeSettings.h"
#include "hostdata/EDAPottingCompoundDataSet.h"

void EDAPottingCompound::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::EDAPottingCompoundDataSet*>(&all);
  if (set) {
    zyndata::fillSizeSettings(*set, getRelativeExtentSize(), state.lengthUnit);
    // Without a body the material setting is left as it came.
    if (!userChildren().empty()) {
      const auto [material, inherited] = userChildren().front()->getAttachmentFor(AttributeType::material);
      set->pottingMaterial.initAttachment(material, inherited);
    }
  }
  EDAObject::fillDataSet(all);
  if (set) showOnly(set->ownSize, set->pottingMaterial);
}

void EDAPottingCompound::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::EDAPottingCompoundDataSet*>(&all)) {
    x(set->sizeLengthUnit, state.lengthUnit, zyndata::Change::parameter);
    exchangePlacement(x, *set, Turning::notedWhenMoved, set->zRotation, &set->boardSide);
  }
  EDAObject::exchange(x, all);
}
