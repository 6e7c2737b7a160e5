// What a window asks for while a command takes its time is done later as it was meant then, whatever has been selected,
// renamed, deleted or opened meanwhile.
#include <gtest/gtest.h>

#include <random>

#include "StoredProjects.h"
#include "attributes/PRJMaterialP.h"
#include "commands/AttributeCommands.h"
#include "commands/CopyPasteCommands.h"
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
#include "support/LongCommand.h"

namespace {

using zyncoreinterface::GuiInterface;
using zyncoreinterface::Nodes;

constexpr int blockCount = 6, materialCount = 3;

struct Session : LoggedProgram {
  // An assembly, and blocks and materials that are known by their place in these lists, whatever they are called.
  void build() {
    std::string script = R"(<create_geometry geometry_type="assembly"/>)";
    for (int i = 0; i < blockCount; ++i) {
      script += R"(<create_geometry geometry_type="cuboid"><source_geometry name="Root Assembly"/></create_geometry>)";
    }
    for (int i = 0; i < materialCount; ++i) script += R"(<create_attribute attribute_type="material"/>)";
    ASSERT_EQ(run(script), "");
    for (const auto& child : project().geometricModel.getRootAssembly()->userChildren()) {
      if (child->getTypeCode() != TypeCode::assembly) blocks.push_back(nodeOf(*child)->getId());
    }
    for (GuiInterface* const node : attributes().getRootNodes()) {
      if (node->getNodeName().starts_with("Material")) materials.push_back(node->getId());
    }
    ASSERT_EQ(blocks.size(), std::size_t{blockCount});
    ASSERT_EQ(materials.size(), std::size_t{materialCount});
  }
  HostGeometryManager& geometry() { return host.open().getGuiGeometryNodeInterfaceManager(); }
  HostAttributeManager& attributes() { return host.open().getGuiAttributeInterfaceManager(); }
  GuiInterface* nodeOf(PRJTransfObj& object) {
    for (GuiInterface* const node : geometry().findByName(object.getName())) {
      if (node->asGeometry()->getPrjTransfObj() == &object) return node;
    }
    return nullptr;
  }
  template <class Command, class... From>
  void give(From&&... from) {
    commands.registerCommand(std::make_unique<Command>(std::forward<From>(from)...));
  }

