#pragma once

#include "commands/ModifyPropertyCommand.h"

namespace zyncmd {

class ModifyLibraryPropertyCommand final : public ModifyPropertyCommand<LibraryKind> {
 public:
  static constexpr std::string_view description_ = "modify_library";

  // The setting has its new value in the data set of the present selection.
  explicit ModifyLibraryPropertyCommand(const zyndata::Property& property);
  explicit ModifyLibraryPropertyCommand(CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  CommandDoResult doAction() override;
};

}  // namespace zyncmd
