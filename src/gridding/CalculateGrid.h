// The way into the grid generator.
#pragma once

#include <memory>

#include "gridding/GridInput.h"

class PRJGrid;

// Makes the grid of a model. Null without geometry or a domain. Whatever goes wrong on the way, the user reads it, and
// gets the grid as far as it came; the model's objects know nothing of the run afterwards.
std::unique_ptr<PRJGrid> calculateGrid(const GridInput& input);
