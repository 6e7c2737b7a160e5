// The leads of a peripheral package: where they sit, how far they reach and how well they conduct. The choices narrow
// each other; what is chosen stays, also where it is no longer on offer.
#pragma once

#include "data/NumericValue.h"
#include "data/PropertySheet.h"
#include "data/SplitterProperty.h"
#include "datasets/CompactComponentEnums.h"

namespace zyndata {

class CompactComponentDataSet;

struct CompactComponentLeadsData {
  explicit CompactComponentLeadsData(CompactComponentDataSet& owner);

  CCLeadsInterconnectEnum leadsInterconnect;
  CCNumberOfNodesEnum numberOfLeadsNodes;
  CCNumberOfSideNodesEnum numberOfSideNodes;
  SplitterProperty leadsOffsetBeyondBody{"leadsOffsetBeyondBody"};
  Number xoExtent, yoExtent;
  SplitterProperty interconnectResistanceToPcb{"interconnectResistanceToPcb"};
  Number leadsAlongXo, leadsAlongYo, leadsResistance;
  SplitterProperty caseTemperature{"caseTemperature"};
  Number calculationFactor;

  void appendTo(LogicalGroup& group);
  void updatePropertyStates();

 private:
  void narrowChoices();

  CompactComponentDataSet& owner_;
};

}  // namespace zyndata
