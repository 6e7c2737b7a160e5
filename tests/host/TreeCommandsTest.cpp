// Copying, moving, grouping and naming nodes by script.
#include <gtest/gtest.h>

#include <sstream>

#include "attributes/PRJThermalP.h"
#include "commands/CommandManager.h"
#include "commands/CopyPasteCommands.h"
#include "commands/CreateGroupCommand.h"
#include "commands/CreateUniqueNamesGeometryCommand.h"
#include "commands/DragCreateGeometryCommand.h"
#include "commands/MoveGeometryNodeCommand.h"
#include "commands/RestructureGeometryCommands.h"
#include "host/HeadlessHost.h"
#include "host/print/SettingsText.h"
#include "host/print/TreeText.h"
#include "host/stored/ProjectText.h"
#include "support/CommittedMessages.h"
#include "support/ScriptRun.h"
#include "support/SlabStack.h"

namespace {

using zynscript::Outcome;

// The members are built in this order: the manager and the commands refer to the host, which
// therefore has to come first and go last. The log gathers the elements that the command manager
// reports, so its text is a script that can be run again.
struct TreeCommands : testing::Test {
  HeadlessHost host;
  HostGeometryManager& geometry = host.getGuiGeometryNodeInterfaceManager();
  zyncmd::CommandManager commands{host};
  std::string log;

  TreeCommands() {
    commands.setLog([this](const zynscript::XMLNode& element) { log += zynscript::writeXML(element); });
  }
  // A fatal assertion leaves only this function, so the calling test goes on after a failed
  // script.
  void run(std::string_view elements) {
    const ScriptRun result(commands, elements);
    ASSERT_EQ(result.last, Outcome::done) << result.reason;
  }
  // The names, each container with its content in brackets.
  std::string names() { return namesBelow(*geometry.getRootNodes().front()); }
  // The name of the given node itself is left out. A container without content has no brackets and
  // looks like any other node: "Assembly(Block Source) Assembly:1" has two children at the top,
  // the second one empty or no container.
  static std::string namesBelow(const zynguinodes::GuiNode& node) {
    std::string text;
    for (const auto* child : node.getChildren()) {
      const std::string inside = namesBelow(*child);
      text += (text.empty() ? "" : " ") + child->getNodeName() + (inside.empty() ? "" : '(' + inside + ')');
    }
    return text;
  }
  // Groups are printed too, so two equal texts mean that neither the nodes nor the groups differ
  // in what is printed.
  std::string tree() {
    std::ostringstream text;
    printTree(text, host.project);
    printGroups(text, host.project);
    return text.str();
  }
  // Takes the first node of that name, and there has to be one.
  zyncoreinterface::GuiInterface& node(const char* name) { return *geometry.findByName(name).front(); }
  PRJTransfObj& object(const char* name) { return *node(name).asGeometry()->getPrjTransfObj(); }
};

// Gives "Assembly(Block Source Region) Assembly:1": the second assembly gets a number, and the
// other three go into the first, which they name as their source.
constexpr std::string_view boards = R"(
  <create_geometry geometry_type="assembly"/><create_geometry geometry_type="assembly"/>
  <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>
  <create_geometry geometry_type="source"><source_geometry name="Assembly"/></create_geometry>
  <create_geometry geometry_type="region"><source_geometry name="Assembly"/></create_geometry>)";

