/*
 * Holds the sources of a part, with one group of settings per solved variable: pressure,
 * velocities, temperature, turbulence, species and potential. A table built at compile time gives
 * each variable its name, ids and units, and both the groups and the search list are made from it.
 * The constructor creates the groups that the product offers, and others are created when first
 * asked for. Visibility is worked out by hiding everything and then letting groups show what their
 * option needs. One power curve is shared by the whole data set and laid out with temperature.
 */
#include "datasets/SourceDataSet.h"

#include <algorithm>

#include "data/AttributeType.h"
#include "datasets/SpeciesFilter.h"

namespace zyndata {
namespace {

constexpr CurveSpec powerCurveSpec{.key = "powerTemperatureChart",
                                   .id = 147,
                                   .x = "temperature",
                                   .y = "power",
                                   .graphType = 5,
                                   .tag = 1,
                                   .limitsFollowPoints = false,
                                   .originWhenEmpty = true};

// The default kind of -1 matches no unit, so findUnit gives null for it and the number that would
// use it becomes invalid.
struct ValueUnit {  // and how a search list makes a number in it
  int kind = -1;
  decltype(FindRow::make) find = nullptr;
};
template <class Unit>
constexpr ValueUnit in{};
// Takes the kind out of the unit's type, so that the number on the sheet and its search row cannot
// end up with different units.
template <unsigned Kind>
constexpr ValueUnit in<UnitOf<Kind>>{static_cast<int>(Kind), findIn<UnitOf<Kind>>};
constexpr ValueUnit none;

// A variable owns ten ids in a row from firstId. For temperature, 151 is the switch, 152 the
// option, 156 the total source and 160 the transient attribute.
struct SourceVariable {
  std::string_view name;
  unsigned firstId;
  std::array<ValueUnit, 6> units;  // fixedValue, sourceArea, sourceVolume, totalSource, value, coefficient
};

// Places in the table below, which the order of its rows has to match. Species take 7 to 21, so
// there is room for 15 of them.
constexpr int temperature = 4, firstSpecies = 7, potential = 22;

constexpr std::array<SourceVariable, SourceDataSet::variableCount> makeVariables() {
  constexpr std::array ofVelocity = {in<VelocityUnit>, in<PressureUnit>, in<ForceVolumeUnit>,
                                     in<ForceUnit>,    in<VelocityUnit>, in<MassFlowrateUnit>};
  std::array<SourceVariable, SourceDataSet::variableCount> all{{
      {"pressure",
       191,
       {none, in<MassFlowratePerAreaUnit>, in<MassFlowratePerVolumeUnit>, in<MassFlowrateUnit>, in<PressureUnit>,
        in<PressureCoefficientUnit>}},
      {"xVelocity", 161, ofVelocity},
      {"yVelocity", 171, ofVelocity},
      {"zVelocity", 181, ofVelocity},
      {"temperature",
       151,
       {in<TemperatureUnit>, in<PowerAreaUnit>, in<PowerVolumeUnit>, in<PowerUnit>, in<TemperatureUnit>,
        in<HeatXFerCoeffTimesAreaUnit>}},
      {"kETurb",
       211,
       {in<SpecificEnergyUnit>, in<PowerAreaUnit>, in<PowerVolumeUnit>, in<PowerUnit>, in<SpecificEnergyUnit>,
        in<MassFlowrateUnit>}},
      {"dissTurb",
       221,
       {in<SpecificPowerUnit>, in<PowerDissipationAreaUnit>, in<PowerDissipationVolumeUnit>, in<PowerDissipationUnit>,
        in<SpecificPowerUnit>, in<MassFlowrateUnit>}},
  }};
  // Species 0 gets the ids from 231, species 1 those from 241. A sixteenth name would land on
  // place 22 and be overwritten by the potential afterwards.
  for (unsigned species = 0; species < speciesNames.size(); ++species) {
    all[firstSpecies + species] = {speciesNames[species],
                                   231 + 10 * species,
                                   {in<ConcentrationUnit>, in<MassFlowratePerAreaUnit>, in<MassFlowratePerVolumeUnit>,
                                    in<MassFlowrateUnit>, in<ConcentrationUnit>, in<MassFlowrateUnit>}};
  }
  // Without units for value and coefficient, the potential has no linear source.
  all[potential] = {"potential",
                    201,
                    {in<VoltageUnit>, in<CurrentDensityUnit>, in<CurrentPerVolumeUnit>, in<CurrentUnit>, none, none}};
  return all;
}
// As a constant expression this also checks the indices: a place outside the array stops the
// build.
constexpr auto variables = makeVariables();

constexpr bool isSpecies(int variable) { return variable >= firstSpecies && variable < potential; }

}  // namespace

SourceOptionGroup::SourceOptionGroup(DataSet& owner, unsigned firstId, std::string_view name, unsigned solverVariable,
                                     const Units& units)
    : solverVariable(solverVariable),
      activate(owner, firstId, "activate"),
      option(owner, firstId + 1, "option"),
      fixedValue(owner, firstId + 2, "fixedValue", units[0]),
      sourceArea(owner, firstId + 3, "sourceArea", units[1]),
      sourceVolume(owner, firstId + 4, "sourceVolume", units[2]),
      totalSource(owner, firstId + 5, "totalSource", units[3]),
      value(owner, firstId + 6, "value", units[4]),
      coefficient(owner, firstId + 7, "coefficient", units[5]),
      applyTransientToCoeff(owner, firstId + 8, "applyTransientToCoeff"),
      transientAttribute(owner, firstId + 9, "transientAttribute", AttributeType::transient) {
  option.setSourceVariable(solverVariable);
  // A number without a unit is one that the variable does not have, such as the fixed value of
  // pressure. It is kept as a member but marked invalid.
  for (Number* const number : {&fixedValue, &sourceArea, &sourceVolume, &totalSource, &value, &coefficient}) {
    number->setValid(number->limits.unit != nullptr);
    // The groups use the same key names, so the qualifier is what tells the total source of
    // temperature from that of xVelocity.
    number->key.qualifier = name;
  }
  for (Property* const setting :
       std::initializer_list<Property*>{&activate, &option, &applyTransientToCoeff, &transientAttribute}) {
    setting->key.qualifier = name;
  }
}

void SourceOptionGroup::appendTo(LogicalGroup& group, CurveDataSet& powerCurve) {
  append(group, activate, option, fixedValue, sourceArea, sourceVolume, totalSource, value, coefficient,
         applyTransientToCoeff);
  // The group keeps the solver's number of its variable and not its place in the table, so the
  // place has to be mapped before the two are compared.
  if (solverVariable == SourceProperty::reverseMapValue(temperature)) powerCurve.addToGroup(group);
  append(group, transientAttribute);
}

void SourceOptionGroup::hideAll() {
  show(false, activate, option, fixedValue, sourceArea, sourceVolume, totalSource, value, coefficient,
       applyTransientToCoeff, transientAttribute);
}

// Only shows what is needed and relies on hideAllGroups having run before. An active group whose
// option is not offered stays hidden altogether, its switch included; an inactive one shows just
// the switch.
void SourceOptionGroup::updateVisibility(CurveDataSet& powerCurve) {
  const unsigned form = option.value;
  if (activate.value && !option.offers(form)) return;
  activate.setVisible(true);
  if (!activate.value) return;
  show(true, option, transientAttribute);
  sourceVolume.setVisible(form == SourceOptionEnum::sourceVolume);
  sourceArea.setVisible(form == SourceOptionEnum::sourceArea);
  totalSource.setVisible(form == SourceOptionEnum::totalSource);
  show(form == SourceOptionEnum::linearSource, value, coefficient, applyTransientToCoeff);
  fixedValue.setVisible(form == SourceOptionEnum::fixedValue);
  // The curve is only ever turned on here. Setting it to false for other forms would let a group
  // handled after temperature, such as kETurb, hide it again.
  if (form == SourceOptionEnum::nonLinearSource) powerCurve.show(true);
}

SourceDataSet::SourceDataSet(AttributeResolver* resolver)
    : Cloned("Source", resolver), powerCurve(powerCurveSpec, temperatureUnit, powerUnit, resolver) {
  // The curve is not built with this data set as its owner, so its graph property has to be added
  // by hand.
  addProperty(powerCurve.getGraphProperty());
  sourceType.isOfView = true;  // of several variables with a source
  createAllGroups();
}

SourceDataSet::~SourceDataSet() = default;

// Gives null for a kind that is not in the list. A unit newly used in the table must therefore be
// added here too, or its numbers become invalid.
const UnitProxy* SourceDataSet::findUnit(int kind) const {
  for (const UnitEnum* const unit : std::initializer_list<const UnitEnum*>{&temperatureUnit,
                                                                           &pressureUnit,
                                                                           &powerAreaUnit,
                                                                           &powerUnit,
                                                                           &powerVolumeUnit,
                                                                           &forceUnit,
                                                                           &forceVolumeUnit,
                                                                           &massFlowrateUnit,
                                                                           &massFlowratePerAreaUnit,
                                                                           &massFlowratePerVolumeUnit,
                                                                           &htcaUnit,
                                                                           &pressureCoefficientUnit,
                                                                           &velocityUnit,
                                                                           &specificEnergyUnit,
                                                                           &specificPowerUnit,
                                                                           &concentrationUnit,
                                                                           &powerDissipationUnit,
                                                                           &powerDissipationAreaUnit,
                                                                           &powerDissipationVolumeUnit,
                                                                           &voltageUnit,
                                                                           &currentUnit,
                                                                           &currentDensityUnit,
                                                                           &currentPerVolumeUnit}) {
    if (static_cast<int>(unit->getUnitKind()) == kind) return *unit;
  }
  return nullptr;
}

// Null means either a place outside the table or a group that has not been created, such as a
// species that the product does not offer.
SourceOptionGroup* SourceDataSet::getGroup(int variable) const {
  return variable >= 0 && variable < variableCount ? groups_[variable].get() : nullptr;
}

// Creates a group at most once, so pointers to it stay good on later calls. It does not ask
// whether the product offers the variable; createAllGroups does that.
SourceOptionGroup* SourceDataSet::getOrCreateGroup(int variable) {
  if (variable < 0 || variable >= variableCount) return nullptr;
  std::unique_ptr<SourceOptionGroup>& group = groups_[variable];
  if (group) return group.get();
  const SourceVariable& row = variables[variable];
  SourceOptionGroup::Units units;
  std::ranges::transform(row.units, units.begin(), [this](const ValueUnit& unit) { return findUnit(unit.kind); });
  group = std::make_unique<SourceOptionGroup>(*this, row.firstId, row.name, SourceProperty::reverseMapValue(variable),
                                              units);
  // Temperatures stop at absolute zero in degrees Celsius, and species are fractions from 0 to 1.
  // The source amounts get no such limits here.
  for (Number* const amount : {&group->fixedValue, &group->value}) {  // of the variable itself
    if (variable == temperature) amount->limits.setMinimum(-273.15, LimitKind::inclusive);
    if (!isSpecies(variable)) continue;
    amount->limits.setMinimum(0, LimitKind::inclusive);
    amount->limits.setMaximum(1, LimitKind::inclusive);
  }
  return group.get();
}

void SourceDataSet::createAllGroups() {
  const bool offersSpecies = productFacts(getAttributeResolver()).offersConcentrations;
  for (int variable = 0; variable < variableCount; ++variable) {
    if (offersSpecies || !isSpecies(variable)) getOrCreateGroup(variable);
  }
}

void SourceDataSet::fillPropertySheet(PropertySheet& sheet) {
  AttributeDataSet::fillPropertySheet(sheet);
  append(attributeData, sourceType);
  for (const auto& group : groups_) {
    if (group) group->appendTo(attributeData, powerCurve);
  }
}

void SourceDataSet::hideAllGroups() {
  for (const auto& group : groups_) {
    if (group) group->hideAll();
  }
  powerCurve.show(false);
}

void SourceDataSet::updateVisibility() {
  hideAllGroups();
  if (!getModeFlag()) {
    // The code of sourceType is used as a place in the table. It has to lie within it, as the
    // pointer is not checked.
    getOrCreateGroup(static_cast<int>(sourceType.getCurrentCode()))->updateVisibility(powerCurve);
    return;
  }
  for (const auto& group : groups_) {
    if (group) group->updateVisibility(powerCurve);
  }
}

// The total heat source is merged separately, and the returned agreement is that of the base class
// alone.
bool SourceDataSet::merge(const DataSet& other) {
  const bool agree = AttributeDataSet::merge(other);
  mergeShared(getOrCreateGroup(temperature)->totalSource, other);
  return agree;
}

// Reaches only the total heat source; power given per area, per volume or by the curve keeps its
// value.
void SourceDataSet::scalePower(double factor) { scaleShared(getOrCreateGroup(temperature)->totalSource, factor); }

// Builds rows from the table without needing a data set. The ids in keys are offsets that the
// variable's firstId is added to, so the total source of temperature is 151 + 5 = 156.
void SourceDataSet::appendFindProperties(FindProperties& list, const AttributeResolver* resolver) {
  static constexpr unsigned firstNumber = 2, linearSwitch = 8;  // as the ids of a group count
  static constexpr FindRow keys[] = {{"sourceVolume", 4, nullptr},
                                     {"sourceArea", 3, nullptr},
                                     {"totalSource", 5, nullptr},
                                     {"linearSourceValue", 6, nullptr},
                                     {"linearSourceCoefficient", 7, nullptr},
                                     {"linearSourceApplyTransientToCoeff", linearSwitch, find<Switch>},
                                     {"fixedValue", 2, nullptr}};
  const auto appendVariable = [&](const SourceVariable& variable) {
    std::vector<FindRow> rows{{"activate", 0, find<Switch>}};
    for (FindRow row : keys) {
      // Offset 5 gives units[3], the total source. The linear switch has no unit of its own and
      // borrows slot 4, that of value, so it is left out where there is no linear source.
      const auto inUnit = variable.units[row.id == linearSwitch ? 4 : row.id - firstNumber].find;
      if (!inUnit) continue;
      if (!row.make) row.make = inUnit;
      rows.push_back(row);
    }
    zyndata::appendFindProperties(list, rows, variable.firstId, variable.name);
  };
  // The potential comes after the species in the table but is listed before them, so that the
  // species can be dropped by the early return.
  std::for_each_n(variables.begin(), firstSpecies, appendVariable);
  appendVariable(variables[potential]);
  if (!productFacts(resolver).offersConcentrations) return;
  std::for_each(variables.begin() + firstSpecies, variables.begin() + potential, appendVariable);
}

}  // namespace zyndata
