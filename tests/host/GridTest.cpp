// The grid that a script ends with.
#include <gmock/gmock.h>

#include <filesystem>
#include <sstream>

#include "commands/CommandManager.h"
#include "grid/PRJGrid.h"
#include "host/HeadlessHost.h"
#include "host/HostSolution.h"
#include "host/findings/GridLosses.h"
#include "host/findings/PartProblems.h"
#include "host/print/GridText.h"
#include "host/print/ScriptRunner.h"
#include "host/print/TreeText.h"
#include "project/operations/ProjectGrid.h"
#include "support/EnvironmentVariable.h"
#include "support/ScriptRun.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

using testing::HasSubstr;
using testing::StartsWith;

// Runs script elements against a project in memory and hands back what its grid looks like or
// leaves out. Each test gets a new fixture and so a new project, but within a test the project and
// its undo history carry on from one call to the next. A later script therefore changes the model
// that the earlier ones built, and can undo their commands.
class GridOfScript : public testing::Test {
 protected:
  // Executes the elements, then makes the grid of the project and returns it as printed text,
  // which the tests compare line by line. Many tests ignore the text and call this just to run a
  // script and have its outcome checked.
  std::string gridAfter(std::string_view elements) {
    const ScriptRun result(commands_, elements);
    // An ASSERT would not compile here, since it returns without a value and this method returns a
    // string. After a failed script the grid is still printed, so a second failure may follow from
    // the first; the reason given here is the one to read.
    EXPECT_EQ(result.last, zynscript::Outcome::done) << result.reason;
    std::ostringstream text;
    printGrids(text, *makeAndKeepGrid(host_.project).grid, host_.project);
    return text.str();
  }
  // Runs no commands: it calculates the grid anew from the project as the last script left it, and
  // gives one sentence for each kind of loss. The order of the sentences matters to the tests,
  // because they compare the whole list.
  std::vector<std::string> losses() { return findGridLosses(host_.project, *calculateGrid(host_.project)); }

  // Has to be declared before the command manager, which is constructed from it. Members are made
  // in this order and destroyed in the reverse one.
  HeadlessHost host_;
  zyncmd::CommandManager commands_{host_};
};

// Appends "/rooms" to the configuration path that the environment already gives. The variable must
// be set when the tests start, since its value is the front part of the new one.
struct ForRooms {
  EnvironmentVariable product{"ZYNPRODUCTCONFIG", std::getenv("ZYNPRODUCTCONFIG") + std::string("/rooms")};
};
// The order of the bases counts. ForRooms is constructed first, so the variable has its new value
// before the host of GridOfScript comes into being, and it is destroyed after that host.
class GridOfRoom : ForRooms, public GridOfScript {};

// A network is called "Compact Component" in the model. The list must hold that one sentence and
// no other, so the board and the component on it have to pass without one.
TEST_F(GridOfRoom, IsWithoutThePackagesOfElectronics) {
  gridAfter(R"(<create_geometry geometry_type="network"/><create_geometry geometry_type="pcb"/>
               <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>)");
  EXPECT_THAT(losses(), testing::ElementsAre("\"Compact Component\" is of another product, and not in the grid"));
}

// Follows one model through additions, undo and a local grid. Because undo must give back exactly
// the text saved in `before`, a command that leaves something behind in the grid shows up here.
TEST_F(GridOfScript, FollowsTheModel) {
  // An empty assembly adds no lines, so the domain of 1 m stays a single cell.
  EXPECT_THAT(gridAfter("<create_geometry geometry_type=\"assembly\"/>"), StartsWith("Grid 0  1 x 1 x 1 cells\n"));
  const std::string before = gridAfter(R"(
      <create_geometry geometry_type="cuboid"/>
      <create_geometry geometry_type="cuboid"/>
      <modify_geometry property_name="sizeX" new_value="0.4"><geometry_name name="Block:1"/></modify_geometry>
      <modify_geometry property_name="positionX" new_value="0.2"><geometry_name name="Block"/></modify_geometry>)");
  EXPECT_EQ(before,
            "Grid 0  4 x 2 x 2 cells\n"
            "  x 0 0.2 0.3 0.4 1 m\n"
            "  y 0 0.1 1 m\n"
            "  z 0 0.1 1 m\n");
  EXPECT_THAT(gridAfter(R"(<inflate_grid><geometry_name name="Block"/></inflate_grid>)"),
              HasSubstr("  x 0 0.195 0.2 0.3 0.305 0.4 1 m\n"));
  EXPECT_EQ(gridAfter("<undo/>"), before);
  // A grid of its own stays when it has lines of its own.
  EXPECT_THAT(gridAfter(R"(
      <inflate_grid><geometry_name name="Block"/></inflate_grid>
      <localize_grid_geometry><geometry_name name="Block"/></localize_grid_geometry>)"),
              HasSubstr("\nGrid 1  Block  "));
  // One undo for each of the two commands above, the inflation and the local grid.
  EXPECT_EQ(gridAfter("<undo/><undo/>"), before);
}

// The constraint asks for at least 7 cells along the board. With a local grid they appear in Grid
// 1 under the name of the board, and the other two directions keep one cell each.
TEST_F(GridOfScript, LetsABoardHaveItsOwn) {
  EXPECT_THAT(gridAfter(R"(
      <create_geometry geometry_type="pcb"/>
      <modify_geometry property_name="modelingLevel" new_value="conducting"><geometry_name name="PCB"/></modify_geometry>
      <modify_geometry property_name="lengthX0" new_value="0.5"><geometry_name name="PCB"/></modify_geometry>
      <create_attribute attribute_type="grid_constraint" id="seven"/>
      <modify_attribute property_name="minimumNumber" new_value="7"><attribute_name name="seven"/></modify_attribute>
      <modify_geometry property_name="gridDirX" new_value="seven"><geometry_name name="PCB"/></modify_geometry>
      <localize_grid_geometry><geometry_name name="PCB"/></localize_grid_geometry>)"),
              HasSubstr("\nGrid 1  PCB  7 x 1 x 1 cells\n"));
}

