/*
 * Keeps a grid's cell counts, its lines and the value ranges of its end fields in step with the
 * files on disk. In a scenario, questions about the grid go up the chain of bases through getBase
 * and root, while the ranges and end fields are its own. writeStatus and purgeEnd call
 * followCatalog first, which takes in a changed catalog and puts back the ranges in entered_. It
 * tells a change by catalogStamp_, so noteCatalog has to follow a write.
 */
#include "solution/PDMsp.h"

#include "files/NumberScan.h"
#include "files/Paths.h"
#include "solution/PDSolution.h"
#include "solution/StatusFile.h"

// serialMap_ is made from geometry_, so geometry_ has to stay declared before it in the class:
// members are initialised in that order.
PDMsp::PDMsp(int gridId, bool readOnly, PDSolution* baseSolution)
    : PDDirectory("msp", readOnly, gridId),
      baseSolution_(baseSolution),
      gridFile_(baseSolution ? nullptr : &add<PDGridFile>()),
      catalog_(add<PDFile>("catalog", true)),
      geometry_(baseSolution ? nullptr : &add<PDDirectory>("geometry")),
      serialMap_(geometry_ ? &geometry_->add<PDSerialMapFile>("serialMap") : nullptr),
      temp_(baseSolution ? nullptr : &add<PDDirectory>("PDTemp")),
      start_(baseSolution ? nullptr : &add<PDDirectory>("start")),
      end_(add<PDDirectory>("end")),
      surface_(add<PDDirectory>("surface")) {}

PDMsp::~PDMsp() = default;

bool PDMsp::build() {
  PDDirectory::build();
  for (PDDirectory* part : children<PDDirectory>()) part->build();
  if (gridFile_) gridFile_->build();
  if (!catalog_.exists() || OSFile(catalog_.getPath()).getStamp() != catalogStamp_) readStatus();
  return isBuilt();
}

PDMsp* PDMsp::getBase() const { return baseSolution_ ? baseSolution_->getMsp(getIndex()) : nullptr; }

// Climbs until a directory has no base solution. Where a base lacks this grid, getBase gives null
// and so does this, and the counts read as 0.
const PDMsp* PDMsp::root() const {
  const PDMsp* directory = this;
  while (directory && directory->baseSolution_) directory = directory->getBase();
  return directory;
}

std::uint32_t PDMsp::count(std::size_t axis) const { return root() ? root()->counts_[axis] : 0; }
std::uint32_t PDMsp::getNT() const { return root() ? root()->nt_ : 0; }
PDSerialMapFile* PDMsp::getSerialMap() const { return root() ? root()->serialMap_ : nullptr; }
std::string PDMsp::getTempPath() const { return root() ? root()->temp_->getPath() : std::string(); }

// --- The grid

std::unique_ptr<PRJGrid> PDMsp::readAndCount() {
  std::unique_ptr<PRJGrid> grid = gridFile_->readGrid(getIndex());
  for (std::size_t i = 0; grid && i < counts_.size(); ++i) {
    counts_[i] = static_cast<std::uint32_t>(grid->getNumCells(static_cast<int>(i) + 1));
  }
  return grid;
}

std::unique_ptr<PRJGrid> PDMsp::readGridCopy() {
  if (baseSolution_) return getBase() ? getBase()->readGridCopy() : nullptr;
  std::unique_ptr<PRJGrid> grid = readAndCount();
  if (grid && !isReadOnly() && !catalog_.exists()) writeStatus();
  return grid;
}

PRJGrid* PDMsp::getGrid() {
  if (baseSolution_) return getBase() ? getBase()->getGrid() : nullptr;
  if (!grid_) grid_ = readGridCopy();
  return grid_.get();
}

PRJGrid* PDMsp::reloadGrid() {
  if (baseSolution_) return getBase() ? getBase()->reloadGrid() : nullptr;
  grid_.reset();
  PRJGrid* const grid = getGrid();
  if (auto* const solution = dynamic_cast<PDSolution*>(getParent())) solution->gridReloaded(*this, grid);
  return grid;
}

void PDMsp::keepOnly(const PRJGrid& read) {
  if (grid_ && !(*grid_ == read)) grid_.reset();
}

void PDMsp::followDisk(const PRJGrid* given) {
  gridMap_.reset();
  // The caller may pass the very grid that is kept here, which then stays and need not be read
  // anew. With null or another grid, the kept one goes.
  if (given != grid_.get()) grid_.reset();
  build();
  if (gridFile_ && !catalog_.exists()) readGridCopy();
}

const PSDField* PDMsp::getGridMap() const { return root() && root()->gridMap_ ? &*root()->gridMap_ : nullptr; }

void PDMsp::setGridMap(PSDField map) {
  if (!baseSolution_) {
    gridMap_ = std::move(map);
  } else if (getBase()) {
    getBase()->setGridMap(std::move(map));
  }
}

