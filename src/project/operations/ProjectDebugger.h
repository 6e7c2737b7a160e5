// The stages of grid runs, kept as snapshots of a project of their own, the debug project. This is for whoever develops
// the generator: "PROJECT_DEBUG_PDML" holds the level of detail, and without that variable nothing is done here. The
// library writes no file. It names one and tells the observers, and the host's writes the debug project there.
//
//   class Files : public Observer {
//     void update(Subject&) override { write(ProjectDebugger::instance().getSnapshotTarget()); }
//   };
//
// There is one for the process, used by one thread at a time. Its numbers go on from run to run.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "base/Subject.h"
#include "gridding/SnapshotTree.h"

class Project;

class ProjectDebugger final : public SnapshotTree, public Subject {
 public:
  static ProjectDebugger& instance();
  ~ProjectDebugger() override;

  // A new debug project with the settings of another project, and without its geometry.
  void initDebugProject(Project& source, int level = 0);
  void setDumpDirectory(std::string directory) { directory_ = std::move(directory); }  // with its separator

  // Names the debug project and its file after the snapshot, with a number behind it, and tells the observers. Without
  // a name the file is "debug.pdml".
  void writeSnapshot(std::string_view name = {}, int level = 0) override;

  struct Target {
    Project* project = nullptr;  // null before the first run
    std::string path;
  };
  Target getSnapshotTarget() const { return {project_.get(), directory_ + file_}; }

 private:
  ProjectDebugger();

  std::unique_ptr<Project> project_;
  std::string directory_;  // at first the one for temporary files
  std::string file_;
  int snapshots_ = 0;
};
