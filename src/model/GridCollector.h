// What geometry tells the grid generator: the faces that become grid lines, the cells wanted between them, and the
// times that a transient solution has to meet. The generator's line lists implement these.
#pragma once

#include <array>

#include "base/ZYNBox.h"
#include "model/KeyPointCreator.h"

class GridConstIF;
class GridSpace;

class GridCollector {
 public:
  // In global metres. The answer is that of the z faces.
  virtual bool addBoxFaces(const ZYNDoubleBox& box, KeyPointCreator* object) = 0;
  virtual void applyBoxConstraints(const ZYNDoubleBox& box, const std::array<GridConstIF*, 3>& constraints,
                                   GridSpace* space) = 0;
  virtual void insertPoint(const Vector3D& position) = 0;  // becomes a line in each direction

 protected:
  ~GridCollector() = default;
};

class TimeCollector {
 public:
  virtual bool insertKeyPointDefault(KeyPointCreator* object, float time) = 0;  // in seconds

 protected:
  ~TimeCollector() = default;
};
