// Random edits of the rows of every table, while what they are about is made, deleted and moved: each step is taken
// back exactly, and the stored project has it all.
#include <gmock/gmock.h>

#include <random>
#include <set>

#include "HeadlessHost.h"
#include "ModelText.h"
#include "ProjectText.h"
#include "attributes/AttributeTypes.h"
#include "attributes/PRJControlP.h"
#include "attributes/PRJTransientP.h"
#include "commands/CommandManager.h"
#include "data/ListedChoice.h"
#include "data/StringProperty.h"
#include "data/TableProperty.h"
#include "datasets/AttributeDataSet.h"
#include "project/operations/GeometryTypes.h"
#include "support/ScriptRun.h"

namespace {

using zyndata::TableProperty;

std::vector<TableProperty*> tablesIn(const zyndata::DataSet& set) {
  std::vector<zyndata::Property*> settings;
  set.getProperties(settings);
  std::vector<TableProperty*> tables;
  for (zyndata::Property* const setting : settings) {
    if (auto* const table = dynamic_cast<TableProperty*>(setting)) tables.push_back(table);
  }
  return tables;
}

// What has tables is edited below by its name there. A table that only shows, or has a command for its whole content,
// is left out.
const std::set<std::string> edited{"Network Assembly", "Compact Component", "Board Component", "Transient", "Control"},
    others{"Layers", "Die"};

struct Tables : testing::Test {
  HeadlessHost host;
  zyncmd::CommandManager commands{host};
  std::mt19937 random{3};
  std::string last;

  std::size_t below(std::size_t end) { return random() % end; }
  template <class List>
  const auto& oneOf(const List& list) {
    return list[below(list.size())];
  }
  // Whether it was done; much of what a random user tries is refused.
  bool run(const std::string& element) {
    last = element;
    return ScriptRun(commands, element).last == zynscript::Outcome::done;
  }
  std::string state(HeadlessHost& of) { return zynscript::writeXML(writeProject({}, of.project)); }
  std::string state() { return state(host); }
  static std::string difference(const std::string& a, const std::string& b) {  // the lines in which it begins
    const auto place = std::ranges::mismatch(a, b);
    const auto lineAt = [](const std::string& text, std::size_t at) {
      const std::size_t start = text.rfind('\n', at) + 1;
      return text.substr(start, text.find('\n', at) - start);
    };
    const auto at = static_cast<std::size_t>(place.in1 - a.begin());
    return a == b ? "" : lineAt(a, at) + " became " + lineAt(b, at);
  }

