// Packages with a compact thermal network: their blocks, the network that the solver reads, and how they are edited.
#include <gmock/gmock.h>

#include <sstream>

#include "attributes/PRJGridConstraintP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJThermalP.h"
#include "data/DataChangeRecord.h"
#include "datasets/CompactComponentDataSet.h"
#include "datasets/DataSetContext.h"
#include "datasets/EDAComponentDataSet.h"
#include "geometry/PRJNetwork.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/PRJNotes.h"
#include "smartparts/PartContents.h"
#include "smartparts/electronics/GONetwork.h"
#include "smartparts/electronics/Package.h"
#include "support/FakeResolver.h"
#include "support/SettingsEdits.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using zyndata::cellOf;
using zyndata::CompactComponentDataSet;

// The record comes back by value, so a test can overwrite single fields before it builds a package
// from it. The names test relies on packageType being 0 here and 1 in leaded to tell its cases
// apart.
CompactComponentRecord smallPackage(const Vector3D& size = {0.02, 0.01, 0.001}) {
  CompactComponentRecord record;
  return initCompactComponentRecord(record, "U1", nullptr, size);
}

// Side nodes and both interconnect resistances are fixed, so the cases differ just in where the
// leads join, how many nodes they have and whether the core is raised. The flag lands in topStyle
// as 0 or 1.
CompactComponentRecord leaded(uint32_t interconnect, uint32_t leadsNodes, bool raised = false) {
  CompactComponentRecord record = smallPackage();
  record.packageType = 1;
  record.leadsInterconnect = interconnect;
  record.numberOfLeadsNodes = leadsNodes;
  record.numberOfSideNodes = 2;
  record.topStyle = raised;
  record.firstInterconnectResistance = 4;
  record.secondInterconnectResistance = 6;
  return record;
}

// Joins the names in child order, so a comparison with the result checks the order of the blocks
// as well as their presence.
std::string listOf(const PRJComposite::Children& children) {
  std::string names;
  for (const auto& child : children) names.append(names.empty() ? "" : ", ").append(child->getName());
  return names;
}

// Writes each link as node.junction-node.junction:resistance with a space after it, also after the
// last one. The link {0, 1, 3, 0, 5} becomes "0.1-3.0:5 ", and a package without links gives an
// empty string.
std::string linksOf(const GONetwork& package) {
  std::ostringstream text;
  for (const NetworkLinkSpec& link : package.getLinks()) {
    text << link.nodeA << '.' << link.junctionA << '-' << link.nodeB << '.' << link.junctionB << ':' << link.resistance
         << ' ';
  }
  return text.str();
}

// Names need not be unique, so this gives the first match in the order of appendDescendants, or
// null if there is none.
PRJTransfObj* findNamed(PRJComposite& parent, std::string_view name) {
  std::vector<PRJTransfObj*> objects;
  parent.appendDescendants(objects);
  for (PRJTransfObj* const object : objects) {
    if (object->getName() == name) return object;
  }
  return nullptr;
}

// The materials are members of the fixture, so they outlive the packages that a test body creates
// and their use counts can still be read after a package has gone.
struct Packages : testing::Test {
  PRJMaterialP underfill = makeMaterial("Epoxy", 2), other = makeMaterial("Glue", 1);
  FakeResolver resolver;

