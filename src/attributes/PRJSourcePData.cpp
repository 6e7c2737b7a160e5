// A source in the sheet.
#include <algorithm>
#include <span>
#include <utility>
#include <vector>

#include "attributes/ChartOwner.h"
#include "attributes/PRJSourceP.h"
#include "data/Exchange.h"
#include "datasets/SourceDataSet.h"

using zyndata::Access;
using zyndata::SourceDataSet;
using zyndata::SourceOptionGroup;
using zyndata::SourceProperty;
using zyndata::UnitEnum;
using Option = PRJSourceP::Option;
using Amount = SourceSettings::Amount;

namespace {

// Sets of variables, as the sheet counts them.
enum Variables : uint32_t {
  // Each constant is a set of bits, one for each place in the sheet: pressure is place 0, velocity
  // places 1 to 3, temperature place 4, species places 7 to 21 and potential place 22. Inside
  // members of PRJSourceP the same names mean the solver's variable numbers instead, because the
  // class constants hide these.
  pressure = 1,
  velocity = 7 << 1,
  temperature = 1 << 4,
  turbulentEnergy = 1 << 5,
  dissipation = 1 << 6,
  species = 0x7fff << 7,
  potential = 1 << 22
};
// Turns a solver variable into the set with its one bit: a variable at place 4 gives 16, which is
// `temperature`. Variable 0 gives the empty set, which matches no row of the tables below.
uint32_t setOf(uint32_t variable) { return variable == 0 ? 0 : 1u << SourceProperty::mapValue(variable); }

// The units that a new option starts with, by their slots in the unit settings of the project.
struct DefaultUnits {
  // A slot past the end of the unit settings, for an amount without a setting there;
  // makeDefaultOption answers such a slot with unit 0.
  static constexpr std::size_t none = 999;

  uint32_t variables;
  std::size_t perArea, perVolume, total, fixedValue, linearValue, linearCoefficient;
};
// The columns follow the members of DefaultUnits, where linearValue comes before
// linearCoefficient. For temperature, the total takes its unit from slot 5 and both fixedValue and
// linearValue from slot 4. The sets do not overlap, so at most one row fits a variable.
constexpr DefaultUnits defaultUnits[] = {{pressure, 15, 38, 14, 13, 13, 36},
                                         {velocity, 13, 39, 12, 10, 10, 14},
                                         {temperature, 6, 7, 5, 4, 4, 34},
                                         {turbulentEnergy, 6, 7, 5, 30, 30, 14},
                                         {dissipation, 40, 41, 33, 31, 31, 14},
                                         {species, 15, 38, 14, 44, 44, 14},
                                         {potential, 65, 66, 57, 51, 51, DefaultUnits::none}};

// Without a resolver the units come from default settings. A variable that no row covers keeps the
// units that SourceSettings starts with.
Option makeDefaultOption(uint32_t variable, const zyndata::AttributeResolver* resolver) {
  const UnitSettings units = resolver ? resolver->getUnitSettings() : UnitSettings{};
  const auto unit = [&](std::size_t slot) { return slot < units.size() ? units[slot] : 0; };
  Option option;
  SourceSettings& settings = option.settings;
  settings.variable = variable;
  for (const DefaultUnits& row : defaultUnits) {
    if ((row.variables & setOf(variable)) == 0) continue;
    settings.perArea.unit = unit(row.perArea);
    settings.perVolume.unit = unit(row.perVolume);
    settings.total.unit = unit(row.total);
    settings.fixedValue.unit = unit(row.fixedValue);
    settings.linearValue.unit = unit(row.linearValue);
    settings.linearCoefficient.unit = unit(row.linearCoefficient);
  }
  return option;
}

// Turns a member of the sheet into a plain function, so that unitRows can hold members of
// different types in one column. Each member has its own function, which lets exchangeUnits tell
// by comparing pointers whether two rows mean the same unit.
template <auto setting>
UnitEnum& unitOf(SourceDataSet& set) {
  return set.*setting;
}

// A unit that the sheet has for all variables: in which of them it is that of an amount, or of two.
struct UnitRow {
  UnitEnum& (*setting)(SourceDataSet&);
  uint32_t variables;
  Amount SourceSettings::*amount;
  Amount SourceSettings::*second = nullptr;

