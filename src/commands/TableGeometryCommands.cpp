#include "commands/TableGeometryCommands.h"

template class zynscript::MakerOf<zyncmd::TableCreateRowGeometryCommand>;
template class zynscript::MakerOf<zyncmd::TableDeleteRowGeometryCommand>;
template class zynscript::MakerOf<zyncmd::TableModifyRowGeometryCommand>;

namespace zyncmd {

TableModifyRowGeometryCommand::TableModifyRowGeometryCommand(const zyndata::TableProperty& table, int row, int column)
    : ModifyPropertyCommand(description_,
                            std::make_unique<zynscript::NewTableValueCommandArgument>(table, row, column)) {}

TableModifyRowGeometryCommand::TableModifyRowGeometryCommand(CommandArguments arguments)
    : ModifyPropertyCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> TableModifyRowGeometryCommand::make(const zynscript::XMLNode& element) {
  return makeFrom<TableModifyRowGeometryCommand, zynscript::NewTableValueCommandArgument>(element);
}

}  // namespace zyncmd
