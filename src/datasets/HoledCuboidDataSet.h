// The settings of a block with holes, or of one wall of an enclosure, which is such a block too.
#pragma once

#include "datasets/GenObjSizeDataSet.h"
#include "datasets/PartEnums.h"

namespace zyndata {

class HoledCuboidDataSet : public Cloned<HoledCuboidDataSet, GenObjSizeDataSet> {
 public:
  explicit HoledCuboidDataSet(AttributeResolver* resolver);  // of a wall
  ~HoledCuboidDataSet() override;

  DirectionFromOriginEnum holeDirection{*this, 153, "holeDirection"};  // these two of a block
  SimpleCollapseEnum collapseTo{*this, 152};
  Switch sideExists{*this, 154, "sideExists"};  // the others of a wall
  EnclosureWallModelLevelEnum modelingLevel{*this, 156};
  Number wallThickness{*this, 155, "wallThickness", sizeLengthUnit, above(0)};

  void setBlockWithHoles();  // from then on
  void enableBlockProperties();
  void disableWallProperties();
  void disableAll();  // for a plain solid

  // The only wall of an enclosure stays. Called when the settings of a wall are loaded.
  void updateWallVisibility(bool hasSeveralWalls);
  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list);

 private:
  bool isBlockWithHoles_ = false;
};

}  // namespace zyndata
