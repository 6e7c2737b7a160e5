#include "geometry/PRJHole.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/HoleDataSet.h"
#include "geometry/PRJRegionCuboid.h"
#include "model/PRJComposite.h"

using zyndata::Access;
using zyndata::Change;

namespace {

constexpr uint32_t asDeepAsTheBlock = 2;

bool hasFiniteNumbers(const HoleRecord& record) {
  return std::isfinite(record.holeThickness) &&
         std::ranges::all_of(record.planeSize, [](double size) { return std::isfinite(size); }) &&
         std::ranges::all_of(record.planePosition, [](double position) { return std::isfinite(position); });
}

EntityRecord identityOf(const Interface::IProperty* attribute) {
  return attribute ? attribute->entity().getIdentity() : EntityRecord();
}

}  // namespace

PRJHole::PRJHole(const HoleRecord& record, Interface::IProperty* material, Interface::IProperty* resistance)
    : Primitive(record.identity) {
  takeRecord(record, material, resistance);
}

PRJHole::PRJHole(const ObjectRecord& object, const HoleRecord& record, Interface::IProperty* material,
                 Interface::IProperty* resistance)
    : Primitive(object) {
  takeRecord(record, material, resistance);
}

PRJHole::PRJHole(const PRJHole& other) : Primitive(other), record_(other.record_), axis_(other.axis_) {
  updateAvailability();
}

PRJHole& PRJHole::operator=(const PRJHole& other) {
  Primitive::operator=(other);
  record_ = other.record_;
  axis_ = other.axis_;
  updateAvailability();
  return *this;
}

// Records

HoleRecord PRJHole::getRecord() const {
  HoleRecord record = record_;
  record.identity = getIdentity();
  record.constructionLengthUnit = state.lengthUnit;
  const Plane plane = getPlane();
  record.planePosition = plane.position;
  record.planeSize = plane.size;
  record.material = identityOf(getAttribute(AttributeType::material));
  record.resistance = identityOf(getAttribute(AttributeType::resistance));
  return record;
}

bool PRJHole::setFromRecord(const HoleRecord& record, Interface::IProperty* material,
                            Interface::IProperty* resistance) {
  if (!takeRecord(record, material, resistance)) return false;
  setName(record.identity.name);
  return true;
}

bool PRJHole::takeRecord(const HoleRecord& record, Interface::IProperty* material, Interface::IProperty* resistance) {
  if (!hasFiniteNumbers(record)) return false;
  if (material) attachAttribute(*material);
  if (resistance) attachAttribute(*resistance);
  record_ = record;
  state.lengthUnit = record.constructionLengthUnit;
  updateAvailability();
  placeAndFit({record.planePosition, record.planeSize});
  return true;
}

// Slots belong to the electromagnetic analysis alone.
void PRJHole::updateAvailability() {
  if (isSlot()) {
    setAvailabilityMask(emAnalysis);
  } else if (getAvailabilityMask() == emAnalysis) {
    setAvailabilityMask(availabilityUnset);
  }
}

// Its place in the block

HoleHost* PRJHole::getHost() const { return dynamic_cast<HoleHost*>(getParent()); }

int PRJHole::getHostAxis() const {
  const int axis = getHost() ? getParent()->getCollapseDirection() : 0;
  return axisToIndex(axis) < 0 ? 3 : axis;
}

PRJHole::Plane PRJHole::getPlaneAcross(int axis) const {
  auto& self = const_cast<PRJHole&>(*this);  // a cuboid has nothing to build for its box
  const Vector3D corner = self.getRelativeExtentBox().lowerCorner(), size = self.getRelativeExtentSize();
  const auto [a, b] = planeIndices(axis);
  return {{corner[a], corner[b]}, {size[a], size[b]}};
}

void PRJHole::place(const Plane& plane, double depth) {
  Vector3D size{depth, depth, depth}, corner;
  const auto indices = planeIndices(axis_);
  for (int k = 0; k < 2; ++k) size[indices[k]] = plane.size[k], corner[indices[k]] = plane.position[k];
  Transform3D::Rows edges{};
  for (int i = 0; i < 3; ++i) edges[i][i] = nearlyZero(size[i]) ? 1 : std::abs(size[i]);
  setRelativeTransform({edges, corner, 1});
}

void PRJHole::placeAndFit(const Plane& plane) {
  place(plane, record_.holeThickness);
  applyStoredSize();
  fitToHost();
}

void PRJHole::applyStoredSize() {
  const Plane plane = getPlane();
  axis_ = getHostAxis();
  const HoleHost* const host = getHost();
  if (host && record_.holeModelLevel == asDeepAsTheBlock) {
    record_.holeThickness = std::abs(host->getBlockSize()[axisToIndex(axis_)]);
  }
  place(plane, record_.holeThickness);
}

void PRJHole::fitToHost() {
  const Plane plane = getPlaneAcross(getHostAxis());
  axis_ = getHostAxis();
  HoleHost* const host = getHost();
  place(plane, host ? std::abs(host->getBlockSize()[axisToIndex(axis_)]) : record_.holeThickness);
  if (!host) return;
  host->isBlockCollapsed() ? setCollapse(getParent()->getCollapsedTo(), axis_) : setCollapse(0, 1);  // as a new hole
  host->holeChanged();
}

bool PRJHole::canResizeInDirection(int direction) const {
  return getHost() && direction == getParent()->toGlobalAxis(getHostAxis()).axis;
}

PRJTransfObj* PRJHole::getRepresentative() { return getHost() ? getHost()->getHoleRepresentative(*this) : nullptr; }

void PRJHole::setName(const char* name) {
  Primitive::setName(name);
  if (getHost()) getHost()->holeChanged();
}

