// Smart parts as scripts make and change them.
#include <gmock/gmock.h>

#include <sstream>

#include "commands/CommandManager.h"
#include "datasets/LocationDataSet.h"
#include "host/HeadlessHost.h"
#include "host/print/ScriptRunner.h"
#include "host/print/TreeText.h"
#include "host/stored/ProjectText.h"
#include "project/operations/GeometryTypes.h"
#include "smartparts/GOHeatSink.h"
#include "smartparts/GOSlopingPlate.h"
#include "smartparts/electronics/GONetwork.h"
#include "support/ScriptRun.h"

namespace {

using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

// Runs scripts that make and change smart parts, and compares the model as a printed tree.
// treeAfter carries out the elements and returns the tree, so a test can keep the text after one
// step and expect it again after undo or redo. Commands pile up in one history for the whole test,
// so the number of undos has to match the number of commands run before. Where six printed digits
// are too coarse, object gives access to the part itself and its record.
class PartScripts : public testing::Test {
 protected:
  std::string treeAfter(std::string_view elements) {
    const ScriptRun result(commands_, elements);
    // An expectation and not an assertion, since a method that returns a value cannot stop the
    // test from here. The tree is returned even if the script failed.
    EXPECT_EQ(result.last, zynscript::Outcome::done) << result.reason;
    std::ostringstream text;
    printTree(text, host_.project);
    return text.str();
  }

  template <class Part>
  Part& object(const char* name) {
    // The name has to exist, as front() of an empty list is undefined. If several nodes share it,
    // the first one counts, and a part of another class makes the cast throw std::bad_cast.
    auto* const node = host_.getGuiGeometryNodeInterfaceManager().findByName(name).front()->asGeometry();
    return dynamic_cast<Part&>(*node->getPrjTransfObj());
  }
  GOSlopingPlate& plate() { return object<GOSlopingPlate>("Sloping Block"); }

  // Declared before the command manager, which keeps working on it and has to be destroyed first.
  HeadlessHost host_;

 private:
  zyncmd::CommandManager commands_{host_};
};

}  // namespace

TEST_F(PartScripts, ACylinderIsMadeChangedAndTakenBack) {
  const std::string before = treeAfter(R"(<create_geometry geometry_type="cylinder"/>)");
  // The position is that of the axis and the box starts one radius before it: 0 - 0.5 = -0.5. With
  // the radius 0.2 below, the box is 0.4 wide and starts at -0.2.
  EXPECT_THAT(before,
              HasSubstr("cylinder   1 x 1 x 1 m at (-0.5, -0.5, 0)  positionX 0 m  positionY 0 m\n    Cuboid Centre "));
  EXPECT_THAT(before, HasSubstr("\n    Prism 8 "));
  const std::string after = treeAfter(R"(
      <modify_geometry property_name="radius" new_value="0.2"><geometry_name name="Cylinder"/></modify_geometry>
      <modify_geometry property_name="stepCount" new_value="1"><geometry_name name="Cylinder"/></modify_geometry>)");
  EXPECT_THAT(
      after,
      HasSubstr("0.4 x 0.4 x 1 m at (-0.2, -0.2, 0)  positionX 0 m  positionY 0 m  radius 0.2 m  stepCount 1\n"));
  // With fewer steps the part is built from fewer prisms, and those of the former build must not
  // stay behind.
  EXPECT_THAT(after, Not(HasSubstr("Prism 5")));
  // Two elements have changed the cylinder, so it takes two undos to get back to the one that was
  // made.
  EXPECT_EQ(treeAfter("<undo/><undo/>"), before);
  EXPECT_EQ(treeAfter("<redo/><redo/>"), after);
}

TEST_F(PartScripts, ASlopingBlockBecomesThick) {
  const std::string before = treeAfter(R"(<create_geometry geometry_type="sloping_block"/>)");
  EXPECT_THAT(before, HasSubstr("    SlopingPlatePrimitive"));
  const std::string after = treeAfter(R"(
      <modify_geometry property_name="modelingLevel" new_value="thick"><geometry_name name="Sloping Block"/>
      </modify_geometry>)");
  // The level decides what the block is built from: prisms have taken the place of the single
  // sloping primitive seen before.
  EXPECT_THAT(after, HasSubstr("    HighYPrism0"));
  EXPECT_EQ(treeAfter("<undo/>"), before);
}

