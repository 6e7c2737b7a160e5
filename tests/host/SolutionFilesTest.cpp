// The grid and the results of a stored project go where it goes.
#include <gmock/gmock.h>

#include <map>

#include "StoredProjects.h"
#include "grid/PRJGrid.h"
#include "host/HostSolution.h"
#include "host/print/GridText.h"
#include "support/ModelMessages.h"

namespace fs = std::filesystem;

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

// Runs scripts against a directory of stored projects and looks at what happens to the files of
// their grids and results. The two blocks give three grids, msp_0 to msp_2, and without "Block:1"
// only two are left. printGrid also brings the stored grids up to date, so many tests call it for
// that alone; results are imitated by writing a field called Temperature. Results can stand
// outside their project: a file "solution" in the project then names the place, and a file
// "project" in the place names the owner. Comparing listFiles before and after shows that a
// refused step has changed nothing.
constexpr std::string_view blocks = R"(
  <create_geometry geometry_type="cuboid"/>
  <create_geometry geometry_type="cuboid"/>
  <modify_geometry property_name="positionX" new_value="0.5"><geometry_name name="Block:1"/></modify_geometry>
  <inflate_grid><geometry_name name="Block"/><geometry_name name="Block:1"/></inflate_grid>
  <localize_grid_geometry><geometry_name name="Block"/><geometry_name name="Block:1"/></localize_grid_geometry>)";

class SolutionFiles : public testing::Test {
 protected:
  static constexpr std::string_view save = R"(<project_save_as project_name="Amplifier"/>)";
  // Leaves an unnamed project open, so the former one is closed and a later load has to read it
  // from its files.
  static inline const std::string close = R"(<project_new project_category="" project_name=""/>)";

  fs::path solutionOf(const char* project) const {
    return user.directory.path / "projects" / project / "DataSets" / "BaseSolution";
  }
  // Counts only entries that start with "msp", since other files, such as a lock, stand beside
  // them. They are sorted because a directory is listed in no certain order. The directory must
  // exist, or the iterator throws.
  static std::vector<std::string> gridsIn(const fs::path& solution) {
    std::vector<std::string> names;
    for (const fs::directory_entry& entry : fs::directory_iterator(solution)) {
      if (entry.path().filename().string().starts_with("msp")) names.push_back(entry.path().filename());
    }
    std::ranges::sort(names);
    return names;
  }
  // But those of the project "Copy".
  std::map<std::string, std::string> listFiles() const {
    std::map<std::string, std::string> files;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(user.directory.path)) {
      const std::string name = entry.path().lexically_relative(user.directory.path);
      if (!name.starts_with("projects/Copy")) files[name] = entry.is_regular_file() ? readTextFile(entry) : "";
    }
    return files;
  }
  // The path goes into the element as it is, so it must not contain characters that XML reserves.
  // A character reference in it is resolved when the script is read.
  static std::string moveTo(const fs::path& path) {
    return "<change_solution_directory directory_path=\"" + path.string() + "\"/>";
  }
  // The solution is fetched at each call, because saving, loading and moving can change it. A
  // project without one passes null, and its grid is then made without files.
  std::string printGrid() {
    std::ostringstream text;
    PDSolution* const solution = program.host.getGuiProjectInterfaceManager().getSolution();
    printGrids(text, *makeAndKeepGrid(program.project(), solution).grid, program.project());
    return text.str();
  }

  // Declared before the program, so that it is destroyed after it and the directory outlives the
  // project open there.
  UserDirectory user;
  Program program;
};

TEST_F(SolutionFiles, HoldTheGridThatWasPrinted) {
  ASSERT_EQ(program.run(blocks), "");
  const std::string before = printGrid();
  // Printing alone writes nothing for a project that was not saved.
  EXPECT_FALSE(fs::exists(user.directory.path / "projects"));
  ASSERT_EQ(program.run(save), "");
  EXPECT_EQ(printGrid(), before);
  EXPECT_THAT(before, HasSubstr("Grid 2  Block"));
  EXPECT_THAT(gridsIn(solutionOf("Amplifier")), ElementsAre("msp_0", "msp_1", "msp_2"));

  ASSERT_EQ(program.run(R"(<delete_geometry><geometry_name name="Block:1"/></delete_geometry>)"), "");
  printGrid();
  // The grid that the smaller model no longer has is removed from the disk as well.
  EXPECT_THAT(gridsIn(solutionOf("Amplifier")), ElementsAre("msp_0", "msp_1"));
  // The model has two blocks again while the files are still those of one.
  EXPECT_TRUE(program.commands.undo());
  ASSERT_EQ(program.run(R"(<project_save_as project_name="Variant"/>)"), "");
  // run answers "" because the script went through; what it has to remark on stands in reason.
  EXPECT_EQ(program.reason, "the grid that \"Variant\" takes along is older than its model");
}

