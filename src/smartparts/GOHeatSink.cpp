/*
 * Turns the record of a heat sink into primitives, and checks, resizes and grids them. A detailed
 * sink becomes a cuboid or cylinder for each fin, a compact one a block of flow resistance with
 * thin plates on its faces; the base comes last in both. That order matters: getBase and getFins
 * rely on it, and the gaps name their neighbours by position. The checks guard the values with
 * which the layout and the glue are calculated. New sizes go into a copy of the record or are put
 * back on failure, so a refused size leaves the sink as it was.
 */
#include "smartparts/GOHeatSink.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>

#include "attributes/PRJGridConstraintP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJResistanceP.h"
#include "attributes/PRJSurfExchP.h"
#include "attributes/PRJSurfaceP.h"
#include "base/ModelMessageSink.h"
#include "geometry/PRJResistanceCuboid.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/GridCollector.h"
#include "smartparts/ChildCount.h"
#include "smartparts/CompactHeatSink.h"
#include "smartparts/GOCylinder.h"
#include "smartparts/OwnSize.h"

namespace {

// The pin is a straight cylinder of the mean thickness, so a narrower tip does not show in its
// shape. The name is left to makeFins, as the count of solids does without it.
CylinderRecord roundPinOf(const HeatSinkRecord& sink) {
  CylinderRecord pin;
  pin.keptMeasure = KeptMeasure::width;
  pin.stepCount = sink.fins.pinSegments;
  pin.radius = sink.fins.meanFinThickness / 2;
  pin.height = sink.fins.finHeight;
  pin.lengthUnit = sink.lengthUnit;
  return pin;
}

}  // namespace

GOHeatSink::GOHeatSink(const HeatSinkRecord& record, PRJMaterialP* adhesive, PRJMaterialP* finMaterial)
    : SmartPart(record) {
  setFromRecord(record, adhesive, finMaterial);
}

GOHeatSink::GOHeatSink(const ObjectRecord& object, const HeatSinkRecord& record, PRJMaterialP* adhesive,
                       PRJMaterialP* finMaterial)
    : SmartPart(object, record) {
  setFromRecord(record, adhesive, finMaterial);
}

// A null material attaches nothing and does not detach one that is already there.
void GOHeatSink::setFromRecord(const HeatSinkRecord& record, PRJMaterialP* adhesive, PRJMaterialP* finMaterial) {
  SmartPart::setFromRecord(record);
  if (adhesive) attachments().attach(adhesive, "material", "adhesive");
  if (finMaterial) attachments().attach(finMaterial, "material", "fin");
}

void GOHeatSink::writeReferences(HeatSinkRecord& record) const {
  record.adhesive = identityOf(getAdhesiveMaterial());
  record.finMaterial = identityOf(getFinMaterial());
}

PRJMaterialP* GOHeatSink::getAdhesiveMaterial() const {
  return dynamic_cast<PRJMaterialP*>(attachments().find("material", "adhesive"));
}

PRJMaterialP* GOHeatSink::getFinMaterial() const {
  return dynamic_cast<PRJMaterialP*>(attachments().find("material", "fin"));
}

// Bonded pins have a material of their own; otherwise they are of the material of the whole sink.
// Pins without segments answer no before any material is looked up.
bool GOHeatSink::hasTemperatureDependentPinMaterial() const {
  if (!record_.hasRoundPins() || record_.fins.pinSegments < 1) return false;
  const auto* const material =
      record_.isBonded() ? getFinMaterial() : getAttributeAs<PRJMaterialP>(AttributeType::material);
  return material && material->isTemperatureDependent();
}

// Checks

namespace {

// It only refers to the record and the adhesive, so it must not outlive the call of findProblems.
// The adhesive may be null.
struct Checked {
  const HeatSinkRecord& sink;
  const PRJMaterialP* adhesive;

