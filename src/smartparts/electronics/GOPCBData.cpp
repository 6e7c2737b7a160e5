// How a board shows its values in a data set and takes them back.
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJThermalP.h"
#include "base/NearlyEqual.h"
#include "data/DataChangeRecord.h"
#include "datasets/PCBDataSet.h"
#include "smartparts/electronics/BoardMaterial.h"
#include "smartparts/electronics/GOPCB.h"

using zyndata::Access;
using zyndata::Change;
using zyndata::Checked;
using zyndata::PCBDataSet;

// Its two materials have settings of their own, and what it does with heat follows from them.
bool GOPCB::offersAttribute(uint32_t type, int face) const {
  // Refused on every face, although attachRules list thermal: the board can carry such an
  // attribute without its sheet offering one.
  return type != AttributeType::thermal && SmartPart::offersAttribute(type, face);
}

void GOPCB::getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group) {
  SmartPart::getFaceAttributes(type, group);
  if (type == AttributeType::radiation) promoteFaceSevenAttachment(type, group);
}

void GOPCB::fillDataSet(zyndata::DataSet& all) {
  // A set of another type skips this block and gets just what the base class fills in.
  if (auto* const set = dynamic_cast<PCBDataSet*>(&all)) {
    zyndata::PCBConstructionData& construction = set->construction;
    construction.dielectricMaterial.initAttachment(getDielectricMaterial(), false);
    construction.conductorMaterial.initAttachment(getConductorMaterial(), false);
    // Layers are counted from 1, so the count itself can still be chosen: with 6 layers, 6 is
    // accepted and 7 is not.
    construction.defineConductingLayer.limits.setMaximum(static_cast<int>(record_.layerCount),
                                                         zyndata::LimitKind::inclusive);
    const auto* const dielectric = dynamic_cast<PRJMaterialP*>(getDielectricMaterial());
    const auto* const conductor = dynamic_cast<PRJMaterialP*>(getConductorMaterial());
    // A mass tells the mixture only where the densities differ, and both materials are
    // dereferenced for the limits, so both must be there. Otherwise the two limits stay as the set
    // has them.
    const bool isLimited =
        record_.mode == BoardMode::byMass && dielectric && conductor && !haveSameDensity(*dielectric, *conductor);
    if (isLimited) {
      const auto [lowest, highest] = getMassLimits(record_, *dielectric, *conductor);
      construction.minimumBoardMass = lowest;
      construction.maximumBoardMass = highest;
    }
    zyndata::AttributeResolver* const resolver = set->getAttributeResolver();
    const UnitSettings units = resolver ? resolver->getUnitSettings() : UnitSettings{};
    set->summary.powerUnit.initValue(units[5]);
    set->summary.summaryLengthUnit.initValue(units[0]);
    set->summary.conductivityUnit.initValue(units[18]);
  }
  SmartPart::fillDataSet(all);
}