TEST_F(SolutionFiles, KeepTheirFieldsWhileAnotherModelIsTried) {
  const std::string variant = R"(<delete_geometry><geometry_name name="Block:1"/></delete_geometry>)";
  ASSERT_EQ(program.run(std::string(blocks) + std::string(save)), "");
  printGrid();
  // Stands for a result of the solver: a loss of it would show that the stored grids were
  // replaced.
  const fs::path field = solutionOf("Amplifier") / "msp_2" / "end" / "Temperature";
  writeTextFile(field, "hot");
  // Loads the project anew, so that the grid on the disk has to be recognized as that of the
  // model.
  ASSERT_EQ(program.run(close + R"(<project_load project_name="Amplifier"/>)"), "");
  const ModelMessages messages;
  printGrid();
  EXPECT_TRUE(messages.all.empty());
  ASSERT_EQ(program.run(variant), "");
  printGrid();
  // The changed model gets a message, and its grid is printed without touching the files. One
  // message is also the count after the undo below, since the stored model gives none.
  EXPECT_EQ(messages.all.size(), 1u);
  EXPECT_TRUE(program.commands.undo());
  EXPECT_TRUE(program.host.getGuiProjectInterfaceManager().isAsStored());
  printGrid();
  EXPECT_EQ(messages.all.size(), 1u);
  EXPECT_TRUE(fs::exists(field));
  // Once the smaller model is saved, it is the stored one: its grids take the place of the old,
  // and the field goes with them.
  ASSERT_EQ(program.run(variant + "<project_save/>"), "");
  printGrid();
  EXPECT_FALSE(fs::exists(field));
}

// Of a model that nobody has saved, and of a script that went wrong, the grid is printed alone.
TEST_F(SolutionFiles, AreLeftAloneUnlessTheModelIsTheStoredOne) {
  // msp_0/grid is compared as text after the runs, to show that they have not written it again.
  const fs::path script = user.directory.path / "script.xml", grid = solutionOf("Amplifier") / "msp_0" / "grid";
  const std::string open = R"(<project_load project_name="Amplifier"/>)",
                    more = R"(<create_geometry geometry_type="cuboid"/><modify_geometry property_name="positionX"
                                new_value="0.3"><geometry_name name="Block:2"/></modify_geometry>)",
                    less = R"(<delete_geometry><geometry_name name="Block:2"/></delete_geometry>)",
                    wrong = R"(<delete_geometry><geometry_name name="Blok"/></delete_geometry>)",
                    hide = R"(<hide_geometry><geometry_name name="Block"/></hide_geometry>)";
  ASSERT_EQ(program.run(blocks), "");
  ASSERT_EQ(program.run(std::string(save) + R"(<project_new project_category="" project_name=""/>)"), "");
  // Runs a script file from start to end, as a separate runner would, and joins exit code, errors
  // and output into one text. A result thus begins with "0 " or "1 ".
  const auto run = [&](const std::string& elements) {
    writeTextFile(script, "<script>" + elements + "</script>");
    std::ostringstream out, errors;
    ScriptRunner runner(out, errors);
    runner.showsGrid = true;
    const int code = runner.run(script);
    return std::to_string(code) + ' ' + errors.str() + out.str();
  };
  // The first run makes the grids, so the text read next is that of the stored model.
  EXPECT_THAT(run(open), StartsWith("0 "));
  const std::string before = readTextFile(grid);
  writeTextFile(solutionOf("Amplifier") / "msp_0" / "end" / "Temperature", "hot");
  // The additional block is not saved, so its grid is printed but not kept.
  EXPECT_THAT(run(open + more), AllOf(StartsWith("0 "), HasSubstr("the model was changed after it was saved")));
  // Adding and deleting the block leads back to the stored model. What counts is the model at the
  // end, not whether commands have run.
  EXPECT_THAT(run(open + more + less), AllOf(StartsWith("0 "), Not(HasSubstr("the model was changed"))));
  // Hiding an object is also a change against what is stored.
  EXPECT_THAT(run(open + hide), AllOf(StartsWith("0 "), HasSubstr("the model was changed after it was saved")));
  EXPECT_THAT(run(open + more + wrong), AllOf(StartsWith("1 "), HasSubstr("the script has failed")));
  EXPECT_EQ(readTextFile(grid), before);
  // The copy gets the new model but the old grids, and is told so. The one field without a place
  // is the Temperature written above.
  EXPECT_THAT(run(open + more + R"(<project_save_as project_name="Variant"/>)"),
              AllOf(StartsWith("0 "), HasSubstr("older than its model"), HasSubstr("no place for 1 fields")));
  EXPECT_EQ(readTextFile(grid), before);
  const std::string copy = R"(<project_save_as project_name="Variant"/>)",
                    hot = R"(<modify_model_config property_name="defaultAmbientTemperature" new_value="40"/>)";
  EXPECT_THAT(run(open + more + less + copy), AllOf(StartsWith("0 "), Not(HasSubstr("older than"))));
  // Another ambient temperature leaves the grid as it was, but not the results, so this remark is
  // about them.
  EXPECT_THAT(run(open + hot + copy),
              AllOf(StartsWith("0 "), HasSubstr("the results that \"Variant\" takes along are")));

  // The former release has stored neither the serial nor the name of a project.
  const fs::path file = user.directory.path / "projects" / "Amplifier" / "project.xml";
  std::string stored = readTextFile(file);
  // Cuts from the serial up to the title. This needs both attributes in that order.
  stored.erase(stored.find(" serial="), stored.find(" title=") - stored.find(" serial="));
  writeTextFile(file, stored);
  EXPECT_THAT(run(open + more + less), AllOf(StartsWith("0 "), Not(HasSubstr("the model was changed"))));

  // What stands behind a link stays, and the link is named.
  const fs::path there = user.directory.path / "there";
  const auto listThere = [&] {
    auto files = listFiles();
    std::erase_if(files, [](const auto& file) { return !file.first.starts_with("there"); });
    return files;
  };
  // Links are tried at three depths: the whole solution, one grid, and an entry within a grid.
  for (const char* const part : {"BaseSolution", "BaseSolution/msp_0", "BaseSolution/msp_0/catalog"}) {
    const fs::path linked = solutionOf("Amplifier").parent_path() / part;
    // The real part is moved away and a link put in its place, so that writing through the link
    // would show in "there".
    fs::rename(linked, there);
    fs::create_symlink(there, linked);
    const std::map<std::string, std::string> behind = listThere();
    EXPECT_THAT(run(open + more + "<project_save/>"),
                AllOf(StartsWith("1 "), HasSubstr(std::string(part) + " is a link")));
    EXPECT_EQ(listThere(), behind);
    // Removes only the link. It has to go first, since a directory cannot be renamed onto it.
    fs::remove(linked);
    fs::rename(there, linked);
  }
  fs::remove_all(solutionOf("Amplifier").parent_path());
  // A plain file where the directory should be, so that no grid can be stored and the run ends
  // with 1.
  writeTextFile(solutionOf("Amplifier").parent_path(), "in the way");
  EXPECT_THAT(run(open), AllOf(StartsWith("1 "), HasSubstr("script.xml: the grid is not kept")));
}

