// Which grid spaces an object belongs to where these may overlap: to all that cover a part of its box. The innermost
// takes its part first; what no local grid covers belongs to the domain.
#pragma once

#include <vector>

#include "base/ZYNBox.h"

class GridRun;
class GridSpace;
class PRJTransfObj;

// Of the spaces that the run has so far, the smallest that contains an object decides how close its lines may come.
// From gridding version 6 on; before there is nothing to do.
void findLimitingSpaces(GridRun& run);  // of all objects that the root has recorded
// Where that is the domain, an object gets it (`placed`) or no space at all.
enum class InDomain { placed, unplaced };
void findLimitingSpaces(GridRun& run, const std::vector<PRJTransfObj*>& objects, InDomain inDomain);

// Each object that the root has recorded joins every local grid that covers a part of it, and the domain if something
// is left. Up to version 4 it joins the innermost grid around it alone.
void nestObjects(GridRun& run);

// The spaces that take parts of a box, and whether they take all of it.
struct Coverage {
  std::vector<GridSpace*> spaces;  // the innermost first
  bool complete = false;
};
// Local grids of a tree take the parts. The search ends where it meets the object itself, which may be a space.
enum class Root { counts, leftOut };
Coverage coverBySpaces(GridSpace& root, const PRJTransfObj& object, const ZYNDoubleBox& box, Root rootCounts);
// Local grids of a list take the parts, the last one first.
Coverage coverBySpaces(const std::vector<GridSpace*>& spaces, const ZYNDoubleBox& box);

// The space from which a part was cut, through all cuts; or itself.
const GridSpace& findUndivided(const GridSpace& part);

// --- For programs: no gridding version calls these

// Joins one object to its spaces. The one that limits its lines stays, unless a part of it takes something of the box.
// `localized` becomes the innermost local grid around the box, unless it was one that does not contain the box.
void nestObjectLegacy(GridRun& run, PRJTransfObj& object, const ZYNDoubleBox& box, GridSpace*& localized);
// By the rules up to version 3: the object goes on into the space that cut the one around it.
void nestObjectInPart(PRJTransfObj& object, const ZYNDoubleBox& box);
