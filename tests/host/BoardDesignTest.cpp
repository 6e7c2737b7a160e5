// Board designs by script: every step, the way back, and the log.
#include <gmock/gmock.h>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSurfaceP.h"
#include "board/EDABoard.h"
#include "board/EDAComponent.h"
#include "board/EDAHeatsink.h"
#include "board/EDALayer.h"
#include "board/EDALayerAssembly.h"
#include "board/EDAThermalVia.h"
#include "commands/CommandManager.h"
#include "datasets/EDABoardDataSet.h"
#include "geometry/PRJSolidCuboid.h"
#include "host/HeadlessHost.h"
#include "host/stored/ProjectText.h"
#include "hostdata/EDAThermalViaDataSet.h"
#include "smartparts/GOBlockWithHoles.h"
#include "smartparts/GOHeatSink.h"
#include "support/ModelMessages.h"
#include "support/ObjectEdits.h"
#include "support/ScriptRun.h"

namespace {

using testing::DoubleNear;
using testing::ElementsAre;
using testing::HasSubstr;
using zynscript::Outcome;

// Gives each test a fresh headless host whose project is changed through command scripts, as a
// user's session would change it. The tests compare the whole project as stored text, so a command
// that leaves something behind after undo shows up even where no single check looks for it.
class BoardDesigns : public testing::Test {
 protected:
  // Declared before commands, which is built from it and so must be constructed later and
  // destroyed earlier.
  HeadlessHost host;
  zyncmd::CommandManager commands{host};
  std::string log;

  void SetUp() override {
    // Each element handed to the log callback is appended as XML, so the collected text can itself
    // be run as a script.
    commands.setLog([this](const zynscript::XMLNode& element) { log += zynscript::writeXML(element); });
  }
  void run(const std::string& elements) {
    const ScriptRun result(commands, elements);
    // A fatal assertion leaves only this helper, not the test that called it; the element text and
    // the reason are printed to show which step failed.
    ASSERT_EQ(result.last, Outcome::done) << elements << result.reason;
  }
  // The new object is found again for the rename by made, the name the program gives it. Renaming
  // at once frees that name, so a second "Layer" can be made and renamed in the same way.
  void create(const std::string& type, const std::string& source, const std::string& made, const std::string& name) {
    run("<create_geometry geometry_type=\"" + type + "\"><source_geometry name=\"" + source + "\"/></create_geometry>" +
        "<rename_geometry new_name=\"" + name + "\"><geometry_name name=\"" + made + "\"/></rename_geometry>");
  }
  static std::string change(const std::string& object, const std::string& setting, const std::string& value) {
    return "<modify_geometry property_name=\"" + setting + "\" new_value=\"" + value + "\"><geometry_name name=\"" +
           object + "\"/></modify_geometry>";
  }
  void set(const std::string& object, const std::string& setting, const std::string& value) {
    run(change(object, setting, value));
  }
  // Returns the reason without checking the outcome, so the caller has to match the text to know
  // that the script was refused.
  std::string refusal(const std::string& elements) {
    const ScriptRun result(commands, elements);
    return result.reason;
  }
  // All that the project is.
  std::string state() { return stateOf(host); }
  static std::string stateOf(HeadlessHost& of) { return zynscript::writeXML(writeProject({}, of.project)); }
  // For "a\nbc" against "a\nbd" the texts part at index 3, the line starts at index 2, and the
  // result is "bc was bd".
  static std::string difference(const std::string& is, const std::string& was) {  // the line in which it begins
    const auto [here, there] = std::ranges::mismatch(is, was);
    const auto lineAt = [](const std::string& text, auto place) {
      const auto at = static_cast<std::size_t>(place - text.begin());
      // In the first line rfind finds nothing and returns npos, and adding 1 wraps that to 0, the
      // start of the text.
      const std::size_t start = text.rfind('\n', at) + 1;
      return text.substr(start, text.find('\n', at) - start);
    };
    return lineAt(is, here) + " was " + lineAt(was, there);
  }
  // Stores the project and reads it again, and takes back as many steps, and does them again, twice.
  void expectTheWayBack(int steps, const std::string& before) {
    // The steps must be exactly the commands run since before was taken: too few or too many, and
    // undo does not arrive at that text. Changes made directly on objects are not commands, so
    // they belong ahead of before.
    const std::string after = state();
    HeadlessHost stored(zynscript::readXML(after));
    // Comparing inside EXPECT_TRUE keeps two whole projects out of the failure message; difference
    // supplies the one line that matters.
    EXPECT_TRUE(stateOf(stored) == after) << difference(stateOf(stored), after);
    // The second round undoes what redo has made, which fails if redo restores the text but not
    // the means to take it back. The project ends in its changed state, with the steps done.
    for (int round = 0; round < 2; ++round) {
      for (int i = 0; i < steps; ++i) ASSERT_TRUE(commands.undo());
      EXPECT_TRUE(state() == before) << difference(state(), before);
      for (int i = 0; i < steps; ++i) commands.redo();
      EXPECT_TRUE(state() == after) << difference(state(), after);
    }
  }
  template <class Object>
  Object& find(const char* name) {
    // Takes the first object of that name. An unknown name throws from at(0), and an object of
    // another type throws from the cast to a reference.
    const auto nodes = host.getGuiGeometryNodeInterfaceManager().findByName(name);
    return dynamic_cast<Object&>(*nodes.at(0)->asGeometry()->getPrjTransfObj());
  }
  template <class Attribute>
  Attribute& add(const char* type, const char* name) {
    run(std::string("<create_attribute attribute_type=\"") + type + "\"/>");
    // Relies on the library listing the newest attribute of a type last. The name is then set on
    // the object itself, not by a script.
    auto& made = dynamic_cast<Attribute&>(*host.project.attributeLibrary.all<Attribute>().back());
    made.setName(name);
    return made;
  }
  void makeBoard() {
    create("eda_board", "Root Assembly", "Board", "Main");
    create("block_with_holes", "Main", "Block With Holes", "Body");
  }
};

}  // namespace

