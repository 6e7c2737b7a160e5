// Gives nodes a new name: the same to all of them. What is allowed as a name is the model's business.
#pragma once

#include <string>

#include "commands/ArgumentNames.h"
#include "commands/NodeChangingCommand.h"

namespace zyncmd {

// Writes one new name into the data set of each node that the command changes. Kind settles how
// the nodes are named in a script, NamedDataSet which type of values has the name. initialize()
// has to run before doAction(): it finds the nodes and settles newName_, and without nodes
// doAction() fails. makeTheChange() then stores the name, and completeArguments() puts the name
// that the node really has into the arguments.
template <class Kind, class NamedDataSet>
class RenameCommand : public NodeChangingCommand<Kind> {
 public:
  void initialize() override {
    // A command made from arguments has the name among them already; appending would list it
    // twice.
    if (!this->madeFromArguments) {
      zynscript::append<zynscript::SimpleCommandArgument>(this->arguments, argumentNames::newName, newName_);
    }
    this->findNodes();
    // The constructor that takes arguments leaves newName_ empty; it is filled here.
    readArgument(this->arguments, argumentNames::newName, newName_);
  }
  CommandDoResult doAction() override {
    return this->editedNodes.empty() ? CommandDoResult::failed : NodeChangingCommand<Kind>::doAction();
  }

 protected:
  RenameCommand(std::string_view name, std::string newName, const Nodes& nodes)
      : NodeChangingCommand<Kind>(name, nodes), newName_(std::move(newName)) {}
  RenameCommand(std::string_view name, CommandArguments arguments)
      : NodeChangingCommand<Kind>(name, std::move(arguments)) {}

  bool makeTheChange(SelectionDependantState& values) override {
    // Null for values of another type, which stay untouched and are reported as not changed.
    auto* const set = dynamic_cast<NamedDataSet*>(values.getDataSet());
    if (set) set->name.setStoredValue(newName_);
    return set != nullptr;
  }

  // The model may have cut the name that it was given.
  void completeArguments(const GuiInterface& changed) override {
    for (auto& argument : this->arguments) {
      if (argument->getNameString() != argumentNames::newName) continue;
      // Replaced in its place, so the order of the arguments stays.
      argument = std::make_unique<zynscript::SimpleCommandArgument>(argumentNames::newName, changed.getNodeName());
    }
  }

  template <class C>
  static std::unique_ptr<C> makeFrom(const zynscript::XMLNode& element) {
    CommandArguments arguments;
    // Appended before the names of the nodes, the order that initialize() keeps too.
    const bool hasName =
        zynscript::append<zynscript::SimpleCommandArgument>(arguments, argumentNames::newName, element).hasValue();
    return Kind::readNames(element, arguments) && hasName ? std::make_unique<C>(std::move(arguments)) : nullptr;
  }

 private:
  std::string newName_;
};

}  // namespace zyncmd
