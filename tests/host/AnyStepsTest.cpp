// Whatever users do, in whatever order: undo and redo go through the same models, and what leaves no step has changed
// nothing. So does what others do meanwhile, whose changes stay.
#include <gtest/gtest.h>

#include <random>

#include "AllAccounts.h"
#include "EveryEdit.h"
#include "EveryNode.h"
#include "PlainCommands.h"
#include "commands/CommandManager.h"
#include "host/stored/ProjectText.h"
#include "project/operations/ObjectTree.h"
#include "support/ScriptRun.h"
#include "support/TemporaryDirectory.h"

namespace {

// Keeps its own record of models beside the command manager's steps. `now_` is the present model,
// `done_` holds with each step the model before it, and `undone_` the one after it, so that each
// undo or redo can be checked in full.
class AnySteps : public testing::Test {
 protected:
  using Node = zyncoreinterface::GuiInterface;

  // All that the project holds, and as it would be stored.
  struct Model {
    explicit Model(Project& project) : accounts(project), text(zynscript::writeXML(writeProject({}, project))) {}
    std::string difference(const Model& other) const {
      const std::string names = accounts.difference(other.accounts);
      // The stored text counts only if no account differs; a named account tells more than a text
      // that differs.
      return names.empty() && text != other.text ? "what is stored" : names;
    }
    AllAccounts accounts;
    std::string text;
  };
  struct Done {
    std::string element;
    Model other;  // the one before it, or after it once it is undone
  };

  template <class List>
  auto& anyOf(List&& list) {
    return list[random_() % std::size(list)];
  }
  Node& anyObject() {
    // Objects without a node are drawn again. Names may be shared, so the node has to lead back to
    // the very object.
    for (;;) {
      const PRJTransfObj* const object = anyOf(objectsOf(host_.project));
      for (Node* const node : geometry_.findByName(object->getName())) {
        if (node->asGeometry()->getPrjTransfObj() == object) return *node;
      }
    }
  }
  Node& anyAttribute() { return *anyOf(attributes_.getRootNodes()); }

  std::string plainCommand() {
    return fillIn(anyOf(plainCommands),
                  [this](char letter) { return (letter == '#' ? anyAttribute() : anyObject()).getNodeName(); });
  }
  // Any setting of the node; "": none that can be changed so. `use` gets the data set with the change.
  template <class Use>
  std::string edit(zyninterface::GuiNodeInterfaceManager& manager, Node& node, const char* kind, Use use) {
    // The change is made in a data set of this call's own, and returned as the element that would
    // make it. The model stays as it is unless `use` hands the set to a manager.
    const EveryEdit edits(kind);
    zyncoreinterface::SelectionDependantState values;
    manager.getSelectionDependantState({&node}, values);
    zyndata::Property& setting = *anyOf(zynscript::settingsOf(*values.getDataSet()));
    const std::size_t ways = setting.valid ? edits.countWays(setting) : 0;
    if (ways == 0) return "";
    zynscript::XMLNode element = edits.change(setting, random_() % ways);
    if (element.getName().empty()) return "";
    element.addChild(zynscript::XMLNode(std::string(kind) + "_name")).addAttribute("name", node.getNodeName());
    use(*values.getDataSet());
    return zynscript::writeXML(element);
  }
  std::string anyCommand() {
    const auto nothingElse = [](auto&) {};
    const std::size_t way = random_() % 5;
    return way < 2    ? plainCommand()
           : way == 2 ? edit(attributes_, anyAttribute(), "attribute", nothingElse)
                      : edit(geometry_, anyObject(), "geometry", nothingElse);
  }

