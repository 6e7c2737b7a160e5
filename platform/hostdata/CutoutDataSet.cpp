/*
 * Gives a cut-out one boundary setting for each of six faces, high before low on each axis, and
 * lists them ahead of the location settings.
 */
#include "hostdata/CutoutDataSet.h"

namespace zyndata {
namespace {

constexpr std::string_view faceNames[] = {"xHigh", "xLow", "yHigh", "yLow", "zHigh", "zLow"};

}  // namespace

CutoutDataSet::CutoutDataSet(AttributeResolver* resolver)
    : Cloned(resolver), boundaries(*this, 147, BoundaryEnum::defaultKey, faceNames) {}
CutoutDataSet::~CutoutDataSet() = default;

void CutoutDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, faces_, boundaries);
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
