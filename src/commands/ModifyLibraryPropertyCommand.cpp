#include "commands/ModifyLibraryPropertyCommand.h"

template class zynscript::MakerOf<zyncmd::ModifyLibraryPropertyCommand>;

namespace zyncmd {

ModifyLibraryPropertyCommand::ModifyLibraryPropertyCommand(const zyndata::Property& property)
    : ModifyPropertyCommand(description_, std::make_unique<NewValue>(property, argumentNames::newValue)) {
  flags.isForProject = false;
}

ModifyLibraryPropertyCommand::ModifyLibraryPropertyCommand(CommandArguments arguments)
    : ModifyPropertyCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> ModifyLibraryPropertyCommand::make(const zynscript::XMLNode& element) {
  auto command = makeFrom<ModifyLibraryPropertyCommand, NewValue>(element);
  const bool namesEntries = command && command->arguments.size() > 1;  // beside the new value
  return namesEntries ? std::move(command) : nullptr;
}

CommandDoResult ModifyLibraryPropertyCommand::doAction() {
  const CommandDoResult result = ModifyPropertyCommand::doAction();
  return result == CommandDoResult::done && holdsUndoData() ? result : CommandDoResult::failed;
}

}  // namespace zyncmd
