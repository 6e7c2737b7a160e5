/*
 * Compares what a model holds with the cells its grid gives it, and tells in sentences what the
 * grid leaves out, cuts, loses, thickens or closes. The tree of objects is taken apart into
 * pieces, each with its box and one box of cells for each grid that shows some of it. All these
 * cells go into one index, through which a piece finds the others around it. The order matters:
 * the pieces must be complete before the index is built, and lost and thick ones counted before
 * gaps are looked for, as only solids of parts that are as drawn have gaps worth telling.
 */
#include "GridLosses.h"

#include <algorithm>
#include <cstddef>
#include <map>
#include <optional>
#include <set>
#include <tuple>
#include <utility>

#include "PartProblems.h"
#include "Printable.h"
#include "TreeText.h"
#include "data/TypeSet.h"
#include "files/ProductMode.h"
#include "files/Text.h"
#include "grid/BoxIndex.h"
#include "grid/PRJGrid.h"
#include "model/GeometrySearch.h"
#include "project/Project.h"
#include "smartparts/GOGenericObject.h"

namespace {

constexpr double rounding = 0.01;  // a share that does not count: the lines of a grid are single precision

// How much of a box another one has.
double shareOf(const ZYNDoubleBox& other, const ZYNDoubleBox& box) {
  double share = 1;
  for (int i = 0; i < 3; ++i) {
    const double low = std::max(box.lo[i], other.lo[i]), high = std::min(box.hi[i], other.hi[i]);
    // The shares along the axes are multiplied: another box from 1 to 2 in x, against a box from 0
    // to 4 and covering it in y and z, has 0.25 of it. A flat axis has no length to divide by, so
    // there it only counts whether the two meet.
    share *= box.isFlatAlong(i) ? atLeastNearly(high, low) : std::max(0.0, high - low) / (box.hi[i] - box.lo[i]);
  }
  return share;
}

// Along how many axes both faces of a box lie on one line of the grid. It has a cell beside that line then, and does
// not reach the middle of it.
int countClosedAxes(const ZYNDoubleBox& box, const ZYNDoubleBox& cells) {
  int count = 0;
  for (int i = 0; i < 3; ++i) {
    const double middle = (cells.lo[i] + cells.hi[i]) / 2;
    // Cells from 1 to 2 have their middle at 1.5: a box from 0.9 to 1.2 ends before it and counts,
    // one from 0.9 to 1.6 does not.
    count += !box.isFlatAlong(i) && (middle < box.lo[i] || box.hi[i] < middle);
  }
  return count;
}

// The cells that a box has in a grid, by the grid's own lines that are switched on.
class CellsOfGrid {
 public:
  CellsOfGrid(const PRJGrid& grid, int axes) : grid(grid) {
    for (int axis = 1; axis <= axes; ++axis) {
      const PRJGridList& all = *grid.getGridList(axis);
      std::vector<float> active;
      // Lines that are switched off bound no cells, so they are dropped here. Numbers in lines_
      // are therefore not the line numbers of the grid.
      for (int line = all.getFirstInteriorIndex(); line <= all.getLastInteriorIndex(); ++line) {
        if (all.isPointActive(line)) active.push_back(all.getPosition(line));
      }
      lines_.emplace_back(active, axis);
    }
  }

  const PRJGrid& grid;

  std::optional<ZYNDoubleBox> cellsOf(const ZYNDoubleBox& box) const {
    // Starts as the box itself, so that z keeps its extent where only two axes have lines.
    ZYNDoubleBox cells = box;
    for (std::size_t i = 0; i < lines_.size(); ++i) {
      const auto low = static_cast<float>(box.lo[i]), high = static_cast<float>(box.hi[i]);
      PRJGridList::CellRange range = lines_[i].getCellRange(low, high);
      if (box.isFlatAlong(static_cast<int>(i))) range.first = (range.last = lines_[i].findCellIndex(low)) + 1;
      if (range.first < 1) return {};
      cells.lo[i] = lines_[i].getPosition(range.first - 1);
      cells.hi[i] = lines_[i].getPosition(range.last);
    }
    return cells;
  }

 private:
  std::vector<PRJGridList> lines_;  // by axis; in a flat model nothing goes by those of z
};

// The cells of a box in all grids of a tree. all_ and the boxes of the index are filled in the
// same order, so a number found in the index is also the place in all_. The grids are held by
// reference and must outlive this object.
class CellsOfTree {
 public:
  CellsOfTree(const PRJGrid& root, int axes) {
    std::vector<ZYNDoubleBox> boxes;
    for (const PRJGrid& grid : grids(root)) boxes.push_back(all_.emplace_back(grid, axes).grid.getBox());
    index_ = BoxIndex(boxes);
  }

