// What is printed at the end tells every value that a script has set, and none that nobody chose.
#include <gmock/gmock.h>

#include <regex>

#include "EveryEdit.h"
#include "EveryNode.h"
#include "StoredProjects.h"
#include "host/stored/ProjectText.h"
#include "project/AttributeRules.h"

namespace {

using testing::HasSubstr;
using testing::Not;
using zyndata::Property;

// Each case runs its script in a new program and looks for one piece of what the program then
// prints. Where a piece begins or ends with a line break, it also fixes what stands first or last
// on that line: after "surfaceX0High Surface" nothing else may follow. An attribute has its line
// even when no object uses it, as "Material  not used" shows, and so has Air once a script changes
// it, although no script has made it.
TEST(PrintedValues, AreThoseThatAScriptHasSet) {
  // The gravity case can be worked out by hand: (-0.75, -1, 0) has the length 1.25, and divided by
  // it gives the (-0.6, -0.8, 0) that is expected. The two cases of the sun switch on the same
  // radiation, but a direction is expected only where gravity, angle and time are set as well.
  constexpr struct {
    const char *elements, *printed;
  } cases[] = {
      {"<create_geometry geometry_type='pcb'/><modify_geometry property_name='modelingLevel' new_value='conducting'>"
       "<geometry_name name='PCB'/></modify_geometry><modify_geometry property_name='conductorByVolume' new_value='15'>"
       "<geometry_name name='PCB'/></modify_geometry>",
       "  modelingLevel conducting  conductorByVolume 15"},
      {"<create_geometry geometry_type='cuboid'/><create_attribute attribute_type='surface'/>"
       "<modify_geometry property_name='surfaceX0High' new_value='Surface'><geometry_name name='Block'/>"
       "</modify_geometry>",
       "  surfaceX0High Surface\n"},
      {"<create_attribute attribute_type='material'/><modify_attribute property_name='conductivity' new_value='0.2'>"
       "<attribute_name name='Material'/></modify_attribute>",
       "\n  material  Material  not used  conductivity 0.2 W/(mK)\n"},
      {"<modify_attribute property_name='density' new_value='1.5'><attribute_name name='Air'/></modify_attribute>",
       "\n  fluid  Air  used once  density 1.5 kg/m^3\n"},
      {"<modify_model_config property_name='solarRadiation' new_value='true'/>", "\nSun  below the horizon"},
      {"<modify_model_config property_name='solarRadiation' new_value='true'/>"
       "<modify_model_config property_name='gravityDirection' new_value='negZ'/>"
       "<modify_solar_configuration><new_value property_name='angleMeasuredFrom' new_value='yAxis'/>"
       "<new_value property_name='solarTime' new_value='43200'/></modify_solar_configuration>",
       "\nSun  shines towards "},
      {"<modify_model_config property_name='gravityDirection' new_value='negX'/>"
       "<modify_model_config property_name='gravityType' new_value='gravityAngled'/>"
       "<modify_model_config property_name='directionXN' new_value='-0.75'/>"
       "<modify_model_config property_name='pressure' new_value='5'/>",
       "\nGravity  pulls towards (-0.6, -0.8, 0)\nTotal power  0 W\nSettings\n  gravityType gravityAngled\n"
       "  pressure 5 "},
      {"<create_geometry geometry_type='enclosure'/><create_attribute attribute_type='radiation'/>"
       "<modify_geometry_attachment><geometry_name name='Enclosure'/><attribute_name name='Radiation'/>"
       "</modify_geometry_attachment>",
       "  radiation  Radiation  used once"}};
  for (const auto& [elements, printed] : cases) {
    // A program for each case keeps the names predictable: a second block in the same project
    // would no longer be called plain "Block", and the next element would reach the wrong object.
    LoggedProgram program;
    // An empty answer means that the whole script was done; otherwise it holds the reason of the
    // refusal. The assertion ends the test there, since the state after half a script proves
    // nothing about printing.
    ASSERT_EQ(program.run(elements), "") << elements;
    EXPECT_THAT(program.state(), HasSubstr(printed));
  }
}

// Builds the element that sets one value of one node. With "PCB", "layerThickness", "0.05" and "1"
// it becomes a modify_geometry with the group_name 1 around a geometry_name PCB. The texts go in
// as they are, between single quotes, so none of them may hold such a quote or another character
// that XML reserves.
std::string editElement(const std::string& node, const std::string& setting, const std::string& value,
                        const std::string& group = "") {
  // The kind follows from the name alone: these two names are taken for objects, and whatever else
  // is passed for an attribute. A case that edits another object needs its own element, or this
  // condition has to grow.
  const std::string kind = node == "PCB" || node == "Recirculation Device" ? "geometry" : "attribute";
  // Without a group the attribute group_name is left out altogether, which is not the same as
  // passing an empty one.
  return "<modify_" + kind + " property_name='" + setting + "' new_value='" + value + "'" +
         (group.empty() ? "" : " group_name='" + group + "'") + "><" + kind + "_name name='" + node + "'/></modify_" +
         kind + ">";
}

// Hangs an attribute on the object "Source", which the script must have created before. An
// attribute may have that name too, as the elements geometry_name and attribute_name keep the two
// apart.
std::string attach(const std::string& attribute) {
  return "<modify_geometry_attachment><geometry_name name='Source'/><attribute_name name='" + attribute +
         "'/></modify_geometry_attachment>";
}

TEST(PrintedValues, TellTheSourceThatStandsBesidePeople) {
  // Adds a folder to the value that the variable has already, so it must be set when the tests
  // start. It stands before the program because it has to be in force while that is made, and is
  // destroyed after it.
  const EnvironmentVariable product("ZYNPRODUCTCONFIG", std::getenv("ZYNPRODUCTCONFIG") + std::string("/rooms"));
  LoggedProgram program;
  ASSERT_EQ(program.run("<create_geometry geometry_type='source'/><create_attribute attribute_type='source'/>"
                        "<create_attribute attribute_type='occupancy'/>" +
                        attach("Source") + attach("Occupancy")),
            "");
  // Two attributes of different types hang on the same object here, and the line has to tell both.
  // The line break at the end makes sure that nothing follows them.
  EXPECT_THAT(program.state(), HasSubstr("  sourceAttachment Source  occupancyAttachment Occupancy\n"));
}

// Whatever the sheet of its object shows, and however much it is like another value there.
TEST(PrintedValues, AreAllThatCount) {
  // Names the parent in each element, so that a case can build a nested object, such as an extract
  // inside of a rack, and does not depend on where the program would put it otherwise.
  const auto make = [](const std::string& type, const std::string& into = "Root Assembly") {
    return "<create_geometry geometry_type='" + type + "'><source_geometry name='" + into + "'/></create_geometry>";
  };
  // Serves the objects that editElement would take for attributes, such as "Block" or
  // "Controller".
  const auto set = [](const std::string& object, const std::string& setting, const std::string& value) {
    return "<modify_geometry property_name='" + setting + "' new_value='" + value + "'><geometry_name name='" + object +
           "'/></modify_geometry>";
  };
  // Gives an attribute a falling curve, from 10 at 20 down to 5 at 80. Heat of this sort has no
  // single figure, so the total must name the attribute that it leaves out.
  const auto draw = [](const std::string& attribute) {
    return "<curve_modify_attribute property_name='powerTemperatureChart'><curve_point x='20' y='10'/>"
           "<curve_point x='80' y='5'/><attribute_name name='" +
           attribute + "'/></curve_modify_attribute>";
  };
  // Several values here are easily lost: the capacity of 0 W is one that was set, and has to be
  // told like any other. The power 2561728 has seven digits, and a stream with its usual precision
  // of six would turn it into 2.56173e+06. In the case of the two boards the first is renamed to
  // "Outer", which leaves the name "Board" to the inner one, so that the standoff goes to that.
  const struct {
    std::string elements, printed;
  } cases[] = {
      {make("source") + "<create_attribute attribute_type='source'/>" + attach("Source") +
           editElement("Source", "activate", "true", "temperature") +
           editElement("Source", "option", "nonLinearSource", "temperature") + draw("Source"),
       "\nTotal power  0 W, without the heat by temperature of Source\n"},
      {make("controller") + make("source", "Controller") + "<create_attribute attribute_type='control'/>" +
           "<table_create_row_attribute property_name='controlFrequencyTable'><attribute_name name='Control'/>"
           "</table_create_row_attribute>" +
           draw("Control") + set("Controller", "controlAttachment", "Control"),
       "\nTotal power  0 W, without the heat by temperature of Control\n"},
      {make("cuboid") + "<create_attribute attribute_type='thermal'/>" +
           editElement("Thermal", "thermalModel", "fixedTemperature") + set("Block", "thermalAttachment", "Thermal"),
       "\nTotal power  0 W, without the heat by temperature of Thermal\n"},
      {make("cuboid") + "<create_attribute attribute_type='thermal'/>" +
           editElement("Thermal", "totalPower", "2561728") + set("Block", "thermalAttachment", "Thermal"),
       "\nTotal power  2561728 W\n"},
      {make("recirculation_device") + set("Recirculation Device", "temperatureChange", "10"),
       "\nTotal power  0 W, without the heat by temperature of Recirculation Device\n"},
      {make("rack") + make("extract", "Rack"), "  without a supply\n"},
      {make("rack") + make("supply", "Rack"), "  without an extract\n"},
      {make("eda_board") + "<rename_geometry new_name='Outer'><geometry_name name='Board'/></rename_geometry>" +
           make("eda_board", "Outer") + set("Board", "standoff", "0.02"),
       "  standoff 0.02 m\n"},
      {make("cooling_unit") + set("Cooling Unit", "capacityLimit", "fixed") +
           set("Cooling Unit", "coolingCapacity", "0"),
       "  coolingCapacity 0 W\n"},
      {make("heat_sink") + set("Heat Sink", "finHeight", "1"), "  finHeight 1 m\n"},
      {make("perforated_plate") + set("Perforated Plate", "pitchX0", "1"), "  pitchX0 1 m\n"},
      {"<modify_solver_control property_name='terminationResidualsAutoValue' group_name='pressure' new_value='2'/>",
       "  terminationResidualsAutoValue pressure 2 kg/s\n"},
      {make("pcb") + make("component", "PCB") + set("PCB", "percentageHeatDissipatedDirectlyToAir", "30") +
           set("Component", "power", "3"),
       " component    3 W spread over the board"}};
  for (const auto& [elements, printed] : cases) {
    LoggedProgram program;
    ASSERT_EQ(program.run(elements), "") << elements;
    EXPECT_THAT(program.state(), HasSubstr(printed));
  }
}

// Each setting on show gets another value by script, and so does each cell of a table. What is not told of such an edit
// is that it has no effect, so the line of its node is another one than before. Left out are notes, the view, and the
// place of what has no extent.
class EveryPrintedValue : public testing::Test {
 protected:
  // Gives the host one attribute of each type that is meant for it, so that the attribute test
  // finds something to edit for each of them. The project in `unchanged` gets none.
  EveryPrintedValue() {
    for (const AttributeRule& rule : attributeRules) {
      if (rule.isForHost) host.getGuiAttributeInterfaceManager().createAttribute(rule.type, false);
    }
  }

