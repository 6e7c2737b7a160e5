// How a material conducts heat and current.
#include <algorithm>
#include <limits>
#include <numbers>

#include "attributes/PRJMaterialP.h"
#include "base/NearlyEqual.h"

// Thermal conductivity

float& PRJMaterialP::constantOf(Component component) {
  // The result is a reference, so exchangeComponent can write through it. Components share slots:
  // inPlane uses the same float as alongX, and normal falls to the default and uses that of
  // alongZ. A write to one of a pair therefore changes the other.
  switch (component) {
    case isotropic:
      return data.conductivity;
    case alongX:
    case inPlane:
      return data.directional[0];
    case alongY:
      return data.directional[1];
    default:
      return data.directional[2];
  }
}

// Direction 1 is x, 2 is y, and any other number counts as z. The same direction leads to
// different components by type: direction 2 gives isotropic, inPlane or alongY.
PRJMaterialP::Component PRJMaterialP::getComponentForDirection(int direction) const {
  const bool isX = direction == 1, isY = direction == 2;
  if (isIsotropic()) return isotropic;
  if (isBiaxial()) return isX || isY ? inPlane : normal;
  return isX ? alongX : isY ? alongY : alongZ;
}

float PRJMaterialP::getConductivityAt(int direction, float temperature) const {
  const Component component = getComponentForDirection(direction);
  // A flag of 0 takes the constant and ignores the temperature, 1 reads the curve, and any other
  // flag gives 0.
  const uint32_t fromCurve = data.fromCurve[component];
  return fromCurve == 0 ? constantOf(component) : fromCurve == 1 ? curves_[component].valueAt(temperature) : 0;
}

OrderedCurve PRJMaterialP::getConductivityCurve(int direction) const {
  const Component component = getComponentForDirection(direction);
  if (data.fromCurve[component] == 1) return curves_[component];
  OrderedCurve curve;
  // A constant becomes a curve of a single point at x = 0, so a constant of 5 gives (0, 5). A flag
  // other than 0 or 1 leaves the curve empty, in line with the 0 from getConductivityAt.
  if (data.fromCurve[component] == 0) curve.add({0, constantOf(component)}, SameX::putInFront);
  return curve;
}

ValueRecord PRJMaterialP::getConductivityRecord() const {
  return {.value = data.conductivity, .directional = data.directional, .fromCurve = data.fromCurve};
}

// Takes over constants and flags but neither the conductivity type nor the curves. A flag of 1 in
// the record therefore refers to whatever curve the material already holds.
void PRJMaterialP::setConductivityFromRecord(const MaterialAttributeRecord& record) {
  data.conductivity = record.conductivity;
  data.directional = record.directional;
  data.fromCurve = record.fromCurve;
  valuesChanged();
}

bool PRJMaterialP::isComponentConstant(uint32_t component) const {
  // The bound is tested first, so an index out of range gives false and is not used to read the
  // array.
  return component < components && data.fromCurve[component] == 0;
}

bool PRJMaterialP::isConstantConductivity() const {
  const auto all = [this](Component first, Component last) {
    // Walks the flags from first to last inclusive, so it relies on the enum keeping inPlane next
    // to normal, and alongX to alongZ in one run. A new component placed between them would be
    // tested too.
    return std::all_of(&data.fromCurve[first], &data.fromCurve[last] + 1, [](uint32_t flag) { return flag == 0; });
  };
  // Tests just the flags that the current type uses; a curve flag left on another component does
  // not matter.
  return isIsotropic() ? all(isotropic, isotropic) : isBiaxial() ? all(inPlane, normal) : all(alongX, alongZ);
}

bool PRJMaterialP::isSimpleConductivity(uint32_t kind) const {
  switch (kind) {
    case 0:
      return isConstantIsotropic();
    case 1:
      return isIsotropic() && curves_[isotropic].size() == 2;
    // Looks at the number of points and not at the flag, so a two-point curve counts even while
    // the constant is in use.
    case 2:
      return isConstantConductivity();
    default:
      return false;
  }
}

// Tables

const OrderedCurve& PRJMaterialP::getCurve(uint32_t component) const {
  // Static, so that the reference returned for an index out of range stays valid after the call.
  static const OrderedCurve none;
  return component < components ? curves_[component] : none;
}

// Reports the change as it hands out the pointer, so the editing methods below need no
// valuesChanged() of their own. An index out of range gives null, which makes those edits do
// nothing.
OrderedCurve* PRJMaterialP::findCurve(uint32_t component) {
  valuesChanged();
  return component < components ? &curves_[component] : nullptr;
}

void PRJMaterialP::clearConductivityCurves() {
  // Empties the curves but leaves the flags, so a component with flag 1 goes on reading its curve,
  // now without points.
  curves_ = {};
  valuesChanged();
}

