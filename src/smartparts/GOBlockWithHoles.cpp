/*
 * Cuts a block around its holes and builds the cuboids that remain. The block and the holes that
 * take part are projected onto the plane across the hole direction, cut there into rectangles, and
 * each rectangle gets its depth back as a piece. The shape comes from the block's own record, but
 * for a wall the enclosure describes it, and most edits of a wall are refused or handed to the
 * enclosure. After a change of size or direction the holes have to be refitted before the pieces
 * are made. The map of fills points into the primitives and has to be emptied with them.
 */
#include "smartparts/GOBlockWithHoles.h"

#include <algorithm>
#include <cmath>

#include "data/DataChangeRecord.h"
#include "datasets/HoledCuboidDataSet.h"
#include "datasets/SizeSettings.h"
#include "geometry/PRJResistanceCuboid.h"
#include "model/Successor.h"
#include "smartparts/GOEnclosure.h"
#include "smartparts/SectionCut.h"

using zyndata::Access;
using zyndata::Change;

namespace {

enum : uint32_t { solidFilling, thinFilling };     // model levels of a filled hole; any other: as deep as the block
enum : uint32_t { byMaterial = 1, byResistance };  // what replaces a hole; any other: nothing

constexpr double leastShare = 1e-4;  // of a size, which pieces can differ in

// A hole that fails one of these tests does not cut the block, which stays solid there.
bool takesPart(const PRJHole& hole) {
  return hole.state.deactivated != 1 && hole.getHoleKind() == 0 && isAvailableInProduct(hole.getAvailabilityMask());
}

bool isFilled(const PRJHole& hole) {
  return hole.getReplaceWith() == byMaterial || hole.getReplaceWith() == byResistance;
}

}  // namespace

GOBlockWithHoles::GOBlockWithHoles(const PRJSolidCuboid& solid) : SmartPart(solid.getIdentity()) {
  succeed(*this, solid);
  passOnFinish(*this, solid);
  const Transform3D &place = solid.getRelativeTransform(), turn = place.rotationOnly();
  // The scaling of the solid moves into the size: rows of length 0.2 with a scale of -1 give 0.2.
  // The transform set below therefore has a scale of 1, or the block would be scaled twice.
  for (int i = 0; i < 3; ++i) record_.size[i] = place.row(i).length() * std::abs(place.scale());
  setRelativeTransform({{turn.row(0), turn.row(1), turn.row(2)}, place.translation(), 1});
  record_.sizeLengthUnit = state.lengthUnit;
  if (solid.getCollapsedTo() != 0) setCollapse(solid.getCollapsedTo(), solid.getCollapseDirection());
}

// Turns a negative size around without moving the space it covers: position 5 with size -2 becomes
// position 3 with size 2.
void GOBlockWithHoles::derive(BlockWithHolesRecord& record) {
  for (int i = 0; i < 3; ++i) {
    if (record.size[i] >= 0) continue;
    record.position[i] += record.size[i];
    record.size[i] = -record.size[i];
  }
}

// Null for a block without a parent or in anything but an enclosure. The type code is what permits
// the static cast.
WallOwner* GOBlockWithHoles::getWallOwner() const {
  PRJComposite* const parent = getParent();
  return parent && parent->getTypeCode() == TypeCode::enclosure ? static_cast<GOEnclosure*>(parent) : nullptr;
}

bool isWall(const PRJTransfObj& object) {
  const auto* const block = dynamic_cast<const GOBlockWithHoles*>(&object);
  return block && block->isEnclosureWall();
}

bool GOBlockWithHoles::setFromRecord(const BlockWithHolesRecord& record) {
  // For a wall the given record is ignored, and the description by its enclosure is taken instead.
  SmartPart::setFromRecord(isEnclosureWall() ? getWallOwner()->describeWall(*this) : record);
  refitHoles();
  return isValid();
}

