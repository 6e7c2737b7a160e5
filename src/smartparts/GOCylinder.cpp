#include "smartparts/GOCylinder.h"

#include <numbers>

#include "data/DataChangeRecord.h"
#include "datasets/EDAComponentDataSet.h"
#include "files/ProductConfig.h"
#include "hostdata/CylinderDataSet.h"
#include "smartparts/ChildCount.h"
#include "smartparts/SolidPiece.h"

using std::numbers::pi;
using zyndata::Change;

namespace {

// The cross-section as blocks and prisms, corner by corner from the y axis on. At each of the four sides a strip
// reaches in as far as the corner, until the square in the middle is left; prisms fill the steps beside the strips.
std::vector<SolidPiece> cutPolygon(const std::vector<Point2D>& corners, double step, double height, bool usesPrisms) {
  const double diagonal = pi / 4.01, end = step / 2 + pi / 3.99;  // a corner between them is that of the square
  std::vector<SolidPiece> pieces;
  pieces.reserve(6 * corners.size());
  for (std::size_t k = 0; k < corners.size(); ++k) {
    const double angle = (static_cast<double>(k) + 0.5) * step;
    const auto [x, y] = corners[k];
    if (diagonal <= angle && angle <= end) {
      pieces.push_back({SolidPiece::block, "Cuboid Centre", {2 * y, 2 * y, height}, {-y, -y, 0}});
    }
    if (k == 0) continue;
    const auto [innerX, outerY] = corners[k - 1];
    const double depth = outerY - y;
    if (angle <= end) {
      for (int side = 0; side < 4; ++side) {  // high y, high x, low y, low x
        const double across = side < 2 ? y : -outerY;
        const bool liesAlongX = side % 2 == 0;
        pieces.push_back({SolidPiece::block, "Cuboid " + std::to_string(4 * k - 3 + side),
                          liesAlongX ? Vector3D{2 * innerX, depth, height} : Vector3D{depth, 2 * innerX, height},
                          liesAlongX ? Vector3D{-innerX, across, 0} : Vector3D{across, -innerX, 0}});
      }
    }
    if (!usesPrisms) continue;
    for (int i = 0; i < 4; ++i) {
      const auto [toX, toY] = quarters[i];
      pieces.push_back(makePrism("Prism " + std::to_string(4 * k - 3 + i), {toX * innerX, toY * y},
                                 {toX * (x - innerX), toY * depth}, height));
    }
  }
  return pieces;
}

}  // namespace

uint64_t GOCylinder::countSolidsOf(const CylinderRecord& record) {
  if (record.stepCount < 0) return 0;
  const auto steps = static_cast<uint64_t>(record.stepCount);
  return 1 + (steps + 1) / 2 * 4 + (record.usePrisms == 1 ? 4 * steps : 0);
}

std::vector<uint32_t> GOCylinder::validate() const {
  std::vector<uint32_t> problems;
  if (record_.stepCount < 0) problems.push_back(negativeSteps);
  if (!(record_.radius > 0)) problems.push_back(noRadius);
  if (!(record_.height > 0)) problems.push_back(noHeight);
  if (tooManyPrimitives({countSolids()})) problems.push_back(tooManySolids);
  return problems;
}

uint32_t GOCylinder::countPrimitives() {
  if (!isValid()) return 0;
  return static_cast<uint32_t>(record_.stepCount) * (record_.usePrisms == 1 ? 5 : 1) + 1;
}

bool GOCylinder::isRealised() const { return !productConfig().notRealiseCylinders(); }

// The cross-section

double GOCylinder::getStepAngle() const { return pi / (2 * (record_.stepCount + 1.)); }

