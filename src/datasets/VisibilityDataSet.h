// How far one sees through smoke: the species that stands for the smoke, and the two constants of the formula.
#pragma once

#include "data/DataSet.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/ConcentrationProperty.h"
#include "datasets/ModelSetupEnums.h"

class ModelSetupListener;

namespace zyndata {

class VisibilityDataSet : public DataSet {
 public:
  // The listener is told by the model after an apply; it outlives the data set and may be null.
  VisibilityDataSet(ModelSetupListener* listener, AttributeResolver* resolver);

  ConcentrationProperty selectedConcentration{*this, 9728, "selectedConcentration"};
  ProportionalityConstantTypeEnum proportionalityConstantType{*this, 9729};
  Number proportionalityConstantValue{*this, 9730, "proportionalityConstantValue", above(0)};
  Number predefinedProportionalityConstantValue{*this, 9731, "predefinedProportionalityConstantValue"};
  SpecificExtinctionCoefficientTypeEnum specificExtinctionCoefficientType{*this, 9732};
  SpecificExtinctionCoeffUnit extinctionUnit{*this, 9735};
  Number specificExtinctionCoefficientValue{*this, 9733, "specificExtinctionCoefficientValue", extinctionUnit,
                                            above(0)};
  Number predefinedSpecificExtinctionCoefficientValue{*this, 9734, "predefinedSpecificExtinctionCoefficientValue",
                                                      extinctionUnit};
  LengthUnit lengthUnit{*this, 9737};
  Number maximumVisibilityDistance{*this, 9736, "maximumVisibilityDistance", lengthUnit, above(0)};

  ModelSetupListener* getListener() const { return listener_; }
  void updateVisibility() override;  // a type that was changed shows its own constant

  std::unique_ptr<DataSet> clone() const override {
    return std::make_unique<VisibilityDataSet>(listener_, getAttributeResolver());
  }
  bool merge(const DataSet&) override { return false; }   // there is one project
  void fillPropertySheet(PropertySheet& sheet) override;  // the only group of its sheet

 private:
  ModelSetupListener* listener_;
  LogicalGroup group_{"UNSEEN_STRING", "VisibilityDistanceParameters"};
};

}  // namespace zyndata
