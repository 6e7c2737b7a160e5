/*
 * Puts into words why parts of a model cannot be built or have no effect, and tests for some of
 * these cases. Tables pair the problem codes of each class of part with a text; `kinds` ties them
 * to type codes, and both the codes from validation and the numbers of posted messages are looked
 * up there. The geometric tests share one rule, that boxes which merely touch are apart.
 * `findImpossible` brings the tests for building and for holes together in one walk down the
 * model, while `problemsOf` gives the reasons for a single part.
 */
#include "PartProblems.h"

#include <algorithm>
#include <iterator>

#include "Printable.h"
#include "base/ModelMessageSink.h"
#include "base/NearlyEqual.h"
#include "model/GeometrySearch.h"
#include "project/Project.h"
#include "smartparts/GOBlockWithHoles.h"
#include "smartparts/GOCylinder.h"
#include "smartparts/GODie.h"
#include "smartparts/GOEnclosure.h"
#include "smartparts/GOFan.h"
#include "smartparts/GOFixedFlow.h"
#include "smartparts/GOHeatSink.h"
#include "smartparts/GOMonitorArray.h"
#include "smartparts/GOPerforatedPlate.h"
#include "smartparts/GORecircDevBase.h"
#include "smartparts/GORectangle.h"
#include "smartparts/GOSlopingPlate.h"
#include "smartparts/GOTEC.h"
#include "smartparts/electronics/GOComponent.h"
#include "smartparts/electronics/GONetwork.h"
#include "smartparts/electronics/GOPCB.h"