  // Edits go to `host` alone. The other is passed to printAttributes as the state of a project
  // that nobody has touched, and must therefore stay as it was made.
  HeadlessHost host, unchanged;
  // Bound to `host`, and so declared after it: members are made in this order and destroyed in the
  // reverse one.
  zyncmd::CommandManager commands{host};
  // Counts the edits whose lines were compared. The tests ask for a minimum at the end, since a
  // loop in which everything is skipped or refused would otherwise pass without having shown
  // anything.
  int changes_ = 0;

  // Prints the project anew and gives back the first line that has the name between two spaces, or
  // nothing if there is none. The tree is printed before the attributes, so an object wins over an
  // attribute of the same name. The spaces keep "Source" from matching "Source:1", but "Board"
  // would still match in "Inner Board", which is why the objects are renamed before they are
  // tried.
  std::string lineOf(const zyncoreinterface::GuiInterface& node) {
    std::stringstream text;
    printTree(text, host.project);
    printAttributes(text, host.project, unchanged.project);
    for (std::string line; std::getline(text, line);) {
      if (line.find(' ' + std::string(node.getNodeName()) + ' ') != line.npos) return line;
    }
    // A node without a line cannot slip through: it would have the same empty text before and
    // after its edit, and the comparison would fail.
    return "";
  }

