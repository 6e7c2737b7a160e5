// What is told of random blocks, beside a count of the finest cells.
#include <gmock/gmock.h>

#include <bitset>
#include <map>
#include <optional>
#include <random>
#include <set>

#include "files/Text.h"
#include "geometry/PRJOverAll.h"
#include "geometry/PRJSolidCuboid.h"
#include "grid/PRJGrid.h"
#include "host/HeadlessHost.h"
#include "host/findings/GridLosses.h"
#include "project/operations/ProjectGrid.h"
#include "smartparts/GOBlockWithHoles.h"

namespace {

// Builds random scenes of blocks and holes, has the grid calculated, and works out by brute force
// over the finest cells which things the grid loses, thickens or joins. BlocksAnywhere fills a
// project from a seed and notes each box as a Thing. CountOfCells finds the owners of each cell,
// sorts the things into lost, thick and as drawn, and only then looks for closed gaps, which are
// told of the last kind alone. The test turns these lists into sentences and expects
// findGridLosses to give the same ones in the same order.
struct Thing {
  std::string name;
  ZYNDoubleBox box;
  bool isHole = false;
  bool isLocalized = false;
};

// Many lie close to each other, and some are thinner than the cells may be.
class BlocksAnywhere {
 public:
  // The domain is a unit cube, so sizes below are parts of its edge. The grid settings vary too,
  // so that both coarse and fine grids occur. Two to seven blocks are named downwards by letter: a
  // count of 3 gives D, C and B. Potting, if there, fills the cube from 0.05 to 0.95 and surrounds
  // or meets most of the rest.
  explicit BlocksAnywhere(unsigned seed) : random_(seed) {
    host.project.geometricModel.getDomain()->setRelativeSize({1, 1, 1}, 0);
    GridSmoothRecord settings = host.project.thermalGridSmooth.getRecordData();
    settings.automaticGridding = any(4) == 0;
    for (GridSmoothRecord::Direction& direction : settings.directions) {
      direction.minimumSize = std::array{9e-6f, 0.02f, 0.06f, 0.1f}[any(4)];
      direction.maximumSize = any(2) == 0 ? 20 : 100;
    }
    host.project.thermalGridSmooth.setRecord(settings);
    if (any(4) == 0) add(makeSolid("Potting", {0.05, 0.05, 0.05}, {0.9, 0.9, 0.9}));
    for (std::size_t count = 2 + any(6); count > 0; --count) addBlock(std::string(1, static_cast<char>('A' + count)));
  }

  HeadlessHost host;
  std::vector<Thing> things;  // a block with a hole is several

 private:
  std::size_t any(std::size_t count) { return random_() % count; }
  // A third of the sizes are thin, 0.004 to 0.048, the others 0.1 to 0.5, each stretched by up to
  // 9.9 percent. The largest is thus just under 0.55.
  double anySize() {
    const double size = any(3) == 0 ? 0.004 * static_cast<double>(1 + any(12)) : 0.1 * static_cast<double>(1 + any(5));
    return size * (1 + 1e-3 * static_cast<double>(any(100)));  // no face in the middle of a cell
  }

  void addBlock(const std::string& name) {
    const Vector3D size(anySize(), anySize(), anySize());
    Vector3D position(anySize(), anySize(), anySize());
    // Three times in four the block goes beside an earlier thing: shifted by up to about half its
    // own size on each axis, then placed 0 to 0.028 past the upper face on one of them. This makes
    // the narrow gaps the test is about.
    if (!things.empty() && any(4) > 0) {
      const ZYNDoubleBox& beside = things[any(things.size())].box;
      for (int i = 0; i < 3; ++i) position[i] = beside.lo[i] + size[i] / 4.1 * static_cast<double>(any(3));
      const std::size_t across = any(3);
      position[across] = beside.hi[across] + 0.004 * static_cast<double>(any(8));
    }
    // Keeps the upper face inside the domain. As no size reaches 0.55, the position stays above
    // zero. A block pushed back this way may overlap its neighbour.
    for (int i = 0; i < 3; ++i) position[i] = std::min(position[i], 1 - size[i]);
    std::unique_ptr<PRJSolidCuboid> solid = makeSolid(name, position, size);
    PRJAssembly& root = *host.project.geometricModel.getRootAssembly();
    if (any(4) == 0) return addWithHole(*root.addChild(std::make_unique<GOBlockWithHoles>(*solid)), size);
    // Set before add(), which copies the flag into the Thing. Blocks with holes do not get here
    // and so are not localized.
    solid->state.localizedGrid = any(3) == 0;
    add(std::move(solid));
  }

