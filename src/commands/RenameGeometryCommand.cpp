#include "commands/RenameGeometryCommand.h"

namespace zyncmd {
namespace {

const zynscript::MakerOf<RenameGeometryCommand> maker;

}  // namespace

RenameGeometryCommand::RenameGeometryCommand(std::string newName, zyninterface::GuiGeometryNodeInterface& node)
    : RenameCommand(description_, std::move(newName), {&node}) {}

RenameGeometryCommand::RenameGeometryCommand(CommandArguments arguments)
    : RenameCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> RenameGeometryCommand::make(const zynscript::XMLNode& element) {
  return makeFrom<RenameGeometryCommand>(element);
}

}  // namespace zyncmd
