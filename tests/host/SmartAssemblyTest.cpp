// Smart assemblies in scripts: copies with attributes of their own, and every step back.
#include <gmock/gmock.h>

#include "EveryObject.h"
#include "StoredProjects.h"
#include "commands/MoveGeometryNodeCommand.h"
#include "datasets/LocationDataSet.h"
#include "grid/PRJGrid.h"
#include "host/HostSolution.h"
#include "host/print/GridText.h"
#include "host/stored/ProjectText.h"
#include "model/Uses.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/ObjectFactory.h"
#include "project/operations/ObjectTree.h"
#include "smartparts/electronics/SmartAssembly.h"

namespace {

using testing::ElementsAre;

// Tests smart assemblies mostly by comparing whole stored texts: one from before a step, one from
// after it, and those that undo and redo bring back. The fixture supplies an assembly with a
// heated block and a pasted copy. Where text is not enough, tests look at the powers under the
// root, or at the addresses of attributes, to tell an attribute from another of the same name. Two
// helpers walk the project for attributes out of reach and for names given twice.
std::string storedText(HeadlessHost& host) { return zynscript::writeXML(writeProject({}, host.project)); }

// The whole path is needed, because the block in the first assembly has the same name.
const std::string blockOfCopy =
    R"(<geometry_name><node name="Root Assembly"><node name="Smart Assembly:1"><node name="Block"/></node></node>
       </geometry_name>)";

// A heated block in a smart assembly, and a copy of both.
struct SmartAssemblies : UserDirectory, testing::Test {
  // The heat is attached before the assembly is copied, so the copy starts with 5 W of its own.
  // The script refers to the attribute by its id "heat"; later scripts know it by its name,
  // "Thermal".
  SmartAssemblies() {
    run(R"(<create_geometry geometry_type="smart_assembly"/>
           <create_geometry geometry_type="cuboid"><source_geometry name="Smart Assembly"/></create_geometry>
           <create_attribute attribute_type="thermal" id="heat"/>
           <modify_attribute property_name="totalPower" new_value="5"><attribute_name name="heat"/></modify_attribute>
           <modify_geometry_attachment><geometry_name name="Block"/><attribute_name name="heat"/>
           </modify_geometry_attachment>
           <copy_geometry><geometry_name name="Smart Assembly"/></copy_geometry>
           <paste_geometry><geometry_name name="Root Assembly"/></paste_geometry>)");
  }
  // An empty answer means that the script went through; otherwise the failed elements are printed
  // with it.
  void run(const std::string& elements) { EXPECT_EQ(program.run(elements), "") << elements; }
  std::string text() { return storedText(program.host.open()); }
  // Of what stands under the root.
  std::vector<double> powers() {
    std::vector<double> powers;
    for (const auto& object : program.project().geometricModel.getRootAssembly()->userChildren()) {
      // The new element is itself the place for the answer. If nothing is written to it, it stays
      // 0, so the list has one number for each child and can be compared by position.
      object->getTotalPower(powers.emplace_back(0));
    }
    return powers;
  }

  Program program;
};

TEST_F(SmartAssemblies, AndTheirCopiesAreChangedApart) {
  // The name finds the attribute of the first assembly, whose power becomes 7, while the copy
  // stays at 5.
  run(R"(<modify_attribute property_name="totalPower" new_value="7"><attribute_name name="Thermal"/></modify_attribute>)");
  EXPECT_THAT(powers(), ElementsAre(7, 5));
  // Both blocks show the name "Thermal", though the powers have just proved that two attributes
  // stand behind it.
  for (auto* const node : program.host.getGuiGeometryNodeInterfaceManager().findByName("Block")) {
    const auto sheet = node->asGeometry()->getGeometryDataSet(false);
    bool isAttached;
    EXPECT_EQ(dynamic_cast<zyndata::LocationDataSet&>(*sheet).getAttachmentDataSet().thermal.getChosenName(isAttached),
              "Thermal");
  }
}

