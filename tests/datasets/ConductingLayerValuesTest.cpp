/*
 * Tests the thickness and coverage values of a conducting layer when two layers live in one data
 * set. The layer number given to the constructor keeps their property ids apart, and both layers
 * share one length unit.
 */
#include <gtest/gtest.h>

#include "data/Units.h"
#include "datasets/ConductingLayerValues.h"

using namespace zyndata;

namespace {

struct BoardSet : DataSet {
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(PropertySheet&) override {}
  LengthUnit thicknessUnit{*this, 10, "thicknessUnit"};
  // Both layers refer to thicknessUnit, so it has to be declared before them.
  ConductingLayerValues top{*this, 1, thicknessUnit}, bottom{*this, 32, thicknessUnit};
};

}  // namespace

TEST(ConductingLayerValues, OfEachLayerHaveIdsOfTheirOwn) {
  BoardSet board;
  EXPECT_EQ(board.getProperty(175), &board.top.thickness);
  EXPECT_EQ(board.getProperty(176), &board.top.coverage);
  EXPECT_EQ(board.getProperty(5662), &board.bottom.thickness);
  EXPECT_EQ(board.getProperty(5663), &board.bottom.coverage);
  EXPECT_EQ(board.bottom.coverage.key.qualifier, "32");

  board.thicknessUnit.setValueFromString("mm");
  // The unit applies to input, not to storage: 0.5 entered in mm is held as 0.0005.
  EXPECT_TRUE(board.top.thickness.setValue(0.5));
  EXPECT_DOUBLE_EQ(board.top.thickness.value, 0.0005);
  EXPECT_FALSE(board.top.thickness.setValue(-1));
  EXPECT_TRUE(board.top.coverage.setValue(100));
  EXPECT_FALSE(board.top.coverage.setValue(101));
}

TEST(ConductingLayerValues, AreLaidOutWhereTheyApply) {
  BoardSet board;
  // An invalid value is left out of the group, so only the coverage is added.
  board.top.thickness.setValid(false);
  Group group("layers");
  board.top.addToGroup(group);
  ASSERT_EQ(group.members.size(), 1u);
  EXPECT_EQ(group.members[0], &board.top.coverage);
  board.top.hide();
  EXPECT_EQ(board.top.thickness.visibility, Visibility::hidden);
  EXPECT_EQ(board.top.coverage.visibility, Visibility::hidden);
}
