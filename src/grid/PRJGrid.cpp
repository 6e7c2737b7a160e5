/*
 * Builds a tree of grids, from a grid file or out of parts, and keeps its links intact. A parent
 * owns its sub-grids while they point back with a raw pointer, and an object and its grid point at
 * each other, so both ends of a link have to change together. Reading goes depth first through one
 * reader that looks a line ahead: the lines of a grid, its sub-grids, then perhaps a substitute.
 * The substitute and the cell total are snapshots, to be made again after lines change.
 */
#include "grid/PRJGrid.h"

#include <algorithm>
#include <ostream>
#include <string>

#include "base/ModelMessageSink.h"
#include "datasets/SystemGridDataSet.h"
#include "hostdata/GridSummaryDataSet.h"
#include "model/PRJTransfObj.h"

PRJGrid::PRJGrid(PRJKeyPointList lines) : lines_(std::move(lines)) {}

// Objects may outlive the grid. With a holder left in place, addObject would later call forget on
// a grid that is gone.
PRJGrid::~PRJGrid() {
  for (const auto& [object, number] : objects_) object->grid.holder = nullptr;
}

void PRJGrid::setCreator(const PRJTransfObj& creator, bool isAutomatic) {
  sourceSerial = creator.getSerial();
  automatic = isAutomatic;
  setName(isAutomatic ? "Automatic Grid" : creator.getName());
}

// --- From a file

// The next line can be asked for before it is read.
class PRJGrid::File {
 public:
  static constexpr int mostLevels = 1000;  // of grids in one another; a file that goes deeper ends there

  explicit File(const LineSource& source) : source_(source) {}

  bool hasMore() {
    // The line read ahead stays in next_ until `lines` hands it out, so asking twice does not use
    // up a second one.
    if (!isAhead_) isAhead_ = !hasEnded_ && source_(next_);
    return isAhead_;
  }
  void end() { hasEnded_ = true, isAhead_ = false; }
  int readNumber() {
    std::string line;
    // A missing or unreadable number counts as 0, which readTree takes as no sub-grids or no
    // substitute.
    return lines(line) ? tokenizer_.readValue<int>(line).value_or(0) : 0;
  }

  const LineSource lines = [this](std::string& line) {
    if (!hasMore()) return false;
    line.swap(next_);
    isAhead_ = false;
    return true;
  };

 private:
  const LineSource& source_;
  GridRecordTokenizer tokenizer_;
  std::string next_;
  bool isAhead_ = false, hasEnded_ = false;
};

PRJGrid::PRJGrid(const LineSource& source, GridFilePoints points, bool carriesBoundaryFlags)
    : lines_(source, points, carriesBoundaryFlags), points_(points) {
  // Made after lines_ has been read: both draw on the same source, and the look-ahead has to start
  // behind those lines.
  File file(source);
  if (readTree(file, 1)) countCells();
}

bool PRJGrid::readTree(File& file, int level) {
  const auto readGrid = [&](bool carriesBoundaryFlags) {
    // Reads through file.lines and not the bare source, or the line that hasMore has fetched
    // already would be lost.
    auto grid = std::make_unique<PRJGrid>(PRJKeyPointList(file.lines, GridFilePoints::active, carriesBoundaryFlags));
    // The constructor from lines leaves this at `all`, and then the deactivate methods would work
    // on a grid that was read without its inactive lines.
    grid->points_ = GridFilePoints::active;
    grid->readTree(file, level + 1);
    return grid;
  };
  const int count = file.readNumber();
  if (count < 0) return false;
  // From here on hasMore is false on the outer levels too, so the recursion unwinds and keeps the
  // grids read so far.
  if (level == File::mostLevels) file.end();
  for (int i = 0; i < count && file.hasMore(); ++i) addSubgrid(readGrid(true));
  // The number has to be read before hasMore is asked, which then tells whether the substitute
  // itself follows. A grid with neither sub-grids nor substitute ends in two lines, 0 and 0.
  if (file.readNumber() == 0 || !file.hasMore()) return true;
  substitute_ = readGrid(false);
  substitute_->countCells();
  return true;
}

// --- The tree

PRJGrid& PRJGrid::addSubgrid(std::unique_ptr<PRJGrid> grid) {
  grid->parent_ = this;
  return *subgrids_.emplace_back(std::move(grid));
}

std::vector<std::unique_ptr<PRJGrid>> PRJGrid::takeSubgrids() {
  // The grids taken out become roots of their own; an old parent pointer could dangle once this
  // grid is gone.
  for (const auto& grid : subgrids_) grid->parent_ = nullptr;
  return std::exchange(subgrids_, {});
}

const PRJGrid& PRJGrid::getRoot() const {
  const PRJGrid* grid = this;
  while (grid->parent_) grid = grid->parent_;
  return *grid;
}

// Compares ids and not addresses, so `other` may belong to another tree. Ids left at 0 match one
// another.
bool PRJGrid::isWithinGrid(const PRJGrid& other) const {
  const PRJGrid* grid = this;
  while (grid && grid->gridId != other.gridId) grid = grid->parent_;
  return grid != nullptr;
}