  std::string textFor(const zyndata::Property& cell) {
    if (auto* const choice = dynamic_cast<const zyndata::AbstractNameChoiceProperty*>(&cell)) {
      std::uint64_t index;
      std::vector<std::string> names;
      return choice->getChoices(index, names) && !names.empty() ? oneOf(names) : "";
    }
    if (dynamic_cast<const zyndata::StringProperty*>(&cell)) return "f" + std::to_string(below(9));
    return std::to_string(1 + below(90));
  }
  // An element for a random edit of a random table. `kind` ends the names of its commands.
  std::string editOf(const zyndata::DataSet& set, const std::string& kind, const std::string& owner) {
    std::vector<TableProperty*> tables = tablesIn(set);
    std::erase_if(tables, [](const TableProperty* table) { return !table->isAvailable() || !table->getRow(0); });
    if (tables.empty()) return "";
    const TableProperty& table = *oneOf(tables);
    const std::size_t row = below(table.getNumberOfRows()), column = below(table.getRow(row)->size());
    const std::string which =
        kind + " property_name=\"" + std::string(table.key.name) + "\" row=\"" + std::to_string(row) + '"';
    switch (below(6)) {
      case 0:
        return "<table_create_row_" + which + '>' + owner + "</table_create_row_" + kind + '>';
      case 1:
        return "<table_delete_row_" + which + '>' + owner + "</table_delete_row_" + kind + '>';
      default:
        return "<table_modify_row_" + which + " column=\"" + std::to_string(column) + "\" new_value=\"" +
               textFor(*(*table.getRow(row))[column]) + "\">" + owner + "</table_modify_row_" + kind + '>';
    }
  }
  static std::string named(const std::string& kind, const std::string& name) {
    return '<' + kind + "_name name=\"" + name + "\"/>";
  }
  std::string editOfGeometry(const char* name) {
    auto& manager = host.getGuiGeometryNodeInterfaceManager();
    const auto nodes = manager.findByName(name);
    if (nodes.empty()) return "";
    zyncoreinterface::SelectionDependantState state;
    manager.getSelectionDependantState(nodes, state);
    return editOf(*state.getDataSet(), "geometry", named("geometry", name));
  }
  template <class Attribute>
  std::string editOfAttribute(const char* name) {
    PRJProperty* const attribute = host.project.attributeLibrary.findByName<Attribute>(name);
    if (!attribute) return "";
    const auto set = findAttributeClass(attribute->getTypeCode())
                         ->makeDataSet(host.getGuiProjectInterfaceManager().getAttributeNotifier());
    attribute->fillDataSet(*set);
    return editOf(*set, "attribute", named("attribute", name));
  }
  void create(const std::string& type, const std::string& parent, const std::string& made, const std::string& name) {
    EXPECT_TRUE(run("<create_geometry geometry_type=\"" + type + "\"><source_geometry name=\"" + parent +
                    "\"/></create_geometry><rename_geometry new_name=\"" + name + "\">" + named("geometry", made) +
                    "</rename_geometry>"))
        << last;
  }
  void set(const std::string& object, const std::string& setting, const std::string& value) {
    run("<modify_geometry property_name=\"" + setting + "\" new_value=\"" + value + "\">" + named("geometry", object) +
        "</modify_geometry>");
  }
  void prepare();
  void doAnything();
};

void Tables::prepare() {
  create("network_assembly", "Root Assembly", "Network Assembly", "Network");
  for (const char* const node : {"A", "B", "C", "D"}) create("network_node", "Network", "Network Node", node);
  create("network", "Root Assembly", "Compact Component", "Package");
  set("Package", "modelType", "generalModel");
  create("die", "Root Assembly", "Die", "Silicon");
  set("Silicon", "powerDissipationType", "nonUniformDissipation");
  create("eda_board", "Root Assembly", "Board", "Main");
  create("eda_component", "Main", "Board Component", "U7");
  create("cuboid", "U7", "Block", "Chip");
  for (const char* const point : {"P1", "P2", "P3"}) create("monitor_point", "Root Assembly", "Monitor Point", point);
  create("controller", "Root Assembly", "Controller", "Governor");
  create("source", "Governor", "Source", "Heat");
  for (const char* const type : {"control", "transient"}) {
    run(std::string("<create_attribute attribute_type=\"") + type + "\"/>");
  }
  set("Governor", "controlAttachment", "Control");
  run(R"(<modify_attribute property_name="type" new_value="function"><attribute_name name="Transient"/></modify_attribute>
         <modify_transient_solution><overall solution_enabled="true"/></modify_transient_solution>
         <modify_solver_control property_name="transientMonitorPointStop" new_value="true"/>)");
  for (const char* const on : {"true", "false"}) {  // what a species was given once stays for the day it comes back
    for (const char* const row : {"0", "1"}) {
      run(std::string("<modify_concentration property_name=\"concentrationsTable\" column=\"2\" row=\"") + row +
          "\" new_value=\"" + on + "\"/>");
    }
    run(R"(<modify_solver_control property_name="timeUnit" new_value="min"/>)");
  }
}

void Tables::doAnything() {
  const std::vector<std::string> nodes{"A", "B", "C", "D"}, points{"P1", "P2", "P3"};
  const auto number = [this] { return std::to_string(1 + below(30)); };
  switch (below(20)) {
    case 0:
      run("<delete_geometry>" + named("geometry", below(2) == 0 ? oneOf(nodes) : oneOf(points)) + "</delete_geometry>");
      break;
    case 1:
      run("<move_geometry_node row=\"" + std::to_string(below(4)) + "\">" + named("geometry", oneOf(nodes)) +
          "<new_parent name=\"Network\"/></move_geometry_node>");
      break;
    case 2:
      set(oneOf(nodes), "hasCapacitance", below(2) == 0 ? "true" : "false");
      break;
    case 3:
      set(oneOf(nodes), "capacitance", number());
      break;
    case 4:
      set("Governor", "startingFrequency", std::to_string(below(3)));
      break;
    case 5:
      run("<modify_solver_control property_name=\"timeUnit\" new_value=\"" + std::string(below(2) ? "min" : "h") +
          "\"/>");
      break;
    case 6: {
      std::string sources;
      for (std::size_t i = below(3) + 1; i > 0; --i) {
        sources += "<discrete_source source_name=\"s" + number() + "\" x_end=\"1\" y_end=\"1\" power_value=\"" +
                   number() + "\"/>";
      }
      run("<modify_die_discrete_source property_name=\"sourceDefinitionDiscrete\" power_unit=\"mW\" "
          "length_unit=\"mm\">" +
          named("geometry", "Silicon") + sources + "</modify_die_discrete_source>");
      break;
    }
    case 7:
    case 8:
      run(editOf(*host.getGuiSolutionControlInterfaceManager().getDataSet(), "solver_control", ""));
      break;
    case 9:
    case 10:
      run(editOfAttribute<PRJControlP>("Control"));
      break;
    case 11:
    case 12:
      run(editOfAttribute<PRJTransientP>("Transient"));
      break;
    case 13: {
      std::string patches;
      for (std::size_t i = below(3); i > 0; --i) {
        patches += "<time_patch time_patch_name=\"t" + number() + "\" time_patch_start_time=\"" + std::to_string(i) +
                   "\" time_patch_end_time=\"" + std::to_string(i + 1) +
                   "\" time_patch_steps_type=\"minimumNumber\" time_patch_steps_number=\"10\""
                   " time_patch_step_size=\"1\" time_patch_step_dist_type=\"uniform\""
                   " time_patch_step_dist_index=\"1\"/>";
      }
      run("<modify_transient_solution><overall total_end_time=\"9\" time_unit=\"" +
          std::string(below(2) ? "min" : "s") + "\"/>" + patches + "</modify_transient_solution>");
      break;
    }
    case 14:
      run("<modify_concentration property_name=\"concentrationsTable\" row=\"" + std::to_string(below(2)) +
          "\" column=\"2\" new_value=\"" + (below(3) ? "true" : "false") + "\"/>");
      break;
    case 15:
    case 16:
      run(editOfGeometry(below(2) == 0 ? "Package" : "U7"));
      break;
    default:
      run(editOfGeometry("Network"));
  }
}

}  // namespace

