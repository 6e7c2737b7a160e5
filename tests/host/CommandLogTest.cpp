// The log of a session, run on a new project, makes the same model, whatever its script called things, wherever its
// files lie, and also where a command was done in part.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "EveryObject.h"
#include "StoredProjects.h"
#include "commands/CurveModifyCommand.h"
#include "commands/ModifySettingCommand.h"
#include "commands/RenameGeometryCommand.h"
#include "datasets/TransientAttributeDataSet.h"
#include "host/stored/ProjectText.h"
#include "support/CommittedMessages.h"
#include "zyncoreinterface/InterfaceTypes.h"
#include "zynscript/NodePath.h"

namespace {

using testing::HasSubstr;

// Runs scripts in a logged program, replays the log in a new one, and requires the same printed
// state and the same stored project. Most tests end in expectTheSameAgain, which can be called
// repeatedly on a growing log because it starts from a new program each time. They cover renamed
// things, commands that fail halfway, random geometry, settings and nodes that share a name, and
// edits of curves. The last test works on real files instead and replays a log from another
// folder.
constexpr std::string_view block = R"(<create_geometry geometry_type="cuboid"/>)";

// All that would be stored, with the serials numbered in their order, since each session has others.
std::string storedModelOf(Program& program) {
  const std::string text = zynscript::writeXML(writeProject({}, program.project()));
  std::string stored;
  std::map<std::string, std::size_t> serials;
  for (std::size_t i = 0; i < text.size();) {
    // Finds the end of a run of hexadecimal digits. At the end of the text the search gives npos,
    // which is cut to the size.
    const std::size_t end = std::min(text.find_first_not_of("0123456789abcdef", i), text.size());
    // Only a run of exactly the length of a serial counts as one. Serials A, B, A become #0, #1,
    // #0: the size is taken before the insertion, and a known serial keeps its number. References
    // between stored things are therefore still compared.
    if (end - i == ZYNSerial::textLength) {
      stored += '#' + std::to_string(serials.try_emplace(text.substr(i, end - i), serials.size()).first->second);
    } else {
      // A run of another length is copied as it is. If there is no digit at this place the run is
      // empty, and the one character is copied instead.
      stored.append(text, i, std::max<std::size_t>(end - i, 1));
    }
    // Goes on by at least one character, or the loop would stay at the first one that is no digit.
    i = std::max(end, i + 1);
  }
  return stored;
}

void expectTheSameAgain(LoggedProgram& program) {
  LoggedProgram again;
  // An empty text means that the whole log ran without an error.
  EXPECT_EQ(again.run(program.log), "") << program.log;
  EXPECT_EQ(again.state(), program.state()) << program.log;
  EXPECT_EQ(storedModelOf(again), storedModelOf(program)) << program.log;
}

TEST(CommandLog, NamesAttributesAsTheyAreCalled) {
  LoggedProgram program;
  // The script gives the second material the id Material and uses that word afterwards, so the log
  // has to name the attribute that was really meant.
  ASSERT_EQ(program.run(std::string(block) + R"(<create_attribute attribute_type="material"/>
      <create_attribute attribute_type="material" id="Material"/>
      <modify_attribute property_name="density" new_value="3"><attribute_name name="Material"/></modify_attribute>
      <modify_geometry property_name="materialAttachment" new_value="Material"><geometry_name name="Block"/>
      </modify_geometry>
      <rename_attribute new_name="Mine"><attribute_name name="Material"/></rename_attribute>)"),
            "");
  // Attachment and rename met the same attribute, or Mine would not be in use.
  EXPECT_THAT(program.state(), HasSubstr("Mine  used once"));
  expectTheSameAgain(program);
}

TEST(CommandLog, HasWhatWasDoneOfACommandThatFailed) {
  LoggedProgram program;
  ASSERT_EQ(program.run(std::string(block) + R"(<create_attribute attribute_type="thermal"/>
      <create_attribute attribute_type="fluid"/>)"),
            "");
  const std::string before = program.state();
  constexpr std::string_view attach = R"(<modify_geometry_attachment><geometry_name name="Block"/>
      <attribute_name name="Thermal"/><attribute_name type="fluid" name="Fluid"/></modify_geometry_attachment>)";
  // The command reports an error, yet the thermal attribute is attached. The log has to repeat
  // that part and no more.
  EXPECT_NE(program.run(attach), "");
  EXPECT_THAT(program.state(), HasSubstr("Thermal  used once"));
  expectTheSameAgain(program);
  // The undo must take back the part that was done, and the log with the undo in it must lead to
  // the same state again.
  EXPECT_TRUE(program.commands.undo());
  EXPECT_EQ(program.state(), before);
  expectTheSameAgain(program);

