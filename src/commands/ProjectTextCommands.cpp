/*
 * Turns a ProjectAction row into a working command. The constructor makes one argument of each
 * text, readTexts() collects the same texts from a script element in the order of the row, and
 * doAction() hands them to the row's operation on the project manager. The instantiations below do
 * this for each concrete command.
 */
#include "commands/ProjectTextCommands.h"

template class zynscript::MakerOf<zyncmd::ProjectLoadCommand>;
template class zynscript::MakerOf<zyncmd::ProjectNewCommand>;
template class zynscript::MakerOf<zyncmd::ProjectDeleteCommand>;
template class zynscript::MakerOf<zyncmd::ProjectUnlockCommand>;
template class zynscript::MakerOf<zyncmd::ChangeSolutionDirectoryCommand>;
template class zynscript::MakerOf<zyncmd::ProjectDeleteTemplateCommand>;
template class zynscript::MakerOf<zyncmd::ProjectSetDefaultCommand>;
template class zynscript::MakerOf<zyncmd::ProjectSaveCommand>;

namespace zyncmd {

AbstractProjectActionCommand::AbstractProjectActionCommand(const ProjectAction& action, std::vector<std::string> texts)
    : Command(action.name, {},
              {.canBeUndone = false,
               .clearsStack = action.clearsStack,
               .mayTakeAWhile = true,
               .isForProject = action.isForProject}),
      action_(action),
      texts_(std::move(texts)) {
  // The names come from the row by the index of the text, so there may not be more texts than the
  // row has names.
  for (std::size_t i = 0; i < texts_.size(); ++i) {
    using zynscript::append;
    if (action.takesPath) {
      const auto& path = append<zynscript::FilePathCommandArgument>(arguments, action.texts[i], texts_[i], false);
      // The operation gets the path as the argument holds it, not as it was passed in.
      texts_[i] = path.getArgumentValue();
    } else {
      append<zynscript::SimpleCommandArgument>(arguments, action.texts[i], texts_[i]);
    }
  }
}

bool AbstractProjectActionCommand::readTexts(const zynscript::XMLNode& element, const ProjectAction& action,
                                             std::vector<std::string>& texts) {
  bool hasAll = true;
  for (const std::string_view name : action.texts) {
    std::string& text = texts.emplace_back();
    // The read stands left of hasAll, so it also runs after a miss: without a category the name is
    // still read, and the result is false.
    hasAll = (action.takesPath ? element.getPath(name, text) : element.getAttribute(name, text)) && hasAll;
  }
  return hasAll;
}

CommandDoResult AbstractProjectActionCommand::doAction() {
  if (action_.run(modelAccess(*this)->getGuiProjectInterfaceManager(), texts_)) return CommandDoResult::done;
  // back() needs at least one text. The row without texts, project_save, has message 0 and so
  // never gets there.
  return action_.message == 0 ? CommandDoResult::failed : fail(action_.message, texts_.back());
}

}  // namespace zyncmd
