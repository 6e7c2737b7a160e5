/*
 * Lays out the sheet of a sized part in a fixed order: its construction settings, then the groups
 * that a derived class adds, then the part common to all locations.
 */
#include "datasets/GenObjSizeDataSet.h"

namespace zyndata {

GenObjSizeDataSet::GenObjSizeDataSet(AttributeResolver* resolver, std::string_view tab)
    : LocationDataSet(resolver), constructionData("constructionData", tab) {}

void GenObjSizeDataSet::layOutConstruction(PropertySheet& sheet, std::initializer_list<Property*> settings) {
  layOutMembers(sheet, constructionData, settings);
  addSubGroups(sheet);
  LocationDataSet::fillPropertySheet(sheet);
}

void GenObjSizeDataSet::appendFindProperties(FindProperties& list) {
  // Ids 148 to 150 lie between ownSize at 147 and its unit at 151.
  static constexpr FindRow rows[] = {{"findSizeX0", 148, findIn<LengthUnit>},
                                     {"findSizeY0", 149, findIn<LengthUnit>},
                                     {"findSizeZ0", 150, findIn<LengthUnit>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
