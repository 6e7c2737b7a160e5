/*
 * Does the arithmetic of boxes that are held as a lower and an upper bound on each axis, with
 * flags for validity and for being a face that is flat on one axis. Shared template code keeps
 * bounds and flags consistent through settle() and compares boxes by a relative tolerance. Real
 * boxes are intersected axis by axis through meetOn(), and their operations differ in how they
 * treat contact and what they leave in the result after a miss. Index boxes work on integers and
 * also carry the side of the cell on which a face lies.
 */
#include "base/ZYNBox.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <locale>
#include <sstream>
#include <type_traits>

#include "base/Axis.h"

// To be called once bounds and flags are set. An axis whose ends are out of order, or not
// comparable, collapses to 0 and makes the box invalid. A face takes its lower end for both ends
// of its flat axis, and is invalid if its axis code names none.
template <class T>
void ZYNBox<T>::settle() {
  valid = true;
  for (int i = 0; i < 3; ++i) {
    if (hi[i] >= lo[i]) continue;
    lo[i] = hi[i] = 0;
    valid = false;
  }
  if (!planar) return;
  if (const int flat = axisToIndex(axis); flat >= 0) {
    hi[flat] = lo[flat];
  } else {
    valid = false;
  }
}

template <class T>
ZYNBox<T> ZYNBox<T>::crossSection(int kind, int normal) const {
  ZYNBox section = *this;
  section.tolerance = 0;
  // Kind 0 asks for a solid, other kinds for a face. A box that already is what was asked for
  // keeps its position, whatever the kind says.
  if (planar != (kind == 0)) return section;
  section.planar = !planar;
  section.axis = planar ? 3 : normal;
  if (const int i = axisToIndex(normal); section.planar && i >= 0 && kind >= 1 && kind <= 3) {
    // The sum is taken in double, so large indices cannot overflow. For integers the half is cut
    // off: 2 and 5 give 3.
    const T middle = static_cast<T>((static_cast<double>(lo[i]) + hi[i]) * 0.5);
    section.lo[i] = section.hi[i] = kind == 1 ? lo[i] : kind == 2 ? middle : hi[i];
  }
  section.settle();
  return section;
}

// The tolerance is relative to the larger magnitude of the two ends, so it grows with the distance
// from the origin, not with the size of the box.
template <class T>
std::array<T, 3> ZYNBox<T>::getAbsoluteTolerance() const {
  std::array<T, 3> absolute;
  for (int i = 0; i < 3; ++i) absolute[i] = std::max(std::abs(lo[i]), std::abs(hi[i])) * tolerance;
  if constexpr (std::is_floating_point_v<T>) {
    // An axis that lies at 0 has no size of its own.
    for (int i = 0; i < 3; ++i) {
      if (lo[i] == 0 && hi[i] == 0) absolute[i] = std::max(absolute[cyclicIndex(i, 1)], absolute[cyclicIndex(i, 2)]);
    }
  }
  return absolute;
}

// Looks at the bounds alone, not at the flags. Widening allows the larger of the two boxes'
// tolerances on each axis, and the negated test rejects NaN.
template <class T>
bool ZYNBox<T>::contains(const ZYNBox& other, bool widen) const {
  std::array<T, 3> allowed{};
  if (widen) {
    const auto mine = getAbsoluteTolerance(), others = other.getAbsoluteTolerance();
    for (int i = 0; i < 3; ++i) allowed[i] = std::max(mine[i], others[i]);
  }
  for (int i = 0; i < 3; ++i) {
    if (!(lo[i] <= other.lo[i] + allowed[i] && hi[i] >= other.hi[i] - allowed[i])) return false;
  }
  return true;
}

// The members are defined in this source file, so other files link against these two
// instantiations. A further type needs its own line here.
template struct ZYNBox<double>;
template struct ZYNBox<int>;