  const FinSettings& fins() const { return sink.fins; }
  bool hasPlates() const { return !sink.hasPins(); }
  bool hasPinLaneX() const { return sink.hasPins() && !nearlyZero(sink.centreGapX); }
  bool hasPinLaneY() const { return sink.hasPins() && !nearlyZero(sink.centreGapY); }
  bool isNarrowerAtTip() const {
    const double tip = sink.hasRoundPins() ? fins().pinTipDiameter : fins().finTipThickness;
    // Fins of a style other than 1 have no separate tip and pass. A tip nearly as thick as the
    // base of the fin passes too, so rounding raises no problem.
    return fins().finStyle != 1 || tip <= sink.getThicknessAtBase() || nearlyEqual(tip, sink.getThicknessAtBase());
  }
  bool isBracketTooThick(Side side) const {
    const EndFinSettings* const end = sink.getEndFin(side);
    // Both this and the next check say no when the side has no end fin. A bracket may reach from
    // the top of the end fin down to the underside of the base: with a height of 30 and a base of
    // 5, 35 passes and 36 fails.
    return end && end->hasBracket() && end->bracketThickness > end->height + sink.baseThickness;
  }
  bool isEndFinWiderAtTip(Side side) const {
    const EndFinSettings* const end = sink.getEndFin(side);
    return end && end->style == 1 && end->tipThickness > end->thickness;
  }
  bool hasTooManyFins() const {
    // A round pin is made of several solids, so the limit applies to fins times solids. A pin for
    // which none are counted still counts as one.
    const uint64_t ofOne = sink.hasRoundPins() ? GOCylinder::countSolidsOf(roundPinOf(sink)) : 1;
    return tooManyPrimitives({sink.countFins(), std::max<uint64_t>(ofOne, 1)});
  }
};

// Written as a negation so that NaN counts as no width, along with zero, negative, infinite and
// nearly zero values.
bool isNoWidth(double width) { return !(width > 0 && std::isfinite(width)) || nearlyZero(width); }

// In the order in which users read them. Those with a message are told as well.
struct Check {
  uint32_t code, message;
  bool (*fails)(const Checked& c);
};
// The rows are independent and all of them are tried, so one value can break several. With a lane
// between the pins and a finCount of 3, both 3 < 4 and 3 % 2 != 0 hold, and the user is told
// messages 1 and 2. impossibleSize stands in two rows and can be reported twice.
constexpr Check checks[] = {
    {GOHeatSink::noRoomForFins, 0, [](const Checked& c) { return isNoWidth(c.sink.getFreeWidth()); }},
    {GOHeatSink::touchingPins, 0,
     [](const Checked& c) { return c.sink.hasPins() && (isNoWidth(c.sink.getPinGapX()) || c.sink.pinsOverlap()); }},
    {GOHeatSink::unplainAdhesive, 5,
     [](const Checked& c) {
       // makeGlue divides by this one conductivity, so it must be constant and above zero. A
       // missing adhesive is not reported here but by the next row.
       return c.sink.isBonded() && c.adhesive &&
              !(c.adhesive->isSimpleConductivity(0) && c.adhesive->getConductivityAt(1, 0) > 0);
     }},
    {GOHeatSink::noAdhesive, 0, [](const Checked& c) { return c.sink.isBonded() && !c.adhesive; }},
    {GOHeatSink::wrongGrooves, 0,
     [](const Checked& c) {
       // The groove has to leave some of the base below it, and its depth is a divisor in
       // makeGlue.
       return c.sink.isBonded() && (isNoWidth(c.fins().grooveDepth) || c.fins().grooveDepth >= c.sink.baseThickness);
     }},
    {GOHeatSink::narrowGrooves, 0,
     [](const Checked& c) { return c.sink.isBonded() && c.fins().meanFinThickness > c.fins().grooveWidth; }},
    {GOHeatSink::thickFinTips, 0, [](const Checked& c) { return !c.isNarrowerAtTip(); }},
    {GOHeatSink::thickLowBracket, 0, [](const Checked& c) { return c.isBracketTooThick(Side::low); }},
    {GOHeatSink::thickLowEndTip, 0, [](const Checked& c) { return c.isEndFinWiderAtTip(Side::low); }},
    {GOHeatSink::thickHighBracket, 0, [](const Checked& c) { return c.isBracketTooThick(Side::high); }},
    {GOHeatSink::thickHighEndTip, 0, [](const Checked& c) { return c.isEndFinWiderAtTip(Side::high); }},
    {GOHeatSink::fewPinsForGap, 1, [](const Checked& c) { return c.hasPinLaneY() && c.sink.finCount < 4; }},
    {GOHeatSink::oddPinsForGap, 2, [](const Checked& c) { return c.hasPinLaneY() && c.sink.finCount % 2 != 0; }},
    {GOHeatSink::fewPins, 0,
     [](const Checked& c) { return c.sink.hasPins() && !c.hasPinLaneY() && c.sink.finCount < 2; }},
    {GOHeatSink::fewRowsForGap, 3, [](const Checked& c) { return c.hasPinLaneX() && c.sink.pinRowCount < 4; }},
    {GOHeatSink::oddRowsForGap, 4, [](const Checked& c) { return c.hasPinLaneX() && c.sink.pinRowCount % 2 != 0; }},
    {GOHeatSink::fewRows, 0,
     [](const Checked& c) { return c.sink.hasPins() && !c.hasPinLaneX() && c.sink.pinRowCount < 2; }},
    {GOHeatSink::longGap, 0,
     [](const Checked& c) { return c.sink.hasPins() && c.sink.centreGapX >= c.sink.baseLength; }},
    {GOHeatSink::noFinLength, 0,
     [](const Checked& c) {
       // The setbacks at both ends shorten the plates. Those of 10 and 15 on a base of 100 leave
       // 75; if nothing is left, there is no fin to make.
       return c.hasPlates() && isNoWidth(c.sink.baseLength - c.sink.finSetbackHighX - c.sink.finSetbackLowX);
     }},
    {GOHeatSink::impossibleSize, 0, [](const Checked& c) { return c.hasPlates() && c.sink.finCount < 0; }},
    {GOHeatSink::wideGap, 0, [](const Checked& c) { return c.sink.centreGapY >= c.sink.baseWidth; }},
    {GOHeatSink::impossibleSize, 0,
     [](const Checked& c) { return c.sink.hasImpossibleLength() || c.hasTooManyFins(); }},
};

template <class Tell>
void findProblems(const HeatSinkRecord& sink, const PRJMaterialP* adhesive, Tell tell) {
  const Checked checked{sink, adhesive};
  for (const Check& check : checks) {
    if (check.fails(checked)) tell(check);
  }
}

}  // namespace

