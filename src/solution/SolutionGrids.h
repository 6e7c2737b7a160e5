// Grid trees in the directory of a solution: the lines of each grid in its grid directory, and in the connectivity file
// which of them lies in which.
#pragma once

#include <cstddef>
#include <functional>
#include <memory>

class JointChange;
class PDSolution;
class PRJGrid;

// A grid without its file is left out, with all that lies in it. Null without the root's.
std::unique_ptr<PRJGrid> readSolutionGrid(PDSolution& solution);
// Removes the directories of other grids once all of these have arrived; where one does not, the old tree stays.
// What is added takes its place with them.
bool writeSolutionGrid(const PRJGrid& root, PDSolution& solution,
                       const std::function<bool(JointChange&)>& addMore = {});
// Of the solver, at the end, with those of the scenarios.
std::size_t countFields(const PDSolution& solution);
// The lines of a single grid, as they stand in the solution by now.
bool reloadKeyPointLists(PRJGrid& grid, PDSolution& solution);
