/*
 * Checks networks of nodes joined by resistances: which nodes may be joined, how pairs survive
 * removal, copying and loading, how data sets edit them, and how flat cuboids are cut where they
 * overlap. The Networks fixture holds one network with three nodes and writes each pair as first
 * name, second name and value, such as "ab 3". Its change helper fills a data set, edits it and
 * applies it; apply returns the replaced values as a set that can be applied in turn, for undo and
 * then redo. FlatCuboids puts sheets into nodes of that same network, so its looped tests remove
 * their nodes after each round.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "data/DataChangeRecord.h"
#include "data/NodeNameProperty.h"
#include "datasets/DataSetContext.h"
#include "datasets/EDAComponentDataSet.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkCuboid.h"
#include "geometry/PRJNetworkNode.h"
#include "hostdata/NetworkNodeDataSet.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/RecordingVisitor.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using zyndata::NetworkAssemblyDataSet;
using zyndata::NetworkNodeDataSet;

// Three nodes, a, b and c.
struct Networks : testing::Test {
  FakeResolver resolver;
  PRJNetworkAssembly network;
  // These are initialised through add, so they must stay declared after network. They only borrow
  // the nodes, which belong to the network or to whoever removed them.
  PRJNetworkNode *a = add("a"), *b = add("b"), *c = add("c");

  PRJNetworkNode* add(const char* name) {
    auto node = std::make_unique<PRJNetworkNode>();
    node->setName(name);
    return network.addChild(std::move(node));
  }
  static std::vector<std::string> linksOf(const PRJNetworkAssembly& network) {
    std::vector<std::string> links;
    // Names come from the pairs and not from the nodes, so a stale name in a pair would show.
    for (const NodeIdLink& pair : network.getNodePairs()) {
      std::ostringstream text;
      text << pair.first.getName() << pair.second.getName() << ' ' << pair.value;
      links.push_back(text.str());
    }
    return links;
  }
  std::vector<std::string> links() const { return linksOf(network); }

  template <class Set>
  std::unique_ptr<zyndata::DataSet> change(PRJTransfObj& object, const std::function<void(Set&)>& change) {
    Set set(&resolver);
    object.fillDataSet(set);
    change(set);
    return apply(object, set);
  }
  std::unique_ptr<zyndata::DataSet> apply(PRJTransfObj& object, zyndata::DataSet& next) {
    // The replaced values need a set of the same type as next, and clone supplies one without
    // naming that type.
    std::unique_ptr<zyndata::DataSet> previous = next.clone();
    zyndata::DataChangeRecord record;
    object.applyDataSet(next, *previous, record);
    return previous;
  }
};

void choose(zyndata::TableProperty& table, std::size_t row, std::size_t column, const PRJNetworkNode& node) {
  zyndata::cellOf<zyndata::NodeNameProperty>(*table.getRow(row), column).setNodeReference(node.getSerial(), nullptr);
  table.modifyRow(row);
}
void enter(zyndata::TableProperty& table, std::size_t row, std::size_t column, double value) {
  zyndata::cellOf<zyndata::Number>(*table.getRow(row), column).setValue(value);
  table.modifyRow(row);
}

TEST_F(Networks, JoinTheirOwnNodesOnce) {
  // A node cannot be joined to itself, to null or to a node that is not in this network.
  EXPECT_FALSE(network.setNodePair(a, a, 1));
  EXPECT_FALSE(network.setNodePair(a, nullptr, 1));
  const PRJNetworkNode stranger;
  EXPECT_FALSE(network.setNodePair(a, &stranger, 1));
  // b to a is the same pair as a to b: the third call overwrites 1 with 3 and leaves the pair in
  // its first place and direction.
  EXPECT_TRUE(network.setNodePair(a, b, 1) && network.setNodePair(b, c, 2) && network.setNodePair(b, a, 3));
  EXPECT_THAT(links(), ElementsAre("ab 3", "bc 2"));
  b->setName("new");
  EXPECT_THAT(links(), ElementsAre("anew 3", "newc 2"));
  // Removal and lookup take the two nodes in either order. One pair is left, at place 0, so place
  // 1 gives null.
  EXPECT_TRUE(network.removeNodePair(*b, *a));
  EXPECT_EQ(network.findNodePair(*c, *b)->value, 2);
  EXPECT_EQ(network.getNodePairAt(1), nullptr);
  EXPECT_FALSE(network.addChild(std::make_unique<TestBlock>()));
}

TEST_F(Networks, GetTheResistancesOfANodeBackInTheirPlaces) {
  for (const auto& [from, to] : {std::pair(a, b), {a, c}, {c, b}}) network.setNodePair(from, to, from == c ? 3 : 1);
  const auto before = links();
  auto first = network.removeChild(a->getSerial());
  EXPECT_THAT(links(), ElementsAre("cb 3"));
  auto second = network.removeChild(b->getSerial());
  EXPECT_THAT(links(), IsEmpty());
  second->setName("b2");
  PRJNetworkAssembly other;
  // A refusal must not consume the pointer, since the same node is handed to its own network next.
  EXPECT_FALSE(other.addChild(std::move(second)));
  EXPECT_TRUE(network.addChild(std::move(second)));
  b->setName("b");
  // With the nodes put back in the reverse order of leaving, the pairs regain their old order too.
  EXPECT_TRUE(network.addChild(std::move(first)));
  EXPECT_EQ(links(), before);

  first = network.removeChild(a->getSerial());
  second = network.removeChild(b->getSerial());
  network.addChild(std::move(first));  // before the one that left after it
  // Just ac can return here; ab and cb need b to be back.
  EXPECT_THAT(links(), ElementsAre("ac 1"));
  network.addChild(std::move(second));
  // When nodes return in the order they left, the pairs are all there but their order is left
  // open.
  EXPECT_THAT(links(), testing::UnorderedElementsAreArray(before));
}

TEST_F(Networks, AreCopiedWithResistancesOfTheirOwn) {
  network.setNodePair(c, b, 5);
  a->setFixedValue(7);
  // Copying a network prints a line with the number of pairs, and its exact text is pinned here.
  testing::internal::CaptureStdout();
  auto copy = std::make_unique<PRJNetworkAssembly>(network);
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "assign theNodePairList size: 1\n");
  auto& node = dynamic_cast<PRJNetworkNode&>(*copy->userChildren()[2]);
  node.setName("other");
  EXPECT_THAT(linksOf(*copy), ElementsAre("otherb 5"));
  EXPECT_THAT(links(), ElementsAre("cb 5"));
  const auto taken = copy->removeChild(node.getSerial());
  // The node now outlives the network it was taken from and must not go on pointing to it.
  copy.reset();
  EXPECT_FALSE(dynamic_cast<PRJNetworkNode&>(*taken).getNetwork());
  EXPECT_TRUE(network.addChild(a->clone()));
  EXPECT_EQ(dynamic_cast<PRJNetworkNode&>(*network.userChildren().back()).getFixedValue(), 7);
}

TEST_F(Networks, TieLoadedPairsToTheNodesAtTheirPositionsOnce) {
  EntityRecord gone;
  gone.serial.words[0] = 1;
  const auto load = [&](const EntityRecord& from, const EntityRecord& to, uint32_t i, uint32_t j) {
    EXPECT_TRUE(network.setNodePairById(from, to, 1, true, std::pair(i, j)));
  };
  // The first identity matches no node, so the positions decide both ends: 1 and 2 are b and c,
  // although the second identity is a's.
  load(gone, a->getIdentity(), 1, 2);
  // Positions 7 and 8 lie past the three nodes, so this pair has to vanish.
  load(gone, b->getIdentity(), 7, 8);
  load({}, {}, 2, 0);
  network.setNodePair(a, b, 4);
  network.resolveNodeIndices();
  EXPECT_THAT(links(), ElementsAre("bc 1", "ca 1", "ab 4"));
  network.removeChild(a->getSerial());
  // A second call must not go by the loaded positions again: with a gone, b and c stand at 0 and
  // 1, and 1 and 2 no longer mean them.
  network.resolveNodeIndices();
  EXPECT_THAT(links(), ElementsAre("bc 1"));
  network.updateNodeIndices();
  EXPECT_EQ(network.getNodePairAt(0)->positions, std::pair(0u, 1u));
}

TEST_F(Networks, TieALoadedPairToBothNodesWhenOneOfThemWasItsOtherEnd) {
  EntityRecord gone;
  gone.serial.words[0] = 1;
  // Position 1 is b itself, which is named as the second end. Keeping b there and placing just the
  // missing end would join b to itself, so both ends go by position.
  EXPECT_TRUE(network.setNodePairById(gone, b->getIdentity(), 1, true, std::pair(1u, 2u)));
  network.resolveNodeIndices();
  EXPECT_THAT(links(), ElementsAre("bc 1"));
}

TEST_F(Networks, TakeBackEveryStepInTheirTables) {
  using Step = std::function<void(NetworkAssemblyDataSet&)>;
  // Each step starts from what the one before left. Some leave a row half filled, which the sheet
  // must keep although no pair exists for it yet.
  const Step steps[] = {
      [&](auto& set) { choose(set.resistanceTable, 0, 0, *a); },  // the blank row
      [&](auto& set) { choose(set.resistanceTable, 0, 1, *b), enter(set.resistanceTable, 0, 2, 5); },
      [&](auto& set) {
        set.resistanceTable.appendRow();
        choose(set.resistanceTable, 1, 0, *c);
      },
      [&](auto& set) { enter(set.resistanceTable, 0, 2, 6); },
      [&](auto& set) { choose(set.resistanceTable, 1, 1, *a), enter(set.resistanceTable, 1, 2, 7); },
      [&](auto& set) { choose(set.capacitanceTable, 0, 0, *b), enter(set.capacitanceTable, 0, 1, 3); },
      [&](auto& set) {
        set.capacitanceTable.appendRow();
        choose(set.capacitanceTable, 1, 0, *a);
      },
      [&](auto& set) { choose(set.capacitanceTable, 0, 0, *c); },
      [&](auto& set) { set.resistanceTable.deleteRow(0), set.resistanceUnit.setValue(1); },
      [&](auto& set) { set.resistanceTable.deleteRow(0), set.capacitanceTable.deleteRow(0); }};
  const auto state = [&] {  // as the sheet shows it
    NetworkAssemblyDataSet set(&resolver);
    network.fillDataSet(set);
    std::ostringstream text;
    for (std::size_t i = 0; i < set.resistanceTable.getNumberOfRows(); ++i) {
      NodeIdLink link;
      set.resistanceTable.read(*set.resistanceTable.getRow(i), link);
      // This goes through the nodes and not the ends, so a row from c to a is written as " to
      // afrom c".
      for (const PRJNetworkNode* node : {a, b, c}) {
        if (node->hasSerial(link.first.serial)) text << "from " << node->getName();
        if (node->hasSerial(link.second.serial)) text << " to " << node->getName();
      }
      text << ' ' << link.value << '\n';
    }
    for (std::size_t i = 0; i < set.capacitanceTable.getNumberOfRows(); ++i) {
      zyndata::NodeCapacitance row;
      set.capacitanceTable.read(*set.capacitanceTable.getRow(i), row);
      text << (network.findNode(row.node) ? network.findNode(row.node)->getName() : "-") << ' ' << row.capacitance
           << '\n';
    }
    // The real pairs follow the rows, so that a half-filled row can be told from a resistance that
    // exists.
    for (const auto& link : links()) text << link << ", ";
    return text.str() + std::to_string(network.getResistanceUnit());
  };
  std::vector<std::string> states{state()};
  std::vector<std::unique_ptr<zyndata::DataSet>> undo;
  for (const Step& step : steps) {
    undo.push_back(change<NetworkAssemblyDataSet>(network, step));
    states.push_back(state());
    EXPECT_NE(states.back(), *(states.end() - 2)) << undo.size();
  }
  // An untouched network shows one blank row in each table, with 1e+10 and 1e-10 as values, and
  // then unit 0.
  EXPECT_EQ(states[0], " 1e+10\n- 1e-10\n0");
  EXPECT_EQ(states[8], "from a to b 6\n to afrom c 7\nc 3\na 1e-10\nab 6, ca 7, 0");
  for (int round = 0; round < 2; ++round) {  // undo and redo
    for (std::size_t i = undo.size(); i-- > 0;) {
      // Applying an entry yields its opposite, which takes its place: the way down turns undos
      // into redos and the way up turns them back. Undoing runs from the last step, as each entry
      // leads back to the state just before its own step.
      undo[i] = apply(network, *undo[i]);
      EXPECT_EQ(state(), states[i]) << i;
    }
    for (std::size_t i = 0; i < undo.size(); ++i) {
      undo[i] = apply(network, *undo[i]);
      EXPECT_EQ(state(), states[i + 1]) << i;
    }
  }
}

TEST_F(Networks, LeaveANodeTheCapacitanceThatWasSwitchedOff) {
  b->setFixedValue(7);
  b->clearFixedValue();
  auto undo = change<NetworkAssemblyDataSet>(
      network, [&](auto& set) { choose(set.capacitanceTable, 0, 0, *b), enter(set.capacitanceTable, 0, 1, 3); });
  EXPECT_EQ(b->getFixedValue(), 3);
  // From the inside out this is undo, redo, undo. The node must then have its 7 back and still be
  // switched off, instead of keeping the 3 from the table.
  undo = apply(network, *apply(network, *apply(network, *undo)));
  NetworkNodeDataSet set(&resolver);
  b->fillDataSet(set);
  EXPECT_EQ(set.capacitance.value, 7);
  EXPECT_FALSE(set.hasCapacitance.value);
}

TEST_F(Networks, TakeAPairOnceFromTheirTable) {
  network.setNodePair(a, b, 1);
  change<NetworkAssemblyDataSet>(network, [&](auto& set) {
    set.resistanceTable.appendRow();
    // This is the first row's pair the other way round. The first row wins and stays 1, whereas
    // setNodePair would take the later value.
    choose(set.resistanceTable, 1, 0, *b);
    choose(set.resistanceTable, 1, 1, *a);
  });
  EXPECT_THAT(links(), ElementsAre("ab 1"));
}

TEST_F(Networks, LetANodeChangeItsResistances) {
  network.setNodePair(a, b, 10);
  network.setNodePair(c, a, 5);
  const auto undo = change<NetworkNodeDataSet>(*a, [&](NetworkNodeDataSet& set) {
    // The node lists both its pairs, even the one where it is the second end, and each entry names
    // the far node.
    EXPECT_EQ(set.resistances.getResistances().size(), 2u);
    EXPECT_EQ(set.resistances.getResistances()[1].getNodeReference().getSerial(), c->getSerial());
    for (const zyndata::Property* const setting : std::initializer_list<zyndata::Property*>{
             &set.size, &set.position, &set.collapse, &set.deActivate, &set.localizeGrid, &set.lightweight}) {
      EXPECT_FALSE(setting->valid);
    }
    EXPECT_TRUE(set.getAttachmentDataSet().thermal.valid);
    EXPECT_FALSE(set.getAttachmentDataSet().material.valid);
    set.hasCapacitance.setValue(true);
    set.capacitance.setValue(4);
    set.name.setValue("hot");
    // The list names just b. The pair with c is missing from it and has to stay as it is.
    set.resistances.setStoredResistances({{&resolver, b->getSerial(), 11}});
  });
  EXPECT_EQ(a->getFixedValue(), 4);
  EXPECT_THAT(links(), ElementsAre("hotb 11", "chot 5"));
  apply(*a, *undo);
  EXPECT_FALSE(a->hasFixedValue());
  EXPECT_THAT(links(), ElementsAre("ab 10", "ca 5"));

  network.removeNodePair(*a, *b);
  const auto added = change<NetworkNodeDataSet>(*b, [&](NetworkNodeDataSet& set) {
    // A pair that did not exist is made with the edited node first, hence "ba". Its undo must
    // remove it and not merely reset the value.
    set.resistances.setStoredResistances({{&resolver, a->getSerial(), 2}});
  });
  EXPECT_THAT(links(), ElementsAre("ca 5", "ba 2"));
  apply(*b, *added);
  EXPECT_THAT(links(), ElementsAre("ca 5"));
}

TEST_F(Networks, ModelABoardComponentByTwoResistances) {
  struct Context final : DataSetContext {
    void fanCurveChanged(const EntityRecord&, std::span<const CurvePoint>) override {}
    void setNetworkLinks(const EntityRecord&, std::span<const NodeIdLink> links) override { told = links.size(); }
    std::size_t told = 0;
  } context;
  network.setNodePair(a, b, 1);
  network.setNodePair(a, c, 2);
  zyndata::EDAComponentDataSet set(&resolver), previous(&resolver), again(&resolver);
  set.setContext(&context);
  // The board value is read from ac, and the 9 set for the case below lands on ab.
  network.fillEDAComponentData(set);
  EXPECT_EQ(set.junctionToBoardResistance.value, 2);
  set.junctionToCaseResistance.setValue(9);
  set.resistanceUnit.setValue(1);
  zyndata::DataChangeRecord record;
  network.applyEDAComponentData(set, previous, record);
  EXPECT_THAT(links(), ElementsAre("ab 9", "ac 2"));
  EXPECT_EQ(context.told, 2u);
  EXPECT_TRUE(record.has(zyndata::Change::geometry));
  network.applyEDAComponentData(previous, again, record);
  EXPECT_THAT(links(), ElementsAre("ab 1", "ac 2"));
  EXPECT_EQ(network.getResistanceUnit(), 0u);
  network.setNodePair(b, c, 3);
  // With a third pair the network no longer fits two resistances. again still holds the 9, and
  // applying it must change nothing.
  network.applyEDAComponentData(again, previous, record);
  EXPECT_THAT(links(), ElementsAre("ab 1", "ac 2", "bc 3"));
}

TEST_F(Networks, AreEnteredAndLeftByVisitors) {
  network.removeChild(b->getSerial());
  network.removeChild(c->getSerial());
  a->addChild(std::make_unique<PRJMonitorPoint>());
  EXPECT_FALSE(a->addChild(std::make_unique<TestBlock>()));
  RecordingVisitor visitor;
  network.accept(visitor);
  const std::vector<std::string> expected = {"visitPRJNetworkAssembly", "visitPRJNetworkNode", "visitPRJMonitorPoint",
                                             "leavePRJNetworkNode", "leavePRJNetworkAssembly"};
  std::vector<std::string> calls;
  // Calls with other names are skipped, so the check covers just the order of the expected ones.
  for (const std::string& call : visitor.calls) {
    if (std::ranges::find(expected, call) != expected.end()) calls.push_back(call);
  }
  EXPECT_EQ(calls, expected);
}

// Flat along an axis, in a node of its own.
struct FlatCuboids : Networks {
  // low and high agree along the flat axis, so the cuboid gets a depth of 1 there and is then
  // collapsed to its low side, where low puts it.
  PRJNetworkCuboid& addFlat(PRJNetworkNode& node, int axis, Vector3D low, Vector3D high) {
    PRJNetworkCuboid& cuboid = *node.addChild(std::make_unique<PRJNetworkCuboid>());
    const int flat = axis - 1;
    Vector3D size = high - low;
    size[flat] = 1;
    cuboid.setGlobalSize(size, 1);
    cuboid.setGlobalPosition(low);
    cuboid.setCollapse(1, axis);
    return cuboid;
  }
  static std::string boxOf(PRJTransfObj& object) {
    const ZYNDoubleBox box = object.getGlobalBox();
    std::ostringstream text;
    for (int i = 0; i < 3; ++i) text << box.lo[i] << '-' << box.hi[i] << (i < 2 ? " " : "");
    return text.str();
  }
};

TEST_F(FlatCuboids, AreCutAroundSmallerOnes) {
  // The pieces are what is left of a 4 by 4 sheet around the smaller one. Strips of full length
  // come first, on either side in x, or in z for a sheet flat along x; shorter ones then fill the
  // gap between them. Strips without width are left out, as in the second case, where the smaller
  // one starts in the corner.
  const struct {
    int axis;
    Vector3D low, high;  // of the smaller one
    std::vector<std::string> pieces;
  } cases[] = {{3, {1, 1, 0}, {2, 3, 0}, {"0-1 0-4 0-0", "2-4 0-4 0-0", "1-2 3-4 0-0", "1-2 0-1 0-0"}},
               {3, {0, 0, 0}, {2, 3, 0}, {"2-4 0-4 0-0", "0-2 3-4 0-0"}},
               {3, {-1, 1, 0}, {2, 2, 0}, {"2-4 0-4 0-0", "0-2 2-4 0-0", "0-2 0-1 0-0"}},  // it sticks out
               {1, {0, 1, 1}, {0, 3, 2}, {"0-0 0-4 2-4", "0-0 0-4 0-1", "0-0 3-4 1-2", "0-0 0-1 1-2"}},
               {2, {1, 0, 1}, {2, 0, 3}, {"0-1 0-0 0-4", "2-4 0-0 0-4", "1-2 0-0 3-4", "1-2 0-0 0-1"}}};
  for (const auto& [axis, low, high, pieces] : cases) {
    SCOPED_TRACE(&pieces - &cases[0].pieces);
    PRJNetworkNode &large = *add("large"), &small = *add("small");
    Vector3D whole{4, 4, 4};
    whole[axis - 1] = 0;
    PRJNetworkCuboid& cut = addFlat(large, axis, {0, 0, 0}, whole);
    PRJNetworkCuboid& kept = addFlat(small, axis, low, high);
    PRJNetworkAssembly::SplitCuboids result;
    EXPECT_TRUE(network.splitOverlappingNetworkCuboids(result));
    std::vector<std::string> boxes;
    for (PRJNetworkCuboid* const piece : result.created) boxes.push_back(boxOf(*piece));
    EXPECT_EQ(boxes, pieces);
    ASSERT_EQ(result.removed.size(), 1u);
    // removed owns the sheet that was cut, so its address can still be compared.
    EXPECT_EQ(result.removed[0].get(), &cut);
    EXPECT_EQ(kept.getParent(), &small);
    // Both nodes go, or their sheets would meet those of the next case.
    network.removeChild(large);
    network.removeChild(small);
  }
}

TEST_F(FlatCuboids, StayInTheirPlaneWhereverTheyAreFlatAndHoweverTheNetworkIsTurned) {
  // The slanted axis keeps the sheets from being parallel to a global plane while they are cut.
  const Transform3D turn = Transform3D::makeRotation({1, 1, 1}, {}, 30) * Transform3D::makeTranslation({5, 0, 0});
  for (const int to : {1, 2, 3}) {
    for (const double mirrored : {1, -1}) {
      PRJNetworkNode &large = *add("large"), &small = *add("small");
      // With a depth of 1, collapse values 1, 2 and 3 put the sheet at z 0, 0.5 and 1, which is
      // (to - 1) / 2.
      addFlat(large, 3, {0, 0, 0}, {4, 4, 0}).setCollapse(to, 3);
      addFlat(small, 3, {1, 1, 0}, {2, 3, 0}).setCollapse(to, 3);
      large.setRelativeTransform(Transform3D::makeScaling({mirrored, 1, 1}));
      small.setRelativeTransform(large.getRelativeTransform());
      network.setRelativeTransform(turn);
      PRJNetworkAssembly::SplitCuboids result;
      EXPECT_TRUE(network.splitOverlappingNetworkCuboids(result));
      // The turn is taken off before measuring, since the global box of a tilted sheet is not
      // flat.
      network.setRelativeTransform({});
      double area = 0;
      for (PRJNetworkCuboid* const piece : result.created) {
        const ZYNDoubleBox box = piece->getGlobalBox();
        area += box.area(3);
        EXPECT_NEAR(box.lo[2], (to - 1) / 2., 1e-12);
        EXPECT_NEAR(box.hi[2], (to - 1) / 2., 1e-12);
      }
      // The pieces cover the large sheet less the small one, 16 - 2 = 14, give or take rounding in
      // the turned coordinates.
      EXPECT_NEAR(area, 4 * 4 - 1 * 2, 1e-12);
      network.removeChild(large);
      network.removeChild(small);
    }
  }
}

TEST_F(FlatCuboids, StayWholeWhereOneOverlapsSeveral) {
  // This sheet overlaps b from 1 to 2 and c from 3 to 4. With two partners it is not cut at all.
  addFlat(*a, 3, {0, 0, 0}, {4, 4, 0});
  addFlat(*b, 3, {1, 1, 0}, {2, 2, 0});
  addFlat(*c, 3, {3, 3, 0}, {5, 5, 0});
  PRJNetworkAssembly::SplitCuboids result;
  EXPECT_FALSE(network.splitOverlappingNetworkCuboids(result));
  EXPECT_TRUE(result.multipleOverlap && result.created.empty());
  network.removeChild(c->getSerial());
  network.removeChild(b->getSerial());
  // The same result is passed in again, so the call has to clear the flag from before.
  EXPECT_FALSE(network.splitOverlappingNetworkCuboids(result));
  EXPECT_FALSE(result.multipleOverlap);
}

TEST_F(FlatCuboids, StayWholeWhereTheyOnlyTouch) {
  addFlat(*a, 3, {0.2, 0, 0}, {0.2 + 0.1, 0.1, 0});  // which is more than 0.3
  // 0.1 + 0.2 also ends slightly above 0.3, so this sheet passes the edge of the upright one by
  // rounding alone. Neither contact may count as an overlap.
  const PRJNetworkCuboid& cut = addFlat(*b, 3, {0.3, 0, 0}, {0.5, 0.1 + 0.2, 0});
  addFlat(*add("upright"), 1, {0.4, 0.3, -1}, {0.4, 0.6, 1});
  PRJNetworkAssembly::SplitCuboids result;
  EXPECT_FALSE(network.splitOverlappingNetworkCuboids(result));
  EXPECT_TRUE(result.created.empty() && result.removed.empty());
  // A real overlap inside the second sheet is still cut, so the neighbours that touch it were not
  // counted as further partners.
  addFlat(*c, 3, {0.4, 0, 0}, {0.45, 0.05, 0});
  EXPECT_TRUE(network.splitOverlappingNetworkCuboids(result));
  ASSERT_EQ(result.removed.size(), 1u);
  EXPECT_EQ(result.removed[0].get(), &cut);
}

// Wherever they stand in the network.
TEST_F(FlatCuboids, OverlapOneThatStandsAtTheirEnd) {
  // The upright sheet at x 0.3 crosses the end of the flat one and counts as an overlap. With the
  // small one inside that makes two, so the split is refused. Both orders are tried because the
  // place in the network must not matter.
  for (const bool isUprightFirst : {false, true}) {
    PRJNetworkNode &one = *add("one"), &other = *add("other"), &small = *add("small");
    addFlat(isUprightFirst ? other : one, 3, {0, 0, 0}, {0.1 + 0.2, 1, 0});
    addFlat(isUprightFirst ? one : other, 1, {0.3, 0, -1}, {0.3, 1, 1});
    addFlat(small, 3, {0.1, 0.1, 0}, {0.2, 0.2, 0});
    PRJNetworkAssembly::SplitCuboids result;
    EXPECT_FALSE(network.splitOverlappingNetworkCuboids(result));
    EXPECT_TRUE(result.multipleOverlap);
    for (PRJNetworkNode* const node : {&one, &other, &small}) network.removeChild(*node);
  }
}

}  // namespace
