// Gives one setting of some nodes a new value. The property sheet makes it with the setting that the user has changed;
// a script names the setting, the value and the nodes.
#pragma once

#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>

#include "commands/ArgumentNames.h"
#include "commands/NodeChangingCommand.h"

namespace zyncmd {

// The kind of argument tells whether it is a setting of its own or the cell of a table.
template <class Kind, class NewValue, const std::string_view& name>
class ModifyPropertyCommand : public NodeChangingCommand<Kind> {
 public:
  static constexpr std::string_view description_ = name;

  // The setting has its new value in the data set of the present selection; so has the cell of a table.
  explicit ModifyPropertyCommand(const zyndata::Property& setting)
      : ModifyPropertyCommand(std::make_unique<NewValue>(setting, argumentNames::newValue)) {}
  ModifyPropertyCommand(const zyndata::TableProperty& table, int row, int column)
      : ModifyPropertyCommand(std::make_unique<NewValue>(table, row, column)) {}
  explicit ModifyPropertyCommand(CommandArguments arguments) : NodeChangingCommand<Kind>(name, std::move(arguments)) {
    this->reportsRefusal = false;
  }

  static std::unique_ptr<zynscript::Command> make(const zynscript::XMLNode& element) {
    auto newValue = NewValue::constructFromXML(element, argumentNames::newValue);
    CommandArguments arguments;
    if (!Kind::readNames(element, arguments) || !newValue) return nullptr;
    newValue->setSingleXMLNodeMode();
    arguments.push_back(std::move(newValue));
    return std::make_unique<ModifyPropertyCommand>(std::move(arguments));
  }

  void initialize() override {}  // the nodes are found when it is done

  CommandDoResult doAction() override {
    this->findNodes();
    newValues_ = newValuesAmong(this->arguments);
    const bool isAnyFound = !this->editedNodes.empty();
    const CommandDoResult result = NodeChangingCommand<Kind>::doAction();
    const bool isDone = isAnyFound && result == CommandDoResult::done;
    return isOfLibrary && !isDone ? CommandDoResult::failed : result;
  }

 protected:
  bool makeTheChange(SelectionDependantState& values) override {
    return applyNewValues(newValues_, *values.getDataSet());
  }

  // The model may have cut the name that it was given.
  void completeArguments(const GuiInterface& changed) override {
    for (const auto& argument : this->arguments) {
      auto* const value = dynamic_cast<zynscript::NewValueCommandArgument*>(argument.get());
      if (value && value->getPropertyName() == argumentNames::name) value->setText(changed.getNodeName());
    }
  }

 private:
  static constexpr bool isOfLibrary = std::is_same_v<Kind, LibraryKind>;

  explicit ModifyPropertyCommand(std::unique_ptr<NewValue> edited) : NodeChangingCommand<Kind>(name) {
    edited->setSingleXMLNodeMode();
    this->fromSheet.push_back(std::move(edited));
    this->reportsRefusal = false;
    this->flags.isForProject = !isOfLibrary;
  }

  zynscript::NewValues newValues_;  // among the arguments
};

}  // namespace zyncmd
