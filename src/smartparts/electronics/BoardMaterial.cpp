/*
 * Mixes a dielectric and a conductor into one biaxial material, with one conductivity in the plane
 * and another across it. The conductor's share comes from the record as a percentage, or is found
 * from the density when the board is given by mass; all other values are weighted with it.
 */
#include "smartparts/electronics/BoardMaterial.h"

#include <algorithm>
#include <cmath>

#include "attributes/PRJMaterialP.h"
#include "base/NearlyEqual.h"

namespace {

constexpr const char* materialName = "BoardMaterial";

// The copy gets its own serial and name, so it is an attribute apart from its source.
std::unique_ptr<PRJMaterialP> copyOf(const PRJMaterialP* material) {
  if (!material) return nullptr;
  auto copy = std::make_unique<PRJMaterialP>(*material);
  copy->makeNewSerial();
  copy->setName(materialName);
  return copy;
}

}  // namespace

std::unique_ptr<PRJMaterialP> makeBoardMaterial(const PCBRecord& board, const PRJMaterialP* dielectric,
                                                const PRJMaterialP* conductor) {
  const bool isByMass = board.mode == BoardMode::byMass;
  float share = board.composition / 100;
  if (!isByMass && nearlyZero(share)) return copyOf(dielectric);
  if (!isByMass && nearlyEqual(share, 1)) return copyOf(conductor);
  if (!dielectric || !conductor) return nullptr;

  const float light = dielectric->getDensity(), heavy = conductor->getDensity();
  float density = heavy * share + light * (1 - share);
  if (isByMass) {
    // Here the composition is a mass, not a percentage.
    density = static_cast<float>(board.composition / board.getVolume());
    // Densities of 2000 and 8000 with a board of 3500 give a share of 0.25. Equal densities leave
    // the share undefined; `haveSameDensity` detects them.
    share = (density - light) / (heavy - light);
  }
  const float poor = dielectric->getConductivityRecord().getValue(),
              good = conductor->getConductivityRecord().getValue();
  const bool isByLayers = board.mode == BoardMode::byLayers;
  const float inPlane = isByLayers ? board.inPlaneConductivity(poor, good) : good * share + poor * (1 - share);
  // Side by side in the plane, one behind the other across it: half of each with 4 and 1 gives 2.5
  // and 1.6.
  const float normal = isByLayers ? board.normalConductivity(poor, good) : 1 / (share / good + (1 - share) / poor);

  MaterialAttributeRecord record;
  initMaterialRecord(record, materialName);
  record.density = density;
  // Specific heat counts per mass, so each share is weighted with its density.
  record.specificHeat =
      (heavy * share * conductor->getSpecificHeat() + light * (1 - share) * dielectric->getSpecificHeat()) / density;
  record.conductivityType = ConductivityType::biaxial;
  record.directional = {inPlane, inPlane, normal};
  return std::make_unique<PRJMaterialP>(record, dielectric->getSurfaceFinish());
}

bool haveSameDensity(const PRJMaterialP& dielectric, const PRJMaterialP& conductor) {
  const double a = dielectric.getDensity(), b = conductor.getDensity();
  return std::abs(a - b) <= (a + b) / 2 * 0.0001;
}

MassLimits getMassLimits(const PCBRecord& board, const PRJMaterialP& dielectric, const PRJMaterialP& conductor) {
  const auto [low, high] = std::minmax({dielectric.getDensity(), conductor.getDensity()});
  return {low * board.getVolume(), high * board.getVolume()};
}
