// Attributes made, changed and deleted by scripts.
#include <gmock/gmock.h>

#include <functional>
#include <sstream>

#include "attributes/PRJControlP.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJSurfExchP.h"
#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "commands/AttributeCommands.h"
#include "commands/AttributePropertyCommands.h"
#include "commands/CommandManager.h"
#include "commands/CurveModifyCommand.h"
#include "datasets/SurfaceExchangeDataSet.h"
#include "datasets/ThermalDataSet.h"
#include "host/HeadlessHost.h"
#include "host/print/SettingsText.h"
#include "model/PRJNotes.h"
#include "support/CommittedMessages.h"
#include "support/ScriptRun.h"
#include "support/SettingsEdits.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

using testing::HasSubstr;
using zynscript::Outcome;

// What the command manager logs is gathered in `log` as text, which tests run again as a script.
// Attributes are compared by their printed form, or looked up by name where a test needs the
// object itself.
class AttributeScripts : public testing::Test {
 protected:
  HeadlessHost host;
  zyncmd::CommandManager commands{host};
  std::string log;

  AttributeScripts() {
    commands.setLog([this](const zynscript::XMLNode& element) { log += zynscript::writeXML(element); });
  }
  // ASSERT ends only this function: the test goes on after a script that failed, though it is
  // marked as failed.
  void run(std::string_view elements) {
    const ScriptRun result(commands, elements);
    ASSERT_EQ(result.last, Outcome::done) << elements << result.reason;
  }
  template <class Attribute>
  Attribute* find(const char* name) {
    return host.project.attributeLibrary.findByName<Attribute>(name);
  }
  std::string attributes() {
    std::ostringstream text;
    // A new project serves as the measure: what it holds too, such as "Conducting, power=0", is
    // not printed, and a project without attributes of its own gives an empty text.
    printAttributes(text, host.project, HeadlessHost().project);
    return text.str();
  }
};

TEST_F(AttributeScripts, MakeAThermalModelThatTheLogRepeats) {
  // The id "hot" still finds the attribute once it is named "10 W", and 10000 mW are stored as 10
  // W. The second thermal attribute and the copy are attached to nothing, so the flush removes
  // both.
  run(R"(<create_geometry geometry_type="cuboid"/>
         <create_attribute attribute_type="thermal" id="hot"/>
         <rename_attribute new_name="10 W"><attribute_name name="hot"/></rename_attribute>
         <modify_attribute property_name="totalPower" new_value="10000" unit="mW"><attribute_name name="hot"/>
         </modify_attribute>
         <modify_geometry_attachment><geometry_name name="Block"/><attribute_name name="hot"/>
         </modify_geometry_attachment>
         <create_attribute attribute_type="thermal"/>
         <copy_attribute><attribute_name name="10 W"/></copy_attribute>
         <flush_attribute/>)");
  // Taken before any undo, so the script holds just the commands that made the model.
  const std::string made = attributes(), script = log;
  EXPECT_EQ(made, "Attributes\n  thermal  10 W  used once  totalPower 10 W\n");
  EXPECT_TRUE(commands.undo());
  // Undoing the flush returns both unused attributes, the copy with its own name and power.
  EXPECT_EQ(attributes(),
            "Attributes\n  thermal  10 W  used once  totalPower 10 W\n  thermal  Thermal  not used\n"
            "  thermal  10 W:1  not used  totalPower 10 W\n");
  EXPECT_TRUE(commands.redo());
  EXPECT_EQ(attributes(), made);
  while (commands.undo()) continue;
  EXPECT_EQ(attributes(), "");
  // Everything is gone by now, so the logged script has to build all of it by itself.
  run(script);
  EXPECT_EQ(attributes(), made);
  // Undoing and repeating must not leave a use behind that no object has.
  EXPECT_EQ(find<PRJThermalP>("10 W")->getUseCount(), 1u);
  ThermalAttributeRecord record;
  EXPECT_EQ(find<PRJThermalP>("10 W")->toRecord(record).totalPower, 10);
}

