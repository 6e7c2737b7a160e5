/*
 * Lists of grid lines along one direction are built, changed and questioned, from the single point
 * up to the whole list. Points are plain grid points or key points, which can belong to an object;
 * RecordingCreator plays that object and notes the faces and moves it is told of. The order of
 * insertion matters, since a line that comes later joins an earlier one within the tolerance
 * instead of standing beside it. Many positions are exact binary fractions, so results can be
 * compared for equality.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "datasets/TransientOverallDataSet.h"
#include "grid/PRJGridList.h"
#include "grid/PRJKeyPointList.h"
#include "support/GridLineSupport.h"
#include "support/ModelMessages.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

PRJGridList listOf(std::vector<float> positions, bool lowFlag = false, bool highFlag = false) {
  return PRJGridList(positions, 1, true, lowFlag, highFlag);
}

TEST(PRJBasePoint, KeyPointsStayAndEqualPositionsAreWithinAMicrometre) {
  PRJBasePoint key = PRJBasePoint::createKeyPoint(0.5f, {}, std::string(40, 'n'));
  EXPECT_FALSE(key.setPosition(1));
  EXPECT_EQ(key.getPosition(), 0.5f);
  EXPECT_EQ(key.getName(), std::string(32, 'n'));
  EXPECT_TRUE(key == PRJBasePoint::create(0.5000005f));
  EXPECT_TRUE(key < PRJBasePoint::create(0.500002f));
  EXPECT_FALSE(key.isSamePoint(PRJBasePoint::create(0.5f)));
  std::ostringstream out;
  key.setName("Fin");
  key.print(out);
  EXPECT_EQ(out.str(), "KeyPoint = 0.5 Fin");
}

TEST(PRJBasePoint, KnowsAllObjectsThatStandOnIt) {
  PRJBasePoint line;
  // The odd factor wraps modulo 2^32 without giving two indices the same number, so the serials
  // are scattered and distinct.
  const auto serial = [](unsigned i) { return ZYNSerial(1, 2, 3, i * 2654435761u + 1); };
  for (unsigned i = 0; i < 1000; ++i) {
    EXPECT_FALSE(line.containsSerial(serial(i)));
    line.addSerial(serial(i));
  }
  for (unsigned i = 0; i < 1000; i += 3) line.removeSerial(serial(i));
  for (unsigned i = 0; i < 1000; ++i) EXPECT_EQ(line.containsSerial(serial(i)), i % 3 != 0);
}

TEST(BasePointArray, AnswersEveryIndexAndRemovesTheFirstSamePoint) {
  BasePointArray points;
  // There is no point at index 0 yet, and insertAt adds nothing then; an array grows at its end
  // through append.
  points.insertAt(PRJBasePoint::create(1), 0);
  EXPECT_TRUE(points.isEmpty());
  for (const float position : {1.0f, 1.0f, 2.0f}) points.append(PRJBasePoint::create(position, "a"));
  // Equal points must agree in name as well as in position within a micrometre: one of the two at
  // 1 goes, while the point at 2 is called a, not b, and stays.
  points.removePoint(PRJBasePoint::create(1.0000005f, "a"));
  points.removePoint(PRJBasePoint::create(2, "b"));
  EXPECT_EQ(points.size(), 2);
  EXPECT_EQ(points.at(-1).getName(), "INVALID BASE POINT");
  EXPECT_EQ(points.at(2).getPosition(), 1e15f);
}

TEST(BasePointArray, KeepsManyPointsInOrderAndEachAtItsAddress) {
  BasePointArray points;
  std::vector<std::pair<float, const PRJBasePoint*>> expected;
  for (int i = 0; i < 5000; ++i) {
    // 2731 and 5000 have no common factor, so the remainder takes each value from 0 to 4999 once,
    // in scattered order.
    const auto position = static_cast<float>(i * 2731 % 5000);
    const int index = points.partitionPoint([=](float other) { return other < position; });
    if (index == points.size()) {
      points.append(PRJBasePoint::create(position));
    } else {
      points.insertAt(PRJBasePoint::create(position), index);
    }
    // The address is noted right after insertion and compared at the end, so later insertions and
    // removals must not move a point in memory.
    expected.emplace_back(position, &points[index]);
    if (i % 3 == 0) points.removeAt(index), expected.pop_back();
  }
  std::ranges::sort(expected);
  ASSERT_EQ(points.size(), std::ssize(expected));
  for (int i = 0; i < points.size(); ++i) {
    ASSERT_EQ(std::pair(points.getPosition(i), &std::as_const(points)[i]), expected[i]);
  }
}

TEST(PRJGridList, ALineWithinTheToleranceOfAnotherJoinsIt) {
  PRJGridList list(0, 1, 0.01f, 1);
  // Lines at 0.5625 and 0.625 join 0.5, the latter at exactly the tolerance of 0.125; 1.1 and -0.1
  // add no line beyond the ends.
  for (const float position : {0.5f, 0.5625f, 0.625f, 0.75f, 1.0f, 1.1f, -0.1f}) list.insertGridPoint(position, 0.125f);
  EXPECT_THAT(positionsOf(list), ElementsAre(0, 0.5f, 0.75f, 1));
  EXPECT_EQ(list.getCurrentTolerance(), 0.125f);
  list.insertKeyPoint(nullptr, 0.25f, 0.2f);
  // A grid point's tolerance stays current after the call, whereas after a key point the list is
  // back at its own 0.01.
  EXPECT_EQ(list.getCurrentTolerance(), 0.01f);
  EXPECT_TRUE(list.hasKeyPointAt(0.25f));
  EXPECT_FALSE(list.hasKeyPointAt(0.5f));
}

TEST(PRJGridList, ObjectsWhoseFacesNearlyMeetShareALine) {
  PRJGridList list(0, 1, 0.01f, 2);
  RecordingCreator first("Board"), second("Chip");
  EXPECT_TRUE(list.insertKeyPointFlagged(&first, 0.5f, 0.01f, Side::high));
  // The faces are 0.0078125 apart, less than 0.01, so no line is added and the result is false.
  // The second object is told the line's position and how far its face has moved.
  EXPECT_FALSE(list.insertKeyPointFlagged(&second, 0.5078125f, 0.01f, Side::low));
  EXPECT_FALSE(list.insertKeyPointDefault(&first, 0.5f));

  EXPECT_THAT(first.faces,
              ElementsAre(RecordingCreator::Face{0.5f, 2, Side::high}, RecordingCreator::Face{0.5f, 2, {}}));
  EXPECT_THAT(first.moved, IsEmpty());
  EXPECT_THAT(second.faces, ElementsAre(RecordingCreator::Face{0.5f, 2, Side::low}));
  EXPECT_THAT(second.moved, ElementsAre(RecordingCreator::Face{0.0078125f, 2, Side::low}));
  const PRJBasePoint& line = list.getPoint(1);
  EXPECT_EQ(line.getName(), "Board");
  EXPECT_EQ(line.getSerial(), first.serial);
  EXPECT_TRUE(line.containsSerial(second.serial));
  // The owner's serial is held apart from those of the objects that joined later.
  EXPECT_FALSE(line.containsSerial(first.serial));

  list.removeKeyPoint(0.5f, second);
  EXPECT_EQ(list.getNumPoints(), 3);
  list.removeKeyPoint(0.5f, first);
  EXPECT_EQ(list.getNumPoints(), 2);
}

TEST(PRJGridList, AFaceOutsideTheWorkingRangeStandsAtItsEnd) {
  PRJGridList list(0, 1, 0.01f, 1);
  RecordingCreator chip("Chip");
  list.insertKeyPointDefault(nullptr, 0.75f);
  list.setWorkingRange(0.25f, 0.5f);
  EXPECT_TRUE(list.insertKeyPointFlagged(&chip, 0.1f, 0.01f, Side::low));
  EXPECT_TRUE(list.insertKeyPointFlagged(&chip, 0.9f, 0.01f, Side::high));
  EXPECT_THAT(positionsOf(list), ElementsAre(0, 0.25f, 0.5f, 0.75f, 1));
  EXPECT_THAT(chip.faces,
              ElementsAre(RecordingCreator::Face{0.25f, 1, Side::low}, RecordingCreator::Face{0.5f, 1, Side::high}));
}

TEST(PRJGridList, FindsTheNearestLineWithinReach) {
  const PRJGridList list = listOf({0, 1, 3});
  // At the ends the reach is half the neighbouring cell: 0.5 below 0, but 1 above 3. At equal
  // distance, as at 0.5, the lower line wins. The index above is kept between 1 and the last line.
  const struct {
    float position;
    int nearest, above;
  } cases[] = {{-0.6f, -1, 1}, {-0.5f, 0, 1}, {0.5f, 0, 1}, {0.6f, 1, 1},
               {1, 1, 2},      {2.1f, 2, 2},  {4, 2, 2},    {4.1f, -1, 2}};
  for (const auto& [position, nearest, above] : cases) {
    EXPECT_EQ(list.findCellIndex(position), nearest) << position;
    EXPECT_EQ(list.findPointIndexAbove(position), above) << position;
  }
}

TEST(PRJGridList, TellsWhichCellsAnIntervalCovers) {
  using Range = PRJGridList::CellRange;
  const PRJGridList list = listOf({0, 1, 2, 3, 4, 5});
  // Cells count from 1, so cell 3 lies between 2 and 3. The interval from -1 to 6 is cut to the
  // list, and a reversed one gives -1.
  const struct {
    float low, high;
    Range cells;
  } cases[] = {{2, 5, {3, 5}},       {2.1f, 2.2f, {3, 3}}, {1.8f, 1.9f, {2, 2}},   {-1, 6, {1, 5}},
               {0.2f, 0.3f, {1, 1}}, {4.7f, 4.8f, {5, 5}}, {4.7f, 5.5f, {-1, -1}}, {3, 2, {-1, -1}}};
  for (const auto& [low, high, cells] : cases) EXPECT_EQ(list.getCellRange(low, high), cells) << low << ' ' << high;
}

TEST(PRJGridList, MeasuresTheCellsOfTheInterior) {
  EXPECT_EQ(listOf({0, 1, 1.5f, 2.5f}).getSmallestCellSize().size, 0.5f);
  EXPECT_EQ(listOf({0, 1, 1.5f, 2.5f}).getSmallestCellSize().lower, 1.0f);
  // The flag marks the two lowest cells as border, which leaves the one from 1.5 to 2.5.
  EXPECT_EQ(listOf({0, 1, 1.5f, 2.5f}, true).getSmallestCellSize().lower, 1.5f);
  EXPECT_EQ(listOf({0, 1, 2, 2.5f}).getLargestCellSize().lower, 0.0f);
}

TEST(PRJGridList, ShowsItsStepsInTheTimingOfATransientSolution) {
  zyndata::TransientOverallDataSet timing(nullptr);
  // Both lists fill the same data set, and the values of the second replace those of the first.
  for (const PRJGridList& steps : {listOf({0, 1, 2}), listOf({0, 1, 1.5f, 2.5f})}) steps.fillDataSet(timing);
  EXPECT_EQ(timing.numberOfSteps.value, 3);
  EXPECT_EQ(timing.smallestStepSize.value, 0.5);
  EXPECT_EQ(timing.smallestStepLocation.value, 1);
  EXPECT_EQ(timing.smallestStepSize.state, zyndata::ValueState::loaded);
}

TEST(PRJGridList, AListOfFewPointsAnswersEveryQuestion) {
  for (const std::vector<float>& positions : {std::vector<float>{}, {1}, {1, 2}}) {
    PRJGridList list = listOf(positions, true, true), other = listOf({0, 1, 2});
    const bool cells = positions.size() > 1;
    EXPECT_EQ(list.getSmallestCellSize().size, 0);
    EXPECT_EQ(list.getLargestCellSize().size, 0);
    EXPECT_TRUE(list.getInteriorPoints().empty());
    EXPECT_EQ(list.findCellIndex(1), cells ? 0 : -1);
    EXPECT_EQ(list.getCellRange(0, 3).first, cells ? 1 : -1);
    EXPECT_EQ(list.getPosition(7), positions.empty() ? 1e15f : positions.back());
    float position = 1;
    EXPECT_EQ(PRJGridList::locateInList(position, list, 5, Side::high), cells);
    list.insertGridPointInside(1.5f, 0);
    list.deactivatePoints();
    list.smoothAll();
    list.refineToMaxSize(0, 3, 2, 0.1f);
    EXPECT_FALSE(list.mergePoints(other));
    // Even the list from 1 to 2 gains no line, as its flags leave it no interior.
    EXPECT_EQ(list.getNumPoints(), std::ssize(positions));
    EXPECT_EQ(PRJGridList(list), list);
  }
}

TEST(PRJGridList, SnapsAPositionOntoAnotherListOrAddsItThere) {
  PRJGridList other = listOf({0, 1, 2});
  float position = 0.8f;
  EXPECT_TRUE(PRJGridList::locateInList(position, other, 0.7f, Side::low));
  EXPECT_EQ(position, 1.0f);
  position = 0.25f;  // nearest to the end on the low side
  // The position keeps its value although 0 is within 0.7, and the other list gets a line there
  // instead.
  EXPECT_TRUE(PRJGridList::locateInList(position, other, 0.7f, Side::low));
  EXPECT_EQ(position, 0.25f);
  EXPECT_THAT(positionsOf(other), ElementsAre(0, 0.25f, 1, 2));
}

TEST(PRJGridList, ReactivatesADeactivatedKeyPointAndSaysSo) {
  ModelMessages messages;
  PRJGridList list(0, 1, 0.01f, 1);
  RecordingCreator chip("Chip");
  list.insertKeyPointDefault(&chip, 0.5f);
  list.deactivatePoints();
  EXPECT_FALSE(list.isPointActive(1));
  EXPECT_TRUE(list.isPointActive(0) && list.isPointActive(2));
  list.reactivateKeyPoint(0.5f, true);
  // The second call finds the point active already and sends no message.
  list.reactivateKeyPoint(0.5f, true);
  EXPECT_TRUE(list.isPointActive(1));
  EXPECT_THAT(messages.all, ElementsAre(ModelMessage{4000, 2, 7, "Chip"}));
}

TEST(PRJGridList, TheToleranceFollowsTheDomainOfTheList) {
  // Though built last, the larger domain has no effect on the tolerance of the first, which is its
  // 4 metres in direction 2 times 1e-5.
  const PRJKeyPointList hall({0, 2, 0, 4, 0, 6}, {}), other({0, 500, 0, 500, 0, 500}, {});
  EXPECT_EQ(PRJGridList(hall.getGridList(2)).getTolerance(), 4 * 1e-5f);
  EXPECT_EQ(PRJGridList(0, 1, 0, 0).getTolerance(), 1e-5f);
}

}  // namespace