PRJGrid* PRJGrid::findGridByName(std::string_view name) {
  for (PRJGrid& grid : grids(*this)) {
    if (grid.getName() == name) return &grid;
  }
  return nullptr;
}

int PRJGrid::countGrids() const { return static_cast<int>(std::ranges::distance(grids(*this))); }

int PRJGrid::countFlaggedGrids() const {
  return static_cast<int>(std::ranges::count_if(grids(*this), &PRJGrid::automatic));
}

// --- One grid for the whole tree

namespace {

void mergeTreeLines(const PRJGrid& grid, PRJGridList& merged) {
  const PRJGridList& list = grid.getLines().getGridList(merged.getDirection());
  const int first = list.getFirstInteriorIndex(), last = list.getLastInteriorIndex();
  // This drops the whole branch, as the sub-grids of such a grid are not visited either.
  if (last <= first) {
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, 16,
                           "A subgrid has <2 internal gridlines. See Tables for details. The grid is not suitable for "
                           "solution. This is due to an uncaught internal error at RecalcSingleGrid. Try to adjust the "
                           "geometry to remove the problem, or seek advice. ");
    return;
  }
  // For the root both ends are in `merged` already: the low one is skipped here, and insertPoint
  // turns down the high one for lack of distance.
  for (int i = first + 1; i <= last; ++i) merged.insertPoint(list.getPoint(i));
  // Sub-grids come after the grid's own lines, so where two lines nearly coincide the point of the
  // outer grid stays.
  for (const auto& subgrid : grid.getSubgrids()) mergeTreeLines(*subgrid, merged);
}

PRJGridList mergeTreeLines(const PRJGrid& root, int direction) {
  const PRJGridList& list = root.getLines().getGridList(direction);
  PRJGridList merged(list.getPosition(0), list.getPosition(list.getNumPoints() - 1), 1e-9f, direction);
  merged.nameEndsDomain();
  mergeTreeLines(root, merged);
  return merged;
}

}  // namespace

void PRJGrid::makeSubstitute() {
  substitute_ = std::make_unique<PRJGrid>(
      PRJKeyPointList(mergeTreeLines(*this, 1), mergeTreeLines(*this, 2), mergeTreeLines(*this, 3)));
  substitute_->countCells();
}

// --- Objects

void PRJGrid::addObject(PRJTransfObj& object) {
  if (object.grid.holder == this) return;
  if (object.grid.holder) object.grid.holder->forget(object);
  object.grid.holder = this;
  // Numbers are not reused: if 2 of 1, 2 and 3 leaves, the next object gets 4 and still sorts
  // last.
  objects_.emplace(&object, ++lastObject_);
}

// Leaves the object's holder as it is; addObject sets it right afterwards.
void PRJGrid::forget(PRJTransfObj& object) { objects_.erase(&object); }

void PRJGrid::clearObjects() {
  for (PRJGrid& grid : grids(*this)) {
    for (const auto& [object, number] : grid.objects_) object->grid.holder = nullptr;
    grid.objects_.clear();
  }
}

std::vector<PRJTransfObj*> PRJGrid::getObjects() const {
  std::vector<std::pair<std::size_t, PRJTransfObj*>> numbered;
  for (const auto& [object, number] : objects_) numbered.emplace_back(number, object);
  // The map has no useful order. The numbers differ within a grid, so the addresses behind them do
  // not affect the result.
  std::ranges::sort(numbered);
  const auto objects = numbered | std::views::values;
  return {objects.begin(), objects.end()};
}

// --- What users and developers read

void PRJGrid::fillDataSet(zyndata::DataSet& set) const {
  const auto cells = static_cast<double>(numCellsTotal_);
  if (auto* const system = dynamic_cast<zyndata::SystemGridDataSet*>(&set)) {
    system->maximumAspectRatio.initValue(getMaxAspectRatio());
    system->totalNoOfCells.initValue(cells);
  } else if (auto* const summary = dynamic_cast<zyndata::GridSummaryDataSet*>(&set)) {
    summary->totalNoOfCells.initValue(cells);
  }
}

std::ostream& PRJGrid::print(std::ostream& out) const { return out << lines_ << '\n'; }

void PRJGrid::printTree(std::ostream& out) const {
  for (const PRJGrid& grid : grids(*this)) {
    // Indents by four spaces for each step up to the grid that was asked, which relies on the
    // parent pointers set by addSubgrid.
    for (const PRJGrid* inner = &grid; inner != this; inner = inner->parent_) out << "    ";
    for (int i = 0; i < 3; ++i) out << '[' << "XYZ"[i] << " : " << grid.lines_.getGridList(indexToAxis(i)) << "] ";
    out << '\n';
  }
}

void PRJGrid::dumpTree(std::ostream& out) const {
  out << "still writing grid\nkeypoints " << lines_ << "\nsubgrids " << subgrids_.size() << '\n';
  for (const auto& subgrid : subgrids_) {
    subgrid->printTree(out);
    out << '\n';
  }
  out << "objects " << objects_.size() << '\n';
  for (const PRJTransfObj* object : getObjects()) out << object << '\n';
}
