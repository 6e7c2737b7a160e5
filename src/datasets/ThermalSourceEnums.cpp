#include "datasets/ThermalSourceEnums.h"

#include "datasets/SolverVariables.h"
#include "files/ProductConfig.h"

namespace zyndata {
namespace {

constexpr unsigned jouleHeating = 3;                  // a row of ThermalModelEnum
constexpr unsigned linearSource = 3, fixedValue = 4;  // rows of SourceOptionEnum

enum SourceList : unsigned { ofTemperature, ofFlow, ofPressure, ofPotential };

}  // namespace

unsigned ThermalModelEnum::listInForce() const { return value == jouleHeating && productConfig().isQuorvaneProduct(); }

bool ThermalModelEnum::initFromModelValue(int code) {
  if (code == rows[jouleHeating].code && !productConfig().isQuorvaneProduct()) return false;
  return CodedEnum::initFromModelValue(code);
}

std::vector<ValueList> SourceOptionEnum::lists() {
  ValueList potential = first(5);
  potential.erase(potential.begin() + linearSource);
  return {without({}), first(5), first(4), potential};
}

void SourceOptionEnum::setSourceVariable(unsigned variable) {
  const bool velocityOrTurbulence = variable >= 2 && variable <= 6;
  selector = variable == 1                                       ? ofPressure
             : variable == 104                                   ? ofPotential
             : velocityOrTurbulence || isConcentration(variable) ? ofFlow
                                                                 : ofTemperature;
}

unsigned SourceOptionEnum::rowAt(unsigned position) const {
  return selector == ofPotential && position == linearSource ? fixedValue : position;
}

unsigned SourceOptionEnum::positionOf(unsigned row) const {
  if (selector != ofPotential) return row;
  return row == fixedValue ? linearSource : row == linearSource ? static_cast<unsigned>(std::size(rows)) : row;
}

bool SourceOptionEnum::setValue(unsigned position) { return Value<unsigned>::setValue(rowAt(position)); }

bool SourceOptionEnum::getValue(unsigned& position) const {
  unsigned row;
  if (!CodedEnum::getValue(row)) return false;
  position = positionOf(row);
  return true;
}

bool SourceOptionEnum::displayedValueEquals(unsigned position) const { return positionOf(value) == position; }

void SourceOptionEnum::formatValue(unsigned row, std::string& text) const {
  CodedEnum::formatValue(positionOf(row), text);
}

bool SourceOptionEnum::parseValue(unsigned& row, std::string_view text) const {
  if (!CodedEnum::parseValue(row, text)) return false;
  row = rowAt(row);
  return true;
}

}  // namespace zyndata
