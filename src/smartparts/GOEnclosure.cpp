/*
 * Builds a box of up to six walls, each a GOBlockWithHoles child laid out from the enclosure's
 * record. One index links the table of walls here, record_.walls and the children, so all six
 * children must exist, in that order, even where a wall is switched off. makeWalls() has to create
 * them before a wall is asked for. Later changes go into the record first; fitWalls() then writes
 * the position and size of the walls anew. The sheets of the walls edit that same record, and
 * wallChanged() carries the result back to the walls.
 */
#include "smartparts/GOEnclosure.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "base/ModelMessageSink.h"
#include "data/DataChangeRecord.h"
#include "datasets/EnclosureDataSet.h"
#include "datasets/HoledCuboidDataSet.h"
#include "datasets/SizeSettings.h"
#include "records/ThermalAttributeRecord.h"

using zyndata::Change;

namespace {

constexpr uint32_t exists = 1;
enum : uint32_t { thick, thin, asTheEnclosure };  // levels of a wall
constexpr uint32_t internal = 0;                  // size definition

// The axis counts from 1, so code that indexes a vector with it subtracts 1. A new order of the
// rows would give stored walls another side.
constexpr struct {
  const char* name;
  int axis;
  Side side;
} walls[] = {{"Wall (Low X)", 1, Side::low},   {"Wall (High X)", 1, Side::high}, {"Wall (Low Y)", 2, Side::low},
             {"Wall (High Y)", 2, Side::high}, {"Wall (Low Z)", 3, Side::low},   {"Wall (High Z)", 3, Side::high}};

bool isPositive(double length) { return length > 0 && !nearlyZero(length) && std::isfinite(length); }
// Equal within rounding does not count as fitting, so that some room remains.
bool fitsIn(double length, double room) { return length < room && !nearlyEqual(length, room); }

}  // namespace

// The walls

void GOEnclosure::makeWalls() {
  for (std::size_t i = 0; i < std::size(walls); ++i) {
    EntityRecord identity;
    identity.setName(walls[i].name);
    // The serial comes from the record, where writeReferences() puts it, so a wall keeps its
    // identity when the enclosure is made again.
    identity.serial = record_.walls[i].identity.serial;
    addChild(std::make_unique<GOBlockWithHoles>(identity));
  }
  checkAndBuild();
}

GOEnclosure& GOEnclosure::operator=(const GOEnclosure& other) {
  // Without this test the walls would be released from the very object that is to be copied.
  if (this == &other) return *this;
  Objects before;
  // The old walls leave first, so that walls arriving with the assignment cannot end up behind
  // them, where the index would miss them.
  releaseChildrenInto(before);
  SmartPart::operator=(other);
  return *this;
}

GOBlockWithHoles& GOEnclosure::getWall(uint32_t index) const {
  return static_cast<GOBlockWithHoles&>(*children_[validWallIndex(index)]);
}

std::optional<std::size_t> GOEnclosure::indexOf(const PRJTransfObj& wall) const {
  const std::size_t index = userChildren().indexOf(wall);
  return index < userChildren().size() ? std::optional(index) : std::nullopt;
}

// An unknown serial gives 0, as the first wall does, so the answer alone does not prove that the
// wall is here.
uint32_t GOEnclosure::wallIndexOfSerial(const zynserial& serial) const {
  const auto found = std::ranges::find_if(userChildren(), [&](const auto& wall) { return wall->hasSerial(serial); });
  return found == userChildren().end() ? 0 : static_cast<uint32_t>(userChildren().indexOf(**found));
}

bool GOEnclosure::isWallPresent(const PRJTransfObj& object) const {
  const auto index = indexOf(object);
  return index && record_.walls[*index].sideExists == exists;
}

// A wall set to asTheEnclosure follows the enclosure, where every level but thick counts as thin.
bool GOEnclosure::isWallThin(const EnclosureWallRecord& wall) const {
  return wall.modelingLevel == asTheEnclosure ? record_.modelingLevel != thick : wall.modelingLevel == thin;
}

double GOEnclosure::wallBuildThickness(const EnclosureWallRecord& wall) const {
  return wall.modelingLevel == asTheEnclosure ? record_.wallThickness : wall.wallThickness;
}

// What a wall adds to the outer size. A thin or absent one adds nothing, although
// wallBuildThickness() still gives it a thickness.
double GOEnclosure::wallExtentThickness(const EnclosureWallRecord& wall) const {
  const bool takesRoom = wall.sideExists == exists && !isWallThin(wall) && wall.modelingLevel <= asTheEnclosure;
  return takesRoom ? wallBuildThickness(wall) : 0;
}

