/*
 * Lays out the construction of a sloping plate ahead of its location settings and shows its slope
 * in one of two forms. Which pair of numbers is visible follows from defineUsing alone; the other
 * pair is laid out too, but hidden.
 */
#include "datasets/SlopingBlockDataSet.h"

namespace zyndata {

SlopingBlockDataSet::SlopingBlockDataSet(AttributeResolver* resolver) : Cloned(resolver) {}
SlopingBlockDataSet::~SlopingBlockDataSet() = default;

void SlopingBlockDataSet::updateVisibility() {
  const bool bySides = defineUsing.isBySides();
  show(!bySides, lengthY0, angle);
  show(bySides, opposite, adjacent);
}

void SlopingBlockDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, modelingLevel, widthX0, defineUsing, lengthY0, angle, opposite, adjacent,
         thicknessZ0);
  LocationDataSet::fillPropertySheet(sheet);
}

void SlopingBlockDataSet::appendFindProperties(FindProperties& list) {
  // The ids are those of the settings in the class. 151 and 153 have no rows, because they are the
  // units that the lengths and the angle are given in.
  static constexpr FindRow rows[] = {{"modelingLevel", 147, find<SlopingBlockModelingLevelEnum>},
                                     {"widthX0", 148, findIn<LengthUnit>},
                                     {"defineUsing", 149, find<SlopingBlockDimensionEnum>},
                                     {"findlengthY0", 150, findIn<LengthUnit>},
                                     {"angle", 152, findIn<AngleUnit>},
                                     {"opposite", 154, findIn<LengthUnit>},
                                     {"adjacent", 155, findIn<LengthUnit>},
                                     {"thicknessZ0", 156, findIn<LengthUnit>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
