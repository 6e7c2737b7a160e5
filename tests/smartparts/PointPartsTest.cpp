// The parts that are nothing but points: monitor arrays and wires.
#include <gmock/gmock.h>

#include <sstream>

#include "attributes/PRJCircuitP.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJWirePoint.h"
#include "smartparts/GOMonitorArray.h"
#include "smartparts/GOWire.h"
#include "support/ModelObjects.h"
#include "support/RecordingVisitor.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Place = std::array<float, 3>;

MonitorArrayRecord arrayRecord(std::array<float, 3> size, uint32_t distribution, uint32_t useCounts,
                               std::array<int32_t, 3> counts) {
  MonitorArrayRecord record;
  record.size = size, record.distribution = distribution, record.useCounts = useCounts, record.counts = counts;
  return record;
}

// Lists the points in the order the array holds them, so callers can test by index. The cast is to
// a reference, so a child of another type throws instead of being skipped. The reported primitive
// count must match the list, also when it is empty.
std::vector<Place> placesOf(GOMonitorArray& array) {
  std::vector<Place> places;
  for (const auto& point : array.children()) {
    EXPECT_STREQ(point->getName(), "Point");
    places.push_back(dynamic_cast<const PRJMonitorPoint&>(*point).getPointPosition());
  }
  EXPECT_EQ(array.countPrimitives(), places.size());
  return places;
}

// The wire owns the new point, and the reference lasts only as long as that point does. The place
// is set after the point has joined the wire, so length and box must follow later moves.
PRJWirePoint& addPoint(GOWire& wire, const Vector3D& place) {
  PRJWirePoint& point = *wire.addChild(std::make_unique<PRJWirePoint>());
  point.setPosition(place);
  return point;
}

}  // namespace

TEST(GOMonitorArray, FillsItsBoxWithPoints) {
  // Distribution 0 puts points at cell centres: two cells on a side of 1 are 0.5 wide, giving 0.25
  // and 0.75. x runs fastest, then y, then z.
  GOMonitorArray centres(arrayRecord({1, 1, 1}, 0, 0, {2, 2, 2}));
  EXPECT_THAT(placesOf(centres),
              ElementsAre(Place{0.25f, 0.25f, 0.25f}, Place{0.75f, 0.25f, 0.25f}, Place{0.25f, 0.75f, 0.25f},
                          Place{0.75f, 0.75f, 0.25f}, Place{0.25f, 0.25f, 0.75f}, Place{0.75f, 0.25f, 0.75f},
                          Place{0.25f, 0.75f, 0.75f}, Place{0.75f, 0.75f, 0.75f}));

  // Distribution 1 reaches the faces of the box: three points over a length of 2 lie at 0, 1 and
  // 2. Index 1 is therefore one step along x, and index 11, the last of 3 * 2 * 2, is the far
  // corner.
  GOMonitorArray faces(arrayRecord({2, 1, 1}, 1, 1, {3, 2, 2}));
  const std::vector<Place> places = placesOf(faces);
  EXPECT_EQ(places.size(), 12u);
  EXPECT_EQ(places[1], (Place{1, 0, 0}));
  EXPECT_EQ(places[11], (Place{2, 1, 1}));

  // With useCounts at 0 the counts of 1 play no part: the result is the eight corners, then the
  // six face centres, 14 points in all.
  GOMonitorArray fixed(arrayRecord({2, 4, 6}, 1, 0, {1, 1, 1}));
  const std::vector<Place> pattern = placesOf(fixed);
  EXPECT_EQ(pattern[7], (Place{2, 4, 6}));
  EXPECT_THAT(
      std::vector(pattern.begin() + 8, pattern.end()),
      ElementsAre(Place{0, 2, 3}, Place{2, 2, 3}, Place{1, 0, 3}, Place{1, 4, 3}, Place{1, 2, 0}, Place{1, 2, 6}));
}

TEST(GOMonitorArray, IsBuiltAnewAfterAResizeWhicheverWayItIsTurned) {
  GOMonitorArray array(arrayRecord({1, 2, 3}, 1, 1, {2, 2, 2}));
  // Gets the points once before the resize, so that a list kept from the old size would show up
  // below.
  placesOf(array);
  array.rotateAboutAxis('z', 90);
  // After a quarter turn about z, the global x extent lies along local y. A global size of 4, 5, 6
  // thus becomes 5, 4, 6 locally, which is where the last point must be.
  array.setGlobalSize({4, 5, 6}, 0);
  EXPECT_EQ(placesOf(array).back(), (Place{5, 4, 6}));
  for (const auto& point : array.children()) {
    const ZYNDoubleBox around = array.getGlobalBox(), at = point->getGlobalBox();
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(around.lo[i] - 1e-6 <= at.lo[i] && at.hi[i] <= around.hi[i] + 1e-6);
  }
}

