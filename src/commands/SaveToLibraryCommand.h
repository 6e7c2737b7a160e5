// "save_to_library": keeps geometry or attributes of the project in a library. What is kept there stays, whatever is
// undone in the project.
#pragma once

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

class SaveToLibraryCommand final : public zynscript::Command {
 public:
  using Library = zyninterface::GuiLibraryInterface;
  static constexpr std::string_view description_ = "save_to_library";
  enum LibraryTypeToSave { saveAttributes, saveGeometry };

  // What is selected, to the library that is selected; or what is given.
  explicit SaveToLibraryCommand(LibraryTypeToSave type) : SaveToLibraryCommand(type, Nodes(), nullptr) {}
  SaveToLibraryCommand(LibraryTypeToSave type, const Nodes& nodes, const Library* library);
  SaveToLibraryCommand(LibraryTypeToSave type, zynscript::CommandArguments libraryAndNodes);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;

 private:
  LibraryTypeToSave type_;
  zynscriptmodel::ChosenNodes given_, givenLibrary_;
  Nodes nodes_;  // these two until the command is done
  Library* library_ = nullptr;
};

}  // namespace zyncmd
