/*
 * Mirrors a project that is being gridded into a separate debug project and announces snapshots of
 * it. The level of detail is read once, when the single instance is built, and both operations
 * check it first. initDebugProject copies the settings and the records of the assemblies and the
 * domain, then hands the new Root Assembly to the snapshot tree. writeSnapshot derives the file
 * name and notifies the observers, who fetch project and path through getSnapshotTarget.
 */
#include "project/operations/ProjectDebugger.h"

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <limits>
#include <optional>

#include "base/EnvironmentSetup.h"
#include "files/NumberText.h"
#include "geometry/PRJOverAll.h"
#include "project/Project.h"
#include "project/operations/ProjectDescription.h"
#include "project/operations/SettingsRecords.h"
#include "records/RecordText.h"

namespace {

// What the text begins with; 0 without a number.
std::optional<int> readDetail() {
  const std::optional<std::string> text = readEnvironment("PROJECT_DEBUG_PDML");
  // An unset variable gives no level at all, which differs from level 0 for a text without a
  // number.
  if (!text) return std::nullopt;
  using Limits = std::numeric_limits<int>;
  // The number is read in 64 bits and clamped, so 5000000000 becomes the largest int instead of
  // wrapping round.
  return static_cast<int>(std::clamp<std::int64_t>(leadingInteger(*text).value_or(0), Limits::min(), Limits::max()));
}

std::string findTemporaryDirectory() {
  // The error code keeps a failed lookup from throwing. The path is then empty and the file name
  // stands alone, relative to the working directory.
  std::error_code none;
  return (std::filesystem::temp_directory_path(none) / "").string();
}

void nameAfter(Project& project, std::string_view name) {
  ProjectDescription description(project);
  ProjectRecord record = description.getProjectRecord();
  record.identity.setName(name);
  putText(record.title, name);
  description.setProjectRecord(record);
}

template <class Record, class Entity>
Record recordOf(const Entity& entity) {
  Record record;
  return entity.getRecord(record);
}

}  // namespace

// It stays when the process ends: its project still uses what goes before.
ProjectDebugger& ProjectDebugger::instance() {
  static ProjectDebugger& debugger = *std::unique_ptr<ProjectDebugger>(new ProjectDebugger).release();
  return debugger;
}

ProjectDebugger::ProjectDebugger() : SnapshotTree(readDetail()), directory_(findTemporaryDirectory()) {}
ProjectDebugger::~ProjectDebugger() = default;

void ProjectDebugger::initDebugProject(Project& source, int level) {
  if (!isLevelOn(level)) return;
  // The tree still points into the old debug project, which the next line destroys, so it has to
  // let go first.
  setRoot(nullptr);
  project_ = std::make_unique<Project>(Project::Roots::standard);
  ProjectDescription(*project_).setProjectRecord(ProjectDescription(source).getProjectRecord());
  SettingsRecords settings(*project_);
  settings.setModelData(recordOf<ModelDataRecord>(source.modelData));
  settings.setGlobalSettings(recordOf<GlobalSettingsRecord>(source.globalSettings));
  settings.setOverallControl(recordOf<OverallControlRecord>(source.overallControl));

  PRJGeometricModel &from = source.geometricModel, &model = project_->geometricModel;
  if (PRJAssembly* const system = from.getSystemAssembly()) model.replaceSystemAssembly(system->getObjectRecord(true));
  if (PRJAssembly* const root = from.getRootAssembly()) model.setRootAssembly(root->getObjectRecord(true));
  if (PRJOverAll* const domain = from.getDomain()) {
    // setSolutionDomain writes the new identity back into its argument, so it needs a record of
    // its own here.
    ObjectRecord record = domain->getObjectRecord(true);
    settings.setSolutionDomain(record);
  }
  model.getRootAssembly()->setRegistry(nullptr);  // nobody asks for its objects by serial
  setRoot(model.getRootAssembly());
}

void ProjectDebugger::writeSnapshot(std::string_view name, int level) {
  if (!isLevelOn(level)) return;
  // With the name "cells" and three snapshots before it, the file becomes "cells_3.pdml".
  // Snapshots without a name count too.
  file_ = "debug";
  if (!name.empty()) {
    file_ = std::string(name) + '_' + std::to_string(snapshots_);
    if (project_) nameAfter(*project_, file_);
  }
  file_ += ".pdml";
  // The file name must be complete by now, because observers ask for the target during this call.
  notify();
  ++snapshots_;
}
