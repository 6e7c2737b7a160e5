/*
 * Turns the numbers of a sloping plate into primitives, boxes and grid constraints. The record is
 * the state they share: derive works out the sides from angle and length or the other way round,
 * and the methods below read both forms. A thin plate becomes a single primitive, while a thick
 * one is cut into solids that are turned to run along its width. Resizing prepares a copy of the
 * record, and moves the plate only after that copy has been accepted.
 */
#include "smartparts/GOSlopingPlate.h"

#include <cmath>
#include <string_view>

#include "attributes/PRJGridConstraintP.h"
#include "data/DataChangeRecord.h"
#include "datasets/SlopingBlockDataSet.h"
#include "files/ProductConfig.h"
#include "geometry/PRJSlopingPlate.h"
#include "model/GridCollector.h"
#include "smartparts/ChildCount.h"
#include "smartparts/SlopeRealiser.h"

using zyndata::Change;

namespace {

// Three cells at least along each step.
GridConstraintAttributeRecord cellsFor(const char* name, double step, double thickness) {
  // A step of 0.3 gives cells of at most 0.1 and at least 0.01. A step close to zero would give no
  // usable size, so a third of the thickness stands in for it.
  auto size = static_cast<float>(step / 3);
  if (nearlyZero(size)) size = static_cast<float>(thickness / 3);
  GridConstraintAttributeRecord record;
  initGridConstraintRecord(record, name);
  record.cellMode = 2;
  record.maximumSize = size;
  record.minimumSize = 0.1f * size;
  record.minimumNumber = 2;
  return record;
}

}  // namespace

// Length 2 at 30 degrees gives an opposite side of 1 and an adjacent one of about 1.73. Sides of 3
// and 4 give a length of 5 and about 36.87 degrees. If a side is missing the plate counts as flat
// or upright, and the length is that of the other side.
void GOSlopingPlate::derive(SlopingPlateRecord& record) {
  if (record.defineUsing == 0) {
    record.opposite = std::sin(record.angle * degree) * record.length;
    record.adjacent = std::cos(record.angle * degree) * record.length;
  } else if (!(record.opposite > 0)) {
    record.angle = 0;
    record.length = record.adjacent;
  } else if (!(record.adjacent > 0)) {
    record.angle = 90;
    record.length = record.opposite;
  } else {
    record.length = std::hypot(record.opposite, record.adjacent);
    record.angle = std::atan2(record.opposite, record.adjacent) / degree;
  }
}

std::vector<uint32_t> GOSlopingPlate::validate() const {
  std::vector<uint32_t> problems;
  // The tests are written as a negated comparison so that a value that is not a number is reported
  // as well.
  if (!(record_.width > 0)) problems.push_back(noWidth);
  if (isBySides()) {
    if (!(record_.opposite > 0)) problems.push_back(noRise);
    if (!(record_.adjacent > 0)) problems.push_back(noRun);
  } else {
    if (!(record_.length > 0)) problems.push_back(noLength);
    if (!(record_.angle > 0 && record_.angle < 90)) problems.push_back(noSlope);
  }
  if (isThick() && !(record_.thickness > 0)) problems.push_back(noThickness);
  // The solids are counted only when all else is in order, because the count is worked out from
  // these same numbers.
  if (isThick() && problems.empty() && tooManyPrimitives({SlopeRealiser(record_).countSolids()})) {
    problems.push_back(tooManySolids);
  }
  return problems;
}

// A thin plate counts as realised whatever the configuration says. Only a thick one depends on it.
bool GOSlopingPlate::isRealised() const { return !isThick() || !productConfig().notRealiseSlopingBlocks(); }

// Primitives

void GOSlopingPlate::makePrimitives() {
  if (isThick()) return makeSolids();
  auto& plate = add<PRJSlopingPlate>("SlopingPlatePrimitive", Vector3D(),
                                     Vector3D{record_.width, record_.adjacent, record_.opposite});
  plate.thickness = record_.thickness;
}

