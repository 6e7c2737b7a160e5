/*
 * Turns a die's record, its list of rectangles and its grid of cells into one solid block with a
 * flat heat source on top for each source in force. listSources() makes that choice in one place,
 * so the primitives, their count and the total power agree. Lists that are not in force stay in
 * memory and are still edited, scaled and stored. The methods that change rows, cells or powers
 * directly call rebuildLater(), since the powers sit in attributes of the plates and reach them by
 * a new build.
 */
#include "smartparts/GODie.h"

#include <algorithm>
#include <cmath>

#include "base/NearlyEqual.h"
#include "datasets/DieDataSet.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSourceCuboid.h"
#include "records/RecordExchange.h"
#include "records/RecordText.h"
#include "smartparts/ChildCount.h"

using zyndata::Access;
using zyndata::Change;
using zyndata::DieDataSet;
using zyndata::DiePowerGrid;

namespace {

// The solver drops a source of nothing, and with it the place where results are read.
double shownPower(double power) { return std::max(power, 1e-30); }

// The order matters: isOutside() reads the start and the end of an axis at 2 * axis and 2 * axis +
// 1.
PlaneRectangle rectangleOf(const DieSourceRow& row) { return {row.xStart, row.xEnd, row.yStart, row.yEnd}; }

}  // namespace

// A size of -0.02 becomes 0.02, so that after this only zero and non-finite sizes are left for
// validate() to refuse.
void GODie::derive(DieRecord& record) {
  for (int i = 0; i < 3; ++i) record.size[i] = std::abs(record.size[i]);
}

// Checks

std::vector<uint32_t> GODie::validate() const {
  std::vector<uint32_t> problems;
  for (int i = 0; i < 3; ++i) {
    const double size = record_.size[i];
    // The numbers of the three axes follow each other: a bad z size gives noSizeX + 2, which is
    // noSizeZ.
    if (!std::isfinite(size) || nearlyZero(size)) problems.push_back(noSizeX + static_cast<uint32_t>(i));
  }
  if (hasRectangles()) {
    const std::vector<PlaneRectangle> sources = getRectangles();
    const bool isBad = std::ranges::any_of(sources, [this](const PlaneRectangle& source) {
      return isOutside(source) || source[0] == source[1] || source[2] == source[3];
    });
    const std::vector<std::size_t> overlaps = findOverlaps(sources);
    bool isFree = true;
    // A rectangle is free when findOverlaps() gives its own index; another index means an overlap.
    for (std::size_t i = 0; i < overlaps.size(); ++i) isFree = isFree && overlaps[i] == i;
    // A bad source reports both problems, 4 and 5; good ones that merely overlap report 5 alone.
    if (isBad) problems.push_back(badSource);
    if (isBad || !isFree) problems.push_back(badOrOverlappingSource);
  }
  if (!namesMaterial()) problems.push_back(noMaterial);
  if (hasCells() && tooManyPrimitives({record_.numberInX, record_.numberInY})) problems.push_back(tooManySources);
  return problems;
}

// Only the end has a tolerance, so an edge meant to lie on the rim may pass it by a rounding
// error. The start must lie from 0 to the size exactly. NaN fails the comparisons with 0 and so
// counts as outside.
bool GODie::isOutside(const PlaneRectangle& source) const {
  for (int axis = 0; axis < 2; ++axis) {
    const double start = source[2 * axis], end = source[2 * axis + 1], size = record_.size[axis];
    const bool fits = start >= 0 && start <= size && end >= 0 && (end <= size || nearlyEqual(end, size));
    if (!fits) return true;
  }
  return false;
}

