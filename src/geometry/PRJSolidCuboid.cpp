/*
 * Builds a solid block in place of a block with holes, and answers questions about its heat, its
 * current and its grid cells. The answers about heat and current are read from the attached
 * attributes at each call. The cell extent is kept with the box for which it was found.
 */
#include "geometry/PRJSolidCuboid.h"

#include "datasets/HoledCuboidDataSet.h"
#include "model/GeomGridInterface.h"
#include "model/Successor.h"
#include "records/BlockWithHolesRecord.h"
#include "records/ThermalAttributeRecord.h"

PRJSolidCuboid::PRJSolidCuboid(const PRJTransfObj& block, const BlockWithHolesRecord& record)
    : BoardComponentBody(block.getIdentity()) {
  succeed(*this, block);
  // Read from left to right: the unit box is stretched to its size, moved to its position in the
  // block's frame, and then placed as the block is.
  applyTransform(Transform3D::makeScaling(record.size) * Transform3D::makeTranslation(record.position) *
                 block.getRelativeTransform());
  if (record.collapsed == 1) {
    setCollapse(static_cast<int>(record.collapsedTo), static_cast<int>(record.holeDirection));
  }
}

// Among walls and blocks with holes it has only what every object has.
void PRJSolidCuboid::offerSettings(zyndata::LocationDataSet& set) const {
  // This comes before the base's turn, so that it cannot disable what the base offers.
  if (auto* const holed = dynamic_cast<zyndata::HoledCuboidDataSet*>(&set)) holed->disableAll();
  BoardComponentBody::offerSettings(set);
}

uint32_t PRJSolidCuboid::getRegionCodeFromAttributes() const {
  const Interface::IProperty* const thermal = getAttribute(AttributeType::thermal);
  // Without a material, the thermal model counts as 0.
  const uint32_t model = thermal && getAttribute(AttributeType::material) ? thermal->getThermalModel() : 0;
  // This relies on the order of the models: whatever is numbered between these two counts as
  // heated by a current.
  const bool isHeatedByCurrent = model >= ThermalModel::jouleHeating && model <= ThermalModel::coolerColdSide;
  return isHeatedByCurrent ? solidRegion : SolidBody::getSolidRegionCode();
}

bool PRJSolidCuboid::hasPositiveTotalPower() const {
  const Interface::IProperty* const thermal = getAttribute(AttributeType::thermal);
  return thermal && thermal->getThermalModel() == ThermalModel::conduction && thermal->getPower() > 0;
}

int PRJSolidCuboid::getGlobalElectricalDirection() const {
  const Interface::IProperty* const thermal = getAttribute(AttributeType::thermal);
  return thermal ? toGlobalAxis(thermal->getElectricalFlowDirection()).axis : 0;
}

ZYNDoubleBox PRJSolidCuboid::getCachedCellExtent(GeomGridInterface& grid) {
  const ZYNDoubleBox box = getGlobalBox();
  // The corners are compared exactly, so even the smallest move asks the grid again.
  if (!coveredBox_.valid || coveredBox_.lo != box.lo || coveredBox_.hi != box.hi) {
    cellExtent_ = grid.getObjectCellExtent(box);
    coveredBox_ = box;
  }
  return cellExtent_;
}