void PRJMaterialP::setCurve(uint32_t component, const OrderedCurve& curve) {
  if (OrderedCurve* const own = findCurve(component)) *own = curve;
}

void PRJMaterialP::addCurvePoint(uint32_t component, CurvePoint point) {
  if (OrderedCurve* const curve = findCurve(component)) curve->add(point, SameX::putInFront);
}

// Differs from addCurvePoint in what happens when the curve already has a point at this x: here
// the old one is kept.
void PRJMaterialP::addCurvePointIfNew(uint32_t component, CurvePoint point) {
  if (OrderedCurve* const curve = findCurve(component)) curve->add(point, SameX::keepOld);
}

void PRJMaterialP::removeCurvePoint(uint32_t component, std::size_t i) {
  if (OrderedCurve* const curve = findCurve(component)) curve->removeAt(i);
}

void PRJMaterialP::seedCurve(uint32_t component, float conductivity) {
  // Two points of equal height make a flat curve: a constant of 5 gives (0, 5) and (100, 5). Any
  // earlier points are replaced.
  const CurvePoint points[] = {{0, conductivity}, {100, conductivity}};
  if (OrderedCurve* const curve = findCurve(component)) curve->assign(points);
}

// Curves of different length are unequal; otherwise points are compared in pairs by position, with
// a tolerance on both coordinates.
bool PRJMaterialP::isCurveEqual(const OrderedCurve& a, const OrderedCurve& b) {
  return std::ranges::equal(a.points(), b.points(), [](const CurvePoint& p, const CurvePoint& q) {
    return nearlyEqual(p.x, q.x) && nearlyEqual(p.y, q.y);
  });
}

// The older form of records

bool PRJMaterialP::hasLegacyIsotropicForm(uint32_t conductivityType) const {
  return conductivityType == ConductivityType::isotropic &&
         (isComponentConstant(isotropic) || curves_[isotropic].size() == 2);
}

// Empty when the older form cannot express the material, such as an isotropic one that follows a
// curve of three points, or a biaxial one with any curve in use.
std::optional<uint32_t> PRJMaterialP::getLegacyConductivityKind() const {
  if (hasLegacyIsotropicForm(data.conductivityType)) {
    return isConstantConductivity() ? LegacyConductivity::constant : LegacyConductivity::linear;
  }
  if ((isOrthotropic() || isBiaxial()) && isConstantConductivity()) return LegacyConductivity::orthotropic;
  return std::nullopt;
}

std::optional<PRJMaterialP::Line> PRJMaterialP::getLinearCoefficients() const {
  const OrderedCurve& curve = curves_[isotropic];
  if (!isIsotropic() || curve.size() != 2) return std::nullopt;
  return linearFromPoints(curve.at(0), curve.at(1));
}

PRJMaterialP::Line PRJMaterialP::linearFromPoints(CurvePoint a, CurvePoint b) {
  // The first point serves as reference. Points (0, 10) and (100, 20) give value 10, slope 0.1 and
  // reference 0. Equal x values get slope 0 instead of a division by zero.
  return {.value = a.y, .slope = a.x == b.x ? 0 : (b.y - a.y) / (b.x - a.x), .reference = a.x};
}

std::array<CurvePoint, 2> PRJMaterialP::legacyLinearToPoints(const Line& line) {
  const auto at = [&](float temperature) {
    return CurvePoint{temperature, (temperature - line.reference) * line.slope + line.value};
  };
  CurvePoint low = at(-273.15f), high = at(1500);
  // A flat line never crosses zero, and returning here also keeps the next line from dividing by
  // zero.
  if (line.slope == 0) return {low, high};
  const CurvePoint zero{line.reference - line.value / line.slope, 0};
  if (low.y < 0) {
    low = zero;
  } else if (high.y < 0) {
    high = zero;
  }
  return {low, high};
}

void PRJMaterialP::convertLegacyConductivity(MaterialAttributeRecord& record, OrderedCurve& isotropicCurve) {
  // Records of any other type stay untouched, so converting a record a second time changes
  // nothing.
  if (record.conductivityType != ConductivityType::legacy) return;
  switch (record.legacyKind) {
    case LegacyConductivity::constant:
      record.conductivityType = ConductivityType::isotropic;
      record.fromCurve[isotropic] = 0;
      break;
    case LegacyConductivity::linear:
      record.conductivityType = ConductivityType::isotropic;
      record.fromCurve[isotropic] = 1;
      isotropicCurve.assign(
          legacyLinearToPoints({record.conductivity, record.legacyCoefficient, record.legacyReference}));
      break;
    case LegacyConductivity::orthotropic:
      // Nearly equal x and y values make the material biaxial, whose in-plane constant is then
      // read from directional[0] and its normal one from directional[2].
      record.conductivityType = nearlyEqual(record.directional[0], record.directional[1])
                                    ? ConductivityType::biaxial
                                    : ConductivityType::orthotropic;
      record.fromCurve = {};
      break;
  }
}

