/*
 * Builds the lists of choices for fans and translates swirl model codes to positions and back.
 * Lists are returned in the order that each enum's selector counts, so a list cannot move without
 * its setter. For the swirl model the selector is set from the code first, because it decides
 * whether a position refers to the short or the full list.
 */
#include "datasets/FanEnums.h"

#include "files/ProductConfig.h"

namespace zyndata {
namespace {

bool isMainProduct() { return productConfig().isQuorvaneProduct(); }
int otherProductsSwirl() { return isMainProduct() ? 3 : 2; }

}  // namespace

std::vector<ValueList> FanTypeEnum::lists() {
  const bool hasCircularFlow = productConfig().isSolvairProduct();
  return {without({}), without({{1,
                                 {hasCircularFlow ? "rectangularSwirlCircular" : "rectangularSwirl",
                                  "first make flowType normal or angled"}}})};
}

std::vector<ValueList> FanFlowDirectionEnum::lists() {
  const bool hasCircularFlow = productConfig().isSolvairProduct();
  const ValueList axial = hasCircularFlow ? without({}) : first(3);
  ValueList rectangular = axial;
  rectangular[2].setHidden(true).unavailableReason = {"swirlRectangular", "first make fanType axial"};
  // Without circular flow the list has just three entries, so index 3 may be touched only under
  // this condition.
  if (hasCircularFlow)
    rectangular[3].setHidden(true).unavailableReason = {"circularRectangular", "first make fanType axial"};
  ValueList turned = rectangular;
  turned[1].setHidden(true).unavailableReason = {"angledRotatedAbout", "first make fanRotatedAbout none"};
  return {axial, rectangular, turned};
}

std::vector<ValueList> FanSwirlModelEnum::lists() {
  const unsigned own = isMainProduct() ? 1 : 2;
  const EnumRow offered[] = {rows[0], rows[own]};
  // In the main product own is 1, so 3 - own marks row 2; otherwise own is 2 and row 1 is marked.
  return {makeValueList(offered),
          without({{3 - own, {isMainProduct() ? "solvairOnly" : "quorvaneOnly", "only the other product has it"}}})};
}

bool FanSwirlModelEnum::initFromModelValue(int code) {
  const unsigned before = selector;
  // Code 3 in the main product needs the full list: under the short one it would become position
  // 1, which stands for code 2. A refused code puts the former selector back.
  selector = code == otherProductsSwirl();
  if (CodedEnum::initFromModelValue(code)) return true;
  selector = before;
  return false;
}

void FanSwirlModelEnum::setStoredFromModelValue(int code) {
  selector = code == otherProductsSwirl();
  CodedEnum::setStoredFromModelValue(code);
}

unsigned FanSwirlModelEnum::indexFromModelValue(int code) const {
  const unsigned index = CodedEnum::indexFromModelValue(code);
  // The short list has one entry beside constant speed, so rows 1 and 2 both fall on position 1.
  return selector != 0 ? index : index != 0;
}

int FanSwirlModelEnum::modelValueFromIndex(unsigned index) const {
  if (selector == 0 && index == 1) return isMainProduct() ? 2 : 3;
  return selector != 0 && index < std::size(rows) ? rows[index].code : rows[0].code;
}

}  // namespace zyndata
