// What the host's geometry manager does for the commands that change or copy nodes.
#include <gtest/gtest.h>

#include <cstring>
#include <sstream>

#include "attributes/PRJCircuitP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "commands/CommandManager.h"
#include "commands/MadeNodes.h"
#include "data/DataChangeRecord.h"
#include "host/HeadlessHost.h"
#include "host/print/ScriptRunner.h"
#include "host/print/TreeText.h"
#include "host/stored/ProjectText.h"
#include "support/ScriptRun.h"

namespace {

using zyncoreinterface::Ids;
using zyncoreinterface::KeptData;
using zyninterface::GuiGeometryNodeInterface;

// Each test gets a new fixture and so an empty project. `host` has to be declared first, because
// members are initialised in the order of their declaration and the three below it are built from
// it.
struct GeometryTree : testing::Test {
  HeadlessHost host;
  HostGeometryManager& geometry = host.getGuiGeometryNodeInterfaceManager();
  zyncmd::ZynCmdModelAccess access{host};
  zyncmd::CommandManager commands{host};

  // A failed ASSERT leaves only this function, not the test that called it. The test goes on after
  // a failed script, so the first failure in the output is the one to look at.
  void run(std::string_view elements) {
    const ScriptRun result(commands, elements);
    ASSERT_EQ(result.last, zynscript::Outcome::done) << result.reason;
  }
  // The whole tree as text, so that one comparison covers names, order, places and the like after
  // an undo.
  std::string tree() {
    std::ostringstream text;
    printTree(text, host.project);
    return text.str();
  }
  // Gives the first of the nodes with that name and needs at least one to exist, as front() has no
  // answer for an empty list. The node is looked up anew at each call, so a name can be used again
  // after an undo or a redo.
  GuiGeometryNodeInterface& node(const char* name) { return *geometry.findByName(name).front()->asGeometry(); }
  PRJTransfObj& object(const char* name) { return *node(name).getPrjTransfObj(); }
};

// Widens and moves an object, and hands back the values that it found, as commands do.
struct Widen final : zyninterface::ModifyItem {
  // Refuses one name, so that the test can see what the manager does with nodes that an item will
  // not take.
  bool canModify(GuiGeometryNodeInterface& node) const override { return node.getNodeName() != "Assembly"; }
  std::unique_ptr<zyndata::DataSet> modify(GuiGeometryNodeInterface& node, zyndata::DataChangeRecord& record) override {
    // Has to be taken before the resizing, since it is what a later setData puts back. Taken
    // afterwards, an undo would restore the changed place.
    auto before = node.getGeometryDataSet(false);
    node.getPrjTransfObj()->resizeAndMoveGlobal({3, 1, 1}, {0.1, 0.2, 0});
    record.mark(zyndata::Change::geometry);
    return before;
  }
};

TEST_F(GeometryTree, GivesBackTheExactPlaceOfWhatAnItemChanged) {
  run(R"(<create_geometry geometry_type="assembly"/>
         <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>)");
  // The turned parent and a place such as 1/3, which no double holds exactly, make rounding likely
  // if the place were worked out again through global coordinates. An undo that did this would
  // come close but fail the comparison of bytes.
  object("Assembly").rotateAboutAxis('z', 30);
  PRJTransfObj& block = object("Block");
  block.moveOriginTo({1.0 / 3, 0.1, 1e6});
  const auto place = [&] { return block.getRelativeTransform().toPlainRecord(); };
  const auto before = place();
  Widen item;
  KeptData kept, again, last;
  // Both lists begin with a null pointer and the refused Assembly. The first has nothing left to
  // change, so modifyNodes returns false; the second is cut down to Block, the one node that was
  // changed.
  zyncoreinterface::Nodes none{nullptr, &node("Assembly")}, some{nullptr, &node("Assembly"), &node("Block")};
  EXPECT_FALSE(geometry.modifyNodes(none, item, kept));
  EXPECT_TRUE(geometry.modifyNodes(some, item, kept));
  EXPECT_EQ(some, zyncoreinterface::Nodes{&node("Block")});
  const auto after = place();
  // Makes sure that the item changed something at all, as the comparisons after undo and redo
  // would otherwise prove nothing.
  EXPECT_NE(std::memcmp(&before, &after, sizeof before), 0);
  ASSERT_EQ(kept.size(), 1);
  // setData puts the first set of values in and fills the second with what they replaced. So
  // `again` serves for the redo below.
  EXPECT_TRUE(geometry.setData(kept, again));
  const auto undone = place();
  EXPECT_EQ(std::memcmp(&before, &undone, sizeof before), 0);
  EXPECT_TRUE(geometry.setData(again, last));
  const auto redone = place();
  EXPECT_EQ(std::memcmp(&after, &redone, sizeof after), 0);
}

TEST_F(GeometryTree, LeavesTheNodesOfANetworkInIt) {
  run(R"(<create_geometry geometry_type="network_assembly"/>
         <create_geometry geometry_type="network_node"><source_geometry name="Network Assembly"/></create_geometry>
         <rename_geometry new_name="Package"><geometry_name name="Network Assembly"/></rename_geometry>
         <create_geometry geometry_type="network_assembly"/>)");
  // The first network is renamed to Package before the second is made, so "Network Assembly" now
  // means the second, empty one, while Network Node is still in Package.
  const std::string before = tree();
  auto& other = dynamic_cast<zyninterface::GuiCompositeNodeInterface&>(node("Network Assembly"));
  zyninterface::MoveRecords moved;
  // Moving the node to the other network is refused, and the unchanged tree shows that nothing was
  // half moved. Copying is allowed, so the paste below ends with one child in the second network.
  EXPECT_FALSE(geometry.moveGeometryNodes({&node("Network Node")}, other, -1, moved));
  EXPECT_EQ(tree(), before);
  EXPECT_TRUE(geometry.copyNodes({&node("Network Node")}));
  Ids made;
  EXPECT_TRUE(geometry.pasteNodes({&node("Network Assembly")}, made));
  EXPECT_EQ(object("Network Assembly").asComposite()->getNumberOfChildren(), 1u);
}

TEST_F(GeometryTree, PastesWhatWasCutWithTheAttributesThatAreLeft) {
  run(R"(<create_geometry geometry_type="assembly"/>
         <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>)");
  // Attribute and group are put in directly and not by a command. Their use counts then tell how
  // many blocks hold on to them through the cuts and pastes that follow.
  ThermalAttributeRecord record;
  PRJProperty& hot =
      *host.project.attributeLibrary.add(std::make_unique<PRJThermalP>(initThermalRecord(record, "Hot")));
  EntityRecord row;
  row.setName("Row");
  PRJGroup& aisle = *host.project.groups.add(GroupKind::blockCorrection, row);
  object("Block").attachAttribute(hot);
  object("Block").join(aisle);
  const Ids assembly{node("Assembly").getId()};
  zyncoreinterface::DataSets removed, attributes;
  ASSERT_TRUE(geometry.cutNodes(assembly, removed));
  // Cutting lets go of both the attribute and the group, although what was cut can still be
  // brought back or pasted.
  EXPECT_TRUE(hot.getUseCount() == 0 && aisle.getUseCount() == 0);
  // Brings back what was cut from the data set kept for it. The clipboard is not used up by this,
  // so the pastes below work from the same cut.
  ASSERT_TRUE(geometry.createNodes(removed));
  EXPECT_EQ(hot.getUseCount(), 1);

  zyncmd::MadeNodes made;
  // Pasted into two places at once, into the Assembly itself and under the root. With the original
  // block, that makes three users of the attribute and of the group.
  ASSERT_TRUE(geometry.pasteNodes({&node("Assembly"), geometry.getRootNodes().front()}, made.nodes));
  EXPECT_TRUE(hot.getUseCount() == 3 && aisle.getUseCount() == 3);
  const std::string all = tree();
  // Two spaces stand for one level. The copy inside the Assembly has no namesake beside it and
  // keeps its name, while the one next to the original becomes Assembly:1.
  EXPECT_NE(all.find("\n    Assembly "), std::string::npos);
  EXPECT_NE(all.find("\n  Assembly:1 "), std::string::npos);
  // Runs twice, since taking out a second time has to work on nodes that were brought back and not
  // on those first pasted.
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(made.takeOut(access));
    EXPECT_EQ(hot.getUseCount(), 1);
    EXPECT_TRUE(made.bringBack(access));
    EXPECT_EQ(tree(), all);
  }
  // With the copies out, the original goes too, and with it the place into which the first copy
  // was pasted. No block is left to use Hot, so it can be deleted next.
  ASSERT_TRUE(made.takeOut(access) && geometry.deleteNodes(assembly, nullptr));
  const Ids hotId{host.getGuiAttributeInterfaceManager().findByName("Hot").front()->getId()};
  ASSERT_TRUE(host.getGuiAttributeInterfaceManager().deleteAttributes(hotId, &attributes));
  EXPECT_FALSE(made.bringBack(access));  // one of its places has gone
  // bringBack fails as a whole: the copy under the root would still have had its place, but it is
  // not there either.
  EXPECT_EQ(tree(), "Root Assembly\n");
  // The clipboard still holds the block with its link to Hot. As that is gone, the paste succeeds
  // and the block simply has no thermal attribute.
  ASSERT_TRUE(geometry.pasteNodes({geometry.getRootNodes().front()}, made.nodes));
  EXPECT_EQ(object("Block").getAttribute(AttributeType::thermal), nullptr);
}

