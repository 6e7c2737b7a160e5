// The choices of controllers. Files and scripts keep the frequency and the criterion by their position.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "data/AttributeResolver.h"
#include "data/CodedEnum.h"

namespace zyndata {

bool parsePosition(unsigned& position, std::string_view text);  // the number that the text begins with

template <class Base>
struct KeptByPosition : Base {
  using Base::Base;
  void getStoredValueString(std::string& text, unsigned* = nullptr) const override {
    text = std::to_string(this->value);
  }
  bool setStoredValueFromString(std::string_view text, unsigned = 0) override {  // in any list, and without a change
    return parsePosition(this->value, text);
  }
};

// One of the frequencies of a controller's own control.
class ControlFrequencyEnum : public Cloned<ControlFrequencyEnum, KeptByPosition<EnumValue>> {
 public:
  ControlFrequencyEnum(unsigned id, std::string_view name) : Cloned(id, name) {}
  ControlFrequencyEnum(DataSet& owner, unsigned id, std::string_view name) : Cloned(owner, id, name) {}

  void setFrequencies(std::span<const NamedFrequency> frequencies);

  const ValueList& getValueList() const override { return list_; }
  void copyValueList(const EnumValue& other) override;
  bool matchesValue(const EnumValue& other, bool wantEqual) const override;  // with a FrequencyChoiceProperty

 private:
  ValueList list_;
  std::vector<double> frequencies_;  // Hz, in the order of the list
};

// When the temperatures of several monitor points call for another frequency.
struct FrequencySwitchingCriteriaEnum : KeptByPosition<CodedEnum<FrequencySwitchingCriteriaEnum>> {
  using KeptByPosition::KeptByPosition;
  static constexpr std::string_view defaultKey = "thighFrequencySwitchingCriteria";
  static constexpr EnumRow rows[] = {{"anyMonitorPoint", 0}, {"allMonitorPoints", 1}};
};

}  // namespace zyndata
