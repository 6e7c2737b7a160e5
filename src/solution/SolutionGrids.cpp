/*
 * Reads the tree of grids from the directories of a solution, writes a tree back as one joint
 * change, and keeps tree and time steps in memory between calls. Reading starts at directory 0 and
 * hangs in the others by the parents that the connectivity file names. Writing matches new grids
 * with old directories, so that results move with their grid, and the scenarios repeat the same
 * moves. A solution with a `base_` passes the reading and writing on to it. Pointers that
 * `getGrid` gave out end when the kept tree is forgotten.
 */
#include "solution/SolutionGrids.h"

#include <stdio.h>

#include <filesystem>
#include <set>
#include <unordered_map>

#include "files/DirectorySearch.h"
#include "files/JointChange.h"
#include "files/Paths.h"
#include "files/Trees.h"
#include "files/Unfinished.h"
#include "grid/GridTreeFile.h"
#include "solution/GridMatches.h"
#include "solution/PDSolution.h"

std::unique_ptr<PRJGrid> readSolutionGrid(PDSolution& solution) {
  const auto readGrid = [&](int gridId) {
    PDMsp* const directory = solution.findMsp(gridId);
    return directory ? directory->readGridCopy() : nullptr;
  };
  std::unique_ptr<PRJGrid> root = readGrid(0);
  if (!root) return nullptr;
  const GridTreeFile tree = GridTreeFile::read(solution.getConnectivityPath());
  // Grouped by parent first, so the file may list a grid ahead of the one it lies in. The pointers
  // lead into `tree.records`, which has to outlive the loops.
  std::unordered_map<int, std::vector<const GridTreeRecord*>> inside;
  for (const GridTreeRecord& record : tree.records) {
    if (record.id == 0) {
      root->sourceSerial = record.source;
    } else {
      inside[record.parent].push_back(&record);
    }
  }
  std::vector<PRJGrid*> open{root.get()};
  while (!open.empty()) {
    PRJGrid& parent = *open.back();
    open.pop_back();
    for (const GridTreeRecord* const record : inside[parent.gridId]) {
      std::unique_ptr<PRJGrid> grid = readGrid(record->id);
      // Children are looked up only for grids that got into `open`, so those of a skipped grid are
      // not reached either.
      if (!grid) continue;
      grid->sourceSerial = record->source;
      open.push_back(&parent.addSubgrid(std::move(grid)));
    }
  }
  if (tree.isSingleGrid || !root->getSubgrids().empty()) root->setSubstitute(solution.readGrid(0));
  root->countCells();
  return root;
}

namespace {

std::string nameMsp(const std::string& solution, int gridId) {
  return joinPath(solution, PDNode::makeIndexedName("msp", static_cast<unsigned>(gridId)));
}

// What stands behind a link is none of the solution's.
void refuseLink(const std::string& directory) {
  std::error_code missing;
  if (std::filesystem::is_symlink(directory, missing)) throw PDECannotWrite(directory + ", which is a link");
}

// The trees of grid directories that follow a new tree of grids: that of the solution, and those of its scenarios.
class MspChange {
 public:
  explicit MspChange(PDSolution& solution) : solution_(solution), change_(solution.getPath()) {}

  bool write(const PRJGrid& root, const std::function<bool(JointChange&)>& addMore) {
    const auto matches = matchGrids(listGridPlaces(root), listGridPlaces(solution_), MatchFor::newTree);
    // One staging file serves all grids: each is written to it, then renamed into its own
    // directory by `place`. The root's substitute is written last and stays as the solution's own
    // `grid`.
    const std::string lines = change_.replace(joinPath(solution_.getPath(), "grid"));
    for (const PRJGrid& grid : grids(root)) {
      const auto match = matches.find(grid.gridId);
      const std::optional<PDMsp::Extents> cells = PDGridFile::writeGrid(lines, grid);
      if (!cells || !place(grid, lines, *cells, match == matches.end() ? none : match->second)) return false;
    }
    // Has to wait for the loop: until then `sources_` lacks grids whose directories are to stay.
    removeOthers(solution_.getPath());
    for (const std::string& scenario : solution_.listScenarios()) follow(scenario);
    // The chain stops at the first step that fails, so `finish` is reached only with everything
    // written, what `addMore` adds included.
    return PDGridFile::writeGrid(lines, root.getSubstitute()) &&
           GridTreeFile::write(change_.replace(solution_.getConnectivityPath()), root) &&
           (!addMore || addMore(change_)) && change_.finish();
  }