  std::unique_ptr<CompactComponentDataSet> makeSet() { return std::make_unique<CompactComponentDataSet>(&resolver); }
  // Fills a new set from the present state of the package. Later edits of the package are not seen
  // in it, so tests call this again after each step.
  std::unique_ptr<CompactComponentDataSet> sheet(GONetwork& package) {
    auto set = makeSet();
    package.fillDataSet(*set);
    return set;
  }
  // Applies next and returns the set that applyDataSet has filled with the former values. Passing
  // that result to apply again undoes the edit, and what this second call returns does it once
  // more.
  std::unique_ptr<CompactComponentDataSet> apply(GONetwork& package, CompactComponentDataSet& next) {
    auto old = makeSet();
    zyndata::DataChangeRecord record;
    package.applyDataSet(next, *old, record);
    return old;
  }
  // Starts from a full sheet of the package, so the settings that change does not touch are
  // applied with the values they already have. The result is the set that undoes the edit.
  template <class Edit>
  std::unique_ptr<CompactComponentDataSet> edit(GONetwork& package, Edit change) {
    const auto next = sheet(package);
    change(*next);
    return apply(package, *next);
  }
  // All that the sheet shows, with its tables, and what the solver is given.
  std::vector<std::string> read(GONetwork& package) {
    std::vector<std::string> texts;
    std::vector<zyndata::Property*> settings;
    const auto set = sheet(package);
    set->getProperties(settings);
    // emplace_back returns the new empty string, which the setting then fills in place.
    for (const zyndata::Property* const setting : settings) setting->getStoredValueString(texts.emplace_back());
    for (const auto& [junction, power] : package.getJunctions()) {
      texts.push_back(std::to_string(junction) + ' ' + std::to_string(power));
    }
    std::vector<NetworkLink> rows;
    set->networkData.generalResistanceTable.collectLinks(rows);
    for (const auto& [from, to, resistance] : rows) {
      texts.push_back(std::to_string(from) + ' ' + std::to_string(to) + ' ' + std::to_string(resistance));
    }
    // The links and the block names come from the package itself, not from the sheet, so an edit
    // that restores the settings but not the network or the blocks is noticed too.
    texts.push_back(linksOf(package));
    texts.push_back(listOf(package.children()));
    return texts;
  }
  // Takes the edit back, brings it again and takes it back again.
  template <class Edit>
  void expectUndone(GONetwork& package, Edit change) {
    const auto before = read(package);
    const auto old = edit(package, change);
    const auto after = read(package);
    // Without this an edit that does nothing would pass all the comparisons below.
    EXPECT_NE(before, after);
    const auto redo = apply(package, *old);
    EXPECT_EQ(read(package), before);
    const auto again = apply(package, *redo);
    EXPECT_EQ(read(package), after);
    apply(package, *again);
    EXPECT_EQ(read(package), before);
    // The edit is left in force, so the lines after a call see the changed package and successive
    // calls build on one another. It also shows that a redo set can be applied a second time.
    apply(package, *redo);
  }
};

// The expected lists begin and end with a child that bears the name of the package itself. The
// blocks between them depend on the package type, the lead interconnect, the number of lead nodes
// and the raised core.
TEST_F(Packages, AreBuiltOfTheBlocksOfTheirKind) {
  const struct {
    CompactComponentRecord record;
    const char* names;
  } cases[] = {
      {smallPackage(),
       "U1, Bottom Outer, Bottom Inner, Top Outer 1, Junction, Top Outer 2, Top Inner, Standoff Outer, Standoff "
       "Middle, "
       "Standoff Inner, U1"},
      {leaded(4, 1),
       "U1, Bottom Outer, Bottom Inner, Top Outer 1, Junction, Lead Connect Side, Leads Side, Foot Connect Side 1, Top "
       "Outer 2, Top Inner, Standoff, U1"},
      {leaded(0, 4, true),
       "U1, Bottom Outer, Bottom Inner, Top Outer 1, Junction, Lead Connect Side, Leads Side, Foot Connect Side 1, "
       "Lead "
       "Connect Side, Leads Side, Foot Connect Side 2, Leads Connect End, Leads Connect End, Leads End, Leads End, "
       "Foot "
       "Connect End 1, Foot Connect End 2, Top Inner, Standoff, U1"}};
  for (CompactComponentRecord record : {cases[0].record, cases[1].record, cases[2].record}) {
    // Picks the names by the contents of the record: packageType 0 is the first case, interconnect
    // 4 the second, and what remains, interconnect 0, the third. A further case needs a change
    // here and in the loop header.
    const char* const names = cases[record.packageType == 0 ? 0 : record.leadsInterconnect == 4 ? 1 : 2].names;
    record.standoffThickness = 1e-4f;
    record.topCoreLengthX0 *= 0.5f;  // the cores differ, and so do the rings of balls
    GONetwork package(record, &underfill);
    EXPECT_THAT(package.validate(), IsEmpty());
    EXPECT_EQ(listOf(package.children()), names);
    // The count must agree with the children that are really built, or a limit checked with it
    // would be wrong.
    EXPECT_EQ(package.countPrimitives(), package.children().size());
  }
  CompactComponentRecord simple = smallPackage();
  simple.modelType = 0;
  GONetwork package(simple);
  EXPECT_EQ(listOf(package.children()), "U1, Junction, Top, PCB Contact, U1");
  EXPECT_TRUE(package.getJunctions().empty());
  // The first case above has eleven children, three of them standoff blocks, which leaves eight.
  EXPECT_EQ(GONetwork(smallPackage()).children().size(), 8u);  // no underfill, no standoff
}

