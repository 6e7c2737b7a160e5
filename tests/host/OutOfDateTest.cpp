// What an edit puts out of date: a grid that stays as it is stays valid, in whatever way the edit comes.
#include <gmock/gmock.h>

#include "EveryEdit.h"
#include "EveryNode.h"
#include "TimePatch.h"
#include "commands/CommandManager.h"
#include "commands/ModifyTransientSolutionCommand.h"
#include "geometry/PRJOverAll.h"
#include "grid/PRJGrid.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/ProjectGrid.h"
#include "smartparts/GODie.h"
#include "support/ScriptRun.h"
#include "support/TemporaryDirectory.h"

namespace {

using zyncoreinterface::GuiInterface;

// As far as anything can be put out of date.
struct Marks {
  uint32_t grid = 0, solution = 0;
  // marksOf puts this same value into the project before a change, so a default Marks means that
  // the change has put nothing out of date.
  int32_t solutionState = 3;
  friend bool operator==(const Marks&, const Marks&) = default;
  friend std::ostream& operator<<(std::ostream& out, const Marks& marks) {
    return out << "grid " << marks.grid << ", solution " << marks.solution << ", its state " << marks.solutionState;
  }
};

// Makes edits through scripts, sheets and numbered requests, and reads what they mark as out of
// date in the project's state. marksOf clears the marks, runs one change and returns what it left,
// so two ways of making a change can be compared by their marks. gridText gives the real grid as
// text, against which a missing mark is checked. Objects are first moved apart, so that the grid
// lines of one do not hide a change in another.
class OutOfDate : public testing::Test {
 protected:
  void SetUp() override {
    // leaveAlone sets objects along the diagonal in steps of 4, so the domain has to be far larger
    // than they are: the fiftieth step ends at 200.
    host.project.getThermalDomain()->setRelativeSize({200, 200, 200}, 0);
    for (const AttributeRule& rule : attributeRules) {
      if (rule.isForHost) host.getGuiAttributeInterfaceManager().createAttribute(rule.type, false);
    }
  }

  // The marks are cleared before the change and not afterwards, so a test can still read
  // state.modified to see whether the change did anything.
  template <class Change>
  Marks marksOf(Change change) {
    ProjectState& state = host.project.state;
    state.modified = state.gridOutOfDate = state.solutionOutOfDate = 0;
    state.solutionState = Marks().solutionState;
    change();
    return {state.gridOutOfDate, state.solutionOutOfDate, state.solutionState};
  }

  // Where no other object stands, but what contains it.
  void leaveAlone(PRJTransfObj& object) {
    if (object.getParent() != host.project.geometricModel.getRootAssembly()) return;
    // Raised before it is used: the first object goes to 4, 4, 4 and the next to 8, 8, 8, so none
    // is put at the origin. Objects inside another one stay where they are and go with it.
    place_ += 4;
    object.moveGlobalOriginTo({place_, place_, place_});
  }

  // Writes the line positions of the root grid and the grids in it, one text line for each
  // direction. The stream prints six significant digits, so smaller shifts do not count as a
  // change.
  std::string gridText() {
    const std::unique_ptr<PRJGrid> root = calculateGrid(host.project);
    std::ostringstream text;
    for (const PRJGrid& grid : grids(*root)) {
      for (int direction = 1; direction <= 3; ++direction) {
        for (const float position : grid.getLinePositions(direction)) text << position << ' ';
        text << '\n';
      }
    }
    return text.str();
  }

  // Declared before commands, which is built on it and so is destroyed first.
  HeadlessHost host;
  zyncmd::CommandManager commands{host};
  const TemporaryDirectory directory;

