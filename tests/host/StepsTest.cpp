// Whether an edit leaves a step, and what undo and redo give back, follows from what the model holds: every setting of
// every type and of the project gets other values, and all that the project holds is compared each time.
#include <gtest/gtest.h>

#include <functional>

#include "AllAccounts.h"
#include "EveryEdit.h"
#include "EveryNode.h"
#include "commands/CommandManager.h"
#include "commands/SettingsDataSetCommands.h"
#include "commands/SwapKept.h"
#include "datasets/TransientSolutionDataSet.h"
#include "support/ScriptRun.h"
#include "support/SettingText.h"
#include "support/TemporaryDirectory.h"

namespace {

// Copies the four marks out of the state, so that a later change to the project doesn't reach the
// copy and the defaulted comparison covers them all at once.
struct Marks {
  explicit Marks(const ProjectState& state)
      : all{state.modified, state.gridOutOfDate, state.solutionOutOfDate, static_cast<uint32_t>(state.solutionState)} {}
  friend bool operator==(const Marks&, const Marks&) = default;
  std::array<uint32_t, 4> all;
};

// Tests share one pattern: they set up a project, change one value in a data set and pass the
// hand-over to tryEdit, which compares the project before and after. Each attempt that was a step
// ends undone, so the next one meets the same project.
class Steps : public testing::Test {
 protected:
  HeadlessHost host;
  // Built on `host`, which therefore has to be declared before it: members are constructed in
  // order of declaration and destroyed in reverse.
  zyncmd::CommandManager commands{host};
  // Attempts that were steps and attempts that were none, counted by tryEdit so that a test can
  // tell whether its loops really changed enough.
  int steps_ = 0, others_ = 0;

  // A failed ASSERT leaves only this function; the calling test goes on with whatever the script
  // has done so far.
  void run(const std::string& elements) {
    const ScriptRun done(commands, elements);
    ASSERT_EQ(done.last, zynscript::Outcome::done) << done.reason;
  }

  // `edit` makes one of a window, and answers what undoes it; `undo` takes that back, and answers what redoes it.
  // False: it was no step.
  template <class Edit, class Undo>
  bool tryEdit(Edit edit, Undo undo) {
    // Reset for each attempt, because marks left by an earlier edit would hide whether this one
    // sets any.
    host.project.state = {.modified = 0, .solutionState = 5};
    const AllAccounts before(host.project);
    const Marks marks(host.project.state);
    auto kept = edit();
    const AllAccounts after(host.project);
    const std::string change = before.difference(after);
    const bool isStep = zyncmd::holdsData(kept);
    // Fails both ways: for a step that changed nothing, and for a change that kept nothing to
    // undo. The message names the difference.
    EXPECT_EQ(isStep, !change.empty()) << change;
    // The marks have to move for a step and stay as they were for anything else.
    EXPECT_EQ(marks == Marks(host.project.state), !isStep);
    ++(isStep ? steps_ : others_);
    if (!isStep) return false;
    // Each call answers what reverses it, so the same function serves as undo, redo and undo
    // again. The last call leaves the project as it was before the edit.
    auto redo = undo(kept);
    EXPECT_EQ(before.difference(AllAccounts(host.project)), "");
    auto again = undo(redo);
    EXPECT_EQ(after.difference(AllAccounts(host.project)), "");
    undo(again);
    return true;
  }