TEST_F(GeometryTree, DeletesAttributesTogetherWithThoseThatHangOnThem) {
  ThermalAttributeRecord record;
  TransientAttributeRecord transientRecord;
  auto& hot = dynamic_cast<PRJThermalP&>(
      *host.project.attributeLibrary.add(std::make_unique<PRJThermalP>(initThermalRecord(record, "Hot"))));
  auto& pulse = dynamic_cast<PRJTransientP&>(
      *host.project.attributeLibrary.add(std::make_unique<PRJTransientP>(initRecord(transientRecord, "Pulse"))));
  SourceAttributeRecord source;
  auto& heat = dynamic_cast<PRJSourceP&>(
      *host.project.attributeLibrary.add(std::make_unique<PRJSourceP>(initSourceRecord(source, "Heat"))));
  // Set after Heat was made, so that the record carries the variable when setFromRecord applies it
  // with the transient below. The case then asks for the transient of that same variable.
  source.settings.variable = PRJSourceP::temperature;
  CircuitAttributeRecord circuitRecord;
  auto& circuit = dynamic_cast<PRJCircuitP&>(
      *host.project.attributeLibrary.add(std::make_unique<PRJCircuitP>(initRecord(circuitRecord, "Circuit"))));
  auto& attributes = host.getGuiAttributeInterfaceManager();
  const zynguinodes::GuiNodeId pulseId = attributes.findByName("Pulse").front()->getId();
  // Each case names an attribute, a way to hang the transient on it and a way to read it back. The
  // loop can thus put three different kinds of link through the same steps.
  const struct {
    const char* name;
    std::function<void()> use;
    std::function<PRJTransientP*()> used;
  } cases[] = {
      {"Hot", [&] { hot.attachTransient(&pulse); }, [&] { return hot.getTransient(); }},
      {"Heat", [&] { heat.setFromRecord(source, &pulse); }, [&] { return heat.getTransient(PRJSourceP::temperature); }},
      {"Circuit",
       [&] {
         CircuitElementAttributeRecord element;
         circuit.addElement(element, &pulse);
       },
       [&] { return circuit.getElement(0)->getTransient(); }}};
  for (const auto& [name, use, used] : cases) {
    SCOPED_TRACE(name);
    use();
    const zynguinodes::GuiNodeId id = attributes.findByName(name).front()->getId();
    // A transient that is still in use cannot be deleted alone.
    EXPECT_FALSE(attributes.deleteAttributes({pulseId}, nullptr));
    // First only the user of the transient is taken out, then both. In the second list the
    // transient stands before the attribute that uses it, so the order of the ids must not matter.
    for (const Ids& both : {Ids{id}, Ids{pulseId, id}}) {
      zyncmd::MadeNodes made;
      made.attributes = both;
      EXPECT_TRUE(made.takeOut(access));
      EXPECT_EQ(pulse.getUseCount(), 0);
      // The comparison on the right counts as 1 or 0. With one id Pulse stays and is found once;
      // with two it has gone as well and is found not at all.
      EXPECT_EQ(attributes.findByName("Pulse").size(), both.size() == 1);
      EXPECT_TRUE(made.bringBack(access));
      // The address is compared, so the very same transient has to be linked again and not an
      // equal copy. The ids are used again in the next round too and therefore have to survive
      // being taken out.
      EXPECT_EQ(used(), &pulse);
      EXPECT_EQ(pulse.getUseCount(), 1);
    }
    // Removes the case's attribute for good, so that Pulse is without users when the next case
    // begins.
    EXPECT_TRUE(attributes.deleteAttributes({id}, nullptr));
  }
}

