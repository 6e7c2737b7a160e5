// Projects and their results stay whole when the disk is full or a program dies, whatever it is doing.
#include <gmock/gmock.h>

#include <random>

#include "StoredProjects.h"
#include "grid/PRJGrid.h"
#include "solution/PDSolution.h"
#include "support/DiskFaults.h"

namespace fs = std::filesystem;

namespace {

using testing::IsEmpty;

// The key under which writeResults stores its field and readResults looks for it.
constexpr std::uint32_t temperature = 7;
// Trying each call of each case would take too long. There are nine cases, which begin at the
// calls 1 to 9, so together they cover every remainder: the first tries 1, 10, 19 and the second
// 2, 11, 20.
constexpr int stride = 9;

// Makes projects that can be told apart by a block and a number in their results, saves the whole
// user folder in `before`, and puts it back ahead of each attempt. list() then reads what an
// attempt has left. The scripts lie in a folder of their own, because reset() empties that of the
// user.
struct ProjectFaults : testing::Test {
  // Declared first, so that it is in force when the folders below are made. Thousands of copies go
  // faster in memory, where the system offers it.
  const EnvironmentVariable memory{"TMPDIR", fs::is_directory("/dev/shm") ? "/dev/shm" : "/tmp"};
  UserDirectory user;
  const fs::path projects = user.directory.path / "projects", elsewhere = user.directory.path / "results";
  TemporaryDirectory before, scripts;

  static std::string element(const std::string& name, const std::string& attributes) {
    return '<' + name + attributes + "/>";
  }
  static std::string quoted(const std::string& name, const std::string& value) {
    return ' ' + name + "=\"" + value + '"';
  }
  static std::string makeBlock(const std::string& name) {
    return R"(<create_geometry geometry_type="cuboid"/><rename_geometry new_name=")" + name +
           R"("><geometry_name name="Block"/></rename_geometry>)";
  }
  // Writes the smallest possible results: a grid with one cell, and one field with `mark` in it.
  // The grid goes first, and the field is written only if that has worked. Without a solution the
  // answer is false.
  static bool writeResults(Program& program, float mark) {
    PDSolution* const solution = program.host.getGuiProjectInterfaceManager().getSolution();
    const PRJGridList lines(std::vector<float>{0, 1}, 1);
    PSDField field(1, 1, 1);
    field.fill(mark);
    return solution && solution->writeGridTree(PRJGrid(PRJKeyPointList({lines, lines, lines}))) &&
           solution->getMsp(0)->writeField(SnapShot::end, temperature, field);
  }
  // Since 0 stands for missing results, no project may be given 0 as its mark.
  static float readResults(Program& program) {  // 0 without any
    PDSolution* const solution = program.host.getGuiProjectInterfaceManager().getSolution();
    const auto field = solution ? solution->getMsp(0)->readField(SnapShot::end, temperature) : std::nullopt;
    return field ? field->data()[0] : 0;
  }
  // A project whose block and whose results tell which one it is.
  static void make(const char* name, float mark) {
    Program program;
    ASSERT_EQ(program.run(makeBlock(name) + element("project_save_as", quoted("project_name", name))), "");
    ASSERT_TRUE(writeResults(program, mark));
  }
  // For each project its block and its results, 0 without any.
  std::map<std::string, std::pair<std::string, float>> list() const {
    // Opens each project in a program of its own, so that none is held by the one before. Entries
    // with a dot in front are no projects, and listHidden() looks after them.
    std::map<std::string, std::pair<std::string, float>> found;
    for (const fs::directory_entry& entry : fs::directory_iterator(projects)) {
      const std::string name = entry.path().filename();
      if (name.starts_with('.')) continue;
      Program program;
      EXPECT_EQ(program.run(element("project_load", quoted("project_name", name))), "");
      auto& [block, mark] = found[name];
      std::istringstream lines(program.tree());
      // Each line overwrites the word of the line before, so the first word of the last line
      // remains. That is the block, or "Root" from "Root Assembly" in a project without one.
      for (std::string line; std::getline(lines, line);) std::istringstream(line) >> block;
      mark = readResults(program);
    }
    return found;
  }
  // What the headless program answers, as its exit code tells.
  bool run(bool showsGrid) const {
    std::ostringstream text;
    ScriptRunner program(text, text);
    program.showsGrid = showsGrid;
    return program.run(scripts.path / "script.xml") == ScriptRunner::everythingDone;
  }
  // Empties the folder but keeps the folder itself, which belongs to `user`.
  void reset() const {
    for (const fs::directory_entry& entry : fs::directory_iterator(user.directory.path)) fs::remove_all(entry);
    fs::copy(before.path, user.directory.path, fs::copy_options::recursive);
  }
  std::vector<std::string> listHidden() const {
    std::vector<std::string> hidden;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(user.directory.path)) {
      if (entry.path().filename().string().starts_with('.')) hidden.push_back(entry.path());
    }
    return hidden;
  }
};

using ProjectsOnFaultyDisk = OnFaultyDisk<ProjectFaults>;

}  // namespace

