/*
 * Checks the sheet of a compact component: what it shows for each kind of model, how its tables
 * are edited and undone, and how its sizes and lead choices limit one another. Package plays the
 * model object. Its sheet method fills the settings and tables and then updates visibility, and
 * its take method writes a sheet back and returns another that undoes the change. Single values
 * travel through exchange, while the junction powers and network links are rows copied beside it,
 * so both routes must be served in either direction. The lead and body tests work on a bare sheet,
 * where limits and offered entries are brought up to date by updateVisibility.
 */
#include <gmock/gmock.h>

#include <optional>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/CompactComponentDataSet.h"
#include "support/FakeResolver.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A package as its part holds it: two resistances, or junctions and links between them and the package's top and
// bottom.
struct Package : StringNodeProviderInterface {
  static constexpr unsigned linkTable = 190;
  static constexpr std::uint64_t top = 1, bottom = 2, junction = 17;

  void getNodeNames(std::vector<NodeNameEntry>& nodes, std::uint64_t otherNode, unsigned tableId) const override {
    // The nodes are numbered from 1, which is what the power table wants: it refers to junctions
    // as 1 and 2, with no shift and no exclusion.
    nodes = createNumberedStringNodes("Junction", junctions.size());
    if (tableId != linkTable) return;
    // In the link table junctions follow from 17 on, so Junction 1 becomes 1 + 16 = 17 and
    // Junction 2 becomes 18. The shift comes before top and bottom are inserted, because those
    // already carry their final numbers 1 and 2.
    for (NodeNameEntry& node : nodes) node.index += junction - 1;
    nodes.insert(nodes.begin(), {{"Top Inner", top}, {"Bottom Inner", bottom}});
    // Marking the node at the other end keeps a link from joining a node to itself.
    for (NodeNameEntry& node : nodes) node.excluded = node.index == otherNode;
  }

  void exchange(Exchange& x, DataSet& all) {
    auto& set = dynamic_cast<CompactComponentDataSet&>(all);
    x(set.modelData.modelType, general);
    x(set.networkData.twoRResistanceTable.top(), toTop, Change::parameter);
    x(set.networkData.twoRResistanceTable.bottom(), toBottom, Change::parameter);
  }
  // The rows are not part of exchange, so a sheet that was merely filled has empty tables. The
  // package gives itself to the link table as the source of node names before the links go in.
  void fillTables(CompactComponentDataSet& set) const {
    set.modelData.setJunctionPowers(junctions, *this);
    set.networkData.generalResistanceTable.setNetwork(*this, 3);
    set.networkData.generalResistanceTable.fill(links);
  }
  std::unique_ptr<CompactComponentDataSet> sheet() {
    auto set = std::make_unique<CompactComponentDataSet>(nullptr);
    fill(*this, *set);
    fillTables(*set);
    // Visibility depends on the values just loaded, so it is updated last.
    set->updateVisibility();
    return set;
  }

  std::unique_ptr<CompactComponentDataSet> take(CompactComponentDataSet& next) {
    auto old = std::make_unique<CompactComponentDataSet>(nullptr);
    DataChangeRecord record;
    apply(*this, next, *old, record);
    const auto takeRows = [](auto& table, auto& previous, auto& rows) {
      // The rows must be copied before take overwrites them, since keep needs both versions to
      // record the undo. The namespace is spelled out because the plain name would find the member
      // function take.
      const auto before = rows;
      zyndata::take(table, rows);
      keep(previous, before, rows);
    };
    takeRows(next.modelData.junctionPowerTable, old->modelData.junctionPowerTable, junctions);
    takeRows(next.networkData.generalResistanceTable, old->networkData.generalResistanceTable, links);
    return old;
  }

  bool general = true;
  float toTop = 20, toBottom = 5;
  std::vector<IndexedValue> junctions = {{1, 2}, {2, 3}};
  std::vector<NetworkLink> links;  // the last may lack a node
};

std::vector<std::string> available(const EnumValue& choice) {
  std::vector<std::string> names;
  for (const EnumValueEntry& entry : choice.getValueList()) {
    // Entries that are ruled out stay in the list, so its size alone does not tell what can be
    // chosen.
    if (entry.available) names.push_back(entry.name);
  }
  return names;
}
std::vector<std::string> shownOf(CompactComponentDataSet& set) { return groupsShownOn(set, "CompactComponent"); }

}  // namespace

