/*
 * Three lists of lines, one for each direction from 1 to 3, are fed with boxes, points and
 * constraints, and then written to text and read again. An object's face joins a line within the
 * tolerance, which comes from the list or from the minimum sizes of space and constraint; the
 * constraints then divide the distance between the faces into cells. The text has a header and a
 * line for each point, and the reader keeps what it can use of a damaged one.
 */
#include <gmock/gmock.h>

#include <sstream>
#include <thread>

#include "files/OSFile.h"
#include "grid/PRJKeyPointList.h"
#include "model/GridConstIF.h"
#include "records/GridConstraintAttributeRecord.h"
#include "support/GridLineSupport.h"
#include "support/TemporaryDirectory.h"

namespace {

using testing::ElementsAre;

const std::array<float, 3> tolerances{1e-6f, 1e-6f, 1e-6f};

// Takes number, maximum and minimum in this order, each of which may be missing. A missing minimum
// size reads as 1e30, so hasMinimumSize has to be asked before the value is used.
struct Constraint : GridConstIF {
  std::optional<float> minimum, maximum;
  std::optional<uint32_t> number;

  Constraint(std::optional<uint32_t> number, std::optional<float> maximum = {}, std::optional<float> minimum = {})
      : minimum(minimum), maximum(maximum), number(number) {}

  bool hasMinimumSize() const override { return minimum.has_value(); }
  float getMinimumSize() const override { return minimum.value_or(1e30f); }
  std::optional<float> getMaximumSize() const override { return maximum; }
  std::optional<uint32_t> getMinimumNumber() const override { return number; }

