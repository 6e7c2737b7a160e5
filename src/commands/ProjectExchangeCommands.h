// Whole projects and single assemblies to and from files of other formats. The managers write and read them; here is
// decided which formats can hold what is exported, and a long export is waited for.
#pragma once

#include "commands/MadeNodes.h"
#include "commands/PendingCommand.h"

namespace zyncmd {

// The types of exports that need no check, or one of their own. Any other goes to the manager as it is.
inline std::string currentPdmlExportType() { return "V2021.1 PDML"; }
inline std::string previousPdmlExportType() { return "V2020.2 PDML"; }  // with ZYNENABLEEXPORTPREVVERSION alone
inline std::string packExportType() { return "QuorVANE PACK"; }

class ExportCommand : public PendingCommand<> {
 public:
  void projectControlMessage(PCMessType message) override {
    if (message == PCMessType::exportEnded) end(CommandDoResult::done);
  }

 protected:
  using PendingCommand::PendingCommand;
  // The result for a manager's answer. An export that goes on is waited for.
  CommandDoResult resultOf(bool isDone, bool isPending);
};

class ProjectExportCommand final : public ExportCommand {
 public:
  static constexpr std::string_view description_ = "project_export";

  ProjectExportCommand(const std::string& file, const std::string& type);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  CommandDoResult doAction() override;

 private:
  bool canHoldProject() const;

  std::string file_, type_;
};

class ProjectImportCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "project_import";

  ProjectImportCommand(const std::string& file, const std::string& type);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  CommandDoResult doAction() override;

 private:
  std::string file_, type_;
};

class AssemblyExportCommand final : public ExportCommand {
 public:
  static constexpr std::string_view description_ = "assembly_export";

  AssemblyExportCommand(const std::string& file, const std::string& type);      // the first that is selected
  explicit AssemblyExportCommand(zynscript::CommandArguments fileTypeAndNode);  // in this order
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;

 private:
  bool canHoldAssembly() const;

  std::string file_, type_;
  zyninterface::GuiGeometryNodeInterface* node_ = nullptr;  // until the export has begun
};

// Below each of the targets.
class AssemblyImportCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "assembly_import";

  AssemblyImportCommand(const std::string& file, const std::string& type);  // at what is selected
  explicit AssemblyImportCommand(zynscript::CommandArguments fileTypeAndTargets);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override { return imported_.takeOut(*modelAccess(*this)); }
  bool redoAction() override { return imported_.bringBack(*modelAccess(*this)); }

 private:
  std::string file_, type_;
  Nodes targets_;  // until the command is done
  MadeNodes imported_;
};

}  // namespace zyncmd
