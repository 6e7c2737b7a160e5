#include "commands/AttributePropertyCommands.h"

template class zynscript::MakerOf<zyncmd::ModifyAttributePropertyCommand>;
template class zynscript::MakerOf<zyncmd::TableModifyRowAttributeCommand>;
template class zynscript::MakerOf<zyncmd::TableCreateRowAttributeCommand>;
template class zynscript::MakerOf<zyncmd::TableDeleteRowAttributeCommand>;
template class zynscript::MakerOf<zyncmd::TableSelectRowsAttributeCommand>;

namespace zyncmd {
namespace {

using zynscript::NewTableValueCommandArgument;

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
