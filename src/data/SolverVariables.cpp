/*
 * Answers what is known of a field variable from one table of rows, which the compiler turns into
 * an array by id and three reverse indexes, by code, by category and by name. A question by code,
 * category or name first becomes an id, which then picks the entry with the answer. Id 0 stands
 * for "none" throughout: the reverse lookups return it for what they do not find, and `isValidId`
 * refuses it, so the getters by code in the header need no check between the two steps. All data
 * here is constant, so no call depends on an earlier one.
 */
#include "data/SolverVariables.h"

#include <algorithm>
#include <array>

namespace {

constexpr unsigned dimensionless = 43;

// The rows fill these members by position, so a change of their order here changes what the rows
// mean. Every row gives all six values, which leaves the defaults to the ids without a row.
struct FieldVariable {
  std::string_view name = "NoVariable";
  uint32_t code = 0;       // in the solver and its files
  uint32_t category = 0;   // of its auxiliary grid array
  // The default sets bits 1, 5, 7, 9 and 10, so of the four named bits only `initialValueBit` is
  // on.
  uint32_t flags = 0x6A2;  // the bits of `SolverVariables`, and some that nobody asks for
  uint32_t component = 0;  // 1 x, 2 y, 3 z
  uint32_t unitCategory = dimensionless;
};

// A new row needs an id of its own, since a second row with the same id would replace the first,
// and a code and category that no other row has, unless they are 0. Rows may stand in any order
// and ids may be skipped, as 105 and 106 are. The concentrations must keep consecutive ids,
// because species are counted by id and not by code.
constexpr struct {
  std::size_t id;
  FieldVariable variable;
} rows[] = {
    {1, {"Pressure", 1, 0, 0xE46, 0, 13}},
    {2, {"XVelocity", 2, 0, 0xE4E, 1, 10}},
    {3, {"YVelocity", 3, 0, 0xE4E, 2, 10}},
    {4, {"ZVelocity", 4, 0, 0xE4E, 3, 10}},
    {5, {"KETurb", 5, 0, 0xE4E, 0, 30}},
    {6, {"DissTurb", 6, 0, 0xE4E, 0, 31}},
    {7, {"Temperature", 7, 0, 0xE4E, 0, 4}},
    {8, {"Concentration1", 8, 0, 0x1E4E, 0, 44}},
    {9, {"Concentration2", 9, 0, 0x1E4E, 0, 44}},
    {10, {"Concentration3", 10, 0, 0x1E4E, 0, 44}},
    {11, {"Concentration4", 11, 0, 0x1E4E, 0, 44}},
    {12, {"Concentration5", 12, 0, 0x1E4E, 0, 44}},
    {13, {"Concentration6", 84, 0, 0x1E4E, 0, 44}},
    {14, {"Concentration7", 85, 0, 0x1E4E, 0, 44}},
    {15, {"Concentration8", 86, 0, 0x1E4E, 0, 44}},
    {16, {"Concentration9", 87, 0, 0x1E4E, 0, 44}},
    {17, {"Concentration10", 88, 0, 0x1E4E, 0, 44}},
    {18, {"Concentration11", 89, 0, 0x1E4E, 0, 44}},
    {19, {"Concentration12", 90, 0, 0x1E4E, 0, 44}},
    {20, {"Concentration13", 91, 0, 0x1E4E, 0, 44}},
    {21, {"Concentration14", 92, 0, 0x1E4E, 0, 44}},
    {22, {"Concentration15", 93, 0, 0x1E4E, 0, 44}},
    {23, {"MeanRadTemp", 28, 0, 0x242, 0, 4}},
    {24, {"Potential", 104, 0, 0xE46, 0, 51}},
    {25, {"Debug1", 0, 0, 0x2C2, 0, 43}},
    {26, {"PO1", 0, 0, 0x202, 0, 13}},
    {27, {"UO1", 0, 0, 0x202, 0, 10}},
    {28, {"VO1", 0, 0, 0x202, 0, 10}},
    {29, {"WO1", 0, 0, 0x202, 0, 10}},
    {30, {"KO", 0, 0, 0x202, 0, 30}},
    {31, {"EPSO", 0, 0, 0x202, 0, 31}},
    {32, {"HO1", 0, 0, 0x202, 0, 4}},
    {33, {"FO1", 0, 0, 0x202, 0, 43}},
    {34, {"FO2", 0, 0, 0x202, 0, 43}},
    {35, {"FO3", 0, 0, 0x202, 0, 43}},
    {36, {"FO4", 0, 0, 0x202, 0, 43}},
    {37, {"FO5", 0, 0, 0x202, 0, 43}},
    {38, {"FO6", 0, 0, 0x202, 0, 43}},
    {39, {"FO7", 0, 0, 0x202, 0, 43}},
    {40, {"FO8", 0, 0, 0x202, 0, 43}},
    {41, {"FO9", 0, 0, 0x202, 0, 43}},
    {42, {"FO10", 0, 0, 0x202, 0, 43}},
    {43, {"FO11", 0, 0, 0x202, 0, 43}},
    {44, {"FO12", 0, 0, 0x202, 0, 43}},
    {45, {"FO13", 0, 0, 0x202, 0, 43}},
    {46, {"FO14", 0, 0, 0x202, 0, 43}},
    {47, {"FO15", 0, 0, 0x202, 0, 43}},
    {48, {"DebugC", 0, 0, 0x2C2, 0, 43}},
    {49, {"DebugB", 0, 0, 0x2C2, 0, 43}},
    {50, {"DebugA", 0, 0, 0x2C2, 0, 43}},
    {51, {"Density", 13, 0, 0xE52, 0, 17}},
    {52, {"Viscosity", 14, 0, 0xE52, 0, 16}},
    {53, {"TurbVis", 15, 0, 0xE52, 0, 16}},
    {54, {"CellObject", 0, 11, 0x6A2, 0, 43}},
    {55, {"GridMapping", 0, 24, 0x202, 0, 43}},
    {56, {"FluidId", 0, 23, 0x6A2, 0, 43}},
    {57, {"Generation", 16, 0, 0xA52, 0, 33}},
    {58, {"FieldError", 17, 0, 0x242, 0, 43}},
    {59, {"ZNAD", 0, 0, 0x2C2, 0, 43}},
    {60, {"WALD", 0, 0, 0x2C2, 0, 43}},
    {61, {"WZAD", 0, 0, 0x2C2, 0, 43}},
    {62, {"TotalPressure", 30, 0, 0x2202, 0, 13}},
    {63, {"VR63", 0, 0, 0x202, 0, 43}},
    {64, {"XAreaFactor", 0, 1, 0x2A2, 1, 43}},
    {65, {"YAreaFactor", 0, 2, 0x2A2, 2, 43}},
    {66, {"ZAreaFactor", 0, 3, 0x2A2, 3, 43}},
    {67, {"DX", 0, 0, 0x202, 0, 43}},
    {68, {"DY", 0, 0, 0x202, 0, 43}},
    {69, {"DZ", 0, 0, 0x202, 0, 43}},
    {70, {"VolumeFactor", 0, 4, 0x2A2, 0, 43}},
    {71, {"VR71", 0, 0, 0x202, 0, 43}},
    {72, {"VR72", 0, 0, 0x202, 0, 43}},
    {73, {"VR73", 0, 0, 0x202, 0, 43}},
    {74, {"VR74", 0, 0, 0x202, 0, 43}},
    {75, {"VR75", 0, 0, 0x202, 0, 43}},
    {76, {"VR76", 0, 0, 0x202, 0, 43}},
    {77, {"Block", 18, 9, 0x6A2, 0, 43}},
    {78, {"VR78", 0, 0, 0x202, 0, 43}},
    {79, {"Tag", 0, 10, 0x6A2, 0, 43}},
    {80, {"XFaceObject", 0, 12, 0x6A2, 1, 43}},
    {81, {"YFaceObject", 0, 13, 0x6A2, 2, 43}},
    {82, {"ZFaceObject", 0, 14, 0x6A2, 3, 43}},
    {83, {"Speed", 19, 0, 0x242, 0, 10}},
    {84, {"VR84", 0, 0, 0x202, 0, 43}},
    {85, {"VR85", 0, 0, 0x202, 0, 43}},
    {86, {"VR86", 0, 0, 0x202, 0, 43}},
    {87, {"XMassFlux", 20, 0, 0x242, 1, 15}},
    {88, {"YMassFlux", 21, 0, 0x242, 2, 15}},
    {89, {"ZMassFlux", 22, 0, 0x242, 3, 15}},
    {90, {"XHeatFlux", 24, 0, 0x242, 1, 6}},
    {91, {"YHeatFlux", 25, 0, 0x242, 2, 6}},
    {92, {"ZHeatFlux", 26, 0, 0x242, 3, 6}},
    {93, {"VR93", 0, 0, 0x202, 0, 43}},
    {94, {"VR94", 0, 0, 0x202, 0, 43}},
    {95, {"MagMassFlux", 23, 0, 0x242, 0, 15}},
    {96, {"MagHeatFlux", 27, 0, 0x242, 0, 6}},
    {97, {"XArea", 0, 5, 0x2A2, 1, 8}},
    {98, {"YArea", 0, 6, 0x2A2, 2, 8}},
    {99, {"ZArea", 0, 7, 0x2A2, 3, 8}},
    {100, {"Volume", 0, 8, 0x2A2, 0, 9}},
    {101, {"Solar", 0, 15, 0x2A2, 0, 43}},
    {102, {"DeltaT", 74, 0, 0xE4E, 0, 41}},
    {103, {"SolarViz", 65, 0, 0x242, 0, 43}},
    {104, {"Tracer1", 75, 0, 0x242, 0, 44}},
    {107, {"XCurrent", 105, 0, 0x242, 1, 67}},
    {108, {"YCurrent", 106, 0, 0x242, 2, 67}},
    {109, {"ZCurrent", 107, 0, 0x242, 3, 67}},
    {110, {"MagCurrent", 108, 0, 0x242, 0, 67}},
    {111, {"JouleHeating", 109, 0, 0x242, 0, 7}},
    {112, {"ElecResistivity", 110, 0, 0x242, 0, 59}},
    {113, {"WetBulbTemperature", 132, 0, 0x2202, 0, 4}},
    {114, {"vonMisesStress", 64, 0, 0x342, 0, 13}},
    {115, {"FlowAngle", 29, 0, 0x2202, 0, 3}},
    {116, {"ComfortTemperature", 31, 0, 0x2202, 0, 4}},
    {117, {"DraftTemperature", 32, 0, 0x2202, 0, 41}},
    {118, {"PercentSaturation", 33, 0, 0x2202, 0, 43}},
    {119, {"PMV", 34, 0, 0x2202, 0, 43}},
    {120, {"PPD", 35, 0, 0x2202, 0, 43}},
    {121, {"TstarXhi", 0, 17, 0x6A2, 0, 4}},
    {122, {"TstarXlo", 0, 18, 0x6A2, 0, 4}},
    {123, {"TstarYhi", 0, 19, 0x6A2, 0, 4}},
    {124, {"TstarYlo", 0, 20, 0x6A2, 0, 4}},
    {125, {"TstarZhi", 0, 21, 0x6A2, 0, 4}},
    {126, {"TstarZlo", 0, 22, 0x6A2, 0, 4}},
    {127, {"MeltFraction", 111, 0, 0x6A2, 0, 43}},
    {129, {"VisibilityDistance", 83, 0, 0x242, 0, 0}},
    {130, {"PowerDensity", 82, 0, 0x242, 0, 7}},
    {131, {"LMA", 66, 0, 0x2202, 0, 2}},
    {132, {"LACI", 67, 0, 0x2202, 0, 43}},
    {138, {"ConcentrationError", 73, 0, 0x2202, 0, 43}},
    {146, {"PrinStress1", 52, 0, 0x342, 0, 13}},
    {147, {"PrinStress2", 53, 0, 0x342, 0, 13}},
    {148, {"PrinStress3", 54, 0, 0x342, 0, 13}},
    {149, {"XPrinStress1", 55, 0, 0x6A2, 0, 13}},
    {150, {"YPrinStress1", 56, 0, 0x6A2, 0, 13}},
    {151, {"ZPrinStress1", 57, 0, 0x6A2, 0, 13}},
    {152, {"XPrinStress2", 58, 0, 0x6A2, 0, 13}},
    {153, {"YPrinStress2", 59, 0, 0x6A2, 0, 13}},
    {154, {"ZPrinStress2", 60, 0, 0x6A2, 0, 13}},
    {155, {"XPrinStress3", 61, 0, 0x6A2, 0, 13}},
    {156, {"YPrinStress3", 62, 0, 0x6A2, 0, 13}},
    {157, {"ZPrinStress3", 63, 0, 0x6A2, 0, 13}},
    {158, {"XEField", 112, 0, 0x42, 1, 55}},
    {159, {"YEField", 113, 0, 0x42, 2, 55}},
    {160, {"ZEField", 114, 0, 0x42, 3, 55}},
    {161, {"EField", 115, 0, 0x42, 0, 55}},
    {162, {"XHField", 116, 0, 0x42, 1, 56}},
    {163, {"YHField", 117, 0, 0x42, 2, 56}},
    {164, {"ZHField", 118, 0, 0x42, 3, 56}},
    {165, {"HField", 119, 0, 0x42, 0, 56}},
    {166, {"XConductivity", 120, 0, 0x42, 0, 18}},
    {167, {"YConductivity", 121, 0, 0x42, 0, 18}},
    {168, {"ZConductivity", 122, 0, 0x42, 0, 18}},
    {169, {"FluidConductivity", 123, 0, 0x42, 0, 18}},
    {170, {"Voltage", 124, 0, 0x42, 0, 51}},
    {171, {"Current", 125, 0, 0x42, 0, 57}},
    {172, {"Power", 127, 0, 0x42, 0, 5}},
    {173, {"Energy", 128, 0, 0x42, 0, 21}},
    {174, {"Bn", 76, 0, 0xE4E, 0, 43}},
    {175, {"XGradT", 77, 0, 0x242, 1, 63}},
    {176, {"YGradT", 78, 0, 0x242, 2, 63}},
    {177, {"ZGradT", 79, 0, 0x242, 3, 63}},
    {178, {"MagGradT", 80, 0, 0x242, 0, 63}},
    {179, {"QXPowerMap", 0, 25, 0x6A2, 0, 5}},
    {180, {"QXLayerMaterialFraction", 0, 26, 0x6A2, 0, 43}},
    {181, {"Sc", 81, 0, 0xE4E, 0, 43}},
    {182, {"ViaInPlane", 0, 27, 0x6A2, 0, 5}},
    {183, {"ViaThruPlane", 0, 28, 0x6A2, 0, 43}},
    {184, {"QXViaMaterialFraction", 0, 29, 0x6A2, 0, 43}},
    {185, {"QXBackXCond", 0, 30, 0x6A2, 0, 43}},
    {186, {"QXBackYCond", 0, 31, 0x6A2, 0, 43}},
    {187, {"QXBackZCond", 0, 32, 0x6A2, 0, 43}},
    {188, {"QXBackDensity", 0, 33, 0x6A2, 0, 43}},
    {189, {"QXBackSpecHeat", 0, 34, 0x6A2, 0, 43}},
    {190, {"LAQI1", 68, 0, 0x2202, 0, 43}},
    {191, {"LAQI2", 69, 0, 0x2202, 0, 43}},
    {192, {"LAQI3", 70, 0, 0x2202, 0, 43}},
    {193, {"LAQI4", 71, 0, 0x2202, 0, 43}},
    {194, {"LAQI5", 72, 0, 0x2202, 0, 43}},
    {195, {"LAQI6", 94, 0, 0x2202, 0, 43}},
    {196, {"LAQI7", 95, 0, 0x2202, 0, 43}},
    {197, {"LAQI8", 96, 0, 0x2202, 0, 43}},
    {198, {"LAQI9", 97, 0, 0x2202, 0, 43}},
    {199, {"LAQI10", 98, 0, 0x2202, 0, 43}},
    {200, {"LAQI11", 99, 0, 0x2202, 0, 43}},
    {201, {"LAQI12", 100, 0, 0x2202, 0, 43}},
    {202, {"LAQI13", 101, 0, 0x2202, 0, 43}},
    {203, {"LAQI14", 102, 0, 0x2202, 0, 43}},
    {204, {"LAQI15", 103, 0, 0x2202, 0, 43}},
    {205, {"QXBackElecRes", 0, 35, 0x6A2, 0, 59}},
    {206, {"QXBackElecResRefT", 0, 36, 0x6A2, 0, 4}},
    {207, {"QXBackElecResCoeff", 0, 37, 0x6A2, 0, 60}},
    {208, {"QXViaDrilledFraction", 0, 38, 0x6A2, 0, 43}},
    {209, {"TemperatureSolid", 130, 0, 0xE4E, 0, 4}},
    {210, {"TemperatureFluid", 131, 0, 0xE4E, 0, 4}},
};

// The reverse indexes hold ids as `uint8_t`, so this cannot pass 255 without a wider type there.
constexpr int maxId = SolverVariables::getMaxId();

// By id. Those without a row belong to no variable.
constexpr auto variables = [] {
  // Slot 0 and the gaps keep the defaults. Id 105 is therefore valid and answers with the name
  // "NoVariable" and unit category 43, not with null and 71. A row with an id above 210 does not
  // compile, as it would index outside this array.
  std::array<FieldVariable, maxId + 1> all;
  for (const auto& [id, variable] : rows) all[id] = variable;
  return all;
}();

// The ids by a number that belongs to one variable each; 0 where it belongs to none.
template <std::size_t Size>
constexpr auto idsBy(uint32_t FieldVariable::*number) {
  std::array<uint8_t, Size> ids{};
  // Counts down from 210 to 0, so that the lowest id would win if two variables had the same
  // number. A number of `Size` or more stops the compilation here.
  for (std::size_t id = variables.size(); id-- > 0;) ids[variables[id].*number] = static_cast<uint8_t>(id);
  // The variables that lack this number all have 0 for it and share this slot, so it must not name
  // one of them.
  ids[0] = 0;
  return ids;
}
// The size is the highest code, 132 of WetBulbTemperature, plus one. Codes below it that no row
// uses, such as 126, stay 0.
constexpr auto idsByCode = idsBy<133>(&FieldVariable::code);
// The highest category is 38, of QXViaDrilledFraction.
constexpr auto idsByCategory = idsBy<39>(&FieldVariable::category);

// Holds only ids that have a row, so a search for the "NoVariable" of the gaps finds nothing.
constexpr auto idsByName = [] {
  std::array<uint8_t, std::size(rows)> ids{};
  for (std::size_t i = 0; i < ids.size(); ++i) ids[i] = static_cast<uint8_t>(rows[i].id);
  std::ranges::sort(ids, {}, [](uint8_t id) { return variables[id].name; });
  return ids;
}();

// A number past the end of the index belongs to no variable: code 132 gives id 113, while 133
// gives 0 without reading the array.
template <std::size_t Size>
int lookUp(const std::array<uint8_t, Size>& ids, uint32_t number) {
  return number < Size ? ids[number] : 0;
}

// Code 8 is Concentration1, whose id is 8 as well. The index of a species is the distance of its
// id from this one.
constexpr int firstConcentration = idsByCode[8];

}  // namespace

