#pragma once

#include <array>

#include "records/AttributeRecord.h"
#include "records/PhaseChangeRecord.h"

namespace ConductivityType {
enum : uint32_t { isotropic, orthotropic, biaxial, legacy };  // the last: as the record's legacy kind says
}
namespace LegacyConductivity {
enum : uint32_t { constant, linear, orthotropic };
}

// Four values are that for all directions and those along x, y and z.
struct ElectromagneticRecord {
  uint32_t emReserved1 = 0;
  // 1: conductivities follow from loss tangents.
  uint32_t electricConductivityMode = 0, magneticConductivityMode = 0;
  // 0: the first of four values counts, else the other three.
  uint32_t electricAnisotropic = 0, magneticAnisotropic = 0;
  std::array<float, 4> electricConductivity{};
  uint32_t electricConductivityUnit = 0;
  std::array<float, 4> magneticConductivity{};
  uint32_t magneticConductivityUnit = 0;
  uint32_t emReserved2 = 1;
  float impedance = 0;
  uint32_t impedanceUnit = 0;
  std::array<float, 4> relativePermeability{1, 1, 1, 1}, relativePermittivity{1, 1, 1, 1};
  std::array<float, 4> electricLossTangent{};
  float electricLossFrequency = 0;
  uint32_t frequencyUnit = 3;  // of both
  std::array<float, 4> magneticLossTangent{};
  float magneticLossFrequency = 0;
  uint32_t emReserved3 = 0;
  std::array<uint32_t, 4> emReserved4{};

  static constexpr UnitField<ElectromagneticRecord> units[] = {{&ElectromagneticRecord::electricConductivityUnit, 49},
                                                               {&ElectromagneticRecord::magneticConductivityUnit, 50},
                                                               {&ElectromagneticRecord::impedanceUnit, 52},
                                                               {&ElectromagneticRecord::frequencyUnit, 48, 3}};
};

struct ResistivityRecord {
  uint32_t resistivityKind = 0;  // 1: linear in the temperature; any other: constant
  float resistivity = 0;         // at the reference temperature
  uint32_t resistivityUnit = 0;
  float resistivityCoeff = 0;  // change per degree
  uint32_t resistivityCoeffUnit = 0;
  float resistivityTref = 0, resistivityTlow = 0, resistivityThigh = 0;  // outside, it is that of the nearer end

  static constexpr UnitField<ResistivityRecord> units[] = {{&ResistivityRecord::resistivityUnit, 59},
                                                           {&ResistivityRecord::resistivityCoeffUnit, 60}};
};

// The tables over the temperature and the Debye terms of the material are exchanged by operations of their own.
struct MaterialAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  EntityRecord surfaceFinish;
  float density = 1;
  uint32_t densityUnit = 0;
  float specificHeat = 1;
  uint32_t specificHeatUnit = 0;

  // Thermal conductivity
  uint32_t legacyKind = LegacyConductivity::constant;
  float conductivity = 1;                                   // isotropic
  float legacyCoefficient = -0.42f, legacyReference = 100;  // of the linear kind: change per degree, degrees Celsius
  std::array<float, 3> directional{1, 1, 1};                // in-plane and normal values stand under x and z
  uint32_t conductivityCoeffUnit = 0;                       // for the host alone
  uint32_t conductivityUnit = 0, curveTemperatureUnit = 0;
  uint32_t xConductivityUnit = 0, yConductivityUnit = 0, zConductivityUnit = 0;

  // Radiation passing through
  uint32_t transparent = 0;
  uint32_t transparencyModel = 0;  // 0 by refractive index and absorption, 1 by transmittance and reflectance
  float transmittance = 1, reflectance = 0;
  float absorptionCoefficient = 0;
  uint32_t absorptionUnit = 0;
  float refractiveIndex = 1;

  ElectromagneticRecord electromagnetic;
  uint32_t resistivityTemperatureUnit = 0;
  ResistivityRecord resistivity;
  PhaseChangeRecord phaseChange{
      .liquidSpecificHeat = 1, .latentHeat = 100000, .meltTemperature = 50, .meltTemperatureBand = 0};
  uint32_t conductivityType = ConductivityType::legacy;
  std::array<uint32_t, 6> fromCurve{};  // 1: from the table of isotropic, x, y, z, in-plane, normal

  static constexpr UnitField<MaterialAttributeRecord> units[] = {
      {&MaterialAttributeRecord::densityUnit, 17},
      {&MaterialAttributeRecord::specificHeatUnit, 20},
      {&MaterialAttributeRecord::conductivityCoeffUnit, 26},
      {&MaterialAttributeRecord::conductivityUnit, 18},
      {&MaterialAttributeRecord::curveTemperatureUnit, 4},
      {&MaterialAttributeRecord::xConductivityUnit, 18},
      {&MaterialAttributeRecord::yConductivityUnit, 18},
      {&MaterialAttributeRecord::zConductivityUnit, 18},
      {&MaterialAttributeRecord::resistivityTemperatureUnit, 4}};
  static constexpr std::tuple parts{&MaterialAttributeRecord::electromagnetic, &MaterialAttributeRecord::resistivity};
};
static_assert(sizeof(MaterialAttributeRecord) == 504);  // the host exchanges it as it lies in memory

inline MaterialAttributeRecord& initMaterialRecord(MaterialAttributeRecord& record, const char* name,
                                                   const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}
