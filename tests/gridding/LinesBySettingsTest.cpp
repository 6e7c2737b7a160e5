/*
 * Checks how switched-off lines, patches and smoothing settings change the root lines. Two tests
 * work on the list of switched-off positions alone, by its own methods and by raw records. The
 * others share a fixture with one block in a domain from 0 to 10 and set pointers in its input
 * before they call lay. The list is both read and changed by lay, which drops entries that no
 * longer belong to a line of an object, so the tests look at the list afterwards as well as at the
 * lines.
 */
#include <gmock/gmock.h>

#include <bit>

#include "gridding/GridModel.h"
#include "gridding/LinesBySettings.h"
#include "gridding/ObjectNesting.h"
#include "gridding/RootLines.h"
#include "records/GridSmoothRecord.h"
#include "settings/PRJDeactiveKeypoints.h"
#include "settings/PRJGridPatchList.h"
#include "support/GridLineSupport.h"
#include "support/ModelMessages.h"
#include "support/RecordingVisitor.h"

namespace {

using testing::ElementsAre;

std::vector<float> positionsOf(const PRJDeactiveKeypoints& list, uint32_t direction) {
  std::vector<float> positions;
  // Past the end getKeypoint gives a null pointer, so the loop must stop at the count.
  for (std::size_t i = 0; i < list.getNumKeypoints(direction); ++i)
    positions.push_back(*list.getKeypoint(direction, i));
  return positions;
}

TEST(PRJDeactiveKeypoints, ForgetsOneEntryForEachPosition) {
  PRJDeactiveKeypoints list;
  list.addKeypoints(1, std::array{0.25f, 0.5f, 0.25f});
  list.addKeypoints(0, std::array{9.0f});
  // Direction 7 does not exist, and the position is not stored.
  list.addKeypoints(7, std::array{1.0f});
  // 0.2500005 is near enough to remove the first 0.25 and leave its duplicate. 0.500002 is too far
  // from 0.5, and 3 matches nothing.
  list.removeKeypoints(1, std::array{0.2500005f, 0.500002f, 3.0f});
  EXPECT_THAT(positionsOf(list, 1), ElementsAre(0.5f, 0.25f));
  EXPECT_EQ(list.getKeypoint(1, 2), nullptr);
  EXPECT_EQ(list.getNumKeypoints(7), 0u);
  // Reading a direction out of range gives the entry of direction 0, although the count of such a
  // direction is 0.
  EXPECT_EQ(list.getKeypoint(5, 0), list.getKeypoint(0, 0));
  std::vector<uint32_t> directions;
  list.forEachKeypoint([&](uint32_t direction, float) { directions.push_back(direction); });
  // The entry of direction 0 comes last, after those of direction 1.
  EXPECT_THAT(directions, ElementsAre(1, 1, 0));
  list.clearKeypoints(1);
  EXPECT_EQ(list.getNumKeypoints(1), 0u);
  RecordingVisitor visitor;
  list.accept(visitor);
  EXPECT_THAT(visitor.calls, ElementsAre("visitPRJDeactiveKeypoints"));
}

TEST(LinesBySettings, EditsSwitchedOffLinesByWholeRecords) {
  PRJDeactiveKeypoints list;
  const auto x = std::bit_cast<uint32_t>(0.25f);
  // A record holds the direction, the number of positions and then their bits as floats. 802 adds
  // them and 803 removes them, so one of the two entries is left after the next line.
  EXPECT_TRUE(editDeactivatedKeypoints(list, 802, std::array{1u, 2u, x, x}));
  EXPECT_TRUE(editDeactivatedKeypoints(list, 803, std::array{1u, 1u, x}));
  // An unknown direction does not make a record malformed.
  EXPECT_TRUE(editDeactivatedKeypoints(list, 802, std::array{9u, 1u, x}));
  EXPECT_FALSE(editDeactivatedKeypoints(list, 802, std::array{1u, 2u, x}));
  // With the two leading words added, this count would wrap round to 1 in 32 bits, so it must be
  // refused by another comparison than that of the sum.
  EXPECT_FALSE(editDeactivatedKeypoints(list, 802, std::array{1u, 0xFFFFFFFFu, x}));
  EXPECT_FALSE(editDeactivatedKeypoints(list, 802, std::array{1u}));
  EXPECT_FALSE(editDeactivatedKeypoints(list, 804, std::array{1u, 1u, x}));
  constexpr uint32_t notANumber = 0x7FC00000;
  EXPECT_FALSE(editDeactivatedKeypoints(list, 802, std::array{1u, 1u, notANumber}));
  // The refused records have left the list as it was.
  EXPECT_THAT(positionsOf(list, 1), ElementsAre(0.25f));
}

class PreparedRun : public testing::Test {
 protected:
  // Nesting needs the recorded objects, and the root lines come last. The lines are returned by
  // value because the run ends here.
  PRJKeyPointList lay(const GridInput& input) {
    GridRun run(input);
    recordObjects(run);
    nestObjects(run);
    layRootLines(run);
    return run.rootLines;
  }