// A die comes with its silicon, a board with a group.
TEST_F(GeometryTree, KeepsWhatCameWithAnObjectAsLongAsThatIsThere) {
  // The project as it would be stored, and not just the tree, so that attributes or groups left
  // behind show up as a difference too.
  const auto stored = [this] { return zynscript::writeXML(writeProject({}, host.project)); };
  const struct {
    const char *preparation, *name;
  } cases[] = {{"<create_geometry geometry_type='die'/>", "Die"},
               {"<create_geometry geometry_type='pcb'/><modify_geometry property_name='modelingLevel' "
                "new_value='conducting'><geometry_name name='PCB'/></modify_geometry>",
                "PCB"}};
  for (const auto& [preparation, name] : cases) {
    SCOPED_TRACE(name);
    const std::string named = "<geometry_name name='" + std::string(name) + "'/>";
    const std::string before = stored();
    run(preparation);
    const std::string there = stored();
    // Decomposing removes the object that brought the attribute or group. Each undo has to restore
    // the stored text exactly, which includes what came along with the object.
    run("<decompose_geometry>" + named + "</decompose_geometry>");
    for (int i = 0; i < 2; ++i) {
      run("<undo/>");
      EXPECT_EQ(stored(), there);
      run("<redo/>");
    }
    // After the loop the object is decomposed, so it is brought back first and then copied. The
    // undoing that follows goes on until nothing is left, as the two cases need a different number
    // of commands.
    run("<undo/><copy_geometry>" + named + "</copy_geometry>");
    while (commands.undo()) continue;
    EXPECT_EQ(stored(), before);
    // The object and what came with it are no longer in the project, so the paste has to bring
    // these along from the copy. Which of the two it is depends on the case, hence the check for
    // either.
    run("<paste_geometry><geometry_name name='Root Assembly'/></paste_geometry>");
    const auto* const group = object(name).getGroup(GroupKind::blockCorrection);
    EXPECT_TRUE(object(name).getAttribute(AttributeType::material) || group);
    run("<undo/>");
    EXPECT_EQ(stored(), before);
  }
  // Here the material was made separately and given to the block by the script, so it does not
  // count as something that came with the object. It is deleted while the block is only on the
  // clipboard.
  run(R"(<create_geometry geometry_type="cuboid"/>
         <create_attribute attribute_type="material" id="own"/><rename_attribute new_name="Steel">
         <attribute_name name="own"/></rename_attribute><modify_geometry_attachment><geometry_name name="Block"/>
         <attribute_name name="Steel"/></modify_geometry_attachment><cut_geometry><geometry_name name="Block"/>
         </cut_geometry><delete_attribute><attribute_name name="Steel"/></delete_attribute>)");
  // Run without the helper, because that one expects the script to be done, while here the reason
  // is what matters. The command names the missing attribute instead of leaving it out.
  const ScriptRun pasting(commands, "<paste_geometry><geometry_name name='Root Assembly'/></paste_geometry>");
  EXPECT_EQ(pasting.reason, "\"Block\" comes without \"Steel\", no longer in the project");
}

