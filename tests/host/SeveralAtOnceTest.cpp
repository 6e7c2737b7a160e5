// Of several things that take one edit, each takes it as if it were edited alone.
#include <gtest/gtest.h>

#include <algorithm>
#include <boost/algorithm/string/erase.hpp>
#include <random>
#include <sstream>

#include "HeadlessHost.h"
#include "ProjectText.h"
#include "attributes/PRJControlP.h"
#include "commands/AttributePropertyCommands.h"
#include "commands/CommandManager.h"
#include "commands/ModifyGeometryPropertyCommand.h"
#include "commands/NodeUtilities.h"
#include "datasets/LocationDataSet.h"
#include "model/GeometrySearch.h"
#include "model/operations/GeometryTypes.h"
#include "support/ScriptRun.h"
#include "support/SettingText.h"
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
  const TemporaryDirectory directory;
  HeadlessHost host;
  zyncmd::CommandManager commands{host};
  std::mt19937 random{7u + static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};

  ScriptRun run(const std::string& elements) { return ScriptRun(commands, elements); }
  // An assembly that was ignored for a while belongs to the running analysis alone.
  std::string model() {
    return boost::erase_all_copy(zynscript::writeXML(writeProject({}, host.project)), " availabilityMask=\"1\"");
  }
  template <class T>
  const T& any(const std::vector<T>& all) {
    return all[random() % all.size()];
  }
  // Gives one of all settings another value; null: there is none.
  zyndata::Property* changeAny(zyndata::DataSet& values) {
    std::vector<zyndata::Property*> settings;
    values.getProperties(settings);
    zyndata::Property& setting = *any(settings);
    auto* const attachment = dynamic_cast<zyndata::AbstractNameChoiceProperty*>(&setting);
    if (attachment) {
      std::uint64_t chosen;
      std::vector<std::string> names;
      attachment->getChoices(chosen, names);
      if (names.empty() || !attachment->setValue(static_cast<unsigned>(random() % names.size()))) return nullptr;
      return attachment;
    }
    return changeValue(setting) ? &setting : nullptr;
  }
  // An edit of one setting of the node, without its names: a new value, or of a table one of a cell or a change of
  // rows. Empty: there is none.
  std::string anyEdit(zyninterface::GuiNodeInterfaceManager& manager, GuiInterface& node, const std::string& kind) {
    zyncoreinterface::SelectionDependantState values;
    manager.getSelectionDependantState({&node}, values);
    std::vector<zyndata::Property*> tables;
    values.getDataSet()->getProperties(tables);
    std::erase_if(tables, [](const zyndata::Property* one) { return one->valueType != zyndata::ValueType::table; });
    if (!tables.empty() && random() % 2 == 0) return anyEdit(dynamic_cast<zyndata::TableProperty&>(*any(tables)), kind);
    const zyndata::Property* const setting = changeAny(*values.getDataSet());
    if (!setting) return {};
    return withUnitOrNot(zynscript::NewValueCommandArgument(*setting, "new_value"), "modify_" + kind);
  }
  std::string anyEdit(const zyndata::TableProperty& table, const std::string& kind) {
    const auto row = static_cast<int>(random() % (table.getNumberOfRows() + 1));
    const std::string named = " property_name=\"" + std::string(table.key.name) + '"';
    const std::string ofRow = named + " row=\"" + std::to_string(row) + '"';
    const std::string others[] = {"create_row_" + kind + named, "delete_row_" + kind + ofRow,
                                  "select_rows_attribute" + ofRow};
    const std::size_t which = random() % 5;
    if (which < 2 || (which == 2 && kind == "attribute")) return "<table_" + others[which] + "/>";
    const zyndata::TableRow* const cells = table.getRow(static_cast<std::size_t>(row));
    if (!cells || cells->empty()) return {};
    const std::size_t column = random() % cells->size();
    if (!changeValue(*(*cells)[column])) return {};
    return withUnitOrNot(zynscript::NewTableValueCommandArgument(table, row, static_cast<int>(column)),
                         "table_modify_row_" + kind);
  }
  template <class NewValue>
  std::string withUnitOrNot(NewValue&& argument, const std::string& command) {
    XMLNode element{command};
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
    if (getenv("SHOW")) std::cout << edit << names[0] << names[1] << names[2] << std::endl;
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
    run(start + any(names) + end);  // from now on they differ
  }
  // The same of a window, whose log says what it did.
  template <class Command, class Manager>
  void compareWindow(Manager& manager, const Nodes& nodes) {
    manager.select(nodes);
    zyndata::Property* const edited = changeAny(*manager.getSelectionDependantStatePtr()->getDataSet());
    if (!edited) return;
    const std::string before = model();
    std::string log;
    commands.setLog([&](const XMLNode& element) { log = zynscript::writeXML(element); });
    commands.registerCommand(std::make_unique<Command>(*edited));
    commands.setLog({});
    const std::string after = model();
    if (log.empty()) {
      EXPECT_EQ(difference(before, after), "") << edited->key.name;
      return;
    }
    ASSERT_TRUE(commands.undo());
    EXPECT_EQ(difference(before, model()), "") << log;
    const ScriptRun again = run(log);
    EXPECT_EQ(again.last, Outcome::done) << log;
    const bool isOnlyIdle = again.reason.find(" has no effect while ") != std::string::npos;
    EXPECT_TRUE(again.reason.empty() || isOnlyIdle) << again.reason << log;
    EXPECT_EQ(difference(after, model()), "") << log;
    ASSERT_TRUE(commands.undo());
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
  for (int round = 0; round < 15; ++round) {
    Nodes three;
    while (three.size() < 3) {
      GuiInterface* const next = any(all);
      Nodes with = three, topmost;
      with.push_back(next);
      zyncmd::filterTopmostNodes(with, topmost);
      if (topmost.size() == three.size() + 1) three = with;
    }
    const std::string edit = anyEdit(manager, *three[0], "geometry");
    if (edit.empty()) continue;
    ++compared;
    compare(edit, {pathOf(*three[0]), pathOf(*three[1]), pathOf(*three[2])});
    compareWindow<zyncmd::ModifyGeometryPropertyCommand>(manager, three);
    if (HasFailure()) break;
  }
  EXPECT_GT(compared, 4);
}

