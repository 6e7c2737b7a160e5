/*
 * Checks how a changed or removed object puts grid and solution out of date according to its type
 * code, and how a refusal leaves its status behind.
 */
#include <gtest/gtest.h>

#include "data/TypeCode.h"
#include "project/ProjectState.h"
#include "support/ModelObjects.h"

namespace {

TEST(ProjectState, FollowsTheKindOfTheChangedObject) {
  const struct {
    uint32_t type, gridOutOfDate, solutionOutOfDateOnceRemoved;
    int32_t solutionState;
  } cases[] = {
      {TypeCode::solidCuboid, 1, 1, 0}, {TypeCode::regionRectangle, 0, 1, 0}, {TypeCode::monitorPoint, 1, 0, 2}};
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.type);
    const TestBlock object("Object", expected.type);
    ProjectState state{.solutionState = 2};
    // From a solution state of 2, a cuboid or region lowers it to 0, while a monitor point leaves
    // it at 2.
    state.changed(object);
    EXPECT_EQ(state.modified, 1u);
    EXPECT_EQ(state.gridOutOfDate, expected.gridOutOfDate);
    EXPECT_EQ(state.solutionState, expected.solutionState);
    EXPECT_EQ(state.solutionOutOfDate, 0u);
    state.removed(object);
    EXPECT_EQ(state.solutionOutOfDate, expected.solutionOutOfDateOnceRemoved);
  }
}

TEST(ProjectState, KeepsTheLastRefusalAndALowerSolutionState) {
  ProjectState state{.solutionState = -1};
  EXPECT_EQ(state.fail(ProjectStatus::wrongRotationAxis), 0);
  EXPECT_EQ(state.status, 37u);
  state.changed(TestBlock());
  // A change lowers the state to 0 at most, so -1 is not raised, and the earlier refusal stays
  // readable.
  EXPECT_EQ(state.solutionState, -1);
  EXPECT_EQ(state.status, 37u);
}

}  // namespace
