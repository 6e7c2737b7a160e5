/*
 * Gives the shared renaming its form for geometry: the constructors add only the script name, one
 * of them wrapping its single node in a list, and make() relies on makeFrom().
 */
#include "commands/RenameGeometryCommand.h"

template class zynscript::MakerOf<zyncmd::RenameGeometryCommand>;

namespace zyncmd {

RenameGeometryCommand::RenameGeometryCommand(std::string newName, zyninterface::GuiGeometryNodeInterface& node)
    : RenameCommand(description_, std::move(newName), {&node}) {}

RenameGeometryCommand::RenameGeometryCommand(CommandArguments arguments)
    : RenameCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> RenameGeometryCommand::make(const zynscript::XMLNode& element) {
  return makeFrom<RenameGeometryCommand>(element);
}

}  // namespace zyncmd