// Unlike wallExtentThickness(), this counts thin walls with their thickness too; it serves the
// checks and limits, not the outer size.
GOEnclosure::WallSum GOEnclosure::sumWallThickness(int axis) const {
  WallSum sum;
  for (std::size_t i = 0; i < std::size(walls); ++i) {
    if (walls[i].axis != axis || record_.walls[i].sideExists != exists) continue;
    sum.thickness += wallBuildThickness(record_.walls[i]);
    ++sum.count;
  }
  return sum;
}

Vector3D GOEnclosure::getOuterSize() const {
  Vector3D outer = record_.size;
  for (std::size_t i = 0; i < std::size(walls); ++i) {
    // With an internal size the walls come on top: 0.4 inside and two thick walls of 0.001 give
    // 0.402. Otherwise the size is the outer one already.
    if (record_.sizeDefinition == internal) outer[walls[i].axis - 1] += wallExtentThickness(record_.walls[i]);
  }
  return outer;
}

// Checks

std::vector<uint32_t> GOEnclosure::validate() const {
  std::vector<uint32_t> problems;
  const auto require = [&](bool isRight, uint32_t problem) {
    if (!isRight) problems.push_back(problem);
  };
  for (uint32_t i = 0; i < 3; ++i) require(isPositive(record_.size[static_cast<int>(i)]), noSizeX + i);
  require(isPositive(record_.wallThickness), noThickness);
  for (uint32_t i = 0; i < std::size(walls); ++i) {
    const EnclosureWallRecord& wall = record_.walls[i];
    // A wall that follows the enclosure is covered by the check of the common thickness, so an
    // unused value of its own does no harm.
    const bool hasOwnThickness = wall.sideExists == exists && wall.modelingLevel != asTheEnclosure;
    require(!hasOwnThickness || isPositive(wall.wallThickness), noWallThickness + i);
  }
  require(std::ranges::any_of(record_.walls, [](const auto& wall) { return wall.sideExists == exists; }), noWalls);
  // Only an outer size has to hold the walls. Two walls of 0.005 in a size of 0.01 leave no room
  // and are refused.
  for (uint32_t i = 0; i < 3 && record_.sizeDefinition != internal; ++i) {
    const int index = static_cast<int>(i);
    require(fitsIn(sumWallThickness(indexToAxis(index)).thickness, record_.size[index]), noRoomInX + i);
  }
  return problems;
}

bool GOEnclosure::checkParameters() const {
  constexpr uint32_t firstMessage = 6;
  const std::vector<uint32_t> problems = validate();
  if (problems.empty()) return true;
  // Problem 1 gives message 6, problem 2 message 7. Only the first problem is posted, even when
  // there are several.
  ModelMessageSink::post(ModelMessageSink::smartParts, ModelMessageSink::error, firstMessage - 1 + problems.front(),
                         getName());
  return false;
}

// Its walls stay when it cannot be built, and their places are stored.
bool GOEnclosure::checkAndBuild() {
  checkParameters();
  if (build()) return true;
  fitWalls();
  return false;
}

bool GOEnclosure::setFromRecord(const EnclosureRecord& record) {
  SmartPart::setFromRecord(record);
  return checkAndBuild();
}

void GOEnclosure::writeReferences(EnclosureRecord& record) const {
  for (std::size_t i = 0; i < userChildren().size(); ++i) record.walls[i].identity = userChildren()[i]->getIdentity();
}

// Size

bool GOEnclosure::resize(const Vector3D& size) {
  const EnclosureRecord before = record_;
  // What the walls add to the recorded size, since the size asked for is the outer one. With 0.4
  // inside and 0.402 outside, a wish for 0.5 is recorded as 0.498. A wish smaller than the walls
  // comes out negative, fails the check and is undone.
  const Vector3D around = getOuterSize() - record_.size;
  for (int i = 0; i < 3; ++i) record_.size[i] = std::abs(size[i]) - around[i];
  if (!checkParameters()) {
    record_ = before;
    return false;
  }
  rebuildLater();
  return build();  // what is read of the walls is right at once, here and after other changes
}

