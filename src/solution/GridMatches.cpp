/*
 * Describes the grids of a tree or of a stored solution as places and finds partners for one list
 * in another. matchGrids makes several passes, from the strictest test to looser ones. A pass
 * skips grids that have a partner already, so the order of the passes decides who gets what.
 */
#include "solution/GridMatches.h"

#include "grid/BoxIndex.h"
#include "grid/BoxOverlap.h"
#include "grid/GridTreeFile.h"
#include "grid/PRJGrid.h"
#include "solution/PDSolution.h"

std::vector<GridPlace> listGridPlaces(const PRJGrid& root) {
  std::vector<GridPlace> places;
  for (const PRJGrid& grid : grids(root)) {
    // The root gets an empty serial, as in the list of a solution, so that two roots count as
    // having the same owner.
    places.push_back({grid.gridId, grid.gridId == 0 ? ZYNSerial() : grid.sourceSerial, grid.getBox(), grid.automatic});
  }
  return places;
}

std::vector<GridPlace> listGridPlaces(PDSolution& solution) {
  std::vector<GridPlace> places;
  const auto add = [&](int gridId, const ZYNSerial& owner) {
    PDMsp* const directory = solution.findMsp(gridId);
    const std::unique_ptr<PRJGrid> grid = directory ? directory->readGridCopy() : nullptr;
    if (grid) places.push_back({gridId, owner, grid->getBox()});
  };
  add(0, {});
  for (const GridTreeRecord& record : GridTreeFile::read(solution.getConnectivityPath()).records) {
    if (record.id != 0) add(record.id, record.source);
  }
  return places;
}

std::unordered_map<int, int> matchGrids(const std::vector<GridPlace>& grids, const std::vector<GridPlace>& others,
                                        MatchFor purpose) {
  using enum BoxRelation;
  std::unordered_map<int, int> matches;
  std::vector<bool> isTaken(others.size());
  const auto isOfOwner = [](const GridPlace& grid, const GridPlace& other) { return grid.owner == other.owner; };
  // Gives each grid that has none yet the first other one that is left and suits it.
  const auto match = [&](const auto& findCandidates, const auto& suits, bool mayShare = false) {
    for (const GridPlace& grid : grids) {
      if (matches.contains(grid.id)) continue;
      for (const std::size_t number : findCandidates(grid)) {
        const GridPlace& other = others[number];
        // A root goes only with a root, even where another grid has the same box.
        if ((isTaken[number] && !mayShare) || (grid.id == 0) != (other.id == 0) || !suits(grid, other)) continue;
        matches.emplace(grid.id, other.id);
        isTaken[number] = true;
        break;
      }
    }
  };

  BoxIndex boxes;
  // What findMeeting returns is used as an index into others, so the boxes must go in in that
  // order.
  for (const GridPlace& other : others) boxes.add(other.box);
  const auto beside = [&](const GridPlace& grid) { return boxes.findMeeting(grid.box); };
  const auto relate = [](const GridPlace& grid, const GridPlace& other) {
    return classifyBoxOverlap(grid.box, other.box, GridRules()).relation;
  };
  // Equal boxes go first; otherwise a grid that merely overlaps could take the partner of another.
  match(beside,
        [&](const auto& grid, const auto& other) { return isOfOwner(grid, other) && relate(grid, other) == same; });
  const auto isInPlace = [&](const auto& grid, const auto& other) {
    const BoxRelation relation = relate(grid, other);
    return isOfOwner(grid, other) && relation != apart && relation != touching;
  };
  match(beside, isInPlace);
  if (purpose == MatchFor::mapping) {
    // If grids 7 and 8 of one object both overlap its only other grid 4, then 7 took it in the
    // pass before and 8 shares it here.
    match(beside, isInPlace, true);  // an object can have got several grids
    return matches;
  }

  std::unordered_map<ZYNSerial, std::vector<std::size_t>> left;
  for (std::size_t i = 0; i < others.size(); ++i) {
    if (!isTaken[i]) left[others[i].owner].push_back(i);
  }
  // Boxes no longer matter here, so an object that has moved keeps its grid.
  match([&](const GridPlace& grid) { return left[grid.owner]; }, isOfOwner);
  match(beside, [&](const auto& grid, const auto& other) { return grid.automatic && relate(grid, other) == same; });
  return matches;
}
