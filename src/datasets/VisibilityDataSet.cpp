#include "datasets/VisibilityDataSet.h"

namespace zyndata {
namespace {

template <class Type>
void showConstant(const Type& type, Number& own, Number& predefined) {
  const bool isOwn = type.value >= std::size(Type::predefined);
  own.setVisible(isOwn);
  predefined.setVisible(!isOwn);
  if (isOwn || !type.isModified()) return;
  predefined.resetState();
  predefined.initValue(Type::predefined[type.value]);
}

}  // namespace

VisibilityDataSet::VisibilityDataSet(ModelSetupListener* listener, AttributeResolver* resolver)
    : DataSet(resolver), listener_(listener) {
  predefinedProportionalityConstantValue.setForceChanged(true);
  predefinedSpecificExtinctionCoefficientValue.setForceChanged(true);
}

void VisibilityDataSet::updateVisibility() {
  showConstant(proportionalityConstantType, proportionalityConstantValue, predefinedProportionalityConstantValue);
  showConstant(specificExtinctionCoefficientType, specificExtinctionCoefficientValue,
               predefinedSpecificExtinctionCoefficientValue);
}

void VisibilityDataSet::fillPropertySheet(PropertySheet& sheet) {
  sheet.clear();
  layOut(sheet, group_, selectedConcentration, proportionalityConstantType, proportionalityConstantValue,
         predefinedProportionalityConstantValue, specificExtinctionCoefficientType, specificExtinctionCoefficientValue,
         predefinedSpecificExtinctionCoefficientValue, maximumVisibilityDistance);
}

}  // namespace zyndata
