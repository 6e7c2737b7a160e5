// "load_from_library": brings one entry of a library into the project. Geometry goes below each target, an attribute is
// attached to it.
#pragma once

#include "commands/MadeNodes.h"

namespace zyncmd {

class LoadFromLibraryCommand final : public zynscript::Command {
 public:
  using Target = zyninterface::GuiGeometryNodeInterface;
  using Entry = zyninterface::GuiLibraryEntryInterface;
  static constexpr std::string_view description_ = "load_from_library";
  static constexpr int noRow = -1;

  // Without an entry: the first that is selected. The first constructor acts on its target alone, if there is one, the
  // others on what is selected.
  LoadFromLibraryCommand(const Target* target, const Entry* entry, int row);
  explicit LoadFromLibraryCommand(const Entry* entry) : LoadFromLibraryCommand(nullptr, entry, noRow) {
    hasOwnTarget_ = false;
  }
  LoadFromLibraryCommand() : LoadFromLibraryCommand(nullptr) {}
  explicit LoadFromLibraryCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override;
  bool redoAction() override;
  bool holdsUndoData() const override { return !made_.nodes.empty() || !made_.attributes.empty() || !kept_.empty(); }

 private:
  void readArguments();
  void writeArguments();
  void nameTargets(const Nodes& targets);  // in the arguments
  bool loadGeometry(const Nodes& targets, Entry& entry);
  bool loadAttribute(const Nodes& targets, Entry& entry);
  bool setAttached(bool on);

  zynscriptmodel::ChosenNodes givenTarget_, givenEntry_;
  Nodes targets_;  // these two until the command is done
  Entry* entry_ = nullptr;
  int row_ = noRow;
  bool hasOwnTarget_ = true;
  MadeNodes made_;
  zyncoreinterface::KeptData kept_;  // the attachments before, or while the load is undone, those that it made
  bool isAttached_ = true;
};

}  // namespace zyncmd
