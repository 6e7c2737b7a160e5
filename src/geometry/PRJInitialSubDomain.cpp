/*
 * Exchanges the initial values of a region with its data set and with records. `forEachValue`
 * pairs each setting with its variable code, so that exchanging values and choosing units walk the
 * same list. The values live in `initialValues`, which may hold only some of the variables; the
 * list of given codes decides which remain after an exchange.
 */
#include "geometry/PRJInitialSubDomain.h"

#include "data/AttributeResolver.h"
#include "data/Exchange.h"
#include "datasets/InitialSubDomainDataSet.h"
#include "records/RecordExchange.h"

using zyndata::InitialSubDomainDataSet;

namespace {

// Calls `row` with each setting of an initial value and the code of its variable.
template <class Row>
void forEachValue(InitialSubDomainDataSet& set, Row row) {
  constexpr struct {
    zyndata::Number InitialSubDomainDataSet::*setting;
    uint32_t variable;
  } values[] = {{&InitialSubDomainDataSet::xVelocity, 2},   {&InitialSubDomainDataSet::yVelocity, 3},
                {&InitialSubDomainDataSet::zVelocity, 4},   {&InitialSubDomainDataSet::pressure, 1},
                {&InitialSubDomainDataSet::temperature, 7}, {&InitialSubDomainDataSet::turbVis, 15},
                {&InitialSubDomainDataSet::kETurb, 5},      {&InitialSubDomainDataSet::dissTurb, 6},
                {&InitialSubDomainDataSet::density, 13}};
  for (const auto& [setting, variable] : values) row(set.*setting, variable);
  // Species have no fixed member, so their settings are looked up by code, and a code without a
  // setting is passed over.
  for (uint32_t species = 0; species < zyndata::ConcentrationProperty::count; ++species) {
    const uint32_t variable = zyndata::ConcentrationProperty::reverseMapValue(species);
    if (zyndata::Number* const setting = set.getConcentrationProperty(variable)) row(*setting, variable);
  }
}

}  // namespace

void PRJInitialSubDomain::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<InitialSubDomainDataSet*>(&all)) {
    forEachValue(*set, [&](zyndata::Number& setting, uint32_t variable) {
      x(setting, zyndata::Access{[&] {
                                   // Stays 0 when the list has no value for this variable.
                                   float value = 0;
                                   initialValues.getInitVarValue(variable, value);
                                   return value;
                                 },
                                 [&](float value) { initialValues.setInitVarValue(variable, value); }});
    });
    // Must follow the values: writing them can add entries for variables that were not given, and
    // `keepValuesOf` then drops these. In the other order they would remain.
    x(set->givenVariables, zyndata::Access{[this] {
                                             std::vector<uint32_t> codes;
                                             initialValues.collectVariableIds(codes);
                                             return codes;
                                           },
                                           [this](const std::vector<uint32_t>& codes) { keepValuesOf(codes); }});
  }
  Primitive::exchange(x, all);
}

void PRJInitialSubDomain::keepValuesOf(const std::vector<uint32_t>& variables) {
  // Builds a new list in the order of the codes. With values for 1 and 7 and the codes 7 and 2, it
  // keeps the record of 7, adds 2 with the value 0 and drops 1. No codes leave an empty list.
  PRJInitVarList kept;
  for (const uint32_t variable : variables) {
    InitVarRecord record;
    // The lookup answers with a record in either case; only a matching code shows that the
    // variable was found.
    const bool isThere = initialValues.getInitVarRecord(record, variable).variableId == variable;
    isThere ? kept.setInitVarRecord(record) : kept.setInitVarValue(variable, 0);
  }
  initialValues = std::move(kept);
}

void PRJInitialSubDomain::offerSettings(zyndata::LocationDataSet& set) const {
  Primitive::offerSettings(set);
  // These follow the base call, so whatever it offers of them is withdrawn.
  for (zyndata::Property* const setting : std::initializer_list<zyndata::Property*>{
           &set.deActivate, &set.hide, &set.collapse, &set.localizeGrid, &set.transparency}) {
    setting->setValid(false);
  }
}

void PRJInitialSubDomain::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<InitialSubDomainDataSet*>(&all)) {
    const zyndata::AttributeResolver* const resolver = set->getAttributeResolver();
    // Without a resolver the default units apply.
    const UnitSettings units = resolver ? resolver->getUnitSettings() : UnitSettings{};
    forEachValue(*set, [&](zyndata::Number& setting, uint32_t) {
      // Each setting walked here needs a unit in its limits, since it is used without a test. The
      // unit's category is the index into the unit settings.
      zyndata::UnitEnum& unit = setting.limits.unit->getUnit();
      unit.initValue(units.at(static_cast<std::size_t>(unit.getUnitCategory())));
    });
  }
  Primitive::fillDataSet(all);
}

void PRJInitialSubDomain::exchangeRecords(RecordExchange& x) { initialValues.exchangeRecords(x, "initialValues"); }