TEST(CompactComponentDataSet, ShowsWhatTheModelOfThePackageNeeds) {
  Package package;
  package.general = false;
  EXPECT_THAT(shownOf(*package.sheet()),
              ElementsAre("modelData: modelType radiationOn junctionPower",
                          "geometryData: bodyLengthX0 bodyWidthY0 topLayerThicknessZ0 bottomLayerThicknessZ0 "
                          "totalBodyThicknessZ0",
                          "networkData: resistanceUnit twoRResistanceTable"));

  package.general = true;
  const auto set = package.sheet();
  const auto layout = shownOf(*set);
  // Stops the test here if a group is absent, since the lines below index into the list.
  ASSERT_EQ(layout.size(), 4u);
  EXPECT_EQ(layout[0],
            "modelData: modelType packageType topStyle underfillMaterial radiationOn powerUnit junctionPowerTable "
            "displayedJunction");
  EXPECT_EQ(layout[2],
            "ballsPinsData: ballPinsCoverage numberOfSideNodes interconnectTotalBallsPins calculationFactor");
  EXPECT_EQ(layout[3], "networkData: resistanceUnit generalResistanceTable");

  // The third group depends on the package type: choosing peripheral replaces the balls and pins
  // by the leads, once visibility has been updated.
  set->modelData.packageType.setValueFromString("peripheral");
  set->updateVisibility();
  EXPECT_EQ(shownOf(*set)[2],
            "leadsData: leadsInterconnect numberOfLeadsNodes numberOfSideNodes xoExtent yoExtent leadsResistance "
            "calculationFactor");
  EXPECT_THAT(layoutOf(*set)[0], testing::StartsWith("location_Object:"));
}

TEST(CompactComponentDataSet, GivesBackEachStepOfALink) {
  Package package;
  const auto begin = package.sheet();
  // The package has no links yet, but the table still offers a row in which to begin one. Columns
  // 0 and 1 are the nodes and column 2 is the resistance.
  const TableRow& row = *begin->networkData.generalResistanceTable.getRow(0);
  EXPECT_THAT(choicesIn(row, 0), ElementsAre("Top Inner", "Bottom Inner", "Junction 1", "Junction 2"));
  EXPECT_FALSE(cellOf<Number>(row, 2).setValue(0));
  EXPECT_TRUE(cellOf<Number>(row, 2).setValue(4));
  EXPECT_TRUE(cellOf<StringNodeNameProperty>(row, 0).setValueFromString("Top Inner"));
  begin->networkData.generalResistanceTable.modifyRow(0);
  const auto first = package.take(*begin);
  // A link with one end is a valid intermediate state: it is written with noNode at the other end
  // and not dropped.
  EXPECT_THAT(package.links, ElementsAre(NetworkLink{Package::top, NetworkLink::noNode, 4}));

  const auto complete = package.sheet();
  const TableRow& begun = *complete->networkData.generalResistanceTable.getRow(0);
  // Top Inner is missing here because the row already uses it at its other end.
  EXPECT_THAT(choicesIn(begun, 1), ElementsAre("Bottom Inner", "Junction 1", "Junction 2"));
  EXPECT_TRUE(cellOf<StringNodeNameProperty>(begun, 1).setValueFromString("Junction 2"));
  complete->networkData.generalResistanceTable.modifyRow(0);
  const auto second = package.take(*complete);
  EXPECT_THAT(package.links, ElementsAre(NetworkLink{Package::top, Package::junction + 1, 4}));

  package.take(*second);
  // The undo sheets are taken in reverse order. The second removes the far node again and leaves
  // the link half finished, and the first then removes the link itself.
  EXPECT_THAT(package.links, ElementsAre(NetworkLink{Package::top, NetworkLink::noNode, 4}));
  package.take(*first);
  EXPECT_THAT(package.links, IsEmpty());
}

TEST(CompactComponentDataSet, BeginsEveryNewLinkOpen) {
  Package package;
  package.links = {{Package::top, Package::junction, 1}};
  const auto set = package.sheet();
  const TableRow& row = set->networkData.generalResistanceTable.addRow(1);
  EXPECT_TRUE(cellOf<StringNodeNameProperty>(row, 0).setValueFromString("Top Inner"));
  EXPECT_TRUE(cellOf<StringNodeNameProperty>(row, 1).setValueFromString("Bottom Inner"));
  package.take(*set);
  // The resistance cell was left alone, so the link gets 1e10, a resistance so high that next to
  // no heat passes until a real value is entered.
  EXPECT_EQ(package.links.at(1), (NetworkLink{Package::top, Package::bottom, 1e10}));
}

