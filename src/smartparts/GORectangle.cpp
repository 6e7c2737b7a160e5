/*
 * Holds the size of an opening and shapes its face from it. Changes of size ask for a later
 * rebuild, and fetching the face carries out whatever is pending, provided that the opening was
 * built before. Records and interactive resizing work in single precision, while undo puts back
 * the exact earlier value. The direction of the normal is kept as a rotation and not as a field.
 */
#include "smartparts/GORectangle.h"

#include <cmath>

#include "base/NearlyEqual.h"
#include "data/DataChangeRecord.h"
#include "datasets/OpeningDataSet.h"
#include "records/RecordExchange.h"
#include "smartparts/GORecircDevBase.h"

using zyndata::Access;
using zyndata::Change;

namespace {

Vector3D inSinglePrecision(const Vector3D& v) {
  return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z)};
}

Vector3D vectorOf(const std::array<float, 3>& v) { return {v[0], v[1], v[2]}; }

std::array<float, 3> floatsOf(const Vector3D& v) {
  return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z)};
}

}  // namespace

void GORectangle::setSizeVector(const Vector3D& size) {
  size_ = size;
  rebuildLater();
}

bool GORectangle::hasValidSize() const {
  // The depth is not looked at. A tiny positive extent fails the second test, and one that is not
  // a number fails the first.
  return size_.x > 0 && size_.y > 0 && !nearlyZero(size_.x) && !nearlyZero(size_.y);
}

std::vector<uint32_t> GORectangle::validate() const {
  return hasValidSize() ? std::vector<uint32_t>() : std::vector<uint32_t>{noSize};
}

bool GORectangle::resize(const Vector3D& size) {
  const Vector3D before = size_;
  // The signs are dropped, so a drag to -0.6 by 0.4 gives 0.6 by 0.4. A size that is then refused
  // is put back without a rebuild.
  size_ = inSinglePrecision({std::abs(size.x), std::abs(size.y), std::abs(size.z)});
  if (!hasValidSize()) {
    size_ = before;
    return false;
  }
  rebuildLater();
  return true;
}

PRJRectangle* GORectangle::getRectanglePrimitive() {
  if (primitives().empty()) return nullptr;
  // Applies pending changes before the face is handed out. The test above keeps this from being a
  // first build.
  build();
  return dynamic_cast<PRJRectangle*>(primitives().front().get());
}

void GORectangle::shapeFace(PRJRectangle& face) const {
  face.setRelativeSize(inSinglePrecision(size_), 1);
  face.setPosition({});
  face.state.deactivated = state.deactivated == 1;
}

bool GORectangle::canBeDeactivated() const {
  const auto* const device = dynamic_cast<const GORecircDevBase*>(getParent());
  // Of two active supplies one may go, as the count is 2. The other then has to stay, as the count
  // is 1. An opening that is already off passes, and so does one whose parent is no recirculation
  // device.
  return !device || isDeactivated() || device->countOpeningsOfType(getTypeCode()) > 1;
}

ZYNDoubleBox GORectangle::getLocalBoundingBox() {
  // Without a valid size the box shrinks to a point at the origin.
  const Vector3D size = hasValidSize() ? size_ : Vector3D();
  ZYNDoubleBox box = ZYNDoubleBox::fromCorners({}, size, false, 3);
  box.detectPlane();
  return box;
}

void GORectangle::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::OpeningDataSet*>(&all)) {
    const bool isUndo = set->holdsPrevious;
    const auto extent = [&](double Vector3D::*length) {
      return Access{[=, this] { return size_.*length; },
                    [=, this](double next) {
                      // An undo returns the stored double as it was, because rounding it would
                      // leave a size that differs from the one before the edit.
                      size_.*length = isUndo ? next : static_cast<float>(next);
                      rebuildLater();
                    }};
    };
    x(set->sizeX0, extent(&Vector3D::x), Change::geometry);
    x(set->sizeY0, extent(&Vector3D::y), Change::geometry);
    x(set->depth, extent(&Vector3D::z), Change::geometry);
    x(set->openingUnit, sizeUnit_, Change::parameter);
  }
  GOGenericObject::exchange(x, all);
}

// Records

void GORectangle::orientToAxis(uint32_t axis) {
  // The line of rotation runs through the opening's own origin, so the position stays. Axis 3
  // needs no turn. The turn adds to the present orientation, so calling this twice turns twice.
  if (axis == 1) rotateAboutLine({0, 1, 0}, getRelativeOrigin(), -90);
  if (axis == 2) rotateAboutLine({1, 0, 0}, getRelativeOrigin(), 90);
}

void GORectangle::getRectangleRecord(OpeningRecord& record) const {
  record.planeAxis = getPlaneAxis();
  record.position = floatsOf(getGlobalOrigin());
  record.size = floatsOf(size_);
  record.lengthUnit = sizeUnit_;
}

void GORectangle::setFromRectangleRecord(const OpeningRecord& record) {
  setSizeVector(vectorOf(record.size));
  setGlobalPosition(vectorOf(record.position));
  sizeUnit_ = record.lengthUnit;
}

void GORectangle::takeRecord(const OpeningRecord& record) {
  // The position in the record is left aside, because the opening already stands somewhere.
  setSizeVector(vectorOf(record.size));
  sizeUnit_ = record.lengthUnit;
  orientToAxis(record.planeAxis);
}

void GORectangle::startFromRecord(const OpeningRecord& record, bool isPlaced) {
  size_ = vectorOf(record.size);
  // An opening that is placed already loses its depth and keeps its position. Otherwise the record
  // supplies both.
  if (isPlaced) {
    size_.z = 0;
  } else {
    setGlobalPosition(vectorOf(record.position));
  }
  orientToAxis(record.planeAxis);
}

void GORectangle::exchangeRecords(RecordExchange& x) { x("size", size_); }