TEST_F(PartScripts, AResizedSlopingBlockComesBackToTheLastBit) {
  treeAfter(R"(
      <create_geometry geometry_type="sloping_block"/>
      <modify_geometry property_name="modelingLevel" new_value="thick"><geometry_name name="Sloping Block"/>
      </modify_geometry>)");
  // Collects the numbers themselves, as the printed tree would hide a difference behind its sixth
  // digit. The tuples are compared exactly.
  const auto state = [this] {
    const SlopingPlateRecord now = plate().getRecord();
    return std::tuple(now.width, now.length, now.angle, now.opposite, now.adjacent,
                      plate().getRelativeTransform().toPlainRecord());
  };
  const auto before = state();
  const ZYNDoubleBox box = plate().getGlobalBox();
  treeAfter(R"(
      <graphical_modify_geometry><geometry_name name="Sloping Block"/><scale x="1" y="1.7" z="0.9"/>
        <translation x="0" y="0" z="0"/></graphical_modify_geometry>)");
  // Scaling goes through the angle and the lengths of the block, so its size is right to within
  // rounding, while the lower corner below may not move at all.
  EXPECT_NEAR(plate().getGlobalBox().size().y, 1.7 * box.size().y, 1e-9);
  EXPECT_NEAR(plate().getGlobalBox().size().z, 0.9 * box.size().z, 1e-9);
  EXPECT_EQ(plate().getGlobalBox().lowerCorner(), box.lowerCorner());
  const auto after = state();
  // Twice, so that an error which adds up with each undo and redo would show.
  for (int i = 0; i < 2; ++i) {
    treeAfter("<undo/>");
    EXPECT_EQ(state(), before);
    treeAfter("<redo/>");
    EXPECT_EQ(state(), after);
  }
}

TEST_F(PartScripts, ADieGetsAMapOfItsPower) {
  const std::string before = treeAfter(R"(
      <create_geometry geometry_type="die"/>
      <modify_geometry property_name="powerUniform" new_value="2.5" unit="W"><geometry_name name="Die"/>
      </modify_geometry>)");
  EXPECT_THAT(before, HasSubstr("0.0049 x 0.0049 x 0.00022 m"));
  EXPECT_THAT(before, ContainsRegex("    Uniform Dissipation .* 2.5 W"));
  const std::string after = treeAfter(R"(
      <modify_geometry property_name="powerDissipationType" new_value="nonUniformDissipation">
        <geometry_name name="Die"/></modify_geometry>
      <modify_geometry property_name="sourceType" new_value="totalCoverageSources"><geometry_name name="Die"/>
      </modify_geometry>)");
  // The sources belong to the non-uniform dissipation chosen in the first of the two changes,
  // which takes the place of the uniform one.
  EXPECT_THAT(after, HasSubstr("\n    Source25 "));
  EXPECT_EQ(treeAfter("<undo/><undo/>"), before);
  EXPECT_EQ(treeAfter("<redo/><redo/>"), after);
}

TEST_F(PartScripts, APerforatedPlateShowsItsResistance) {
  const std::string before = treeAfter(R"(<create_geometry geometry_type="perforated_plate"/>)");
  EXPECT_THAT(before, HasSubstr("free area 0.25, length scale 0.2 m, loss coefficient 18.7341 to 52.8 by"));
  const std::string after = treeAfter(R"(
      <modify_geometry property_name="sideLength" new_value="9" unit="mm"><geometry_name name="Perforated Plate"/>
      </modify_geometry>)");
  // 0.009 x 0.009 is 0.000081, and 0.0081 is that as a share of 0.01 square metres of plate.
  EXPECT_THAT(after, HasSubstr("free area 0.0081"));
  EXPECT_EQ(treeAfter("<undo/>"), before);
  EXPECT_EQ(treeAfter("<redo/>"), after);
}