TEST_F(GridOfScript, IsAsFineAsTheSystemGridSays) {
  // Changes one setting of the solver control and returns the number of cells that result. The
  // setting stays in the project, so calls build on each other.
  const auto cellsAfter = [&](const std::string& setting, const char* value) {
    gridAfter("<modify_solver_control property_name='" + setting + "' new_value='" + value + "'/>");
    return calculateGrid(host_.project)->countCells();
  };
  gridAfter("<create_geometry geometry_type='cuboid'/>");
  // The starting point is the grid without a preset. Each preset then has to give strictly more
  // cells than the one before it, so the order of the list is part of the test.
  std::int64_t before = calculateGrid(host_.project)->countCells();
  for (const char* const preset : {"coarse", "medium", "fine"}) {
    const std::int64_t cells = cellsAfter("presetGridConstraints", preset);
    EXPECT_GT(cells, before) << preset;
    before = cells;
  }
  // Where it refines the model by itself, a small block in a large domain gets a grid of its own. Its lines end with
  // it.
  cellsAfter("presetGridConstraints", "none");
  // The block now reaches from 0.5 to 0.51 along x, a hundredth of the domain. The preset was set
  // back to "none" before this, so that the refinement comes from the automatic gridding alone.
  gridAfter(R"(<modify_geometry property_name="sizeX" new_value="0.01"><geometry_name name="Block"/></modify_geometry>
               <modify_geometry property_name="sizeY" new_value="0.01"><geometry_name name="Block"/></modify_geometry>
               <modify_geometry property_name="sizeZ" new_value="0.01"><geometry_name name="Block"/></modify_geometry>
               <modify_geometry property_name="positionX" new_value="0.5"><geometry_name name="Block"/></modify_geometry>)");
  const std::string refined = gridAfter("<modify_solver_control property_name='automaticGridding' new_value='true'/>");
  // Must be an ASSERT. Without a Grid 1, `find` would return npos, and `substr` would throw in the
  // next statement.
  ASSERT_THAT(refined, HasSubstr("\nGrid 1  "));
  // The text is cut at Grid 1 so that lines of Grid 0 cannot match. The local grid goes halfway to
  // the walls: 0.25 lies between 0 and 0.5, and 0.755 = (0.51 + 1) / 2 between the block and the
  // far wall.
  EXPECT_THAT(refined.substr(refined.find("\nGrid 1  ")), testing::ContainsRegex("\n  x 0.25 .*0.5 0.51 .* 0.755 m\n"));
}

TEST_F(GridOfScript, HasCellsOfASizeThatEveryDirectionTakes) {
  // Builds the script that sets the three sizes of the domain, which is addressed by the name
  // "System".
  const auto resize = [&](const char* x, const char* y, const char* z) {
    std::string script;
    // The first pair is written out because the type of the list is deduced from it. The braced
    // ones after it are converted to that type.
    for (const auto& [key, size] : {std::pair("sizeX", x), {"sizeY", y}, {"sizeZ", z}}) {
      script += std::string("<modify_geometry property_name='") + key + "' new_value='" + size +
                "'><geometry_name name='System'/></modify_geometry>";
    }
    return script;
  };
  const auto cells = [&] { return calculateGrid(host_.project)->countCells(); };
  gridAfter(resize("8", "40", "3") +
            R"(<modify_solver_control property_name="presetGridConstraints" new_value="coarse"/>)");
  const std::int64_t coarse = cells();
  // Run directly and not through gridAfter, which expects a script to succeed. This one is meant
  // to be refused: a largest size of 0.17 m along x would be below the smallest size along y,
  // although the two belong to different directions.
  const ScriptRun refused(commands_,
                          R"(<modify_solver_control group_name="x" property_name="maximumSize" new_value="0.17"/>)");
  EXPECT_THAT(refused.reason, HasSubstr("minimumSize"));  // that along y is 0.172 m
  // A refused command must leave the settings as they were, so the count is the same as before it.
  EXPECT_EQ(cells(), coarse);
  // The length along y falls from 40 to 0.5 m, to an eightieth. If the cells kept their size,
  // their number would fall about as far; the test wants more than a tenth of them to remain, so
  // the sizes have to follow the smaller domain.
  gridAfter(resize("8", "0.5", "3"));
  EXPECT_GT(cells(), coarse / 10);
}

// The domain reaches from 0 to 1 m. An object that starts at or beyond its end is outside, and one
// that reaches across it is cut. Sentences about objects outside come before those about cut ones,
// whatever the place of the objects in the model.
TEST_F(GridOfScript, EndsAtTheDomain) {
  const auto beyond = [&](std::string_view elements) {
    gridAfter(elements);
    return losses();
  };
  // With everything inside the domain there is nothing to tell, although both blocks stand in an
  // assembly at the same place.
  EXPECT_THAT(beyond(R"(<create_geometry geometry_type="assembly"/>
                        <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>
                        <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>
                        <create_geometry geometry_type="source"/>)"),
              testing::IsEmpty());
  // The block is 0.1 m wide and ends at 0.95 + 0.1 = 1.05, beyond the wall at 1. The source starts
  // at y = 1, where the domain ends, and that already counts as outside.
  EXPECT_THAT(beyond(R"(
      <modify_geometry property_name="positionX" new_value="0.95"><geometry_name name="Block"/></modify_geometry>
      <modify_geometry property_name="positionY" new_value="1"><geometry_name name="Source"/></modify_geometry>)"),
              testing::ElementsAre(HasSubstr("\"Source\" is outside the solution domain"),
                                   HasSubstr("\"Block\" is cut by the solution domain")));
  // On a board that is only cut, too.
  EXPECT_THAT(beyond(R"(
      <delete_geometry><geometry_name name="Source"/><geometry_name name="Assembly"/></delete_geometry>
      <create_geometry geometry_type="pcb"/>
      <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>
      <modify_geometry property_name="lengthX0" new_value="2"><geometry_name name="PCB"/></modify_geometry>
      <modify_geometry property_name="modelingOption" new_value="solidComponent"><geometry_name name="Component"/>
      </modify_geometry>
      <modify_geometry property_name="positionX" new_value="1.5"><geometry_name name="Component"/></modify_geometry>)"),
              testing::ElementsAre(HasSubstr("\"Component\" is outside the solution domain"),
                                   HasSubstr("\"PCB\" is cut by the solution domain")));
  // Deleting the board removes its component too. The blocks of the first script went with their
  // assembly, so the new cuboid is called "Block" again.
  EXPECT_THAT(beyond(R"(
      <delete_geometry><geometry_name name="PCB"/></delete_geometry><create_geometry geometry_type="cuboid"/>
      <modify_geometry property_name="positionX" new_value="2"><geometry_name name="Block"/></modify_geometry>)"),
              testing::ElementsAre(HasSubstr("\"Block\" is outside the solution domain")));
}

