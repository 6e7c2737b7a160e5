/*
 * Calls the functions of the snapshot tree one by one and compares the names and places of what
 * they add, then does the same for whole grid calculations. The fixture's root receives the
 * snapshots, and taken() turns them into one line of text and empties the root, so an expectation
 * sees what was added since the previous call. Nested brackets in that text stand for nested
 * assemblies. Places are compared as global boxes or points, because the root itself may be moved
 * and turned.
 */
#include <gmock/gmock.h>

#include "grid/PRJGrid.h"
#include "gridding/CalculateGrid.h"
#include "gridding/GridsFromSpaces.h"
#include "gridding/LocalGrids.h"
#include "gridding/SnapshotTree.h"
#include "smartparts/GORack.h"

namespace {

using testing::AllOf;
using testing::HasSubstr;

// The names below a container, with what lies in each assembly in brackets.
std::string contentOf(const PRJComposite& composite) {
  // Goes down depth first and keeps the order of the children. An assembly shows its brackets even
  // when it is empty, as in "B ()", which tells it from a plain box of that name.
  std::string text;
  for (const auto& child : composite.userChildren()) {
    text.append(text.empty() ? "" : ", ").append(child->getName());
    if (const PRJComposite* const inner = child->asComposite()) text.append(" (" + contentOf(*inner) + ")");
  }
  return text;
}

struct Snapshots : testing::Test {
  Snapshots() {
    root.setName("Root");
    tree.setRoot(&root);
  }
  // The text has to be made before the children are released. Afterwards the tree gets its root
  // again, ready for the next snapshots.
  std::string taken() {
    PRJComposite::Objects content;
    std::string text = contentOf(root);
    root.releaseChildrenInto(content);
    tree.setRoot(&root);
    return text;
  }
  // The name has to exist, since the result is dereferenced without a check.
  PRJTransfObj& find(const char* name) { return *root.findByFullName(name); }