TEST_F(SolutionFiles, GoAlongWithACopyOrStayBehind) {
  ASSERT_EQ(program.run(blocks), "");
  ASSERT_EQ(program.run(save), "");
  printGrid();
  ASSERT_EQ(program.run(R"(<project_save_as project_name="With"/>)"), "");
  EXPECT_EQ(gridsIn(solutionOf("With")).size(), 3u);
  // From here on "Without" is the open project. It has a solution, but no grid in it.
  ASSERT_EQ(program.run(R"(<project_save_as project_name="Without" save_with_results="false"/>)"), "");
  EXPECT_FALSE(fs::exists(solutionOf("Without")));
  EXPECT_EQ(program.host.getGuiProjectInterfaceManager().getSolution()->getGrid(), nullptr);
  // What is saved over another project takes the place of its results, too.
  ASSERT_EQ(program.run(R"(<project_save_as project_name="With"/>)"), "");
  // The three grids of the former "With" would belong to another model, and the open project
  // brings none of its own.
  EXPECT_FALSE(fs::exists(solutionOf("With") / "msp_1"));
}

TEST_F(SolutionFiles, StandWhereTheUserWantsThem) {
  const fs::path results = user.directory.path / "results", there = results / "Amplifier" / "DataSets" / "BaseSolution";
  const std::string move = moveTo(results);
  // The place gets a folder named after the project, so one without a name cannot have it.
  EXPECT_EQ(program.run(move), "the project has no name yet");
  ASSERT_EQ(program.run(blocks), "");
  ASSERT_EQ(program.run(save), "");
  printGrid();
  ASSERT_EQ(program.run(move), "");
  EXPECT_EQ(gridsIn(there).size(), 3u);
  // They are moved, not copied: nothing stays in the project's own folder.
  EXPECT_FALSE(fs::exists(solutionOf("Amplifier")));
  {
    Program second;  // the place is kept
    // The first program lets go of the project before the second one loads it.
    ASSERT_EQ(program.run(close), "");
    ASSERT_EQ(second.run(R"(<project_load project_name="Amplifier"/>)"), "");
    EXPECT_EQ(second.host.getGuiProjectInterfaceManager().getSolution()->getGrid()->countGrids(), 3);
    ASSERT_EQ(second.run("<project_save_as project_name=\"Other\" solution_directory=\"" + results.string() + "\"/>"),
              "");
    EXPECT_EQ(gridsIn(results / "Other" / "DataSets" / "BaseSolution").size(), 3u);
  }
  // Also into the place that they leave, by another name of it.
  fs::create_directory_symlink(results, user.directory.path / "link");
  ASSERT_EQ(program.run(R"(<project_load project_name="Amplifier"/>)"), "");
  // The link leads to the results directory, so the new place lies inside the old one. Clearing
  // the old one must not take away what was just put there, though the paths look unrelated.
  ASSERT_EQ(program.run(moveTo(user.directory.path / "link" / "Amplifier" / "new")), "");
  EXPECT_EQ(gridsIn(results / "Amplifier" / "new" / "Amplifier" / "DataSets" / "BaseSolution").size(), 3u);
  ASSERT_EQ(program.run(close), "");
  ASSERT_EQ(program.run(R"(<project_delete project_name="Amplifier"/>)"), "");
  EXPECT_FALSE(fs::exists(results / "Amplifier" / "new" / "Amplifier"));
  // And into one that the user has linked to another disk, which they leave as well.
  const fs::path disk = user.directory.path / "disk";
  fs::create_directory(disk);
  // The project is called "Linked", so its folder in the results directory is this link, and its
  // files land on the disk behind it.
  fs::create_directory_symlink(disk, results / "Linked");
  Program third;
  ASSERT_EQ(third.run(std::string(blocks) + R"(<project_save_as project_name="Linked"/>)" + move), "");
  EXPECT_NE(third.host.getGuiProjectInterfaceManager().getSolution(), nullptr);
  EXPECT_TRUE(fs::exists(disk / "DataSets"));
  ASSERT_EQ(third.run(R"(<project_new project_category="" project_name=""/><project_delete project_name="Linked"/>)"),
            "");
  // Deleting the project clears what it had there but leaves the linked directory itself.
  EXPECT_TRUE(fs::is_empty(disk));
}