TEST_F(GridOfScript, ShowsThickerWhatIsThinnerThanItsCells) {
  // Makes the element for a geometry or an attribute: `type` goes into the names of both the outer
  // and the inner element. The unit is micron for all values, so "8" is 8e-06 m.
  const auto change = [](const char* type, const char* name, const std::string& setting, const std::string& value) {
    return std::string("<modify_") + type + " property_name='" + setting + "' new_value='" + value +
           "' unit='micron'><" + type + "_name name='" + name + "'/></modify_" + type + ">";
  };
  // Leaves out the header and the x and y lines. The text must contain a z line, or `substr`
  // throws.
  const auto lines = [](const std::string& grid) { return grid.substr(grid.find("  z ")); };
  // A block 8 microns thick gets no line of its own by default. It then fills the one cell there
  // is along z, from 0 to 1 m, which is what the loss below reports.
  EXPECT_EQ(lines(gridAfter("<create_geometry geometry_type='cuboid'/>" + change("geometry", "Block", "sizeZ", "8"))),
            "  z 0 1 m\n");
  EXPECT_THAT(losses(),
              testing::ElementsAre("the grid makes \"Block\" more than twice as thick, up to 1 m in place of 8e-06 m"));
  // A constraint with its own smallest size of 1 micron, less than the 8 of the block, lets the
  // upper face have its line. Both settings are needed: one switches the size on, the other gives
  // its value.
  EXPECT_THAT(lines(gridAfter(R"(<create_attribute attribute_type="grid_constraint"/>
                  <modify_attribute property_name="minimumSize" new_value="true">
                    <attribute_name name="Grid Constraint"/></modify_attribute>)" +
                              change("attribute", "Grid Constraint", "minimumSizeValue", "1") + R"(
                  <modify_geometry property_name="gridDirZ" new_value="Grid Constraint">
                    <geometry_name name="Block"/></modify_geometry>)")),
              StartsWith("  z 0 8e-06 "));
  EXPECT_THAT(losses(), testing::IsEmpty());
}

// A constraint may ask for cells smaller than the smallest size of the grid. The request is then
// not met, and the loss names the size that was got, the one asked for and the limit.
TEST_F(GridOfScript, HasNoCellsBelowItsSmallestSize) {
  // Sets the largest size that the constraint allows. It is used twice, first with a value below
  // the limit and at the end with one above it.
  const auto ask = [](const char* size) {
    return R"(<modify_attribute property_name="maximumSize" new_value=")" + std::string(size) +
           R"("><attribute_name name="Grid Constraint"/></modify_attribute>)";
  };
  const std::string system = R"(<modify_solver_control property_name="minimumSize" group_name="x" new_value="0.02"/>)";
  // The block is 0.1 m wide, so cells of 0.01 m would need 10 of them, each below the limit of
  // 0.02 m. The block keeps a single cell of 0.1 m, and the grid stays at 2 x 2 x 2.
  EXPECT_THAT(gridAfter(R"(<create_geometry geometry_type="cuboid"/><create_attribute attribute_type="grid_constraint"/>
      <modify_attribute property_name="minNoMaxSize" new_value="maximumSize"><attribute_name name="Grid Constraint"/>
      </modify_attribute><modify_geometry property_name="gridDirX" new_value="Grid Constraint">
      <geometry_name name="Block"/></modify_geometry>)" +
                        system + ask("0.01")),
              StartsWith("Grid 0  2 x 2 x 2 cells\n"));
  EXPECT_THAT(losses(), testing::ElementsAre("the grid has larger cells than asked for in \"Block\", up to 0.1 m in "
                                             "place of 0.01 m: its smallest size there is 0.02 m"));
  // A local grid can have a smaller one.
  gridAfter(
      R"(<drag_create_geometry geometry_type="region" direction="positive_x"><source_geometry name="Root Assembly"/>
      <position x="0" y="0" z="0"/><size x="0.5" y="0.5" z="0.5"/></drag_create_geometry>
      <create_attribute attribute_type="grid_constraint" id="fine"/>
      <modify_attribute property_name="minimumSize" new_value="true"><attribute_name name="fine"/></modify_attribute>
      <modify_attribute property_name="minimumSizeValue" new_value="0.015"><attribute_name name="fine"/>
      </modify_attribute>
      <modify_geometry property_name="gridDirX" new_value="fine"><geometry_name name="Region"/></modify_geometry>
      <localize_grid_geometry><geometry_name name="Region"/></localize_grid_geometry>)");
  // The region contains the block and has a grid of its own, so its limit of 0.015 m replaces the
  // 0.02 m of the system in the sentence. That is still more than the 0.01 m asked for, so the
  // loss remains.
  EXPECT_THAT(losses(), testing::ElementsAre(testing::EndsWith(": its smallest size there is 0.015 m")));
  // Two cells of 0.05 m fill the block of 0.1 m and are larger than the limit of 0.015 m, so the
  // request can now be met.
  gridAfter(ask("0.05"));
  EXPECT_THAT(losses(), testing::IsEmpty());
}

// Without lines between its faces an object lies in the cell beside them, if nothing else does.
TEST_F(GridOfScript, LacksWhatItsNeighboursLeaveNoCell) {
  // Creates a block and renames it at once. The name "Block" is free again after that, so the next
  // call can find its own new block by it.
  const auto block = [](const std::string& name, const char* place, const char* height) {
    return R"(<drag_create_geometry geometry_type="cuboid" direction="positive_z">
      <source_geometry name="Root Assembly"/><position x="0.2" y="0.2" z=")" +
           std::string(place) + R"("/><size x="0.5" y="0.5" z=")" + height +
           R"("/></drag_create_geometry><rename_geometry new_name=")" + name +
           R"("><geometry_name name="Block"/></rename_geometry>)";
  };
  // The three stand on each other: the board from 0.1 to 0.13, the chip to 0.135 and the sink to
  // 0.185. The chip is 5 mm thick, less than the smallest cell of 20 mm, so its two faces cannot
  // both have a line.
  gridAfter(R"(<modify_solver_control property_name="minimumSize" group_name="z" new_value="20" unit="mm"/>)" +
            block("Board", "0.1", "0.03") + block("Chip", "0.13", "0.005") + block("Sink", "0.135", "0.05"));
  EXPECT_THAT(losses(), testing::ElementsAre("the grid has no cell of its own for \"Chip\""));
  // With the sink gone, the space above the chip is free. The chip now takes a cell there, one far
  // thicker than itself, so the loss changes from a missing cell to a thicker object.
  gridAfter(R"(<delete_geometry><geometry_name name="Sink"/></delete_geometry>)");
  EXPECT_THAT(losses(), testing::ElementsAre(StartsWith("the grid makes \"Chip\" more than twice as thick, up to ")));
  // With a limit of 1 mm the 5 mm of the chip fit between two lines.
  gridAfter(R"(<modify_solver_control property_name="minimumSize" group_name="z" new_value="1" unit="mm"/>)");
  EXPECT_THAT(losses(), testing::IsEmpty());
}

