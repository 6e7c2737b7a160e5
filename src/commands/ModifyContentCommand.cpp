/*
 * Reads the symbol of a unit and sets a unit by its symbol, with a note of the known symbols when
 * that fails.
 */
#include "commands/ModifyContentCommand.h"

namespace zyncmd {

std::string symbolOf(const zyndata::UnitEnum* unit) {
  std::string symbol;
  const bool isShown = unit && unit->state != zyndata::ValueState::none;  // though the selected objects may differ
  if (isShown) unit->getValueString(symbol);
  return symbol;
}

bool chooseUnit(zyndata::UnitEnum* unit, std::string_view attribute, const std::string& symbol) {
  // A symbol that is set already passes at once; without a unit even an empty one is refused.
  if (unit && (symbolOf(unit) == symbol || unit->setValueFromString(symbol))) return true;
  std::vector<std::string> known;
  if (unit) {
    for (const auto& entry : unit->getValueList()) known.emplace_back(entry.name);
  }
  zynscript::note('"' + std::string(attribute) + "\" cannot be \"" + symbol + '"' +
                  (known.empty() ? "" : ", only " + listNames(known)));
  return false;
}

}  // namespace zyncmd
