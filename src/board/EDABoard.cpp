/*
 * Keeps a board, its connector and its layers in step with a data set, and stands the board on
 * another one that is its parent. The parts are looked up among the children at every use, and any
 * of them may be absent. fillDataSet and applyDataSet deal with their materials before EDAObject
 * takes over, while exchange carries the fields of the board. When exchange finds the mounting
 * altered it calls mount, which goes from the present type through the parallel one to the new
 * one, then sets the distance and places the connector.
 */
#include "board/EDABoard.h"

#include <algorithm>

#include "board/EDALayerAssembly.h"
#include "board/ShownSettings.h"
#include "datasets/EDABoardDataSet.h"
#include "geometry/PRJSolidCuboid.h"
#include "smartparts/GOBlockWithHoles.h"

using zyndata::Change;
using zyndata::EDABoardDataSet;

namespace {

// Looks at the first child with this type code and no further: if its class is not Child, the
// answer is null even when a later child would fit.
template <class Child>
Child* firstOf(const PRJComposite& board, uint32_t type) {
  const auto& children = board.userChildren();
  const auto found = std::ranges::find(children, type, [](const auto& child) { return child->getTypeCode(); });
  return found == children.end() ? nullptr : dynamic_cast<Child*>(found->get());
}

}  // namespace

GOBlockWithHoles* EDABoard::getBoardBlock() const {
  return userChildren().empty() ? nullptr : dynamic_cast<GOBlockWithHoles*>(userChildren().front().get());
}
EDALayerAssembly* EDABoard::getLayerAssembly() const {
  return firstOf<EDALayerAssembly>(*this, TypeCode::designLayers);
}
PRJSolidCuboid* EDABoard::getConnectorBlock() const { return firstOf<PRJSolidCuboid>(*this, TypeCode::solidCuboid); }

double EDABoard::getThickness() const {
  GOBlockWithHoles* const body = getBoardBlock();
  return body ? body->getBoxInParent().size().z : 0;
}

bool EDABoard::isLightweightForChild(const PRJTransfObj& child) const {
  const bool isConnector = child.getTypeCode() == TypeCode::solidCuboid && isMounted();
  return !isConnector && EDAObject::isLightweightForChild(child);
}

// Mounting

int EDABoard::getSide() const {
  if (!isMounted()) return EDAObject::getSide();
  const ZYNDoubleBox own = getContentBox(), other = dynamic_cast<const EDABoard&>(*getParent()).getContentBox();
  const bool isPlate = other.isFlatAlong(2);  // on which a board can lie without a gap
  // Heights are compared in the frame of the other board. With that board from z 0 to 0.002, a
  // lower corner at 0.002 gives top, and one at 0 or -0.005 gives bottom. A plate has both faces
  // at one height, so the centre decides there, and at equal height the side has to come from
  // EDAObject.
  const double height = toParentPoint(isPlate ? own.centre() : own.lowerCorner()).z;
  if (nearlyEqual(height, other.lo[2])) return isPlate ? EDAObject::getSide() : BoardSide::bottom;
  return height > other.lo[2] ? BoardSide::top : BoardSide::bottom;
}

// `present` need not be mounting.type: exchange has already put the new type there when it calls
// this. The side is settled between the two turns, while the board is parallel, and the distance
// follows the last turn because it is meant for the final stance. A board that is not mounted or
// has no valid box is left as it is.
void EDABoard::mount(uint32_t present, int side) {
  if (!isMounted() || !getContentBox().valid) return;
  changeMountType(present, 0);
  layFlat(side);
  changeMountType(0, mounting.type);
  moveToSurface(side, mounting.type == 0 ? mounting.standoff : mounting.boardOffset);
  placeConnector(mounting.type);
}

void EDABoard::changeMountType(uint32_t from, uint32_t to) {
  const Vector3D middle = getContentBox().centre();
  const auto standing = [&](uint32_t type) {
    static constexpr struct {
      Vector3D axis;  // the board's own
      double degrees;
    } turns[] = {{{0, 0, 1}, 0}, {{0, 1, 0}, -90}, {{0, 1, 0}, 90}, {{1, 0, 0}, 90}, {{1, 0, 0}, -90}};
    // A type past the table counts as parallel, a turn by 0 degrees.
    const auto& [axis, degrees] = turns[type < std::size(turns) ? type : 0];
    return Transform3D::makeRotation(axis, middle, degrees);
  };
  setRelativeTransform(standing(to) * standing(from).inverse() * getRelativeTransform());
}

