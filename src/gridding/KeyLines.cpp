/*
 * Passes lines from the inside of a local grid to the grid around it. `addKeyLines` walks the
 * child and the local spaces below it, and compares each of them, and the objects in them, with
 * the faces of the child. A face that neighbours cover is taken out of the set of faces, and those
 * neighbours get its lines; the surrounding space gets what remains. The row of the rules decides
 * whether one neighbour must cover a face alone or several may do it together.
 */
#include "gridding/KeyLines.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "base/DeveloperLines.h"
#include "base/EnvironmentSetup.h"
#include "base/NearlyEqual.h"
#include "data/TypeCode.h"
#include "grid/BoxCover.h"
#include "gridding/GridRun.h"
#include "gridding/SpaceWalks.h"

// A side counts when it lies at the same side of the grid but not at that of the domain, and one
// such side is enough for its axis. With a domain from 0 to 10 and a grid from 2 to 10, a box from
// 2 to 10 counts by its low side alone.
std::array<bool, 3> findInnerFaces(const GridSpace& grid, const BoxBounds& bounds) {
  const GridRun& run = grid.run;
  std::array<bool, 3> faces{};
  for (int i = 0; i < (run.input.twoDimensional ? 2 : 3); ++i) {
    for (int side = 0; side < 2; ++side) {
      const float face = bounds[i][side];
      faces[i] |= nearlyEqual(grid.grid.bounds[i][side], face) && !nearlyEqual(run.root->grid.bounds[i][side], face);
    }
  }
  return faces;
}

// The faces are compared by coordinate alone, so a box elsewhere could match by chance; that is
// why it must lie in the grid first.
bool sharesInnerFace(const GridSpace& grid, const BoxBounds& bounds) {
  return classifyBoxOverlap(grid.grid.bounds, bounds).contains() &&
         std::ranges::any_of(findInnerFaces(grid, bounds), std::identity());
}

namespace {

struct KeyLineStrategy {
  bool objectsGiveLines = true;
  bool coversSpaces = false;

