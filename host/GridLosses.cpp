#include "GridLosses.h"

#include <algorithm>
#include <cstddef>

#include "PartProblems.h"
#include "TreeText.h"
#include "data/TypeSet.h"
#include "files/ProductMode.h"
#include "files/Text.h"
#include "geometry/PRJOverAll.h"
#include "grid/BoxCover.h"
#include "grid/BoxIndex.h"
#include "grid/PRJGrid.h"
#include "model/GeometrySearch.h"
#include "project/Project.h"
#include "smartparts/GOGenericObject.h"

namespace {

// What takes cells. All else is made of these, or is only measured or cut out.
constexpr TypeSet solids{TypeCode::solidCuboid,      TypeCode::solidPrism,    TypeCode::solidTet,
                         TypeCode::solidInvertedTet, TypeCode::networkCuboid, TypeCode::boardPrimitive};
constexpr TypeSet typesInCells = solids | TypeSet{TypeCode::sourceCuboid,
                                                  TypeCode::resistanceCuboid,
                                                  TypeCode::supplyRectangle,
                                                  TypeCode::extractRectangle,
                                                  TypeCode::fanPrimRectangle,
                                                  TypeCode::fixedFlowPrimRectangle,
                                                  TypeCode::net};

// One grid of the tree, by its own lines that are switched on. In a flat model nothing goes by those of z.
class CellsOfGrid {
 public:
  CellsOfGrid(const PRJGrid& grid, int axes) : grid(grid), box(grid.getBox()) {
    for (int axis = 1; axis <= axes; ++axis) {
      const PRJGridList& all = *grid.getGridList(axis);
      std::vector<float> active;
      for (int line = all.getFirstInteriorIndex(); line <= all.getLastInteriorIndex(); ++line) {
        if (all.isPointActive(line)) active.push_back(all.getPosition(line));
      }
      lines_.emplace_back(active, axis);
    }
  }

  const PRJGrid& grid;
  const ZYNDoubleBox box;

  struct Place {
    ZYNDoubleBox inModel, cells;
    bool isSqueezed = false;  // along some axis no line lies between its faces, so it lies in the cell beside one
  };
  Place placeOf(const ZYNDoubleBox& inModel) const {
    Place place{inModel, inModel};
    for (std::size_t i = 0; i < lines_.size(); ++i) {
      if (inModel.isFlatAlong(static_cast<int>(i))) continue;
      const PRJGridList& lines = lines_[i];
      const float first = lines.getPosition(0), last = lines.getPosition(lines.getNumPoints() - 1);
      const float low = std::clamp(static_cast<float>(inModel.lo[i]), first, last);
      const float high = std::clamp(static_cast<float>(inModel.hi[i]), first, last);
      const PRJGridList::CellRange range = lines.getCellRange(low, high);
      place.cells.lo[i] = lines.getPosition(range.first - 1);
      place.cells.hi[i] = lines.getPosition(range.last);
      place.isSqueezed |= lines.findCellIndex(low) == lines.findCellIndex(high);
    }
    return place;
  }

 private:
  std::vector<PRJGridList> lines_;  // by axis
};

// Finds the cells of a box, which may lie in several grids.
class CellsOfTree {
 public:
  CellsOfTree(const PRJGrid& root, int axes) {
    std::vector<ZYNDoubleBox> boxes;
    for (const PRJGrid& grid : grids(root)) boxes.push_back(all_.emplace_back(grid, axes).box);
    index_ = BoxIndex(boxes);
  }

  std::vector<CellsOfGrid::Place> placesOf(const ZYNDoubleBox& box) const {
    const std::vector<std::size_t> meeting = index_.findMeeting(box);
    std::vector<CellsOfGrid::Place> places;
    for (const std::size_t number : meeting) {
      const CellsOfGrid& one = all_[number];
      ZYNDoubleBox inside;
      if (!one.box.intersect(inside, box)) continue;
      BoxCover coarse(inside);
      for (const std::size_t other : meeting) {
        if (all_[other].grid.getParent() == &one.grid) coarse.take(all_[other].box);
      }
      if (coarse.left.empty()) continue;
      ZYNDoubleBox rest = coarse.left.front();
      for (const ZYNDoubleBox& part : coarse.left) {
        for (int i = 0; i < 3; ++i) {
          rest.lo[i] = std::min(rest.lo[i], part.lo[i]);
          rest.hi[i] = std::max(rest.hi[i], part.hi[i]);
        }
      }
      places.push_back(one.placeOf(rest));
    }
    return places;
  }

 private:
  std::vector<CellsOfGrid> all_;
  BoxIndex index_;
};

// As a chip in its package; two that touch may share what their places were rounded by.
bool standInEachOther(const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  constexpr double rounding = 0.01;
  for (int i = 0; i < 3; ++i) {
    const double shared = std::min(a.hi[i], b.hi[i]) - std::max(a.lo[i], b.lo[i]);
    if (shared <= rounding * std::min(a.hi[i] - a.lo[i], b.hi[i] - b.lo[i])) return false;
  }
  return true;
}

class Losses {
 public:
  Losses(Project& project, const PRJGrid& root)
      : project_(project), tree_(root, project.modelData.isTwoDimensional() ? 2 : 3) {
    look(*project.geometricModel.getRootAssembly(), false);
    compare();
  }