void EDABoard::placeConnector(uint32_t mountType) {
  GOBlockWithHoles* const body = getBoardBlock();
  PRJSolidCuboid* const connector = getConnectorBlock();
  if (!body || !connector || mountType > 4) return;
  const ZYNDoubleBox box = body->getBoxInParent();
  Vector3D size = box.size(), corner = box.lowerCorner();
  // Type 0 skips this, and the connector takes on the box of the body.
  if (mountType != 0) {
    const int along = mountType <= 2 ? 0 : 1;  // the axis that leads to the other board
    const bool isHigh = mountType == 2 || mountType == 4;
    // The outer end of the connector lies boardOffset beyond the edge. With a body from x 0 to
    // 0.1, an offset of 0.01 and a height of 0.012, type 2 puts the corner at 0 + 0.1 + 0.01 -
    // 0.012 = 0.098, so the block ends at 0.11; type 1 puts it at -0.01, and the block ends at
    // 0.002. size must still hold the measures of the body here, so it is overwritten afterwards.
    corner[along] += isHigh ? size[along] + mounting.boardOffset - mounting.connectorHeight : -mounting.boardOffset;
    corner.z += (size.z - mounting.connectorWidth) / 2;
    size[along] = mounting.connectorHeight;
    size.z = mounting.connectorWidth;
  }
  connector->resizeTo(size);
  connector->setPosition(corner);
}

// In the sheet

void EDABoard::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<EDABoardDataSet*>(&all);
  if (set) {
    set->mounted = isMounted();
    set->ownSize.setForceChanged(true);
    set->dielectricMaterial.initAttachment(getMaterial(), false);
    if (const EDALayerAssembly* const layers = getLayerAssembly()) {
      const auto [material, inherited] = layers->getAttachmentFor(AttributeType::material);
      set->conductorMaterial.initAttachment(material, inherited);
    }
    const PRJSolidCuboid* const connector = mounting.type != 0 ? getConnectorBlock() : nullptr;
    if (connector) set->connectorMaterial.initAttachment(connector->getAttribute(AttributeType::material), false);
    GOBlockWithHoles* const body = getBoardBlock();
    if (body) body->fillSizeData(*set);
    set->sizeLengthUnit.resetState();  // that of the board counts
    const bool showsMaterial = body && modellingLevel == 0;
    if (showsMaterial) fillMaterialSummary(*body, set->material);
    set->material.setVisible(showsMaterial);
  }
  EDAObject::fillDataSet(all);
  if (set) showOnly(set->ownSize, set->material);
}

void EDABoard::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<EDABoardDataSet*>(&next);
  auto* const old = dynamic_cast<EDABoardDataSet*>(&previous);
  if (now && old) {
    GOBlockWithHoles* const body = getBoardBlock();
    // An undo of a step from level 0 to 1 still finds 1 here, though it may have a material to
    // bring back; holdsPrevious lets it in.
    if (body && (modellingLevel == 0 || now->holdsPrevious)) {  // the level comes back after it
      applyMaterialSummary(*body, now->material, old->material, now->getAttributeResolver(), record);
    }
    const auto choose = [&](AttributeCarrier* object, zyndata::AttachmentProperty& setting,
                            zyndata::AttachmentProperty& before) {
      if (!object || !object->exchangeAttachment(setting, before, now->holdsPrevious)) return;
      record.addChangedAttribute(AttributeType::material);
    };
    choose(this, now->dielectricMaterial, old->dielectricMaterial);
    choose(getLayerAssembly(), now->conductorMaterial, old->conductorMaterial);
    choose(getConnectorBlock(), now->connectorMaterial, old->connectorMaterial);
  }
  EDAObject::applyDataSet(next, previous, record);
}

void EDABoard::appendEditedAlong(std::vector<PRJEntity*>& list) {
  EDAObject::appendEditedAlong(list);
  if (EDALayerAssembly* const layers = getLayerAssembly()) list.push_back(layers);
}

void EDABoard::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<EDABoardDataSet*>(&all)) {
    x(set->sizeLengthUnit, lengthUnit, Change::parameter);
    x(set->modellingLevel, modellingLevel);
    const Mounting before = mounting;
    x(set->mountType, mounting.type, Change::geometry);
    x(set->standoff, mounting.standoff, Change::geometry);
    x(set->boardOffset, mounting.boardOffset, Change::geometry);
    x(set->connectorHeight, mounting.connectorHeight, Change::geometry);
    x(set->connectorWidth, mounting.connectorWidth, Change::geometry);
    // mounting already has the new values, so the old type is passed as the present stance. An
    // undo skips this, since the placement and the place of the connector are exchanged below as
    // settings of their own. An exchange that leaves mounting equal moves nothing.
    if (!set->holdsPrevious && !(mounting == before)) mount(before.type, getSide());
    exchangePlacement(x, *set, Turning::noted, set->zRotation, &set->boardSide);
    if (PRJSolidCuboid* const connector = getConnectorBlock()) {
      x(set->connectorPlace, placeOf(*connector), Change::geometry);
    }
  }
  EDAObject::exchange(x, all);
}
