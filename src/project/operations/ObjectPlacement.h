// Moves, resizes and turns objects for the host, and sets how they are shown. Where the project uses global
// coordinates, places and sizes are meant in these, otherwise in those of the parent. An object that stands as it is
// wanted stays so to the last bit. Numbers that are not finite would destroy a placement for good: they are refused, as
// if there were no such object.
#pragma once

#include "data/DataChangeRecord.h"
#include "project/operations/ProjectOperations.h"

// In single precision, too, in which the grid has its lines.
bool isFinite(double value);
bool isFinite(const Vector3D& vector);
bool isFinite(const Transform3D& transform);

// A turn about a line along an axis: 1 x, 2 y, 3 z.
struct RotationRecord {
  Vector3D point;
  uint32_t axis = 0;
  double degrees = 0;
};

// How far two faces of the global extent box move along their axes. Side 1 is the low face, any other the high one.
struct StretchRecord {
  Vector3D distances;
  std::array<uint32_t, 2> sides{}, axes{};
};

struct DisplayRecord {
  uint32_t hidden = 0;
  uint32_t visualizationState = 0;
  double transparency = -1;
  uint32_t lightweight = 0;
};

// Along a global axis. A hole in a block turns about the direction of that alone, and a component about the normal of
// its board.
bool canTurnAbout(const PRJTransfObj& object, int axis);

// By which users turn objects and line them up: of what is collapsed it is the plate, and no grid widens it.
ZYNDoubleBox placedBoxOf(PRJTransfObj& object);

// Gives the object these settings, and marks what has changed. False: nothing.
bool takeDisplay(PRJTransfObj& object, const DisplayRecord& wanted, zyndata::DataChangeRecord& changes);

class ObjectPlacement : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  enum class Point { origin, corner };  // of the object, or the lower one of its extent box
  int moveObject(PRJTransfObj& object, const Vector3D& to, Point point);
  int resizeObject(PRJTransfObj& object, const Vector3D& size);           // a fan always along the axes of its parent
  void setTransform(PRJTransfObj& object, const Transform3D& transform);  // and marks nothing

  // In global coordinates or not, as the caller says. Without an axis nothing turns, but the observer has heard of it.
  int rotateObject(const zynserial& serial, const RotationRecord& record, bool isGlobal);
  int stretchObject(const zynserial& serial, const StretchRecord& record);
  int setObjectDisplay(const zynserial& serial, const DisplayRecord& record);  // marks nothing in the project

 private:
  void tellMoved(PRJTransfObj& object) const;
};