TEST_F(SolutionFiles, BelongToTheProjectThatChoseTheirPlace) {
  const fs::path projects = user.directory.path / "projects", results = user.directory.path / "results",
                 there = results / "Amplifier" / "DataSets" / "BaseSolution";
  const std::string move = moveTo(results);
  ASSERT_EQ(program.run(blocks), "");
  ASSERT_EQ(program.run(std::string(save) + move), "");
  printGrid();
  ASSERT_EQ(program.run(close), "");
  // The copied folder names the same place as the original, so two projects now claim one set of
  // results.
  fs::copy(projects / "Amplifier", projects / "Copy", fs::copy_options::recursive);
  Program second;
  ASSERT_EQ(second.run(R"(<project_load project_name="Copy"/>)"), "");
  // The copy is told whose they are and opens without a grid; deleting it has to leave them alone.
  EXPECT_THAT(second.reason, HasSubstr("Amplifier"));
  EXPECT_EQ(second.host.getGuiProjectInterfaceManager().getSolution()->getGrid(), nullptr);
  ASSERT_EQ(second.run(R"(<project_new project_category="" project_name=""/><project_delete project_name="Copy"/>)"),
            "");
  EXPECT_EQ(gridsIn(there).size(), 3u);
  fs::create_directory_symlink(projects / "Amplifier", projects / "Link");  // of which only the link goes
  ASSERT_EQ(program.run(R"(<project_delete project_name="Link"/>)"), "");
  EXPECT_EQ(gridsIn(there).size(), 3u);
  // Who was moved by hand still has them.
  fs::rename(projects / "Amplifier", projects / "Moved");
  const std::string load = R"(<project_load project_name="Moved"/>)";
  ASSERT_EQ(program.run(load), "");
  EXPECT_EQ(program.host.getGuiProjectInterfaceManager().getSolution()->getGrid()->countGrids(), 3);
  // Who gets the former name does not get them.
  EXPECT_THAT(program.run(R"(<project_save_as project_name="Amplifier" save_with_results="false"/>)" + move),
              HasSubstr("they would belong to " + (projects / "Moved").string()));
  // Loading "Moved" and saving it over the new "Amplifier" copies the grids into that project's
  // own folder.
  ASSERT_EQ(program.run(load + std::string(save)), "");  // with results of its own, in its own directory
  EXPECT_EQ(gridsIn(solutionOf("Amplifier")).size(), 3u);
  ASSERT_EQ(program.run(R"(<project_delete project_name="Moved"/>)"), "");
  // The owner can still delete them, under its changed name.
  EXPECT_FALSE(fs::exists(results / "Amplifier"));
}