  void setRecord(const GridConstraintAttributeRecord&) override {}
  GridConstraintAttributeRecord getRecord() const override { return {}; }
  uint32_t getReservedWord() const override { return 0; }
  float getInflation(Side, int, const ZYNDoubleBox&) const override { return 0; }
  bool hasInflation(Side, int, const ZYNDoubleBox&) const override { return false; }
  bool isConstraining(Side, int, const ZYNDoubleBox&) const override { return false; }
  std::unique_ptr<GridConstIF> makeInflationConstraint(Side) const override { return nullptr; }
};

LineSource linesOf(const std::string& text) {
  // The shared pointer makes the lambda copyable, which a string stream held by value would not;
  // copies read on from the same place.
  return [stream = std::make_shared<std::istringstream>(text)](std::string& line) {
    return static_cast<bool>(std::getline(*stream, line));
  };
}

TEST(PRJKeyPointList, TheFacesOfABoxBecomeLines) {
  PRJKeyPointList lists(ZYNDoubleBox(0, 4, 0, 4, 0, 4), tolerances);
  RecordingCreator block("Block"), other("Other");
  EXPECT_TRUE(lists.addBoxFaces(ZYNDoubleBox(1, 2, 1, 2, 1, 2), &block));
  EXPECT_FALSE(lists.addBoxFaces(ZYNDoubleBox(2, 3, 2, 3, 2, 3), &other));  // one face is shared
  // Direction 4 does not exist: nothing is added and other is told of no further faces, six being
  // those of its box.
  EXPECT_FALSE(lists.insertKeyPointPair(&other, 0.5f, 0.6f, 4, 0));
  for (int direction = 1; direction <= 3; ++direction) {
    EXPECT_THAT(positionsOf(lists.getGridList(direction)), ElementsAre(0, 1, 2, 3, 4));
    EXPECT_EQ(lists.getGridList(direction).getDirection(), direction);
  }
  EXPECT_EQ(lists.getNumPoints(5), 0);
  EXPECT_EQ(other.faces.size(), 6u);
}

TEST(PRJKeyPointList, TheFinestOfSpaceAndConstraintDecidesWhereFacesJoin) {
  const SpaceLimits space{{}, {0.002f, 0.002f, 0.002f}};
  const Constraint fine({}, {}, 0.001f), coarse({}, {}, 0.005f), none(1);
  // Without space and constraint a tolerance of 1e-10 is left; otherwise the smaller minimum size
  // decides.
  EXPECT_EQ(PRJKeyPointList::constraintTolerance({}, 1, nullptr), 1e-10f);
  EXPECT_EQ(PRJKeyPointList::constraintTolerance(space, 1, &fine), 0.001f);
  EXPECT_EQ(PRJKeyPointList::constraintTolerance(space, 1, &coarse), 0.002f);
  EXPECT_EQ(PRJKeyPointList::constraintTolerance(space, 1, &none), 0.002f);
}

TEST(PRJKeyPointList, APartOfAnObjectGetsItsShareOfTheCells) {
  Constraint ten(10), sized({}, 0.125f);
  const ZYNDoubleBox part(0, 0.5, 0, 1, 0, 1), whole(0, 2, 0, 1, 0, 1), smaller(0, 0.4, 0, 1, 0, 1);
  const SpaceLimits rejected{{}, {1e-4f, 1e-4f, 1e-4f}, true}, coarse{{}, {0.2f, 0.2f, 0.2f}};
  // The part is a quarter of the whole, so 10 cells become 2.5, rounded up to 3. A whole that does
  // not contain the part is passed over, which leaves 10. A minimum size of 0.2 allows 2 cells in
  // 0.5, and a maximum of 0.125 asks for 4.
  const struct {
    Constraint* constraint;
    SpaceLimits limits;
    const ZYNDoubleBox* whole;
    int cells;  // between the faces of the part
  } cases[] = {
      {&ten, {}, &whole, 3},      {&ten, {}, &smaller, 10}, {&ten, rejected, &whole, 3},
      {&ten, coarse, nullptr, 2}, {&sized, {}, &whole, 4},
  };
  for (const auto& [constraint, limits, whole, cells] : cases) {
    PRJKeyPointList lists(ZYNDoubleBox(0, 2, 0, 1, 0, 1), tolerances);
    RecordingCreator object("Object");
    lists.addBoxFaces(part, &object);
    lists.applyBoxConstraints(part, {constraint, nullptr, nullptr}, limits, whole);
    EXPECT_EQ(lists.getGridList(1).findCellIndex(0.5f), cells);
    EXPECT_EQ(lists.getNumPoints(1), cells + 2);
    EXPECT_EQ(lists.getNumPoints(2), 2);
  }
}

TEST(PRJKeyPointList, AnObjectWithoutMinimumSizeUsesTheListsTolerance) {
  PRJKeyPointList lists(ZYNDoubleBox(0, 1, 0, 1, 0, 1), tolerances);
  Constraint plain(1), coarse({}, {}, 0.6f);
  lists.insertKeyPoint({0.5, 0.5, 0.5}, nullptr, {&plain, &coarse, nullptr});
  // In direction 2 the point at 0.5 lies within 0.6 of an end and gets no line. The constraint
  // without a minimum size and the missing one leave the tolerance at 1e-6.
  EXPECT_EQ(lists.getNumPoints(1), 3);
  EXPECT_EQ(lists.getNumPoints(2), 2);
  EXPECT_EQ(lists.getNumPoints(3), 3);
}

TEST(PRJKeyPointList, AGridSpacesFacesDependOnTheGriddingVersion) {
  const SpaceLimits space{ZYNDoubleBox(1, 3, 1, 3, 1, 3), {0.1f, 0.1f, 0.1f}}, holder{ZYNDoubleBox(0, 4, 0, 4, 0, 4)};
  // The line at 1.05 is 0.05 from the space's face at 1, within the minimum size of 0.1. Version 1
  // joins them, 4 and 5 do not even with the flag, and 6 follows the flag.
  const struct {
    int version;
    bool useMinimumCellSize, joins;  // the line close to the space's low face
  } cases[] = {{1, false, true}, {4, true, false}, {5, true, false}, {6, true, true}, {6, false, false}};
  for (const auto& [version, useMinimumCellSize, joins] : cases) {
    PRJKeyPointList lists(ZYNDoubleBox(0, 4, 0, 4, 0, 4), tolerances);
    lists.setRules({version});
    lists.insertPoint({1.05, 1.05, 1.05});
    RecordingCreator creator("Space");
    lists.addGridSpaceKeyPoints(&creator, space, &holder, useMinimumCellSize);
    EXPECT_EQ(lists.getNumPoints(3), joins ? 4 : 5) << version;
    EXPECT_EQ(creator.moved.size(), joins ? 3u : 0u);
  }
}

TEST(PRJKeyPointList, FacesOfAnObjectStayWithinItsBox) {
  PRJKeyPointList lists(ZYNDoubleBox(0, 4, 0, 4, 0, 4), tolerances);
  lists.setRules({4});
  const SpaceLimits space{ZYNDoubleBox(1, 2, 1, 2, 1, 2)};
  RecordingCreator object("Object");
  // The space ends at 2, so the box's face at 3 is brought back to 2.
  lists.addBoxKeyPointsInSpace(ZYNDoubleBox(1, 3, 1, 3, 1, 3), &object, {}, {&space, nullptr, nullptr});
  EXPECT_THAT(positionsOf(lists.getGridList(3)), ElementsAre(0, 1, 2, 4));
  lists.insertPoint({3, 3, 3});  // the range holds no longer
  EXPECT_THAT(positionsOf(lists.getGridList(1)), ElementsAre(0, 1, 2, 3, 4));
}

TEST(PRJKeyPointList, RefiningTheDirectionsAtOnceGivesTheSameLines) {
  PRJKeyPointList once(ZYNDoubleBox(0, 2, 0, 3, 0, 5), tolerances);
  once.insertPoint({0.3, 0.7, 1.1});
  PRJKeyPointList apart = once;
  EXPECT_EQ(once.percentOfExtent(25, 1), 0.5f);
  EXPECT_EQ(once.percentOfExtent(25, 4), 0);

  for (int direction = 1; direction <= 3; ++direction) apart.refine(direction, 0.7f, 1e-4f);
  std::vector<std::jthread> tasks;
  for (int direction = 1; direction <= 3; ++direction) {
    // Each task refines a direction of its own, so no two threads work on the same list. The
    // direction is captured by value, since the loop changes it while the tasks run.
    tasks.emplace_back([&, direction] { once.refine(direction, 0.7f, 1e-4f); });
  }
  // Destroying a jthread joins it, so the lists are complete before they are compared.
  tasks.clear();
  for (int direction = 1; direction <= 3; ++direction) {
    EXPECT_EQ(positionsOf(once.getGridList(direction)), positionsOf(apart.getGridList(direction)));
    EXPECT_GT(once.getNumPoints(direction), 140);
  }
}

TEST(GridLineFile, HasOneLineAPoint) {
  PRJGridList list(std::vector<float>{0, 0.25f, 1}, 1, true, true);
  list.insertGridPointDefault(0.5f);
  // The header holds the two end flags, the number of points, the tolerance and the two ends. Nine
  // significant digits are enough to give back the same float.
  EXPECT_EQ(list.toText(),
            "1 0\n"
            "4\n"
            "   9.99999997e-07\n"
            "   0.00000000e+00\n"
            "   1.00000000e+00\n"
            "FT    0.00000000e+00 unset\n"
            "FT    2.50000000e-01 unset\n"
            "TT    5.00000000e-01 unset\n"
            "FT    1.00000000e+00 unset\n");
}

TEST(GridLineFile, ThreeListsComeBackLineByLine) {
  PRJKeyPointList lists(ZYNDoubleBox(0, 1, 0, 1.1, 0, 1.7), tolerances);
  // The percent sign shows that a name is written as text and not used as a format.
  RecordingCreator creator("Heat sink %s");
  lists.addBoxFaces(ZYNDoubleBox(0.1, 0.3, 0.1, 0.3, 0.1, 0.3), &creator);
  lists.distribute(2, 9, 1e-4f);
  lists.getGridList(3).deactivatePoints(0.1f);

  const TemporaryDirectory directory;
  OSFile file((directory.path / "lines").string());
  ASSERT_TRUE(file.open(FileMode::write) && lists.write(file) && file.close());
  ASSERT_TRUE(file.open(FileMode::read));
  const PRJKeyPointList read(file, GridFilePoints::all);
  EXPECT_EQ(read.toText(), lists.toText());
  EXPECT_EQ(positionsOf(read.getGridList(2)), positionsOf(lists.getGridList(2)));
  EXPECT_EQ(read.getGridList(1).getPointSerial(1), creator.serial);
  EXPECT_EQ(read.getGridList(1).getCurrentTolerance(), 1e-9f);
}

TEST(GridLineFile, TakesAnyNameThatAnObjectCanHave) {
  PRJKeyPointList lists(ZYNDoubleBox(0, 1, 0, 1, 0, 1), tolerances);
  // A point takes up one line of text, so the line break in the name has to become a space.
  RecordingCreator unnamed(""), twoLines("Heat\nsink");
  lists.addBoxFaces(ZYNDoubleBox(0.25, 0.75, 0.25, 0.75, 0.25, 0.75), &unnamed);
  lists.insertKeyPoint({0.5, 0.5, 0.5}, &twoLines, {});
  const PRJKeyPointList read(linesOf(lists.toText()), GridFilePoints::all);
  EXPECT_TRUE(read == lists);
  EXPECT_EQ(read.getGridList(3).getPointName(1), "");
  EXPECT_EQ(read.getGridList(3).getPointName(2), "Heat sink");
}

TEST(GridLineFile, TheModeChoosesInnerPoints) {
  PRJGridList list(0, 5, 1e-6f, 0);
  for (const float position : {1.0f, 2.0f}) list.insertKeyPointDefault(nullptr, position);
  list.insertGridPointDefault(3);
  list.deactivatePoints(1);
  // The ends 0 and 5 come back in each mode. Point 1 is switched off and missing from the active
  // ones, but it is still a key point; 3 is a plain grid point.
  const struct {
    GridFilePoints points;
    std::vector<float> positions;
  } cases[] = {{GridFilePoints::all, {0, 1, 2, 3, 5}},
               {GridFilePoints::active, {0, 2, 3, 5}},
               {GridFilePoints::keyPoints, {0, 1, 2, 5}},
               {GridFilePoints::none, {0, 5}}};
  for (const auto& [points, positions] : cases) {
    EXPECT_EQ(positionsOf(PRJGridList(linesOf(list.toText()), 0, points)), positions);
    EXPECT_EQ(list.countReadable(points), std::ssize(positions));
  }
}

TEST(GridLineFile, GivesWhatACutOrDamagedFileStillHolds) {
  // The count is far beyond the lines that follow, and reading stops with the text. Lines without
  // a finite position are skipped; the line at 4 comes from the header.
  const std::string header = "2000000000\n 1e-6\n 0\n 4\n";
  const auto read = [](const std::string& text) {
    return positionsOf(PRJGridList(linesOf(text), 1, GridFilePoints::all));
  };
  EXPECT_THAT(read(""), ElementsAre(0, 0));
  EXPECT_THAT(read(header + "FT 0 a\nnonsense\nTT inf b\nTT 2 c\n"), ElementsAre(0, 2, 4));

  // With its ends reversed the list has no points, yet its text must be read exactly to its end
  // for the next list to come out right.
  const PRJGridList empty(1, 0, 1e-6f, 1);
  const std::string text = empty.toText() + PRJGridList(0, 3, 1e-6f, 2).toText();
  const PRJKeyPointList lists(linesOf(text), GridFilePoints::all);
  EXPECT_EQ(lists.getNumPoints(1), 0);
  EXPECT_THAT(positionsOf(lists.getGridList(2)), ElementsAre(0, 3));
}

}  // namespace