// What stands in each other has the same cells: half of those of the plate.
TEST_F(GridOfScript, CountsCellsOnce) {
  // Takes place and size as ready attribute text, and renames the block so that the next one can
  // be called "Block" for a moment.
  const auto block = [](const char* name, const char* place, const char* size) {
    return std::string(R"(<drag_create_geometry geometry_type="cuboid" direction="positive_z">
      <source_geometry name="Root Assembly"/><position )") +
           place + "/><size " + size + "/></drag_create_geometry><rename_geometry new_name=\"" + name +
           "\"><geometry_name name=\"Block\"/></rename_geometry>";
  };
  // The plate is 1 mm thick and 0.5 m wide. The package on it is 0.25 m wide, and the chip lies 1
  // mm inside the package on all sides, so with cells of at least 20 mm both take the same ones.
  // Counted once, they leave half of the plate's cells to it. Counted for each, the two halves
  // would add up to the whole plate, which would then seem to have no cell.
  gridAfter(R"(<modify_solver_control property_name="minimumSize" group_name="z" new_value="20" unit="mm"/>
               <modify_solver_control property_name="minimumSize" group_name="x" new_value="20" unit="mm"/>
               <modify_solver_control property_name="minimumSize" group_name="y" new_value="20" unit="mm"/>)" +
            block("Plate", R"(x="0.2" y="0.2" z="0.1")", R"(x="0.5" y="0.5" z="0.001")") +
            block("Package", R"(x="0.2" y="0.2" z="0.101")", R"(x="0.25" y="0.5" z="0.04")") +
            block("Chip", R"(x="0.201" y="0.201" z="0.102")", R"(x="0.248" y="0.498" z="0.038")"));
  EXPECT_THAT(losses(), testing::ElementsAre(StartsWith("the grid makes \"Plate\" more than twice as thick, up to ")));
}

// Where solids share a place, a solver can give it to the last one.
TEST_F(GridOfScript, MayLackTheHeatOfWhatOthersCover) {
  // Creates a block in the given parent and renames it. The parent matters in the last case, where
  // the blocks stand in a component and not directly in the root assembly.
  const auto block = [](const std::string& name, const std::string& box, const std::string& into = "Root Assembly") {
    return "<drag_create_geometry geometry_type='cuboid' direction='positive_z'><source_geometry name='" + into +
           "'/>" + box + "</drag_create_geometry><rename_geometry new_name='" + name +
           "'><geometry_name name='Block'/></rename_geometry>";
  };
  // The small box, from 0.2 to 0.3, lies wholly in the large one, from 0.1 to 0.4. The left and
  // right boxes share the large one at x = 0.25, so either covers half of the small box and both
  // together cover all of it. The heat is attached by the name "Chip" and has to follow the
  // renaming.
  const std::string small = "<position x='0.2' y='0.2' z='0.2'/><size x='0.1' y='0.1' z='0.1'/>",
                    large = "<position x='0.1' y='0.1' z='0.1'/><size x='0.3' y='0.3' z='0.3'/>",
                    left = block("Left", "<position x='0.1' y='0.1' z='0.1'/><size x='0.15' y='0.3' z='0.3'/>"),
                    right = block("Right", "<position x='0.25' y='0.1' z='0.1'/><size x='0.15' y='0.3' z='0.3'/>"),
                    heat =
                        "<modify_geometry_attachment><geometry_name name='Chip'/><attribute_name name='Thermal'/>"
                        "</modify_geometry_attachment>",
                    chip = block("Chip", small) + heat, package = block("Package", large);
  // In `covers` are the solids that the sentence should name, and an empty text stands for no
  // loss. The order of creation decides: a package made before the chip covers nothing, one made
  // after it does. A pasted copy covers its original, half a cover is not told, and blocks in an
  // EDA component are not told either.
  const struct {
    std::string elements, covers;
  } cases[] = {{package + chip, ""},
               {chip + package, "\"Package\""},
               {chip + "<copy_geometry><geometry_name name='Chip'/></copy_geometry><paste_geometry/>", "\"Chip:1\""},
               {chip + left, ""},
               {chip + left + right, "\"Left\", \"Right\""},
               {"<create_geometry geometry_type='eda_component'/>" + block("Chip", small, "Board Component") + heat +
                    block("Package", large, "Board Component"),
                ""}};
  // Made once, before the cases, since all of them attach this attribute to their chip.
  gridAfter(R"(<create_attribute attribute_type="thermal"/><modify_attribute property_name="totalPower" new_value="5">
                 <attribute_name name="Thermal"/></modify_attribute>)");
  // After each case, undo runs until the root assembly has no children. Undoing everything would
  // also remove the thermal attribute, which the next case needs.
  for (const auto& [elements, covers] : cases) {
    SCOPED_TRACE(elements);
    gridAfter(elements);
    const std::string sentence = "heat stands within solids that come after it: \"Chip\" (5 W, in " + covers + ')';
    EXPECT_EQ(losses(), covers.empty() ? std::vector<std::string>() : std::vector{sentence});
    while (!host_.project.geometricModel.getRootAssembly()->hasNoChildren() && commands_.undo()) continue;
  }
}