// What a project says of its place can come from anybody, or from another time.
TEST_F(SolutionFiles, AreReadButNotChangedWhereNothingSaysWhoseTheyAre) {
  const fs::path projects = user.directory.path / "projects", results = user.directory.path / "results",
                 letters = user.directory.path / "letters", place = results / "Amplifier";
  const std::string open = R"(<project_load project_name="Copy"/>)";
  ASSERT_EQ(program.run(blocks), "");
  ASSERT_EQ(program.run(std::string(save) + moveTo(results)), "");
  printGrid();
  ASSERT_EQ(program.run(close), "");
  // Has a "project" and a "DataSets" like a place for results, but with contents that are not of
  // that kind.
  writeTextFile(letters / "project", "dear");
  writeTextFile(letters / "DataSets" / "letter", "dear");
  writeTextFile(projects / "Other" / "project.xml", "");
  writeTextFile(projects / "Other" / "access.lck", "A");
  fs::copy(projects / "Amplifier", projects / "Copy", fs::copy_options::recursive);
  // With the owner gone, nothing can tell whether the copy may have the results.
  fs::remove_all(projects / "Amplifier");  // out of reach, as on another disk

  const std::map<std::string, std::string> before = listFiles();
  // Four places that the copy can name: the real results, a directory with other files, the folder
  // of another project, and one that does not exist.
  for (const fs::path& named : {place, letters, projects / "Other", user.directory.path / "away"}) {
    SCOPED_TRACE(named);
    writeTextFile(projects / "Copy" / "solution", named.string() + '\n');
    ASSERT_EQ(program.run(open), "");
    EXPECT_THAT(program.reason, HasSubstr("change_solution_directory"));
    PDSolution* const solution = program.host.getGuiProjectInterfaceManager().getSolution();
    // Only the real results are opened, to be read; for the others there is no solution at all.
    EXPECT_EQ(solution != nullptr, named == place);
    EXPECT_TRUE(!solution || solution->getGrid()->countGrids() == 3);
    printGrid();
    // Saving the copy, and then an empty project as "Amplifier", must not write to the named
    // place.
    ASSERT_EQ(program.run("<project_save/>" + close + std::string(save)), "");
    // Saved over it, another project has its own results in its folder.
    ASSERT_EQ(program.run(R"(<project_save_as project_name="Copy"/>)"), "");
    EXPECT_FALSE(fs::exists(projects / "Copy" / "solution"));
    // Puts the name of the place back, so that deleting has a wrong place to follow.
    writeTextFile(projects / "Copy" / "solution", named.string() + '\n');
    ASSERT_EQ(program.run(close + R"(<project_delete project_name="Copy"/>)"
                                  R"(<project_delete project_name="Amplifier"/>)"),
              "");
    // listFiles leaves out "Copy", so this compares the rest: the named places, the other project,
    // and that "Amplifier" is gone again.
    EXPECT_EQ(listFiles(), before);
    // Stores a new "Copy" for the next round, which begins by loading it.
    ASSERT_EQ(program.run(blocks), "");
    ASSERT_EQ(program.run(R"(<project_save_as project_name="Copy"/>)"), "");
    ASSERT_EQ(program.run(close), "");
  }

  fs::create_directory_symlink(place / "DataSets", projects / "Copy" / "DataSets");
  ASSERT_EQ(program.run(open), "");
  EXPECT_THAT(program.reason, HasSubstr("DataSets is a link"));
  // A move to letters would land in letters/Copy, so the foreign "project" has to stand there for
  // the refusal to be tested.
  writeTextFile(letters / "Copy" / "project", "dear");
  for (const fs::path& refused : {letters, projects / "Other", place / "DataSets"}) {
    EXPECT_THAT(program.run(moveTo(refused)), HasSubstr("no results can be kept in")) << refused;
  }
  // Taken along they are its own, and the old ones stay.
  ASSERT_EQ(program.run(moveTo(user.directory.path / "new")), "");
  EXPECT_EQ(gridsIn(user.directory.path / "new" / "Copy" / "DataSets" / "BaseSolution").size(), 3u);
  EXPECT_EQ(gridsIn(place / "DataSets" / "BaseSolution").size(), 3u);
  // So are those that the user has moved himself, or restored together with the project, under whatever name.
  ASSERT_EQ(program.run(close), "");
  const fs::path restored = user.directory.path / "restored";
  fs::rename(user.directory.path / "new" / "Copy", restored);
  // The mark now names a path and numbers that fit nothing here, as after a restore. Naming the
  // place in the command has to be enough.
  writeTextFile(restored / "project", "/former/projects/Copy\n12 3 4\n");
  ASSERT_EQ(program.run(open + moveTo(restored)), "");
  EXPECT_EQ(program.host.getGuiProjectInterfaceManager().getSolution()->getGrid()->countGrids(), 3);
  // And a place that is named itself.
  ASSERT_EQ(program.run(close), "");
  writeTextFile(projects / "Copy" / "solution", place.string() + '\n');
  // moveTo gets the place itself here, not the directory above it. This makes the results the
  // copy's own, so deleting the copy removes them.
  ASSERT_EQ(program.run(open + moveTo(place) + close + R"(<project_delete project_name="Copy"/>)"), "");
  EXPECT_FALSE(fs::exists(place));
}

