/*
 * Models the cooler as two solid halves with a collapsed plane between them, all derived from one
 * record. Each half gets a thermal attribute from one of the two ratings, and both share a
 * material computed from the ceramic. Settings pass through exchange, except the ceramic material,
 * which is offered in fillDataSet and taken over in applyDataSet. Validation guards the geometry:
 * an invalid cooler counts no primitives and has an empty default box.
 */
#include "smartparts/GOTEC.h"

#include <cmath>
#include <utility>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJTECThermalP.h"
#include "base/NearlyEqual.h"
#include "datasets/TECDataSet.h"
#include "geometry/PRJSolidCuboid.h"

using zyndata::Change;
using zyndata::TECDataSet;

// low is a fraction of the height: 0.5 starts a half at the middle, 0 at the bottom. rating
// indexes both the ratings and the hot side temperatures, so the hot half uses the second pair and
// the cold half the first.
struct GOTEC::Half {
  const char* name;
  uint32_t side;       // as its thermal attribute reports it
  std::size_t rating;  // that counts for it
  double low;          // of the height
};
constexpr GOTEC::Half GOTEC::halves[] = {{"HotSide", 5, 1, 0.5}, {"ColdSide", 6, 0, 0}};

namespace {

// The two plates must leave a gap between them, so exactly half the height is refused, also when
// only rounding separates the two. At a height of 4, a thickness of 1 fits and 2 does not.
bool ceramicFits(double thickness, double height) {
  return thickness < height / 2 && !nearlyEqual(thickness, height / 2);
}

}  // namespace

GOTEC& GOTEC::operator=(const GOTEC& other) {
  // Assigning a cooler to itself must return here, or it would lose its serial for a new one.
  if (this == &other) return *this;
  PartOfOneMaterial::operator=(other);
  makeNewSerial();
  return *this;
}

void GOTEC::derive(TECRecord& record) {
  for (int i = 0; i < 3; ++i) record.size[i] = std::abs(record.size[i]);
}

std::vector<uint32_t> GOTEC::validate() const {
  std::vector<uint32_t> problems;
  if (!ceramicFits(record_.ceramicThickness, record_.size.z)) problems.push_back(thickCeramic);
  // Equal temperatures pass. The negated comparison also reports a temperature that is not a
  // number, which a plain greater-than would let through.
  if (!(record_.hotSideTemperatures[0] <= record_.hotSideTemperatures[1])) problems.push_back(wrongTemperatures);
  if (!namesMaterial()) problems.push_back(noCeramic);
  return problems;
}

// Size

bool GOTEC::resize(const Vector3D& size) {
  TECRecord wanted = record_;
  wanted.size = size;
  return tryRecord(wanted);
}

// The first attempt keeps the ceramic as it is. If that is refused, a second one runs with a
// thickness of zero; when it succeeds, the ceramic becomes a quarter of the new height, 0.5 for a
// height of 2, which is below the limit of half. When it fails too, the old thickness comes back.
void GOTEC::adjustGlobalSize(const Vector3D& size, int mode) {
  if (takeGlobalSize(size, mode)) return;
  const double before = std::exchange(record_.ceramicThickness, 0);  // which fits any height
  record_.ceramicThickness = takeGlobalSize(size, mode) ? record_.size.z / 4 : before;
}

ZYNDoubleBox GOTEC::getLocalBoundingBox() {
  if (!isValid()) return {};
  return {0, record_.size.x, 0, record_.size.y, 0, record_.size.z, false, 3};
}

Vector3D GOTEC::getPointAt(double height) const {
  return getGlobalTransform().transformPoint({record_.size.x / 2, record_.size.y / 2, height});
}

// The primitives

TECThermalRecord GOTEC::describe(const Half& half) const {
  // The same index picks the rating and its hot side temperature, since the maximum values hold
  // only at that temperature. The operational current is common to both halves.
  const TECRating& rating = record_.ratings[half.rating];
  TECThermalRecord record{.identity = {},
                          .side = half.side,
                          .operationalCurrent = record_.operationalCurrent,
                          .hotSideTemperature = record_.hotSideTemperatures[half.rating],
                          .power = rating.power,
                          .temperatureDifference = rating.temperatureDifference,
                          .current = rating.current,
                          .voltage = rating.voltage};
  record.identity.setName("TECThermProp");
  return record;
}