TEST_F(ProjectsOnFaultyDisk, LeaveEachProjectWithItsOwnResults) {
  make("A", 1);
  make("B", 2);
  {
    // Ends with this block, so that B is no longer open when the files are copied. Its results now
    // lie outside of its own folder, which the cases with B have to cope with.
    Program program;
    ASSERT_EQ(program.run(element("project_load", quoted("project_name", "B")) +
                          element("change_solution_directory", quoted("directory_path", elsewhere.string()))),
              "");
  }
  fs::copy(user.directory.path, before.path, fs::copy_options::recursive);
  using Projects = std::map<std::string, std::pair<std::string, float>>;
  const Projects old = {{"A", {"A", 1}}, {"B", {"B", 2}}};
  ASSERT_EQ(list(), old);

  const auto open = [](const char* name) { return element("project_load", quoted("project_name", name)); };
  const std::string openA = open("A"), toB = quoted("project_name", "B"), toC = quoted("project_name", "C"),
                    there = quoted("solution_directory", elsewhere.string());
  const struct {
    std::string elements;
    Projects after;
    bool showsGrid = false;
  } cases[] = {
      {element("project_save_as", toC), {{"A", {"A", 1}}, {"B", {"B", 2}}, {"C", {"Root", 0}}}},
      {openA + element("project_save_as", toC), {{"A", {"A", 1}}, {"B", {"B", 2}}, {"C", {"A", 1}}}},
      {openA + element("project_save_as", toC + there), {{"A", {"A", 1}}, {"B", {"B", 2}}, {"C", {"A", 1}}}},
      {openA + element("project_save_as", toB), {{"A", {"A", 1}}, {"B", {"A", 1}}}},
      {openA + element("project_save_as", toB + R"( save_with_results="false")"), {{"A", {"A", 1}}, {"B", {"A", 0}}}},
      {openA + element("change_solution_directory", quoted("directory_path", elsewhere.string())), old},
      {open("B") + element("change_solution_directory", quoted("directory_path", projects.string())), old},
      {element("project_delete", toB), {{"A", {"A", 1}}}},
      {openA, {{"A", {"A", 0}}, {"B", {"B", 2}}}, true},  // another grid than that of the results
  };
  int first = 1;  // of the calls that are tried: every ninth, in each case from another one on
  for (const auto& each : cases) {
    SCOPED_TRACE(each.elements);
    writeTextFile(scripts.path / "script.xml", "<script>" + each.elements + "</script>");
    const auto act = [&] { return run(each.showsGrid); };
    reset();
    // A run without a fault comes first: it tells how many calls there are to disturb, and shows
    // that `after` is what the script leads to.
    const int calls = runOnFaultyDisk(act).calls;
    EXPECT_EQ(list(), each.after);
    EXPECT_THAT(listHidden(), IsEmpty());
    // Counted after the undisturbed run, as the measure for the killed ones below.
    const std::size_t files = std::distance(fs::recursive_directory_iterator(user.directory.path), {});
    for (int i = first++; i <= calls; i += stride) {
      SCOPED_TRACE(i);
      reset();
      killBeforeCall(i, act);
      const Projects found = list();
      // A killed program has given no answer, so both states are right, but nothing between them.
      // If the new one is found, the number of files has to match as well, or something was left
      // behind that no project shows.
      EXPECT_TRUE(found == old || found == each.after);
      EXPECT_THAT(listHidden(), IsEmpty());
      EXPECT_TRUE(found == old ||
                  files == std::size_t(std::distance(fs::recursive_directory_iterator(user.directory.path), {})));
      for (const DiskFault fault : {DiskFault::oneFails, DiskFault::isFull}) {
        reset();
        const bool isDone = runOnFaultyDisk(act, fault, i).answer;
        // Here the program lives on and answers, and its answer must be true: the new state if it
        // reports success, and the old one, untouched, if it reports a failure.
        EXPECT_EQ(list(), isDone ? each.after : old);
      }
    }
  }
}

// Each saves under the names of the other, too, and deletes what it finds.
TEST_F(ProjectFaults, LoseNothingThatOneOfTwoProgramsHasSaved) {
  constexpr int rounds = 40;
  // Runs in both processes with another start, 1 or 1000. The numbers of their blocks and results
  // therefore do not overlap, and whatever is found can be traced to the one that saved it.
  const auto work = [&](int first) {
    std::mt19937 random(static_cast<unsigned>(first));
    const auto chooseName = [&] { return quoted("project_name", std::string(1, "ABC"[random() % 3])); };
    int saved = 0;
    for (int i = first; i < first + rounds; ++i) {
      const std::string block = "Block " + std::to_string(i), name = chooseName();
      Program program;
      // The other process may have this very project open, and then the refusal is right. Such a
      // round is skipped.
      if (program.run(makeBlock(block) + element("project_save_as", name)) != "") continue;
      ++saved;
      EXPECT_TRUE(writeResults(program, static_cast<float>(i)));
      const std::string copy = chooseName();
      // If the copy is refused, the program keeps the project that it had, so the reader looks
      // under the former name. In both cases the results must still be those of this round.
      const bool isCopied = program.run(element("project_save_as", copy)) == "";
      Program reader;  // a definition is read without a lock
      EXPECT_EQ(reader.run(element("project_new", R"( project_category="")" + (isCopied ? copy : name))), "");
      EXPECT_TRUE(reader.find(block.c_str()));
      EXPECT_EQ(readResults(program), i);
      // The answer is ignored: the project may be missing or open elsewhere. What matters is that
      // nothing gets lost which the other process is still using.
      program.run(element("project_delete", chooseName()));
    }
    return saved;
  };
  const pid_t other = fork();
  // The child leaves without running destructors, which would delete the folder that both are
  // using. Its failures are unknown to the parent, so they travel in the exit code.
  if (other == 0) _exit(work(1) > 0 && !HasFailure() ? 0 : 1);
  EXPECT_GT(work(1000), 0);
  // Starts as a failure, so that a wait that does not succeed is not taken for a good end.
  int status = 1;
  waitpid(other, &status, 0);
  EXPECT_EQ(status, 0);
  // The marks begin at 1, so a 0 means that a project has lost its results.
  for (const auto& [name, content] : list()) EXPECT_NE(content.second, 0) << name;
  EXPECT_THAT(listHidden(), IsEmpty());
}
