// What users hear of an edit: that it was done only where the object holds what was asked for, and else why not.
#include <gmock/gmock.h>

#include <cmath>

#include "EveryEdit.h"
#include "EveryNode.h"
#include "commands/CommandManager.h"
#include "host/edits/HeldValues.h"
#include "host/stored/ProjectText.h"
#include "support/ScriptRun.h"
#include "support/TemporaryDirectory.h"

namespace {

using zyncoreinterface::GuiInterface;
using zyndata::Property;
using zynscript::Outcome;
using zynscript::XMLNode;

// Each test sends commands as XML through the command manager and compares the outcome and the
// reason with what the object or the stored project then holds. changeEverySetting does so for
// whatever settings a node shows, while the later tests use chosen cases. The host is declared
// before the commands because they are constructed from it.
class EditAnswers : public testing::Test {
 protected:
  HeadlessHost host;
  zyncmd::CommandManager commands{host};

  // The node to edit, the manager that can show its settings, and the word that completes the
  // element names, such as "geometry" in geometry_name. The references have to outlive the edit.
  struct Edit {
    GuiInterface& node;
    zyninterface::GuiNodeInterfaceManager& manager;
    const char* kind;
  };

  static bool isClose(const SettingValue::Text& asked, const SettingValue::Text& now) {
    // The two numbers are read only after both texts were parsed, so they are never used without a
    // value.
    double is, wanted;
    const bool areNumbers = asked && now && zynscript::readValue(*asked, wanted) && zynscript::readValue(*now, is);
    // Numbers may differ by a millionth of the asked one, so "0.1" and "0.10" agree. For an asked
    // 0 the tolerance is 0 as well, and nothing but zero passes. Other texts have to be identical,
    // where a missing one counts as empty.
    return areNumbers ? std::abs(is - wanted) <= 1e-6 * std::abs(wanted) : asked.value_or("") == now.value_or("");
  }
  // Where there is none, some charts show the origin.
  static bool areCurvesClose(const SettingValue::Points& asked, const SettingValue::Points& now) {
    // With no points asked for, a chart passes if it has none or the single point (0, 0).
    if (asked.empty()) return now.empty() || (now.size() == 1 && now[0] == std::pair(0.0, 0.0));
    // The number of points has to agree too. Each coordinate has its own tolerance, relative to
    // the asked value, so an asked 0 has to be met exactly.
    return std::ranges::equal(asked, now, [](const auto& a, const auto& b) {
      return std::abs(a.first - b.first) <= 1e-6 * std::abs(a.first) &&
             std::abs(a.second - b.second) <= 1e-6 * std::abs(a.second);
    });
  }
  // A new row may have got its first values.
  static bool areClose(const std::vector<SettingValue::Text>& asked, const std::vector<SettingValue::Text>& now) {
    // A cell without an asked value matches whatever is there now, but an asked value has to be
    // found. Rows of different lengths do not match.
    return std::ranges::equal(asked, now, [](const auto& a, const auto& b) { return !a || isClose(a, b); });
  }

  // A table without content may show an empty row, and the first one added takes its place.
  static std::vector<std::vector<SettingValue::Text>> withoutEmptyStart(
      std::vector<std::vector<SettingValue::Text>> rows) {
    const auto isEmpty = [](const SettingValue::Text& text) { return !text; };
    // Drops the first of exactly two rows if none of its cells has a value: an empty row followed
    // by one with "1" leaves the row with "1". A single empty row stays, since it may be the one
    // that was asked for.
    if (rows.size() == 2 && std::ranges::all_of(rows[0], isEmpty)) rows.erase(rows.begin());
    return rows;
  }

  // A snapshot of the settings of one node, taken at construction and not updated by later edits.
  // Compare two of them to see what a command has done. held[i] is the value of settings[i], so
  // both lists have to keep the same order.
  struct Values {
    zyncoreinterface::SelectionDependantState state;
    std::vector<Property*> settings;
    std::vector<SettingValue> held;

