// From cell sizes to levels of refinement.
#pragma once

#include <optional>

class GridSpace;
class PRJTransfObj;

// How often cells of the coarse size are divided by the ratio until they are nearest to the fine size. 0 where the fine
// ones are larger, or there is no size.
int levelForCellSize(double coarse, double fine, int ratio);
// The cell size that the grid constraint of the space's creator asks for along an axis of the room, 0 to 2, if any.
std::optional<double> spaceConstraintCellSize(const GridSpace& space, int index);

// --- For programs: the generator asks neither

// The last level whose cells are not finer than the fine size. It may be negative.
int levelForCellSizeTruncated(double coarse, double fine, int ratio);
// The same size of an object. One with a grid of its own has none here.
std::optional<double> objectConstraintCellSize(PRJTransfObj& object, int index);