  GridModel model;
  // Initialized in the order of declaration: the block needs the model, and the input is taken
  // once the block is in it.
  PRJSolidCuboid& block = model.addBlock("Block", {1, 2, 3}, {2, 2, 2});
  GridInput input = model.input();
};

TEST_F(PreparedRun, ASwitchedOffLineStaysOffUntilItsObjectMovesAway) {
  PRJDeactiveKeypoints switchedOff;
  // The faces of the block in X, so both entries match lines of an object.
  switchedOff.addKeypoints(1, std::array{1.0f, 3.0f});
  switchedOff.addKeypoints(2, std::array{0.0f});  // an end of the domain is never switched off
  input.switchedOff = &switchedOff;
  const ModelMessages messages;
  // The second round shows that the first has not used up the entries.
  for (int grid = 0; grid < 2; ++grid) {
    const PRJKeyPointList lines = lay(input);
    // The X lines start 0, 1, 3, so index 1 is the switched-off face at 1. The same index in Y is
    // the face at 2, which stays active.
    EXPECT_FALSE(lines.getGridList(1).isPointActive(1));
    EXPECT_TRUE(lines.getGridList(2).isPointActive(1));
    EXPECT_THAT(positionsOf(switchedOff, 1), ElementsAre(1, 3));
    EXPECT_EQ(switchedOff.getNumKeypoints(2), 0u);
  }
  EXPECT_THAT(messages.all, ElementsAre());
  block.moveOriginTo({5, 2, 3});
  lay(input);
  EXPECT_EQ(switchedOff.getNumKeypoints(1), 0u);
  // Both entries are gone, since the faces are now at 5 and 7, and one message tells of the whole
  // direction.
  EXPECT_THAT(messages.all, ElementsAre(ModelMessage{1000, 3, 3, "Direction X"}));
}

// Of a face that has gone since; the next grid would have the line again.
TEST_F(PreparedRun, ALineThatOnlyDividesCellsIsNotSwitchedOff) {
  PRJGridPatchList patches;
  // Two cells more than the one between 4 and 10 make three of two metres, with lines at 6 and 8.
  const PatchValues twoMore{.start = 4, .end = 10, .stepType = 0, .cellCount = 2};
  patches.addPatch(std::make_unique<PRJGridPatch>(GridPatchRecord{{}, 1, twoMore}));
  PRJDeactiveKeypoints switchedOff;
  switchedOff.addKeypoints(1, std::array{6.0f});
  input.patches = &patches, input.switchedOff = &switchedOff;
  const PRJKeyPointList lines = lay(input);
  EXPECT_THAT(positionsOf(lines.getGridList(1)), ElementsAre(0, 1, 3, 4, 6, 8, 10));
  // Index 4 is the line at 6. It comes from the patch alone, so it stays active and its entry is
  // dropped.
  EXPECT_TRUE(lines.getGridList(1).isPointActive(4));
  EXPECT_EQ(switchedOff.getNumKeypoints(1), 0u);
}

TEST_F(PreparedRun, PatchesAndSizesReachTheLinesOfTheirOwnDirection) {
  GridSmoothRecord settings, thermal;
  settings.smoothingOn = 0;
  settings.directions[0].maximumSize = 1;  // that of the other analysis holds
  thermal.directions[0].maximumSize = 40;
  settings.directions[2].minNoMaxSize = 0;
  // The faces at 3 and 5 make three cells in Z. The fourth comes from halving the largest, from 5
  // to 10, at 7.5.
  settings.directions[2].minimumNumber = 4;
  PRJGridPatchList patches;
  const PatchValues twoMore{.start = 4, .end = 10, .stepType = 0, .cellCount = 2};
  patches.addPatch(std::make_unique<PRJGridPatch>(GridPatchRecord{{}, 2, twoMore}));
  input.smoothing = &settings, input.thermalSmoothing = &thermal, input.patches = &patches;

  const PRJKeyPointList lines = lay(input);
  // A maximum size of 1 would not leave cells of 3.5.
  EXPECT_THAT(positionsOf(lines.getGridList(1)), ElementsAre(0, 1, 3, 6.5f, 10));
  EXPECT_THAT(positionsOf(lines.getGridList(2)), ElementsAre(0, 2, 4, 6, 8, 10));
  EXPECT_THAT(positionsOf(lines.getGridList(3)), ElementsAre(0, 3, 5, 7.5f, 10));
}

TEST_F(PreparedRun, APatchHasItsCellsWithinAnother) {
  PRJGridPatchList patches;
  for (const float start : {0.f, 8.f}) {
    // Here five is the number of all cells in the stretch, so the patch from 8 to 10 asks for
    // cells of 0.4 within the two-metre cells of the wider one.
    const PatchValues five{.start = start, .end = 10, .stepType = 1, .cellCount = 5};
    patches.addPatch(std::make_unique<PRJGridPatch>(GridPatchRecord{{}, 2, five}));
  }
  input.patches = &patches;
  for (const int version : {5, 6}) {  // older projects keep their grids
    input.griddingVersion = version;
    const PRJKeyPointList lines = lay(input);
    const auto [first, last] = lines.getGridList(2).getCellRange(8, 10);
    // The range includes its last cell, hence the one added.
    EXPECT_EQ(last - first + 1, version < 6 ? 2 : 5);
  }
}

}  // namespace