  static std::unique_ptr<PRJSolidCuboid> makeSolid(const std::string& name, const Vector3D& position,
                                                   const Vector3D& size) {
    EntityRecord identity;
    identity.setName(name.c_str());
    return std::make_unique<PRJSolidCuboid>(identity, position, size);
  }
  // Name and box are read back from the object in the project, so the count works with what the
  // grid is made from.
  void add(std::unique_ptr<PRJSolidCuboid> solid) {
    PRJTransfObj& block = *host.project.geometricModel.getRootAssembly()->addChild(std::move(solid));
    things.push_back({block.getName(), block.computeGlobalBoundingBox(), false, block.state.localizedGrid != 0});
  }

  // The hole is centred: in a block 0.4 wide a factor of 0.5 gives a hole of 0.2 at 0.1. A factor
  // of 1, possible along the first axis only, cuts right through that width.
  void addWithHole(GOBlockWithHoles& block, const Vector3D& size) {
    HoleRecord record;
    record.identity.setName("Hole");
    for (int i = 0; i < 2; ++i) {
      record.planeSize[i] = size[i] * (i == 0 && any(3) == 0 ? 1 : any(2) == 0 ? 0.05 : 0.5);
      record.planePosition[i] = (size[i] - record.planeSize[i]) / 2;
    }
    PRJHole& hole = *block.addHoleFromRecord(record, nullptr, nullptr);
    // The pieces around the hole go in one after the other under the name of the block, as
    // tellOfThings() groups neighbours of equal name. The hole follows under its own name.
    for (const auto& piece : block.children()) {
      if (piece.get() != &hole) things.push_back({block.getName(), piece->computeGlobalBoundingBox()});
    }
    things.push_back({"Hole of " + std::string(block.getName()), hole.computeGlobalBoundingBox(), true});
    hole.setName(things.back().name.c_str());
  }

  std::mt19937 random_;
};

constexpr double part = 0.01;  // of a thing, which does not count

// Negative when the two are apart, and then minus the distance: 0 to 0.2 and 0.3 to 0.5 give -0.1.
double sharedAlong(int i, const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  return std::min(a.hi[i], b.hi[i]) - std::max(a.lo[i], b.lo[i]);
}
// Measured by the smaller of the two: sizes 0.1 and 0.3 have to share more than 0.001. Faces that
// just touch share 0 and do not meet.
bool meetAlong(int i, const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  return sharedAlong(i, a, b) > part * std::min(a.size()[i], b.size()[i]);
}
bool meet(const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  return meetAlong(0, a, b) && meetAlong(1, a, b) && meetAlong(2, a, b);
}

class CountOfCells {
 public:
  // Keeps a reference to the things and pointers to the grids, so both have to outlive this
  // object.
  CountOfCells(const std::vector<Thing>& things, const PRJGrid& root) : things_(things), domain_(root.getBox()) {
    root.forEachFinestCell([&](const PRJGrid& grid, int i, int j, int k) {
      Cell cell{&grid, grid.getCellBoxExtent({i, i, j, j, k, k}), {}};
      for (std::size_t thing = 0; thing < things.size(); ++thing) {
        // The range is asked of the grid the cell belongs to, as indices of one grid mean nothing
        // in another. A cell can have several owners. One without an owner is of no use below and
        // is dropped.
        const ZYNIntBox own = grid.getObjectCellRange(things[thing].box);
        cell.owners[thing] = own.valid && own.contains(ZYNIntBox(i, i, j, j, k, k));
      }
      if (cell.owners.any()) cells_.push_back(cell);
    });
    tellOfThings();
  }

  std::vector<std::string> lost, closed, thick;  // as a user reads it

 private:
  struct Cell {
    const PRJGrid* grid;
    ZYNDoubleBox box;
    // One bit for each thing by its index, so a scene may not have more than 64 things.
    std::bitset<64> owners;
  };

  // Takes the pieces of one name together and tells of them once, by the larger count. Of four
  // pieces with two lost and one thick it says that 2 pieces are lost and nothing of the thick
  // one. A tie goes to lost.
  void tellOfThings() {
    for (std::size_t first = 0, next = 0; first < things_.size(); first = next) {
      std::size_t lostPieces = 0, thickPieces = 0;
      for (; next < things_.size() && things_[next].name == things_[first].name; ++next) {
        if (isLost(next)) {
          ++lostPieces;
        } else if (isThick(next)) {
          ++thickPieces;
        } else {
          asDrawn_.insert(next);
        }
      }
      const std::size_t most = std::max(lostPieces, thickPieces);
      const std::string few = most == next - first ? ""
                              : most == 1          ? "a piece of "
                                                   : std::to_string(most) + " pieces of ";
      if (most > 0) (lostPieces == most ? lost : thick).push_back(few + '"' + things_[first].name + '"');
    }
    // Has to come last, since the gaps depend on the complete set of things that are neither lost
    // nor thick.
    tellOfGaps();
  }