  static const KeyLineStrategy& instance() {
    static const KeyLineStrategy strategy = [] {
      const auto text = readEnvironment("ZYNTEST_KEYLINE_STRATEGY");
      // A text that is no number reads as 0 and so turns the lines of objects off. Values other
      // than 0 and 2 act like the default, 1.
      const int value = text ? std::atoi(text->c_str()) : 1;
      return KeyLineStrategy{value != 0, value == 2};
    }();
    return strategy;
  }
};

using Faces = std::array<bool, 3>;                            // by axis
using Coverings = std::vector<std::pair<GridSpace*, Faces>>;  // who covers which faces

// The lines that end at such a face go on in the two directions that lie in it.
void addLinesAcross(GridSpace& receiver, const PRJTransfObj& entity, const Faces& faces) {
  // The cast gives null for an object, which then hands on its lines by way of its constraints.
  // Under the other rules spaces take that way, too.
  const auto* const space =
      receiver.run.rules.row().coversFacesOnce ? dynamic_cast<const GridSpace*>(&entity) : nullptr;
  for (int axis = 1; axis <= 3; ++axis) {
    if (!faces[axisToIndex(axis)]) continue;
    for (const int direction : {nextAxis(axis, 1), nextAxis(axis, 2)}) {
      if (space) {
        receiver.addNeighbourKeyPoints(*space, direction);
      } else {
        receiver.addConstraintKeyPoints(entity, direction);
      }
    }
  }
}

// The faces that neighbours cover together are taken out of `faces`.
Coverings findCoverings(const PRJTransfObj& entity, const ZYNDoubleBox& box, const std::vector<GridSpace*>& neighbours,
                        Faces& faces) {
  // Each axis is examined, even one that `faces` does not hold, so a neighbour can receive lines
  // there as well. Both ends of the box start as whole rectangles, from which the touching
  // neighbours take their parts. Two neighbours over 0 to 1 and 1 to 2 together use up a face from
  // 0 to 2.
  Coverings coverings;
  const BoxBounds bounds = boundsOf(box, neighbours.empty() ? GridRules() : neighbours[0]->run.rules);
  for (int i = 0; i < 3; ++i) {
    std::vector<GridSpace*> covering;
    bool anyTouches = false, allCovered = true;
    for (const Side side : {Side::high, Side::low}) {
      BoxCover face(box.crossSection(sideToCode(side), indexToAxis(i)));
      bool touches = false;
      for (GridSpace* neighbour : neighbours) {
        if (!classifyBoxOverlap(neighbour->grid.bounds, bounds).touches(i, oppositeSide(side))) continue;
        touches = true;
        if (face.take(neighbour->getWorkingBox())) covering.push_back(neighbour);
      }
      anyTouches |= touches;
      // An end that no neighbour touches does not count against the axis, but one that is touched
      // must have nothing left.
      allCovered &= !touches || face.left.empty();
    }
    if (!anyTouches) continue;
    // With a gap left, the axis stays in `faces`, so the surrounding space still gets the lines
    // and none of these neighbours does for this axis.
    if (!allCovered) {
      std::string told = std::string("internal abutting not covered: ") + entity.getName() + ", " + std::to_string(i);
      for (const GridSpace* space : covering) told.append(", ").append(space->getName());
      tellDevelopers(told + ", \n");
      continue;
    }
    faces[i] = false;
    for (GridSpace* space : covering) {
      // A neighbour that covers faces on several axes keeps a single entry, with each of these
      // axes marked in it.
      auto found = std::ranges::find(coverings, space, &Coverings::value_type::first);
      if (found == coverings.end()) found = coverings.insert(found, {space, {}});
      found->second[i] = true;
    }
  }
  return coverings;
}

// In version 5 one neighbour has to cover a face alone, and to reach beyond its edges.
Coverings findSingleCoverings(const ZYNDoubleBox& box, const std::vector<GridSpace*>& neighbours, Faces& faces) {
  Coverings coverings;
  for (GridSpace* neighbour : neighbours) {
    const BoxOverlap overlap = classifyBoxOverlap(neighbour->grid.bounds, boundsOf(box, neighbour->run.rules));
    const bool spans = std::ranges::all_of(overlap.along, [](IntervalRelation relation) {
      const BoxRelation code = toAxisOverlapCode(relation);
      return code == BoxRelation::contains || code == BoxRelation::touching;
    });
    const auto isInside = [&](const auto& other) { return classifySpaces(*neighbour, *other.first).contains(); };
    // The list keeps the outermost neighbours: one that lies inside a listed space is skipped, and
    // a new one drives out those that lie inside it. Otherwise nested spaces would each receive
    // the same lines.
    if (!overlap.touches() || !spans || std::ranges::any_of(coverings, isInside)) continue;
    std::erase_if(coverings, [&](const auto& other) { return classifySpaces(*other.first, *neighbour).contains(); });
    Faces touched;
    std::ranges::transform(overlap.along, touched.begin(), [](IntervalRelation relation) {
      return toAxisOverlapCode(relation) == BoxRelation::touching;
    });
    coverings.emplace_back(neighbour, touched);
  }
  for (const auto& [space, touched] : coverings) {
    for (int i = 0; i < 3; ++i) faces[i] = faces[i] && !touched[i];
  }
  return coverings;
}

void addLinesOf(const PRJTransfObj& entity, const ZYNDoubleBox& box, const std::vector<GridSpace*>& neighbours,
                GridSpace& space, Faces faces) {
  // The search takes the covered faces out of this copy of `faces`, so it has to come before the
  // space receives the rest.
  const Coverings coverings = space.run.rules.row().coversFacesOnce ? findSingleCoverings(box, neighbours, faces)
                                                                    : findCoverings(entity, box, neighbours, faces);
  for (const auto& [covering, covered] : coverings) addLinesAcross(*covering, entity, covered);
  addLinesAcross(space, entity, faces);
}

void addLinesOfObjects(GridSpace& space, const GridSpace& child, const GridSpace& inner,
                       const std::vector<GridSpace*>& neighbours) {
  const bool coversOnce = space.run.rules.row().coversFacesOnce;
  for (const PRJTransfObj* object : inner.objects) {
    if (object->getTypeCode() == TypeCode::regionCuboid) continue;
    // The comparison is with the child, not with the inner space that holds the object: what
    // matters is the face behind which the surrounding grid begins.
    const Faces faces = findInnerFaces(child, object->grid.bounds);
    if (std::ranges::none_of(faces, std::identity())) continue;
    const auto& [x, y, z] = object->grid.bounds;
    ZYNDoubleBox box(x[0], x[1], y[0], y[1], z[0], z[1], false, 3);
    // Where neighbours may share a face, the part of an object outside its space is cut off, so
    // they need not cover that. A flat object, or one that misses the working box, gives no lines.
    if (!coversOnce) {
      ZYNDoubleBox within;
      if (box.isFlat() || !inner.getWorkingBox().intersectQuick(within, box)) continue;
      box = within;
    }
    addLinesOf(*object, box, neighbours, space, faces);
  }
}

}  // namespace

void addKeyLines(GridSpace& space, GridSpace& child) {
  const KeyLineStrategy& strategy = KeyLineStrategy::instance();
  for (const GridSpace& inner : preorder(child)) {
    if (!inner.isLocalized()) continue;
    const std::vector<GridSpace*>& neighbours = (space.run.rules.row().coversFacesOnce ? child : inner).neighbours;
    if (!strategy.coversSpaces) {
      if (sharesInnerFace(child, inner.grid.bounds)) space.addNeighbourKeyPoints(inner);
    } else if (const Faces faces = findInnerFaces(child, inner.grid.bounds);
               std::ranges::any_of(faces, std::identity())) {
      addLinesOf(inner, inner.getWorkingBox(), neighbours, space, faces);
    }
    if (strategy.objectsGiveLines) addLinesOfObjects(space, child, inner, neighbours);
  }
}
