/*
 * Changes where the objects of a project stand, how large they are and how they are shown. The
 * methods that take a serial look the object up, refuse unusable input and tell the observer
 * themselves; those that change geometry do so before and after. The methods that take an object
 * are steps of a larger update: they tell the observer nothing, so their caller has to. Moving and
 * resizing choose between global coordinates and those of the parent by the project's setting,
 * whereas a rotation gets this choice from its caller.
 */
#include "project/operations/ObjectPlacement.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

#include "base/NearlyEqual.h"
#include "geometry/HoleHost.h"
#include "model/PRJAssembly.h"
#include "smartparts/GOBlockWithHoles.h"

using zyndata::Change;
using zyndata::DataChangeRecord;

namespace {

// Vectors and transforms count as equal when they are nearly so.
bool isExactly(const Vector3D& a, const Vector3D& b) { return a.x == b.x && a.y == b.y && a.z == b.z; }

// Sets the one component that belongs to the axis: axis 2 reversed puts -1 into y. A number that
// has no index sets none.
Vector3D unitVector(int axis, bool isReversed) {
  Vector3D direction;
  if (const int i = axisToIndex(axis); i >= 0) direction[i] = isReversed ? -1 : 1;
  return direction;
}

// Compares the angle with the nearest multiple of 90, so 270 and -90 pass, while 100 is held
// against 90 and does not. Angles with a small rounding error pass as well.
bool isInQuarters(double degrees) { return nearlyEqual(degrees, 90 * std::round(degrees / 90)); }

// A hole turns about one axis of its block, and a component about one of whatever carries it.
struct NormalOfCarrier {
  int own;                       // in the carrier's frame
  Transform3D::AxisImage image;  // among the global axes, or those around the carrier
};

// Empty means that no axis is prescribed, as for an object without a parent or a hole whose parent
// is no `HoleHost`. Otherwise `own` is the collapse direction of the block, or axis 3 for a
// component, and `image` is where the carrier's transform takes it. Callers compare the image, not
// `own`, with the axis they were asked for.
std::optional<NormalOfCarrier> normalOfCarrier(const PRJTransfObj& object, bool isGlobal) {
  const PRJTransfObj* const carrier = object.getParent();
  const bool isInBlock = object.getTypeCode() == TypeCode::hole && dynamic_cast<const HoleHost*>(carrier);
  if (!carrier || !(isInBlock || object.getTypeCode() == TypeCode::component)) return {};
  constexpr int normalOfBoards = 3;
  const int own = isInBlock ? carrier->getCollapseDirection() : normalOfBoards;
  return {{own, (isGlobal ? carrier->getGlobalTransform() : carrier->getRelativeTransform()).transformAxis(own)}};
}

}  // namespace

bool canTurnAbout(const PRJTransfObj& object, int axis) {
  const auto normal = normalOfCarrier(object, true);
  return !normal || normal->image.axis == axis;
}

ZYNDoubleBox placedBoxOf(PRJTransfObj& object) {
  const bool isPlate = object.getCollapsedTo() != 0, isAssembly = dynamic_cast<const PRJAssembly*>(&object) != nullptr;
  return isPlate || isAssembly ? object.computeGlobalBoundingBox() : object.computeGlobalExtentBox();
}

// A NaN fails the comparison and so counts as not finite. So does 1e39, which a double can hold
// but which lies above the largest float, about 3.4e38.
bool isFinite(double value) { return std::abs(value) <= std::numeric_limits<float>::max(); }

bool isFinite(const Vector3D& vector) { return isFinite(vector.x) && isFinite(vector.y) && isFinite(vector.z); }

bool isFinite(const Transform3D& transform) {
  return std::ranges::all_of(transform.toPlainRecord(), [](double value) { return isFinite(value); });
}

bool takeDisplay(PRJTransfObj& object, const DisplayRecord& wanted, DataChangeRecord& changes) {
  bool isChanged = false;
  // Marks are set only for a setting whose old value differs, and one difference is enough to make
  // the answer true.
  const auto noteIf = [&](bool differs, auto... marks) {
    if (!differs) return;
    changes.mark(marks...);
    isChanged = true;
  };
  ObjectState& state = object.state;
  noteIf(std::exchange(state.hidden, wanted.hidden != 0) != wanted.hidden, Change::flag2, Change::flag3, Change::flag5);
  noteIf(std::exchange(state.visualizationState, wanted.visualizationState) != wanted.visualizationState,
         Change::visualization);
  noteIf(std::exchange(state.transparency, wanted.transparency) != wanted.transparency, Change::transparency);
  const bool wasLightweight = object.isLightweight(), isLightweight = wanted.lightweight != 0;
  if (wasLightweight != isLightweight) object.setLightweight(isLightweight);
  // The object is asked again instead of trusting the wish, so that only a state that has really
  // become different is marked.
  noteIf(object.isLightweight() != wasLightweight, Change::lightweight, Change::flag2, Change::flag4);
  return isChanged;
}

int ObjectPlacement::moveObject(PRJTransfObj& object, const Vector3D& to, Point point) {
  if (!isFinite(to)) return state.fail(ProjectStatus::missing);
  // The project is marked before the places are compared, so also when the object turns out to
  // stand there already.
  state.changed(object);
  const bool isGlobal = project.usesGlobalCoordinates();
  // A corner is set in any case. An origin that agrees exactly is left alone, since computing it
  // anew could alter its last bits; near equality would not do here, as it would swallow a very
  // small move.
  if (point == Point::corner) {
    isGlobal ? object.setGlobalPosition(to) : object.setPosition(to);
  } else if (!isExactly(to, isGlobal ? object.getGlobalOrigin() : object.getRelativeOrigin())) {
    isGlobal ? object.moveGlobalOriginTo(to) : object.moveOriginTo(to);
  }
  return 1;
}

