// The commands by which attributes come and go, get a new name and are written to a file. What one of them takes out of
// the project comes back as it was, under its id.
#pragma once

#include <string>

#include "commands/MadeNodes.h"
#include "commands/RenameCommand.h"
#include "datasets/AttributeDataSet.h"

namespace zyncmd {

using zyncoreinterface::GuiAttributeInterfaceType;

// With an "id", later commands of the same script can name the attribute by that, whatever the application calls it.
class CreateAttributeCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "create_attribute";

  CreateAttributeCommand(GuiAttributeInterfaceType type, bool flag);  // the flag is the manager's business
  explicit CreateAttributeCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  CommandDoResult doAction() override;
  bool undoAction() override { return made_.takeOut(*modelAccess(*this)); }
  bool redoAction() override { return made_.bringBack(*modelAccess(*this)); }

 private:
  bool flag_ = false;
  MadeNodes made_;
};

class CopyAttributeCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "copy_attribute";

  CopyAttributeCommand() : Command(description_) {}  // what is selected
  explicit CopyAttributeCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override { return copies_.takeOut(*modelAccess(*this)); }
  bool redoAction() override { return copies_.bringBack(*modelAccess(*this)); }
  bool holdsUndoData() const override { return !copies_.attributes.empty(); }

 private:
  Nodes originals_;  // until the command is done
  MadeNodes copies_;
};

// All of them, or none when one is refused.
class DeleteAttributeCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "delete_attribute";

  DeleteAttributeCommand() : Command(description_) {}  // what is selected
  explicit DeleteAttributeCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override { return deleted_.bringBack(*modelAccess(*this)); }
  bool redoAction() override { return deleted_.takeOut(*modelAccess(*this)); }

 private:
  MadeNodes deleted_;
};

// Deletes the attributes that nothing uses: of one type, or all of them.
class FlushAttributeCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "flush_attribute";

  explicit FlushAttributeCommand(
      GuiAttributeInterfaceType type = zyncoreinterface::noInterfaceType);  // which stands for all
  explicit FlushAttributeCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  CommandDoResult doAction() override;
  bool undoAction() override;
  bool redoAction() override;

 private:
  void flush();

  GuiAttributeInterfaceType type_ = zyncoreinterface::noInterfaceType;
  zyncoreinterface::DataSets flushed_;
};

class RenameAttributeCommand final : public RenameCommand<AttributeKind, zyndata::AttributeDataSet> {
 public:
  static constexpr std::string_view description_ = "rename_attribute";

  RenameAttributeCommand(std::string newName, zyninterface::GuiAttributeInterface& attribute);
  explicit RenameAttributeCommand(CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);
};

// Of several attributes the first one is written.
class CSVExportAttributeCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "csv_export_attribute";

  explicit CSVExportAttributeCommand(const std::string& file);  // of what is selected
  explicit CSVExportAttributeCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;

 private:
  Nodes attributes_;  // until the command is done
};

}  // namespace zyncmd
