/*
 * Checks boxes in space with double bounds and ranges of cells with integer bounds. Both carry
 * flags beside their bounds: whether they are valid, and whether they are a face and across which
 * axis. Constructors and operations keep these flags in step, and a failed operation reports it by
 * its result and leaves an invalid box. Double boxes compare with a relative tolerance, while
 * integer ranges include both end cells and know on which side of its cell a face lies.
 */
#include <gtest/gtest.h>

#include <sstream>
#include <utility>

#include "base/ZYNBox.h"

namespace {

using Bounds = std::array<double, 6>;  // xlo, xhi, ylo, yhi, zlo, zhi
// Marks a bound that has no place, as written by operations that find nothing.
constexpr double nowhere = ZYNDoubleBox::nowhere;

Bounds boundsOf(const ZYNBox<double>& b) { return {b.lo[0], b.hi[0], b.lo[1], b.hi[1], b.lo[2], b.hi[2]}; }
std::array<int, 6> boundsOf(const ZYNBox<int>& b) { return {b.lo[0], b.hi[0], b.lo[1], b.hi[1], b.lo[2], b.hi[2]}; }

}  // namespace

TEST(ZYNDoubleBox, IsPutInOrderWhenMade) {
  // A reversed axis collapses to its upper argument and makes the box invalid. A box made as a
  // face takes the lower bound for both, so 2 to 3 becomes 2 to 2. An axis number of 5 flattens
  // nothing and makes the box invalid.
  const struct {
    ZYNDoubleBox box;
    Bounds bounds;
    bool valid;
  } cases[] = {
      {{0, 1, 0, 1, 0, 1}, {0, 1, 0, 1, 0, 1}, true},
      {{1, 0, 0, 1, 0, 1}, {0, 0, 0, 1, 0, 1}, false},
      {{0, 1, 2, 3, 0, 1, true, 2}, {0, 1, 2, 2, 0, 1}, true},
      {{0, 1, 2, 3, 0, 1, true, 5}, {0, 1, 2, 3, 0, 1}, false},
      {ZYNDoubleBox::fromOriginAndSize({1, 2, 3}, {1, 1, 0}), {1, 2, 2, 3, 3, 3}, true},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(boundsOf(c.box), c.bounds);
    EXPECT_EQ(c.box.valid, c.valid) << c.box;
  }
}

TEST(ZYNDoubleBox, KeepsItsToleranceWhenAssignedOrReturnedButNotWhenCopied) {
  const auto returned = [] {
    ZYNDoubleBox box(0, 1, 0, 1, 0, 1);
    box.tolerance = 0.5;
    // Returning a member of a temporary pair forces a real move, which returning the box by name
    // could skip. Moving keeps the tolerance.
    return std::pair(std::move(box), 0).first;
  };
  ZYNDoubleBox box = returned();
  EXPECT_EQ(box.tolerance, 0.5);
  // Copy construction starts again with the default tolerance, whereas the assignment below takes
  // over that of the source.
  ZYNDoubleBox copy = box;
  EXPECT_EQ(copy.tolerance, 0x1p-23);
  copy = box;
  EXPECT_EQ(copy.tolerance, 0.5);
}

TEST(ZYNDoubleBox, MeasuresItself) {
  const ZYNDoubleBox box(0, 2, 0, 4, -2, 2);
  EXPECT_EQ(box.volume(), 32);
  // The area is the one across the given axis: 4 * 4 for x and 2 * 4 for z.
  EXPECT_EQ(box.area(1), 16);
  EXPECT_EQ(box.area(3), 8);
  EXPECT_EQ(box.area(4), 0);
  EXPECT_EQ(box.centre(), (Vector3D{1, 2, 0}));
  std::ostringstream out;
  out << ZYNDoubleBox(0, 1, 0, 2.5, -1, 0);
  EXPECT_EQ(out.str(), "[0,1 ; 0,2.5 ; -1,0]");
}