// The undo loop runs until nothing is left, and the recorded log then has to build the same tree
// from there.
TEST_F(TreeCommands, AreUndoneToTheStartAndRepeatedByTheirLog) {
  run(R"(<create_geometry geometry_type="assembly"/>
         <create_geometry geometry_type="cuboid"/>
         <copy_geometry><geometry_name name="Block"/></copy_geometry>
         <paste_geometry><geometry_name name="Assembly"/></paste_geometry>
         <move_geometry_node row="1"><geometry_name name="Assembly"/><new_parent name="Root Assembly"/></move_geometry_node>
         <create_group group_type="hot_aisle" group_name="Row A"/>
         <create_group group_type="hot_aisle" group_name="Row A"/>)");
  const std::string after = tree();
  // The move to row 1 puts the assembly behind the block that was made after it. The second group
  // of the same name and type adds no second line.
  EXPECT_EQ(after,
            "Root Assembly\n"
            "  Block                cuboid     0.1 x 0.1 x 0.1 m at (0, 0, 0)\n"
            "  Assembly             assembly   0.1 x 0.1 x 0.1 m at (0, 0, 0)\n"
            "    Block              cuboid     0.1 x 0.1 x 0.1 m at (0, 0, 0)\n"
            "Groups\n"
            "  Row A  hot_aisle\n");
  // A copy is needed, because running the script appends to the log while the script is still
  // being read.
  const std::string script = log;
  while (commands.undo()) {
  }
  // The group stays: making one is not taken back by undo. Repeating the log then asks for it
  // again without adding another.
  EXPECT_EQ(tree(), "Root Assembly\nGroups\n  Row A  hot_aisle\n");
  run(script);
  EXPECT_EQ(tree(), after);
}

TEST_F(TreeCommands, MoveNodesAndBringThemBackToTheirRows) {
  run(boards);
  const std::string before = "Assembly(Block Source Region) Assembly:1";
  ASSERT_EQ(names(), before);
  // The moved nodes are taken out before the row is counted. With row 1, "Region" and "Block"
  // leave "Source" alone in row 0 and follow it in the order in which they were named. A row
  // beyond the end, such as 99, means the end. "Block" named together with its own "Assembly"
  // stays inside it and does not become a neighbour.
  const struct {
    const char *element, *after;
  } cases[] = {
      {R"(<promote_geometry><geometry_name name="Source"/></promote_geometry>)",
       "Assembly(Block Region) Source Assembly:1"},
      {R"(<demote_geometry><geometry_name name="Assembly:1"/></demote_geometry>)",
       "Assembly(Block Source Region Assembly:1)"},
      {R"(<move_geometry_node><geometry_name name="Region"/><geometry_name name="Block"/><new_parent name="Assembly:1"/>
          </move_geometry_node>)",
       "Assembly(Source) Assembly:1(Region Block)"},
      {R"(<move_geometry_node row="1"><geometry_name name="Region"/><geometry_name name="Block"/>
          <new_parent name="Assembly"/></move_geometry_node>)",
       "Assembly(Source Region Block) Assembly:1"},
      {R"(<move_geometry_node row="0"><geometry_name name="Block"/><geometry_name name="Assembly"/>
          <new_parent name="Assembly:1"/></move_geometry_node>)",
       "Assembly:1(Assembly(Block Source Region))"},
      {R"(<move_geometry_node row="99"><geometry_name name="Block"/><new_parent name="Assembly"/></move_geometry_node>)",
       "Assembly(Source Region Block) Assembly:1"},
  };
  for (const auto& [element, after] : cases) {
    run(element);
    // The second pass undoes a move that was redone, which has to find the old rows as well as the
    // first undo did.
    for (int i = 0; i < 2; ++i) {
      EXPECT_EQ(names(), after) << element;
      EXPECT_TRUE(commands.undo());
      EXPECT_EQ(names(), before) << element;
      EXPECT_TRUE(commands.redo());
    }
    // The passes end with a redo, so one more undo brings back the start that the next case counts
    // on.
    EXPECT_TRUE(commands.undo());
  }

  // The address is kept to show that moving and undoing leave the same node object in place, so
  // pointers held elsewhere stay usable.
  const auto* const source = &node("Source");
  geometry.select({&node("Source")});
  run(cases[0].element);
  // Both moves are undone by the script itself. Afterwards the selection still has to be the node
  // that was selected before them.
  run(R"(<move_geometry_node><geometry_name name="Block"/><new_parent name="Root Assembly"/></move_geometry_node>
         <undo/><undo/>)");
  EXPECT_EQ(names(), before);
  EXPECT_EQ(geometry.getSelection(), zyncoreinterface::Nodes{&node("Source")});
  EXPECT_EQ(source, &node("Source"));
}

