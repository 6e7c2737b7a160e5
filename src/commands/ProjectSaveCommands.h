// Saving the open project under a new name, and asking for a part of it as a project of its own. Saving it in its place
// stands among the commands of ProjectTextCommands.h.
#pragma once

#include <optional>

#include "commands/ZynCmdModelAccess.h"
#include "project/ProjectSaveData.h"

namespace zyncmd {

class ProjectSaveAsCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "project_save_as", titleAttDescription_ = "project_title",
                                    notesAttDescription_ = "project_notes",
                                    solutionDirectoryAttDescription_ = "solution_directory",
                                    saveWithResultsAttDescription_ = "save_with_results";

  explicit ProjectSaveAsCommand(const ProjectSaveData& settings);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  CommandDoResult doAction() override;

 private:
  std::optional<ProjectSaveData> settings_;  // with the whole path of the solution
};

// The surroundings of what is selected become a project of that name.
class ZoomInSaveProjectCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "zoom_in_save_project";

  explicit ZoomInSaveProjectCommand(const std::string& projectName);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void setZynscriptOperation() { byScript_ = true; }
  CommandDoResult doAction() override;

 private:
  std::string projectName_;
  bool byScript_ = false;
};

}  // namespace zyncmd
