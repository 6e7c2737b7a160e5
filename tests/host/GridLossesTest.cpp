// What is told of random blocks, beside a count of the finest cells.
#include <gmock/gmock.h>

#include <bitset>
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

struct Thing {
  std::string name;
  ZYNDoubleBox box;
  bool isHole = false;
};

// Many lie close to each other, and some are thinner than the cells may be.
class BlocksAnywhere {
 public:
  explicit BlocksAnywhere(unsigned seed) : random_(seed) {
    host.project.geometricModel.getDomain()->setRelativeSize({1, 1, 1}, 0);
    GridSmoothRecord settings = host.project.thermalGridSmooth.getRecordData();
    settings.automaticGridding = any(4) == 0;
    for (GridSmoothRecord::Direction& direction : settings.directions) {
      direction.minimumSize = std::array{9e-6f, 0.02f, 0.06f, 0.1f}[any(4)];
      direction.maximumSize = any(2) == 0 ? 20 : 100;
    }
    host.project.thermalGridSmooth.setRecord(settings);
    for (std::size_t count = 2 + any(6); count > 0; --count) addBlock(std::string(1, static_cast<char>('A' + count)));
  }

  HeadlessHost host;
  std::vector<Thing> things;  // a block with a hole is several

 private:
  std::size_t any(std::size_t count) { return random_() % count; }
  double anySize() {
    const double size = any(3) == 0 ? 0.004 * static_cast<double>(1 + any(12)) : 0.1 * static_cast<double>(1 + any(5));
    return size * (1 + 1e-3 * static_cast<double>(any(100)));  // no face in the middle of a cell
  }

  void addBlock(const std::string& name) {
    const Vector3D size(anySize(), anySize(), anySize());
    Vector3D position(anySize(), anySize(), anySize());
    if (!things.empty() && any(4) > 0) {
      const ZYNDoubleBox& beside = things[any(things.size())].box;
      for (int i = 0; i < 3; ++i) position[i] = beside.lo[i] + size[i] / 4.1 * static_cast<double>(any(3));
      const std::size_t across = any(3);
      position[across] = beside.hi[across] + 0.004 * static_cast<double>(any(8));
    }
    for (int i = 0; i < 3; ++i) position[i] = std::min(position[i], 1 - size[i]);
    EntityRecord identity;
    identity.setName(name.c_str());
    auto solid = std::make_unique<PRJSolidCuboid>(identity, position, size);
    PRJAssembly& root = *host.project.geometricModel.getRootAssembly();
    if (any(4) == 0) return addWithHole(*root.addChild(std::make_unique<GOBlockWithHoles>(*solid)), size);
    PRJTransfObj& block = *root.addChild(std::move(solid));
    block.state.localizedGrid = any(3) == 0;
    things.push_back({name, block.computeGlobalBoundingBox()});
  }

  void addWithHole(GOBlockWithHoles& block, const Vector3D& size) {
    HoleRecord record;
    record.identity.setName("Hole");
    for (int i = 0; i < 2; ++i) {
      record.planeSize[i] = size[i] * (i == 0 && any(3) == 0 ? 1 : any(2) == 0 ? 0.05 : 0.5);
      record.planePosition[i] = (size[i] - record.planeSize[i]) / 2;
    }
    PRJHole& hole = *block.addHoleFromRecord(record, nullptr, nullptr);
    for (const auto& piece : block.children()) {
      if (piece.get() != &hole) things.push_back({block.getName(), piece->computeGlobalBoundingBox()});
    }
    things.push_back({"Hole of " + std::string(block.getName()), hole.computeGlobalBoundingBox(), true});
    hole.setName(things.back().name.c_str());
  }

  std::mt19937 random_;
};

constexpr double part = 0.01;  // of a thing, which does not count

double sharedAlong(int i, const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  return std::min(a.hi[i], b.hi[i]) - std::max(a.lo[i], b.lo[i]);
}
bool meetAlong(int i, const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  return sharedAlong(i, a, b) > part * std::min(a.size()[i], b.size()[i]);
}
bool meet(const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  return meetAlong(0, a, b) && meetAlong(1, a, b) && meetAlong(2, a, b);
}

