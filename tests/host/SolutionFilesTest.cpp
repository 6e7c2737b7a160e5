// The grid and the results of a stored project go where it goes.
#include <gmock/gmock.h>

#include "GridText.h"
#include "StoredProjects.h"
#include "grid/PRJGrid.h"
#include "solution/PDSolution.h"

namespace fs = std::filesystem;

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr std::string_view blocks = R"(
  <create_geometry geometry_type="cuboid"/>
  <create_geometry geometry_type="cuboid"/>
  <modify_geometry property_name="positionX" new_value="0.5"><geometry_name name="Block:1"/></modify_geometry>
  <inflate_grid><geometry_name name="Block"/><geometry_name name="Block:1"/></inflate_grid>
  <localize_grid_geometry><geometry_name name="Block"/><geometry_name name="Block:1"/></localize_grid_geometry>)";

class SolutionFiles : public testing::Test {
 protected:
  static constexpr std::string_view save = R"(<project_save_as project_name="Amplifier"/>)";

  fs::path solutionOf(const char* project) const {
    return user.directory.path / "projects" / project / "DataSets" / "BaseSolution";
  }
  static std::vector<std::string> gridsIn(const fs::path& solution) {
    std::vector<std::string> names;
    for (const fs::directory_entry& entry : fs::directory_iterator(solution)) {
      if (entry.path().filename().string().starts_with("msp")) names.push_back(entry.path().filename());
    }
    std::ranges::sort(names);
    return names;
  }
  std::string printGrid() {
    std::ostringstream text;
    printGridOf(text, program.project(), program.host.getGuiProjectInterfaceManager().getSolution());
    return text.str();
  }

  UserDirectory user;
  Program program;
};

TEST_F(SolutionFiles, HoldTheGridThatWasPrinted) {
  ASSERT_EQ(program.run(blocks), "");
  const std::string before = printGrid();
  EXPECT_FALSE(fs::exists(user.directory.path / "projects"));
  ASSERT_EQ(program.run(save), "");
  EXPECT_EQ(printGrid(), before);
  EXPECT_THAT(before, HasSubstr("Grid 2  Block"));
  EXPECT_THAT(gridsIn(solutionOf("Amplifier")), ElementsAre("msp_0", "msp_1", "msp_2"));

  ASSERT_EQ(program.run(R"(<delete_geometry><geometry_name name="Block:1"/></delete_geometry>)"), "");
  printGrid();
  EXPECT_THAT(gridsIn(solutionOf("Amplifier")), ElementsAre("msp_0", "msp_1"));
}

TEST_F(SolutionFiles, GoAlongWithACopyOrStayBehind) {
  ASSERT_EQ(program.run(blocks), "");
  ASSERT_EQ(program.run(save), "");
  printGrid();
  ASSERT_EQ(program.run(R"(<project_save_as project_name="With"/>)"), "");
  EXPECT_EQ(gridsIn(solutionOf("With")).size(), 3u);
  ASSERT_EQ(program.run(R"(<project_save_as project_name="Without" save_with_results="false"/>)"), "");
  EXPECT_FALSE(fs::exists(solutionOf("Without")));
  EXPECT_EQ(program.host.getGuiProjectInterfaceManager().getSolution()->getGrid(), nullptr);
  // What is saved over another project takes the place of its results, too.
  ASSERT_EQ(program.run(R"(<project_save_as project_name="With"/>)"), "");
  EXPECT_FALSE(fs::exists(solutionOf("With") / "msp_1"));
}