// --- The catalog

std::string PDMsp::getHome() const { return baseSolution_ ? baseSolution_->root().getPath() : PDDirectory::getHome(); }

bool PDMsp::writeStatus() {
  return changing([this] {
    if (baseSolution_ && !hasGrid()) return true;  // there is nothing to say of it
    JointChange::settle(getHome());
    if (catalog_.exists()) followCatalog();
    if (!exists() || !writeCatalog(catalog_.getPath())) return false;
    noteCatalog();
    return true;
  });
}

bool PDMsp::writeCatalog(const std::string& path) {
  followGrid();
  return writeCatalog(path, counts_, getNT(), ranges_);
}

bool PDMsp::beginCatalog(const std::string& path, const Extents& cells) {
  const auto count = [&](std::size_t axis) { return static_cast<std::uint32_t>(cells[axis]); };
  return writeCatalog(path, {count(0), count(1), count(2)}, 0, {});
}

bool PDMsp::writeCatalog(const std::string& path, const Counts& counts, std::uint32_t nt,
                         const std::vector<PSDVariableRange>& ranges) {
  OSFile file(path);
  if (!file.open(FileMode::write, true)) return false;
  file.printfNoFlush(" NX:%u NY:%u NZ:%u NT:%u\n", counts[0], counts[1], counts[2], nt);
  file.printfNoFlush(" RANGES:%zu \n", ranges.size());
  for (const PSDVariableRange& range : ranges) {
    const char* const name = SolverVariables::getName(range.code);
    file.printfNoFlush(" %u %e  %e %s\n", range.code, static_cast<double>(static_cast<float>(range.lower)),
                       static_cast<double>(static_cast<float>(range.upper)), name ? name : "NoVariable");
  }
  return file.close();
}

void PDMsp::readStatus() {
  // The stamp is taken before the reading, so a write that comes in between makes it differ, and
  // the next followCatalog reads again.
  noteCatalog();
  readStatusFrom(catalog_.getPath());
}

void PDMsp::noteCatalog() {
  catalogStamp_ = OSFile(catalog_.getPath()).getStamp();
  entered_.clear();
}

// The solver can have entered its results, and another program have made another grid.
void PDMsp::followCatalog() {
  // The base goes first, because a scenario's counts are compared with those of the root or taken
  // from them.
  if (getBase()) getBase()->followCatalog();
  if (OSFile(catalog_.getPath()).getStamp() == catalogStamp_) return;
  // readStatus empties entered_, so the list is moved out before and set again after. If the file
  // now has code 3 from 0 to 5 and 1 to 4 was entered here, 1 to 4 wins, while the file's other
  // codes stay as long as the cells are the same.
  const std::vector<PSDVariableRange> entered = std::move(entered_);
  readStatus();
  for (const PSDVariableRange& range : entered) setRange(range.code, range.lower, range.upper);
}

void PDMsp::readStatusFrom(const std::string& path) {
  clearRanges();
  if (baseSolution_) counts_ = {};
  readStatusLines(path, [this](const std::vector<std::string>& lines) {
    for (std::size_t i = 0; i < lines.size(); ++i) {
      if (scanLabelled(lines[i], " NX:", counts_[0])) {
        scanLabelled(lines[i], "NY:", counts_[1]);
        scanLabelled(lines[i], "NZ:", counts_[2]);
        scanLabelled(lines[i], "NT:", nt_);
      }
      int count = 0;
      if (!scanLabelled(lines[i], "RANGES:", count)) continue;
      // Each line uses up one of the count, even a skipped one, and the end of the lines stops the
      // loop: RANGES:3 with two lines left reads two.
      for (; count > 0 && ++i < lines.size(); --count) {
        std::string_view line = lines[i];
        std::uint32_t code = 0;
        float lower, upper;
        scanNumbers(takeWord(line), code);
        if (code == 0 || !takeResult(line, lower) || !takeResult(line, upper)) continue;
        dropRange(code);
        // The braces take upper before lower, the reverse of the order in the line.
        ranges_.push_back({code, upper, lower});
      }
      return true;
    }
    return false;
  });
  if (counts_[0] == 0 && root()) counts_ = root()->counts_;  // that of a scenario need not say them
}

// Ranges of a grid with other cell counts are withheld here but not deleted; followGrid drops them
// before the next change. The empty list is static because a reference to it is returned.
const std::vector<PSDVariableRange>& PDMsp::getRanges() const {
  static const std::vector<PSDVariableRange> none;
  return root() && root()->counts_ == counts_ ? ranges_ : none;
}

void PDMsp::followGrid() {
  if (!root() || root()->counts_ == counts_) return;
  clearRanges();
  counts_ = root()->counts_;
}

void PDMsp::dropRange(std::uint32_t code) {
  std::erase_if(ranges_, [code](const PSDVariableRange& range) { return range.code == code; });
}

