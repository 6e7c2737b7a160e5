// What a positioned object answers the grid generator.
#include <cmath>
#include <utility>

#include "model/GeomGridInterface.h"
#include "model/GridCollector.h"
#include "model/GridConstIF.h"
#include "model/PRJTransfObj.h"

namespace {

constexpr double leastVolume = 1e-15;  // cubic metres; a smaller inflation box counts as none

// Takes a low and a high bound for each axis. A box below the least volume keeps its corners and
// is only marked invalid: 1e-6 m along each edge gives 1e-18, which is too little.
ZYNDoubleBox boxOf(const std::array<std::array<float, 2>, 3>& bounds) {
  const auto& [x, y, z] = bounds;
  ZYNDoubleBox box(x[0], x[1], y[0], y[1], z[0], z[1], false, 3);
  if (box.volume() < leastVolume) box.valid = false;
  return box;
}

// For dimensions 0 to 2, one of the two areas belonging to the other axes is enough, so a box
// without volume can still be usable. Dimension 3 asks for a volume. Any other value leaves usable
// at its default.
PRJTransfObj::InflationBox usableBoxOf(const GridState& grid, int dimension) {
  PRJTransfObj::InflationBox result{boxOf(grid.bounds)};
  if (dimension >= 0 && dimension <= 2) {
    const double one = result.box.area(cyclicIndex(dimension, 1) + 1),
                 other = result.box.area(cyclicIndex(dimension, 2) + 1);
    result.usable = !nearlyZero(one) || !nearlyZero(other);
  } else if (dimension == 3) {
    result.usable = !nearlyZero(result.box.volume());
  }
  return result;
}

}  // namespace

// Constraints are kept by the object's own axes, so the global axis is turned back first. If
// reversed is set, the two point opposite ways and the caller has to swap low and high.
PRJTransfObj::DirectedConstraint PRJTransfObj::constraintAlong(int globalAxis) const {
  const auto [axis, reversed] = toLocalAxis(globalAxis);
  return {getGridConstraint(axis, currentProductMode().analysis), reversed};
}

// Only for an object without grid constraints; addGridConstraintsToCollector() tests the opposite,
// so no object enters its box both ways.
void PRJTransfObj::addToGridCollector(GridCollector* boxes, TimeCollector*) {
  std::array<GridConstIF*, 3> constraints{};
  if (!boxes || collectGridConstraints(constraints)) return;
  if (const ZYNDoubleBox box = getGlobalBox(); box.valid) boxes->addBoxFaces(box, this);
}

void PRJTransfObj::addGridConstraintsToCollector(GridCollector* boxes) {
  std::array<GridConstIF*, 3> constraints{};
  if (!boxes || !collectGridConstraints(constraints)) return;
  // What was collected served only as the test. The box is global, so the constraints are looked
  // up again by global axis, whose codes start at 1.
  for (int i = 0; i < 3; ++i) constraints[i] = constraintAlong(i + 1).constraint;
  boxes->applyBoxConstraints(getGlobalBox(), constraints, grid.axisSpaces[0]);
}

// The holder is cleared before it is told, so a call that comes back here during forget() finds
// nothing left to do. Calling twice does no harm.
void PRJTransfObj::leaveGrid() {
  if (GeomGridInterface* const holder = std::exchange(grid.holder, nullptr)) holder->forget(*this);
}

// Gives the subgrid that holds the object, or the holder itself if no subgrid does; null for an
// object outside a grid.
GeomGridInterface* PRJTransfObj::findRegionObject() {
  if (!grid.holder) return nullptr;
  GeomGridInterface* const inner = grid.holder->findSubgridHoldingObject(getGlobalBox(), getRegionSide());
  return inner ? inner : grid.holder;
}

std::vector<GeomGridInterface*> PRJTransfObj::collectRegionObjects() {
  return grid.holder ? grid.holder->collectSubgridsHoldingObject(getGlobalBox(), getRegionSide())
                     : std::vector<GeomGridInterface*>();
}

bool PRJTransfObj::isHeldByGrid(const GeomGridInterface& held) {
  for (const GeomGridInterface* holder : collectRegionObjects()) {
    if (holder == &held) return true;
  }
  return false;
}

void PRJTransfObj::addKeyPoints(float position, int axis, std::optional<Side> side) {
  const int i = axisToIndex(axis);
  if (i < 0) return;
  const ZYNDoubleBox box = computeGlobalBoundingBox();
  const float low = static_cast<float>(box.lo[i]), high = low + static_cast<float>(box.hi[i] - box.lo[i]);
  auto& bounds = grid.bounds[i];
  if ((box.planar && box.axis == axis) || nearlyEqual(low, high)) {
    bounds = {position, position};
  } else if (side) {
    bounds[side == Side::high] = position;
  } else {
    bounds[std::abs(position - high) <= std::abs(position - low)] = position;
  }
}