TEST_F(AttributeScripts, FlushAgainWhatNobodyUsesByThen) {
  run(R"(<create_geometry geometry_type="cuboid"/><create_attribute attribute_type="thermal"/>
         <create_attribute attribute_type="thermal"/><create_attribute attribute_type="material"/><flush_attribute/>)");
  EXPECT_TRUE(commands.undo());
  // Attached directly, without a command, between the undo of the flush and its redo. The redo has
  // to look again at what is unused: "Thermal" now stays, and the other two go.
  objectOf(*host.getGuiGeometryNodeInterfaceManager().findByName("Block").front())
      .attachAttribute(*find<PRJThermalP>("Thermal"));
  const std::string before = attributes();
  // The second round shows that undo has restored exactly what the redo took.
  for (int step = 0; step < 2; ++step) {
    EXPECT_TRUE(commands.redo());
    EXPECT_EQ(attributes(), "Attributes\n  thermal  Thermal  used once\n");
    EXPECT_TRUE(commands.undo());
    EXPECT_EQ(attributes(), before);
  }
}

// A program may give an attribute the values of another one, or a new serial, while its user works with it.
TEST_F(AttributeScripts, GoOnWithWhatAProgramHasChanged) {
  run(R"(<create_geometry geometry_type="cuboid"/><create_attribute attribute_type="thermal"/>
         <create_attribute attribute_type="thermal"/>)");
  PRJThermalP &thermal = *find<PRJThermalP>("Thermal"), &other = *find<PRJThermalP>("Thermal:1");
  const PRJTransfObj& block = *host.project.geometricModel.getRootAssembly()->userChildren().front();
  for (const std::function<void()>& change :
       {std::function([&] { thermal = other; }), std::function([&] { thermal.makeNewSerial(); })}) {
    thermal.setName("Chip");
    const std::string before = attributes();
    run(R"(<modify_attribute property_name="totalPower" new_value="7"><attribute_name name="Chip"/></modify_attribute>
           <modify_geometry_attachment><geometry_name name="Block"/><attribute_name name="Chip"/>
           </modify_geometry_attachment>)");
    change();
    // The assignment may have brought another name, so it is set once more.
    thermal.setName("Chip");
    const std::string after = attributes();
    EXPECT_EQ(block.getAttribute(AttributeType::thermal), &thermal);
    EXPECT_TRUE(commands.undo() && commands.undo());  // what was done before
    EXPECT_EQ(attributes(), before);
    // Redo returns to what undo replaced. After the assignment these are the values of the other
    // attribute, not the 7 of the script.
    EXPECT_TRUE(commands.redo() && commands.redo());
    EXPECT_EQ(attributes(), after);
    EXPECT_TRUE(commands.undo() && commands.undo());
    run(R"(<delete_attribute><attribute_name name="Chip"/></delete_attribute>)");
    EXPECT_EQ(find<PRJThermalP>("Chip"), nullptr);
    // The next round uses `thermal` again, so the undo must bring back the same object, not a
    // copy.
    EXPECT_TRUE(commands.undo());
    EXPECT_EQ(attributes(), before);
  }
}

TEST_F(AttributeScripts, AreFoundAgainBySettingsOfTheProject) {
  run(R"(<modify_concentration property_name="concentrationsTable" row="0" column="1" new_value="Air"/>)");
  PRJFluidP& air = *find<PRJFluidP>("Air");
  const uint32_t uses = air.getUseCount();
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(air.getUseCount(), uses - 1);
  // With a new serial the fluid can no longer be found by the one it had when the command ran, and
  // the use still has to come back.
  air.makeNewSerial();
  EXPECT_TRUE(commands.redo());
  EXPECT_EQ(air.getUseCount(), uses);
}