// As the grid has them, with the thickness that the solver takes.
TEST_F(PartScripts, ThinPartsArePlates) {
  const auto set = [](const std::string& name, const std::string& setting, const std::string& value) {
    return "<modify_geometry property_name='" + setting + "' new_value='" + value + "'><geometry_name name='" + name +
           "'/></modify_geometry>";
  };
  const auto make = [](const std::string& type) { return "<create_geometry geometry_type='" + type + "'/>"; };
  // The block is collapsed to its face at x = 0.02 and then turned about the centre of that face,
  // at 0.02, 0.05. Its 0.1 m then run along x from 0.02 - 0.05 = -0.03, at y = 0.05, and the
  // thickness of 0.02 m is kept although the body has none.
  const std::string rotated =
      "<rotate_geometry axis='z_axis' direction='clockwise'><geometry_name name='Block'/></rotate_geometry>";
  // The scripts run one after another in the same model, so the later trees hold the earlier parts
  // as well. The names Block and Sloping Block keep the changes apart.
  for (const auto& [script, line] :
       {std::pair<std::string, std::string>{make("enclosure") + set("Enclosure", "wallThickness", "0.01"),
                                            "block_with_holes 0 x 1 x 1 m at (1, 0, 0)  0.01 m thick\n"},
        {make("sloping_block"), "sloping_block    1 x 1 x 1 m at (0, 0, 0)  0.1 m thick\n"},
        {make("cuboid") + set("Block", "sizeX", "0.02") + set("Block", "collapse", "x0HighFace") + rotated,
         "0.1 x 0 x 0.1 m at (-0.03, 0.05, 0)  0.02 m thick  "}}) {
    EXPECT_THAT(treeAfter(script), HasSubstr(line));
  }
}

TEST_F(PartScripts, AFanGetsAHubAndItsBody) {
  const auto change = [](const char* property, const char* value) {
    return std::string("<modify_geometry property_name=\"") + property + "\" new_value=\"" + value +
           "\"><geometry_name name=\"Fan\"/></modify_geometry>";
  };
  treeAfter(R"(<create_geometry geometry_type="fan"/>)");
  const std::string flat = treeAfter(change("fanModel", "simple2D"));
  // Declarators are carried out from left to right, so the tree with the hub is taken before the
  // diameter is changed. The undos below rely on this order.
  const std::string withHub = treeAfter(change("fanModel", "hub2D")), wide = treeAfter(change("outerDiameter", "2"));
  const std::string deep = treeAfter(change("fanModel", "3D8Facet"));
  // The whole tree is compared here: a flat fan has no depth, and neither a hub nor a cowl may be
  // in it.
  EXPECT_EQ(flat,
            "Root Assembly\n"
            "  Fan                  fan        1 x 1 x 0 m at (0, 0, 0)  blows +z  0.008 m^3/s  fanModel simple2D\n"
            "    FanPower           source     1 x 1 x 0 m at (0, 0, 0)\n"
            "    FanPrimitive                  1 x 1 x 0 m at (0, 0, 0)\n");
  EXPECT_THAT(withHub, HasSubstr("    Hub                cuboid     "));
  EXPECT_THAT(wide, HasSubstr("  Fan                  fan        2 x 2 x 0 m at (0, 0, 0)  blows +z  "));
  EXPECT_THAT(deep, HasSubstr("    Cowl "));
  // The history is walked back one change at a time, and the three redos then have to lead to the
  // last model again.
  EXPECT_EQ(treeAfter("<undo/>"), wide);
  EXPECT_EQ(treeAfter("<undo/>"), withHub);
  EXPECT_EQ(treeAfter("<undo/>"), flat);
  EXPECT_EQ(treeAfter("<redo/><redo/><redo/>"), deep);
}

TEST_F(PartScripts, AFanBlowsAtItsSpeedUntilItFails) {
  const auto change = [this](const std::string& setting, const std::string& value) {
    return treeAfter("<modify_geometry property_name='" + setting + "' new_value='" + value +
                     "'><geometry_name name='Fan'/></modify_geometry>");
  };
  EXPECT_THAT(treeAfter(R"(<create_geometry geometry_type="fan"/>)"), HasSubstr("  blows +z  0.008 m^3/s\n"));
  // The derating factor scales the flow that is shown: 0.008 x 0.5 = 0.004.
  EXPECT_THAT(change("deratingFactor", "0.5"), HasSubstr("  blows +z  0.004 m^3/s  deratingFactor 0.5\n"));
  // A failed fan shows this in the place where its direction and flow stood, right behind its
  // position.
  EXPECT_THAT(change("fanFailed", "true"), HasSubstr(" m at (0, 0, 0)  has failed  "));
}

