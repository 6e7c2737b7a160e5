/*
 * Keeps a component, or a pattern of equal ones, in line with the board it lies on, and makes its
 * primitives: solid blocks with heat and junction resistances, or flat heat sources. Every change
 * of position or shape ends in `placeOnBoard`, which works any turn into the record's sizes and
 * pattern. The height is not settled there but when the transform is read, since it depends on the
 * board. Whether the board conducts decides between block and source, and how the heat is divided
 * between the primitives and the two board sides.
 */
#include "smartparts/electronics/GOComponent.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "attributes/PRJSourceP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJThermalP.h"
#include "base/NearlyEqual.h"
#include "datasets/PCBComponentDataSet.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSourceCuboid.h"
#include "smartparts/ChildCount.h"
#include "smartparts/electronics/GOPCB.h"

using zyndata::Access;
using zyndata::Change;
using zyndata::PCBComponentDataSet;

GOComponent::GOComponent(const ComponentRecord& record, Interface::IProperty* material) : PartOfOneMaterial(record) {
  setAttribute(AttributeType::material, material);
  moveToPosition();
}

GOComponent::GOComponent(const ObjectRecord& object, const ComponentRecord& record, Interface::IProperty* material)
    : PartOfOneMaterial(object, record) {
  setAttribute(AttributeType::material, material);
  // The turn and place start from nothing, so that only the record's position counts.
  setRelativeTransform({});
  moveToPosition();
}

bool GOComponent::setFromRecord(const ComponentRecord& record, Interface::IProperty* material) {
  PartOfOneMaterial::setFromRecord(record);
  setAttribute(AttributeType::material, material);
  moveToPosition();
  // The result only reports. Nothing here brings the old values back when it is false, unlike
  // `resize`, which goes through `tryRecord`.
  return isValid();
}

// The position follows the component, and a material that it does not have is none.
void GOComponent::writeReferences(ComponentRecord& record) const {
  record.material = identityOf(getAttachedMaterial());
  // The origin of a turned component is not its low corner: 4 by 2 after a quarter turn from x to
  // y reaches from -2 to 0 in x.
  const Vector3D corner = ZYNDoubleBox(0, record_.lengthX, 0, record_.widthY, 0, record_.heightZ)
                              .transformed(getRelativeTransform())
                              .lowerCorner();
  record.positionX = static_cast<float>(corner.x);
  record.positionY = static_cast<float>(corner.y);
}

// What it asks its board

GOPCB* GOComponent::getBoard() const { return dynamic_cast<GOPCB*>(getParent()); }

// Without a board it counts as lying on one that conducts, so a free component can still be a
// block.
bool GOComponent::boardConducts() const { return !getBoard() || getBoard()->isConducting(); }

double GOComponent::getShareToAir() const { return getBoard() ? getBoard()->getPercentToAir() / 100 : 0; }

bool GOComponent::isSolidBlock() const { return hasGeometry() && record_.solid == 1 && boardConducts(); }

// Place

// Its turn stays, and so does all of a place that rounds to the position.
void GOComponent::moveToPosition() {
  const ZYNDoubleBox one(0, record_.lengthX, 0, record_.widthY, 0, record_.heightZ);
  const Vector3D corner = one.transformed(lastPlace()).lowerCorner();
  // The height goes to 0 with each move; on a board, `getRelativeTransform` puts in the real one.
  const Vector3D position(record_.positionX, record_.positionY, 0);
  // The record holds floats and the place doubles. Comparing as floats keeps the finer digits of a
  // place that has not really moved.
  if (static_cast<float>(corner.x) != record_.positionX || static_cast<float>(corner.y) != record_.positionY) {
    setRelativeTransform(lastPlace() * Transform3D::makeTranslation(position - corner));
  }
  placeOnBoard();
}