TEST_F(GeometryTree, GivesFreeNamesAndFindsNamesakesInTheirOrder) {
  // A copy's name must not grow beyond the 32 characters of the longest one. The ending ":1" needs
  // two of them, so 30 letters remain.
  const std::string longest(32, 'n'), cut(30, 'n');
  run("<create_geometry geometry_type='cuboid'/><rename_geometry new_name='" + longest +
      "'><geometry_name name='Block'/></rename_geometry>");
  ASSERT_TRUE(geometry.copyNodes({&node(longest.c_str())}));
  Ids made;
  // The target is the block and not something that contains it, so each copy goes right behind it.
  // The newest is therefore the closest: 3, 2, 1. The ids gather in `made` over the three pastes.
  for (int i = 0; i < 3; ++i) ASSERT_TRUE(geometry.pasteNodes({&node(longest.c_str())}, made));
  const auto names = [&] {
    std::string text;
    for (const auto* child : geometry.getRootNodes().front()->getChildren()) text += child->getNodeName() + ' ';
    return text;
  };
  EXPECT_EQ(names(), longest + ' ' + cut + ":3 " + cut + ":2 " + cut + ":1 ");
  // The second id is that of ":2". Its number becomes free, and the next paste takes it instead of
  // 4. As that one goes into the root, it is placed at the end.
  ASSERT_TRUE(geometry.deleteNodes({made[1]}, nullptr));
  ASSERT_TRUE(geometry.pasteNodes({geometry.getRootNodes().front()}, made));
  EXPECT_EQ(names(), longest + ' ' + cut + ":3 " + cut + ":1 " + cut + ":2 ");

  // Leaves ":1" as it is, so the children are now X, X, the unchanged one and X. The namesakes are
  // not all neighbours, which the searches below rely on.
  run("<rename_geometry new_name='X'><geometry_name name='" + cut + ":3'/><geometry_name name='" + cut +
      ":2'/><geometry_name name='" + longest + "'/></rename_geometry>");
  const auto* const root = geometry.getRootNodes().front();
  const auto children = root->getChildren();
  EXPECT_EQ(root->findChild("X", 0), children[0]);
  EXPECT_EQ(root->findChild("X", 1), children[1]);
  // The number counts namesakes and not children: the third X is the fourth child, as the one
  // between is skipped. A number past the last gives null.
  EXPECT_EQ(root->findChild("X", 2), children[3]);
  EXPECT_EQ(root->findChild("X", 3), nullptr);
  // The name count is that of the namesakes before it, so the third X has 2.
  EXPECT_EQ(children[3]->getNameCount(), 2);
}

