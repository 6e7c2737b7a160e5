/*
 * Translates the numeric codes with which parts report their problems into short English texts,
 * and lists the objects of a project that cannot be built or have no effect. Each table of rows
 * belongs to one or more types of part, and `kinds` links type to table. problemsOf() goes from a
 * part's type and codes to joined text, while partMessageText() searches the same tables by
 * message number, without knowing the type. findImpossible() walks the object tree from the root
 * assembly and asks cannotBeBuilt() and opensNothing() about what it meets. The latter shares its
 * test of two boxes with isOutside().
 */
#include "PartProblems.h"

#include <algorithm>
#include <iterator>

#include "ScriptRunner.h"
#include "base/ModelMessageSink.h"
#include "base/NearlyEqual.h"
#include "model/GeometrySearch.h"
#include "project/Project.h"
#include "smartparts/GOBlockWithHoles.h"

namespace {

// A row with two values leaves `message` at 0, so it can be found by its code but not by a message
// number.
struct Problem {
  // Unique within one table only: 1 is a negative number of facets for a cylinder, but a missing
  // width for a sloping plate. A code is therefore looked up together with the type.
  uint32_t code;  // as the class of the part numbers them
  // Refers to a string literal, so a view of it that partMessageText() hands out stays valid for
  // the whole run.
  std::string_view text;
  unsigned message = 0;  // which the part posts about it; 0: none
};

constexpr Problem cylinder[] = {{1, "the number of its facets is negative"},
                                {2, "it has no radius"},
                                {3, "it has no height"},
                                {4, "it would take too many solids"}};
// Code 0 is a real problem here, so 0 must not be taken for "no problem" when codes are looked up.
// The message numbers 1 to 5 are given in another order than the codes: code 3 posts 5, code 33
// posts 1.
constexpr Problem heatSink[] = {{0, "a size is impossible, or it has too many fins"},
                                {1, "its fins take more room than the base has"},
                                {2, "the bonded fins have no adhesive"},
                                {3, "the adhesive needs a conductivity above 0 that is the same everywhere", 5},
                                {14, "the fins are thicker at their tips than at the base"},
                                {16, "the grooves of the bonded fins are as deep as the base, or have no depth"},
                                {17, "the fins are thicker than the grooves for them"},
                                {20, "the low end fin is thicker at its tip than at the base"},
                                {26, "the high end fin is thicker at its tip than at the base"},
                                {30, "the bracket of the low end fin is thicker than the heat sink is high"},
                                {31, "the bracket of the high end fin is thicker than the heat sink is high"},
                                {32, "the pins of a row touch"},
                                {33, "a row with a gap in its middle needs 4 pins", 1},
                                {34, "a row with a gap in its middle needs an even number of pins", 2},
                                {35, "a row needs 2 pins"},
                                {36, "pins with a gap in their middle need 4 rows", 3},
                                {37, "pins with a gap in their middle need an even number of rows", 4},
                                {38, "the pins need 2 rows"},
                                {41, "the gap in the middle is as long as the base"},
                                {42, "the gap in the middle is as wide as the base"},
                                {43, "the setbacks leave nothing of the fins"}};
// Codes 22 and 23 share one text, which problemsOf() then names once. They share message 22 as
// well, and a search for it gives the same text whichever row it meets first.
constexpr Problem board[] = {{1, "a component on it cannot be built"},
                             {8, "it has no length"},
                             {9, "it has no width"},
                             {10, "the roughness of its top is negative"},
                             {11, "the roughness of its bottom is negative"},
                             {12, "the percentage is negative"},
                             {13, "the percentage is above 100"},
                             {14, "it has no thickness"},
                             {15, "it has no dielectric material"},
                             {16, "the dielectric needs a conductivity that is the same everywhere", 21},
                             {18, "it has no conductor material"},
                             {19, "the conductor needs a conductivity that is the same everywhere", 21},
                             {21, "its two materials have the same density, so its mass tells nothing", 23},
                             {22, "its mass does not lie between those of its two materials", 22},
                             {23, "its mass does not lie between those of its two materials", 22},
                             {24, "the conductor of its layers takes more room than the board has", 24},
                             {25, "it needs 1 to 32 layers"}};
// Code 4 has no row, so textOf() would give "problem 4" for it.
constexpr Problem slopingPlate[] = {{1, "it has no width"},
                                    {2, "it has no length"},
                                    {3, "it has no slope"},
                                    {5, "it has no thickness"},
                                    {6, "it would take too many solids"}};
// Each message number here is the code plus 5, so 1 to 14 post 6 to 19. They continue after the 1
// to 5 of the heat sink, because message numbers share one range over all tables.
constexpr Problem enclosure[] = {{1, "it has no size along x", 6},
                                 {2, "it has no size along y", 7},
                                 {3, "it has no size along z", 8},
                                 {4, "its walls have no thickness", 9},
                                 {5, "the low x wall has no thickness", 10},
                                 {6, "the high x wall has no thickness", 11},
                                 {7, "the low y wall has no thickness", 12},
                                 {8, "the high y wall has no thickness", 13},
                                 {9, "the low z wall has no thickness", 14},
                                 {10, "the high z wall has no thickness", 15},
                                 {11, "it has no walls", 16},
                                 {12, "its walls are too thick for its size along x", 17},
                                 {13, "its walls are too thick for its size along y", 18},
                                 {14, "its walls are too thick for its size along z", 19}};
constexpr Problem blockWithHoles[] = {
    {1, "it has no size along x"}, {2, "it has no size along y"}, {3, "it has no size along z"}};
// No row has a message number. The text about a hub that was made smaller is a warning, and stands
// in partMessageText() itself.
constexpr Problem fan[] = {{1, "it has no flow"},
                           {2, "it has no length"},
                           {3, "it has no width"},
                           {4, "the diameter of its hub is negative"},
                           {5, "it has no diameter"},
                           {6, "its hub is as large as the fan"},
                           {7, "it has no depth"},
                           {8, "its square hub is too large for the fan"},
                           {9, "the angle of its flow has to be from 10 to 90 degrees"},
                           {10, "its derating factor has to be above 0"},
                           {11, "its power is negative"}};
// Serves three types in `kinds`, so a change of its rows shows for the recirculation device, the
// cooling unit and the rack alike.
constexpr Problem device[] = {{1, "an opening has no size"}};
constexpr Problem opening[] = {{1, "it has no size"}};
constexpr Problem fixedFlow[] = {{1, "it has no flow"}, {2, "it has no length"}, {3, "it has no width"}};
constexpr Problem network[] = {{1, "its lower core is larger than its body"},
                               {2, "its upper core is as large as its body"},
                               {3, "leads at all sides do not fit below a raised core"},
                               {4, "leads at two sides do not fit below a raised core"},
                               {5, "its leads are higher than the layers beside them"},
                               {6, "its leads reach further along x than its body"},
                               {7, "its leads reach further along y than its body"},
                               {8, "its inner balls take as much area as its body"},
                               {9, "its outer balls take as much area as its body"},
                               {11, "the underfill needs a conductivity that is the same everywhere"},
                               {12, "its body has no size"}};
constexpr Problem perforatedPlate[] = {
    {2, "it has no length"}, {3, "it has no width"}, {4, "its holes take more room than the plate has"}};
constexpr Problem component[] = {{1, "the share of its heat that goes to the air has to be from 0 to 100 %"},
                                 {2, "its power is negative"},
                                 {3, "it has no length"},
                                 {4, "it has no width"},
                                 {5, "it has no height"},
                                 {6, "its resistance to the board is negative"},
                                 {7, "its resistance to the sides is negative"},
                                 {8, "its resistance to the top is negative"},
                                 {9, "there is none along x"},
                                 {10, "there is none along y"},
                                 {11, "its copies along x overlap"},
                                 {12, "its copies along y overlap"},
                                 {13, "it has no material"},
                                 {14, "there are too many of it"}};
constexpr Problem monitorArray[] = {{1, "it needs 2 points along x"},
                                    {2, "it needs 2 points along y"},
                                    {3, "it needs 2 points along z"},
                                    {4, "it has too many points"}};
constexpr Problem die[] = {{1, "it has no size along x"},
                           {2, "it has no size along y"},
                           {3, "it has no size along z"},
                           {4, "a source lies outside of it, or has no size"},
                           {5, "its sources do not fit on it side by side"},
                           {6, "it has no material"},
                           {7, "it has too many sources"}};
constexpr Problem cooler[] = {{1, "its ceramic plates are too thick for its height"},
                              {2, "the temperatures of its hot side are not in their order"},
                              {3, "its ceramic plates have no material"}};

// Pointer and count stand in for the array, since tables of different lengths are different types
// and could not share one member. It owns nothing: the tables are constants that last as long as
// the program.
struct Kind {
  uint32_t type;
  const Problem* first;
  std::size_t count;
};
// Takes the length from the type of the array, so a row added to a table is counted without a
// change elsewhere. A plain pointer would not compile here.
template <std::size_t count>
constexpr Kind kind(uint32_t type, const Problem (&problems)[count]) {
  return {type, problems, count};
}
// A type without an entry here gets "problem" and the number from textOf(), even if a table for it
// exists. The cylinder table stands here twice, which lets a search by message number pass it
// twice with the same result.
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
  const Problem* const end = kind.first + kind.count;
  // The first row that fits wins, so of two rows with the same code or message the later one would
  // stay hidden.
  const Problem* const found = std::find_if(kind.first, end, fits);
  return found == end ? nullptr : found;
}

