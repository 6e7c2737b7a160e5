// Where a finished grid differs from the model: parts of another product, outside the domain or cut by it, solids and
// holes without a cell of their own, gaps that it closes, parts that its cells make much thicker, cells larger than
// asked for, and heat of solids that lie within others which come after them in the tree.
#pragma once

#include <string>
#include <vector>

class PRJGrid;
class Project;

// A sentence for each kind of loss, which names a part once, however many of its pieces are lost.
std::vector<std::string> findGridLosses(Project& project, const PRJGrid& root);