// The body is 0.02 by 0.01, and the leads widen the box by a tenth in both directions, to 0.022 by
// 0.011. The body therefore has to be shifted to stay in the middle.
TEST_F(Packages, PlaceTheirBodyBetweenTheLeads) {
  GONetwork package(leaded(0, 1));
  const ZYNDoubleBox all = package.getLocalBoundingBox();
  EXPECT_NEAR(all.hi[0], 0.02 * 1.1, 1e-8);
  EXPECT_NEAR(all.hi[1], 0.01 * 1.1, 1e-8);
  EXPECT_NEAR(all.hi[2], 0.0009, 1e-9);
  const ZYNDoubleBox junction = package.children()[4]->getBoxInParent();
  // The box starts at zero, so a junction in its middle has a low and a high side that add up to
  // the full length, 0.022.
  EXPECT_NEAR(junction.lo[0] + junction.hi[0], all.hi[0], 1e-8);
  EXPECT_NEAR(package.children().back()->getRelativeOrigin().x, all.hi[0] / 2, 1e-8);
  EXPECT_EQ(static_cast<PRJSolidCuboid&>(*package.children()[4]).getNodeCode(), 1u + 1024 + 1048576);
  EXPECT_EQ(static_cast<PRJSolidCuboid&>(*package.children()[7]).getCollapsedTo(), 1);  // a foot
}

// Through the whole standoff the heat meets the balls and the underfill side by side.
TEST_F(Packages, ConductThroughTheirStandoffAsTheUserHasEntered) {
  CompactComponentRecord record = smallPackage();
  // Without ball coverage the standoff is a single block named Standoff instead of three rings, so
  // one resistance describes all of it.
  record.ballPinsCoverage = 0;
  record.standoffThickness = 5e-4f;
  record.firstInterconnectResistance = 3;
  GONetwork package(record, &underfill);
  PRJTransfObj* const standoff = findNamed(package, "Standoff");
  ASSERT_TRUE(standoff);
  // With the underfill conductivity of 2, own is 5e-4 / (2 * 2e-4) = 1.25. In parallel with the
  // entered resistance of 3 this gives 3.75 / 4.25, about 0.88.
  const double area = 0.02 * 0.01, own = 5e-4 / (2 * area), wanted = 3 * own / (3 + own);
  const auto* const material = standoff->getAttributeAs<PRJMaterialP>(AttributeType::material);
  EXPECT_EQ(material, &underfill);
  const Vector3D size = standoff->getRelativeExtentSize();
  // The block keeps the underfill as its material, so the wanted resistance has to come from its
  // size. Over the full area a height of about 3.5e-4 does it, in place of the entered 5e-4.
  EXPECT_NEAR(size.z / (material->getConductivityAt(3, 20) * size.x * size.y), wanted, 1e-6);

  // In the tree a material of the same thickness does it.
  const GOGenericObject::Pieces pieces = package.decompose();
  PRJTransfObj* const balls = findNamed(*pieces.assembly, "Outer Area");
  ASSERT_TRUE(balls);
  // Here the thickness stays 5e-4 and the conductivity rises from 2 to about 2.83, which gives the
  // same 0.88 over the area of 2e-4.
  const float conductivity = balls->getAttributeAs<PRJMaterialP>(AttributeType::material)->getConductivityAt(3, 20);
  EXPECT_NEAR(5e-4 / (conductivity * area), wanted, 1e-6);
}

// A lead node exists or not depending on both the interconnect and the number of lead nodes, and
// links are stored by these numbers. Junction n has the number 16 + n, so junctions 1 and 3 end
// every list as 17 and 19.
TEST_F(Packages, KnowTheNodesThatTheirLeadsLeave) {
  const struct {
    CompactComponentRecord record;
    std::vector<uint64_t> nodes;  // after the first six
  } cases[] = {{leaded(0, 4), {7, 8, 9, 10, 11, 12, 17, 19}},
               {leaded(0, 2), {7, 8, 9, 10, 17, 19}},
               {leaded(0, 1, true), {9, 17, 19}},
               {leaded(1, 1), {9, 17, 19}},
               {leaded(2, 4), {7, 8, 9, 11, 17, 19}},
               {leaded(3, 2), {7, 9, 11, 17, 19}},
               {leaded(4, 4), {7, 8, 9, 17, 19}}};
  for (const auto& [record, nodes] : cases) {
    const std::vector<uint64_t> ids = Package(record).nodeIds(std::array{1, 3});
    // The table leaves out the first six numbers, so they are skipped before comparing.
    EXPECT_EQ(std::vector<uint64_t>(ids.begin() + 6, ids.end()), nodes)
        << record.leadsInterconnect << ' ' << record.numberOfLeadsNodes;
  }
  // 2147483647 + 16 does not fit in a signed 32-bit integer, so the sum must be made in a wider or
  // unsigned type.
  EXPECT_EQ(Package({}).nodeIds(std::array{2147483647}).back(), 2147483663u);
  // 36 - 16 = 20 is the last junction with a name. One number higher, and zero, fall back to the
  // text for unknown nodes.
  EXPECT_EQ(GONetwork::getNodeName(36), "Junction 20");
  EXPECT_EQ(GONetwork::getNodeName(37), "unknown Node");
  EXPECT_EQ(GONetwork::getNodeName(0), "unknown Node");
}