// Looks for the table of the type, then for the row of the code. If either is missing, the number
// itself is shown: code 15 of a heat sink becomes "problem 15". The result is a string and not a
// view, because that fallback is put together here.
std::string textOf(uint32_t type, uint32_t code) {
  const auto* const kind = std::ranges::find(kinds, type, &Kind::type);
  // The end of `kinds` must not be dereferenced, so an unknown type is turned into null before
  // findProblem() is asked.
  const Problem* const problem =
      kind == std::end(kinds) ? nullptr : findProblem(*kind, [code](const Problem& row) { return row.code == code; });
  return problem ? std::string(problem->text) : "problem " + std::to_string(code);
}

// Two boxes are apart as soon as one axis separates them, however much they overlap along the
// other two. Touching counts as apart: 0 to 1 and 1 to 2 along x share a face but no volume. A
// flat box at 0.5 within 0 to 1 is not apart, as neither 0.5 reaches 1 nor 0 reaches 0.5.
bool areApart(const ZYNDoubleBox& one, const ZYNDoubleBox& other) {
  for (std::size_t i = 0; i < 3; ++i) {
    // Both directions are needed, since either box may be the lower one along this axis.
    if (atLeastNearly(one.lo[i], other.hi[i]) || atLeastNearly(other.lo[i], one.hi[i])) return true;
  }
  return false;
}

}  // namespace

