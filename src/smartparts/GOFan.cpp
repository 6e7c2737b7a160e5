/*
 * Turns a few lengths and an air attribute into the primitives that stand for a fan. A record
 * fills `shape_` and `air_`, `validate` judges them, and `makePrimitives` derives the face, the
 * heat and, for deep models, the body from them. In a rectangular fan `hub` and `outer` hold the
 * lengths along x and y, so code that reads them has to ask `isRectangular` first. `air_` is empty
 * until a record has come, and the built face refers to it, so it must outlive the primitives. A
 * new size is tried on `shape_` and taken back when the fan would not be valid.
 */
#include "smartparts/GOFan.h"

#include <cmath>
#include <numbers>

#include "attributes/PRJResistanceP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "geometry/PRJFanPrimRectangle.h"
#include "geometry/PRJResistanceCuboid.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSourceCuboid.h"
#include "smartparts/GOHoledCuboid.h"

using std::numbers::pi;

namespace {

constexpr const char* heatName = "FanPower";

std::unique_ptr<PRJThermalP> makeHubHeat(double power) {
  ThermalAttributeRecord record;
  initThermalRecord(record, heatName).totalPower = static_cast<float>(power);
  return std::make_unique<PRJThermalP>(record);
}

// Of deep fans that were given none. It lets all air through.
std::unique_ptr<PRJResistanceP> makeOpenResistance() {
  ResistanceAttributeRecord record;
  for (ResistanceDirectionData& direction : record.directions) direction.lengthScale = direction.powerIndex = 1;
  record.angleVector = {0, 0, 1};
  return std::make_unique<PRJResistanceP>(record);
}

// Makes a plate of a primitive that has a metre of depth.
void flatten(PRJTransfObj& primitive) {
  // Callers give the primitive a z size of 1, which this collapses onto its low z face.
  constexpr int toLowFace = 1, alongZ = 3;
  primitive.setCollapse(toLowFace, alongZ);
}

}  // namespace

GOFan::GOFan(const FanRecord& record, PRJTransientP* transient, Interface::IProperty* base, Interface::IProperty* hub) {
  setFromRecord(record, transient, base, hub);
}

GOFan::GOFan(const ObjectRecord& object, const FanRecord& record, PRJTransientP* transient, Interface::IProperty* base,
             Interface::IProperty* hub)
    : Primitive(object) {
  setRotation(object.rotation);
  constructionLengthUnit = object.constructionLengthUnit;
  setFromRecord(record, transient, base, hub);
}

GOFan::GOFan(const GOFan& other) : Primitive(other), shape_(other.shape_), air_(other.air_) {
  setRotation(other.getRotation());
  constructionLengthUnit = other.constructionLengthUnit;
}

// A source without the air attribute leaves the one here in place, while shape and base part are
// still replaced.
GOFan& GOFan::operator=(const GOFan& other) {
  if (this == &other) return *this;
  Primitive::operator=(other);
  shape_ = other.shape_;
  if (other.air_) air_ = other.air_;
  return *this;
}

// Members are destroyed after this body, so the primitives have to go here, while `air_` still
// exists.
GOFan::~GOFan() { deletePrimitives(); }  // which refer to the attributes

// Records

void GOFan::takeShape(const FanRecord& record) {
  constexpr uint32_t front = 1;
  // A model number beyond the enum falls back to `deep4Facets`, which keeps the table of steps in
  // `makeBody` within its bounds.
  shape_ = {.model = record.fanModel <= deep12FacetsSquareHub ? record.fanModel : uint32_t{deep4Facets},
            .hub = record.hubDiameter,
            .outer = record.outerDiameter,
            .depth = record.depth,
            .lengthUnit = record.constructionLengthUnit,
            .isAtFront = record.primitiveLocation == front};
}

bool GOFan::setFromRecord(const FanRecord& record, PRJTransientP* transient, Interface::IProperty* base,
                          Interface::IProperty* hub) {
  takeShape(record);
  // An attribute that is already there is refilled in place, so a face built earlier still refers
  // to a living object.
  air_ ? air_->setFromRecord(record, transient) : void(air_.emplace(record, transient));
  // Null clears the piece, so a call without materials removes those that the fan had.
  setMaterial("base", base);
  setMaterial("hub", hub);
  rebuildLater();
  return isValid();
}

FanRecord GOFan::getRecord() const {
  FanRecord record;
  // The attribute writes first; the fan's own identity, lengths and materials are then set on top
  // of it.
  if (air_) air_->toRecord(record);
  record.identity = getIdentity();
  record.fanModel = shape_.model;
  record.hubDiameter = shape_.hub;
  record.outerDiameter = shape_.outer;
  record.depth = shape_.depth;
  record.constructionLengthUnit = shape_.lengthUnit;
  record.primitiveLocation = shape_.isAtFront;
  record.baseMaterial = identityOf(getBaseMaterial());
  record.hubMaterial = identityOf(getHubMaterial());
  return record;
}