// `data()` gives a C string here because each name is a whole literal with its terminating zero. A
// name cut from a longer text would break this.
const char* SolverVariables::getNameById(int id) { return isValidId(id) ? variables[id].name.data() : nullptr; }
uint32_t SolverVariables::getCodeById(int id) { return isValidId(id) ? variables[id].code : 0; }
uint32_t SolverVariables::getCategoryById(int id) { return isValidId(id) ? variables[id].category : 0; }
uint32_t SolverVariables::getComponentById(int id) { return isValidId(id) ? variables[id].component : 0; }
// An invalid id cannot answer 0 as in the getters above, since 0 is a unit category in use, that
// of VisibilityDistance.
uint32_t SolverVariables::getUnitCategoryById(int id) {
  return isValidId(id) ? variables[id].unitCategory : noUnitCategory;
}
// For example, the flags 0x1E4E of Concentration1 include bit 12, and 0xE4E of Temperature do not.
bool SolverVariables::hasFlagById(int id, unsigned bit) {
  return isValidId(id) && (variables[id].flags & flagMask(bit)) != 0;
}

int SolverVariables::getId(uint32_t code) { return lookUp(idsByCode, code); }
int SolverVariables::getIdByCategory(uint32_t category) { return lookUp(idsByCategory, category); }
// The binary search relies on the order by which `idsByName` was sorted. Case counts: "Pressure"
// gives 1, "pressure" gives 0.
int SolverVariables::getIdByName(std::string_view name) {
  const auto nameOf = [](uint8_t id) { return variables[id].name; };
  const auto* const found = std::ranges::lower_bound(idsByName, name, {}, nameOf);
  // The search stops at the first name that is not less than the wanted one, which may be a
  // different name or the end. The end is ruled out first, as it cannot be read.
  return found != idsByName.end() && nameOf(*found) == name ? *found : 0;
}

// Goes by ids because the codes of the species have a gap: index 4 is id 12 with code 12, but
// index 5 is id 13 with code 84. Index 15 lands on id 23, MeanRadTemp, which lacks the
// concentration bit, and gives 0.
uint32_t SolverVariables::getConcentrationCode(uint32_t index) {
  // Keeps the cast and the sum below within `int`. An index that passes but leads beyond the last
  // id, as 205 does to 213, is refused by `hasFlagById`.
  if (index > static_cast<uint32_t>(maxId)) return 0;
  const int id = firstConcentration + static_cast<int>(index);
  return hasFlagById(id, concentrationBit) ? getCodeById(id) : 0;
}

// Reverses `getConcentrationCode`: code 93 is id 22 and gives 14. The flag is tested first, since
// an unknown code has id 0 and the negative difference would wrap around to a huge index.
uint32_t SolverVariables::getConcentrationIndex(uint32_t code) {
  return hasFlag(code, concentrationBit) ? static_cast<uint32_t>(getId(code) - firstConcentration) : 0;
}