TEST(ZYNDoubleBox, KnowsOnWhichAxesItIsFlat) {
  // One flat axis makes a face; two make a line, which is no plane and is already invalid when
  // constructed. flatAxis then names the first of the two.
  ZYNDoubleBox face(0, 1, 5, 5, 0, 1), line(0, 0, 5, 5, 0, 1);
  EXPECT_FALSE(face.isLineOrPoint());
  EXPECT_TRUE(face.detectPlane());
  EXPECT_TRUE(face.planar);
  EXPECT_EQ(face.axis, 2);
  EXPECT_FALSE(line.detectPlane());
  EXPECT_FALSE(line.planar);
  EXPECT_EQ(line.flatAxis(), 1);
  EXPECT_TRUE(line.isLineOrPoint());
  EXPECT_FALSE(line.valid);
}

TEST(ZYNDoubleBox, GrowsAndFlattens) {
  ZYNDoubleBox box(0, 1, 0, 1, 0, 1);
  // Takes the axis, the side and the amount. Side 1 lowers the lower bound and 3 raises the upper
  // one, while 2 gives half the amount to each end, so z becomes -0.5 to 1.5. Axis 4 does nothing.
  box.growOnSide(3, 2, 1);
  box.growOnSide(1, 1, 2);
  box.growOnSide(2, 3, 3);
  box.growOnSide(4, 3, 9);
  EXPECT_EQ(boundsOf(box), (Bounds{-2, 1, 0, 4, -0.5, 1.5}));
  // Also turns the box into a face, so bounds and flags change together.
  box.flattenAt(1, 0.25);
  EXPECT_EQ(boundsOf(box), (Bounds{0.25, 0.25, 0, 4, -0.5, 1.5}));
  EXPECT_TRUE(box.planar);
  EXPECT_EQ(box.axis, 1);
}

TEST(ZYNDoubleBox, ContainsWhatTheToleranceAllows) {
  // Sticks out by 1e-7, just under the default tolerance of 2^-23, which is about 1.19e-7. For
  // boxes the tolerance must be asked for; for points it applies without asking.
  const ZYNDoubleBox unit(0, 1, 0, 1, 0, 1), wider(0, 1.0000001, 0, 1, 0, 1);
  EXPECT_FALSE(unit.contains(wider));
  EXPECT_TRUE(unit.contains(wider, true));
  EXPECT_TRUE(unit.containsPoint({1.0000001, 0.5, 0.5}));
  EXPECT_FALSE(unit.containsPoint({1.001, 0.5, 0.5}));
  const double t = 0x1p-23;
  // Each axis scales the tolerance by its own largest magnitude, 3 on y and 5 on z. On x both
  // bounds are 0, which would leave no tolerance at all, so it takes the largest of the whole box.
  EXPECT_EQ(ZYNDoubleBox(0, 0, -3, 1, 2, 5).getAbsoluteTolerance(), (std::array{5 * t, 3 * t, 5 * t}));
}

TEST(ZYNDoubleBox, IsCutAcrossAnAxis) {
  const ZYNDoubleBox box(0, 1, 0, 1, 1, 5);
  // Kinds 1, 2 and 3 cut at the lower end, the middle and the upper end of 1 to 5, and 4 cuts at
  // the lower end again. Kind 0 keeps the bounds but drops the face flag.
  for (const auto& [kind, at] : {std::pair(1, 1.0), {2, 3.0}, {3, 5.0}, {4, 1.0}}) {
    const ZYNBox<double> section = box.crossSection(kind, 3);
    EXPECT_EQ(boundsOf(section), (Bounds{0, 1, 0, 1, at, at})) << kind;
    EXPECT_TRUE(section.planar && section.valid && section.axis == 3);
    const ZYNBox<double> solid = section.crossSection(0, 1);
    EXPECT_EQ(boundsOf(solid), boundsOf(section));
    EXPECT_FALSE(solid.planar);
  }
  EXPECT_FALSE(box.crossSection(1, 7).valid);
  EXPECT_EQ(boundsOf(box.crossSection(0, 3)), boundsOf(box));
}

