// How a heat sink shows its values in a data set and takes them back.
#include <algorithm>
#include <tuple>

#include "attributes/PRJMaterialP.h"
#include "data/DataChangeRecord.h"
#include "hostdata/HeatSinkDataSet.h"
#include "smartparts/GOHeatSink.h"

using zyndata::Change;

namespace {

// Several settings show the same value, of which the user sees one; the last one that was changed counts.
auto takerOf(zyndata::Exchange& x) {
  // The taker keeps a reference to the exchange, so it must not outlive the call that made it.
  // Each value that goes through it is reported as a change of geometry.
  return [&x](auto& setting, auto& field) { x(setting, field, Change::geometry); };
}

// Both end fins go through here, each with its own settings. The plain thickness and the one at
// the foot of a tapered fin are one field, so changing the style carries the value over.
void exchangeEndFin(zyndata::Exchange& x, zyndata::HeatSinkEndFinProperties& set, EndFinSettings& fin) {
  const auto take = takerOf(x);
  take(set.height, fin.height);
  take(set.style, fin.style);
  take(set.thickness, fin.thickness);
  take(set.baseThickness, fin.thickness);
  take(set.tipThickness, fin.tipThickness);
  take(set.bracket, fin.bracket);
  take(set.bracketWidth, fin.bracketWidth);
  take(set.bracketThickness, fin.bracketThickness);
}

}  // namespace

void GOHeatSink::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::HeatSinkDataSet*>(&all)) {
    // Both values are copied before the settings are taken, since the exchange writes straight
    // into the record and only a comparison shows afterwards whether the user changed them.
    const double thickness = record_.baseThickness;
    const uint32_t fabrication = record_.fins.fabrication;
    x(set->constructionLengthUnit, record_.lengthUnit, Change::parameter);
    exchangeBase(x, *set);
    exchangePlates(x, *set);
    exchangePins(x, *set);
    if (!set->holdsPrevious) {  // else the old values of these come by themselves
      // This has to wait for the plates, because the limit is worked out from the end fin's height
      // and its bracket, which the same edit may have changed.
      if (record_.baseThickness != thickness) fitBrackets(*set);
      if (record_.fins.fabrication != fabrication) chooseBondMaterials(*set);
    }
  }
  // The base class gets every data set, also one of another kind, which passes the block above
  // untouched.
  SmartPart::exchange(x, all);
}

void GOHeatSink::exchangeBase(zyndata::Exchange& x, zyndata::HeatSinkDataSet& set) {
  const auto take = takerOf(x);
  take(set.baseLength, record_.baseLength);
  take(set.baseWidth, record_.baseWidth);
  take(set.baseThickness, record_.baseThickness);
  take(set.heatSinkType, record_.heatSinkType);
  take(set.modelingMethod, record_.modelingMethod);
  take(set.fabrication, record_.fins.fabrication);
  take(set.grooveDepth, record_.fins.grooveDepth);
  take(set.grooveWidth, record_.fins.grooveWidth);
  // The two materials are not fields of the settings above. They are attachments, found by the
  // name of their piece, and the same names must be used wherever they are attached or looked up.
  exchangePiece(x, set.finMaterial, "material", "fin");
  exchangePiece(x, set.adhesiveMaterial, "material", "adhesive");
}

void GOHeatSink::exchangePlates(zyndata::Exchange& x, zyndata::HeatSinkDataSet& set) {
  const auto take = takerOf(x);
  FinSettings& fins = record_.fins;
  // Plates and pins share their fields: this count is also the number of pins in a row, and the
  // gap along y serves both. A change of the heat sink type therefore keeps these numbers.
  take(set.finCount, record_.finCount);
  take(set.finHeight, fins.finHeight);
  take(set.finCentreGap, record_.centreGapY);
  take(set.finSetbackHighX, record_.finSetbackHighX);
  take(set.finSetbackLowX, record_.finSetbackLowX);
  take(set.finStyle, fins.finStyle);
  take(set.finThickness, fins.finThickness);
  take(set.finBaseThickness, fins.finThickness);
  take(set.finTipThickness, fins.finTipThickness);
  take(set.finGapCells, record_.gapCellCount);
  take(set.finCells, record_.finCellCount);

  take(set.firstFinOffset, record_.firstFinOffset);
  take(set.lastFinOffset, record_.lastFinOffset);
  take(set.leftEndFinSpecial, record_.leftEndFinSpecial);
  take(set.rightEndFinSpecial, record_.rightEndFinSpecial);
  exchangeEndFin(x, set.leftEndFin, record_.leftEndFin);
  exchangeEndFin(x, set.rightEndFin, record_.rightEndFin);
}