TEST(GOMonitorArray, RefusesCountsThatMakeNoBoxOrTooManyPoints) {
  TestAttribute component(AttributeType::fieldComponent), material(AttributeType::material);
  GOMonitorArray array;
  EXPECT_THAT(array.validate(), ElementsAre(1, 2, 3));
  EXPECT_FALSE(array.resize({2, 2, 2}));
  EXPECT_FALSE(array.getLocalBoundingBox().valid);
  EXPECT_THAT(placesOf(array), IsEmpty());
  // Each count fits in 32 bits, but their product is 1.6e19, beyond even a signed 64-bit integer.
  // The limit has to hold without relying on a wrapped product.
  array.setFromRecord(arrayRecord({1, 1, 1}, 0, 0, {2'000'000'000, 2'000'000'000, 4}));
  EXPECT_THAT(array.validate(), ElementsAre(4));
  EXPECT_THAT(placesOf(array), IsEmpty());

  EXPECT_TRUE(array.attachAttribute(component));
  EXPECT_FALSE(array.attachAttribute(material));
  EXPECT_EQ(array.getAttribute(AttributeType::fieldComponent), &component);
}

TEST(GOWire, KeepsAtLeastTwoPoints) {
  GOWire wire;
  EXPECT_FALSE(wire.getLocalBoundingBox().valid);
  EXPECT_EQ(wire.getLength(), 0);
  EXPECT_TRUE(wire.canContainType(TypeCode::wirePoint));
  PRJWirePoint& first = addPoint(wire, {0, 0, 0});
  // Keeps the serial rather than a reference, since the point is removed by it further down.
  const ZYNSerial second = addPoint(wire, {3, 0, 0}).getSerial();
  addPoint(wire, {3, 4, 0});
  EXPECT_EQ(wire.getLength(), 7);
  EXPECT_EQ(wire.getLocalBoundingBox().size(), (Vector3D{3, 4, 0}));
  // Removal by serial may go from three points to two, but not to one. The overload taking the
  // object hands over ownership instead and may leave a single point for a while.
  EXPECT_TRUE(wire.removeChild(second));
  EXPECT_FALSE(wire.removeChild(first.getSerial()));

  // Within the wire a point can still change its place.
  std::unique_ptr<PRJTransfObj> moved = wire.removeChild(first);
  wire.insertChildAfter(wire.userChildren().back().get(), std::move(moved));
  ASSERT_EQ(wire.userChildren().size(), 2u);
  EXPECT_EQ(wire.userChildren().back().get(), &first);
  // The order is now (3, 4, 0), (0, 0, 0), so the length is the straight distance, 5.
  EXPECT_EQ(wire.getLength(), 5);

  RecordingVisitor alone, full;
  full.traversalMode = 2;
  wire.accept(alone), wire.accept(full);
  EXPECT_THAT(alone.calls, ElementsAre("visitGOWire", "leaveEntity"));
  EXPECT_THAT(full.calls, ElementsAre("visitGOWire", "visitPRJWirePoint", "visitPRJWirePoint", "leaveEntity"));
  std::ostringstream text;
  wire.print(text);
  EXPECT_EQ(text.str().find("Inconsistent"), std::string::npos);
}

TEST(GOWire, TakesItsCircuitsAlong) {
  CircuitAttributeRecord circuit;
  // Both circuits are declared before the wires and so outlive them. They are built one after the
  // other from the same record, and the first must keep its name after the record is refilled.
  PRJCircuitP first(initRecord(circuit, "First")), second(initRecord(circuit, "Second"));
  WireRecord record;
  initWireRecord(record, "Wire");
  record.firstCircuitSetting = 3, record.secondCircuitSetting = 4, record.wireSetting6 = 5;
  GOWire wire(ObjectRecord(), record, &first), assigned;
  EXPECT_EQ(wire.getRecord().firstCircuit.getName(), "First");
  EXPECT_EQ(wire.getRecord().secondCircuitSetting, 0u);  // there is no second circuit
  wire.setFromRecord(record, &first, &second);
  assigned = wire;
  const GOWire copy(wire);
  // Assignment and copy construction must both carry over the same circuit objects, not clones,
  // along with the settings.
  for (const GOWire* one : std::initializer_list<const GOWire*>{&assigned, &copy}) {
    EXPECT_EQ(one->getFirstCircuit(), &first);
    EXPECT_EQ(one->getSecondCircuit(), &second);
    EXPECT_EQ(one->getWireValue(), 0.001f);
    EXPECT_EQ(one->getRecord().secondCircuitSetting, 4u);
    EXPECT_EQ(one->getRecord().wireSetting6, 5u);
    EXPECT_EQ(one->getAvailabilityMask(), emAnalysis);
  }
  EXPECT_FALSE(wire.canAttachAttribute(AttributeType::circuit));
  // Without circuits the first pointer is cleared, yet the first setting stays 3, unlike the
  // second setting above, which reads 0 when its circuit is absent.
  wire.setFromRecord(record);
  EXPECT_EQ(wire.getFirstCircuit(), nullptr);
  EXPECT_EQ(wire.getRecord().firstCircuitSetting, 3u);
}