// An empty result means that no check failed. The codes come in the order of the table.
std::vector<uint32_t> GOHeatSink::validate() const {
  std::vector<uint32_t> problems;
  findProblems(record_, getAdhesiveMaterial(), [&](const Check& check) { problems.push_back(check.code); });
  return problems;
}

void GOHeatSink::tellProblems() const {
  findProblems(record_, getAdhesiveMaterial(), [](const Check& check) {
    if (check.message != 0)
      ModelMessageSink::post(ModelMessageSink::smartParts, ModelMessageSink::error, check.message);
  });
}

// The number must match what makePrimitives adds. A compact sink with two open faces has the
// block, two plates and the base, which is 4. A round pin counts as one, however many solids it
// has.
uint32_t GOHeatSink::countPrimitives() {
  if (!isValid()) return 0;
  const uint64_t parts = record_.isCompact() ? 1 + compactFacesOf(record_).size() : record_.countFins();
  return static_cast<uint32_t>(parts + 1);  // with the base
}

// Primitives

void GOHeatSink::makePrimitives() {
  // makeBlock sets no gaps, so those of an earlier detailed sink would otherwise remain and point
  // at primitives that are gone.
  gaps_.clear();
  record_.isCompact() ? makeBlock() : makeFins();
  auto& base =
      add<PRJSolidCuboid>("HSBase", Vector3D(), Vector3D{record_.baseLength, record_.baseWidth, record_.baseThickness});
  constexpr int top = 5;
  if (record_.isCompact()) {
    // A compact sink has no solid fins to carry the heat away, so the top of the base gets their
    // heat exchange instead. The part owns the generated attribute.
    base.attachAttribute(generate(std::make_unique<PRJSurfExchP>(heatExchangeOf(record_))), top);
  }
}

void GOHeatSink::makeFins() {
  // The layout lists the fins in the order in which they are added here. Its gaps refer to them by
  // that index, so no primitive may be added before or between them.
  HeatSinkLayout layout(record_);
  PRJSurfaceP* const glue = record_.isBonded() ? &makeGlue() : nullptr;
  PRJMaterialP* const material = record_.isBonded() ? getFinMaterial() : nullptr;
  CylinderRecord roundPin = roundPinOf(record_);
  for (const auto& [kind, column, size, at] : layout.fins) {
    constexpr const char* names[] = {"HSInnerFin ", "HSLeftFin", "HSRightFin", "HSLeftBracket", "HSRightBracket"};
    std::string name = names[kind];
    if (kind == HeatSinkLayout::innerFin) name += std::to_string(column);
    PRJTransfObj* fin;
    if (record_.hasRoundPins()) {
      // The same record serves for all pins and only its name changes, since they differ in
      // nothing but their place.
      roundPin.identity.setName(name);
      fin = &add(std::make_unique<GOCylinder>(roundPin));
      // The layout gives the lower corner of the pin's box, while a cylinder is placed by its
      // axis. A corner at (10, 20) with a radius of 2 puts the axis at (12, 22).
      fin->translateLocal(at + Vector3D{roundPin.radius, roundPin.radius, 0});
    } else {
      fin = &add<PRJSolidCuboid>(name, at, size);
    }
    // Brackets do not stand in grooves, so they get neither the glue nor the material of the fins.
    if (kind == HeatSinkLayout::leftBracket || kind == HeatSinkLayout::rightBracket) continue;
    if (material) fin->attachAttribute(*material);
    if (glue) fin->attachments().attach(glue, "surfacefinish", "ZLow");  // round pins offer it to no user
  }
  gaps_ = std::move(layout.gaps);
}

