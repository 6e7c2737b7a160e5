// The commands that arrange the libraries and pass them on as files. Each is a row: its name in scripts, the entries
// and the texts that it names, and the manager's operation. None can be undone. Those for categories and the catalog,
// which are the project manager's, are rows of ProjectTextCommands.h.
#pragma once

#include <span>

#include "commands/LibraryNameCommandArgument.h"
#include "commands/ProjectTextCommands.h"

namespace zyncmd {

using zyninterface::GuiLibraryEntryInterface;
using zyninterface::GuiLibraryInterface;
using zynscript::CommandArguments;

struct LibraryAction {
  using Manager = zyninterface::GuiLibraryInterfaceManager;
  using Entries = std::vector<GuiLibraryEntryInterface*>;  // one for each name, never null
  using Texts = std::vector<std::string>;
  struct Name {
    std::string_view name;
    bool mustBeLibrary = false;
  };
  struct Text {
    std::string_view name;
    bool isPath = false;
  };

  std::string_view name;
  std::span<const Name> entries;
  std::span<const Text> texts;
  bool (*run)(Manager& manager, const Entries& entries, const Texts& texts);
  bool mayTakeAWhile = false;
};

class AbstractLibraryCommand : public zynscript::Command {
 public:
  void initialize() override;
  CommandDoResult doAction() override;

 protected:
  // Without entries: on the first that is selected.
  AbstractLibraryCommand(const LibraryAction& action, const LibraryAction::Entries& entries,
                         LibraryAction::Texts texts);
  AbstractLibraryCommand(const LibraryAction& action, CommandArguments arguments);
  // False, when all has been asked for, where an entry is not named.
  static bool read(const zynscript::XMLNode& element, const LibraryAction& action, CommandArguments& arguments);

 private:
  void findEntries();
  void writeArguments();

  const LibraryAction& action_;
  std::vector<zynscriptmodel::ChosenNodes> given_;  // one for each name
  LibraryAction::Entries entries_;                  // until the command is done
  LibraryAction::Texts texts_;
};

template <const LibraryAction& action>
class LibraryCommand : public AbstractLibraryCommand {
 public:
  static constexpr std::string_view description_ = action.name;

  explicit LibraryCommand(CommandArguments arguments) : AbstractLibraryCommand(action, std::move(arguments)) {}
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element) {
    CommandArguments arguments;
    return read(element, action, arguments) ? std::make_unique<LibraryCommand>(std::move(arguments)) : nullptr;
  }

 protected:
  explicit LibraryCommand(LibraryAction::Entries entries = {}, LibraryAction::Texts texts = {})
      : AbstractLibraryCommand(action, std::move(entries), std::move(texts)) {}
};

namespace libraryActions {

using Manager = LibraryAction::Manager;
using Entries = LibraryAction::Entries;
using Texts = LibraryAction::Texts;

inline GuiLibraryInterface& libraryOf(GuiLibraryEntryInterface* entry) {
  return dynamic_cast<GuiLibraryInterface&>(*entry);
}

inline constexpr LibraryAction::Name entry[] = {{argumentNames::libraryName}},
                                     library[] = {{argumentNames::libraryName, true}},
                                     entryAndParent[] = {{argumentNames::libraryName},
                                                         {argumentNames::newParent, true}},
                                     parent[] = {{"library_parent", true}};
inline constexpr LibraryAction::Text nameAndDirectory[] = {{argumentNames::libraryName}, {argumentNames::directory}},
                                     file[] = {{argumentNames::filename, true}},
                                     fileAndType[] = {{argumentNames::filename, true}, {argumentNames::importType}};

inline constexpr LibraryAction copy{
    "copy_library", entry, {}, [](Manager& manager, const Entries& entries, const Texts&) {
      return manager.copyLibraryEntry(*entries[0]);
    }};
inline constexpr LibraryAction cut{
    "cut_library", entry, {}, [](Manager& manager, const Entries& entries, const Texts&) {
      return manager.cutLibraryEntry(*entries[0]);
    }};
inline constexpr LibraryAction remove{
    "delete_library", entry, {}, [](Manager& manager, const Entries& entries, const Texts&) {
      return manager.deleteLibraryEntry(*entries[0]);
    }};
inline constexpr LibraryAction refresh{"refresh_library",
                                       entry,
                                       {},
                                       [](Manager& manager, const Entries& entries, const Texts&) {
                                         return manager.refreshLibraryEntry(*entries[0]), true;
                                       },
                                       true};
inline constexpr LibraryAction paste{
    "paste_library",
    library,
    {},
    [](Manager& manager, const Entries& entries, const Texts&) { return manager.pasteLibraryEntry(*entries[0]); },
    true};
inline constexpr LibraryAction move{
    "move_library_node", entryAndParent, {}, [](Manager& manager, const Entries& entries, const Texts&) {
      return manager.dropLibraryEntry(*entries[1], *entries[0]);
    }};
inline constexpr LibraryAction create{"create_library", parent, nameAndDirectory,
                                      [](Manager& manager, const Entries& entries, const Texts& texts) {
                                        return manager.createLibrary(entries[0], texts[0], texts[1]);
                                      },
                                      true};
inline constexpr LibraryAction importFile{"import_library", library, fileAndType,
                                          [](Manager& manager, const Entries& entries, const Texts& texts) {
                                            return manager.import(libraryOf(entries[0]), texts[0], texts[1]);
                                          },
                                          true};
inline constexpr LibraryAction exportFile{"export_library", library, file,
                                          [](Manager& manager, const Entries& entries, const Texts& texts) {
                                            return manager.exportLibrary(libraryOf(entries[0]), texts[0]);
                                          },
                                          true};

inline constexpr std::string_view category[] = {argumentNames::projectCategory};
inline constexpr ProjectAction createCategory{
    "create_category", category,
    [](ProjectAction::Manager& projects, ProjectAction::Texts texts) { return projects.createCategory(texts[0]); }, 0,
    true};
inline constexpr ProjectAction catalog{
    "catalog", {}, [](ProjectAction::Manager& projects, ProjectAction::Texts) { return projects.catalog(), true; }};

}  // namespace libraryActions