// What the model has between solids: the air of two slots, one of them in a plate, and that between two plates with a
// source all around.
TEST_F(GridOfScript, ClosesNothingWithoutAWord) {
  const auto create = [](const char* type, const char* parent) {
    return std::string("<create_geometry geometry_type='") + type + "'><source_geometry name='" + parent +
           "'/></create_geometry>";
  };
  const auto change = [](const char* object, const char* setting, const char* value) {
    return std::string("<modify_geometry property_name='") + setting + "' new_value='" + value +
           "'><geometry_name name='" + object + "'/></modify_geometry>";
  };
  // Cuts a slot 0.9 mm wide through the block and renames it, so that "Hole" can name the slot of
  // the next call. The hole must have been created before this runs.
  const auto setSlot = [&](const char* block, const std::string& name) {
    return change(block, "holeDirection", "x0") + change("Hole", "holeWidthZ", "0.0009") +
           change("Hole", "positionZ", "0.03") + "<rename_geometry new_name='" + name +
           "'><geometry_name name='Hole'/></rename_geometry>";
  };
  std::string script = create("source", "Root Assembly") + change("Source", "positionZ", "0.45");
  // The four cuboids are named "Block", "Block:1", "Block:2" and "Block:3", and the script below
  // relies on that numbering.
  for (int i = 0; i < 4; ++i) script += create("cuboid", "Root Assembly");
  // Two blocks collapse to plates at z = 0.5 and 0.5008, with 0.8 mm of air between them. The
  // other two get a slot each, and the last one is collapsed after its slot has been cut.
  gridAfter(script + change("Block", "collapse", "z0LowFace") + change("Block", "positionZ", "0.5") +
            change("Block:1", "collapse", "z0LowFace") + change("Block:1", "positionZ", "0.5008") +
            change("Block:2", "positionX", "0.5") + create("hole", "Block:2") + setSlot("Block:2", "Slot") +
            change("Block:3", "positionX", "0.7") + create("hole", "Block:3") + setSlot("Block:3", "Slot in a plate") +
            change("Block:3", "collapseTo", "lowFace"));
  EXPECT_THAT(losses(), testing::IsEmpty());
  // With a limit of 5 mm, neither the gap of 0.8 mm nor the slots of 0.9 mm can have cells. The
  // slots are objects and are named as such, while the gap is told by the two plates beside it.
  gridAfter("<modify_solver_control property_name='minimumSize' group_name='z' new_value='5' unit='mm'/>");
  EXPECT_THAT(losses(), testing::ElementsAre("the grid has no cell of its own for \"Slot\", \"Slot in a plate\"",
                                             "the grid closes the gap between \"Block\" and \"Block:1\""));
}

// Two chips in a potting, which is all around them, and beside the wall of the domain.
TEST_F(GridOfScript, ClosesNoGapWithinASolidOrBesideAWallWithoutAWord) {
  const auto block = [](const char* name, const char* place, const char* size) {
    return std::string(
               "<drag_create_geometry geometry_type='cuboid' direction='positive_z'><source_geometry "
               "name='Root Assembly'/><position y='0.2' z='0.2' x='") +
           place + "'/><size x='" + size + "' y='0.2' z='0.2'/></drag_create_geometry><rename_geometry new_name='" +
           name + "'><geometry_name name='Block'/></rename_geometry>";
  };
  // Along x the potting starts 1 mm from the wall. The chips stand in it from 0.1 to 0.2 and from
  // 0.2009 to 0.3009, which leaves 0.9 mm between them.
  gridAfter(block("Potting", "0.001", "0.6") + block("Chip", "0.1", "0.1") + block("Next chip", "0.2009", "0.1"));
  EXPECT_THAT(losses(), testing::IsEmpty());
  // Both gaps are below the new limit of 5 mm. They are told in one sentence, and the potting
  // around the chips must not hide the gap between them.
  gridAfter("<modify_solver_control property_name='minimumSize' group_name='x' new_value='5' unit='mm'/>");
  EXPECT_THAT(losses(),
              testing::ElementsAre("the grid closes the gap between \"Potting\" and the walls of the domain, the gap "
                                   "between \"Chip\" and \"Next chip\""));
}

// Here and in the functions below are pieces of script for the tests that follow. Place and size
// are attribute text such as "x='0.3' y='0.4' z='0.5'", in single quotes like the rest of the
// element.
std::string add(const std::string& type, const std::string& place, const std::string& size,
                const std::string& into = "Root Assembly") {
  return "<drag_create_geometry geometry_type='" + type + "' direction='positive_x'><source_geometry name='" + into +
         "'/><position " + place + "/><size " + size + "/></drag_create_geometry>";
}
std::string create(const std::string& type, const std::string& into = "Root Assembly") {
  return "<create_geometry geometry_type='" + type + "'><source_geometry name='" + into + "'/></create_geometry>";
}
std::string change(const std::string& object, const std::string& setting, const std::string& value) {
  return "<modify_geometry property_name='" + setting + "' new_value='" + value + "'><geometry_name name='" + object +
         "'/></modify_geometry>";
}
// Without a side the setting belongs to the constraint itself. With one, the text closes the quote
// of the value and opens that of `group_name`, and the quote after it closes whichever of the two
// came last.
std::string changeConstraint(const std::string& name, const std::string& setting, const std::string& value,
                             const std::string& side = {}) {
  return "<modify_attribute property_name='" + setting + "' new_value='" + value +
         (side.empty() ? "" : "' group_name='" + side) + "'><attribute_name name='" + name + "'/></modify_attribute>";
}
// A number of cells, also in the regions beside an object, which are as wide as `inflation` says.
std::string constrain(const std::string& name, const std::string& cells, const std::string& inflation = {},
                      const std::string& width = {}, const std::string& cellsBeside = {}) {
  std::string script = "<create_attribute attribute_type='grid_constraint' id='" + name + "'/>" +
                       changeConstraint(name, "minimumNumber", cells);
  // Both sides get the same region. An empty `inflation` means that there are none, and the width
  // and the cells beside are then unused.
  for (const char* const side : {"lowSideInflation", "highSideInflation"}) {
    if (inflation.empty()) continue;
    // The word in `inflation` is used twice, as the value that chooses the kind of width and as
    // the name of the setting that takes it. With "percentSize" and "20" the region is 20 percent
    // of the object wide.
    script += changeConstraint(name, "inflation", inflation, side) + changeConstraint(name, inflation, width, side) +
              changeConstraint(name, "minNoMaxSize", "minimumNumber", side) +
              changeConstraint(name, "minimumNumber", cellsBeside, side);
  }
  return script;
}
// Gives the constraint a smallest size of its own, 0.1 mm, so that its cells may be smaller than
// the limit of the system.
std::string refine(const std::string& constraint) {
  return changeConstraint(constraint, "minimumSize", "true") +
         changeConstraint(constraint, "minimumSizeValue", "0.0001");
}
// Sets the same smallest size, in millimetres, for all three directions of the system grid.
std::string limitCells(const std::string& millimetres) {
  std::string script;
  for (const std::string axis : {"x", "y", "z"}) {
    script += "<modify_solver_control property_name='minimumSize' unit='mm' group_name='" + axis + "' new_value='" +
              millimetres + "'/>";
  }
  return script;
}

