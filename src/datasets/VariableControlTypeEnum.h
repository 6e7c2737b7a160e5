// The choice of the solver variable whose controls are shown, among those that the project keeps controls for. The
// stored value is the variable's key, a user sees its position among the offered ones, the model uses its code.
#pragma once

#include <span>
#include <vector>

#include "data/EnumValue.h"
#include "datasets/VariableNames.h"

namespace zyndata {

class VariableControlTypeEnum : public Cloned<VariableControlTypeEnum, EnumValue> {
 public:
  VariableControlTypeEnum(unsigned id, std::string_view name) : Cloned(id, name) {}
  VariableControlTypeEnum(DataSet& owner, unsigned id, std::string_view name) : Cloned(owner, id, name) {}
  VariableControlTypeEnum(const VariableControlTypeEnum& other) : Cloned(other) {}  // offers nothing yet

  // By solver codes, in any order. The choice stays.
  void setAvailableVariables(const std::vector<unsigned>& codes);

  bool initFromModelValue(int code) { return initValue(mapValue(code)); }
  void setStoredFromModelValue(int code) { setStoredValue(mapValue(code)); }
  bool getModifiedModelValue(unsigned& code) const;
  unsigned getStoredModelValue() const { return reverseMapValue(static_cast<int>(value)); }

  // In positions. Without a value, or for a variable that is not offered, there is none.
  bool getValue(unsigned& position) const override;
  bool setValue(unsigned position) override;
  const ValueList& getValueList() const override { return entries_; }

  void getValueString(std::string& text, unsigned* occurrence = nullptr) const override;
  // The stored text is the variable's own name, offered or not.
  void getStoredValueString(std::string& text, unsigned* occurrence = nullptr) const override;
  bool setStoredValueFromString(std::string_view text, unsigned occurrence = 0) override;

  static unsigned mapValue(int code);        // the key; `noVariable`, and a printed line, for an unknown code
  static unsigned reverseMapValue(int key);  // the code; 0 for no variable
  static bool isVariableIncluded(int key, const std::vector<unsigned>& codes);
  static std::span<const VariableName> getVariableNameTable() { return variableNames; }

 private:
  std::vector<unsigned> keys_;  // of the offered variables, ascending
  ValueList entries_;           // in the same order
};

// In an object's list of fields the setting stands against the solver's code.
template <class V>
void load(VariableControlTypeEnum& setting, const V& code) {
  setting.initFromModelValue(static_cast<int>(code));
}
template <class V>
void keep(VariableControlTypeEnum& setting, const V& code) {
  setting.setStoredFromModelValue(static_cast<int>(code));
}
template <class V>
bool take(const VariableControlTypeEnum& setting, V& code) {
  unsigned changed;
  if (!setting.getModifiedModelValue(changed)) return false;
  code = static_cast<V>(changed);
  return true;
}

}  // namespace zyndata
