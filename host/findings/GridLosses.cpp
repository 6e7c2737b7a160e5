#include "GridLosses.h"

#include <algorithm>
#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <utility>

#include "Heat.h"
#include "PartProblems.h"
#include "Printable.h"
#include "attributes/PRJGridConstraintP.h"
#include "base/Axis.h"
#include "board/PRJQXNetLayer.h"
#include "data/Lengths.h"
#include "data/TypeSet.h"
#include "files/NumberText.h"
#include "files/ProductMode.h"
#include "files/Text.h"
#include "geometry/PRJCuboid.h"
#include "grid/BoxCover.h"
#include "grid/BoxIndex.h"
#include "grid/PRJGrid.h"
#include "model/GeometrySearch.h"
#include "model/GridConstIF.h"
#include "project/Project.h"
#include "smartparts/GOGenericObject.h"
#include "smartparts/electronics/GOPCB.h"

namespace {

constexpr double rounding = 0.01;  // a share that does not count: the lines of a grid are single precision

// How much of a box another one has.
double shareAlong(int i, const ZYNDoubleBox& other, const ZYNDoubleBox& box) {
  const double low = std::max(box.lo[i], other.lo[i]), high = std::min(box.hi[i], other.hi[i]);
  return box.isFlatAlong(i) ? atLeastNearly(high, low) : std::max(0.0, high - low) / (box.hi[i] - box.lo[i]);
}
double shareOf(const ZYNDoubleBox& other, const ZYNDoubleBox& box) {
  return shareAlong(0, other, box) * shareAlong(1, other, box) * shareAlong(2, other, box);
}

bool meetAlong(int i, const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  return std::max(shareAlong(i, a, b), shareAlong(i, b, a)) > rounding;
}
bool meet(const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  return meetAlong(0, a, b) && meetAlong(1, a, b) && meetAlong(2, a, b);
}

// Both faces of a box lie on one line of the grid. It has a cell beside that line then, and does not reach the middle
// of it.
bool isClosedAlong(int i, const ZYNDoubleBox& box, const ZYNDoubleBox& cells) {
  const double middle = (cells.lo[i] + cells.hi[i]) / 2;
  return !box.isFlatAlong(i) && (middle < box.lo[i] || box.hi[i] < middle);
}

// One grid of the tree, by its own lines that are switched on.
class CellsOfGrid {
 public:
  CellsOfGrid(const PRJGrid& grid, std::size_t outer, int axes)
      : box(grid.getBox()), outer(outer), source(grid.getSourceSerial()) {
    for (int axis = 1; axis <= axes; ++axis) {
      const PRJGridList& all = *grid.getGridList(axis);
      std::vector<float> active;
      for (int line = 0; line < all.getNumPoints(); ++line) {
        if (all.isPointActive(line)) active.push_back(all.getPosition(line));
      }
      lines_.emplace_back(active, axis);
    }
  }

  const ZYNDoubleBox box;
  const std::size_t outer;  // the number of the grid in which it lies
  const ZYNSerial source;   // the object whose grid it is

  // Makes a box as wide along an axis as its cells are. False: it has none there.
  bool fit(int i, ZYNDoubleBox& object) const {
    const auto index = static_cast<std::size_t>(i);
    if (index >= lines_.size()) return true;
    const PRJGridList& lines = lines_[index];
    const bool isFlat = object.isFlatAlong(i);
    const auto low = static_cast<float>(object.lo[index]), high = static_cast<float>(object.hi[index]);
    PRJGridList::CellRange range = lines.getCellRange(low, high);
    if (isFlat) range.first = (range.last = lines.findCellIndex(low)) + 1;
    if (range.first < 1) return false;
    object.lo[index] = std::max<double>(box.lo[index], lines.getPosition(range.first - 1));
    object.hi[index] = std::min<double>(box.hi[index], lines.getPosition(range.last));
    return isFlat ? object.lo[index] <= object.hi[index] : object.lo[index] < object.hi[index];  // else beyond its face
  }