TEST_F(AttributeScripts, BringADeletedAttributeBackAsItWas) {
  run(R"(<create_attribute attribute_type="thermal" id="a"/>
         <modify_attribute property_name="totalPower" new_value="7"><attribute_name name="a"/></modify_attribute>)");
  PRJThermalP* const made = find<PRJThermalP>("Thermal");
  // Set without a command, so no step knows of the notes; the deletion has to keep them with the
  // attribute.
  made->setNotes(std::make_unique<PRJNotes>("note"));
  const auto id = host.getGuiAttributeInterfaceManager().findByName("Thermal").front()->getId();
  // Put into the library behind the other one, to show that a restored attribute returns to its
  // old place and not to the end.
  const auto& last = *host.project.attributeLibrary.add(std::make_unique<PRJThermalP>(ThermalAttributeRecord()));
  run(R"(<delete_attribute><attribute_name type="thermal" name="Thermal"/></delete_attribute>)");
  EXPECT_EQ(find<PRJThermalP>("Thermal"), nullptr);
  for (int step = 0; step < 2; ++step) {
    EXPECT_TRUE(commands.undo());
    // `made` may be used only once the library is known to hold it again, hence ASSERT before its
    // notes are read.
    ASSERT_EQ(find<PRJThermalP>("Thermal"), made);
    EXPECT_STREQ(made->getNotes()->getText().c_str(), "note");
    EXPECT_EQ(host.getGuiAttributeInterfaceManager().findByName("Thermal").front()->getId(), id);
    EXPECT_EQ(host.project.attributeLibrary.all<PRJThermalP>().back(), &last);
    EXPECT_TRUE(commands.redo());
  }
  // Takes back the deletion, the change and the creation; the two steps repeated next are the
  // creation and the change, not the deletion.
  for (int step = 0; step < 3; ++step) EXPECT_TRUE(commands.undo());
  for (int step = 0; step < 2; ++step) EXPECT_TRUE(commands.redo());
  ThermalAttributeRecord record;
  EXPECT_EQ(find<PRJThermalP>("Thermal")->toRecord(record).totalPower, 7);  // of the same attribute, made again
}

TEST_F(AttributeScripts, LeaveNewAttributesThatOthersUseWhenTheyAreTakenBack) {
  run(R"(<create_geometry geometry_type="cuboid"/><create_attribute attribute_type="thermal"/>)");
  PRJThermalP* const made = find<PRJThermalP>("Thermal");
  // A use that the command manager knows nothing of.
  host.project.geometricModel.getRootAssembly()->userChildren().front()->attachAttribute(*made);
  for (int round = 0; round < 2; ++round) {
    // The undo counts as done though the attribute stays, and the redo must then accept it instead
    // of making a second one.
    const ScriptRun undone(commands, "<undo/>");
    EXPECT_EQ(undone.reason, "\"Thermal\" stays, since it is in use");
    EXPECT_TRUE(commands.redo());
    EXPECT_EQ(attributes(), "Attributes\n  thermal  Thermal  used once\n");
  }
  // The second undo removes the block, and with it the only use.
  EXPECT_TRUE(commands.undo() && commands.undo());
  EXPECT_EQ(find<PRJThermalP>("Thermal")->getUseCount(), 0u);
}

TEST_F(AttributeScripts, EndAtWhatCannotBeDoneAndLeaveTheAttributes) {
  // The attachment gives "Thermal" a use, and this is what its deletion fails at below.
  run(R"(<create_geometry geometry_type="cuboid"/>
         <create_attribute attribute_type="thermal"/>
         <create_attribute attribute_type="surface_exchange"/>
         <modify_geometry_attachment><geometry_name name="Block"/><attribute_name name="Thermal"/>
         </modify_geometry_attachment>)");
  // Rows with two entries expect Outcome::failed. An empty reason matches any text, so such a row
  // checks the outcome alone.
  const struct {
    const char *element, *reason;
    Outcome outcome = Outcome::failed;
  } cases[] = {
      {R"(<create_attribute attribute_type="heat"/>)", "cannot be \"heat\", only", Outcome::unknownWords},
      {R"(<create_attribute attribute_type="circuit"/>)", "is none of"},
      {R"(<flush_attribute attribute_type="heat"/>)", "cannot be \"heat\", only", Outcome::unknownWords},
      {R"(<delete_attribute><attribute_name name="Thermal"/></delete_attribute>)", "is in use by \"Block\""},
      {R"(<delete_attribute><attribute_name name="Conducting, power=0"/></delete_attribute>)", "is in use"},
      {R"(<delete_attribute/>)", "no element \"attribute_name\"", Outcome::incompleteElement},
      {R"(<copy_attribute/>)", "", Outcome::incompleteElement},
      {R"(<rename_attribute new_name="x"><attribute_name name="Cold"/></rename_attribute>)", "no attribute is named"},
      {R"(<copy_attribute><attribute_name type="surface_exchange" name="Air"/></copy_attribute>)",
       "no surface_exchange attribute is named \"Air\", only Surface Exchange"},
      {R"(<modify_attribute property_name="totalPower" new_value="1"><attribute_name name="Conducting, power=0"/>
          </modify_attribute>)",
       "cannot be changed", Outcome::notTaken},
      {R"(<modify_attribute property_name="totalPower" new_value="1"><attribute_name name="Cold"/></modify_attribute>)",
       "no attribute is named", Outcome::nothingToActOn},
      {R"(<table_create_row_attribute property_name="totalPower"><attribute_name name="Thermal"/>
          </table_create_row_attribute>)",
       "no table is named", Outcome::notTaken},
      {R"(<curve_modify_attribute property_name="totalPower" x_unit="" y_unit=""><curve_point x="1" y="1"/>
          <attribute_name name="Thermal"/></curve_modify_attribute>)",
       "no chart is named", Outcome::notTaken},
      {R"(<csv_export_attribute filename="/tmp/thermal.csv"><attribute_name name="Thermal"/></csv_export_attribute>)",
       "neither a table nor a curve"}};
  const std::string before = attributes();
  // All cases run on the same attributes, which each of them must leave as they were. Otherwise
  // the next one would start from another model.
  for (const auto& [element, reason, outcome] : cases) {
    const ScriptRun result(commands, element);
    EXPECT_EQ(result.last, outcome) << element;
    EXPECT_THAT(result.reason, HasSubstr(reason)) << element;
    EXPECT_EQ(attributes(), before) << element;
  }
}