  bool isOf(uint32_t variable) const { return (variables & setOf(variable)) != 0; }
  void choose(Option& option, uint32_t unit) const {
    (option.settings.*amount).unit = unit;
    if (second) (option.settings.*second).unit = unit;
  }
};
using D = SourceDataSet;
using S = SourceSettings;
// Rows with the same sheet unit must stand next to each other, since exchangeUnits takes each run
// of them as one unit. Within a run the variable sets must not overlap, for only the first row
// that fits a variable is used. Thus massFlowrateUnit means the total for pressure, total and
// linear coefficient for species, and the coefficient alone for velocity.
constexpr UnitRow unitRows[] = {
    {unitOf<&D::temperatureUnit>, temperature, &S::fixedValue, &S::linearValue},
    {unitOf<&D::velocityUnit>, velocity, &S::fixedValue, &S::linearValue},
    {unitOf<&D::powerAreaUnit>, turbulentEnergy | temperature, &S::perArea},
    {unitOf<&D::massFlowratePerAreaUnit>, pressure | species, &S::perArea},
    {unitOf<&D::powerVolumeUnit>, turbulentEnergy | temperature, &S::perVolume},
    {unitOf<&D::massFlowratePerVolumeUnit>, pressure | species, &S::perVolume},
    {unitOf<&D::forceVolumeUnit>, velocity, &S::perVolume},
    {unitOf<&D::powerUnit>, turbulentEnergy | temperature, &S::total},
    {unitOf<&D::forceUnit>, velocity, &S::total},
    {unitOf<&D::massFlowrateUnit>, pressure, &S::total},
    {unitOf<&D::massFlowrateUnit>, species, &S::total, &S::linearCoefficient},
    {unitOf<&D::massFlowrateUnit>, velocity | turbulentEnergy | dissipation, &S::linearCoefficient},
    {unitOf<&D::htcaUnit>, temperature, &S::linearCoefficient},
    {unitOf<&D::pressureUnit>, pressure, &S::linearValue},
    {unitOf<&D::pressureUnit>, velocity, &S::perArea},
    {unitOf<&D::pressureCoefficientUnit>, pressure, &S::linearCoefficient},
    {unitOf<&D::specificEnergyUnit>, turbulentEnergy, &S::fixedValue, &S::linearValue},
    {unitOf<&D::specificPowerUnit>, dissipation, &S::fixedValue, &S::linearValue},
    {unitOf<&D::concentrationUnit>, species, &S::fixedValue, &S::linearValue},
    {unitOf<&D::powerDissipationUnit>, dissipation, &S::total},
    {unitOf<&D::powerDissipationAreaUnit>, dissipation, &S::perArea},
    {unitOf<&D::powerDissipationVolumeUnit>, dissipation, &S::perVolume},
    {unitOf<&D::voltageUnit>, potential, &S::fixedValue},
    {unitOf<&D::currentUnit>, potential, &S::total},
    {unitOf<&D::currentDensityUnit>, potential, &S::perArea},
    {unitOf<&D::currentPerVolumeUnit>, potential, &S::perVolume}};

// An option that a user makes shares the units that the sheet shows for other variables.
Option makeOption(uint32_t variable, SourceDataSet& set) {
  Option option = makeDefaultOption(variable, set.getAttributeResolver());
  for (const UnitRow& row : unitRows) {
    const UnitEnum& shown = row.setting(set);
    // The project's units are already in place, so a sheet unit without a value leaves them
    // standing.
    if (row.isOf(variable) && shown.hasValue()) row.choose(option, shown.value);
  }
  return option;
}

// A row against a field of one variable's option. Where there is none, the standard one stands in, and the row may make
// an option of it when the field is changed.
template <class Field>
auto optionRow(PRJSourceP& source, const Option& standard, bool mayMake, Field field) {
  // Looks the option up anew on each call, so a row sees what an earlier row has just made or
  // changed. Source and standard are held by reference and must outlive the exchange of the row.
  const auto present = [&source, &standard]() -> const Option& {
    const Option* const option = source.getOption(standard.settings.variable);
    return option ? *option : standard;
  };
  return Access{[=] { return field(present()); },
                [=, &source, &standard](const auto& next) {
                  // The change is made on a copy of the whole option and stored through setOption.
                  // For a new option this brings the units and other values of the standard one
                  // along with the changed field.
                  Option option = present();
                  const bool exists = source.getOption(standard.settings.variable) != nullptr;
                  // A missing option comes into being only if the row may make one and the value
                  // differs from the standard. An existing option takes the value in any case.
                  if (!exists && (!mayMake || field(option) == next)) return false;
                  field(option) = next;
                  source.setOption(option);
                  return true;
                }};
}

void exchangeOption(zyndata::Exchange& x, PRJSourceP& source, SourceOptionGroup& group, const Option& standard,
                    bool mayMake) {
  using G = SourceOptionGroup;
  constexpr struct {
    zyndata::Number G::*setting;
    Amount S::*amount;
  } amounts[] = {{&G::fixedValue, &S::fixedValue},  {&G::sourceArea, &S::perArea},
                 {&G::sourceVolume, &S::perVolume}, {&G::totalSource, &S::total},
                 {&G::value, &S::linearValue},      {&G::coefficient, &S::linearCoefficient}};
  const auto row = [&](auto field) { return optionRow(source, standard, mayMake, field); };
  // Comes first and may always make an option, whatever mayMake says. Once activation has made
  // one, the rows after it find it present and can store their values even for a variable that is
  // not on show.
  x(group.activate, optionRow(
                        source, standard, true, [](auto& o) -> auto& { return o.settings.active; }));
  x(group.option, row([](auto& o) -> auto& { return o.settings.sourceType; }));
  for (const auto& [setting, amount] : amounts) {
    x(group.*setting, row([amount = amount](auto& o) -> auto& { return (o.settings.*amount).value; }));
  }
  x(group.applyTransientToCoeff, row([](auto& o) -> auto& { return o.settings.applyTransientToCoefficient; }));
  x(group.transientAttribute, row([](auto& o) -> auto& { return o.transient; }));
}

// Variables share a unit. It is that of the one on show, else of the first that the source has, else the project's, and
// a new one goes to all of them. Undo gives it back with their options.
void exchangeUnit(zyndata::Exchange& x, PRJSourceP& source, SourceDataSet& set, std::span<const UnitRow> rows,
                  uint32_t shownVariable) {
  // Pairs each variable that uses this unit with its row, in the order of the sheet's places.
  std::vector<std::pair<uint32_t, const UnitRow*>> sharing;
  for (int place = 0; place < SourceDataSet::variableCount; ++place) {
    const uint32_t variable = SourceProperty::reverseMapValue(place);
    // A variable that no row of this run names does not use the unit and is left out.
    const auto row = std::ranges::find_if(rows, [&](const UnitRow& one) { return one.isOf(variable); });
    if (row != rows.end()) sharing.emplace_back(variable, &*row);
  }
  // False sorts before true, so having an option counts more than being on show. If temperature is
  // on show without an option and turbulentEnergy has one, their keys are (true, false) and
  // (false, true), and turbulentEnergy comes first. Equal keys keep the order of places.
  std::ranges::stable_sort(sharing, {}, [&](const auto& one) {
    return std::pair(!source.getOption(one.first), one.first != shownVariable);
  });
  // Needs at least one sharing variable, so every run in unitRows must name a variable that the
  // sheet has a place for.
  const auto [first, row] = sharing.front();
  const Option* const known = source.getOption(first);
  const Option option = known ? *known : makeDefaultOption(first, set.getAttributeResolver());
  UnitEnum& setting = row->setting(set);
  const uint32_t unit = (option.settings.*row->amount).unit;
  // A sheet with previous values does not set units here, because exchangePreviousUnits restores
  // them for each option. Otherwise a unit is taken if the leading variable has an option or is
  // the one on show.
  const bool mayTake = !set.holdsPrevious && (known || first == shownVariable);
  // A unit beyond the end of the sheet's list is shown as its first entry; the option itself keeps
  // its number.
  x(setting, Access{[&] { return unit < setting.getValueList().size() ? unit : 0; },
                    [&](uint32_t next) {
                      if (!mayTake || (!known && next == unit)) return false;
                      // Must come before the loop, which passes over variables without an option,
                      // so that the new option gets the new unit too.
                      if (!known) source.setOption(makeOption(first, set));
                      for (const auto& [variable, itsRow] : sharing) {
                        const Option* const present = source.getOption(variable);
                        if (!present) continue;
                        Option changed = *present;
                        itsRow->choose(changed, next);
                        source.setOption(changed);
                      }
                      return true;
                    }});
}

void exchangeUnits(zyndata::Exchange& x, PRJSourceP& source, SourceDataSet& set, uint32_t shownVariable) {
  for (auto row = std::begin(unitRows); row != std::end(unitRows);) {
    // Finds the end of the run of rows for one sheet unit. The span excludes `end`, which is where
    // the next run starts.
    const auto end =
        std::find_if(row, std::end(unitRows), [&](const auto& other) { return other.setting != row->setting; });
    exchangeUnit(x, source, set, {row, end}, shownVariable);
    row = end;
  }
}

void exchangePreviousUnits(zyndata::Exchange& x, PRJSourceP& source, SourceOptionGroup& group, const Option& standard) {
  // Reading and writing both go by this order, so entry 2 is the unit of the total in either
  // direction. It differs from the column order of defaultUnits.
  constexpr Amount S::*amounts[] = {&S::perVolume,  &S::perArea,           &S::total,
                                    &S::fixedValue, &S::linearCoefficient, &S::linearValue};
  const uint32_t variable = group.solverVariable;
  x(group.previousUnits, Access{[&] {
                                  zyndata::SourceUnits units;
                                  const Option* const option = source.getOption(variable);
                                  // Empty units record that the variable had no option, which
                                  // differs from an option whose units are all 0.
                                  if (!option) return units;
                                  units.emplace();
                                  for (std::size_t i = 0; i < units->size(); ++i) {
                                    (*units)[i] = (option->settings.*amounts[i]).unit;
                                  }
                                  return units;
                                },
                                [&](const zyndata::SourceUnits& units) {
                                  // Empty units mean that there was no option before, so undo
                                  // removes the one made since.
                                  if (!units) return source.removeOption(variable);
                                  const Option* const present = source.getOption(variable);
                                  Option option = present ? *present : standard;
                                  for (std::size_t i = 0; i < units->size(); ++i) {
                                    (option.settings.*amounts[i]).unit = (*units)[i];
                                  }
                                  source.setOption(option);
                                  return true;
                                }});
}

}  // namespace