  // Of the object, before its place.
  static std::vector<std::string> sizesIn(const std::string& line) {
    // Takes the three numbers in front of the place. From "0.1 x 0.2 x 0.3 m at (0, 0, 0)" come
    // 0.1, 0.2 and 0.3, whatever the unit is; a line without such an extent gives an empty list.
    std::smatch found;
    if (!std::regex_search(line, found, std::regex(R"(([^ ]+) x ([^ ]+) x ([^ ]+) [^ ]+ at \()"))) return {};
    return {found[1], found[2], found[3]};
  }

  static bool isLeftOut(const Property& setting, const std::string& line) {
    using enum zyndata::ValueType;
    // Some settings of the view have no flag that says so, and are known by their type or by their
    // name instead.
    const bool isOfView = setting.isOfView || setting.valueType == unit || setting.valueType == colour ||
                          setting.key.name == "specifiedTransparency";
    // A position is left out only where the line tells no place. For an object with " at (" in its
    // line a new position has to show there, and is tried like the rest.
    const bool isPlace = setting.key.name.starts_with("position") && line.find(" at (") == line.npos;
    return !setting.valid || setting.visibility != zyndata::Visibility::shown || isOfView || isPlace ||
           setting.key.name == "note";
  }

  // Tries the settings of a node one after the other, each by a script that is undone again. `i`
  // is the setting and `way` the manner of changing it. A plain setting is done with its first
  // edit that the program accepts: if way 0 is refused and way 1 works, the next setting follows.
  // A table goes through all of its ways, so that each cell gets its turn.
  void changeEverySetting(zyncoreinterface::GuiInterface& node, zyninterface::GuiNodeInterfaceManager& manager,
                          const std::string& kind) {
    // The line is read once and serves for all edits, which holds because each of them is undone
    // before the next one begins.
    const std::string name = node.getNodeName(), before = lineOf(node);
    const EveryEdit edits(kind);
    for (std::size_t i = 0, way = 0;; ++way) {
      // The values are fetched again in each round, so that an edit starts from what the node has
      // after the undo, and `settings` points into the set of this round. The list may have
      // another length than in the round before, hence the check of `i` after it.
      zyncoreinterface::SelectionDependantState values;
      manager.getSelectionDependantState({&node}, values);
      const std::vector<Property*> settings = zynscript::settingsOf(*values.getDataSet());
      if (i >= settings.size()) return;
      Property& setting = *settings[i];
      if (isLeftOut(setting, before) || way >= edits.countWays(setting)) {
        // The loop adds one to `way` after this. From the largest value it wraps around to 0, so
        // the next setting starts with its first way.
        ++i, way = static_cast<std::size_t>(-1);
        continue;
      }
      zynscript::XMLNode element = edits.change(setting, way);
      // An element without a name says that there is no edit of this sort for the setting; the
      // next way may have one.
      if (element.getName().empty()) continue;
      element.addChild(zynscript::XMLNode(kind + "_name")).addAttribute("name", name);
      // With the earlier commands gone, the undo below can take back nothing but what this one
      // edit has done.
      commands.dropCommands();
      // The element is written out as text and run as a script, so the edit takes the same path as
      // one of a user, with its checks and refusals.
      const ScriptRun run(commands, zynscript::writeXML(element));
      // Has to be read before the undo, which brings the old line back.
      const std::string after = run.reason.empty() ? lineOf(node) : "";
      // The undo stands first in the condition, so that it is called after a refused script too.
      // An edit that was refused, or that left nothing to undo, is not compared.
      if (!commands.undo() || !run.reason.empty()) continue;
      EXPECT_NE(after, before) << zynscript::writeXML(element);
      // An edit that changes the extent shows among the three sizes, and must not be told a second
      // time by name: with sizeX going from 0.1 to 0.2, "0.2 x 0.1 x 0.1 m" is enough, and "
      // sizeX 0.2 " would be one too many. Sizes that were there before are passed over, since
      // they do not come from this edit.
      const std::vector<std::string> sizes = sizesIn(before);
      for (const std::string& size : sizesIn(after)) {
        if (std::ranges::find(sizes, size) != sizes.end()) continue;
        EXPECT_THAT(after, Not(HasSubstr("  " + std::string(setting.key.name) + ' ' + size + ' '))) << "told twice";
      }
      ++changes_;
      if (setting.valueType != zyndata::ValueType::table) ++i, way = static_cast<std::size_t>(-1);
    }
  }
};

TEST_F(EveryPrintedValue, ChangesTheLineOfItsObject) {
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  // Handed to makeEveryGeometry, and called directly for the two objects on the nested boards. It
  // works on a renamed object and gives the name back at the end, because other code looks objects
  // up by their names.
  const auto tryObject = [&](zyncoreinterface::GuiInterface& node) {
    // A copy of the text, as the name of the object is replaced before this one is needed again.
    const std::string name = node.getNodeName();
    PRJTransfObj& object = *node.asGeometry()->getPrjTransfObj();
    object.setName("Tried");  // which no other line has
    changeEverySetting(node, manager, "geometry");
    object.setName(name.c_str());
  };
  const TemporaryDirectory directory;
  makeEveryGeometry(host, directory.path, tryObject);
  makeBoardsOnBoards(commands);
  for (const char* const name : {"Inner Board", "Wall (Low X)"}) tryObject(*manager.findByName(name).front());
  EXPECT_GT(changes_, 500);
}

// Goes through the attributes that the fixture has made and those that the project had from the
// start. They keep their names, unlike the objects in the test before.
TEST_F(EveryPrintedValue, ChangesTheLineOfItsAttribute) {
  auto& manager = host.getGuiAttributeInterfaceManager();
  for (auto* const attribute : manager.getRootNodes()) changeEverySetting(*attribute, manager, "attribute");
  EXPECT_GT(changes_, 100);
}

// A sheet that shows one thing at a time hides the others, and only the program remembers which.
TEST(PrintedValues, AreThoseOfAllThatASheetShowsInTurn) {
  // Turns on the first two rows of the table. The cases that choose between concentration1 and
  // concentration2 begin with it.
  const std::string species =
      "<modify_concentration property_name='concentrationsTable' row='0' column='2' new_value='true'/>"
      "<modify_concentration property_name='concentrationsTable' row='1' column='2' new_value='true'/>";
  const auto make = [](const std::string& type) { return "<create_attribute attribute_type='" + type + "'/>"; };
  // What follows in a script goes to the row that was added last. So in the transient case the
  // coefficient 3 belongs to the first row and the pulse to the second one.
  const auto addRow = [](const std::string& node, const std::string& table) {
    return "<table_create_row_attribute property_name='" + table + "'><attribute_name name='" + node +
           "'/></table_create_row_attribute>";
  };
  const auto draw = [](const std::string& watts) {
    return "<curve_modify_attribute property_name='powerTemperatureChart'><curve_point x='20' y='" + watts +
           "'/><attribute_name name='Control'/></curve_modify_attribute>";
  };
  // `first` and `second` are values that the sheet cannot show together, and both have to be
  // printed. For the rows of a table `others` is empty, and nothing is switched back. The
  // thickness of 0.05 that the script gives is expected as 5e-05 m, a thousandth of the figure.
  const struct {
    std::string elements, others, first, second;  // `others` shows the first again
  } cases[] = {
      {make("source") + editElement("Source", "activate", "true", "temperature") +
           editElement("Source", "totalSource", "30", "temperature") +
           editElement("Source", "sourceType", "xVelocity") + editElement("Source", "activate", "true", "xVelocity") +
           editElement("Source", "totalSource", "2", "xVelocity"),
       editElement("Source", "sourceType", "temperature"), "totalSource temperature 30 W", "totalSource xVelocity 2 N"},
      {make("transient") + editElement("Transient", "type", "function") + addRow("Transient", "subFunctionTable") +
           editElement("Transient", "coefficient", "3") + addRow("Transient", "subFunctionTable") +
           editElement("Transient", "subFunctionType", "pulse") + editElement("Transient", "highTime", "4"),
       "", "subFunctionType linear  coefficient 3 1/s", "subFunctionType pulse  highTime 4 s"},
      {make("control") + addRow("Control", "controlFrequencyTable") + draw("1") +
           addRow("Control", "controlFrequencyTable") + draw("2"),
       "", "powerTemperatureChart (20, 1) in °C and W", "powerTemperatureChart (20, 2) in °C and W"},
      {species + make("ambient") + editElement("Ambient", "ambientConcentration", "0.2") +
           editElement("Ambient", "concentrationName", "concentration2") +
           editElement("Ambient", "ambientConcentration", "0.3"),
       editElement("Ambient", "concentrationName", "concentration1"), "concentration1  ambientConcentration 0.2 kg/kg",
       "concentration2  ambientConcentration 0.3 kg/kg"},
      {make("resistance") + editElement("Resistance", "resistanceType", "volume") +
           editElement("Resistance", "lossCoefficient", "2", "x0") + editElement("Resistance", "direction", "y0") +
           editElement("Resistance", "lossCoefficient", "3", "y0"),
       editElement("Resistance", "direction", "x0"), "lossCoefficient x0 2 1/m", "lossCoefficient y0 3 1/m"},
      {species + make("resistance") + editElement("Resistance", "activateFilter", "true") +
           editElement("Resistance", "percentageFilterEfficiency", "30", "1") +
           editElement("Resistance", "concentrationName", "concentration2") +
           editElement("Resistance", "percentageFilterEfficiency", "40", "2"),
       editElement("Resistance", "concentrationName", "concentration1"), "percentageFilterEfficiency 1 30",
       "percentageFilterEfficiency 2 40"},
      {species + "<create_geometry geometry_type='recirculation_device'/>" +
           editElement("Recirculation Device", "filtration", "true") +
           editElement("Recirculation Device", "percentageFiltration", "30", "1") +
           editElement("Recirculation Device", "concentrationName", "concentration2") +
           editElement("Recirculation Device", "percentageFiltration", "40", "2"),
       editElement("Recirculation Device", "concentrationName", "concentration1"), "percentageFiltration 1 30",
       "percentageFiltration 2 40"},
      {"<create_geometry geometry_type='pcb'/>" + editElement("PCB", "modelingLevel", "conducting") +
           editElement("PCB", "materialComposition", "layerDefinition") +
           editElement("PCB", "numberOfConductingLayers", "3") + editElement("PCB", "layerThickness", "0.05", "1") +
           editElement("PCB", "defineConductingLayer", "3") + editElement("PCB", "layerThickness", "0.07", "3"),
       editElement("PCB", "defineConductingLayer", "2"), "layerThickness 1 5e-05 m", "layerThickness 3 7e-05 m"}};
  for (const auto& [elements, others, first, second] : cases) {
    LoggedProgram program, again;
    ASSERT_EQ(program.run(elements), "") << elements;
    const std::string state = program.state();
    EXPECT_THAT(state, AllOf(HasSubstr(first), HasSubstr(second)));
    // Switches the sheet back to the first value. The state must stay the same to the letter, for
    // what a sheet shows at the moment is no value of the project.
    EXPECT_EQ(others.empty() ? "" : program.run(others), "");
    EXPECT_EQ(program.state(), state);
    // The second program gets the project by way of its stored form. Equal states prove that the
    // hidden values were written and read as well, and not just those on show.
    again.host.open(std::make_unique<HeadlessHost>(writeProject({}, program.project())));
    EXPECT_EQ(again.state(), state);
  }
}

// Figures have to come back as the script gave them: 1.6 and not the longer number that its
// nearest float would spell out. The scale of 5 is told in mm because the project has been
// switched to that unit.
TEST(PrintedValues, AreInTheUnitsOfTheProjectAndWithoutNoise) {
  LoggedProgram program;
  ASSERT_EQ(program.run(editElement("Air", "density", "1.5") + R"(
      <modify_units><new_value property_name="lengthUnit" new_value="mm"/></modify_units>
      <modify_model_config property_name="value" new_value="userSpecified"/>
      <modify_model_config property_name="gravityG" new_value="1.6"/>
      <create_attribute attribute_type="transient"/>)" +
                        editElement("Transient", "activateTemperature", "true") + R"(
      <curve_modify_attribute property_name="transientTemperatureChart"><curve_point x="20" y="1"/>
      <curve_point x="40" y="2"/><attribute_name name="Transient"/></curve_modify_attribute>
      <create_attribute attribute_type="resistance"/>)" +
                        editElement("Resistance", "formulaType", "advanced") +
                        editElement("Resistance", "lengthScale", "5", "planar")),
            "");
  ASSERT_EQ(program.run(R"(<modify_model_config property_name="transientSolution" new_value="true"/>
      <modify_transient_solution><overall time_unit="s" solution_enabled="true" total_end_time="20"/>
      <time_patch time_patch_name="1.50" time_patch_start_time="0.1" time_patch_end_time="1.7"
        time_patch_steps_type="minimumNumber" time_patch_steps_number="100" time_patch_step_size="0.3"
        time_patch_step_dist_type="uniform" time_patch_step_dist_index="1"/></modify_transient_solution>)"),
            "");
  const std::string state = program.state();
  // The name "1.50" looks like a number but is a text, so its last zero has to stay.
  EXPECT_THAT(state, HasSubstr("  time_patch 1.50 0.1 1.7 minimumNumber 100 0.3 uniform 1\n"));
  EXPECT_THAT(state, HasSubstr("  gravityG 1.6 m/s^2\n"));
  EXPECT_THAT(state, HasSubstr("  transientTemperatureChart (20, 1) (40, 2) in °C  "));
  EXPECT_THAT(state, HasSubstr("  lengthScale planar 5 mm\n"));
}