// On its board it lies straight: a quarter turn exchanges its length and its width, and those of its pattern. What
// comes at an angle is turned to the nearest quarter about its middle. How high it lies is worked out when somebody
// asks.
void GOComponent::placeOnBoard() {
  const GOPCB* const board = getBoard();
  if (!board || !hasGeometry()) return;
  ComponentRecord& r = record_;
  // The tuple holds copies, so the state before can be compared with the one after, and primitives
  // are rebuilt only for a real change.
  const auto shape = [&r] { return std::tuple(r.lengthX, r.widthY, r.numberInX, r.numberInY, r.pitchInX, r.pitchInY); };
  const auto before = shape();
  const ZYNDoubleBox one(0, r.lengthX, 0, r.widthY, 0, r.heightZ);
  // A count below 1 is possible until `validate` has refused it, and must not make the pattern
  // smaller than one component.
  Vector3D others(std::max(0., (r.numberInX - 1.) * r.pitchInX), std::max(0., (r.numberInY - 1.) * r.pitchInY), 0);
  const ZYNDoubleBox all(0, r.lengthX + others.x, 0, r.widthY + others.y, 0, r.heightZ);
  const Transform3D& now = lastPlace();
  const Vector3D alongX = now.transformDirection({r.lengthX, 0, 0}), alongY = now.transformDirection({0, r.widthY, 0});
  // Edge lengths are measured after the transform, so any scaling in it goes into the record too.
  Vector3D size(alongX.length(), alongY.length(), r.heightZ);
  // Compares how much of both edges lies along their own axes with how much lies along the other
  // ones. For 4 by 2 turned by 30 degrees that is 3.87 against 2.24, and nothing is exchanged; at
  // 60 degrees it is the other way round, and length and width change places. At exactly 45
  // degrees they stay.
  if (std::hypot(alongX.x, alongY.y) < std::hypot(alongX.y, alongY.x)) {
    std::swap(size.x, size.y);
    std::swap(others.x, others.y);
    std::swap(r.numberInX, r.numberInY);
    std::swap(r.pitchInX, r.pitchInY);
  }
  const Vector3D extent = one.transformed(now.withTranslation({})).size();  // no distance rounds it
  // A box around something at an angle is larger than its edges: 4 by 2 at 30 degrees is 4.46
  // wide. Only when both agree does the component already lie straight.
  const bool isSquare = nearlyEqual(extent.x, size.x) && nearlyEqual(extent.y, size.y);
  // When straight, the low corner of the whole pattern stays where it is. Otherwise the middle of
  // the pattern stays and the corner is found from it, with the sizes already exchanged.
  Vector3D corner =
      isSquare ? all.transformed(now).lowerCorner() : now.transformPoint(all.centre()) - (size + others) * 0.5;
  corner.z = now.translation().z;
  r.lengthX = static_cast<float>(size.x);
  r.widthY = static_cast<float>(size.y);
  // Only the shift remains. The turn now lives in the record, so a second call finds nothing to
  // exchange.
  setRelativeTransform(Transform3D::makeTranslation(corner));
  if (shape() != before) rebuildLater();
}

double GOComponent::getHeightOn(const GOPCB& board) const {
  // On side 1 of a conducting board the component reaches down from the surface: with the surface
  // at 0 and a height of 0.01 it starts at -0.01.
  const bool hangsBelow = getSide() == 1 && board.isConducting();
  const double height = board.getSurfaceHeight(getSide()) - (hangsBelow ? record_.heightZ : 0);
  return std::isfinite(height) ? height : 0;  // of a board that cannot be built
}

const Transform3D& GOComponent::getRelativeTransform() const {
  // Works on the stored place, as `placeOnBoard` does; asking for the relative transform here
  // would call this method again.
  const Transform3D& place = lastPlace();
  const GOPCB* const board = hasGeometry() ? getBoard() : nullptr;
  Vector3D corner = place.translation();
  const double height = board ? getHeightOn(*board) : corner.z;
  // Writes only when the board has given another height, so repeated reading changes nothing.
  // `getHeightOn` returns no NaN, which would differ every time.
  if (corner.z != height) {
    corner.z = height;
    const_cast<GOComponent*>(this)->setRelativeTransform(place.withTranslation(corner));
  }
  return place;
}

