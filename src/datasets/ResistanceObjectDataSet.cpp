/*
 * Offers the tilt of a flat resistance object: the angle and the axis it turns about. The caller
 * says whether the object is collapsed and in which direction, and the rest of the sheet comes
 * from LocationDataSet.
 */
#include "datasets/ResistanceObjectDataSet.h"

namespace zyndata {

ResistanceObjectDataSet::ResistanceObjectDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  rotate.readOnlyReason =
      about.readOnlyReason = {"availableInLocalCoordinateSystemOnly", "only the local coordinate system has it"};
}

ResistanceObjectDataSet::~ResistanceObjectDataSet() = default;

void ResistanceObjectDataSet::updateRotationVisibility(unsigned collapseDirection, bool collapsed) {
  // An object with volume has no direction to leave out, so the axis excluded before stays as it
  // was.
  if (collapsed) about.setExcludedAxis(collapseDirection);
  show(collapsed, rotationData_, rotate, about);
  if (!getModeFlag()) show(true, rotate, about, angleUnit);
}

void ResistanceObjectDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, rotationData_, rotate, about);
  LocationDataSet::fillPropertySheet(sheet);
}

void ResistanceObjectDataSet::appendFindProperties(FindProperties& list) {
  static constexpr FindRow rows[] = {{"rotate", 147, findIn<AngleUnit>}, {"about", 149, find<RotateAxisEnum>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
