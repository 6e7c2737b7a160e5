// A choice of one entry of an ordered list: all enumerations, the units, and the choices whose list follows the model.
// The value is the entry's position, its text the entry's name.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/Value.h"

namespace zyndata {

struct EnumValueEntry {
  std::string name;       // a key, or a unit's symbol
  bool available = true;  // an entry that may not be chosen at present keeps its position
  Reason unavailableReason{};
  unsigned extraCode = 0;  // a number that goes with the reason
  double extraValue = 0;

  EnumValueEntry& setHidden(bool hidden) {
    available = !hidden;
    return *this;
  }
  void getExtraValue(unsigned& code, double& number) const { code = extraCode, number = extraValue; }
  void setExtraValue(unsigned code, double number) { extraCode = code, extraValue = number; }
};
using ValueList = std::vector<EnumValueEntry>;

class EnumValue : public Value<unsigned> {
 public:
  using Value<unsigned>::Value;
  EnumValue(const EnumValue&);
  EnumValue& operator=(const EnumValue&);
  ~EnumValue() override;

  // The list in force for this setting.
  virtual const ValueList& getValueList() const = 0;
  // Takes over which list is in force from another setting of the same class, not its value. Another class changes
  // nothing.
  virtual void copyValueList(const EnumValue&);
  virtual bool hasValueLabels() const { return false; }
  std::string getValueLabel(unsigned position) const;  // empty without labels
  virtual bool isTranslatable() const { return true; }
  // Whether the value shown equals the other's (or differs from it, without `wantEqual`), or one of `extraValues` does.
  virtual bool matchesValue(const EnumValue& other, bool wantEqual) const;

  // An entry that is not available is stored nevertheless; the answer is whether the entry now chosen is available.
  bool setValue(unsigned position) override;
  void formatValue(unsigned position, std::string& text) const override;      // "Invalid Index" past the end
  bool parseValue(unsigned& position, std::string_view text) const override;  // an unknown name: past the end
  bool setStoredValueFromString(std::string_view text, unsigned occurrence = 0) override;  // an unknown name alike
  bool copyValue(const Property&) override;
  void allowAlso(const Property& other) override;

  std::vector<unsigned> extraValues;
  bool followsSelector = false;  // shows what the selector of its group shows
  unsigned selector = 0;         // which list is in force, in a class that has several
};

}  // namespace zyndata

extern template class std::vector<zyndata::EnumValueEntry>;
extern template class std::vector<zyndata::ValueList>;
