/*
 * Converts numbers between units by looking both up in a constant table, where a quantity is a row
 * and a unit is a position in that row. A unit enumeration turns its kind into a row through
 * `unitKinds`, then passes its chosen position and position 0, the base unit, to `convertUnits` as
 * the two ends of the conversion. Temperatures go through functions of their own, since their
 * scales have different zeros. Rows and units are found by position alone, so their order must
 * agree with `unitKinds` and with the indexes that callers hold.
 */
#include "data/Units.h"

#include <algorithm>
#include <iterator>

namespace zyndata {
namespace {

struct Unit {
  std::string_view name;
  // Converting to the base unit divides by this, so it must not be zero: 50 mm are 50 * 1 / 1000 =
  // 0.05 m.
  double factor;  // how many of it make one base unit
};
struct UnitCategory {
  std::string_view name;
  // TEMPERATUREL fills all ten places and has no empty name at its end, so a search must stop at
  // the size of the array too, as `findUnit` does.
  std::array<Unit, 10> units;  // an empty name ends the row
};

// A row's place is its category number, which `unitKinds` repeats, so a row inserted in the middle
// would shift the meaning of all later numbers. The factors of TEMPERATURE take no part in a
// conversion, but those of DELTAT do, because a difference has no zero to shift: 10 degC are 18
// degF as a difference and 50 degF as a temperature.
constexpr UnitCategory unitCategories[] = {
    {"LENGTH",
     {{{"m", 1},
       {"cm", 100},
       {"mm", 1000},
       {"micron", 1000000},
       {"in", 39.370078740157474},
       {"ft", 3.280839895013123},
       {"U", 22.49718785},
       {"mil", 39370.07874015747}}}},
    {"MASS", {{{"kg", 1}, {"g", 1000}, {"lbm", 2.2046229620740916}}}},
    {"TIME",
     {{{"s", 1},
       {"ms", 1000},
       {"min", 0.016666666666666666},
       {"hr", 0.0002777777777777778},
       {"day", 1.1574074074074073e-05},
       {"micro-s", 1000000},
       {"nano-s", 1000000000},
       {"pico-s", 1000000000000}}}},
    {"ANGLE", {{{"deg", 1}, {"rad", 0.017453292522222223}}}},
    {"TEMPERATURE", {{{"degC", 1}, {"degF", 1.8}, {"K", 1}, {"R", 1.8}}}},
    {"POWER",
     {{{"W", 1},
       {"Btu/hr", 3.4095199531840215},
       {"Btu/s", 0.0009470888758844504},
       {"Cal/s", 0.23866234528713468},
       {"(ft lbf)/s", 0.7375622512939719},
       {"mW", 1000},
       {"kW", 0.001}}}},
    {"POWERA", {{{"W/m^2", 1}, {"Btu/(hr ft^2)", 0.31675476859145335}, {"W/in^2", 0.0006451600000000002}}}},
    {"POWERV", {{{"W/m^3", 1}, {"Btu/(hr ft^3)", 0.09654685346667499}, {"mW/mm^3", 1e-06}}}},
    {"AREA", {{{"m^2", 1}, {"in^2", 1550.0031000061995}, {"ft^2", 10.76391041670972}, {"mm^2", 1000000}}}},
    {"VOLUME",
     {{{"m^3", 1},
       {"cm^3", 1000000},
       {"mm^3", 1000000000},
       {"in^3", 61023.744094732254},
       {"ft^3", 35.31466672148858}}}},
    {"VELOCITY",
     {{{"m/s", 1}, {"cm/s", 100}, {"ft/s", 3.280839895013123}, {"ft/min", 196.85039370078738}, {"km/hr", 3.6}}}},
    {"VOLRATE", {{{"m^3/s", 1}, {"m^3/hr", 3600}, {"l/s", 1000}, {"cfm", 2118.8800032893146}}}},
    {"FORCE", {{{"N", 1}, {"lbf", 0.22480897419440266}}}},
    {"PRESSURE",
     {{{"Pa", 1},
       {"in H2O", 0.00401474213311279},
       {"mm_Hg", 0.007500637554192106},
       {"in Hg", 0.0002952998016471232},
       {"Atm", 9.869232667160129e-06},
       {"psi", 0.00014503775779126088}}}},
    {"MDOT", {{{"kg/s", 1}, {"lb/s", 2.2046229620740916}}}},
    {"MDOTA", {{{"kg/(m^2s)", 1}, {"lb/(ft^2s)", 0.20481617523048787}}}},
    {"DVISC",
     {{{"N s/m^2", 1},
       {"Centipoise", 1000},
       {"gmf s/cm^2", 0.010197162129779282},
       {"lbf s/ft^2", 0.02088543712194156}}}},
    {"DENSITY",
     {{{"kg/m^3", 1}, {"gm/cm^3", 0.001}, {"lb/ft^3", 0.06242797021025271}, {"lb/in^3", 3.612729757537773e-05}}}},
    {"COND",
     {{{"W/(m K)", 1},
       {"Btu/(hr ft F)", 0.577345378739161},
       {"Cal/(s cm C)", 0.002386623452871347},
       {"Btu/(hr ft R)", 0.577345378739161}}}},
    {"HTC", {{{"W/(m^2 K)", 1}, {"Btu/(hr ft^2 F)", 0.17597487143969628}}}},
    {"CP", {{{"J/(kg K)", 1}, {"Cal/(gm C)", 0.00023866234528713469}, {"Btu/(lb F)", 0.00023866234528713466}}}},
    {"ENERGY",
     {{{"J", 1},
       {"kJ", 0.001},
       {"Cal", 0.23866234528713468},
       {"erg", 10000000},
       {"Therm", 9.470888758844504e-09},
       {"Btu", 0.0009470888758844504}}}},
    {"EXPAND", {{{"1/K", 1}, {"1/C", 1}, {"1/F", 0.5555555555555556}, {"1/R", 0.5555555555555556}}}},
    {"STEFAN", {{{"W/(m^2 K^4)", 1}, {"Btu/(hr ft^2 R^4)", 0.030174017736573435}}}},
    {"DIFF", {{{"m^2/s", 1}, {"in^2/s", 1550.0031000061995}}}},
    {"ANGVEL", {{{"rad/s", 1}, {"rpm", 9.549296584266841}}}},
    {"DKDT",
     {{{"W/(m K^2)", 1},
       {"Btu/(hr ft F^2)", 0.32074743263286726},
       {"Cal/(s cm C^2)", 0.002386623452871347},
       {"Btu/(hr ft R^2)", 0.32074743263286726}}}},
    {"DVISDT",
     {{{"(N s)/(m^2 K)", 1},
       {"Centipoise/C", 1000},
       {"(gmf s)/(cm^2 C)", 0.010197162129779282},
       {"(lbf s)/(ft^2 F)", 0.011603020623300868}}}},
    {"RESIST", {{{"K/W", 1}, {"(F hr)/Btu", 0.5279335580127777}, {"K/mW", 0.001}, {"mK/W", 1000}}}},
    {"ACCELERATION", {{{"m/s^2", 1}, {"ft/s^2", 3.280839895013123}}}},
    {"SPENERGY",
     {{{"J/kg", 1}, {"kJ/kg", 0.001}, {"Btu/lb", 0.0004295922215168424}, {"Cal/gm", 0.00023866234528713469}}}},
    {"SPDISP", {{{"W/kg", 1}, {"(ft lbf)/(lb s)", 0.3345525579576107}}}},
    {"RTIME",
     {{{"1/s", 1},
       {"1/ms", 0.001},
       {"1/min", 60},
       {"1/hr", 3600},
       {"1/day", 86400},
       {"1/micro-s", 1e-06},
       {"1/nano-s", 1e-09},
       {"1/pico-s", 1e-12}}}},
    {"POWERDISS", {{{"W/s", 1}, {"(ft lbf)/s^2", 0.7375622512939719}}}},
    {"HTCA", {{{"W/K", 1}, {"BTU/(hr F)", 1.8941777517689007}}}},
    {"RHTC", {{{"(K m^2)/W", 1}, {"(F ft^2 hr)/Btu", 5.682629524424365}, {"(C in^2)/W", 1550.0031000061995}}}},
    {"PCOEFF", {{{"m s", 1}, {"ft s", 3.280839895013123}}}},
    {"FORCEV", {{{"N/m^3", 1}, {"lbf/ft^3", 0.006365881234767789}}}},
    {"POWDISSA", {{{"W/(s m^2)", 1}, {"ft lbf/(s^2 ft^2)", 0.06852177533445394}}}},
    {"POWDISSV", {{{"W/(m^3 s)", 1}, {"ft lbf/(ft^3 s^2)", 0.020885437121941564}}}},
    {"MDOTV", {{{"kg/(m^3 s)", 1}, {"lb/(ft^3 s)", 0.06242797021025271}}}},
    {"DELTAT", {{{"degC", 1}, {"degF", 1.8}}}},
    {"RLENGTH",
     {{{"1/m", 1},
       {"1/cm", 0.01},
       {"1/mm", 0.001},
       {"1/micron", 1e-06},
       {"1/in", 0.025400000000000002},
       {"1/ft", 0.3048},
       {"1/U", 0.044450000003000374},
       {"1/mil", 2.5400000000000008e-05}}}},
    {"DIMENSIONLESS", {{{"Dimensionless", 1}}}},
    {"CONCENTRATION", {{{"kg/kg", 1}, {"lb/lb", 1}, {"ppm", 1000000}}}},
    {"PCOEFFVOL", {{{"s/m^2", 1}, {"s/ft^2", 0.09290304000000002}}}},
    {"PCOEFFAREA", {{{"s/m", 1}, {"s/ft", 0.3048}}}},
    {"TCOEFFVOL", {{{"W/(K m^3)", 1}, {"Btu/(hr F m^3)", 1.8941777517689007}}}},
    {"FREQUENCY", {{{"Hz", 1}, {"kHz", 0.001}, {"MHz", 1e-06}, {"GHz", 1e-09}}}},
    {"ECONDUCT", {{{"Siemens/m", 1}, {"mhos/m", 1}}}},
    {"MCONDUCT", {{{"ohms/m", 1}}}},
    {"VOLTAGE", {{{"V", 1}, {"mV", 1000}, {"KV", 0.001}}}},
    {"IMPEDANCE", {{{"Ohm", 1}, {"mOhm", 1000}, {"KOhm", 0.001}, {"MOhm", 1e-06}}}},
    {"INDUCTANCE", {{{"H", 1}, {"milliH", 1000}, {"microH", 1000000}, {"nanoH", 1000000000}}}},
    {"CAPACITANCE",
     {{{"F", 1}, {"milliF", 1000}, {"microF", 1000000}, {"nanoF", 1000000000}, {"picoF", 1000000000000}}}},
    {"EFIELD", {{{"V/m", 1}, {"mV/m", 1000}, {"KV/m", 0.001}}}},
    {"HFIELD", {{{"A/m", 1}}}},
    {"CURRENT", {{{"A", 1}, {"mA", 1000}}}},
    {"LENGTHTIME",
     {{{"m", 1},
       {"cm", 100},
       {"mm", 1000},
       {"micron", 1000000},
       {"in", 39.370078740157474},
       {"ps", 3335.6409519815206},
       {"ns", 3.3356409519815204},
       {"us", 0.0033356409519815205},
       {"ms", 3.3356409519815205e-06}}}},
    {"ELECRESISTIVITY", {{{"Ohm m", 1}, {"micro-Ohm cm", 100000000}}}},
    {"ELECRESISTIVITYCOEFF", {{{"OhmMetre/K", 1}, {"MicroOhmCMetre/K", 100000000}}}},
    {"THICKNESS", {{{"Oz", 1}, {"mm", 0.034}, {"micron", 34}, {"mil", 1.338582677165354}}}},
    {"THERMALCAPACITANCE", {{{"J/K", 1}, {"mJ/K", 1000}}}},
    {"TEMPERATUREL",
     {{{"degC/m", 1},
       {"degC/mm", 0.001},
       {"degC/in", 0.025400000000000002},
       {"degC/ft", 0.3048},
       {"degC/mil", 2.5400000000000008e-05},
       {"degF/m", 1.8},
       {"degF/mm", 0.0018},
       {"degF/in", 0.04572000000000001},
       {"degF/ft", 0.5486400000000001},
       {"degF/mil", 4.572000000000001e-05}}}},
    {"VOLRATEOVERPOWER",
     {{{"(m^3/s)/W", 1}, {"(m^3/s)/kW", 1000}, {"(l/s)/kW", 1000000}, {"cfm/kW", 2118880.0032893145}}}},
    {"SPECEXTCOEFF", {{{"m^2/kg", 1}, {"m^2/g", 0.001}}}},
    {"TIMESOLAR", {{{"hr", 1}, {"s", 3600}}}},
    {"CURRENTA",
     {{{"Amps/m^2", 1},
       {"Amps/cm^2", 0.0001},
       {"Amps/mm^2", 1e-06},
       {"milliAmps/mm^2", 0.001},
       {"milliAmps/mil^2", 6.451600000000003e-07}}}},
    {"CURRENTV", {{{"Amps/m^3", 1}, {"mAmps/m^3", 1000}}}},
    {"ELECRESAREA", {{{"Ohm m^2", 1}, {"Ohm cm^2", 10000}, {"Ohm mm^2", 1000000}, {"mOhm cm^2", 10000000}}}},
    {"ENDUNIT", {{{"ENDUNIT", 1}}}},
};

// `neverConverted` is the number of the last row. Adding a row before it means raising this
// constant, the 70 in `unitKinds` and the 71 that `getUnitCategory` answers for an unknown kind,
// which has to stay past the end of the table.
constexpr int temperatures = 4, neverConverted = 70;

// The symbols that a user can choose stand for the category's units one by one.
static_assert(std::size(unitCategories) == neverConverted + 1);
// Proves only that each symbol has some unit at its position, not that the two mean the same, so
// their order must be compared by hand. The reverse is allowed: RESIST has a fourth unit, mK/W,
// that `unitKinds` does not offer. Kinds without symbols pass, and a category beyond the table
// does not compile, because reading it is no constant expression.
static_assert(std::ranges::all_of(unitKinds, [](const UnitKind& kind) {
  for (std::size_t i = 0; i < kind.symbols.size(); ++i) {
    if (!kind.symbols[i].empty() && unitCategories[kind.category].units[i].name.empty()) return false;
  }
  return true;
}));

constexpr double zeroCelsius = 273.15;                // in K
// This is 491.67, the Rankine reading where Fahrenheit shows 32. Both scales have degrees of the
// same size, so going between them only shifts: 212 degF are 212 - 32 + 491.67 = 671.67 R.
constexpr double zeroCelsiusInR = zeroCelsius * 1.8;  // in degrees Rankine

// From the row's to the column's scale, in the order of the category.
constexpr double (*convertTemperature[4][4])(double) = {
    {
        [](double c) { return c; },
        [](double c) { return c * 1.8 + 32; },
        [](double c) { return c + zeroCelsius; },
        [](double c) { return (c + zeroCelsius) * 1.8; },
    },
    {
        [](double f) { return (f - 32) / 1.8; },
        [](double f) { return f; },
        [](double f) { return (f - 32) / 1.8 + zeroCelsius; },
        [](double f) { return f - 32 + zeroCelsiusInR; },
    },
    {
        [](double k) { return k - zeroCelsius; },
        [](double k) { return (k - zeroCelsius) * 1.8 + 32; },
        [](double k) { return k; },
        [](double k) { return k * 1.8; },
    },
    {
        [](double r) { return r / 1.8 - zeroCelsius; },
        [](double r) { return r + 32 - zeroCelsiusInR; },
        [](double r) { return r / 1.8; },
        [](double r) { return r; },
    },
};

// Answers null for a position without a unit, otherwise a pointer into the constant table, which
// stays valid for the whole run. The bounds are tested before the name is read. The test for
// negative numbers also catches a huge unsigned index that a caller has cast to int.
const Unit* findUnit(const UnitCategory& category, int index) {
  if (index < 0 || index >= static_cast<int>(category.units.size()) || category.units[index].name.empty()) {
    return nullptr;
  }
  return &category.units[index];
}

}  // namespace

// `value` is a copy, so a caller may pass the same variable as input and as `result`, as `fromSI`
// and `toSI` do. Each failure returns before `result` is written, which leaves such a variable
// with its old number.
int convertUnits(int category, int fromIndex, int toIndex, double value, double& result) {
  if (category < 0 || category >= static_cast<int>(std::size(unitCategories))) return 1;
  const Unit* from = findUnit(unitCategories[category], fromIndex);
  const Unit* to = findUnit(unitCategories[category], toIndex);
  if (!from || !to) return 3;
  // Tested after the units, so the last category answers 5 only for position 0 at both ends;
  // another position there has no unit and gives 3.
  if (category == neverConverted) return 5;
  // The factors lead through the base unit: 2 in to mm is 2 * 1000 / 39.37 = 50.8. The temperature
  // functions form a 4 by 4 table, and `findUnit` has already refused positions above 3, as that
  // row has four units. A fifth temperature unit would need a further row and column there.
  result = category == temperatures ? convertTemperature[fromIndex][toIndex](value) : value * to->factor / from->factor;
  return 0;
}

// `kind` indexes `unitKinds` without a test and must lie within it; `UnitOf` passes a constant.
// Empty symbols are left out, and as they stand only at the end of a kind, a place in the list
// remains the unit's position in its category: for angles, 0 is deg and 1 is rad.
ValueList makeUnitList(unsigned kind) {
  ValueList list;
  for (std::string_view symbol : unitKinds[kind].symbols) {
    if (!symbol.empty()) list.push_back({.name = std::string(symbol)});
  }
  return list;
}

// Defined here because `UnitEnum` is still incomplete where the header declares the proxy. The
// proxy keeps no unit of its own but asks the enumeration at each call, so a new choice takes
// effect at once for the numbers that point to it.
int UnitProxy::fromSI(double& value) const { return unit_.fromSI(value); }
int UnitProxy::toSI(double& value) const { return unit_.toSI(value); }

// The limit is the list shown to users, not the table row. Position 3 of a resistance, which
// `convertUnits` would accept, therefore becomes 0, because only three symbols are offered.
bool UnitEnum::initValue(unsigned index) { return EnumValue::initValue(index < getValueList().size() ? index : 0); }

// 71 is one past the last category, so a conversion with an unknown kind answers 1 and leaves the
// number alone.
int UnitEnum::getUnitCategory() const { return kind_ < std::size(unitKinds) ? unitKinds[kind_].category : 71; }

// When nothing matches, the search ends at the end of `unitKinds`, whose distance from the start
// is 58. ENERGY, category 21, is such a case. `getUnitCategory` in turn answers 71 for kind 58, so
// the miss carries through to `convertUnits`.
int UnitEnum::getUnitKindOfCategory(int category) {
  return static_cast<int>(std::ranges::find(unitKinds, category, &UnitKind::category) - std::begin(unitKinds));
}

// With K chosen, position 2, a held 25 becomes 25 + 273.15 = 298.15. On a code other than 0 the
// number is still in the base unit.
int UnitEnum::fromSI(double& number) const {
  return convertUnits(getUnitCategory(), 0, static_cast<int>(getUnitIndex()), number, number);
}

// The same call with the ends exchanged: with degF chosen, an entered 77 becomes (77 - 32) / 1.8 =
// 25.
int UnitEnum::toSI(double& number) const {
  return convertUnits(getUnitCategory(), static_cast<int>(getUnitIndex()), 0, number, number);
}

}  // namespace zyndata
