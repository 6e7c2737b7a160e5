// The choices of fans. What the fan's other settings or the product rule out stays in its list and says why.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

struct FanTypeEnum : CodedEnum<FanTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "fanType";
  static constexpr EnumRow rows[] = {{"axial", 0}, {"rectangular", 1}};
  static constexpr auto otherCode = noCode;
  static std::vector<ValueList> lists();
  // Any nonzero selector gives the second list, so a selector of 2 still stays within the two that
  // lists() returns.
  unsigned listInForce() const { return selector != 0; }

  void setListSelector(unsigned list) { selector = list; }  // 0: both
  bool isRectangular() const { return value != 0; }
};

struct FanModelEnum : CodedEnum<FanModelEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "fanModel";
  static constexpr EnumRow rows[] = {{"simple2D", 0},  {"hub2D", 1},        {"3D4Facet", 2},     {"3D8Facet", 3},
                                     {"3D12Facet", 4}, {"3D8Facet4Hub", 5}, {"3D12Facet4Hub", 6}};
  static constexpr unsigned otherIndex = 2;
  static constexpr std::optional<int> otherCode = 2;
  static std::vector<ValueList> lists() {
    constexpr Reason tooLarge{"fanSquareHub", "a square hub would not fit into the outer diameter"};
    // The second list marks the same two positions that isSquareHubModel() tests; a row inserted
    // before them would shift both.
    return {without({}), without({{5, tooLarge}, {6, tooLarge}})};
  }

  void setListSelector(bool withholdsSquareHubs) { selector = withholdsSquareHubs; }
  bool isSquareHubModel() const { return value == 5 || value == 6; }
};

struct AxisEnum : ShapedEnum<AxisEnum> {
  using ShapedEnum::ShapedEnum;
  static constexpr std::string_view defaultKey = "fanRotatedAbout";
  static constexpr EnumRow rows[] = {{"none", 0}, {"xAxis", 1}, {"yAxis", 2}};

  // Overwrites the reason of each entry, none included, and leaves availability as it is.
  // setAxesAvailable() does the reverse and touches the two axes alone.
  void setValueReasons(const Reason& reason) {
    for (EnumValueEntry& entry : ownList()) entry.unavailableReason = reason;
  }
  void setAxesAvailable(bool available) { ownList()[1].available = ownList()[2].available = available; }
};

struct FanFlowTypeEnum : CodedEnum<FanFlowTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "flowSpecification";
  static constexpr EnumRow rows[] = {{"fixedVolume", 0}, {"linearFan", 1}, {"nonLinearFan", 2}};

  bool isFixedVolume() const { return value == 0; }
  bool isNonLinear() const { return value == 2; }
};

struct FanFlowDirectionEnum : CodedEnum<FanFlowDirectionEnum> {  // the last one in the product for rooms alone
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "flowType";
  // Position and code differ here: swirl is at position 2 with code 3, circular at position 3 with
  // code 2. Circular stands last so that first(3) in lists() can drop it.
  static constexpr EnumRow rows[] = {{"normal", 0}, {"angled", 1}, {"swirl", 3}, {"circular", 2}};
  static constexpr bool labelled = true;
  static std::vector<ValueList> lists();

  void setListSelector(unsigned list) { selector = list; }  // 0 axial fan, 1 rectangular, 2 turned about an axis
  bool isAngled() const { return value == 1; }
  // Compares the position, not the row's code, which is 3.
  bool isSwirl() const { return value == 2; }
  bool isCircular() const { return value == 3; }
};

// Each product has a swirl model of its own beside the constant speed. A fan that comes from the other one keeps its
// model, which is then listed, too.
struct FanSwirlModelEnum : CodedEnum<FanSwirlModelEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "swirlModel";
  // Codes run one above the positions. The order matters to lists(), which takes row 1 for one
  // product and row 2 for the other.
  static constexpr EnumRow rows[] = {{"constantSpeed", 1}, {"flowDependentSpeed", 2}, {"VelocityDependentSpeed", 3}};
  static std::vector<ValueList> lists();

  void setListSelector(bool all) { selector = all; }
  // Holds for both lists, since constant speed comes first in each. Position 1 has no such fixed
  // meaning: in the short list it is the model of the current product.
  bool isConstantSpeed() const { return value == 0; }

  // Chooses the list by the code as well; returns false with the selector unchanged when the base
  // class refuses the code.
  bool initFromModelValue(int code);
  void setStoredFromModelValue(int code);
  // Gives the position in the list in force: code 3 is position 2 in the full list and 1 in the
  // short one.
  unsigned indexFromModelValue(int code) const;
  // Turns a position in the list in force back into a code. An index that the list lacks yields 1,
  // the code of constant speed.
  int modelValueFromIndex(unsigned index) const;
};

struct FanSwirlDirectionEnum : CodedEnum<FanSwirlDirectionEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "swirlDirection";
  static constexpr EnumRow rows[] = {{"clockwise", 0}, {"counterClockwise", 1}};
};

struct PrimitiveSideEnum : CodedEnum<PrimitiveSideEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "primitiveLocation";
  static constexpr EnumRow rows[] = {{"back", 0}, {"front", 1}};
  static constexpr auto otherCode = noCode;
};

}  // namespace zyndata
