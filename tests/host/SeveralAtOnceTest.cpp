// Of several things that take one edit, each takes it as if it were edited alone.
#include <gmock/gmock.h>

#include <algorithm>
#include <boost/algorithm/string/erase.hpp>
#include <random>
#include <sstream>

#include "EveryEdit.h"
#include "attributes/PRJControlP.h"
#include "attributes/PRJSurfaceP.h"
#include "commands/AttributePropertyCommands.h"
#include "commands/CommandManager.h"
#include "commands/CurveModifyCommand.h"
#include "commands/ModifyGeometryPropertyCommand.h"
#include "commands/NodeUtilities.h"
#include "commands/TableGeometryCommands.h"
#include "datasets/LocationDataSet.h"
#include "host/HeadlessHost.h"
#include "host/stored/ProjectText.h"
#include "model/GeometrySearch.h"
#include "project/operations/GeometryTypes.h"
#include "support/ScriptRun.h"
#include "support/SettingText.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

using zyncoreinterface::GuiInterface;
using zyncoreinterface::Nodes;
using zynscript::Outcome;
using zynscript::XMLNode;

// The commands by which a window edits what its sheet shows.
template <class Modify, class ModifyCurve, class CreateRow, class DeleteRow, class ModifyCell>
std::unique_ptr<zynscript::Command> windowCommand(const zyndata::Property& edited, const XMLNode& edit) {
  // The kind of property decides first: a chart gets the curve command and a plain setting the
  // modify command. For a table the attributes of the edit decide. A row together with a column
  // means a cell. An element that deletes a row has only the row, which has been read by then
  // although isCell is false, so row="2" deletes row 2.
  const auto* const table = dynamic_cast<const zyndata::TableProperty*>(&edited);
  const auto* const chart = dynamic_cast<const zyndata::GraphProperty*>(&edited);
  if (chart) return std::make_unique<ModifyCurve>(*chart);
  if (!table) return std::make_unique<Modify>(edited);
  int row = 0, column = 0;
  const bool isCell = edit.getAttribute("row", row) && edit.getAttribute("column", column);
  if (isCell) return std::make_unique<ModifyCell>(*table, row, column);
  if (edit.getName().find("create") != std::string::npos) return std::make_unique<CreateRow>(*table);
  return std::make_unique<DeleteRow>(*table, row);
}
struct GeometryWindows {
  static constexpr const char* kind = "geometry";
  // The five commands have to stand in the order of windowCommand's template parameters: setting,
  // curve, new row, deleted row, cell.
  static constexpr auto commandFor =
      windowCommand<zyncmd::ModifyGeometryPropertyCommand, zyncmd::CurveModifyGeometryCommand,
                    zyncmd::TableCreateRowGeometryCommand, zyncmd::TableDeleteRowGeometryCommand,
                    zyncmd::TableModifyRowGeometryCommand>;
};
struct AttributeWindows {
  static constexpr const char* kind = "attribute";
  static constexpr auto commandFor =
      windowCommand<zyncmd::ModifyAttributePropertyCommand, zyncmd::CurveModifyAttributeCommand,
                    zyncmd::TableCreateRowAttributeCommand, zyncmd::TableDeleteRowAttributeCommand,
                    zyncmd::TableModifyRowAttributeCommand>;
};

// Checks that one edit of several nodes gives the same project as the same edit of each node in
// turn, by script and in a window. The whole project is written as text before and after, and the
// texts are compared line by line. Edits are either drawn at random or listed with the values
// expected. The helpers undo what they compared, so that the next comparison starts from a known
// state, and they drop older steps first so that undo reaches only their own.
class SeveralAtOnce : public testing::Test {
 protected:
  const TemporaryDirectory directory;
  HeadlessHost host;
  zyncmd::CommandManager commands{host};
  // With the test flag at its default of 0 the seed is 7, so runs repeat the same edits. Another
  // random seed given to the test program tries others, and the same seed brings a failure back.
  std::mt19937 random{7u + static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};

