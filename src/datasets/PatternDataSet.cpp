/*
 * Holds a repetition along two directions, each with a pitch, a number of copies and an axis,
 * under one length unit. Assignment carries the settings over while each pitch stays tied to the
 * unit of its own set.
 */
#include "datasets/PatternDataSet.h"

namespace zyndata {

PatternDataSet::Pattern_Dir::Pattern_Dir(const UnitProxy* lengthUnit, std::string_view name, unsigned axisDirection)
    : pitch(0, "pitch", lengthUnit, atLeast(0)) {
  for (Property* const setting : std::initializer_list<Property*>{&pitch, &copies, &direction}) {
    setting->key.qualifier = name;
  }
  // One copy is the original alone, so a new direction repeats nothing until its count is raised.
  pitch.initValue(0);
  copies.initValue(1);
  direction.initValue(axisDirection);
}

PatternDataSet::Pattern_Dir& PatternDataSet::Pattern_Dir::operator=(const Pattern_Dir& other) {
  // Kept across the assignment, so that the pitch never points to the unit of another data set,
  // which may be destroyed first.
  const UnitProxy* const ownUnit = pitch.limits.unit;
  pitch = other.pitch;
  pitch.limits.unit = ownUnit;
  copies = other.copies;
  direction = other.direction;
  return *this;
}

PatternDataSet& PatternDataSet::operator=(const PatternDataSet& other) {
  lengthUnit = other.lengthUnit;
  first = other.first;
  second = other.second;
  return *this;
}

void PatternDataSet::getUsedProperties(std::vector<Property*>& used) {
  used.push_back(&lengthUnit);
  for (Pattern_Dir* const along : {&first, &second}) {
    // With counts of 3 and 1, the list gains the unit and the first direction's three settings;
    // the second adds nothing.
    if (along->copies.value > 1) used.insert(used.end(), {&along->pitch, &along->copies, &along->direction});
  }
}

void PatternDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, group_, first.pitch, first.copies, first.direction, second.pitch, second.copies, second.direction);
}

}  // namespace zyndata
