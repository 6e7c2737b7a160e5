// An enumeration whose list can lack an entry in the middle. The stored value is always the row; `setValue` and
// `getValue` go by the position in the list. A class says which row is missing at present, and at which position a
// value shows that stands there nevertheless:
//
//   unsigned missingRow() const { return selector == 1 ? 3 : noGap; }
//   unsigned positionOfMissing() const { return std::size(rows); }     // past the list: "Invalid Index"
#pragma once

#include <string>
#include <string_view>

#include "data/CodedEnum.h"

namespace zyndata {

template <class Self>
class GappedEnum : public CodedEnum<Self> {
 public:
  using CodedEnum<Self>::CodedEnum;
  static constexpr unsigned noGap = 0xFFFFFFFF;

  bool setValue(unsigned position) override { return Value<unsigned>::setValue(rowAt(position)); }  // takes any
  bool getValue(unsigned& position) const override {
    unsigned row;
    if (!CodedEnum<Self>::getValue(row)) return false;
    position = positionOf(row);
    return true;
  }
  bool displayedValueEquals(unsigned position) const override { return positionOf(this->value) == position; }

  void formatValue(unsigned row, std::string& text) const override {
    CodedEnum<Self>::formatValue(positionOf(row), text);
  }
  bool parseValue(unsigned& row, std::string_view text) const override {
    if (!CodedEnum<Self>::parseValue(row, text)) return false;
    row = rowAt(row);
    return true;
  }
  bool setValueFromString(std::string_view text, unsigned = 0) override {
    unsigned row = this->value;
    return parseValue(row, text) && Value<unsigned>::setValue(row);
  }

  bool offers(unsigned row) const {
    return row != self().missingRow() && positionOf(row) < this->getValueList().size();
  }

 private:
  const Self& self() const { return static_cast<const Self&>(*this); }
  unsigned rowAt(unsigned position) const {
    return position >= self().missingRow() && position < this->getValueList().size() ? position + 1 : position;
  }
  unsigned positionOf(unsigned row) const {
    const unsigned missing = self().missingRow();
    return row < missing ? row : row == missing ? self().positionOfMissing() : row - (missing != noGap);
  }
};

}  // namespace zyndata