TEST_F(BoardDesigns, AComponentIsNamedTurnedAndPutUnderItsBoard) {
  const std::string empty = state();
  makeBoard();
  create("eda_component", "Main", "Board Component", "U7");
  create("cuboid", "U7", "Block", "Chip");
  // Taken after the objects are made, so the way back covers just the three settings that follow.
  const std::string made = state();
  set("U7", "partNumber", "MX-1204");
  set("U7", "zRotation", "90Degrees");
  set("U7", "boardSide", "bottom");
  const auto& component = find<EDAComponent>("U7");
  EXPECT_EQ(component.partNumber, "MX-1204");
  // The script's word "90Degrees" is kept as the code 1, not as an angle.
  EXPECT_EQ(component.rotationCode, 1u);
  EXPECT_EQ(component.getSide(), BoardSide::bottom);
  // On the bottom side the chip hangs below the board, so the upper end of its box in z lies at 0.
  EXPECT_NEAR(find<PRJSolidCuboid>("Chip").getGlobalBox().hi[2], 0, 1e-12);
  expectTheWayBack(3, made);
  EXPECT_THAT(refusal(change("U7", "sizeX0", "0.5")), HasSubstr("\"sizeX0\" cannot be changed"));

  // The collected log must rebuild the design in an empty project, with U7 there exactly once:
  // neither lost nor made twice.
  HeadlessHost second;
  zyncmd::CommandManager again(second);
  const ScriptRun replay(again, log);
  EXPECT_EQ(replay.last, Outcome::done) << replay.reason;
  EXPECT_EQ(second.getGuiGeometryNodeInterfaceManager().findByName("U7").size(), 1u);
}

TEST_F(BoardDesigns, AComponentKeepsItsLimitsWhileItsModelHasNone) {
  create("eda_component", "Root Assembly", "Board Component", "U7");
  set("U7", "tjMax", "110");
  set("U7", "edaComponentType", "simple");
  const auto& component = find<EDAComponent>("U7");
  HeadlessHost stored(zynscript::readXML(state()));
  // The component is looked up by serial, which storing must preserve. Its limit is compared with
  // the live one instead of 110, so the check does not depend on the unit in which the limit is
  // held.
  EXPECT_EQ(dynamic_cast<EDAComponent&>(*stored.project.objects.find(component.getSerial())).junctionTemperatureLimit,
            component.junctionTemperatureLimit);
}