// The glue fills the groove on both sides of the fin, and heat passes it along the way down. Otherwise it has the
// surface that its material brings.
PRJSurfaceP& GOHeatSink::makeGlue() {
  // Only for bonded sinks with an adhesive, as the pointer is followed unchecked. The checks for a
  // missing adhesive, its conductivity and the groove depth cover what is used here.
  const PRJMaterialP& adhesive = *getAdhesiveMaterial();
  SurfaceAttributeRecord record;
  initSurfaceRecord(record, "Contact Resistance");
  // These values hold for an adhesive without a surface finish. Otherwise the finish replaces them
  // and adds its own, but the resistance towards the solid always comes from the groove.
  record.emissivity = 0;
  record.colourIndex = -1;
  if (const PRJSurfaceP* const finish = adhesive.getSurfaceFinish()) {
    const Colour colour = finish->getColour();
    record.roughnessHeight = finish->getRoughnessHeight();
    record.rSurfFluid = finish->getRSurfFluid();
    record.areaFactor = finish->getAreaFactor();
    record.emissivity = finish->getEmissivity();
    record.displayAbsorptivity = finish->getDisplayAbsorptivity();
    record.displayReflectivity = finish->getDisplayReflectivity();
    record.electricalResistance = finish->getElectricalResistance();
    record.colourIndex = colour.getIndex();
    record.red = colour.getRed(), record.green = colour.getGreen(), record.blue = colour.getBlue();
  }
  const double width = record_.fins.meanFinThickness, conductivity = adhesive.getConductivityAt(1, 0);
  // Each side has a layer of (grooveWidth - width) / 2, and heat crosses both over the groove
  // depth. Referred to the foot of the fin, this gives the 4 below the line. A width of 0.001 in a
  // groove of 0.0012, 0.002 deep, with a conductivity of 1 gives 2e-7 / 8e-3 = 2.5e-5.
  record.rSurfSolid =
      static_cast<float>(width * (record_.fins.grooveWidth - width) / (4 * record_.fins.grooveDepth * conductivity));
  return generate(std::make_unique<PRJSurfaceP>(record));
}

void GOHeatSink::makeBlock() {
  const Vector3D size{record_.baseLength, record_.baseWidth, record_.fins.finHeight}, at{0, 0, record_.baseThickness};
  // The block fills the space above the base over its full length and width, without setbacks or
  // overhangs.
  add<PRJResistanceCuboid>("HSFins", at, size)
      .attachResistance(&generate(std::make_unique<PRJResistanceP>(finResistanceOf(record_))));
  const auto losses = entryExitLossesOf(record_);
  // One attribute is made for each kind of loss when a face first needs it, and further faces
  // share it. Kinds that no face uses are not made.
  PRJResistanceP* made[std::tuple_size_v<decltype(losses)>]{};
  for (const CompactFace& face : compactFacesOf(record_)) {
    // Pins let air through in more than one direction, so each face names its loss. For plates the
    // first one serves all faces.
    const std::size_t i = record_.hasPins() ? face.loss : 0;
    if (!made[i]) made[i] = &generate(std::make_unique<PRJResistanceP>(losses[i]));
    auto& plate = add<PRJResistanceCuboid>(face.name, at, size);
    // The plate starts as large as the block and is collapsed to the face on which the loss
    // arises.
    plate.setCollapse(face.collapsedTo, face.direction);
    plate.attachResistance(made[i]);
  }
}

// Size

ZYNDoubleBox GOHeatSink::getLocalBoundingBox() {
  // Without a valid record there are no sensible measures, so the box is empty. Otherwise y can
  // start below 0, because end fins may stand out beyond the base while the origin stays at its
  // corner.
  if (!isValid()) return {};
  return {0,
          record_.baseLength,
          -record_.getOverhang(Side::low),
          record_.baseWidth + record_.getOverhang(Side::high),
          0,
          record_.getTop(),
          false,
          3};
}