namespace {

// One row of a table. A code means something only together with the type of its part, but a
// message number is looked up across all tables, so a new number must not be one that another
// table uses. The texts are literals, so views of them stay valid for as long as the program runs.
struct Problem {
  uint32_t code;  // as the class of the part numbers them
  std::string_view text;
  unsigned message = 0;  // which the part posts about it; 0: none
};

// Serves two types of part, cylinders and holed cuboids, so its texts have to suit both.
constexpr Problem cylinder[] = {{GOCylinder::negativeSteps, "the number of its facets is negative"},
                                {GOCylinder::noRadius, "it has no radius"},
                                {GOCylinder::noHeight, "it has no height"},
                                {GOCylinder::tooManySolids, "it would take too many solids"}};
// Rows are found by their code or message, not by their place, which is why message 5 can stand
// before 1. A row without a message still gives its text for a code from validation.
constexpr Problem heatSink[] = {
    {GOHeatSink::impossibleSize, "a size is impossible, or it has too many fins"},
    {GOHeatSink::noRoomForFins, "its fins take more room than the base has"},
    {GOHeatSink::noAdhesive, "the bonded fins have no adhesive"},
    {GOHeatSink::unplainAdhesive, "the adhesive needs a conductivity above 0 that is the same everywhere", 5},
    {GOHeatSink::thickFinTips, "the fins are thicker at their tips than at the base"},
    {GOHeatSink::wrongGrooves, "the grooves of the bonded fins are as deep as the base, or have no depth"},
    {GOHeatSink::narrowGrooves, "the fins are thicker than the grooves for them"},
    {GOHeatSink::thickLowEndTip, "the low end fin is thicker at its tip than at the base"},
    {GOHeatSink::thickHighEndTip, "the high end fin is thicker at its tip than at the base"},
    {GOHeatSink::thickLowBracket, "the bracket of the low end fin is thicker than the heat sink is high"},
    {GOHeatSink::thickHighBracket, "the bracket of the high end fin is thicker than the heat sink is high"},
    {GOHeatSink::touchingPins, "the pins of a row touch"},
    {GOHeatSink::fewPinsForGap, "a row with a gap in its middle needs 4 pins", 1},
    {GOHeatSink::oddPinsForGap, "a row with a gap in its middle needs an even number of pins", 2},
    {GOHeatSink::fewPins, "a row needs 2 pins"},
    {GOHeatSink::fewRowsForGap, "pins with a gap in their middle need 4 rows", 3},
    {GOHeatSink::oddRowsForGap, "pins with a gap in their middle need an even number of rows", 4},
    {GOHeatSink::fewRows, "the pins need 2 rows"},
    {GOHeatSink::longGap, "the gap in the middle is as long as the base"},
    {GOHeatSink::wideGap, "the gap in the middle is as wide as the base"},
    {GOHeatSink::noFinLength, "the setbacks leave nothing of the fins"}};
// Two codes for a mass out of range share one text and one message. `problemsOf` then says it
// once, and a search for message 22 ends at the first of the two rows with the same words.
constexpr Problem board[] = {
    {GOPCB::badComponent, "a component on it cannot be built"},
    {GOPCB::noLength, "it has no length"},
    {GOPCB::noWidth, "it has no width"},
    {GOPCB::negativeTopRoughness, "the roughness of its top is negative"},
    {GOPCB::negativeBottomRoughness, "the roughness of its bottom is negative"},
    {GOPCB::negativePercentage, "the percentage is negative"},
    {GOPCB::percentageAbove100, "the percentage is above 100"},
    {GOPCB::noThickness, "it has no thickness"},
    {GOPCB::noDielectric, "it has no dielectric material"},
    {GOPCB::unplainDielectric, "the dielectric needs a conductivity that is the same everywhere", 21},
    {GOPCB::noConductor, "it has no conductor material"},
    {GOPCB::unplainConductor, "the conductor needs a conductivity that is the same everywhere", 21},
    {GOPCB::equalDensities, "its two materials have the same density, so its mass tells nothing", 23},
    {GOPCB::tooLightOrHeavy, "its mass does not lie between those of its two materials", 22},
    {GOPCB::tooLightOrHeavyReversed, "its mass does not lie between those of its two materials", 22},
    {GOPCB::tooMuchConductor, "the conductor of its layers takes more room than the board has", 24},
    {GOPCB::wrongLayerCount, "it needs 1 to 32 layers"}};
constexpr Problem slopingPlate[] = {{GOSlopingPlate::noWidth, "it has no width"},
                                    {GOSlopingPlate::noLength, "it has no length"},
                                    {GOSlopingPlate::noSlope, "it has no slope"},
                                    {GOSlopingPlate::noThickness, "it has no thickness"},
                                    {GOSlopingPlate::tooManySolids, "it would take too many solids"}};
// One code stands for the first axis or wall, and the others follow by adding to it: 0 to 2 for x,
// y and z, and 0 to 5 for the walls, low before high on each axis. The high y wall is thus
// `noWallThickness` + 3. The order of these codes in the class must stay as it is, or the texts
// name the wrong wall.
constexpr Problem enclosure[] = {{GOEnclosure::noSizeX, "it has no size along x", 6},
                                 {GOEnclosure::noSizeX + 1, "it has no size along y", 7},
                                 {GOEnclosure::noSizeX + 2, "it has no size along z", 8},
                                 {GOEnclosure::noThickness, "its walls have no thickness", 9},
                                 {GOEnclosure::noWallThickness, "the low x wall has no thickness", 10},
                                 {GOEnclosure::noWallThickness + 1, "the high x wall has no thickness", 11},
                                 {GOEnclosure::noWallThickness + 2, "the low y wall has no thickness", 12},
                                 {GOEnclosure::noWallThickness + 3, "the high y wall has no thickness", 13},
                                 {GOEnclosure::noWallThickness + 4, "the low z wall has no thickness", 14},
                                 {GOEnclosure::noWallThickness + 5, "the high z wall has no thickness", 15},
                                 {GOEnclosure::noWalls, "it has no walls", 16},
                                 {GOEnclosure::noRoomInX, "its walls are too thick for its size along x", 17},
                                 {GOEnclosure::noRoomInX + 1, "its walls are too thick for its size along y", 18},
                                 {GOEnclosure::noRoomInX + 2, "its walls are too thick for its size along z", 19}};
constexpr Problem blockWithHoles[] = {{GOBlockWithHoles::noSizeX, "it has no size along x"},
                                      {GOBlockWithHoles::noSizeY, "it has no size along y"},
                                      {GOBlockWithHoles::noSizeZ, "it has no size along z"}};
constexpr Problem fan[] = {{GOFan::noAttribute, "it has no flow"},
                           {GOFan::noLengthX, "it has no length"},
                           {GOFan::noLengthY, "it has no width"},
                           {GOFan::negativeHub, "the diameter of its hub is negative"},
                           {GOFan::noOuterDiameter, "it has no diameter"},
                           {GOFan::hubNotSmaller, "its hub is as large as the fan"},
                           {GOFan::noDepth, "it has no depth"},
                           {GOFan::squareHubTooLarge, "its square hub is too large for the fan"},
                           {GOFan::wrongSpreadAngle, "the angle of its flow has to be from 10 to 90 degrees"},
                           {GOFan::noDeratingFactor, "its derating factor has to be above 0"},
                           {GOFan::negativePower, "its power is negative"}};
// Shared by recirculation devices, cooling units and racks, so the text says only that an opening
// is at fault, and fits all three.
constexpr Problem device[] = {{GORecircDevBase::openingWithoutSize, "an opening has no size"}};
constexpr Problem opening[] = {{GORectangle::noSize, "it has no size"}};
constexpr Problem fixedFlow[] = {{GOFixedFlow::noFlow, "it has no flow"},
                                 {GOFixedFlow::noLengthX, "it has no length"},
                                 {GOFixedFlow::noLengthY, "it has no width"}};
constexpr Problem network[] = {
    {GONetwork::largeBottomCore, "its lower core is larger than its body"},
    {GONetwork::largeTopCore, "its upper core is as large as its body"},
    {GONetwork::highLeadsAtAllSides, "leads at all sides do not fit below a raised core"},
    {GONetwork::highLeadsAtTwoSides, "leads at two sides do not fit below a raised core"},
    {GONetwork::highStandoff, "its leads are higher than the layers beside them"},
    {GONetwork::longLeadsAlongX, "its leads reach further along x than its body"},
    {GONetwork::longLeadsAlongY, "its leads reach further along y than its body"},
    {GONetwork::largeInnerBalls, "its inner balls take as much area as its body"},
    {GONetwork::largeOuterBalls, "its outer balls take as much area as its body"},
    {GONetwork::varyingUnderfill, "the underfill needs a conductivity that is the same everywhere"},
    {GONetwork::noBody, "its body has no size"}};
constexpr Problem perforatedPlate[] = {
    {GOPerforatedPlate::noSizeX, "it has no length"},
    {GOPerforatedPlate::noSizeY, "it has no width"},
    {GOPerforatedPlate::tooManyHoles, "its holes take more room than the plate has"}};
constexpr Problem component[] = {
    {GOComponent::wrongShareToAir, "the share of its heat that goes to the air has to be from 0 to 100 %"},
    {GOComponent::negativePower, "its power is negative"},
    {GOComponent::noLength, "it has no length"},
    {GOComponent::noWidth, "it has no width"},
    {GOComponent::noHeight, "it has no height"},
    {GOComponent::negativeBoardResistance, "its resistance to the board is negative"},
    {GOComponent::negativeSidesResistance, "its resistance to the sides is negative"},
    {GOComponent::negativeCaseResistance, "its resistance to the top is negative"},
    {GOComponent::noneInX, "there is none along x"},
    {GOComponent::noneInY, "there is none along y"},
    {GOComponent::overlapInX, "its copies along x overlap"},
    {GOComponent::overlapInY, "its copies along y overlap"},
    {GOComponent::noMaterial, "it has no material"},
    {GOComponent::tooMany, "there are too many of it"}};
constexpr Problem monitorArray[] = {{GOMonitorArray::tooFewAlongX, "it needs 2 points along x"},
                                    {GOMonitorArray::tooFewAlongY, "it needs 2 points along y"},
                                    {GOMonitorArray::tooFewAlongZ, "it needs 2 points along z"},
                                    {GOMonitorArray::tooManyPoints, "it has too many points"}};
constexpr Problem die[] = {{GODie::noSizeX, "it has no size along x"},
                           {GODie::noSizeY, "it has no size along y"},
                           {GODie::noSizeZ, "it has no size along z"},
                           {GODie::badSource, "a source lies outside of it, or has no size"},
                           {GODie::badOrOverlappingSource, "its sources do not fit on it side by side"},
                           {GODie::noMaterial, "it has no material"},
                           {GODie::tooManySources, "it has too many sources"}};
constexpr Problem cooler[] = {{GOTEC::thickCeramic, "its ceramic plates are too thick for its height"},
                              {GOTEC::wrongTemperatures, "the temperatures of its hot side are not in their order"},
                              {GOTEC::noCeramic, "its ceramic plates have no material"}};

// A table with the type of part it belongs to. It does not own the rows but points at them, so the
// tables must be constants that outlive it.
struct Kind {
  uint32_t type;
  const Problem* first;
  std::size_t count;
};
// The length comes from the array itself, so a row added to a table needs no change here.
template <std::size_t count>
constexpr Kind kind(uint32_t type, const Problem (&problems)[count]) {
  return {type, problems, count};
}
// A type that is missing here gets no texts: its codes come out as bare numbers. Several types may
// name the same table, as both cylinders and holed cuboids do. The order matters only for
// messages, where the first row with the number wins.
constexpr Kind kinds[] = {kind(TypeCode::cylinder, cylinder),
                          kind(TypeCode::holedCuboid, cylinder),
                          kind(TypeCode::heatSink, heatSink),
                          kind(TypeCode::board, board),
                          kind(TypeCode::slopingPlatePart, slopingPlate),
                          kind(TypeCode::enclosure, enclosure),
                          kind(TypeCode::blockWithHoles, blockWithHoles),
                          kind(TypeCode::fan, fan),
                          kind(TypeCode::recirculationDevice, device),
                          kind(TypeCode::coolingUnit, device),
                          kind(TypeCode::rack, device),
                          kind(TypeCode::supply, opening),
                          kind(TypeCode::extract, opening),
                          kind(TypeCode::fixedFlow, fixedFlow),
                          kind(TypeCode::networkPart, network),
                          kind(TypeCode::perforatedPlate, perforatedPlate),
                          kind(TypeCode::component, component),
                          kind(TypeCode::monitorArray, monitorArray),
                          kind(TypeCode::die, die),
                          kind(TypeCode::thermoElectricCooler, cooler)};

// Null for none that `fits`.
template <class Fits>
const Problem* findProblem(const Kind& kind, Fits fits) {
  // The end stands one past the last row and must not be read, so a search that fails is turned
  // into null for the callers.
  const Problem* const end = kind.first + kind.count;
  const Problem* const found = std::find_if(kind.first, end, fits);
  return found == end ? nullptr : found;
}

// The type is settled first, as the same code can mean different things in different classes. If
// the type or the code is unknown, the number itself is given, so that code 7 becomes "problem 7"
// and no problem is lost from the list.
std::string textOf(uint32_t type, uint32_t code) {
  const auto* const kind = std::ranges::find(kinds, type, &Kind::type);
  const Problem* const problem =
      kind == std::end(kinds) ? nullptr : findProblem(*kind, [code](const Problem& row) { return row.code == code; });
  return problem ? std::string(problem->text) : "problem " + std::to_string(code);
}

// A gap along one axis is enough to part two boxes, whatever the other axes do. Touching counts as
// apart too, within the tolerance of the comparison: 0 to 1 and 1 to 2 have no room in common. A
// flat box on the face of another is therefore apart from it, which `isOutside` has to allow for.
bool areApart(const ZYNDoubleBox& one, const ZYNDoubleBox& other) {
  for (std::size_t i = 0; i < 3; ++i) {
    if (atLeastNearly(one.lo[i], other.hi[i]) || atLeastNearly(other.lo[i], one.hi[i])) return true;
  }
  return false;
}

}  // namespace

