// A choice among what the model offers now, such as the variables that it solves. The stored value is the position in
// the present list, what the model reads and writes is a code. The choice is kept by its code, so it stays the same
// however the list changes; a code that is not offered comes back when it is offered again.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/EnumValue.h"

namespace zyndata {

class DynamicEnumProperty : public EnumValue {
 public:
  using EnumValue::EnumValue;

  // Asks what there is and finds the chosen code again. Without a choice the value stays on the first entry.
  void rebuildValueList();
  bool rebuildOnRead = false;  // whenever somebody reads the list

  // In codes.
  bool initValue(unsigned code) override;
  void setStoredValue(unsigned code) override;
  bool getModifiedValue(unsigned& code) const override;
  // The code itself when it is offered now, else the first that is. False, and 0, when nothing is offered.
  bool getDynamicValue(unsigned code, unsigned& offered);
  // Loads the code by what is offered now. The first entry takes the place of one that is not, as a change that the
  // next apply carries; where nothing is offered the code is kept.
  bool initOffered(unsigned code);

  // In positions.
  bool getValue(unsigned& position) const override;
  bool setValue(unsigned position) override;
  std::size_t getCodeCount() const { return codes_.size(); }
  unsigned getCurrentCode() const { return codeAt(value); }  // 0 for what is not offered
  unsigned codeAt(std::size_t position) const { return position < codes_.size() ? codes_[position] : 0; }
  std::size_t indexOfCode(unsigned code) const;  // the number of entries when it is not offered

  const ValueList& getValueList() const override;
  void getValueString(std::string& text, unsigned* occurrence = nullptr) const override;
  void getStoredValueString(std::string& text, unsigned* occurrence = nullptr) const override;
  bool setStoredValueFromString(std::string_view text, unsigned occurrence = 0) override;
  bool valueEquals(const Property& other) const override;
  bool copyValue(const Property& from) override;

 protected:
  struct Choice {
    unsigned code;
    std::string_view name;
  };
  virtual std::vector<Choice> listChoices() = 0;

 private:
  void choose(std::optional<unsigned> code);

  std::optional<unsigned> chosenCode_;  // empty until something is loaded or chosen
  std::vector<unsigned> codes_;         // one for each entry
  ValueList entries_;
};

// In an object's list of fields the setting stands against its own codes.
template <class V>
void load(DynamicEnumProperty& setting, const V& code) {
  setting.initOffered(static_cast<unsigned>(code));
}

}  // namespace zyndata