// The order matters: options first, then the shared units, which reach only options that exist by
// then, and the previous units at the end. Any other data set goes straight to the base class.
void PRJSourceP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<SourceDataSet*>(&all)) {
    const zyndata::AttributeResolver* const resolver = set->getAttributeResolver();
    // The setter refuses every value, because applyDataSet has already read the choice from the
    // sheet and put it into shownVariable_.
    x(set->sourceType, Access{[this] { return SourceProperty::mapValue(shownVariable_); },
                              [](unsigned) { return false; }});  // taken before all others
    for (int row = 0; row < SourceDataSet::variableCount; ++row) {
      SourceOptionGroup* const group = set->getGroup(row);
      if (!group) continue;
      // A sheet with previous values may make options for any of its groups, so that undo can
      // bring back one that was removed. Otherwise only the variable on show may get one by a
      // changed value.
      const bool mayMake = set->holdsPrevious || group->solverVariable == shownVariable_;
      // The standard option is a temporary that lives until exchangeOption returns, and the rows
      // refer to it until then.
      exchangeOption(x, *this, *group, makeOption(group->solverVariable, *set), mayMake);
    }
    exchangeUnits(x, *this, *set, shownVariable_);
    x(set->powerCurve, curve_);
    for (int row = 0; row < SourceDataSet::variableCount; ++row) {  // last, for they can take the whole option away
      SourceOptionGroup* const group = set->getGroup(row);
      if (group) exchangePreviousUnits(x, *this, *group, makeDefaultOption(group->solverVariable, resolver));
    }
  }
  PRJProperty::exchange(x, all);
}

