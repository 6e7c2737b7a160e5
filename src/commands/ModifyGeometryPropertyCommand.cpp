#include "commands/ModifyGeometryPropertyCommand.h"

template class zynscript::MakerOf<zyncmd::ModifyGeometryPropertyCommand>;

namespace zyncmd {

ModifyGeometryPropertyCommand::ModifyGeometryPropertyCommand(const zyndata::Property& property)
    : ModifyPropertyCommand(description_, std::make_unique<NewValue>(property, argumentNames::newValue)) {}

ModifyGeometryPropertyCommand::ModifyGeometryPropertyCommand(CommandArguments arguments)
    : ModifyPropertyCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> ModifyGeometryPropertyCommand::make(const zynscript::XMLNode& element) {
  return makeFrom<ModifyGeometryPropertyCommand, NewValue>(element);
}

}  // namespace zyncmd
