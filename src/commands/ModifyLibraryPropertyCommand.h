/*
 * Binds the property command template to library entries, where finding no node counts as failed.
 */
#pragma once

#include "commands/ModifyPropertyCommand.h"

namespace zyncmd {

inline constexpr std::string_view modifyLibrary{"modify_library"};

class ModifyLibraryPropertyCommand final
    : public ModifyPropertyCommand<LibraryKind, zynscript::NewValueCommandArgument, modifyLibrary> {
  using ModifyPropertyCommand::ModifyPropertyCommand;
};

}  // namespace zyncmd