TEST_F(AttributeScripts, TellNamesFromIds) {
  std::string script = R"(<create_geometry geometry_type="cuboid"/>)";
  // Both attributes end up named "Heat", and the first one has this as its id as well. The second
  // is named by its id until then.
  for (const std::string id : {"Heat", "other"}) {
    script += "<create_attribute attribute_type='thermal' id='" + id +
              "'/><rename_attribute new_name='Heat'><attribute_name name='" + id + "'/></rename_attribute>";
  }
  // A count picks among equal names and starts at 0, so 1 is the second: it gets attached to the
  // block and then renamed.
  run(script + R"(<modify_geometry property_name="thermalAttachment" new_value="Heat" count="1">
                    <geometry_name name="Block"/></modify_geometry>
                  <rename_attribute new_name="Second"><attribute_name type="thermal" name="Heat" count="1"/>
                  </rename_attribute>)");
  const std::string both = "Attributes\n  thermal  Heat  not used\n  thermal  Second  used once\n";
  EXPECT_EQ(attributes(), both);
  // After the renaming one "Heat" is left, with count 0, so count 1 is out of range.
  const ScriptRun beyond(commands, R"(<delete_attribute><attribute_name type="thermal" name="Heat" count="1"/>
      </delete_attribute>)");
  EXPECT_EQ(beyond.reason, "\"Heat\" names only 1, counted from 0");

  // The creation has been done before the second element fails, and it stays.
  const ScriptRun nameless(commands, R"(<create_attribute attribute_type="thermal" id=""/>
      <delete_attribute><attribute_name type="thermal"/></delete_attribute>)");
  EXPECT_EQ(nameless.last, Outcome::failed);
  EXPECT_EQ(attributes(), both + "  thermal  Thermal  not used\n");
}

// Of a surface exchange whose coefficient follows the speed of the fluid.
class Curves : public AttributeScripts {
 protected:
  using Points = std::vector<std::pair<double, double>>;

  // These three commands stand on the undo stack below those of each test.
  Curves() {
    run(R"(<create_attribute attribute_type="surface_exchange" id="fins"/>
           <modify_attribute property_name="heatTransferMethod" new_value="volume"><attribute_name name="fins"/>
           </modify_attribute>
           <modify_attribute property_name="volumeCoefficientType" new_value="specifiedProfile">
             <attribute_name name="fins"/></modify_attribute>)");
  }
  Points points() {
    // A new data set is filled from the attribute each time, so the points are what is stored and
    // not what a window shows.
    zyndata::SurfaceExchangeDataSet set;
    find<PRJSurfExchP>("Surface Exchange")->fillDataSet(set);
    return set.curve.ensureCurve().getValues();
  }
  // Units and points are left to the caller; `name` lets a test address an attribute that does not
  // exist.
  static std::string curve(const std::string& units, const std::string& content,
                           const char* name = "Surface Exchange") {
    return "<curve_modify_attribute property_name='surfaceExchangeChart' " + units + ">" + content +
           "<attribute_name name='" + name + "'/></curve_modify_attribute>";
  }
};