// The component stands inside the board, so moving the board already takes it along. Moving it
// again on its own would lift it out and give "Assembly(PCB Component)".
TEST_F(TreeCommands, MoveTheContentOfWhatIsNamedWithIt) {
  run(R"(<create_geometry geometry_type="assembly"/><create_geometry geometry_type="pcb"/>
         <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>
         <move_geometry_node><geometry_name name="PCB"/><geometry_name name="Component"/><new_parent name="Assembly"/>
         </move_geometry_node>)");
  EXPECT_EQ(names(), "Assembly(PCB(Component))");
}

// A position counts from what contains the geometry, and stays.
TEST_F(TreeCommands, SayWhatStandsElsewhereInAnotherContainer) {
  run(boards);
  // Shifting the first assembly by 0.5 makes the two containers differ, since otherwise a change
  // of container would leave everything at the same place.
  run(R"(<modify_geometry property_name="positionX" new_value="0.5"><geometry_name name="Assembly"/></modify_geometry>)");
  // The reason can also hold a note when the command succeeded, so it is compared as a whole, and
  // empty text means that nothing was said.
  const auto notesOf = [this](const std::string& elements) { return ScriptRun(commands, elements).reason; };
  const std::string paste = R"(<paste_geometry><geometry_name name="Assembly:1"/></paste_geometry>)",
                    elsewhere = " stands elsewhere now: its position counts from \"Assembly:1\"";
  EXPECT_EQ(notesOf(R"(<move_geometry_node><geometry_name name="Source"/><new_parent name="Assembly:1"/>
                       </move_geometry_node>)"),
            "\"Source\"" + elsewhere);
  // The position inside the container is still 0, so the source that stood at 0.5 in the first
  // assembly is now at 0 in the second.
  EXPECT_EQ(object("Source").getGlobalOrigin(), Vector3D());
  EXPECT_EQ(notesOf("<undo/>"), "");
  // A pasted copy brings no note, even though it stands elsewhere than its original. The cut node
  // below does, because there the node itself has changed place.
  EXPECT_EQ(notesOf(R"(<copy_geometry><geometry_name name="Block"/></copy_geometry>)" + paste), "");
  EXPECT_EQ(notesOf(R"(<cut_geometry><geometry_name name="Region"/></cut_geometry>)" + paste),
            "\"Region\"" + elsewhere);
}

