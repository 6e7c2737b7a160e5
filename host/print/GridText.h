// The grid of a model, as text: each grid with its id, its name, its cells and the positions of its lines in the
// project's unit.
#pragma once

#include <iosfwd>

class PDSolution;
class PRJGrid;
class Project;

// Lays the grid of the project, and keeps it in the solution, if there is one: then it is printed as it stands there,
// as the solver finds it. What the user has to know goes to the model's message sink. False where it cannot be kept.
bool printGridOf(std::ostream& out, Project& project, PDSolution* solution = nullptr);
// Of a local grid the lines within it; those in brackets are switched off.
void printGrids(std::ostream& out, const PRJGrid& root, const Project& project);