TEST_F(Curves, AreReplacedInTheUnitsOfTheScript) {
  const Points origin = points();
  run(curve("x_unit='m/s' y_unit='K/W'", "<curve_point x='1' y='4'/><curve_point x='2' y='3'/>"));
  const Points first{{1, 4}, {2, 3}};
  EXPECT_EQ(points(), first);
  // Points replace the old ones instead of joining them, and they are sorted by speed: 900, 800
  // and 1000 cm/s become 8, 9 and 10 m/s. Without a y unit the numbers are taken as they are.
  run(curve("x_unit='cm/s' y_unit=''",
            "<curve_point x='900' y='1'/><curve_point x='800' y='2'/><curve_point x='1000' y='0.5'/>"));
  const Points beyond{{8, 2}, {9, 1}, {10, 0.5}};
  EXPECT_EQ(points(), beyond);
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(points(), first);
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(points(), origin);
  EXPECT_TRUE(commands.redo() && commands.redo());
  EXPECT_EQ(points(), beyond);

  // In the second case the first curve could be taken, but the unknown one beside it makes the
  // command refuse both.
  const struct {
    std::string element, reason;
    Outcome outcome = Outcome::notTaken;
  } cases[] = {
      {curve("x_unit='cm/sec'", "<curve_point x='1' y='1'/>"), "\"x_unit\" cannot be \"cm/sec\", only m/s, cm/s"},
      {curve("",
             "<curve_point x='1' y='1'/><specified_curve curve_name='other'><curve_point x='1' y='1'/>"
             "</specified_curve>"),
       "has no curve \"other\""},
      {curve("", "<curve_point x='one' y='1'/>"), "cannot be \"one\"", Outcome::unknownWords},
      {curve("", "<curve_point x='1' y='1'/>", "gills"), "no attribute is named", Outcome::nothingToActOn}};
  for (const auto& [element, reason, outcome] : cases) {
    const ScriptRun result(commands, element);
    EXPECT_EQ(result.last, outcome) << element;
    EXPECT_THAT(result.reason, HasSubstr(reason)) << element;
    EXPECT_EQ(points(), beyond) << element;
  }
}

TEST_F(Curves, TellOfPointsThatLackANumber) {
  const ScriptRun result(commands, curve("", "<curve_point x='1' y='4'/>\n<curve_point x='3'/><curve_point x='4'/>"));
  EXPECT_EQ(result.last, Outcome::done);
  EXPECT_EQ(result.reason, "the \"curve_point\" in line 2 has no \"y\", which counts as 0");
}

TEST_F(AttributeScripts, StartAFallingCurveAsTheRisingOneUnlessItIsDrawn) {
  const std::string rising = "<curve_point x='20' y='1'/><curve_point x='80' y='3'/>",
                    next = "<curve_point x='20' y='1'/><curve_point x='90' y='4'/>",
                    hysteresis = "<new_value property_name='enableHysteresis' new_value='true'/>",
                    off = "<specified_curve curve_name='decreasingCurve'><curve_point x='0' y='0'/></specified_curve>";
  // A falling curve that nobody drew takes over the rising one at the moment when both hysteresis
  // and rising points exist, whichever came first. It does not follow later changes: after `next`
  // it still ends at 80, 3. A curve drawn by `off` stays at 0, 0.
  const struct {
    std::vector<std::string> edits;
    CurvePoint last;  // of the falling curve
  } cases[] = {{{rising + hysteresis}, {80, 3}},     {{rising, hysteresis}, {80, 3}},
               {{hysteresis, rising}, {80, 3}},      {{hysteresis, rising, next}, {80, 3}},
               {{hysteresis, rising + off}, {0, 0}}, {{rising, hysteresis, off, next}, {0, 0}}};
  for (const auto& [edits, last] : cases) {
    // Each case makes "Transient" anew; the undo at its end frees the name for the next.
    run(R"(<create_attribute attribute_type="transient"/>
           <modify_attribute property_name="activateTemperature" new_value="true"><attribute_name name="Transient"/>
           </modify_attribute>)");
    for (const std::string& edit : edits) {
      run("<curve_modify_attribute property_name='transientTemperatureChart'>" + edit +
          "<attribute_name name='Transient'/></curve_modify_attribute>");
    }
    const auto& transient = *find<PRJTransientP>("Transient");
    // The last point is enough to tell which curve was taken over, since they end at 80, 90 or 0.
    EXPECT_EQ(transient.getFallPointAt(transient.getNumPoints(PRJTransientP::fallingTemperature) - 1), last)
        << testing::PrintToString(edits);
    while (commands.undo()) continue;
  }
}