  // Gaps are gathered by pairs of names and not of pieces. Two pieces that face the same gap give
  // the same axis and beginning, and the set keeps one. The number of things serves as the index
  // of the walls, as no thing has it.
  void tellOfGaps() {
    std::map<std::pair<std::size_t, std::size_t>, std::set<std::pair<int, float>>> gaps;  // each by where it begins
    const auto partOf = [&](std::size_t thing) {
      return std::ranges::find(things_, things_[thing].name, &Thing::name) - things_.begin();
    };
    for (const std::size_t a : asDrawn_) {
      if (things_[a].isHole) continue;
      for (const std::size_t b : asDrawn_) {
        const auto gap = a < b && !things_[b].isHole ? findGap(things_[a].box, things_[b].box) : std::nullopt;
        if (gap && touchInGrid(a, b, gap->first)) gaps[{partOf(a), partOf(b)}].insert(*gap);
      }
      // Each wall is the domain box pressed flat: for an even side its upper end moves to the
      // lower one, for an odd side the other way round. The distance to a wall can then be
      // measured like that to a block. It is closed if a cell of the thing reaches the wall.
      for (int side = 0; side < 6; ++side) {
        ZYNDoubleBox wall = domain_;
        (side % 2 == 0 ? wall.hi : wall.lo)[side / 2] = (side % 2 == 0 ? domain_.lo : domain_.hi)[side / 2];
        const auto gap = findGap(things_[a].box, wall);
        const auto ends = [&](const Cell& cell) {
          return cell.owners[a] && std::abs(sharedAlong(side / 2, cell.box, wall)) < 1e-6;
        };
        if (gap && std::ranges::any_of(cells_, ends)) gaps[{partOf(a), things_.size()}].insert(*gap);
      }
    }
    for (const auto& [parts, all] : gaps) {
      const auto& [a, b] = parts;
      const std::string name = '"' + things_[a].name + '"', count = std::to_string(all.size()) + " gaps ";
      // Equal indices mean two pieces of one block, so the gap lies within it.
      if (a == b) {
        closed.push_back((all.size() > 1 ? count : "a gap ") + "in " + name);
      } else {
        closed.push_back((all.size() > 1 ? count : "the gap ") + "between " + name + " and " +
                         (b == things_.size() ? "the walls of the domain" : '"' + things_[b].name + '"'));
      }
    }
  }

  // A solid with different grid lines at its two ends on all three axes is there. Otherwise its
  // cells are weighed: those shared with a solid it does not meet in the model are not its own,
  // and it is lost if at most 1 percent of the volume is left. A thing without cells has 0 of 0
  // and is lost too. For holes the lines do not decide, only the volume.
  bool isLost(std::size_t thing) const {
    const ZYNDoubleBox& box = things_[thing].box;
    double own = 0, all = 0;
    for (const Cell& cell : cells_) {
      if (!cell.owners[thing]) continue;
      const auto low = cell.grid->findNearestLineIndices(box.lowerCorner());
      const auto high = cell.grid->findNearestLineIndices(box.upperCorner());
      const bool hasLines = low[0] != high[0] && low[1] != high[1] && low[2] != high[2];
      if (hasLines && !things_[thing].isHole) return false;
      bool isOfOthers = false;
      for (std::size_t other = 0; other < things_.size(); ++other) {
        isOfOthers |= cell.owners[other] && !things_[other].isHole && !meet(things_[other].box, box);
      }
      all += cell.box.volume();
      if (!isOfOthers) own += cell.box.volume();
    }
    return own <= part * all;
  }

  // One cell is enough: a plate of 0.004 in a cell of 0.01 is thick, as 0.01 is more than twice
  // 0.004. The small excess over 2 keeps rounding from turning exactly twice into more.
  bool isThick(std::size_t thing) const {
    const Vector3D size = things_[thing].box.size();
    return !things_[thing].isHole && std::ranges::any_of(cells_, [&](const Cell& cell) {
      const Vector3D inGrid = cell.box.size();
      return cell.owners[thing] &&
             (inGrid.x > 2.0001 * size.x || inGrid.y > 2.0001 * size.y || inGrid.z > 2.0001 * size.z);
    });
  }

