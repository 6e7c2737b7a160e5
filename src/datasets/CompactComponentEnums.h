// The choices of a compact component.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

struct CCPackageTypeEnum : CodedEnum<CCPackageTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "packageType";
  static constexpr EnumRow rows[] = {{"arrayArea", 0}, {"peripheral", 1}};

  bool isPeripheral() const { return value == 1; }
};

// `value` is the index of a row in `rows`. Here the index and the code are the same number, unlike
// in the two enums that count nodes.
struct CCTopStyleEnum : CodedEnum<CCTopStyleEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "topStyle";
  static constexpr EnumRow rows[] = {{"flatTop", 0}, {"raisedCore", 1}};

  bool isRaisedCore() const { return value == 1; }
};

struct CCNetworkTypeEnum : CodedEnum<CCNetworkTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "modelType";
  static constexpr EnumRow rows[] = {{"two-ResistorModel", 0}, {"generalModel", 1}};
  static constexpr unsigned otherIndex = 1;
  static constexpr std::optional<int> otherCode = 1;

  // Compares with the first row alone, so whatever is not the two-resistor model counts as
  // general.
  bool isGeneral() const { return value != 0; }
};

struct CCBallsPinsCoverageEnum : CodedEnum<CCBallsPinsCoverageEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "ballPinsCoverage";
  static constexpr EnumRow rows[] = {
      {"fullCoverage", 0}, {"peripheralCoverage", 1}, {"innerCoverage", 2}, {"bothCoverage", 3}};
  static constexpr std::optional<int> otherCode = 3;

  bool isFullCoverage() const { return value == 0; }
  bool isPeripheralCoverage() const { return value == 1; }
  bool isInnerCoverage() const { return value == 2; }
  bool isBothCoverage() const { return value == 3; }
};

struct CCNumberOfSideNodesEnum : CodedEnum<CCNumberOfSideNodesEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "numberOfSideNodes";
  static constexpr EnumRow rows[] = {{"one", 1}, {"two", 2}};
  // `selector` picks one of these: list 0 offers both rows, list 1 just "one".
  static std::vector<ValueList> lists() { return {without({}), first(1)}; }

  // Mode 1 shortens the list. Modes 0 and 2 leave it whole, because for 0 the leads data hides the
  // property instead.
  void setSideNodeMode(int mode) { selector = mode == 1; }  // as the leads give it
};

struct CCNumberOfNodesEnum : CodedEnum<CCNumberOfNodesEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "numberOfLeadsNodes";
  static constexpr EnumRow rows[] = {{"one", 1}, {"two", 2}, {"four", 4}};
  // List 0 offers one, two and four nodes, list 1 one or two, list 2 one. The allow methods below
  // pick them by number, so the order here and those numbers must change together.
  static std::vector<ValueList> lists() { return {without({}), first(2), first(1)}; }

  // These tests compare with the index of the row, not with the number of nodes: "four" has the
  // code 4 but is row 2.
  bool isOne() const { return value == 0; }
  bool isTwo() const { return value == 1; }
  bool isFour() const { return value == 2; }
  void allowUpToFour() { selector = 0; }
  void allowUpToTwo() { selector = 1; }
  void allowOneOnly() { selector = 2; }
};

// On how many sides the leads sit, and how high.
struct CCLeadsInterconnectEnum : CodedEnum<CCLeadsInterconnectEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "leadsInterconnect";
  // The order carries meaning: rows come in pairs for quad, dual and mono, with half height at the
  // even index and full height at the odd one. The lists, the tests and `getSideNodeMode` count on
  // it.
  static constexpr EnumRow rows[] = {{"quadLeadsAtHalfHeight", 0}, {"quadLeadsAtFullHeight", 1},
                                     {"dualLeadsAtHalfHeight", 2}, {"dualLeadsAtFullHeight", 3},
                                     {"monoLeadsAtHalfHeight", 4}, {"monoLeadsAtFullHeight", 5}};
  static std::vector<ValueList> lists() {
    constexpr Reason quad{"leadsInterconnectQuad", "first make numberOfLeadsNodes one or two"},
        dual{"leadsInterconnectQuadDual", "first make numberOfLeadsNodes one"},
        half{"leadsInterconnectPRC", "with a raised core they are at half height"}, low{"", half.words};
    // The entries name the rows that are taken away, with the reason. Left over are rows 0 to 5 in
    // list 0, 0 and 1 in list 1, 0 to 3 in list 2, 0, 2 and 4 in list 3, 0 in list 4, and 0 and 2
    // in list 5. The allow methods rely on this order.
    return {without({}),
            without({{2, quad}, {3, quad}, {4, quad}, {5, quad}}),
            without({{4, dual}, {5, dual}}),
            without({{1, half}, {3, half}, {5, half}}),
            without({{1, low}, {2, quad}, {3, quad}, {4, quad}, {5, quad}}),
            without({{1, low}, {3, low}, {4, dual}, {5, dual}})};
  }

  bool isQuad() const { return value <= 1; }
  bool isDual() const { return value == 2 || value == 3; }
  bool isMono() const { return value == 4 || value == 5; }

  void allowAll() { selector = 0; }
  void allowQuadOnly() { selector = 1; }
  void allowQuadOrDual() { selector = 2; }
  void allowHalfHeightOnly() { selector = 3; }
  void allowQuadHalfHeightOnly() { selector = 4; }
  void allowQuadOrDualHalfHeight() { selector = 5; }

  // How many side nodes a peripheral package can have beside these leads: 0 none, 1 one, 2 one or two. Leads that meet
  // the body at its sides take their place: at half height below a raised core, at full height otherwise.
  int getSideNodeMode(bool raisedCore) const {
    // Picks the rows at the height that matters: 0 and 2 with a raised core, 1 and 3 without. So
    // without a raised core dual leads at full height (3) give 1, while quad leads at half height
    // (0) give 2; with one, the latter give 0.
    const unsigned quad = raisedCore ? 0 : 1, dual = quad + 2;
    return value == quad ? 0 : value == dual ? 1 : 2;
  }
};

}  // namespace zyndata
