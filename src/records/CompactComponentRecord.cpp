/*
 * Fits a new package to a box: the defaults describe a package of unit size, and each length is
 * multiplied by the box's extent along its axis.
 */
#include "records/CompactComponentRecord.h"

#include <cmath>
#include <initializer_list>

CompactComponentRecord& initCompactComponentRecord(CompactComponentRecord& record, const char* name,
                                                   const UnitSettings* units, const Vector3D& size) {
  using Record = CompactComponentRecord;
  initRecord(record, name, units);
  // Multiplies in place, so it may touch a field only once, after initRecord; a negative extent
  // counts by its magnitude.
  const auto scale = [&record](double factor, std::initializer_list<float Record::*> fields) {
    for (const auto field : fields) record.*field *= static_cast<float>(std::abs(factor));
  };
  scale(size.x, {&Record::bodyLengthX0, &Record::topCoreLengthX0, &Record::bottomCoreLengthX0, &Record::xoExtent});
  scale(size.y, {&Record::bodyWidthY0, &Record::topCoreWidthY0, &Record::bottomCoreWidthY0, &Record::yoExtent});
  scale(size.z, {&Record::topLayerThicknessZ0, &Record::middleLayerThicknessZ0, &Record::bottomLayerThicknessZ0});
  // So that the package is as high with two resistors.
  const float height = record.topLayerThicknessZ0 + record.middleLayerThicknessZ0 + record.bottomLayerThicknessZ0;
  // With size.z 0.002 the three layers are 0.0006 each, so both halves become 0.0009.
  record.twoResistorTopThicknessZ0 = record.twoResistorBottomThicknessZ0 = height / 2;
  return record;
}