TEST_F(Packages, RefuseWhatCannotBeBuilt) {
  // The record is taken by value, so a change does not reach the next case. ElementsAre asks for
  // exactly the one number given, so a second complaint about the same record also fails the test.
  const auto problemsOf = [this](CompactComponentRecord record, auto change) {
    change(record);
    return GONetwork(record, &underfill).validate();
  };
  using Record = CompactComponentRecord;
  // Both cores exceed the body, yet the problem is reported once.
  EXPECT_THAT(problemsOf(smallPackage(), [](Record& r) { r.bottomCoreWidthY0 = 1, r.topCoreLengthX0 = 1; }),
              ElementsAre(1));
  // A top core exactly as long as the body is already refused, so it has to be smaller.
  EXPECT_THAT(problemsOf(smallPackage(), [](Record& r) { r.topCoreLengthX0 = r.bodyLengthX0; }), ElementsAre(2));
  EXPECT_THAT(problemsOf(leaded(1, 1, true), [](Record& r) { r.xoExtent = 1; }), ElementsAre(3));
  EXPECT_THAT(problemsOf(leaded(3, 1, true), [](Record&) {}), ElementsAre(4));
  EXPECT_THAT(problemsOf(leaded(0, 1), [](Record& r) { r.standoffThickness = 1; }), ElementsAre(5));
  EXPECT_THAT(problemsOf(leaded(0, 1), [](Record& r) { r.yoExtent = 1; }), ElementsAre(7));
  // The area of 1 is far more than the 2e-4 of the body.
  EXPECT_THAT(problemsOf(smallPackage(), [](Record& r) { r.standoffAreaOuterBallsPins = 1; }), ElementsAre(9));
  EXPECT_THAT(problemsOf(smallPackage(), [](Record& r) { r.modelType = 0, r.bodyWidthY0 = 0; }), ElementsAre(12));
  EXPECT_EQ(GONetwork(leaded(1, 1, true)).countPrimitives(), 0u);

  // Balls may lie below all of the body, and what no sheet shows for a package is no problem.
  EXPECT_THAT(problemsOf(smallPackage(), [](Record& r) { r.standoffAreaInnerBallsPins = 0.02f * 0.01f; }), IsEmpty());
  EXPECT_THAT(problemsOf(smallPackage(), [](Record& r) { r.ballPinsCoverage = 0, r.standoffAreaInnerBallsPins = 1; }),
              IsEmpty());

  GONetwork package(leaded(0, 1));
  const float before = package.getRecord().topCoreLengthX0;
  EXPECT_FALSE(package.resize({0.001, 0.01, 0.001}));  // all of it would be leads
  // A refused resize must leave the record as it was.
  EXPECT_EQ(package.getRecord().topCoreLengthX0, before);
  // The leads keep their 0.002 in length, so 0.042 leaves 0.04 for the body. That is twice the
  // former 0.02, and the core grows by the same factor.
  EXPECT_TRUE(package.resize({0.042, 0.011, 0.0018}));
  EXPECT_NEAR(package.getRecord().bodyLengthX0, 0.04, 1e-8);
  EXPECT_NEAR(package.getRecord().topCoreLengthX0, 2 * before, 1e-8);
  EXPECT_NEAR(package.getRecord().twoResistorTopThicknessZ0, 0.0009, 1e-9);
}

