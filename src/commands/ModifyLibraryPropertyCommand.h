#pragma once

#include "commands/ModifyPropertyCommand.h"

namespace zyncmd {

inline constexpr PropertyEdit modifyLibrary{"modify_library", true};

class ModifyLibraryPropertyCommand final
    : public ModifyPropertyCommand<LibraryKind, zynscript::NewValueCommandArgument, modifyLibrary> {
  using ModifyPropertyCommand::ModifyPropertyCommand;
};

}  // namespace zyncmd