TEST_F(PartScripts, AFanIsDrawnWithAHubThatFits) {
  // The size is given along the axes of the model. For a fan along x, 0.05 is its depth and the
  // two 0.2 are its diameter.
  const std::string tree = treeAfter(R"(
      <drag_create_geometry geometry_type="fan" direction="positive_x"><source_geometry name="Root Assembly"/>
        <position x="1" y="0" z="0"/><size x="0.05" y="0.2" z="0.2"/></drag_create_geometry>)");
  EXPECT_THAT(tree, HasSubstr("  Fan                  fan        0.05 x 0.2 x 0.2 m at (1, 0, 0)  blows +x  "));
  EXPECT_THAT(tree, HasSubstr("    Hub                cylinder   "));
}

TEST_F(PartScripts, ACylinderIsDrawnAlongItsAxis) {
  // The extent along the direction, 0.5, becomes the length, and the other two give the diameter.
  const std::string tree = treeAfter(R"(
      <drag_create_geometry geometry_type="cylinder" direction="negative_y"><source_geometry name="Root Assembly"/>
        <position x="1" y="0" z="0"/><size x="0.2" y="0.5" z="0.2"/></drag_create_geometry>)");
  // Just the start of the position is compared, up to the first digit of y.
  EXPECT_THAT(tree, HasSubstr(" 0.2 x 0.5 x 0.2 m at (1, 0"));
}

TEST_F(PartScripts, ATurnedFanIsStretchedAndComesBack) {
  // An angle of 30 degrees about x turns the flow from +z to 0, -sin 30, cos 30. The height of 1 m
  // then covers cos 30 = 0.866025 along y and sin 30 = 0.5 along z.
  const std::string before = treeAfter(R"(
      <create_geometry geometry_type="fan"/>
      <modify_geometry property_name="fanType" new_value="rectangular"><geometry_name name="Fan"/></modify_geometry>
      <modify_geometry property_name="fanRotatedAbout" new_value="xAxis"><geometry_name name="Fan"/></modify_geometry>
      <modify_geometry property_name="fanAngle" new_value="30"><geometry_name name="Fan"/></modify_geometry>)");
  const std::string after = treeAfter(R"(
      <graphical_modify_geometry><geometry_name name="Fan"/><scale x="2" y="1" z="2"/><translation x="0" y="0" z="1"/>
      </graphical_modify_geometry>)");
  EXPECT_THAT(
      before,
      HasSubstr("  Fan                  fan        0.8 x 0.866025 x 0.5 m at (0, 0, 0)  blows (0, -0.5, 0.866025)  "));
  // Stretching z alone by 2 makes the slope steeper: 1 along z over 0.866025 along y is about 49
  // degrees. The new direction is therefore left open here, and just the box is compared.
  EXPECT_THAT(after, HasSubstr("  Fan                  fan        1.6 x 0.866025 x 1 m at (0, 0, 1)  blows ("));
  // The angle and the size have changed together, so a single undo has to restore both.
  EXPECT_EQ(treeAfter("<undo/>"), before);
  EXPECT_EQ(treeAfter("<redo/>"), after);
}

TEST_F(PartScripts, PointsFillABox) {
  const std::string before = treeAfter(R"(
      <create_geometry geometry_type="monitor_array"/>
      <create_geometry geometry_type="wire"/>
      <rotate_geometry axis="z_axis" direction="clockwise"><geometry_name name="Monitor Array"/></rotate_geometry>)");
  const std::string after = treeAfter(R"(
      <graphical_modify_geometry><geometry_name name="Monitor Array"/><scale x="1" y="1" z="2"/>
        <translation x="0" y="0" z="0"/></graphical_modify_geometry>)");
  EXPECT_THAT(before, HasSubstr(" 0.75)\n"));
  // The scale of 2 along z moves the points at 0.75 to 1.5, which shows that it follows the axes
  // of the model although the array has been turned.
  EXPECT_THAT(after, HasSubstr(" 1.5)\n"));
  EXPECT_EQ(treeAfter("<undo/>"), before);
  EXPECT_EQ(treeAfter("<redo/>"), after);
}