  ScriptRun run(const std::string& elements) { return ScriptRun(commands, elements); }
  // An assembly that was ignored for a while belongs to the running analysis alone.
  std::string model() {
    // The yardstick for all comparisons: the written project, followed by what the sheets of the
    // sources show. Whatever is removed or missing here can change without a test noticing.
    std::string text = zynscript::writeXML(writeProject({}, host.project));
    boost::erase_all(text, " availabilityMask=\"1\"");
    return text + shownVariables();
  }
  // Which variable each source shows belongs to its sheet alone.
  std::string shownVariables() {
    auto& manager = host.getGuiAttributeInterfaceManager();
    std::string text;
    for (GuiInterface* const source : manager.getAttributes(AttributeType::source)) {
      zyncoreinterface::SelectionDependantState values;
      manager.getSelectionDependantState({source}, values);
      text += source->getNodeName() + " shows " +
              textOf(*zynscript::getPropertyFromName(values.getPropertySheet(), "sourceType")) + '\n';
    }
    return text;
  }
  template <class T>
  const T& any(const std::vector<T>& all) {
    // The list must not be empty, since the remainder of a division by zero is undefined.
    return all[random() % all.size()];
  }
  // Changes any setting in any way, and answers an element that does the same; empty: there is none.
  XMLNode changeAny(zyndata::DataSet& values, const std::string& kind, zyndata::Property*& setting) {
    std::vector<zyndata::Property*> settings = zynscript::settingsOf(values);
    const auto isPlain = [](const zyndata::Property* one) {
      return one->valueType != zyndata::ValueType::table && !dynamic_cast<const zyndata::GraphProperty*>(one);
    };
    // Tables and charts would seldom be drawn among many plain settings, so half of the time the
    // plain ones are taken out. This is done only when something else is there, because any()
    // cannot draw from an empty list.
    const bool hasOthers = !std::ranges::all_of(settings, isPlain);
    if (hasOthers && random() % 2 == 0) std::erase_if(settings, isPlain);
    setting = any(settings);
    // With no way to change the setting, an element without a name is answered, which the callers
    // test for. It also keeps the remainder below from dividing by zero.
    const std::size_t ways = EveryEdit::countWays(*setting);
    return ways == 0 ? XMLNode("") : EveryEdit(kind).change(*setting, random() % ways);
  }
  // An edit of the node, without its name. Empty: there is none.
  std::string anyEdit(zyninterface::GuiNodeInterfaceManager& manager, GuiInterface& node, const std::string& kind) {
    // The change is made in a selection state of its own and not passed on to the node. Only the
    // element that describes it is used.
    zyncoreinterface::SelectionDependantState values;
    manager.getSelectionDependantState({&node}, values);
    zyndata::Property* setting;
    const XMLNode element = changeAny(*values.getDataSet(), kind, setting);
    std::string text = element.getName().empty() ? "" : zynscript::writeXML(element);
    const std::size_t unit = text.find(" unit=");
    // Half of the edits lose their unit, so that numbers without one are tried as well. The
    // opening quote is at unit + 6, so the search from unit + 7 finds the closing one, and
    // everything through it goes: 10 characters for a unit of mm, with the space before it.
    if (unit != std::string::npos && random() % 2 == 0) text.erase(unit, text.find('"', unit + 7) + 1 - unit);
    return text;
  }
  static std::string withNames(const std::string& edit, const std::string& names) {
    // The closing tag is built from the first word of the edit. If the edit has that tag, the
    // names go in just before it, after the children that are there. If not, the short form is
    // opened up: <inflate_grid/> becomes <inflate_grid>, the names and </inflate_grid>.
    const std::string end = "</" + edit.substr(1, edit.find_first_of(" />") - 1) + '>';
    const std::size_t place = edit.rfind(end);
    return place == std::string::npos ? edit.substr(0, edit.rfind("/>")) + '>' + names + end
                                      : edit.substr(0, place) + names + end;
  }
  // One step when something has changed, and else none. It goes back and forth to the last bit, and is taken back then.
  void expectStep(const std::string& before, const std::string& after, const std::string& edit) {
    // The caller has to drop older commands before the edit. Otherwise an edit without effect
    // would undo a step from before it and be taken for a change. At the end the project is back
    // at the earlier state, whether there was a step or not.
    const bool isStep = commands.undo();
    EXPECT_EQ(isStep, before != after) << edit;
    EXPECT_EQ(difference(before, model()), "") << edit;
    if (!isStep) return;
    EXPECT_TRUE(commands.redo());
    EXPECT_EQ(difference(after, model()), "") << edit;
    EXPECT_TRUE(commands.undo());
    EXPECT_EQ(difference(before, model()), "") << edit;
  }
  // The same of three nodes in one command, and of each in turn.
  void compare(const std::string& edit, const std::vector<std::string>& names) {
    // Takes exactly three names. The edit of all three is undone by expectStep, so the single
    // edits start from the same project.
    const std::string before = model(), all = names[0] + names[1] + names[2];
    commands.dropCommands();
    const ScriptRun together = run(withNames(edit, all));
    const std::string after = model();
    expectStep(before, after, edit + all);
    std::vector<std::string> inAnyOrder = names;
    // The order must not matter when each node is edited alone, so it is drawn anew each time.
    std::ranges::shuffle(inAnyOrder, random);
    bool isDone = false;
    // The run stands to the left of the or, because on the right it would be skipped as soon as
    // one node had taken the edit.
    for (const std::string& one : inAnyOrder) isDone = run(withNames(edit, one)).last == Outcome::done || isDone;
    EXPECT_EQ(difference(after, model()), "") << edit << all;
    // The common command counts as done as soon as at least one of the three takes the edit, even
    // if the others refuse it.
    EXPECT_EQ(together.last == Outcome::done, isDone) << edit << all << together.reason;
    while (commands.undo()) continue;
    EXPECT_EQ(difference(before, model()), "") << edit << all;
    // This edit stays. Nodes that were all new would agree too easily, and in later rounds a
    // setting may be allowed for one and refused for another.
    run(withNames(edit, any(names)));  // from now on they differ
  }
  // The same of a window, whose log says what it did.
  template <class Windows, class Manager>
  void compareWindow(Manager& manager, const Nodes& nodes) {
    // Here the values of the selected sheet itself are changed, as by a user, and the command then
    // takes them from there.
    manager.select(nodes);
    zyndata::Property* edited;
    const XMLNode edit = changeAny(*manager.getSelectionDependantStatePtr()->getDataSet(), Windows::kind, edited);
    if (edit.getName().empty()) return;
    const std::string before = model();
    std::string log;
    commands.dropCommands();
    // Assigns instead of appending, so only the last reported element is kept. The callback refers
    // to a local string and is therefore removed again before this method returns; that also keeps
    // undo, redo and the second run from overwriting the log.
    commands.setLog([&](const XMLNode& element) { log = zynscript::writeXML(element); });
    commands.registerCommand(Windows::commandFor(*edited, edit));
    commands.setLog({});
    const std::string after = model();
    expectStep(before, after, zynscript::writeXML(edit) + log);
    if (log.empty()) return;
    // expectStep has undone the edit, so the log is run on the project that the window started
    // from and has to lead to the same result.
    const ScriptRun again = run(log);
    EXPECT_EQ(again.last, Outcome::done) << log;
    const auto tells = [&](const char* text) { return again.reason.find(text) != std::string::npos; };
    // The log may be taken with a remark, but only with one of these: that it is taken in part,
    // has no effect or that something stays. Any other reason is a failure, even if the project
    // comes out right.
    const bool isTaken = again.reason.empty() || tells(" is taken in part");
    EXPECT_TRUE(isTaken || tells(" has no effect ") || tells(" stays ")) << again.reason << log;
    EXPECT_EQ(difference(after, model()), "") << log;
    while (commands.undo()) continue;
  }
  // What each of some nodes shows of a setting after the edit of them all.
  struct EditOfSeveral {
    // The setup is run by the test and not by expectOwnRules. The entries of shown belong to the
    // names at the same place, and an empty one means that the sheet of that node lacks the
    // setting. The reason is only the expected beginning, so an empty one allows any.
    std::string setup, edit;
    std::vector<std::string> names;
    std::string setting;
    std::vector<std::string> shown;
    std::string reason = {};
  };
  // By script, and the same in a window whose sheet offers it.
  template <class Windows, class Manager>
  void expectOwnRules(Manager& manager, const EditOfSeveral& one) {
    Nodes nodes;
    std::string named, log;
    for (const std::string& name : one.names) {
      nodes.push_back(manager.findByName(name).front());
      named += nodes.back()->asGeometry() ? pathOf(*nodes.back()) : nameOf(*nodes.back());
    }
    commands.dropCommands();
    const std::string start = model();
    commands.setLog([&](const XMLNode& element) { log = zynscript::writeXML(element); });
    const ScriptRun edited = run(withNames(one.edit, named));
    commands.setLog({});
    EXPECT_EQ(edited.last, Outcome::done);
    EXPECT_THAT(edited.reason, testing::StartsWith(one.reason));
    const std::string after = model();
    EXPECT_NE(after, start);
    for (std::size_t i = 0; i < nodes.size(); ++i) {
      zyncoreinterface::SelectionDependantState values;
      manager.getSelectionDependantState({nodes[i]}, values);
      const auto* const setting = zynscript::getPropertyFromName(values.getPropertySheet(), one.setting);
      EXPECT_EQ(setting ? textOf(*setting) : "", one.shown[i]) << one.names[i];
      const std::string name = '"' + one.names[i] + '"';
      // A node has to be either in the log or in the reason, never in both or neither: whoever
      // refused the edit must not be logged as having taken it. The quotes belong to the search,
      // or "Block" would also be found in "Block:1".
      EXPECT_NE(log.find("name=" + name) == std::string::npos, one.reason.find(name) == std::string::npos) << log;
    }
    while (commands.undo()) continue;
    EXPECT_EQ(difference(start, model()), "");

    const XMLNode edit = zynscript::readXML(one.edit);
    std::string value;
    // Only a modify element with a new value can be entered in a sheet. Renaming, resizing and the
    // like are checked by script alone.
    if (!edit.getName().starts_with("modify_") || !edit.getAttribute("new_value", value)) return;
    manager.select(nodes);
    auto* const shown =
        zynscript::getPropertyFromName(manager.getSelectionDependantStatePtr()->getPropertySheet(), one.setting);
    // A sheet for several nodes may not offer a setting that only some of them have, and then
    // there is nothing to enter.
    if (!shown) return;
    auto* const number = dynamic_cast<zyndata::Number*>(shown);
    // A number is set as a bare number, without a unit, just as the script gives it. Other
    // settings take their text.
    EXPECT_TRUE(number ? number->setValue(std::stod(value)) : shown->setValueFromString(value));
    commands.registerCommand(Windows::commandFor(*shown, edit));
    EXPECT_EQ(difference(after, model()), "");
    while (commands.undo()) continue;
  }
  static std::string difference(const std::string& a, const std::string& b) {
    std::istringstream first(a), second(b);
    std::string was, is;
    // Answers the first pair of lines that differ, which is short enough for a failure message.
    // The loop ends with the shorter text, so a text that merely goes on after the other is told
    // by its size and reported as "the end".
    while (std::getline(first, was) && std::getline(second, is)) {
      if (was != is) return was + " became " + is;
    }
    return a.size() == b.size() ? "" : "the end";
  }
  std::string pathOf(GuiInterface& node) {
    // Lets the argument class write the name as it does for the log, so the scripts here name a
    // node in the same way as a logged command. The holder is only a parent to write into.
    XMLNode holder("holder");
    zynscript::NodeNameCommandArgument("geometry_name", &node).provideXMLForLog(holder);
    return zynscript::writeXML(holder.getChildren()[0]);
  }
  std::string nameOf(GuiInterface& attribute) {
    XMLNode holder("holder");
    // The cast is to a reference, so a node that is no attribute throws here instead of giving a
    // wrong name.
    zynscriptmodel::AttributeNameCommandArgument(dynamic_cast<zyninterface::GuiAttributeInterface&>(attribute),
                                                 host.getGuiAttributeInterfaceManager())
        .provideXMLForLog(holder);
    return zynscript::writeXML(holder.getChildren()[0]);
  }

