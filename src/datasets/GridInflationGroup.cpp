/*
 * Builds the settings for one side's inflation, shows those that apply, and lists the same
 * settings for a search by property. The constructor and appendFindProperties number them by the
 * same offsets from firstId, so the two have to change together. updateVisibility reads the
 * choices and the width in use to decide which of the other settings are on show.
 */
#include "datasets/GridInflationGroup.h"

#include "data/Units.h"

namespace zyndata {

// Takes six ids in a row from firstId. GridConstraintDataSet passes 2185 and 2191, so the low side
// has 2185 to 2190 and the high side starts right after it.
GridInflationGroup::GridInflationGroup(DataSet& owner, unsigned firstId, std::string_view key, const UnitProxy* length)
    : splitter(key),
      inflation(owner, firstId),
      percentSize(owner, firstId + 1, "percentSize", atLeast(0)),
      size(owner, firstId + 2, "size", length, atLeast(0)),
      minNoMaxSize(owner, firstId + 3),
      minimumNumber(owner, firstId + 4, "minimumNumber", atLeast(0), atMost(32767)),
      maximumSize(owner, firstId + 5, "maximumSize", length, atLeast(0)) {
  // Both sides use the same keys, such as "size", so each member carries the side's key as
  // qualifier. A setting added to the group belongs in this list, too.
  for (Property* const member : std::initializer_list<Property*>{&splitter, &inflation, &percentSize, &size,
                                                                 &minNoMaxSize, &minimumNumber, &maximumSize}) {
    member->key.qualifier = key;
  }
}

void GridInflationGroup::appendTo(LogicalGroup& group) {
  append(group, splitter, inflation, size, percentSize, minNoMaxSize, minimumNumber, maximumSize);
}

void GridInflationGroup::updateVisibility() {
  const bool asSize = inflation.isSize();
  percentSize.setVisible(!asSize);
  size.setVisible(asSize);
  // Only the width in use counts: with "size" chosen and size 0, the cell settings are hidden even
  // if percentSize is 20.
  const bool any = (asSize ? size : percentSize).value != 0;
  minNoMaxSize.setVisible(any);
  maximumSize.setVisible(any && minNoMaxSize.isMaximumSize());
  minimumNumber.setVisible(any && !minNoMaxSize.isMaximumSize());
}

void GridInflationGroup::appendFindProperties(FindProperties& list, unsigned firstId, std::string_view key) {
  constexpr FindRow rows[] = {{"inflation", 0, find<GridSizeEnum>}, {"percentSize", 1, find<Number>},
                              {"size", 2, findIn<LengthUnit>},      {"minNoMaxSize", 3, find<GridSpecEnum>},
                              {"minimumNumber", 4, find<Count>},    {"maximumSize", 5, findIn<LengthUnit>}};
  zyndata::appendFindProperties(list, rows, firstId, key);
}

}  // namespace zyndata