// What a part shows for itself and in its primitives, too.
TEST_F(PartScripts, GiveOffTheirHeatOnce) {
  std::string script = R"(<create_attribute attribute_type="thermal" id="hot"/>
      <modify_attribute property_name="totalPower" new_value="10"><attribute_name name="hot"/></modify_attribute>
      <create_geometry geometry_type="pcb"/>
      <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>
      <modify_geometry property_name="power" new_value="3"><geometry_name name="Component"/></modify_geometry>
      <create_geometry geometry_type="rack"><source_geometry name="Root Assembly"/></create_geometry>
      <modify_geometry property_name="rackPower" new_value="2" unit="kW"><geometry_name name="Rack"/></modify_geometry>)";
  // These three get the same attribute of 10 W, which they could show both for themselves and in
  // what they are built from.
  for (const auto& [type, name] : {std::pair{"cylinder", "Cylinder"}, {"enclosure", "Enclosure"}, {"prism", "Prism"}}) {
    script += std::string("<create_geometry geometry_type=\"") + type +
              "\"><source_geometry name=\"Root Assembly\"/></create_geometry><modify_geometry_attachment>" +
              "<geometry_name name=\"" + name + "\"/><attribute_name name=\"hot\"/></modify_geometry_attachment>";
  }
  // The prism is switched off and must not count. The cylinder is moved by its radius along x and
  // y, so that its box lies in the domain from 0 to 1.
  treeAfter(script + R"(<deactivate_geometry><geometry_name name="Prism"/></deactivate_geometry>
      <modify_geometry property_name="positionX" new_value="0.5"><geometry_name name="Cylinder"/></modify_geometry>
      <modify_geometry property_name="positionY" new_value="0.5"><geometry_name name="Cylinder"/></modify_geometry>)");
  std::ostringstream text;
  printDomain(text, host_.project);
  // 2000 W of the rack, 3 W of the component, and 10 W each of the cylinder and the enclosure make
  // 2023 W. Heat that was counted in a part and in its primitives again would give more.
  EXPECT_EQ(text.str(), "System  1 x 1 x 1 m at (0, 0, 0), filled with Air\nTotal power  2023 W\n");
}

TEST_F(PartScripts, ABoardCarriesComponentsOnBothSides) {
  const auto change = [](const char* node, const char* property, const char* value) {
    return std::string("<modify_geometry property_name=\"") + property + "\" new_value=\"" + value +
           "\"><geometry_name name=\"" + node + "\"/></modify_geometry>";
  };
  const std::string plate = treeAfter(R"(<create_geometry geometry_type="pcb"/>)");
  EXPECT_THAT(plate, HasSubstr("    NonConductingBoard"));
  const std::string board = treeAfter(change("PCB", "modelingLevel", "conducting"));
  EXPECT_THAT(board, HasSubstr("    ConductingBoard"));
  // The first component is renamed, so that the second gets the default name and both can be
  // addressed. Six commands run here: two components made, one renamed, one moved to the bottom
  // and two given power.
  const std::string full = treeAfter(R"(
      <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>
      <rename_geometry new_name="Chip"><geometry_name name="Component"/></rename_geometry>
      <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>)" +
                                     change("Component", "sideOfBoard", "bottom") + change("Component", "power", "3") +
                                     change("Chip", "power", "2"));
  // Components that are not modelled as bodies are smeared over their side of the board: the 2 W
  // of Chip on top, the 3 W of the other at the bottom.
  EXPECT_THAT(full, ContainsRegex("    TopSmearedSource .* 2 W"));
  EXPECT_THAT(full, ContainsRegex("    BottomSmearedSource .* 3 W"));
  const std::string solid = treeAfter(change("Chip", "modelingOption", "solidComponent"));
  EXPECT_THAT(solid, ContainsRegex("    Chip .*\n      Chip  .* cuboid "));
  // Chip was the only component on the top side, so the smeared source has to go when Chip gets a
  // body. Otherwise its heat would be there twice.
  EXPECT_THAT(solid, Not(HasSubstr("TopSmearedSource")));
  EXPECT_EQ(treeAfter("<undo/>"), full);
  EXPECT_EQ(treeAfter("<redo/>"), solid);
  // One undo for the solid component and six for the script that filled the board.
  EXPECT_EQ(treeAfter("<undo/><undo/><undo/><undo/><undo/><undo/><undo/>"), board);
  EXPECT_EQ(treeAfter("<undo/>"), plate);
}