TEST_F(SeveralAtOnce, AttributesTakeAnEditAsIfEachWereAlone) {
  createAttributes(3);
  auto& manager = host.getGuiAttributeInterfaceManager();
  Nodes all = manager.getRootNodes();
  int compared = 0;
  for (int round = 0; round < 15; ++round) {
    Nodes three{any(all)};
    while (three.size() < 3) {
      GuiInterface* const next = any(all);
      const bool isAlike = next->getId().type == three[0]->getId().type || random() % 20 == 0;
      if (isAlike && std::ranges::find(three, next) == three.end()) three.push_back(next);
    }
    const std::string edit = anyEdit(manager, *three[0], "attribute");
    if (edit.empty()) continue;
    ++compared;
    compare(edit, {nameOf(*three[0]), nameOf(*three[1]), nameOf(*three[2])});
    compareWindow<zyncmd::ModifyAttributePropertyCommand>(manager, three);
    if (HasFailure()) break;
  }
  EXPECT_GT(compared, 4);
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
    for (const char* const face : one.faces) choose(one.kind + face, one.attribute, named(one.object));
    const std::string painted = model();
    const auto attributes = host.getGuiAttributeInterfaceManager().findByName(one.attribute + ":1");
    ASSERT_EQ(attributes.size(), 1u);
    choose(one.kind + "Attachment", one.attribute + ":1", one.others + named(one.object));
    for (int face = 1; face <= 6; ++face) {
      const auto* const attribute = object.getAttribute(attributes[0]->getId().type, face);
      EXPECT_STREQ(attribute ? attribute->entity().getName() : "", (one.attribute + ":1").c_str()) << face;
    }
    const std::string repainted = model();
    for (int turn = 0; turn < 2; ++turn) {
      EXPECT_TRUE(commands.undo());
      EXPECT_EQ(difference(painted, model()), "");
      EXPECT_TRUE(commands.redo());
      EXPECT_EQ(difference(repainted, model()), "");
    }
  }
}