// The user's choice wins while the sheet offers it. Next comes the first active variable on offer,
// in the order of the map's keys, then temperature. Pressure is the last resort and is returned
// without asking whether it is offered.
uint32_t PRJSourceP::findShownVariable(const SourceDataSet& set) const {
  const auto isOffered = [&](uint32_t variable) { return set.sourceType.isVariableAvailable(variable); };
  if (shownVariable_ != 0 && isOffered(shownVariable_)) return shownVariable_;
  std::vector<uint32_t> active;
  collectVariables(active, true);
  const auto first = std::ranges::find_if(active, isOffered);
  return first != active.end() ? *first : isOffered(temperature) ? temperature : pressure;
}

void PRJSourceP::fillDataSet(zyndata::DataSet& all) {
  const uint32_t chosen = shownVariable_;
  if (auto* const set = dynamic_cast<SourceDataSet*>(&all)) {
    for (int row = 0; row < SourceDataSet::variableCount; ++row) {
      // exchange passes over places without a group, so each option needs its group before the
      // base class fills the sheet.
      if (getOption(SourceProperty::reverseMapValue(row))) set->getOrCreateGroup(row);
    }
    // Set for the time of the filling, because exchange reads shownVariable_ to tell the sheet
    // which variable is on show.
    shownVariable_ = findShownVariable(*set);
    setChartOwner(set->powerCurve, *this, set->getAttributeResolver(),
                  [](const PRJSourceP& source, zyndata::CurveDataSet& chart) { source.fillCurveDataSet(chart); });
  }
  PRJProperty::fillDataSet(all);
  shownVariable_ = chosen;  // to look at a source changes nothing
}