uint32_t GODie::validateSourceTable(std::span<const PlaneRectangle> sources, std::vector<unsigned>& flags) const {
  uint32_t worst = 0;
  const std::vector<std::size_t> overlaps = findOverlaps(sources);
  for (std::size_t i = 0; i < sources.size(); ++i) {
    const PlaneRectangle& source = sources[i];
    // Written as a negated less-than, so that reversed edges and NaN are bad as well as rectangles
    // without an area.
    const bool isBad = isOutside(source) || !(source[0] < source[1] && source[2] < source[3]);
    const bool isFree = overlaps[i] == i;
    flags.at(i) = isBad || !isFree;
    // Keeps the gravest finding: one overlap (1) and one rectangle outside (2) give 2, in whatever
    // order they come.
    worst = std::max(worst, isBad ? 2u : isFree ? 0u : 1u);
  }
  return worst;
}

// Size

bool GODie::resize(const Vector3D& size) {
  DieRecord wanted = record_;
  wanted.size = size;
  return tryRecord(wanted);
}

ZYNDoubleBox GODie::getLocalBoundingBox() {
  if (!isValid()) return {};
  return {0, record_.size.x, 0, record_.size.y, 0, record_.size.z, false, 3};
}

// The sources

std::vector<PlaneRectangle> GODie::getRectangles() const {
  std::vector<PlaneRectangle> sources;
  std::ranges::transform(rows_, std::back_inserter(sources), rectangleOf);
  return sources;
}

// At most one kind is in force. Type 0 gives a single source over the full top face; another type
// with neither rectangles nor cells gives none.
std::vector<DieSourceRow> GODie::listSources() const {
  if (hasRectangles()) return rows_;
  if (hasCells()) return listCells();
  if (record_.dissipationType != 0) return {};
  return {{0, record_.size.x, 0, record_.size.y, record_.uniformPower, "Uniform Dissipation"}};
}

// One without a power that makes sense has no source.
std::vector<DieSourceRow> GODie::listCells() const {
  const uint64_t columns = record_.numberInX, lines = record_.numberInY;
  // Multiplied in 64 bits so that two large counts cannot overflow, and capped so that a list
  // shorter than the grid is not read past its end. With no columns or no lines the count is 0,
  // and the loop with its division by columns is not entered.
  const uint64_t count = std::min<uint64_t>(columns * lines, cells_.size());
  const double width = record_.size.x / static_cast<double>(columns);
  const double depth = record_.size.y / static_cast<double>(lines);
  std::vector<DieSourceRow> sources;
  for (uint64_t i = 0; i < count; ++i) {
    if (!(cells_[i] >= 0)) continue;
    const auto x = static_cast<double>(i % columns), y = static_cast<double>(lines - 1 - i / columns);
    // Named after the cell, not after its place in the result: a skipped cell leaves a gap in the
    // numbers.
    sources.push_back(
        {x * width, (x + 1) * width, y * depth, (y + 1) * depth, cells_[i], "Source" + std::to_string(i + 1)});
  }
  return sources;
}

// The block and a plate for each source: 2 for a uniform die, 26 for 5 by 5 cells when none is
// skipped.
uint32_t GODie::countPrimitives() { return isValid() ? static_cast<uint32_t>(1 + listSources().size()) : 0; }

double GODie::computeTotalPower() const {
  double sum = 0;
  for (const DieSourceRow& source : listSources()) sum += source.power;
  return static_cast<float>(sum);
}

// The plates lie at z = size.z, the top face. A source without power still gets its plate, with
// the tiny power from shownPower().
void GODie::makePrimitives() {
  add<PRJSolidCuboid>(getName(), Vector3D(), record_.size).state.lengthUnit = record_.lengthUnit;
  for (const DieSourceRow& source : listSources()) {
    constexpr double thickness = 1e-6;  // of the full box of the plate
    auto& plate = add<PRJSourceCuboid>(source.name, Vector3D(source.xStart, source.yStart, record_.size.z),
                                       Vector3D(source.xEnd - source.xStart, source.yEnd - source.yStart, thickness));
    plate.state.lengthUnit = record_.lengthUnit;
    plate.setCollapse(1, 3);
    plate.attachAttribute(generate(makeHeatSource(source.name.c_str(), shownPower(source.power))));
  }
}

GOGenericObject::Pieces GODie::decompose() {
  Pieces pieces = copyPrimitives();
  if (pieces.assembly) pieces.assembly->detachAttribute(AttributeType::material);
  return pieces;
}

