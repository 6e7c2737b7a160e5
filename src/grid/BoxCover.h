// What is left of a box, or of one of its faces, when regions are taken out of it.
//
//   BoxCover face(box.crossSection(3, axis));
//   for (const ZYNDoubleBox& neighbour : neighbours) face.take(neighbour);
//   const bool covered = face.left.empty();
#pragma once

#include <vector>

#include "base/Axis.h"
#include "base/ZYNBox.h"

class BoxCover {
 public:
  explicit BoxCover(const ZYNDoubleBox& box) : left{box}, box(box) {}

  std::vector<ZYNDoubleBox> left;  // boxes that touch at most
  std::vector<ZYNDoubleBox> taken;
  ZYNDoubleBox box;

  // Whether there was something to take. A region has to share volume with a solid box; of a flat one it also takes
  // what lies on its own faces.
  bool take(const ZYNDoubleBox& region);
  // The region takes what it covers of one face, through the whole thickness of the box.
  bool cutThroughFace(const ZYNDoubleBox& region, int axis, Side side);
  void collectMarkedPieces(std::vector<ZYNDoubleBox>& pieces) const;  // appends what has been taken

 private:
  void keep(ZYNDoubleBox region);

  std::vector<ZYNDoubleBox> regions_;  // that have taken something, without those that lie in a later one,
  std::size_t needless_ = 0;           // which are so many since `left` was made of the whole box
};
