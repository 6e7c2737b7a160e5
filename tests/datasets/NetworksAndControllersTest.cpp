/*
 * Tests the tables of a network's links and capacitances, the choice of a frequency and the
 * controller's settings. TestNetwork is both the model that takes the changes and the resolver
 * that the cells ask for nodes, links and frequencies, so a change to its members alters what
 * existing rows offer. Its sheet() and take() form a cycle: fill a data set, edit it, apply it and
 * get back the data set that undoes it.
 */
#include <gmock/gmock.h>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "data/NodeNameProperty.h"
#include "datasets/ControllerDataSet.h"
#include "datasets/FrequencyChoiceProperty.h"
#include "datasets/NetworkAssemblyDataSet.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

const ZYNSerial network(9, 0, 0, 0);
// The last part of the serials falls from 3 to 1 while the names run from A to C, so a list sorted
// by serial could not pass for one in the order of the assembly.
const ZYNSerial a(1, 0, 0, 3), b(1, 0, 0, 2), c(1, 0, 0, 1);

// A network as an assembly holds it, which takes the changes of its tables.
struct TestNetwork : AttributeResolver {
  // The links are built from the current members at each call. An assembly that is gone, or
  // another serial, gives neither nodes nor links.
  NetworkNodes getNetwork(const ZYNSerial& assembly) const override {
    if (gone || assembly != network) return {};
    NetworkNodes answer{{{a, "A", true}, {b, "B"}, {c, "C"}}, {}};
    for (const NodeIdLink& link : links) answer.links.emplace_back(link.first.serial, link.second.serial);
    return answer;
  }
  std::vector<NamedFrequency> listFrequencies() const override { return frequencies; }

  void exchange(Exchange& x, DataSet& all) {
    auto& set = dynamic_cast<NetworkAssemblyDataSet&>(all);
    x(set.resistanceTable, links);
    x(set.capacitanceTable, capacitances);
  }
  std::unique_ptr<NetworkAssemblyDataSet> sheet() {
    auto set = std::make_unique<NetworkAssemblyDataSet>(this);
    // Set before fill, so that the rows are filled into a data set that already knows its network.
    set->setNetwork(network, 3);
    zyndata::fill(*this, *set);
    return set;
  }
  std::unique_ptr<NetworkAssemblyDataSet> take(NetworkAssemblyDataSet& next) {
    auto old = std::make_unique<NetworkAssemblyDataSet>(this);
    DataChangeRecord nobodyAsks;
    zyndata::apply(*this, next, *old, nobodyAsks);
    return old;
  }

  std::vector<NodeIdLink> links;
  // A has a capacitance from the start, which is why a new capacitance row offers B and C alone.
  std::vector<NodeCapacitance> capacitances{{a, 5}};
  std::vector<NamedFrequency> frequencies;
  bool gone = false;
};

NodeIdLink link(const ZYNSerial& from, const ZYNSerial& to) {
  NodeIdLink made;
  made.first.serial = from, made.second.serial = to, made.value = 1;
  return made;
}

}  // namespace

TEST(NetworkAssemblyDataSet, OffersTheNodesThatCanStillBeLinked) {
  TestNetwork model;
  model.links = {link(a, b)};
  const auto set = model.sheet();
  EXPECT_THAT(choicesIn(*set->resistanceTable.getRow(0), 0), ElementsAre("A"));
  const TableRow& row = set->resistanceTable.appendRow();
  EXPECT_THAT(choicesIn(row, 0), ElementsAre("A", "B", "C"));  // in the order of the assembly, not of the serials
  dynamic_cast<NodeNameProperty&>(*row[0]).setNodeReference(b, &model);
  // With B as the first node, B itself drops out, and A does too because A and B are already
  // linked.
  EXPECT_THAT(choicesIn(row, 1), ElementsAre("C"));
  EXPECT_FALSE(dynamic_cast<Number&>(*row[2]).setValue(0));
  EXPECT_THAT(choicesIn(set->capacitanceTable.appendRow(), 0), ElementsAre("B", "C"));

  // Three nodes allow 3 * 2 / 2 = 3 links. All are taken here, one of them as C to B, so the
  // direction of a link makes no difference and no row can be added.
  model.links = {link(a, b), link(a, c), link(c, b)};
  const auto full = model.sheet();
  EXPECT_FALSE(full->resistanceTable.canAppendRow());
  // This row belongs to the earlier data set, yet it has no choices left: they come from the
  // network as it is now, not as it was when the row was made.
  EXPECT_THAT(choicesIn(row, 1), IsEmpty());
  model.gone = true;
  EXPECT_THAT(choicesIn(*full->resistanceTable.getRow(0), 0), IsEmpty());
}

// A link may be listed twice, and a node may be gone.
TEST(NetworkAssemblyDataSet, OffersWhatFitsWhateverItsLinksSay) {
  TestNetwork model;
  // Neither serial is among the nodes that getNetwork answers. The links below also hold the pair
  // of A and B twice, once in each direction.
  const ZYNSerial lost(1, 0, 0, 7), lostToo(1, 0, 0, 8);
  model.links = {link(a, b), link(b, a), link(lost, c), link(c, lostToo)};
  const auto set = model.sheet();
  const TableRow& row = set->resistanceTable.appendRow();
  EXPECT_THAT(choicesIn(row, 0), testing::IsSupersetOf({"A", "B"}));
  dynamic_cast<NodeNameProperty&>(*row[0]).setNodeReference(a, &model);
  EXPECT_THAT(choicesIn(row, 1), ElementsAre("C"));
  // Row 2 runs from a lost node to C. Its first cell offers the two nodes that exist and are not
  // yet linked to C.
  EXPECT_THAT(choicesIn(*set->resistanceTable.getRow(2), 0), ElementsAre("A", "B"));
}

