// What a hole knows of the block that it goes through. The block is the hole's parent and says along which of its axes
// the holes go: its `getCollapseDirection`. A hole in a parent that is no host is as one that stands alone.
#pragma once

#include <array>

#include "base/Vector3D.h"

class PRJHole;
class PRJTransfObj;

class HoleHost {
 public:
  virtual Vector3D getBlockSize() const = 0;  // along the block's own axes
  virtual bool isBlockCollapsed() const = 0;
  virtual PRJTransfObj* getHoleRepresentative(const PRJHole& hole) = 0;  // what the block made for it; null: nothing
  virtual void holeChanged() = 0;                                        // the block is built anew when it is next read

 protected:
  ~HoleHost() = default;
};

// The indices of the two axes across a hole that goes along an axis, in their order. What is no axis counts as z.
constexpr std::array<int, 2> planeIndices(int holeAxis) {
  return {holeAxis == 1, holeAxis == 1 || holeAxis == 2 ? 2 : 1};
}
