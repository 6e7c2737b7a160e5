/*
 * Checks that a table of function pieces accepts another row after an incomplete one, and that
 * such a row is no content although the table is not effectively empty.
 */
#include <gtest/gtest.h>

#include "data/DataSet.h"
#include "datasets/TransientSubFunctionTableProperty.h"

using namespace zyndata;

TEST(TransientSubFunctionTable, TakesAPieceAfterAnIncompleteOneAndIsNoContentByItself) {
  struct : DataSet {
    std::unique_ptr<DataSet> clone() const override { return nullptr; }
    void fillPropertySheet(PropertySheet&) override {}
    TransientSubFunctionTableProperty pieces{*this, 2186};
  } function;
  function.pieces.addColumn({"name", ValueType::text});
  function.pieces.setIncompleteRowsAllowed(true);
  function.pieces.appendRow();
  // The row just added has no name yet; without leave for incomplete rows it could stand in the
  // way.
  EXPECT_TRUE(function.pieces.canAppendRow());
  EXPECT_FALSE(function.pieces.hasContent());
  EXPECT_FALSE(function.pieces.isEffectivelyEmpty());
  EXPECT_TRUE(function.pieces.getThirdTableOption());
}