int ObjectPlacement::resizeObject(PRJTransfObj& object, const Vector3D& size) {
  if (!isFinite(size)) return state.fail(ProjectStatus::missing);
  state.changed(object);
  constexpr int keepOrigin = 1;
  // For a fan both the present size and the new one are taken in the parent's frame, even in a
  // project with global coordinates.
  const bool isGlobal = project.usesGlobalCoordinates() && object.getTypeCode() != TypeCode::fan;
  const Vector3D now = isGlobal ? object.getBoxToResize().size() : object.getRelativeExtentSize();
  Vector3D wanted = size;
  for (int i = 0; i < 3; ++i) {
    // With a present size of 1, 2, 3, a wish for 1 plus a rounding error, 5, 3 becomes exactly 1,
    // 5, 3. If all three lengths end up as they were, the object is not touched.
    if (nearlyEqual(size[i], now[i])) wanted[i] = now[i];  // it was measured elsewhere, and rounded there
  }
  if (isExactly(wanted, now)) return 1;
  isGlobal ? object.setGlobalSize(wanted, keepOrigin) : object.setRelativeSize(wanted, keepOrigin);
  return 1;
}

void ObjectPlacement::setTransform(PRJTransfObj& object, const Transform3D& transform) {
  const bool isGlobal = project.usesGlobalCoordinates();
  const Transform3D present = isGlobal ? object.getGlobalTransform() : object.getRelativeTransform();
  // Compared number by number, because the equality of transforms lets small differences pass.
  if (present.toPlainRecord() == transform.toPlainRecord()) return;
  // A global transform is the relative one times the cumulative one, so the relative one is found
  // by multiplying with the inverse from the right. The order of the factors matters.
  object.setRelativeTransform(isGlobal ? transform * object.getCumulativeTransform().inverse() : transform);
}

void ObjectPlacement::tellMoved(PRJTransfObj& object) const {
  DataChangeRecord changes;
  changes.mark(Change::geometry);
  tell(&ProjectObserver::objectModified, object, changes);
}

int ObjectPlacement::rotateObject(const zynserial& serial, const RotationRecord& record, bool isGlobal) {
  PRJTransfObj* const object = findObject(serial);
  if (!object || !isFinite(record.point) || !isFinite(record.degrees)) return state.fail(ProjectStatus::missing);
  // A wall is not turned: the answer is 0, and no status is set for it here.
  if (isWall(*object)) return 0;

  const PRJTransfObj* const carrier = object->getParent();
  int axis = record.axis <= 3 ? static_cast<int>(record.axis) : 0;
  bool isReversed = false;
  if (const auto normal = normalOfCarrier(*object, isGlobal)) {
    // Only on a board must a component also keep to quarter turns; on any other carrier the right
    // axis is enough.
    const bool mustBeSquare = carrier->getTypeCode() == TypeCode::board;
    if (normal->image.axis != axis || (mustBeSquare && !isInQuarters(record.degrees))) {
      return state.fail(ProjectStatus::wrongRotationAxis);
    }
    if (!isGlobal) {  // the turn itself is made in the carrier's own frame, where a mirrored one has it the other way
      axis = normal->own;
      // The two reversals cancel each other: a reversed image on a mirrored carrier gives the
      // positive direction, either of them alone the negative one.
      isReversed = normal->image.reversed != carrier->isMirrored();
    }
  }
  object->addRotation(record.degrees);
  state.changed(*object);
  tell(&ProjectObserver::objectChanging, *object);
  if (record.axis == 0) return state.fail(ProjectStatus::noRotationAxis);
  if (axis != 0) {
    const Vector3D direction = unitVector(axis, isReversed);
    isGlobal ? object->rotate(direction, record.point, record.degrees)
             : object->rotateAboutLine(direction, record.point, record.degrees);
  }
  tellMoved(*object);
  return 1;
}

int ObjectPlacement::stretchObject(const zynserial& serial, const StretchRecord& record) {
  PRJTransfObj* const object = findObject(serial);
  if (!object || !isFinite(record.distances)) return state.fail(ProjectStatus::missing);
  tell(&ProjectObserver::objectChanging, *object);
  // Axis numbers above 3 become 0, and each side other than 1 means the high face.
  const auto face = [&record](std::size_t i) {
    const int axis = record.axes[i] <= 3 ? static_cast<int>(record.axes[i]) : 0;
    return PRJTransfObj::Face{axis, record.sides[i] == 1 ? Side::low : Side::high};
  };
  object->stretchFaces(record.distances, face(0), face(1));
  state.changed(*object);
  state.lowerSolutionTo(0);  // whatever it is
  tellMoved(*object);
  return 1;
}

int ObjectPlacement::setObjectDisplay(const zynserial& serial, const DisplayRecord& record) {
  PRJTransfObj* const object = findObject(serial);
  if (!object) return state.fail(ProjectStatus::missing);
  DataChangeRecord changes;
  if (takeDisplay(*object, record, changes)) changes.mark(Change::display);
  // Since `changes` began empty, `flag3` can come only from the change of `hidden` in
  // `takeDisplay`.
  if (changes.has(Change::flag3)) changes.mark(Change::flag15);  // it was hidden or came back
  // The observer is told even if no setting differs, then with nothing marked, and the answer is
  // still 1.
  tell(&ProjectObserver::objectDisplayChanged, *object, changes);
  return 1;
}