  // Takes one step back, or does it again.
  void step(bool isUndo) {
    std::vector<Done>&from = isUndo ? done_ : undone_, &to = isUndo ? undone_ : done_;
    const bool isDone = isUndo ? commands_.undo() : commands_.redo();
    ASSERT_EQ(isDone, !from.empty());
    if (!isDone) return;
    SCOPED_TRACE((isUndo ? "undo " : "redo ") + from.back().element);
    ASSERT_EQ(from.back().other.difference(Model(host_.project)), "");
    // The record now keeps the model that was left, which is what the step in the other direction
    // has to reach.
    std::swap(from.back().other, now_);
    to.push_back(std::move(from.back()));
    from.pop_back();
  }
  void runAny() {
    const std::string element = anyCommand();
    if (element.empty()) return;
    SCOPED_TRACE(element);
    const ScriptRun run(commands_, element);
    Model after(host_.project);
    const std::string difference = now_.difference(after);
    // Nothing is recorded, whatever the outcome. If the command did leave a step, a later undo
    // would meet it where another one, or none, is expected.
    if (difference.empty()) return;
    ASSERT_EQ(run.last, zynscript::Outcome::done) << run.reason << ' ' << difference;
    std::swap(now_, after);
    // After the swap `after` holds the model from before the command.
    done_.push_back({element, std::move(after)});
    undone_.clear();
  }
  // Others edit an object. What was done before can be undone, and then done again upon their change.
  void changeBesides() {
    const auto apply = [this](Node& node) {
      return [&](zyndata::DataSet& set) {
        zyncoreinterface::KeptData nobodyUndoes;
        geometry_.setData({&node}, set, nobodyUndoes);
      };
    };
    Node& node = anyObject();
    // The edit takes place here, while the text for the trace is put together: `use` gives the
    // data set to the manager directly, and the command manager gets no step.
    SCOPED_TRACE("besides " + edit(geometry_, node, "geometry", apply(node)));
    const Model present(host_.project);
    int steps = 0;
    while (steps < 3 && commands_.undo()) ++steps;
    for (int i = 0; i < steps; ++i) EXPECT_TRUE(commands_.redo());
    ASSERT_EQ(present.difference(Model(host_.project)), "");
    // The recorded models lack the change from outside, so none of them could be compared from
    // here on.
    commands_.dropCommands();
    done_.clear(), undone_.clear();
    now_ = present;
  }

  // Others delete for good what steps were about, or what is around it.
  void deleteBesides() {
    const PRJTransfObj* const object = anyOf(objectsOf(host_.project));
    SCOPED_TRACE("without " + object->getPathName());
    const bool isGone = ObjectTree(host_.project).deleteObject(object->getSerial()) == 1;
    if (!isGone) return;
    // Steps must still report success when their object is gone, in both directions; their models
    // are not compared.
    for (const bool isUndo : {true, false, true}) {
      for (std::size_t i = 0; i < done_.size(); ++i) EXPECT_TRUE(isUndo ? commands_.undo() : commands_.redo());
      EXPECT_FALSE(isUndo && commands_.undo());
    }
    commands_.dropCommands();
    done_.clear(), undone_.clear();
    now_ = Model(host_.project);
  }

  void SetUp() override {
    for (const AttributeRule& rule : attributeRules) {
      if (rule.isForHost) attributes_.createAttribute(rule.type, false);
    }
    makeEveryGeometry(host_, directory_.path, [](auto&) {});
    makeBoardsOnBoards(commands_);
    makeEveryGeometry(host_, directory_.path, [](auto&) {});
    // Setting up must not be undone, so its steps go before the first model is recorded.
    commands_.dropCommands();
    now_ = Model(host_.project);
  }

  // The order matters: the managers and `now_` are initialized from `host_`, so it stands before
  // them.
  HeadlessHost host_;
  zyncmd::CommandManager commands_{host_};
  HostGeometryManager& geometry_ = host_.getGuiGeometryNodeInterfaceManager();
  HostAttributeManager& attributes_ = host_.getGuiAttributeInterfaceManager();
  const TemporaryDirectory directory_;
  std::mt19937 random_{static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};  // --gtest_random_seed=7 tries others
  Model now_{host_.project};
  std::vector<Done> done_, undone_;
};

TEST_F(AnySteps, GoThroughTheSameModelsBackAndForth) {
  // A failed ASSERT leaves only the helper it stands in, so the loop itself has to stop; `now_`
  // may no longer fit after a failure.
  for (int i = 0; i < 600 && !HasFailure(); ++i) {
    // Out of 20 draws on average: 1 change and 1 deletion by others, 4 undo, 3 redo and 11
    // commands.
    const std::size_t way = random_() % 20;
    way == 0 ? changeBesides() : way == 1 ? deleteBesides() : way < 9 ? step(way < 6) : runAny();
  }
}

}  // namespace