// Their project is renamed or put away by hand, and copied back under its old name.
TEST_F(SolutionFiles, StayWithTheirProjectWhenACopyGetsItsFormerName) {
  const fs::path projects = user.directory.path / "projects", results = user.directory.path / "results",
                 archive = user.directory.path / "archive";
  const std::string open = R"(<project_load project_name="Final"/>)";
  fs::create_directory(archive);
  // Expects "Final" to open without any remark and with its three grids. A failed ASSERT leaves
  // only this lambda, not the test.
  const auto checkFinal = [&] {
    ASSERT_EQ(program.run(open), "");
    EXPECT_EQ(program.reason, "");
    EXPECT_EQ(program.host.getGuiProjectInterfaceManager().getSolution()->getGrid()->countGrids(), 3);
    printGrid();
    ASSERT_EQ(program.run(close), "");
  };
  // In "projects" the renamed owner can be found; in "archive" it is out of sight. The elements
  // let the copy be deleted as it is, after being saved over, or after taking results along to a
  // new place.
  const struct {
    fs::path folder;
    std::string element;  // what is done with the copy before it is deleted
    bool isOpenedFirst = false;
  } cases[] = {{projects, "", true},
               {projects, ""},
               {archive, ""},
               {archive, std::string(save)},
               {archive, R"(<project_load project_name="Amplifier"/>)" + moveTo(user.directory.path / "new")}};
  for (const auto& [folder, element, isOpenedFirst] : cases) {
    SCOPED_TRACE(folder.string() + element + (isOpenedFirst ? ", opened" : ""));
    ASSERT_EQ(program.run(std::string(blocks) + std::string(save) + moveTo(results)), "");
    printGrid();
    ASSERT_EQ(program.run(close), "");
    // The original is renamed and the copy takes over the old name, so the name in the mark now
    // points to the wrong project.
    fs::rename(projects / "Amplifier", folder / "Final");
    fs::copy(folder / "Final", projects / "Amplifier", fs::copy_options::recursive);
    if (isOpenedFirst) checkFinal();
    ASSERT_EQ(program.run(element + close + R"(<project_delete project_name="Amplifier"/>)"), "");
    // With the owner in sight the remark says to whom they belong; otherwise only that they may be
    // those of another.
    EXPECT_THAT(program.reason, HasSubstr(folder == archive ? "they may be those of another project" : "belong to "));
    // Projects are loaded by name from "projects", so the original has to be there again.
    if (folder == archive) fs::rename(archive / "Final", projects / "Final");
    checkFinal();
    ASSERT_EQ(program.run(R"(<project_delete project_name="Final"/>)"), "");
    // Shows that "Final" is still the owner, and clears the place for the next case.
    EXPECT_FALSE(fs::exists(results / "Amplifier"));
  }
}

// A backup is a copy like any other, so its user says whose they are.
TEST_F(SolutionFiles, AreThoseOfARestoredProjectOnceItsPlaceIsNamed) {
  const fs::path project = user.directory.path / "projects" / "Amplifier", backup = user.directory.path / "backup",
                 place = user.directory.path / "results" / "Amplifier";
  const std::string open = R"(<project_load project_name="Amplifier"/>)";
  ASSERT_EQ(program.run(std::string(blocks) + std::string(save) + moveTo(place.parent_path())), "");
  printGrid();
  ASSERT_EQ(program.run(close), "");
  fs::copy(project, backup, fs::copy_options::recursive);
  // The restored folder has the old name and contents but is a new directory, so it counts as a
  // copy.
  fs::remove_all(project);
  fs::copy(backup, project, fs::copy_options::recursive);
  ASSERT_EQ(program.run(open), "");
  EXPECT_THAT(program.reason, HasSubstr("with that one, it makes them this project's"));
  // Until the place is named, the grids can already be read.
  EXPECT_EQ(program.host.getGuiProjectInterfaceManager().getSolution()->getGrid()->countGrids(), 3);
  // Names the place of the results itself. After closing and loading there is no remark left, so
  // the answer was stored.
  ASSERT_EQ(program.run(moveTo(place) + close + open), "");
  EXPECT_EQ(program.reason, "");
  ASSERT_EQ(program.run(close + R"(<project_delete project_name="Amplifier"/>)"), "");
  EXPECT_FALSE(fs::exists(place));
}

// A project that came by mail can have links to whatever its user has, and he may send a copy back.
TEST_F(SolutionFiles, TakeNothingAlongThatIsNoResult) {
  const fs::path home = user.directory.path / "home", end = solutionOf("Amplifier") / "msp_0" / "end";
  writeTextFile(home / "key", "secret");
  writeTextFile(home / "catalog", "books");
  writeTextFile(home / "history", "typed");
  ASSERT_EQ(program.run(std::string(blocks) + std::string(save)), "");
  printGrid();
  ASSERT_EQ(program.run(close), "");
  // One link has the name of a field but leads to a file called "key", two lead to files of their
  // own names, and the last to a whole directory.
  const std::pair<const char*, fs::path> links[] = {
      {"Temperature", home / "key"}, {"key", home / "key"}, {"history", home / "history"}, {"all", home}};
  for (const auto& [name, target] : links) {
    fs::create_symlink(target, end / name);
    // Taken with the link in place, so that only what the refused copy would add or change makes a
    // difference.
    const std::map<std::string, std::string> before = listFiles();
    EXPECT_THAT(program.run(R"(<project_load project_name="Amplifier"/><project_save_as project_name="Other"/>)"),
                HasSubstr((end / name).string()));
    ASSERT_EQ(program.run(close), "");
    EXPECT_EQ(listFiles(), before);
    // Each link is tried alone, so that the path in the answer can only be its own.
    fs::remove(end / name);
  }
}