// Checks

bool GOFan::squareHubFits(double hub, double outer) {
  // The side gives the square the area of the circle, and its diagonal has to stay below the outer
  // diameter. Hub 0.7 in outer 1: side 0.620, diagonal 0.877, fits. The hub may thus be at most
  // about 0.798 of the outer diameter.
  const double side = hub * std::sqrt(pi / 4);
  return side * std::numbers::sqrt2 < outer;
}

bool GOFan::hubFitsOuter(double hub, double outer) const {
  return isRectangular() || (hasSquareHub() ? squareHubFits(hub, outer) : hub < outer);
}

std::vector<uint32_t> GOFan::validate() const {
  // The checks below read `air_`, so without it this is the one problem reported.
  if (!air_) return {noAttribute};
  const auto [model, hub, outer, depth, unit, isAtFront] = shape_;
  const float spread = air_->getSpreadAngle();
  const bool isAxial = !isRectangular();
  // The comparisons are negated, as in `!(hub > 0)`, so that a NaN counts as a problem, too.
  const struct {
    Problem problem;
    bool isThere;
  } rows[] = {{noLengthX, !isAxial && !(hub > 0)},
              {noLengthY, !isAxial && !(outer > 0)},
              {negativeHub, isAxial && !(hub >= 0)},
              {noOuterDiameter, isAxial && !(outer > 0)},
              {hubNotSmaller, isAxial && !(hub < outer)},
              {noDepth, isDeep() && !(depth > 0)},
              {squareHubTooLarge, hasSquareHub() && !squareHubFits()},
              {wrongSpreadAngle, isAxial && !(spread >= 10 && spread <= 90)},
              {noDeratingFactor, !(air_->getFactor() > 0)},
              {negativePower, !(air_->getInputPower() >= 0)}};
  std::vector<uint32_t> problems;
  for (const auto& [problem, isThere] : rows) {
    if (isThere) problems.push_back(problem);
  }
  // `simple2D` draws no hub, so a hub as large as the fan does no harm there: hub 2 in outer 1 is
  // valid if nothing else is wrong.
  const bool isSound = model == simple2D && problems == std::vector<uint32_t>{hubNotSmaller};
  return isSound ? std::vector<uint32_t>() : problems;
}

// Air and power

void GOFan::setTransient(PRJTransientP* transient) {
  if (air_) air_->setTransient(transient);
}

bool GOFan::getRunningPower(float& power) const {
  if (!isRunning()) return false;
  power = air_->getDeratedPower();
  return true;
}

bool GOFan::getTotalPower(double& power, PowerMemo*) {
  float running;
  if (!getRunningPower(running)) return false;
  power = running;
  return true;
}

// Attributes

Interface::IProperty* GOFan::findMaterial(AttachFace piece) const {
  PRJEntity* const material = attachments().find("material", piece);
  return material ? material->asProperty() : nullptr;
}

void GOFan::setMaterial(AttachFace piece, Interface::IProperty* material) {
  attachments().attach(material ? &material->entity() : nullptr, "material", piece);
}

// The face is ignored. A material goes to cowl and hub alike, a transient into the air attribute,
// which must exist, and the next three types to the base class; other types are refused.
bool GOFan::attachAttribute(Interface::IProperty& attribute, int) {
  switch (attribute.getTypeCode()) {
    case AttributeType::material:
      setMaterial("base", &attribute);
      setMaterial("hub", &attribute);
      return true;
    case AttributeType::transient: {
      auto* const transient = dynamic_cast<PRJTransientP*>(&attribute);
      if (!transient || !air_) return false;
      setTransient(transient);
      return true;
    }
    case AttributeType::resistance:
    case AttributeType::thermal:
    case AttributeType::radiation:
      return Primitive::attachAttribute(attribute);
    default:
      return false;
  }
}

bool GOFan::detachAttribute(uint32_t type, int) {
  switch (type) {
    case AttributeType::material:
      setMaterial("base", nullptr);
      setMaterial("hub", nullptr);
      return true;
    case AttributeType::transient:
      clearTransient();
      // Succeeds whenever there is an air attribute, even if it had no transient.
      return air_.has_value();
    case AttributeType::resistance:
    case AttributeType::thermal:
    case AttributeType::radiation:
      return Primitive::detachAttribute(type);
    default:
      return false;
  }
}

Interface::IProperty* GOFan::getAttribute(uint32_t type, int face) const {
  // For material the hub's own answers for the whole fan; without one the base class looks
  // further. `getAttributeOrigin` has to decide by the same test, or origin and attribute would
  // not match.
  Interface::IProperty* const hub = type == AttributeType::material ? getHubMaterial() : nullptr;
  return hub ? hub : Primitive::getAttribute(type, face);
}