class CountOfCells {
 public:
  CountOfCells(const std::vector<Thing>& things, const PRJGrid& root) : things_(things) {
    root.forEachFinestCell([&](const PRJGrid& grid, int i, int j, int k) {
      Cell cell{&grid, grid.getCellBoxExtent({i, i, j, j, k, k}), {}};
      for (std::size_t thing = 0; thing < things.size(); ++thing) {
        const ZYNIntBox own = grid.getObjectCellRange(things[thing].box);
        cell.owners[thing] = own.valid && own.contains(ZYNIntBox(i, i, j, j, k, k));
      }
      if (cell.owners.any()) cells_.push_back(cell);
    });
    tellOfThings();
  }

  std::vector<std::string> lost, thick;  // as a user reads it

 private:
  struct Cell {
    const PRJGrid* grid;
    ZYNDoubleBox box;
    std::bitset<64> owners;
  };

  void tellOfThings() {
    std::vector<std::size_t> asDrawn;
    for (std::size_t first = 0, next = 0; first < things_.size(); first = next) {
      std::size_t lostPieces = 0, thickPieces = 0;
      for (; next < things_.size() && things_[next].name == things_[first].name; ++next) {
        if (isLost(next)) {
          ++lostPieces;
        } else if (isThick(next)) {
          ++thickPieces;
        } else if (!things_[next].isHole) {
          asDrawn.push_back(next);
        }
      }
      const std::size_t most = std::max(lostPieces, thickPieces);
      const std::string few = most == next - first ? ""
                              : most == 1          ? "a piece of "
                                                   : std::to_string(most) + " pieces of ";
      if (most > 0) (lostPieces == most ? lost : thick).push_back(few + '"' + things_[first].name + '"');
    }
    std::set<std::string> gaps;
    for (const std::size_t a : asDrawn) {
      for (const std::size_t b : asDrawn) {
        const std::string &one = things_[a].name, &other = things_[b].name;
        if (a >= b || !isGapClosed(a, b)) continue;
        gaps.insert(one == other ? "a gap in \"" + one + '"' : "the gap between \"" + one + "\" and \"" + other + '"');
      }
    }
    lost.insert(lost.end(), gaps.begin(), gaps.end());
  }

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

  bool isThick(std::size_t thing) const {
    const Vector3D size = things_[thing].box.size();
    return !things_[thing].isHole && std::ranges::any_of(cells_, [&](const Cell& cell) {
      const Vector3D inGrid = cell.box.size();
      return cell.owners[thing] &&
             (inGrid.x > 2.0001 * size.x || inGrid.y > 2.0001 * size.y || inGrid.z > 2.0001 * size.z);
    });
  }

  // Two that are apart in the model, with nothing between them, and not in the grid.
  bool isGapClosed(std::size_t a, std::size_t b) const {
    const ZYNDoubleBox &one = things_[a].box, &other = things_[b].box;
    std::vector<int> apart;
    ZYNDoubleBox gap;
    for (int i = 0; i < 3; ++i) {
      if (!meetAlong(i, one, other)) apart.push_back(i);
      gap.lo[i] = std::max(one.lo[i], other.lo[i]);
      gap.hi[i] = std::min(one.hi[i], other.hi[i]);
    }
    if (apart.size() != 1 || sharedAlong(apart[0], one, other) > -1e-6) return false;
    const int across = apart[0], next = (across + 1) % 3, last = (across + 2) % 3;
    std::swap(gap.lo[across], gap.hi[across]);
    for (const Thing& thing : things_) {
      const double area = sharedAlong(next, thing.box, gap) * sharedAlong(last, thing.box, gap);
      const bool isAround = thing.isHole && (meet(thing.box, one) || meet(thing.box, other));
      if (!isAround && meet(thing.box, gap) && area > part * gap.size()[next] * gap.size()[last]) return false;
    }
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
  std::vector<Cell> cells_;
};

TEST(GridLosses, AreThoseOfTheFinestCells) {
  for (unsigned seed = 0; seed < 200; ++seed) {
    SCOPED_TRACE(seed);
    BlocksAnywhere blocks(seed);
    const std::unique_ptr<PRJGrid> grid = calculateGrid(blocks.host.project);
    const CountOfCells count(blocks.things, *grid);
    std::vector<testing::Matcher<std::string>> sentences;
    if (!count.lost.empty()) sentences.push_back("the grid has no cell of its own for " + listNames(count.lost));
    if (!count.thick.empty()) {
      sentences.push_back(
          testing::StartsWith("the grid makes " + listNames(count.thick) + " more than twice as thick"));
    }
    EXPECT_THAT(findGridLosses(blocks.host.project, *grid), testing::ElementsAreArray(sentences));
  }
}

}  // namespace
