// The settings of a component on a printed circuit board: its heat, its size, how it is modelled, and the regular
// pattern in which it may stand there several times.
#pragma once

#include "data/SplitterProperty.h"
#include "datasets/LocationDataSet.h"
#include "datasets/PCBEnums.h"

namespace zyndata {

class PCBComponentDataSet : public Cloned<PCBComponentDataSet, LocationDataSet> {
 public:
  explicit PCBComponentDataSet(AttributeResolver* resolver);
  ~PCBComponentDataSet() override;

  PowerUnit powerUnit{*this, 147};
  LengthUnit constructionLengthUnit{*this, 148, "constructionLengthUnit"};
  ResistanceUnit resistanceUnit{*this, 149};
  Number power{*this, 150, "power", powerUnit, atLeast(0)};  // of each one in the pattern
  Number lengthX0{*this, 151, "lengthX0", constructionLengthUnit, ofWhole(above(0))};
  Number widthY0{*this, 152, "widthY0", constructionLengthUnit, ofWhole(above(0))};
  Number heightZ0{*this, 153, "heightZ0", constructionLengthUnit, ofWhole(above(0))};
  PCBCompSideOfBoardEnum sideOfBoard{*this, 154};
  PCBCompModelingOptionEnum modelingOption{*this, 156};
  AttachmentProperty componentMaterial{*this, 157, "componentMaterial", AttributeType::material};
  Number junctionBoardResistance{*this, 158, "junctionBoardResistance", resistanceUnit, atLeast(0)};
  Number junctionCaseTopResistance{*this, 159, "junctionCaseTopResistance", resistanceUnit, atLeast(0)};
  Number junctionSidesResistance{*this, 160, "junctionSidesResistance", resistanceUnit, atLeast(0)};
  Count numberInX0{*this, 162, "numberInX0", atLeast(1)};
  Count numberInY0{*this, 163, "numberInY0", atLeast(1)};
  Number pitchInX0{*this, 164, "pitchInX0", constructionLengthUnit, atLeast(0)};
  Number pitchInY0{*this, 165, "pitchInY0", constructionLengthUnit, atLeast(0)};
  Switch lumpComponents{*this, 166, "lumpComponents"};

  // Components of a pattern do not overlap: length, pitch and number limit each other along both axes.
  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;

  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);

 private:
  LogicalGroup constructionData_{"constructionData", "PCBComponent"};
  SplitterProperty splitter_, pattern_{"pattern"};
};

}  // namespace zyndata
