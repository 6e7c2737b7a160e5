/*
 * Keeps a hole fitted to the block that owns it, and lets it stand as a plain cuboid elsewhere.
 * The relative transform holds its place and depth, `axis_` says which direction counts as depth,
 * and `ownThickness_` remembers how deep the filling is once the block's depth has replaced the
 * hole's. Changes from records, data sets or movement end in `fitToHost` when there is a block,
 * which restores the depth and tells the block to renew what it made of the hole. The last part
 * derives axes, sizes and end regions of slots for the grid.
 */
#include "geometry/PRJHole.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/HoleDataSet.h"
#include "geometry/PRJRegionCuboid.h"
#include "model/PRJComposite.h"
#include "records/RecordExchange.h"

using zyndata::Access;
using zyndata::Change;

namespace {

bool hasFiniteNumbers(const HoleRecord& record) {
  return std::isfinite(record.holeThickness) &&
         std::ranges::all_of(record.planeSize, [](double size) { return std::isfinite(size); }) &&
         std::ranges::all_of(record.planePosition, [](double position) { return std::isfinite(position); });
}

}  // namespace

PRJHole::PRJHole(const HoleRecord& record, Interface::IProperty* material, Interface::IProperty* resistance)
    : Primitive(record.identity) {
  startFromRecord(record, material, resistance);
}

PRJHole::PRJHole(const ObjectRecord& object, const HoleRecord& record, Interface::IProperty* material,
                 Interface::IProperty* resistance)
    : Primitive(object) {
  startFromRecord(record, material, resistance);
}

PRJHole::PRJHole(const PRJHole& other)
    : Primitive(other), record_(other.record_), ownThickness_(other.ownThickness_), axis_(other.axis_) {
  // The mask depends on the hole kind, so this has to follow the copying of `record_`. The marks
  // of the slot ends are not copied: they start as false.
  updateAvailability();
}

PRJHole& PRJHole::operator=(const PRJHole& other) {
  Primitive::operator=(other);
  record_ = other.record_;
  ownThickness_ = other.ownThickness_;
  axis_ = other.axis_;
  updateAvailability();
  return *this;
}

// Records

HoleRecord PRJHole::getRecord() const {
  // The stored record supplies only the values that live nowhere else, such as kind and level.
  // Identity, unit, place, depth and attributes are overwritten from the live state, since the
  // copies in `record_` go stale after a move or an edit.
  HoleRecord record = record_;
  record.identity = getIdentity();
  record.constructionLengthUnit = state.lengthUnit;
  const Plane plane = getPlane();
  record.planePosition = plane.position;
  record.planeSize = plane.size;
  record.holeThickness = getThickness();
  record.material = identityOf(getAttribute(AttributeType::material));
  record.resistance = identityOf(getAttribute(AttributeType::resistance));
  return record;
}

// What stands in no block can lie at any angle, which a record does not say: one that tells nothing new leaves it
// there.
bool PRJHole::setFromRecord(const HoleRecord& record, Interface::IProperty* material,
                            Interface::IProperty* resistance) {
  if (!hasFiniteNumbers(record)) return false;
  // Taken before `takeValues` replaces `record_`, because `getThickness` depends on the level in
  // it.
  const HoleRecord before = getRecord();
  takeValues(record, material, resistance);
  // Has to precede `reshape`: `fitToHost` fills `ownThickness_` only when it is empty and would
  // otherwise keep the old value.
  if (getHost() && hasOwnThickness()) ownThickness_ = record.holeThickness;
  const bool isElsewhere = record.planePosition != before.planePosition || record.planeSize != before.planeSize;
  // In a block the hole is fitted even when its numbers are the same, since level, position or
  // replacement may have changed what the block makes of it.
  if (getHost() || isElsewhere || record.holeThickness != before.holeThickness) {
    reshape({record.planePosition, record.planeSize}, record.holeThickness);
  }
  setName(record.identity.name);
  return true;
}

bool PRJHole::startFromRecord(const HoleRecord& record, Interface::IProperty* material,
                              Interface::IProperty* resistance) {
  if (!hasFiniteNumbers(record)) return false;
  takeValues(record, material, resistance);
  // Kept for the moment the hole enters a block; until then the transform set below gives its
  // depth.
  if (hasOwnThickness()) ownThickness_ = record.holeThickness;
  place({record.planePosition, record.planeSize}, record.holeThickness);
  return true;
}

void PRJHole::takeValues(const HoleRecord& record, Interface::IProperty* material, Interface::IProperty* resistance) {
  if (material) attachAttribute(*material);
  if (resistance) attachAttribute(*resistance);
  // Level and kind must be in place before `updateAvailability` and before the callers ask
  // `hasOwnThickness`.
  record_ = record;
  state.lengthUnit = record.constructionLengthUnit;
  updateAvailability();
}