TEST_F(Tables, ComeBackStepByStepAndFromTheStoredProject) {
  prepare();
  std::vector<std::string> states{state()}, done{last};
  for (int step = 0; step < 250; ++step) {
    doAnything();
    std::string now = state();
    if (now == states.back()) continue;
    states.push_back(std::move(now));
    done.push_back(last);
  }
  EXPECT_GT(states.size(), 80u);
  for (int round = 0; round < 2; ++round) {
    std::size_t i = states.size() - 1;
    while (i > 0) {  // a step without an effect changes nothing
      ASSERT_TRUE(commands.undo());
      const std::string now = state();
      if (now == states[i]) continue;
      --i;
      ASSERT_EQ(difference(states[i], now), "") << "undone: " << done[i + 1];
    }
    while (i + 1 < states.size()) {
      ASSERT_TRUE(commands.redo());
      const std::string now = state();
      if (now == states[i]) continue;
      ++i;
      ASSERT_EQ(difference(states[i], now), "") << "done again: " << done[i];
    }
  }
  const std::string text = state();
  HeadlessHost stored(zynscript::readXML(text));
  EXPECT_EQ(difference(text, state(stored)), "");
}

TEST_F(Tables, AreAllKnownHere) {
  std::set<std::string> found;
  for (const GeometryType& type : geometryTypes()) {
    if (!tablesIn(*type.makeDataSet(nullptr)).empty()) found.insert(type.defaultName);
  }
  for (const AttributeClass& type : getAttributeClasses()) {
    if (!tablesIn(*type.makeDataSet(nullptr)).empty()) found.insert(std::string(type.defaultName));
  }
  std::set<std::string> known = edited;
  known.insert(others.begin(), others.end());
  EXPECT_EQ(found, known);
}