  // The cells that an object covers along an axis.
  struct Row {
    int count = 0;
    double widest = 0;
  };
  Row findRow(int i, const ZYNDoubleBox& cells) const {
    const auto index = static_cast<std::size_t>(i);
    Row row;
    if (index >= lines_.size()) return row;
    const PRJGridList& lines = lines_[index];
    const auto [first, last] =
        lines.getCellRange(static_cast<float>(cells.lo[index]), static_cast<float>(cells.hi[index]));
    for (int cell = std::max(first, 1); cell <= last; ++cell) {
      row.widest = std::max<double>(row.widest, lines.getPosition(cell) - lines.getPosition(cell - 1));
      ++row.count;
    }
    return row;
  }

 private:
  std::vector<PRJGridList> lines_;  // by axis; in a flat model nothing goes by those of z
};

struct Cells {
  std::size_t grid;
  ZYNDoubleBox box;
};

class CellsOfTree {
 public:
  CellsOfTree(const PRJGrid& root, int axes) {
    std::map<const PRJGrid*, std::size_t> numbers{{nullptr, noGrid}};
    std::vector<ZYNDoubleBox> boxes;
    for (const PRJGrid& grid : grids(root)) {
      numbers[&grid] = all.size();
      boxes.push_back(all.emplace_back(grid, numbers.at(grid.getParent()), axes).box);
    }
    index_ = BoxIndex(boxes);
  }

  static constexpr std::size_t noGrid = SIZE_MAX;
  std::vector<CellsOfGrid> all;  // each before those in it

  // Those of a box in each grid that shows some of it.
  std::vector<Cells> cellsOf(const ZYNDoubleBox& box) const {
    std::map<std::size_t, std::pair<ZYNDoubleBox, double>> found;  // by grid, with the share that no finer one has
    for (const std::size_t number : index_.findMeeting(box)) {
      const CellsOfGrid& grid = all[number];
      const auto outer = found.find(grid.outer);
      if (outer != found.end()) outer->second.second -= shareOf(grid.box, outer->second.first);
      if (ZYNDoubleBox cells = box; grid.fit(0, cells) && grid.fit(1, cells) && grid.fit(2, cells)) {
        found[number] = {cells, 1};
      }
    }
    std::vector<Cells> shown;
    for (const auto& [grid, cells] : found) {
      if (cells.second > rounding) shown.push_back({grid, cells.first});
    }
    return shown;
  }

 private:
  BoxIndex index_;
};

struct Gap {
  ZYNDoubleBox box;
  int across;  // the index of the axis along which two solids are apart

