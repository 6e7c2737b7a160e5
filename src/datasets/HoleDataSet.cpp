/*
 * Shows, lays out and lists the settings of a hole. Two independent updates decide what is on
 * show: updateSizeVisibility goes by the axis of the hole, updateVisibility by what fills it. The
 * property sheet takes all the settings in a fixed order, followed by those of the location.
 */
#include "datasets/HoleDataSet.h"

namespace zyndata {

HoleDataSet::HoleDataSet(AttributeResolver* resolver) : Cloned(resolver) {}
HoleDataSet::~HoleDataSet() = default;

// Shows one length and one width, along the two axes across the hole. For direction 3 (z) these
// are holeLengthX and holeWidthY; for 1 (x) they are holeLengthY and holeWidthZ. A direction
// outside 1 to 3 hides all four.
void HoleDataSet::updateSizeVisibility(unsigned direction) {
  constexpr unsigned x = 1, y = 2, z = 3;
  holeLengthX.setVisible(direction == y || direction == z);
  holeLengthY.setVisible(direction == x);
  holeWidthY.setVisible(direction == z);
  holeWidthZ.setVisible(direction == x || direction == y);
}

void HoleDataSet::updateVisibility() {
  const bool isFilled = !holeReplaceWith.isOpenSpace();
  // The block set level counts only while holeModelLevel is valid. It then hides position and
  // thickness, as open space does.
  const bool followsBlock = holeModelLevel.valid && holeModelLevel.isBlockSet();
  holeMaterial.setVisible(holeReplaceWith.isMaterial());
  holeResistance.setVisible(holeReplaceWith.isResistance());
  holeModelLevel.setVisible(isFilled);
  show(isFilled && !followsBlock, holePosition, holeThickness);
}

void HoleDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, holeLengthX, holeLengthY, holeWidthY, holeWidthZ, holeReplaceWith, holeMaterial,
         holeResistance, holeModelLevel, holePosition, holeThickness);
  LocationDataSet::fillPropertySheet(sheet);
}

void HoleDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  // The table is split because the two attachments between its halves need the resolver, which is
  // known only at run time. Adding them in the middle keeps the list in the order of the ids, 147
  // to 156.
  static constexpr FindRow before[] = {{"holeLengthX", 147, findIn<LengthUnit>},
                                       {"holeLengthY", 148, findIn<LengthUnit>},
                                       {"holeWidthY", 149, findIn<LengthUnit>},
                                       {"holeWidthZ", 150, findIn<LengthUnit>},
                                       {"holeReplaceWith", 151, find<HoleReplaceWithEnum>}},
                           after[] = {{"holeModelLevel", 154, find<HoleModelLevelEnum>},
                                      {"holePosition", 155, find<HolePositionEnum>},
                                      {"holeThickness", 156, findIn<LengthUnit>}};
  zyndata::appendFindProperties(list, before);
  list.push_back(std::make_unique<AttachmentProperty>(152, "holeMaterial", AttributeType::material, resolver));
  list.push_back(std::make_unique<AttachmentProperty>(153, "holeResistance", AttributeType::resistance, resolver));
  zyndata::appendFindProperties(list, after);
}

}  // namespace zyndata
