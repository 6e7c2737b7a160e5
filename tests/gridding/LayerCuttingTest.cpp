/*
 * Tags cells of a layer, cuts the boxes around them and checks that no cell is lost or counted
 * twice, that neighbours are right and that the number of cores does not change the result. The
 * path is the same throughout: addTags marks the cells, makeCutBoxes puts a box around each
 * member, and cutBoxes trims and splits these towards the fill ratio of the strategy. Ids come
 * from a counter that all boxes share, so the test that compares two runs resets it before each.
 */
#include <gmock/gmock.h>
#include <tbb/global_control.h>

#include <random>
#include <sstream>

#include "files/NumberText.h"
#include "gridding/DefaultStrategy.h"
#include "gridding/LayerCutting.h"
#include "support/UniformLines.h"

namespace {

// The fixed seed gives the same tags each time within a build, so the cuts of separate tests and
// runs can be compared.
struct Blocks {
  Blocks() {
    std::mt19937 random(11);
    const auto draw = [&](int below) { return static_cast<int>(random() % below); };
    for (int i = 0; i < 25; ++i) {
      // The blocks go by turns into the two members. The highest start is 25 and the longest side
      // 5, so none reaches past 30, or past 64 in the second member.
      const int x = draw(26) + 34 * (i % 2), y = draw(26), z = draw(26);
      layer.addTags({x, x + 2 + draw(4), y, y + 2 + draw(4), z, z + 2 + draw(4)}, 1 << draw(3));
    }
    for (const ZYNIntBox& block : uncut) layer.addTags(block, keepUncut);
  }