TEST_F(BoardDesigns, TheModelOfAComponentAndItsPowerComeBackTogether) {
  create("eda_component", "Root Assembly", "Board Component", "U7");
  create("cuboid", "U7", "Block", "Chip");
  set("U7", "edaComponentType", "simple");
  // Answers -1 when the chip has no total power, which keeps that case apart from a power of 0.
  // The chip is looked up anew on each call, so no reference is held across undo and redo.
  const auto powerOfChip = [this] {
    double watts = 0;
    return find<PRJSolidCuboid>("Chip").getTotalPower(watts) ? watts : -1;
  };
  const auto type = [&](const char* power) {
    // The value is typed in mW while the chip answers in watts: 1500 becomes 1.5 and 250 becomes
    // 0.25.
    run(std::string(R"(<table_modify_row_geometry property_name="junctionPowerTable" row="0" column="1" unit="mW" )") +
        "new_value=\"" + power + "\"><geometry_name name=\"U7\"/></table_modify_row_geometry>");
  };
  type("1500");
  type("250");
  EXPECT_EQ(powerOfChip(), 0.25);
  for (int round = 0; round < 2; ++round) {
    // The first undo returns from 0.25 to 1.5, the second to a chip without power. Each is one
    // step, although both the component's table and the chip's power change.
    for (const double power : {1.5, -1.0}) {
      ASSERT_TRUE(commands.undo());
      EXPECT_EQ(powerOfChip(), power);
    }
    commands.redo();
    commands.redo();
    EXPECT_EQ(powerOfChip(), 0.25);
  }
}

TEST_F(BoardDesigns, LayersTellHowDeepTheyLie) {
  makeBoard();
  create("eda_layer_assembly", "Main", "Layers", "Stack");
  for (const char* const name : {"L1", "L2"}) {
    create("eda_layer", "Stack", "Layer", name);
    create("block_with_holes", name, "Block With Holes", std::string("Block of ") + name);
  }
  auto& stack = find<EDALayerAssembly>("Stack");
  const double thickness = find<EDABoard>("Main").getThickness();
  // Both blocks still have the thickness they were made with, so neither layer is set in from the
  // other.
  EXPECT_THAT(stack.getLayerOffsets(), ElementsAre(0.0, 0.0));
  set("Block of L2", "sizeZ0", "0.02");
  for (const char axis : {'z', 'x', 'y'}) {
    // Once thinned to 0.02, the block of L2 begins at the thickness less 0.02: a board 0.1 thick
    // would give 0 and 0.08. The check comes before each turn, so the turns add up and the last
    // one, about y, is first seen by the check after the loop.
    EXPECT_THAT(stack.getLayerOffsets(), ElementsAre(DoubleNear(0, 1e-9), DoubleNear(thickness - 0.02, 1e-9)));
    find<EDABoard>("Main").rotateAboutAxis(axis, 33);
  }
  // Turning the stack itself over must not swap or negate the offsets, since they are measured
  // within the stack and not in the world.
  stack.rotateAboutLine({1, 0, 0}, {0, 0, thickness / 2}, 180);
  EXPECT_THAT(stack.getLayerOffsets(), ElementsAre(DoubleNear(0, 1e-9), DoubleNear(thickness - 0.02, 1e-9)));

  // Taken after the turns above, which were made directly on the objects and which undo therefore
  // could not take back.
  const std::string before = state();
  set("L1", "layerType", "dielectric");
  set("L1", "layerValue", "2.5");
  set("Stack", "equispaced", "false");
  EXPECT_EQ(find<EDALayer>("L1").getTypeCode(), TypeCode::designLayer);
  expectTheWayBack(3, before);
}

