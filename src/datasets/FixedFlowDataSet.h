// The settings of a fixed flow: an opening through which a given flow of air enters or leaves the model.
#pragma once

#include "data/FindProperties.h"
#include "datasets/LocationDataSet.h"
#include "datasets/OpeningEnums.h"

namespace zyndata {

class FixedFlowDataSet : public Cloned<FixedFlowDataSet, LocationDataSet> {
 public:
  explicit FixedFlowDataSet(AttributeResolver* resolver);

  FixedFlowTypeEnum fixedFlowType{*this, 147};  // which of the next two holds
  VelocityUnit velocityUnit{*this, 6};
  Number normalVelocity{*this, 148, "normalVelocity", velocityUnit, ofWhole(atLeast(0))};
  VolRateUnit volRateUnit{*this, 161};
  Number volumeFlowRate{*this, 149, "volumeFlowRate", volRateUnit, ofWhole(atLeast(0))};
  LengthUnit constructionLengthUnit{*this, 160, "constructionLengthUnit"};
  Number lengthX0{*this, 150, "lengthX0", constructionLengthUnit, ofWhole(above(0))};
  Number lengthY0{*this, 151, "lengthY0", constructionLengthUnit, ofWhole(above(0))};
  Number freeAreaRatio{*this, 152, "freeAreaRatio", atLeast(0), atMost(1)};
  FixedFlowAngleEnum fixedFlowAngle{*this, 153};
  Number flowAngleX0N{*this, 154, "flowAngleX0N"}, flowAngleY0N{*this, 155, "flowAngleY0N"};  // where air enters to
  Number flowAngleZ0N{*this, 156, "flowAngleZ0N", above(0)};
  FixedFlowDirectionTypeEnum fixedFlowDirectionType{*this, 157};
  AttachmentProperty ambientConditions{*this, 158, "ambientConditions", AttributeType::ambient};
  Switch transparentToSolar{*this, 159, "transparentToSolar"};

  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);

 private:
  LogicalGroup constructionData_{"constructionData", "FixedFlow"};
};

}  // namespace zyndata
