// The settings of a heat sink. Of several that stand for one value, the sheet shows the one whose name fits: a fin that
// is as thick everywhere has a thickness, a tapered one has it at its base.
#pragma once

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "datasets/LocationDataSet.h"
#include "datasets/PartEnums.h"

namespace zyndata {

// The first or the last plate fin, which the qualifier tells apart.
struct HeatSinkEndFinProperties {
  // Builds the eight settings of one end fin for its owner. The unit comes as a pointer to one
  // that the owner's own lengths also use, so both ends follow the same choice of unit.
  HeatSinkEndFinProperties(DataSet& owner, unsigned firstId, std::string_view side, const UnitProxy* length);
  // Not copied, because its settings are built for one owner, with that owner's ids and unit.
  HeatSinkEndFinProperties(const HeatSinkEndFinProperties&) = delete;
  HeatSinkEndFinProperties& operator=(const HeatSinkEndFinProperties&) = delete;

  Number height;
  HeatSinkFinStyleEnum style;
  Number thickness, baseThickness, tipThickness;
  Switch bracket;
  Number bracketWidth, bracketThickness;

  void layOutIn(PropertySheet& sheet, LogicalGroup& group);
  // The caller says whether the block as a whole is shown, since the switch for a special end fin
  // lies in the owner and not here.
  void updateVisibility(bool shown);
};

// The ids run without a gap from 147 to 207. An id tells settings apart only within one kind of
// data set, as network nodes and power maps begin with 147 too.
class HeatSinkDataSet : public Cloned<HeatSinkDataSet, LocationDataSet> {
 public:
  explicit HeatSinkDataSet(AttributeResolver* resolver);
  ~HeatSinkDataSet() override;

  // Stays ahead of the numbers below, since members are built in the order they are declared and
  // the lengths are handed this unit as they are built.
  LengthUnit constructionLengthUnit{*this, 147, "constructionLengthUnit"};

  Number baseLength{*this, 148, "baseLength", constructionLengthUnit, ofWhole(above(0)), atMost(1e15)};
  Number baseWidth{*this, 149, "baseWidth", constructionLengthUnit, ofWhole(above(0)), atMost(1e15)};
  Number baseThickness{*this, 150, "baseThickness", constructionLengthUnit, above(0), atMost(1e15)};
  HeatSinkTypeEnum heatSinkType{*this, 151, "heatSinkType"};
  HeatSinkModelingMethodEnum modelingMethod{*this, 152, "modelingMethod"};
  HeatSinkFabricationEnum fabrication{*this, 153, "fabrication"};
  Number grooveDepth{*this, 154, "grooveDepth", constructionLengthUnit, above(0), atMost(1e15)};
  Number grooveWidth{*this, 155, "grooveWidth", constructionLengthUnit, above(0), atMost(1e15)};
  AttachmentProperty finMaterial{*this, 156, "finMaterial", AttributeType::material};
  AttachmentProperty adhesiveMaterial{*this, 157, "adhesiveMaterial", AttributeType::material};

  // Plates. Those at the ends are not counted.
  Count finCount{*this, 158, "finCount", atLeast(0)};
  Number finHeight{*this, 159, "finHeight", constructionLengthUnit, above(0), atMost(1e15)};
  // Zero is allowed for gaps, setbacks and offsets, but not for sizes such as the height, whose
  // bound is above(0).
  Number finCentreGap{*this, 160, "finCentreGap", constructionLengthUnit, atLeast(0), atMost(1e15)};
  Number finSetbackHighX{*this, 161, "finSetbackHighX", constructionLengthUnit, atLeast(0), atMost(1e15)};
  Number finSetbackLowX{*this, 162, "finSetbackLowX", constructionLengthUnit, atLeast(0), atMost(1e15)};
  HeatSinkFinStyleEnum finStyle{*this, 163, "finStyle"};
  Number finThickness{*this, 164, "finThickness", constructionLengthUnit, above(0), atMost(1e15)};
  Number finBaseThickness{*this, 165, "finBaseThickness", constructionLengthUnit, above(0), atMost(1e15)};
  // May be zero, so a fin can taper to an edge, while its base needs some thickness. The tips of
  // the pins below follow the same rule.
  Number finTipThickness{*this, 166, "finTipThickness", constructionLengthUnit, atLeast(0), atMost(1e15)};
  // A gap and a fin need at least one cell each, so zero is refused here although the count of
  // fins may be zero.
  Count finGapCells{*this, 167, "finGapCells", atLeast(1), atMost(32767)};
  Count finCells{*this, 168, "finCells", atLeast(1), atMost(32767)};

