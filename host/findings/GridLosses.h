// What a finished grid shows otherwise than the model: what lies beyond it, what has no cell of its own, be it a solid,
// a hole or a gap, what its cells make much thicker, and the heat of solids that others cover.
#pragma once

#include <string>
#include <vector>

class PRJGrid;
class Project;

// A sentence each, which names a part once, whatever becomes of its pieces.
std::vector<std::string> findGridLosses(Project& project, const PRJGrid& root);