bool PRJHole::attachAttribute(Interface::IProperty& attribute, int face) {
  const bool attached = Primitive::attachAttribute(attribute, face);
  if (attached && getHost()) getHost()->holeChanged();
  return attached;
}

bool PRJHole::detachAttribute(uint32_t type, int face) {
  const bool detached = Primitive::detachAttribute(type, face);
  if (detached && getHost()) getHost()->holeChanged();
  return detached;
}

// Values

bool PRJHole::offersAttribute(uint32_t type, int face) const {
  return type == AttributeType::gridConstraint && Primitive::offersAttribute(type, face);
}

void PRJHole::offerSettings(zyndata::LocationDataSet& set) const {
  Primitive::offerSettings(set);
  set.size.setValid(false);
  set.collapse.setValid(false);
}

// A field on which the hole's place depends.
template <class V>
auto PRJHole::refitting(V& field) {
  return Access{[&field] { return field; },
                [this, &field](const V& value) {
                  field = value;
                  placeAndFit(getPlane());
                }};
}

void PRJHole::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::HoleDataSet*>(&all)) {
    x(set->constructionLengthUnit, state.lengthUnit, Change::parameter);
    const auto sizeAlong = [this](std::size_t k) {
      return Access{[this, k] { return getPlane().size[k]; },
                    [this, k](double size) {
                      Plane plane = getPlane();
                      plane.size[k] = size;
                      placeAndFit(plane);
                    }};
    };
    x(set->holeLengthX, sizeAlong(0), Change::geometry);
    x(set->holeLengthY, sizeAlong(0), Change::geometry);
    x(set->holeWidthY, sizeAlong(1), Change::geometry);
    x(set->holeWidthZ, sizeAlong(1), Change::geometry);
    x(set->holeModelLevel, refitting(record_.holeModelLevel), Change::geometry);
    x(set->holePosition, refitting(record_.holePosition), Change::geometry);
    x(set->holeThickness, refitting(record_.holeThickness), Change::geometry);
    x(set->holeReplaceWith, refitting(record_.holeReplaceWith), Change::geometry);
  }
  Primitive::exchange(x, all);
}

void PRJHole::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::HoleDataSet*>(&all);
  if (set) {
    set->holeMaterial.initAttachment(getAttribute(AttributeType::material), false);
    set->holeResistance.initAttachment(getAttribute(AttributeType::resistance), false);
  }
  Primitive::fillDataSet(all);
  if (!set) return;
  set->updateSizeVisibility(static_cast<unsigned>(getHostAxis()));
  showPositionsForHost(*set);
}

void PRJHole::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<zyndata::HoleDataSet*>(&next);
  auto* const old = dynamic_cast<zyndata::HoleDataSet*>(&previous);
  if (now && old) {
    if (exchangeAttachment(now->holeMaterial, old->holeMaterial)) record.addChangedAttribute(AttributeType::material);
    if (exchangeAttachment(now->holeResistance, old->holeResistance)) {
      record.addChangedAttribute(AttributeType::resistance);
    }
  }
  Primitive::applyDataSet(next, previous, record);
  if (record.has(Change::geometry)) fitToHost();  // the exact place of undo data is set without it
}

void PRJHole::showPositionsForHost(zyndata::LocationDataSet& set) const {
  for (int i = 0; i < 3; ++i) set.setPositionVisible(i, indexToAxis(i) != getHostAxis());
}

// Slots

int PRJHole::getGlobalHoleAxis() const { return isSlot() && getHost() ? toGlobalAxis(getHostAxis()).axis : 0; }

PRJHole::SlotAxes PRJHole::getSlotAxes() {
  const int axis = getGlobalHoleAxis();
  if (axis == 0) return {};
  const auto [a, b] = planeIndices(axis);
  const Vector3D size = getGlobalBox().size();
  return size[b] < size[a] ? SlotAxes{indexToAxis(a), indexToAxis(b)} : SlotAxes{indexToAxis(b), indexToAxis(a)};
}

float PRJHole::getSlotLength() const {
  const auto [a, b] = getPlane().size;
  return getGlobalHoleAxis() == 0 ? 0 : static_cast<float>(std::max(a, b));
}

float PRJHole::getSlotWidth() const {
  const auto [a, b] = getPlane().size;
  return getGlobalHoleAxis() == 0 ? 0 : static_cast<float>(std::min(a, b));
}

float PRJHole::getHostGlobalThickness() const {
  const int i = axisToIndex(getGlobalHoleAxis());
  return i < 0 ? 0 : static_cast<float>(getParent()->computeGlobalExtentBox().size()[i]);
}

std::unique_ptr<PRJRegionCuboid> PRJHole::createSlotEndPoints() {
  const int along = axisToIndex(getSlotLengthAxis());
  if (along < 0 || !(slotEndLow || slotEndHigh)) return nullptr;
  constexpr float farAway = 1e10f;
  const ZYNDoubleBox slot = getGlobalBox();
  const auto low = static_cast<float>(slot.lo[along]), high = static_cast<float>(slot.hi[along]);
  const float from = slotEndLow ? low : high, to = slotEndHigh ? high : low;
  Vector3D corner{-farAway, -farAway, -farAway}, size{2 * farAway, 2 * farAway, 2 * farAway};
  corner[along] = from;
  size[along] = to - from;
  EntityRecord identity;
  identity.setName(std::string(getName()) + ":SLOTENDPOINTS");
  auto region = std::make_unique<PRJRegionCuboid>(identity);
  region->setGlobalSize(size, 1);
  region->setGlobalPosition(corner);
  return region;
}
