// The table of the pieces that make up a function: the sub-functions of a transient attribute, the frequency bands of a
// control attribute. The data set that holds it adds the columns.
#pragma once

#include <string_view>

#include "data/TableProperty.h"

namespace zyndata {

class TransientSubFunctionTableProperty : public TableProperty {
 public:
  TransientSubFunctionTableProperty(DataSet& owner, unsigned id, std::string_view name = "subFunctionTable")
      : TableProperty(owner, id, name) {
    setRowsCountAsContent(false);
    setTableFlag(true);
    thirdTableOption_ = true;
  }
};

}  // namespace zyndata