void GODie::appendDiscreteRow(const DieSourceRow& row) {
  constexpr std::size_t longestName = 39;
  rows_.push_back(row);
  // Cuts the copy in the list to its first 39 characters; the caller's row stays as it is.
  if (rows_.back().name.size() > longestName) rows_.back().name.resize(longestName);
  rebuildLater();
}

void GODie::appendTotalCoveragePowers(std::span<const double> powers) {
  cells_.insert(cells_.end(), powers.begin(), powers.end());
  rebuildLater();
}

void GODie::clearDiscreteRows() {
  rows_.clear();
  rebuildLater();
}

void GODie::clearTotalCoverageCells() {
  cells_.clear();
  rebuildLater();
}

void GODie::setDiscretePowers(std::span<const double> powers) {
  if (powers.size() != rows_.size()) return;
  for (std::size_t i = 0; i < powers.size(); ++i) rows_[i].power = powers[i];
  rebuildLater();
}

void GODie::setUniformPower(double power) {
  if (record_.dissipationType != 0) return;
  record_.uniformPower = static_cast<float>(power);
  rebuildLater();
}

// Scales all three kinds, in force or not, so that a later change of kind finds powers scaled
// alike.
void GODie::scalePower(double factor) {
  for (DieSourceRow& row : rows_) row.power *= factor;
  for (double& cell : cells_) cell *= factor;
  record_.uniformPower *= static_cast<float>(factor);
  rebuildLater();
}

// Cells pair up by their place in the list, not by row and column, and those beyond the shorter
// list keep their power. The uniform power is taken over in either mode.
void GODie::copyPowersFrom(const GODie& other) {
  for (std::size_t i = 0; i < std::min(rows_.size(), other.rows_.size()); ++i) rows_[i].power = other.rows_[i].power;
  std::copy_n(other.cells_.begin(), std::min(cells_.size(), other.cells_.size()), cells_.begin());
  record_.uniformPower = other.record_.uniformPower;
  rebuildLater();
}

// Settings

void GODie::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<DieDataSet*>(&all)) {
    set->dieMaterial.initAttachment(getAttachedMaterial(), false);
    // The callbacks keep the serial and look the die up at each call instead of holding this, so
    // they do not rely on this object still being there. If no die is found, the refresh does
    // nothing and the check answers true without touching the flags.
    const auto find = [resolver = set->getAttributeResolver(), serial = getSerial()] {
      return resolver ? dynamic_cast<GODie*>(resolver->getObject(serial)) : nullptr;
    };
    set->setOwner(
        [find](DieDataSet& shown) {
          if (GODie* const die = find()) die->refreshDataSet(shown);
        },
        [find](const std::vector<PlaneRectangle>& sources, std::vector<unsigned>& flags) {
          const GODie* const die = find();
          return !die || die->validateSourceTable(sources, flags) == 0;
        });
  }
  BoardComponentBody::fillDataSet(all);
}

void GODie::refreshDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<DieDataSet*>(&all);
  if (!set) return;
  set->powerUnit.initValue(record_.powerUnit);
  set->sizeLengthUnit.initValue(record_.lengthUnit);
  load(set->discreteSources, rows_);  // both kinds: users may have chosen the other one since
  set->numberInX0Direction.initValue(static_cast<int>(record_.numberInX));
  set->numberInY0Direction.initValue(static_cast<int>(record_.numberInY));
  load(set->powerGrid, getGrid());
}

// With other divisions than at present, a cell that remains keeps its place, and a new one has no power.
DiePowerGrid GODie::getGrid(uint32_t columns, uint32_t rows) const {
  DiePowerGrid grid{{}, columns, rows};
  // With too many cells the grid keeps the wanted divisions but has no powers, so that nothing of
  // that size is allocated.
  if (tooManyPrimitives({columns, rows})) return grid;
  grid.powers.resize(grid.columns * grid.rows);
  for (std::size_t row = 0; row < std::min(rows, record_.numberInY); ++row) {
    for (std::size_t column = 0; column < std::min(columns, record_.numberInX); ++column) {
      // The source is found with the old width, the target with the new one. From 5 columns to 3,
      // the first cell of row 1 is read at 5 and written at 3.
      const std::size_t place = row * record_.numberInX + column;
      if (place < cells_.size()) grid.powers[row * columns + column] = cells_[place];
    }
  }
  return grid;
}

