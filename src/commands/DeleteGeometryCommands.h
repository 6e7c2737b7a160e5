// Take geometry out of the model, and bring it back on undo. Cutting also puts it on the manager's clipboard.
#pragma once

#include "commands/MadeNodes.h"

namespace zyncmd {

class RemovingGeometryCommand : public zynscript::Command {
 public:
  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override { return deleted_.bringBack(*modelAccess(*this)); }
  bool redoAction() override { return deleted_.takeOut(*modelAccess(*this)); }

 protected:
  using Command::Command;
  virtual bool remove(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets& removed) = 0;

  CommandDoResult nothingFound = CommandDoResult::failed;

 private:
  Nodes nodes_;  // until the command is done
  MadeNodes deleted_;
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