// Runs the edits for both package types, because each has settings that matter to it alone. The
// link added beforehand gives the network table a real row.
TEST_F(Packages, TakeEverySettingBack) {
  for (const bool isLeaded : {false, true}) {
    GONetwork package(isLeaded ? leaded(0, 2) : smallPackage(), &underfill);
    package.addLink({0, 1, 3, 0, 5});
    int told = 0;
    const int taken =
        countUndoneEdits([&] { return makeSet(); }, [&](CompactComponentDataSet& set) { package.fillDataSet(set); },
                         [&](CompactComponentDataSet& next, CompactComponentDataSet& previous) {
                           // The state has to be read before applyDataSet, as told counts the
                           // applied sets after which the package reads differently.
                           const auto before = read(package);
                           zyndata::DataChangeRecord record;
                           package.applyDataSet(next, previous, record);
                           told += read(package) != before;
                         },
                         [&] { return read(package); }, told);
    // A lower bound, so that the test does not pass when hardly any setting was tried.
    EXPECT_GE(taken, 30);
  }
}

// A link whose node disappears must go with it, and undoing the edit must bring back both. The
// edits build on one another, since expectUndone leaves each in force.
TEST_F(Packages, LoseTheLinksOfNodesThatGo) {
  GONetwork package(leaded(1, 4));
  for (const uint32_t node : {9, 10, 12}) package.addLink({node, 0, 3, 0, 5});
  package.addLink({0, 1, 4, 0, 7});
  // With one lead node, 10 and 12 disappear and 9 remains, so one of the three lead links survives
  // next to that of the junction.
  expectUndone(package, [](auto& set) { set.leadsData.numberOfLeadsNodes.setStoredFromModelValue(1); });
  EXPECT_EQ(linksOf(package), "9.0-3.0:5 0.1-4.0:7 ");
  expectUndone(package, [](auto& set) { set.modelData.topStyle.setStoredFromModelValue(1); });
  EXPECT_EQ(package.getRecord().leadsInterconnect, 0u);  // a raised core has leads at half its height
  // Without leads node 9 goes too, and the link of junction 1 is all that is left.
  expectUndone(package, [](auto& set) { set.modelData.packageType.setStoredFromModelValue(0); });
  EXPECT_EQ(linksOf(package), "0.1-4.0:7 ");
  // The network object must follow the list of links in the package.
  EXPECT_EQ(package.getNetwork()->getLinkCount(), 1u);

  for (const int junction : {2, 3}) package.setJunctionPower(junction, junction);
  package.addLink({0, 3, 4, 0, 8});
  // Two settings change in one edit, so the model type and the thickness have to be restored
  // together. Junctions 2 and 3 are dropped along the way, and with junction 3 its link.
  expectUndone(package, [](auto& set) {
    set.modelData.modelType.setStoredFromModelValue(0);
    set.geometryData.topLayerThicknessZ0.setStoredValue(0.002);
  });
  EXPECT_EQ(package.getJunctions().size(), 1u);
  EXPECT_EQ(linksOf(package), "0.1-4.0:7 ");
}

TEST_F(Packages, EditTheirJunctionsByName) {
  GONetwork package(smallPackage());
  // Setting the power of a junction that does not exist yet creates it.
  for (const int junction : {2, 3}) package.setJunctionPower(junction, junction);
  for (const int junction : {1, 2, 3}) package.addLink({0, junction, 4, 0, static_cast<float>(junction)});
  package.removeJunction(2);
  package.setDisplayedJunction(2);
  // Junction 2 has just been removed, so asking to display it yields 1.
  EXPECT_EQ(package.getRecord().displayedJunction, 1);
  package.setDisplayedJunction(3);

  const auto rows = [](auto& set) -> auto& { return set.modelData.junctionPowerTable; };
  // Rows go by position, not by junction number: with junction 2 gone, row 1 is junction 3. The
  // cell is set first, and modifyRow then marks the row as edited.
  expectUndone(package, [&](auto& set) {
    cellOf<zyndata::Number>(*rows(set).getRow(1), 1).setStoredValue(9);
    rows(set).modifyRow(1);
  });
  EXPECT_EQ(package.getJunctionAt(1), (NetworkJunctionSpec{3, 9}));
  // The new junction gets 4, one more than the highest number in use, although 2 is free. Its row
  // is the third, hence index 2 below.
  expectUndone(package, [&](auto& set) { cellOf<zyndata::Number>(rows(set).appendRow(), 1).setStoredValue(4); });
  EXPECT_EQ(package.getJunctionAt(2), (NetworkJunctionSpec{4, 4}));
  // The higher row goes first, so that the index of the other is still right.
  expectUndone(package, [&](auto& set) {
    rows(set).deleteRow(2);
    rows(set).deleteRow(1);
  });
  EXPECT_EQ(package.getJunctions().size(), 1u);
  // The displayed junction was 3, which has been deleted, so the display returns to 1.
  EXPECT_EQ(package.getRecord().displayedJunction, 1);
  // Deleting the row of junction 3 took its link along, whereas removeJunction(2) above left the
  // link of junction 2 in place.
  EXPECT_EQ(linksOf(package), "0.1-4.0:1 0.2-4.0:2 ");
  const auto refused = edit(package, [&](auto& set) { rows(set).deleteRow(0); });
  apply(package, *apply(package, *refused));  // the last one stays, also when that is taken back and done again
  EXPECT_EQ(package.getJunctions().size(), 1u);

  // Drops the notices of the edits above, so that the count below concerns this edit alone.
  resolver.notices.clear();
  edit(package, [](auto& set) { set.modelData.junctionPower.setStoredValue(2.5); });
  EXPECT_EQ(package.getFirstJunctionPower(), 2.5);
  ASSERT_EQ(resolver.notices.size(), 1u);
  EXPECT_EQ(resolver.notices[0].power, 2.5);
  double power = 0;
  EXPECT_TRUE(package.getTotalPower(power));
  EXPECT_EQ(power, 2.5);
}