TEST_F(BoardDesigns, ABoardHandsItsMaterialsOn) {
  makeBoard();
  create("eda_layer_assembly", "Main", "Layers", "Stack");
  auto& copper = add<PRJMaterialP>("material", "Foil");
  auto& glass = add<PRJMaterialP>("material", "Glass");
  const std::string before = state();
  set("Main", "dielectricMaterial", "Glass");
  EXPECT_EQ(find<EDABoard>("Main").getMaterial(), &glass);
  // With no conductor chosen yet, the layers take the dielectric; the conductor set next replaces
  // it there.
  EXPECT_EQ(find<EDALayerAssembly>("Stack").getMaterial(), &glass);
  set("Main", "conductorMaterial", "Foil");
  EXPECT_EQ(find<EDALayerAssembly>("Stack").getMaterial(), &copper);
  set("Main", "modellingLevel", "trend");
  set("Main", "specificHeatUnit", "Cal/(g °C)");
  // The unit is set on the board but lands in the glass material, so undo has to restore the
  // material as well as the board.
  EXPECT_NE(glass.getSpecificHeatUnit(), 0u);
  expectTheWayBack(4, before);
  EXPECT_THAT(refusal(change("Main", "density", "5")), HasSubstr("\"density\" cannot be changed"));

  const unsigned unit = glass.getSpecificHeatUnit();
  // The same change without a script: edit hands back a data set that holds the former values. The
  // unit is known to be other than 0 here, so both the change to 0 and the return can be seen.
  const auto undo = edit<zyndata::EDABoardDataSet>(find<EDABoard>("Main"), [](zyndata::EDABoardDataSet& set) {
    set.modellingLevel.setStoredFromModelValue(1);
    set.material.specificHeatUnit.setStoredValue(0);
  });
  EXPECT_EQ(glass.getSpecificHeatUnit(), 0u);
  applyTo(find<EDABoard>("Main"), *undo);
  EXPECT_EQ(glass.getSpecificHeatUnit(), unit);
}

TEST_F(BoardDesigns, AHeatSinkShowsItsBodyAndItsInterface) {
  create("eda_heat_sink", "Root Assembly", "Board Heat Sink", "HS1");
  create("heat_sink", "HS1", "Heat Sink", "Fins");
  create("cuboid", "HS1", "Block", "Pad");
  auto& pad = find<PRJSolidCuboid>("Pad");
  pad.setCollapse(1, 3);
  auto& grease = add<PRJSurfaceP>("surface", "Grease");
  auto& film = add<PRJSurfaceP>("surface", "Film");
  pad.attachAttribute(grease, 6);
  pad.translateLocal({0, 0, -0.1});
  // Moves the heat sink off the origin, so that a body placed by world coordinates would show in
  // the transform checked below.
  find<EDAHeatsink>("HS1").translateLocal({1, 2, 3});
  const std::string before = state();
  set("HS1", "finCount", "7");
  set("HS1", "interfaceResistance", "0.25");
  // The count is set on the heat sink and must reach the record of the fins inside it.
  EXPECT_EQ(find<GOHeatSink>("Fins").getRecord().finCount, 7);
  EXPECT_EQ(find<GOHeatSink>("Fins").getRelativeTransform(), Transform3D());  // it has stayed in its heat sink
  // Here the finish on the pad is itself changed, as no other object uses it. 0.25 is exact in
  // binary, so plain equality will do.
  EXPECT_EQ(grease.getRSurfSolid(), 0.25f);
  set("HS1", "interfaceSurface", "Film");
  set("HS1", "zRotation", "180Degrees");
  EXPECT_EQ(pad.getSurfaceFinish(6), &film);
  set("HS1", "interfaceSurface", "noAttachment");
  EXPECT_EQ(pad.getSurfaceFinish(6), nullptr);
  set("HS1", "name", "Sink");
  expectTheWayBack(6, before);
  // Begun just before the refused command, so that its message alone is collected. The reason
  // names the property; the message tells why.
  const ModelMessages messages;
  EXPECT_THAT(refusal(change("Sink", "interfaceResistance", "0.5")), HasSubstr("interfaceResistance"));
  // Fatal, because the next line reads the first message.
  ASSERT_EQ(messages.all.size(), 1u);
  EXPECT_THAT(messages.all[0].text.value_or(""), HasSubstr("\"Sink\" has no surface finish"));
}

