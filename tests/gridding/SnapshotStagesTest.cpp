/*
 * Grids one small model with and without a snapshot tree and checks two things: that taking
 * snapshots changes no result, and that the named stages of each gridding version turn up among
 * the snapshots. The fixture holds the model, the assembly that receives the snapshots and the
 * tree that fills it. gridAndModel runs a gridding and returns its outcome as text, while the
 * snapshots gather in the shown assembly, where contentOf and namesBelow look them up by assembly
 * name. A run therefore has to come before any look at the names.
 */
#include <gmock/gmock.h>

#include <set>
#include <sstream>

#include "grid/PRJGrid.h"
#include "gridding/AdaptiveSpaces.h"
#include "gridding/CalculateGrid.h"
#include "gridding/SnapshotTree.h"
#include "support/EnvironmentVariable.h"
#include "support/ModelMessages.h"

namespace {

using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::MatchesRegex;
using testing::Not;
using testing::StartsWith;

// Two local grids that overlap in part, one that brings nothing, and a block outside of them.
struct SnapshotStages : testing::Test, LocalGridModel {
  // Blocks are given by corner and extent, so Large fills 1 to 6 on each axis and Small 4 to 8, 1
  // to 6 and 1 to 5. They share 4 to 6, 1 to 6 and 1 to 5, which is the box that
  // ShowWhereGridsWereCut expects.
  SnapshotStages() {
    addBlock("Large", {1, 1, 1}, {5, 5, 5}).state.localizedGrid = 1;
    PRJSolidCuboid& small = addBlock("Small", {4, 1, 1}, {4, 5, 4});
    small.state.localizedGrid = 1;
    constrain(small, 16);
    addBlock("Idle", {8.5, 8.5, 8.5}, {1, 1, 1}).state.localizedGrid = 1;
    addBlock("Chip", {2, 8, 2}, {0.25, 0.25, 0.25});
    // The root of the snapshots stands far from the model and is turned, so a snapshot placed
    // without regard to its parent would end up in the wrong place.
    shown.translate({100, 0, 0});
    shown.rotate({0, 0, 1}, {}, 90);
    tree.setRoot(&shown);
  }
  // Puts the lines of each grid and then the state of each object into one string, so that a
  // single comparison of two runs covers both the grid and what the run left behind in the model.
  std::string gridAndModel(SnapshotTree* snapshots, int version) {
    GridInput input = withMetreCells(this->input());
    input.snapshots = snapshots;
    input.griddingVersion = version;
    std::ostringstream text;
    const auto made = calculateGrid(input);
    for (const PRJGrid& grid : grids(*made)) {
      text << grid.getName() << grid.gridId;
      for (int axis = 1; axis <= 3; ++axis) {
        for (const float line : grid.getLinePositions(axis)) text << ' ' << line;
      }
      text << '\n';
    }
    std::vector<PRJTransfObj*> objects{&root, domain.get()};
    root.appendDescendants(objects);
    for (PRJTransfObj* object : objects) {
      // Of the pointers to spaces it notes just whether one is set, as addresses may differ
      // between two runs that are otherwise alike.
      text << object->getPathName() << object->getGlobalBox() << object->state.localizedGrid
           << object->grid.givesKeyPoints << (object->grid.space || object->grid.axisSpaces[0]) << '\n';
    }
    return text.str();
  }
  std::set<std::string> namesBelow(const char* assembly) { return namesIn(assembly, true); }
  std::set<std::string> contentOf(const char* assembly) { return namesIn(assembly, false); }

  PRJAssembly shown;
  SnapshotTree tree{1};