// Each axis has two bits, low before high: the second axis uses bits 2 and 3. Without a side the
// high one is marked. Bits are only added here, not cleared.
void PRJTransfObj::markThin(int axis, std::optional<Side> side, float distance) {
  constexpr float threshold = 0;
  const int i = axisToIndex(axis);
  if (i < 0) return;
  const bool high = side != Side::low;
  if (distance / static_cast<float>(getGlobalExtentSize()[i]) > threshold) grid.thinFlags |= 1u << (2 * i + high);
}

// Puts the bounds back on the object's global box and lets all six sides inflate, which undoes
// what addKeyPoints() has moved. The thin flags stay.
void PRJTransfObj::resetInflationBox(BoxCache& cache) {
  const ZYNDoubleBox box = getCachedGlobalBox(cache);
  for (int i = 0; i < 3; ++i) {
    grid.inflates[i] = {true, true};
    grid.bounds[i] = {static_cast<float>(box.lo[i]), static_cast<float>(box.hi[i])};
  }
}

PRJTransfObj::InflationBox PRJTransfObj::getInflationBox(int dimension) const { return usableBoxOf(grid, dimension); }

// Goes one step only: the box comes from the reference's own bounds, even if that object has a
// reference too.
PRJTransfObj::InflationBox PRJTransfObj::getEffectiveInflationBox(int dimension) const {
  const PRJTransfObj* const standIn = grid.standIn();
  return (standIn ? standIn : this)->getInflationBox(dimension);
}

// The space between this object's box and that of its reference on one side; the other two axes
// keep this object's extent. With own low 2 and reference low 0, the low gap runs from 0 to 2.
// There is none without a reference or where the two ends meet.
std::optional<ZYNDoubleBox> PRJTransfObj::getReferenceGapBox(Side side, int axisIndex) {
  const PRJTransfObj* const reference = grid.standIn();
  if (!reference) return std::nullopt;
  ZYNDoubleBox gap = getInflationBoxForDimension(3).box;
  const ZYNDoubleBox around = boxOf(reference->grid.bounds);
  double &low = gap.lo[axisIndex], &high = gap.hi[axisIndex];
  if (side == Side::low) {
    // The old low becomes the gap's high end, so it has to be copied before the next line
    // overwrites it.
    high = low;
    low = around.lo[axisIndex];
  } else {
    low = high;
    high = around.hi[axisIndex];
  }
  if (nearlyEqual(low, high)) return std::nullopt;
  // Built anew from its corners, since the ends were changed directly and the validity has to
  // follow from the new ones.
  gap = ZYNDoubleBox::fromCorners(gap.lowerCorner(), gap.upperCorner(), false, 3);
  return gap.valid ? std::optional(gap) : std::nullopt;
}

// Widens the global bounds on each side that may inflate, by what its constraint gives: a high end
// at 1 with 0.1 moves to 1.1. Without constraints the bounds keep their size.
ZYNDoubleBox PRJTransfObj::getInflatedBox() {
  const ZYNDoubleBox bounds = getGlobalBounds();
  Vector3D low = bounds.lowerCorner(), high = bounds.upperCorner();
  if (std::array<GridConstIF*, 3> constraints{}; collectGridConstraints(constraints)) {
    const ZYNDoubleBox extent = getGlobalExtent();
    for (int i = 0; i < 3; ++i) {
      if (grid.inflates[i][0]) low[i] -= getGridConstraintValue(Side::low, i + 1, extent);
      if (grid.inflates[i][1]) high[i] += getGridConstraintValue(Side::high, i + 1, extent);
    }
  }
  ZYNDoubleBox inflated = ZYNDoubleBox::fromCorners(low, high, false, 3);
  // The box is a new one, so invalid bounds have to be carried over or they would be lost.
  inflated.valid = inflated.valid && bounds.valid;
  return inflated;
}

double PRJTransfObj::getGridConstraintValue(Side side, int globalAxis, const ZYNDoubleBox& box) const {
  const auto [constraint, reversed] = constraintAlong(globalAxis);
  // On a reversed axis the global low side is the object's high one. No constraint means no
  // inflation.
  return constraint ? constraint->getInflation(reversed ? oppositeSide(side) : side, globalAxis, box) : 0;
}