const PRJComposite::Children& GOComponent::children() {
  getRelativeTransform();  // which they follow
  return PartOfOneMaterial::children();
}

Interface::IProperty* GOComponent::getAttribute(uint32_t type, int face) const {
  Interface::IProperty* const own = PartOfOneMaterial::getAttribute(type, face);
  // Only radiation falls back to the board, and only when the component has none of its own.
  const GOPCB* const board = !own && type == AttributeType::radiation ? getBoard() : nullptr;
  return board ? board->getAttribute(type) : own;
}

void GOComponent::addRotation(double degrees) {
  constexpr double fullTurn = 360;
  rotationAngle_ += degrees;
  // A turn of 350 degrees and another of 20 give 10. The line below also takes a sum that rounding
  // left just short of a full turn back to about 0.
  if (rotationAngle_ >= fullTurn) rotationAngle_ = std::fmod(rotationAngle_, fullTurn);
  if (nearlyEqual(rotationAngle_, fullTurn)) rotationAngle_ -= fullTurn;
}

bool GOComponent::canResizeInDirection(int direction) const {
  const Transform3D toGlobal = getParent() ? getParent()->getGlobalTransform() : Transform3D();
  // The direction is global, so the board's third axis is first carried through the transform of
  // the parent.
  return toGlobal.transformAxis(3).axis == direction;
}

// Size and checks

uint32_t GOComponent::countTogether() const {
  // Lumped, one primitive stands for the whole pattern and carries the power of all.
  return record_.lumpComponents == 1 ? static_cast<uint32_t>(record_.numberInX) * record_.numberInY : 1;
}

ZYNDoubleBox GOComponent::getArrayBox() const {
  // The last component adds its full length, the others one pitch each: three of 10 at a pitch of
  // 15 reach 40. A source is flat, so its box has no height.
  const double x = record_.lengthX + (record_.numberInX - 1.) * record_.pitchInX,
               y = record_.widthY + (record_.numberInY - 1.) * record_.pitchInY;
  return {0, x, 0, y, 0, isSolidBlock() ? record_.heightZ : 0.};
}

ZYNDoubleBox GOComponent::getLocalBoundingBox() { return hasGeometry() && isValid() ? getArrayBox() : ZYNDoubleBox(); }

double GOComponent::getFootprintArea() const {
  // Counts only the components, not the gaps between them, unlike `getArrayBox`.
  return static_cast<double>(record_.lengthX) * record_.widthY * record_.numberInX * record_.numberInY;
}

bool GOComponent::resize(const Vector3D& size) {
  if (!hasGeometry()) return false;
  ComponentRecord wanted = record_;
  // The reverse of `getArrayBox`: counts and pitches stay, and the component takes up the
  // difference. Three at a pitch of 15 resized to 42 become 12 long each. A size too small for the
  // pattern gives a negative length, which `tryRecord` refuses.
  wanted.lengthX = static_cast<float>(std::abs(size.x) - (record_.numberInX - 1.) * record_.pitchInX);
  wanted.widthY = static_cast<float>(std::abs(size.y) - (record_.numberInY - 1.) * record_.pitchInY);
  // A flat size says nothing about the height, so the old one stays.
  if (!nearlyZero(size.z)) wanted.heightZ = static_cast<float>(std::abs(size.z));
  return tryRecord(wanted);
}

