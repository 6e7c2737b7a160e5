// Which thermal model stands for a package, and with it the heat that it gives off: of the package as a whole, or of
// each junction. With the general model also the kind of package and what fills the gap under it.
#pragma once

#include <any>
#include <span>

#include "data/AttachmentProperty.h"
#include "data/FindProperties.h"
#include "data/PropertySheet.h"
#include "data/StringNodeNameProperty.h"
#include "data/UndoValue.h"
#include "datasets/CompactComponentEnums.h"
#include "datasets/JunctionPowerTable.h"

namespace zyndata {

class CompactComponentDataSet;

struct CompactComponentModelData {
  explicit CompactComponentModelData(CompactComponentDataSet& owner);

  CCNetworkTypeEnum modelType;
  CCPackageTypeEnum packageType;
  CCTopStyleEnum topStyle;
  AttachmentProperty underfillMaterial;
  Number standoffThickness;  // of the underfill
  Switch radiationOn;
  Number junctionPower;
  JunctionPowerTable junctionPowerTable;
  StringNodeNameProperty displayedJunction;

  UndoValue<std::any> previousPackage;  // what the settings alone would not bring back; the part reads it

  void setJunctionPowers(std::span<const IndexedValue> powers, const StringNodeProviderInterface& provider);

  void appendTo(LogicalGroup& group);
  void updatePropertyStates();

  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);

 private:
  CompactComponentDataSet& owner_;
};

}  // namespace zyndata