TEST(NetworkAssemblyDataSet, GivesBackEachStepOfALink) {
  TestNetwork model;
  const auto begin = model.sheet();
  // There is no link yet, but the table still has a first row to fill in.
  const TableRow& row = *begin->resistanceTable.getRow(0);
  dynamic_cast<NodeNameProperty&>(*row[0]).setNodeReference(a, &model);
  // The second node is left out on purpose: a half-made link is accepted and stored, and the next
  // step completes it.
  dynamic_cast<Number&>(*row[2]).setValue(4);
  begin->resistanceTable.modifyRow(0);
  const auto first = model.take(*begin);
  ASSERT_EQ(model.links.size(), 1u);
  const NodeIdLink begun = model.links[0];

  const auto complete = model.sheet();
  dynamic_cast<NodeNameProperty&>(*(*complete->resistanceTable.getRow(0))[1]).setNodeReference(c, &model);
  complete->resistanceTable.modifyRow(0);
  const auto second = model.take(*complete);
  ASSERT_EQ(model.links.size(), 1u);
  // Asks for C and A although the link was made from A to C; connects disregards the direction.
  EXPECT_TRUE(model.links[0].connects(c, a));
  EXPECT_EQ(model.links[0].value, 4);

  // The steps are undone newest first: second brings back the half-made link exactly as it was,
  // and first removes it.
  const auto redo = model.take(*second);
  EXPECT_EQ(model.links, std::vector{begun});
  model.take(*first);
  EXPECT_TRUE(model.links.empty());
}

TEST(NodeIdLink, JoinsNoNodeToItselfWhateverItIsCalled) {
  NodeIdLink made = link(a, b);
  EntityRecord renamed;
  renamed.serial = b;
  renamed.setName("New");
  // Refused because the serial equals that of the second node, although the name differs. Identity
  // goes by serial, and so does the renaming that follows.
  EXPECT_FALSE(made.setFirstNode(renamed));
  made.updateNodeName(renamed);
  EXPECT_EQ(made.second.getName(), "New");
  // An end may be cleared, and two empty ends do not count as one node joined to itself.
  EXPECT_TRUE(made.setSecondNode({}));
  EXPECT_TRUE(NodeIdLink().setFirstNode({}));
}

TEST(FrequencyChoiceProperty, StaysWithItsFrequency) {
  TestNetwork model;
  // Offered in rising order with equal frequencies merged: index 0 is 5e8 and index 1 is 2e9,
  // though 2GHz is listed first here. Adding 1e3 moves 2e9 to index 2 and the choice moves with
  // it. Once 2GHz is gone, the choice falls to the first entry, 1kHz.
  model.frequencies = {{2e9, "2GHz"}, {5e8, "500MHz"}, {5e8, "0.5GHz"}};
  FrequencyChoiceProperty choice(148, "startingFrequency", &model);
  ASSERT_TRUE(choice.setValue(1));
  EXPECT_EQ(textOf(choice), "2GHz");
  model.frequencies.push_back({1e3, "1kHz"});
  EXPECT_EQ(choice.getSelectedFrequency(), 2e9);
  EXPECT_EQ(choice.value, 2u);
  model.frequencies.erase(model.frequencies.begin());
  EXPECT_EQ(textOf(choice), "1kHz");
}

TEST(ControllerDataSet, OffersTheFrequenciesOfItsControl) {
  TestNetwork model;
  ControllerDataSet set(&model);
  const std::vector<NamedFrequency> own = {{1e3, "1kHz"}, {2e3, "2kHz"}};
  // The model's own list is still empty here, so 2kHz can come from this list alone.
  set.startingFrequency.setFrequencies(own);
  ASSERT_TRUE(set.startingFrequency.setValueFromString("2kHz"));
  std::string text;
  set.startingFrequency.getStoredValueString(text);
  // The stored text is the index and not the label, so it can be replayed on a data set that was
  // given no frequencies. A leading blank is accepted; a word is refused and leaves the value at
  // 1.
  EXPECT_EQ(text, "1");
  ControllerDataSet replayed(&model);
  EXPECT_TRUE(replayed.startingFrequency.setStoredValueFromString(" 1"));
  EXPECT_FALSE(replayed.startingFrequency.setStoredValueFromString("one"));
  EXPECT_EQ(replayed.startingFrequency.value, 1u);

  model.frequencies = own;
  FrequencyChoiceProperty wanted(148, "startingFrequency", &model);
  wanted.setValue(1);
  EXPECT_TRUE(set.startingFrequency.matchesValue(wanted, true));
  EXPECT_FALSE(set.startingFrequency.matchesValue(wanted, false));
}

TEST(ControllerDataSet, CanOnlyBeReadWithoutASource) {
  ControllerDataSet set(nullptr);
  // Without a source the settings stay readable and give the reason. Once there is one,
  // startingFrequency can be edited again.
  set.setSourceWithinController(false);
  EXPECT_EQ(set.startingFrequency.visibility, Visibility::readOnly);
  EXPECT_EQ(set.controlAttachment.readOnlyReason, "requiresSourceWithinController");
  set.setSourceWithinController(true);
  EXPECT_EQ(set.startingFrequency.visibility, Visibility::shown);
  EXPECT_EQ(layoutOf(set)[1],
            "constructionData_Controller: controlAttachment startingFrequency thighFrequencySwitchingCriteria "
            "solveCurrentFrequency");
  FindProperties list;
  ControllerDataSet::appendFindProperties(list, nullptr, true);
  EXPECT_EQ(list.size(), 4u);
}
