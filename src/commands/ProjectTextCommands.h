// The commands that hand some texts to one operation of the project manager. Each is a row: its name in scripts, its
// texts, and the operation. None can be undone.
#pragma once

#include <concepts>
#include <span>

#include "commands/ArgumentNames.h"
#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

struct ProjectAction {
  using Manager = zyninterface::GuiProjectInterfaceManager;
  using Texts = std::span<const std::string>;

  std::string_view name;
  std::span<const std::string_view> texts;  // the attributes, in the order of the log
  bool (*run)(Manager& manager, Texts texts);
  int message = 0;  // the case that is reported with the last text when the manager refuses; 0: none
  bool clearsStack = false;
  bool isForProject = false;  // for the open one, and no other
  bool takesPath = false;     // its text is one
};

class AbstractProjectActionCommand : public zynscript::Command {
 public:
  CommandDoResult doAction() override;

 protected:
  AbstractProjectActionCommand(const ProjectAction& action, std::vector<std::string> texts);
  // False, when all have been asked for, where one is missing.
  static bool readTexts(const zynscript::XMLNode& element, const ProjectAction& action,
                        std::vector<std::string>& texts);

 private:
  const ProjectAction& action_;
  std::vector<std::string> texts_;
};

template <const ProjectAction& action>
class ProjectActionCommand : public AbstractProjectActionCommand {
 public:
  static constexpr std::string_view description_ = action.name;

  template <std::convertible_to<std::string>... Texts>
  requires(sizeof...(Texts) == action.texts.size()) explicit ProjectActionCommand(const Texts&... texts)
      : AbstractProjectActionCommand(action, {std::string(texts)...}) {}
  explicit ProjectActionCommand(std::vector<std::string> texts)  // as many as the row has
      : AbstractProjectActionCommand(action, std::move(texts)) {}

  static std::unique_ptr<Command> make(const zynscript::XMLNode& element) {
    std::vector<std::string> texts;
    return readTexts(element, action, texts) ? std::make_unique<ProjectActionCommand>(std::move(texts)) : nullptr;
  }
};

namespace projectActions {

using Projects = ProjectAction::Manager;
using Texts = ProjectAction::Texts;

inline constexpr std::string_view projectName[] = {argumentNames::projectName},
                                  definition[] = {argumentNames::projectCategory, argumentNames::projectName},
                                  directoryPath[] = {"directory_path"};

// What stands on the undo stack belongs to the project that was open before.
inline constexpr ProjectAction load{"project_load", projectName,
                                    [](Projects& projects, Texts texts) { return projects.loadProject(texts[0]); }, 105,
                                    true};
inline constexpr ProjectAction startNew{
    "project_new", definition,
    [](Projects& projects, Texts texts) { return projects.loadProjectDefinition(texts[0], texts[1]); }, 105, true};
inline constexpr ProjectAction remove{"project_delete", projectName,
                                      [](Projects& projects, Texts texts) { return projects.deleteProject(texts[0]); },
                                      104};
inline constexpr ProjectAction unlock{"project_unlock", projectName,
                                      [](Projects& projects, Texts texts) { return projects.unlockProject(texts[0]); }};
inline constexpr ProjectAction changeDirectory{
    "change_solution_directory",
    directoryPath,
    [](Projects& projects, Texts texts) { return projects.changeSolutionDirectory(texts[0]); },
    0,
    true,
    true,
    true};
inline constexpr ProjectAction removeDefinition{
    "project_delete_template", definition,
    [](Projects& projects, Texts texts) { return projects.deleteProjectDefinition(texts[0], texts[1]); }, 0, true};
inline constexpr ProjectAction setDefault{
    "project_set_default", definition,
    [](Projects& projects, Texts texts) { return projects.setDefaultProjectDefinition(texts[0], texts[1]); }, 0, true};
inline constexpr ProjectAction save{
    "project_save", {}, [](Projects& projects, Texts) { return projects.saveProject(); }, 0, false, true};

}  // namespace projectActions

class ProjectLoadCommand final : public ProjectActionCommand<projectActions::load> {
  using ProjectActionCommand::ProjectActionCommand;
};
// From a definition, or an empty one without a name.
class ProjectNewCommand final : public ProjectActionCommand<projectActions::startNew> {
  using ProjectActionCommand::ProjectActionCommand;
};
class ProjectDeleteCommand final : public ProjectActionCommand<projectActions::remove> {
  using ProjectActionCommand::ProjectActionCommand;
};
class ProjectUnlockCommand final : public ProjectActionCommand<projectActions::unlock> {
  using ProjectActionCommand::ProjectActionCommand;
};
class ChangeSolutionDirectoryCommand final : public ProjectActionCommand<projectActions::changeDirectory> {
  using ProjectActionCommand::ProjectActionCommand;
};
class ProjectDeleteTemplateCommand final : public ProjectActionCommand<projectActions::removeDefinition> {
  using ProjectActionCommand::ProjectActionCommand;
};
class ProjectSetDefaultCommand final : public ProjectActionCommand<projectActions::setDefault> {
  using ProjectActionCommand::ProjectActionCommand;
};
class ProjectSaveCommand final : public ProjectActionCommand<projectActions::save> {
  using ProjectActionCommand::ProjectActionCommand;
};

}  // namespace zyncmd