  double sliver() const { return rounding * (box.hi[across] - box.lo[across]); }
  bool isFilledBy(const ZYNDoubleBox& other, bool isAtFaces) const {
    const double margin = isAtFaces ? -sliver() : sliver();
    if (other.hi[across] < box.lo[across] + margin || box.hi[across] - margin < other.lo[across]) return false;
    return shareBeside(other) > rounding;
  }
  double shareBeside(const ZYNDoubleBox& other) const {  // of the area of the two faces
    return shareAlong((across + 1) % 3, other, box) * shareAlong((across + 2) % 3, other, box);
  }
  int countPassed(const ZYNDoubleBox& other) const {  // of the two those into which it goes on
    return (other.lo[across] < box.lo[across] - sliver()) + (box.hi[across] + sliver() < other.hi[across]);
  }
};

// Between two that face each other; nothing where they touch, or lie past each other.
std::optional<Gap> findGap(const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  Gap gap{{}, -1};
  for (int i = 0; i < 3; ++i) {
    gap.box.lo[i] = std::max(a.lo[i], b.lo[i]);
    gap.box.hi[i] = std::min(a.hi[i], b.hi[i]);
    if (meetAlong(i, a, b)) {
      const bool isAtEnd = nearlyEqual(a.lo[i], b.hi[i]) || nearlyEqual(b.lo[i], a.hi[i]);
      if (isAtEnd && a.isFlatAlong(i) != b.isFlatAlong(i)) return {};  // a plate beside the end of a block
    } else if (gap.across >= 0 || atLeastNearly(gap.box.hi[i], gap.box.lo[i]) ||
               nearlyZero(gap.box.lo[i] - gap.box.hi[i])) {  // at the origin
      return {};
    } else {
      std::swap(gap.box.lo[i], gap.box.hi[i]);
      gap.across = i;
    }
  }
  return gap.across < 0 ? std::nullopt : std::optional(gap);
}

// Of a thin wall, which takes no room, the box that it would have with its thickness.
ZYNDoubleBox thickBoxOf(PRJTransfObj& solid) {
  const auto* const board = dynamic_cast<const GOPCB*>(solid.getParent());
  if (!board || solid.getTypeCode() != TypeCode::boardPrimitive) return solid.computeGlobalExtentBox();
  const PCBRecord& record = board->getRecord();
  return board->toGlobalBox(ZYNDoubleBox::fromCorners({}, {record.length, record.width, record.thickness}));
}

// Not so a prism, or what is turned by an odd angle.
bool fillsBox(PRJTransfObj& solid, const ZYNDoubleBox& box) {
  auto* const cuboid = dynamic_cast<PRJCuboid*>(&solid);
  return cuboid && nearlyEqual(PRJCuboid::measure(cuboid->getGlobalEdges()), box.volume());
}

class Losses {
 public:
  Losses(Project& project, const PRJGrid& root)
      : project_(project),
        heat_(*project.geometricModel.getRootAssembly()),
        domain_(root.getBox()),
        tree_(root, project.modelData.isTwoDimensional() ? 2 : 3) {
    for (PRJTransfObj* const object : allContentOf(*project.geometricModel.getRootAssembly())) look(*object, false);
    parts_.emplace_back().name = "the walls of the domain";  // the last one, which has no pieces
    for (const CellsOfGrid& grid : tree_.all) cells_.push_back({grid.outer, grid.box});
    owners_.resize(cells_.size());
    for (const Piece& piece : pieces_) {
      if (!piece.isSolid) continue;  // thousands of vias can lie in one cell, and take it from nobody
      cells_.insert(cells_.end(), piece.cells.begin(), piece.cells.end());
      owners_.resize(cells_.size(), &piece);
    }
    cellIndex_ = indexOf(cells_);
    pieceIndex_ = indexOf(pieces_);
    for (Piece& piece : pieces_) compare(piece);
    for (const Piece& piece : pieces_) lookBeside(piece);
    for (std::size_t number = 0; number < pieces_.size(); ++number) lookForCover(number);
  }

  std::vector<std::string> tell() const {
    std::vector<std::string> sentences, lost, thick, covered;
    Thickness worst;
    const std::string unit = ' ' + lengthUnitOf(project_);
    const auto tellOf = [&](const std::vector<std::string>& names, const char* how) {
      if (!names.empty()) sentences.push_back(listNames(names) + (names.size() > 1 ? " are " : " is ") + how);
    };
    tellOf(foreign_, "of another product, and not in the grid");
    tellOf(outside_, "outside the solution domain, and not in the grid");
    tellOf(cut_, "cut by the solution domain: the grid ends there");
    for (const Part& part : parts_) {
      if (!part.covers.empty()) {
        covered.push_back(part.name + " (" + shownNumber(part.coveredHeat) + " W, in " +
                          listNames({part.covers.begin(), part.covers.end()}) + ')');
      }
      if (part.lost + part.thick == 0) continue;
      if (part.lost >= part.thick) {
        lost.push_back(part.describe(part.lost));
      } else {
        thick.push_back(part.describe(part.thick));
        if (part.worst.isWorseThan(worst)) worst = part.worst;
      }
    }
    if (!lost.empty()) sentences.push_back("the grid has no cell of its own for " + listNames(lost));
    if (!gaps_.empty()) sentences.push_back("the grid closes " + listNames(describeGaps(), 200));
    if (!thick.empty()) {
      sentences.push_back("the grid makes " + listNames(thick) + " more than twice as thick, up to " +
                          shownLength(worst.inGrid, project_) + unit + " in place of " +
                          shownLength(worst.inModel, project_) + unit);
    }
    if (!coarse_.empty()) {
      const bool isForSmallest = coarsest_.inModel < 2 * smallest_;
      sentences.push_back(
          "the grid has larger cells than asked for in " + listNames(coarse_) + ", up to " +
          shownLength(coarsest_.inGrid, project_) + unit + " in place of " + shownLength(coarsest_.inModel, project_) +
          unit +
          (isForSmallest ? ": its smallest size there is " + shownLength(smallest_, project_) + unit : std::string()));
    }
    if (!covered.empty()) sentences.push_back("heat stands within solids that come after it: " + listNames(covered));
    return sentences;
  }

