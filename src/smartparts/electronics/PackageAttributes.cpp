/*
 * Supplies the records that compact packages share, and works out how underfill and interconnects
 * conduct together. Each getter builds its record in a static on the first call, so later calls
 * return the same object with the same serial.
 */
#include "smartparts/electronics/PackageAttributes.h"

#include "attributes/PRJMaterialP.h"
#include "base/NearlyEqual.h"

namespace {

template <class Record>
Record makeShared(const char* name) {
  Record record;
  ZYNSerial serial;
  serial.makeNewSerial();
  initRecord(record, name).identity.serial = serial;
  return record;
}

}  // namespace

const MaterialAttributeRecord& getCompactComponentMaterial() {
  static const auto record = makeShared<MaterialAttributeRecord>("CompactComponentMaterial");
  return record;
}

const RadiationAttributeRecord& getCompactComponentRadiation() {
  static const auto record = makeShared<RadiationAttributeRecord>("CompactComponentRadiation");
  return record;
}

const SurfaceAttributeRecord& getCompactComponentSurfaceFinish() {
  static const auto record = [] {
    auto finish = makeShared<SurfaceAttributeRecord>("CompactComponentSurfaceFinish");
    finish.rSurfFluid = finish.rSurfSolid = 1e15f;
    return finish;
  }();
  return record;
}

double PackageAttributes::getUnderfillConductivity() const {
  return underfill ? underfill->getConductivityAt(3, 0) : 0;
}

double StandoffRegion::getResistance() const {
  const double conductance = conductivity * area / thickness;
  // The negated tests also catch NaN, which 0 / 0 gives when neither conductivity nor thickness is
  // set.
  if (!(area > 0) || !(conductance > 0)) return 0;
  const double ownResistance = 1 / conductance, sum = ownResistance + interconnects;
  // These are two paths in parallel: 1 K/W of underfill beside 1 K/W of balls gives 0.5 K/W. A sum
  // near zero would make the division meaningless.
  return nearlyZero(sum) ? 0 : interconnects * ownResistance / sum;
}