  // The settings of the solver's variables, which stay from their first use on.
  void startVariables() {
    // Each text closes the quote of the property name and leaves that of the new value open,
    // because it is placed between the quotes of one attribute. Both edits are undone; only the
    // settings they started remain, and so they are there before the first comparison instead of
    // turning up as a difference.
    for (const char* const edit :
         {"densityType' new_value='idealGasLaw", "viscosityType' new_value='temperatureDependent"}) {
      run("<modify_attribute property_name='" + std::string(edit) +
          "'><attribute_name name='Air'/></modify_attribute>");
    }
    while (commands.undo()) continue;
  }
  void createAttributes(int ofEachType) {
    auto& manager = host.getGuiAttributeInterfaceManager();
    for (const AttributeRule& rule : attributeRules) {
      for (int i = 0; rule.isForHost && i < ofEachType; ++i) manager.createAttribute(rule.type, false);
    }
  }
  Nodes createGeometry() {
    // Some types can only be made from a file, and this small one serves them all.
    const std::string map = directory.path / "net.csv";
    writeTextFile(map, "Net VCC\nLayerCount = 1\nLayer: 0,TOP,0,1\nN_x = 1\nN_y = 1\n");
    auto& manager = host.getGuiGeometryNodeInterfaceManager();
    std::vector<const GeometryType*> types;
    for (const GeometryType& type : geometryTypes()) {
      if (type.interfaceType != zyncoreinterface::noInterfaceType) types.push_back(&type);
    }
    Nodes all;
    // A type can be made only once something that may contain it exists. Types that found no place
    // stay in the list for the next turn, when there are more places to try. After four turns the
    // rest is left out.
    for (int turn = 0; turn < 4 && !types.empty(); ++turn) {  // what contains another one comes first
      // The predicate does the work: it tries the root and all nodes made so far, stops at the
      // first that yields a node, and answers true so that the type leaves the list. Each type is
      // thus made at most once.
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
  startVariables();
  // Guards against a creation that fails quietly, which would leave the random choice with few
  // types to test.
  ASSERT_GT(all.size(), 30u);
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  int compared = 0;
  for (int round = 0; round < 15; ++round) {
    Nodes three;
    while (three.size() < 3) {
      // The new node is kept only if filterTopmostNodes drops none of the set. So no node of the
      // three lies inside another one, where an edit of the outer node could also change the inner
      // one and the two ways would not be comparable.
      GuiInterface* const next = any(all);
      Nodes with = three, topmost;
      with.push_back(next);
      zyncmd::filterTopmostNodes(with, topmost);
      if (topmost.size() == three.size() + 1) three = with;
    }
    // The edit is drawn from the sheet of the first node. The other two may lack the setting or
    // refuse the value, which is part of what is compared.
    const std::string edit = anyEdit(manager, *three[0], "geometry");
    if (edit.empty()) continue;
    ++compared;
    compare(edit, {pathOf(*three[0]), pathOf(*three[1]), pathOf(*three[2])});
    compareWindow<GeometryWindows>(manager, three);
    // After a failure the project may not be back where it was, so further rounds would only
    // report the same thing again.
    if (HasFailure()) break;
  }
  // Rounds without an edit are skipped, and a test that skipped them all would otherwise pass.
  EXPECT_GT(compared, 0);
}

TEST_F(SeveralAtOnce, AttributesTakeAnEditAsIfEachWereAlone) {
  createAttributes(3);
  auto& manager = host.getGuiAttributeInterfaceManager();
  Nodes all = manager.getRootNodes();
  startVariables();
  int compared = 0;
  for (int round = 0; round < 15; ++round) {
    Nodes three{any(all)};
    while (three.size() < 3) {
      GuiInterface* const next = any(all);
      // Mostly attributes of one type are taken together, since they share their settings. About
      // one in twenty of the others is let in as well, which tries mixed types and also lets the
      // loop end where a type has fewer than three attributes.
      const bool isAlike = next->getId().type == three[0]->getId().type || random() % 20 == 0;
      if (isAlike && std::ranges::find(three, next) == three.end()) three.push_back(next);
    }
    const std::string edit = anyEdit(manager, *three[0], "attribute");
    if (edit.empty()) continue;
    ++compared;
    compare(edit, {nameOf(*three[0]), nameOf(*three[1]), nameOf(*three[2])});
    compareWindow<AttributeWindows>(manager, three);
    if (HasFailure()) break;
  }
  EXPECT_GT(compared, 0);
}

// A choice for all faces reaches each of them, and undo brings back what was on the whole and what on each face.
TEST_F(SeveralAtOnce, FacesAreTheirObjectsOwn) {
  createAttributes(3);
  const auto named = [](const std::string& name) { return "<geometry_name name='" + name + "'/>"; };
  const auto choose = [&](const std::string& setting, const std::string& attribute, const std::string& names) {
    const ScriptRun chosen = run("<modify_geometry property_name='" + setting + "' new_value='" + attribute + "'>" +
                                 names + "</modify_geometry>");
    EXPECT_EQ(chosen.last, Outcome::done) << setting << chosen.reason;
  };
  for (const char* const type : {"cuboid", "thermoelectric_cooler", "cutout", "prism", "cylinder", "fan"}) {
    run("<create_geometry geometry_type='" + std::string(type) + "'/>");
  }
  const struct {
    std::string object, kind, attribute, others;
    std::vector<const char*> faces;
  } cases[] = {{"Block", "surface", "Surface", named("Fan") + named("Prism") + named("Cylinder"), {"X0High", "Y0Low"}},
               {"TEC", "surface", "Surface", named("Prism"), {"Z0High", "Z0Low"}},
               {"Cutout", "ambient", "Ambient", "", {"X0High", "X0Low", "Y0High", "Y0Low", "Z0High", "Z0Low"}}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.object);
    const PRJTransfObj& object =
        *host.getGuiGeometryNodeInterfaceManager().findByName(one.object).front()->asGeometry()->getPrjTransfObj();
    // The faces are first given an attribute one by one, so that the choice for all has something
    // to replace and undo something to bring back.
    for (const char* const face : one.faces) choose(one.kind + face, one.attribute, named(one.object));
    const std::string painted = model();
    const auto attributes = host.getGuiAttributeInterfaceManager().findByName(one.attribute + ":1");
    ASSERT_EQ(attributes.size(), 1u);
    choose(one.kind + "Attachment", one.attribute + ":1", one.others + named(one.object));
    // All six faces are asked, not only those painted before: the choice for all has to reach each
    // of them, whatever it held.
    for (int face = 1; face <= 6; ++face) {
      const auto* const attribute = object.getAttribute(attributes[0]->getId().type, face);
      EXPECT_STREQ(attribute ? attribute->entity().getName() : "", (one.attribute + ":1").c_str()) << face;
    }
    const std::string repainted = model();
    // The second turn undoes a step that was redone, which must restore the single faces just as
    // the first undo did.
    for (int turn = 0; turn < 2; ++turn) {
      EXPECT_TRUE(commands.undo());
      EXPECT_EQ(difference(painted, model()), "");
      EXPECT_TRUE(commands.redo());
      EXPECT_EQ(difference(repainted, model()), "");
    }
  }
}

// One sheet for a block and a prism offers the faces that both have. The others of the block follow a choice for all,
// and keep what they show when a single face gets another one.
TEST_F(SeveralAtOnce, FacesThatSomeLackAreNotForgotten) {
  run("<create_geometry geometry_type='cuboid'/><create_geometry geometry_type='prism'/>");
  createAttributes(3);
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  const Nodes both{manager.findByName("Block").front(), manager.findByName("Prism").front()};
  PRJTransfObj& block = *both[0]->asGeometry()->getPrjTransfObj();
  // Attached to the object as a whole and past the commands, so the faces show it without having
  // an attribute of their own.
  block.attachAttribute(*host.project.attributeLibrary.all<PRJSurfaceP>().front());  // on the whole, as records have it
  const struct {
    unsigned setting;
    std::string chosen, xHigh, xLow;
  } edits[] = {{1156, "Surface:1", "Surface", "Surface:1"}, {1154, "Surface:2", "Surface:2", "Surface:2"}};
  // The first edit changes the low x face alone: the high one keeps Surface, which it showed from
  // the whole, and the low one gets Surface:1. The second is for all faces and gives both
  // Surface:2. It builds on the first, which is not taken back.
  for (const auto& [setting, chosen, xHigh, xLow] : edits) {
    const std::string before = model();
    zyncoreinterface::SelectionDependantState values;
    manager.getSelectionDependantState(both, values);
    EXPECT_TRUE(values.getDataSet()->getProperty(setting)->setValueFromString(chosen));
    // Each call keeps what it replaces: previous holds the state before the edit, next the edited
    // one. Setting previous therefore undoes the edit, and setting next makes it again.
    zyncoreinterface::KeptData previous, next, last;
    EXPECT_TRUE(manager.setData(both, *values.getDataSet(), previous));
    EXPECT_TRUE(manager.setData(previous, next));
    EXPECT_EQ(difference(before, model()), "");
    EXPECT_TRUE(manager.setData(next, last));
    const std::string expected[] = {xHigh, xLow};
    for (const int face : {1, 2}) {
      const auto* const attribute = block.getAttribute(AttributeType::surface, face);
      EXPECT_EQ(attribute ? attribute->entity().getName() : "", expected[face - 1]) << chosen << face;
    }
  }
}

TEST_F(SeveralAtOnce, EachTakesAnEditByItsOwnRules) {
  // The order of the cases matters, as each setup stays in force for those after it. Block counts
  // in mm from the first case on, so in the resizing case it shows 100, that is 0.1 m, which
  // cannot shrink by 0.2 m. Block:1 was set to 0.5 m there and ends at 0.3.
  const EditOfSeveral cases[] = {
      {"<modify_geometry property_name='lengthUnit' new_value='mm'><geometry_name name='Block'/></modify_geometry>",
       "<modify_geometry property_name='sizeX' new_value='20'/>",
       {"Block:1", "Block"},
       "sizeX",
       {"20", "20"}},
      {"<modify_geometry property_name='fanType' new_value='rectangular'><geometry_name name='Fan'/></modify_geometry>",
       "<modify_geometry property_name='flowType' new_value='swirl'/>",
       {"Fan", "Fan:1"},
       "flowType",
       {"normal", "swirl"},
       "\"Fan\": \"flowType\" cannot be \"swirl\", only normal, angled: first make fanType axial"},
      {"<create_group group_type='cold_aisle' group_name='Cold'/>",
       "<modify_geometry property_name='coldAisleGroup' new_value='Cold'/>",
       {"Block", "Rack"},
       "coldAisleGroup",
       {"", "Cold"},
       "\"Block\": there is no setting \"coldAisleGroup\""},
      {"", "<rename_geometry new_name='Both'/>", {"Controller", "Block"}, "name", {"Both", "Both"}},
      {"<modify_geometry property_name='localizeGrid' new_value='true'><geometry_name name='Block'/></modify_geometry>",
       "<localize_grid_geometry/>",
       {"Block", "Block:1"},
       "localizeGrid",
       {"true", "true"}},
      {"<modify_geometry property_name='sizeX' new_value='0.5'><geometry_name name='Block:1'/></modify_geometry>",
       "<resize_by_delta_geometry><size_delta x='-0.2' y='0' z='0'/><translation x='0' y='0' z='0'/>"
       "</resize_by_delta_geometry>",
       {"Block", "Block:1"},
       "sizeX",
       {"100", "0.3"},
       "\"Block\" cannot have this size"},
      {"<create_geometry geometry_type='enclosure'/>",
       "<inflate_grid/>",
       {"Wall (Low X)", "Block"},
       "name",
       {"Wall (Low X)", "Block"},
       "\"Wall (Low X)\": takes no grid constraint"},
      {"<modify_geometry property_name='collapse' new_value='x0LowFace'><geometry_name name='Resistance'/>"
       "</modify_geometry><modify_geometry property_name='collapse' new_value='y0LowFace'>"
       "<geometry_name name='Resistance:1'/></modify_geometry>",
       "<modify_geometry property_name='about' new_value='xAxis'/>",
       {"Resistance", "Resistance:1"},
       "about",
       {"none", "xAxis"},
       "\"Resistance\": \"about\" cannot be \"xAxis\", only yAxis, zAxis, none"},
      {"<modify_attribute property_name='electricalResistivity' new_value='temperatureDependent'>"
       "<attribute_name name='Material'/><attribute_name name='Material:1'/></modify_attribute>"
       "<modify_attribute property_name='resistivityThigh' new_value='200'><attribute_name name='Material:1'/>"
       "</modify_attribute>",
       "<modify_attribute property_name='resistivityTlow' new_value='150'/>",
       {"Material:1", "Material"},
       "resistivityTlow",
       {"150", "0"},
       "\"Material\": \"resistivityTlow\" cannot be \"150\""},
  };
  // Of two objects of one type the second gets the name with ":1", which is how the cases tell
  // them apart.
  for (const char* const type : {"cuboid", "cuboid", "fan", "fan", "rack", "controller", "resistance", "resistance"}) {
    run("<create_geometry geometry_type='" + std::string(type) + "'/>");
  }
  run("<create_attribute attribute_type='material'/><create_attribute attribute_type='material'/>");
  for (const auto& one : cases) {
    SCOPED_TRACE(one.edit);
    const bool isAttribute = one.edit.starts_with("<modify_attribute");
    // Also run for the case with an empty setup, so an empty script has to count as done.
    EXPECT_EQ(run(one.setup).last, Outcome::done);
    isAttribute ? expectOwnRules<AttributeWindows>(host.getGuiAttributeInterfaceManager(), one)
                : expectOwnRules<GeometryWindows>(host.getGuiGeometryNodeInterfaceManager(), one);
  }
}

TEST_F(SeveralAtOnce, ACurveGoesToTheRowThatEachHasSelected) {
  run(R"(<create_attribute attribute_type="control"/><create_attribute attribute_type="control"/>)");
  const std::string both = "<attribute_name name='Control'/><attribute_name name='Control:1'/>";
  const auto inTable = [&](const std::string& command, const std::string& row, const std::string& names) {
    const std::string name = "table_" + command + "_attribute";
    const ScriptRun edited =
        run('<' + name + " property_name='controlFrequencyTable'" + row + '>' + names + "</" + name + '>');
    // Demands an empty reason and not just the outcome, so a row that only one of the two takes is
    // noticed here and not in the check of the curves.
    EXPECT_EQ(edited.reason, "") << command;
  };
  for (int row = 0; row < 3; ++row) inTable("create_row", "", both);
  // Each control gets another selected row, the first and the last. Without this the curve could
  // go to the same row in both and still look right.
  inTable("select_rows", " row='0'", "<attribute_name name='Control'/>");
  inTable("select_rows", " row='2'", "<attribute_name name='Control:1'/>");
  const ScriptRun edited =
      run("<curve_modify_attribute property_name='powerTemperatureChart'><curve_point x='20' y='3'/>"
          "<curve_point x='80' y='5'/>" +
          both + "</curve_modify_attribute>");
  EXPECT_EQ(edited.last, Outcome::done) << edited.reason;
  const std::pair<const char*, int> selected[] = {{"Control", 0}, {"Control:1", 2}};
  for (const auto& [name, own] : selected) {
    const PRJControlP& control = *host.project.attributeLibrary.findByName<PRJControlP>(name);
    for (int row = 0; row < 3; ++row) {
      // Compares two truths, so it checks both sides: the selected row has the two points of the
      // curve, and the other rows do not.
      EXPECT_EQ(control.getFrequencyAt(row)->getPointCount() == 2, row == own) << name << row;
    }
  }
}

TEST_F(SeveralAtOnce, AWindowsNumberCountsInTheUnitOfEach) {
  run(R"(<create_geometry geometry_type="cuboid"/><create_geometry geometry_type="cuboid"/>
         <modify_geometry property_name="lengthUnit" new_value="mm"><geometry_name name="Block"/></modify_geometry>)");
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  const Nodes both{manager.findByName("Block").front(), manager.findByName("Block:1").front()};
  // Both orders are tried, because the unit of the first selected node must not be used for the
  // other one.
  for (const Nodes& nodes : {both, Nodes{both[1], both[0]}}) {
    manager.select(nodes);
    auto& set = dynamic_cast<zyndata::LocationDataSet&>(*manager.getSelectionDependantStatePtr()->getDataSet());
    // The number has no unit of its own. For Block, which counts in mm, 20 means 0.02 m, and for
    // Block:1 it means 20 m.
    ASSERT_TRUE(set.size[0].setValue(20));
    commands.registerCommand(std::make_unique<zyncmd::ModifyGeometryPropertyCommand>(set.size[0]));
    EXPECT_NEAR(both[0]->asGeometry()->getPrjTransfObj()->getGlobalSize().x, 0.02, 1e-9);
    EXPECT_NEAR(both[1]->asGeometry()->getPrjTransfObj()->getGlobalSize().x, 20, 1e-6);
    // Takes the sizes back, so that the second order starts from the same two blocks.
    EXPECT_TRUE(commands.undo());
  }
}

}  // namespace