 private:
  struct Thickness {
    double inModel = 1, inGrid = 0;

    bool isWorseThan(const Thickness& other) const { return inGrid * other.inModel > other.inGrid * inModel; }
  };
  struct Part {  // what a user has made
    std::string name;
    ZYNDoubleBox box;
    std::size_t pieces = 0, lost = 0, thick = 0;
    Thickness worst;
    double coveredHeat = 0;        // in watts, of pieces that stand within others
    std::set<std::string> covers;  // the others

    std::string describe(std::size_t some) const {
      const std::string few = some == 1 ? "a piece of " : std::to_string(some) + " pieces of ";
      return (some == pieces ? "" : few) + name;
    }
  };
  struct Piece {
    std::size_t part;
    PRJTransfObj* object;
    ZYNDoubleBox box;
    bool isSolid, isHole;
    std::vector<Cells> cells;
    bool isAsDrawn = false;
  };

  template <class Boxed>
  static BoxIndex indexOf(const std::vector<Boxed>& all) {
    std::vector<ZYNDoubleBox> boxes;
    for (const Boxed& one : all) boxes.push_back(one.box);
    return BoxIndex(boxes);
  }

  std::vector<std::string> describeGaps() const {
    std::vector<std::string> texts;
    for (const auto& [parts, faces] : gaps_) {
      const std::string &name = parts_[parts.first].name, &next = parts_[parts.second].name;
      const bool isInOne = parts.first == parts.second;
      const std::string gaps = faces.size() > 1 ? std::to_string(faces.size()) + " gaps"
                               : isInOne        ? "a gap"
                                                : "the gap";
      texts.push_back(gaps + (isInOne ? " in " + name : " between " + name + " and " + next));
    }
    return texts;
  }

  // What stands in a part is cut where the part is.
  void look(PRJTransfObj& object, bool isInPart) {
    const ZYNDoubleBox box = object.computeGlobalBoundingBox();
    if (!isThere(object, box)) return;
    const std::string name = '"' + printable(object.getName()) + '"';
    if (!isOfProduct(object)) return foreign_.push_back(name);
    if (isOutside(box, domain_)) return outside_.push_back(name);
    const bool isPart =
        !object.asComposite() || dynamic_cast<GOGenericObject*>(&object) || object.getTypeCode() == TypeCode::net;
    if (isPart && !isInPart && !domain_.contains(box, true)) cut_.push_back(name);
    parts_.emplace_back().name = name;
    parts_.back().box = box;
    compareSizes(object, box, name);
    takeApart(object, parts_.size() - 1, isInPart || isPart);
  }

  static bool isThere(PRJTransfObj& object, const ZYNDoubleBox& box) {
    const bool isEmpty = object.asComposite() && !box.valid;
    return object.state.deactivated != 1 && !isEmpty && object.getAvailabilityMask() != ignoredGeometry;
  }

  // A board brings its components along into each.
  static bool isOfProduct(const PRJTransfObj& object) {
    return object.getTypeCode() == TypeCode::component || isAvailableInProduct(object.getAvailabilityMask());
  }

  void compareSizes(PRJTransfObj& object, const ZYNDoubleBox& box, const std::string& name) {
    bool isCoarse = false;
    for (int i = 0; i < 3; ++i) {
      const int axis = indexToAxis(i);
      const auto [constraint, reversed] = object.constraintAlong(axis);
      if (!constraint) continue;
      isCoarse |= isCoarser(box, i, *constraint);
      for (const Side side : {Side::low, Side::high}) {
        const auto width = static_cast<float>(object.getGridConstraintValue(side, axis, box));
        const auto beside = constraint->makeInflationConstraint(reversed ? oppositeSide(side) : side);
        isCoarse |= isCoarser(PRJGridConstraintP::makeInflationSlab(width, side, axis, box), i, *beside);
      }
    }
    if (isCoarse) coarse_.push_back(name);
  }

