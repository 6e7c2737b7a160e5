// The settings of a flow resistance: the coefficients of its pressure drop, planar or along each axis of a volume, the
// direction in which the flow leaves it, and its filter.
#pragma once

#include <array>
#include <string_view>

#include "data/DoubleTriplet.h"
#include "data/FindProperties.h"
#include "data/SplitterProperty.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/PartEnums.h"
#include "datasets/ResistanceEnums.h"
#include "datasets/SpeciesFilter.h"

namespace zyndata {

// The coefficients along one direction, which the qualifier names.
struct ResistanceCoefficientGroup {
  // A planar resistance has no `inverseLength`.
  ResistanceCoefficientGroup(DataSet& owner, unsigned firstId, std::string_view tag, const UnitProxy* length,
                             const UnitProxy* inverseLength = nullptr);
  ResistanceCoefficientGroup(const ResistanceCoefficientGroup&) = delete;
  ResistanceCoefficientGroup& operator=(const ResistanceCoefficientGroup&) = delete;

  Number freeAreaRatio;
  Number lossCoefficient, aCoefficient;  // of the two formulas; the model has one value for both
  Number bCoefficient, lengthScale, index;

  void appendTo(LogicalGroup& group);
  void setVisible(bool shown);
  void updateVisibility(const ResistanceFormulaTypeEnum& formula, const LossCoefficientTypeEnum& basis);
};

class ResistanceDataSet : public Cloned<ResistanceDataSet, AttributeDataSet> {
 public:
  explicit ResistanceDataSet(AttributeResolver* resolver);
  ~ResistanceDataSet() override;

  ResistanceTypeEnum resistanceType{*this, 2178};
  LossCoefficientTypeEnum lossCoefficientBasedOn{*this, 2179};
  ResistanceFormulaTypeEnum formulaType{*this, 2180};
  DirectionFromOriginEnum direction{*this, 2181, "direction"};  // whose coefficients a volume shows
  LengthUnit lengthUnit{*this, 2213};
  InverseLengthUnit inverseLengthUnit{*this, 2212};
  ResistanceCoefficientGroup planar{*this, 2182, "planar", lengthUnit};
  std::array<ResistanceCoefficientGroup, 3> volume{{{*this, 2188, "x0", lengthUnit, inverseLengthUnit},
                                                    {*this, 2194, "y0", lengthUnit, inverseLengthUnit},
                                                    {*this, 2200, "z0", lengthUnit, inverseLengthUnit}}};
  ExternalAngledResistanceTypeEnum externalAngledResistance{*this, 2206};
  DoubleTriplet flowDirection{
      *this, 2207, {"xoNAngle", "yoNAngle", "zoNAngle"}};  // of the flow that leaves at an angle
  Switch transparentToRadiation{*this, 2211, "transparentToRadiation"};
  SpeciesFilter filter{*this, 2214, "activateFilter", "percentageFilterEfficiency"};
  Number referenceLength{*this, 2231, "referenceLength", lengthUnit, atLeast(0)};  // over which a volume filters

  void setConcentrationsAvailable(bool on) { filter.isOffered = on; }  // whether the model has any

  // With the mode flag a volume shows all three directions, else the chosen one.
  void updateVisibility() override;
  void updateFilterVisibility();

  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list, const AttributeResolver* resolver);

 private:
  SplitterProperty splitter_;
};

}  // namespace zyndata