std::vector<uint32_t> GOBlockWithHoles::validate() const {
  std::vector<uint32_t> problems;
  for (uint32_t i = 0; i < 3; ++i) {
    const double size = record_.size[static_cast<int>(i)], place = record_.position[static_cast<int>(i)];
    // Far from the origin a double can no longer tell the faces of a small block apart. With size
    // 1 at 1e13 the added 1e-4 is rounded away, so the block is invalid; at 1e6 it still counts.
    const bool isLost = place + size * leastShare == place;  // in the place, so far out
    if (nearlyZero(size) || !std::isfinite(size) || !std::isfinite(place) || isLost) problems.push_back(noSizeX + i);
  }
  return problems;
}

bool GOBlockWithHoles::resize(const Vector3D& size) {
  BlockWithHolesRecord wanted = record_;
  // The sign is dropped, so resizing cannot move the low corner through derive. The holes are
  // refitted only once the new record has been accepted.
  wanted.size = {std::abs(size.x), std::abs(size.y), std::abs(size.z)};
  if (isEnclosureWall() || !tryRecord(wanted)) return false;
  refitHoles();
  return true;
}

void GOBlockWithHoles::setCollapse(int to, int direction) {
  if (isEnclosureWall()) return;
  // The direction is kept even when nothing is collapsed, because the holes run along it. Both
  // values are set before refitting, since the holes ask their host for them.
  record_.collapsed = to != 0;
  record_.collapsedTo = static_cast<uint32_t>(to);
  record_.holeDirection = static_cast<uint32_t>(direction);
  refitHoles();
  rebuildLater();
}

void GOBlockWithHoles::writeReferences(BlockWithHolesRecord& record) const {
  // The shape overwrites the whole record, and that of a wall comes without an identity, so the
  // identity has to be written afterwards.
  record = getShape();
  record.identity = getIdentity();
}

void GOBlockWithHoles::moved() {
  if (WallOwner* const owner = getWallOwner()) owner->wallChanged();
}

// The holes

std::vector<PRJHole*> GOBlockWithHoles::getHoles() const {
  // The static cast relies on takeChild, which refuses any child that is not a hole.
  std::vector<PRJHole*> holes;
  for (const auto& child : userChildren()) holes.push_back(static_cast<PRJHole*>(child.get()));
  return holes;
}

void GOBlockWithHoles::refitHoles() {
  for (PRJHole* const hole : getHoles()) hole->fitToHost();
}

bool GOBlockWithHoles::takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) {
  // The plain pointer is taken first, because the base class may take over the child. Fitting
  // waits until the hole belongs to this block, whose size it needs.
  auto* const hole = dynamic_cast<PRJHole*>(child.get());
  if (!hole || !SmartPart::takeChild(child, place)) return false;
  hole->fitToHost();
  return true;
}

void GOBlockWithHoles::childLeft(PRJTransfObj& child) {
  // The map is keyed by address, and isMaterialHoleFill follows the keys, so no entry may outlast
  // its hole.
  fills_.erase(static_cast<const PRJHole*>(&child));
  SmartPart::childLeft(child);
}

bool GOBlockWithHoles::hasHoleWithMaterial() const {
  return std::ranges::any_of(getHoles(),
                             [](const PRJHole* hole) { return hole->getAttribute(AttributeType::material); });
}

bool GOBlockWithHoles::isMaterialHoleFill(const PRJTransfObj& object) const {
  // Only the pieces kept in the map are compared, so a further piece of the same hole is not
  // recognised.
  return std::ranges::any_of(
      fills_, [&](const auto& fill) { return fill.second == &object && fill.first->getReplaceWith() == byMaterial; });
}

double GOBlockWithHoles::getSolidVolume(const ZYNDoubleBox& box) {
  double volume = box.volume();
  // Each hole is subtracted by itself, filled or not. From a box of 10, two holes of 2 that share
  // 1 leave 6, not 7.
  for (PRJHole* const hole : getHoles()) {
    ZYNDoubleBox shared;
    if (hole->getGlobalBox().intersectSolid(shared, box)) volume -= shared.volume();
  }
  return volume;
}

PRJTransfObj* GOBlockWithHoles::getHoleRepresentative(const PRJHole& hole) {
  // The map is filled while the pieces are made, so the block must be built before the lookup.
  // Null also means that the hole has no fill.
  if (!build()) return nullptr;
  const auto fill = fills_.find(&hole);
  return fill == fills_.end() ? nullptr : fill->second;
}

// The pieces