// followGrid comes first, since it can empty the list. An earlier range of the code is replaced
// and the new one goes to the end; the copy in entered_ lets followCatalog restore it after a
// reread.
void PDMsp::setRange(std::uint32_t code, double lower, double upper) {
  if (code == 0) return;
  followGrid();
  dropRange(code);
  ranges_.push_back({code, upper, lower});
  entered_.push_back(ranges_.back());
}

bool PDMsp::getRange(std::uint32_t code, double& lower, double& upper) const {
  return code != 0 && std::ranges::any_of(getRanges(), [&](const PSDVariableRange& range) {
           return range.getRange(code, lower, upper);
         });
}

std::uint32_t PDMsp::getRangeVariable(std::size_t position) const {
  return position < getRanges().size() ? ranges_[position].code : 0;
}

std::vector<std::uint32_t> PDMsp::getRangeVariables() const {
  std::vector<std::uint32_t> codes;
  for (const PSDVariableRange& range : getRanges()) codes.push_back(range.code);
  return codes;
}

// --- Parts

bool PDMsp::purgeResults() {
  return changing([this] {
    return purgeEnd() && std::ranges::all_of(children(), [](PDNode* part) { return part->purgeResults(); });
  });
}

// The fields at the end, with their ranges.
bool PDMsp::purgeEnd() {
  if (!exists()) return true;  // another program has deleted the grid
  bool isDone = false;
  {
    // Removing the fields and writing the catalog without ranges belong to one change. The block
    // ends it before the files are touched directly below.
    JointChange change(getHome());
    followCatalog();
    end_.removeFiles(change);
    clearRanges();
    isDone = writeCatalog(change.replace(catalog_.getPath())) && change.finish();
  }
  // On a full disk they go all the same, since it is them who fill it: first the ranges, with the catalog.
  if (!isDone && catalog_.exists() && !OSFile(catalog_.getPath()).remove()) {
    // The fields are still there, so the ranges cleared above are read back.
    readStatus();
    return false;
  }
  const bool isPurged = end_.purgeResults();
  // The change with the new catalog did not succeed above; with the fields gone there may be room
  // now.
  if (!isDone) writeStatus();
  noteCatalog();
  return isPurged;
}

bool PDMsp::purgeChild(std::string_view name) {
  // The end cannot be purged like the other children, since its ranges in the catalog must go too.
  if (name == "end") return purgeSnapShot(SnapShot::end);
  return changing([&] {
    if (baseSolution_ && (name == "geometry" || name == "PDTemp" || name == "start")) return true;  // not ours
    auto* const part = dynamic_cast<PDDirectory*>(findChild(name));
    return part && part->purgeResults();
  });
}

bool PDMsp::purgeSnapShot(SnapShot which) {
  return changing([&] {
    // The start goes first, and if that fails the end is left alone. In a scenario start_ is null
    // and is passed over.
    if (which != SnapShot::end && start_ && !start_->purgeResults()) return false;
    return which == SnapShot::start || purgeEnd();
  });
}

PDDirectory* PDMsp::getSnapShot(SnapShot which) const {
  if (which != SnapShot::start) return &end_;
  return root() ? root()->start_ : nullptr;
}

bool PDMsp::hasSnapShot(SnapShot which) const {
  const PDDirectory* const start = getSnapShot(SnapShot::start);
  // For both, each side needs its directory; for start or end alone, the other half of the
  // condition is true by itself.
  return (which == SnapShot::end || (start && start->exists())) && (which == SnapShot::start || end_.exists());
}

bool PDMsp::copyFromDirectory(const std::string& source) {
  if (baseSolution_ || isRefused()) return false;
  for (PDDirectory* part : {&end_, start_, geometry_}) {
    const bool isThere = OSFile(joinPath(source, part->getName())).isDirectory();
    if (isThere && !part->copyFrom(source)) throw PDECannotCopy(part->getName());
  }
  // The temperatures of surfaces belong to the fields that are gone.
  if (OSFile(joinPath(source, end_.getName())).isDirectory() && !surface_.purgeResults()) {
    throw PDECannotDelete(surface_.getPath());
  }
  const std::string grid = joinPath(source, gridFile_->getName()), catalog = joinPath(source, catalog_.getName());
  if (OSFile(grid).exists() && !gridFile_->copyFrom(grid)) throw PDECannotCopy(grid);
  grid_.reset();
  gridMap_.reset();
  if (OSFile(catalog).exists()) readStatusFrom(catalog);
  // The grid is read after the catalog, so that its own counts replace those the catalog gave.
  readGridCopy();
  findRanges();
  // writeStatus would first follow a changed catalog on disk and could replace the ranges just
  // found, so the file is written directly.
  if (!writeCatalog(catalog_.getPath())) throw PDECannotWrite(catalog_.getPath());
  noteCatalog();
  return true;
}
