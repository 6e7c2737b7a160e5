// What a finished grid shows otherwise than the model: what lies beyond it, which solids and holes have no cell of
// their own, which gaps it closes, what its cells make much thicker, and the heat of solids that stand within later
// ones.
#pragma once

#include <string>
#include <vector>

class PRJGrid;
class Project;

// A sentence each, which names a part once, whatever becomes of its pieces.
std::vector<std::string> findGridLosses(Project& project, const PRJGrid& root);
