/*
 * Decides which rows of two choices are on offer: thermal models by the product and the present
 * value, forms of a source by the variable it belongs to. Each list is chosen by its place in what
 * lists returns, so SourceList has to keep that order.
 */
#include "datasets/ThermalSourceEnums.h"

#include "datasets/VariableNames.h"
#include "files/ProductConfig.h"

namespace zyndata {
namespace {

constexpr unsigned jouleHeatingRow = 3;  // a row of ThermalModelEnum

enum SourceList : unsigned { ofTemperature, ofFlow, ofPressure, ofPotential };

}  // namespace

unsigned ThermalModelEnum::listInForce() const {
  // False is list 0, the first three rows; true is list 1, with Joule heating as well.
  return value == jouleHeatingRow && productConfig().isQuorvaneProduct();
}

bool ThermalModelEnum::initFromModelValue(int code) {
  if (code == rows[jouleHeatingRow].code && !productConfig().isQuorvaneProduct()) return false;
  return CodedEnum::initFromModelValue(code);
}

std::vector<ValueList> SourceOptionEnum::lists() {
  ValueList potential = first(5);
  // The row number serves as the position because first(5) starts at row 0 without gaps. Rows 0,
  // 1, 2 and 4 are left.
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

unsigned SourceOptionEnum::missingRow() const { return selector == ofPotential ? linearSource : noGap; }

}  // namespace zyndata