TEST_F(Curves, TellWhenAUnitAloneHasEmptiedThem) {
  // A command with a unit but no points empties the curve and reports it; one with neither empties
  // it silently.
  for (const std::string unit : {"x_unit='m/s'", ""}) {
    run(curve("", "<curve_point x='1' y='4'/><curve_point x='2' y='3'/>"));
    const ScriptRun emptied(commands, curve(unit, ""));
    EXPECT_EQ(emptied.reason,
              unit.empty() ? "" : "\"surfaceExchangeChart\" is empty now: the command gives a unit alone");
    EXPECT_EQ(points().size(), 1u);                              // the origin
    EXPECT_EQ(ScriptRun(commands, curve(unit, "")).reason, "");  // there was none to lose
  }
}

TEST_F(Curves, OfTheWindowsStandInTheLog) {
  auto& manager = host.getGuiAttributeInterfaceManager();
  manager.select(manager.findByName("Surface Exchange"));
  // This is the data set that the windows edit for the selection, so changes made in it reach the
  // attribute through the command registered below.
  auto& set = dynamic_cast<zyndata::SurfaceExchangeDataSet&>(*manager.getSelectionDependantStatePtr()->getDataSet());
  EXPECT_TRUE(set.velocityUnit.setValueFromString("ft/s"));
  const zyndata::ShownPoint edited[] = {{1, 5}, {3, 4}};
  EXPECT_TRUE(set.curve.ensureCurve().replacePoints(edited));
  // Leaves the commands of the constructor out, so that the script is the edit from the window
  // alone.
  log.clear();
  commands.registerCommand(std::make_unique<zyncmd::CurveModifyAttributeCommand>(set.curve.getGraphProperty()));
  const Points after = points();
  EXPECT_EQ(after.size(), 2u);
  const std::string script = log;
  EXPECT_TRUE(commands.undo());
  EXPECT_NE(points(), after);
  // The numbers were entered in ft/s, so the log must carry the unit for the script to reach the
  // same points.
  run(script);
  EXPECT_EQ(points(), after);
}

