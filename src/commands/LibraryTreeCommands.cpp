#include "commands/LibraryTreeCommands.h"

template class zynscript::MakerOf<zyncmd::CopyLibraryCommand>;
template class zynscript::MakerOf<zyncmd::CutLibraryCommand>;
template class zynscript::MakerOf<zyncmd::DeleteLibraryCommand>;
template class zynscript::MakerOf<zyncmd::RefreshLibraryCommand>;
template class zynscript::MakerOf<zyncmd::PasteLibraryCommand>;
template class zynscript::MakerOf<zyncmd::MoveLibraryNodeCommand>;
template class zynscript::MakerOf<zyncmd::CreateLibraryCommand>;
template class zynscript::MakerOf<zyncmd::ImportLibraryCommand>;
template class zynscript::MakerOf<zyncmd::ExportLibraryCommand>;
template class zynscript::MakerOf<zyncmd::CreateCategoryCommand>;
template class zynscript::MakerOf<zyncmd::CatalogCommand>;

namespace zyncmd {

using zynscript::append;
using zynscript::FilePathCommandArgument;
using zynscript::SimpleCommandArgument;

namespace {

zynscript::CommandFlags flagsOf(const LibraryAction& action) {
  return {.canBeUndone = false, .mayTakeAWhile = action.mayTakeAWhile, .isForProject = false};
}

}  // namespace

AbstractLibraryCommand::AbstractLibraryCommand(const LibraryAction& action, const LibraryAction::Entries& entries,
                                               LibraryAction::Texts texts)
    : Command(action.name, {}, flagsOf(action)),
      action_(action),
      given_(entries.begin(), entries.end()),
      texts_(std::move(texts)) {}

AbstractLibraryCommand::AbstractLibraryCommand(const LibraryAction& action, CommandArguments arguments)
    : Command(action.name, std::move(arguments), flagsOf(action)), action_(action) {}

bool AbstractLibraryCommand::read(const zynscript::XMLNode& element, const LibraryAction& action,
                                  CommandArguments& arguments) {
  bool hasAll = true;
  for (const auto& [name, mustBeLibrary] : action.entries) {
    const zynscript::XMLNode* const child = element.getChild(name);
    hasAll = hasAll && child;
    if (child) append<LibraryNameCommandArgument>(arguments, *child);
  }
  for (const auto& [name, isPath] : action.texts) {
    if (isPath) {
      append<FilePathCommandArgument>(arguments, name, element, false);
    } else {
      append<SimpleCommandArgument>(arguments, name, element);
    }
  }
  return hasAll;
}

void AbstractLibraryCommand::initialize() { madeFromArguments ? findEntries() : writeArguments(); }

void AbstractLibraryCommand::findEntries() {
  for (const auto& argument : arguments) {
    if (const auto* const entry = dynamic_cast<const LibraryNameCommandArgument*>(argument.get())) {
      entries_.push_back(entry->getGuiLibraryEntryInterface(*modelAccess(*this)));
    } else {
      texts_.push_back(dynamic_cast<const SimpleCommandArgument&>(*argument).getArgumentValue());
    }
  }
}

void AbstractLibraryCommand::writeArguments() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  auto& libraries = access.getGuiLibraryInterfaceManager();
  if (given_.empty()) entries_ = {access.getFirstSelectedLibrary()};
  for (const auto& entry : given_) {
    entries_.push_back(dynamic_cast<GuiLibraryEntryInterface*>(entry.findFirst(libraries)));
  }
  for (std::size_t i = 0; i < entries_.size(); ++i) {
    if (!entries_[i]) continue;
    append<LibraryNameCommandArgument>(arguments, action_.entries[i].name, entries_[i], libraries.getRootLibrary());
  }
  for (std::size_t i = 0; i < texts_.size(); ++i) {
    const auto& [name, isPath] = action_.texts[i];
    if (isPath) {
      texts_[i] = append<FilePathCommandArgument>(arguments, name, texts_[i], false).getArgumentValue();
    } else if (name != argumentNames::importType || !texts_[i].empty()) {
      append<SimpleCommandArgument>(arguments, name, texts_[i]);
    }
  }
}

CommandDoResult AbstractLibraryCommand::doAction() {
  const LibraryAction::Entries entries = std::exchange(entries_, {});
  for (std::size_t i = 0; i < action_.entries.size(); ++i) {
    const bool isLibrary = dynamic_cast<GuiLibraryInterface*>(entries.at(i));
    if (!entries[i] || (action_.entries[i].mustBeLibrary && !isLibrary)) return CommandDoResult::failed;
  }
  const bool isDone = action_.run(modelAccess(*this)->getGuiLibraryInterfaceManager(), entries, texts_);
  return isDone ? CommandDoResult::done : CommandDoResult::failed;
}

}  // namespace zyncmd