  Number firstFinOffset{*this, 169, "firstFinOffset", constructionLengthUnit, atLeast(0), atMost(1e15)};
  Number lastFinOffset{*this, 170, "lastFinOffset", constructionLengthUnit, atLeast(0), atMost(1e15)};
  Switch leftEndFinSpecial{*this, 171, "leftEndFinSpecial"};
  Switch rightEndFinSpecial{*this, 172, "rightEndFinSpecial"};
  // Takes the ids 173 to 180, one for each of its eight settings, so the right end fin starts at
  // 181 and the pins at 189. A ninth setting in the block would run into the ids that follow.
  HeatSinkEndFinProperties leftEndFin{*this, 173, "leftEndFin", constructionLengthUnit};
  HeatSinkEndFinProperties rightEndFin{*this, 181, "rightEndFin", constructionLengthUnit};

  // Pins
  Number pinHeight{*this, 189, "pinHeight", constructionLengthUnit, above(0), atMost(1e15)};
  HeatSinkPinShapeEnum pinShape{*this, 190, "pinShape"};
  HeatSinkFinStyleEnum pinStyle{*this, 191, "pinStyle"};
  Number pinDepth{*this, 192, "pinDepth", constructionLengthUnit, above(0), atMost(1e15)};
  Number pinWidth{*this, 193, "pinWidth", constructionLengthUnit, above(0), atMost(1e15)};
  Number pinBaseDepth{*this, 194, "pinBaseDepth", constructionLengthUnit, above(0), atMost(1e15)};
  Number pinBaseWidth{*this, 195, "pinBaseWidth", constructionLengthUnit, above(0), atMost(1e15)};
  Number pinTipWidth{*this, 196, "pinTipWidth", constructionLengthUnit, atLeast(0), atMost(1e15)};
  Count pinSteps{*this, 197, "pinSteps", atLeast(0), atMost(1'000'000)};
  Number pinDiameter{*this, 198, "pinDiameter", constructionLengthUnit, above(0), atMost(1e15)};
  Number pinBaseDiameter{*this, 199, "pinBaseDiameter", constructionLengthUnit, above(0), atMost(1e15)};
  Number pinTipDiameter{*this, 200, "pinTipDiameter", constructionLengthUnit, atLeast(0), atMost(1e15)};

  HeatSinkPinArrangementEnum pinArrangement{*this, 201, "pinArrangement"};
  // At least one row and one pin in it, as above(0) leaves out zero; finCount, in contrast, starts
  // at zero.
  Count pinRowCount{*this, 202, "pinRowCount", above(0)};
  Count pinsPerRow{*this, 203, "pinsPerRow", above(0)};
  Number pinCentreGapX{*this, 204, "pinCentreGapX", constructionLengthUnit, atLeast(0), atMost(1e15)};
  Number pinCentreGapY{*this, 205, "pinCentreGapY", constructionLengthUnit, atLeast(0), atMost(1e15)};
  Count pinGapCells{*this, 206, "pinGapCells", atLeast(1), atMost(32767)};
  Count pinCells{*this, 207, "pinCells", atLeast(1), atMost(32767)};

  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  void ruleOut();  // the entries of choices with which no heat sink could be built

  LogicalGroup constructionData_{"constructionData", "HeatSink"}, plateFins_{"plateFins", "HeatSink"},
      endFins_{"endFins", "HeatSink"}, leftEndFin_{"leftEndFin", "HeatSink"}, rightEndFin_{"rightEndFin", "HeatSink"},
      pins_{"pins", "HeatSink"}, pinArray_{"pinArray", "HeatSink"};
};

}  // namespace zyndata