class CopyLibraryCommand final : public LibraryCommand<libraryActions::copy> {
 public:
  using LibraryCommand::LibraryCommand;
  CopyLibraryCommand() = default;
};
class CutLibraryCommand final : public LibraryCommand<libraryActions::cut> {
 public:
  using LibraryCommand::LibraryCommand;
  CutLibraryCommand() = default;
};
class DeleteLibraryCommand final : public LibraryCommand<libraryActions::remove> {
 public:
  using LibraryCommand::LibraryCommand;
  DeleteLibraryCommand() = default;
};
class RefreshLibraryCommand final : public LibraryCommand<libraryActions::refresh> {
 public:
  using LibraryCommand::LibraryCommand;
  RefreshLibraryCommand() = default;
};
class PasteLibraryCommand final : public LibraryCommand<libraryActions::paste> {
 public:
  using LibraryCommand::LibraryCommand;
  PasteLibraryCommand() = default;
};
class MoveLibraryNodeCommand final : public LibraryCommand<libraryActions::move> {
 public:
  using LibraryCommand::LibraryCommand;
  MoveLibraryNodeCommand(GuiLibraryEntryInterface* entry, GuiLibraryEntryInterface* newParent)
      : LibraryCommand(LibraryAction::Entries{entry, newParent}) {}
};
class CreateLibraryCommand final : public LibraryCommand<libraryActions::create> {
 public:
  static constexpr std::string_view parentDescription_ = libraryActions::parent[0].name;

  using LibraryCommand::LibraryCommand;
  CreateLibraryCommand(const std::string& name, const std::string& directory) : LibraryCommand({}, {name, directory}) {}
};
class ImportLibraryCommand final : public LibraryCommand<libraryActions::importFile> {
 public:
  using LibraryCommand::LibraryCommand;
  ImportLibraryCommand(const std::string& file, const std::string& type) : LibraryCommand({}, {file, type}) {}
  ImportLibraryCommand(const std::string& file, GuiLibraryEntryInterface* library)
      : LibraryCommand(library ? LibraryAction::Entries{library} : LibraryAction::Entries(), {file, ""}) {}
};
class ExportLibraryCommand final : public LibraryCommand<libraryActions::exportFile> {
 public:
  using LibraryCommand::LibraryCommand;
  explicit ExportLibraryCommand(const std::string& file) : LibraryCommand({}, {file}) {}
};
class CreateCategoryCommand final : public ProjectActionCommand<libraryActions::createCategory> {
 public:
  using ProjectActionCommand::ProjectActionCommand;
};
class CatalogCommand final : public ProjectActionCommand<libraryActions::catalog> {
 public:
  using ProjectActionCommand::ProjectActionCommand;
};

}  // namespace zyncmd