    explicit Values(const Edit& edit) {
      // The state is filled first, because the settings are found in its data set. It is kept as a
      // member so that it lives as long as the pointers to them.
      edit.manager.getSelectionDependantState({&edit.node}, state);
      settings = zynscript::settingsOf(*state.getDataSet());
      for (const Property* const setting : settings) held.push_back(valueOf(*setting));
    }
    // Two settings may have one name.
    bool hold(const SettingValue& asked) const {
      // One match is enough: the name and the qualifier together need not be unique, so a second
      // setting with the same key may hold something else.
      return std::ranges::any_of(held, [&](const SettingValue& now) {
        const bool isIt = now.key.name == asked.key.name && now.key.qualifier == asked.key.qualifier;
        // Text, curves and rows all have to agree. The empty first row is removed from the asked
        // table alone, as the table shown afterwards should no longer have it.
        return isIt && isClose(asked.text, now.text) && std::ranges::equal(asked.curves, now.curves, areCurvesClose) &&
               std::ranges::equal(withoutEmptyStart(asked.rows), now.rows, areClose);
      });
    }
    // Gives the name of the first setting that differs, or an empty string if none does. Unlike
    // hold it allows no tolerance, because an undo has to restore the very same values. Settings
    // are compared by position, up to the end of the shorter list.
    std::string difference(const Values& other) const {
      for (std::size_t i = 0; i < std::min(held.size(), other.held.size()); ++i) {
        const SettingValue &one = held[i], &there = other.held[i];
        const bool isSameText = one.text.value_or("") == there.text.value_or("");  // no notes are empty ones
        if (!isSameText || one.curves != there.curves || one.rows != there.rows) return std::string(one.key.name);
      }
      return "";
    }
  };

  // Gives every setting of the node other values, one after the other, and takes each back.
  void changeEverySetting(const Edit& edit) {
    SCOPED_TRACE(edit.node.getNodeName());
    // Every round has to end in this state. That is why the index i can stand for the same setting
    // from one round to the next.
    const Values before(edit);
    const EveryEdit edits(edit.kind);
    std::size_t way = 0;
    // Here i is the setting and way the kind of change tried on it. The header counts way alone; i
    // moves on in the body once the ways are used up.
    for (std::size_t i = 0; i < before.settings.size(); ++way) {
      // Read afresh in each round, because the edit and its undo in the round before may have
      // renewed what the node shows.
      const Values next(edit);
      // The index is checked before the setting is looked at, since the node may now show fewer
      // settings than at the start.
      const bool isThere = i < next.settings.size() && next.settings[i]->valid;
      if (!isThere || way == edits.countWays(*next.settings[i])) {
        // The largest std::size_t wraps to 0 when the loop header adds 1, so the next setting
        // starts with way 0.
        ++i, way = static_cast<std::size_t>(-1);
        continue;
      }
      XMLNode element = edits.change(*next.settings[i], way);
      // An element without a name means that there is nothing to try in this way. The loop goes on
      // to the next way of the same setting.
      if (element.getName().empty()) continue;
      // This has to come after edits.change, which has put the new value into the setting. Read
      // earlier, asked would be the old value, and the check below would compare with the wrong
      // one.
      const SettingValue asked = valueOf(*next.settings[i]);
      element.addChild(XMLNode(std::string(edit.kind) + "_name")).addAttribute("name", edit.node.getNodeName());
      SCOPED_TRACE(zynscript::writeXML(element));
      // Without earlier steps in the list, the undo below can succeed only if this edit has left a
      // step.
      commands.dropCommands();
      const ScriptRun run(commands, zynscript::writeXML(element));
      // A reason counts as an answer when it names the setting, whatever else it says.
      const bool isDone = run.last == Outcome::done, isTold = run.reason.find(asked.key.name) != std::string::npos;
      isDone ? ++done_ : ++refused_;
      const Values after(edit);
      // Silence is allowed only for an edit that was done and whose value is now held. In other
      // cases the reason has to name the setting.
      EXPECT_TRUE(isTold || (isDone && after.hold(asked))) << run.reason << ' ' << static_cast<int>(run.last);
      // The order matters: after was taken before this undo, so it still shows the effect of the
      // edit when it is compared with before.
      const bool isStep = commands.undo(), hasChanged = !before.difference(after).empty();
      // An edit that was not done must leave nothing to undo.
      EXPECT_TRUE(isDone || !isStep);
      // The converse for values: whatever has visibly changed must be a step that the user can
      // take back.
      EXPECT_TRUE(isStep || !hasChanged) << before.difference(after);
      // A new snapshot shows whether the undo has restored the values, or whether they stayed the
      // same where there was no step.
      EXPECT_EQ(before.difference(Values(edit)), "");
      // What follows is for a step that changed none of the settings shown. It has to have changed
      // something in the stored project, or the user would have an undo step that does nothing.
      if (!isStep || hasChanged) continue;
      const std::string undone = stored();
      EXPECT_TRUE(commands.redo());
      EXPECT_NE(stored(), undone);
      // Takes the redone step back, so that the next setting starts from the state in before.
      EXPECT_TRUE(commands.undo());
    }
  }