  // One box for each grid that shows some of it.
  std::vector<ZYNDoubleBox> cellsOf(const ZYNDoubleBox& box) const {
    std::map<int, std::pair<ZYNDoubleBox, double>> found;       // by grid, with the share that no finer one has
    for (const std::size_t number : index_.findMeeting(box)) {  // each before those in it
      const PRJGrid& grid = all_[number].grid;
      const auto outer = grid.getParent() ? found.find(grid.getParent()->gridId) : found.end();
      // Where the outer grid gives cells from 0 to 4 and this one covers 1 to 4 of them, 1 - 0.75
      // = 0.25 is left and the outer cells are still shown. Where it covers them all, nothing is
      // left and they are dropped below. This needs the parent to be entered before its children.
      if (outer != found.end()) outer->second.second -= shareOf(grid.getBox(), outer->second.first);
      if (const std::optional<ZYNDoubleBox> cells = all_[number].cellsOf(box)) found[grid.gridId] = {*cells, 1};
    }
    std::vector<ZYNDoubleBox> shown;
    for (const auto& [id, cells] : found) {
      if (cells.second > rounding) shown.push_back(cells.first);
    }
    return shown;
  }

 private:
  std::vector<CellsOfGrid> all_;
  BoxIndex index_;
};

// Between two that face each other; nothing where they touch, or lie past each other.
std::optional<ZYNDoubleBox> findGap(const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  ZYNDoubleBox gap;
  int axes = 0;  // along which they are apart
  for (int i = 0; i < 3; ++i) {
    // Where the two are apart, the higher low face and the lower high face come out swapped, and
    // sorting them gives the space between: 0 to 1 and 3 to 5 give 3 and 1, so a gap from 1 to 3.
    // Where they overlap, the same line gives the overlap.
    std::tie(gap.lo[i], gap.hi[i]) = std::minmax({std::max(a.lo[i], b.lo[i]), std::min(a.hi[i], b.hi[i])});
    if (gap.isFlatAlong(i) && !(a.isFlatAlong(i) && b.isFlatAlong(i))) return {};
    axes += !gap.isFlatAlong(i) && (a.hi[i] < b.lo[i] || b.hi[i] < a.lo[i]);
  }
  // None apart means that they overlap, two or three that they only lie diagonally to each other.
  return axes == 1 ? std::optional(gap) : std::nullopt;
}

class Losses {
 public:
  Losses(Project& project, const PRJGrid& root)
      : project_(project), domain_(root.getBox()), tree_(root, project.modelData.isTwoDimensional() ? 2 : 3) {
    look(*project.geometricModel.getRootAssembly(), false);
    for (const Piece& piece : pieces_) {
      cells_.insert(cells_.end(), piece.cells.begin(), piece.cells.end());
      // Adds this piece once for each of the cells just appended, so that cells_ and owners_ go by
      // the same number.
      owners_.resize(cells_.size(), &piece);
    }
    index_ = BoxIndex(cells_);
    for (const Piece& piece : pieces_) compare(piece);
    for (const Piece& piece : pieces_) lookBeside(piece);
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
      if (part.isAsDrawn()) continue;
      // A part is told of once, under whichever happens to more of its pieces; a tie counts as
      // lost.
      if (part.lost >= part.thick) {
        lost.push_back(part.describe(part.lost));
      } else {
        thick.push_back(part.describe(part.thick));
        if (part.worst.isWorseThan(worst)) worst = part.worst;
      }
    }
    lost.insert(lost.end(), gaps_.begin(), gaps_.end());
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

    // Compares inGrid / inModel without dividing: 1 that becomes 3 is worse than 2 that becomes 5,
    // as 3 * 2 > 5 * 1. The initial 1 and 0 are a ratio of 0, which any real thickening exceeds.
    bool isWorseThan(const Thickness& other) const { return inGrid * other.inModel > other.inGrid * inModel; }
  };
  struct Part {  // what a user has made
    std::string name;
    // A piece counts as lost or as thick, not as both, so lost + thick is at most pieces.
    std::size_t pieces = 0, lost = 0, thick = 0;
    Thickness worst;

    bool isAsDrawn() const { return lost + thick == 0; }
    std::string describe(std::size_t some) const {
      const std::string few = some == 1 ? "a piece of " : std::to_string(some) + " pieces of ";
      return (some == pieces ? "" : few) + name;
    }
  };
  struct Piece {
    // A number in parts_ and not a pointer, since parts_ still grows while the tree is walked.
    std::size_t part;
    ZYNDoubleBox box;
    bool isSolid, isHole;
    std::vector<ZYNDoubleBox> cells;
  };

