// The entry for one of a die's source tables in the property sheet. It leads to the table, a member of the same data
// set.
#pragma once

#include "data/ClickToEditProperty.h"
#include "data/TableProperty.h"

namespace zyndata {

class DieSourceProperty : public ClickToEditProperty {
 public:
  DieSourceProperty(DataSet& owner, unsigned id, std::string_view name, TableProperty& table)
      : ClickToEditProperty(owner, id, name), table_(&table) {
    setEditorOption(false);
  }

  TableProperty& getTableProperty() const { return *table_; }
  void setTableProperty(TableProperty& table) { table_ = &table; }
  void collectRelatedProperties(std::vector<Property*>& related) const override { related.push_back(table_); }

 private:
  TableProperty* table_;
};

}  // namespace zyndata