// What each of some nodes shows of a setting after the edit of them all.
TEST_F(SeveralAtOnce, EachTakesAnEditByItsOwnRules) {
  const struct {
    std::string setup, edit;
    std::vector<std::string> names;  // of attributes, where the edit is one of them
    std::string setting;
    std::vector<std::string> shown;
    std::string reason = {};
  } cases[] = {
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
       "\"Fan\": \"flowType\" cannot be \"swirl\", only normal, angled: swirlRectangular"},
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
  };
  for (const char* const type : {"cuboid", "cuboid", "fan", "fan", "rack", "controller"}) {
    run("<create_geometry geometry_type='" + std::string(type) + "'/>");
  }
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  for (const auto& one : cases) {
    SCOPED_TRACE(one.edit);
    const std::string start = model();
    Nodes nodes;
    std::string named;
    for (const std::string& name : one.names) {
      nodes.push_back(manager.findByName(name).front());
      named += pathOf(*nodes.back());
    }
    const int steps = one.setup.starts_with("<modify");
    EXPECT_EQ(run(one.setup).last, Outcome::done);
    const std::string command = one.edit.substr(1, one.edit.find_first_of(" /") - 1);
    const ScriptRun edited = run(one.edit.substr(0, one.edit.size() - 2) + '>' + named + "</" + command + '>');
    EXPECT_EQ(edited.last, Outcome::done);
    EXPECT_EQ(edited.reason, one.reason);
    for (std::size_t i = 0; i < nodes.size(); ++i) {
      zyncoreinterface::SelectionDependantState values;
      manager.getSelectionDependantState({nodes[i]}, values);
      const auto* const setting = zynscript::getPropertyFromName(values.getPropertySheet(), one.setting);
      EXPECT_EQ(setting ? textOf(*setting) : "", one.shown[i]) << one.names[i];
    }
    for (int i = 0; i <= steps; ++i) EXPECT_TRUE(commands.undo());
    EXPECT_TRUE(steps == 0 || difference(start, model()).empty());
  }
}

TEST_F(SeveralAtOnce, ACurveGoesToTheRowThatEachHasSelected) {
  run(R"(<create_attribute attribute_type="control"/><create_attribute attribute_type="control"/>)");
  const std::string both = "<attribute_name name='Control'/><attribute_name name='Control:1'/>";
  const auto inTable = [&](const std::string& command, const std::string& row, const std::string& names) {
    const std::string name = "table_" + command + "_attribute";
    run('<' + name + " property_name='controlFrequencyTable'" + row + '>' + names + "</" + name + '>');
  };
  for (int row = 0; row < 3; ++row) inTable("create_row", "", both);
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
      EXPECT_EQ(control.getFrequencyAt(row)->getPointCount() == 2, row == own) << name << row;
    }
  }
}

TEST_F(SeveralAtOnce, AWindowsNumberCountsInTheUnitOfEach) {
  run(R"(<create_geometry geometry_type="cuboid"/><create_geometry geometry_type="cuboid"/>
         <modify_geometry property_name="lengthUnit" new_value="mm"><geometry_name name="Block"/></modify_geometry>)");
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  const Nodes both{manager.findByName("Block").front(), manager.findByName("Block:1").front()};
  for (const Nodes& nodes : {both, Nodes{both[1], both[0]}}) {
    manager.select(nodes);
    auto& set = dynamic_cast<zyndata::LocationDataSet&>(*manager.getSelectionDependantStatePtr()->getDataSet());
    ASSERT_TRUE(set.size[0].setValue(20));
    commands.registerCommand(std::make_unique<zyncmd::ModifyGeometryPropertyCommand>(set.size[0]));
    EXPECT_NEAR(both[0]->asGeometry()->getPrjTransfObj()->getGlobalSize().x, 0.02, 1e-9);
    EXPECT_NEAR(both[1]->asGeometry()->getPrjTransfObj()->getGlobalSize().x, 20, 1e-6);
    EXPECT_TRUE(commands.undo());
  }
}

}  // namespace