// A half conducts along its plane as its ceramic plate does alone, and across it almost without resistance: what flows
// there follows from the ratings.
MaterialAttributeRecord GOTEC::describeMaterial(const PRJMaterialP& ceramic) const {
  constexpr float acrossPlane = 1000;  // W/(m K)
  MaterialAttributeRecord record;
  ceramic.toRecord(record);
  const auto inPlane = [&](int direction) {
    // A half is size.z / 2 high and holds one plate, so the plate's share of it is 2 * thickness /
    // height. Conductivity 30, thickness 1 and height 4 give 30 * 2 * 1 / 4 = 15.
    return static_cast<float>(ceramic.getConductivityAt(direction, 0) * 2 * record_.ceramicThickness / record_.size.z);
  };
  // The record started as a copy of the ceramic's, so its serial is cleared to keep the new
  // material from passing for the ceramic itself.
  record.identity.serial = {};
  record.conductivityType = ConductivityType::orthotropic;
  record.directional = {inPlane(1), inPlane(2), acrossPlane};
  for (const uint32_t direction : {PRJMaterialP::alongX, PRJMaterialP::alongY, PRJMaterialP::alongZ}) {
    // The values above are constants; a curve setting copied from the ceramic must not replace
    // them.
    record.fromCurve[direction] = 0;
  }
  return record;
}

void GOTEC::makePrimitives() {
  const Vector3D size = record_.size, halfSize{size.x, size.y, size.z / 2};
  const auto* const ceramic = dynamic_cast<const PRJMaterialP*>(getCeramicMaterial());
  // Without a ceramic of the expected type there is no derived material, and the halves are built
  // without one.
  PRJMaterialP* const material =
      ceramic ? &generate(std::make_unique<PRJMaterialP>(describeMaterial(*ceramic))) : nullptr;
  for (const Half& half : halves) {
    auto& solid = add<PRJSolidCuboid>(half.name, Vector3D(0, 0, half.low * size.z), halfSize);
    solid.attachAttribute(generate(std::make_unique<PRJTECThermalP>(describe(half))));
    if (material) solid.attachAttribute(*material);
  }
  auto& plane = add<PRJSolidCuboid>(getName(), Vector3D(0, 0, size.z / 2), size);
  // The cuboid has the full height but starts at the middle, so without the collapse it would
  // stick out of the cooler by half its height.
  plane.setCollapse(1, 3);
  ThermalAttributeRecord nothing;
  initThermalRecord(nothing, "");
  nothing.thermalModel = ThermalModel::powerPerArea;
  plane.attachAttribute(generate(std::make_unique<PRJThermalP>(nothing)));
}

// Settings

void GOTEC::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<TECDataSet*>(&all)) {
    set->ceramicMaterial.initAttachment(getCeramicMaterial(), false);
  }
  PartOfOneMaterial::fillDataSet(all);
}

void GOTEC::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<TECDataSet*>(&all)) {
    x(set->currentUnit, record_.currentUnit, Change::parameter);
    x(set->sizeLengthUnit, record_.lengthUnit, Change::parameter);
    x(set->powerUnit, record_.powerUnit, Change::parameter);
    x(set->temperatureUnit, record_.temperatureUnit, Change::parameter);
    x(set->temperatureDifferenceUnit, record_.temperatureDifferenceUnit, Change::parameter);
    x(set->voltageUnit, record_.voltageUnit, Change::parameter);
    x(set->ownSize, record_.size, Change::geometry);
    x(set->operationalCurrent, record_.operationalCurrent, Change::parameter);
    x(set->ceramicThickness, record_.ceramicThickness, Change::parameter);
    for (const std::size_t index : {0, 1}) exchangeRating(x, *set, index);
  }
  PartOfOneMaterial::exchange(x, all);
}

// The first temperature stays below the second one: when both are changed, the new ones are compared.
void GOTEC::exchangeRating(zyndata::Exchange& x, TECDataSet& set, std::size_t index) {
  auto& own = index == 0 ? set.hotSide1 : set.hotSide2;
  const auto& other = index == 0 ? set.hotSide2 : set.hotSide1;
  const auto isInOrder = [&, index](double temperature) {
    // Starts from the stored value of the other temperature, which a changed one in the same data
    // set replaces. From 300 and 350 to 360 and 380, the first is compared with 380 and accepted,
    // though 350 would have refused it. Equal values are refused here.
    double second = record_.hotSideTemperatures[1 - index];
    other.hotSideTemperature.getModifiedValue(second);
    return index == 0 ? temperature < second : temperature > second;
  };
  TECRating& rating = record_.ratings[index];
  x(own.hotSideTemperature, zyndata::Checked{record_.hotSideTemperatures[index], isInOrder}, Change::parameter);
  x(own.powerMax, rating.power, Change::parameter);
  x(own.deltaTempMax, rating.temperatureDifference, Change::parameter);
  x(own.currentMax, rating.current, Change::parameter);
  x(own.voltageMax, rating.voltage, Change::parameter);
}

void GOTEC::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<TECDataSet*>(&next);
  auto* const old = dynamic_cast<TECDataSet*>(&previous);
  if (now && old) exchangeMaterial(now->ceramicMaterial, old->ceramicMaterial, record);
  PartOfOneMaterial::applyDataSet(next, previous, record);
}