void GOHeatSink::exchangePins(zyndata::Exchange& x, zyndata::HeatSinkDataSet& set) {
  const auto take = takerOf(x);
  FinSettings& fins = record_.fins;
  take(set.pinHeight, fins.finHeight);
  take(set.pinShape, fins.pinShape);
  take(set.pinStyle, fins.finStyle);
  take(set.pinDepth, fins.pinDepth);
  // Width and thickness are one field for pins and plates, so four settings end in finThickness:
  // those of the plain and the tapered plate, and those of the plain and the tapered pin.
  take(set.pinWidth, fins.finThickness);
  take(set.pinBaseDepth, fins.pinDepth);
  take(set.pinBaseWidth, fins.finThickness);
  take(set.pinTipWidth, fins.finTipThickness);
  take(set.pinSteps, fins.pinSegments);
  take(set.pinDiameter, fins.pinDiameter);
  take(set.pinBaseDiameter, fins.pinDiameter);
  take(set.pinTipDiameter, fins.pinTipDiameter);

  take(set.pinArrangement, record_.pinArrangement);
  take(set.pinRowCount, record_.pinRowCount);
  take(set.pinsPerRow, record_.finCount);
  take(set.pinCentreGapX, record_.centreGapX);
  take(set.pinCentreGapY, record_.centreGapY);
  take(set.pinGapCells, record_.gapCellCount);
  take(set.pinCells, record_.finCellCount);
}

// A bracket reaches down to the bottom of the base at most, unless the user says so in the same edit.
void GOHeatSink::fitBrackets(const zyndata::HeatSinkDataSet& set) {
  // Only an end fin with settings of its own and a bracket is fitted, and a thickness the user has
  // just entered stays as it is.
  const auto fit = [this](uint32_t isSpecial, EndFinSettings& fin, const zyndata::Property& chosen) {
    if (isSpecial != 1 || !fin.hasBracket() || chosen.isModified()) return;
    // With a fin 20 mm high and a base cut from 10 to 5 mm, a bracket of 30 mm becomes one of 25
    // mm. A thinner one stays, and a thicker base never makes a bracket grow.
    fin.bracketThickness = std::min(fin.bracketThickness, fin.height + record_.baseThickness);
  };
  fit(record_.leftEndFinSpecial, record_.leftEndFin, set.leftEndFin.bracketThickness);
  fit(record_.rightEndFinSpecial, record_.rightEndFin, set.rightEndFin.bracketThickness);
}

// Fins that were just bonded need two materials, others have none of their own.
void GOHeatSink::chooseBondMaterials(zyndata::HeatSinkDataSet& set) {
  const struct {
    zyndata::AttachmentProperty& setting;
    AttachFace piece;
    const char* usual;
    unsigned role;
  } rows[] = {{set.finMaterial, "fin", "Copper (Pure)", 1},
              {set.adhesiveMaterial, "adhesive", "Epoxy Resin (Typical)", 2}};
  for (const auto& [setting, piece, usual, role] : rows) {
    const bool isAttached = attachments().find("material", piece) != nullptr;
    // Once the fins are no longer bonded, a material left on either piece is taken off by
    // attaching null.
    if (!record_.isBonded()) {
      if (isAttached) attachToPiece(setting, nullptr, "material", piece);
      continue;
    }
    zyndata::AttributeResolver* const resolver = setting.getAttributeResolver();
    // A material that is already there, or a choice made in this edit, goes before the usual one.
    // Without a resolver there is nowhere to look for a name.
    if (isAttached || setting.isModified() || !resolver) continue;
    Interface::IProperty* const material = resolver->findMaterialByName(usual, getTypeCode(), role);
    // When the name is not found, the piece stays without a material.
    if (material) attachToPiece(setting, material, "material", piece);
  }
}

// The thermal attribute is held back here although attachRules has an entry for it; the base class
// decides on all other types.
bool GOHeatSink::offersAttribute(uint32_t type, int face) const {
  return type != AttributeType::thermal && SmartPart::offersAttribute(type, face);
}

void GOHeatSink::fillDataSet(zyndata::DataSet& set) {
  // This works on the record itself and comes before the filling, so that the settings show the
  // end fins as the call leaves them.
  if (dynamic_cast<zyndata::HeatSinkDataSet*>(&set)) record_.splitSharedEndFins();
  SmartPart::fillDataSet(set);
}

void GOHeatSink::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  // A copy, because applying the settings changes the record and the materials in place.
  HeatSinkRecord before = getRecord();
  SmartPart::applyDataSet(next, previous, record);
  const HeatSinkRecord now = getRecord();
  // The materials hang on pieces of the part, so a change of one is looked for here by comparing
  // the records. A new fabrication counts too, even if both materials are the same as before.
  if (std::tie(before.adhesive, before.finMaterial, before.fins.fabrication) !=
      std::tie(now.adhesive, now.finMaterial, now.fins.fabrication)) {
    record.addChangedAttribute(AttributeType::material);
    record.mark(Change::geometry);
  }
  // The name and the display unit are levelled out first, so that an edit of nothing else does not
  // run the checks again.
  before.identity = now.identity;
  before.lengthUnit = now.lengthUnit;
  if (!(before == now)) checkProblems();
}

void GOHeatSink::getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group) {
  SmartPart::getFaceAttributes(type, group);
  // These are the two types that attachRules gives to single faces. The base class must have
  // filled the group before it is worked on.
  if (type == AttributeType::radiation || type == AttributeType::surfaceExchange) {
    promoteFaceSevenAttachment(type, group);
  }
}