// Who has moved a part of them to another disk, with a link in its place, can clear that disk after a copy.
TEST_F(SolutionFiles, AreCopiedWithWhatLinksLeadTo) {
  const fs::path disks = user.directory.path / "disk";
  // project is the one to open afterwards: moving keeps "Amplifier", saving a copy makes "Other".
  const struct {
    std::string element;
    const char* project = "Amplifier";
  } ways[] = {{moveTo(user.directory.path / "results")},
              {moveTo(user.directory.path / "projects")},  // where they are
              {R"(<project_save_as project_name="Other"/>)", "Other"}};
  for (const char* const part : {"", "/msp_0", "/msp_0/end/Temperature"}) {
    for (const auto& [element, project] : ways) {
      SCOPED_TRACE(element + part);
      const std::string place = solutionOf("Amplifier").string() + part;
      // The file keeps its name behind the link, unlike the Temperature that leads to "key" in the
      // test before, which is refused. Directories are followed under any name.
      const fs::path disk = disks / (std::string_view(part).ends_with("Temperature") ? "Temperature" : "any name");
      const std::string open = std::string(R"(<project_load project_name=")") + project + "\"/>";
      ASSERT_EQ(program.run(std::string(blocks) + std::string(save)), "");
      printGrid();
      writeTextFile(solutionOf("Amplifier") / "msp_0" / "end" / "Temperature", "hot");
      fs::create_directory(disks);
      fs::rename(place, disk);
      // First in the program that has them open, then in one that opens them.
      for (const char* const bad : {"/", "..", "away"}) {
        fs::create_symlink(bad, place);
        const std::map<std::string, std::string> before = listFiles();
        EXPECT_THAT(program.run(R"(<project_load project_name="Amplifier"/>)" + element), HasSubstr(place));
        ASSERT_EQ(program.run(close), "");
        EXPECT_EQ(listFiles(), before);
        fs::remove(place);
      }
      fs::create_symlink(disk, place);
      ASSERT_EQ(program.run(R"(<project_load project_name="Amplifier"/>)" + element + close), "");
      // With the disk gone, only real copies can still be read; a link taken along would lead
      // nowhere.
      fs::remove_all(disks);
      ASSERT_EQ(program.run(open), "");
      EXPECT_EQ(program.reason, "");
      PDSolution* const solution = program.host.getGuiProjectInterfaceManager().getSolution();
      ASSERT_TRUE(solution);
      EXPECT_EQ(solution->getGrid()->countGrids(), 3);
      // Read by the path of the open solution, which differs between the three ways.
      EXPECT_EQ(readTextFile(fs::path(solution->getPath()) / "msp_0" / "end" / "Temperature"), "hot");
      printGrid();
      ASSERT_EQ(program.run(close), "");
      // Empties the directory, so that the next round can make the same projects and links again.
      for (const fs::directory_entry& entry : fs::directory_iterator(user.directory.path)) fs::remove_all(entry);
    }
  }
}

TEST_F(SolutionFiles, CanBeChangedInACopyOfWhatCanOnlyBeRead) {
  const fs::path projects = user.directory.path / "projects";
  // Changes only the owner's right to write and keeps the others. This tests something only for an
  // ordinary user, as root can write regardless.
  const auto setWritable = [](const fs::path& path, bool isWritable) {
    fs::permissions(path, fs::perms::owner_write, isWritable ? fs::perm_options::add : fs::perm_options::remove);
  };
  const auto setAllWritable = [&](bool isWritable) {
    setWritable(projects / "Amplifier", isWritable);
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(projects / "Amplifier")) {
      setWritable(entry, isWritable);
    }
  };
  // Changes the model and saves it, so that the next printing has to replace the grids and cannot
  // pass by merely reading them.
  const std::string edit = R"(<delete_geometry><geometry_name name="Block:1"/></delete_geometry><project_save/>)";
  ASSERT_EQ(program.run(std::string(blocks) + std::string(save)), "");
  printGrid();
  ASSERT_EQ(program.run(close), "");
  setAllWritable(false);
  // Loading and copying have to work without writing to the original, and the copy must not take
  // over its missing rights, or the edit could not be saved.
  ASSERT_EQ(program.run(R"(<project_load project_name="Amplifier"/><project_save_as project_name="Copy"/>)" + edit),
            "");
  setAllWritable(true);
  printGrid();
  EXPECT_THAT(gridsIn(solutionOf("Copy")), ElementsAre("msp_0", "msp_1"));

  // A lock alone is enough, and a copy in their place helps.
  ASSERT_EQ(program.run(close), "");
  // The files themselves can be written again; just the lock cannot.
  setWritable(solutionOf("Amplifier") / "access.lck", false);
  ASSERT_EQ(program.run(R"(<project_load project_name="Amplifier"/>)"), "");
  EXPECT_THAT(program.reason, HasSubstr("access.lck may not be written"));
  // Moving them to where they already are makes new files in the same place, and with them a lock
  // that can be written. The two grids below show that the edit reached them.
  ASSERT_EQ(program.run(moveTo(projects) + edit), "");
  printGrid();
  EXPECT_THAT(gridsIn(solutionOf("Amplifier")), ElementsAre("msp_0", "msp_1"));
}