  const ZYNDoubleBox box{1, 2, 1, 3, 1, 4};
  PRJAssembly root;
  SnapshotTree tree{1};
};

TEST_F(Snapshots, NumberNamesThatAreTakenAtOrBelowTheParent) {
  PRJAssembly* const first = tree.addAssembly("A");
  tree.addAssembly("A", {}, SnapshotTree::numbered);
  tree.addAssembly("A");
  // By now two assemblies are called A, and the new one goes into the first. B is still free there
  // and stays as it is, while the next B in the same place becomes B_0.
  tree.addAssembly("B", "A", SnapshotTree::numbered);
  tree.addAssemblyUnder("B", first, SnapshotTree::numbered);
  EXPECT_EQ(tree.addAssembly("C", "nothing"), nullptr);
  // The root has no child B of its own, but there is one deeper down, and that is enough for a
  // number: B_4.
  tree.addAssembly("B", {}, SnapshotTree::numbered);
  // A box called A becomes A_0 because its parent bears that name. The two called x keep it, and
  // the one without a name is called bbox.
  for (const char* name : {"A", "x", "x", ""}) tree.addBoxCuboid(box, first, name);
  // A null parent yields no box, whereas the unknown parent name in the next call puts the box
  // into the root. Of that long name 32 characters remain.
  EXPECT_EQ(tree.addBoxCuboid(box, nullptr, "x"), nullptr);
  tree.addBoxCuboidByName(box, "nothing", "in the root, with a name that is cut");
  EXPECT_EQ(taken(), "A (B (), B_0 (), A_0, x, x, bbox), A_1 (), A (), B_4 (), in the root, with a name that is");
}

TEST_F(Snapshots, AreTakenUpToTheirLevel) {
  // A snapshot is taken if its level does not exceed the detail of the tree. Without a detail
  // nothing is taken, and -1 still lets level 0 through.
  const struct {
    std::optional<int> detail;
    const char* expected;
  } cases[] = {{{}, ""}, {-1, "0"}, {0, "0"}, {1, "0, 1"}, {5, "0, 1, 2"}};
  for (const auto& [detail, expected] : cases) {
    SnapshotTree leveled(detail);
    leveled.setRoot(&root);
    for (const int level : {0, 1, 2}) leveled.addBoxCuboidByName(box, "", std::to_string(level), level);
    EXPECT_EQ(taken(), expected);
  }
  tree.setRoot(nullptr);
  EXPECT_EQ(tree.addAssembly("A"), nullptr);
}

// Also below a root that has been moved and turned.
TEST_F(Snapshots, ShowEverythingWhereItStands) {
  root.rotate({0, 0, 1}, {1, 0, 0}, 30);
  root.translate({5, 6, 7});
  GridModel model;
  PRJSolidCuboid& turned = model.addBlock("Turned", {1, 1, 1}, {2, 1, 1});
  turned.rotate({0, 0, 1}, {0, 0, 0}, 45);
  PRJAssembly& assembly = *model.root.addChild(std::make_unique<PRJAssembly>());
  assembly.translate({1, 0, 0});
  assembly.addChild(makeCuboid<PRJSolidCuboid>("Inner", {1, 1, 1}, {2, 2, 2}));
  GORack& part = *model.root.addChild(std::make_unique<GORack>());
  part.translate({3, 3, 3});
  GridRun run(model.input());

  PRJAssembly* const stage = tree.addAssembly("Stage");
  EXPECT_TRUE(tree.addBoxCuboid(box, stage)->getGlobalBox().equals(box));
  const Vector3D end{1, 0, 0};
  // Compares where a point off the origin ends up, which also shows a wrong turn. The boxes of two
  // blocks can agree although the blocks are turned differently.
  EXPECT_NEAR((tree.addObjectCopy(turned)->toGlobalPoint(end) - turned.toGlobalPoint(end)).length(), 0, 1e-9);
  // Covers three kinds of source: an assembly with content, a rack and the root space of a run.
  // Each is copied with its plain box and with its inflated one.
  for (PRJTransfObj* object : std::initializer_list<PRJTransfObj*>{&assembly, &part, run.root}) {
    EXPECT_TRUE(tree.addObjectCopy(*object, "Stage")->getGlobalBox().equals(object->computeGlobalBoundingBox()));
    EXPECT_TRUE(tree.addInflatedObjectCopy(*object, "Stage")->getGlobalBox().equals(object->getInflatedBox()));
  }
}

TEST_F(Snapshots, NameCutBoxesByTheirMarks) {
  CompositeCutBox composite({0, 4, 0, 4, 0, 4});
  const auto addAll = [&] {
    tree.addCompositeCutBox(composite, {}, "all");
    tree.addMarkedCompositeCutBox(composite, CutBox::covered, {}, "marked");
    tree.addAtomicCompositeCutBox(composite);
  };
  // As long as the box is in one piece, each call adds a single box without an assembly around it,
  // and the name "all" does not appear.
  addAll();
  EXPECT_EQ(taken(), "composite_CutBox_overlapped, marked, composite_CutBox");
  // The cut at 2 on the first axis leaves the halves 0 to 2 and 2 to 4, and the region covers the
  // second of them. So "marked" holds one part where the other two assemblies hold both.
  composite.cutByPlane({0, 2, true}, 0);
  composite.markBoxesInRegion({2, 4, 0, 4, 0, 4}, CutBox::covered);
  addAll();
  EXPECT_EQ(taken(), "all (atom_overlapped, atom), marked (marked_5), CompositeCutBox (atomic_box_2, atomic_box_1)");
}

TEST_F(Snapshots, ShowSpacesAndGridsWithWhatIsInThem) {
  LocalGridModel model;
  PRJTransfObj& outer = model.addBlock("Outer", {1, 1, 1}, {4, 4, 4});
  PRJTransfObj& inner = model.addBlock("Inner", {2, 2, 2}, {1, 1, 1});
  PRJTransfObj& beside = model.addBlock("Beside", {5, 1, 1}, {4, 4, 4});
  model.constrain(inner, 4);
  model.constrain(beside, 9);
  LocalGridRun run(model.input(), {&outer, &inner, &beside});
  const char* const names[] = {"Outer:GRIDSPACE", "Inner", "Beside"};
  for (int i = 0; i < 3; ++i) run.spaces[i]->setName(names[i]);
  // A space with this mark is shown with a P after the bar, here as Inner|P.
  run.spaces[1]->cut = GridSpace::wasCut;
  tree.addGridSpaceBox(*run.root, nullptr);
  EXPECT_EQ(taken(), "gridzero| (gridzero|_0, Outer| (Outer|_1, Inner|P), Beside|)");
  tree.addGridSpaceWithObjects(*run.spaces[0], nullptr);
  EXPECT_EQ(taken(), "Outer| (Outer, Inner|P)");

  // Takes the mark back before lines are laid, so that Inner becomes a grid of its own, shown as
  // Inner|2.
  run.spaces[1]->cut = GridSpace::uncut;
  run.layLines();
  const auto grid = makeGrids(run);
  tree.addGrids("grids", *grid);
  EXPECT_EQ(taken(), "grids (|0 (bbox, Outer|1 (Outer, Inner|2), Beside|3))");
  // Outer ends at 5 on the first axis, where Beside begins. Each of the two gets an assembly that
  // also holds the other one.
  tree.addAbuttingGrids(std::vector{run.spaces[0], run.spaces[2]});
  EXPECT_EQ(taken(), "abutting_grids (1 (1_10, 2), 2 (2_12, 1))");
}

TEST_F(Snapshots, ShowTheStagesOfARunAndLeaveItAlone) {
  LocalGridModel model;
  model.root.rotate({0, 0, 1}, {5, 5, 5}, 90);
  model.addBlock("Large", {1, 1, 1}, {5, 5, 5}).state.localizedGrid = 1;
  PRJSolidCuboid& small = model.addBlock("Small", {4, 1, 1}, {4, 4, 4});
  small.state.localizedGrid = 1;
  model.constrain(small, 6);
  GridInput input = model.input();
  // The plain run has to come before the tree is put into the input, as both runs use the same
  // input and model.
  const auto plain = calculateGrid(input);
  input.snapshots = &tree;
  const auto grid = calculateGrid(input);
  EXPECT_TRUE(grid->matchSolverGrid(*plain));
  EXPECT_EQ(model.root.getNumberOfChildren(), 2u);
  for (const PRJGrid& each : grids(*grid)) {
    // A grid with subgrids is shown as an assembly, so just those without any are compared as
    // boxes. For number 1 the path is "|0->Small|1", with the outermost grid in front.
    if (each.getSubgrids().empty()) {
      const std::string name = each.getName() + ('|' + std::to_string(each.gridId));
      EXPECT_TRUE(find(("|0->" + name).c_str()).getGlobalBox().equals(each.getBox())) << name;
    }
  }
  EXPECT_THAT(taken(), AllOf(HasSubstr("pre_postGridSpacesGeneration (gridzero| (gridzero|_0, Large|, Small|))"),
                             HasSubstr("Small_INTERS_0|), Small_0|))"), HasSubstr("localizedFlatList (gridzero, Large"),
                             HasSubstr("nest_subspaces ("), HasSubstr("pre_embedding ("), HasSubstr("post_embedding ("),
                             HasSubstr("final_prjgrid (|0 (bbox, Small|1, Small|2))")));
}

TEST_F(Snapshots, ShowHowFarARunCameThatFailed) {
  struct Failing : PRJSolidCuboid {
    // Fails in the midst of the run. calculateGrid keeps the exception to itself, and the
    // snapshots end with an error stage that holds the outermost grid alone.
    void resetInflationBox(BoxCache&) override { throw std::bad_alloc(); }
  };
  GridModel model;
  model.root.addChild(std::make_unique<Failing>());
  GridInput input = model.input();
  input.snapshots = &tree;
  calculateGrid(input);
  EXPECT_EQ(taken(), "final_prjgrid_error (|0)");
}

}  // namespace
