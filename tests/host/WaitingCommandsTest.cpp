// What a window asks for while a command takes its time is done later as it was meant then, whatever has been selected,
// renamed, deleted or opened meanwhile.
#include <gtest/gtest.h>

#include <random>

#include "StoredProjects.h"
#include "attributes/PRJMaterialP.h"
#include "commands/AttributeCommands.h"
#include "commands/AttributePropertyCommands.h"
#include "commands/CopyPasteCommands.h"
#include "commands/CreateGeometryCommand.h"
#include "commands/DeleteGeometryCommands.h"
#include "commands/GeometryStateCommands.h"
#include "commands/GridInflationCommands.h"
#include "commands/ModifyGeometryPropertyCommand.h"
#include "commands/ModifySettingCommand.h"
#include "commands/ModifyTransientSolutionCommand.h"
#include "commands/MoveGeometryNodeCommand.h"
#include "commands/ProjectTextCommands.h"
#include "commands/RenameGeometryCommand.h"
#include "data/AttachmentProperty.h"
#include "hostdata/MaterialDataSet.h"
#include "support/LongCommand.h"

namespace {

using zyncoreinterface::GuiInterface;
using zyncoreinterface::Nodes;

constexpr auto typeOf = zyncoreinterface::getGuiGeometryNodeInterfaceType;
// Also the divisors that turn a step's number into a place: 7 means block 1 of six and material 1
// of three.
constexpr int blockCount = 6, materialCount = 3;

// Observes commands without doing anything about them, so that a session can hand itself to
// runScript, which wants an observer.
struct Session : LoggedProgram, zynscript::CommandObserver {
  explicit Session(std::string name = "Session") : name(std::move(name)) {}
  void commandEnded(const zynscript::XMLNode*, zynscript::Outcome, const std::vector<std::string>&) override {}

  // An assembly, and blocks and materials that are known by their place in these lists, whatever they are called.
  void build() {
    std::string script = R"(<create_geometry geometry_type="assembly"/>)";
    for (int i = 0; i < blockCount; ++i) {
      script += R"(<create_geometry geometry_type="cuboid"><source_geometry name="Root Assembly"/></create_geometry>)";
    }
    for (int i = 0; i < materialCount; ++i) script += R"(<create_attribute attribute_type="material"/>)";
    // Saved under its own name at once, because a later step may load the project by that name
    // before any step has saved it. A failed assertion leaves only build(), not the test that
    // calls it.
    ASSERT_EQ(run(script + "<project_save_as project_name=\"" + name + "\"/>"), "");
    for (const auto& child : project().geometricModel.getRootAssembly()->userChildren()) {
      if (child->getTypeCode() != TypeCode::assembly) blocks.push_back(child->getSerial());
    }
    for (const PRJMaterialP* const material : project().attributeLibrary.all<PRJMaterialP>()) {
      // The library may hold other materials too. Those just created are told apart by their name,
      // which works only here, before a step renames one. The count below confirms it.
      if (std::string_view(material->getName()).starts_with("Material")) materials.push_back(material->getSerial());
    }
    ASSERT_EQ(blocks.size(), std::size_t{blockCount});
    ASSERT_EQ(materials.size(), std::size_t{materialCount});
  }
  HostGeometryManager& geometry() { return host.open().getGuiGeometryNodeInterfaceManager(); }
  HostAttributeManager& attributes() { return host.open().getGuiAttributeInterfaceManager(); }
  // Null for what is not there.
  GuiInterface* block(std::size_t place) {
    // The serial leads to the object and its present name to the nodes. Since several nodes may
    // share a name, the one that stands for this very object is picked. If the object is gone, the
    // loop runs over an empty list.
    const PRJTransfObj* const object = project().objects.find(blocks[place]);
    for (GuiInterface* const node : object ? geometry().findByName(object->getName()) : Nodes()) {
      if (node->asGeometry()->getPrjTransfObj() == object) return node;
    }
    return nullptr;
  }
  // Goes from the serial to the property, and from there to the number by which the attribute
  // windows know it. Null if the material was deleted.
  zyninterface::GuiAttributeInterface* material(std::size_t place) {
    const PRJProperty* const found = project().attributeLibrary.find(materials[place]);
    if (!found) return nullptr;
    const unsigned number = host.getGuiProjectInterfaceManager().getAttributeNotifier()->getAttributeId(*found);
    return dynamic_cast<zyninterface::GuiAttributeInterface*>(
        attributes().getGuiNodeInterface({found->getTypeCode(), number}));
  }
  // On a block and what has its name, if there is one.
  std::string makeScript(std::size_t number) {
    // Number 7 takes block 1 and sets sizeY to 0.8. Numbers stay below 9, so that the digit after
    // the point is a single one. For a deleted block the script asks for "none", and both sessions
    // have to cope with that alike.
    GuiInterface* const named = block(number % blockCount);
    const std::string name = named ? "name=\"" + named->getNodeName() + "\"/>" : "name=\"none\"/>";
    return "<modify_geometry property_name=\"sizeY\" new_value=\"0." + std::to_string(number + 1) +
           "\"><geometry_name " + name +
           "</modify_geometry><create_geometry geometry_type=\"cutout\"><source_geometry " + name +
           "</create_geometry>";
  }
  template <class Command, class... From>
  void give(From&&... from) {
    // The command is built now, while the selection and the pages are those of the step, even if
    // it has to wait before it is carried out.
    commands.registerCommand(std::make_unique<Command>(std::forward<From>(from)...));
  }