std::vector<uint32_t> GOComponent::validate() const {
  const ComponentRecord& r = record_;
  const double share = getShareToAir();
  // Comparisons here and in the rules are negated so that NaN, which fails every comparison,
  // counts as wrong.
  const auto isNoLength = [](float length) { return !(length > 0) || !std::isfinite(length) || nearlyZero(length); };
  const bool hasSurfaces = isSolidBlock();
  // One alone cannot overlap, whatever its pitch.
  const auto exceeds = [](int32_t number, float length, float pitch) { return number > 1 && length > pitch; };
  // A negative count turned into an unsigned number would be huge and report too many primitives
  // besides the real problem.
  const auto count = [](int32_t number) { return static_cast<uint64_t>(std::max(number, 0)); };
  const struct {
    bool isWrong;
    uint32_t code;
  } rules[] = {{r.solid != 0 && !getAttachedMaterial(), noMaterial},
               {!(share >= 0 && share <= 1), wrongShareToAir},
               {!(r.power >= 0), negativePower},
               {isNoLength(r.lengthX), noLength},
               {isNoLength(r.widthY), noWidth},
               {isNoLength(r.heightZ), noHeight},
               {hasSurfaces && !(r.junctionBoardResistance >= 0), negativeBoardResistance},
               {hasSurfaces && !(r.junctionSidesResistance >= 0), negativeSidesResistance},
               {hasSurfaces && !(r.junctionCaseTopResistance >= 0), negativeCaseResistance},
               {r.numberInX < 1, noneInX},
               {r.numberInY < 1, noneInY},
               {exceeds(r.numberInX, r.lengthX, r.pitchInX), overlapInX},
               {exceeds(r.numberInY, r.widthY, r.pitchInY), overlapInY},
               {tooManyPrimitives({count(r.numberInX), count(r.numberInY)}), tooMany}};
  std::vector<uint32_t> problems;
  // The problems come out in the order of the table, and all that apply are reported, not just the
  // first.
  for (const auto& [isWrong, code] : rules) {
    if (isWrong) problems.push_back(code);
  }
  return problems;
}

uint32_t GOComponent::countPrimitives() {
  if (!isValid() || !hasGeometry()) return 0;
  return record_.lumpComponents == 1 ? 1 : static_cast<uint32_t>(record_.numberInX * record_.numberInY);
}

// Heat

double GOComponent::getTotalPowerValue() const {
  // The record holds the power of one component.
  return static_cast<double>(record_.power) * record_.numberInX * record_.numberInY;
}

// Through a board that does not conduct, the rest of the heat reaches its other side.
double GOComponent::getPowerToBoardSide(uint32_t side) const {
  const bool isOwnSide = (side != 0) == (getSide() != 0);
  const double all = getTotalPowerValue();
  // A conducting board gets heat here only for a component without geometry; otherwise its
  // primitives bring the heat in, and counting it here would double it.
  if (boardConducts()) return isOwnSide && !hasGeometry() ? all : 0;
  // With 10 W and 30 percent to the air, the other side gets 7 W. The own side gets the 3 W only
  // without geometry, since the source made in `makePrimitives` carries them otherwise.
  if (!isOwnSide) return (1 - getShareToAir()) * all;
  return hasGeometry() ? 0 : all * getShareToAir();
}

// The primitives