std::string problemsOf(const GOGenericObject& part) {
  std::vector<std::string> texts;
  for (const uint32_t code : part.validate()) {
    std::string text = textOf(part.getTypeCode(), code);
    // Compared by text and not by code, as different codes can read the same. The order from
    // validation is kept.
    if (std::ranges::find(texts, text) == texts.end()) texts.push_back(std::move(text));
  }
  std::string all;
  // Two problems give "it has no length, it has no width"; none gives an empty text.
  for (const std::string& text : texts) all.append(all.empty() ? "" : ", ").append(text);
  return all;
}

// False for primitives and other objects that are not smart parts. An invalid part is not given up
// at once: it counts as impossible only if building it fails as well. As building is tried here,
// the object cannot be const, and a valid part is not built by this test.
bool cannotBeBuilt(PRJTransfObj& object) {
  auto* const part = dynamic_cast<GOGenericObject*>(&object);
  return part && !part->isValid() && !part->build();
}

// True only if nothing of the box lies inside: one that sticks out in part is not outside. A box
// that is not valid has no place to judge, so it is not outside either.
bool isOutside(const ZYNDoubleBox& box, const ZYNDoubleBox& domain) {
  if (!box.valid || domain.contains(box, true)) return false;
  ZYNDoubleBox inside = box;
  for (int i = 0; i < 3; ++i) {  // a plate may lie on a face of the domain, also where it ends outside
    const bool isOnFace = nearlyEqual(box.lo[i], domain.lo[i]) || nearlyEqual(box.hi[i], domain.hi[i]);
    // Such a plate would count as apart for touching the face alone. Along this axis it gets the
    // full width of the domain, so that only the other two decide. In a domain from 0 to 1, a
    // plate at z = 1 with x from 0.5 to 2 is not outside, but with x from 1.5 to 2 it is. A solid
    // box that begins at the face is not widened, and is outside.
    if (box.isFlatAlong(i) && isOnFace) inside.lo[i] = domain.lo[i], inside.hi[i] = domain.hi[i];
  }
  return areApart(inside, domain);
}