// Gives the texts in the order in which validate() returns the codes, joined by commas, or an
// empty string if there are no codes. A board with the codes 14, 22 and 23 gives "it has no
// thickness, its mass does not lie between those of its two materials".
std::string problemsOf(const GOGenericObject& part) {
  std::vector<std::string> texts;
  for (const uint32_t code : part.validate()) {
    std::string text = textOf(part.getTypeCode(), code);
    // Compares texts and not codes, because different codes may read the same. The text is moved
    // away only after the search has used it.
    if (std::ranges::find(texts, text) == texts.end()) texts.push_back(std::move(text));
  }
  std::string all;
  // `all` is empty only before the first text, so the comma goes between texts. This relies on no
  // row having an empty text.
  for (const std::string& text : texts) all.append(all.empty() ? "" : ", ").append(text);
  return all;
}

// What is no GOGenericObject, such as a plain container, gives false. build() runs only for a part
// that is not valid yet, and its result decides; as this may change the part, the object is not
// const.
bool cannotBeBuilt(PRJTransfObj& object) {
  auto* const part = dynamic_cast<GOGenericObject*>(&object);
  return part && !part->isValid() && !part->build();
}

// A box that straddles the border, such as 0.5 to 1.5 against a domain of 0 to 1, is neither
// contained nor apart, and so is not outside. The test with contains() has to stay: a plate at 1
// touches the domain, and areApart() alone would call it outside. A box that is not valid gives
// false.
bool isOutside(const ZYNDoubleBox& box, const ZYNDoubleBox& domain) {
  return box.valid && !domain.contains(box, true) && areApart(box, domain);  // a plate may lie on a face of the domain
}

// Applies to a hole directly below a block with holes; for other objects, and for one without a
// parent, the cast or the type code ends it with false.
bool opensNothing(PRJTransfObj& object) {
  const auto* const block = dynamic_cast<GOBlockWithHoles*>(object.getParent());
  if (!block || object.getTypeCode() != TypeCode::hole) return false;
  const Vector3D& low = block->getBlockPosition();
  // The corner opposite `low` is found by adding the size. A hole that merely touches the block
  // counts as apart too: with a block from 0 to 0.1 along x, one from 0.1 to 0.2 opens nothing.
  return areApart(object.getRelativeExtentBox(), ZYNDoubleBox::fromCorners(low, low + block->getBlockSize()));
}

// Goes depth first, so the sentence about an object comes before those about its content.
std::vector<std::string> findImpossible(Project& project) {
  std::vector<std::string> sentences;
  // A lambda cannot name itself, so it is handed to itself as `again`. The return type has to be
  // written out, as the recursive call comes before it could be deduced.
  const auto look = [&](const auto& again, PRJTransfObj& object) -> void {
    // Leaves out the content of a deactivated object along with it, since the walk does not go
    // deeper from here.
    if (object.state.deactivated == 1) return;
    const std::string name = '"' + printable(object.getName()) + '"';
    // Returns at once, so nothing inside a part that cannot be built is reported on its own.
    if (cannotBeBuilt(object)) return sentences.push_back(name + " cannot be built, and is not in the grid");
    if (opensNothing(object)) sentences.push_back(name + " lies outside its block, and opens nothing");
    for (PRJTransfObj* const child : allContentOf(object)) again(again, *child);
  };
  look(look, *project.geometricModel.getRootAssembly());
  return sentences;
}

// Warnings are numbered apart from other severities: 1 is the hub of a fan as a warning, but the
// gap in a row of pins otherwise. A number without a text gives an empty view.
std::string_view partMessageText(unsigned severity, unsigned number) {
  if (severity == ModelMessageSink::warning) {
    return number == 1 ? "its hub was as large as the fan, and has half of its diameter now" : "";
  }
  // Belongs to no row of a table, so it is answered before the search. A new row must not take 20
  // as its message, for it would not be reached.
  if (number == 20) return "the profile has this time already";
  for (const Kind& kind : kinds) {
    const Problem* const problem = findProblem(kind, [number](const Problem& row) { return row.message == number; });
    // Rows without a message hold 0, so without this test number 0 would give the first cylinder
    // row, "the number of its facets is negative".
    if (problem && number != 0) return problem->text;
  }
  return "";
}
