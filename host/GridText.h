// The grid of a model, as text: each grid with its id, its name, its cells and the positions of its lines in metres.
#pragma once

#include <iosfwd>

class PRJGrid;
class Project;

// Lays the grid of the project. What the user has to know of it goes to the model's message sink.
void printGridOf(std::ostream& out, Project& project);
// Lines in brackets are switched off.
void printGrids(std::ostream& out, const PRJGrid& root);
