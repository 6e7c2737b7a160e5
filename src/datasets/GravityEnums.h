// The choices of gravity.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

struct GravityTypeEnum : CodedEnum<GravityTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "gravityType";
  static constexpr EnumRow rows[] = {{"gravityOff", 0}, {"gravityNormal", 1}, {"gravityAngled", 2}};
  static constexpr unsigned otherIndex = 1;

  // Tests the position, which equals the code in these rows; reordering them would break both
  // tests.
  bool isNormal() const { return value == 1; }
  bool isAngled() const { return value == 2; }
};

struct GravityDirectionEnum : CodedEnum<GravityDirectionEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "gravityDirection";
  static constexpr EnumRow rows[] = {{"posX", 0}, {"negX", 1}, {"posY", 2}, {"negY", 3}, {"posZ", 4}, {"negZ", 5}};
  static constexpr unsigned otherIndex = 3;
  // List 0 offers all six directions, and list n marks row n - 1, which makes seven lists.
  static std::vector<ValueList> lists() {
    std::vector<ValueList> lists{without({})};
    for (unsigned row = 0; row < std::size(rows); ++row)
      lists.push_back(without({{row, {"gravityDirectionDisable", "this direction is ruled out"}}}));
    return lists;
  }

  // Row 3, negY, selects list 4. The largest unsigned value wraps to 0 and so selects the list
  // with nothing ruled out.
  void setDisabledDirection(unsigned row) { selector = row + 1; }  // past the end: none
};

}  // namespace zyndata
