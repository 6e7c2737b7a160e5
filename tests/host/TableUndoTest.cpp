// Random edits of the rows of every table, while what they are about is made, deleted and moved: each step is taken
// back exactly, and the stored project has it all.
#include <gmock/gmock.h>

#include <set>

#include "ProjectWithTables.h"
#include "TimePatch.h"
#include "attributes/AttributeTypes.h"
#include "attributes/PRJControlP.h"
#include "attributes/PRJTransientP.h"
#include "data/TableProperty.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/ControllerDataSet.h"
#include "project/operations/GeometryTypes.h"

namespace {

using zyndata::TableProperty;

// Settings of another type give null in the cast and are left out. The pointers still belong to
// the data set, so use them while it lives. The last test asks only whether the list is empty, and
// may therefore pass a data set that ends with the expression.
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

// doAnything() draws a kind of step, and the editOf functions write an element from what the
// project holds at that moment, so rows and columns are in range when the command is written.
// Where there is nothing to edit they return empty text.
struct Tables : ProjectWithTables {
  // An element for a random edit of a random table. `kind` ends the names of its commands.
  std::string editOf(const zyndata::DataSet& set, const std::string& kind, const std::string& owner) {
    std::vector<TableProperty*> tables = tablesIn(set);
    // Row and column are drawn from the numbers of rows and cells, so a table without a first row
    // has nothing to draw from and has to go before the choice.
    std::erase_if(tables, [](const TableProperty* table) { return !table->isAvailable() || !table->getRow(0); });
    if (tables.empty()) return "";
    const TableProperty& table = *oneOf(tables);
    // The column is drawn from the length of the chosen row, so the row has to be known first.
    const std::size_t row = below(table.getNumberOfRows()), column = below(table.getRow(row)->size());
    const std::string which =
        kind + " property_name=\"" + std::string(table.key.name) + "\" row=\"" + std::to_string(row) + '"';
    // Two of the six draws change the number of rows and the other four change a cell. With kind
    // "geometry", 0 gives table_create_row_geometry and 5 gives table_modify_row_geometry.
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
  // `ask` gets the data set while the local state still holds it, so it has to return finished
  // text and keep no pointer into the set.
  template <class Ask>
  std::string askSheetOf(const char* name, Ask ask) {
    auto& manager = host.getGuiGeometryNodeInterfaceManager();
    const auto nodes = manager.findByName(name);
    if (nodes.empty()) return "";
    zyncoreinterface::SelectionDependantState state;
    manager.getSelectionDependantState(nodes, state);
    return ask(*state.getDataSet());
  }
  std::string editOfGeometry(const char* name) {
    return askSheetOf(name, [&](const auto& set) { return editOf(set, "geometry", named("geometry", name)); });
  }
  // The data set is made anew and filled from the attribute at each call, so the edit fits the
  // rows the attribute has now.
  template <class Attribute>
  std::string editOfAttribute(const char* name) {
    PRJProperty* const attribute = host.project.attributeLibrary.findByName<Attribute>(name);
    if (!attribute) return "";
    const auto set = findAttributeClass(attribute->getTypeCode())
                         ->makeDataSet(host.getGuiProjectInterfaceManager().getAttributeNotifier());
    attribute->fillDataSet(*set);
    return editOf(*set, "attribute", named("attribute", name));
  }
  void doAnything();
};

// Draws 17 to 19 have no case of their own and fall to the default, so the network's tables are
// edited in three of twenty steps.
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
    // The new value is made from the present starting frequency. Without a node named "Governor"
    // it is empty text.
    case 4:
      set("Governor", "startingFrequency", askSheetOf("Governor", [this](const auto& set) {
            return textFor(dynamic_cast<const zyndata::ControllerDataSet&>(set).startingFrequency);
          }));
      break;
    case 5:
      run("<modify_solver_control property_name=\"timeUnit\" new_value=\"" + std::string(below(2) ? "min" : "h") +
          "\"/>");
      break;
    case 6: {
      std::string sources;
      // One to three sources, whose names are drawn independently and may therefore coincide.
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
      // The solver control is not looked up by name, so its element has no owner inside.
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
      // None, one or two patches, the later one first: with two they run from 2 to 3 and from 1 to
      // 2, so they touch but do not overlap, and both end before 9.
      for (std::size_t i = below(3); i > 0; --i) {
        patches += timePatch("t" + number(), i);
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
  // states[i] is the project after the i-th step that changed it and done[i] the command that led
  // there. Both lists start with what prepare() left and have to grow together.
  std::vector<std::string> states{state()}, done{last};
  for (int step = 0; step < 250; ++step) {
    doAnything();
    std::string now = state();
    // Such a step may still have left a command to undo, which is why the loops below compare
    // states and do not count commands.
    if (now == states.back()) continue;
    states.push_back(std::move(now));
    done.push_back(last);
  }
  // If most steps changed nothing, the way back would prove little.
  EXPECT_GT(states.size(), 80u);
  // The second round starts from a project that was itself restored by redoing.
  for (int round = 0; round < 2; ++round) {
    std::size_t i = states.size() - 1;
    // At the top of the loop the project equals states[i]. The first different state has to be
    // states[i - 1]; the index is lowered before the comparison, so the undone command is done[i +
    // 1]. At 0 the loop ends, and what prepare() did stays.
    while (i > 0) {  // a step without an effect changes nothing
      ASSERT_TRUE(commands.undo());
      const std::string now = state();
      if (now == states[i]) continue;
      --i;
      ASSERT_EQ(difference(states[i], now), "") << "undone: " << done[i + 1];
    }
    // This stops once the last state is back, so commands without effect at the very end may
    // remain undone.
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

// A type that gains a table fails here until its default name is added to one of the two sets
// above, which forces a decision whether the random edits should reach it.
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