TEST(CompactComponentDataSet, ScalesThePowerOfEachJunction) {
  Package package;
  const auto set = package.sheet();
  set->scalePower(0.5);
  const auto old = package.take(*set);
  EXPECT_THAT(package.junctions, ElementsAre(IndexedValue{1, 1}, IndexedValue{2, 1.5}));
  package.take(*old);
  EXPECT_THAT(package.junctions, ElementsAre(IndexedValue{1, 2}, IndexedValue{2, 3}));

  EXPECT_FALSE(cellOf<Number>(set->modelData.junctionPowerTable.appendRow(), 1).setValue(-1));
  // powers starts with an entry of its own, and the count of 4 is that one, the two junctions and
  // the appended row. The appended row has no junction, so its index is noNode.
  std::vector<IndexedValue> powers = {{9, 9}};
  set->modelData.junctionPowerTable.getJunctionPowers(powers);
  EXPECT_EQ(powers.size(), 4u);
  EXPECT_EQ(powers.back().index, NetworkLink::noNode);
}

TEST(CompactComponentDataSet, ScalesThePowersThatASelectionShares) {
  using Powers = std::vector<IndexedValue>;
  const struct {
    // A row is scaled when junction and power agree in both packages. In the second case junction
    // 2 has 3 and 5, so just junction 1 goes from 2 to 4. In the third the first rows name
    // different junctions, so just the second row is doubled. In the fourth the number of rows
    // differs, and nothing changes.
    Powers second, firstScaled, secondScaled;
  } cases[] = {{{{1, 2}, {2, 3}}, {{1, 4}, {2, 6}}, {{1, 4}, {2, 6}}},
               {{{1, 2}, {2, 5}}, {{1, 4}, {2, 3}}, {{1, 4}, {2, 5}}},
               {{{2, 2}, {2, 3}}, {{1, 2}, {2, 6}}, {{2, 2}, {2, 6}}},
               {{{1, 2}}, {{1, 2}, {2, 3}}, {{1, 2}}}};
  for (const bool general : {true, false}) {  // with two resistances the table is hidden
    for (const auto& [powers, firstScaled, secondScaled] : cases) {
      Package first, second;
      first.general = second.general = general;
      second.junctions = powers;
      const auto both = first.sheet();
      both->merge(*second.sheet());
      both->scalePower(2);
      // The same merged sheet is taken into both packages, so rows that differ must not be
      // written, or one package would receive the powers of the other.
      first.take(*both), second.take(*both);
      EXPECT_EQ(first.junctions, firstScaled);
      EXPECT_EQ(second.junctions, secondScaled);
    }
  }
}

TEST(CompactComponentDataSet, ExchangesTwoResistancesAsNumbers) {
  Package package;
  package.general = false;
  const auto set = package.sheet();
  TwoResistanceTable& table = set->networkData.twoRResistanceTable;
  EXPECT_FALSE(table.top().setValue(0));
  EXPECT_TRUE(table.top().setValue(30));
  table.modifyRow(0);
  auto undo = package.take(*set);
  EXPECT_EQ(package.toTop, 30);
  // The undo sheet has to count as modified, or taking it would write nothing back.
  EXPECT_TRUE(undo->isModified());
  package.take(dynamic_cast<CompactComponentDataSet&>(*undo));
  EXPECT_EQ(package.toTop, 20);
  EXPECT_EQ(package.toBottom, 5);

  // The table consists of exactly the rows for top and bottom: none can be appended, and deleting
  // one leaves both in place.
  EXPECT_FALSE(table.canAppendRow());
  table.deleteRow(0);
  EXPECT_EQ(table.getNumberOfRows(), 2u);
  // Resetting drops the values, so the table reports none until fill loads them again. The top is
  // then 20, the value that undo restored in the package.
  set->resetAllStates();
  EXPECT_FALSE(table.hasValue());
  fill(package, *set);
  EXPECT_EQ(table.top().value, 20);
}

TEST(CompactComponentDataSet, OfSeveralPackagesMergesTheTwoResistancesAlone) {
  Package first, second;
  first.general = second.general = false;
  second.toBottom = 6;
  const auto set = first.sheet();
  set->merge(*second.sheet());
  TwoResistanceTable& table = set->networkData.twoRResistanceTable;
  // The bottoms are 5 and 6, so that cell becomes mixed, while the top is 20 in both and keeps its
  // value. Networks of links are not combined in this way, and their table becomes invalid.
  EXPECT_TRUE(table.isAvailable());
  EXPECT_TRUE(table.top().hasValue());
  EXPECT_EQ(table.bottom().state, ValueState::mixed);
  EXPECT_FALSE(set->networkData.generalResistanceTable.valid);
}

