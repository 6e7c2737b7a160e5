/*
 * Checks which cells of a layer get tagged for refinement because of the objects, local grids and
 * constraints of a model. AdaptiveSpaces collects records from the model, makeRoot makes the space
 * of the whole domain, makeLayer puts a layer on top of it, and tag turns the records that reach
 * this layer into tags on its cells. The collector and the direct walk over the objects are also
 * tested alone, by letting the model's root accept them as visitors.
 */
#include <gmock/gmock.h>

#include "gridding/AdaptiveSpaces.h"
#include "gridding/ObjectCollector.h"
#include "support/EnvironmentVariable.h"
#include "support/ModelMessages.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Ranges are half-open, so x to x + 1 is a single cell.
int tagsAt(const TaggedCells& cells, int x, int y, int z) { return tagsIn(cells, {x, x + 1, y, y + 1, z, z + 1}); }

TEST(GeometryTagging, MarksCellsAroundASmallPartAlongTheAxesThatItNeeds) {
  GridModel model;
  model.addBlock("Part", {5, 2, 5}, {0.5, 4, 0.25});
  const AdaptiveSpaces spaces(model.input());
  AdaptiveSpaces& making = const_cast<AdaptiveSpaces&>(spaces);
  const TaggedCells cells = spaces.tag(making.makeLayer({&making.makeRoot()}));
  // The part is 4 metres long in y and needs no finer cells there, so only x and z are tagged. The
  // tags reach two cells beyond the part: it starts in cell 5 of x, so 3 is still tagged and 2 is
  // not; in y it ends with cell 5, so 8 is outside.
  const struct {
    int x, y, z, tags;
  } cases[] = {{5, 3, 5, refineX | refineZ}, {3, 0, 7, refineX | refineZ}, {2, 3, 5, 0}, {5, 8, 5, 0}, {5, 3, 8, 0}};
  for (const auto& [x, y, z, tags] : cases) EXPECT_EQ(tagsAt(cells, x, y, z), tags) << x << y << z;
}

TEST(GeometryTagging, MarksAComponentOnABoardOverItsWholeHeight) {
  GridModel model;
  model.addBlock("Board", {0, 0, 4}, {10, 10, 1});
  model.addBlock("Component", {4, 4, 5}, {0.5, 0.5, 3});
  AdaptiveSpaces spaces(model.input(), 0);
  const TaggedCells cells = spaces.tag(spaces.makeLayer({&spaces.makeRoot()}));
  // The component fills the cells 5 to 7 in z. Being 3 metres high it asks for nothing along z,
  // and the board below, in cell 4, asks for nothing at all.
  for (int z = 0; z < 10; ++z) EXPECT_EQ(tagsAt(cells, 4, 4, z), z >= 5 && z < 8 ? refineX | refineY : 0) << z;
}

TEST(GeometryTagging, ALocalGridOfTheUserStaysWholeAndServesWhatIsInIt) {
  GridModel model;
  PRJSolidCuboid& block = model.addBlock("Block", {4, 4, 4}, {2, 2, 2});
  block.state.localizedGrid = 1;
  model.addBlock("Inside", {5, 5, 5}, {0.1, 0.1, 0.1});
  for (const bool mayCut : {false, true}) {
    const EnvironmentVariable cutting("ZYNTEST_GRIDDING_CUTUSERGRIDS", mayCut ? "true" : "false");
    AdaptiveSpaces spaces(model.input());
    // The small block inside has no record of its own, since the local grid around it serves it.
    EXPECT_THAT(spaces.tagging.getObjectRecords(), IsEmpty());
    ASSERT_THAT(spaces.tagging.getGridRecords(), SizeIs(1));
    // The space made for the block belongs to the run; the object in the model must not point to
    // it.
    EXPECT_EQ(block.grid.localizedSpace, nullptr);
    EXPECT_STREQ(spaces.tagging.getGridRecords()[0].key->getName(), "Block:GRIDSPACE");

    GridSpaceAdaptive& root = spaces.makeRoot();
    EXPECT_TRUE(root.isEffective());
    EXPECT_EQ(root.isEmpty(), mayCut);
    // If cuts are allowed, the same cell carries no tag at all, because the grid asks for no finer
    // cells here.
    EXPECT_EQ(tagsAt(spaces.tag(spaces.makeLayer({&root})), 5, 5, 5), mayCut ? 0 : keepUncut);
  }
  const EnvironmentVariable unused("ZYNTEST_GRIDDING_USE_USERGRIDS", "false");
  AdaptiveSpaces spaces(model.input());
  EXPECT_TRUE(spaces.makeRoot().hasNoRecords());
}

// After the last regular layer it asks for nothing, but no cut may go through it.
TEST(GeometryTagging, ALocalGridOfTheUserStaysWholeToTheEnd) {
  GridModel model;
  model.addBlock("Block", {4, 4, 4}, {2, 2, 2}).state.localizedGrid = 1;
  AdaptiveSpaces spaces(model.input());
  const RefinementStrategy cutoff(spaces.run, RefinementStrategy::cutoff);
  auto& layer = spaces.run.makeSpace<GridSpaceAdaptive>(spaces.args, cutoff, spaces.run.root->box);
  layer.takeMembers({&spaces.makeRoot()}, 1);
  // The layer holds no grid record of its own any more, so the tag must not depend on one.
  EXPECT_THAT(layer.gridRecords, IsEmpty());
  EXPECT_EQ(tagsAt(spaces.tag(layer), 5, 5, 5), keepUncut);
}

