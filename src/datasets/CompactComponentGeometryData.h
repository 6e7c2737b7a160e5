// The body of a package: its footprint, its three layers, and the cores in the upper and the lower one. Each size
// limits others, by what they are when the data set is filled.
#pragma once

#include "data/FindProperties.h"
#include "data/PropertySheet.h"
#include "data/SplitterProperty.h"

namespace zyndata {

class CompactComponentDataSet;

struct CompactComponentGeometryData {
  explicit CompactComponentGeometryData(CompactComponentDataSet& owner);

  Number bodyLengthX0, bodyWidthY0;
  SplitterProperty layers;
  Number topLayerThicknessZ0, middleLayerThicknessZ0, bottomLayerThicknessZ0;
  Number totalBodyThicknessZ0;  // only shown
  SplitterProperty cores;
  Number topCoreLengthX0, topCoreWidthY0, bottomCoreLengthX0, bottomCoreWidthY0;

  void appendTo(LogicalGroup& group);
  void updatePropertyStates();

  static void appendFindProperties(FindProperties& list);

 private:
  void updateGeneralModelLimits();

  CompactComponentDataSet& owner_;
};

}  // namespace zyndata