TEST_F(GridOfScript, HasTheCellsThatWereAskedFor) {
  // Reaches from 0.3 to 0.5 along x, from 0.4 to 0.5 along y and from 0.5 to 0.55 along z.
  const std::string block = add("cuboid", "x='0.3' y='0.4' z='0.5'", "x='0.2' y='0.1' z='0.05'");
  // The regions are 20 percent of the block wide, in 4 cells. Along y that is 0.02 m in steps of
  // 0.005, from 0.38 to 0.4. Across the plate it is 0.01 m in steps of 0.0025, still 20 percent of
  // the 0.05 m that the block had before it collapsed. Turning the block moves the same steps to
  // the other axis.
  const std::string plate = constrain("Beside", "1", "percentSize", "20", "4") + block +
                            change("Block", "collapse", "z0LowFace"),
                    turn =
                        "<rotate_geometry axis='x_axis' direction='clockwise'><geometry_name name='Block'/>"
                        "</rotate_geometry>";
  const struct {
    const char* what;
    // `lines` is a piece of the printed grid. With an axis in front it fixes the direction;
    // without one it may match on any. Where two faces almost meet, the four cells end at the
    // nearer one: (0.499 - 0.3) / 4 = 0.04975. A block 0.1 m wide with cells of 0.02 m at most has
    // exactly 5, and rounding must not add a sixth.
    std::string elements, lines;
  } cases[] = {
      {"beside a compact component that a wall cuts",
       constrain("Beside", "1", "size", "0.1", "5") +
           add("network", "x='0.4' y='0.9' z='0.4'", "x='0.2' y='0.2' z='0.1'") +
           change("Compact Component", "gridDirX", "Beside"),
       "  z 0 0.3 0.32 0.34 0.36 0.38 0.4 "},
      {"beside a plate, along it", plate + change("Block", "gridDirY", "Beside"),
       "  y 0 0.19 0.38 0.385 0.39 0.395 0.4 0.5 0.505 0.51 0.515 0.52 "},
      {"and turned", plate + change("Block", "gridDirY", "Beside") + turn, " 0.43 0.435 0.44 0.445 0.45 0.55 0.555 "},
      {"on a plate", plate + change("Block", "gridDirZ", "Beside"), " 0.49 0.4925 0.495 0.4975 0.5 0.5025 "},
      {"and turned", plate + change("Block", "gridDirZ", "Beside") + turn, " 0.44 0.4425 0.445 0.4475 0.45 0.4525 "},
      {"beside a thin object, when another one has a local grid",
       limitCells("10") + constrain("Beside", "1", "size", "0.002", "5") + refine("Beside") +
           add("cuboid", "x='0.2' y='0.2' z='0.2'", "x='0.2' y='0.2' z='0.0005'") +
           change("Block", "gridDirZ", "Beside") + add("cuboid", "x='0.7' y='0.7' z='0.7'", "x='0.1' y='0.1' z='0.1'") +
           "<inflate_grid><geometry_name name='Block:1'/></inflate_grid><localize_grid_geometry><geometry_name "
           "name='Block:1'/></localize_grid_geometry>",
       " 0.2 0.2005 0.2009 0.2013 0.2017 0.2021 0.2025 "},
      {"beside a face that almost meets that of another one",
       limitCells("5") + constrain("Four", "4") + constrain("Fine", "1") + refine("Fine") + block +
           change("Block", "gridDirX", "Four") + add("cuboid", "x='0.499' y='0.7' z='0.7'", "x='0.2' y='0.2' z='0.2'") +
           change("Block:1", "gridDirX", "Fine"),
       "  x 0 0.3 0.34975 0.3995 0.44925 0.499 0.5 0.699 1 m"},
      {"in a sheet with a hole, which is thinner than a cell",
       limitCells("10") + constrain("Five", "5") +
           add("cuboid", "x='0.2' y='0.2' z='0.2'", "x='0.5' y='0.5' z='0.001'") + create("hole", "Block") +
           change("Block", "gridDirX", "Five"),
       "  x 0 0.2 0.3 0.4 0.5 0.6 0.7 1 m"},
      {"of a largest size, wherever their lines are rounded",
       constrain("Size", "1") + changeConstraint("Size", "minNoMaxSize", "maximumSize") +
           changeConstraint("Size", "maximumSize", "0.02") +
           add("cuboid", "x='0.77' y='0.2' z='0.2'", "x='0.1' y='0.1' z='0.1'") + change("Block", "gridDirX", "Size"),
       "  x 0 0.77 0.79 0.81 0.83 0.85 0.87 1 m"},
  };
  // Undoes everything after each case, the constraints included, so that the next one starts from
  // an empty model and may use the names "Beside" and "Block" again.
  for (const auto& [what, elements, lines] : cases) {
    SCOPED_TRACE(what);
    EXPECT_THAT(gridAfter(elements), HasSubstr(lines));
    while (commands_.undo()) continue;
  }
}