// With n sides in a quarter and the angle a of each, the polygon has the area 2 n r^2 sin(a) and the stair the area
// 2 r^2 ((n - 1) sin(a) + tan(a / 2)). Their perimeters are 8 n r sin(a / 2) and 8 r cos(a / 2).
double GOCylinder::getPolygonRadius() const {
  const double sides = record_.stepCount + 1., angle = getStepAngle();
  const bool isPolygon = record_.usePrisms == 1;
  switch (record_.keptMeasure) {
    case KeptMeasure::area:
      return record_.radius *
             std::sqrt(pi / 2 /
                       (isPolygon ? sides * std::sin(angle) : (sides - 1) * std::sin(angle) + std::tan(angle / 2)));
    case KeptMeasure::perimeter:
      return record_.radius * pi / 4 / (isPolygon ? sides * std::sin(angle / 2) : std::cos(angle / 2));
    case KeptMeasure::width:
      return record_.radius / std::cos(angle / 2);
    default:
      return 0;
  }
}

double GOCylinder::getHalfWidth() const { return getPolygonRadius() * std::cos(getStepAngle() / 2); }

// The same lengths along both axes, so that faces that belong together lie in one plane to the last bit.
std::vector<Point2D> GOCylinder::getQuarter() const {
  const double radius = getPolygonRadius(), angle = getStepAngle();
  std::vector<Point2D> corners(static_cast<std::size_t>(record_.stepCount) + 1);
  for (std::size_t k = 0; k < corners.size(); ++k) {
    corners[k].x = corners[corners.size() - 1 - k].y = radius * std::sin((static_cast<double>(k) + 0.5) * angle);
  }
  return corners;
}

void GOCylinder::makePrimitives() {
  for (const SolidPiece& piece : cutPolygon(getQuarter(), getStepAngle(), record_.height, record_.usePrisms == 1)) {
    add(makeSolid(piece, getOwnerSerial()));
  }
}

// Box and size

ZYNDoubleBox GOCylinder::getLocalBoundingBox() {
  if (!isValid()) return {};
  const double half = getHalfWidth();
  return {-half, half, -half, half, 0, record_.height};
}

// Of the two sides that are asked for, the one that the cross-section follows.
static double chooseSide(double x, double y, double before) {
  const bool followsX = (y > x && !nearlyEqual(x, before)) || nearlyEqual(y, before);
  return followsX ? x : y;
}

bool GOCylinder::resizeBox(const Vector3D& size) {
  const double width = 2 * getHalfWidth(), side = chooseSide(std::abs(size.x), std::abs(size.y), width);
  CylinderRecord wanted = record_;
  if (!nearlyEqual(side, width)) wanted.radius *= side / width;
  wanted.height = std::abs(size.z);
  return tryRecord(wanted);
}

bool GOCylinder::resize(const Vector3D& size) {
  const double radius = record_.radius, width = 2 * getHalfWidth();
  // A side as long as the box has it now is not meant to change, although the circle may be wider than the box.
  const auto diameterFor = [&](double side) {
    return nearlyEqual(std::abs(side), width) ? 2 * radius : std::abs(side);
  };
  const double x = diameterFor(size.x), y = diameterFor(size.y);
  CylinderRecord wanted = record_;
  wanted.radius = chooseSide(x, y, 2 * radius) / 2;
  wanted.height = std::abs(size.z);
  if (!tryRecord(wanted)) return false;
  translateLocal(getRelativeTransform().transformDirection({x / 2 - radius, y / 2 - radius, 0}));
  return true;
}

// Settings

void GOCylinder::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::CylinderDataSet*>(&all)) {
    x(set->radius, record_.radius, Change::geometry, Change::cylinder);
    x(set->height, record_.height, Change::geometry);
    x(set->sizeLengthUnit, record_.lengthUnit, Change::parameter);
    x(set->stepCount, record_.stepCount, Change::geometry);
  }
  BoardComponentBody::exchange(x, all);
}

void GOCylinder::getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group) {
  BoardComponentBody::getFaceAttributes(type, group);
  if (type == AttributeType::radiation) promoteFaceSevenAttachment(type, group);
}

void GOCylinder::fillEDAComponentData(zyndata::GenObjSizeDataSet& set) {
  BoardComponentBody::fillEDAComponentData(set);
  if (auto* const component = dynamic_cast<zyndata::EDAComponentDataSet*>(&set)) {
    component->radius.initValue(record_.radius);
    component->lengthZo.initValue(record_.height);
  }
}