TEST_F(Curves, AreExportedAsATable) {
  const TemporaryDirectory directory;
  const std::string file = directory.path / "fins.csv";
  run(curve("x_unit='m/s' y_unit='K/W'", "<curve_point x='0.9' y='4.5'/><curve_point x='2' y='3'/>"));
  const auto write = [&](const std::string& attribute, const std::string& path) {
    return ScriptRun(commands, "<csv_export_attribute filename='" + path + "'><attribute_name name='" + attribute +
                                   "'/></csv_export_attribute>")
        .last;
  };
  // A file that no export has written. Replacing it is reported once; the second export finds an
  // exported table there and says nothing.
  writeTextFile(file, "<script/>");
  const std::string element =
      "<csv_export_attribute filename='" + file + "'><attribute_name name='Surface Exchange'/></csv_export_attribute>";
  EXPECT_THAT(ScriptRun(commands, element).reason, HasSubstr("has taken the place of another file"));
  EXPECT_EQ(ScriptRun(commands, element).reason, "");
  EXPECT_EQ(write("Surface Exchange", file), Outcome::done);
  EXPECT_EQ(readTextFile(file), "speed (m/s),resistance (K/W)\n0.9,4.5\n2,3\n");
  EXPECT_EQ(write("Surface Exchange", directory.path), Outcome::failed);

  // 10.1 must come out as entered, in ms, without stray digits from a conversion.
  run(R"(<create_attribute attribute_type="transient"/>
         <modify_attribute property_name="type" new_value="profile"><attribute_name name="Transient"/></modify_attribute>
         <curve_modify_attribute property_name="transientTimeChart" x_unit="ms"><curve_point x="0" y="1"/>
         <curve_point x="10.1" y="2"/><attribute_name name="Transient"/></curve_modify_attribute>)");
  EXPECT_EQ(write("Transient", file), Outcome::done);
  EXPECT_EQ(readTextFile(file), "time (ms),multiplier\n0,1\n10.1,2\n");
  // Once its type is function, the attribute has a table, which is exported in place of the curve.
  // Column 2 is the end time.
  run(R"(<modify_attribute property_name="type" new_value="function"><attribute_name name="Transient"/></modify_attribute>
         <table_create_row_attribute property_name="subFunctionTable"><attribute_name name="Transient"/>
         </table_create_row_attribute>
         <table_modify_row_attribute property_name="subFunctionTable" row="0" column="2" new_value="20.3" unit="ms">
         <attribute_name name="Transient"/></table_modify_row_attribute>)");
  EXPECT_EQ(write("Transient", file), Outcome::done);
  EXPECT_THAT(readTextFile(file), HasSubstr("endTime (ms)\nSub-Function,0,20.3\n"));

  const auto change = [](const std::string& setting, const std::string& value, const std::string& name) {
    return "<modify_attribute " + setting + " new_value='" + value + "'><attribute_name name='" + name +
           "'/></modify_attribute>";
  };
  // With time switched off and temperature on, the chart of the temperature is the one that is
  // exported.
  run(change("property_name='activateTime'", "false", "Transient") +
      change("property_name='activateTemperature'", "true", "Transient") +
      R"(<curve_modify_attribute property_name="transientTemperatureChart" x_unit="K"><curve_point x="300" y="1"/>
         <curve_point x="350" y="0.5"/><attribute_name name="Transient"/></curve_modify_attribute>)");
  EXPECT_EQ(write("Transient", file), Outcome::done);
  EXPECT_EQ(readTextFile(file), "temperature (K),multiplier\n300,1\n350,0.5\n");

  // The power curve belongs to the temperature. It is still what is exported after the last change
  // has turned to xVelocity.
  run("<create_attribute attribute_type='source'/>" +
      change("group_name='temperature' property_name='activate'", "true", "Source") +
      change("group_name='temperature' property_name='option'", "nonLinearSource", "Source") +
      R"(<curve_modify_attribute property_name="powerTemperatureChart" x_unit="K" y_unit="W">
         <curve_point x="300" y="2"/><curve_point x="350" y="1"/><attribute_name name="Source"/>
         </curve_modify_attribute>)" +
      change("property_name='sourceType'", "xVelocity", "Source"));
  EXPECT_EQ(write("Source", file), Outcome::done);
  EXPECT_EQ(readTextFile(file), "temperature (K),power (W)\n300,2\n350,1\n");
}

TEST_F(AttributeScripts, SelectAddAndDeleteRowsOfATable) {
  run(R"(<create_attribute attribute_type="control"/>)");
  const auto change = [this](const std::string& command, const std::string& attributes) {
    run("<table_" + command + "_attribute property_name='controlFrequencyTable' " + attributes +
        "><attribute_name name='Control'/></table_" + command + "_attribute>");
  };
  const auto frequencies = [this] {
    std::string text;
    for (const auto* const one : find<PRJControlP>("Control")->getFrequencies()) {
      // In GHz, cut to three characters, so 2e9 gives "2.0". This suits values below 10.
      text += std::to_string(one->getFrequency() / 1e9).substr(0, 3) + ' ';
    }
    return text;
  };
  const std::string before = frequencies();
  change("create_row", ""), change("create_row", "");
  change("modify_row", "row='0' column='0' new_value='2' unit='GHz'");
  EXPECT_EQ(frequencies(), "2.0 1.0 ");
  // The chart follows the selected row, so the curve given next goes to the frequency in row 0.
  change("select_rows", "row='0'");
  run(R"(<curve_modify_attribute property_name="powerTemperatureChart"><curve_point x="20" y="3"/>
         <curve_point x="80" y="5"/><attribute_name name="Control"/></curve_modify_attribute>)");
  EXPECT_EQ(find<PRJControlP>("Control")->getFrequencyAt(0)->getPointCount(), 2u);
  change("delete_row", "row='0'");
  EXPECT_EQ(frequencies(), "1.0 ");
  // Two creations, a change, a selection, a curve and a deletion: the selection counts as a step
  // of its own. The attribute itself remains.
  for (int step = 0; step < 6; ++step) EXPECT_TRUE(commands.undo());
  EXPECT_EQ(frequencies(), before);
}