  const std::string name;
  // Serials rather than names or pointers, since steps rename and delete what these stand for.
  std::vector<ZYNSerial> blocks, materials;
};

// With what the trees do not show.
std::string stateOf(LoggedProgram& program) {
  // Adds name and density of each material, so that steps 8 and 12 count in the comparison.
  std::ostringstream text;
  text << program.state();
  for (const PRJMaterialP* const material : program.project().attributeLibrary.all<PRJMaterialP>()) {
    text << material->getName() << ' ' << material->getDensity() << '\n';
  }
  return text.str();
}

// What a user does: to some blocks, with a number that says how.
struct Step {
  // Selects the case in take(). Kinds 0 to 7 are about blocks and need at least one that still
  // exists; the others do without.
  int kind = 0;
  std::vector<std::size_t> blocks;
  std::size_t number = 0;
  std::string script{};

  // The kinds that the test treats in a special way. The last constant is the bound for drawing a
  // kind and has to grow with the switch in take().
  static constexpr int runScript = 14, save = 15, load = 16, kinds = 17;
};

// Where nothing is left of what the step is about, a user cannot do it.
void take(const Step& step, Session& session) {
  // Blocks and materials are looked up in the session as it is now. In one with a command under
  // way these are still the old nodes, which is what its user would see and click on.
  auto& geometry = session.geometry();
  Nodes chosen;
  for (const std::size_t block : step.blocks) {
    if (GuiInterface* const node = session.block(block)) chosen.push_back(node);
  }
  auto* const attribute = session.material(step.number % materialCount);
  const std::string name = "N" + std::to_string(step.number);
  auto& solver = session.host.getGuiSolutionControlInterfaceManager();
  if (chosen.empty() && step.kind < 8) return;
  geometry.select(chosen);
  // To be called after select(), as the sheet belongs to the selection. A selection with another
  // kind of sheet makes the cast throw.
  const auto sheet = [&]() -> zyndata::LocationDataSet& {
    return dynamic_cast<zyndata::LocationDataSet&>(*geometry.getSelectionDependantStatePtr()->getDataSet());
  };
  switch (step.kind) {
    case 0:
      return session.give<zyncmd::DeleteGeometryCommand>();
    case 1:
      return session.give<zyncmd::DeactivateGeometryCommand>();
    case 2:
      // Only the first block is renamed. Others may have been chosen while this one is gone, hence
      // the check of its own.
      if (GuiInterface* const one = session.block(step.blocks.front())) {
        session.give<zyncmd::RenameGeometryCommand>(name, *one->asGeometry());
      }
      return;
    case 3: {
      zyndata::LocationDataSet& set = sheet();
      // From 0.01 to 0.09 for the numbers 0 to 8.
      set.size[0].setValue(0.01 * static_cast<double>(step.number + 1));
      return session.give<zyncmd::ModifyGeometryPropertyCommand>(set.size[0]);
    }
    case 4: {
      if (!attribute) return;
      auto& setting = sheet().getAttachmentDataSet().material;
      setting.setAttachmentId({setting.getAttributeResolver(), attribute->getId().type, attribute->getId().number},
                              false);
      return session.give<zyncmd::ModifyGeometryPropertyCommand>(setting);
    }
    case 5: {
      // The selection moves on between copying and pasting: the blocks are what is copied, the
      // assembly is where they go. A copy that waits must therefore remember the blocks. No step
      // renames or deletes the assembly, so its name still finds it.
      session.give<zyncmd::CopyGeometryCommand>();
      geometry.select({geometry.findByName("Assembly").front()});
      return session.give<zyncmd::PasteGeometryCommand>();
    }
    case 6:
      return session.give<zyncmd::MoveGeometryNodeCommand>(*geometry.findByName("Assembly").front()->asGeometry(),
                                                           chosen, 0);
    case 7:
      return session.give<zyncmd::InflateGridCommand>();
    case 8:
      if (attribute) session.give<zyncmd::RenameAttributeCommand>("M" + name, *attribute);
      return;
    case 9:
      // Selects nothing if the material is gone, so that no earlier selection is left to be
      // deleted by mistake.
      session.attributes().select(attribute ? Nodes{attribute} : Nodes());
      if (attribute) session.give<zyncmd::DeleteAttributeCommand>();
      return;
    case 10: {
      SolverPages& pages = dynamic_cast<SolverPages&>(*solver.getDataSet());
      // The numbers give -3 to 5. Where the setting does not accept the value, there is nothing to
      // confirm and no command is given.
      if (!pages.overall.outerIteration.setValue(static_cast<int>(step.number) - 3)) return;
      return session.give<zyncmd::ModifySolverControlPropertyCommand>(pages.overall.outerIteration);
    }
    case 11: {
      auto& solution = *session.host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet();
      solution.getTransientOverallDataSet().totalEndTime.setValue(static_cast<double>(step.number) + 0.1);
      return session.give<zyncmd::ModifyTransientSolutionCommand>();
    }
    case 12: {
      if (!attribute) return;
      session.attributes().select({attribute});
      auto& set =
          dynamic_cast<zyndata::MaterialDataSet&>(*session.attributes().getSelectionDependantStatePtr()->getDataSet());
      set.density.setValue(static_cast<double>(step.number + 1));
      return session.give<zyncmd::ModifyAttributePropertyCommand>(set.density);
    }
    case 13:
      session.geometry().select({geometry.findByName("Assembly").front()});
      return session.give<zyncmd::CreateGeometryCommand>(typeOf("region"), "");
    case Step::runScript:
      // A script goes to the command manager as a whole and not through give(). It gets a root
      // element here because makeScript() writes two elements side by side.
      return session.commands.runScript(zynscript::readXML("<script>" + step.script + "</script>"), {}, session);
    case Step::save:
      return session.give<zyncmd::ProjectSaveCommand>();
    case Step::load:
      // Each session loads the project that bears its own name, so the two never read what the
      // other has saved.
      return session.give<zyncmd::ProjectLoadCommand>(session.name);
  }
}

// The parameter is the seed of the random steps. The user directory belongs to the fixture and so
// outlives both sessions of a test.
class WaitingCommands : public testing::TestWithParam<unsigned> {
 protected:
  UserDirectory user;
};

// One session does everything at once. In the other, every third step takes its time, and the user goes on and selects
// other things.
TEST_P(WaitingCommands, DoWhatWasAskedFor) {
  std::mt19937 random(GetParam());
  // The distribution includes both ends, hence the minus one; an end of 0 would wrap around. The
  // standard leaves its algorithm open, so another standard library may draw other steps from the
  // same seed.
  const auto below = [&](std::size_t end) { return std::uniform_int_distribution<std::size_t>(0, end - 1)(random); };
  Session quick("Quick");
  // On the heap, so that this session can be closed before its log is run again.
  auto slow = std::make_unique<Session>("Slow");
  quick.build(), slow->build();
  for (int round = 0; round < 12; ++round) {
    std::string steps;
    // Once a load waits in the slow session, what is given after it belongs to a project that will
    // no longer be open. For the kinds 3, 16, 5 the slow session gets all three, and the quick one
    // only 3 and 16. A further load counts in both.
    bool isOtherOpen = false;  // so that what follows is refused
    LongCommand::begin(slow->commands);
    for (int i = 0; i < 3; ++i) {
      // Braces evaluate their parts from left to right, so the kind is drawn before the number,
      // and a seed gives the same step each time.
      Step step{static_cast<int>(below(Step::kinds)), {}, below(9)};
      for (std::size_t block = 0; block < blockCount; ++block) {
        if (below(3) == 0) step.blocks.push_back(block);
      }
      // Names come from the quick session, which has already done the earlier steps. They are the
      // names that the slow one will have when the script gets its turn. Both run the same text.
      if (step.kind == Step::runScript) step.script = quick.makeScript(step.number);
      if (isOtherOpen && step.kind == Step::runScript) continue;  // which does not care
      steps += ' ' + std::to_string(step.kind);
      take(step, *slow);
      if (!isOtherOpen || step.kind == Step::load) take(step, quick);
      isOtherOpen = isOtherOpen || step.kind == Step::load;
    }
    // Selects something that no step has asked for. A command that looked at the selection only
    // when carried out would now act on the root nodes, and the states would differ.
    slow->geometry().select(slow->geometry().getRootNodes());
    LongCommand::end(slow->commands);
    // Undoing once must take back the same in both, so what waited has to form the same steps for
    // undo.
    if (below(2) == 0) {
      EXPECT_EQ(quick.commands.undo(), slow->commands.undo());
    }
    ASSERT_EQ(stateOf(*slow), stateOf(quick)) << "after the steps" << steps << " of round " << round;
  }
  // Copied, because the session and its log are gone after the next line.
  const std::string log = slow->log;
  slow.reset();  // the log saves the project once more
  LoggedProgram again;
  EXPECT_EQ(again.run(log), "") << log;
  EXPECT_EQ(stateOf(again), stateOf(quick)) << log;
}

// The end is not included: seeds 36, 37, 38 and 39.
INSTANTIATE_TEST_SUITE_P(Sessions, WaitingCommands, testing::Range(36u, 40u));

// What was asked for in a project is not done in the next one.
TEST(WaitingCommand, IsForTheProjectInWhichItWasAskedFor) {
  const UserDirectory user;
  Session session;
  session.build();
  const std::string stored = session.state();
  // Gathers the notes of the commands given with it and expects each of them to fail.
  struct Notes final : zynscript::CommandObserver {
    void commandEnded(const zynscript::XMLNode*, zynscript::Outcome outcome,
                      const std::vector<std::string>& notes) override {
      EXPECT_EQ(outcome, zynscript::Outcome::failed);
      all.insert(all.end(), notes.begin(), notes.end());
    }
    std::vector<std::string> all;
  } notes;
  LongCommand::begin(session.commands);
  // The load comes first in the queue, so the four commands given with the notes are made for the
  // project still shown but get their turn in the one just loaded. It has the same name and
  // content, and they are refused nevertheless.
  session.give<zyncmd::ProjectLoadCommand>(session.name);
  const auto give = [&](auto command) { session.commands.registerCommand(std::move(command), &notes); };
  GuiInterface* const block = session.block(0);
  give(std::make_unique<zyncmd::RenameGeometryCommand>("B", *block->asGeometry()));
  session.geometry().select({block});
  give(std::make_unique<zyncmd::DeleteGeometryCommand>());
  auto& pages = dynamic_cast<SolverPages&>(*session.host.getGuiSolutionControlInterfaceManager().getDataSet());
  pages.overall.outerIteration.setValue(7);
  give(std::make_unique<zyncmd::ModifySolverControlPropertyCommand>(pages.overall.outerIteration));
  give(std::make_unique<zyncmd::ProjectSaveCommand>());
  session.give<zyncmd::ProjectDeleteCommand>(session.name);  // which is open, and says so
  // Given after the load too, but not about anything inside a project, so it is carried out and
  // leaves just the root assembly.
  session.give<zyncmd::ProjectNewCommand>("", "");
  LongCommand::end(session.commands);
  EXPECT_EQ(notes.all, std::vector<std::string>(4, "another project is open now"));
  EXPECT_EQ(session.tree(), "Root Assembly\n");
  // The project can still be loaded, so it was not deleted, and it is as first stored, so neither
  // the rename nor the delete nor the waiting save got through to it.
  ASSERT_EQ(session.run("<project_load project_name=\"" + session.name + "\"/>"), "");
  EXPECT_EQ(session.state(), stored);
}

}  // namespace