TEST(ZYNDoubleBox, StaysAFaceWhenTurned) {
  const ZYNDoubleBox face(0, 1, 0, 2, 3, 3, true, 3);
  // The turn sends z to -y, so the face at z = 3 ends up at y = -3 and its axis changes from 3 to
  // 2.
  const ZYNDoubleBox turned = face.transformed(Transform3D::makeRotation({1, 0, 0}, {}, 90));
  EXPECT_EQ(boundsOf(turned), (Bounds{0, 1, -3, -3, 0, 2}));
  EXPECT_TRUE(turned.planar);
  EXPECT_EQ(turned.axis, 2);
}

// What each operation answers and writes for a unit cube and another box.
TEST(ZYNDoubleBox, MeetsOtherBoxes) {
  // The planar flag and the axis are expected for failed operations too, since those also write to
  // the result.
  struct Outcome {
    bool met;
    double lo, hi;  // on x
    bool planar, valid;
    int axis;
  };
  const ZYNDoubleBox cube(0, 1, 0, 1, 0, 1);
  // The rows differ in how the other box meets the cube on x. Where the two merely touch, only
  // commonFace succeeds, also along a mere edge. An overlap of 1e-7 is real for intersect but too
  // thin for intersectPartially, which also refuses a box that encloses the cube.
  const struct {
    const char* what;
    ZYNDoubleBox other;
    Outcome intersect, solid, partially, common;
  } cases[] = {
      {"overlapping",
       {0.5, 2, 0, 1, 0, 1},
       {true, 0.5, 1, false, true, 1},
       {true, 0.5, 1, false, true, 1},
       {true, 0.5, 1, false, true, 1},
       {false, 0.5, 1, false, true, 1}},
      {"touching",
       {1, 2, 0, 1, 0, 1},
       {false, nowhere, nowhere, false, false, 1},
       {false, nowhere, nowhere, true, false, 1},
       {false, nowhere, nowhere, false, false, 1},
       {true, 1, 1, true, true, 1}},
      {"a face on the cube's",
       {1, 1, 0, 1, 0, 1, true, 1},
       {true, 1, 1, true, true, 1},
       {true, 1, 1, false, true, 1},
       {false, 1, 1, true, false, 1},
       {false, 1, 1, false, true, 1}},
      {"a face just off the cube's",
       {1.0000001, 1.0000001, 0, 1, 0, 1, true, 1},
       {true, 1.0000001, 1.0000001, true, true, 1},
       {true, 1.0000001, 1.0000001, false, true, 1},
       {false, 1.0000001, 1.0000001, true, false, 1},
       {false, 1.0000001, 1.0000001, false, true, 1}},
      {"apart",
       {2, 3, 0, 1, 0, 1},
       {false, nowhere, nowhere, false, false, 1},
       {false, nowhere, nowhere, true, false, 1},
       {false, nowhere, nowhere, false, false, 1},
       {false, nowhere, nowhere, false, false, 1}},
      {"around the cube",
       {-1, 2, -1, 2, -1, 2},
       {true, 0, 1, false, true, 1},
       {true, 0, 1, false, true, 1},
       {false, 0, 1, false, true, 1},
       {false, 0, 1, false, true, 1}},
      {"touching along an edge",
       {1, 2, 1, 2, 0, 1},
       {false, nowhere, nowhere, false, false, 1},
       {false, nowhere, nowhere, true, false, 2},
       {false, nowhere, nowhere, false, false, 1},
       {true, 1, 1, true, true, 2}},
      {"overlapping by less than the tolerance",
       {0.9999999, 2, 0, 1, 0, 1},
       {true, 0.9999999, 1, false, true, 1},
       {true, 0.9999999, 1, false, true, 1},
       {false, 0.9999999, 1, true, false, 1},
       {false, 0.9999999, 1, false, true, 1}},
  };
  using Operation = bool (ZYNDoubleBox::*)(ZYNBox<double>&, const ZYNBox<double>&) const;
  for (const auto& c : cases) {
    const auto expect = [&](const char* name, Operation operation, const Outcome& outcome) {
      SCOPED_TRACE(testing::Message() << name << ": " << c.what);
      // A fresh box for each operation, so nothing is left over from the one before.
      ZYNDoubleBox result;
      EXPECT_EQ((cube.*operation)(result, c.other), outcome.met);
      EXPECT_EQ(result.lo[0], outcome.lo);
      EXPECT_EQ(result.hi[0], outcome.hi);
      EXPECT_EQ(result.planar, outcome.planar);
      EXPECT_EQ(result.valid, outcome.valid);
      EXPECT_EQ(result.axis, outcome.axis);
    };
    expect("intersect", &ZYNDoubleBox::intersect, c.intersect);
    // The quick variant must answer and write exactly what intersect does, so it shares its
    // expectations.
    expect("intersectQuick", &ZYNDoubleBox::intersectQuick, c.intersect);
    // Differs from intersect in the flag: an overlap with a face is not marked as planar.
    expect("intersectSolid", &ZYNDoubleBox::intersectSolid, c.solid);
    expect("intersectPartially", &ZYNDoubleBox::intersectPartially, c.partially);
    expect("commonFace", &ZYNDoubleBox::commonFace, c.common);
  }

  // A face is in contact with the solid box that begins there, but does not overlap it.
  const ZYNDoubleBox face(1, 1, 0, 1, 0, 1, true, 1), solid(1, 2, 0, 1, 0, 1);
  // A face at x = 1 thus belongs to the solid that ends there, as the cube in the table does, and
  // not to the one that begins there.
  ZYNDoubleBox result;
  EXPECT_FALSE(face.intersect(result, solid));
  EXPECT_TRUE(face.commonFace(result, solid));
}

