// Gives one setting of a block a new value. A window makes it with the setting that the user has changed, or with the
// table, the row and the column of a cell; a script names the setting and the value on the command's own element.
#pragma once

#include <memory>
#include <utility>

#include "commands/ArgumentNames.h"
#include "commands/SettingsDataSetCommands.h"

namespace zyncmd {

template <const SettingsBlock& block, class Argument>
class ModifySettingCommand : public SettingsDataSetCommand<block> {
 public:
  explicit ModifySettingCommand(zynscript::CommandArguments arguments)
      : SettingsDataSetCommand<block>(std::move(arguments)) {}
  template <std::derived_from<zyndata::Property> Setting, class... Place>
  explicit ModifySettingCommand(const Setting& changed, Place... place) {
    if constexpr (sizeof...(place) == 0) {
      add(this->arguments, std::make_unique<Argument>(changed, argumentNames::newValue));
    } else {
      add(this->arguments, std::make_unique<Argument>(changed, place...));
    }
  }

  // A value that is refused is not applied either: that would leave an empty step to undo.
  CommandDoResult doAction() override {
    zyndata::DataSet* const dataSet = this->getUneditedDataSet();
    if (!dataSet || !zynscript::argumentsTodataSet(this->arguments, *dataSet)) return CommandDoResult::failed;
    return this->apply(*dataSet) ? CommandDoResult::done : CommandDoResult::failed;
  }

  static std::unique_ptr<zynscript::Command> make(const zynscript::XMLNode& element) {
    auto newValue = Argument::constructFromXML(element, argumentNames::newValue);
    if (!newValue) return nullptr;
    zynscript::CommandArguments arguments;
    add(arguments, std::move(newValue));
    return std::make_unique<ModifySettingCommand>(std::move(arguments));
  }

 private:
  void describeEdit(zyndata::DataSet& edited) override {
    dynamic_cast<Argument&>(*this->arguments.front()).tellApart(zynscript::settingsOf(edited));
  }

  static void add(zynscript::CommandArguments& arguments, std::unique_ptr<Argument> newValue) {
    newValue->setSingleXMLNodeMode();
    arguments.push_back(std::move(newValue));
  }
};

class ModifySolverControlPropertyCommand final
    : public ModifySettingCommand<settings::solverControl, zynscript::NewValueCommandArgument> {
  using ModifySettingCommand::ModifySettingCommand;
};
class TableModifyRowSolverControlCommand final
    : public ModifySettingCommand<settings::solverControlTable, zynscript::NewTableValueCommandArgument> {
  using ModifySettingCommand::ModifySettingCommand;
};
class ModifyModelConfigPropertyCommand final
    : public ModifySettingCommand<settings::modelConfig, zynscript::NewValueCommandArgument> {
  using ModifySettingCommand::ModifySettingCommand;
};

}  // namespace zyncmd