void GOBlockWithHoles::deletePrimitives() {
  // The map goes first, as its values point to the primitives that are deleted next.
  fills_.clear();
  SmartPart::deletePrimitives();
}

void GOBlockWithHoles::makePrimitives() {
  fills_.clear();
  // Refitting comes before the planes of the holes are read below, so that the cuts match the
  // present size and direction.
  refitHoles();
  const auto [a, b] = planeIndices(getCollapseDirection());
  const Vector3D low = record_.position, high = record_.position + record_.size;
  const std::vector<PRJHole*> holes = getHoles();
  std::vector<HoleCut> cuts;
  for (std::size_t i = 0; i < holes.size(); ++i) {
    if (!takesPart(*holes[i])) continue;
    const auto [position, size] = holes[i]->getPlane();
    // The fill number is the index of the hole plus one, because 0 stands for a hole left open.
    // The third hole, index 2, gets 3, and the loop below subtracts the one again.
    cuts.push_back({position, size, isFilled(*holes[i]) ? static_cast<int>(i + 1) : 0});
  }
  int counter = 0;
  // Sections without a fill become solid pieces. Those with a band are named after it, and only
  // the others advance the counter, so their numbers have no gaps.
  for (const Section& section : cutIntoSections({low[a], low[b]}, {high[a], high[b]}, cuts)) {
    if (section.fill != 0) {
      addFill(*holes[static_cast<std::size_t>(section.fill - 1)], section);
    } else if (section.band != 0) {
      addPiece<PRJSolidCuboid>("Section " + std::to_string(section.band), section, nullptr);
    } else {
      addPiece<PRJSolidCuboid>(makeSectionName(++counter), section, nullptr);
    }
  }
  // Deactivated holes were passed over when cutting. They get their marks here, if their kind and
  // the product would otherwise let them take part.
  for (const PRJHole* const hole : holes) {
    const bool isThere = hole->getHoleKind() == 0 && isAvailableInProduct(hole->getAvailabilityMask());
    if (hole->state.deactivated == 1 && isThere) markDeactivated(*hole);
  }
}

// A piece is as deep as the block and collapsed with it, unless it fills a hole that has a depth of its own.
template <class Solid>
Solid& GOBlockWithHoles::addPiece(std::string_view name, const Section& section, const PRJHole* filled) {
  // A direction that names no axis gives a negative index, and the depth is then taken along x.
  const int along = std::max(axisToIndex(getCollapseDirection()), 0);
  const auto plane = planeIndices(getCollapseDirection());
  Vector3D corner = record_.position, size = record_.size;
  for (int k = 0; k < 2; ++k) {
    corner[plane[k]] = section.low[k];
    size[plane[k]] = section.high[k] - section.low[k];
  }
  const bool hasOwnDepth =
      filled && (filled->getModelLevel() == solidFilling || filled->getModelLevel() == thinFilling);
  if (hasOwnDepth) {
    const uint32_t face = filled->getFacePosition();
    const double rest = size[along] - filled->getThickness();
    // With a block 10 deep and a filling of thickness 2, the rest is 8: face 3 moves the piece by
    // 8 to the high side, face 2 by 4 to the middle, and any other leaves it at the low side.
    corner[along] += face == 3 ? rest : face == 2 ? rest / 2 : 0;
    size[along] = filled->getThickness();
  }
  Solid& piece = add<Solid>(name, corner, size);
  // A thin filling becomes a plate at its own face. A solid filling with its own depth keeps its
  // volume even in a collapsed block, while all other pieces follow the block.
  if (hasOwnDepth && filled->getModelLevel() == thinFilling) {
    piece.setCollapse(static_cast<int>(filled->getFacePosition()), getCollapseDirection());
  } else if (!hasOwnDepth && isBlockCollapsed()) {
    piece.setCollapse(getCollapsedTo(), getCollapseDirection());
  }
  return piece;
}