// Neither of the material of its interface, nor of the heat sink that it is a copy of.
TEST_F(BoardDesigns, AHeatSinkChangesNoFinishOfOthers) {
  create("eda_heat_sink", "Root Assembly", "Board Heat Sink", "HS1");
  create("cuboid", "HS1", "Block", "Fins");
  create("cuboid", "HS1", "Block", "Pad");
  find<PRJSolidCuboid>("Pad").setCollapse(1, 3);
  auto& copper = add<PRJMaterialP>("material", "Copper");
  auto& bare = add<PRJSurfaceP>("surface", "Bare");
  auto& grease = add<PRJSurfaceP>("surface", "Grease");
  // Gives the pad a finish by way of its material, with none attached to the pad itself.
  copper.attachments().attach(&bare, "surfacefinish", "property");
  set("Pad", "materialAttachment", "Copper");
  const ModelMessages messages;
  // A finish that comes from the material does not count as the interface's own: the change is
  // refused and Bare keeps its 0.
  EXPECT_THAT(refusal(change("HS1", "interfaceResistance", "0.5")), HasSubstr("interfaceResistance"));
  EXPECT_EQ(bare.getRSurfSolid(), 0);

  set("HS1", "interfaceSurface", "Grease");
  // From here two heat sinks use Grease, so a change for one would alter the other.
  run(R"(<copy_geometry><geometry_name name="HS1"/></copy_geometry><paste_geometry/>)");
  const std::string before = state();
  set("HS1", "interfaceResistance", "0.25");
  EXPECT_EQ(grease.getRSurfSolid(), 0);
  // The pad now has a finish of its own with the new value. Making it and setting it are one step,
  // as the single undo below shows.
  EXPECT_EQ(find<PRJSolidCuboid>("Pad").getSurfaceFinish(6)->getRSurfSolid(), 0.25f);
  expectTheWayBack(1, before);
  // The way back ends with the change done again; this returns to before, where the pad uses
  // Grease.
  ASSERT_TRUE(commands.undo());
  set("HS1", "interfaceResistanceUnit", "°C in^2/W");
  // Changing just the unit leaves the shared finish in place, unlike changing the resistance.
  EXPECT_EQ(find<PRJSolidCuboid>("Pad").getSurfaceFinish(6), &grease);
  expectTheWayBack(1, before);
}

TEST_F(BoardDesigns, AThermalViaIsPlatedAndFilled) {
  create("eda_thermal_via", "Root Assembly", "Thermal Via", "V1");
  auto& copper = add<PRJMaterialP>("material", "Foil");
  const std::string before = state();
  set("V1", "platingMaterial", "Foil");
  set("V1", "realParameter3", "0.5");
  const auto& via = find<EDAThermalVia>("V1");
  // The plating is held twice, as a serial in the via and as an attachment. Both must be set
  // together and cleared together.
  EXPECT_EQ(via.platingMaterial, copper.getSerial());
  EXPECT_EQ(via.attachments().find("material", "plating"), &copper);
  set("V1", "platingMaterial", "noAttachment");
  EXPECT_TRUE(via.platingMaterial.isInvalid());
  EXPECT_EQ(via.attachments().find("material", "plating"), nullptr);
  expectTheWayBack(3, before);
}

// Which keeps copies of what its content uses.
TEST_F(BoardDesigns, AThermalViaKeepsItsPlatingInASmartAssembly) {
  create("smart_assembly", "Root Assembly", "Smart Assembly", "Package");
  create("eda_thermal_via", "Package", "Thermal Via", "V1");
  add<PRJMaterialP>("material", "Foil");
  set("V1", "platingMaterial", "Foil");
  // With the first package and the library's Foil both deleted, the plating can only come from
  // what the pasted package keeps.
  run(R"(<copy_geometry><geometry_name name="Package"/></copy_geometry>
         <delete_geometry><geometry_name name="Package"/></delete_geometry><paste_geometry/>
         <delete_attribute><attribute_name type="material" name="Foil"/></delete_attribute>)");
  zyndata::EDAThermalViaDataSet sheet(host.getGuiProjectInterfaceManager().getAttributeNotifier());
  auto& via = find<EDAThermalVia>("V1");
  via.fillDataSet(sheet);
  // Checked first, so that the comparison below cannot be met by two nulls.
  ASSERT_TRUE(sheet.platingMaterial.getAttachment());
  // The data set must show the very material that is attached to the via, not another of the same
  // name.
  EXPECT_EQ(sheet.platingMaterial.getAttachment(), via.attachments().find("material", "plating")->asProperty());
  const std::string before = state();
  set("V1", "platingMaterial", "noAttachment");
  EXPECT_EQ(via.attachments().find("material", "plating"), nullptr);
  expectTheWayBack(1, before);
}
