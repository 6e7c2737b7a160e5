// What the grid generator takes from a project, and makes of it.
#pragma once

#include <memory>

#include "gridding/GridInput.h"

class PRJGrid;
class PRJGridList;
class Project;

// For the running product. The project outlives it; a domain that is missing is made.
GridInput gridInputOf(Project& project);
// Null without geometry or a domain. The project keeps its state.
std::unique_ptr<PRJGrid> calculateGrid(Project& project);

// The steps of a transient solution, in seconds. Null for a steady one.
std::unique_ptr<PRJGridList> buildTimeGridList(Project& project);
void applyTimePatches(const Project& project, PRJGridList& steps);
