/*
 * Compares a finished grid with the model and words the differences as sentences. The constructor
 * does all the measuring: a walk through the tree sorts out what cannot be in the grid and
 * collects parts and their pieces, then each piece is held against its cells, and last come gaps
 * and covered heat. Pieces refer to their part by its index in `parts_`, where the counts gather.
 * `tell` changes nothing and can be called once the object is made.
 */
#include "GridLosses.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <functional>
#include <map>
#include <set>
#include <span>
#include <utility>

#include "ClosedGaps.h"
#include "Heat.h"
#include "ModelCells.h"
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
#include "grid/BoxCover.h"
#include "grid/PRJGrid.h"
#include "model/GeometrySearch.h"
#include "model/GridConstIF.h"
#include "project/Project.h"
#include "smartparts/GOGenericObject.h"

namespace {

class Losses {
 public:
  Losses(Project& project, const PRJGrid& root)
      : project_(project),
        heat_(*project.geometricModel.getRootAssembly()),
        model_(root, project.modelData.isTwoDimensional() ? 2 : 3) {
    // Must be complete before the walk below, in which `look` takes an object that asks for a
    // local grid, and is not in this set, for one whose grid was merged.
    for (const CellsOfGrid& grid : model_.tree.all) localized_.insert(grid.source);
    for (PRJTransfObj* const object : allContentOf(*project.geometricModel.getRootAssembly())) look(*object, false);
    // No piece may be added from here on: the gap search holds pointers into the vector, and
    // others hold indexes.
    model_.index();
    // Sets `isAsDrawn` of every piece, which the gap search reads to pass over those that are lost
    // or too thick. It has to run before `countClosedGaps`.
    for (ModelPiece& piece : model_.pieces) compare(piece);
    gaps_ = countClosedGaps(model_);
    for (std::size_t number = 0; number < model_.pieces.size(); ++number) lookForCover(number);
  }

  std::vector<std::string> tell() const {
    std::vector<std::string> sentences, lost, thick, covered;
    // Starts at a ratio of 0, so the first thick part replaces it.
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
      // A part with both kinds of loss is named once, by the larger count; a tie goes to the lost
      // ones. With 3 pieces lost and 1 thick, it is told as 3 lost pieces, and its worst thickness
      // does not count for the sentence about thick parts.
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
      // The smallest size is given as the reason when the size asked for is less than twice as
      // large. With a smallest size of 1, cells of 1.5 asked for get the explanation, cells of 3
      // do not.
      const bool isForSmallest = coarsest_.inModel < 2 * smallest_;
      sentences.push_back(
          "the grid has larger cells than asked for in " + listNames(coarse_) + ", up to " +
          shownLength(coarsest_.inGrid, project_) + unit + " in place of " + shownLength(coarsest_.inModel, project_) +
          unit +
          (isForSmallest ? ": its smallest size there is " + shownLength(smallest_, project_) + unit : std::string()));
    }
    if (!merged_.empty()) {
      sentences.push_back("no grid of its own was made for " + listNames(merged_) +
                          ": that would add nothing to the grid around");
    }
    if (!covered.empty()) sentences.push_back("heat stands within solids that come after it: " + listNames(covered));
    return sentences;
  }

 private:
  struct Thickness {
    double inModel = 1, inGrid = 0;

    // Compares the ratios of grid to model by cross products, which needs no division by a
    // thickness of zero. A cell of 0.5 for 0.1 is worse than one of 1 for 0.5, as 0.5 * 0.5 > 1 *
    // 0.1. Equal ratios are not worse.
    bool isWorseThan(const Thickness& other) const { return inGrid * other.inModel > other.inGrid * inModel; }
  };
  struct Part {  // what a user has made
    std::string name;
    ZYNDoubleBox box;
    // Counted in `compare`, for each piece and not for each object.
    std::size_t pieces = 0, lost = 0, thick = 0;
    Thickness worst;
    double coveredHeat = 0;        // in watts, of pieces that stand within others
    std::set<std::string> covers;  // the others

    std::string describe(std::size_t some) const {
      const std::string few = some == 1 ? "a piece of " : std::to_string(some) + " pieces of ";
      // If all pieces are concerned, the name stands alone: 4 of 4 give the name, 1 of 4 gives "a
      // piece of" it.
      return (some == pieces ? "" : few) + name;
    }
  };