// Current and fields

namespace {

// A conductivity that is given, or that follows from a loss tangent.
struct FieldConductivity {
  uint32_t mode, anisotropic;
  // These refer to the caller's record and copy nothing, so the object must not outlive it. Both
  // users below call get() within the same expression.
  const std::array<float, 4>&given, &lossTangent, &relative;
  float frequency;

  std::array<float, 4> get() const {
    if (mode != 1) return given;
    constexpr double vacuumPermittivity = 8.8541878176e-12;  // F/m; also for the magnetic one
    // Conductivity is 2π · frequency · constant · relative value · loss tangent. At 1e9 Hz, with
    // relative value 4 and loss tangent 0.02, this factor is about 0.0556 and the result about
    // 0.00445.
    const double perRelative = frequency * (2 * std::numbers::pi) * vacuumPermittivity;
    std::array<float, 4> values = lossTangent;
    // Entry 0 holds the isotropic value and entries 1 to 3 the directions. Entries outside the
    // chosen range keep the copied loss tangent and are not conductivities.
    const std::size_t first = anisotropic ? 1 : 0, last = anisotropic ? 3 : 0;
    for (std::size_t i = first; i <= last; ++i) values[i] = static_cast<float>(values[i] * (relative[i] * perRelative));
    return values;
  }
};

constexpr uint32_t linear = 1;  // a kind of resistivity

bool isReferenceInRange(const ResistivityRecord& r) {
  return r.resistivityTlow <= r.resistivityTref && r.resistivityTref <= r.resistivityThigh;
}

}  // namespace

std::array<float, 4> PRJMaterialP::getElectricConductivity() const {
  const ElectromagneticRecord& em = data.electromagnetic;
  return FieldConductivity{em.electricConductivityMode, em.electricAnisotropic,  em.electricConductivity,
                           em.electricLossTangent,      em.relativePermittivity, em.electricLossFrequency}
      .get();
}

std::array<float, 4> PRJMaterialP::getMagneticConductivity() const {
  const ElectromagneticRecord& em = data.electromagnetic;
  return FieldConductivity{em.magneticConductivityMode, em.magneticAnisotropic,  em.magneticConductivity,
                           em.magneticLossTangent,      em.relativePermeability, em.magneticLossFrequency}
      .get();
}

float PRJMaterialP::getResistivityAt(float temperature) const {
  const ResistivityRecord& r = data.resistivity;
  if (r.resistivityKind != linear) return r.resistivity;
  // Beyond the range the resistivity stays at its end value. With 2 at Tref 20, coefficient 0.01
  // and a range of 0 to 100, a temperature of 150 counts as 100 and gives 2 + 80 * 0.01 = 2.8.
  const float nearest = temperature < r.resistivityTlow ? r.resistivityTlow : std::min(temperature, r.resistivityThigh);
  return r.resistivity + (nearest - r.resistivityTref) * r.resistivityCoeff;
}

bool PRJMaterialP::isResistivityReferenceInRange() const {
  return data.resistivity.resistivityKind != linear || isReferenceInRange(data.resistivity);
}

bool PRJMaterialP::isResistivityValid() const {
  const ResistivityRecord& r = data.resistivity;
  // Written as a negation so that NaN is rejected as well.
  if (!(r.resistivity > 0)) return false;
  if (r.resistivityKind != linear) return true;
  if (!isReferenceInRange(r)) return false;
  const float low = (r.resistivityTlow - r.resistivityTref) * r.resistivityCoeff + r.resistivity;
  const float high = r.resistivity + r.resistivityCoeff * (r.resistivityThigh - r.resistivityTref);
  // Dividing by the largest of the span and the two ends makes the test relative. The reference
  // lies in the range with a positive resistivity, so the line is positive at one end at least.
  const float scale = std::max({high - low + std::numeric_limits<float>::min(), low, high});
  constexpr float rounding = -std::numeric_limits<float>::epsilon();
  // Lets an end that should be zero come out slightly negative: -1e-8 against a scale of 1 passes,
  // -1e-6 does not.
  return low / scale >= rounding && high / scale >= rounding;
}

bool PRJMaterialP::isResistivityOutOfRange() const {
  const float resistivity = data.resistivity.resistivity;
  // Both limits are allowed values; NaN fails the comparisons and so counts as out of range.
  return !(resistivity >= 1e-30f && resistivity <= 1e10f);
}
