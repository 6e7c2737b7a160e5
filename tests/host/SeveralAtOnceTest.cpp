// Of several things that take one edit, each takes it as if it were edited alone.
#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <sstream>

#include "HeadlessHost.h"
#include "ProjectText.h"
#include "commands/CommandManager.h"
#include "commands/NodeUtilities.h"
#include "model/GeometrySearch.h"
#include "model/operations/GeometryTypes.h"
#include "support/ScriptRun.h"
#include "support/SettingsEdits.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

using zyncoreinterface::GuiInterface;
using zyncoreinterface::Nodes;
using zynscript::Outcome;
using zynscript::XMLNode;

class SeveralAtOnce : public testing::Test {
 protected:
  HeadlessHost host;
  zyncmd::CommandManager commands{host};
  std::mt19937 random{7};

  ScriptRun run(const std::string& elements) { return ScriptRun(commands, elements); }
  std::string model() { return zynscript::writeXML(writeProject({}, host.project, host)); }
  template <class T>
  const T& any(const std::vector<T>& all) {
    return all[random() % all.size()];
  }
  // One of all settings of the node, with another value: the text of an edit without its nodes. Empty: there is none.
  std::string anyEdit(zyninterface::GuiNodeInterfaceManager& manager, GuiInterface& node, const char* command) {
    zyncoreinterface::SelectionDependantState values;
    manager.getSelectionDependantState({&node}, values);
    std::vector<zyndata::Property*> settings;
    values.getDataSet()->getProperties(settings);
    zyndata::Property& setting = *any(settings);
    auto* const attachment = dynamic_cast<zyndata::AbstractNameChoiceProperty*>(&setting);
    if (attachment) {
      std::uint64_t chosen;
      std::vector<std::string> names;
      attachment->getChoices(chosen, names);
      if (names.empty() || !attachment->setValue(static_cast<unsigned>(random() % names.size()))) return {};
    } else if (!changeValue(setting)) {
      return {};
    }
    XMLNode element{std::string(command)};
    zynscript::NewValueCommandArgument argument(setting, "new_value");
    argument.setSingleXMLNodeMode();
    argument.provideXMLForLog(element);
    std::string text = zynscript::writeXML(element);
    const std::size_t unit = text.find(" unit=");
    if (unit != std::string::npos && random() % 2 == 0) text.erase(unit, text.find('"', unit + 7) + 1 - unit);
    return text;
  }
  // The same of three nodes in one command, and of each in turn.
  void compare(const std::string& edit, const std::vector<std::string>& names) {
    const std::string start = edit.substr(0, edit.find("/>")) + '>', name = edit.substr(1, edit.find(' ') - 1);
    const std::string end = "</" + name + '>', before = model();
    const ScriptRun together = run(start + names[0] + names[1] + names[2] + end);
    const std::string after = model();
    if (together.last == Outcome::done) {
      ASSERT_TRUE(commands.undo());
      EXPECT_EQ(difference(before, model()), "") << edit;
      ASSERT_TRUE(commands.redo());
      EXPECT_EQ(difference(after, model()), "") << edit;
      ASSERT_TRUE(commands.undo());
    }
    EXPECT_EQ(difference(before, model()), "") << edit;
    std::vector<std::string> inAnyOrder = names;
    std::ranges::shuffle(inAnyOrder, random);
    int done = 0;
    for (const std::string& one : inAnyOrder) done += run(start + one + end).last == Outcome::done;
    EXPECT_EQ(difference(after, model()), "") << edit << names[0] << names[1] << names[2];
    EXPECT_EQ(together.last == Outcome::done, done > 0) << edit << together.reason;
    while (done-- > 0) ASSERT_TRUE(commands.undo());
    EXPECT_EQ(difference(before, model()), "") << edit;
  }
  static std::string difference(const std::string& a, const std::string& b) {
    std::istringstream first(a), second(b);
    std::string was, is;
    while (std::getline(first, was) && std::getline(second, is)) {
      if (was != is) return was + " became " + is;
    }
    return a.size() == b.size() ? "" : "the end";
  }
  std::string pathOf(GuiInterface& node) {
    XMLNode holder("holder");
    zynscript::NodeNameCommandArgument("geometry_name", &node).provideXMLForLog(holder);
    return zynscript::writeXML(holder.getChildren()[0]);
  }
  std::string nameOf(GuiInterface& attribute) {
    XMLNode holder("holder");
    zynscriptmodel::AttributeNameCommandArgument(dynamic_cast<zyninterface::GuiAttributeInterface&>(attribute),
                                                 host.getGuiAttributeInterfaceManager())
        .provideXMLForLog(holder);
    return zynscript::writeXML(holder.getChildren()[0]);
  }