  std::vector<std::string> describeGaps() const {
    std::vector<std::string> texts;
    for (const auto& [parts, count] : gaps_) {
      const std::string& name = parts_[parts.first].name;
      // The walls have the largest possible number, so they stand second in the ordered pair. They
      // must be caught here, as that number is no index into `parts_`.
      const std::string next = parts.second == wallsOfDomain ? "the walls of the domain" : parts_[parts.second].name;
      const bool isInOne = parts.first == parts.second;
      const std::string gaps = count > 1 ? std::to_string(count) + " gaps" : isInOne ? "a gap" : "the gap";
      texts.push_back(gaps + (isInOne ? " in " + name : " between " + name + " and " + next));
    }
    return texts;
  }

  // What stands in a part is cut where the part is.
  void look(PRJTransfObj& object, bool isInPart) {
    const ZYNDoubleBox box = object.computeGlobalBoundingBox();
    // The order of these checks decides what is told. Each one that returns also leaves out the
    // content, so an assembly outside the domain is named once and its members are not.
    if (!isThere(object, box)) return;
    const std::string name = '"' + printable(object.getName()) + '"';
    if (!isOfProduct(object)) return foreign_.push_back(name);
    if (isOutside(box, model_.domain)) return outside_.push_back(name);
    // An assembly is not a part in this sense: its members are looked at one by one, and those
    // that are cut are named in its place.
    const bool isPart =
        !object.asComposite() || dynamic_cast<GOGenericObject*>(&object) || object.getTypeCode() == TypeCode::net;
    if (isPart && !isInPart && !model_.domain.contains(box, true)) cut_.push_back(name);
    parts_.emplace_back().name = name;
    parts_.back().box = box;
    if (object.state.localizedGrid != 0 && !localized_.contains(object.getSerial())) merged_.push_back(name);
    compareSizes(object, box, name);
    // Passes the index, not a reference, since `look` is called again for content further down and
    // can make `parts_` grow and move.
    takeApart(object, parts_.size() - 1, isInPart || isPart);
  }

  static bool isThere(PRJTransfObj& object, const ZYNDoubleBox& box) {
    // Only something that can have content is empty without a valid box; a single object counts as
    // there all the same.
    const bool isEmpty = object.asComposite() && !box.valid;
    return object.state.deactivated != 1 && !isEmpty && object.getAvailabilityMask() != ignoredGeometry;
  }

  // A board brings its components along into each.
  static bool isOfProduct(const PRJTransfObj& object) {
    return object.getTypeCode() == TypeCode::component || isAvailableInProduct(object.getAvailabilityMask());
  }

  void compareSizes(PRJTransfObj& object, const ZYNDoubleBox& box, const std::string& name) {
    if (std::array<GridConstIF*, 3> constraints{}; !object.collectGridConstraints(constraints)) return;
    const ZYNDoubleBox extent = object.getGlobalExtent(), bounds = withRegions(object);
    bool isCoarse = false;
    for (int i = 0; i < 3; ++i) {
      const int axis = indexToAxis(i);
      const auto [constraint, reversed] = object.constraintAlong(axis);
      if (!constraint) continue;
      // A largest size holds for the object's own box, a number of cells for the box with the
      // regions of its content. `|=` evaluates each call even after a hit, which is needed because
      // `isCoarser` also keeps the coarsest cells found so far.
      isCoarse |= isCoarser(constraint->getMaximumSize() ? box : bounds, i, *constraint);
      for (const Side side : {Side::low, Side::high}) {
        const auto width = static_cast<float>(object.getGridConstraintValue(side, axis, extent));
        // The slab lies on the side as seen in the model, while a reversed constraint has the
        // values for it on its opposite side.
        const auto beside = constraint->makeInflationConstraint(reversed ? oppositeSide(side) : side);
        isCoarse |= isCoarser(PRJGridConstraintP::makeInflationSlab(width, side, axis, bounds), i, *beside);
      }
    }
    if (isCoarse) coarse_.push_back(name);
  }

  // The regions beside an object begin where those beside its content end, and a number of cells counts between them.
  static ZYNDoubleBox withRegions(PRJTransfObj& object) {
    ZYNDoubleBox all = object.computeGlobalBoundingBox();
    for (PRJTransfObj* const child : allContentOf(object)) {
      // Works from the inside out: the child's box already has the regions of its own content when
      // the child's regions are added. Those of `object` itself are left to the caller.
      ZYNDoubleBox box = withRegions(*child);
      if (!isThere(*child, box)) continue;
      const ZYNDoubleBox extent = child->getGlobalExtent();
      for (int i = 0; i < 3; ++i) {
        box.lo[i] -= child->getGridConstraintValue(Side::low, indexToAxis(i), extent);
        box.hi[i] += child->getGridConstraintValue(Side::high, indexToAxis(i), extent);
      }
      uniteBoxes(all, box);
    }
    return all;
  }