void GOEnclosure::adjustGlobalSize(const Vector3D& size, int mode) {
  const EnclosureRecord before = record_;
  const Vector3D present = getGlobalExtentSize();
  double shortest = INFINITY;
  for (int i = 0; i < 3; ++i) {
    // A size of zero leaves that axis alone, so its present extent counts.
    shortest = std::min(shortest, nearlyZero(size[i]) ? present[i] : std::abs(size[i]));
  }
  // When two walls do not fit into the shortest side, each gets a quarter of it, which leaves half
  // for the inside: with a side of 0.004, a thickness of 0.003 becomes 0.001. The walls' own
  // thicknesses are overwritten too. If the size is then refused, the saved record brings them all
  // back.
  if (!fitsIn(2 * record_.wallThickness, shortest)) {
    record_.wallThickness = shortest / 4;
    for (EnclosureWallRecord& wall : record_.walls) wall.wallThickness = shortest / 4;
  }
  if (!takeGlobalSize(size, mode)) record_ = before;
}

ZYNDoubleBox GOEnclosure::getLocalBoundingBox() {
  return isValid() ? ZYNDoubleBox::fromOriginAndSize({}, getOuterSize(), false, 3) : ZYNDoubleBox();
}

// The pieces. A wall has the whole outer size across its normal, so that walls overlap at the edges.

BlockWithHolesRecord GOEnclosure::describeWall(const GOBlockWithHoles& wall) const {
  // A block that is not among the children is described as the first wall.
  const std::size_t index = indexOf(wall).value_or(0);
  const EnclosureWallRecord& settings = record_.walls[index];
  const auto& [name, axis, side] = walls[index];
  BlockWithHolesRecord block;
  block.sizeLengthUnit = record_.lengthUnit;
  block.size = getOuterSize();
  block.size[axis - 1] = wallBuildThickness(settings);
  block.collapsed = isWallThin(settings);
  // A thin wall keeps its thickness in the size but is marked as collapsed, to 1 on a low side and
  // to 3 on a high one.
  block.collapsedTo = !block.collapsed ? 0 : side == Side::low ? 1 : 3;
  block.holeDirection = static_cast<uint32_t>(axis);
  return block;
}

void GOEnclosure::fitWalls() {
  const Vector3D outer = getOuterSize();
  for (uint32_t i = 0; i < std::size(walls); ++i) {
    GOBlockWithHoles& wall = getWall(i);
    const BlockWithHolesRecord block = describeWall(wall);
    const int normal = walls[i].axis - 1;
    Vector3D corner;
    // A low wall starts at the origin, a high one ends at the outer size: 0.402 less a thickness
    // of 0.001 puts its corner at 0.401.
    if (walls[i].side == Side::high) corner[normal] = outer[normal] - block.size[normal];
    wall.setRelativeTransform(Transform3D::makeTranslation(corner));
    wall.setFromRecord(block);
  }
}

void GOEnclosure::makePrimitives() {
  fitWalls();
  for (uint32_t i = 0; i < std::size(walls); ++i) {
    // An absent wall loses its primitives but stays a child, because the others are found by
    // index. This comes after fitWalls(), which sets the records of all six walls, absent ones
    // included.
    if (record_.walls[i].sideExists != exists) getWall(i).deletePrimitives();
  }
}

// A power is not shared out among the walls; what keeps a temperature or conducts reaches them all.
void GOEnclosure::handDownHeat() {
  Interface::IProperty* thermal = getAttribute(AttributeType::thermal);
  // A temperature passes whatever its power is; another model passes only with a power of 0.
  if (thermal && thermal->getThermalModel() != ThermalModel::temperature && thermal->getPower() != 0) thermal = nullptr;
  for (const auto& wall : userChildren()) wall->setInherited(AttributeType::thermal, thermal);
}

uint32_t GOEnclosure::countPrimitives() {
  if (!isValid()) return 0;
  return countWalls();
}

uint32_t GOEnclosure::countWalls() const {
  return static_cast<uint32_t>(std::ranges::count(record_.walls, exists, &EnclosureWallRecord::sideExists));
}

// Searches inside the walls only. The serial of a wall itself is not compared here, so the six
// places stay filled.
std::unique_ptr<PRJTransfObj> GOEnclosure::removeChild(const zynserial& serial) {
  for (const auto& wall : userChildren()) {
    if (auto removed = wall->asComposite()->removeChild(serial)) return removed;
  }
  return nullptr;
}

GOGenericObject::Pieces GOEnclosure::decompose() {
  if (!build()) return {};
  Pieces all;
  all.assembly = std::make_unique<PRJAssembly>(static_cast<const PRJComposite&>(*this));
  for (uint32_t i = 0; i < std::size(walls); ++i) {
    if (record_.walls[i].sideExists != exists) continue;
    Pieces ofWall = getWall(i).takeApart();
    // One wall that cannot be taken apart gives up the whole result, rather than returning an
    // enclosure with a side missing.
    if (!ofWall.assembly) return {};
    ofWall.assembly->makeNewSerial();
    ofWall.assembly->setName(getWall(i).getName());
    std::ranges::move(ofWall.attributes, std::back_inserter(all.attributes));
    all.assembly->addChild(std::move(ofWall.assembly));
  }
  return all;
}