TEST(CompactComponentDataSet, ANodeKeptForUndoOffersNothingOnceItsNetworkIsGone) {
  // The optional lets the package be destroyed while the sheet lives on, as happens to a sheet
  // kept for undo. The table must then notice that its source of names is gone and offer an empty
  // list, for old and new rows alike.
  std::optional<Package> package(std::in_place);
  package->links = {{Package::top, Package::junction, 1}};
  const auto set = package->sheet();
  NetworkLinkTable& table = set->networkData.generalResistanceTable;
  EXPECT_THAT(choicesIn(*table.getRow(0), 1), ElementsAre("Junction 1"));
  package.reset();
  EXPECT_THAT(choicesIn(*table.getRow(0), 1), IsEmpty());
  EXPECT_THAT(choicesIn(table.appendRow(), 0), IsEmpty());
}

TEST(CompactComponentLeads, NarrowWhatFitsThemAndKeepWhatIsChosen) {
  CompactComponentDataSet set(nullptr);
  CompactComponentLeadsData& leads = set.leadsData;
  set.modelData.modelType.initFromModelValue(1);
  const std::vector<std::string> every = available(leads.leadsInterconnect);
  ASSERT_EQ(every.size(), 6u);
  const struct {
    int packageType, topStyle, interconnect, leadsNodes;
    std::vector<std::string> interconnects;
    std::size_t mostLeadsNodes, mostSideNodes;  // 0: not shown
  } cases[] = {
      {1, 0, 0, 1, every, 3, 2},
      {1, 1, 0, 4, {"quadLeadsAtHalfHeight"}, 3, 0},
      {1, 0, 3, 1, every, 2, 1},
      {1,
       0,
       1,
       2,
       {"quadLeadsAtHalfHeight", "quadLeadsAtFullHeight", "dualLeadsAtHalfHeight", "dualLeadsAtFullHeight"},
       3,
       0},
      {1, 1, 2, 2, {"quadLeadsAtHalfHeight", "dualLeadsAtHalfHeight"}, 2, 1},
      {1, 1, 4, 1, {"quadLeadsAtHalfHeight", "dualLeadsAtHalfHeight", "monoLeadsAtHalfHeight"}, 1, 2},
      {1, 0, 5, 4, {"quadLeadsAtHalfHeight", "quadLeadsAtFullHeight"}, 1, 2},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    // One set serves the whole table, so what the previous case left is reset before the next is
    // loaded.
    set.resetAllStates();
    set.modelData.packageType.initFromModelValue(test.packageType);
    set.modelData.topStyle.initFromModelValue(test.topStyle);
    leads.leadsInterconnect.initFromModelValue(test.interconnect);
    leads.numberOfLeadsNodes.initFromModelValue(test.leadsNodes);
    set.updateVisibility();
    EXPECT_EQ(available(leads.leadsInterconnect), test.interconnects);
    EXPECT_EQ(available(leads.numberOfLeadsNodes).size(), test.mostLeadsNodes);
    const bool sidesShown = leads.numberOfSideNodes.visibility == Visibility::shown;
    EXPECT_EQ(sidesShown ? available(leads.numberOfSideNodes).size() : 0, test.mostSideNodes);
    // Narrowing must not replace what the model holds: in the last case code 5 is kept although
    // just the two quad entries are available.
    EXPECT_EQ(leads.leadsInterconnect.getStoredModelValue(), test.interconnect);
    EXPECT_EQ(leads.numberOfLeadsNodes.getStoredModelValue(), test.leadsNodes);
    EXPECT_NE(leads.leadsAlongXo.visibility, leads.leadsResistance.visibility);
  }
  // This still looks at the last case, whose 4 lead nodes rule out the entry at position 5, so
  // adding a case at the end of the table can change the reason.
  const EnumValueEntry& ruledOut = leads.leadsInterconnect.getValueList().at(5);
  EXPECT_EQ(ruledOut.name, "monoLeadsAtFullHeight");
  EXPECT_EQ(ruledOut.unavailableReason, "leadsInterconnectQuad");
}