TEST_F(SmartAssemblies, ComeBackFromEveryStep) {
  const std::string copy = R"(<geometry_name name="Smart Assembly:1"/>)";
  // count is the number of commands in steps, and so of undos that lead back. The powers are those
  // after the steps: without its block the copy still stands, with 0 W, hence {5, 0}; without the
  // copy itself only {5} is left.
  const struct {
    std::string steps;
    int count;
    std::vector<double> powers;
  } cases[] = {
      {"<delete_geometry>" + blockOfCopy + "</delete_geometry>", 1, {5, 0}},
      {"<delete_geometry>" + copy + "</delete_geometry>", 1, {5}},
      {"<decompose_geometry>" + copy + "</decompose_geometry>", 1, {5, 5}},
      // What leaves an assembly keeps its heat, also when that goes.
      {"<promote_geometry>" + blockOfCopy + "</promote_geometry><delete_geometry>" + copy + "</delete_geometry>",
       2,
       {5, 5}},
      {R"(<modify_geometry property_name="thermalAttachment" new_value="noAttachment">)" + blockOfCopy +
           "</modify_geometry>",
       1,
       {5, 0}},
  };
  // Taken once for all cases, so each of them has to leave the project exactly as it found it.
  const std::string before = text();
  for (const auto& [steps, count, expected] : cases) {
    run(steps);
    const std::string after = text();
    EXPECT_EQ(powers(), expected) << steps;
    // The second turn undoes what was redone, which fails if a redo has lost something that the
    // next undo needs.
    for (int turn = 0; turn < 2; ++turn) {
      for (int i = 0; i < count; ++i) EXPECT_TRUE(program.commands.undo());
      EXPECT_EQ(text(), before) << steps;
      for (int i = 0; i < count; ++i) EXPECT_TRUE(program.commands.redo());
      EXPECT_EQ(text(), after) << steps;
    }
    // The turns end with a redo, so the next case needs one more way back.
    for (int i = 0; i < count; ++i) EXPECT_TRUE(program.commands.undo());
  }
}

// What an object uses is in the library or in an assembly around it, and so is what that uses.
void expectAllWithinReach(Project& project) {
  // For each object, looks up by identity and type what its attachment holders use, and expects to
  // find that very attribute.
  for (PRJTransfObj* const object : objectsOf(project)) {
    const FindAttribute find = AttributeAssignment(project).references(object);
    std::vector<PRJEntity*> users = attachmentHoldersOf(*object);
    // Goes by index because the list grows on the way, and push_back may move its elements.
    // Nothing notes what was visited: an attribute reached twice is checked twice, and uses in a
    // circle would never end.
    for (std::size_t i = 0; i < users.size(); ++i) {
      for (PRJEntity* const used : usesOf(*users[i])) {
        auto* const attribute = dynamic_cast<PRJProperty*>(used);
        // What is no attribute, or one that no list holds, cannot be looked up and is passed over.
        if (!attribute || !AttributeList::isListed(*attribute)) continue;
        EXPECT_EQ(find(attribute->getIdentity(), attribute->getTypeCode()), attribute)
            << object->getName() << ' ' << attribute->getName();
        // An attribute can use others, as a source uses its transient, so it becomes a user
        // itself.
        users.push_back(attribute);
      }
    }
  }
}

// Puts the names of all types into one list, so two attributes of different types may not share a
// name either.
void expectNamesOnce(const Project& project) {
  std::vector<std::string> names;
  for (const AttributeRule& rule : attributeRules) {
    for (const PRJProperty* const attribute : project.attributeLibrary.all(rule.type)) {
      names.emplace_back(attribute->getName());
    }
  }
  // Sorting brings equal names together, where adjacent_find sees them.
  std::ranges::sort(names);
  const auto again = std::ranges::adjacent_find(names);
  // The name is read only when the check fails, and then there is one; at the end of the list
  // nothing is dereferenced.
  EXPECT_TRUE(again == names.end()) << *again;
}

