#include "commands/TableGeometryCommands.h"

namespace zyncmd {
namespace {

using zynscript::append;
using zynscript::SimpleCommandArgument;
using zynscript::XMLNode;

const zynscript::MakerOf<TableCreateRowGeometryCommand> createMaker;
const zynscript::MakerOf<TableDeleteRowGeometryCommand> deleteMaker;
const zynscript::MakerOf<TableModifyRowGeometryCommand> modifyMaker;

}  // namespace

TableCreateRowGeometryCommand::TableCreateRowGeometryCommand(const zyndata::TableProperty& table)
    : TableRowCommand(description_, table) {}

TableCreateRowGeometryCommand::TableCreateRowGeometryCommand(CommandArguments arguments)
    : TableRowCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> TableCreateRowGeometryCommand::make(const XMLNode& element) {
  CommandArguments arguments;
  append<SimpleCommandArgument>(arguments, argumentNames::propertyName, element);
  GeometryKind::readNames(element, arguments);
  return std::make_unique<TableCreateRowGeometryCommand>(std::move(arguments));
}

TableDeleteRowGeometryCommand::TableDeleteRowGeometryCommand(const zyndata::TableProperty& table, int row)
    : TableRowCommand(description_, table) {
  append<SimpleCommandArgument>(described_, argumentNames::row, row);
}

TableDeleteRowGeometryCommand::TableDeleteRowGeometryCommand(CommandArguments arguments)
    : TableRowCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> TableDeleteRowGeometryCommand::make(const XMLNode& element) {
  int row;
  const bool hasRow = element.getAttribute(argumentNames::row, row);
  CommandArguments arguments;
  append<SimpleCommandArgument>(arguments, argumentNames::propertyName, element);
  append<SimpleCommandArgument>(arguments, argumentNames::row, element);
  GeometryKind::readNames(element, arguments);
  return hasRow ? std::make_unique<TableDeleteRowGeometryCommand>(std::move(arguments)) : nullptr;
}

TableModifyRowGeometryCommand::TableModifyRowGeometryCommand(const zyndata::TableProperty& table, int row, int column)
    : ModifyPropertyCommand(description_,
                            std::make_unique<zynscript::NewTableValueCommandArgument>(table, row, column)) {}

TableModifyRowGeometryCommand::TableModifyRowGeometryCommand(CommandArguments arguments)
    : ModifyPropertyCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> TableModifyRowGeometryCommand::make(const XMLNode& element) {
  return makeFrom<TableModifyRowGeometryCommand, zynscript::NewTableValueCommandArgument>(element);
}

}  // namespace zyncmd