// One listing serves both directions: a getter shows the value, a setter takes it back. The order
// counts, since later fields are checked against the mode that earlier ones have set.
void GOPCB::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<PCBDataSet*>(&all)) {
    zyndata::PCBConstructionData& c = set->construction;
    PCBRecord& r = record_;
    x(c.lengthX0, r.length, Change::geometry);
    x(c.constructionLengthUnit, r.lengthUnit, Change::parameter);
    x(c.widthY0, r.width, Change::geometry);
    x(c.thicknessZ0, r.thickness, Change::geometry);
    x(c.thicknessUnit, r.thicknessUnit, Change::parameter);
    // Two settings for one code: of a board that does not conduct there is no composition to choose.
    x(c.modelingLevel,
      Access{[&r] { return r.mode; },
             [&r](uint32_t level) {
               // The level only tells zero from the rest. A board that goes by mass and gets level
               // 1 keeps its mode; without this comparison the write would turn it to
               // byPercentage.
               if ((level == 0) != (r.mode == 0))
                 r.mode = level == 0 ? BoardMode::nonConducting : BoardMode::byPercentage;
             }},
      Change::geometry, Change::flag15);
    x(c.materialComposition,
      Access{[&r] { return r.mode; },
             [&r](uint32_t composition) {
               // The level has been taken by now, so a board that starts to conduct in the same
               // edit can take its composition, too. False refuses the value and leaves the mode
               // alone.
               if (r.mode == BoardMode::nonConducting) return false;
               r.mode = composition;
               return true;
             }},
      Change::geometry, Change::flag15);
    // One number, which is what the board shows of the three: the others take nothing from it.
    const auto shareOf = [&r](uint32_t mode) {
      // The mode is read when a value arrives, so the three shares must come after the two fields
      // that set it. By mass, boardMass writes the composition and conductorByVolume does not.
      return Checked{r.composition, [&r, mode](float) { return r.mode == mode; }};
    };
    x(c.percentageHeatDissipatedDirectlyToAir, shareOf(BoardMode::nonConducting), Change::parameter);
    x(c.topRoughnessHeight, r.topRoughness, Change::parameter);
    x(c.bottomRoughnessHeight, r.bottomRoughness, Change::parameter);
    x(c.keypointComponentHeight, r.keypointComponentHeight, Change::parameter);
    x(c.conductorByVolume, shareOf(BoardMode::byPercentage), Change::parameter);
    x(c.massUnit, r.massUnit, Change::parameter);
    x(c.boardMass, shareOf(BoardMode::byMass), Change::parameter);
    exchangeLayers(x, *set);
    exchangePiece(x, c.dielectricMaterial, "material", "dielectric");
    exchangePiece(x, c.conductorMaterial, "material", "conductor");

    zyndata::PCBSummaryData& s = set->summary;
    // The summary has getters and no setters: its values are worked out when they are read, and
    // nothing is taken back from the sheet.
    x(s.totalPower, Access{[this] { return getTotalComponentPower(); }});
    x(s.topMeanHeight, Access{[this] { return getMeanComponentHeight(0); }});
    x(s.topPercentageCoverage, Access{[this] { return getPercentageCoverage(0); }});
    x(s.bottomMeanHeight, Access{[this] { return getMeanComponentHeight(1); }});
    x(s.bottomPercentageCoverage, Access{[this] { return getPercentageCoverage(1); }});
    x(s.inPlaneConductivity, Access{[this] { return getInPlaneConductivity(); }});
    x(s.normalConductivity, Access{[this] { return getNormalConductivity(); }});
  }
  SmartPart::exchange(x, all);
}

// All 32 are rows, whatever their number on the board: no value may change how many rows there are.
void GOPCB::exchangeLayers(zyndata::Exchange& x, PCBDataSet& set) {
  // The count goes first, because the shown layer is then held against it: with layer 6 shown and
  // the count lowered to 4, the sheet returns to layer 1.
  x(set.construction.numberOfConductingLayers, record_.layerCount, Change::parameter);
  x(set.construction.defineConductingLayer, shownLayer_);
  if (shownLayer_ > record_.layerCount && !set.holdsPrevious) shownLayer_ = 1;
  for (std::size_t i = 0; i < PCBRecord::mostLayers; ++i) {
    x(set.construction.layers[i].thickness, record_.layerThickness[i], Change::parameter);
    x(set.construction.layers[i].coverage, record_.layerCoverage[i], Change::parameter);
  }
}

void GOPCB::showEach(const std::function<void()>& look) {
  const std::span<const float> layers(record_.layerThickness.data(), record_.countLayers());
  showEachOf(shownLayer_, placesOfValues(layers, 1), look);
}