TEST_F(TreeCommands, RefuseWhatCannotBeDoneAndSayWhy) {
  run(boards);
  // The component is set to a solid one inside a board for the later case in which it is taken
  // apart: its pieces would have to stand in "PCB", which refuses them.
  run(R"(<create_geometry geometry_type="pcb"><source_geometry name="Root Assembly"/></create_geometry>
         <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>
         <modify_geometry property_name="modelingOption" new_value="solidComponent">
         <geometry_name name="Component"/></modify_geometry>)");
  // `reason` is a part of the expected text, and an empty one fits any text. `message` is the
  // number of the one message expected, and 0, also the default, means that none may be sent.
  const struct {
    const char *element, *reason;
    Outcome outcome;
    int message = 0;
  } cases[] = {
      {R"(<move_geometry_node><geometry_name name="Assembly"/><new_parent name="Assembly"/></move_geometry_node>)",
       "\"Assembly\" cannot stand in \"Assembly\"", Outcome::failed, 108},
      {R"(<move_geometry_node><geometry_name name="Source"/><new_parent name="Block"/></move_geometry_node>)", "",
       Outcome::failed, 109},
      {R"(<move_geometry_node><geometry_name name="Sauce"/><new_parent name="Assembly"/></move_geometry_node>)",
       "no geometry is named \"Sauce\"", Outcome::nothingToActOn},
      {R"(<move_geometry_node><geometry_name name="Source"/></move_geometry_node>)", "no new parent", Outcome::failed},
      {R"(<move_geometry_node row="two"><geometry_name name="Source"/><new_parent name="Assembly"/></move_geometry_node>)",
       "there is no row \"two\"", Outcome::incompleteElement},
      {R"(<promote_geometry><geometry_name name="Assembly"/></promote_geometry>)", "at the top", Outcome::failed},
      {R"(<promote_geometry/>)", "no element \"geometry_name\"", Outcome::incompleteElement},
      {R"(<demote_geometry><geometry_name name="Source"/></demote_geometry>)", "nothing before \"Source\"",
       Outcome::failed},
      {R"(<decompose_geometry><geometry_name name="Block"/></decompose_geometry>)", "cannot be taken apart",
       Outcome::failed},
      {R"(<decompose_geometry><geometry_name name="Component"/></decompose_geometry>)", "\"PCB\" cannot contain",
       Outcome::failed},
      {R"(<copy_geometry><geometry_name name="Blok"/></copy_geometry>)", "Blok", Outcome::nothingToActOn},
      {R"(<copy_geometry><geometry_name name="Root Assembly"/></copy_geometry>)", "cannot be copied", Outcome::failed},
      {R"(<paste_geometry/>)", "nothing was copied", Outcome::failed, 106},
      {R"(<create_group group_type="warm_aisle" group_name="A"/>)", "cannot be \"warm_aisle\", only hot_aisle",
       Outcome::unknownWords, 102},
      {R"(<create_group group_type="hot_aisle" group_name=""/>)", "needs a name", Outcome::failed},
      {R"(<drag_create_geometry geometry_type="cuboid" direction="positive_x"><source_geometry name="Block"/>
          <position x="1" y="1" z="1"/></drag_create_geometry>)",
       "no element \"size\"", Outcome::incompleteElement},
      {R"(<drag_create_geometry geometry_type="cuboid" direction="positive_x"><source_geometry name="Block"/>
          <position x="1" y="1" z="1"/><size x="1" y="0" z="1"/></drag_create_geometry>)",
       "sizes have to be above 0", Outcome::failed, 7},
  };
  const std::string before = tree();
  // The preparation has been logged, so the log is emptied here. That it is still empty at the end
  // shows that refused commands are not recorded.
  log.clear();
  for (const auto& [element, reason, outcome, message] : cases) {
    // Made anew for each case and before the script runs, so that messages of one case are not
    // counted in the next.
    const CommittedMessages messages;
    const ScriptRun result(commands, element);
    EXPECT_EQ(result.last, outcome) << element;
    EXPECT_NE(result.reason.find(reason), std::string::npos) << element << '\n' << result.reason;
    // The tree has to be unchanged after each refusal, which also lets all cases share one
    // preparation.
    EXPECT_EQ(tree(), before) << element;
    EXPECT_EQ(messages.all.size(), message == 0 ? 0 : 1) << element;
    for (const auto& sent : messages.all) EXPECT_EQ(sent.errorCode, messenger::getErrorNumber(15000, message));
  }
  EXPECT_EQ(log, "");
}