 private:
  static constexpr int none = -1;

  // Results go with the owner of their grid, as long as it has as many cells.
  bool place(const PRJGrid& grid, const std::string& lines, const PDMsp::Extents& cells, int before) {
    const PDMsp* const old = before == none ? nullptr : solution_.getMsp(before);
    // Other extents rule the old results out even under the same id: the directory is cleared and
    // gets a new catalog. With equal ones, grid 3 matched with directory 5 is noted as 3 → 5 and
    // receives the files of msp 5.
    if (!old || old->getExtents() != cells) before = none;
    sources_.emplace(grid.gridId, before);
    const std::string directory = nameMsp(solution_.getPath(), grid.gridId);
    refuseLink(directory);
    if (before != grid.gridId) takeOver(nameSource(solution_.getPath(), before), directory);
    // Comes after `takeOver`, which brings all finished files of the old directory, its `grid`
    // too; the new lines have to replace that one.
    const std::string fresh = change_.replace(joinPath(directory, "grid"));
    return rename(lines.c_str(), fresh.c_str()) == 0 &&
           (before != none || PDMsp::beginCatalog(change_.replace(joinPath(directory, "catalog")), cells));
  }

  static std::string nameSource(const std::string& solution, int before) {
    return before == none ? std::string() : nameMsp(solution, before);
  }

  // One directory gets the files of another one, if that is there, in place of its own.
  void takeOver(const std::string& from, const std::string& to) {
    // The names of both sides: with a and b in `from`, b and c in `to`, a and b are linked over
    // and c is removed. An empty `from` thus clears `to`.
    std::set<std::string> names;
    for (const std::string& directory : {from, to}) {
      refuseLink(directory);
      DirectorySearch search(directory);
      for (auto name = search.first(); name; name = search.next()) {
        if (*name != "." && *name != ".." && !Unfinished::isName(*name)) names.insert(*name);
      }
    }
    for (const std::string& name : names) {
      const std::string old = from.empty() ? from : joinPath(from, name), place = joinPath(to, name);
      const bool isDirectory = OSFile(old).isDirectory();
      if (isDirectory || OSFile(place).isDirectory()) {
        takeOver(isDirectory ? old : std::string(), place);
      } else if (!OSFile(old).exists()) {
        change_.remove(place);
      } else if (!linkTree(old, change_.replace(place))) {
        // `takeOver` answers nothing, so a failed link is made known through the change itself.
        change_.giveUp();
      }
    }
  }

  // Goes by the new ids, not by the directories that were taken from: msp 5, moved to grid 3, goes
  // away unless a new grid has the id 5.
  void removeOthers(const std::string& solution) {
    for (const int gridId : PDSolution::listMsps(solution)) {
      if (!sources_.contains(gridId)) change_.remove(nameMsp(solution, gridId));
    }
  }

  // Extents are not compared again: what `place` decided for the solution holds for the scenarios,
  // and a grid without a source has its directory cleared here too.
  void follow(const std::string& scenario) {
    for (const auto& [gridId, before] : sources_) {
      if (before != gridId) takeOver(nameSource(scenario, before), nameMsp(scenario, gridId));
    }
    removeOthers(scenario);
  }

  PDSolution& solution_;
  JointChange change_;
  std::unordered_map<int, int> sources_;  // by the id of each new grid the directory whose content it takes over
};

}  // namespace

bool writeSolutionGrid(const PRJGrid& root, PDSolution& solution, const std::function<bool(JointChange&)>& addMore) {
  // The change is a temporary that ends with this condition, so it is gone before `followGrids`
  // runs.
  if (!MspChange(solution).write(root, addMore)) return false;
  solution.followGrids(root);
  return true;
}

std::size_t countFields(const PDSolution& solution) {
  std::vector<std::string> places = solution.listScenarios();
  places.push_back(solution.getPath());
  std::size_t count = 0;
  for (const std::string& place : places) {
    for (const int gridId : PDSolution::listMsps(place)) {
      DirectorySearch search(joinPath(nameMsp(place, gridId), "end"));
      // A name that starts with a dot adds 0, which also passes over "." and "..".
      for (auto name = search.first(); name; name = search.next()) count += !name->starts_with('.');
    }
  }
  return count;
}

bool reloadKeyPointLists(PRJGrid& grid, PDSolution& solution) {
  PDMsp* const directory = solution.findMsp(grid.gridId);
  const std::unique_ptr<PRJGrid> stored = directory ? directory->readGridCopy() : nullptr;
  // The copy is thrown away, so its lines can be moved out. Where nothing could be read, `grid`
  // keeps its own.
  if (stored) grid.setLines(std::move(stored->getLines()));
  return stored != nullptr;
}

