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
    newValues_ = newValuesAmong(this->arguments);
    return NodeChangingCommand<Kind>::doAction();
  }

 protected:
  ModifyPropertyCommand(std::string_view name, std::unique_ptr<NewValue> newValue) : NodeChangingCommand<Kind>(name) {
    newValue->setSingleXMLNodeMode();
    this->fromSheet.push_back(std::move(newValue));
    this->reportsRefusal = false;
  }
  ModifyPropertyCommand(std::string_view name, CommandArguments arguments)
      : NodeChangingCommand<Kind>(name, std::move(arguments)) {
    this->reportsRefusal = false;
  }

  bool makeTheChange(SelectionDependantState& values) override {
    return applyNewValues(newValues_, *values.getDataSet());
  }

  // The model may have cut the name that it was given.
  void completeArguments(const GuiInterface& changed) override {
    for (const auto& argument : this->arguments) {
      auto* const value = dynamic_cast<NewValue*>(argument.get());
      if (value && value->getPropertyName() == argumentNames::name) value->setText(changed.getNodeName());
    }
  }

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
  zynscript::NewValues newValues_;  // among the arguments
};

}  // namespace zyncmd