  // The smallest size of the grid counts before the largest size, or the number of cells, that is asked for.
  bool isCoarser(const ZYNDoubleBox& box, int i, const GridConstIF& asked) {
    const double extent = box.size()[i], inDomain = extent * shareAlong(i, domain_, box);
    const double number = std::max(asked.getMinimumNumber().value_or(1), 1u);
    const auto largest = asked.getMaximumSize();
    if (box.isFlatAlong(i) || (!largest && number == 1)) return false;
    CellsOfGrid::Row row;
    float smallest = asked.getMinimumSize();
    for (const Cells& cells : tree_.cellsOf(box)) {
      smallest = std::min(smallest, findSmallestSize(i, cells.grid));
      const CellsOfGrid::Row part = tree_.all[cells.grid].findRow(i, cells.box);
      row = {row.count + part.count, std::max(row.widest, part.widest)};
    }
    if (row.count == 0) return false;
    const Thickness size = largest ? Thickness{*largest, row.widest} : Thickness{extent / number, inDomain / row.count};
    constexpr double tolerance = 0.1;  // faces that share a line have moved a little
    if (size.inGrid <= size.inModel * (1 + tolerance)) return false;
    if (size.isWorseThan(coarsest_)) {
      coarsest_ = size;
      smallest_ = smallest;
    }
    return true;
  }

  // What the constraints of local grids allow counts in all that lies in them.
  float findSmallestSize(int i, std::size_t grid) const {
    float size = project_.thermalGridSmooth.getRecordData().directions[i].minimumSize;
    for (; grid != CellsOfTree::noGrid; grid = tree_.all[grid].outer) {
      const PRJTransfObj* const source = project_.objects.find(tree_.all[grid].source);
      const GridConstIF* const constraint = source ? source->constraintAlong(indexToAxis(i)).constraint : nullptr;
      if (constraint) size = std::min(size, constraint->getMinimumSize());
    }
    return size;
  }

  void takeApart(PRJTransfObj& object, std::size_t part, bool isInPart) {
    const uint32_t type = object.getTypeCode();
    if (typesInCells.contains(type)) {
      const bool isHole = type == TypeCode::hole;
      if (isHole && (object.getRepresentative() || opensNothing(object))) return;  // a piece of the block fills it
      const auto add = [&](const ZYNDoubleBox& box) {
        if (isOutside(box, domain_)) return;
        pieces_.push_back({part, &object, box, solids.contains(type), isHole, tree_.cellsOf(box)});
      };
      add(object.computeGlobalBoundingBox());
      for (const PRJTransfObj* const child : allContentOf(object)) {
        const auto* const ofNet = dynamic_cast<const QXNetPart*>(child);
        if (!ofNet) continue;
        for (const ZYNDoubleBox& box : ofNet->getHeatedBoxes()) add(object.toGlobalBox(box));
      }
      return;
    }
    for (PRJTransfObj* const child : allContentOf(object)) {
      const bool isOfUser = child->getSiblingPosition() > 0;
      if (isOfUser) {
        look(*child, isInPart);
      } else if (isThere(*child, child->computeGlobalBoundingBox()) && isOfProduct(*child)) {
        takeApart(*child, part, isInPart);
      }
    }
  }

  void compare(Piece& piece) {
    constexpr Thickness twice{1, 2.0001};  // and what is rounded
    Thickness worst = twice;
    for (const Cells& cells : piece.cells) {
      for (int i = 0; i < 3; ++i) {
        const Thickness thickness{piece.box.size()[i], cells.box.size()[i]};
        if (!piece.isHole && !piece.box.isFlatAlong(i) && thickness.isWorseThan(worst)) worst = thickness;
      }
    }
    const bool isThick = worst.isWorseThan(twice), isGone = isLost(piece);
    piece.isAsDrawn = !isThick && !isGone;
    Part& part = parts_[piece.part];
    ++part.pieces;
    part.lost += isGone;
    part.thick += isThick && !isGone;
    if (!isGone && worst.isWorseThan(part.worst)) part.worst = worst;
  }

  // It has no line between its faces, and others have all of its cells. A plate has none.
  bool isLost(const Piece& piece) const {
    const auto isThin = [&](const Cells& cells) {
      return isClosedAlong(0, piece.box, cells.box) || isClosedAlong(1, piece.box, cells.box) ||
             isClosedAlong(2, piece.box, cells.box);
    };
    if (!piece.isHole && (piece.box.isFlat() || !std::ranges::all_of(piece.cells, isThin))) return false;
    return std::ranges::all_of(piece.cells, [&](const Cells& cells) { return isOfOthers(cells, piece.box); });
  }

