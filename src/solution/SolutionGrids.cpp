#include "solution/SolutionGrids.h"

#include <unordered_map>

#include "files/OldFiles.h"
#include "files/Paths.h"
#include "grid/GridTreeFile.h"
#include "solution/PDSolution.h"

std::unique_ptr<PRJGrid> readSolutionGrid(PDSolution& solution) {
  const auto readGrid = [&](int gridId) {
    PDMsp* const directory = solution.findMsp(gridId);
    return directory ? directory->readGridCopy() : nullptr;
  };
  std::unique_ptr<PRJGrid> root = readGrid(0);
  if (!root) return nullptr;
  const GridTreeFile tree = GridTreeFile::read(solution.getConnectivityPath());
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
      if (!grid) continue;
      grid->sourceSerial = record->source;
      open.push_back(&parent.addSubgrid(std::move(grid)));
    }
  }
  if (tree.isSingleGrid || !root->getSubgrids().empty()) root->setSubstitute(solution.readGrid(0));
  root->countCells();
  return root;
}

bool writeSolutionGrid(const PRJGrid& root, PDSolution& solution) {
  std::vector<int> oldIds, gridIds;
  for (const PDMsp* const directory : solution.getMsps()) oldIds.push_back(directory->getIndex());
  OldFiles files;
  const auto write = [&](const PRJGrid& grid) {
    gridIds.push_back(grid.gridId);
    PDMsp* const directory = solution.getOrCreateMsp(grid.gridId);
    return directory && files.keep(directory->getGridPath()) && files.keep(joinPath(directory->getPath(), "catalog")) &&
           directory->setGrid(grid);
  };
  if (files.keep(joinPath(solution.root().getPath(), "grid")) && std::ranges::all_of(grids(root), write) &&
      solution.writeGridFile(root.getSubstitute()) && GridTreeFile::write(solution.getConnectivityPath(), root)) {
    return solution.removeMspExcept(gridIds);
  }
  files.putBack();
  solution.removeMspExcept(oldIds);
  for (PDMsp* const directory : solution.getMsps()) directory->readStatus();
  return false;
}

bool reloadKeyPointLists(PRJGrid& grid, PDSolution& solution) {
  PDMsp* const directory = solution.findMsp(grid.gridId);
  const std::unique_ptr<PRJGrid> stored = directory ? directory->readGridCopy() : nullptr;
  if (stored) grid.setLines(std::move(stored->getLines()));
  return stored != nullptr;
}

// --- The solution's grids

PRJGrid* PDSolution::getGrid() {
  if (base_) return base_->getGrid();
  if (!grid_) grid_ = readGridCopy();
  return grid_.get();
}

PRJGrid* PDSolution::reloadGrid() {
  if (base_) return base_->reloadGrid();
  grid_.reset();
  return getGrid();
}

std::unique_ptr<PRJGrid> PDSolution::readGridCopy(int gridId) {
  if (base_) return base_->readGridCopy(gridId);
  if (gridId >= 0) {
    PDMsp* const directory = findMsp(gridId);
    return directory ? directory->readGridCopy() : nullptr;
  }
  const PDLock lock(*lockFile_, 11);
  const bool isHeldByAnother = !lock && lockFile_->isWritable();  // else nobody can write here
  return isHeldByAnother ? nullptr : readSolutionGrid(*this);
}

bool PDSolution::writeGridTree(const PRJGrid& grid) {
  if (base_) return changing([&] { return base_->writeGridTree(grid); });
  return changingAll([&] {
    if (&grid != grid_.get()) grid_.reset();
    return writeSolutionGrid(grid, *this);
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
    if (steps != timeGrid_.get()) timeGrid_.reset();
    return timeSteps_->writeTimeGrid(steps);
  });
}
