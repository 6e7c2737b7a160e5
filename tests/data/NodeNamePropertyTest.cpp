/*
 * These tests check which node names a table cell offers, which one counts as chosen, and how a
 * choice finds its way back into the model. A cell asks its parent or its network for candidates
 * and holds the node by serial or index, so it must cope when the node or network goes away.
 * Exclusive lists leave out nodes already in use; shared ones offer them too, after an entry for
 * none. The names helper reads the choices and the chosen index in one call.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <optional>

#include "data/NodeNameProperty.h"
#include "data/NodeResistancesProperty.h"
#include "data/StringNodeNameProperty.h"
#include "support/FakeResolver.h"

namespace zyndata {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr unsigned monitorPoint = 13;

std::vector<std::string> names(const AbstractNameChoiceProperty& setting, std::uint64_t* chosen = nullptr) {
  std::vector<std::string> all;
  std::uint64_t index = 0;
  setting.getChoices(index, all);
  if (chosen) *chosen = index;
  return all;
}

struct NodeNameTest : testing::Test {
  NodeNameProperty cell(const ZYNSerial& node = {}) {
    NodeNameProperty made;
    // The parent is shared between the cells and not copied, so a later setExclusive on it reaches
    // cells made before.
    made.setParent(parent);
    made.initNodeReference(node, &project);
    return made;
  }

  FakeResolver project;
  // The last argument makes this point count as in use: an empty cell is not offered it even when
  // no other cell holds it.
  const ZYNSerial inlet = project.addObject(monitorPoint, "Inlet", nullptr, 1);
  const ZYNSerial outlet = project.addObject(monitorPoint, "Outlet");
  const ZYNSerial node = project.addObject(53, "Junction");
  std::shared_ptr<SimpleNodeNamePropertyParent> parent =
      std::make_shared<SimpleNodeNamePropertyParent>(monitorPoint, &project);
  std::uint64_t chosen = 0;
};

TEST_F(NodeNameTest, AMonitorPointInUseIsNotOfferedToTheNextRow) {
  // A cell that has a node in an exclusive list offers that node alone, not the free Outlet.
  EXPECT_THAT(names(cell(inlet), &chosen), ElementsAre("Inlet"));
  EXPECT_EQ(chosen, 0u);
  parent = std::make_shared<SimpleNodeNamePropertyParent>(monitorPoint, nullptr);
  EXPECT_THAT(names(cell(node)), ElementsAre("Junction"));  // although the parent does not list it

  parent = std::make_shared<SimpleNodeNamePropertyParent>(monitorPoint, &project);
  NodeNameProperty next = cell();
  EXPECT_THAT(names(next, &chosen), ElementsAre("Outlet"));
  // An empty cell has no chosen entry, which noChoice tells apart from index 0.
  EXPECT_EQ(chosen, AbstractNameChoiceProperty::noChoice);

  EXPECT_TRUE(next.setValueFromString("Outlet"));
  PRJTransfObj* picked = nullptr;
  EXPECT_TRUE(next.getModifiedNode(picked));
  EXPECT_EQ(picked, project.getObject(outlet));
}

TEST_F(NodeNameTest, ComesBackFromItsTextAmongEqualNames) {
  const ZYNSerial second = project.addObject(monitorPoint, "Outlet");
  std::string text;
  unsigned occurrence = 0;
  // Two points are called Outlet, so the text alone is ambiguous. The occurrence number says which
  // of them is meant when the text is read back.
  cell(second).getValueString(text, &occurrence);
  NodeNameProperty replayed = cell();
  EXPECT_TRUE(replayed.setValueFromString(text, occurrence));
  EXPECT_EQ(replayed.getNodeReference().getSerial(), second);
}

TEST_F(NodeNameTest, SharedMonitorPointsAreAllOfferedAfterNone) {
  parent->setExclusive(false);
  NodeNameProperty choice = cell(inlet);
  EXPECT_THAT(names(choice, &chosen), ElementsAre("noAssociation", "Inlet", "Outlet"));
  // Index 0 is the entry for none, so the cell's own node comes at 1.
  EXPECT_EQ(chosen, 1u);

  EXPECT_TRUE(choice.setValueFromString("noAssociation"));
  EXPECT_FALSE(choice.hasValue());
  ZYNSerial field = inlet;
  // Choosing none leaves the cell without a value but is still a change, so take has to overwrite
  // the field with an invalid serial.
  EXPECT_TRUE(take(choice, field));
  EXPECT_TRUE(field.isInvalid());

  // What is gone reads as none.
  choice.setNodeReference(outlet, &project);
  // The cell still holds the serial of the removed object. The next look finds no match and falls
  // back to entry 0.
  std::erase_if(project.objects, [&](const auto& entry) { return entry.named.serial == outlet; });
  names(choice, &chosen);
  EXPECT_EQ(chosen, 0u);
}

TEST_F(NodeNameTest, IsShownOnlyWhereAllSelectedObjectsAgree) {
  parent->setExclusive(false);
  NodeNameProperty first = cell(inlet);
  EXPECT_TRUE(first.merge(cell(inlet)));
  EXPECT_TRUE(first.valid);
  EXPECT_FALSE(first.merge(cell(outlet)));
  EXPECT_FALSE(first.valid);
  // Agreement with a later object does not make the cell valid again once one object has differed.
  first.merge(cell(inlet));
  EXPECT_FALSE(first.valid);
}

// The cells of a removed row live on in the record of changes.
TEST_F(NodeNameTest, ACellKeepsItsParent) {
  const NodeNameProperty removed = cell();
  // Drops the fixture's share of the parent. The cell's own share keeps it alive, so the names can
  // still be listed.
  parent.reset();
  EXPECT_THAT(names(removed), ElementsAre("Outlet"));
}

struct Junctions : StringNodeProviderInterface {
  void getNodeNames(std::vector<NodeNameEntry>& nodes, std::uint64_t, unsigned) const override {
    // The third field marks a node as in use, which keeps Junction 1 out of the lists below.
    nodes = {{"Junction 1", 1, true}, {"Junction 2", 2}, {"Junction 3", 3}};
  }
};

TEST(StringNodeName, OffersItsOwnNodeOrTheFreeOnes) {
  const Junctions network;
  StringNodeNameProperty cell;
  cell.setNode(&network, StringNodeNameProperty::noNode, StringNodeNameProperty::noNode, 160);
  EXPECT_FALSE(cell.hasValue());
  EXPECT_THAT(names(cell), ElementsAre("Junction 2", "Junction 3"));

  EXPECT_TRUE(cell.setValueFromString("Junction 3"));
  EXPECT_EQ(cell.getNodeIndex(), 3u);
  EXPECT_THAT(names(cell), ElementsAre("Junction 3"));
  cell.setListAllNodes(true);
  // The cell's own node comes first, followed by the free ones. Junction 3 is among these too and
  // so appears twice.
  EXPECT_THAT(names(cell), ElementsAre("Junction 3", "Junction 2", "Junction 3"));

  // The network has no node 7, so the cell has no value.
  cell.changeNode(&network, 7);
  EXPECT_FALSE(cell.hasValue());
}

TEST(StringNodeName, OffersNothingOnceItsNetworkPartIsGone) {
  // Held in an optional so that it can be destroyed while properties still refer to it.
  std::optional<Junctions> network(std::in_place);
  StringNodeNameProperty cell;
  cell.setNode(&*network, 2, StringNodeNameProperty::noNode, 160);
  const std::unique_ptr<Property> undo = cell.clone();
  // Must be copied before the reset. It is a separate object, so the property offers nothing until
  // changeNode connects it.
  const Junctions copy = *network;
  network.reset();

  auto& kept = dynamic_cast<StringNodeNameProperty&>(*undo);
  std::uint64_t chosen = 0;
  EXPECT_THAT(names(kept, &chosen), IsEmpty());
  EXPECT_EQ(chosen, AbstractNameChoiceProperty::noChoice);
  // The index outlives the network, so the choice can be taken up again with a new one.
  EXPECT_EQ(kept.getNodeIndex(), 2u);
  kept.changeNode(&copy, 2);
  EXPECT_TRUE(kept.hasValue());
}

TEST_F(NodeNameTest, ResistancesGoBackIntoUndoData) {
  NodeResistancesProperty now(1), old(1);
  now.addResistance(&project, node, 2.5);
  EXPECT_EQ(now.getModifiedResistances(), nullptr);
  // Adding a resistance does not count as a change, but storing a list does, so the old property
  // now hands its entries out as modified.
  old.setStoredResistances(now.getResistances());
  ASSERT_TRUE(old.getModifiedResistances());
  EXPECT_EQ(old.getModifiedResistances()->at(0).getNode(), project.getObject(node));
  EXPECT_EQ(old.getModifiedResistances()->at(0).getResistance(), 2.5);
  EXPECT_TRUE(dynamic_cast<NodeResistancesProperty&>(*old.clone()).getResistances().empty());
  // Merging fails although both hold the same entries, and it makes the property invalid.
  EXPECT_FALSE(now.merge(old));
  EXPECT_FALSE(now.valid);
}

}  // namespace
}  // namespace zyndata