TEST(PrintedValues, TellWhatTheMaterialsOfTheProgramConduct) {
  LoggedProgram program;
  ASSERT_EQ(program.run("<create_geometry geometry_type='pcb'/>" + editElement("PCB", "modelingLevel", "conducting")),
            "");
  // The script has named no material: the conducting board brings the copper along. What it
  // conducts is told nevertheless, as a reader could not know it from the script.
  EXPECT_THAT(program.state(), HasSubstr("  material  Copper (Pure)  used once  specificHeat 385 J/(kg K)  "
                                         "density 8930 kg/m^3  conductivity 385 W/(mK)\n"));
  ASSERT_EQ(program.run(editElement("Copper (Pure)", "density", "9000") +
                        editElement("Copper (Pure)", "transparent", "true")),
            "");
  // After the edit the conductivity still stands beside the new density, although no script has
  // set it.
  EXPECT_THAT(program.state(), HasSubstr("  density 9000 kg/m^3  conductivity 385 W/(mK)  transparent true\n"));
}

TEST(PrintedValues, LeaveOutWhatNobodyChose) {
  LoggedProgram program;
  // Makes objects that start with many values of their own, and sets a latitude while the sun does
  // not shine. Of all this the one setting for Joule heating is worth a line under the settings.
  ASSERT_EQ(program.run(R"(<create_geometry geometry_type="heat_sink"/><create_geometry geometry_type="enclosure"/>
      <create_geometry geometry_type="assembly"/>
      <modify_model_config property_name="jouleHeating" new_value="jouleHeatingOn"/>
      <modify_solar_configuration><new_value property_name="latitude" new_value="0.5" unit="rad"/>
      </modify_solar_configuration>)"),
            "");
  const std::string state = program.state();
  EXPECT_THAT(state, HasSubstr("\nSettings\n  jouleHeating jouleHeatingOn\n"));
  // The end of the text is checked too, so that no further setting, such as the latitude, can
  // follow unnoticed.
  EXPECT_TRUE(state.ends_with("jouleHeatingOn\n")) << state;
  // Values that new objects start with. One of these names in the text would mean that a default
  // is told as if a script had chosen it.
  for (const char* const ofNew : {"finCount", "wallThickness", "sideExists", "ignoreGeometry", "positionX"}) {
    EXPECT_THAT(state, Not(HasSubstr(ofNew)));
  }
}

}  // namespace
