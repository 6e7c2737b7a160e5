// The settings of a sloping plate. Its slope is given by its length and angle, or by the two sides under it.
#pragma once

#include "data/FindProperties.h"
#include "datasets/LocationDataSet.h"
#include "datasets/PartEnums.h"

namespace zyndata {

class SlopingBlockDataSet : public Cloned<SlopingBlockDataSet, LocationDataSet> {
 public:
  explicit SlopingBlockDataSet(AttributeResolver* resolver);
  ~SlopingBlockDataSet() override;

  LengthUnit constructionLengthUnit{*this, 151, "constructionLengthUnit"};
  AngleUnit angleUnit{*this, 153};
  SlopingBlockModelingLevelEnum modelingLevel{*this, 147, "modelingLevel"};
  Number widthX0{*this, 148, "widthX0", constructionLengthUnit, ofWhole(above(0))};
  SlopingBlockDimensionEnum defineUsing{*this, 149, "defineUsing"};
  Number lengthY0{*this, 150, "lengthY0Verbose", constructionLengthUnit, above(0)};
  Number angle{*this, 152, "angle", angleUnit, above(0), below(90)};
  Number opposite{*this, 154, "opposite", constructionLengthUnit, ofWhole(above(0))};  // the rise
  Number adjacent{*this, 155, "adjacent", constructionLengthUnit, ofWhole(above(0))};  // the run
  Number thicknessZ0{*this, 156, "thicknessZ0", constructionLengthUnit, ofWhole(above(0))};

  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list);

 private:
  LogicalGroup constructionData_{"constructionData", "SlopingBlock"};
};

}  // namespace zyndata
