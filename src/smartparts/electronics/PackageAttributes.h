// What compact packages are made of. Their material and its companions are the same in all of them, so each build makes
// its own from these records, which keep one serial for as long as the process runs.
#pragma once

#include <array>

#include "records/MaterialAttributeRecord.h"
#include "records/RadiationAttributeRecord.h"
#include "records/SurfaceAttributeRecord.h"

class PRJMaterialP;
class PRJSurfaceP;

const MaterialAttributeRecord& getCompactComponentMaterial();
const RadiationAttributeRecord& getCompactComponentRadiation();
const SurfaceAttributeRecord& getCompactComponentSurfaceFinish();  // lets no heat through

// What users have given to a package; null where there is nothing.
struct PackageAttributes {
  PRJMaterialP* underfill = nullptr;
  std::array<PRJSurfaceP*, 7> finishes{};  // by face

  double getUnderfillConductivity() const;  // 0 without an underfill
};

// Underfill, and the balls or pins that conduct beside it. SI units.
struct StandoffRegion {
  double area, thickness, conductivity;  // of the underfill
  double interconnects;                  // their resistance, in K/W

  double getResistance() const;  // of both together; 0 where one of them has none
  // How thick the underfill alone would have to be for the same resistance.
  double getEquivalentThickness() const { return area * conductivity * getResistance(); }
};
