// Gives nodes a new name: the same to all of them. What is allowed as a name is the model's business.
#pragma once

#include <string>

#include "commands/ArgumentNames.h"
#include "commands/NodeChangingCommand.h"
#include "data/StringProperty.h"

namespace zyncmd {

template <class Kind, class NamedDataSet>
class RenameCommand : public NodeChangingCommand<Kind> {
 public:
  void initialize() override {
    if (!this->madeFromArguments) {
      zynscript::append<zynscript::SimpleCommandArgument>(this->arguments, argumentNames::newName, newName_);
    }
    this->findNodes();
    readArgument(this->arguments, argumentNames::newName, newName_);
  }
  CommandDoResult doAction() override {
    if (this->editedNodes.empty()) return CommandDoResult::failed;
    const auto* const renamed = this->editedNodes.front();
    this->ownDataSet();
    const CommandDoResult result = NodeChangingCommand<Kind>::doAction();
    if (result == CommandDoResult::done) logName(renamed->getNodeName());
    return result;
  }

 protected:
  RenameCommand(std::string_view name, std::string newName, const Nodes& nodes)
      : NodeChangingCommand<Kind>(name, nodes), newName_(std::move(newName)) {}
  RenameCommand(std::string_view name, CommandArguments arguments)
      : NodeChangingCommand<Kind>(name, std::move(arguments)) {}

  bool makeTheChange() override {
    auto* const set = dynamic_cast<NamedDataSet*>(this->selectionState->getDataSet());
    if (set) set->name.setStoredValue(newName_);
    return set != nullptr;
  }

  template <class C>
  static std::unique_ptr<C> makeFrom(const zynscript::XMLNode& element) {
    CommandArguments arguments;
    const bool hasName =
        zynscript::append<zynscript::SimpleCommandArgument>(arguments, argumentNames::newName, element).hasValue();
    Kind::readNames(element, arguments);
    return hasName ? std::make_unique<C>(std::move(arguments)) : nullptr;
  }

 private:
  // The model may have cut the name that it was given.
  void logName(const std::string& name) {
    for (auto& argument : this->arguments) {
      if (argument->getNameString() != argumentNames::newName) continue;
      argument = std::make_unique<zynscript::SimpleCommandArgument>(argumentNames::newName, name);
    }
  }

  std::string newName_;
};

}  // namespace zyncmd
