/*
 * Walks the localized spaces from the root down and picks, for both faces on each axis, the space
 * whose cells the halo lines continue. The surrounding space is the first candidate; an abutting
 * localized one replaces it only with a narrower cell at that face. The chosen axes go, with the
 * root's, to the space's own axis, and a refusal there ends the walk with an exception.
 */
#include "gridding/SpaceHalos.h"

#include <string>

#include "base/ModelMessageSink.h"
#include "gridding/GridRun.h"
#include "model/GridBuildError.h"

namespace {

struct Neighbour {
  const GridSpace* space;
  float width;  // of its cell at the face
};

// Of what lies in `around`, at any depth.
void findNarrowest(const GridSpace& around, const GridSpace& space, int index, Side side, Neighbour& found) {
  const float face = space.grid.bounds[index][side == Side::high];
  for (const GridSpace* other : around.findChildrenMeeting(space.getWorkingBox())) {
    if (other == &space) continue;
    if (other->isLocalized() && space.abutsOnSide(index, side, *other)) {
      const float width = other->axes[index].adjacentCellWidth(face, side);
      // Strictly narrower, so the first found wins a tie: with 4 around and neighbours of 2 and 2,
      // the first neighbour is taken.
      if (width < found.width) found = {other, width};
    }
    // Descends even where this one does not abut or is not localized, since something inside it
    // may touch the face.
    findNarrowest(*other, space, index, side, found);
  }
}

const GridSpace& findNeighbourSpace(const GridSpace& around, const GridSpace& space, int index, Side side) {
  const float face = space.grid.bounds[index][side == Side::high];
  Neighbour found{&around, around.axes[index].adjacentCellWidth(face, side)};
  findNarrowest(around, space, index, side, found);
  return *found.space;
}

void buildHalosOf(GridSpace& space, const GridSpace& around) {
  GridRun& run = space.run;
  for (int i = 0; i < 3; ++i) {
    const GridSpace& low = findNeighbourSpace(around, space, i, Side::low);
    const GridSpace& high = findNeighbourSpace(around, space, i, Side::high);
    if (space.axes[i].addHalos(run, low.axes[i], high.axes[i], run.root->axes[i])) continue;
    const std::string serial = space.creator ? space.creator->getSerial().makeString() : std::string();
    const std::string text = space.getCreatorPath() + ' ' + serial;
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, 26, text.c_str());
    throw GridBuildError(text);
  }
  // Comes after all three axes, so this space has its halos before its children compare cell
  // widths with it.
  for (GridSpace* child : space.children) {
    if (child->isLocalized()) buildHalosOf(*child, space);
  }
}

}  // namespace

void buildHalos(GridRun& run) {
  // Cleared before the walk, as each addHalos call is handed these root axes. The root itself gets
  // no halos.
  for (GridSpaceAxis& axis : run.root->axes) axis.clearHaloFlags();
  for (GridSpace* child : run.root->children) {
    if (child->isLocalized()) buildHalosOf(*child, *run.root);
  }
}
