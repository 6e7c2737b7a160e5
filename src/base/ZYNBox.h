// Boxes along the axes: ZYNDoubleBox in metres, ZYNIntBox over the indices of grid cells.
//
// A planar box is a face, flat on `axis`; a solid box has an axis code without meaning. `valid` says that the box
// describes a region: its bounds are in order and a planar one names its axis. Bounds that are given out of order
// become 0. Whether real bounds are the same is decided by nearlyEqual, here and everywhere, so boxes that touch for
// one caller touch for all.
#pragma once

#include <array>
#include <cstdint>
#include <ostream>

#include "base/NearlyEqual.h"
#include "base/Transform3D.h"
#include "base/Vector3D.h"

template <class T>
struct ZYNBox {
  std::array<T, 3> lo{}, hi{};
  T tolerance{};  // relative to the size of the bounds
  int axis = 1;   // 1 x, 2 y, 3 z
  bool planar = false;
  bool valid = false;

  // Of a solid box, its face or section normal to `normal`: kind 1 at the lower bound, 2 in the middle, 3 at the upper
  // bound. Of a planar box, kind 0 is the solid box with the same bounds. Otherwise the box itself.
  ZYNBox crossSection(int kind, int normal) const;

  std::array<T, 3> getAbsoluteTolerance() const;

  // Looks at the bounds alone; `widen` allows for the larger tolerance of the two boxes.
  bool contains(const ZYNBox& other, bool widen = false) const;

 protected:
  // Puts a box whose bounds were just set into the state described above.
  void settle();
};

extern template struct ZYNBox<double>;
extern template struct ZYNBox<int>;

struct ZYNDoubleBox : ZYNBox<double> {
  static constexpr double usualTolerance = 0x1p-23;
  static constexpr double nowhere = 1e30;  // both bounds on an axis where two boxes do not meet

  ZYNDoubleBox() = default;  // all bounds 0, not valid, tolerance 0
  ZYNDoubleBox(double xlo, double xhi, double ylo, double yhi, double zlo, double zhi, bool planar = false,
               int axis = 1);
  static ZYNDoubleBox fromCorners(const Vector3D& lower, const Vector3D& upper, bool planar = false, int axis = 1);
  static ZYNDoubleBox fromOriginAndSize(const Vector3D& origin, const Vector3D& size, bool planar = false,
                                        int axis = 1);

  // A copy has the usual tolerance; assigning and moving take the other's.
  ZYNDoubleBox(const ZYNBox<double>& other);
  ZYNDoubleBox(const ZYNDoubleBox& other) : ZYNDoubleBox(static_cast<const ZYNBox<double>&>(other)) {}
  ZYNDoubleBox(ZYNDoubleBox&&) = default;
  ZYNDoubleBox& operator=(const ZYNDoubleBox&) = default;
  ZYNDoubleBox& operator=(ZYNDoubleBox&&) = default;

  double volume() const;
  double area(int normal) const;  // of the face normal to that axis; 0 for any other code
  Vector3D lowerCorner() const { return {lo[0], lo[1], lo[2]}; }
  Vector3D upperCorner() const { return {hi[0], hi[1], hi[2]}; }
  Vector3D size() const { return upperCorner() - lowerCorner(); }
  Vector3D centre() const { return lowerCorner() + size() / 2; }

  bool isFlatAlong(int index) const { return nearlyEqual(lo[index], hi[index]); }
  int flatAxis() const;  // the first axis on which the box is flat, or 0
  bool isFlat() const { return flatAxis() != 0; }
  bool detectPlane();    // marks a box that is flat on exactly one axis as planar; otherwise changes nothing
  bool isLineOrPoint();  // flat on two or three axes; `valid` becomes the opposite of the answer

  // Side 1 moves the lower bound outwards, 3 the upper, 2 both by half. A planar box stays marked planar.
  void growOnSide(int axis, int side, double distance);
  void flattenAt(int axis, double value);

  bool equals(const ZYNBox<double>& other) const;
  bool containsPoint(const Vector3D& point) const;

  // The box between the images of the two corners. After an odd angle that is not the box around the turned one.
  ZYNDoubleBox transformed(const Transform3D& transform) const;

  // Where this box and another meet. The answer says whether they do; the bounds, `planar`, `axis` and `valid` of
  // `result` are written. Boxes meet where they overlap, or where the other is a face that lies on this one. An axis on
  // which they are apart gets the bounds `nowhere`.
  bool intersect(ZYNBox<double>& result, const ZYNBox<double>& other) const;           // planar if one of them is
  bool intersectSolid(ZYNBox<double>& result, const ZYNBox<double>& other) const;      // planar if they are apart
  bool intersectQuick(ZYNBox<double>& result, const ZYNBox<double>& other) const;      // stops where they are apart
  bool intersectPartially(ZYNBox<double>& result, const ZYNBox<double>& other) const;  // a proper part of both
  bool commonFace(ZYNBox<double>& result, const ZYNBox<double>& other) const;          // they touch, but do not overlap
};

// One line of text: [xlo,xhi ; ylo,yhi ; zlo,zhi]
std::ostream& operator<<(std::ostream& out, const ZYNBox<double>& box);

// A range of cells of a grid. The grid's own ranges name their first and last cell: lo = hi is one cell, and
// `cellCount` counts them. Cut boxes and refined layers name the grid lines around their cells instead: lo = hi is
// none, and `volume` counts them. A planar box names one face of the cell at its index.
struct ZYNIntBox : ZYNBox<int> {
  static constexpr int nowhere = 2147483647;

  int side = 0;  // 0 none, 1 the low face, 3 the high face

  ZYNIntBox() = default;  // all bounds 0, not valid
  ZYNIntBox(int xlo, int xhi, int ylo, int yhi, int zlo, int zhi, int side = 0, int axis = 1);

  // A copy has the tolerance 0; assigning and moving take the other's.
  ZYNIntBox(const ZYNBox<int>& other, int side);
  ZYNIntBox(const ZYNIntBox& other) : ZYNIntBox(other, other.side) {}
  ZYNIntBox(ZYNIntBox&&) = default;
  ZYNIntBox& operator=(const ZYNIntBox&) = default;
  ZYNIntBox& operator=(ZYNIntBox&&) = default;

  std::int64_t cellCount() const;  // between cells, both included
  std::int64_t volume() const;     // between grid lines
  std::array<int, 3> getExtents() const;

  // Cuts `other` down to this box; both between grid lines. False, and `other` not valid, when no cell is left.
  bool clipInto(ZYNBox<int>& other) const;
  void growLowerByOneCell(int axis);  // not below 1, and not a planar box

  void flipSide();
  void moveFaceToNeighbourCell();  // the same face, named from the cell on its other side

  ZYNIntBox unite(const ZYNIntBox& other) const;
  ZYNIntBox intersect(const ZYNIntBox& other) const;
  ZYNIntBox& uniteWith(const ZYNIntBox& other) { return *this = unite(other); }
  ZYNIntBox& intersectWith(const ZYNIntBox& other) { return *this = intersect(other); }

  friend bool operator==(const ZYNIntBox& a, const ZYNIntBox& b);  // bounds within the tolerance, and sides
};
