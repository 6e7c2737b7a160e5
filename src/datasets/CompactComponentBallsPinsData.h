// The balls or pins that join an area array package to its board: which part of the package they cover, and how well
// they conduct.
#pragma once

#include "data/FindProperties.h"
#include "data/PropertySheet.h"
#include "data/SplitterProperty.h"
#include "datasets/CompactComponentEnums.h"

namespace zyndata {

class CompactComponentDataSet;

struct CompactComponentBallsPinsData {
  explicit CompactComponentBallsPinsData(CompactComponentDataSet& owner);

  CCBallsPinsCoverageEnum ballPinsCoverage;
  CCNumberOfSideNodesEnum numberOfSideNodes;
  SplitterProperty standoffAreaOfBallsPins{"standoffAreaOfBallsPins"};
  Number standoffAreaInnerBallsPins, standoffAreaOuterBallsPins;
  SplitterProperty interconnectResistanceToPcb{"interconnectResistanceToPcb"};
  Number interconnectInnerBallsPins, interconnectOuterBallsPins, interconnectTotalBallsPins;
  SplitterProperty caseTemperature{"caseTemperature"};
  Number calculationFactor;

  void appendTo(LogicalGroup& group);
  void updatePropertyStates();  // no area is larger than the body

  static void appendFindProperties(FindProperties& list);

 private:
  CompactComponentDataSet& owner_;
};

}  // namespace zyndata