// The list and the divisions must change together, because listCells() works out a cell's position
// from its index and both counts.
void GODie::takeGrid(const DiePowerGrid& grid) {
  cells_ = grid.powers;
  record_.numberInX = static_cast<uint32_t>(grid.columns);
  record_.numberInY = static_cast<uint32_t>(grid.rows);
}

void GODie::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<DieDataSet*>(&all)) {
    x(set->sizeLengthUnit, record_.lengthUnit, Change::parameter);
    x(set->powerUnit, record_.powerUnit, Change::parameter);
    x(set->ownSize, record_.size, Change::geometry);
    x(set->powerUniform, record_.uniformPower, Change::power, Change::parameter);
    x(set->powerNonUniform, Access{[this] { return computeTotalPower(); }});
    x(set->powerDissipationType, record_.dissipationType, Change::power, Change::geometry);
    x(set->sourceType, record_.sourceType, Change::power, Change::geometry);
    x(set->discreteSources,
      Access{[this] { return rows_; },
             [this](std::vector<DieSourceRow> rows) {
               // The count in the record follows the list, so both are set here.
               rows_ = std::move(rows);
               record_.sourceCount = static_cast<uint32_t>(rows_.size());
             }},
      Change::power, Change::geometry, Change::parameter);
    x(set->powerGrid, Access{[this] { return getGrid(); }, [this](DiePowerGrid grid) { takeGrid(grid); }},
      Change::power, Change::geometry);
    const auto divide = [this](uint32_t columns, uint32_t rows) {
      // getGrid() has no powers for too many cells, so taking its answer would wipe the list. This
      // is refused while the present grid is within bounds; a grid already beyond them may still
      // be changed.
      const bool losesPowers =
          tooManyPrimitives({columns, rows}) && !tooManyPrimitives({record_.numberInX, record_.numberInY});
      if (!losesPowers) takeGrid(getGrid(columns, rows));
      return !losesPowers;
    };
    // Each count is combined with the other as it stands at the call. Going from 5 by 5 to 10 by
    // 8, the columns make it 10 by 5 and the rows then 10 by 8.
    x(set->numberInX0Direction,
      Access{[this] { return record_.numberInX; },
             [=, this](uint32_t columns) { return divide(columns, record_.numberInY); }},
      Change::power, Change::geometry);
    x(set->numberInY0Direction,
      Access{[this] { return record_.numberInY; },
             [=, this](uint32_t rows) { return divide(record_.numberInX, rows); }},
      Change::power, Change::geometry);
  }
  BoardComponentBody::exchange(x, all);
}

void GODie::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<DieDataSet*>(&next);
  auto* const old = dynamic_cast<DieDataSet*>(&previous);
  if (now && old) exchangeMaterial(now->dieMaterial, old->dieMaterial, record);
  BoardComponentBody::applyDataSet(next, previous, record);
}

void GODie::exchangeRecords(RecordExchange& x) {
  x(
      "sources",
      [this] {
        std::vector<DieSourceRecord> rows;
        for (const DieSourceRow& row : rows_) {
          rows.push_back({row.xStart, row.xEnd, row.yStart, row.yEnd, row.power});
          putText(rows.back().name, row.name);
        }
        return rows;
      },
      [this](const std::vector<DieSourceRecord>& rows) {
        // A new die starts with one default row, which would otherwise stay ahead of the stored
        // ones.
        rows_.clear();
        for (const DieSourceRecord& row : rows) {
          rows_.push_back({row.xStart, row.xEnd, row.yStart, row.yEnd, row.power, std::string(textIn(row.name))});
        }
      });
  x("cells", cells_);
}
