// Gives one setting of some nodes a new value. The property sheet makes it with the setting that the user has changed;
// a script names the setting, the value and the nodes.
#pragma once

#include <memory>
#include <utility>

#include "commands/ArgumentNames.h"
#include "commands/NodeChangingCommand.h"

namespace zyncmd {

template <class Kind>
class ModifyPropertyCommand : public NodeChangingCommand<Kind> {
 public:
  using NewValue = zynscript::NewValueCommandArgument;

  void initialize() override {}  // the nodes are found when it is done

  CommandDoResult doAction() override {
    this->findNodes();
    if (newValue_) {
      newValue_->setSingleXMLNodeMode();
      this->arguments.push_back(std::move(newValue_));
    } else if (!this->editedNodes.empty()) {
      DataSet* const dataSet = this->ownDataSet();
      if (!dataSet || !argumentsTodataSet(this->arguments, *dataSet)) return CommandDoResult::failed;
    }
    const auto* const first = this->editedNodes.empty() ? nullptr : this->editedNodes.front();
    const CommandDoResult result = NodeChangingCommand<Kind>::doAction();
    if (first && result == CommandDoResult::done) logName(*first);
    return result;
  }

 protected:
  ModifyPropertyCommand(std::string_view name, std::unique_ptr<NewValue> newValue)
      : NodeChangingCommand<Kind>(name), newValue_(std::move(newValue)) {}
  ModifyPropertyCommand(std::string_view name, CommandArguments arguments)
      : NodeChangingCommand<Kind>(name, std::move(arguments)) {}

  bool makeTheChange() override { return true; }

  // From an element, with the new value that the kind of argument reads from it; null without one.
  template <class C, class Argument>
  static std::unique_ptr<C> makeFrom(const zynscript::XMLNode& element) {
    std::unique_ptr<NewValue> newValue = Argument::constructFromXML(element, argumentNames::newValue);
    CommandArguments arguments;
    Kind::readNames(element, arguments);
    if (!newValue) return nullptr;
    newValue->setSingleXMLNodeMode();
    arguments.push_back(std::move(newValue));
    return std::make_unique<C>(std::move(arguments));
  }

 private:
  // The model may have cut the name that it was given.
  void logName(const zyncoreinterface::GuiInterface& node) {
    for (const auto& argument : this->arguments) {
      auto* const value = dynamic_cast<NewValue*>(argument.get());
      if (value && value->getPropertyName() == argumentNames::name) value->setText(node.getNodeName());
    }
  }

  std::unique_ptr<NewValue> newValue_;  // made by the sheet: for the log, since the setting has its value already
};

}  // namespace zyncmd
