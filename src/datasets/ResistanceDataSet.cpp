/*
 * Keeps the coefficients of a resistance in one planar group and one group for each axis of a
 * volume, and works out which of them are shown. updateVisibility() first picks the groups by
 * resistance type and axis, then lets each shown group narrow itself by formula and basis. The
 * filter settings come last and can be brought up to date alone. The search table repeats by hand
 * the ids that the groups count up from their first one, so both have to change together.
 */
#include "datasets/ResistanceDataSet.h"

namespace zyndata {

// A group takes six ids in a row. With a first id of 2182, the loss coefficient gets 2183 and the
// index 2187. A member put in between would move the ids after it away from their rows in the
// search table.
ResistanceCoefficientGroup::ResistanceCoefficientGroup(DataSet& owner, unsigned firstId, std::string_view tag,
                                                       const UnitProxy* length, const UnitProxy* inverseLength)
    : freeAreaRatio(owner, firstId, "freeAreaRatio", atLeast(0), atMost(1)),
      lossCoefficient(owner, firstId + 1, "lossCoefficient", inverseLength, atLeast(0)),
      aCoefficient(owner, firstId + 2, "aCoefficient", inverseLength, atLeast(0)),
      bCoefficient(owner, firstId + 3, "bCoefficient", inverseLength, atLeast(0)),
      lengthScale(owner, firstId + 4, "lengthScale", length, atLeast(0)),
      index(owner, firstId + 5, "index") {
  // Each group uses the same six names, so the qualifier is what tells their keys apart.
  for (Number* const member : {&freeAreaRatio, &lossCoefficient, &aCoefficient, &bCoefficient, &lengthScale, &index}) {
    member->key.qualifier = tag;
  }
}

void ResistanceCoefficientGroup::appendTo(LogicalGroup& group) {
  append(group, freeAreaRatio, lossCoefficient, aCoefficient, bCoefficient, lengthScale, index);
}

// Treats all six alike, so for a shown group it has to run before updateVisibility(), whose finer
// choice it would otherwise undo.
void ResistanceCoefficientGroup::setVisible(bool shown) {
  show(shown, freeAreaRatio, lossCoefficient, aCoefficient, bCoefficient, lengthScale, index);
}

// Sets each of the six. With the advanced formula and the approach velocity as basis, only A, B,
// the length scale and the index are shown; with another formula and another basis, only the free
// area ratio and the loss coefficient.
void ResistanceCoefficientGroup::updateVisibility(const ResistanceFormulaTypeEnum& formula,
                                                  const LossCoefficientTypeEnum& basis) {
  // Rows of two different enumerations: the first belongs to the basis, the second to the formula.
  constexpr unsigned approachVelocity = 0, advanced = 1;
  freeAreaRatio.setVisible(basis.value != approachVelocity);
  lossCoefficient.setVisible(formula.value != advanced);
  show(formula.value == advanced, aCoefficient, bCoefficient, lengthScale, index);
}

ResistanceDataSet::ResistanceDataSet(AttributeResolver* resolver) : Cloned("Resistance", resolver) {}
ResistanceDataSet::~ResistanceDataSet() = default;

void ResistanceDataSet::updateVisibility() {
  const bool isPlanar = resistanceType.isPlanar(), showsAll = getModeFlag();
  const auto update = [this](ResistanceCoefficientGroup& group, bool shown) {
    group.setVisible(shown);
    // Must be skipped for a hidden group, since the group's own update would make some of its
    // coefficients visible again.
    if (shown) group.updateVisibility(formulaType, lossCoefficientBasedOn);
  };
  // The direction picks the one axis to show, so a planar resistance hides it. For a volume with
  // the mode flag set, its visibility is left as it stands.
  if (isPlanar || !showsAll) direction.setVisible(!isPlanar);
  update(planar, isPlanar);
  for (unsigned axis = 0; axis < volume.size(); ++axis) {
    // Without the mode flag, a stored direction of 1 shows volume[1] and hides the other axes.
    // With the flag, each axis is shown; for a planar resistance, none is.
    update(volume[axis], !isPlanar && (showsAll || axis == direction.getStoredIndex()));
  }
  flowDirection.setVisible(externalAngledResistance.isAngled());
  updateFilterVisibility();
}

// Separate from updateVisibility(), so that the filters can be brought up to date without going
// through the coefficients.
void ResistanceDataSet::updateFilterVisibility() {
  const bool filters = filter.updateVisibility(getAttributeResolver());
  // Needs both conditions: a planar resistance has no reference length here even when it filters.
  referenceLength.setVisible(filters && !resistanceType.isPlanar());
}

void ResistanceDataSet::fillPropertySheet(PropertySheet& sheet) {
  AttributeDataSet::fillPropertySheet(sheet);
  append(attributeData, resistanceType, lossCoefficientBasedOn, formulaType, splitter_, direction);
  planar.appendTo(attributeData);
  // The groups of all axes are laid out whatever the resistance type is; showing the right ones is
  // left to updateVisibility().
  for (ResistanceCoefficientGroup& group : volume) group.appendTo(attributeData);
  append(attributeData, splitter_, externalAngledResistance, flowDirection, transparentToRadiation, splitter_);
  filter.appendTo(attributeData);
  append(attributeData, referenceLength);
}

void ResistanceDataSet::appendFindProperties(FindProperties& list, const AttributeResolver* resolver) {
  // The planar loss, A and B coefficients are searched as plain numbers, those of the axes with an
  // inverse length as unit.
  static constexpr FindRow rows[] = {{"resistanceType", 2178, find<ResistanceTypeEnum>},
                                     {"lossCoefficientBasedOn", 2179, find<LossCoefficientTypeEnum>},
                                     {"formulaType", 2180, find<ResistanceFormulaTypeEnum>},
                                     {"planarFreeAreaRatio", 2182, find<Number>},
                                     {"planarLossCoeff", 2183, find<Number>},
                                     {"planarACoeff", 2184, find<Number>},
                                     {"planarBCoeff", 2185, find<Number>},
                                     {"planarLength", 2186, findIn<LengthUnit>},
                                     {"planarIndex", 2187, find<Number>},
                                     {"x0DirectionFreeAreaRatio", 2188, find<Number>},
                                     {"x0LossCoeff", 2189, findIn<InverseLengthUnit>},
                                     {"x0DirectionACoeff", 2190, findIn<InverseLengthUnit>},
                                     {"x0DirectionBCoeff", 2191, findIn<InverseLengthUnit>},
                                     {"x0DirectionLength", 2192, findIn<LengthUnit>},
                                     {"x0DirectionIndex", 2193, find<Number>},
                                     {"y0DirectionFreeAreaRatio", 2194, find<Number>},
                                     {"y0LossCoeff", 2195, findIn<InverseLengthUnit>},
                                     {"y0DirectionACoeff", 2196, findIn<InverseLengthUnit>},
                                     {"y0DirectionBCoeff", 2197, findIn<InverseLengthUnit>},
                                     {"y0DirectionLength", 2198, findIn<LengthUnit>},
                                     {"y0DirectionIndex", 2199, find<Number>},
                                     {"z0DirectionFreeAreaRatio", 2200, find<Number>},
                                     {"z0LossCoeff", 2201, findIn<InverseLengthUnit>},
                                     {"z0DirectionACoeff", 2202, findIn<InverseLengthUnit>},
                                     {"z0DirectionBCoeff", 2203, findIn<InverseLengthUnit>},
                                     {"z0DirectionLength", 2204, findIn<LengthUnit>},
                                     {"z0DirectionIndex", 2205, find<Number>},
                                     {"externalAngledResistance", 2206, find<ExternalAngledResistanceTypeEnum>},
                                     {"findAngleXoN", 2208, find<Number>},
                                     {"findAngleYoN", 2209, find<Number>},
                                     {"findAngleZoN", 2210, find<Number>},
                                     {"transparentToRadiation", 2211, find<Switch>}},
                           ofFilter[] = {{"referenceLength", 2231, findIn<LengthUnit>},
                                         {"activateConcentrationFilter", 2214, find<Switch>}};
  zyndata::appendFindProperties(list, rows);
  // Without concentrations the list ends here, so the species, the reference length and the filter
  // switch cannot be searched for.
  if (!productFacts(resolver).offersConcentrations) return;
  auto species = std::make_unique<ConcentrationProperty>(2215, "concentrationName", resolver);
  // Has to be set before the next line, which moves the pointer into the list and leaves `species`
  // empty.
  species->rebuildOnRead = true;
  list.push_back(std::move(species));
  zyndata::appendFindProperties(list, ofFilter);
}

}  // namespace zyndata
