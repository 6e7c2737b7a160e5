// Edits that are right by themselves, and once went wrong after another one.
#include <gmock/gmock.h>

#include <sstream>

#include "commands/CommandManager.h"
#include "host/HeadlessHost.h"
#include "host/print/SettingsText.h"
#include "host/print/TreeText.h"
#include "support/ScriptRun.h"

namespace {

using testing::HasSubstr;

// "Name setting=value" changes an object, with "@" in front an attribute. Elements stand as they are.
std::string readStep(std::string step) {
  // Written by hand in full, so nothing is added or replaced.
  if (step.starts_with('<')) return step;
  // Decided before the "@" is erased, as the next line takes away what tells the two kinds apart.
  const char* const kind = step.starts_with('@') ? "attribute" : "geometry";
  if (step.starts_with('@')) step.erase(0, 1);
  // The first "=" ends the setting, and the last blank before it ends the name, so names and
  // values may both have blanks. In "Compact Component displayedJunction=Junction 3" these are at
  // 35 and 17, which gives the setting displayedJunction and the value "Junction 3". The parts go
  // into the element unescaped, so a step must not have an apostrophe in them.
  const std::size_t value = step.find('='), setting = step.rfind(' ', value);
  return std::string("<modify_") + kind + " property_name='" + step.substr(setting + 1, value - setting - 1) +
         "' new_value='" + step.substr(value + 1) + "'><" + kind + "_name name='" + step.substr(0, setting) +
         "'/></modify_" + kind + '>';
}

// The change may carry attributes, and the closing tag takes only what is before the first blank:
// "delete_row_geometry row='2'" ends with table_delete_row_geometry. Without a blank, find() gives
// npos and substr() the whole text.
std::string rowOfJunctions(const std::string& change) {
  return "<table_" + change + " property_name='junctionPowerTable'><geometry_name name='Compact Component'/></table_" +
         change.substr(0, change.find(' ')) + '>';
}

// The falling curve is a whole element or "". With "" the command still sets the two points and
// switches hysteresis on, but says nothing of a falling curve.
std::string temperatureCurves(const std::string& falling) {
  return "<curve_modify_attribute property_name='transientTemperatureChart'><curve_point x='20' y='1'/>"
         "<curve_point x='80' y='3'/>" +
         falling + "<new_value property_name='enableHysteresis' new_value='true'/><attribute_name name='Transient'/>" +
         "</curve_modify_attribute>";
}

struct Edits {
  const char* about;
  // Run in this order in one project, where each builds on what the earlier ones left. Names such
  // as "Fan" are those that a new object gets, so an object has to be created before a step names
  // it.
  std::vector<std::string> steps;
  // Looked for as it stands, with its blanks and line ends. A blank or a line end at its edge
  // keeps a number or a name from matching as part of a longer one.
  const char* printed;  // what tells it afterwards
};

// The expected text shows what the last steps must not spoil. Three components 0.04 m apart along
// X0 have to be three at the same pitch along Y0 after the turn about z. The part number has 33
// characters, of which the first 32 stay and the "+" goes. The second temperatureCurves() has no
// falling curve, yet the point (50, 2) of the first has to be there still.
const Edits all[] = {
    {"a choice that is made once more",
     {"<create_attribute attribute_type='thermal'/>", "@Thermal thermalModel=fixedHeatFlow",
      "@Thermal powerSpecification=totalPower", "@Thermal totalPower=12", "@Thermal thermalModel=fixedHeatFlow"},
     "powerSpecification totalPower  totalPower 12 W"},
    {"a board that does not conduct, and is scaled with its components",
     {"<create_geometry geometry_type='pcb'/>",
      "<create_geometry geometry_type='component'><source_geometry name='PCB'/></create_geometry>",
      "PCB modelingLevel=nonConducting",
      "<graphical_modify_geometry><geometry_name name='PCB'/><scale x='1.1' y='1.1' z='1.1'/>"
      "<translation x='0' y='0' z='0'/></graphical_modify_geometry>",
      "PCB modelingLevel=conducting"},
     " 1.1 x 1.1 x 0.0016 m "},
    {"a pattern of components that is turned on its board",
     {"<create_geometry geometry_type='pcb'/>",
      "<create_geometry geometry_type='component'><source_geometry name='PCB'/></create_geometry>",
      "Component modelingOption=discreteFootprint", "Component lengthX0=0.02", "Component widthY0=0.06",
      "Component pitchInX0=0.04", "Component numberInX0=3",
      "<rotate_geometry axis='z_axis' direction='clockwise'><geometry_name name='Component'/></rotate_geometry>"},
     "numberInY0 3  pitchInY0 0.04 m\n"},
    {"the wall for which an enclosure cannot be built",
     {"<create_geometry geometry_type='enclosure'/>", "Enclosure modelingLevel=thick",
      "Wall (Low X) modelingLevel=thick", "Wall (Low X) wallThickness=3", "Wall (Low X) sideExists=false"},
     "block_with_holes 1 x 0.001 x 1 m"},
    {"the junction on show, which is gone when another one comes",
     {"<create_geometry geometry_type='network'/>", rowOfJunctions("create_row_geometry"),
      rowOfJunctions("create_row_geometry"), "Compact Component displayedJunction=Junction 3",
      rowOfJunctions("delete_row_geometry row='2'"), rowOfJunctions("create_row_geometry")},
     "displayedJunction Junction 2"},
    {"the curve of a fan whose flow is below all of it for a while",
     {"<create_geometry geometry_type='fan'/>", "Fan flowSpecification=nonLinearFan",
      "<curve_modify_geometry property_name='fanChart'><curve_point x='0.1' y='40'/><curve_point x='0.3' y='20'/>"
      "<curve_point x='0.5' y='0'/><geometry_name name='Fan'/></curve_modify_geometry>",
      "Fan flowRate=0.05", "Fan flowRate=0.5"},
     "fanChart (0.05, 40) (0.5, 0) in m^3/s and Pa"},
    {"the heat of a fan that had an axis before it was switched on, and is turned after that",
     {"<create_geometry geometry_type='fan'/>", "Fan fanType=rectangular", "Fan fanRotatedAbout=xAxis",
      "Fan fanType=axial", "Fan powerOn=true", "Fan power=7", "Fan fanType=rectangular", "Fan fanAngle=30"},
     " 0.8 x 1 x 0 m at (0, 0, 0)  7 W\n"},
    {"a fan that was turned, and then blows at an angle",
     {"<create_geometry geometry_type='fan'/>", "Fan fanType=rectangular", "Fan fanRotatedAbout=xAxis",
      "Fan fanAngle=30", "Fan fanType=axial", "Fan flowType=angled", "Fan fanType=rectangular"},
     " 0.8 x 1 x 0 m at (0, 0, 0)  blows +z "},
    {"a package without leads at its ends, which once had longer ones there",
     {"<create_geometry geometry_type='network'/>", "Compact Component packageType=peripheral",
      "Compact Component topCoreLengthX0=0.1", "Compact Component bottomCoreLengthX0=0.1",
      "Compact Component xoExtent=0.9", "Compact Component leadsInterconnect=dualLeadsAtHalfHeight",
      "Compact Component bodyLengthX0=0.5"},
     " 0.5 x 1.1 x 0.9 m "},
    {"a package that has lost its underfill, and then is thinner than that was",
     {"<create_geometry geometry_type='network'/>", "<create_attribute attribute_type='material'/>",
      "Compact Component packageType=peripheral", "Compact Component underfillMaterial=Material",
      "Compact Component standoffThickness=0.5", "Compact Component underfillMaterial=noAttachment",
      "Compact Component middleLayerThicknessZ0=0.1"},
     " 1.1 x 1.1 x 0.7 m "},
    {"a package that gets its leads back after its core was raised",
     {"<create_geometry geometry_type='network'/>", "Compact Component packageType=peripheral",
      "Compact Component leadsInterconnect=quadLeadsAtFullHeight", "Compact Component packageType=arrayArea",
      "Compact Component topStyle=raisedCore", "Compact Component packageType=peripheral"},
     " 1.1 x 1.1 x 0.9 m "},
    {"a text that is longer than its place in a stored project",
     {"<create_geometry geometry_type='eda_component'/>",
      "Board Component partNumber=12345678901234567890123456789012+"},
     "partNumber 12345678901234567890123456789012\n"},
    {"a grid constraint with which the grid was inflated",
     {"<create_geometry geometry_type='cuboid'/>", "<create_attribute attribute_type='grid_constraint'/>",
      "Block gridDirX=Grid Constraint", "<inflate_grid><geometry_name name='Block'/></inflate_grid>",
      "@Grid Constraint:1 minimumNumber=7"},
     "Grid Constraint:1  used once  minimumNumber 7"},
    {"a multiplier that is the same for all falling temperatures, when hysteresis is chosen once more",
     {"<create_attribute attribute_type='transient'/>", "@Transient activateTemperature=true",
      temperatureCurves("<specified_curve curve_name='decreasingCurve'><curve_point x='50' y='2'/></specified_curve>"),
      temperatureCurves("")},
     "(20, 1) (80, 3) decreasingCurve (50, 2) in"},
    {"the last axis, when the collapse of a resistance has taken another one from the list",
     {"<create_geometry geometry_type='resistance'/>", "Resistance collapse=x0LowFace", "Resistance rotate=30",
      "Resistance about=zAxis"},
     "  rotate 30 deg  about zAxis\n"},
};

}  // namespace

TEST(EditsAfterOthers, DoWhatTheyDoAlone) {
  // No command runs on this one, so it serves all cases as the project that the attributes are
  // printed against.
  HeadlessHost unchanged;
  for (const auto& [about, steps, printed] : all) {
    SCOPED_TRACE(about);
    // A new project for each case, so that objects of an earlier one cannot change the names that
    // new objects get, or add to the printed text.
    HeadlessHost host;
    // One manager for all steps of a case, as they are meant to follow each other like the edits
    // of one session.
    zyncmd::CommandManager commands(host);
    for (const std::string& step : steps) {
      const ScriptRun result(commands, readStep(step));
      // A step that is refused would leave the case without the order of edits it is about, so its
      // reason is shown. The later steps run all the same, since EXPECT does not end the test.
      EXPECT_EQ(result.last, zynscript::Outcome::done) << step << ": " << result.reason;
    }
    std::ostringstream text;
    // Objects and attributes go into one text, so a case need not say in which of the two its
    // expected words are.
    printTree(text, host.project);
    printAttributes(text, host.project, unchanged.project);
    // The added line end lets an expected text that ends with one match the very last line too,
    // even if the printing does not close it.
    EXPECT_THAT(text.str() + '\n', HasSubstr(printed));
  }
}
