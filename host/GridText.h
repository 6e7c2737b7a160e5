// The grid of a model, as text: each grid with its id, its name, its cells and the positions of its lines in metres.
#pragma once

#include <iosfwd>

class PRJAssembly;
class PRJGrid;

// Lays the grid of what stands below the root, in a domain close around it. What the user has to know of it goes to the
// model's message sink.
void printGridOf(std::ostream& out, PRJAssembly& root);
// Lines in brackets are switched off.
void printGrids(std::ostream& out, const PRJGrid& root);