  // The first property does not exist, so the run reports an error. Whatever the command did all
  // the same has to come out of the log too.
  EXPECT_NE(program.run(R"(<modify_units><new_value property_name="made up" new_value="x"/>
      <new_value property_name="unitLength" new_value="mm"/></modify_units>)"),
            "");
  expectTheSameAgain(program);

  // The patch comes without a step size, first ending at 200 and then, under the same name, at
  // 100. Whether the program accepts it is not asked, only that the log does the same.
  for (const std::string end : {"200", "100"}) {
    program.run(
        "<modify_transient_solution><overall solution_enabled='true' total_end_time='200'/>"
        "<time_patch time_patch_name='Without a size' time_patch_start_time='0' time_patch_end_time='" +
        end +
        "' time_patch_steps_type='maximumSize' time_patch_steps_number='5' time_patch_step_dist_type='uniform'"
        " time_patch_step_dist_index='1'/></modify_transient_solution>");
  }
  expectTheSameAgain(program);
}

// Geometry of any types in one another, and what turns, resizes, moves and lines up any of it. Some refuse what a
// command asks of several, some stand in others, and some are what the others are lined up with.
class AnyShapes : public LoggedProgram {
 public:
  explicit AnyShapes(unsigned seed) : random_(seed) {
    for (int turn = 0; turn < 2; ++turn) {  // what contains a type may come after it
      for (const GeometryType& type : geometryTypes()) {
        // Types without a name in the interface or made from a file cannot be created by a plain
        // command. Each of the others has an even chance in each turn.
        const bool isMade = type.interfaceType != zyncoreinterface::noInterfaceType && !type.makeFromFile;
        if (isMade && any(2) == 0) make(type);
      }
    }
  }

  void change() {
    const std::string axis = anyOf({"x_axis", "y_axis", "z_axis"}), translation = "<translation" + anyOf(moves) + "/>";
    // The whole list is built on each call, so random numbers are drawn for all entries though one
    // is used.
    const std::pair<std::string, std::string> commands[] = {
        {"rotate_geometry", " axis='" + axis + "' direction='" + anyOf({"clockwise", "counterclockwise"}) + "'>"},
        {"align_geometry", " direction1='" + axis + "' direction2='" + anyOf({"x_axis", "z_axis"}) + "' destination='" +
                               anyOf({"minimum", "maximum", "centre"}) + "'>" + nameOf("source_geometry")},
        {"move_geometry_node", ">" + nameOf("new_parent")},
        {"resize_by_delta_geometry", "><size_delta" + anyOf(moves) + "/>" + translation},
        {"graphical_modify_geometry",
         "><scale" + anyOf({" x='1' y='1' z='1'", " x='0.7' y='2' z='0'"}) + "/>" + translation},
        {"inflate_grid", ">"},
        {"undo", ""},
        {"redo", ""}};
    const auto& [name, content] = commands[any(std::size(commands))];
    // Undo and redo take no geometry and are closed at once. What a run returns is ignored here,
    // since a refused command is part of the session as well.
    if (content.empty()) return static_cast<void>(run('<' + name + "/>"));
    std::string element = '<' + name + content;
    // One to four names, and the same object may be drawn more than once.
    for (std::size_t i = any(4) + 1; i > 0; --i) element += nameOf("geometry_name");
    run(element + "</" + name + '>');
  }

 private:
  using Texts = std::vector<std::string>;
  inline static const Texts moves{" x='0.2' y='0' z='-0.1'", " x='0' y='0.05' z='0'", " x='-0.3' y='0.1' z='0.7'"};

  // The count must not be zero. That is why make leaves when no place is found.
  std::size_t any(std::size_t count) { return random_() % count; }
  std::string anyOf(const Texts& texts) { return texts[any(texts.size())]; }
  std::string nameOf(std::string_view element, const PRJTransfObj& object) {
    for (auto* const node : host.open().getGuiGeometryNodeInterfaceManager().findByName(object.getName())) {
      // Names need not be unique, so the node is found by its object and written as a path. An
      // object without a node gives an empty text.
      if (node->asGeometry()->getPrjTransfObj() == &object) return zynscript::NodePath(node).asText(element, "node");
    }
    return "";
  }
  std::string nameOf(std::string_view element) {
    const std::vector<PRJTransfObj*> objects = objectsOf(project());
    return nameOf(element, *objects[any(objects.size())]);
  }
  void make(const GeometryType& type) {
    std::vector<PRJTransfObj*> places = objectsOf(project());
    // Keeps only composites that take this type, so that the command is not refused for its place.
    std::erase_if(places,
                  [&](PRJTransfObj* place) { return !place->asComposite() || !place->canContainType(type.typeCode); });
    if (places.empty()) return;
    run("<create_geometry geometry_type='" +
        std::string(zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(type.interfaceType)) + "'>" +
        nameOf("source_geometry", *places[any(places.size())]) + "</create_geometry>");
  }

