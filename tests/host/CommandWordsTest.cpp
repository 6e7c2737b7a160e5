// What scripts say with a word of a list: a wrong one never stands for a right one.
#include <gmock/gmock.h>

#include <set>

#include "PlainCommands.h"
#include "StoredProjects.h"
#include "host/stored/ProjectText.h"

namespace {

using testing::HasSubstr;
using zynscript::Outcome;
using zynscript::XMLNode;

// Beside the plain commands one element for each that takes such words, which have a "?" before them. Some stand in the
// elements of many commands alike, such as the type of an attribute that is named.
constexpr const char* elementsWithChoices[] = {
    "<adjust_calibration_parameters qolvis_power='1' qolvis_duration='1' qolvis_temperature_initial='1'"
    " regenerate_time_patches='?true'/>",
    "<assembly_export filename='a' export_type='?V2021.1 PDML'><geometry_name name='Block'/></assembly_export>",
    "<assembly_import filename='a' import_type='?V2021.1 PDML'><geometry_name name='Block'/></assembly_import>",
    "<beta_enable enabled='?true'/>",
    "<create_group group_type='?hot_aisle' group_name='A'/>",
    "<csv_export_attribute filename='a'><attribute_name type='?thermal' name='Heat'/></csv_export_attribute>",
    "<curve_modify_attribute property_name='surfaceExchangeChart' x_unit='?m/s' y_unit='?K/W'>"
    "<attribute_name type='?surface_exchange' name='Fins'/><curve_point x='1' y='1'/></curve_modify_attribute>",
    "<curve_modify_geometry property_name='fanChart' x_unit='?m^3/s' y_unit='?Pa'><geometry_name name='Fan'/>"
    "<curve_point x='0' y='5'/><curve_point x='2' y='0'/></curve_modify_geometry>",
    "<external_command process='?mcad'><a/></external_command>",
    "<flush_attribute attribute_type='?thermal'/>",
    "<import_library filename='a' import_type='?V2021.1 PDML'><library_name><library name='User'/></library_name>"
    "</import_library>",
    "<launch launch_type='?mcad'/>",
    "<modify_attribute property_name='thermalModel' new_value='?fixedTemperature'>"
    "<attribute_name type='?thermal' name='Heat'/></modify_attribute>",
    "<modify_die_discrete_source property_name='sourceDefinitionDiscrete' power_unit='?W' length_unit='?m'>"
    "<geometry_name name='Die'/><discrete_source source_name='A' x_start='0' x_end='0.001' y_start='0' y_end='0.001'"
    " power_value='1'/></modify_die_discrete_source>",
    "<modify_die_total_coverage property_name='sourceDefinitionTotal' power_unit='?W' x0_direction='2'"
    " y0_direction='1'><geometry_name name='Die'/><new_value new_value='1'/><new_value new_value='1'/>"
    "</modify_die_total_coverage>",
    "<modify_geometry property_name='sizeX' new_value='9' unit='?mm'><geometry_name name='Block'/></modify_geometry>",
    "<modify_user_preferences><new_value property_name='BetaEnabled' group_name='Preferences' "
    "new_value='?true'/></modify_user_preferences>",
    "<process_stopped_event process_type='?mcad'/>",
    "<project_export filename='a' export_type='?V2021.1 PDML'/>",
    "<project_import filename='a' import_type='?V2021.1 PDML'/>",
    "<project_save_as project_name='A' save_with_results='?true'/>",
    "<save_to_library><library_name><library name='User'/></library_name><attribute_name type='?thermal' name='Heat'/>"
    "</save_to_library>",
    "<start start_type='?solver'/>",
    "<table_create_row_attribute property_name='a'><attribute_name type='?thermal' name='Heat'/>"
    "</table_create_row_attribute>",
    "<table_delete_row_attribute property_name='a' row='0'><attribute_name type='?thermal' name='Heat'/>"
    "</table_delete_row_attribute>",
    "<table_modify_row_attribute property_name='a' row='0' column='0' new_value='1'>"
    "<attribute_name type='?thermal' name='Heat'/></table_modify_row_attribute>",
    "<table_select_rows_attribute property_name='a' row='0'><attribute_name type='?thermal' name='Heat'/>"
    "</table_select_rows_attribute>"};

// Those that take names, numbers, paths and places alone, or cells that the cases above stand for.
constexpr std::string_view withoutChoices =
    " calculate_auxiliary_variable catalog change_solution_directory copy_library create_category create_library"
    " cut_library delete_library export_library load_from_library modify_library"
    " modify_thermal_netlist_preferences move_library_node paste_library project_delete project_delete_template"
    " project_load project_new project_save project_set_default project_unlock quit refresh_library"
    " table_create_row_geometry table_delete_row_geometry table_delete_row_solver_control"
    " table_modify_row_geometry transfer_to_eda_bridge zoom_in_save_project ";

// The element with its own words, but for the given one of them: that is wrong. Answers that word; none is left: "".
std::string spoil(std::string& element, std::size_t which) {
  // Takes the marks out from left to right, so that each search from the start finds the next one.
  // With type='?thermal' and which 0 the mark goes first, then "thermal" is noted and replaced:
  // the element now holds type='nonsense' and the answer is "thermal". The loop goes on after
  // that, since a mark left behind would be a second wrong word. Where which is beyond the last
  // mark nothing is spoilt, and the element is left as a script would write it.
  std::string spoilt;
  for (std::size_t i = 0, place; (place = element.find("'?")) != std::string::npos; ++i) {
    element.erase(place + 1, 1);
    if (i != which) continue;
    // The mark is already gone here and place is the opening quote, so the word begins at place +
    // 1. For '?Pa' with place 10 the closing quote is found at 13, and 13 - 10 - 1 gives the two
    // letters.
    const std::size_t end = element.find('\'', place + 1);
    spoilt = element.substr(place + 1, end - place - 1);
    element.replace(place + 1, spoilt.size(), "nonsense");
  }
  return spoilt;
}

// Runs an element once for each marked word with that word alone spoilt, and wants three things:
// no success, a reason that tells the right word, and an unchanged project. Afterwards the tried
// names are held against the names the command maker knows, in both directions, so that neither a
// misspelt element nor a forgotten command goes unnoticed.
TEST(EveryCommand, RefusesAWordThatIsNoneOfItsChoices) {
  const UserDirectory user;
  Program program;
  // The names must agree with those in the elements: "Block", "Fan", "Die", "Heat" and "Fins".
  // Were one of them missing, a command could be refused for that name and not for its spoilt
  // word. The fan and "Fins" are also switched to the settings that go with a curve, as two of the
  // elements change curve points.
  ASSERT_EQ(program.run(R"(
      <create_geometry geometry_type="cuboid"/><create_geometry geometry_type="fan"/>
      <modify_geometry property_name="flowSpecification" new_value="nonLinearFan"><geometry_name name="Fan"/>
      </modify_geometry>
      <create_geometry geometry_type="die"/><create_attribute attribute_type="thermal" id="a"/>
      <rename_attribute new_name="Heat"><attribute_name name="a"/></rename_attribute>
      <create_attribute attribute_type="surface_exchange" id="b"/>
      <rename_attribute new_name="Fins"><attribute_name name="b"/></rename_attribute>
      <modify_attribute property_name="heatTransferMethod" new_value="volume"><attribute_name name="b"/>
      </modify_attribute>
      <modify_attribute property_name="volumeCoefficientType" new_value="specifiedProfile"><attribute_name name="b"/>
      </modify_attribute>)"),
            "");
  // The project is compared as the XML it would be stored as, so a half-done change in any stored
  // part shows up, not just one in the object that the command names.
  const auto stored = [&] { return zynscript::writeXML(writeProject({}, program.project())); };
  const std::string before = stored();
  std::set<std::string> known;
  std::vector<std::string> elements(std::begin(elementsWithChoices), std::end(elementsWithChoices));
  for (const char* const plain : plainCommands) {
    // A name is put between quotes that the plain command already has. For '#' the text closes the
    // quote itself and opens a second attribute: name='#' becomes name='Heat' type='?thermal',
    // whose last quote is the one that was there. So plain commands on attributes get a marked
    // word too.
    const auto nameOf = [](char letter) { return letter == '#' ? "Heat' type='?thermal" : "Block"; };
    elements.push_back(fillIn(plain, nameOf, true));
  }
  for (const std::string& whole : elements) {
    std::string element = whole;
    // The name lies between the opening bracket and the first space, slash or closing bracket. For
    // beta_enable the space is at 12, so 11 letters are taken from 1. Elements without a marked
    // word are noted as well, as this comes before the inner loop.
    known.insert(element.substr(1, element.find_first_of(" />") - 1));
    // Begins anew from the whole element each time, because spoil takes out the marks. With three
    // marks, as for a curve of an attribute, there are three runs; the fourth answer is empty and
    // ends the loop before anything is run. The element with right words throughout is therefore
    // not carried out here, and the project can stay as it was for those that follow.
    for (std::size_t which = 0;; ++which, element = whole) {
      const std::string word = spoil(element, which);
      if (word.empty()) break;
      const ScriptRun result(program.commands, element);
      EXPECT_NE(result.last, Outcome::done) << element;
      // The right word has to be in the reason although the script did not contain it at that
      // place. A message that merely repeats "nonsense" is not enough.
      EXPECT_THAT(result.reason, HasSubstr(word)) << element;
      EXPECT_EQ(stored(), before) << element;
    }
  }
  // An element whose name no maker knows would be refused too, but for its name. This finds such a
  // misspelling in the lists.
  const std::vector<std::string> names = zynscript::CommandMaker::getNames();
  for (const std::string& name : known) EXPECT_THAT(names, testing::Contains(name)) << "has its maker no line?";
  // The other direction: a command that is added without being tried above or listed in
  // withoutChoices fails here. The name is looked for with a space on both sides, so
  // project_delete is not taken as found within project_delete_template; for this the list itself
  // begins and ends with a space.
  for (const std::string& name : names) {
    EXPECT_TRUE(known.contains(name) || withoutChoices.find(' ' + name + ' ') != std::string_view::npos)
        << name << " stands in no list: in PlainCommands.h, where undo is tried, or here";
  }
}

// But for those that act on what is selected where their elements have no children.
TEST(EveryCommand, SaysWhichNameItLacks) {
  // Compared with spaces around the name, as in withoutChoices, so it needs the one at its
  // beginning and at its end.
  constexpr std::string_view onSelection =
      " create_geometry copy_geometry cut_geometry paste_geometry inflate_grid deflate_grid ";
  // The children that say what a command acts on. They are taken out together where an element has
  // several, and the reason must then still name geometry_name or attribute_name.
  const std::set<std::string> names{"geometry_name", "source_geometry", "new_parent", "attribute_name"};
  // These four take no word of a list and so are not among the elements with choices, but they do
  // need a geometry. An empty child is enough, since it is removed before the run.
  std::vector<std::string> elements{
      "<table_create_row_geometry property_name='a'><geometry_name/></table_create_row_geometry>",
      "<table_delete_row_geometry property_name='a' row='0'><geometry_name/></table_delete_row_geometry>",
      "<table_modify_row_geometry property_name='a' row='0' column='0' new_value='1'><geometry_name/>"
      "</table_modify_row_geometry>",
      "<transfer_to_eda_bridge><geometry_name/></transfer_to_eda_bridge>"};
  for (const char* const plain : plainCommands) elements.push_back(fillIn(plain, [](char) { return "Block"; }));
  // No mark has the number npos, so spoil just takes the marks out and keeps the right words.
  // Otherwise a command might be refused for a word like "?thermal" before the lack of a name is
  // noticed. It works on the string that emplace_back has just put into the list.
  for (const char* const element : elementsWithChoices) spoil(elements.emplace_back(element), std::string::npos);
  const UserDirectory user;
  Program program;
  ASSERT_EQ(program.run("<create_geometry geometry_type='cuboid'/>"), "");
  const auto stored = [&] { return zynscript::writeXML(writeProject({}, program.project())); };
  const std::string before = stored();
  std::size_t tried = 0;
  for (const std::string& element : elements) {
    const XMLNode whole = zynscript::readXML(element);
    // Built anew with the same name and attributes, but without the naming children. Children that
    // say something else, such as curve points or new values, stay, so that the name is all that
    // is missing.
    XMLNode nameless(whole.getName());
    for (const auto& [name, text, isUTF8] : whole.getAttributes()) nameless.addAttribute(name, text);
    for (const XMLNode& child : whole.getChildren()) {
      if (!names.contains(child.getName())) nameless.addChild(child);
    }
    // Equal numbers mean that nothing was taken out: the command names no object and would be
    // carried out in earnest, as beta_enable would. It is passed over, as are those that fall back
    // on the selection.
    const bool isComplete = nameless.getChildren().size() == whole.getChildren().size();
    if (isComplete || onSelection.find(' ' + whole.getName() + ' ') != std::string_view::npos) continue;
    SCOPED_TRACE(zynscript::writeXML(nameless));
    const ScriptRun result(program.commands, zynscript::writeXML(nameless));
    EXPECT_EQ(result.last, Outcome::incompleteElement);
    EXPECT_THAT(result.reason, testing::ContainsRegex("element \"(geometry|attribute)_name\""));
    EXPECT_EQ(stored(), before);
    ++tried;
  }
  // Most of the work is behind a condition that skips elements. If the lists or the names of
  // children changed so that nearly all were skipped, the loop would pass without having tried
  // much; this bound prevents that.
  EXPECT_GT(tried, 40u);
}

// What a log holds is taken as it always was, also where a window gave no direction.
TEST(EveryCommand, TakesItsDefaultsFromALog) {
  // Begins as failed, so a script in which no command ends is not taken for a success.
  struct : zynscript::CommandObserver {
    void commandEnded(const XMLNode*, Outcome outcome, const std::vector<std::string>&) override { last = outcome; }
    Outcome last = Outcome::failed;
  } replay;
  const UserDirectory user;
  Program program;
  // The direction "invalid_axes" stands for none given: the block is made and there is no reason
  // to tell. Its three sizes differ, so that the turn below shows its axis.
  ASSERT_EQ(program.run(R"(<drag_create_geometry geometry_type="cuboid" direction="invalid_axes">
      <source_geometry name="Root Assembly"/><position x="0" y="0" z="0"/><size x="1" y="2" z="4"/>
      </drag_create_geometry>)"),
            "");
  EXPECT_EQ(program.reason, "");
  // Run with an observer of its own in place of program.run. Neither the "X" nor the empty
  // direction is a usable choice, and still the command has to be done. A quarter turn of 1, 2, 4
  // gives 2, 1, 4 about z, but would give 1, 4, 2 about x.
  program.commands.runScript(zynscript::readXML("<script><rotate_geometry axis='X' direction=''>"
                                                "<geometry_name name='Block'/></rotate_geometry></script>"),
                             {}, replay);
  EXPECT_EQ(replay.last, Outcome::done);
  EXPECT_EQ(program.find("Block")->getGlobalExtentSize(), (Vector3D{2, 1, 4}));  // about z
}

TEST(EveryName, ThatMeansOneOfSeveralIsExplained) {
  const UserDirectory user;
  Program program;
  // Two attributes are called "Heat", and both are in "Q" as well as in "P", since the projects
  // are saved after the renaming. The title of "P" is what a later note must quote. Loading "P" at
  // the end makes it the open project for the first cases.
  ASSERT_EQ(program.run(R"(
      <create_geometry geometry_type="cuboid"/>
      <create_attribute attribute_type="thermal" id="a"/><create_attribute attribute_type="thermal" id="b"/>
      <rename_attribute new_name="Heat"><attribute_name name="a"/></rename_attribute>
      <rename_attribute new_name="Heat"><attribute_name name="b"/></rename_attribute>
      <project_save_as project_name="Q"/><project_save_as project_name="P" project_title="One > none"/>
      <project_new project_name="" project_category=""/><project_load project_name="P"/>)"),
            "");
  // Pieces for the cases below. The text of again stops within the quotes of the title, so a case
  // adds a title and the end of the element.
  const std::string block = "<geometry_name name='Block'/>",
                    save = "<save_to_library><library_name><library name='User'/></library_name>" + block +
                           "</save_to_library>",
                    again =
                        "<project_new project_name='' project_category=''/><project_save_as project_name='P'"
                        " project_title='",
                    other = "<project_save_as project_name='P' project_title='Two'/>";
  // The cases build on each other and must keep their order. The third makes another "Heat", which
  // is why count 3 is then too high: the three are counted 0, 1 and 2. The same save is silent the
  // first time and tells of count 1 the second. Replacing "P" by what was loaded from "Q" is noted
  // once; after that the stored "P" comes from there, and saving again is silent, even with other
  // notes.
  const struct {
    std::string elements, note;
  } cases[] = {
      {"<modify_geometry property_name='thermalAttachment' new_value='Heat'>" + block + "</modify_geometry>",
       "\"Heat\" names several: count=\"1\" means the next one"},
      {"<modify_geometry property_name='thermalAttachment' new_value='Heat' count='1'>" + block + "</modify_geometry>",
       ""},
      {"<create_attribute attribute_type='thermal' id='c'/><rename_attribute new_name='Heat'><attribute_name name='c'/>"
       "</rename_attribute><modify_geometry property_name='thermalAttachment' new_value='c'>" +
           block + "</modify_geometry>",
       ""},
      {"<modify_geometry property_name='thermalAttachment' new_value='Heat' count='3'>" + block + "</modify_geometry>",
       "\"Heat\" names only 3, counted from 0"},
      {"<copy_attribute><attribute_name type='thermal' name='Heat'/></copy_attribute>", "count=\"1\""},
      {"<copy_attribute><attribute_name type='thermal' name='Heat' count='0'/></copy_attribute>", ""},
      {"<copy_attribute><attribute_name name='Air' count='1'/></copy_attribute>", "names only 1"},
      {save, ""},
      {save, "the new one is <library name=\"Block\" count=\"1\"/>"},
      {"<copy_library><library_name><library name='User'><library name='Block'/></library></library_name>"
       "</copy_library>",
       "\"Block\" names several: count=\"1\""},
      {"<copy_library><library_name><library name='Block'/></library_name></copy_library>",
       "<library_name><library name=\"User\"><library name=\"Block\"/></library></library_name>"},
      {"<hide_geometry><geometry_name><node name='Block'/></geometry_name></hide_geometry>",
       "<geometry_name><node name=\"Root Assembly\"><node name=\"Block\"/></node></geometry_name>"},
      {"<rotate_geometry direction='clockwise'>" + block + "</rotate_geometry>",
       "has no \"axis\", which counts as z_axis"},
      {again + "One > none'/>", ""},
      {again + "Two'/>", "this was another project \"P\", with the title \"One > none\""},
      {again + "Two'/><project_load project_name='Q'/>" + other, "\"P\" has taken the place of another"},
      {"<project_load project_name='Q'/>" + other, ""},
      {"<project_load project_name='Q'/><project_save_as project_name='P' project_title='Two' project_notes='Later'/>",
       ""},
      {"<create_attribute attribute_type='thermal' id='Heat'/><copy_attribute><attribute_name name='Heat'/>"
       "</copy_attribute>",
       "\"Heat\" is the id of \"Thermal\""},
      {"<create_attribute attribute_type='thermal' id='Heat'/><modify_geometry property_name='thermalAttachment'"
       " new_value='Heat'>" +
           block + "</modify_geometry>",
       "\"Heat\" is the id of \"Thermal"},
      {"<create_attribute attribute_type='thermal' id='Air'/><copy_attribute><attribute_name name='Air'/>"
       "</copy_attribute>",
       "\"Air\" is the id of \"Thermal"},
      {"<create_attribute attribute_type='thermal' id='Air'/><copy_attribute>"
       "<attribute_name type='thermal' name='Air'/></copy_attribute>",
       ""},
      {"<create_geometry geometry_type='cuboid'/><rename_geometry new_name='Block'><geometry_name name='Block:1'/>"
       "</rename_geometry><hide_geometry><geometry_name><node name='Root Assembly'><node name='Block'/></node>"
       "</geometry_name></hide_geometry>",
       "\"Block\" names several: count=\"1\""},
      {"<hide_geometry><geometry_name><node name='Root Assembly'><node name='Block' count='0'/></node></geometry_name>"
       "</hide_geometry>",
       ""},
      {"<hide_geometry><geometry_name><node name='Root Assembly'><node name='Block' count='2'/></node></geometry_name>"
       "</hide_geometry>",
       "\"Block\" names only 2, counted from 0"},
      {"<project_new project_name='' project_category=''/><project_save_as project_name='Untitled'/>"
       "<project_new project_name='' project_category=''/><project_save_as project_name='Untitled' project_title='A'/>",
       "this was another project \"Untitled\", with the title \"\""}};
  // One program runs them all, and what a case leaves behind is there for the next. An empty note
  // is a strict demand, that nothing at all be said; any other need just be part of what is said.
  for (const auto& [elements, note] : cases) {
    program.run(elements);
    if (note.empty()) {
      EXPECT_EQ(program.reason, "") << elements;
    } else {
      EXPECT_THAT(program.reason, HasSubstr(note)) << elements;
    }
  }
}

}  // namespace