TEST(ZYNDoubleBox, TouchesUnderTheSameConditionsInMicrometresAndInMetres) {
  for (const double unit : {1e-6, 1.0, 1e3}) {
    const ZYNDoubleBox block(0, unit, 0, unit, 0, unit);
    // The gap is a fraction of the size: 1e-7 of it still touches and 1e-6 does not, at all three
    // scales. A fixed tolerance that suits metres would join separate parts in a chip.
    for (const auto& [start, touches] : {std::pair(1.0, true), {1.0000001, true}, {1.000001, false}}) {
      const ZYNDoubleBox next(start * unit, 2 * unit, 0, unit, 0, unit);
      ZYNDoubleBox face;
      EXPECT_EQ(block.commonFace(face, next), touches) << start << " at " << unit;
      EXPECT_FALSE(block.intersect(face, next));
    }
  }
}

TEST(ZYNIntBox, IsValidForCellsAndTheirFaces) {
  // After the bounds come side and axis. A face needs side 1 or 3, so side 2 gives an invalid box
  // that is not planar. An axis of 7 is invalid too but keeps the planar flag and the side.
  // Negative or reversed bounds are invalid.
  const struct {
    ZYNIntBox box;
    bool valid, planar;
    int side;
  } cases[] = {
      {{0, 4, 0, 4, 0, 4}, true, false, 0},        {{0, 4, 0, 4, 0, 4, 1, 3}, true, true, 1},
      {{0, 4, 0, 4, 0, 4, 2, 1}, false, false, 0}, {{-1, 4, 0, 4, 0, 4}, false, false, 0},
      {{0, 4, 0, 4, 0, 4, 1, 7}, false, true, 1},  {{4, 0, 0, 4, 0, 4}, false, false, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    EXPECT_EQ(c.box.valid, c.valid);
    EXPECT_EQ(c.box.planar, c.planar);
    EXPECT_EQ(c.box.side, c.side);
  }
  // Side 1 collapses the range onto its lower end, cell 0.
  EXPECT_EQ(cases[1].box.hi[2], 0);
}

TEST(ZYNIntBox, CountsMoreCellsThanAnIntHolds) {
  // Both end cells count, so 1 to 3 is three cells and the layer has 3 * 3 * 1 = 9. The volume
  // takes plain differences, 2 * 2 * 0, and is 0 for a single layer.
  EXPECT_EQ(ZYNIntBox(1, 3, 1, 3, 1, 1).cellCount(), 9);
  EXPECT_EQ(ZYNIntBox(1, 3, 1, 3, 1, 1).volume(), 0);
  // The product is 1e11, so it has to be computed in a type wider than 32 bits.
  EXPECT_EQ(ZYNIntBox(1, 100000, 1, 100000, 1, 10).cellCount(), 100'000'000'000);
}

TEST(ZYNIntBox, UnitesAndIntersects) {
  const ZYNIntBox a(0, 2, 0, 2, 0, 2), b(1, 5, 1, 1, 1, 1);
  EXPECT_EQ(a.unite(b), ZYNIntBox(0, 5, 0, 2, 0, 2));
  EXPECT_EQ(a.intersect(b), ZYNIntBox(1, 2, 1, 1, 1, 1));
  // Sharing the single cell 2 is enough, as the ends are included. From 3 on nothing is shared,
  // and the result equals a default box.
  EXPECT_TRUE(a.intersect(ZYNIntBox(2, 9, 0, 5, 0, 5)).valid);
  const ZYNIntBox apart = a.intersect(ZYNIntBox(3, 9, 0, 5, 0, 5));
  EXPECT_FALSE(apart.valid);
  EXPECT_EQ(apart, ZYNIntBox());

  // Faces in one layer of cells differ if they lie on different sides. A union stays a face only
  // if layer and side agree, and a face cut by plain cells remains a face.
  const ZYNIntBox high4(0, 3, 0, 3, 4, 4, 3, 3), high5(2, 8, 0, 3, 5, 5, 3, 3), low4(0, 3, 0, 3, 4, 4, 1, 3);
  EXPECT_TRUE(high4.unite(high4).planar);
  EXPECT_FALSE(high4.unite(high5).planar);
  EXPECT_FALSE(high4 == low4);
  EXPECT_EQ(high4.intersect(ZYNIntBox(1, 9, 1, 9, 1, 9)), ZYNIntBox(1, 3, 1, 3, 4, 4, 3, 3));
  EXPECT_EQ(high4.intersect(low4).side, 0);
  // Faces across different axes have no face in common.
  EXPECT_FALSE(high4.intersect(ZYNIntBox(1, 1, 0, 3, 0, 9, 1, 1)).valid);
}

TEST(ZYNIntBox, ClipsOtherRanges) {
  const ZYNIntBox range(0, 9, 0, 9, 0, 9);
  // The argument itself is clipped, even when the answer is false. The second row is cut to 9 on x
  // but is refused for its single layer on z. The third misses the range on y; it gets nowhere on
  // x and keeps its y bounds.
  const struct {
    ZYNIntBox other;
    bool clipped;
    std::array<int, 6> bounds;
  } cases[] = {
      {{5, 20, 3, 4, 1, 2}, true, {5, 9, 3, 4, 1, 2}},
      {{5, 20, 3, 4, 1, 1}, false, {5, 9, 3, 4, 1, 1}},
      {{0, 1, 10, 12, 0, 1}, false, {ZYNIntBox::nowhere, ZYNIntBox::nowhere, 10, 12, 0, 1}},
  };
  for (const auto& c : cases) {
    ZYNIntBox other = c.other;
    EXPECT_EQ(range.clipInto(other), c.clipped);
    EXPECT_EQ(other.valid, c.clipped);
    EXPECT_EQ(boundsOf(other), c.bounds);
  }
}

TEST(ZYNIntBox, NamesAFaceFromEitherCell) {
  // The lower side of cell 4 is the same face as the upper side of cell 3, so moving changes the
  // cell and the side together, and a second move restores both.
  const ZYNIntBox low(4, 4, 0, 1, 0, 1, 1, 1);
  ZYNIntBox face = low;
  face.moveFaceToNeighbourCell();
  EXPECT_EQ(face, ZYNIntBox(3, 3, 0, 1, 0, 1, 3, 1));
  face.moveFaceToNeighbourCell();
  EXPECT_EQ(face, low);

  ZYNIntBox cells(2, 5, 1, 5, 1, 5);
  cells.growLowerByOneCell(1);
  // The first call goes from 2 to 1. The second has no effect, because growing stops at cell 1.
  cells.growLowerByOneCell(1);
  EXPECT_EQ(cells.lo[0], 1);
}
