/*
 * Saves the project under a new name, or asks for a zoom-in that saves it under one. For both, a
 * script's name must be valid before a command is made, while the constructors take the name as
 * given and write the arguments for the log. Saving goes either to a category or to a directory,
 * and ProjectSaveAsCommand records only the one that applies.
 */
#include "commands/ProjectSaveCommands.h"

#include "commands/ArgumentNames.h"
#include "zynmisc/projectNameUtils.h"

template class zynscript::MakerOf<zyncmd::ProjectSaveAsCommand>;
template class zynscript::MakerOf<zyncmd::ZoomInSaveProjectCommand>;

namespace zyncmd {

using zynscript::append;
using zynscript::SimpleCommandArgument;
using zynscript::XMLNode;

namespace {

constexpr zynscript::CommandFlags savingProject{.canBeUndone = false, .mayTakeAWhile = true};

// A name under which a project can be saved.
bool readProjectName(const XMLNode& element, std::string& name) {
  // A missing name and an invalid one both give false, but only the invalid one is noted here.
  // `name` then still holds the refused text.
  if (!element.getAttribute(argumentNames::projectName, name)) return false;
  if (zynmisc::projectNameUtils::isProjectNameValid(name)) return true;
  zynscript::note("a project cannot have the name \"" + name + '"');
  return false;
}

}  // namespace

// The settings are copied at the end and not taken over as they are, because the full path of the
// directory is known only once its argument has been appended. When saving to a category, the
// directory stays empty in the copy.
ProjectSaveAsCommand::ProjectSaveAsCommand(const ProjectSaveData& settings) : Command(description_, {}, savingProject) {
  const auto add = [this](std::string_view name, const auto& value) {
    append<SimpleCommandArgument>(arguments, name, value);
  };
  add(argumentNames::projectName, settings.getProjectName());
  add(titleAttDescription_, settings.getProjectTitle());
  if (!settings.getProjectNotes().empty()) add(notesAttDescription_, settings.getProjectNotes());
  std::string directory;
  if (settings.isSaveToCategory()) {
    add(argumentNames::projectCategory, settings.getProjectCategory());
  } else {
    directory = append<zynscript::FilePathCommandArgument>(arguments, solutionDirectoryAttDescription_,
                                                           settings.getSolutionDirectory(), false)
                    .getArgumentValue();
  }
  add(saveWithResultsAttDescription_, settings.isSaveWithResults());
  settings_.emplace(settings.getProjectName(), settings.getProjectTitle(), settings.getProjectNotes(),
                    settings.isSaveToCategory(), directory, settings.getProjectCategory(),
                    settings.isSaveWithResults());
}

std::unique_ptr<zynscript::Command> ProjectSaveAsCommand::make(const XMLNode& element) {
  std::string name, title, notes, directory, category;
  // Results are saved along unless the script says otherwise.
  bool withResults = true, hasDirectory;
  {
    // Covers just the lookups in this block. The name is required and is therefore read after it.
    const zynscript::OptionalLookups optional;
    element.getAttribute(titleAttDescription_, title);
    element.getAttribute(notesAttDescription_, notes);
    element.getAttribute(argumentNames::projectCategory, category);
    element.getAttribute(saveWithResultsAttDescription_, withResults);
    hasDirectory = element.getPath(solutionDirectoryAttDescription_, directory);
  }
  if (!readProjectName(element, name)) return nullptr;
  // A directory wins over a category. A script that gives both saves to the directory, and the
  // category is dropped; one that gives no directory saves to a category, whether or not it names
  // one.
  if (hasDirectory) category.clear();
  return std::make_unique<ProjectSaveAsCommand>(
      ProjectSaveData(name, title, notes, !hasDirectory, directory, category, withResults));
}

CommandDoResult ProjectSaveAsCommand::doAction() {
  // The constructor has filled `settings_` in every case, so it can be read without a test.
  const bool isSaved = modelAccess(*this)->getGuiProjectInterfaceManager().saveAsProject(*settings_);
  return isSaved ? CommandDoResult::done : CommandDoResult::failed;
}

ZoomInSaveProjectCommand::ZoomInSaveProjectCommand(const std::string& projectName)
    : Command(description_, {}, savingProject), projectName_(projectName) {
  append<SimpleCommandArgument>(arguments, argumentNames::projectName, projectName);
}

std::unique_ptr<zynscript::Command> ZoomInSaveProjectCommand::make(const XMLNode& element) {
  std::string name;
  if (!readProjectName(element, name)) return nullptr;
  auto command = std::make_unique<ZoomInSaveProjectCommand>(name);
  // Only commands made from a script are marked so; the constructor alone does not do it.
  command->setZynscriptOperation();
  return command;
}

CommandDoResult ZoomInSaveProjectCommand::doAction() {
  auto& zoomIn = modelAccess(*this)->getGuiInterfaceManager().getGuiZoomInInterfaceManager();
  // The result is the answer to the request alone. Nothing here waits for the saving itself.
  return zoomIn.requestZoomIn(projectName_, byScript_) ? CommandDoResult::done : CommandDoResult::failed;
}

}  // namespace zyncmd
