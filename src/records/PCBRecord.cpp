/*
 * Works out the conductor volume and the conductivities of a layered board, and starts the record
 * of a new one. In the plane the layers conduct side by side, across it one after the other, and
 * thickness that they do not fill counts as dielectric.
 */
#include "records/PCBRecord.h"

#include <algorithm>

double PCBRecord::getConductorVolume() const {
  double volume = 0;
  for (std::size_t i = 0; i < countLayers(); ++i) {
    volume += static_cast<double>(layerThickness[i]) * length * width * layerCoverage[i] / 100;
  }
  return volume;
}

float PCBRecord::inPlaneConductivity(float dielectric, float conductor) const {
  float layers = 0, conducted = 0;
  for (std::size_t i = 0; i < countLayers(); ++i) {
    layers += layerThickness[i];
    conducted += layerCoverage[i] / 100 * layerThickness[i] * conductor;
  }
  // Layers thicker than the board leave no dielectric rather than a negative one, and the lower
  // bound avoids dividing by 0.
  return (dielectric * std::max(thickness - layers, 0.f) + conducted) / std::max(thickness, 1e-15f);
}

// What a layer does not cover conducts as air does.
float PCBRecord::normalConductivity(float dielectric, float conductor) const {
  constexpr float uncovered = 0.025f;
  float layers = 0, resistance = 0;
  for (std::size_t i = 0; i < countLayers(); ++i) {
    const float covered = layerCoverage[i] / 100;
    layers += layerThickness[i];
    // At a coverage of 0 the divisor is still 0.025, not 0.
    resistance += layerThickness[i] / (covered * conductor + (1 - covered) * uncovered);
  }
  return thickness / (resistance + std::max(thickness - layers, 0.f) / dielectric);
}

PCBRecord& initBoardRecord(PCBRecord& record, const char* name, const UnitSettings* units, const Vector3D& size) {
  initRecord(record, name, units);
  record.length = static_cast<float>(size.x);
  record.width = static_cast<float>(size.y);
  record.thickness = 0.0016f;
  record.thicknessUnit = 2;
  record.topRoughness = record.bottomRoughness = 0;
  record.keypointComponentHeight = 1;
  record.layerCount = 1;
  // Fills all 32 places, though one layer counts so far.
  record.layerCoverage.fill(100);
  return record;
}