void PRJSourceP::showEach(const std::function<void()>& look) {
  std::vector<uint32_t> active;
  // The list is made before the first look, so the walk does not run over options_ itself.
  collectVariables(active, true);
  showEachOf(shownVariable_, active, look);
}

void PRJSourceP::fillCurveDataSet(zyndata::CurveDataSet& chart) const {
  const zyndata::GraphProperty& graph = chart.getGraphProperty();
  // The temperature axis takes the unit of the heat option's fixed value and the power axis that
  // of its total. Without a heat option both axes keep their units, and the points are loaded all
  // the same.
  if (const Option* const heat = getOption(temperature)) {
    if (UnitEnum* const unit = graph.getXAxisUnit()) unit->initValue(heat->settings.fixedValue.unit);
    if (UnitEnum* const unit = graph.getYAxisUnit()) unit->initValue(getTotalPowerUnit());
  }
  chart.load(curve_.points());
}

void PRJSourceP::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<SourceDataSet*>(&next);
  auto* const old = dynamic_cast<SourceDataSet*>(&previous);
  if (!now || !old) return PRJProperty::applyDataSet(next, previous, record);

  for (int row = 0; row < SourceDataSet::variableCount; ++row) {
    // The old sheet needs a group wherever the new one has one, since exchange skips places
    // without a group and their previous values would not be recorded.
    if (now->getGroup(row)) old->getOrCreateGroup(row);
  }
  // `former` is the stored choice, which may be 0, while `before` is the variable that the sheet
  // really showed. Both are needed, one to restore the member and the other for undo.
  const uint32_t former = shownVariable_, before = findShownVariable(*now);
  unsigned chosen = 0;
  const bool isChosen = now->sourceType.getModifiedValue(chosen);
  // Must be in place before the base class applies the changes, because exchange uses it to decide
  // which variable may get a new option.
  const uint32_t shown = shownVariable_ = isChosen ? SourceProperty::reverseMapValue(chosen) : before;
  PRJProperty::applyDataSet(next, previous, record);
  // exchange never reports a change of the variable on show, so the previous one is written into
  // the old sheet by hand.
  if (shown != before) old->sourceType.setStoredValue(SourceProperty::mapValue(before));
  // With the former choice back, findShownVariable tells what would be shown after the change
  // without a new choice, and the new one is stored only if it differs. If `former` is 0 and only
  // heat is active and offered, choosing temperature leaves 0, while choosing pressure stores
  // pressure.
  shownVariable_ = former;
  if (findShownVariable(*now) != shown) shownVariable_ = shown;
}
