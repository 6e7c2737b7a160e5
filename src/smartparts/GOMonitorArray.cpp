/*
 * Fills a box with points by working out the places along each axis and combining them. The
 * distribution and useCounts together choose between cell centres, a grid from face to face, the
 * eight corners alone, and corners with face centres. Counting, checking and building each read
 * these two settings, so they have to agree on every case.
 */
#include "smartparts/GOMonitorArray.h"

#include <cmath>

#include "data/DataChangeRecord.h"
#include "datasets/MonitorArrayDataSet.h"
#include "geometry/PRJMonitorPoint.h"
#include "smartparts/ChildCount.h"

std::vector<uint32_t> GOMonitorArray::validate() const {
  std::vector<uint32_t> problems;
  if (hasFixedPattern()) return problems;
  const auto& [x, y, z] = record_.counts;
  if (x < 2) problems.push_back(tooFewAlongX);
  if (y < 2) problems.push_back(tooFewAlongY);
  if (z < 2) problems.push_back(tooFewAlongZ);
  const auto count = [](int32_t number) { return static_cast<uint64_t>(number); };
  // The counts are multiplied only when all are at least 2, so no negative number turns into a
  // huge unsigned one.
  if (problems.empty() && tooManyPrimitives({count(x), count(y), count(z)})) problems.push_back(tooManyPoints);
  return problems;
}

bool GOMonitorArray::resize(const Vector3D& size) {
  MonitorArrayRecord wanted = record_;
  for (int i = 0; i < 3; ++i) wanted.size[i] = static_cast<float>(std::abs(size[i]));
  return tryRecord(wanted);
}

ZYNDoubleBox GOMonitorArray::getLocalBoundingBox() {
  const auto& [x, y, z] = record_.size;
  return isValid() ? ZYNDoubleBox(0, x, 0, y, 0, z) : ZYNDoubleBox();
}

uint32_t GOMonitorArray::countPrimitives() {
  if (!isValid()) return 0;
  // Eight corners and six face centres.
  if (hasFixedPattern()) return 14;
  const auto& [x, y, z] = record_.counts;
  return record_.distribution != 0 && record_.useCounts == 0 ? 8 : static_cast<uint32_t>(x * y * z);
}

std::vector<float> GOMonitorArray::placesAlong(int index) const {
  const float size = record_.size[index];
  const int32_t given = record_.counts[index];
  const bool isFromFaceToFace = record_.distribution != 0;
  const int32_t count = isFromFaceToFace && record_.useCounts == 0 ? 2 : given;
  // For a size of 12 and a count of 4, cells give a step of 3 and places 1.5, 4.5, 7.5 and 10.5;
  // from face to face the step is 4 and the places are 0, 4, 8 and 12. The least count of 2 keeps
  // the divisor above zero.
  const double step = size / static_cast<float>(isFromFaceToFace ? count - 1 : count);
  std::vector<float> places;
  double place = isFromFaceToFace ? 0 : step / 2;
  for (int32_t i = 0; i < count; ++i, place += step) places.push_back(static_cast<float>(place));
  return places;
}

void GOMonitorArray::makePrimitives() {
  const auto put = [this](float x, float y, float z) { add<PRJMonitorPoint>("Point", Vector3D{x, y, z}); };
  const std::vector<float> alongX = placesAlong(0), alongY = placesAlong(1), alongZ = placesAlong(2);
  for (const float z : alongZ) {
    for (const float y : alongY) {
      for (const float x : alongX) put(x, y, z);
    }
  }
  // The loops have already put the corners, with two places along each axis.
  if (!hasFixedPattern()) return;
  const auto& [x, y, z] = record_.size;
  put(0, y / 2, z / 2), put(x, y / 2, z / 2);
  put(x / 2, 0, z / 2), put(x / 2, y, z / 2);
  put(x / 2, y / 2, 0), put(x / 2, y / 2, z);
}

void GOMonitorArray::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::MonitorArrayDataSet*>(&all)) {
    using enum zyndata::Change;
    for (int i = 0; i < 3; ++i) x(set->sizes[i], record_.size[i], geometry);
    for (int i = 0; i < 3; ++i) x(set->counts[i], record_.counts[i], geometry);
    x(set->distribution, record_.distribution, geometry);
    x(set->useCounts, record_.useCounts, geometry);
  }
  SmartPart::exchange(x, all);
}