// Values

void GOEnclosure::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::EnclosureDataSet*>(&all)) {
    x(set->sizeLengthUnit, record_.lengthUnit, Change::parameter);
    x(set->ownSize, record_.size, Change::geometry);
    x(set->wallThickness, record_.wallThickness, Change::geometry);
    x(set->sizeDefinition, record_.sizeDefinition, Change::geometry);
    x(set->modelingLevel, record_.modelingLevel, Change::geometry);
  }
  SmartPart::exchange(x, all);
}

void GOEnclosure::fillDataSet(zyndata::DataSet& all) {
  SmartPart::fillDataSet(all);
  auto* const set = dynamic_cast<zyndata::EnclosureDataSet*>(&all);
  if (!set) return;
  set->wallsTakeRoom =
      std::ranges::any_of(record_.walls, [this](const auto& wall) { return wallExtentThickness(wall) > 0; });
  if (const auto limits = getExternalSizeLimits()) {
    const auto& [minimum, maximum] = *limits;
    set->setExternalSizeLimits(minimum.x, minimum.y, minimum.z, maximum);
  } else {
    // The set may still hold limits from a time when the size was the outer one.
    set->clearExternalSizeLimits();
  }
}

std::optional<GOEnclosure::SizeLimits> GOEnclosure::getExternalSizeLimits() const {
  if (record_.sizeDefinition == internal) return std::nullopt;
  SizeLimits limits{{}, 0};
  for (int i = 0; i < 3; ++i) {
    const auto [thickness, count] = sumWallThickness(indexToAxis(i));
    limits.minimumSize[i] = thickness;
    if (count == 0) continue;
    // The thickness at which the walls of this axis would fill it. The smallest share wins, and 0
    // means none so far: sizes of 0.4, 0.3 and 0.2 with two walls each give 0.2, 0.15 and 0.1, so
    // the limit is 0.1.
    const double share = record_.size[i] / count;
    limits.maximumThickness = limits.maximumThickness == 0 ? share : std::min(limits.maximumThickness, share);
  }
  return limits;
}

void GOEnclosure::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  SmartPart::applyDataSet(next, previous, record);
  // Comes after the base class, so that the check and the build see the new values.
  if (record.has(Change::geometry)) checkAndBuild();
}

void GOEnclosure::getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group) {
  SmartPart::getFaceAttributes(type, group);
  if (type == AttributeType::radiation || type == AttributeType::surfaceExchange) {
    promoteFaceSevenAttachment(type, group);
  }
}

void GOEnclosure::fillSizeFields(zyndata::GenObjSizeDataSet& set) const {
  zyndata::fillSizeSettings(set, record_.size, record_.lengthUnit);
}

void GOEnclosure::applySizeUnit(zyndata::GenObjSizeDataSet& next, zyndata::GenObjSizeDataSet& previous,
                                zyndata::DataChangeRecord& record) {
  zyndata::exchangeSizeUnit(record_.lengthUnit, next, previous, record);
}

// The sheets of the walls

void GOEnclosure::wallChanged() {
  // Marked as changed first, so that the build that follows takes the new settings in.
  rebuildLater();
  checkAndBuild();
}

void GOEnclosure::exchangeWall(const GOBlockWithHoles& wall, zyndata::Exchange& x, zyndata::HoledCuboidDataSet& set) {
  const auto index = indexOf(wall);
  if (!index) return;
  // The wall's sheet edits the enclosure's record, because fitWalls() overwrites the wall's own.
  // The length unit is common to all: changing it on one sheet changes it for the whole enclosure.
  EnclosureWallRecord& settings = record_.walls[*index];
  x(set.sizeLengthUnit, record_.lengthUnit, Change::parameter);
  x(set.sideExists, settings.sideExists, Change::geometry, Change::flag5, Change::flag2, Change::flag3);
  x(set.wallThickness, settings.wallThickness, Change::geometry);
  x(set.modelingLevel, settings.modelingLevel, Change::geometry);
}

void GOEnclosure::showWall(const GOBlockWithHoles& wall, zyndata::HoledCuboidDataSet& set) {
  const auto index = indexOf(wall);
  if (!index) return;
  set.enclosureWall = static_cast<unsigned>(*index);
  // With a single wall left this passes false; validate() refuses an enclosure that has none.
  set.updateWallVisibility(countWalls() >= 2);
}
