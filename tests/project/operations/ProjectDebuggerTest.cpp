/*
 * Checks when ProjectDebugger writes snapshots of a project, how it names them and what the copied
 * project holds, and then how Subject treats observers that come and go during a notification. The
 * debugger is one shared instance, steered by an environment variable that each of its tests sets
 * first. Files attaches to it and notes one line per notification, which the tests compare with
 * the expected files.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <vector>

#include "geometry/PRJOverAll.h"
#include "geometry/PRJSolidCuboid.h"
#include "grid/PRJGrid.h"
#include "project/Project.h"
#include "project/operations/ProjectDebugger.h"
#include "project/operations/ProjectGrid.h"
#include "support/EnvironmentVariable.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Notes the files, and how many runs each shows.
struct Files : Observer {
  // The debugger outlives each test, so the destructor must detach again or the debugger would
  // keep a dangling observer.
  Files() { debugger.attach(*this); }
  ~Files() { debugger.detach(*this); }
  void update(Subject&) override {
    const auto [project, path] = debugger.getSnapshotTarget();
    std::ptrdiff_t runs = 0;
    // A snapshot can be written before there is a project; it then counts as 0 runs.
    if (project) {
      runs = std::ranges::count_if(project->geometricModel.getRootAssembly()->userChildren(), [](const auto& stage) {
        return std::string_view(stage->getName()).starts_with("nest_subspaces");
      });
    }
    written.push_back(path + ' ' + std::to_string(runs));
  }
  ProjectDebugger& debugger = ProjectDebugger::instance();
  std::vector<std::string> written;
};

struct Model {
  // Size, title and transient flag are set so that the copy can be told from the original and
  // checked for what it took over.
  Model() {
    project.getThermalDomain()->setGlobalSize({10, 10, 10}, 0);
    project.projectData.setTitle("Amplifier");
    ModelDataRecord model;
    model.transient = 1;
    project.modelData.setRecord(model);
  }
  Project project{Project::Roots::standard};
};

TEST(ProjectDebugger, DoesNothingUnlessItIsAskedTo) {
  const EnvironmentVariable off("PROJECT_DEBUG_PDML", {});
  Files files;
  Model model;
  calculateGrid(model.project);
  files.debugger.writeSnapshot("name");
  EXPECT_THAT(files.written, IsEmpty());
  EXPECT_EQ(files.debugger.getSnapshotTarget().project, nullptr);
}

TEST(ProjectDebugger, BeginsAnewWithEachRunAndNumbersItsFiles) {
  const EnvironmentVariable on("PROJECT_DEBUG_PDML", "1 and more");
  Files files;
  // If this counted, each file would be noted twice below.
  files.debugger.attach(files);  // a second time
  files.debugger.writeSnapshot("early");
  EXPECT_EQ(files.written.back(), (std::filesystem::temp_directory_path() / "early_0.pdml 0").string());
  files.written.clear();
  Model model;
  // Each run writes two files. The numbers go on from 1 to 4 over both runs, but each file shows
  // one run only, because the second does not add to the first.
  for (int run = 0; run < 2; ++run) calculateGrid(model.project);
  files.debugger.writeSnapshot();
  // Leaves no file, as the list below shows: the snapshot asks for 2 and the variable begins with
  // 1.
  files.debugger.writeSnapshot("detail", 2);
  EXPECT_THAT(files.written, ElementsAre(".//calculateGrid_1.pdml 1", ".//calculateGrid_2.pdml 1",
                                         ".//calculateGrid_3.pdml 1", ".//calculateGrid_4.pdml 1", ".//debug.pdml 1"));
  // This is the debugger's own project: its title is that of the last numbered file, while the
  // model keeps Amplifier.
  Project& project = *files.debugger.getSnapshotTarget().project;
  EXPECT_EQ(project.projectData.getTitle(), "calculateGrid_4");
  EXPECT_TRUE(project.modelData.isTransient());
  EXPECT_EQ(project.getThermalDomain()->getGlobalSize().x, 10);
  EXPECT_EQ(model.project.projectData.getTitle(), "Amplifier");
}

// Who leaves while the others are told hears nothing more.
TEST(Subject, TellsThoseWhoAreThere) {
  struct Watched : Subject {};
  struct Watcher : Observer {
    void update(Subject& subject) override {
      ++told;
      if (next) subject.detach(*next);
      if (late) subject.attach(*late);
    }
    int told = 0;
    Watcher *next = nullptr, *late = nullptr;
  };
  Watched watched;
  Watcher first, second, third, late;
  first.next = &second;
  first.late = &late;
  for (Watcher* watcher : {&first, &second, &third}) watched.attach(*watcher);
  watched.notify();
  // The first is told before the others, detaches the second and attaches the late one. The third
  // is still told, and the late one has to wait for the next notification.
  EXPECT_THAT((std::vector{first.told, second.told, third.told, late.told}), ElementsAre(1, 0, 1, 0));
}

}  // namespace