namespace {

using RealBox = ZYNBox<double>;

bool isFlatOn(const RealBox& box, int index) { return nearlyEqual(box.lo[index], box.hi[index]); }

int countFlatAxes(const RealBox& box) { return isFlatOn(box, 0) + isFlatOn(box, 1) + isFlatOn(box, 2); }

// Flags and tolerance are left out, so a face and a solid with the same bounds count as the same.
bool sameBounds(const RealBox& a, const RealBox& b) {
  for (int i = 0; i < 3; ++i) {
    if (!nearlyEqual(a.lo[i], b.lo[i]) || !nearlyEqual(a.hi[i], b.hi[i])) return false;
  }
  return true;
}

// How two boxes lie to each other on one axis, and the interval that they share there.
struct Meeting {
  // In a contact both ends of the interval are the shared coordinate; in a gap both are nowhere.
  enum { overlap, contact, gap } kind;
  double lo, hi;
};

// Intervals that meet end to end are in contact, unless the second box is a face: then it lies on the first one, which
// counts as an overlap. A first box that is a face on the end of a solid one is in contact with it.
Meeting meetOn(int i, const RealBox& a, const RealBox& b) {
  // Equal ends count as below or above, too. For 0 to 1 against 1 to 2 this leads to a contact at
  // 1; against the face 1 to 1 it falls through to an overlap from 1 to 1.
  const bool below = b.hi[i] <= a.lo[i], above = b.lo[i] >= a.hi[i];
  if (below || above) {
    const bool face = isFlatOn(b, i);
    const bool touchesLow = nearlyEqual(a.lo[i], b.hi[i]), touchesHigh = nearlyEqual(a.hi[i], b.lo[i]);
    if (!face && touchesLow) return {Meeting::contact, a.lo[i], a.lo[i]};
    if (!face && touchesHigh) return {Meeting::contact, a.hi[i], a.hi[i]};
    if (!face || (below && !touchesLow) || (above && !touchesHigh)) {
      return {Meeting::gap, ZYNDoubleBox::nowhere, ZYNDoubleBox::nowhere};
    }
  }
  // Ends that are only nearly equal may have passed each other.
  const double lo = std::max(a.lo[i], b.lo[i]);
  // The outer maximum keeps the upper end from dropping below the lower one in that case.
  return {Meeting::overlap, lo, std::max(lo, std::min(a.hi[i], b.hi[i]))};
}

// Writes the overlap on one axis; a mere contact is none.
bool overlapOn(int i, const RealBox& a, const RealBox& b, RealBox& result) {
  const Meeting meeting = meetOn(i, a, b);
  const bool overlaps = meeting.kind == Meeting::overlap;
  result.lo[i] = overlaps ? meeting.lo : ZYNDoubleBox::nowhere;
  result.hi[i] = overlaps ? meeting.hi : ZYNDoubleBox::nowhere;
  return overlaps;
}

// What the overlap of two boxes is when one of them is a face.
struct Face {
  // When both boxes are faces, the axis of the second one wins. Two solids get axis 1.
  Face(const RealBox& a, const RealBox& b)
      : planar(a.planar || b.planar),
        axis(b.planar   ? b.axis
             : a.planar ? a.axis
                        : 1) {}
  void mark(RealBox& result) const {
    result.planar = planar;
    result.axis = axis;
  }

  bool planar;
  int axis;
};

}  // namespace

ZYNDoubleBox::ZYNDoubleBox(double xlo, double xhi, double ylo, double yhi, double zlo, double zhi, bool planar,
                           int axis)
    : ZYNBox<double>{{xlo, ylo, zlo}, {xhi, yhi, zhi}, usualTolerance, axis, planar} {
  settle();
}

// Takes bounds and flags as they stand, without settling them, and replaces just the tolerance.
ZYNDoubleBox::ZYNDoubleBox(const ZYNBox<double>& other) : ZYNBox<double>(other) { tolerance = usualTolerance; }

ZYNDoubleBox ZYNDoubleBox::fromCorners(const Vector3D& lower, const Vector3D& upper, bool planar, int axis) {
  return {lower.x, upper.x, lower.y, upper.y, lower.z, upper.z, planar, axis};
}

// A negative size puts the ends out of order, so that axis is reset to 0 and the box is invalid.
ZYNDoubleBox ZYNDoubleBox::fromOriginAndSize(const Vector3D& origin, const Vector3D& size, bool planar, int axis) {
  return fromCorners(origin, origin + size, planar, axis);
}

double ZYNDoubleBox::volume() const { return (hi[0] - lo[0]) * (hi[1] - lo[1]) * (hi[2] - lo[2]); }