TEST_F(TreeCommands, MakeGeometryWhereItWasDrawn) {
  run(R"(<create_geometry geometry_type="assembly"/>)");
  // The turned container makes the difference visible between coordinates of the whole model and
  // those of the container.
  object("Assembly").rotateAboutAxis('z', 90);
  // Of the two positions the last one counts. It is meant in the whole model, so in spite of the
  // turned assembly the box starts at (1, 2, 3), and with its size ends at (1.1, 2.2, 3.3).
  run(R"(<drag_create_geometry geometry_type="cuboid" direction="positive_x"><source_geometry name="Assembly"/>
         <position x="9" y="9" z="9"/><position x="1" y="2" z="3"/><size x="0.1" y="0.2" z="0.3"/>
         </drag_create_geometry>)");
  const ZYNDoubleBox box = object("Block").computeGlobalExtentBox();
  EXPECT_TRUE(box.equals(ZYNDoubleBox(1, 1.1, 2, 2.2, 3, 3.3))) << box;
  run("<undo/><redo/><undo/><redo/>");
  EXPECT_TRUE(object("Block").computeGlobalExtentBox().equals(box));
  // A size of 0 is accepted here along y, the direction of the opening, while the cuboid among the
  // refused cases has to have all sizes above 0. The result is flat: x from 1 to 1.5, y at 2, z
  // from 3 to 3.25.
  run(R"(<create_geometry geometry_type="rack"><source_geometry name="Root Assembly"/></create_geometry>
         <drag_create_geometry geometry_type="supply" direction="negative_y"><source_geometry name="Rack"/>
         <position x="1" y="2" z="3"/><size x="0.5" y="0" z="0.25"/></drag_create_geometry>)");
  const ZYNDoubleBox opening = object("Supply").computeGlobalExtentBox();
  EXPECT_TRUE(opening.equals(ZYNDoubleBox(1, 1.5, 2, 2, 3, 3.25, true, 2))) << opening;
  run("<undo/><undo/>");
  // From here the log holds just what the command made in code adds.
  log.clear();
  geometry.select({&node("Assembly"), &node("Block")});
  // This command is given no source geometry and goes by the selection. The new block lands beside
  // the selected one in the assembly.
  commands.registerCommand(std::make_unique<zyncmd::DragCreateGeometryCommand>(3, Vector3D{1, 1, 1}, Vector3D{1, 1, 1},
                                                                               zyncmd::PrincipalDirections::positiveX));
  EXPECT_EQ(names(), "Assembly(Block Block:1)");
  // The text is put together before the script starts, so what the run adds to the log does not
  // disturb it. The same names come back only if the command was written to the log in full.
  run("<undo/>" + log);
  EXPECT_EQ(names(), "Assembly(Block Block:1)");
}

// An application whose project has a part from the beginning.
struct PartApplication final : zyninterface::GuiInterfaceManager {
  // The managers are members declared further down and refer to the project, so the order of those
  // declarations matters: the stack joins the project before the nodes and managers are built over
  // it, and is thus there from their beginning.
  HostGeometryManager& getGuiGeometryNodeInterfaceManager() override { return geometry; }
  HostAttributeManager& getGuiAttributeInterfaceManager() override { return attributes; }

  std::string tree() {
    std::ostringstream text;
    printTree(text, project);
    return text.str();
  }

  // Static, because it is called while the members are still being initialized.
  static std::unique_ptr<SlabStack> makeStack() {
    auto stack = std::make_unique<SlabStack>();
    stack->setName("Stack");
    return stack;
  }

  Project project{Project::Roots::standard};
  // The project owns the stack, and the reference gives the test direct access to it.
  SlabStack& part = *project.geometricModel.getRootAssembly()->addChild(makeStack());
  HostResolver resolver{project};
  HostNodes nodes{project, resolver};
  HostGeometryManager geometry{project, nodes};
  HostAttributeManager attributes{project, resolver};
};