TEST_F(PartScripts, AComponentHasTheRadiationOfItsBoard) {
  treeAfter(R"(<create_geometry geometry_type="pcb"/>
      <modify_geometry property_name="modelingLevel" new_value="conducting"><geometry_name name="PCB"/></modify_geometry>
      <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>
      <modify_geometry property_name="modelingOption" new_value="solidComponent"><geometry_name name="Component"/>
      </modify_geometry><create_attribute attribute_type="radiation"/>
      <modify_geometry_attachment><geometry_name name="PCB"/><attribute_name name="Radiation"/>
      </modify_geometry_attachment>)");
  // Asks the block inside the component for its radiation on one face, and the component for its
  // own. Both have to give the very same attribute, which is the one attached to the board.
  // Without any, the result is an empty text.
  const auto radiationOfBlock = [](HeadlessHost& host) {  // of which nobody has looked at the board
    const auto found = host.getGuiGeometryNodeInterfaceManager().findByName("Component");
    PRJTransfObj& component = *found.front()->asGeometry()->getPrjTransfObj();
    const Interface::IProperty *const own = component.asComposite()->children().front()->getAttribute(
                                          AttributeType::radiation, 5),
                                      *const shown = component.getAttribute(AttributeType::radiation);
    EXPECT_EQ(own, shown);
    return own ? own->entity().getName() : "";
  };
  // A second host is built from the stored text and asked first, so the radiation must be found
  // without an edit in that host having passed it on.
  HeadlessHost again(writeProject({}, host_.project));
  EXPECT_STREQ(radiationOfBlock(again), "Radiation");
  EXPECT_STREQ(radiationOfBlock(host_), "Radiation");
  // Takes back the attachment to the board, the last command of the script, and the component has
  // to lose the radiation with it.
  treeAfter("<undo/>");
  EXPECT_STREQ(radiationOfBlock(host_), "");
  treeAfter("<redo/>");
  EXPECT_STREQ(radiationOfBlock(host_), "Radiation");
}

TEST_F(PartScripts, AHeatSinkIsMadeChangedAndTakenBack) {
  const auto set = [this](const std::string& name, const std::string& value) {
    return treeAfter("<modify_geometry property_name=\"" + name + "\" new_value=\"" + value +
                     "\"><geometry_name name=\"Heat Sink\"/></modify_geometry>");
  };
  // The tree after change i is kept at index i, with the sink as made at 0. The loops at the end
  // walk through this list in both directions.
  std::vector<std::string> trees{treeAfter(R"(<create_geometry geometry_type="heat_sink"/>)")};
  // The height is the base and the fins together: 0.005 + 0.95 = 0.955 m. With fins of 0.5 m below
  // it becomes 0.505 m.
  EXPECT_THAT(trees[0], HasSubstr("heat_sink  1 x 1 x 0.955 m at (0, 0, 0)\n    HSInnerFin 1 "));
  EXPECT_THAT(trees[0], HasSubstr("\n    HSInnerFin 5 "));
  EXPECT_THAT(trees[0], HasSubstr("\n    HSBase             cuboid     1 x 1 x 0.005 m at (0, 0, 0)\n"));
  trees.push_back(set("finHeight", "0.5"));
  EXPECT_THAT(trees[1], HasSubstr("1 x 1 x 0.505 m"));
  trees.push_back(set("finCount", "8"));
  EXPECT_THAT(trees[2], HasSubstr("\n    HSInnerFin 10 "));
  trees.push_back(set("heatSinkType", "pinFin"));
  EXPECT_THAT(trees[3], HasSubstr("\n    HSInnerFin 8 "));
  trees.push_back(set("pinsPerRow", "1"));
  // The command is accepted although no sink can be built from it. The tree gives the reason, and
  // a later change of the number of pins makes the sink valid again.
  EXPECT_THAT(trees[4], HasSubstr("cannot be built: a row needs 2 pins\n"));
  trees.push_back(set("fabrication", "bonded"));
  trees.push_back(set("pinsPerRow", "4"));
  EXPECT_THAT(trees[6], HasSubstr("\n    HSInnerFin 4 "));  // which takes copper and glue
  // The condition lowers i before the body runs: it starts at 6 and the first undo is compared
  // with index 5, as index 6 is the present tree.
  for (std::size_t i = trees.size() - 1; i-- > 0;) EXPECT_EQ(treeAfter("<undo/>"), trees[i]);
  for (std::size_t i = 1; i < trees.size(); ++i) EXPECT_EQ(treeAfter("<redo/>"), trees[i]);
}

