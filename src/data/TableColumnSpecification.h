// One column of a table: its key, the kind of its cells, and what these need from outside. The table asks it for a
// fresh cell whenever it makes a row.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "data/NumericValue.h"

namespace zyndata {

class TableColumnSpecification {
 public:
  // Text, yes/no, integer, number without a unit or junction name.
  TableColumnSpecification(std::string_view name, ValueType type) : name_(name), valueType_(type) {}
  // Numbers: {"resistance", resistanceUnit, above(0)}. The unit belongs to the data set that holds the table.
  TableColumnSpecification(std::string_view name, const UnitProxy* unit, Limit first = {}, Limit second = {})
      : name_(name), valueType_(ValueType::number), unit_(unit), limits_{first, second} {}
  // Model objects, which the cells find through the resolver: {"fromNode", resolver}.
  TableColumnSpecification(std::string_view name, AttributeResolver* resolver)
      : name_(name), valueType_(ValueType::nodeName), resolver_(resolver) {}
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
  Limit limits_[2];
  AttributeResolver* resolver_ = nullptr;
  unsigned attributeType_ = 0;
};

}  // namespace zyndata