void GOBlockWithHoles::addFill(const PRJHole& hole, const Section& section) {
  const bool isSolid = hole.getReplaceWith() == byMaterial;
  PRJTransfObj* const fill = isSolid
                                 ? static_cast<PRJTransfObj*>(&addPiece<PRJSolidCuboid>(hole.getName(), section, &hole))
                                 : &addPiece<PRJResistanceCuboid>(hole.getName(), section, &hole);
  const uint32_t type = isSolid ? AttributeType::material : AttributeType::resistance;
  if (Interface::IProperty* const attribute = hole.getAttribute(type)) fill->attachAttribute(*attribute);
  // A hole cut into several sections comes here once for each. Every piece gets the attribute, but
  // try_emplace keeps the first as the representative.
  fills_.try_emplace(&hole, fill);
}

// The block is solid there; a deactivated cuboid shows where the hole would be.
void GOBlockWithHoles::markDeactivated(const PRJHole& hole) {
  const auto plane = planeIndices(getCollapseDirection());
  const auto [position, extent] = hole.getPlane();
  Vector3D corner, size = record_.size;
  for (int k = 0; k < 2; ++k) {
    const int i = plane[k];
    // The hole is clipped to the block: from -1 with extent 3 in a block from 0 to 10, the corner
    // is 0 and the size 2. A hole wholly outside gets no mark, and the negated test also stops at
    // a size that is not a number.
    corner[i] = std::max(position[k], record_.position[i]);
    size[i] = std::min(position[k] + extent[k], record_.position[i] + record_.size[i]) - corner[i];
    if (!(size[i] > 0)) return;
  }
  add<PRJSolidCuboid>("Hiden hole", corner, size).state.deactivated = 1;
}

// What is too long loses the end of the parent's name first.
std::string GOBlockWithHoles::makeSectionName(int counter) const {
  std::string parent = getParent() ? std::string(getParent()->getName()) + ' ' : "", name = getName(),
              number = " Cub" + std::to_string(counter);
  // Each pass measures the total again and cuts only what is still too much. If the limit were 10,
  // "Encl ", "Wall" and " Cub1" would be 4 too long and give "EWall Cub1". The number comes last,
  // so that pieces stay distinct as long as possible.
  for (std::string* const part : {&parent, &name, &number}) {
    const std::size_t length = parent.size() + name.size() + number.size();
    const std::size_t excess = length - std::min(length, EntityRecord::maxNameLength);
    part->resize(part->size() - std::min(part->size(), excess));
  }
  return parent + name + number;
}

void GOBlockWithHoles::accept(ZYNVisitor& visitor) {
  // Visitors pass by an open side, although it remains a child of its enclosure.
  if (!isOpenSide()) SmartPart::accept(visitor);
}

// Boxes

ZYNDoubleBox GOBlockWithHoles::getLocalBoundingBox() {
  if (!canBuild()) return {};
  const int i = axisToIndex(getCollapseDirection());
  if (!isBlockCollapsed() || getCollapsedTo() == 0 || i < 0) return getFullBox();
  Vector3D low = record_.position, high = low + record_.size;
  // For a block from 0 to 10, 3 puts the plate at 10, 2 at 5 and anything else at 0. The high
  // corner is read here and may be overwritten only afterwards.
  low[i] = getCollapsedTo() == 3 ? high[i] : getCollapsedTo() == 2 ? (low[i] + high[i]) / 2 : low[i];
  high[i] = low[i];
  return ZYNDoubleBox::fromCorners(low, high, true, getCollapseDirection());
}

ZYNDoubleBox GOBlockWithHoles::getGlobalBounds() {
  // Building first makes sure that the pieces exist when their boxes are united below; a block
  // that cannot be built has empty bounds.
  if (!build()) return {};
  ZYNDoubleBox bounds = getGlobalBox();
  for (const Children* const list : {&primitives(), &userChildren()}) {
    for (const auto& child : *list) uniteBoxes(bounds, child->getInflatedBox());
  }
  return bounds;
}

PRJTransfObj::InflationBox GOBlockWithHoles::getInflationBoxForDimension(int dimension) {
  if (!build()) return {};
  // The flag tells whether there is any piece or hole whose box could add to that of the block.
  InflationBox result{getInflationBox(3).box, !primitives().empty() || !userChildren().empty()};
  for (const Children* const list : {&primitives(), &userChildren()}) {
    for (const auto& child : *list) uniteBoxes(result.box, child->getEffectiveInflationBox(dimension).box);
  }
  return result;
}