TEST_F(PartScripts, BondedFinsBringTheirMaterials) {
  treeAfter(R"(<create_geometry geometry_type="heat_sink"/>)");
  // The reference is used across undo and redo, so it relies on the sink staying the same object
  // while its record changes.
  const auto& sink = object<GOHeatSink>("Heat Sink");
  // The first pass makes the change and the second brings it back by redo. Both end with an undo,
  // which leaves something to redo for the second pass.
  for (int i = 0; i < 2; ++i) {
    treeAfter(i == 0 ? R"(<modify_geometry property_name="fabrication" new_value="bonded">
                            <geometry_name name="Heat Sink"/></modify_geometry>)"
                     : "<redo/>");
    EXPECT_EQ(sink.getRecord().finMaterial.getName(), "Copper (Pure)");
    EXPECT_EQ(sink.getRecord().adhesive.getName(), "Epoxy Resin (Typical)");
    EXPECT_TRUE(sink.isValid());
    treeAfter("<undo/>");
    // The materials came with the bonded fins and were not chosen, so the undo has to clear them
    // as well. An empty record stands for no material.
    EXPECT_EQ(sink.getRecord().finMaterial, EntityRecord());
    EXPECT_EQ(sink.getRecord().adhesive, EntityRecord());
  }
}

TEST_F(PartScripts, ASmallHeatSinkIsDrawnWithFinsThatFit) {
  const std::string tree = treeAfter(R"(
      <drag_create_geometry geometry_type="heat_sink" direction="positive_x"><source_geometry name="Root Assembly"/>
        <position x="1" y="0" z="0"/><size x="0.06" y="0.04" z="0.02"/></drag_create_geometry>
      <modify_geometry property_name="fabrication" new_value="bonded"><geometry_name name="Heat Sink"/>
      </modify_geometry>)");
  // The box is kept as drawn, and the base is 0.002 m thick, not the 0.005 m of a sink that a
  // script makes. Bonding the fins afterwards must neither fail nor change that size.
  EXPECT_THAT(
      tree,
      HasSubstr(
          "heat_sink  0.06 x 0.04 x 0.02 m at (1, 0, 0)  positionZ 0.02 m  baseThickness 0.002 m  fabrication bonded"));
}

TEST_F(PartScripts, AResizedHeatSinkComesBackToTheLastBit) {
  // The left end fin gets settings of its own, so that the record holds more than the defaults
  // when the sink is resized.
  treeAfter(R"(
      <create_geometry geometry_type="heat_sink"/>
      <modify_geometry property_name="leftEndFinSpecial" new_value="true"><geometry_name name="Heat Sink"/>
      </modify_geometry>
      <modify_geometry property_name="bracket" group_name="leftEndFin" new_value="true"><geometry_name name="Heat Sink"/>
      </modify_geometry>)");
  const auto& sink = object<GOHeatSink>("Heat Sink");
  // A copy and not a reference, as the record of the sink changes with the next script.
  const HeatSinkRecord before = sink.getRecord();
  treeAfter(R"(
      <graphical_modify_geometry><geometry_name name="Heat Sink"/><scale x="1" y="1.7" z="0.9"/>
        <translation x="0" y="0" z="0"/></graphical_modify_geometry>)");
  // Makes sure that the resize did something; otherwise the comparison after the undo would pass
  // without a meaning.
  EXPECT_NE(sink.getRecord().baseWidth, before.baseWidth);
  treeAfter("<undo/>");
  EXPECT_EQ(sink.getRecord(), before);
}

