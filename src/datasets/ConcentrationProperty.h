// The choice of one of the species that the model carries. The property's codes are 0 to 14; `mapValue` and
// `reverseMapValue` translate from and to the solver's codes.
#pragma once

#include "data/AttributeResolver.h"
#include "data/DynamicEnumProperty.h"

namespace zyndata {

class ConcentrationProperty : public Cloned<ConcentrationProperty, DynamicEnumProperty> {
 public:
  static constexpr unsigned count = 15;

  ConcentrationProperty(DataSet& owner, unsigned id, std::string_view name);
  ConcentrationProperty(unsigned id, std::string_view name, const AttributeResolver* resolver);

  static unsigned mapValue(unsigned solverCode);    // 15, and a printed line, for an unknown code
  static unsigned reverseMapValue(unsigned index);  // 0 for an unknown index

 protected:
  std::vector<Choice> listChoices() override;  // nothing without a resolver, or where nothing flows

 private:
  const AttributeResolver* resolver_;
};

}  // namespace zyndata