  // The whole project as XML text. It also tells apart states whose difference the settings of a
  // single node do not show.
  std::string stored() { return zynscript::writeXML(writeProject({}, host.project)); }

  // Counted over all nodes of a test. The tests check them at the end, so that a run in which
  // hardly anything was done cannot pass.
  int done_ = 0, refused_ = 0;
};

TEST_F(EditAnswers, SayWhatHasBecomeOfEverySettingOfGeometry) {
  // The attributes are made before the geometry, so that they exist when a setting that attaches
  // one is tried.
  for (const AttributeRule& rule : attributeRules) {
    if (rule.isForHost) host.getGuiAttributeInterfaceManager().createAttribute(rule.type, false);
  }
  // Has to outlive the call below, which is given its path.
  const TemporaryDirectory directory;
  makeEveryGeometry(host, directory.path, [this](GuiInterface& node) {
    changeEverySetting({node, host.getGuiGeometryNodeInterfaceManager(), "geometry"});
  });
  // More than two thirds of the edits have to be done: with 100 refused, at least 201. Otherwise
  // refusing everything with a named reason would pass.
  EXPECT_GT(done_, 2 * refused_);
}

TEST_F(EditAnswers, SayWhatHasBecomeOfEverySettingOfAttributes) {
  auto& manager = host.getGuiAttributeInterfaceManager();
  for (const AttributeRule& rule : attributeRules) {
    if (!rule.isForHost) continue;
    changeEverySetting({*manager.createAttribute(rule.type, false), manager, "attribute"});
  }
  // A loop that found no attributes or no ways to change them would fail here.
  EXPECT_GT(done_, 100);
}

TEST_F(EditAnswers, NameTheReasonAndLeaveTheStepsOfTheUser) {
  // This helper and the next ones put their arguments between single quotes without escaping, so
  // names and values must not contain a single quote.
  const auto edit = [](const std::string& node, const std::string& setting, const std::string& value) {
    return "<modify_geometry property_name='" + setting + "' new_value='" + value + "'><geometry_name name='" + node +
           "'/></modify_geometry>";
  };
  const auto change = [](const std::string& attribute, const std::string& setting, const std::string& value) {
    return "<modify_attribute property_name='" + setting + "' new_value='" + value + "'><attribute_name name='" +
           attribute + "'/></modify_attribute>";
  };
  const auto make = [](const std::string& type) { return "<create_geometry geometry_type='" + type + "'/>"; };
  // The first argument is added to the present size, so x='-0.3' makes the block smaller. Both
  // arguments are written as complete x, y and z attributes.
  const auto resize = [](const std::string& size, const std::string& translation) {
    return "<resize_by_delta_geometry><geometry_name name='Block'/><size_delta " + size + "/><translation " +
           translation + "/></resize_by_delta_geometry>";
  };
  // Here the factors multiply the size, unlike the deltas above: y='2' doubles it.
  const auto scale = [](const std::string& factors) {
    return "<graphical_modify_geometry><geometry_name name='Block'/><scale " + factors +
           "/><translation x='0' y='0' z='0'/></graphical_modify_geometry>";
  };
  // An empty content gives a chart without points, which asks for the curve to be cleared.
  const auto chart = [](const std::string& attribute, const std::string& setting, const std::string& content) {
    return "<curve_modify_attribute property_name='" + setting + "'>" + content + "<attribute_name name='" + attribute +
           "'/></curve_modify_attribute>";
  };
  // Columns 0 and 1 of a row name the two nodes that the resistance connects. Both have to be set
  // before deleting one node can take the resistance away from the other.
  const auto resistance = [](const std::string& column, const std::string& node) {
    return "<table_modify_row_geometry property_name='resistanceTable' row='0' column='" + column + "' new_value='" +
           node + "'><geometry_name name='Network Assembly'/></table_modify_row_geometry>";
  };
  const std::string node =
      "<create_geometry geometry_type='network_node'><source_geometry name='Network Assembly'/></create_geometry>";
  // Two different values at the same x, 20, which a curve over temperature or time cannot have.
  const std::string twice = "<curve_point x='20' y='1'/><curve_point x='20' y='2'/>";
  const std::string attributes =
      "<create_attribute attribute_type='material'/><create_attribute attribute_type='thermal'/>"
      "<create_attribute attribute_type='source'/><create_attribute attribute_type='transient'/>"
      "<create_attribute attribute_type='grid_constraint'/>" +
      change("Transient", "activateTemperature", "true");
  constexpr Outcome done = Outcome::done, notTaken = Outcome::notTaken;
  // The cases share one project and run in order. What a preparation or a successful element has
  // made is still there for the next ones, so moving or removing a case can break those after it.
  // An empty preparation relies on earlier objects, such as the Fan or the Block. The outcome is
  // notTaken unless a case says otherwise.
  const struct {
    std::string preparation, element, reason;
    Outcome outcome = notTaken;
  } cases[] = {
      {attributes, change("Material", "inPlaneConductivity", "2"),
       "\"inPlaneConductivity\" has no effect while thermalConductivityType is isotropic"},
      {"",
       "<curve_modify_attribute property_name='inPlaneConductivityTemperatureChart' x_unit='K'>"
       "<curve_point x='300' y='2'/><attribute_name name='Material'/></curve_modify_attribute>",
       "has no effect while thermalConductivityType is isotropic"},
      {"", change("Thermal", "powerSpecification", "totalPower"), "has no effect while thermalModel is conduction"},
      {"", change("Grid Constraint", "maximumSize", "2"), "has no effect while minNoMaxSize is minimumNumber", done},
      {"", change("Source", "currentPerVolumeUnit", "mA/m^3"), "\"currentPerVolumeUnit\" stays A/m^3"},
      {"", change("Transient", "tStart", "2"), "\"tStart\" cannot be changed: it only shows a value"},
      {"", change("Thermal", "name", "Non-conducting"), "\"name\" stays Thermal"},
      {"", change("Thermal", "name", "A name of more than 32 characters, which is cut"),
       "\"name\" has become A name of more than 32 character", done},
      {"", chart("Transient", "transientTemperatureChart", twice), "nonUniqueTemperatureValues"},
      {change("Material", "inputMethod", "table") + chart("Material", "conductivityTemperatureChart", twice),
       chart("Material", "conductivityTemperatureChart", ""), "\"conductivityTemperatureChart\" stays as it was"},
      {"<create_attribute attribute_type='control'/><table_create_row_attribute property_name='controlFrequencyTable'>"
       "<attribute_name name='Control'/></table_create_row_attribute>",
       "<table_delete_row_attribute property_name='controlFrequencyTable' row='0'><attribute_name name='Control'/>"
       "</table_delete_row_attribute>",
       "", done},
      {make("fan"), edit("Fan", "power", "2"), "\"power\" has no effect while powerOn is false", done},
      {"", edit("Fan", "deratedNoise", "2"), "it only shows a value"},
      {"",
       "<curve_modify_geometry property_name='fanChart'><curve_point x='0' y='5'/><curve_point x='-1' y='3'/>"
       "<curve_point x='2' y='0'/><geometry_name name='Fan'/></curve_modify_geometry>",
       "\"fanChart\" takes 2 of the 3 points: the others are beyond its limits", done},
      {"", edit("Fan", "fanChart", "true"), "\"fanChart\" has no single value"},
      {"",
       "<resize_by_delta_geometry><geometry_name name='Fan'/><size_delta x='-0.07' y='0' z='0'/>"
       "<translation x='0' y='0' z='0'/></resize_by_delta_geometry>",
       "\"Fan\" has become 0.93 x 0.93 x ", done},
      {make("resistance") + edit("Resistance", "collapse", "x0LowFace") + edit("Resistance", "about", "zAxis") +
           edit("Resistance", "rotate", "30") + edit("Resistance", "collapse", "z0LowFace"),
       "<resize_by_delta_geometry><geometry_name name='Resistance'/><size_delta x='0.5' y='0' z='0'/>"
       "<translation x='0' y='0' z='0'/></resize_by_delta_geometry>",
       "", done},
      {make("pcb"), edit("PCB", "totalPower", "2"), "it only shows a value"},
      {"", edit("PCB", "boardMass", "500"), "\"boardMass\" has no effect while modelingLevel is nonConducting"},
      {"", edit("PCB", "conductorByVolume", "50"), "has no effect while modelingLevel is nonConducting"},
      {make("heat_sink") + edit("Heat Sink", "finThickness", "0.001"), edit("Heat Sink", "finStyle", "fullTaper"),
       "only uniform: Fin Width has to be greater than or equal to 0.05"},
      {edit("Heat Sink", "grooveDepth", "0.1"), edit("Heat Sink", "fabrication", "bonded"),
       "grooveDepth has to be below 0.005"},
      {make("network"), edit("Compact Component", "totalBodyThicknessZ0", "2"), "it only shows a value"},
      {"", edit("Compact Component", "junctionPower", "3"), "", done},
      {"", edit("Compact Component", "standoffThickness", "0.01"),
       "\"standoffThickness\" has no effect with the other settings as they are", done},
      {"", edit("Fan", "fanAngle", "30"), "\"fanAngle\" has no effect while fanType is axial", done},
      {"",
       "<table_delete_row_geometry property_name='junctionPowerTable' row='0'><geometry_name name='Compact Component'/>"
       "</table_delete_row_geometry>",
       "junctionPowerTable"},
      {"",
       "<table_delete_row_geometry property_name='junctionPowerTable' row='7'><geometry_name name='Compact Component'/>"
       "</table_delete_row_geometry>",
       "\"junctionPowerTable\" has no row 7"},
      {"",
       "<table_modify_row_geometry property_name='twoRResistanceTable' row='0' column='0' new_value='Top'>"
       "<geometry_name name='Compact Component'/></table_modify_row_geometry>",
       "twoRResistanceTable"},
      {make("eda_component") +
           "<create_geometry geometry_type='network'><source_geometry name='Board Component'/></create_geometry>" +
           edit("Board Component", "edaComponentType", "twoResistor"),
       edit("Board Component", "junctionToCaseResistance", "-5"), "only a number above 0"},
      {"", edit("Board Component", "junctionToCaseResistance", "5"),
       "\"junctionToCaseResistance\" has no effect while modelType of the network in it is generalModel", done},
      {make("pcb") + "<create_geometry geometry_type='component'><source_geometry name='PCB'/></create_geometry>" +
           edit("Component", "pitchInX0", "0"),
       edit("Component", "numberInX0", "2"), "up to 1: first make pitchInX0 at least lengthX0"},
      {edit("Component", "pitchInX0", "1") + edit("Component", "numberInX0", "2"), edit("Component", "lengthX0", "2"),
       ": first make pitchInX0 larger"},
      {"", edit("Component", "pitchInX0", "1e-9"), ": first make lengthX0 smaller"},
      {make("perforated_plate") + edit("Perforated Plate", "sideLength", "0.09"),
       edit("Perforated Plate", "holeType", "hexagonal"), ": such holes would overlap at these pitches"},
      {make("rack"), edit("Rack", "rackTemperatureRise", "5"),
       "\"rackTemperatureRise\" does not change the flow of the rack", done},
      {make("enclosure"), edit("Enclosure", "sizeDefinition", "internal"),
       "\"sizeDefinition\" changes nothing while all walls are thin", done},
      {make("cuboid"), resize("x='-0.3' y='0' z='0'", "x='0' y='0' z='0'"), "\"Block\" cannot have this size"},
      {"", resize("x='-0.1' y='0' z='0'", "x='1' y='0' z='0'"), "\"Block\" cannot have this size"},
      {"", scale("x='-2' y='1' z='1'"), "\"Block\" cannot have this size"},
      {"", scale("x='1e300' y='1' z='1'"), "\"Block\" would reach too far out"},
      {"", scale("x='0' y='2' z='1'"), "", done},
      {"", edit("Block", "sizeX", "1e-12"), "\"sizeX\" stays 0.1 m", done},
      {"<create_attribute attribute_type='surface'/>" + edit("Block", "surfaceAttachment", "Surface"),
       "<create_geometry geometry_type='hole'><source_geometry name='Block'/></create_geometry>",
       "the surface finish \"Surface\" of \"Block\" has no effect while it has holes", done},
      {"", edit("Hole", "positionZ", "2"), "\"positionZ\" stays 0 m"},
      {"",
       "<align_geometry direction1='z_axis' destination='maximum'><source_geometry name='Root Assembly'/>"
       "<geometry_name name='Hole'/></align_geometry>",
       "\"Hole\" stays in place along z_axis"},
      {"", "<mirror_create_geometry plane='z_axis' position='1'><geometry_name name='Hole'/></mirror_create_geometry>",
       "\"Hole:1\" stands in the same place as the original", done},
      {"",
       "<pattern_create_geometry><new_value property_name='direction' group_name='first' new_value='posZ'/>"
       "<new_value property_name='pitch' group_name='first' new_value='1'/>"
       "<new_value property_name='copies' group_name='first' new_value='3'/>"
       "<geometry_name name='Hole'/></pattern_create_geometry>",
       "\"Hole:2\", \"Hole:3\" stand in the same place as the original", done},
      {"", "<inflate_grid><geometry_name name='System'/></inflate_grid>", "takes no grid constraint"},
      {make("die"),
       "<modify_die_total_coverage property_name='sourceDefinitionTotal' power_unit='W' x0_direction='2'"
       " y0_direction='1'><geometry_name name='Die'/><new_value property_name='' new_value='1'/>"
       "<new_value property_name='' new_value='2'/></modify_die_total_coverage>",
       "\"sourceDefinitionTotalTable\" have no effect while powerDissipationType is uniformDissipation", done},
      {"<modify_solver_control property_name='maximumSize' group_name='x' new_value='0.2'/>",
       edit("System", "sizeX", "9"), "the largest cells of the grid change with the domain, to 1.8 m along x", done},
      {"",
       "<drag_create_geometry geometry_type='eda_component' direction='positive_z'>"
       "<source_geometry name='Root Assembly'/><position x='0' y='0' z='0'/><size x='1' y='1' z='1'/>"
       "</drag_create_geometry>",
       "has no size of its own: it is as large as what stands in it", done},
      {"", "<modify_transient_solution><overall total_end_time='5'/></modify_transient_solution>",
       "the times have no effect while the transient solution is off", done},
      {make("monitor_point") + change("Transient", "associateMonitorPoint", "Monitor Point") +
           "<modify_transient_solution><overall solution_enabled='true'/></modify_transient_solution>"
           "<modify_solver_control property_name='transientMonitorPointStop' new_value='true'/>"
           "<table_modify_row_solver_control property_name='monitorPointTable' row='0' column='0'"
           " new_value='Monitor Point'/>",
       "<cut_geometry><geometry_name name='Monitor Point'/></cut_geometry>",
       "without \"Monitor Point\" there is no monitor point to follow for \"Transient\", a stop of the solution", done},
      {make("prism"),
       "<resize_by_delta_geometry><geometry_name name='Prism'/><size_delta x='0.1' y='0.1' z='0.1'/>"
       "<translation x='0' y='0' z='0'/></resize_by_delta_geometry>",
       "\"Prism\" has become ", done},
      {make("smart_assembly") +
           "<create_geometry geometry_type='source'><source_geometry name='Smart Assembly'/></create_geometry>"
           "<create_attribute attribute_type='source'/>" +
           edit("Source", "sourceAttachment", "Source"),
       "<cut_geometry><geometry_name name='Smart Assembly'/></cut_geometry>", "has attributes of its own", done},
      {make("smart_assembly") + "<create_geometry geometry_type='pcb'><source_geometry name='Smart Assembly'/>"
                                "</create_geometry>",
       "<cut_geometry><geometry_name name='Smart Assembly'/></cut_geometry>", "", done},  // a group, and a built-in one
      {make("smart_assembly") +
           "<rename_geometry new_name='Outer'><geometry_name name='Smart Assembly'/></rename_geometry>"
           "<create_geometry geometry_type='smart_assembly'><source_geometry name='Outer'/></create_geometry>"
           "<rename_geometry new_name='Inner'><geometry_name name='Smart Assembly'/></rename_geometry>"
           "<create_geometry geometry_type='tetrahedron'><source_geometry name='Inner'/></create_geometry>"
           "<create_attribute attribute_type='thermal' id='heat'/>" +
           edit("Tetrahedron", "thermalAttachment", "heat"),
       "<decompose_geometry><geometry_name name='Outer'/></decompose_geometry>",
       "\"Inner\" has attributes of its own: changes of the present ones do not reach it", done},
      {edit("Tetrahedron", "gridConstraintAttachment", "Grid Constraint"),
       "<inflate_grid><geometry_name name='Tetrahedron'/></inflate_grid>",
       "\"Grid Constraint:1\" has taken the place of \"Grid Constraint\": changes of \"Grid Constraint\" do not reach "
       "it",
       done},
      {make("smart_assembly") +
           "<create_geometry geometry_type='monitor_point'>"
           "<source_geometry name='Smart Assembly'/></create_geometry>" +
           change("Transient", "associateMonitorPoint", "Monitor Point"),
       "<decompose_geometry><geometry_name name='Smart Assembly'/></decompose_geometry>",
       "there is no monitor point to follow for \"Transient\"", done},
      {make("network_assembly") + node + node + resistance("0", "Network Node") + resistance("1", "Network Node:1"),
       "<cut_geometry><geometry_name name='Network Node'/></cut_geometry>",
       "the resistances of \"Network Node\" have gone with it: to \"Network Node:1\"", done},
      {make("source") + "<create_attribute attribute_type='control'/>", edit("Source", "controlAttachment", "Control"),
       "\"controlAttachment\" has no effect", done}};
  for (const auto& [preparation, element, reason, outcome] : cases) {
    SCOPED_TRACE(element);
    // The extra assembly is the last command, so a single undo takes it back and leaves what the
    // preparation has made.
    const ScriptRun prepared(commands, preparation + "<create_geometry geometry_type='assembly'/>");
    // Stops the whole test, since later cases need these objects too.
    ASSERT_EQ(prepared.last, done) << prepared.reason;
    const std::string later = stored();
    // Leaves the assembly as a step that can be redone. An edit that changes nothing must not take
    // this step from the user.
    EXPECT_TRUE(commands.undo());
    const std::string before = stored();
    const ScriptRun run(commands, element);
    EXPECT_EQ(run.last, outcome);
    EXPECT_THAT(run.reason, testing::HasSubstr(reason));
    // An empty expected reason is a substring of anything, so the check above would pass with any
    // text. This one demands that nothing was said exactly where nothing is expected.
    EXPECT_EQ(run.reason.empty(), reason.empty()) << run.reason;
    // A command can be done and still change nothing, as when "sizeX" stays 0.1 m. The word in the
    // reason tells these cases apart, so it must not be used in the answer to a real change.
    const bool isChanged = outcome == done && run.reason.find(" stays ") == std::string::npos;
    EXPECT_EQ(stored() != before, isChanged);
    // A real change becomes the newest step and replaces the one that could be redone. It is not
    // undone, because later cases build on it.
    if (isChanged) continue;
    // The assembly has to come back exactly as it was, which shows that the edit has left the list
    // of steps alone.
    EXPECT_TRUE(commands.redo());
    EXPECT_EQ(stored(), later);
    // Removes the assembly again, so that the next case does not start with it.
    EXPECT_TRUE(commands.undo());
  }
}

// Whether or not the sheet shows it at the moment.
TEST_F(EditAnswers, ThatAValueCountsThoughAnotherIsOnShow) {
  // Gives back the reason alone. The group is left out of the element when it is empty, and
  // otherwise picks one of several settings with the same name.
  const auto change = [this](const std::string& setting, const std::string& value, const std::string& group = "") {
    return ScriptRun(commands, "<modify_attribute property_name='" + setting + "' new_value='" + value + "'" +
                                   (group.empty() ? "" : " group_name='" + group + "'") +
                                   "><attribute_name name='Resistance'/></modify_attribute>")
        .reason;
  };
  const ScriptRun made(commands, "<create_attribute attribute_type='resistance'/>");
  EXPECT_EQ(change("resistanceType", "volume"), "");
  // Giving a value and then going back to 0 both have to pass without a remark. In the same state
  // bCoefficient gets one, so silence is not simply the answer to everything.
  EXPECT_EQ(change("lossCoefficient", "3", "y0"), "");
  EXPECT_EQ(change("lossCoefficient", "0", "y0"), "");
  EXPECT_THAT(change("bCoefficient", "3", "y0"), testing::HasSubstr("has no effect"));
  // The turbulence model is chosen before the loop, so that the settings below are judged with it
  // in force.
  const ScriptRun turbulent(commands,
                            "<modify_model_config property_name='turbulenceType' new_value='turbulent'/>"
                            "<modify_model_config property_name='turbulenceModel' new_value='lvelKEpsilon'/>");
  // Each text is the middle of an element. It begins with the rest of the tag name and leaves its
  // last quote open, which the line below closes: "<modify_" and "'/>" complete it.
  for (const std::string setting :
       {"solver_control property_name='linearRelaxation' new_value='1' group_name='temperature",
        "solver_control property_name='innerIterations' new_value='9' group_name='keTurb",
        "solver_control property_name='automaticGridding' new_value='true",
        "model_config property_name='storeMeanRadiantTemperature' new_value='true"}) {
    const ScriptRun changed(commands, "<modify_" + setting + "'/>");
    EXPECT_EQ(changed.reason, "") << setting;
  }
}

// Beside the curve that users edit, these charts have others.
TEST_F(EditAnswers, LeaveNoStepOfACurveGivenTwice) {
  // Two points with different x, within what both charts accept, so that each edit is done in
  // full.
  const std::string points = "<curve_point x='0' y='5'/><curve_point x='2' y='0'/>";
  const std::string edits[] = {"<curve_modify_geometry property_name='fanChart'>" + points +
                                   "<geometry_name name='Fan'/></curve_modify_geometry>",
                               "<curve_modify_attribute property_name='transientTemperatureChart'>" + points +
                                   "<attribute_name name='Transient'/></curve_modify_attribute>"};
  const ScriptRun made(commands,
                       "<create_geometry geometry_type='fan'/><create_attribute attribute_type='transient'/>");
  for (const std::string& edit : edits) {
    const std::string before = stored();
    // Both copies run in one script. The first has to change the project, and the second asks for
    // what is already there.
    EXPECT_EQ(ScriptRun(commands, edit + edit).last, Outcome::done);
    EXPECT_NE(stored(), before);
    // A single undo has to be enough. If the second copy had left a step of its own, this would
    // take back that one alone, and the curve would still be there.
    EXPECT_TRUE(commands.undo());
    EXPECT_EQ(stored(), before);
  }
}

// Earlier releases have written changes without effect into their logs.
TEST_F(EditAnswers, LetALogGoOn) {
  // Notes the outcome of each command as it ends, in the order of the script. The text that comes
  // with it is not kept, as this test asks only whether the commands go on.
  struct Replay final : zynscript::CommandObserver {
    void commandEnded(const zynscript::XMLNode*, Outcome outcome, const std::vector<std::string>&) override {
      outcomes.push_back(outcome);
    }
    std::vector<Outcome> outcomes;
  } replay;
  // The middle command sets a value that a PCB merely shows. It stands between two others, so that
  // a script which stopped there would lack the cuboid.
  commands.runScript(zynscript::readXML(R"(<script><create_geometry geometry_type="pcb"/>
                       <modify_geometry property_name="totalPower" new_value="2"><geometry_name name="PCB"/>
                       </modify_geometry><create_geometry geometry_type="cuboid"/></script>)"),
                     {}, replay);
  // Demands exactly these three outcomes in this order, so a missing third command fails as well
  // as a wrong outcome.
  EXPECT_THAT(replay.outcomes, testing::ElementsAre(Outcome::done, Outcome::notTaken, Outcome::done));
}

}  // namespace