TEST_F(GridOfScript, LosesNothingWithoutAWordAndTellsOnlyWhatIsSo) {
  // The walls are 2 mm thick, and the enclosure reaches from 0.1 to 0.3. Its inner faces along x
  // are therefore at 0.102 and 0.298. The limit of 5 mm is larger than any gap that the cases
  // leave beside them.
  const std::string thinEnclosure =
      limitCells("5") + add("enclosure", "x='0.1' y='0.1' z='0.1'", "x='0.2' y='0.2' z='0.2'") +
      change("Enclosure", "modelingLevel", "thin") + change("Enclosure", "wallThickness", "0.002");
  // A body 0.05 m wide that starts at `x`. At 0.102 it touches the inner face and there is no gap;
  // at 0.103 there is 1 mm of air. At 0.248 it ends at 0.298, on the far wall, so of the two
  // bodies in that case just the one at 0.303 has a gap, to the wall that ends at 0.302.
  const auto inIt = [](const std::string& x) {
    return add("cuboid", "x='" + x + "' y='0.15' z='0.15'", "x='0.05' y='0.05' z='0.05'");
  };
  // The whole sentence, shared by two cases. An object that the domain cuts must not be reported
  // for too few cells as well, since part of those asked for lie outside.
  const char* const cut = "\"Block\" is cut by the solution domain: the grid ends there";
  // An empty list means that the model must pass without a sentence. In the last case a region of
  // 0.01 m should have 10 cells, 0.001 m each; that is below the limit of 0.005 m, so it keeps one
  // cell of 0.01 m, and the sentence gives all three numbers.
  const struct {
    const char* what;
    std::string elements;
    std::vector<std::string> losses;
  } cases[] = {
      {"a new fan", "<create_geometry geometry_type='fan'/>", {}},
      {"a body on the inner face of a thin wall", thinEnclosure + inIt("0.102"), {}},
      {"a body beside that face",
       thinEnclosure + inIt("0.103"),
       {"the grid closes the gap between \"Wall (Low X)\" and \"Block\""}},
      {"and beside the wall of another enclosure, in its plane",
       thinEnclosure + add("enclosure", "x='0.3' y='0.1' z='0.1'", "x='0.2' y='0.2' z='0.2'") +
           change("Enclosure:1", "modelingLevel", "thin") + change("Enclosure:1", "wallThickness", "0.002") +
           inIt("0.248") + inIt("0.303"),
       {"the grid closes the gap between \"Wall (Low X)\" and \"Block:1\""}},
      {"regions beside an assembly, and beside what it holds",
       create("assembly") + add("cuboid", "x='0.3' y='0.3' z='0.3'", "x='0.2' y='0.2' z='0.2'", "Assembly") +
           constrain("Around", "4", "size", "0.02", "4") + change("Assembly", "gridDirX", "Around") +
           constrain("Beside", "1", "size", "0.02", "1") + change("Block", "gridDirX", "Beside"),
       {}},
      {"half a model with a number of cells",
       constrain("Ten", "10") + add("cuboid", "x='0.8' y='0.2' z='0.2'", "x='0.4' y='0.2' z='0.2'") +
           change("Block", "gridDirX", "Ten"),
       {cut}},
      {"a plate on a wall, partly outside",
       add("cuboid", "x='0.9' y='0.2' z='0'", "x='0.2' y='0.2' z='0.01'") + change("Block", "collapse", "z0LowFace"),
       {cut}},
      {"what takes no room, and a region beside it",
       constrain("Ten", "1", "size", "0.01", "10") + "<create_geometry geometry_type='cooling_unit'/>" +
           change("Cooling Unit", "gridDirX", "Ten"),
       {}},
      {"a region with too few cells",
       limitCells("5") + constrain("Ten", "1", "size", "0.01", "10") +
           add("cuboid", "x='0.2' y='0.2' z='0.2'", "x='0.2' y='0.2' z='0.2'") + change("Block", "gridDirX", "Ten"),
       {"the grid has larger cells than asked for in \"Block\", up to 0.01 m in place of 0.001 m: its smallest size "
        "there is 0.005 m"}},
  };
  // The lists are compared whole, so a sentence too many fails as well as a missing one. Undoing
  // all commands gives the next case an empty model.
  for (const auto& [what, elements, expected] : cases) {
    SCOPED_TRACE(what);
    gridAfter(elements);
    EXPECT_EQ(losses(), expected);
    while (commands_.undo()) continue;
  }
}

// It is made of prisms, whose boxes are larger than they are. A potting of this form is around what stands in it.
TEST_F(GridOfScript, ClosesNoGapThatOnlyTheBoxesOfPrismsLeave) {
  std::string domain;
  for (const char* const size : {"sizeX", "sizeY", "sizeZ"}) domain += change("System", size, "0.5");
  // The limits come from the coarse preset in a domain of 0.5 m. The fan must pass without a gap
  // being told between its pieces.
  gridAfter(domain + add("fan", "x='0.1' y='0.1' z='0.1'", "x='0.025' y='0.06' z='0.06'") +
            "<modify_solver_control property_name='presetGridConstraints' new_value='coarse'/>");
  EXPECT_THAT(losses(), testing::IsEmpty());
  // The two blocks stand in the prism with 0.1 mm between them: the first ends at 0.22 + 0.05 =
  // 0.27 and the second starts at 0.2701. That gap is real and has to be told, while the prism
  // around them must not add one.
  gridAfter(add("prism", "x='0.2' y='0.2' z='0.2'", "x='0.2' y='0.2' z='0.2'") +
            add("cuboid", "x='0.22' y='0.22' z='0.22'", "x='0.05' y='0.05' z='0.05'") +
            add("cuboid", "x='0.2701' y='0.22' z='0.22'", "x='0.05' y='0.05' z='0.05'"));
  EXPECT_THAT(losses(), testing::ElementsAre("the grid closes the gap between \"Block\" and \"Block:1\""));
}

// What is cut out of the model takes cells as a block does.
TEST_F(GridOfScript, ClosesNoGapBesideACutOutWithoutAWord) {
  // The block starts at 0.1009, which is 0.9 mm above the cutout of 0.1 m and less than the
  // smallest cell of 5 mm.
  gridAfter(R"(<create_geometry geometry_type="cutout"><source_geometry name="Root Assembly"/></create_geometry>
    <create_geometry geometry_type="cuboid"><source_geometry name="Root Assembly"/></create_geometry>
    <modify_geometry property_name="sizeZ" new_value="0.1"><geometry_name name="Cutout"/></modify_geometry>
    <modify_geometry property_name="positionZ" new_value="0.1009"><geometry_name name="Block"/></modify_geometry>
    <modify_solver_control property_name="minimumSize" group_name="z" new_value="5" unit="mm"/>)");
  EXPECT_THAT(losses(), testing::ElementsAre(HasSubstr("the gap between")));
}