// Of every type, all that can stand in a copied assembly goes out of it.
TEST_F(SmartAssemblies, GiveWhatLeavesThemAttributesOfTheLibrary) {
  // Makes a chain: the source object uses "warm", and that uses "pulse". When the object leaves
  // its assembly, both attributes have to be found from its new place.
  run(R"(<create_geometry geometry_type="source"><source_geometry name="Smart Assembly"/></create_geometry>
         <create_attribute attribute_type="transient" id="pulse"/>
         <create_attribute attribute_type="source" id="warm"/>
         <modify_attribute property_name="activate" group_name="temperature" new_value="true">
           <attribute_name name="warm"/></modify_attribute>
         <modify_attribute property_name="transientAttribute" group_name="temperature" new_value="pulse">
           <attribute_name name="warm"/></modify_attribute>
         <modify_geometry_attachment><geometry_name name="Source"/><attribute_name name="warm"/>
         </modify_geometry_attachment>)");
  makeEveryObject(program.project(), *program.find("Smart Assembly"),
                  [&](PRJTransfObj& made) { ObjectFactory(program.project()).furnish(made, *made.getParent()); });
  // The new assembly is at first "Smart Assembly:2". It is renamed before the paste, so that the
  // pasted copy can get that name, under which contentOf looks for it.
  run(R"(<copy_geometry><geometry_name><node name="Root Assembly"><node name="Smart Assembly"/></node></geometry_name>
         </copy_geometry>
         <create_geometry geometry_type="smart_assembly"/>
         <rename_geometry new_name="Outside"><geometry_name name="Smart Assembly:2"/></rename_geometry>
         <paste_geometry><geometry_name name="Root Assembly"/></paste_geometry>)");
  auto& geometry = program.host.getGuiGeometryNodeInterfaceManager();
  // Looks the nodes up at each call, since undo and redo run between one way and the next. At
  // least one node must have the name.
  const auto contentOf = [&](const char* name) {
    zyncoreinterface::Nodes content;
    for (auto* const node : geometry.findByName(name).front()->getChildren()) {
      content.push_back(dynamic_cast<zyncoreinterface::GuiInterface*>(node));
    }
    return content;
  };
  const std::string before = text();
  // Kept through both ways, so undo and redo must leave this node in place.
  auto* const outside = geometry.findByName("Outside").front();
  // One way hands a command directly to the manager, the other copies nodes and pastes them by
  // script. Each has to count as a single step, because one undo is expected to bring back the
  // text from before.
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"move",
       [&] {
         program.commands.registerCommand(std::make_unique<zyncmd::MoveGeometryNodeCommand>(
             *outside->asGeometry(), contentOf("Smart Assembly:2"), -1));
       }},
      {"paste", [&] {
         // On failure this leaves only the lambda, and the checks after it still run.
         ASSERT_TRUE(geometry.copyNodes(contentOf("Smart Assembly:2")));
         run(R"(<paste_geometry><geometry_name name="Outside"/></paste_geometry>)");
       }}};
  for (const auto& [name, leave] : ways) {
    SCOPED_TRACE(name);
    leave();
    // In an empty assembly the checks below would have nothing to find wrong.
    EXPECT_GT(objectOf(*outside).asComposite()->userChildren().size(), 30u);
    expectAllWithinReach(program.project());
    expectNamesOnce(program.project());
    const std::string after = text();
    for (int turn = 0; turn < 2; ++turn) {
      EXPECT_TRUE(program.commands.undo());
      EXPECT_EQ(text(), before);
      EXPECT_TRUE(program.commands.redo());
      EXPECT_EQ(text(), after);
    }
    // Takes the content back in, so that the second way starts where the first did.
    EXPECT_TRUE(program.commands.undo());
  }
}

TEST_F(SmartAssemblies, TakeBackWhatHasLeftThemUnderWhateverSerials) {
  const AttributeList& library = program.project().attributeLibrary.list(AttributeType::thermal);
  const auto& assembly = dynamic_cast<SmartAssembly&>(*program.find("Smart Assembly:1"));
  // Held by reference across promoting, undo and redo, so these have to move the object itself and
  // not put another in its place.
  const PRJTransfObj& block = *assembly.userChildren().front();
  // The address of the attribute that the block uses inside the copy, which undo has to attach
  // again, not one like it.
  const Interface::IProperty* const own = block.getAttribute(AttributeType::thermal);
  const std::size_t count = library.size();
  run("<promote_geometry>" + blockOfCopy + "</promote_geometry>");
  // With new serials in the library and in the assembly, undo cannot find the attributes by
  // serials noted when the step was made.
  for (PRJProperty* const attribute : library.all()) attribute->makeNewSerial();
  for (PRJProperty* const attribute : assembly.getAttributes()) attribute->makeNewSerial();
  EXPECT_TRUE(program.commands.undo());
  EXPECT_EQ(block.getAttribute(AttributeType::thermal), own);
  // The attribute that the library got for the promoted block is gone again, and after the redo
  // there is one more than before.
  EXPECT_EQ(library.size(), count);
  EXPECT_TRUE(program.commands.redo());
  EXPECT_EQ(library.size(), count + 1);
}

TEST_F(SmartAssemblies, GiveBackTheHeatOfWhatOthersHaveTakenOut) {
  run(R"(<modify_geometry property_name="thermalAttachment" new_value="noAttachment">)" + blockOfCopy +
      "</modify_geometry>");
  PRJAssembly& root = *program.project().geometricModel.getRootAssembly();
  // The second child of the root is the pasted copy.
  const PRJTransfObj& block = *root.userChildren()[1]->asComposite()->userChildren().front();
  // Moves the block past the command manager, so the undo below belongs to the change of the
  // attachment and meets the block in a place it did not have then.
  EXPECT_EQ(ObjectTree(program.project()).reparentObject(block.getSerial(), root.getSerial(), 3, true), 1);
  EXPECT_TRUE(program.commands.undo());
  // First assembly, emptied copy, moved block: the heat goes to the block where it now stands. Its
  // attribute also has to be within reach from there.
  EXPECT_THAT(powers(), ElementsAre(5, 0, 5));
  expectAllWithinReach(program.project());
}