TEST_F(Packages, EditTheirLinksRowByRow) {
  struct Context final : DataSetContext {
    void fanCurveChanged(const EntityRecord&, std::span<const CurvePoint>) override {}
    void networkLinkChanged(const EntityRecord&, NetworkLinkChange change, const NetworkLinkSpec& link) override {
      // The value of change picks the sign: 0 is a plus, 1 an equals sign and 2 a minus. The
      // number of the first node follows.
      heard += "+=-"[static_cast<int>(change)] + std::to_string(link.nodeA) + ' ';
    }
    std::string heard;
  } context;
  GONetwork package(smallPackage());
  const auto table = [](auto& set) -> auto& { return set.networkData.generalResistanceTable; };
  // A package without links still shows one row, so that the user has somewhere to enter the
  // first.
  EXPECT_EQ(table(*sheet(package)).getNumberOfRows(), 1u);  // to begin with
  EXPECT_EQ(table(*sheet(package)).getMaximumNumberOfRows(), 28u);

  // Cells 0 and 1 hold the nodes and cell 2 the resistance. A node given as noNode leaves its cell
  // untouched, which allows half-filled rows. modifyRow comes last, once all cells are set.
  const auto setRow = [&](auto& set, std::size_t row, const NetworkLink& link) {
    set.setContext(&context);
    for (const auto& [cell, node] : {std::pair(0, link.fromNode), std::pair(1, link.toNode)}) {
      if (node != NetworkLink::noNode)
        keep(cellOf<zyndata::StringNodeNameProperty>(*table(set).getRow(row), cell), node);
    }
    cellOf<zyndata::Number>(*table(set).getRow(row), 2).setStoredValue(link.resistance);
    table(set).modifyRow(row);
  };
  // The half-filled row must survive undo and redo in the sheet, although the solver gets no link
  // from it.
  expectUndone(package, [&](auto& set) { setRow(set, 0, {.fromNode = 17, .resistance = 6}); });
  EXPECT_EQ(linksOf(package), "");  // it lacks a node
  // In the sheet junction 1 is node 17, while the link stores it as node 0 with junction 1, so the
  // row reads back as "0.1-3.0:6 ".
  expectUndone(package, [&](auto& set) { setRow(set, 0, {17, 3, 6}); });
  expectUndone(package, [&](auto& set) { table(set).appendRow(); });
  EXPECT_EQ(table(*sheet(package)).getNumberOfRows(), 2u);  // the new one has no nodes yet
  expectUndone(package, [&](auto& set) { setRow(set, 1, {1, 2, 8}); });
  EXPECT_EQ(linksOf(package), "0.1-3.0:6 1.0-2.0:8 ");
  // expectUndone applies each edit several times, and the context heard those changes as well.
  context.heard.clear();
  edit(package, [&](auto& set) { setRow(set, 0, {17, 4, 7}); });  // to the same nodes as before
  EXPECT_EQ(linksOf(package), "0.1-3.0:7 1.0-2.0:8 ");
  EXPECT_EQ(context.heard, "=0 ");
  expectUndone(package, [&](auto& set) { table(set).deleteRow(0); });
  EXPECT_EQ(linksOf(package), "1.0-2.0:8 ");
  // The remaining link moves up to index 0.
  EXPECT_EQ(package.getLinkAt(0).resistance, 8);

  std::vector<zyndata::NodeNameEntry> nodes;
  package.getNodeNames(nodes, 1, 190);
  std::string free;
  // Missing from the result are node 1 itself and node 2, to which the remaining link from node 1
  // already leads.
  for (const auto& node : nodes) free += node.excluded ? "" : std::to_string(node.index) + ' ';
  EXPECT_EQ(free, "3 4 5 6 7 17 ");
}