void GOComponent::makePrimitives() {
  if (!hasGeometry()) return;
  const bool isLumped = record_.lumpComponents == 1, isBlock = isSolidBlock();
  const Vector3D size = isLumped ? getArrayBox().size() : Vector3D(record_.lengthX, record_.widthY, 0);
  const int columns = isLumped ? 1 : record_.numberInX, rows = isLumped ? 1 : record_.numberInY;
  // The power of one primitive: of all components when lumped, of a single one when not.
  const double power = static_cast<double>(record_.power) * countTogether();

  // One heat attribute is shared by all the primitives, so it must hold the power of each, not of
  // the pattern.
  Interface::IProperty* heat = nullptr;
  if (isBlock) {
    ThermalAttributeRecord record;
    initThermalRecord(record, getName());
    record.totalPower = static_cast<float>(power);
    record.totalPowerUnit = record_.powerUnit;
    heat = &generate(std::make_unique<PRJThermalP>(record));
  } else {
    heat = &generate(makeHeatSource("DiscreteSource", boardConducts() ? power : power * getShareToAir()));
  }

  std::vector<PRJTransfObj*> blocks;
  for (int i = 0; i < columns; ++i) {
    for (int j = 0; j < rows; ++j) {
      const Vector3D at(i * static_cast<double>(record_.pitchInX), j * static_cast<double>(record_.pitchInY), 0),
          box(size.x, size.y, record_.heightZ);
      if (isBlock) {
        auto& block = add<PRJSolidCuboid>(getName(), at, box);
        if (Interface::IProperty* const material = getAttachedMaterial()) block.attachAttribute(*material);
        block.attachAttribute(*heat);
        blocks.push_back(&block);
      } else {
        auto& plate = add<PRJSourceCuboid>(getName(), at, box);
        plate.attachAttribute(*heat);
        // On side 1 of a conducting board the component reaches down from the surface, so its high
        // face is the one on the board, and the source is flattened there. In all other cases it
        // is the low face.
        const bool isAtHighFace = getSide() == 1 && boardConducts();
        plate.setCollapse(isAtHighFace ? 3 : 1, 3);
        // Without conduction the sides are reversed: the flag is set for side 1 on a conducting
        // board, and for the other side on one that does not conduct.
        plate.setSide((getSide() == 1) == boardConducts());
      }
    }
  }
  for (PRJTransfObj* const block : blocks) {
    // `getAttribute` may answer with the board's radiation, so it is handed down as inherited and
    // not attached as the block's own.
    block->setInherited(AttributeType::radiation, getAttribute(AttributeType::radiation));
  }
  if (isBlock) addJunctionSurfaces(blocks);
}

// The way of the heat from the junction to the faces of a block, as resistances there.
struct GOComponent::Surface {
  const char* name;
  double resistance, area;  // of all together; of one face
  std::vector<int> faces;
};

void GOComponent::addJunctionSurfaces(const std::vector<PRJTransfObj*>& blocks) {
  const bool isLumped = record_.lumpComponents == 1;
  const Vector3D size = isLumped ? getArrayBox().size() : Vector3D(record_.lengthX, record_.widthY, record_.heightZ);
  const double number = countTogether();
  // Of the pair 5 and 6, taking one from 11 leaves the other.
  const int boardFace = getSide() == 0 ? 6 : 5, caseFace = 11 - boardFace;
  const Surface surfaces[] = {
      {"JuncBoardSurf", record_.junctionBoardResistance * number, size.x * size.y, {boardFace}},
      {"JuncCaseSurf", record_.junctionCaseTopResistance * number, size.x * size.y, {caseFace}},
      {"JuncXSidesSurf", record_.junctionSidesResistance * number, size.y * record_.heightZ, {2, 1}},
      {"JuncYSidesSurf", record_.junctionSidesResistance * number, size.x * record_.heightZ, {4, 3}}};
  for (const Surface& surface : surfaces) {
    // No resistance means no surface attribute at all, not one with zeros.
    if (nearlyZero(surface.resistance)) continue;
    const bool facesBoard = surface.faces.front() == boardFace;
    // The attribute takes a resistance for a unit of area. For one component, 2 at a board face of
    // 0.0001 gives 0.0002.
    const auto resistance = static_cast<float>(surface.resistance * surface.area);
    SurfaceAttributeRecord record;
    initSurfaceRecord(record, surface.name);
    // The board face resists only towards a solid. The other faces resist towards the fluid, and
    // towards a solid too unless the components are lumped.
    record.rSurfFluid = facesBoard ? 0 : resistance;
    record.rSurfSolid = facesBoard || !isLumped ? resistance : 0;
    auto& made = generate(std::make_unique<PRJSurfaceP>(record));
    for (PRJTransfObj* const block : blocks) {
      for (const int face : surface.faces) block->attachAttribute(made, face);
    }
  }
}

// Settings

void GOComponent::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<PCBComponentDataSet*>(&all)) {
    set->componentMaterial.initAttachment(getAttachedMaterial(), false);
  }
  PartOfOneMaterial::fillDataSet(all);
}

