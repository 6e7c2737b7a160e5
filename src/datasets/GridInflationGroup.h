// The settings of one side's inflation within those of a grid constraint: how wide the region beside the face is, and
// its cells.
#pragma once

#include <string_view>

#include "data/DataSet.h"
#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "data/SplitterProperty.h"
#include "datasets/GridEnums.h"

namespace zyndata {

struct GridInflationGroup {
  // The key is the title of the group and tells its settings from those of the other side.
  GridInflationGroup(DataSet& owner, unsigned firstId, std::string_view key, const UnitProxy* length);

  SplitterProperty splitter;
  GridSizeEnum inflation;
  Number percentSize, size;
  GridSpecEnum minNoMaxSize;
  Count minimumNumber;
  Number maximumSize;

  void appendTo(LogicalGroup& group);
  void updateVisibility();  // a side without inflation has no cells to choose

  static void appendFindProperties(FindProperties& list, unsigned firstId, std::string_view key);
};

}  // namespace zyndata
