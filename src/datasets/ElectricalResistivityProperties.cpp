/*
 * Adds a resistivity, with its optional dependence on temperature, to the data set that owns it.
 * The constructor registers the settings with that owner and decides by product whether they
 * count. The owner then calls updateVisibility, which shows the temperature settings for a
 * non-zero choice and ties the two ends of the range to each other.
 */
#include "datasets/ElectricalResistivityProperties.h"

#include "data/AttributeResolver.h"

namespace zyndata {

ElectricalResistivityProperties::ElectricalResistivityProperties(DataSet& owner)
    : electricalResistivity(owner, 2223, "electricalResistivity", 0),
      resistanceUnit(owner, 2224),
      resistivity(owner, 2225, "resistivity", resistanceUnit, atLeast(0)),
      coefficientUnit(owner, 2226),
      resistivityCoeff(owner, 2227, "resistivityCoeff", coefficientUnit),
      temperatureUnit(owner, 2228),
      resistivityTref(owner, 2229, "resistivityTref", temperatureUnit, atLeast(-273.15)),
      resistivityTlow(owner, 2230, "resistivityTlow", temperatureUnit, atLeast(-273.15)),
      resistivityThigh(owner, 2231, "resistivityThigh", temperatureUnit, atLeast(-273.15)) {
  // Outside the main product the choice and its five numbers are marked invalid together; the
  // units are left as they are.
  const bool offered = productFacts(owner.getAttributeResolver()).mainProduct;
  electricalResistivity.setValid(offered);
  for (Number* const value : {&resistivity, &resistivityCoeff, &resistivityTref, &resistivityTlow, &resistivityThigh}) {
    value->setValid(offered);
  }
}

void ElectricalResistivityProperties::appendTo(LogicalGroup& group) {
  append(group, electricalResistivity, resistivity, resistivityCoeff, resistivityTref, resistivityTlow,
         resistivityThigh);
}

void ElectricalResistivityProperties::updateVisibility() {
  show(electricalResistivity.value != 0, resistivityCoeff, resistivityTref, resistivityTlow, resistivityThigh);
  // Each end limits the other, and equal ends are allowed. With 20 and 80 stored, the low end may
  // rise to 80 and the high end may fall to 20. To move the range above 80, the high end has to be
  // changed first.
  resistivityTlow.limits.setMaximum(resistivityThigh.value, LimitKind::inclusive,
                                    {"lowTemperatureHighTemperature", "first make resistivityThigh larger"});
  resistivityThigh.limits.setMinimum(resistivityTlow.value, LimitKind::inclusive,
                                     {"highTemperatureLowTemperature", "first make resistivityTlow smaller"});
}

void ElectricalResistivityProperties::appendFindProperties(FindProperties& list) {
  list.push_back(std::make_unique<CVEnum>(2223, "electricalResistivity", 0));
  static constexpr FindRow rows[] = {{"resistivity", 2225, findIn<ElectricalResistanceUnit>},
                                     {"findResistivityCoeff", 2227, findIn<ElectricalResistanceCoeffUnit>},
                                     {"findResistivityTref", 2229, findIn<TemperatureUnit>},
                                     {"resistivityTlow", 2230, findIn<TemperatureUnit>},
                                     {"resistivityThigh", 2231, findIn<TemperatureUnit>}};
  // The qualification is needed: inside this member its own name hides the function of the
  // namespace that takes the rows.
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