TEST_F(Packages, BecomeATreeOfNetworkNodes) {
  CompactComponentRecord record = smallPackage();
  record.ballPinsCoverage = 1;
  record.standoffThickness = 5e-4f;
  record.standoffAreaOuterBallsPins = 1e-4f;
  record.secondInterconnectResistance = 3;
  record.radiationOn = 1;
  auto package = std::make_unique<GONetwork>(record, &underfill);
  for (const int junction : {2, 3}) package->setJunctionPower(junction, junction == 3 ? 555.025 : 2);
  package->removeJunction(1);
  package->addLink({0, 3, 5, 0, 4});
  package->addLink({0, 1, 1, 0, 4});  // of a junction that there is not
  package->addLink({0x80000000, 0, 1, 0, 4});
  package->translateLocal({1, 2, 3});
  package->setNotes(std::make_unique<PRJNotes>("From the data sheet"));
  // Kept now, because the package is destroyed before the comparison.
  const uint32_t products = package->getAvailabilityMask();

  // The package is deleted right after this, so whatever is checked below must belong to the tree
  // and not point back into the package.
  GOGenericObject::Pieces pieces = package->decompose();
  package.reset();
  ASSERT_TRUE(pieces.assembly);
  EXPECT_EQ(pieces.assembly->getNotes()->getText(), "From the data sheet");
  EXPECT_EQ(pieces.assembly->getAvailabilityMask(), products);
  EXPECT_EQ(pieces.assembly->getGlobalBox().lo[1], 2);
  EXPECT_NEAR(pieces.assembly->getGlobalBox().hi[2], 3.0009, 1e-8);
  auto& network = dynamic_cast<PRJNetworkAssembly&>(*pieces.assembly->findChildByType(5)->asComposite()->children()[0]);
  EXPECT_EQ(listOf(network.children()),
            "Top Outer, Top Inner, Bottom Outer, Bottom Inner, Sides, Junction 2, Junction 3, Internal 1");
  // Of the three added links one becomes a node pair. The one of the removed junction 1 and the
  // one with node 0x80000000 are left out without an error.
  ASSERT_EQ(network.getNodePairCount(), 1u);
  EXPECT_EQ(network.getNodePairAt(0)->first.getName(), "Junction 3");
  const auto* const heat = findNamed(network, "Junction 3")->getAttributeAs<PRJThermalP>(AttributeType::thermal);
  // Junction 3 was given 555.025 as its power, and this comes out as a fixed temperature of about
  // 25 instead of a heat source.
  EXPECT_EQ(heat->getThermalModel(), ThermalModel::temperature);
  EXPECT_NEAR(heat->getTemperature(), 25, 0.1);
  EXPECT_TRUE(findNamed(network, "Top Outer Top 3")->getAttribute(AttributeType::radiation, 5));
  EXPECT_EQ(findNamed(*pieces.assembly, "Inner Area")->getAttribute(AttributeType::material), &underfill);
  pieces.assembly.reset();
  // The tree held the last use of the underfill, so deleting it must bring the count back to zero.
  EXPECT_EQ(underfill.getUseCount(), 0u);

  // A detailed package with leads cannot become a tree, but the simple model of modelType 0 below
  // can, even with leads in its record.
  EXPECT_FALSE(GONetwork(leaded(0, 1)).canDecompose());
  CompactComponentRecord simple = leaded(0, 3);
  simple.modelType = 0;
  simple.junctionToCaseResistance = 12;
  GONetwork two(simple);
  two.setSingleJunctionPower(1);
  const GOGenericObject::Pieces pair = two.decompose();
  auto& resistors = dynamic_cast<PRJNetworkAssembly&>(*pair.assembly->children()[0]);
  EXPECT_EQ(listOf(resistors.children()), "Junction, Case, Board");
  EXPECT_EQ(resistors.getNodePairAt(0)->value, 12);
}