  // The smallest size of the grid counts before the largest size, or the number of cells, that is asked for.
  bool isCoarser(const ZYNDoubleBox& box, int i, const GridConstIF& asked) {
    const double extent = box.size()[i], inDomain = extent * shareAlong(i, model_.domain, box);
    // No number, or 0, counts as one cell. One cell without a largest size asks for nothing, so
    // the check below ends there.
    const double number = std::max(asked.getMinimumNumber().value_or(1), 1u);
    const auto largest = asked.getMaximumSize();
    const bool isLine = box.isFlatAlong(cyclicIndex(i, 1)) && box.isFlatAlong(cyclicIndex(i, 2));  // and takes no room
    if (isLine || box.isFlatAlong(i) || (!largest && number == 1)) return false;
    CellsOfGrid::Row row;
    float smallest = asked.getMinimumSize();
    // The box can lie in several grids: their cells are added up, and the widest one of all is
    // kept.
    for (const CellBlock& cells : model_.tree.cellsOf(box)) {
      smallest = std::min(smallest, findSmallestSize(i, cells.grid));
      const CellsOfGrid::Row part = model_.tree.all[cells.grid].findRow(i, cells.box);
      row = {row.count + part.count, std::max(row.widest, part.widest)};
    }
    // Without cells there is nothing to compare, and the division below would be by zero.
    if (row.count == 0) return false;
    // A number of cells becomes a size, measured on the part of the box within the domain. For 5
    // cells on a length of 10, the size asked for is 2; if half of the box is inside and has 2
    // cells, the grid has 5 / 2 = 2.5, which is above 2 * 1.1 and so too coarse.
    const Thickness size = largest ? Thickness{*largest, row.widest} : Thickness{extent / number, inDomain / row.count};
    constexpr double tolerance = 0.1;  // faces that share a line have moved a little
    if (size.inGrid <= size.inModel * (1 + tolerance)) return false;
    if (size.isWorseThan(coarsest_)) {
      coarsest_ = size;
      // Set together with `coarsest_`, so that `tell` compares two sizes from the same place.
      smallest_ = smallest;
    }
    return true;
  }

