#include "commands/ModifyGeometryPropertyCommand.h"

namespace zyncmd {
namespace {

const zynscript::MakerOf<ModifyGeometryPropertyCommand> maker;

}  // namespace

ModifyGeometryPropertyCommand::ModifyGeometryPropertyCommand(const zyndata::Property& property)
    : ModifyPropertyCommand(description_, std::make_unique<NewValue>(property, argumentNames::newValue)) {}

ModifyGeometryPropertyCommand::ModifyGeometryPropertyCommand(CommandArguments arguments)
    : ModifyPropertyCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> ModifyGeometryPropertyCommand::make(const zynscript::XMLNode& element) {
  return makeFrom<ModifyGeometryPropertyCommand, NewValue>(element);
}

}  // namespace zyncmd