  // Others are the solids that the piece does not meet in the model, and the finer grids.
  bool isOfOthers(const Cells& cells, const ZYNDoubleBox& box) const {
    std::vector<std::pair<double, std::size_t>> others;
    double share = 0;
    for (const std::size_t number : cellIndex_.findMeeting(cells.box)) {
      const Piece* const owner = owners_[number];
      if (cells_[number].grid != cells.grid || (owner && (!owner->isSolid || meet(owner->box, box)))) continue;
      others.emplace_back(shareOf(cells_[number].box, cells.box), number);
      share += others.back().first;
    }
    if (share < 1 - rounding) return false;
    // Those in each other have the same cells, which count once.
    std::ranges::sort(others, std::greater());
    BoxCover rest(cells.box);
    for (const auto& [most, number] : others) {
      if (rest.left.empty()) return true;
      rest.take(cells_[number].box);
    }
    share = 0;
    for (const ZYNDoubleBox& left : rest.left) share += shareOf(left, cells.box);
    return share < rounding;
  }

  void lookBeside(const Piece& piece) {
    if (!piece.isSolid || !piece.isAsDrawn) return;
    std::set<const Piece*> beside;  // each pair once
    for (const Cells& cells : piece.cells) {
      for (const std::size_t number : cellIndex_.findMeeting(cells.box)) {
        const Piece* const other = owners_[number];
        if (other && other > &piece && other->isSolid && other->isAsDrawn) beside.insert(other);
      }
    }
    for (const Piece* const other : beside) lookBetween(piece, *other);
    lookBesideWalls(piece);
  }

  void lookBesideWalls(const Piece& piece) {
    for (int i = 0; i < 3; ++i) {
      for (const double face : {domain_.lo[i], domain_.hi[i]}) {
        Piece wall{parts_.size() - 1, nullptr, domain_, true, false, {}};
        wall.box.flattenAt(indexToAxis(i), face);
        const auto touches = [&](const Cells& cells) { return shareAlong(i, cells.box, wall.box) > 0; };
        if (std::ranges::any_of(piece.cells, touches)) lookBetween(piece, wall);
      }
    }
  }

  void lookBetween(const Piece& piece, const Piece& other) {
    const std::optional<Gap> gap = findGap(piece.box, other.box);
    if (!gap || !isClosed(*gap, piece.box, other.box) || isFilled(*gap, piece, other)) return;
    if (standsOn(piece, other, gap->across) || slopesAway(piece, *gap) || slopesAway(other, *gap)) return;
    const auto face = static_cast<float>(gap->box.lo[gap->across]);  // on which several pieces can end
    gaps_[std::minmax(piece.part, other.part)].emplace(gap->across, face);
  }

  // As the side of a cylinder from where it ends.
  bool slopesAway(const Piece& piece, const Gap& gap) const {
    if (!piece.object || piece.box.isFlat() || fillsBox(*piece.object, piece.box)) return false;
    const int i = gap.across;
    const ZYNDoubleBox& whole = parts_[piece.part].box;
    return piece.box.lo[i] < gap.box.lo[i] ? !nearlyEqual(piece.box.hi[i], whole.hi[i])
                                           : !nearlyEqual(piece.box.lo[i], whole.lo[i]);
  }

  // As on a wall with its thickness, though it is a thin one.
  static bool standsOn(const Piece& a, const Piece& b, int i) {
    const ZYNDoubleBox one = a.object ? thickBoxOf(*a.object) : a.box, other = b.object ? thickBoxOf(*b.object) : b.box;
    return nearlyEqual(one.hi[i], other.lo[i]) || nearlyEqual(other.hi[i], one.lo[i]);
  }