  std::vector<std::string> tell() const {
    std::vector<std::string> sentences, lost, thick;
    Thickness worst;
    const auto tellOf = [&](const std::vector<std::string>& names, const char* how) {
      if (!names.empty()) sentences.push_back(listNames(names) + (names.size() > 1 ? " are " : " is ") + how);
    };
    tellOf(outside_, "outside the solution domain, and not in the grid");
    tellOf(cut_, "cut by the solution domain: the grid ends there");
    for (const Part& part : parts_) {
      if (part.lost > 0) {
        lost.push_back(part.describe(part.lost));
      } else if (part.thick > 0) {
        thick.push_back(part.describe(part.thick));
        if (part.worst.isWorseThan(worst)) worst = part.worst;
      }
    }
    if (!lost.empty()) sentences.push_back("the grid has no cell of its own for " + listNames(lost));
    if (!thick.empty()) {
      const std::string unit = ' ' + lengthUnitOf(project_);
      sentences.push_back("the grid makes " + listNames(thick) + " more than twice as thick, up to " +
                          shownLength(worst.inGrid, project_) + unit + " in place of " +
                          shownLength(worst.inModel, project_) + unit);
    }
    return sentences;
  }

 private:
  struct Thickness {
    double inModel = 1, inGrid = 0;

    bool isWorseThan(const Thickness& other) const { return inGrid * other.inModel > other.inGrid * inModel; }
  };
  struct Part {  // what a user has made
    std::string name;
    std::size_t pieces = 0, lost = 0, thick = 0;
    Thickness worst;

    std::string describe(std::size_t some) const {
      const std::string few = some == 1 ? "a piece of " : std::to_string(some) + " pieces of ";
      return (some == pieces ? "" : few) + name;
    }
  };
  struct Piece {
    std::size_t part;
    ZYNDoubleBox box;
    bool isSolid;
    std::vector<CellsOfGrid::Place> places;
  };

  // What stands in a part ends at the domain where the part does.
  void look(PRJTransfObj& object, bool isInPart) {
    const ZYNDoubleBox box = object.computeGlobalBoundingBox();
    if (!isTaken(object, box)) return;
    const std::string name = '"' + std::string(object.getName()) + '"';
    const bool isOut = isOutside(box, domain_);
    const bool isPart =
        !object.asComposite() || dynamic_cast<GOGenericObject*>(&object) || object.getTypeCode() == TypeCode::net;
    if (isOut && !isInPart) outside_.push_back(name);
    if (isOut) return;
    if (isPart && !isInPart && !domain_.contains(box, true)) cut_.push_back(name);
    parts_.emplace_back().name = name;
    takeApart(object, parts_.size() - 1, isInPart || isPart);
  }

  static bool isTaken(PRJTransfObj& object, const ZYNDoubleBox& box) {
    const bool isEmpty = object.asComposite() && !box.valid;
    return object.state.deactivated != 1 && !isEmpty && isAvailableInProduct(object.getAvailabilityMask());
  }

  void takeApart(PRJTransfObj& object, std::size_t part, bool isInPart) {
    const uint32_t type = object.getTypeCode();
    if (typesInCells.contains(type)) {
      const ZYNDoubleBox box = object.computeGlobalBoundingBox();
      pieces_.push_back({part, box, solids.contains(type) && !box.isFlat(), tree_.placesOf(box)});
      return;
    }
    for (PRJTransfObj* const child : allContentOf(object)) {
      const bool isOfUser = child->getSiblingPosition() > 0;
      if (isOfUser) {
        look(*child, isInPart);
      } else if (isTaken(*child, child->computeGlobalBoundingBox())) {
        takeApart(*child, part, isInPart);
      }
    }
  }

  void compare() {
    constexpr Thickness twice{1, 2.0001};  // and what is rounded
    std::vector<ZYNDoubleBox> cells;
    std::vector<const Piece*> owners;
    for (const Piece& piece : pieces_) {
      for (const CellsOfGrid::Place& place : piece.places) {
        if (piece.isSolid) cells.push_back(place.cells), owners.push_back(&piece);
      }
    }
    const BoxIndex index(cells);
    for (const Piece& piece : pieces_) {
      // Others that it does not meet in the model have all of its cells.
      const auto isFilled = [&](const CellsOfGrid::Place& place) {
        if (!place.isSqueezed) return false;
        BoxCover own(place.cells);
        for (const std::size_t number : index.findMeeting(place.cells)) {
          if (!standInEachOther(owners[number]->box, piece.box)) own.take(cells[number]);
          if (own.left.empty()) return true;
        }
        return false;
      };
      Part& part = parts_[piece.part];
      ++part.pieces;
      if (!piece.places.empty() && !piece.box.isFlat() && std::ranges::all_of(piece.places, isFilled)) {
        ++part.lost;
      } else if (const Thickness thickness = worstOf(piece); thickness.isWorseThan(twice)) {
        ++part.thick;
        if (thickness.isWorseThan(part.worst)) part.worst = thickness;
      }
    }
  }

  static Thickness worstOf(const Piece& piece) {
    Thickness worst;
    for (const CellsOfGrid::Place& place : piece.places) {
      for (int i = 0; i < 3; ++i) {
        if (piece.box.isFlatAlong(i)) continue;
        const double size = piece.box.size()[i], added = place.cells.size()[i] - place.inModel.size()[i];
        if (const Thickness thickness{size, size + added}; thickness.isWorseThan(worst)) worst = thickness;
      }
    }
    return worst;
  }

  Project& project_;
  const CellsOfTree tree_;
  const ZYNDoubleBox domain_ = project_.getThermalDomain()->getGlobalBox();
  std::vector<std::string> outside_, cut_;
  std::vector<Part> parts_;
  std::vector<Piece> pieces_;
};

}  // namespace

std::vector<std::string> findGridLosses(Project& project, const PRJGrid& root) { return Losses(project, root).tell(); }
