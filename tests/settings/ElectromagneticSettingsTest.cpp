/*
 * Exercises the electromagnetic settings through their public calls. Seven blocks go through one
 * shared loop that checks visiting, availability and dump; a table of cases checks how model data
 * derives axes and validity from its record; and the output lists are checked for order, near
 * duplicates and independent copies.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "settings/ElectromagneticSettings.h"
#include "support/RecordingVisitor.h"

namespace {

TEST(ElectromagneticSettings, AreVisitedAndDumpedWhicheverProductRuns) {
  PRJEMCBroadbandEmission emission;
  PRJEMCCellCombining combining;
  PRJEMCOutputLists lists;
  PRJCylindricalSurface surface;
  PRJFarField farField;
  PRJEMCAdvCntl advanced;
  PRJEMCSolCntl solver;
  RecordingVisitor visitor;
  // The name serves twice: with visitPRJ in front it is the visitor's call, and alone it is the
  // line in the dump.
  const std::pair<PRJEntity*, std::string> blocks[] = {{&emission, "EMCBroadbandEmission"},
                                                       {&combining, "EMCCellCombining"},
                                                       {&lists, "EMCOutputLists"},
                                                       {&surface, "CylindricalSurface"},
                                                       {&farField, "FarField"},
                                                       {&advanced, "EMCAdvCntl"},
                                                       {&solver, "EMCSolCntl"}};
  for (const auto& [block, name] : blocks) {
    // The visitor is shared by all blocks, so the call of the previous one has to go first.
    visitor.calls.clear();
    block->accept(visitor);
    EXPECT_EQ(visitor.calls, std::vector{"visitPRJ" + name});
    EXPECT_EQ(block->getAvailabilityMask(), emAnalysis);
    std::ostringstream dump;
    block->print(dump);
    EXPECT_EQ(dump.str(), " --------------------------------------------- \n " + name + " \n");
  }
  EMCSolCntlRecord record;
  EXPECT_STREQ(solver.getRecord(record).text1, "<None>");
}

TEST(PRJEMModelData, FindsTheAxesOfItsDirection) {
  // With flag 1 and axis 1, the code decides the two axes: 3 gives 2 and 3, 5 gives 3 and 0, 6
  // gives 3 and 2. The two rows with axis 3 and code 6 differ only in the z component of the
  // direction: 0 is valid, 1 is not.
  const struct {
    uint32_t flag, axis, code;
    Vector3D direction;
    int directionAxis, perpendicularAxis;
    bool isValid;
  } cases[] = {{0, 2, 0, {0, 1, 0}, 1, 2, true},  {1, 1, 3, {0, 1, 0}, 2, 3, true}, {1, 1, 5, {1, 0, 0}, 3, 0, true},
               {1, 1, 6, {0, 0, 2}, 3, 2, false}, {1, 3, 6, {1, 1, 0}, 0, 1, true}, {1, 3, 6, {1, 1, 1}, 0, 1, false},
               {1, 9, 7, {1, 1, 1}, 0, 0, true}};
  for (const auto& c : cases) {
    EMModelDataRecord record;
    record.directionFlag = c.flag, record.axis = c.axis, record.directionCode = c.code;
    record.setDirection(c.direction);
    const PRJEMModelData model(record);
    // The distance from the start of the table is the index of the case, which a failure then
    // reports.
    SCOPED_TRACE(&c - cases);
    EXPECT_EQ(model.getDirection(), c.direction);
    EXPECT_EQ(model.getDirectionAxis(), c.directionAxis);
    EXPECT_EQ(model.getPerpendicularAxis(), c.perpendicularAxis);
    EXPECT_EQ(model.isDirectionValid(), c.isValid);
  }
}

TEST(PRJEMCOutputLists, KeepDistinctValuesInOrder) {
  PRJEMCOutputLists lists;
  // 1.0000001f is a different float from 1, yet counts as the same value, so 0.5, 1 and 2 remain
  // and index 3 answers 0.
  for (const float value : {1.0f, 1.0000001f, 2.0f, 0.5f}) lists.addFirstValue(value);
  EXPECT_EQ(lists.getFirstValue(0), 0.5f);
  EXPECT_EQ(lists.getFirstValue(2), 2);
  EXPECT_EQ(lists.getFirstValue(3), 0);
  EXPECT_EQ(lists.getSecondValue(0), 0);
  // Removal is as tolerant as adding: this takes out the 1 and leaves 0.5 and 2.
  lists.removeFirstValue(1.0000001f);
  const PRJEMCOutputLists copy(lists);
  lists.clear();
  EXPECT_EQ(copy.getFirstValue(1), 2);
  EXPECT_EQ(lists.getFirstValue(0), 0);
}

}  // namespace
