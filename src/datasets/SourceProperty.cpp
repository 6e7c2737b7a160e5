/*
 * Translates between the solver's variable codes and the rows of one table, and offers as choices
 * the rows whose variable the model solves. Listing first takes the model's facts from the
 * resolver, then tests each code against that copy. The availability queries read the same copy
 * and do not renew it, so they answer as of the last refresh.
 */
#include "datasets/SourceProperty.h"

#include <algorithm>
#include <string>

#include "base/DeveloperLines.h"
#include "data/DataSet.h"
#include "datasets/VariableNames.h"

namespace zyndata {
namespace {

// The position in this table is the property's code, so a changed order gives existing codes
// another meaning. Code 7 stands before 5 and is row 4, while code 5 is row 5. The 23 entries
// match SourceDataSet::variableCount.
constexpr unsigned sourceVariables[] = {1,  2,  3,  4,  7,  5,  6,  8,  9,  10, 11, 12,
                                        84, 85, 86, 87, 88, 89, 90, 91, 92, 93, 104};

enum SolutionType : unsigned { flowOnly = 1, conductionOnly = 2 };

}  // namespace

SourceProperty::SourceProperty(DataSet& owner, unsigned id, std::string_view name)
    : Cloned(owner, id, name), resolver_(owner.getAttributeResolver()) {
  rebuildValueList();
}

SourceProperty::SourceProperty(unsigned id, std::string_view name, const AttributeResolver* resolver)
    : Cloned(id, name), resolver_(resolver) {
  rebuildValueList();
}

unsigned SourceProperty::mapValue(unsigned solverCode) {
  const auto* const row = std::ranges::find(sourceVariables, solverCode);
  if (row != std::end(sourceVariables)) return static_cast<unsigned>(row - sourceVariables);
  tellDevelopers("SourceProperty::mapValue invalid value <" + std::to_string(static_cast<int>(solverCode)) + ">\n");
  return noRow;
}

unsigned SourceProperty::reverseMapValue(unsigned row) {
  return row < std::size(sourceVariables) ? sourceVariables[row] : 0;
}

bool SourceProperty::isConcentrationCode(unsigned code) { return isConcentration(code); }

bool SourceProperty::isConcentrationInUse(unsigned code) const {
  return isConcentrationCode(code) && std::ranges::find(model_.concentrations, code) != model_.concentrations.end();
}

bool SourceProperty::isVariableAvailable(unsigned code) const {
  // A solution type that is neither 1 nor 2 leaves both true.
  const bool flows = model_.solutionType != conductionOnly, heats = model_.solutionType != flowOnly;
  switch (code) {
    case 1:  // pressure and two velocities
    case 2:
    case 3:
      return flows;
    case 4:
      return flows && !model_.twoDimensional;
    case 5:  // turbulence
    case 6:
      return flows && model_.solvesTurbulence;
    case 7:
      return heats;
    case 104:
      return heats && model_.solvesPotential;
    default:
      return flows && isConcentrationInUse(code);
  }
}

void SourceProperty::refreshModelSettings() {
  if (resolver_) model_ = resolver_->getModelFacts();
}

std::vector<DynamicEnumProperty::Choice> SourceProperty::listChoices() {
  refreshModelSettings();
  std::vector<Choice> choices;
  for (unsigned row = 0; row < std::size(sourceVariables); ++row) {
    const unsigned code = sourceVariables[row];
    // The choice carries the table row, not its place in the list: where code 4 is left out, code
    // 7 still is row 4.
    if (isVariableAvailable(code)) choices.push_back({row, variableNames[variableKey(code)].name});
  }
  return choices;
}

}  // namespace zyndata
