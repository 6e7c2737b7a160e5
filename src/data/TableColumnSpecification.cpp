/*
 * Turns the description of a column into what a table needs at run time: the symbol of the unit
 * now chosen, and new cells whose class follows from the value type.
 */
#include "data/TableColumnSpecification.h"

#include "data/AttachmentProperty.h"
#include "data/NodeNameProperty.h"
#include "data/StringNodeNameProperty.h"
#include "data/StringProperty.h"
#include "data/Units.h"

namespace zyndata {

std::string TableColumnSpecification::getUnitName() const {
  unsigned index;
  // The choice is read on each call, so the name follows a change of unit. Without a value, or
  // with an index past the list, it is empty too.
  if (!unit_ || !unit_->getUnit().getValue(index)) return {};
  const ValueList& units = unit_->getUnit().getValueList();
  return index < units.size() ? units[index].name : std::string();
}

std::unique_ptr<Property> TableColumnSpecification::createCell() const {
  constexpr std::string_view unnamed = "UNSEENSTRING";
  switch (valueType_) {
    case ValueType::text:
      return std::make_unique<StringProperty>(0, unnamed);
    case ValueType::yesNo:
      return std::make_unique<Switch>(0, unnamed);
    case ValueType::integer:
      return std::make_unique<Count>(0, unnamed);
    case ValueType::number:
      return std::make_unique<Number>(0, unnamed, unit_, limits_[0], limits_[1]);
    case ValueType::attachment:
      return std::make_unique<AttachmentProperty>(0, unnamed, attributeType_, resolver_);
    case ValueType::nodeName:
      return std::make_unique<NodeNameProperty>(unnamed, resolver_);
    case ValueType::junctionName:
      return std::make_unique<StringNodeNameProperty>();
    default:
      // `createRowCells` leaves out a column that gives null, so the cells of later columns then
      // stand one place further forward in the row.
      return nullptr;
  }
}

}  // namespace zyndata