  // Tries each way of changing each valid setting of one node. The inner loop ends at an invalid
  // setting or when its ways run out; the whole function returns once `i` is past the last
  // setting, which is checked on the freshly read set.
  void tryEverySetting(zyncoreinterface::GuiInterface& node, zyninterface::GuiNodeInterfaceManager& manager,
                       const char* kind) {
    SCOPED_TRACE(node.getNodeName());
    const EveryEdit edits(kind);
    const auto undo = [&](zyncoreinterface::KeptData& kept) {
      zyncoreinterface::KeptData replaced;
      EXPECT_TRUE(manager.setData(kept, replaced));
      return replaced;
    };
    for (std::size_t i = 0;; ++i) {
      for (std::size_t way = 0;; ++way) {
        // Read anew for each way, since the change below is made in this very data set and would
        // otherwise add to the previous one.
        zyncoreinterface::SelectionDependantState values;
        manager.getSelectionDependantState({&node}, values);
        const std::vector<zyndata::Property*> settings = zynscript::settingsOf(*values.getDataSet());
        if (i >= settings.size()) return;
        zyndata::Property& setting = *settings[i];
        if (!setting.valid || way >= edits.countWays(setting)) break;
        SCOPED_TRACE(std::string(setting.key.name) + ' ' + std::to_string(way));
        // Taken before the change, which overwrites the setting in place.
        const std::string shown = textOf(setting);
        if (edits.change(setting, way).getName().empty()) continue;
        const bool isStep = tryEdit(
            [&] {
              zyncoreinterface::KeptData kept;
              manager.setData({&node}, *values.getDataSet(), kept);
              return kept;
            },
            undo);
        // With nothing kept, the node has to show its old value when read again. A new value here
        // would be one that undo can't take back.
        if (isStep) continue;
        zyncoreinterface::SelectionDependantState present;
        manager.getSelectionDependantState({&node}, present);
        EXPECT_EQ(textOf(*zynscript::settingsOf(*present.getDataSet())[i]), shown)
            << "is the value neither in the record nor in `exchangeRecords`?";
      }
    }
  }
};

TEST_F(Steps, AreThereWhereNodesHoldSomethingElse) {
  for (const AttributeRule& rule : attributeRules) {
    if (rule.isForHost) host.getGuiAttributeInterfaceManager().createAttribute(rule.type, false);
  }
  const TemporaryDirectory directory;
  makeEveryGeometry(host, directory.path, [](auto&) {});
  makeBoardsOnBoards(commands);
  for (PRJTransfObj* const object : withContent(*host.project.geometricModel.getRootAssembly())) {
    auto& manager = host.getGuiGeometryNodeInterfaceManager();
    // Nodes are looked up by name and the first match is taken, so the object's name has to lead
    // to its node.
    tryEverySetting(*manager.findByName(object->getName()).front(), manager, "geometry");
  }
  auto& attributes = host.getGuiAttributeInterfaceManager();
  for (auto* const attribute : attributes.getRootNodes()) tryEverySetting(*attribute, attributes, "attribute");
  // Guards against a run in which most attempts change nothing and the checks pass without showing
  // much.
  EXPECT_GT(steps_, others_);
}

TEST_F(Steps, AreThereWhereTheProjectHoldsSomethingElse) {
  namespace settings = zyncmd::settings;
  run(R"(<create_geometry geometry_type="monitor_point"/>
         <modify_transient_solution><overall solution_enabled="true"/></modify_transient_solution>)");
  for (const auto* const block :
       {&settings::units, &settings::userPreferences, &settings::modelConfig, &settings::solar, &settings::visibility,
        &settings::concentrations, &settings::solverControl, &settings::bciRom}) {
    SCOPED_TRACE(block->name);
    // Two rounds for each setting: an even `i` gives it another value, an odd one only marks it as
    // modified. So 4 changes setting 2, and 5 hands over setting 2 with the value it has, which
    // must not be a step.
    for (std::size_t i = 0;; ++i) {
      zyndata::DataSet& set = *block->get(host);
      const std::vector<zyndata::Property*> all = zynscript::settingsOf(set);
      if (i / 2 >= all.size()) break;
      zyndata::Property& setting = *all[i / 2];
      const bool isChosenAgain = i % 2 == 1;
      // On odd rounds the `||` stops before changeValue, so the value stays the same.
      if (!setting.valid || !(isChosenAgain || changeValue(setting))) continue;
      if (isChosenAgain) setting.markModified();
      SCOPED_TRACE(std::string(setting.key.name) + ' ' + std::string(setting.key.qualifier));
      using Kept = std::unique_ptr<zyndata::DataSet>;
      // Puts a data set in place and answers the one it replaced; the edit and its undo differ
      // only in which set they hand over.
      const auto hand = [&](zyndata::DataSet& given) {
        Kept replaced;
        block->set(host, given, replaced);
        return replaced;
      };
      tryEdit([&] { return hand(set); }, [&](const Kept& kept) { return hand(*kept); });
    }
  }
}

TEST_F(Steps, AreThereWhereTheTransientSolutionIsAnother) {
  using zyndata::TransientSolutionDataSet;
  auto& manager = host.getGuiTransientSolutionInterfaceManager();
  run(R"(<modify_transient_solution><overall solution_enabled="true" total_end_time="9"/>
         <time_patch time_patch_name="A" time_patch_end_time="2"/><save_time save_time_value="4"/>
         </modify_transient_solution>)");
  // Those of the timing and of the patch, then the lists themselves.
  const auto settingsOf = [](TransientSolutionDataSet& page) {
    // Takes the first time patch, so there has to be one; the script above creates "A", and the
    // rounds using this list come before the one that deletes the patches.
    std::vector<zyndata::Property*> settings;
    page.getTransientOverallDataSet().getProperties(settings);
    std::ranges::copy(page.getTimePatchesDataSet().getTimePatches().front()->settings(), std::back_inserter(settings));
    return settings;
  };
  // The script has left one patch and one save time, so that both deletions have something to
  // remove. The last entry does nothing: a page handed back unchanged must not be a step.
  const std::function<void(TransientSolutionDataSet&)> ofLists[] = {
      [](auto& page) { page.getTimePatchesDataSet().createNewTimePatch("B", 2, 5); },
      [](auto& page) { page.getTimePatchesDataSet().deleteTimePatches(); },
      [](auto& page) { page.getSaveTimesListProperty().addSaveTime(7); },
      [](auto& page) { page.getSaveTimesListProperty().deleteItems(); }, [](auto&) {}};
  const std::size_t count = settingsOf(*manager.getCurrentDataSet()).size();
  // Settings come first, then the lists: `i` equal to `count` runs the first entry of `ofLists`.
  for (std::size_t i = 0; i < count + std::size(ofLists); ++i) {
    TransientSolutionDataSet& page = *manager.getCurrentDataSet();
    SCOPED_TRACE(i < count ? std::string(settingsOf(page)[i]->key.name) : "list " + std::to_string(i - count));
    // The cast gives both branches the type void. Whether the value could be changed is not asked,
    // as tryEdit expects no step from an unchanged page.
    i < count ? static_cast<void>(changeValue(*settingsOf(page)[i])) : ofLists[i - count](page);
    using Kept = std::unique_ptr<zyndata::DataSet>;
    const auto hand = [&](zyndata::DataSet& given) {
      Kept replaced;
      EXPECT_TRUE(manager.setData(given, replaced));
      return replaced;
    };
    tryEdit([&] { return hand(page); }, [&](const Kept& kept) { return hand(*kept); });
  }
  // At least 13 rounds have to be steps. Even if all four list changes are, nine must come from
  // single settings.
  EXPECT_GT(steps_, 12);
}

// What sheets show in part, or as something else.
TEST(StepsOfScripts, GiveBackWhatAnEditHasReached) {
  const std::string network = "<geometry_name name='Network Assembly'/>";
  const std::string package = "<geometry_name name='Compact Component'/>";
  const auto setting = [](const char* name, const char* value, const char* object) {
    return std::string("<modify_geometry property_name='") + name + "' new_value='" + value +
           "'><geometry_name name='" + object + "'/></modify_geometry>";
  };
  const auto dragged = [](const std::string& object, const char* scale, const char* translation) {
    return "<graphical_modify_geometry>" + object + "<scale " + scale + "/><translation " + translation +
           "/></graphical_modify_geometry>";
  };
  // The neutral halves of a drag: no translation, and a scale of 1. Each case using them changes
  // only the other half.
  const char *const there = "x='0' y='0' z='0'", *const asLarge = "x='1' y='1' z='1'";
  const auto constraint = [&](const char* axis) { return setting(axis, "Grid Constraint", "Block"); };
  const std::string constraints =
      "<create_geometry geometry_type='cuboid'/>"
      "<create_attribute attribute_type='grid_constraint'/>" +
      constraint("gridDirX") + constraint("gridDirY");
  // `before` prepares the project and `edit` is the one step under test. In the first case two
  // directions already have the constraint, so undo may take back only the third. The last case
  // ends its preparation with an undo, so its edit follows a step already taken back.
  const struct {
    std::string before, edit;
  } cases[] = {
      {constraints, constraint("gridDirZ")},
      {"<create_geometry geometry_type='monitor_point'/><create_attribute attribute_type='transient'/>",
       "<modify_attribute property_name='associateMonitorPoint' new_value='Monitor Point'>"
       "<attribute_name name='Transient'/></modify_attribute>"},
      {"", dragged("<geometry_name name='System'/>", asLarge, "x='0.5' y='0' z='0'")},
      {"<create_attribute attribute_type='ambient'/>",
       "<modify_attribute property_name='ambientConcentration' new_value='0.2'><attribute_name name='Ambient'/>"
       "</modify_attribute>"},
      {"<create_geometry geometry_type='network_assembly'/><create_geometry geometry_type='network_node'>"
       "<source_geometry name='Network Assembly'/></create_geometry>",
       "<table_modify_row_geometry property_name='resistanceTable' row='0' column='2' new_value='5'>" + network +
           "</table_modify_row_geometry>"},
      {"<create_geometry geometry_type='network'/>" + dragged(package, "x='2' y='2' z='2'", there) + "<undo/>",
       setting("modelType", "two-ResistorModel", "Compact Component")},
  };
  for (const auto& [before, edit] : cases) {
    SCOPED_TRACE(edit);
    // A new host for each case, so that neither objects nor steps carry over from the one before.
    HeadlessHost host;
    zyncmd::CommandManager commands{host};
    // Uses EXPECT because a failing ASSERT returns without a value, which a lambda that answers
    // the project's content can't do.
    const auto run = [&](const std::string& elements) {
      const ScriptRun done(commands, elements);
      EXPECT_EQ(done.last, zynscript::Outcome::done) << done.reason;
      return AllAccounts(host.project);
    };
    // Declarators are initialised from left to right, so `first` is complete before the edit runs.
    const AllAccounts first = run(before), second = run(edit);
    // Without a difference here, the comparisons after undo and redo would prove nothing.
    EXPECT_NE(first.difference(second), "");
    EXPECT_EQ(first.difference(run("<undo/>")), "");
    EXPECT_EQ(second.difference(run("<redo/>")), "");
  }
}

}  // namespace