void PRJHole::exchangeRecords(RecordExchange& x) {
  x(
      "ownThickness",  // where the record has the depth that the hole has in an assembly
      [this] {
        // Written only where the depth cannot tell it. A hole 0.02 deep in an assembly that
        // remembers 0.005 writes one number, 0.005. In a block `getThickness` already answers the
        // remembered value, so the list stays empty, and reading an empty list changes nothing.
        const bool isApart = hasOwnThickness() && ownThickness_ && *ownThickness_ != getThickness();
        return std::vector<double>(isApart ? 1 : 0, ownThickness_.value_or(0));
      },
      [this](const std::vector<double>& read) {
        if (!read.empty()) ownThickness_ = read.front();
      });
}

// Slots belong to the electromagnetic analysis alone.
void PRJHole::updateAvailability() {
  if (isSlot()) {
    setAvailabilityMask(emAnalysis);
  } else if (getAvailabilityMask() == emAnalysis) {
    // Only the slot's own mask is taken back; a mask set for another reason stays.
    setAvailabilityMask(availabilityUnset);
  }
}

// Its place in the block

HoleHost* PRJHole::getHost() const { return dynamic_cast<HoleHost*>(getParent()); }

int PRJHole::getHostAxis() const {
  const int axis = getHost() ? getParent()->getCollapseDirection() : 0;
  // A collapse direction that names no axis, such as 0, means the hole goes along z.
  return axisToIndex(axis) < 0 ? 3 : axis;
}

// Reads across `axis_`, the direction in which the hole was last placed, and not across the
// block's present one. `fitToHost` relies on this to read the old plane before it turns the hole.
PRJHole::Plane PRJHole::getPlane() const {
  auto& self = const_cast<PRJHole&>(*this);  // a cuboid has nothing to build for its box
  const Vector3D corner = self.getRelativeExtentBox().lowerCorner(), size = self.getRelativeExtentSize();
  const auto [a, b] = planeIndices(axis_);
  return {{corner[a], corner[b]}, {size[a], size[b]}};
}

double PRJHole::getDepth() const { return const_cast<PRJHole&>(*this).getRelativeExtentSize()[axisToIndex(axis_)]; }

double PRJHole::getThickness() const {
  return getHost() && hasOwnThickness() && ownThickness_ ? *ownThickness_ : getDepth();
}

void PRJHole::place(const Plane& plane, double depth) {
  // The depth fills all three entries, then the plane overwrites the two across `axis_`. With
  // plane indices 0 and 1, a plane size of 0.2 by 0.1 and a depth of 0.01 give 0.2, 0.1, 0.01. The
  // corner gets no value along the axis.
  Vector3D size{depth, depth, depth}, corner;
  const auto indices = planeIndices(axis_);
  for (int k = 0; k < 2; ++k) size[indices[k]] = plane.size[k], corner[indices[k]] = plane.position[k];
  Transform3D::Rows edges{};
  // A size near zero becomes 1 so that no row is all zeros and the transform can be inverted. The
  // sign is dropped, so a negative size does not mirror the hole.
  for (int i = 0; i < 3; ++i) edges[i][i] = nearlyZero(size[i]) ? 1 : std::abs(size[i]);
  setRelativeTransform({edges, corner, 1});
}

void PRJHole::reshape(const Plane& plane, double depth) {
  if (getHost()) {
    place(plane, depth);
    return fitToHost();
  }
  // Without a block, size and corner are set one by one instead of replacing the whole transform,
  // which would lose the angle. Along the axis the corner stays where it is.
  Vector3D size(depth, depth, depth), corner = getRelativeExtentBox().lowerCorner();
  const auto indices = planeIndices(axis_);
  for (int k = 0; k < 2; ++k) size[indices[k]] = plane.size[k], corner[indices[k]] = plane.position[k];
  setRelativeSize(size, 0);
  setPosition(corner);
}

void PRJHole::fitToHost() {
  HoleHost* const host = getHost();
  if (!host) return;
  // The last chance to save the depth before the block's replaces it: a hole 0.005 deep that
  // enters a block of 0.02 remembers 0.005 and becomes 0.02 deep.
  if (hasOwnThickness() && !ownThickness_) ownThickness_ = getDepth();
  // Read before `axis_` changes, so the same two sizes and positions carry over to the new
  // direction. Read afterwards, one of them would be the old depth.
  const Plane plane = getPlane();
  axis_ = getHostAxis();
  place(plane, host->getBlockSize()[axisToIndex(axis_)]);
  const bool isFlat = host->isBlockCollapsed();
  // Calls the base directly because the hole's own `setCollapse` does nothing in a block.
  Primitive::setCollapse(isFlat ? getParent()->getCollapsedTo() : 0, isFlat ? axis_ : 1);  // else as a new hole
  host->holeChanged();
}

// Out of its block it keeps the direction until something else contains it. A block that is being copied is only a part
// of no special type when its holes join it.
void PRJHole::propagateTransform() {
  Primitive::propagateTransform();
  if (getParent() && !getHost() && getParent()->getTypeCode() != TypeCode::anyPart) axis_ = 3;
}

