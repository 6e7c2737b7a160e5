// A printed circuit board as a plain record.
#pragma once

#include <array>

#include "base/Vector3D.h"
#include "records/AttributeRecord.h"

// What the board is made of, and what its composition value means.
namespace BoardMode {
enum : uint32_t {
  nonConducting,  // percent of the components' heat that goes directly to the air
  byPercentage,   // percent of the volume that is conductor
  byMass,         // kilograms
  byLayers        // as by percentage; it follows from the layers
};
}

struct PCBRecord {
  static constexpr std::size_t fieldCount = 27;

  static constexpr std::size_t mostLayers = 32;

  EntityRecord identity;
  uint32_t reserved = 0;
  float length = 1, width = 1, thickness = 1;  // metres along x, y and z
  uint32_t lengthUnit = 0, secondReserved = 0, thicknessUnit = 0;
  uint32_t mode = BoardMode::nonConducting;
  float composition = 100;
  float topRoughness = 0.1f;
  uint32_t thirdReserved = 0;
  float bottomRoughness = 0.1f;
  uint32_t fourthReserved = 0;
  uint32_t massUnit = 0;
  uint32_t keypointComponentHeight = 0;  // 1: the grid has lines at the heights of the components
  EntityRecord dielectric, conductor, emc;
  uint32_t layerCount = 0;
  std::array<float, mostLayers> layerThickness{};
  uint32_t fifthReserved = 0;
  std::array<float, mostLayers> layerCoverage{};  // percent of the area that is conductor
  uint32_t sixthReserved = 0, seventhReserved = 0;
  uint32_t libraryLink = 0;  // 1: the board follows an entry of a library
  char libraryEntry[256] = "<None>";

  // The layers that count, whatever the record says of their number.
  std::size_t countLayers() const { return layerCount < mostLayers ? layerCount : mostLayers; }
  double getConductorVolume() const;  // of the layers, cubic metres
  double getVolume() const { return static_cast<double>(length) * width * thickness; }
  // The conductivity of the layers in the board's plane and across it, by those of its two materials, in W/(m K).
  float inPlaneConductivity(float dielectric, float conductor) const;
  float normalConductivity(float dielectric, float conductor) const;

  static constexpr UnitField<PCBRecord> units[] = {{&PCBRecord::lengthUnit, 0},    {&PCBRecord::secondReserved, 0},
                                                   {&PCBRecord::thirdReserved, 0}, {&PCBRecord::fourthReserved, 0},
                                                   {&PCBRecord::massUnit, 1},      {&PCBRecord::fifthReserved, 0}};
};
static_assert(sizeof(PCBRecord) == 800);  // the host exchanges it as it lies in memory

// The record of a new board.
PCBRecord& initBoardRecord(PCBRecord& record, const char* name, const UnitSettings* units, const Vector3D& size);
