/*
 * Offers the species of the current model as choices and translates between their indices and the
 * solver's codes. Both directions go through the table of variables, where the species form one
 * unbroken run.
 */
#include "datasets/ConcentrationProperty.h"

#include <algorithm>
#include <string>

#include "base/DeveloperLines.h"
#include "data/DataSet.h"
#include "datasets/VariableNames.h"

namespace zyndata {
namespace {

constexpr unsigned firstKey = variableKey(8);  // the concentrations stand together in the table of variables

}  // namespace

ConcentrationProperty::ConcentrationProperty(DataSet& owner, unsigned id, std::string_view name)
    : Cloned(owner, id, name), resolver_(owner.getAttributeResolver()) {
  // Called here and not left to a base constructor, because `listChoices` needs `resolver_` to be
  // set and its override to be in force.
  rebuildValueList();
}

ConcentrationProperty::ConcentrationProperty(unsigned id, std::string_view name, const AttributeResolver* resolver)
    : Cloned(id, name), resolver_(resolver) {
  rebuildValueList();
}

unsigned ConcentrationProperty::mapValue(unsigned solverCode) {
  // Code 8 gives index 0. A key before the first one wraps round to a huge unsigned number, so the
  // single comparison below catches both ends.
  const unsigned index = variableKey(solverCode) - firstKey;
  if (index < count) return index;
  tellDevelopers("ConcentrationProperty::mapValue invalid value <" + std::to_string(static_cast<int>(solverCode)) +
                 ">\n");
  return count;
}

unsigned ConcentrationProperty::reverseMapValue(unsigned index) {
  return index < count ? variableNames[firstKey + index].code : 0;
}

std::vector<DynamicEnumProperty::Choice> ConcentrationProperty::listChoices() {
  constexpr unsigned conductionOnly = 2;
  const ModelFacts model = modelFacts(resolver_);
  std::vector<unsigned> offered;
  for (const unsigned code : model.concentrations) {
    const unsigned index = mapValue(code);
    if (index < count && model.solutionType != conductionOnly) offered.push_back(index);
  }
  // `unique` drops equal neighbours alone, so the sorting has to come first. It also puts the
  // choices in the order of the table.
  std::ranges::sort(offered);
  offered.erase(std::unique(offered.begin(), offered.end()), offered.end());
  std::vector<Choice> choices;
  for (const unsigned index : offered) choices.push_back({index, variableNames[firstKey + index].name});
  return choices;
}

}  // namespace zyndata