  // What stands in a part is cut where the part is.
  void look(PRJTransfObj& object, bool isInPart) {
    const ZYNDoubleBox box = object.computeGlobalBoundingBox();
    if (!isTaken(object, box)) return;
    const std::string name = '"' + printable(object.getName()) + '"';
    // Nothing inside is looked at then, so the contents are not named one by one as well.
    if (isOutside(box, domain_)) return outside_.push_back(name);
    const bool isPart =
        !object.asComposite() || dynamic_cast<GOGenericObject*>(&object) || object.getTypeCode() == TypeCode::net;
    // An assembly that reaches beyond the domain is not named itself; the parts in it are, each by
    // its own box.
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
      const bool isHole = type == TypeCode::hole;
      if (isHole && (object.getRepresentative() || opensNothing(object))) return;  // a piece of the block fills it
      const ZYNDoubleBox box = object.computeGlobalBoundingBox();
      if (isOutside(box, domain_)) return;
      pieces_.push_back({part, box, solids.contains(type), isHole, tree_.cellsOf(box)});
      return;
    }
    for (PRJTransfObj* const child : allContentOf(object)) {
      // Objects of the user get a part and a name of their own. The others are pieces of the part
      // they stand in, and count under its name.
      const bool isOfUser = child->getSiblingPosition() > 0;
      if (isOfUser) {
        look(*child, isInPart);
      } else if (isTaken(*child, child->computeGlobalBoundingBox())) {
        takeApart(*child, part, isInPart);
      }
    }
  }

  void compare(const Piece& piece) {
    Part& part = parts_[piece.part];
    // The starting value is also the threshold: a plate of 1 in a cell of 2 is not thick, as 2
    // does not exceed 2.0001, but in a cell of 3 it is.
    Thickness worst{1, 2.0001};  // and what is rounded
    // Lost until one box of cells proves to be the piece's own. A piece that is not flat and has
    // no cells at all thus stays lost.
    bool isLost = !piece.box.isFlat(), isThick = false;
    for (const ZYNDoubleBox& cells : piece.cells) {
      isLost = isLost && isOfOthers(cells, piece);
      for (int i = 0; i < 3; ++i) {
        const Thickness thickness{piece.box.size()[i], cells.size()[i]};
        if (piece.isHole || piece.box.isFlatAlong(i) || !thickness.isWorseThan(worst)) continue;
        worst = thickness;
        isThick = true;
      }
    }
    ++part.pieces;
    part.lost += isLost;
    part.thick += isThick && !isLost;
    if (isThick && worst.isWorseThan(part.worst)) part.worst = worst;
  }

  // Others that the piece does not meet in the model have all of its cells.
  bool isOfOthers(const ZYNDoubleBox& cells, const Piece& piece) const {
    // A piece that reaches the middle of its cells along every axis keeps them. Holes are not let
    // off here: for them only counts what the others have.
    if (!piece.isHole && countClosedAxes(piece.box, cells) == 0) return false;
    double share = 0;
    for (const std::size_t number : index_.findMeeting(cells)) {
      const Piece& other = *owners_[number];
      // The piece finds itself here too, but has all of its own box and so drops out, as does
      // whatever overlaps it in the model.
      if (other.isSolid && shareOf(other.box, piece.box) < rounding) share += shareOf(cells_[number], cells);
    }
    return share > 1 - rounding;
  }

  // Gaps between solids that are as drawn. What one of the others fills goes without saying.
  void lookBeside(const Piece& piece) {
    const auto isAsDrawn = [&](const Piece& one) { return one.isSolid && parts_[one.part].isAsDrawn(); };
    if (!isAsDrawn(piece)) return;
    for (const ZYNDoubleBox& cells : piece.cells) {
      for (const std::size_t number : index_.findMeeting(cells)) {
        const Piece& other = *owners_[number];
        // Both point into pieces_, so comparing addresses takes each pair once and leaves out the
        // piece itself.
        if (&other <= &piece || !isAsDrawn(other)) continue;
        const std::optional<ZYNDoubleBox> gap = findGap(piece.box, other.box);
        if (!gap) continue;
        const auto fills = [&](std::size_t third) { return shareOf(owners_[third]->box, *gap) > rounding; };
        const auto closes = [&](const ZYNDoubleBox& own) { return countClosedAxes(*gap, own) == 1; };
        // Here any piece counts, solid or not, as long as it has more than a hundredth of the gap.
        if (std::ranges::any_of(index_.findMeeting(*gap), fills)) continue;
        if (std::ranges::none_of(tree_.cellsOf(*gap), closes)) continue;
        const std::string &name = parts_[piece.part].name, &next = parts_[other.part].name;
        // Two pieces can meet in the cells of several grids; the set keeps one sentence for them.
        gaps_.insert(piece.part == other.part ? "a gap in " + name : "the gap between " + name + " and " + next);
      }
    }
  }

  static constexpr TypeSet solids = typesWith(isSolid);

  Project& project_;
  const ZYNDoubleBox domain_;
  const CellsOfTree tree_;
  std::vector<std::string> outside_, cut_;
  std::set<std::string> gaps_;  // which the grid closes
  std::vector<Part> parts_;
  std::vector<Piece> pieces_;
  std::vector<ZYNDoubleBox> cells_;  // of all pieces
  // Points into pieces_, which must not grow once this is filled.
  std::vector<const Piece*> owners_;
  BoxIndex index_;
};

}  // namespace

std::vector<std::string> findGridLosses(Project& project, const PRJGrid& root) { return Losses(project, root).tell(); }
