// A day of the year, counted from 1.
#pragma once

#include "data/NumericValue.h"

namespace zyndata {

class DateProperty : public Cloned<DateProperty, Count> {
 public:
  DateProperty(unsigned id, std::string_view name) : Cloned<DateProperty, Count>(id, name, nullptr, atLeast(1)) {
    valueType = ValueType::date;
  }
  DateProperty(DataSet& owner, unsigned id, std::string_view name)
      : Cloned<DateProperty, Count>(owner, id, name, atLeast(1)) {
    valueType = ValueType::date;
  }
};

}  // namespace zyndata