TEST_F(SolutionFiles, AreKeptNowhereWithALineBreak) {
  const fs::path place = user.directory.path / "two\nlines";
  fs::create_directory(place);
  ASSERT_EQ(program.run(save), "");
  // The reader of the XML turns the reference into a line break, so the path has one though the
  // script shows none.
  EXPECT_THAT(program.run(moveTo(user.directory.path / "two&#10;lines")), HasSubstr("line break"));
  fs::current_path(place);
  // The relative path has no break, but the current directory before it does.
  EXPECT_THAT(program.run(moveTo("results")), HasSubstr("line break"));
  // The current directory belongs to the whole process, so later tests would otherwise start in
  // this one.
  fs::current_path("/");
  EXPECT_TRUE(fs::is_empty(place));
}

TEST_F(SolutionFiles, WithoutTheirMarkAreReadUntilTheirPlaceIsNamedAgain) {
  const fs::path place = user.directory.path / "results" / "Copy";
  const std::string open = R"(<project_load project_name="Copy"/>)",
                    edit = R"(<delete_geometry><geometry_name name="Block:1"/></delete_geometry><project_save/>)";
  ASSERT_EQ(program.run(std::string(blocks) + R"(<project_save_as project_name="Copy"/>)"), "");
  ASSERT_EQ(program.run(moveTo(place.parent_path())), "");
  printGrid();
  ASSERT_EQ(program.run(close), "");
  // The place is still named by the project, but no longer says whose it is.
  fs::remove(place / "project");
  const std::map<std::string, std::string> before = listFiles();
  ASSERT_EQ(program.run(open), "");
  EXPECT_THAT(program.reason, HasSubstr("are read, but not changed"));
  EXPECT_EQ(program.host.getGuiProjectInterfaceManager().getSolution()->getGrid()->countGrids(), 3);
  ASSERT_EQ(program.run(edit), "");
  printGrid();
  // The edit is saved in projects/Copy, which listFiles leaves out. The results outside it are
  // listed and have to be the same as before.
  EXPECT_EQ(listFiles(), before);

  // Names the place once more, which makes it the project's again; now printing may replace the
  // three grids by two.
  ASSERT_EQ(program.run(moveTo(place)), "");
  printGrid();
  EXPECT_THAT(gridsIn(place / "DataSets" / "BaseSolution"), ElementsAre("msp_0", "msp_1"));
  // Also with a mark from a machine that does not know when directories were made.
  for (const bool isBornKnown : {true, false}) {
    const std::string mark = readTextFile(place / "project");
    // Keeps the mark up to its first space and puts zeros after it, so an ending like "12 3 4"
    // becomes "12 0 0". The project has to open without a remark all the same.
    if (!isBornKnown) writeTextFile(place / "project", mark.substr(0, mark.find(' ')) + " 0 0\n");
    ASSERT_EQ(program.run(close + open), "");
    EXPECT_EQ(program.reason, "");
  }
}

TEST_F(SolutionFiles, AreNotTouchedWhileTheSolverIsAtWork) {
  ASSERT_EQ(program.run(blocks), "");
  ASSERT_EQ(program.run(save), "");
  printGrid();
  // A second solution on the same directory plays the solver. It holds the lock until
  // unlockSolution, so the steps between have to cope with it.
  PDSolution solver(solutionOf("Amplifier").string());
  solver.build();
  OSFile* const held = solver.lockSolution();
  ASSERT_TRUE(held);
  EXPECT_EQ(program.run(R"(<project_save_as project_name="Copy"/>)"), "the solver is at work on the results");
  // The refusal comes before anything of the copy is made.
  EXPECT_FALSE(fs::exists(user.directory.path / "projects" / "Copy"));
  ASSERT_EQ(program.run(close), "");
  EXPECT_EQ(program.run(R"(<project_delete project_name="Amplifier"/>)"), "the solver is at work on the results");
  // Saving the empty project over "Amplifier" would remove its results, so this is refused like
  // the deletion.
  EXPECT_EQ(program.run(save), "the solver is at work on the results");
  // Loading is still possible, and the model is there.
  ASSERT_EQ(program.run(R"(<project_load project_name="Amplifier"/>)"), "");
  EXPECT_TRUE(program.find("Block:1"));
  solver.unlockSolution(held);
  // The same command as above goes through once the lock is released.
  EXPECT_EQ(program.run(R"(<project_save_as project_name="Copy"/>)"), "");
}

}  // namespace