int GOFan::getAttributeOrigin(uint32_t type, int face) const {
  const bool isHubs = type == AttributeType::material && getHubMaterial();
  return isHubs ? int{AttributeOrigin::object} : Primitive::getAttributeOrigin(type, face);
}

// Primitives

uint32_t GOFan::countPrimitives() {
  if (!isValid()) return 0;
  // A turned fan is the face alone; otherwise the heat source comes with it, and `hub2D` adds its
  // flat hub.
  if (isRectangular()) return isTurned() ? 1 : 2;
  return isDeep() ? 35 : shape_.model == hub2D ? 3 : 2;
}

void GOFan::makePrimitives() {
  // A fan that is off or has failed keeps its primitives, with a heat of zero.
  const double power = isRunning() ? air_->getInputPower() : 0;
  const double width = isRectangular() ? shape_.hub : shape_.outer;
  // With depth 0.5 and the face at the front, the face stands at z = 0.5, while the heat source
  // stays at z = 0.
  const Vector3D size{width, shape_.outer, 1}, place{0, 0, isDeep() && shape_.isAtFront ? shape_.depth : 0};
  if (!isTurned()) {  // a turned fan has no heat
    auto& source = add<PRJSourceCuboid>(heatName, Vector3D(), size);
    flatten(source);
    source.attachAttribute(generate(makeHeatSource(heatName, power)));
  }
  auto& face = add<PRJFanPrimRectangle>("FanPrimitive", place, size);
  flatten(face);
  // The rotation is given to the face, not to the fan's own frame, which is why the global box has
  // to be taken from the face.
  if (isRectangular()) face.setRotation(getRotation());
  face.setFanAttribute(*air_);

  if (!isRectangular() && shape_.model == hub2D && !nearlyZero(shape_.hub)) makeFlatHub();
  if (isDeep()) makeBody(power);
}

// A square that leaves as much of the square face open as there is between the two circles.
void GOFan::makeFlatHub() {
  const auto& [model, hub, outer, depth, unit, isAtFront] = shape_;
  // Outer 2 and hub 1 leave a ring of 2.356, so the square gets 4 - 2.356 = 1.644: side 1.282,
  // margin 0.359. The root cannot be of a negative number, since the ring is smaller than the
  // outer square.
  const double side = std::sqrt(outer * outer - pi / 4 * (outer * outer - hub * hub)), margin = (outer - side) / 2;
  flatten(add<PRJSolidCuboid>("Hub", Vector3D{margin, margin, 0}, Vector3D{side, side, 1}));
}

void GOFan::makeBody(double power) {
  // Indexed by `shape_.model`; the square-hub models repeat the steps of their round counterparts,
  // because the cowl has the same facets.
  constexpr int32_t steps[] = {0, 0, 0, 1, 2, 1, 2};  // by model
  const double width = shape_.outer, depth = shape_.depth, middle = width / 2;
  const auto cylinder = [&](std::string_view name, uint32_t keptMeasure, double radius) {
    CylinderRecord record;
    record.identity.setName(name);
    record.keptMeasure = keptMeasure;
    record.stepCount = steps[shape_.model];
    record.radius = radius;
    record.height = depth;
    return record;
  };
  // The cowl must exist before the hub, whose area is worked out from the cowl's open area.
  auto& cowl = add(std::make_unique<GOHoledCuboid>(cylinder("Cowl", KeptMeasure::width, middle)));
  cowl.translateLocal({middle, middle, 0});
  if (Interface::IProperty* const material = getBaseMaterial()) cowl.attachAttribute(*material);

  // The hub leaves as much of the cowl open as there is between the two circles.
  const double ring = pi / 4 * (width * width - shape_.hub * shape_.hub);
  // With width 2, hub 1 and an open area of, say, 3.5, the hub gets 3.5 - 2.356 = 1.144, as a
  // square a side of 1.07. The lower bound of 0 keeps the roots below from a negative area.
  const double area = nearlyZero(shape_.hub) ? 0 : std::max(0., cowl.getOpenArea() - ring);
  PRJTransfObj* hub;
  if (hasSquareHub()) {
    const double side = std::sqrt(area), margin = (width - side) / 2;
    hub = &add<PRJSolidCuboid>("Hub", Vector3D{margin, margin, 0}, Vector3D{side, side, depth});
  } else {
    hub = &add(std::make_unique<GOCylinder>(cylinder("Hub", KeptMeasure::area, std::sqrt(area / pi))));
    hub->translateLocal({middle, middle, 0});
  }
  if (Interface::IProperty* const material = getHubMaterial()) hub->attachAttribute(*material);
  hub->attachAttribute(generate(makeHubHeat(power)));

  // At the end without the face.
  constexpr int alongZ = 3;
  auto& obstacle = add<PRJResistanceCuboid>("Resistance", Vector3D(), Vector3D{width, width, depth});
  // 1 collapses onto the low face, as in `flatten`, and is right when the fan's face is at the
  // high end.
  obstacle.setCollapse(shape_.isAtFront ? 1 : 3, alongZ);
  obstacle.attachAttribute(hasResistance() ? *getAttribute(AttributeType::resistance) : generate(makeOpenResistance()));
}

