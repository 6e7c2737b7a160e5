// Projects and their results stay whole when the disk is full or a program dies, whatever it is doing.
#include <gmock/gmock.h>

#include "StoredProjects.h"
#include "grid/PRJGrid.h"
#include "solution/PDSolution.h"
#include "support/DiskFaults.h"

namespace fs = std::filesystem;

namespace {

using testing::IsEmpty;

constexpr std::uint32_t temperature = 7;
constexpr int stride = 9;

struct ProjectFaults : testing::Test {
  const EnvironmentVariable memory{"TMPDIR", fs::is_directory("/dev/shm") ? "/dev/shm" : "/tmp"};
  UserDirectory user;
  const fs::path projects = user.directory.path / "projects", elsewhere = user.directory.path / "results";
  TemporaryDirectory before;

  static std::string element(const std::string& name, const std::string& attributes) {
    return '<' + name + attributes + "/>";
  }
  static std::string quoted(const std::string& name, const std::string& value) {
    return ' ' + name + "=\"" + value + '"';
  }
  // A project whose block and whose results tell which one it is.
  static void make(const char* name, float mark) {
    Program program;
    ASSERT_EQ(program.run(R"(<create_geometry geometry_type="cuboid"/><rename_geometry new_name=")" +
                          std::string(name) + R"("><geometry_name name="Block"/></rename_geometry>)"),
              "");
    ASSERT_EQ(program.run(element("project_save_as", quoted("project_name", name))), "");
    PDSolution& solution = *program.host.getGuiProjectInterfaceManager().getSolution();
    const PRJGridList lines(std::vector<float>{0, 1}, 1);
    ASSERT_TRUE(solution.writeGridTree(PRJGrid(PRJKeyPointList({lines, lines, lines}))));
    PSDField field(1, 1, 1);
    field.fill(mark);
    ASSERT_TRUE(solution.getMsp(0)->writeField(SnapShot::end, temperature, field));
  }
  // For each project its block and its results, 0 without any.
  std::map<std::string, std::pair<std::string, float>> list() const {
    std::map<std::string, std::pair<std::string, float>> found;
    for (const fs::directory_entry& entry : fs::directory_iterator(projects)) {
      const std::string name = entry.path().filename();
      if (name.starts_with('.')) continue;
      Program program;
      EXPECT_EQ(program.run(element("project_load", quoted("project_name", name))), "");
      auto& [block, mark] = found[name];
      std::istringstream lines(program.tree());
      for (std::string line; std::getline(lines, line);) std::istringstream(line) >> block;
      PDSolution* const solution = program.host.getGuiProjectInterfaceManager().getSolution();
      const auto field = solution ? solution->getMsp(0)->readField(SnapShot::end, temperature) : std::nullopt;
      if (field) mark = field->data()[0];
    }
    return found;
  }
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

}  // namespace

TEST_F(ProjectFaults, LeaveEachProjectWithItsOwnResults) {
  make("A", 1);
  make("B", 2);
  {
    Program program;
    ASSERT_EQ(program.run(element("project_load", quoted("project_name", "B")) +
                          element("change_solution_directory", quoted("directory_path", elsewhere.string()))),
              "");
  }
  fs::copy(user.directory.path, before.path, fs::copy_options::recursive);
  using Projects = std::map<std::string, std::pair<std::string, float>>;
  const Projects old = {{"A", {"A", 1}}, {"B", {"B", 2}}};
  ASSERT_EQ(list(), old);

  const std::string toB = quoted("project_name", "B"), toC = quoted("project_name", "C"),
                    there = quoted("solution_directory", elsewhere.string());
  const struct {
    std::string open, element;
    Projects after;
  } cases[] = {
      {"A", element("project_save_as", toC), {{"A", {"A", 1}}, {"B", {"B", 2}}, {"C", {"A", 1}}}},
      {"A", element("project_save_as", toC + there), {{"A", {"A", 1}}, {"B", {"B", 2}}, {"C", {"A", 1}}}},
      {"A", element("project_save_as", toB), {{"A", {"A", 1}}, {"B", {"A", 1}}}},
      {"A", element("project_save_as", toB + R"( save_with_results="false")"), {{"A", {"A", 1}}, {"B", {"A", 0}}}},
      {"A", element("change_solution_directory", quoted("directory_path", elsewhere.string())), old},
      {"B", element("change_solution_directory", quoted("directory_path", projects.string())), old},
      {"", element("project_delete", toB), {{"A", {"A", 1}}}},
  };
  int first = 1;  // of the calls that are tried: every ninth, in each case from another one on
  for (const auto& each : cases) {
    SCOPED_TRACE(each.element);
    const auto act = [&] {
      Program program;
      const std::string load = element("project_load", quoted("project_name", each.open));
      return (each.open.empty() || program.run(load) == "") && program.run(each.element) == "";
    };
    reset();
    const int calls = runOnFaultyDisk(act).calls;
    EXPECT_EQ(list(), each.after);
    EXPECT_THAT(listHidden(), IsEmpty());
    const std::size_t files = std::distance(fs::recursive_directory_iterator(user.directory.path), {});
    for (int i = first++; i <= calls; i += stride) {
      SCOPED_TRACE(i);
      reset();
      killBeforeCall(i, act);
      const Projects found = list();
      EXPECT_TRUE(found == old || found == each.after);
      EXPECT_THAT(listHidden(), IsEmpty());
      EXPECT_TRUE(found == old ||
                  files == std::size_t(std::distance(fs::recursive_directory_iterator(user.directory.path), {})));
      for (const DiskFault fault : {DiskFault::oneFails, DiskFault::isFull}) {
        reset();
        const bool isDone = runOnFaultyDisk(act, fault, i).answer;
        EXPECT_EQ(list(), isDone ? each.after : old);
      }
    }
  }
}

TEST_F(ProjectFaults, OutlastOtherProgramsThatDeleteThem) {
  const std::string save = element("project_save_as", quoted("project_name", "A"));
  const pid_t other = fork();
  if (other == 0) {
    Program program;
    while (getppid() != 1) program.run(element("project_delete", quoted("project_name", "A")));
    _exit(0);
  }
  int saved = 0;
  for (int i = 0; i < 40; ++i) {
    Program program;
    if (program.run(save) != "") continue;
    ++saved;
    Program reader;  // a definition is read without a lock
    EXPECT_EQ(reader.run(R"(<project_new project_category="" project_name="A"/>)"), "");
  }
  kill(other, SIGKILL);
  waitpid(other, nullptr, 0);
  EXPECT_GT(saved, 0);
}