void GOComponent::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<PCBComponentDataSet*>(&all)) {
    ComponentRecord& r = record_;
    // Its place follows here, so that undo knows of it.
    const auto placing = [this](auto& field) {
      // The setter writes the field and places the component at once. It holds references into
      // `record_`, so it must not outlive the exchange.
      return Access{[&field] { return field; }, [this, &field](const auto& value) { field = value, placeOnBoard(); }};
    };
    x(set->powerUnit, r.powerUnit, Change::parameter);
    x(set->constructionLengthUnit, r.lengthUnit, Change::parameter);
    x(set->resistanceUnit, r.resistanceUnit, Change::parameter);
    x(set->power, r.power, Change::power, Change::parameter);
    // Lengths, counts and pitches are written without placing; `applyDataSet` does that once all
    // of them are in.
    x(set->lengthX0, r.lengthX, Change::geometry);
    x(set->widthY0, r.widthY, Change::geometry);
    x(set->heightZ0, placing(r.heightZ), Change::geometry);
    x(set->sideOfBoard, placing(r.sideOfBoard), Change::geometry);
    x(set->modelingOption,
      Access{[&r] { return r.discrete == 0 ? 0u
                           : r.solid == 1  ? 2u
                                           : 1u; },
             [this, &r](uint32_t option) {
               r.discrete = option != 0;
               r.solid = option == 2;
               placeOnBoard();
             }},
      Change::geometry);
    x(set->junctionBoardResistance, r.junctionBoardResistance, Change::parameter);
    x(set->junctionCaseTopResistance, r.junctionCaseTopResistance, Change::parameter);
    x(set->junctionSidesResistance, r.junctionSidesResistance, Change::parameter);
    // Counts change the power as well as the shape, since the total is the power of one times
    // their number.
    x(set->numberInX0, r.numberInX, Change::power, Change::geometry);
    x(set->numberInY0, r.numberInY, Change::power, Change::geometry);
    x(set->pitchInX0, r.pitchInX, Change::geometry);
    x(set->pitchInY0, r.pitchInY, Change::geometry);
    x(set->lumpComponents, r.lumpComponents, Change::geometry);
  }
  PartOfOneMaterial::exchange(x, all);
}

// A block needs a material, and gets a plastic one where nobody chooses; what is no block loses it.
void GOComponent::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<PCBComponentDataSet*>(&next);
  auto* const old = dynamic_cast<PCBComponentDataSet*>(&previous);
  // Both must be read before the new values and the new material are taken over below, or the
  // change could no longer be seen.
  const bool wasSolid = record_.solid == 1;
  Interface::IProperty* const before = getAttachedMaterial();
  if (now && old) exchangeMaterial(now->componentMaterial, old->componentMaterial, record);
  PartOfOneMaterial::applyDataSet(next, previous, record);
  // Acts only when the component becomes a block or stops being one. A set that holds previous
  // values gets no material chosen for it.
  if (now && old && !next.holdsPrevious && wasSolid != (record_.solid == 1)) {
    zyndata::AttributeResolver* const resolver = now->getAttributeResolver();
    Interface::IProperty* wanted = nullptr;
    if (record_.solid == 1) {
      wanted = getAttachedMaterial();
      // A material already attached is kept. Without a resolver none is found, and `validate` then
      // reports the missing material.
      if (!wanted && resolver) wanted = resolver->findMaterialByName("Typical Plastic Package", getTypeCode(), 1);
    }
    if (wanted != getAttachedMaterial()) {
      notifyAttachmentChange(wanted, AttributeType::material, resolver, 0);
      // The old set gets the material from before the whole change, so that going back restores
      // it.
      old->componentMaterial.setAttachment(before, false);
      record.addChangedAttribute(AttributeType::material);
    }
  }
  // Runs even when nothing was exchanged above, because sizes and pattern may have changed without
  // being placed.
  placeOnBoard();
}
