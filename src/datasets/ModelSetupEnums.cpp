/*
 * Fits codes and names of turbulence choices to the product.
 */
#include "datasets/ModelSetupEnums.h"

#include "files/ProductConfig.h"

namespace zyndata {

int TurbulenceTypeEnum::modelValueFromIndex(unsigned index) {
  // Index 0 is turbulent: its row says 1, but other products write 2.
  return index == 0 && !productConfig().isQuorvaneProduct() ? 2 : CodedEnum::modelValueFromIndex(index);
}

std::vector<ValueList> TurbulenceModelEnum::lists() {
  static constexpr EnumRow otherNames[] = {{"cappedLvel", 1}, {"lvelAlgebraic", 2}, {"lvelKEpsilon", 3}};
  return {without({}), makeValueList(otherNames)};
}
// As a number, true picks the second list.
unsigned TurbulenceModelEnum::listInForce() const { return !productConfig().isQuorvaneProduct(); }

}  // namespace zyndata
