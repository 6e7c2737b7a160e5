// The lines of all local grids. Each grid takes those of the grid around it, chooses further ones from the lines of the
// domain (`run.keySpace`), takes over lines of grids that touch it, and hands all on to the grids in it.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

class GridRun;
class GridSpace;

// Lays the lines of the tree, whose auxiliary spaces are dissolved first. Nothing happens without local grids. Throws
// GridBuildError when a grid cannot be made; the user has read why.
void buildSpaceLines(GridRun& run);

// --- Its steps

// The lines of the domain are complete: from now on they are `run.keySpace`. The answer is a space that has
// the first and the last of them alone.
const GridSpace& startSpaceLines(GridRun& run);
// The children of auxiliary spaces move up; the spaces themselves still lend their faces.
void dissolveAuxiliarySpaces(GridSpace& root);

enum class Siblings { apart, joined };  // joined: spaces take the lines of touching ones that came before them
// `around` has the lines to start from: for the root the domain's ends, for the others the space around them.
void generateKeyPoints(GridSpace& space, const GridSpace& around, Siblings siblings);
void generateLines(GridSpace& space, const GridSpace& around, Siblings siblings);
void clearAxes(GridSpace& root);
void applySystemGrid(GridSpace& root);  // divides it as the user asks for the whole domain

void resetLineOrder(GridSpace& root);  // children take their lines in the order in which they stand
// The space whose lines cost its neighbours least comes first.
void orderChildren(GridSpace& root);
bool hasAbuttingChildren(GridSpace& root);  // two local grids that touch, in the same space, at any depth
// How many cells more a space would have if it took all lines of the others that cross it.
std::int64_t countGainedCells(const GridSpace& taker, const std::vector<const GridSpace*>& givers);
// The grid and those in it that touch another one.
std::vector<const GridSpace*> listTouching(GridSpace& space, const GridSpace& other);

// A grid gets a line beside each face of a finer grid in it, as many cells of that one away as `ratios` says by axis.
void addTransitionPoints(GridSpace& root, const std::array<double, 3>& ratios);
