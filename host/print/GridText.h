// The grid of a model, as text: each grid with its id, its name, its cells and the positions of its lines in the
// project's unit.
#pragma once

#include <iosfwd>

class PRJGrid;
class Project;

// Of a local grid the lines within it; those in brackets are switched off.
void printGrids(std::ostream& out, const PRJGrid& root, const Project& project);