// Taking the stack apart replaces it by an assembly of the same name with the slabs in it. Undo
// has to bring back the part with its attributes, and redo the same assembly.
TEST(DecomposeGeometry, TakesAPartApartAndPutsItTogetherAgain) {
  PartApplication application;
  zyncmd::CommandManager commands(application);
  ThermalAttributeRecord record;
  initThermalRecord(record, "Power").totalPower = 8;
  // The power belongs to the stack as a whole, so taking it apart has to hand it on to the slabs.
  application.part.attachAttribute(*application.project.attributeLibrary.add(std::make_unique<PRJThermalP>(record)));
  // The block behind the stack shows whether the assembly takes the stack's row and is not
  // appended at the end.
  EXPECT_EQ(ScriptRun(commands, "<create_geometry geometry_type='cuboid'/>").last, Outcome::done);

  const std::string together = application.tree();
  const std::size_t attributes = application.attributes.getRootNodes().size();
  const ScriptRun taking(commands, "<decompose_geometry><geometry_name name='Stack'/></decompose_geometry>");
  ASSERT_EQ(taking.last, Outcome::done) << taking.reason;
  const std::string apart = application.tree();
  EXPECT_EQ(TreeCommands::namesBelow(*application.geometry.getRootNodes().front()), "Stack(Slab Slab) Block");
  // The pieces get attributes of their own, which is why undo below also has to bring the number
  // of attributes back.
  EXPECT_GT(application.attributes.getRootNodes().size(), attributes);
  // Redo has to give the assembly the same id again, since later commands may find the node by it.
  const auto id = application.geometry.findByName("Stack").front()->getId();
  for (int i = 0; i < 2; ++i) {
    // Undone by script, so that a failure comes with its reason.
    const ScriptRun back(commands, "<undo/>");
    ASSERT_EQ(back.last, Outcome::done) << back.reason;
    EXPECT_EQ(application.tree(), together);
    EXPECT_EQ(application.attributes.getRootNodes().size(), attributes);
    // After undo the part is whole again and still gives its last slab 6 of the total power of 8.
    EXPECT_EQ(application.part.children().back()->getAttribute(AttributeType::thermal)->getPower(), 6);
    ASSERT_TRUE(commands.redo());
    EXPECT_EQ(application.tree(), apart);
    EXPECT_EQ(application.geometry.findByName("Stack").front()->getId(), id);
  }
}

// The cases build on each other: each ends with its command redone, and the last one uses the
// block that the grid case made.
TEST_F(TreeCommands, AreUndoneToTheLastSetting) {
  const struct {
    const char *before, *command;
  } cases[] = {
      {R"(<create_geometry geometry_type="fixed_flow"/><rename_geometry new_name="Flow:1">
          <geometry_name name="Fixed Flow"/></rename_geometry>)",
       R"(<create_unique_names_geometry><geometry_name name="Flow:1"/></create_unique_names_geometry>)"},
      {R"(<create_geometry geometry_type="perforated_plate"/>)",
       R"(<graphical_modify_geometry><geometry_name name="Perforated Plate"/><scale x="1" y="1" z="3"/>
          <translation x="0" y="0" z="0"/></graphical_modify_geometry>)"},
      {R"(<create_geometry geometry_type="rack"/>
          <create_geometry geometry_type="supply"><source_geometry name="Rack"/></create_geometry>)",
       R"(<resize_by_delta_geometry><geometry_name name="Supply"/><size_delta x="0" y="0" z="0.5"/>
          <translation x="0" y="0" z="0"/></resize_by_delta_geometry>)"},
      {"", R"(<drag_create_geometry geometry_type="enclosure" direction="positive_x">
              <source_geometry name="Root Assembly"/><position x="0" y="0" z="0"/><size x="2" y="3" z="4"/>
              </drag_create_geometry>)"},
      {R"(<create_geometry geometry_type="cuboid"/>)", R"(<inflate_grid><geometry_name name="Block"/></inflate_grid>)"},
      {R"(<create_geometry geometry_type="network"/>)",
       R"(<hide_geometry><geometry_name name="Root Assembly"/><geometry_name name="Compact Component"/>
          </hide_geometry>)"},
      {R"(<create_geometry geometry_type="hole"><source_geometry name="Block"/></create_geometry>)",
       R"(<modify_geometry property_name="collapseTo" new_value="highFace"><geometry_name name="Block"/>
          </modify_geometry>)"}};
  // The printed tree shows a part of the settings, so the whole stored project is compared along
  // with it.
  const auto stored = [this] { return zynscript::writeXML(writeProject({}, host.project)) + tree(); };
  for (const auto& [preparation, command] : cases) {
    SCOPED_TRACE(command);
    run(preparation);
    const std::string before = stored();
    run(command);
    const std::string after = stored();
    // Without a visible change the comparisons after undo and redo would hold for a command that
    // does nothing.
    EXPECT_NE(after, before);
    EXPECT_TRUE(commands.undo());
    EXPECT_EQ(stored(), before);
    EXPECT_TRUE(commands.redo());
    EXPECT_EQ(stored(), after);
  }
}

