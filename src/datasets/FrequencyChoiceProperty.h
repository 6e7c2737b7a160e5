// The choice of one of all frequencies that the project's control attributes define, the lowest first. The list follows
// the attributes as they are edited; the choice stays with its frequency while there is one.
#pragma once

#include <optional>
#include <vector>

#include "data/EnumValue.h"

namespace zyndata {

class FrequencyChoiceProperty : public Cloned<FrequencyChoiceProperty, EnumValue> {
 public:
  FrequencyChoiceProperty(unsigned id, std::string_view name, const AttributeResolver* resolver)
      : Cloned(id, name), resolver_(resolver) {}

  const ValueList& getValueList() const override;  // made anew
  void refreshValueList();
  void copyValueList(const EnumValue& other) override;  // shown until the next look
  bool getValue(unsigned& position) const override;     // in the list of this moment
  void getValueString(std::string& text, unsigned* occurrence = nullptr) const override;
  double getSelectedFrequency() const;  // Hz; 0 when there is none

 private:
  const AttributeResolver* resolver_;
  ValueList list_;
  std::vector<double> frequencies_;  // in the order of the list
  std::optional<double> chosen_;     // the frequency at `position_`, as of the last look
  unsigned position_ = 0;
};

}  // namespace zyndata
