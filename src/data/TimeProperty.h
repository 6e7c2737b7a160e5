// A time that a user cannot enter below 0. It is shown and entered in the chosen unit as any number, but its text,
// which scripts and files use, is the time as the model holds it: in the base unit and without limits.
#pragma once

#include <string>
#include <string_view>

#include "data/NumericValue.h"

namespace zyndata {

class TimeProperty : public Cloned<TimeProperty, Number> {
 public:
  TimeProperty(unsigned id, std::string_view name, const UnitProxy* unit = nullptr)
      : Cloned<TimeProperty, Number>(id, name, unit, atLeast(0)) {
    valueType = ValueType::time;
  }
  TimeProperty(DataSet& owner, unsigned id, std::string_view name, const UnitProxy* unit = nullptr)
      : Cloned<TimeProperty, Number>(owner, id, name, unit, atLeast(0)) {
    valueType = ValueType::time;
  }

  void getValueString(std::string& text, unsigned* = nullptr) const override { formatValue(value, text); }
  bool setValueFromString(std::string_view text, unsigned = 0) override {
    double time = 0;
    if (!parseValue(time, text)) return false;
    setStoredValue(time);
    return true;
  }
};

}  // namespace zyndata
