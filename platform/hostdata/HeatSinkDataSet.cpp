/*
 * Decides which settings of a heat sink are shown and which choices its measures rule out, for
 * plate fins or for pins. updateVisibility goes from the type through the fin or pin style to the
 * single measures, then calls ruleOut, so that the restrictions follow the present values. The two
 * end fins share one class, which shows and lays out its own settings when the heat sink asks it
 * to.
 */
#include "hostdata/HeatSinkDataSet.h"

#include "base/NearlyEqual.h"
#include "data/Units.h"

namespace zyndata {

// Takes eight ids in a row from firstId: with 170, the height has 170 and the bracket thickness
// 177. The first ids of two end fins of one owner must therefore be at least eight apart.
HeatSinkEndFinProperties::HeatSinkEndFinProperties(DataSet& owner, unsigned firstId, std::string_view side,
                                                   const UnitProxy* length)
    : height(owner, firstId, "height", length, above(0), atMost(1e15)),
      style(owner, firstId + 1, "style"),
      thickness(owner, firstId + 2, "thickness", length, above(0), atMost(1e15)),
      baseThickness(owner, firstId + 3, "thicknessAtBase", length, above(0), atMost(1e15)),
      tipThickness(owner, firstId + 4, "tipThickness", length, atLeast(0), atMost(1e15)),
      bracket(owner, firstId + 5, "bracket"),
      bracketWidth(owner, firstId + 6, "bracketWidth", length, above(0), atMost(1e15)),
      bracketThickness(owner, firstId + 7, "bracketThickness", length, above(0), atMost(1e15)) {
  for (Property* const setting : std::initializer_list<Property*>{
           &height, &style, &thickness, &baseThickness, &tipThickness, &bracket, &bracketWidth, &bracketThickness}) {
    // Both end fins use the same names for their settings; the side in the key tells them apart.
    setting->key.qualifier = side;
  }
}

void HeatSinkEndFinProperties::layOutIn(PropertySheet& sheet, LogicalGroup& group) {
  layOut(sheet, group, height, style, thickness, baseThickness, tipThickness, bracket, bracketWidth, bracketThickness);
}

// A style of 1 replaces the single thickness by one at the base and one at the tip. With shown
// false everything here is hidden, whatever the style and bracket say.
void HeatSinkEndFinProperties::updateVisibility(bool shown) {
  const bool isTapered = style.value == 1;
  show(shown, height, style, bracket);
  thickness.setVisible(shown && !isTapered);
  show(shown && isTapered, baseThickness, tipThickness);
  show(shown && bracket.value, bracketWidth, bracketThickness);
}

HeatSinkDataSet::HeatSinkDataSet(AttributeResolver* resolver) : Cloned(resolver) {}
HeatSinkDataSet::~HeatSinkDataSet() = default;

void HeatSinkDataSet::updateVisibility() {
  // The cell counts for gaps, fins and pins are shown with modelling method 0 alone.
  const bool hasPins = heatSinkType.value == 1, isDetailed = modelingMethod.value == 0;
  show(fabrication.value == 1, grooveDepth, grooveWidth, finMaterial, adhesiveMaterial);

  const bool isTapered = finStyle.value == 1;
  for (LogicalGroup* const group : {&plateFins_, &endFins_}) group->setVisible(!hasPins);
  // An end fin's group and its settings are switched by the same condition, here and below, so
  // change both together.
  leftEndFin_.setVisible(!hasPins && leftEndFinSpecial.value);
  rightEndFin_.setVisible(!hasPins && rightEndFinSpecial.value);
  show(!hasPins, finCount, finHeight, finCentreGap, finSetbackHighX, finSetbackLowX, finStyle);
  finThickness.setVisible(!hasPins && !isTapered);
  show(!hasPins && isTapered, finBaseThickness, finTipThickness);
  show(!hasPins && isDetailed, finGapCells, finCells);
  show(!hasPins, firstFinOffset, lastFinOffset, leftEndFinSpecial, rightEndFinSpecial);
  leftEndFin.updateVisibility(!hasPins && leftEndFinSpecial.value);
  rightEndFin.updateVisibility(!hasPins && rightEndFinSpecial.value);

  const bool isRound = pinShape.value == 1, arePinsTapered = pinStyle.value == 1;
  for (LogicalGroup* const group : {&pins_, &pinArray_}) group->setVisible(hasPins);
  show(hasPins, pinHeight, pinShape, pinStyle, pinArrangement, pinRowCount, pinsPerRow, pinCentreGapX, pinCentreGapY);
  show(hasPins && !isRound && !arePinsTapered, pinDepth, pinWidth);
  // A tapered pin that is not round has a depth and a width at its base, but a single width for
  // its tip.
  show(hasPins && !isRound && arePinsTapered, pinBaseDepth, pinBaseWidth, pinTipWidth);
  // The steps depend on the round shape and not on the style, so tapered round pins have them,
  // too.
  pinSteps.setVisible(hasPins && isRound);
  pinDiameter.setVisible(hasPins && isRound && !arePinsTapered);
  show(hasPins && isRound && arePinsTapered, pinBaseDiameter, pinTipDiameter);
  show(hasPins && isDetailed, pinGapCells, pinCells);
  ruleOut();
}

void HeatSinkDataSet::ruleOut() {
  // These codes are passed to restrictFullTaper, so their order matters. Within this function
  // pinWidth and pinDiameter mean the codes and hide the settings of the same names.
  enum : unsigned { nothing, finWidth, pinWidth, pinDiameter };
  const auto taper = [](HeatSinkFinStyleEnum& style, unsigned measure, const Number& base, const Number& tip) {
    // A tip may be as wide as the base but no wider: base 2 with tip 3 restricts the style, base 3
    // with tip 2 does not. nearlyEqual keeps a mere rounding difference from counting as wider.
    const bool isWiderAtTip = tip.value > base.value && !nearlyEqual(tip.value, base.value);
    // Called in either case, as the code nothing lifts a restriction that an earlier call has set.
    style.restrictFullTaper(isWiderAtTip ? measure : nothing, tip.value);
  };
  const bool hasPins = heatSinkType.value == 1, areRound = hasPins && pinShape.value == 1;
  taper(finStyle, finWidth, finBaseThickness, finTipThickness);
  areRound ? taper(pinStyle, pinDiameter, pinBaseDiameter, pinTipDiameter)
           : taper(pinStyle, pinWidth, pinBaseWidth, pinTipWidth);
  // Checked even for end fins that are not shown at present.
  for (HeatSinkEndFinProperties* const fin : {&leftEndFin, &rightEndFin}) {
    taper(fin->style, finWidth, fin->baseThickness, fin->tipThickness);
  }

  const Number &base = areRound ? pinBaseDiameter : finBaseThickness,
               &tip = areRound ? pinTipDiameter : finTipThickness;
  const bool isTapered = (hasPins ? pinStyle : finStyle).value == 1;
  const double meanWidth = isTapered ? (base.value + tip.value) / 2 : base.value;
  // A groove as deep as the base is thick already counts: depth 5 in a base of 5 restricts
  // bonding, depth 4 does not.
  fabrication.restrictBondedByGrooveDepth(grooveDepth.value >= baseThickness.value, baseThickness.value);
  // Here equality is allowed: a mean width that just fills the groove sets no restriction.
  fabrication.restrictBondedByWidthDiameter(meanWidth > grooveWidth.value, grooveWidth.value);
}

// Adds the settings of plates and pins alike, whichever type is chosen; updateVisibility decides
// which are shown. The location settings come last, and EDAHeatsinkDataSet relies on their being
// added here.
void HeatSinkDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, heatSinkType, modelingMethod, baseLength, baseWidth, baseThickness, fabrication,
         grooveDepth, grooveWidth, finMaterial, adhesiveMaterial);
  layOut(sheet, plateFins_, finCount, finHeight, finStyle, finThickness, finBaseThickness, finTipThickness,
         finCentreGap, finSetbackLowX, finSetbackHighX, finGapCells, finCells);
  layOut(sheet, endFins_, firstFinOffset, lastFinOffset, leftEndFinSpecial, rightEndFinSpecial);
  leftEndFin.layOutIn(sheet, leftEndFin_);
  rightEndFin.layOutIn(sheet, rightEndFin_);
  layOut(sheet, pins_, pinHeight, pinShape, pinStyle, pinDepth, pinWidth, pinBaseDepth, pinBaseWidth, pinTipWidth,
         pinSteps, pinDiameter, pinBaseDiameter, pinTipDiameter);
  layOut(sheet, pinArray_, pinArrangement, pinRowCount, pinsPerRow, pinCentreGapX, pinCentreGapY, pinGapCells,
         pinCells);
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