TEST_F(SmartAssemblies, OfferTheirAttributesToNobodyElse) {
  // Lists the choices of each object's attachments, one line each. Asking twice must give the same
  // text, so the question may neither add attributes nor change their order.
  const auto choices = [](HeadlessHost& host) {
    std::string all;
    for (PRJTransfObj* const object : objectsOf(host.project)) {
      // Takes the first node of a name. That is why the block of the copy is renamed to "Heater"
      // below: its own node is then the one that is asked.
      auto& node = *host.getGuiGeometryNodeInterfaceManager().findByName(object->getName()).front()->asGeometry();
      const auto sheet = node.getGeometryDataSet(false);
      for (zyndata::Property* const setting : zynscript::settingsOf(*sheet)) {
        const auto* const choice = dynamic_cast<const zyndata::AttachmentProperty*>(setting);
        std::uint64_t chosen;
        // New for each setting, so one that is no attachment adds no lines.
        std::vector<std::string> names;
        if (choice) choice->getChoices(chosen, names);
        for (const std::string& name : names) all.append(object->getName()).append(" ").append(name).append("\n");
      }
    }
    return all;
  };
  run(R"(<create_geometry geometry_type="cuboid"/>
         <rename_geometry new_name="Heater">)" +
      blockOfCopy + "</rename_geometry>");
  HeadlessHost& host = program.host.open();
  const std::string offered = choices(host);
  EXPECT_EQ(choices(host), offered);
  // A project read from the stored text has to offer the same as the one that was built by
  // commands.
  HeadlessHost again(zynscript::readXML(text()));
  EXPECT_EQ(choices(again), offered);
  EXPECT_EQ(choices(again), offered);
}

TEST_F(SmartAssemblies, AreStoredWithTheirAttributes) {
  SmartAssemblyRecord record;
  record.representedType = TypeCode::fan;
  // Set directly and without a command, so only the stored text can carry the type over to the
  // second host.
  dynamic_cast<SmartAssembly&>(*program.find("Smart Assembly:1")).setFromRecord(record);
  const std::string written = text();
  HeadlessHost again(zynscript::readXML(written));
  EXPECT_EQ(storedText(again), written);
  const auto& copy =
      dynamic_cast<const SmartAssembly&>(*again.project.geometricModel.getRootAssembly()->userChildren()[1]);
  EXPECT_EQ(copy.getRepresentedType(), TypeCode::fan);
  // Stops here if the list is empty, since the next line takes its first element.
  ASSERT_EQ(copy.getAttributes().size(), 1u);
  // Compares addresses: after reading, the block has to use the attribute that its assembly owns,
  // not one of the same name elsewhere.
  EXPECT_EQ(copy.userChildren().front()->getAttribute(AttributeType::thermal), copy.getAttributes().front());
}

TEST_F(SmartAssemblies, CanBeReadAgainOnceTheyAreTakenApart) {
  // The component is put into the copy, whose content then goes to the root when the copy is taken
  // apart. What is written after that has to be readable, and to give the same text again.
  run(R"(<create_geometry geometry_type="component"><source_geometry name="Smart Assembly:1"/></create_geometry>
         <decompose_geometry><geometry_name name="Smart Assembly:1"/></decompose_geometry>)");
  const std::string written = text();
  HeadlessHost again(zynscript::readXML(written));
  EXPECT_EQ(storedText(again), written);
}

TEST(SmartAssemblyGrid, HasTheLinesOfTheContent) {
  // Each call has a host of its own. The name must be the one that the host gives to the first
  // object of the type, since the later elements refer to it.
  const auto gridIn = [](const std::string& type, const std::string& name) {
    HeadlessHost host;
    zyncmd::CommandManager commands(host);
    const ScriptRun result(commands, "<create_geometry geometry_type='" + type +
                                         "'/><create_geometry geometry_type='cuboid'><source_geometry name='" + name +
                                         "'/></create_geometry><localize_grid_geometry><geometry_name name='" + name +
                                         "'/></localize_grid_geometry>");
    EXPECT_EQ(result.reason, "");
    std::ostringstream text;
    printGrids(text, *makeAndKeepGrid(host.project).grid, host.project);
    return text.str();
  };
  const std::string grid = gridIn("smart_assembly", "Smart Assembly");
  EXPECT_THAT(grid, testing::HasSubstr("x 0 0.1 1"));
}

}  // namespace
