// An entry of the libraries, by the names from a top library down to it:
//
//   <library_name><library name="User"><library name="Boards" count="1"/></library></library_name>
//
// `count` says how many of that name stand before it, also among the top libraries.
#pragma once

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

class LibraryNameCommandArgument final : public zynscript::CommandArgument {
 public:
  explicit LibraryNameCommandArgument(const zynscript::XMLNode& element)
      : CommandArgument(element.getName()), path_(element, step) {}
  LibraryNameCommandArgument(std::string_view name, const zynguinodes::GuiNode* entry, const Nodes& topLibraries)
      : CommandArgument(name), path_(entry, topLibraries) {}

  // Null when the path leads nowhere, which is reported.
  zyninterface::GuiLibraryEntryInterface* getGuiLibraryEntryInterface(const ZynCmdModelAccess& access) const;
  void provideXMLForLog(zynscript::XMLNode& command) const override;

 private:
  static constexpr std::string_view step = "library";

  zynscript::NodePath path_;
};

}  // namespace zyncmd