TEST_F(PartScripts, APackageIsMadeHeatedAndEnlarged) {
  const auto set = [this](const std::string& name, const std::string& value) {
    return treeAfter("<modify_geometry property_name=\"" + name + "\" new_value=\"" + value +
                     "\"><geometry_name name=\"Compact Component\"/></modify_geometry>");
  };
  const std::string general = treeAfter(R"(<create_geometry geometry_type="network"/>)");
  EXPECT_THAT(general, HasSubstr("network       1 x 1 x 0.9 m at (0, 0, 0)\n"));
  EXPECT_THAT(general, HasSubstr("\n    Bottom Outer "));
  const std::string simple = set("modelType", "two-ResistorModel");
  // The simpler model has other nodes, so the parts of the package are built anew when the type
  // changes.
  EXPECT_THAT(simple, HasSubstr("\n    PCB Contact "));
  EXPECT_THAT(simple, ContainsRegex("\n    Compact Component +monitor_point"));
  const std::string hot = set("junctionPower", "5");
  // The power is read from the part itself as well, since the printed tree could be right while
  // the junction kept its old value.
  EXPECT_EQ(object<GONetwork>("Compact Component").getFirstJunctionPower(), 5);
  const std::string large = set("bodyLengthX0", "2");
  EXPECT_THAT(large, HasSubstr("network       2 x 1 x 0.9 m at (0, 0, 0)  5 W  modelType two-ResistorModel  "));
  EXPECT_EQ(treeAfter("<undo/>"), hot);
  EXPECT_EQ(treeAfter("<undo/>"), simple);
  // Two undos have taken back the length and then the power, so the junction is at 0 again while
  // the model type is still the simple one.
  EXPECT_EQ(object<GONetwork>("Compact Component").getFirstJunctionPower(), 0);
  EXPECT_EQ(treeAfter("<undo/>"), general);
  EXPECT_EQ(treeAfter("<redo/><redo/><redo/>"), large);

  // The first package gets a new name, so that the second can have the default one and both can be
  // decomposed by name. The first has two resistors by now, and the second is of the general type
  // it was made with.
  const std::string pieces = treeAfter(R"(
      <rename_geometry new_name="First"><geometry_name name="Compact Component"/></rename_geometry>
      <create_geometry geometry_type="network"><source_geometry name="Root Assembly"/></create_geometry>
      <decompose_geometry><geometry_name name="First"/></decompose_geometry>
      <decompose_geometry><geometry_name name="Compact Component"/></decompose_geometry>)");
  EXPECT_THAT(pieces, HasSubstr("Top-to-External"));
  EXPECT_THAT(pieces, HasSubstr("Top Inner Top 1"));
  // Four commands have run since: a new name, a new package and two decompositions.
  EXPECT_EQ(treeAfter("<undo/><undo/><undo/><undo/>"), large);
}

// Of some hundred bytes, where a whole data set takes ten thousand. So it is for every type that a script can make.
TEST(PartEdits, KeepWhatTheyHaveChangedAlone) {
  HeadlessHost host;
  zyncmd::CommandManager commands(host);
  HostGeometryManager& geometry = host.getGuiGeometryNodeInterfaceManager();
  // The lambda is called on the spot and builds the record of a named group. The project owns the
  // group, and the pointer serves to join it and to compare.
  PRJGroup* const aisle = host.project.groups.add(GroupKind::coldAisle, [] {
    EntityRecord row;
    row.setName("Row A");
    return row;
  }());
  int edited = 0, joined = 0;
  for (const GeometryType& type : geometryTypes()) {
    const auto name = zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(type.interfaceType);
    ScriptRun(commands, "<create_geometry geometry_type='" + std::string(name) + "'/>");
    // A type whose object could not be made, or got another name than its default one, is passed
    // over. The counts at the end keep this from emptying the test.
    const zyncoreinterface::Nodes made = geometry.findByName(std::string(type.defaultName));
    if (made.empty()) continue;
    const PRJTransfObj& object = *made.front()->asGeometry()->getPrjTransfObj();
    zyncoreinterface::SelectionDependantState state;
    geometry.getSelectionDependantState({made.front()}, state);
    auto& set = dynamic_cast<zyndata::LocationDataSet&>(*state.getDataSet());
    set.hide.setValue(true);
    // Not every type can stand in an aisle. Those that can get a second change in the same edit,
    // which has to be kept and taken back together with the first.
    const bool joins = object.canJoin(GroupKind::coldAisle);
    if (joins) set.getGroupAttachmentDataSet()->coldAisle.setGroup(aisle);
    zyncoreinterface::KeptData before, after;
    // Applies the changed set and fills before with what it replaced. That is enough for the
    // second call to put the object back, without a copy of the whole set.
    ASSERT_TRUE(geometry.setData({made.front()}, set, before)) << name;
    ++edited, joined += joins;
    EXPECT_EQ(object.getGroup(GroupKind::coldAisle), joins ? aisle : nullptr) << name;
    ASSERT_TRUE(geometry.setData(before, after));
    // Leaving the group and showing the object again are both checked, as either could be missing
    // from what was kept.
    EXPECT_EQ(object.getGroup(GroupKind::coldAisle), nullptr) << name;
    EXPECT_EQ(object.state.hidden, 0) << name;
  }
  // Lower limits for the types that were really edited and for those that joined the group, so
  // that the loop cannot pass by skipping.
  EXPECT_GT(edited, 25);
  EXPECT_GT(joined, 3);
}