  // Two that nearly pass each other, and do so in the grid, have no gap to lose.
  bool isClosed(const Gap& gap, const ZYNDoubleBox& low, const ZYNDoubleBox& high) const {
    return std::ranges::any_of(tree_.cellsOf(gap.box), [&](const Cells& cells) {
      const CellsOfGrid& grid = tree_.all[cells.grid];
      for (int i = 0; i < 3; ++i) {
        ZYNDoubleBox one = low, other = high;
        if (i != gap.across && !(grid.fit(i, one) && grid.fit(i, other) && meetAlong(i, one, other))) return false;
      }
      return isClosedAlong(gap.across, gap.box, cells.box) || isOfOthers(cells, gap.box);
    });
  }

  // By what stands between the two, and is told itself where the grid has lost it, or by a thin wall on one of them.
  // What is all around them, such as a source or a potting, leaves the gap. A prism may go on into one of them with its
  // box alone.
  bool isFilled(const Gap& gap, const Piece& one, const Piece& other) const {
    const auto isThin = [&](const Piece& piece) { return piece.object && piece.box.isFlatAlong(gap.across); };
    const bool isOfThin = isThin(one) || isThin(other);
    return std::ranges::any_of(pieceIndex_.findMeeting(gap.box), [&](std::size_t number) {
      const Piece& piece = pieces_[number];
      const bool isOfOne = piece.part == one.part || piece.part == other.part;  // as the base between chip and fins
      const int passed = gap.countPassed(piece.box);
      const bool isAround = piece.isAsDrawn && (passed == 2 || (passed == 1 && fillsBox(*piece.object, piece.box))) &&
                            !(isOfOne && gap.shareBeside(piece.box) > 1 - rounding);
      return !isAround && gap.isFilledBy(piece.box, !isOfThin && piece.isSolid && isThin(piece));
    });
  }

  // Where solids share a place, a solver can give it to the last one.
  void lookForCover(std::size_t number) {
    const Piece& piece = pieces_[number];
    const double watts = piece.isSolid && !piece.box.isFlat() ? heat_.of(*piece.object) : 0;
    if (watts == 0) return;
    const std::vector<std::size_t> meeting = pieceIndex_.findMeeting(piece.box);
    const std::span later(std::ranges::upper_bound(meeting, number), meeting.end());
    double share = 0;
    for (const std::size_t other : later) share += pieces_[other].isSolid ? shareOf(pieces_[other].box, piece.box) : 0;
    if (share < 1 - rounding) return;
    BoxCover rest(piece.box);
    std::set<std::string> covers;
    for (auto other = later.rbegin(); other != later.rend() && !rest.left.empty(); ++other) {
      const Piece& next = pieces_[*other];
      if (takesPlaceOf(piece, next) && rest.take(next.box)) covers.insert(parts_[next.part].name);
    }
    if (!rest.left.empty()) return;
    parts_[piece.part].coveredHeat += watts;
    parts_[piece.part].covers.merge(covers);
  }

  // Within a part, or a component of a board design, solids are meant to be in each other, as a die in its package.
  static bool takesPlaceOf(const Piece& piece, const Piece& next) {
    if (!next.isSolid || next.part == piece.part || !fillsBox(*next.object, next.box)) return false;
    const PRJTransfObj* const component = piece.object->findAncestorOfType(TypeCode::designComponent);
    return !component || component != next.object->findAncestorOfType(TypeCode::designComponent);
  }

  static constexpr TypeSet solids = typesWith(fillsItsCells);

  Project& project_;
  const Heat heat_;
  const ZYNDoubleBox domain_;
  const CellsOfTree tree_;
  std::vector<std::string> foreign_, outside_, cut_;
  // Which the grid closes: in a part or between two, each by its axis and the face where it begins.
  std::map<std::pair<std::size_t, std::size_t>, std::set<std::pair<int, float>>> gaps_;
  std::vector<std::string> coarse_;  // whose cells are larger than asked for
  Thickness coarsest_;               // of these cells
  float smallest_ = 0;               // and what they could be
  std::vector<Part> parts_;
  std::vector<Piece> pieces_;
  BoxIndex pieceIndex_;
  std::vector<Cells> cells_;          // of all solids, and what finer grids have of others
  std::vector<const Piece*> owners_;  // of these; null for a finer grid
  BoxIndex cellIndex_;
};

}  // namespace

std::vector<std::string> findGridLosses(Project& project, const PRJGrid& root) { return Losses(project, root).tell(); }