TEST_F(TreeCommands, GiveNamesThatTellNodesApart) {
  // 32 characters are the limit tested here. To make room for ":1" the second name loses two
  // characters at its front and is again 32 long.
  const std::string longest(32, 'n');
  // A number at the end is dropped and a new one given where the rest is taken. "Rack:7" becomes
  // "Rack", which is taken, and so "Rack:1". "Rack:1:3" loses only its last number, finds "Rack:1"
  // taken and becomes "Rack:1:1". "Block:x" does not end in a number and stays.
  const std::vector<std::pair<std::vector<std::string>, std::string>> cases = {
      {{"Block", "Block:3", "Fan", "Block:x", "Block"}, "Block Block:1 Fan Block:x Block:2"},
      {{"A:1", "A:1", "A:1"}, "A A:1 A:2"},
      {{"Rack", "Rack:7", "Rack:1:3"}, "Rack Rack:1 Rack:1:1"},
      {{"Pump:4"}, "Pump"},
      {{longest, longest}, longest + ' ' + longest.substr(2) + ":1"},
  };
  for (const auto& [given, expected] : cases) {
    std::string before;
    for (const std::string& name : given) {
      // With the root selected, the new source goes to its end, where the next lines pick it up as
      // the last child.
      geometry.select({geometry.getRootNodes().front()});
      run("<create_geometry geometry_type='source'/>");
      const auto* const made = geometry.getRootNodes().front()->getChildren().back();
      zyncoreinterface::SelectionDependantState state;
      const zyncoreinterface::Nodes last{geometry.getGuiNodeInterface(made->getId())};
      geometry.getSelectionDependantState(last, state);
      // The name is set through the data set and not by a command, so several nodes can have the
      // same one and undo does not know of it.
      dynamic_cast<zyndata::LocationDataSet&>(*state.getDataSet()).name.setValue(name);
      zyncoreinterface::KeptData ignored;
      geometry.setData(last, *state.getDataSet(), ignored);
      before += (before.empty() ? "" : " ") + name;
    }
    const auto children = geometry.getRootNodes().front()->getChildren();
    zyncoreinterface::Nodes all;
    // The nodes are selected from last to first. The expected names count from the top, so
    // numbering has to follow the tree and not the order of selection.
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
      all.push_back(geometry.getGuiNodeInterface((*child)->getId()));
    }
    geometry.select(all);
    commands.registerCommand(std::make_unique<zyncmd::CreateUniqueNamesGeometryCommand>());
    EXPECT_EQ(names(), expected);
    EXPECT_TRUE(commands.undo());
    EXPECT_EQ(names(), before);
    EXPECT_TRUE(commands.redo());
    EXPECT_EQ(names(), expected);
    // The ids are gathered before anything is deleted, while the nodes can still be asked.
    zyncoreinterface::Ids ids;
    for (const auto* node : all) ids.push_back(node->getId());
    ASSERT_TRUE(geometry.deleteNodes(ids, nullptr));
    // The nodes were deleted past the command manager, so its commands no longer fit the tree and
    // are dropped before the next case.
    commands.dropCommands();
  }
}

}  // namespace