// The tree is made on request by prepareNetworkForGrid(true). From then on it has to follow the
// position and the grid constraints of the package.
TEST_F(Packages, StandInTheGridAsATreeWhereItIsCut) {
  CompactComponentRecord record = smallPackage();
  GONetwork package(record);
  package.translateLocal({1, 0, 0});
  EXPECT_FALSE(package.getGridObject());
  package.prepareNetworkForGrid(true);
  PRJTransfObj* const tree = package.getGridObject();
  ASSERT_TRUE(tree);
  EXPECT_EQ(tree->getGlobalBox().lo[0], 1);
  package.translateLocal({1, 0, 0});
  EXPECT_EQ(tree->getGlobalBox().lo[0], 2);
  // The node carries the serial of the package, so it can be traced back to it.
  EXPECT_TRUE(
      findNamed(*tree->asComposite(), "Junction")->asComposite()->children()[0]->hasSerial(package.getSerial()));
  GridConstraintAttributeRecord fine;
  PRJGridConstraintP constraint(initGridConstraintRecord(fine, "Fine"));
  package.attachGridConstraint(constraint, 1);
  package.prepareNetworkForGrid(true);
  EXPECT_EQ(tree->getGridConstraintAttribute(1, thermalAnalysis), &constraint);
  // The tree shows the constraint too, but the use is counted once, for the package.
  EXPECT_EQ(constraint.getUseCount(), 1u);
  package.detachGridConstraint(1, thermalAnalysis);
  EXPECT_EQ(constraint.getUseCount(), 0u);
  package.prepareNetworkForGrid(false);
  // The pointer from before is still read here, so the tree must go on existing after
  // prepareNetworkForGrid(false), even though getGridObject no longer returns it.
  EXPECT_FALSE(tree->getGridConstraintAttribute(1, thermalAnalysis));
  EXPECT_FALSE(package.getGridObject());

  GONetwork leadframe(leaded(0, 3));  // no leads can be three nodes
  leadframe.prepareNetworkForGrid(true);
  EXPECT_FALSE(leadframe.getGridObject());
}

TEST_F(Packages, LeaveNothingBehindWhenTheyAreEdited) {
  SurfaceAttributeRecord record;
  // Declared outside the inner block, so that its use count can be read after the package and its
  // copy are gone.
  PRJSurfaceP finish(initSurfaceRecord(record, "Black"));
  {
    GONetwork package(smallPackage(), &underfill);
    package.attachAttribute(finish);
    // Repeated edits must replace the blocks and not add to them, whether or not a tree is being
    // prepared. The last round leaves a power of 999, which the copy below must have.
    for (int i = 0; i < 1000; ++i) {
      package.setSingleJunctionPower(i);
      package.prepareNetworkForGrid(i % 2 == 0);
      ASSERT_EQ(package.children().size(), 8u);
    }
    const PRJTransfObj& top = *findNamed(package, "Top Inner");
    EXPECT_EQ(top.getAttributeAs<PRJSurfaceP>(AttributeType::surface, 5), &finish);
    EXPECT_EQ(top.getAttributeAs<PRJSurfaceP>(AttributeType::surface, 1)->getRSurfSolid(), 1e15f);
    // The attached surface appears on a block of the package, yet it counts as one use, and so
    // does the underfill.
    EXPECT_EQ(finish.getUseCount(), 1u);
    EXPECT_EQ(underfill.getUseCount(), 1u);
    const GONetwork copy(package);
    EXPECT_EQ(copy.getFirstJunctionPower(), 999);
    // A copy takes a use of its own, which it gives back when the block ends.
    EXPECT_EQ(finish.getUseCount(), 2u);
  }
  EXPECT_EQ(finish.getUseCount() + underfill.getUseCount(), 0u);
}

TEST_F(Packages, AreTheBodiesOfBoardComponents) {
  GONetwork package(smallPackage());
  // Filling next from the package first means that the resistance is the one setting that differs.
  // The first apply fills old with the former values, and applying old then restores the 1e10.
  zyndata::EDAComponentDataSet next(nullptr), old(nullptr), redo(nullptr);
  package.fillEDAComponentData(next);
  next.junctionToCaseResistance.setStoredValue(7);
  zyndata::DataChangeRecord record;
  package.applyEDAComponentData(next, old, record);
  EXPECT_EQ(package.getRecord().junctionToCaseResistance, 7);
  EXPECT_TRUE(record.has(zyndata::Change::parameter));
  package.applyEDAComponentData(old, redo, record);
  EXPECT_EQ(package.getRecord().junctionToCaseResistance, 1e10f);
}

}  // namespace