TEST_F(SolutionFiles, StandWhereTheUserWantsThem) {
  const fs::path results = user.directory.path / "results", there = results / "Amplifier" / "DataSets" / "BaseSolution";
  const std::string move = "<change_solution_directory directory_path=\"" + results.string() + "\"/>";
  EXPECT_EQ(program.run(move), "the project has no name yet");
  ASSERT_EQ(program.run(blocks), "");
  ASSERT_EQ(program.run(save), "");
  printGrid();
  ASSERT_EQ(program.run(move), "");
  EXPECT_EQ(gridsIn(there).size(), 3u);
  EXPECT_FALSE(fs::exists(solutionOf("Amplifier")));
  {
    Program second;  // the place is kept
    ASSERT_EQ(program.run(R"(<project_new project_category="" project_name=""/>)"), "");
    ASSERT_EQ(second.run(R"(<project_load project_name="Amplifier"/>)"), "");
    EXPECT_EQ(second.host.getGuiProjectInterfaceManager().getSolution()->getGrid()->countGrids(), 3);
    ASSERT_EQ(second.run("<project_save_as project_name=\"Other\" solution_directory=\"" + results.string() + "\"/>"),
              "");
    EXPECT_EQ(gridsIn(results / "Other" / "DataSets" / "BaseSolution").size(), 3u);
  }
  ASSERT_EQ(program.run(R"(<project_delete project_name="Amplifier"/>)"), "");
  EXPECT_FALSE(fs::exists(there));
}

TEST_F(SolutionFiles, BelongToTheProjectThatChoseTheirPlace) {
  const fs::path projects = user.directory.path / "projects", results = user.directory.path / "results",
                 there = results / "Amplifier" / "DataSets" / "BaseSolution";
  const std::string move = "<change_solution_directory directory_path=\"" + results.string() + "\"/>";
  ASSERT_EQ(program.run(blocks), "");
  ASSERT_EQ(program.run(std::string(save) + move), "");
  printGrid();
  ASSERT_EQ(program.run(R"(<project_new project_category="" project_name=""/>)"), "");
  for (const bool knowsOwner : {true, false}) {  // places that were made earlier do not
    if (!knowsOwner) fs::remove(results / "Amplifier" / "project");
    fs::copy(projects / "Amplifier", projects / "Copy", fs::copy_options::recursive);
    Program second;
    ASSERT_EQ(second.run(R"(<project_load project_name="Copy"/>)"), "");
    EXPECT_THAT(second.reason, HasSubstr("Amplifier"));
    EXPECT_EQ(second.host.getGuiProjectInterfaceManager().getSolution()->getGrid(), nullptr);
    ASSERT_EQ(second.run(R"(<project_new project_category="" project_name=""/>)"), "");
    ASSERT_EQ(second.run(R"(<project_delete project_name="Copy"/>)"), "");
    EXPECT_EQ(gridsIn(there).size(), 3u);
  }
  // Who was moved by hand still has them.
  fs::rename(projects / "Amplifier", projects / "Moved");
  ASSERT_EQ(program.run(R"(<project_load project_name="Moved"/>)"), "");
  EXPECT_EQ(program.host.getGuiProjectInterfaceManager().getSolution()->getGrid()->countGrids(), 3);
  ASSERT_EQ(program.run(save), "");  // with results of its own, in its own directory
  EXPECT_EQ(gridsIn(solutionOf("Amplifier")).size(), 3u);
  ASSERT_EQ(program.run(R"(<project_delete project_name="Moved"/>)"), "");
  EXPECT_FALSE(fs::exists(results / "Amplifier"));
}

TEST_F(SolutionFiles, AreNotTouchedWhileTheSolverIsAtWork) {
  ASSERT_EQ(program.run(blocks), "");
  ASSERT_EQ(program.run(save), "");
  printGrid();
  PDSolution solver(solutionOf("Amplifier").string());
  solver.build();
  OSFile* const held = solver.lockSolution();
  ASSERT_TRUE(held);
  EXPECT_EQ(program.run(R"(<project_save_as project_name="Copy"/>)"), "the solver is at work on the results");
  EXPECT_FALSE(fs::exists(user.directory.path / "projects" / "Copy"));
  ASSERT_EQ(program.run(R"(<project_new project_category="" project_name=""/>)"), "");
  EXPECT_EQ(program.run(R"(<project_delete project_name="Amplifier"/>)"), "the solver is at work on the results");
  EXPECT_EQ(program.run(save), "the solver is at work on the results");
  ASSERT_EQ(program.run(R"(<project_load project_name="Amplifier"/>)"), "");
  EXPECT_TRUE(program.find("Block:1"));
  solver.unlockSolution(held);
  EXPECT_EQ(program.run(R"(<project_save_as project_name="Copy"/>)"), "");
}

}  // namespace