// Size and boxes

bool GOFan::isTurned() const {
  // Round fans never count as turned, whatever rotation they hold.
  return isRectangular() && getRotation().axis != 0 && !nearlyZero(getRotation().degrees);
}

ZYNDoubleBox GOFan::getLocalBoundingBox() {
  if (!isValid()) return {};
  const double width = isRectangular() ? shape_.hub : shape_.outer;
  // A flat fan reports no depth, though `shape_.depth` may hold one.
  return {0, width, 0, shape_.outer, 0, isDeep() ? shape_.depth : 0, !isDeep(), 3};
}

ZYNDoubleBox GOFan::computeGlobalBoundingBox() {
  if (isTurned()) {
    // The face must be up to date before its box is read. If no face was built, the ordinary box
    // below is the answer.
    build();
    for (const auto& primitive : primitives()) {
      if (primitive->getTypeCode() == TypeCode::fanPrimRectangle) return primitive->computeGlobalBoundingBox();
    }
  }
  return getGlobalBox();
}

void GOFan::fillObjectRecord(ObjectRecord& record, bool global) {
  Primitive::fillObjectRecord(record, global);
  if (global) record.size = getRelativeExtentSize();
}

// Of a round fan, the side that changes becomes the diameter.
bool GOFan::resize(const Vector3D& size) {
  const Shape before = shape_;
  const auto along = [&](int i) {
    return nearlyZero(size[i]) ? 0 : std::abs(size[i]);
  };  // nothing but a rounding error
  const double x = along(0), y = along(1), z = along(2);
  if (isRectangular()) {
    shape_.hub = x;
    shape_.outer = y;
  } else {
    // From diameter 2, a request of 2 by 3 gives 3, and one of 3 by 4 gives 3, since x goes first
    // when it has changed.
    shape_.outer = nearlyEqual(x, before.outer) ? y : x;
    if (isDeep() || z > 0) shape_.depth = z;  // a flat fan keeps the depth that it does not show
  }
  if (isValid()) {
    rebuildLater();
    return true;
  }
  // A refused size leaves the fan as it was; a deep fan, for example, refuses a depth of 0.
  shape_ = before;
  return false;
}

void GOFan::adjustGlobalSize(const Vector3D& size, int mode) {
  if (isRectangular()) return setGlobalSize(size, mode);
  const Shape before = shape_;
  const Transform3D place = getRelativeTransform();
  const double x = std::abs(size.x), y = std::abs(size.y), z = std::abs(size.z);
  // Otherwise `resize` could refuse a smaller diameter because the old hub no longer fits.
  shape_.hub = 0;  // fits any size
  const bool isTaken = takeGlobalSize(size, mode);
  // The diameter is the measure that two sides share: 2 by 2 by 0.5 and 0.5 by 2 by 2 both give a
  // hub of 1.6.
  shape_.hub = 0.8 * (nearlyEqual(x, y) || nearlyEqual(x, z) ? x : y);
  if (isTaken && isValid()) return;
  // Shape and place go back together, as taking the size may have changed both.
  shape_ = before;
  setRelativeTransform(place);
}

// A turned fan becomes the diagonal of the box that is asked for. Its origin stays.
bool GOFan::takeGlobalSize(const Vector3D& size, int mode) {
  if (!isTurned()) return Primitive::takeGlobalSize(size, mode);
  const auto [axis, degrees] = getRotation();
  // Turning about x tilts the y side and turning about y the x side; other axes are refused.
  if (axis > 2) return false;
  Vector3D own = toLocalDirection(size);
  double& turned = axis == 1 ? own.y : own.x;
  // Has to come before `turned` is overwritten. About x, a box with y 3 and z 4 gives an angle of
  // 53.13 degrees and a length of 5.
  const double angle = std::atan2(std::abs(own.z), std::abs(turned)) * 180 / pi;
  turned = std::hypot(turned, own.z);
  // Comes before the rotation is set, so a refused size leaves the angle alone.
  if (!resize(own)) return false;
  // The angle found lies between 0 and 90, so the old sign is put back to keep the direction of
  // the tilt.
  setRotation({axis, std::copysign(angle, degrees)});
  return true;
}