TEST(CompactComponentBody, KeepsItsSizesInAgreement) {
  FakeResolver resolver;
  CompactComponentDataSet set(&resolver);
  CompactComponentGeometryData& body = set.geometryData;
  set.modelData.modelType.initFromModelValue(1);
  body.bodyLengthX0.initValue(0.02);
  body.bodyWidthY0.initValue(0.01);
  body.middleLayerThicknessZ0.initValue(4e-4);
  body.bottomLayerThicknessZ0.initValue(7e-4);
  for (Number* core : {&body.topCoreLengthX0, &body.topCoreWidthY0}) core->initValue(0.003);
  set.ballsPinsData.standoffAreaOuterBallsPins.initValue(1e-4);
  set.modelData.standoffThickness.initValue(1e-3);
  set.updateVisibility();
  // The standoff area must fit on the body, so each lower limit is that area divided by the other
  // side: 1e-4 / 0.01 = 0.01 for the length and 1e-4 / 0.02 = 0.005 for the width.
  EXPECT_DOUBLE_EQ(body.bodyLengthX0.limits.lower, 0.01);
  EXPECT_DOUBLE_EQ(body.bodyWidthY0.limits.lower, 0.005);
  // A core must be smaller than the body, and a core of equal size is refused as well.
  EXPECT_FALSE(body.topCoreLengthX0.setValue(0.02) || body.bottomCoreWidthY0.setValue(0.01));
  // The body covers 0.02 * 0.01 = 2e-4, so 2.1e-4 is more than its whole area, whereas 1e-4 still
  // fits.
  EXPECT_FALSE(set.ballsPinsData.standoffAreaInnerBallsPins.setValue(2.1e-4));
  EXPECT_TRUE(set.ballsPinsData.standoffAreaInnerBallsPins.setValue(1e-4));
  EXPECT_EQ(body.bottomLayerThicknessZ0.limits.lower, 0);
  EXPECT_EQ(set.modelData.standoffThickness.visibility, Visibility::hidden);

  set.modelData.underfillMaterial.setAttachment(resolver.addAttribute(AttributeType::material, "Epoxy"), false);
  set.leadsData.yoExtent.initValue(0.004);
  set.leadsData.xoExtent.initValue(0.015);
  set.modelData.packageType.setValue(1);
  set.updateVisibility();
  // With an underfill material the standoff may not be thicker than the middle and bottom layers
  // together. The bottom therefore needs 1e-3 - 4e-4 = 6e-4, the middle 1e-3 - 7e-4 = 3e-4, and
  // the standoff may reach 4e-4 + 7e-4 = 1.1e-3.
  EXPECT_DOUBLE_EQ(body.bottomLayerThicknessZ0.limits.lower, 6e-4);
  EXPECT_DOUBLE_EQ(body.middleLayerThicknessZ0.limits.lower, 3e-4);
  EXPECT_DOUBLE_EQ(set.modelData.standoffThickness.limits.upper, 1.1e-3);
  // For the peripheral package the extents of the leads set the lower limits in place of the
  // standoff area, as 0.015 and 0.004 are both larger than the core's 0.003.
  EXPECT_EQ(body.bodyLengthX0.limits.lower, 0.015);
  EXPECT_EQ(body.bodyWidthY0.limits.lower, 0.004);
  EXPECT_FALSE(set.leadsData.yoExtent.setValue(0.01));

  set.modelData.modelType.setValue(0);
  set.updateVisibility();
  // The limits belong to the detailed model and must go with it: 0.001 is accepted although core
  // and extent are larger.
  EXPECT_TRUE(body.bodyLengthX0.setValue(0.001));
}

// Else no length could ever be entered again.
TEST(CompactComponentBody, WithoutALengthDoesNotLimitItsWidth) {
  CompactComponentDataSet set(nullptr);
  set.modelData.modelType.initFromModelValue(1);
  // Neither side has a value here, so the area cannot be divided by the other side to find a
  // limit.
  set.ballsPinsData.standoffAreaInnerBallsPins.initValue(1e-4);
  set.updateVisibility();
  EXPECT_TRUE(set.geometryData.bodyLengthX0.setValue(0.02) && set.geometryData.bodyWidthY0.setValue(0.01));
}

TEST(CompactComponentDataSet, StartsAfreshAndCanBeSearched) {
  Package package;
  const auto set = package.sheet();
  set->markAllModified();
  EXPECT_TRUE(set->isCompactAllModified());
  const auto clone = set->clone();
  auto& fresh = dynamic_cast<CompactComponentDataSet&>(*clone);
  // A clone is a blank sheet of the same type: it takes over neither the modified marks nor the
  // table rows.
  EXPECT_FALSE(fresh.isCompactAllModified());
  EXPECT_FALSE(fresh.isModified());
  EXPECT_EQ(fresh.modelData.junctionPowerTable.getNumberOfRows(), 0u);

  FindProperties list;
  CompactComponentDataSet::appendFindProperties(list, nullptr);
  EXPECT_EQ(list.size(), 18u);
  // The search works by id, so each property it lists must also be found on a real sheet under
  // that id.
  for (const auto& property : list) EXPECT_TRUE(fresh.getProperty(property->propertyId)) << property->key.name;
}
