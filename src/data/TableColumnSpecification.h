// One column of a table: its key, the kind of its cells, and what these need from outside. The table asks it for a
// fresh cell whenever it makes a row.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "data/Property.h"

namespace zyndata {

class UnitProxy;

class TableColumnSpecification {
 public:
  // Text, yes/no, integer, number without a unit, node name or junction name.
  TableColumnSpecification(std::string_view name, ValueType type) : name_(name), valueType_(type) {}
  // Numbers. The unit belongs to the data set that holds the table.
  TableColumnSpecification(std::string_view name, const UnitProxy* unit)
      : name_(name), valueType_(ValueType::number), unit_(unit) {}
  // Attributes of one AttributeType.
  TableColumnSpecification(std::string_view name, AttributeResolver* resolver, unsigned attributeType)
      : name_(name), valueType_(ValueType::attachment), resolver_(resolver), attributeType_(attributeType) {}

  std::string_view getName() const { return name_; }
  ValueType getValueType() const { return valueType_; }
  std::string getUnitName() const;  // the symbol shown at present; empty without a unit

  // Known by its place in the table, not by a name or id of its own. Null for a kind that no cell can have.
  std::unique_ptr<Property> createCell() const;

 private:
  std::string_view name_;
  ValueType valueType_;
  const UnitProxy* unit_ = nullptr;
  AttributeResolver* resolver_ = nullptr;
  unsigned attributeType_ = 0;
};

}  // namespace zyndata