void GOSlopingPlate::makeSolids() {
  const SlopeRealiser slope(record_);
  const double thickness = record_.thickness;
  // The first limits cells along y and the second along z. The solids share the two, so they are
  // made once, before the loop.
  PRJGridConstraintP* const constraints[] = {
      &generate(std::make_unique<PRJGridConstraintP>(cellsFor(getName(), slope.getStepAlongY(), thickness))),
      &generate(std::make_unique<PRJGridConstraintP>(cellsFor(getName(), slope.getStepAlongZ(), thickness)))};
  // Stands the solids along the width: the turn sends their z axis towards negative x, and the
  // shift by the width brings them back. With a width of 2, a point at 0.5 along a solid lies at x
  // = 1.5.
  const Transform3D upright = Transform3D::makeRotation(2, -90) * Transform3D::makeTranslation({record_.width, 0, 0});
  for (const SolidPiece& piece : slope.cut()) {
    PRJTransfObj& solid = add(makeSolid(piece, getOwnerSerial()));
    solid.applyTransform(upright);
    // Only prisms on a long face carry the constraints. Other pieces are placed and left without.
    if (piece.kind != SolidPiece::prism || !slope.isLongFace(piece.quarterTurns)) continue;
    // An unturned prism has its x axis along the plate's z, so its x takes the second constraint
    // and its y the first. An odd number of quarter turns swaps them.
    const bool isTurned = piece.quarterTurns % 2 != 0;  // its own x axis lies along y
    for (int i = 0; i < 2; ++i) solid.attachGridConstraint(*constraints[isTurned ? i : 1 - i], indexToAxis(i));
  }
}

// The solids run along the width, against their own z axis. The sloping face of a prism, which is its face 1, lies on
// the face of the plate that its name tells.
int GOSlopingPlate::childFace(const PRJTransfObj& child, int face) const {
  constexpr int none = -1;
  if (child.getTypeCode() == TypeCode::slopingPlate) return face == 5 || face == 6 ? face : none;
  // The solids run against x, so the plate's face at x = 0 is the far end of each solid, its face
  // 6, and the opposite one is face 5.
  if (face == 1) return 6;
  if (face == 2) return 5;
  constexpr std::string_view tags[] = {"HighY", "LowY", "HighZ", "LowZ"};  // of faces 3 to 6
  // The range is tested first, since it guards the index into the tags.
  const bool isThere = face >= 3 && face <= 6 && child.getTypeCode() == TypeCode::solidPrism &&
                       std::string_view(child.getName()).starts_with(tags[face - 3]);
  return isThere ? 1 : none;
}

// Boxes

Vector3D GOSlopingPlate::getThickness() const {
  if (!isThick()) return {};
  const double angle = record_.angle * degree;
  // This is at right angles to the slope, which runs along (0, cosine, sine). A thickness of 0.1
  // at 30 degrees gives about (0, -0.05, 0.087).
  return {0, -record_.thickness * std::sin(angle), record_.thickness * std::cos(angle)};
}

ZYNDoubleBox GOSlopingPlate::lowerFaceLocalBox() const {
  if (!isThick() || !isValid()) return {};
  return {0, record_.width, 0, record_.adjacent, 0, record_.opposite, false, 3};
}

ZYNDoubleBox GOSlopingPlate::upperFaceLocalBox() const {
  return lowerFaceLocalBox().transformed(Transform3D::makeTranslation(getThickness()));
}

ZYNDoubleBox GOSlopingPlate::getLocalBoundingBox() {
  if (!isValid()) return {};
  const Vector3D through = getThickness();
  // The thickness leans back beyond y = 0 and rises above the upper edge, so it widens the box
  // only at the low end of y and the high end of z. For a thin plate it is zero.
  return {0, record_.width, through.y, record_.adjacent, 0, record_.opposite + through.z, false, 3};
}

ZYNDoubleBox GOSlopingPlate::computeGlobalBoundingBox() {
  return isRealised() ? SmartPart::computeGlobalBoundingBox() : getGlobalBox();
}