// A thin constraint region around a part asks for cells of the constraint's size.
TEST(GeometryTagging, ConstraintsOfSpacesCount) {
  LocalGridModel model;
  model.constrain(model.addBlock("Part", {2, 2, 2}, {4, 4, 4}), 32, 1);
  AdaptiveSpaces spaces(model.input());
  ASSERT_THAT(spaces.tagging.getGridRecords(), SizeIs(1));
  const RefinementRecord& record = spaces.tagging.getGridRecords()[0];
  EXPECT_THAT(record.levels, ElementsAre(2, 2, 2));
  // The region reaches 1 metre beyond the part on both sides, 4 + 2 = 6 metres, and is divided
  // into 32 cells of 0.1875. Two halvings of the metre cells, down to 0.25, are the levels for
  // that size.
  EXPECT_FLOAT_EQ(record.cellSizes[0], 6.0 / 32);
  EXPECT_FALSE(record.staysWhole);
}

TEST(GeometryTagging, HasNothingToSayOfEmptyAndFlatModels) {
  const ModelMessages messages;
  GridModel empty, plate, layer;
  EXPECT_TRUE(AdaptiveSpaces(empty.input()).makeRoot().isEmpty());

  plate.addBlock("Plate", {4, 4, 5}, {0.5, 0.5, 0});
  AdaptiveSpaces spaces(plate.input());
  ASSERT_THAT(spaces.tagging.getObjectRecords(), SizeIs(1));
  // A thickness of zero gives level 0, not an endless refinement; the half metre in x and y takes
  // one halving.
  EXPECT_THAT(spaces.tagging.getObjectRecords()[0].levels, ElementsAre(1, 1, 0));

  layer.domain = makeCuboid<PRJRegionCuboid>("Domain", {0, 0, 0}, {10, 10, 0});
  layer.addBlock("Part", {4, 4, 0}, {0.5, 0.5, 0});
  EXPECT_FALSE(AdaptiveSpaces(layer.input()).makeRoot().hasCells());
  EXPECT_THAT(messages.all, IsEmpty());
}

TEST(ObjectCollector, LongAndThinObjectsGetMoreEvenCells) {
  GridModel model;
  // A level halves the metre cells once, so 1/4096 needs 12. The first part would need 2, 12 and
  // 13 by its sizes alone; its 2 is raised to 13 - 8 = 5. The second is 16 levels apart and the
  // third has no thickness, and both keep their own levels.
  const struct {
    Vector3D size;
    std::array<int, 3> levels;
  } cases[] = {{{0.25, 1 / 4096.0, 1 / 8192.0}, {5, 12, 13}},  // at most 8 levels apart
               {{1, 1, 1 / 65536.0}, {0, 0, 16}},              // too long
               {{0.25, 1 / 4096.0, 0}, {2, 12, 0}},            // flat
               {{3, 0.3, 20}, {0, 2, 0}}};
  for (const auto& each : cases) model.addBlock("Part", {5, 5, 5}, each.size);
  AdaptiveSpaces spaces(model.input());
  ObjectCollector collector(spaces.strategy);
  model.root.accept(collector);
  const std::vector<RefinementRecord> records = collector.makeRecords();
  ASSERT_THAT(records, SizeIs(std::size(cases)));  // none for the assembly around them
  for (std::size_t i = 0; i < records.size(); ++i) EXPECT_EQ(records[i].levels, cases[i].levels) << i;
  // Given a function for the thickness of flat objects, the same collector also refines across the
  // flat part.
  EXPECT_GT(collector.makeRecords(ObjectCollector::FlatObjects::getThickness)[2].levels[2], 0);
}

TEST(ObjectTagging, AgreesWithTheRecords) {
  GridModel model;
  for (double x : {1.0, 3.0, 8.0}) model.addBlock("Part", {x, x, 5}, {0.3, 0.1, 2});
  AdaptiveSpaces spaces(model.input(), 1);
  const GridSpaceAdaptive& layer = spaces.makeLayer({&spaces.makeRoot()});
  const TaggedCells byRecords = spaces.tag(layer);
  TaggedCells byWalk = layer.makeCells(), filtered = layer.makeCells();
  // The third argument limits the walk to some directions. The parts are 2 metres high and need x
  // and y alone, so a walk for refineZ has to leave every cell untagged.
  ObjectTagging walk(layer, byWalk), none(layer, filtered, refineZ);
  model.root.accept(walk);
  model.root.accept(none);
  // The parts stand at equal x and y, so the diagonal of the layer passes through all three of
  // them.
  for (int x = 0; x < 10; ++x) {
    for (int z = 0; z < 10; ++z) EXPECT_EQ(tagsAt(byWalk, x, x, z), tagsAt(byRecords, x, x, z)) << x << z;
  }
  EXPECT_EQ(tagsIn(filtered, {0, 10, 0, 10, 0, 10}), 0);
}

}  // namespace
