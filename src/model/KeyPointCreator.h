// An object or a grid space whose faces become grid lines. The line lists of the grid know objects only through this:
// a face may land on a line that is already there, and its object is told where it now stands.
//
// Axes are 1 x, 2 y, 3 z, and 0 for times; without a side the nearer one is meant.
#pragma once

#include <optional>
#include <string_view>

#include "base/Axis.h"
#include "zynssv/ZYNSerial.h"

class KeyPointCreator {
 public:
  // A key point keeps the source's serial and the name. `own` tells apart what was made from the same source.
  struct Origin {
    ZYNSerial own, source;
    std::string_view name;
  };
  virtual Origin getKeyPointOrigin() const = 0;

  virtual void addKeyPoints(float position, int axis, std::optional<Side> side) = 0;  // its face now stands there
  virtual void markThin(int axis, std::optional<Side> side, float distance) = 0;      // by which the face was moved

 protected:
  ~KeyPointCreator() = default;
};