ZYNDoubleBox GOSlopingPlate::getCachedGlobalBox(BoxCache& cache) {
  return isRealised() ? SmartPart::getCachedGlobalBox(cache) : PRJTransfObj::getCachedGlobalBox(cache);
}

Transform3D GOSlopingPlate::getEffectiveGlobalRotation() const {
  // The slope is in the primitives and not in the plate's own transform, so the tilt about the
  // width has to be added here.
  return Transform3D::makeRotation(1, record_.angle) * SmartPart::getEffectiveGlobalRotation();
}

void GOSlopingPlate::addToGridCollector(GridCollector* boxes, TimeCollector* times) {
  if (!productConfig().notRealiseSlopingBlocks()) return SmartPart::addToGridCollector(boxes, times);
  if (!boxes) return;
  boxes->addBoxFaces(lowerFaceGlobalBox(), this);
  boxes->addBoxFaces(upperFaceGlobalBox(), this);
}

// Size

bool GOSlopingPlate::resize(const Vector3D& size) {
  const double run = std::abs(size.y), rise = std::abs(size.z);
  // Taken before the record changes, because the shift at the end compares the old low side with
  // the new one.
  const ZYNDoubleBox box = getLocalBoundingBox();
  SlopingPlateRecord wanted = record_;
  wanted.width = std::abs(size.x);
  // If only the width differs, the angle and length stay exactly as they are and are not worked
  // out again from the box.
  if (nearlyEqual(run, box.size().y) && nearlyEqual(rise, box.size().z)) return tryRecord(wanted);

  if (isThick()) {
    // The box of a thick plate exceeds its slope by thickness times sine along y and thickness
    // times cosine along z. The angle therefore does not follow from rise over run and has to be
    // solved for. Without a solution nothing changes.
    const std::optional<double> angle = solveSlopeAngle(run, rise, wanted.thickness, wanted.angle);
    if (!angle) return false;
    const double sine = std::sin(*angle * degree), cosine = std::cos(*angle * degree);
    if (!isBySides()) wanted.length = run * cosine + rise * sine - 2 * wanted.thickness * sine * cosine;
    wanted.angle = *angle;
    wanted.opposite = wanted.length * sine;
    wanted.adjacent = wanted.length * cosine;
  } else {
    // Without thickness the box is just the slope, so a rise of 3 over a run of 4 gives a length
    // of 5.
    wanted.angle = std::atan2(rise, run) / degree;
    wanted.length = std::hypot(rise, run);
    wanted.opposite = rise;
    wanted.adjacent = run;
  }
  if (!tryRecord(wanted)) return false;
  // A steeper thick plate leans further back. With a thickness of 0.1, going from 30 to 45 degrees
  // moves the low side from -0.05 to about -0.071, so the plate is shifted by about 0.021 along
  // its own y axis.
  const double shift = box.lo[1] - getLocalBoundingBox().lo[1];  // the low side along y stays where it was
  translateLocal(getRelativeTransform().transformDirection({0, shift, 0}));
  return true;
}

// Settings

void GOSlopingPlate::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  // A data set of another kind skips these settings and goes straight to the base.
  if (auto* const set = dynamic_cast<zyndata::SlopingBlockDataSet*>(&all)) {
    x(set->constructionLengthUnit, record_.lengthUnit, Change::parameter);
    x(set->angleUnit, record_.angleUnit, Change::parameter);
    x(set->modelingLevel, record_.modelingLevel, Change::geometry, Change::flag15);
    x(set->widthX0, record_.width, Change::geometry);
    x(set->defineUsing, record_.defineUsing, Change::parameter);
    x(set->lengthY0, record_.length, Change::geometry);
    x(set->angle, record_.angle, Change::geometry);
    x(set->opposite, record_.opposite, Change::geometry);
    x(set->adjacent, record_.adjacent, Change::geometry);
    x(set->thicknessZ0, record_.thickness, Change::geometry);
  }
  SmartPart::exchange(x, all);
}