// Only a hole directly in a block with holes can be meant; for all else the answer is false. The
// hole's relative extent is held against the block's own position and size, so no global placement
// enters. A hole that merely touches a face of the block opens nothing either.
bool opensNothing(PRJTransfObj& object) {
  const auto* const block = dynamic_cast<GOBlockWithHoles*>(object.getParent());
  if (!block || object.getTypeCode() != TypeCode::hole) return false;
  const Vector3D& low = block->getBlockPosition();
  return areApart(object.getRelativeExtentBox(), ZYNDoubleBox::fromCorners(low, low + block->getBlockSize()));
}

std::vector<std::string> findImpossible(Project& project) {
  std::vector<std::string> sentences;
  // The lambda is handed to itself, since it has no name by which to call itself. Objects come
  // before their content, so the sentences follow the model from the top down.
  const auto look = [&](const auto& again, PRJTransfObj& object) -> void {
    // Ends the branch: what lies in a deactivated object is not looked at either.
    if (object.state.deactivated == 1) return;
    const std::string name = '"' + printable(object.getName()) + '"';
    // The content of a part that cannot be built is passed over, so one cause gives one sentence.
    // A hole that opens nothing does not end the walk.
    if (cannotBeBuilt(object)) return sentences.push_back(name + " cannot be built, and is not in the grid");
    if (opensNothing(object)) sentences.push_back(name + " lies outside its block, and opens nothing");
    for (PRJTransfObj* const child : allContentOf(object)) again(again, *child);
  };
  look(look, *project.geometricModel.getRootAssembly());
  return sentences;
}

// Warnings are numbered apart from the rest: number 1 is about a fan's hub as a warning, but about
// the pins of a heat sink otherwise. The type of the part is not asked for, so the number alone
// must tell the problem. An empty text means that there are no words for it.
std::string_view partMessageText(unsigned severity, unsigned number) {
  if (severity == ModelMessageSink::warning) {
    return number == 1 ? "its hub was as large as the fan, and has half of its diameter now" : "";
  }
  // Comes from no row of the tables, so it has to be answered before the search.
  if (number == 20) return "the profile has this time already";
  for (const Kind& kind : kinds) {
    const Problem* const problem = findProblem(kind, [number](const Problem& row) { return row.message == number; });
    // Rows without a message hold 0, so a search for 0 would find the first row of the cylinder.
    // The test for 0 keeps that from being taken for an answer.
    if (problem && number != 0) return problem->text;
  }
  return "";
}