// Works from the bounds alone, so it also gives the cross-section of a solid. An unknown axis code
// has area 0.
double ZYNDoubleBox::area(int normal) const {
  const int index = axisToIndex(normal);
  if (index < 0) return 0;
  const int next = cyclicIndex(index, 1), last = cyclicIndex(index, 2);
  return (hi[next] - lo[next]) * (hi[last] - lo[last]);
}

int ZYNDoubleBox::flatAxis() const {
  for (int i = 0; i < 3; ++i) {
    if (isFlatAlong(i)) return indexToAxis(i);
  }
  return 0;
}

// Sets the flags when exactly one axis is flat. Otherwise it changes nothing, so a flag that was
// set before stays.
bool ZYNDoubleBox::detectPlane() {
  if (countFlatAxes(*this) != 1) return false;
  planar = true;
  axis = flatAxis();
  return true;
}

// Not a mere question: it overwrites the validity, and a box with fewer than two flat axes becomes
// valid whatever it was before.
bool ZYNDoubleBox::isLineOrPoint() {
  valid = countFlatAxes(*this) < 2;
  return !valid;
}

// Side 1 moves the lower end, side 3 the upper one, and side 2 shares the distance: 4 moves each
// end by 2. A negative distance shrinks the box, perhaps to a face, which is why the plane is
// detected afterwards.
void ZYNDoubleBox::growOnSide(int axis, int side, double distance) {
  if (const int index = axisToIndex(axis); index >= 0) {
    if (side == 1) lo[index] -= distance;
    if (side == 3) hi[index] += distance;
    if (side == 2) {
      lo[index] -= distance / 2;
      hi[index] += distance / 2;
    }
  }
  detectPlane();
}

void ZYNDoubleBox::flattenAt(int axis, double value) {
  if (const int index = axisToIndex(axis); index >= 0) lo[index] = hi[index] = value;
  detectPlane();
}

bool ZYNDoubleBox::equals(const ZYNBox<double>& other) const { return sameBounds(*this, other); }

// Points on the boundary count as inside, also when rounding has put them slightly beyond it.
bool ZYNDoubleBox::containsPoint(const Vector3D& point) const {
  for (int i = 0; i < 3; ++i) {
    if (!(point[i] > lo[i] || nearlyEqual(point[i], lo[i]))) return false;
    if (!(point[i] < hi[i] || nearlyEqual(point[i], hi[i]))) return false;
  }
  return true;
}

// Maps two opposite corners and sorts them again, since a turn or mirror can swap lower and upper.
// This relies on a transform that keeps edges along the axes, such as quarter turns, mirrors and
// stretches.
ZYNDoubleBox ZYNDoubleBox::transformed(const Transform3D& transform) const {
  const Vector3D a = transform.transformPoint(lowerCorner()), b = transform.transformPoint(upperCorner());
  ZYNDoubleBox moved = fromCorners({std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)},
                                   {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)}, planar,
                                   transform.transformAxis(axis).axis);
  moved.valid = moved.valid && valid;  // what is no region does not become one
  return moved;
}

// Goes on after an axis without overlap, so the result holds the shared interval wherever there is
// one and nowhere on the other axes.
bool ZYNDoubleBox::intersect(ZYNBox<double>& result, const ZYNBox<double>& other) const {
  const Face face(*this, other);
  result.valid = true;
  for (int i = 0; i < 3; ++i) {
    if (!overlapOn(i, *this, other, result)) result.valid = false;
  }
  face.mark(result);
  return result.valid;
}

// Ignores whether the boxes are faces. If they do not overlap, the result is marked planar and
// names the last axis on which they miss each other.
bool ZYNDoubleBox::intersectSolid(ZYNBox<double>& result, const ZYNBox<double>& other) const {
  result.axis = 1;
  result.valid = true;
  for (int i = 0; i < 3; ++i) {
    if (overlapOn(i, *this, other, result)) continue;
    result.axis = indexToAxis(i);
    result.valid = false;
  }
  result.planar = !result.valid;
  return result.valid;
}

// Gives up at the first axis without overlap. Later axes and the planar flag of the result then
// keep what they held before the call.
bool ZYNDoubleBox::intersectQuick(ZYNBox<double>& result, const ZYNBox<double>& other) const {
  const Face face(*this, other);
  result.axis = 1;
  result.valid = false;
  for (int i = 0; i < 3; ++i) {
    if (!overlapOn(i, *this, other, result)) return false;
  }
  face.mark(result);
  result.valid = true;
  return true;
}

