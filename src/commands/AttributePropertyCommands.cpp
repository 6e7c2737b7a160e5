#include "commands/AttributePropertyCommands.h"

namespace zyncmd {
namespace {

using zynscript::MakerOf;
using zynscript::NewTableValueCommandArgument;

const MakerOf<ModifyAttributePropertyCommand> modifyMaker;
const MakerOf<TableModifyRowAttributeCommand> modifyRowMaker;
const MakerOf<TableCreateRowAttributeCommand> createRowMaker;
const MakerOf<TableDeleteRowAttributeCommand> deleteRowMaker;
const MakerOf<TableSelectRowsAttributeCommand> selectRowsMaker;

}  // namespace

ModifyAttributePropertyCommand::ModifyAttributePropertyCommand(const zyndata::Property& property)
    : ModifyPropertyCommand(description_, std::make_unique<NewValue>(property, argumentNames::newValue)) {}

ModifyAttributePropertyCommand::ModifyAttributePropertyCommand(CommandArguments arguments)
    : ModifyPropertyCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> ModifyAttributePropertyCommand::make(const zynscript::XMLNode& element) {
  return makeFrom<ModifyAttributePropertyCommand, NewValue>(element);
}

TableModifyRowAttributeCommand::TableModifyRowAttributeCommand(const zyndata::TableProperty& table, int row, int column)
    : ModifyPropertyCommand(description_, std::make_unique<NewTableValueCommandArgument>(table, row, column)) {}

TableModifyRowAttributeCommand::TableModifyRowAttributeCommand(CommandArguments arguments)
    : ModifyPropertyCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> TableModifyRowAttributeCommand::make(const zynscript::XMLNode& element) {
  if (!element.getChild(argumentNames::attributeName)) return nullptr;
  return makeFrom<TableModifyRowAttributeCommand, NewTableValueCommandArgument>(element);
}

}  // namespace zyncmd
