// The settings of a square diffuser: a box that blows air through up to four of its sides.
#pragma once

#include "data/FindProperties.h"
#include "data/SplitterProperty.h"
#include "datasets/LocationDataSet.h"

namespace zyndata {

// Holds the size of a diffuser, the sides that blow, the flow rate, the jet angle and the ambient
// conditions. Members are constructed in the order of their declaration, so each unit stands
// before the numbers that are built with it. The four side switches are independent of one
// another.
class SquareDiffuserDataSet : public Cloned<SquareDiffuserDataSet, LocationDataSet> {
 public:
  using Cloned::Cloned;

  LengthUnit constructionLengthUnit{*this, 147, "constructionLengthUnit"};
  // None of the three dimensions may be 0, whereas the flow rate below may.
  Number lengthX0{*this, 148, "lengthX0", constructionLengthUnit, ofWhole(above(0))};
  Number widthY0{*this, 149, "widthY0", constructionLengthUnit, ofWhole(above(0))};
  Number thicknessZ0{*this, 150, "thicknessZ0", constructionLengthUnit, ofWhole(above(0))};
  Switch x0High{*this, 151, "x0High"}, y0High{*this, 152, "y0High"};  // the sides with a jet
  Switch x0Low{*this, 153, "x0Low"}, y0Low{*this, 154, "y0Low"};
  VolRateUnit volRateUnit{*this, 155};
  Number volumeFlowRate{*this, 156, "volumeFlowRate", volRateUnit, ofWhole(atLeast(0))};
  AngleUnit angleUnit{*this, 157};
  Number jetAngle{*this, 158, "jetAngle", angleUnit, atLeast(0), atMost(80)};
  AttachmentProperty ambientConditions{*this, 159, "ambientConditions", AttributeType::ambient};

  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);

 private:
  // Stays empty until fillPropertySheet lays out the settings.
  LogicalGroup constructionData_{"constructionData", "SquareDiffuser"};
  SplitterProperty activeJets_{"activeJets"};
};

}  // namespace zyndata