TEST_F(GeometryTree, PutsOpeningsIntoADevice) {
  run(R"(<create_geometry geometry_type="rack"/>
         <create_geometry geometry_type="supply"><source_geometry name="Rack"/></create_geometry>
         <create_geometry geometry_type="extract"><source_geometry name="Rack"/></create_geometry>)");
  const std::string before = tree();
  run(R"(<modify_geometry property_name="sizeX0" new_value="2"><geometry_name name="Supply"/></modify_geometry>
         <modify_geometry property_name="positionZ" new_value="3"><geometry_name name="Extract"/></modify_geometry>)");
  // The rack measures what its openings span: the supply reaches 2 m along x and the extract lies
  // at a height of 3 m, which makes 2 x 1 x 3 m. Changing a child thus has to reach the parent's
  // size.
  EXPECT_EQ(tree(),
            "Root Assembly\n"
            "  Rack                 rack       2 x 1 x 3 m at (0, 0, 0)  3000 W  0.226535 m^3/s\n"
            "    RackPrimitive                   3000 W\n"
            "    Supply             supply     2 x 1 x 0 m at (0, 0, 0)  blows +z\n"
            "      SupplyPrimitive             2 x 1 x 0 m at (0, 0, 0)\n"
            "    Extract            extract    1 x 1 x 0 m at (0, 0, 3)  faces +z\n"
            "      ExtractPrimitive            1 x 1 x 0 m at (0, 0, 3)\n");
  // Two undos take back the two changes, the three further below the three objects that the first
  // script made.
  run("<undo/><undo/>");
  EXPECT_EQ(tree(), before);
  run("<undo/><undo/><undo/>");
  EXPECT_EQ(tree(), "Root Assembly\n");
}