// Undo keeps of each data set no more than what was changed.
TEST_F(AttributeScripts, TakeEveryEditBackExactly) {
  HostAttributeManager& manager = host.getGuiAttributeInterfaceManager();
  for (const AttributeRule& rule : attributeRules) {
    if (!rule.isForHost) continue;
    SCOPED_TRACE(rule.type);
    const zyncoreinterface::Nodes nodes{manager.createAttribute(rule.type, false)};
    const PRJProperty& attribute = *host.project.attributeLibrary.all(rule.type).back();
    const auto values = [&] {
      TypedAttributeRecord record;
      attribute.fillRecord(record);
      // The record is read as plain words, so that one comparison serves attributes of all types.
      return record.get<std::array<uint32_t, 126>>();
    };
    const auto start = values();
    zyncoreinterface::SelectionDependantState state;
    manager.getSelectionDependantState(nodes, state);
    std::vector<zyndata::Property*> settings;
    state.getDataSet()->getProperties(settings);
    int taken = 0;
    for (std::size_t i = 0, count = settings.size(); i < count; ++i) {
      // Filled again for each setting, since the data set still holds the change of the last
      // round. The pointers in `settings` are fetched anew with it.
      manager.getSelectionDependantState(nodes, state);
      settings.clear();
      state.getDataSet()->getProperties(settings);
      SCOPED_TRACE(settings[i]->key.name);
      if (!settings[i]->valid || !changeValue(*settings[i])) continue;
      zyncoreinterface::KeptData undo, redo, again;
      const bool isTaken = manager.setData(nodes, *state.getDataSet(), undo);
      const auto changed = values();
      // A refusal must be complete: no value changed and nothing kept for an undo.
      if (!isTaken) {
        EXPECT_EQ(changed, start);
        EXPECT_TRUE(undo.empty());
        continue;
      }
      // A taken edit may leave the record as it is, so only real differences count.
      taken += changed != start;
      // Each call hands out what it replaced: `undo` yields `redo`, that yields `again`, and this
      // takes the attribute back to its start for the next setting.
      ASSERT_TRUE(manager.setData(undo, redo));
      EXPECT_EQ(values(), start);
      ASSERT_TRUE(manager.setData(redo, again));
      EXPECT_EQ(values(), changed);
      // Emptied because it is filled a second time here.
      undo.clear();
      ASSERT_TRUE(manager.setData(again, undo));
      EXPECT_EQ(values(), start);
    }
    EXPECT_TRUE(taken > 0 || rule.type == AttributeType::source);  // whose values are no part of its record
  }
}

TEST_F(AttributeScripts, EditSeveralAttributesOfTheWindows) {
  run(R"(<create_attribute attribute_type="thermal"/><create_attribute attribute_type="thermal"/>)");
  auto& manager = host.getGuiAttributeInterfaceManager();
  // One data set stands for both attributes, and a value set in it is meant for both.
  manager.select({manager.findByName("Thermal").front(), manager.findByName("Thermal:1").front()});
  auto& set = dynamic_cast<zyndata::ThermalDataSet&>(*manager.getSelectionDependantStatePtr()->getDataSet());
  set.conductionPower.setValue(5);
  log.clear();
  commands.registerCommand(std::make_unique<zyncmd::ModifyAttributePropertyCommand>(set.conductionPower));
  const auto powers = [this] {
    ThermalAttributeRecord first, second;
    return std::pair(find<PRJThermalP>("Thermal")->toRecord(first).totalPower,
                     find<PRJThermalP>("Thermal:1")->toRecord(second).totalPower);
  };
  EXPECT_EQ(powers(), std::pair(5.f, 5.f));
  const std::string script = log;
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(powers(), std::pair(0.f, 0.f));
  // With nothing selected the script can act only on the names that the log holds.
  manager.select({});
  run(script);
  EXPECT_EQ(powers(), std::pair(5.f, 5.f));
}

}  // namespace
