/*
 * Adapts the lists of choices to the part at hand: some entries get other names, some are left
 * out, and some are barred with a reason. The heat sink choices keep the measures behind a
 * restriction, so that the entry and its reason can be rebuilt from them.
 */
#include "datasets/PartEnums.h"

#include "files/NumberText.h"

namespace zyndata {

std::vector<ValueList> DirectionFromOriginEnum::lists() {
  static constexpr EnumRow plain[] = {{"x", 1}, {"y", 2}, {"z", 3}};
  return {without({}), makeValueList(plain)};
}

// A list cut to two entries has no place for the third. Code 2, "enclosureSet", then has index 2,
// which is not below the size of 2, and becomes otherIndex, 1: "thin".
unsigned EnclosureWallModelLevelEnum::indexFromModelValue(int code) const {
  const unsigned index = CodedEnum::indexFromModelValue(code);
  return index < getValueList().size() ? index : otherIndex;
}

void HeatSinkFabricationEnum::restrictBondedByGrooveDepth(bool on, double value) {
  grooveDepth_ = on ? std::optional(value) : std::nullopt;
  giveReason();
}

void HeatSinkFabricationEnum::restrictBondedByWidthDiameter(bool on, double value) {
  widthDiameter_ = on ? std::optional(value) : std::nullopt;
  giveReason();
}

void HeatSinkFabricationEnum::giveReason() {
  EnumValueEntry& bonded = ownList()[1];
  // Assigning a whole entry clears the earlier reason and number and keeps the name, so lifting a
  // restriction leaves nothing behind.
  bonded = {.name = bonded.name, .available = !grooveDepth_ && !widthDiameter_};
  if (grooveDepth_) {
    bonded.unavailableReason = {"finPinGrooveDepth", "grooveDepth has to be below"};
    bonded.setExtraValue(1, *grooveDepth_);
  } else if (widthDiameter_) {
    bonded.unavailableReason = {"finPinWidthDiameter", "fins and pins have to be no wider than"};
    bonded.setExtraValue(4, *widthDiameter_);
  }
}

void HeatSinkFabricationEnum::copyValueList(const EnumValue& other) {
  ShapedEnum::copyValueList(other);
  if (const auto* same = dynamic_cast<const HeatSinkFabricationEnum*>(&other)) {
    grooveDepth_ = same->grooveDepth_, widthDiameter_ = same->widthDiameter_;
  }
}

HeatSinkFinStyleEnum::HeatSinkFinStyleEnum(const HeatSinkFinStyleEnum& other) : ShapedEnum(other) {
  // Starts without a restriction, so that the copy does not take over a reason whose text belongs
  // to the other setting.
  restrictFullTaper(0, 0);
}

void HeatSinkFinStyleEnum::restrictFullTaper(unsigned rule, double minimum) {
  static constexpr std::string_view measures[] = {"Fin Width", "Pin Width", "Pin Diameter"};
  // Rule 0 and those above 3 restrict nothing; rule 2 takes measures[1], "Pin Width".
  const bool restricted = rule >= 1 && rule <= std::size(measures);
  rule_ = rule, minimum_ = minimum;
  reason_ = restricted ? std::string(measures[rule - 1]) + " has to be greater than or equal to " + toString(minimum)
                       : std::string();
  ownList()[1].setHidden(restricted).unavailableReason = {reason_, reason_};
}

void HeatSinkFinStyleEnum::copyValueList(const EnumValue& other) {
  const auto* const same = dynamic_cast<const HeatSinkFinStyleEnum*>(&other);
  // Rebuilds the sentence in this object's own reason_ instead of copying the list, whose entry
  // carries the other's text.
  if (same) restrictFullTaper(same->rule_, same->minimum_);
}

std::vector<ValueList> RotateAxisEnum::lists() {
  std::vector<ValueList> lists(4, without({}));
  // Row 0 is "none", so an axis number is also its position: lists[1] keeps none, yAxis and zAxis,
  // while lists[0] stays whole.
  for (int axis = 1; axis <= 3; ++axis) lists[axis].erase(lists[axis].begin() + axis);
  return lists;
}

}  // namespace zyndata