  // The axis along which two are apart in the model, with nothing between them, and where the gap begins.
  std::optional<std::pair<int, float>> findGap(const ZYNDoubleBox& one, const ZYNDoubleBox& other) const {
    std::vector<int> apart;
    ZYNDoubleBox gap;
    for (int i = 0; i < 3; ++i) {
      if (!meetAlong(i, one, other)) apart.push_back(i);
      gap.lo[i] = std::max(one.lo[i], other.lo[i]);
      gap.hi[i] = std::min(one.hi[i], other.hi[i]);
    }
    // Two boxes apart along two axes lie diagonally and have no gap between facing sides. A
    // distance up to 1e-6 counts as touching.
    if (apart.size() != 1 || sharedAlong(apart[0], one, other) > -1e-6) return std::nullopt;
    const int across = apart[0], next = (across + 1) % 3, last = (across + 2) % 3;
    // Along this axis the shared range is inside out. For 0 to 0.2 and 0.3 to 0.5 it runs from 0.3
    // to 0.2, and the swap makes it the space from 0.2 to 0.3.
    std::swap(gap.lo[across], gap.hi[across]);
    for (std::size_t thing = 0; thing < things_.size(); ++thing) {
      const ZYNDoubleBox& box = things_[thing].box;
      const double area = sharedAlong(next, box, gap) * sharedAlong(last, box, gap);
      const bool isAround = asDrawn_.contains(thing) && (meet(box, one) || meet(box, other));
      // A thing that covers more than 1 percent of the gap's face fills it, so there is nothing to
      // close. One that is drawn and overlaps either side counts as part of the surroundings
      // instead. Two negative lengths would also give a positive area, but meet() rules that out.
      if (!isAround && meet(box, gap) && area > part * gap.size()[next] * gap.size()[last]) return std::nullopt;
    }
    return std::pair(across, static_cast<float>(gap.lo[across]));
  }

  // The gap is closed if one cell belongs to both, or if a cell of each meet face to face. The
  // cells may come from grids of different fineness, so the other two axes are compared by overlap
  // and not by index.
  bool touchInGrid(std::size_t a, std::size_t b, int across) const {
    const int next = (across + 1) % 3, last = (across + 2) % 3;
    for (const Cell& cell : cells_) {
      for (const Cell& beside : cells_) {
        if (!cell.owners[a] || !beside.owners[b]) continue;
        const bool touches = &cell == &beside || std::abs(sharedAlong(across, cell.box, beside.box)) < 1e-6;
        if (touches && meetAlong(next, cell.box, beside.box) && meetAlong(last, cell.box, beside.box)) return true;
      }
    }
    return false;
  }

  const std::vector<Thing>& things_;
  const ZYNDoubleBox domain_;
  std::vector<Cell> cells_;
  std::set<std::size_t> asDrawn_;  // neither lost nor thick
};

TEST(GridLosses, AreThoseOfTheFinestCells) {
  for (unsigned seed = 0; seed < 200; ++seed) {
    // Names the seed in a failure, so that the scene can be looked at by itself.
    SCOPED_TRACE(seed);
    BlocksAnywhere blocks(seed);
    const std::unique_ptr<PRJGrid> grid = calculateGrid(blocks.host.project);
    const CountOfCells count(blocks.things, *grid);
    // The order of the sentences is part of what is expected: lost, closed, thick, then the grids
    // not made.
    std::vector<testing::Matcher<std::string>> sentences;
    if (!count.lost.empty()) sentences.push_back("the grid has no cell of its own for " + listNames(count.lost));
    if (!count.closed.empty()) sentences.push_back("the grid closes " + listNames(count.closed, 200));
    if (!count.thick.empty()) {
      // Only the beginning is compared, as the count does not work out what follows it.
      sentences.push_back(
          testing::StartsWith("the grid makes " + listNames(count.thick) + " more than twice as thick"));
    }
    std::vector<std::string> merged;
    for (const Thing& thing : blocks.things) {
      // A block that asked for its own grid should have one under its name. If there is none, the
      // findings have to say so.
      if (thing.isLocalized && !grid->findGridByName(thing.name)) merged.push_back('"' + thing.name + '"');
    }
    if (!merged.empty()) {
      sentences.push_back("no grid of its own was made for " + listNames(merged) +
                          ": that would add nothing to the grid around");
    }
    EXPECT_THAT(findGridLosses(blocks.host.project, *grid), testing::ElementsAreArray(sentences));
  }
}

}  // namespace
