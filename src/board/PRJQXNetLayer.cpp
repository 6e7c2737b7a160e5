/*
 * Answers for the parts of a net in the tree out of the net that is their parent. Power and heated
 * boxes are worked out on each call from the map that the parent holds at that moment, so nothing
 * is stored here that could go stale. Attributes are looked up in the parent as well.
 */
#include "board/PRJQXNetLayer.h"

#include "board/PRJQXNet.h"
#include "datasets/LocationDataSet.h"

Interface::IProperty* QXNetPart::getAttribute(uint32_t type, int face) const {
  return getParent() ? getParent()->getAttribute(type, face) : nullptr;
}

int QXNetPart::getAttributeOrigin(uint32_t type, int face) const {
  return getParent() ? getParent()->getAttributeOrigin(type, face) : AttributeOrigin::none;
}

// The base class goes first, so that nothing it does can turn these settings on again.
void QXNetPart::offerSettings(zyndata::LocationDataSet& set) const {
  PRJTransfObj::offerSettings(set);
  set.size.setValid(false);
  set.position.setValid(false);
  set.collapse.setValid(false);
  set.localizeGrid.setValid(false);
  set.deActivate.setValid(false);
}

ZYNDoubleBox QXNetPart::getHeatedBox() const {
  ZYNDoubleBox all;
  for (const ZYNDoubleBox& box : getHeatedBoxes()) uniteBoxes(all, box);
  return all;
}

std::shared_ptr<const qx::net> QXNetPart::getMap() const {
  const auto* const owner = dynamic_cast<const PRJQXNet*>(getParent());
  return owner ? owner->getNet() : nullptr;
}

// Children count from 1 and power layers from 0, so child 1 asks for index 0. The caller does not
// own the result, which lives only as long as its map.
const qx::layer* PRJQXNetLayer::getPowerLayer() const {
  const std::shared_ptr<const qx::net> map = getMap();
  return map ? map->getPowerLayer(getSiblingPosition() - 1) : nullptr;
}

bool PRJQXNetLayer::getTotalPower(double& power, PowerMemo*) {
  const qx::layer* const layer = getPowerLayer();
  if (!layer) return false;
  power = 0;
  for (const qx::cell_value& cell : layer->getCells()) power += cell.value;
  return true;
}

std::vector<ZYNDoubleBox> PRJQXNetLayer::getHeatedBoxes() const {
  const std::shared_ptr<const qx::net> map = getMap();
  const qx::layer* const layer = getPowerLayer();
  if (!layer) return {};
  ZYNDoubleBox all;
  for (const auto& [row, column, value] : layer->getCells()) {
    // Cells without power would widen the box. With an offset of 0.01, a dx of 0.002 and column 3,
    // a cell spans 0.016 to 0.018 in x.
    if (value == 0) continue;
    const double x = map->getXOffset() + map->getDx() * static_cast<double>(column),
                 y = map->getYOffset() + map->getDy() * static_cast<double>(row);
    uniteBoxes(all, {x, x + map->getDx(), y, y + map->getDy(), layer->z(), layer->z() + layer->thickness(), false, 3});
  }
  return all.valid ? std::vector{all} : std::vector<ZYNDoubleBox>();
}

bool PRJQXNetVias::getTotalPower(double& power, PowerMemo*) {
  const std::shared_ptr<const qx::net> map = getMap();
  // False leaves power as it was. A map without vias gives true and 0 instead.
  if (!map) return false;
  power = 0;
  for (const qx::via& via : map->getVias()) power += via.getPower();
  return true;
}

std::vector<ZYNDoubleBox> PRJQXNetVias::getHeatedBoxes() const {
  const std::shared_ptr<const qx::net> map = getMap();
  std::vector<ZYNDoubleBox> boxes;
  if (!map) return boxes;
  for (const qx::via& via : map->getVias()) {
    const auto& [lower, upper] = via.getBox();
    boxes.emplace_back(lower[0], upper[0], lower[1], upper[1], lower[2], upper[2], false, 3);
  }
  return boxes;
}
