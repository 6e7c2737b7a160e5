// The choice of a solver variable that a source, or the error field, can stand for. Offered is what the model solves.
// The property's codes are rows of a table of its own, which `mapValue` and `reverseMapValue` translate from and to the
// solver's codes.
#pragma once

#include "data/AttributeResolver.h"
#include "data/DynamicEnumProperty.h"

namespace zyndata {

class SourceProperty : public Cloned<SourceProperty, DynamicEnumProperty> {
 public:
  static constexpr unsigned noRow = 0xFFFFFFFF;

  SourceProperty(DataSet& owner, unsigned id, std::string_view name);
  SourceProperty(unsigned id, std::string_view name, const AttributeResolver* resolver);

  static unsigned mapValue(unsigned solverCode);  // `noRow`, and a printed line, for an unknown code
  static unsigned reverseMapValue(unsigned row);  // 0 for an unknown row
  static bool isConcentrationCode(unsigned solverCode);

  // By what the model solved when it was last asked.
  bool isVariableAvailable(unsigned solverCode) const;
  bool isConcentrationInUse(unsigned solverCode) const;
  void refreshModelSettings();  // without touching the list

 protected:
  std::vector<Choice> listChoices() override;

 private:
  const AttributeResolver* resolver_;
  ModelFacts model_ = {0, false, false, true, false, {}};  // turbulence counts as solved until the model is asked
};

}  // namespace zyndata