bool PRJHole::canResizeInDirection(int direction) const {
  // The direction is global while the block's axis is its own, so the axis is turned first.
  // Without a block the answer is false.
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

// A field on which the content of the block depends.
template <class V>
auto PRJHole::refitting(V& field) {
  // The field is captured by reference and must outlive the access; the members of `record_` do.
  // It is stored before the fit, so the block sees the new value when it is told.
  return Access{[&field] { return field; },
                [this, &field](const V& value) {
                  field = value;
                  fitToHost();
                }};
}

bool PRJHole::setThickness(double thickness) {
  // Standing alone, the thickness is simply the depth. Forgetting the remembered one lets the next
  // block take it from that depth.
  if (!getHost()) return ownThickness_.reset(), reshape(getPlane(), thickness), true;
  if (!hasOwnThickness()) return false;  // it has that of the block
  ownThickness_ = thickness;
  fitToHost();
  return true;
}

void PRJHole::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::HoleDataSet*>(&all)) {
    x(set->constructionLengthUnit, state.lengthUnit, Change::parameter);
    // The plane is read again at each call, so one size does not undo another: after the length
    // goes from 0.2 to 0.3, setting the width starts from 0.3. Lengths use index 0 and widths
    // index 1, whichever axes they are named for.
    const auto sizeAlong = [this](std::size_t k) {
      return Access{[this, k] { return getPlane().size[k]; },
                    [this, k](double size) {
                      Plane plane = getPlane();
                      plane.size[k] = size;
                      reshape(plane, getDepth());
                    }};
    };
    x(set->holeLengthX, sizeAlong(0), Change::geometry);
    x(set->holeLengthY, sizeAlong(0), Change::geometry);
    x(set->holeWidthY, sizeAlong(1), Change::geometry);
    x(set->holeWidthZ, sizeAlong(1), Change::geometry);
    const bool isUndo = set->holdsPrevious;
    // The level comes before the thickness, since `setThickness` refuses a value in a block while
    // the level gives the hole none of its own. The setter tests the old level first: going from 2
    // to 1 in a block 0.02 deep forgets the stale thickness, and `fitToHost` then takes 0.02. Undo
    // data skips this to keep what was remembered.
    x(set->holeModelLevel,
      Access{[this] { return record_.holeModelLevel; },
             [=, this](uint32_t level) {
               if (!isUndo && !hasOwnThickness()) ownThickness_.reset();  // it begins with that of the block
               record_.holeModelLevel = level;
               fitToHost();
             }},
      Change::geometry);
    x(set->holePosition, refitting(record_.holePosition), Change::geometry);
    x(set->holeThickness,
      Access{[this] { return getThickness(); }, [this](double thickness) { return setThickness(thickness); }},
      Change::geometry);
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
  // Done after the base has filled the set, so that the base cannot override what is shown.
  set->updateSizeVisibility(static_cast<unsigned>(getHostAxis()));
  showPositionsForHost(*set);
}

void PRJHole::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<zyndata::HoleDataSet*>(&next);
  auto* const old = dynamic_cast<zyndata::HoleDataSet*>(&previous);
  if (now && old) {
    // Attributes are compared between both sets, and only a real exchange is recorded.
    if (exchangeAttachment(now->holeMaterial, old->holeMaterial)) record.addChangedAttribute(AttributeType::material);
    if (exchangeAttachment(now->holeResistance, old->holeResistance)) {
      record.addChangedAttribute(AttributeType::resistance);
    }
  }
  Primitive::applyDataSet(next, previous, record);
  if (record.has(Change::geometry)) fitToHost();  // the exact place of undo data is set without it
}

void PRJHole::showPositionsForHost(zyndata::LocationDataSet& set) const {
  // Along the block's axis the place is not free, so that position is hidden. A hole without a
  // block shows all three.
  for (int i = 0; i < 3; ++i) set.setPositionVisible(i, !getHost() || indexToAxis(i) != getHostAxis());
}

// Slots

int PRJHole::getGlobalHoleAxis() const { return isSlot() && getHost() ? toGlobalAxis(getHostAxis()).axis : 0; }

PRJHole::SlotAxes PRJHole::getSlotAxes() {
  const int axis = getGlobalHoleAxis();
  if (axis == 0) return {};
  const auto [a, b] = planeIndices(axis);
  const Vector3D size = getGlobalBox().size();
  // The longer side across the hole is the length: 0.1 along a and 0.3 along b make b the length.
  // Equal sides also give b.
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
  // An axis other than 0 implies a block, so the parent is there whenever it is used.
  return i < 0 ? 0 : static_cast<float>(getParent()->computeGlobalExtentBox().size()[i]);
}

std::unique_ptr<PRJRegionCuboid> PRJHole::createSlotEndPoints() {
  const int along = axisToIndex(getSlotLengthAxis());
  if (along < 0 || !(slotEndLow || slotEndHigh)) return nullptr;
  constexpr float farAway = 1e10f;
  const ZYNDoubleBox slot = getGlobalBox();
  const auto low = static_cast<float>(slot.lo[along]), high = static_cast<float>(slot.hi[along]);
  // Both marks on a slot from 0.2 to 0.5 give a start of 0.2 and a size of 0.3. With one mark,
  // start and end are the same point and the size is 0, for which the 1 passed to `setGlobalSize`
  // stands in.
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
