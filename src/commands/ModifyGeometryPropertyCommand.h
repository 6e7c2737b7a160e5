#pragma once

#include "commands/ModifyPropertyCommand.h"

namespace zyncmd {

class ModifyGeometryPropertyCommand final : public ModifyPropertyCommand<GeometryKind> {
 public:
  static constexpr std::string_view description_ = "modify_geometry";

  // The setting has its new value in the data set of the present selection.
  explicit ModifyGeometryPropertyCommand(const zyndata::Property& property);
  explicit ModifyGeometryPropertyCommand(CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);
};

}  // namespace zyncmd
