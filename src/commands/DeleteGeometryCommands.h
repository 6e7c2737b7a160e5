// Take geometry out of the model, and bring it back on undo. Cutting also puts it on the manager's clipboard.
#pragma once

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

class RemovingGeometryCommand : public zynscript::Command {
 public:
  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override;
  bool redoAction() override;

 protected:
  using Command::Command;
  virtual bool remove(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets& removed) = 0;

  CommandDoResult nothingFound = CommandDoResult::failed;

 private:
  Nodes nodes_;                         // until the command is done
  zyncoreinterface::Ids ids_;           // by which redo deletes them again
  zyncoreinterface::DataSets removed_;  // from which every undo makes them
};

class DeleteGeometryCommand final : public RemovingGeometryCommand {
 public:
  static constexpr std::string_view description_ = "delete_geometry";

  DeleteGeometryCommand();  // what is selected
  explicit DeleteGeometryCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

 private:
  bool remove(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets& removed) override;
};

class CutGeometryCommand final : public RemovingGeometryCommand {
 public:
  static constexpr std::string_view description_ = "cut_geometry";

  CutGeometryCommand();
  explicit CutGeometryCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

 private:
  bool remove(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets& removed) override;
};

}  // namespace zyncmd
