// What a hole knows of the block that it goes through. The block is the hole's parent and gives the hole's direction as
// its `getCollapseDirection`. A parent that is no host leaves a hole as it was made.
#pragma once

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