  // The layer is built from the members, so they have to be declared before it.
  const std::vector<ZYNDoubleBox> members{{0, 30, 0, 30, 0, 30}, {34, 64, 0, 30, 0, 30}};
  const std::vector<ZYNIntBox> uncut{{5, 12, 6, 14, 3, 12}, {18, 25, 18, 25, 18, 25}, {40, 52, 10, 14, 10, 20}};
  TaggedCells layer{{uniformLines(64), uniformLines(30), uniformLines(30)}, members};
};

GridCutBoxes cutUntil(double fillRatio, const Blocks& blocks, std::ostream* statistics = nullptr,
                      const CutWatcher& watch = {}) {
  RefinementStrategy strategy = defaultStrategy();
  strategy.fillRatio = fillRatio;
  return cutBoxes(makeCutBoxes(blocks.layer, blocks.members), strategy, 3, statistics, watch).boxes;
}

TEST(LayerCutting, EveryTaggedCellIsInOneBoxAndUncutPartsStayWhole) {
  const Blocks blocks;
  const auto boxes = cutUntil(0.9, blocks);
  // Makes sure there was enough cutting for the checks below to mean something.
  EXPECT_GT(boxes.size(), 20u);
  std::uint64_t tagged = 0, before = 0;
  std::int64_t cells = 0;
  for (const auto& box : boxes) {
    tagged += box->getTaggedCount();
    cells += box->getCells().volume();
    EXPECT_EQ(box->hasMark(CutBox::covered), box->getTaggedCount() == 0);
  }
  for (const ZYNDoubleBox& member : blocks.members) before += GridCutBox(blocks.layer, member).getTaggedCount();
  EXPECT_EQ(tagged, before);
  // Two members of 30 cells each way; a gap between the boxes or an overlap would change the sum.
  EXPECT_EQ(cells, 2 * 30 * 30 * 30);
  for (const ZYNIntBox& block : blocks.uncut) {
    EXPECT_EQ(
        std::count_if(boxes.begin(), boxes.end(), [&](const auto& box) { return box->getCells().contains(block); }), 1);
  }
}

TEST(LayerCutting, GivesTheSameBoxesOnAnyNumberOfCores) {
  const Blocks blocks;
  const auto cut = [&](std::size_t cores) {
    // The limit holds just while this object lives, so each run has its own.
    const tbb::global_control control(tbb::global_control::max_allowed_parallelism, cores);
    CutBox::resetIds();
    std::ostringstream text;
    for (const auto& box : cutUntil(0.8, blocks)) {
      text << '\n' << box->getId() << *box << int{box->getTagMask()};
      for (const CutBox* neighbour : box->getNeighbours()) text << ' ' << neighbour->getId();
    }
    return text.str();
  };
  EXPECT_EQ(cut(1), cut(8));
}

TEST(LayerCutting, BoxesThatTouchAreNeighboursInTheOrderOfTheirIds) {
  const Blocks blocks;
  const auto boxes = cutUntil(0.9, blocks);
  for (const auto& box : boxes) {
    std::vector<int> touching, neighbours;
    for (const auto& other : boxes) {
      bool touches = other != box;
      // Equal limits count as touching, so boxes that share a face, an edge or merely a corner are
      // neighbours. The neighbours found are not sorted below, which puts their order to the test
      // as well.
      for (int i = 0; i < 3; ++i) touches = touches && box->lo[i] <= other->hi[i] && other->lo[i] <= box->hi[i];
      if (touches) touching.push_back(other->getId());
    }
    for (const CutBox* neighbour : box->getNeighbours()) neighbours.push_back(neighbour->getId());
    std::ranges::sort(touching);
    EXPECT_EQ(neighbours, touching);
  }
}

std::vector<std::string> fieldsOf(const std::string& line) {
  std::istringstream text(line);
  std::vector<std::string> fields;
  // An empty field in the middle is kept, but a comma at the end adds none: "a,,b," gives three
  // fields.
  for (std::string field; std::getline(text, field, ',');) fields.push_back(field);
  return fields;
}

TEST(LayerCutting, WritesALineForEachCutAndShowsIt) {
  CutBox::resetIds();
  const Blocks blocks;
  std::stringstream statistics;
  writeStatisticsHeader(statistics);
  std::vector<std::string> shown;
  const std::size_t boxes = cutUntil(0.9, blocks, &statistics, [&](const SettledCut& cut) {
                              EXPECT_GT(cut.piece.volume(), 0);
                              // Uses the same number format as the file, so that the text can be
                              // compared with the joined fields of the line for this cut.
                              shown.push_back(cut.finder + toString(cut.fillRatio) + toString(cut.relativeVolume));
                            }).size();
  std::string line;
  std::getline(statistics, line);
  EXPECT_THAT(line, testing::StartsWith("level,cutNum,nBox,cutter,box,,fill_ratio,"));
  EXPECT_THAT(line, testing::EndsWith(",volFraqTooSmall,initalEndCutPhase,"));
  std::size_t cuts = 0;
  while (std::getline(statistics, line)) {
    const std::vector<std::string> fields = fieldsOf(line);
    ASSERT_EQ(fields.size(), 29u);
    EXPECT_EQ(fields[0], "2");
    EXPECT_EQ(fields[1], std::to_string(++cuts));
    EXPECT_EQ(fields[5] + fields[12] + fields[21], "");
    EXPECT_EQ(fields[28], "0");
    EXPECT_EQ(fields[3] + fields[6] + fields[25], shown.at(cuts - 1));
  }
  // Each cut turns one box into two, so the count grows by one from the two members.
  EXPECT_EQ(boxes, blocks.members.size() + cuts);
}

// Once all boxes together are full enough, a full one is only trimmed.
TEST(LayerCutting, LeavesFullBoxesAlone) {
  TaggedCells cells({uniformLines(20), uniformLines(20), uniformLines(1)}, {{0, 20, 0, 20, 0, 1}});
  // 100 tags here and 12 in the next block make 112. Trimmed to 2 to 18 by 2 to 12, the box has
  // 160 cells and is 0.7 full: enough for 0.2, but not for 0.95, where the two blocks have to be
  // parted.
  cells.addTags({2, 12, 2, 12, 0, 1}, refineX);
  cells.addTags({12, 18, 2, 4, 0, 1}, refineX);
  const auto cut = [&](double fillRatio) {
    RefinementStrategy strategy = defaultStrategy();
    strategy.fillRatio = fillRatio;
    return cutBoxes(makeCutBoxes(cells, {{0, 20, 0, 20, 0, 1}}), strategy);
  };
  const LayerCut trimmed = cut(0.2);
  EXPECT_EQ(trimmed.boxCount, 1);
  EXPECT_TRUE(trimmed.splitInterrupted);
  EXPECT_NEAR(trimmed.globalFillRatio, 112 / 160.0, 1e-9);
  EXPECT_EQ(cut(0.95).boxCount, 2);
}

TEST(LayerCutting, AnEmptyBoxIsNotCut) {
  const TaggedCells cells({uniformLines(20), uniformLines(20), uniformLines(1)}, {{0, 20, 0, 20, 0, 1}});
  const LayerCut cut = cutBoxes(makeCutBoxes(cells, {{0, 20, 0, 20, 0, 1}}), defaultStrategy());
  ASSERT_EQ(cut.boxes.size(), 1u);
  EXPECT_TRUE(cut.boxes[0]->hasMark(CutBox::covered));
  EXPECT_EQ(cut.boxCount, 1);
}

}  // namespace