  std::vector<zynguinodes::GuiNodeId> blocks, materials;
};

// What a user does: to some blocks, with a number that says how.
struct Step {
  int kind = 0;
  std::vector<std::size_t> blocks;
  std::size_t number = 0;
};
constexpr int kinds = 12;

// Where nothing is left of what the step is about, a user cannot do it.
void take(const Step& step, Session& session) {
  auto& geometry = session.geometry();
  Nodes chosen;
  for (const std::size_t block : step.blocks) {
    if (GuiInterface* const node = geometry.getGuiNodeInterface(session.blocks[block])) chosen.push_back(node);
  }
  const auto material = session.materials[step.number % session.materials.size()];
  auto* const attribute =
      dynamic_cast<zyninterface::GuiAttributeInterface*>(session.attributes().getGuiNodeInterface(material));
  const std::string name = "N" + std::to_string(step.number);
  auto& solver = session.host.getGuiSolutionControlInterfaceManager();
  if (chosen.empty() && step.kind < 8) return;
  geometry.select(chosen);
  const auto sheet = [&]() -> zyndata::LocationDataSet& {
    return dynamic_cast<zyndata::LocationDataSet&>(*geometry.getSelectionDependantStatePtr()->getDataSet());
  };
  switch (step.kind) {
    case 0:
      return session.give<zyncmd::DeleteGeometryCommand>();
    case 1:
      return session.give<zyncmd::DeactivateGeometryCommand>();
    case 2:
      return session.give<zyncmd::RenameGeometryCommand>(name, *chosen.front()->asGeometry());
    case 3: {
      zyndata::LocationDataSet& set = sheet();
      set.size[0].setValue(0.01 * static_cast<double>(step.number + 1));
      return session.give<zyncmd::ModifyGeometryPropertyCommand>(set.size[0]);
    }
    case 4: {
      if (!attribute) return;
      auto& setting = sheet().getAttachmentDataSet().material;
      setting.setAttachmentId({setting.getAttributeResolver(), material.type, material.number}, false);
      return session.give<zyncmd::ModifyGeometryPropertyCommand>(setting);
    }
    case 5: {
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
      session.attributes().select(attribute ? Nodes{attribute} : Nodes());
      if (attribute) session.give<zyncmd::DeleteAttributeCommand>();
      return;
    case 10: {
      SolverPages& pages = dynamic_cast<SolverPages&>(*solver.getDataSet());
      pages.overall.outerIteration.setValue(static_cast<int>(step.number) - 3);  // some are refused
      return session.give<zyncmd::ModifySolverControlPropertyCommand>(pages.overall.outerIteration);
    }
    default: {
      auto& solution = *session.host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet();
      solution.getTransientOverallDataSet().totalEndTime.setValue(static_cast<double>(step.number) + 0.1);
      return session.give<zyncmd::ModifyTransientSolutionCommand>();
    }
  }
}

class WaitingCommands : public testing::TestWithParam<unsigned> {
 protected:
  UserDirectory user;
};

// One session does everything at once. In the other, every third step takes its time, and the user goes on and selects
// other things.
TEST_P(WaitingCommands, DoWhatWasAskedFor) {
  std::mt19937 random(GetParam());
  const auto below = [&](std::size_t end) { return std::uniform_int_distribution<std::size_t>(0, end - 1)(random); };
  Session quick, slow;
  quick.build(), slow.build();
  for (int round = 0; round < 12; ++round) {
    std::string steps;
    LongCommand::begin(slow.commands);
    for (int i = 0; i < 3; ++i) {
      Step step{static_cast<int>(below(kinds)), {}, below(9)};
      for (std::size_t block = 0; block < blockCount; ++block) {
        if (below(3) == 0) step.blocks.push_back(block);
      }
      steps += ' ' + std::to_string(step.kind);
      take(step, quick), take(step, slow);
    }
    slow.geometry().select(slow.geometry().getRootNodes());
    LongCommand::end(slow.commands);
    if (below(2) == 0) {
      EXPECT_EQ(quick.commands.undo(), slow.commands.undo());
    }
    ASSERT_EQ(slow.state(), quick.state()) << "after the steps" << steps << " of round " << round;
  }
  Session again;
  EXPECT_EQ(again.run(slow.log), "") << slow.log;
  EXPECT_EQ(again.state(), slow.state()) << slow.log;
}

INSTANTIATE_TEST_SUITE_P(Sessions, WaitingCommands, testing::Range(0u, 8u));

// What was asked for in a project is not done in the next one.
TEST(WaitingCommand, IsForTheProjectInWhichItWasAskedFor) {
  const UserDirectory user;
  Session session;
  session.build();
  ASSERT_EQ(session.run(R"(<project_save_as project_name="A"/>)"), "");
  const std::string stored = session.state();
  struct Notes final : zynscript::CommandObserver {
    void commandEnded(const zynscript::XMLNode*, zynscript::Outcome outcome,
                      const std::vector<std::string>& notes) override {
      EXPECT_EQ(outcome, zynscript::Outcome::failed);
      all.insert(all.end(), notes.begin(), notes.end());
    }
    std::vector<std::string> all;
  } notes;
  LongCommand::begin(session.commands);
  session.give<zyncmd::ProjectLoadCommand>("A");
  const auto give = [&](auto command) { session.commands.registerCommand(std::move(command), &notes); };
  GuiInterface* const block = session.geometry().getGuiNodeInterface(session.blocks[0]);
  give(std::make_unique<zyncmd::RenameGeometryCommand>("B", *block->asGeometry()));
  session.geometry().select({block});
  give(std::make_unique<zyncmd::DeleteGeometryCommand>());
  auto& pages = dynamic_cast<SolverPages&>(*session.host.getGuiSolutionControlInterfaceManager().getDataSet());
  pages.overall.outerIteration.setValue(7);
  give(std::make_unique<zyncmd::ModifySolverControlPropertyCommand>(pages.overall.outerIteration));
  give(std::make_unique<zyncmd::ProjectSaveCommand>());
  session.give<zyncmd::ProjectDeleteCommand>("A");  // which is open, and says so
  session.give<zyncmd::ProjectNewCommand>("", "");
  LongCommand::end(session.commands);
  EXPECT_EQ(notes.all, std::vector<std::string>(4, "another project is open now"));
  EXPECT_EQ(session.tree(), "Root Assembly\n");
  ASSERT_EQ(session.run(R"(<project_load project_name="A"/>)"), "");
  EXPECT_EQ(session.state(), stored);
}

}  // namespace
