// The state that every positioned object shares, as a plain record: how projects exchange objects, and by what programs
// give an object back a placement (datasets/GeometryDataSet.h).
#pragma once

#include <array>
#include <cstdint>

#include "base/EntityRecord.h"
#include "base/Transform3D.h"
#include "base/UnitSettings.h"
#include "base/Vector3D.h"

// How an object is shown and whether it takes part.
struct ObjectState {
  uint32_t deactivated = 0;         // 1: left out of the model
  uint32_t hidden = 0;              // not drawn
  uint32_t visualizationState = 0;  // as its parent, solid, wireframe, solid with edges
  double transparency = -1;         // 0 to 1; -1: that of the nearest ancestor with a value
  uint32_t localizedGrid = 0;       // has a grid of its own
  uint32_t localizationFailed = 0;  // and that could not be made
  uint32_t lengthUnit = 0;          // in which its lengths are shown
};

// An axis code, 0 for none, and an angle in degrees about it.
struct AxisTurn {
  uint32_t axis = 0;
  double degrees = 0;
};

struct ObjectRecord {
  EntityRecord identity;
  uint32_t reserved = 0;
  uint32_t typeCode = 0;
  uint32_t collapseDirection = 0;  // 1 x, 2 y, 3 z
  uint32_t collapsedTo = 0;        // 0 not collapsed, 1 low, 2 middle, 3 high
  ObjectState state;
  Vector3D origin, size;                 // of the extent box
  std::array<EntityRecord, 6> groups{};  // by GroupKind; without a serial: none
  Transform3D transform;
  uint32_t availabilityMask = 0;
  AxisTurn rotation;
  uint32_t constructionLengthUnit = 0;
  uint32_t lightweight = 0;
  uint32_t isGlobal = 0;  // taken in global coordinates, not in those of the parent
};

// The record of a new object: without a serial, a tenth of the reference in size (0.1 m without one) and at its
// parent's origin. Containers and smart parts are as large as what they hold or build, and start with 1.
ObjectRecord& initGeometryRecord(ObjectRecord& record, uint32_t typeCode, const char* name,
                                 const ObjectRecord* reference = nullptr, const UnitSettings* units = nullptr);

constexpr bool isLayerTypeCode(uint32_t typeCode) { return typeCode == 106 || typeCode == 108; }