  // What the constraints of local grids allow counts in all that lies in them.
  float findSmallestSize(int i, std::size_t grid) const {
    // Starts with the smallest size of the whole project, then goes from the given grid outwards;
    // each source with a constraint on this axis can lower it. A grid whose source is not found
    // changes nothing.
    float size = project_.thermalGridSmooth.getRecordData().directions[i].minimumSize;
    for (; grid != CellsOfTree::noGrid; grid = model_.tree.all[grid].outer) {
      const PRJTransfObj* const source = project_.objects.find(model_.tree.all[grid].source);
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
        if (isOutside(box, model_.domain)) return;
        model_.pieces.push_back(
            {part, &object, box, parts_[part].box, solids.contains(type), isHole, model_.tree.cellsOf(box)});
      };
      // The object's own box is one piece, and each heated box of its net parts is a further one,
      // moved to global coordinates first. All belong to the same part.
      add(object.computeGlobalBoundingBox());
      for (const PRJTransfObj* const child : allContentOf(object)) {
        const auto* const ofNet = dynamic_cast<const QXNetPart*>(child);
        if (!ofNet) continue;
        for (const ZYNDoubleBox& box : ofNet->getHeatedBoxes()) add(object.toGlobalBox(box));
      }
      return;
    }
    for (PRJTransfObj* const child : allContentOf(object)) {
      // A child with a position above 0 becomes a part of its own through `look`. Any other is
      // taken as a piece of the current part, and is passed over without a word if it is not there
      // or not of this product.
      const bool isOfUser = child->getSiblingPosition() > 0;
      if (isOfUser) {
        look(*child, isInPart);
      } else if (isThere(*child, child->computeGlobalBoundingBox()) && isOfProduct(*child)) {
        takeApart(*child, part, isInPart);
      }
    }
  }

  void compare(ModelPiece& piece) {
    constexpr Thickness twice{1, 2.0001};  // and what is rounded
    // Starts at the limit, so only a worse ratio replaces it. A thickness of 1 in cells of 2.5 is
    // told, one in cells of 2 is not. Holes and directions in which the piece is flat have no
    // thickness to compare.
    Thickness worst = twice;
    for (const CellBlock& cells : piece.cells) {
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
    // A lost piece is not counted as thick too, which keeps the two counts apart for `tell`.
    part.thick += isThick && !isGone;
    // Can also store the bare limit, from a piece that is not thick. `tell` reads the value just
    // for parts with thick pieces, where a worse one has replaced it.
    if (!isGone && worst.isWorseThan(part.worst)) part.worst = worst;
  }

  // It has no line between its faces, and others have all of its cells. A plate has none.
  bool isLost(const ModelPiece& piece) const {
    const auto isThin = [&](const CellBlock& cells) {
      return cells.joinsFacesOf(piece.box, 0) || cells.joinsFacesOf(piece.box, 1) || cells.joinsFacesOf(piece.box, 2);
    };
    // A solid must first be thin in every block of its cells; a hole is judged by the second
    // condition alone.
    if (!piece.isHole && (piece.box.isFlat() || !std::ranges::all_of(piece.cells, isThin))) return false;
    // True for a piece without any cells as well, which therefore counts as lost.
    return std::ranges::all_of(piece.cells,
                               [&](const CellBlock& cells) { return model_.isOfOthers(cells, piece.box); });
  }

  // Where solids share a place, a solver can give it to the last one.
  void lookForCover(std::size_t number) {
    const ModelPiece& piece = model_.pieces[number];
    const double watts = piece.isSolid && !piece.box.isFlat() ? heat_.of(*piece.object) : 0;
    if (watts == 0) return;
    const std::vector<std::size_t> meeting = model_.findMeeting(piece.box);
    // The numbers must be in ascending order for this search. What remains are the pieces that
    // come after this one in the tree. The span looks into `meeting`, which has to stay alive and
    // unchanged.
    const std::span later(std::ranges::upper_bound(meeting, number), meeting.end());
    double share = 0;
    for (const std::size_t other : later) {
      const ModelPiece& next = model_.pieces[other];
      share += next.isSolid ? shareOf(next.box, piece.box) : 0;
    }
    // A cheap test before the exact one. Solids that overlap each other count twice in the sum, so
    // it can be too large but not too small: shares of 0.3 and 0.4 cannot cover the piece, while
    // 0.6 and 0.6 still may not.
    if (share < 1 - negligibleShare) return;
    BoxCover rest(piece.box);
    std::set<std::string> covers;
    // Goes backwards because the last solid gets the place, and stops when nothing is left to
    // take. `takesPlaceOf` is asked first, so that a solid that does not count uses up none of the
    // rest.
    for (auto other = later.rbegin(); other != later.rend() && !rest.left.empty(); ++other) {
      const ModelPiece& next = model_.pieces[*other];
      if (takesPlaceOf(piece, next) && rest.take(next.box)) covers.insert(parts_[next.part].name);
    }
    // A piece that is covered in part is not told; past this point its whole heat counts as
    // covered.
    if (!rest.left.empty()) return;
    parts_[piece.part].coveredHeat += watts;
    parts_[piece.part].covers.merge(covers);
  }

  // Within a part, or a component of a board design, solids are meant to be in each other, as a die in its package.
  static bool takesPlaceOf(const ModelPiece& piece, const ModelPiece& next) {
    // A solid that does not fill its box would seem to cover more than it does, since the cover is
    // worked out with boxes.
    if (!next.isSolid || next.part == piece.part || !next.fillsBox()) return false;
    const PRJTransfObj* const component = piece.object->findAncestorOfType(TypeCode::designComponent);
    // Without a component around the piece, any other part counts. Within one, just solids outside
    // that same component do.
    return !component || component != next.object->findAncestorOfType(TypeCode::designComponent);
  }

  static constexpr TypeSet solids = typesWith(fillsItsCells);

  Project& project_;
  const Heat heat_;
  ModelCells model_;
  std::set<ZYNSerial> localized_;  // what has a grid of its own
  std::vector<std::string> foreign_, outside_, cut_;
  std::vector<std::string> merged_;  // what was to have one, and adds nothing to the grid around it
  std::map<std::pair<std::size_t, std::size_t>, std::size_t> gaps_;  // which the grid closes, by the two parts
  std::vector<std::string> coarse_;                                  // whose cells are larger than asked for
  Thickness coarsest_;                                               // of these cells
  float smallest_ = 0;                                               // and what they could be
  // Pieces and `gaps_` refer to these by index, so none may be removed or moved to another place.
  std::vector<Part> parts_;
};

}  // namespace

std::vector<std::string> findGridLosses(Project& project, const PRJGrid& root) { return Losses(project, root).tell(); }