void GOPCB::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<PCBDataSet*>(&next);
  auto* const old = dynamic_cast<PCBDataSet*>(&previous);
  // What the edit may change is read before the base class applies the sets; afterwards there
  // would be nothing left to compare with.
  const bool wasValid = isValid();
  const uint32_t modeBefore = record_.mode;
  const float compositionBefore = record_.composition;
  const Interface::IProperty *const dielectric = getDielectricMaterial(), *const conductor = getConductorMaterial();
  SmartPart::applyDataSet(next, previous, record);
  // This comes before the comparison of the materials, so that one chosen or taken away here
  // counts as new, too.
  if (now && old && !next.holdsPrevious) settleMaterials(*now, *old, modeBefore);
  const bool hasNewMaterials = dielectric != getDielectricMaterial() || conductor != getConductorMaterial();
  // checkProblems stands first so that it runs after every edit. Behind !wasValid it would be
  // skipped for a board that was invalid before.
  const bool wasRepaired = !checkProblems() || !wasValid;
  // Of a board that does not conduct, the composition is the share of heat that goes to the air. A
  // change from 30 to 40 is then no new material.
  const bool isMixed = record_.mode == BoardMode::byPercentage || record_.mode == BoardMode::byMass;
  const bool hasNewMixture = isMixed && record_.composition != compositionBefore;
  if (hasNewMaterials || wasRepaired || hasNewMixture) record.addChangedAttribute(AttributeType::material);
  if (hasNewMaterials || wasRepaired) record.mark(Change::geometry);
}

// A board that stops conducting has no materials, and one that needs some gets the usual ones where nobody chooses.
void GOPCB::settleMaterials(PCBDataSet& next, PCBDataSet& previous, uint32_t modeBefore) {
  zyndata::AttributeResolver* const resolver = next.getAttributeResolver();
  auto &edited = next.construction, &old = previous.construction;
  if (!isConducting()) {
    // Only the step from conducting to not conducting takes the materials away.
    if (modeBefore == BoardMode::nonConducting) return;
    chooseMaterial("dielectric", nullptr, old.dielectricMaterial);
    chooseMaterial("conductor", nullptr, old.conductorMaterial);
    return;
  }
  Interface::IProperty* const thermal = getAttribute(AttributeType::thermal);
  if (thermal && thermal->entity().hasName(PRJThermalP::nonConductingName)) {  // which the project gave it
    notifyAttachmentChange(nullptr, AttributeType::thermal, resolver, 0);
    // The attribute is off the board by now, but the pointer to it is still held. The previous set
    // keeps it, as it keeps the materials that are replaced.
    zyndata::AttachmentProperty& kept = previous.getAttachmentDataSet().thermal;
    kept.setValid(true);
    kept.setAttachment(thermal, false);
  }
  if (!resolver) return;
  Interface::IProperty* chosen = nullptr;
  // At 100 percent the board is all conductor and needs no dielectric; at 0 it needs no conductor.
  // By mass the composition is no percentage, so both are needed whatever its value.
  const bool needsDielectric = record_.mode == BoardMode::byMass || !nearlyEqual(record_.composition, 100),
             needsConductor = record_.mode == BoardMode::byMass || !nearlyZero(record_.composition);
  // Where the edit itself has set this material, that stands, even if it is none. The pointer put
  // into chosen is not used.
  if (needsDielectric && !getDielectricMaterial() && !edited.dielectricMaterial.getModifiedAttachment(chosen)) {
    chooseMaterial("dielectric", resolver->findMaterialByName("FR4", getTypeCode(), 2), old.dielectricMaterial);
  }
  if (needsConductor && !getConductorMaterial() && !edited.conductorMaterial.getModifiedAttachment(chosen)) {
    chooseMaterial("conductor", resolver->findMaterialByName("Copper (Pure)", getTypeCode(), 1), old.conductorMaterial);
  }
}

// The old data set keeps what the edit has put there, which is older still.
void GOPCB::chooseMaterial(AttachFace piece, Interface::IProperty* material, zyndata::AttachmentProperty& previous) {
  Interface::IProperty *const present = findMaterial(piece), *kept = nullptr;
  if (material == present) return;
  // Equal pointers have returned above. So where the resolver finds nothing for a piece without
  // material, neither the board nor the old set is touched.
  if (!previous.getModifiedAttachment(kept)) previous.setAttachment(present, false);
  setMaterial(piece, material);
}