  std::mt19937 random_;
};

TEST(CommandLog, RepeatsHowGeometryWasMovedAndResized) {
  const CommittedMessages silent;
  // Sessions use ten seeds in a row from a multiple of 1000: 0 to 9 for flag 0, 7000 to 7009 for
  // flag 7, so different flags do not share sessions.
  const auto first = 1000 * static_cast<unsigned>(GTEST_FLAG_GET(random_seed));  // --gtest_random_seed=7 tries others
  // Stops after the first session that fails. The trace below gives its seed.
  for (unsigned session = 0; session < 10 && !HasFailure(); ++session) {
    SCOPED_TRACE(first + session);
    AnyShapes program(first + session);
    for (int step = 0; step < 30; ++step) program.change();
    expectTheSameAgain(program);
  }
}

TEST(CommandLog, TellsSettingsOfOneNameApart) {
  LoggedProgram program;
  // With this variable chosen the pages have two settings named velocityUnit, so the name alone
  // does not tell which is meant.
  ASSERT_EQ(program.run(R"(<modify_solver_control property_name="variable" new_value="xVelocity"/>)"), "");
  auto& pages = dynamic_cast<SolverPages&>(*program.host.getGuiSolutionControlInterfaceManager().getDataSet());
  std::vector<zyndata::Property*> all, units;
  pages.getProperties(all);
  std::ranges::copy_if(all, std::back_inserter(units),
                       [](const auto* setting) { return setting->key.name == "velocityUnit"; });
  ASSERT_EQ(units.size(), 2u);
  ASSERT_TRUE(units[1]->setValueFromString("ft/s"));
  // The command gets the setting itself and has to work out for the log which of the two it is.
  program.commands.registerCommand(std::make_unique<zyncmd::ModifySolverControlPropertyCommand>(*units[1]));
  std::string first, second;
  program.host.getGuiSolutionControlInterfaceManager().getDataSet();
  units[0]->getValueString(first), units[1]->getValueString(second);
  // Only the second has changed. A lookup by name alone could have set the first.
  EXPECT_EQ(first + ' ' + second, "m/s ft/s");
  // Counted from zero, so the second setting of the name has count 1.
  EXPECT_THAT(program.log, HasSubstr("property_count=\"1\""));
  expectTheSameAgain(program);
}

TEST(CommandLog, TellsTheDomainFromARootOfItsName) {
  LoggedProgram program;
  // The root now has the name that the domain also answers to, so a log that gave only the name
  // could rename the wrong node.
  ASSERT_EQ(
      program.run(R"(<rename_geometry new_name="System"><geometry_name name="Root Assembly"/></rename_geometry>)"), "");
  // The domain is taken by its place among the root nodes, as its name no longer singles it out.
  auto& domain = *program.host.getGuiGeometryNodeInterfaceManager().getRootNodes()[1]->asGeometry();
  program.commands.registerCommand(std::make_unique<zyncmd::RenameGeometryCommand>("Room", domain));
  EXPECT_THAT(program.state(), HasSubstr("Room  1 x 1 x 1 m"));
  expectTheSameAgain(program);
}