TEST_F(GridOfScript, CountsTheGapsOfAPart) {
  // A count of 18 leaves out the two outer fins, so there are 20 fins and 19 gaps. The fins take
  // 20 x 5 = 100 mm of the 115 mm, and the rest gives each gap about 0.79 mm, below the limit of 2
  // mm.
  gridAfter(R"(<drag_create_geometry geometry_type="heat_sink" direction="positive_z">
        <source_geometry name="Root Assembly"/><position x="0.2" y="0.2" z="0.2"/><size x="0.1" y="0.115" z="0.05"/>
      </drag_create_geometry>
      <modify_geometry property_name="finCount" new_value="18"><geometry_name name="Heat Sink"/></modify_geometry>
      <modify_geometry property_name="finThickness" new_value="5" unit="mm"><geometry_name name="Heat Sink"/>
      </modify_geometry>
      <modify_solver_control property_name="minimumSize" group_name="y" new_value="2" unit="mm"/>)");
  EXPECT_THAT(losses(), testing::ElementsAre("the grid closes 19 gaps in \"Heat Sink\""));
}

// A part tells what most of its pieces are: here two of 20 fins have no cell.
TEST_F(GridOfScript, MakesThinFinsThick) {
  gridAfter(R"(<drag_create_geometry geometry_type="heat_sink" direction="positive_z">
        <source_geometry name="Root Assembly"/><position x="0.2" y="0.2" z="0.2"/><size x="0.1" y="0.1" z="0.05"/>
      </drag_create_geometry>
      <modify_geometry property_name="finCount" new_value="18"><geometry_name name="Heat Sink"/></modify_geometry>
      <modify_geometry property_name="finThickness" new_value="0.4" unit="mm">
        <geometry_name name="Heat Sink"/></modify_geometry>)");
  EXPECT_THAT(losses(), testing::IsEmpty());
  // The 20 fins stand (0.1 - 0.0004) / 19 = 0.00524 m apart. That is more than the limit of 4 mm,
  // so there can be about one cell for each fin and the air beside it, and a fin of 0.4 mm grows
  // to the whole distance.
  gridAfter("<modify_solver_control property_name='minimumSize' group_name='y' new_value='4' unit='mm'/>");
  EXPECT_THAT(losses(), testing::ElementsAre(StartsWith("the grid makes 18 pieces of \"Heat Sink\" more than twice as "
                                                        "thick, up to 0.00524")));
}

TEST_F(GridOfScript, LacksWhatIsImpossible) {
  // Hides the function of the same name above and writes double quotes. The call for the layer
  // thickness depends on that: its setting contains a double quote that ends the name and adds a
  // `group_name` to the element.
  const auto change = [](const std::string& object, const std::string& setting, const std::string& value) {
    return "<modify_geometry property_name=\"" + setting + "\" new_value=\"" + value + "\"><geometry_name name=\"" +
           object + "\"/></modify_geometry>";
  };
  // The hole starts at 0.5, while its block ends at 0.1. The board has a single conducting layer
  // that is thicker than the board, so it cannot be built.
  gridAfter(R"(<create_geometry geometry_type="cuboid"/>
               <create_geometry geometry_type="hole"><source_geometry name="Block"/></create_geometry>
               <create_geometry geometry_type="pcb"><source_geometry name="Root Assembly"/></create_geometry>
               <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>)" +
            change("Hole", "positionX", "0.5") + change("Component", "power", "8") +
            change("PCB", "modelingLevel", "conducting") + change("PCB", "materialComposition", "layerDefinition") +
            change("PCB", "numberOfConductingLayers", "1") + change("PCB", "layerThickness\" group_name=\"1", "3"));
  EXPECT_THAT(findImpossible(host_.project), testing::ElementsAre("\"Hole\" lies outside its block, and opens nothing",
                                                                  "\"PCB\" cannot be built, and is not in the grid"));
  // The same two problems have to appear in the printed tree, at the objects that have them.
  std::ostringstream text;
  printTree(text, host_.project);
  printDomain(text, host_.project);
  EXPECT_THAT(text.str(), HasSubstr("  opens nothing, since it lies outside Block\n"));
  EXPECT_THAT(text.str(),
              HasSubstr("  cannot be built: the conductor of its layers takes more room than the board has\n"));
  // The component has 8 W but stands on the board that cannot be built, so its power does not
  // count in the total.
  EXPECT_THAT(text.str(), HasSubstr("\nTotal power  0 W\n"));
}

// They are projects, and open as such.
TEST(SnapshotsOfARun, ShowItsStages) {
  // Declared first and so destroyed last, after the runner and the environment variable.
  const TemporaryDirectory directory;
  // The runner gets bare file names below, and the snapshot is looked for under one too, so all of
  // them must resolve to this directory. The current path belongs to the whole process.
  std::filesystem::current_path(directory.path);
  // Makes the first run write its snapshots, and holds until the end of the test.
  const EnvironmentVariable on("PROJECT_DEBUG_PDML", "1");
  writeTextFile(directory.path / "model.xml", R"(<script>
      <create_geometry geometry_type="cuboid"/>
      <modify_geometry property_name="positionX" new_value="0.2"><geometry_name name="Block"/></modify_geometry>
      <inflate_grid><geometry_name name="Block"/></inflate_grid>
      <localize_grid_geometry><geometry_name name="Block"/></localize_grid_geometry></script>)");
  // Both outputs of the runner go into one text, so a failing run shows all that it said.
  std::ostringstream text;
  ScriptRunner runner(text, text);
  // The snapshot read below is that of the grid calculation, so the first run has to show a grid.
  runner.showsGrid = true;
  EXPECT_EQ(runner.run("model.xml"), ScriptRunner::everythingDone) << text.str();
  // Drops the output of the first run, so that the expectation at the end sees just what the
  // snapshot prints.
  text.str("");
  runner.showsGrid = false;
  EXPECT_EQ(runner.run("calculateGrid_0.pdml"), ScriptRunner::everythingDone);
  // The region around the block, which is 0.1 m wide and starts at x = 0.2. Along x it grows by
  // 0.005 m on both sides, to 0.11 m from 0.195. Along y and z the block stands at the wall and
  // grows on one side, to 0.105 m. A dot in the pattern matches any one character.
  EXPECT_THAT(text.str(), testing::ContainsRegex("      Block.1 +cuboid +0.11 x 0.105 x 0.105 m at .0.195, 0, 0."));
}

}  // namespace