// A side as long as it is now is not meant to change, although the inner fins may be lower than the box.
bool GOHeatSink::resize(const Vector3D& size) {
  // The box includes more than the record's own measures, so these are taken off again. With
  // overhangs of 2 on both sides, a box 60 wide gives a baseWidth of 56; a height of 40 on a base
  // of 5 gives fins of 35. Signs are ignored. tryRecord decides whether the result is taken.
  const Vector3D now = getLocalBoundingBox().size();
  const auto changes = [&](int i) { return !nearlyEqual(std::abs(size[i]), now[i]); };
  HeatSinkRecord wanted = record_;
  if (changes(0)) wanted.baseLength = std::abs(size.x);
  if (changes(1)) {
    wanted.baseWidth = std::abs(size.y) - record_.getOverhang(Side::low) - record_.getOverhang(Side::high);
  }
  if (changes(2)) wanted.fins.finHeight = std::abs(size.z) - record_.baseThickness;
  return tryRecord(wanted);
}

// Makes the base 0.05 of the sink's own y side, and the fins take up the rest of the height. For a
// side of 100 the base becomes 5, and a groove deeper than 2.5 is cut to that, so that it stays
// within the base.
void GOHeatSink::adjustGlobalSize(const Vector3D& size, int mode) {
  const Vector3D wanted = settledSize(size, computeGlobalExtentBox().size());
  const HeatSinkRecord before = record_;
  // The box on the right is still that of the old record, as it is read before the new thickness
  // is stored.
  record_.baseThickness = 0.05 * ownSizeFor(wanted, getLocalBoundingBox().size(), getGlobalTransform()).y;
  record_.fins.grooveDepth = std::min(record_.fins.grooveDepth, record_.baseThickness / 2);
  // The record has been changed directly, without tryRecord, so it has to be put back here if the
  // size is refused.
  if (!takeGlobalSize(wanted, mode)) record_ = before;
}

// The grid

std::vector<GOHeatSink::Gap> GOHeatSink::getGaps() {
  std::vector<Gap> gaps;
  if (!build()) return gaps;
  gaps.reserve(gaps_.size());
  // Positions become pointers into the current primitives. They hold only until the primitives are
  // made anew.
  for (const auto& [axis, start, end, before, after] : gaps_) {
    gaps.push_back({axis, start, end, primitives()[before].get(), primitives()[after].get()});
  }
  return gaps;
}

std::vector<PRJTransfObj*> GOHeatSink::getFins() {
  std::vector<PRJTransfObj*> fins;
  if (record_.isCompact() || !build()) return fins;
  fins.reserve(primitives().size());
  for (const auto& primitive : primitives()) fins.push_back(primitive.get());
  // Takes the base off again. It is there whenever build succeeds, so the list is never empty at
  // this point. End fins and brackets remain in the list.
  fins.pop_back();
  return fins;
}

PRJTransfObj* GOHeatSink::getBase() { return build() ? primitives().back().get() : nullptr; }

// Asks for a least number of cells across the gaps and the fins. Without a collector both parts
// are skipped, and the base class is called all the same.
void GOHeatSink::addGridConstraintsToCollector(GridCollector* boxes) {
  const auto addCells = [&](const ZYNDoubleBox& box, int axis, int32_t cells) {
    GridConstraintAttributeRecord record;
    record.minimumNumber = static_cast<uint32_t>(cells);
    PRJGridConstraintP constraint(record);
    // Axes are given as those of the sink, but the collector works in global ones, so a turned
    // sink has its axis translated first. Only that axis is constrained; the other two stay null.
    // The constraint is local and lives only for this call.
    const int i = axisToIndex(toGlobalAxis(axis).axis);
    std::array<GridConstIF*, 3> constraints{};
    constraints[i] = &constraint;
    boxes->applyBoxConstraints(box, constraints, grid.axisSpaces[i]);
  };
  if (boxes && record_.gapCellCount > 1) {
    for (const Gap& gap : getGaps()) {
      // The box lies flat on top of the base, with no height, and covers all of it until the gap's
      // own axis is narrowed. A gap along y from 10 to 14 keeps the full length in x and only
      // these 4 in y.
      Vector3D low{0, 0, record_.baseThickness}, high{record_.baseLength, record_.baseWidth, record_.baseThickness};
      low[axisToIndex(gap.axis)] = gap.start;
      high[axisToIndex(gap.axis)] = gap.end;
      addCells(toGlobalBox(ZYNDoubleBox::fromCorners(low, high, true, 3)), gap.axis, record_.gapCellCount);
    }
  }
  if (boxes && record_.finCellCount > 1) {
    for (const PRJTransfObj* fin : getFins()) {
      const ZYNDoubleBox box = fin->getInflationBox(3).box;
      addCells(box, 2, record_.finCellCount);
      // Plates get their cells along one axis only, while pins, being narrow in both directions,
      // get them along the second as well.
      if (record_.hasPins()) addCells(box, 1, record_.finCellCount);
    }
  }
  SmartPart::addGridConstraintsToCollector(boxes);
}