void GOBlockWithHoles::resetInflationBox(BoxCache& cache) {
  SmartPart::resetInflationBox(cache);
  for (PRJHole* const hole : getHoles()) hole->resetInflationBox(cache);
}

// Values

void GOBlockWithHoles::offerSettings(zyndata::LocationDataSet& set) const {
  SmartPart::offerSettings(set);
  // The general collapse setting gives way to the hole direction and collapse of this sheet. It is
  // switched off after the base class has made its offers, so that the base cannot switch it on
  // again.
  set.collapse.setValid(false);
  auto* const own = dynamic_cast<zyndata::HoledCuboidDataSet*>(&set);
  if (!isEnclosureWall()) {
    if (own) own->setBlockWithHoles();
    return;
  }
  // These follow from the enclosure, so a wall does not offer them. The casts bring the different
  // kinds of setting to one type for the list.
  for (zyndata::Property* const setting :
       {static_cast<zyndata::Property*>(&set.position), static_cast<zyndata::Property*>(&set.localizeGrid),
        static_cast<zyndata::Property*>(&set.deActivate), static_cast<zyndata::Property*>(&set.hide)}) {
    setting->setValid(false);
  }
  if (!own) return;
  own->ownSize.setValid(false);
  own->holeDirection.setValid(false);
  own->collapseTo.setValid(false);
}

void GOBlockWithHoles::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::HoledCuboidDataSet*>(&all);
  if (set && getWallOwner()) {
    getWallOwner()->exchangeWall(*this, x, *set);
  } else if (set) {
    x(set->sizeLengthUnit, record_.sizeLengthUnit, Change::parameter);
    const auto sizeAlong = [this](int i) {
      // A new size goes straight into the record, so the setter itself has to refit the holes.
      return Access{[this, i] { return record_.size[i]; },
                    [this, i](double size) { record_.size[i] = size, refitHoles(); }};
    };
    x(set->ownSize[0], sizeAlong(0), Change::geometry, Change::holes);
    x(set->ownSize[1], sizeAlong(1), Change::geometry, Change::holes);
    x(set->ownSize[2], sizeAlong(2), Change::geometry);
    // setCollapse takes both values, so each of these two setters passes on the present one of the
    // other. A new direction is thus already in place when the collapse is exchanged.
    x(set->holeDirection,
      Access{[&] { return record_.holeDirection; },
             [&](uint32_t axis) { setCollapse(getCollapsedTo(), static_cast<int>(axis)); }},
      Change::geometry);
    x(set->collapseTo,
      Access{[&] { return record_.collapsedTo; },
             [&](uint32_t to) { setCollapse(static_cast<int>(to), getCollapseDirection()); }},
      Change::geometry);
  }
  SmartPart::exchange(x, all);
}

void GOBlockWithHoles::fillDataSet(zyndata::DataSet& all) {
  SmartPart::fillDataSet(all);
  auto* const set = dynamic_cast<zyndata::HoledCuboidDataSet*>(&all);
  // The enclosure writes its values last, over whatever the base class has put into the sheet.
  if (set && getWallOwner()) getWallOwner()->showWall(*this, *set);
}

void GOBlockWithHoles::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                    zyndata::DataChangeRecord& record) {
  SmartPart::applyDataSet(next, previous, record);
  // The enclosure is told once, after all values have been applied, and only if the geometry is
  // marked as changed.
  if (getWallOwner() && record.has(Change::geometry)) getWallOwner()->wallChanged();
}

void GOBlockWithHoles::appendEditedAlong(std::vector<PRJEntity*>& list) {
  if (isEnclosureWall()) list.push_back(getParent());
}

void GOBlockWithHoles::fillSizeData(zyndata::GenObjSizeDataSet& set) const {
  zyndata::fillSizeSettings(set, record_.size, record_.sizeLengthUnit);
}

void GOBlockWithHoles::applySizeLengthUnit(zyndata::GenObjSizeDataSet& next, zyndata::GenObjSizeDataSet& previous,
                                           zyndata::DataChangeRecord& record) {
  // Only the unit is handed over, so the size in the record stays as it is.
  zyndata::exchangeSizeUnit(record_.sizeLengthUnit, next, previous, record);
}
