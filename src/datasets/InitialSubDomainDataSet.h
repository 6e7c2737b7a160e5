// The settings of a region in which the solver starts from values of its own.
#pragma once

#include <boost/container/static_vector.hpp>
#include <cstdint>
#include <vector>

#include "data/UndoValue.h"
#include "datasets/ConcentrationProperty.h"
#include "datasets/LocationDataSet.h"

namespace zyndata {

class InitialSubDomainDataSet : public Cloned<InitialSubDomainDataSet, LocationDataSet> {
 public:
  explicit InitialSubDomainDataSet(AttributeResolver* resolver);
  ~InitialSubDomainDataSet() override;

  PressureUnit pressureUnit{*this, 147};
  Number pressure{*this, 148, "pressure", pressureUnit};
  VelocityUnit velocityUnit{*this, 149};
  Number xVelocity{*this, 150, "xVelocity", velocityUnit};
  Number yVelocity{*this, 151, "yVelocity", velocityUnit};
  Number zVelocity{*this, 152, "zVelocity", velocityUnit};
  TemperatureUnit temperatureUnit{*this, 153};
  Number temperature{*this, 154, "temperature", temperatureUnit, atLeast(-273.15)};
  DynamicViscosityUnit dynamicViscosityUnit{*this, 155};
  Number turbVis{*this, 156, "turbVis", dynamicViscosityUnit};
  SpecificEnergyUnit specificEnergyUnit{*this, 157};
  Number kETurb{*this, 158, "kETurb", specificEnergyUnit};
  SpecificPowerUnit specificPowerUnit{*this, 159};
  Number dissTurb{*this, 160, "dissTurb", specificPowerUnit};
  DensityUnit densityUnit{*this, 161};
  Number density{*this, 162, "density", densityUnit};
  ConcentrationUnit concentrationUnit{*this, 163};
  boost::container::static_vector<Number, ConcentrationProperty::count> concentrations;  // by species, from id 164
  UndoValue<std::vector<uint32_t>> givenVariables{*this, 179, "givenVariables"};         // those with a value, by code

  Number* getConcentrationProperty(unsigned solverVariable);  // null for any other variable

  void updateVisibility() override;  // what the model solves, and the species in use
  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup initialValues_{"initialValues", "SubDomain", 2};
};

}  // namespace zyndata