// True when the boxes share a solid part that is neither box as a whole. A box from 0 to 4 on each
// axis and one from 3 to 5 share 3 to 4, which is partial; one from 1 to 2 lies wholly inside, so
// the answer is false, though the result is valid.
bool ZYNDoubleBox::intersectPartially(ZYNBox<double>& result, const ZYNBox<double>& other) const {
  if (!intersectQuick(result, other)) return false;
  if (countFlatAxes(result) > 0) {
    result.planar = true;
    result.valid = false;
    return false;
  }
  return !sameBounds(result, *this) && !sameBounds(result, other);
}

// Needs a contact on at least one axis and a gap on none. A face given as the other box overlaps
// on its flat axis according to meetOn(), so it makes no contact there.
bool ZYNDoubleBox::commonFace(ZYNBox<double>& result, const ZYNBox<double>& other) const {
  result.axis = 1;
  result.valid = true;
  bool touching = false;
  for (int i = 0; i < 3; ++i) {
    const Meeting meeting = meetOn(i, *this, other);
    result.lo[i] = meeting.lo;
    result.hi[i] = meeting.hi;
    if (meeting.kind == Meeting::overlap) continue;
    // The axis ends up as the last one without overlap. The assignment below turns touching on for
    // a contact and the validity off for a gap.
    result.axis = indexToAxis(i);
    (meeting.kind == Meeting::contact ? touching : result.valid) = meeting.kind == Meeting::contact;
  }
  result.planar = result.valid && touching;
  return result.planar;
}

std::ostream& operator<<(std::ostream& out, const ZYNBox<double>& box) {
  std::ostringstream text;
  // Commas separate the numbers, so the decimal point must not follow the locale of the target
  // stream.
  text.imbue(std::locale::classic());
  for (int i = 0; i < 3; ++i) {
    text << (i == 0 ? "[" : " ; ") << static_cast<float>(box.lo[i]) << ',';
    text << static_cast<float>(box.lo[i] + (box.hi[i] - box.lo[i]));
  }
  return out << text.str() + "]";
}

ZYNIntBox::ZYNIntBox(int xlo, int xhi, int ylo, int yhi, int zlo, int zhi, int side, int axis)
    : ZYNBox<int>{{xlo, ylo, zlo}, {xhi, yhi, zhi}, 0, axis, side == 1 || side == 3}, side(planar ? side : 0) {
  settle();
  // A side other than 0, 1 or 3 was stored as 0 and is noticed here. The arguments are tested
  // rather than the members, because settling may have reset negative bounds to 0.
  if (this->side != side || std::min({xlo, xhi, ylo, yhi, zlo, zhi}) < 0) valid = false;
}

ZYNIntBox::ZYNIntBox(const ZYNBox<int>& other, int side) : ZYNBox<int>(other), side(side) { tolerance = 0; }

// Both ends belong to the range: 2 to 5 are four cells. Widening to 64 bits comes before the
// subtraction, so that cannot overflow.
std::int64_t ZYNIntBox::cellCount() const {
  std::int64_t count = 1;
  for (int i = 0; i < 3; ++i) count *= std::int64_t{hi[i]} - lo[i] + 1;
  return count;
}

// Takes the plain difference of the ends, so 2 to 5 counts 3 here, and a face has volume 0.
std::int64_t ZYNIntBox::volume() const {
  std::int64_t volume = 1;
  for (int i = 0; i < 3; ++i) volume *= std::int64_t{hi[i]} - lo[i];
  return volume;
}

std::array<int, 3> ZYNIntBox::getExtents() const { return {hi[0] - lo[0], hi[1] - lo[1], hi[2] - lo[2]}; }

