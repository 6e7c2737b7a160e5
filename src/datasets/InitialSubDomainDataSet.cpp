/*
 * Holds the initial values of a region and shows those that the model solves for. The constructor
 * creates one concentration for each species, in the order of the table of variables.
 * getConcentrationProperty and updateVisibility rely on that order to get from a variable to its
 * setting and back.
 */
#include "datasets/InitialSubDomainDataSet.h"

#include <algorithm>

#include "datasets/VariableNames.h"

namespace zyndata {
namespace {

constexpr unsigned firstSpeciesKey = variableKey(8);  // they stand together in the table of variables

}  // namespace

InitialSubDomainDataSet::InitialSubDomainDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  // Ids run on from 164. As givenVariables has 179, there is room for 15 species, 164 to 178. The
  // limits 0 and 1 are those of a fraction.
  for (unsigned species = 0; species < ConcentrationProperty::count; ++species) {
    concentrations.emplace_back(*this, 164 + species, variableNames[firstSpeciesKey + species].name, concentrationUnit,
                                atLeast(0), atMost(1));
  }
  for (UnitEnum* const unit :
       std::initializer_list<UnitEnum*>{&pressureUnit, &velocityUnit, &temperatureUnit, &dynamicViscosityUnit,
                                        &specificEnergyUnit, &specificPowerUnit, &densityUnit, &concentrationUnit}) {
    unit->setForceChanged(true);
  }
}

InitialSubDomainDataSet::~InitialSubDomainDataSet() = default;

Number* InitialSubDomainDataSet::getConcentrationProperty(unsigned solverVariable) {
  // The check has to come before the subtraction: the keys are unsigned, so one below
  // firstSpeciesKey would wrap round to a huge index.
  return isConcentration(solverVariable) ? &concentrations[variableKey(solverVariable) - firstSpeciesKey] : nullptr;
}

void InitialSubDomainDataSet::updateVisibility() {
  constexpr unsigned flowOnly = 1, conductionOnly = 2;
  const ModelFacts model = modelFacts(getAttributeResolver());
  const bool flows = model.solutionType != conductionOnly;
  show(flows, pressure, xVelocity, yVelocity, zVelocity);
  // The turbulent viscosity needs only a flow that isn't laminar, while kETurb and dissTurb need a
  // model that solves for turbulence. A turbulent model without such equations therefore shows
  // turbVis alone.
  turbVis.setVisible(flows && !model.laminar);
  temperature.setVisible(model.solutionType != flowOnly);
  show(flows && model.solvesTurbulence, kETurb, dissTurb);
  density.setVisible(!model.concentrations.empty());
  for (unsigned species = 0; species < concentrations.size(); ++species) {
    // The model names its species by code, so the position is turned into a code through the
    // table. Species the model doesn't use stay hidden.
    concentrations[species].setVisible(
        std::ranges::count(model.concentrations, variableNames[firstSpeciesKey + species].code) != 0);
  }
}

void InitialSubDomainDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, initialValues_, pressure, xVelocity, yVelocity, zVelocity, temperature, kETurb, dissTurb);
  // The concentrations are a container, so they are appended one by one, between dissTurb and
  // density.
  for (Number& concentration : concentrations) append(initialValues_, concentration);
  append(initialValues_, density, turbVis);
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
