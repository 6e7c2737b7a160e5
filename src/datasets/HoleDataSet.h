// The settings of a hole in a block: its size across the block, and what takes its place. Length and width each stand
// under two keys, so that the sheet can name the axis along which they lie.
#pragma once

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "data/FindProperties.h"
#include "datasets/HoleEnums.h"
#include "datasets/LocationDataSet.h"

namespace zyndata {

class HoleDataSet : public Cloned<HoleDataSet, LocationDataSet> {
 public:
  explicit HoleDataSet(AttributeResolver* resolver);
  ~HoleDataSet() override;

  LengthUnit constructionLengthUnit{*this, 6, "constructionLengthUnit"};
  Number holeLengthX{*this, 147, "holeLengthX", constructionLengthUnit, ofWhole(above(0))};
  Number holeLengthY{*this, 148, "holeLengthY", constructionLengthUnit, ofWhole(above(0))};
  Number holeWidthY{*this, 149, "holeWidthY", constructionLengthUnit, ofWhole(above(0))};
  Number holeWidthZ{*this, 150, "holeWidthZ", constructionLengthUnit, ofWhole(above(0))};
  HoleReplaceWithEnum holeReplaceWith{*this, 151, "holeReplaceWith"};
  AttachmentProperty holeMaterial{*this, 152, "holeMaterial", AttributeType::material};
  AttachmentProperty holeResistance{*this, 153, "holeResistance", AttributeType::resistance};
  HoleModelLevelEnum holeModelLevel{*this, 154, "holeModelLevel"};
  HolePositionEnum holePosition{*this, 155, "holePosition"};
  Number holeThickness{*this, 156, "holeThickness", constructionLengthUnit, above(0)};

  void updateSizeVisibility(unsigned holeDirection);  // an axis of the block
  void updateVisibility() override;                   // of what takes the hole's place
  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);

 private:
  LogicalGroup constructionData_{"constructionData", "Hole"};
};

}  // namespace zyndata