// Cuts the other box down in place and stops at the first axis that fails, leaving later axes
// uncut. After a miss just the first axis is set to nowhere; on success the validity stays as it
// was.
bool ZYNIntBox::clipInto(ZYNBox<int>& other) const {
  for (int i = 0; i < 3; ++i) {
    if (lo[i] > other.hi[i] || other.lo[i] > hi[i]) {
      other.lo[0] = other.hi[0] = nowhere;
      other.valid = false;
      return false;
    }
    other.lo[i] = std::max(lo[i], other.lo[i]);
    other.hi[i] = std::min(hi[i], other.hi[i]);
    // Ranges such as 0 to 3 and 3 to 5 share a single index. The other box is then marked as a
    // face on this axis and counts as no solid.
    if (other.lo[i] == other.hi[i]) {
      other.planar = true;
      other.axis = indexToAxis(i);
      other.valid = false;
      return false;
    }
  }
  return true;
}

void ZYNIntBox::growLowerByOneCell(int axis) {
  const int index = axisToIndex(axis);
  // A lower bound of 2 goes to 1, and one of 1 or less stays.
  if (!planar && index >= 0 && lo[index] > 1) --lo[index];
}

void ZYNIntBox::flipSide() {
  if (side == 1 || side == 3) side = 4 - side;
}

// Names the same face from the cell beyond it: the low side of cell 5 becomes the high side of
// cell 4.
void ZYNIntBox::moveFaceToNeighbourCell() {
  const int index = axisToIndex(axis);
  if ((side != 1 && side != 3) || index < 0) return;
  lo[index] = hi[index] = side == 1 ? lo[index] - 1 : lo[index] + 1;
  flipSide();
}

ZYNIntBox ZYNIntBox::unite(const ZYNIntBox& other) const {
  ZYNIntBox united;
  for (int i = 0; i < 3; ++i) {
    united.lo[i] = std::min(lo[i], other.lo[i]);
    united.hi[i] = std::max(hi[i], other.hi[i]);
  }
  const int flat = axisToIndex(axis);
  // The union stays a face only if both boxes are faces in the same plane; otherwise it is the
  // solid that encloses both.
  united.planar = planar && other.planar && axis == other.axis && flat >= 0 && lo[flat] == other.lo[flat];
  united.axis = united.planar ? axis : 3;
  united.side = side == other.side ? side : 0;
  // Validity is judged by the united bounds, not by the flags of the two boxes.
  united.settle();
  return united;
}

namespace {

// Held in 64 bits so that the callers can add tolerances and subtract bounds without overflowing
// an int.
std::array<std::int64_t, 3> largerTolerance(const ZYNIntBox& a, const ZYNIntBox& b) {
  const auto ofA = a.getAbsoluteTolerance(), ofB = b.getAbsoluteTolerance();
  return {std::max(ofA[0], ofB[0]), std::max(ofA[1], ofB[1]), std::max(ofA[2], ofB[2])};
}

}  // namespace

ZYNIntBox ZYNIntBox::intersect(const ZYNIntBox& other) const {
  const auto allowed = largerTolerance(*this, other);
  ZYNIntBox shared;
  shared.planar = planar || other.planar;
  shared.axis = planar ? axis : other.planar ? other.axis : 3;
  for (int i = 0; i < 3; ++i) {
    shared.lo[i] = std::max(lo[i], other.lo[i]);
    shared.hi[i] = std::min(hi[i], other.hi[i]);
    // Ends that cross by no more than the tolerance get past this test, but settling then resets
    // the axis and marks the result invalid.
    if (shared.lo[i] > shared.hi[i] + allowed[i]) return {};
  }
  if (planar && other.planar && axis != other.axis) return {};
  shared.settle();
  // Side 0 stands for no side and agrees with either, so the maximum picks the one that is set.
  // Sides 1 and 3 contradict each other, and neither is taken over.
  if (shared.planar && shared.valid && (side == 0 || other.side == 0 || side == other.side)) {
    shared.side = std::max(side, other.side);
  }
  return shared;
}

// Equal means the same side and bounds within the larger tolerance. Validity, planar flag and axis
// are not compared.
bool operator==(const ZYNIntBox& a, const ZYNIntBox& b) {
  const auto allowed = largerTolerance(a, b);
  const auto same = [](std::int64_t p, std::int64_t q, std::int64_t tolerance) { return std::abs(p - q) <= tolerance; };
  for (int i = 0; i < 3; ++i) {
    if (!same(a.lo[i], b.lo[i], allowed[i]) || !same(a.hi[i], b.hi[i], allowed[i])) return false;
  }
  return a.side == b.side;
}