  void createAttributes(int ofEachType) {
    auto& manager = host.getGuiAttributeInterfaceManager();
    for (const AttributeRule& rule : attributeRules) {
      for (int i = 0; rule.isForHost && i < ofEachType; ++i) manager.createAttribute(rule.type, false);
    }
  }
  Nodes createGeometry() {
    const TemporaryDirectory directory;
    const std::string map = directory.path / "net.csv";
    writeTextFile(map, "Net VCC\nLayerCount = 1\nLayer: 0,TOP,0,1\nN_x = 1\nN_y = 1\n");
    auto& manager = host.getGuiGeometryNodeInterfaceManager();
    std::vector<const GeometryType*> types;
    for (const GeometryType& type : geometryTypes()) {
      if (type.interfaceType != zyncoreinterface::noInterfaceType) types.push_back(&type);
    }
    Nodes all;
    for (int turn = 0; turn < 4 && !types.empty(); ++turn) {  // what contains another one comes first
      std::erase_if(types, [&](const GeometryType* type) {
        Nodes places{manager.getRootNodes().front()};
        places.insert(places.end(), all.begin(), all.end());
        zyninterface::ConstructionRecords made;
        for (GuiInterface* const place : places) {
          if (!made.empty() || !place->asGeometry()->getPrjTransfObj()->canContainType(type->typeCode)) continue;
          manager.createNodes(type->interfaceType, {place}, made, type->makeFromFile ? map : "");
        }
        if (!made.empty()) all.push_back(manager.getGuiNodeInterface(made.front()->id));
        return !made.empty();
      });
    }
    return all;
  }
};

TEST_F(SeveralAtOnce, GeometryTakesAnEditAsIfEachWereAlone) {
  createAttributes(2);
  const Nodes all = createGeometry();
  ASSERT_GT(all.size(), 30u);
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  int compared = 0;
  for (int round = 0; round < 60; ++round) {
    Nodes three;
    while (three.size() < 3) {
      GuiInterface* const next = any(all);
      Nodes with = three, topmost;
      with.push_back(next);
      zyncmd::filterTopmostNodes(with, topmost);
      if (topmost.size() == three.size() + 1) three = with;
    }
    const std::string edit = anyEdit(manager, *three[0], "modify_geometry");
    if (edit.empty()) continue;
    ++compared;
    compare(edit, {pathOf(*three[0]), pathOf(*three[1]), pathOf(*three[2])});
    if (HasFailure()) break;
  }
  EXPECT_GT(compared, 20);
}

TEST_F(SeveralAtOnce, AttributesTakeAnEditAsIfEachWereAlone) {
  createAttributes(3);
  auto& manager = host.getGuiAttributeInterfaceManager();
  Nodes all = manager.getRootNodes();
  int compared = 0;
  for (int round = 0; round < 60; ++round) {
    std::vector<std::string> three;
    GuiInterface* const first = any(all);
    three.push_back(nameOf(*first));
    while (three.size() < 3) {
      GuiInterface* const next = any(all);
      const bool isAlike = next->getId().type == first->getId().type || random() % 20 == 0;
      if (isAlike && std::ranges::find(three, nameOf(*next)) == three.end()) three.push_back(nameOf(*next));
    }
    const std::string edit = anyEdit(manager, *first, "modify_attribute");
    if (edit.empty()) continue;
    ++compared;
    compare(edit, three);
    if (HasFailure()) break;
  }
  EXPECT_GT(compared, 20);
}

}  // namespace