// Each edit finds what those above it have left.
TEST(CommandLog, LeavesTheCurvesThatAnEditDoesNotGive) {
  LoggedProgram program;
  // The fan needs a non-linear flow and the attribute an active temperature before their charts
  // are edited.
  ASSERT_EQ(program.run(R"(<create_geometry geometry_type="fan"/><create_attribute attribute_type="transient"/>
      <modify_geometry property_name="flowSpecification" new_value="nonLinearFan"><geometry_name name="Fan"/>
      </modify_geometry>
      <modify_attribute property_name="activateTemperature" new_value="true"><attribute_name name="Transient"/>
      </modify_attribute>)"),
            "");
  const auto edit = [](const std::string& content) {
    return "<curve_modify_attribute property_name='transientTemperatureChart'>" + content +
           "<attribute_name name='Transient'/></curve_modify_attribute>";
  };
  const auto editFan = [](const std::string& content) {
    return "<curve_modify_geometry property_name='fanChart'>" + content +
           "<geometry_name name='Fan'/></curve_modify_geometry>";
  };
  const auto named = [](const std::string& name, const std::string& points) {
    return "<specified_curve curve_name='" + name + "'>" + points + "</specified_curve>";
  };
  // The text for hysteresis ends at the equals sign, and each edit adds the quoted value and the
  // end of the element.
  const std::string points = "<curve_point x='0' y='5'/><curve_point x='2' y='0'/>",
                    others = "<curve_point x='0' y='6'/><curve_point x='3' y='0'/>",
                    hysteresis = "<new_value property_name='enableHysteresis' new_value=";
  // Turning hysteresis on gives the decreasing curve the points of the increasing one. Later edits
  // change one curve and leave the other, even when one is emptied. Points without a curve name go
  // to the increasing curve. With hysteresis off only that one is printed, and an edit without
  // points empties the chart, so it disappears from the state.
  const struct {
    std::string element;
    const char* printed;
  } edits[] = {{edit(named("increasingCurve", points) + hysteresis + "'true'/>"),
                "Chart (0, 5) (2, 0) decreasingCurve (0, 5) (2, 0) in"},
               {edit(named("decreasingCurve", others)), "Chart (0, 5) (2, 0) decreasingCurve (0, 6) (3, 0) in"},
               {edit(named("increasingCurve", "")), "Chart decreasingCurve (0, 6) (3, 0) in"},
               {edit(points), "Chart (0, 5) (2, 0) decreasingCurve (0, 6) (3, 0) in"},
               {edit(hysteresis + "'false'/>"), "Chart (0, 5) (2, 0) in"},
               {edit(""), "Transient  not used  activateTemperature"},
               {edit(others), "Chart (0, 6) (3, 0) in"},
               {editFan(points), "fanChart (0, 5) (2, 0) in"},
               {editFan(named("specifiedCurve", others)), "fanChart (0, 6) (3, 0) in"}};
  for (const auto& [element, printed] : edits) {
    const std::string before = program.state();
    EXPECT_EQ(program.run(element), "") << element;
    const std::string after = program.state();
    EXPECT_THAT(after, HasSubstr(printed)) << element;
    // Undo must bring back the printed state from before this edit and redo the one after it. Both
    // are then in the log that is replayed.
    EXPECT_TRUE(program.commands.undo());
    EXPECT_EQ(program.state(), before) << element;
    EXPECT_TRUE(program.commands.redo());
    EXPECT_EQ(program.state(), after) << element;
    expectTheSameAgain(program);
  }
  // Unlike the transient chart, that of the fan refuses to be left without points, and it also
  // refuses a curve of this name.
  EXPECT_NE(program.run(editFan("")), "");
  EXPECT_NE(program.run(editFan(named("modifiedCurve", points))), "");

  auto& attributes = program.host.open().getGuiAttributeInterfaceManager();
  attributes.select(attributes.findByName("Transient"));
  auto& shown = *attributes.getSelectionDependantStatePtr()->getDataSet();
  auto& chart = dynamic_cast<zyndata::TransientAttributeDataSet&>(shown).temperature.chart.getChart();
  // Empties the curve in the shown data set, as the edit without content did by script, and must
  // lead to the same printed state.
  EXPECT_TRUE(chart.getIncreasingCurve()->replacePoints({}));
  program.commands.registerCommand(std::make_unique<zyncmd::CurveModifyAttributeCommand>(chart));
  EXPECT_THAT(program.state(), HasSubstr("Transient  not used  activateTemperature"));
  expectTheSameAgain(program);
}

// As the program of a user in another country has them.
TEST(CommandLog, FindsFilesInFoldersOfAnyName) {
  const UserDirectory user;
  // The space, the Chinese character and the Cyrillic letters would not survive a path that is
  // handled as plain ASCII.
  const auto folder = user.directory.path / "\u677F \u041F\u043B\u0430\u0442\u0430";
  std::ostringstream out, errors;
  const auto run = [&](const char* script, const char* log) {
    return ScriptRunner(out, errors).run(folder / script, folder / log);
  };
  // The common end of two attributes: put after export and import it completes the name of each.
  constexpr std::string_view type = R"(_type="V2021.1 PDML">)";
  // All files and folders are given without a path, so they have to be found and made beside the
  // script.
  writeTextFile(folder / "script.xml", R"(<script><create_geometry geometry_type="cuboid"/>
      <assembly_export filename="part.xml" export)" +
                                           std::string(type) + R"(<geometry_name name="Block"/></assembly_export>
      <assembly_import filename="part.xml" import)" +
                                           std::string(type) +
                                           R"(<geometry_name name="Root Assembly"/></assembly_import>
      <project_save_as project_name="A" solution_directory="results"/>
      <change_solution_directory directory_path="moved"/></script>)");
  EXPECT_EQ(run("script.xml", "log.xml"), 0) << errors.str();
  EXPECT_TRUE(std::filesystem::exists(folder / "moved"));
  // Removed so that its return can only come from the second run.
  std::filesystem::remove_all(folder / "moved");
  std::filesystem::create_directory(folder / "elsewhere");
  // The log is run from another folder than the one it was written in. The folder has to appear at
  // its old place again and not beside the moved log.
  std::filesystem::rename(folder / "log.xml", folder / "elsewhere" / "log.xml");
  EXPECT_EQ(run("elsewhere/log.xml", "log.xml"), 0) << errors.str();
  EXPECT_TRUE(std::filesystem::exists(folder / "moved"));
}

}  // namespace