// --- The solution's grids

PRJGrid* PDSolution::getGrid() {
  if (base_) return base_->getGrid();
  // A failed reading leaves `grid_` null, and the next call tries again. `keepOnly` below follows
  // a fresh reading, not a kept tree.
  if (grid_ || !(grid_ = readGridCopy())) return grid_.get();
  for (const PRJGrid& grid : grids(*grid_)) getMsp(grid.gridId)->keepOnly(grid);
  return grid_.get();
}

void PDSolution::forgetGrid() {
  grid_.reset();
  for (PDMsp* const directory : getMsps()) directory->forgetGridMap();
}

void PDSolution::gridReloaded(const PDMsp& directory, const PRJGrid* grid) {
  const auto isSame = [&](const PRJGrid& known) { return known.gridId == directory.getIndex() && known == *grid; };
  // `grid` is tested first because `isSame` dereferences it. The kept tree survives only if it has
  // an equal grid under the directory's id.
  if (!grid || !grid_ || std::ranges::none_of(grids(*grid_), isSame)) forgetGrid();
}

PRJGrid* PDSolution::reloadGrid() {
  if (base_) return base_->reloadGrid();
  forgetGrid();
  const PDLock lock(*lockFile_, 11);
  // The old tree is already forgotten here, so with the lock held by another the answer is null,
  // and a later `getGrid` reads anew.
  PRJGrid* const tree = isHeldByAnother(lock) ? nullptr : getGrid();
  // Where the file that names them is not whole, since somebody is writing it, not all grids are there.
  if (tree && GridTreeFile::read(getConnectivityPath()).isWhole) followGrids(*tree);
  return tree;
}

// An id from 0 up reads that single grid without its subgrids; a negative one reads the whole tree
// under the lock.
std::unique_ptr<PRJGrid> PDSolution::readGridCopy(int gridId) {
  if (base_) return base_->readGridCopy(gridId);
  if (gridId >= 0) {
    PDMsp* const directory = findMsp(gridId);
    return directory ? directory->readGridCopy() : nullptr;
  }
  const PDLock lock(*lockFile_, 11);
  if (!isReadOnly()) JointChange::settle(getPath());
  return isHeldByAnother(lock) ? nullptr : readSolutionGrid(*this);
}

bool PDSolution::writeGridTree(const PRJGrid& grid, const std::function<bool(JointChange&)>& addMore) {
  if (base_) return changing([&] { return base_->writeGridTree(grid, addMore); });
  return changingAll([&] {
    // `grid` can be the kept tree itself; forgetting it then would destroy what is about to be
    // written.
    if (&grid != grid_.get()) forgetGrid();
    return writeSolutionGrid(grid, *this, addMore);
  });
}

bool PDSolution::writeGridsAndSteps(const PRJGrid& grid, const PRJGridList* steps) {
  return writeGridTree(grid, [&](JointChange& change) {
    PDSolution& solution = root();
    if (steps != solution.timeGrid_.get()) solution.timeGrid_.reset();
    // Goes through the same change as the grids, so that steps and grids take their places
    // together.
    return PDTransGridFile::writeTimeGrid(change.replace(solution.timeSteps_->getPath()), steps);
  });
}

bool PDSolution::writeGridFile(const PRJGrid& grid) {
  return changing([&] { return base_ ? base_->writeGridFile(grid) : gridFile_->writeGrid(grid); });
}

std::size_t PDSolution::countConnectivityGrids() const {
  return GridTreeFile::read(getConnectivityPath()).records.size();
}

PRJGridList* PDSolution::getTimeGrid() {
  if (base_) return base_->getTimeGrid();
  // A null result is not kept: the next call reads the file again.
  if (!timeGrid_) timeGrid_ = readTimeGrid();
  return timeGrid_.get();
}

PRJGridList* PDSolution::reloadTimeGrid() {
  if (base_) return base_->reloadTimeGrid();
  timeGrid_.reset();
  return getTimeGrid();
}

bool PDSolution::writeTimeGrid(const PRJGridList* steps) {
  return changing([&] {
    if (base_) return base_->writeTimeGrid(steps);
    // Steps that are the kept ones must not be released before they are written; others make the
    // kept ones out of date.
    if (steps != timeGrid_.get()) timeGrid_.reset();
    return timeSteps_->writeTimeGrid(steps);
  });
}