 private:
  double place_ = 0;  // in metres along each axis
};

TEST_F(OutOfDate, IsEveryGridThatAnEditOfAnObjectChanges) {
  const auto onlyShows = [](const zyndata::Property& setting) {
    constexpr std::string_view names[] = {"name", "note", "hide", "visualizationState", "transparency"};
    return setting.valueType == zyndata::ValueType::unit ||
           std::ranges::find(names, setting.key.name) != std::end(names);
  };
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  const EveryEdit edits("geometry");
  int all = 0, valid = 0;  // grids
  makeEveryGeometry(host, directory.path, [&](GuiInterface& node) {
    leaveAlone(objectOf(node));
    // Taken once for each object, after it was moved. It stays right for the edits that follow, as
    // each one that changes something is undone before the next.
    const std::string before = gridText();
    std::size_t way = 0;
    for (std::size_t i = 0;; ++way) {
      zyncoreinterface::SelectionDependantState shown;
      // Asked for again at every turn, as an edit and its undo can replace the settings that an
      // earlier list points to.
      manager.getSelectionDependantState({&node}, shown);
      const std::vector<zyndata::Property*> settings = zynscript::settingsOf(*shown.getDataSet());
      if (i == settings.size()) break;
      if (!settings[i]->valid || way == EveryEdit::countWays(*settings[i])) {
        // The loop adds one to way after this, and the largest value wraps round to 0, so the next
        // setting starts with its first way.
        ++i, way = static_cast<std::size_t>(-1);
        continue;
      }
      const bool isShown = onlyShows(*settings[i]);
      zynscript::XMLNode element = edits.change(*settings[i], way);
      if (element.getName().empty()) continue;
      element.addChild(zynscript::XMLNode("geometry_name")).addAttribute("name", node.getNodeName());
      SCOPED_TRACE(zynscript::writeXML(element));
      commands.dropCommands();
      const Marks marks = marksOf([&] { ScriptRun(commands, zynscript::writeXML(element)); });
      // An edit that was refused or changed nothing says nothing about marks, and there is no
      // command to undo.
      if (host.project.state.modified == 0) continue;
      ++all;
      EXPECT_TRUE(!isShown || marks == Marks()) << marks;
      // An unmarked grid must come out the same when it is calculated again. The reverse is not
      // asked here: a marked grid may still be equal.
      if (marks.grid == 0) {
        ++valid;
        EXPECT_EQ(gridText(), before);
      }
      bool isUndone = false;
      // Taking an edit back puts the same things out of date as making it. The lambda also stores
      // whether there was anything to undo, which is why that is checked afterwards.
      EXPECT_EQ(marksOf([&] { isUndone = commands.undo(); }), marks);
      EXPECT_TRUE(isUndone);
    }
  });
  // Without this, marking the grid at every edit would pass the checks above.
  EXPECT_GT(valid, all / 3);
}

// The sheet of an object, a numbered request and an object that is switched off.
TEST_F(OutOfDate, IsTheSameInWhateverWayAnAttributeIsAttached) {
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  AttributeAssignment requests(host.project);
  int compared = 0;
  makeEveryGeometry(host, directory.path, [&](GuiInterface& node) {
    PRJTransfObj& object = objectOf(node);
    for (const AttributeRule& rule : attributeRules) {
      if (!rule.isForHost || !object.offersAttribute(rule.type)) continue;
      // back() needs at least one attribute of the type; SetUp has made one for the same rules
      // that are let through here.
      PRJProperty& attribute = *host.project.attributeLibrary.all(rule.type).back();
      AssignmentRecord request{.object = object.getSerial(), .attribute = attribute.getIdentity(), .type = rule.type};
      for (const bool isOff : {false, true}) {
        if (isOff && !object.canBeDeactivated()) continue;
        object.state.deactivated = isOff;
        SCOPED_TRACE(node.getNodeName() + (isOff ? " off, with " : " with ") + attribute.getName());
        // Chooses an attribute as a user does on the sheet, or none if chosen is null. The answer
        // is true just when the sheet offers a valid entry, the data was accepted and something
        // was really replaced, which is what a filled kept stands for.
        const auto chooseOnSheet = [&](const Interface::IProperty* chosen) {
          const auto set = node.asGeometry()->getGeometryDataSet(false);
          auto& attachments = dynamic_cast<zyndata::LocationDataSet&>(*set).getAttachmentDataSet();
          zyndata::AttachmentProperty* const setting = attachments.entryFor(rule.type);
          if (!setting || !setting->valid) return false;
          setting->setAttachment(chosen, false);
          zyncoreinterface::KeptData kept;
          return manager.setData({&node}, *set, kept) && !kept.empty();
        };
        // Both ways have to start from an object without the attribute, or the second would find
        // nothing to change and leave no marks.
        requests.unassignAttribute(request);
        bool isTaken = false;
        const Marks bySheet = marksOf([&] { isTaken = chooseOnSheet(&attribute); });
        if (!isTaken) continue;
        requests.unassignAttribute(request);
        const Marks byRequest = marksOf([&] { isTaken = requests.assignAttribute(request); });
        if (!isTaken) continue;
        ++compared;
        EXPECT_EQ(bySheet, byRequest);
        // A deactivated object may leave no marks, but an active one has to leave some.
        EXPECT_TRUE(isOff || byRequest != Marks()) << "no `whenAttached` in AttributeRules.h";
        const Marks offBySheet = marksOf([&] { isTaken = chooseOnSheet(nullptr); });
        if (!isTaken) continue;
        // The sheet has just detached the attribute, so it is attached again, outside the marks,
        // for the request to detach.
        requests.assignAttribute(request);
        EXPECT_EQ(offBySheet, marksOf([&] { requests.unassignAttribute(request); }));
      }
      object.state.deactivated = false;
    }
  });
  EXPECT_GT(compared, 100);
}

TEST_F(OutOfDate, IsNothingThatIsShownInAnotherUnit) {
  namespace settings = zyncmd::settings;
  // Gives the transient solution an end time, a patch and a save time, so that its block has such
  // entries with units, too.
  ScriptRun(commands, "<modify_transient_solution><overall solution_enabled='true' total_end_time='9'/>" +
                          timePatch("A", 0) + "<save_time save_time_value='4'/></modify_transient_solution>");
  int compared = 0;
  for (const auto* const block : {&settings::units, &settings::modelConfig, &settings::solar, &settings::visibility,
                                  &settings::concentrations, &settings::solverControl, &settings::transientSolution}) {
    SCOPED_TRACE(block->name);
    for (std::size_t i = 0;; ++i) {
      // The set is fetched anew for each index, as the call below can have replaced what it held.
      zyndata::DataSet& set = *block->get(host);
      const std::vector<zyndata::Property*> all = zynscript::settingsOf(set);
      if (i >= all.size()) break;
      if (!all[i]->valid || all[i]->valueType != zyndata::ValueType::unit || !changeValue(*all[i])) continue;
      SCOPED_TRACE(all[i]->key.name);
      std::unique_ptr<zyndata::DataSet> replaced;
      EXPECT_EQ(marksOf([&] { block->set(host, set, replaced); }), Marks());
      if (replaced) ++compared;
    }
  }
  EXPECT_GT(compared, 20);
}

// Nothing of it could be built before.
TEST_F(OutOfDate, IsTheGridOfADieThatGetsItsFirstMaterial) {
  zyninterface::ConstructionRecords made;
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  ASSERT_TRUE(manager.createNodes(geometryTypeOf(TypeCode::die)->interfaceType, manager.getSelection(), made, ""));
  auto& die = dynamic_cast<GODie&>(objectOf(*manager.getGuiNodeInterface(made.front()->id)));
  AssignmentRecord request;
  request.object = die.getSerial();
  request.type = AttributeType::material;
  // Read before the material is detached, as the die cannot name it afterwards.
  request.attribute = die.getAttachedMaterial()->entity().getIdentity();
  die.detachAttribute(request.type);
  DieRecord record = die.getRecord();
  // The material is held in two places, as an attachment and in the die's record, and the die has
  // none until both are empty.
  record.material = {};
  die.setFromRecord(record);
  AttributeAssignment requests(host.project);
  EXPECT_EQ(marksOf([&] { requests.assignAttribute(request); }).grid, 1u);
  // The same material a second time changes nothing, so the grid stays valid.
  EXPECT_EQ(marksOf([&] { requests.assignAttribute(request); }).grid, 0u);
}

}  // namespace