 private:
  // An assembly that does not exist gives an empty set, the same as one without content. Whoever
  // needs to tell them apart has to ask findByFullName as well.
  std::set<std::string> namesIn(const char* assembly, bool atAnyDepth) {
    std::vector<PRJTransfObj*> objects;
    PRJTransfObj* const found = shown.findByFullName(assembly);
    if (found) found->appendDescendants(objects);
    std::set<std::string> names;
    for (const PRJTransfObj* object : objects) {
      if (atAnyDepth || object->getParent() == found) names.insert(object->getName());
    }
    return names;
  }
};

TEST_F(SnapshotStages, ChangeNeitherTheGridNorTheModel) {
  for (const char* clustered : {"false", "true"}) {
    const EnvironmentVariable clustering("ZYNTEST_GRIDDING_USE_CLUSTERING", clustered);
    for (const int version : {1, 2, 3, 4, 5, 6, 888}) {
      // The run without snapshots comes first and sets the standard for the same version and
      // clustering.
      const std::string without = gridAndModel(nullptr, version);
      EXPECT_EQ(gridAndModel(&tree, version), without) << clustered << version;
    }
  }
}

TEST_F(SnapshotStages, ShowTheStepsOfEachVersion) {
  // A row counts for the versions it lists, and rows for the same assembly add up: version 888 has
  // to show four names in overlap_calc, two from each of its rows. An empty content asks only that
  // the assembly exists.
  const struct {
    std::set<int> versions;
    const char* assembly;
    std::set<std::string> content;
  } stages[] = {
      {{4, 5, 6, 888}, "boxes", {"Large", "Small", "Chip"}},
      {{5, 6, 888}, "nest_objects_failed", {"Chip"}},
      {{4, 5, 6, 888}, "constrainting_grids", {}},
      {{4, 5, 6, 888}, "overlap_calc", {"grid_set", "ol"}},
      {{4, 5, 6, 888}, "ol", {"intersect_12", "intersect_grids"}},
      {{4, 5, 6, 888}, "grid_set", {"Large:GRIDSPACE", "Small:GRIDSPACE"}},
      {{4, 5, 6}, "NON_DECOMPOSE_REPROCESS", {"nonDecomposables"}},
      {{888}, "overlap_calc", {"postGridSpacesGeneration_ph1", "postGridSpacesGeneration_ph2"}},
      {{888}, "NON_DECOMPOSE_REPROCESS", {"grid_set_before_decomp", "final_non_decomposables"}},
      {{4, 5, 6, 888}, "overlap_cleanup", {"pre", "post"}},
      {{5}, "embedding_cycle", {"pre_embed_cycle", "post_embed_cycle"}},
      {{6, 888}, "embedding_cycle", {"post_embed_cycle"}},
      {{4, 5, 6, 888}, "removable_grids", {}},
  };
  for (const int version : {4, 5, 6, 888}) {
    // Starts each version with an empty assembly. Otherwise a stage left by version 4 could pass
    // for one of version 5.
    shown = PRJAssembly();
    tree.setRoot(&shown);
    gridAndModel(&tree, version);
    for (const auto& [versions, assembly, content] : stages) {
      if (!versions.contains(version)) continue;
      EXPECT_NE(shown.findByFullName(assembly), nullptr) << version << assembly;
      EXPECT_THAT(contentOf(assembly), IsSupersetOf(content)) << version << assembly;
    }
    EXPECT_EQ(shown.findByFullName("embedding_cycle") != nullptr, version > 4);
  }
}

TEST_F(SnapshotStages, ShowWhereGridsWereCut) {
  gridAndModel(&tree, 6);
  PRJTransfObj* const overlap = shown.findByFullName("ol->intersect_12");
  ASSERT_NE(overlap, nullptr);
  EXPECT_TRUE(overlap->getGlobalBox().equals(ZYNDoubleBox(4, 6, 1, 6, 1, 5))) << overlap->getGlobalBox();
}

TEST_F(SnapshotStages, ShowEachLayerOfAutomaticGridding) {
  const EnvironmentVariable on("ZYNTEST_GRIDDING_USE_CLUSTERING", "true");
  // The line break ties the match to the start of a line, where gridAndModel writes the name of a
  // grid.
  EXPECT_THAT(gridAndModel(&tree, 6), HasSubstr("\n2_2_2_2"));
  EXPECT_THAT(contentOf("layer_build"), IsSupersetOf({"cut_process", "invalid_debug_asm", "resolver_objs",
                                                      "unresolver_objs", "unresolver_grids"}));
  EXPECT_THAT(contentOf("cut_process"), Contains(StartsWith("1_1_1_1_f")));
  EXPECT_THAT(contentOf("unresolver_objs"), Contains("Chip_2_2_2"));
  EXPECT_THAT(contentOf("clustering_usr_grids"), Not(IsEmpty()));
  EXPECT_THAT(namesBelow("cluster_layers"), Contains(MatchesRegex("[EHMIND]_0.*_.*")));
  EXPECT_THAT(namesBelow("clustering_end"), AllOf(Contains("ineffective"), Contains(StartsWith("2_2_2_2_f"))));
}

}  // namespace