// What came into the project with new objects goes and returns with them, as it was.
TEST_F(GeometryTree, GivesNewObjectsWhatTheyStartWith) {
  // Serials and group numbers are listed with the names. After a redo the same entries have to
  // return, as new ones of equal name would give another text.
  const auto library = [this] {
    std::ostringstream text;
    for (const AttributeRule& rule : attributeRules) {
      for (const PRJProperty* one : host.project.attributeLibrary.all(rule.type)) {
        text << one->getName() << ' ' << one->getSerial() << '\n';
      }
    }
    for (const PRJGroup* one : host.project.groups.list(GroupKind::blockCorrection)) {
      text << one->getName() << ' ' << one->groupNumber << ' ' << one->getSerial() << '\n';
    }
    return text.str();
  };
  // An object without the attribute gives an empty text, so a missing one shows as a failed
  // comparison of names.
  const auto nameOn = [this](const char* name, uint32_t type) -> std::string {
    const Interface::IProperty* const attribute = object(name).getAttribute(type);
    return attribute ? attribute->entity().getName() : "";
  };
  const std::string before = library();
  // Six objects are made by six commands, which is why six undos and redos follow in one go below.
  run(R"(<create_geometry geometry_type="die"/><create_geometry geometry_type="die"/>
         <drag_create_geometry geometry_type="thermoelectric_cooler" direction="positive_z"><source_geometry name="Root Assembly"/>
         <position x="0" y="0" z="0"/><size x="0.1" y="0.1" z="0.01"/></drag_create_geometry>
         <create_geometry geometry_type="heat_sink"/><create_geometry geometry_type="pcb"/>
         <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>)");
  EXPECT_EQ(nameOn("Die", AttributeType::material), "Silicon (Pure)");
  // The second die takes the silicon that came with the first, and no second one is added to the
  // library.
  EXPECT_EQ(object("Die:1").getAttribute(AttributeType::material), object("Die").getAttribute(AttributeType::material));
  EXPECT_EQ(nameOn("TEC", AttributeType::material), "Alumina (Typical)");
  EXPECT_EQ(nameOn("Heat Sink", AttributeType::thermal), PRJThermalP::conductingName);
  EXPECT_NE(nameOn("PCB", AttributeType::thermal), "");
  EXPECT_EQ(host.project.groups.count(GroupKind::blockCorrection), 2u);
  EXPECT_TRUE(object("Component").getGroup(GroupKind::blockCorrection));
  EXPECT_EQ(host.project.state.solutionOutOfDate, 1u);

  const std::string after = library();
  // The second round checks that entries which have come back once can also go and return again.
  for (int i = 0; i < 2; ++i) {
    run("<undo/><undo/><undo/><undo/><undo/><undo/>");
    EXPECT_EQ(library(), before);
    run("<redo/><redo/><redo/><redo/><redo/><redo/>");
    EXPECT_EQ(library(), after);
    EXPECT_EQ(nameOn("Die:1", AttributeType::material), "Silicon (Pure)");
    EXPECT_TRUE(object("Component").getGroup(GroupKind::blockCorrection));
  }
  // What something else uses by now stays.
  PRJProperty& silicon =
      *host.project.attributeLibrary.find(object("Die").getAttribute(AttributeType::material)->entity().getSerial());
  // Attached directly and not by a command, so the undos below know nothing of this use and do not
  // take it back.
  object("Root Assembly").attachAttribute(silicon);
  run("<undo/><undo/><undo/><undo/><undo/><undo/>");
  EXPECT_EQ(object("Root Assembly").getAttribute(AttributeType::material), &silicon);
  // One redo brings back only the first die. It has to take the silicon that stayed and not add
  // another.
  run("<redo/>");
  EXPECT_EQ(object("Die").getAttribute(AttributeType::material), &silicon);
}

TEST_F(GeometryTree, TakesTheStopsOfAllVariablesAlongWithAMonitorPoint) {
  constexpr uint32_t pressure = 1, temperature = 7;
  run(R"(<create_geometry geometry_type="monitor_point"/>)");
  SolverControls& solver = host.project.solver;
  // Gives -1 where the point has no stop for the variable, which differs from both values set
  // below.
  const auto stopAt = [&](uint32_t variable) {
    double value = 0;
    return solver.getVarControl(variable).getStopValue(object("Monitor Point"), value) ? value : -1;
  };
  for (const uint32_t variable : {pressure, temperature}) {
    // The value follows from the variable, 10 for the first and 70 for the second, so stops that
    // came back under the wrong variable would be noticed.
    solver.getVarControl(variable).setTerminatorFor(object("Monitor Point"), 10. * variable);
  }
  run(R"(<delete_geometry><geometry_name name="Monitor Point"/></delete_geometry>)");
  for (const uint32_t variable : {pressure, temperature}) {
    // The point's stops are kept by the solver's controls and not by the point, so deleting it has
    // to clear them for both variables.
    EXPECT_TRUE(solver.getVarControl(variable).getTerminators().empty()) << variable;
  }
  run("<undo/>");
  EXPECT_EQ(stopAt(pressure), 10);
  EXPECT_EQ(stopAt(temperature), 70);
}

}  // namespace
