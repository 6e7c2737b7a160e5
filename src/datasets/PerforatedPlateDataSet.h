// The settings of a perforated plate: its own two sizes, its holes and their pitches, and its resistance to the flow,
// which follows from the holes, from the free area, from one loss coefficient or from a set of them.
#pragma once

#include "data/FindProperties.h"
#include "data/SplitterProperty.h"
#include "datasets/LocationDataSet.h"
#include "datasets/PerforatedPlateEnums.h"
#include "datasets/ResistanceEnums.h"

namespace zyndata {

class PerforatedPlateDataSet : public Cloned<PerforatedPlateDataSet, LocationDataSet> {
 public:
  explicit PerforatedPlateDataSet(AttributeResolver* resolver);
  ~PerforatedPlateDataSet() override;

  LengthUnit constructionLengthUnit{*this, 149, "constructionLengthUnit"};
  Number sizeXPerf{*this, 147, "sizeXPerf", constructionLengthUnit, ofWhole(above(0))};
  Number sizeYPerf{*this, 148, "sizeYPerf", constructionLengthUnit, ofWhole(above(0))};
  PerforatedPlateResistanceTypeEnum resistanceModel{*this, 150};
  PerforatedPlateHoleTypeEnum holeType{*this, 151};
  Number sideLength{*this, 152, "sideLength", constructionLengthUnit, above(0), below(0.01)};  // both: the hole's size
  Number diameter{*this, 153, "diameter", constructionLengthUnit, above(0), below(0.01)};
  Switch straightenFlow{*this, 154, "straightenFlow"};
  SourceSideEnum straightenedSide{*this, 155};
  PerforatedPlateCoverageOptionEnum coverage{*this, 156};
  Number pitchX0{*this, 157, "pitchX0", constructionLengthUnit, atLeast(0.0025), below(0.1)};
  Number pitchY0{*this, 158, "pitchY0", constructionLengthUnit, atLeast(0.0025), below(0.1)};
  Number definedFreeAreaRatio{*this, 159, "definedFreeAreaRatio", atLeast(0), atMost(1)};
  Number freeAreaRatioCalculated{*this, 160, "freeAreaRatioCalculated", atLeast(0), atMost(1)};
  LossCoefficientTypeEnum lossCoefficientsBasedOn{*this, 161, "lossCoefficientsBasedOn"};
  Number lossCoefficient{*this, 162, "lossCoefficient", atLeast(0)};
  Number lengthScale{*this, 163, "lengthScale", constructionLengthUnit, atLeast(0)};
  Number aCoefficient{*this, 164, "aCoefficient", atLeast(0)};
  Number bCoefficient{*this, 165, "bCoefficient", atLeast(0)};
  Number index{*this, 166, "index", atLeast(0)};
  Number thickness{*this, 167, "thickness", constructionLengthUnit, ofWhole()};  // on no sheet: stretching changes it

  // Limits and choices first, then what is shown; all by the values as they were filled.
  void updateVisibility() override;
  void updateLimitsAndOptions();
  void updateHoleAndPitchLimits();

  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list);

 private:
  void showResistance();

  LogicalGroup constructionData_{"constructionData", "PerforatedPlate"};
  SplitterProperty plateSpecification_{"plateSpecification"}, splitter_;
};

}  // namespace zyndata
