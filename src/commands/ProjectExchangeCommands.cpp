/*
 * Takes a file and a format from a window or a script, and has a manager write or read it. The
 * arguments are in a fixed order, file, type, then nodes, which the assembly commands rely on when
 * initialize reads them back by place. An export first checks whether the format can hold the
 * model, then calls the manager and passes the answer through resultOf, which keeps a long export
 * pending until the application reports its end. An assembly import keeps what it made, for undo
 * and redo.
 */
#include "commands/ProjectExchangeCommands.h"

#include <cstdlib>

#include "commands/ArgumentNames.h"

// These stand outside zyncmd because an explicit instantiation must be in a namespace that
// encloses the template's own.
template class zynscript::MakerOf<zyncmd::ProjectExportCommand>;
template class zynscript::MakerOf<zyncmd::ProjectImportCommand>;
template class zynscript::MakerOf<zyncmd::AssemblyExportCommand>;
template class zynscript::MakerOf<zyncmd::AssemblyImportCommand>;

namespace zyncmd {

using zynscript::append;
using zynscript::CommandArguments;
using zynscript::FilePathCommandArgument;
using zynscript::NodeNameCommandArgument;
using zynscript::SimpleCommandArgument;
using zynscript::XMLNode;

namespace {

// Importing an assembly leaves `canBeUndone` at its default, as that command has its own undo and
// redo. The others switch it off, and opening a project clears the stack as well.
constexpr zynscript::CommandFlags exporting{.canBeUndone = false, .mayTakeAWhile = true},
    importing{.mayTakeAWhile = true},
    opening{.canBeUndone = false, .clearsStack = true, .mayTakeAWhile = true, .isForProject = false};

// Whether the variable is set is what counts, not its value.
bool mayExportPreviousVersion() { return std::getenv("ZYNENABLEEXPORTPREVVERSION") != nullptr; }

// Appends both. Answers the path made full.
std::string appendFileAndType(CommandArguments& arguments, const std::string& file, std::string_view typeName,
                              const std::string& type) {
  // The arguments are held by pointer, so the second append does not move the one that `path`
  // refers to.
  const auto& path = append<FilePathCommandArgument>(arguments, argumentNames::filename, file, false);
  append<SimpleCommandArgument>(arguments, typeName, type);
  return path.getArgumentValue();
}

CommandArguments readFileAndType(const XMLNode& element, std::string_view typeName) {
  CommandArguments arguments;
  append<FilePathCommandArgument>(arguments, argumentNames::filename, element, false);
  append<SimpleCommandArgument>(arguments, typeName, element);
  return arguments;
}

// Both are looked up before either is tested, so a missing file does not keep the type from being
// looked up.
template <class C>
std::unique_ptr<C> makeForFileAndType(const XMLNode& element, std::string_view typeName) {
  std::string file, type;
  const bool hasFile = element.getPath(argumentNames::filename, file), hasType = element.getAttribute(typeName, type);
  return hasFile && hasType ? std::make_unique<C>(file, type) : nullptr;
}

CommandDoResult refuseFormat(const std::string& type) {
  zynscript::note('"' + type + "\" cannot hold this model, but \"" + currentPdmlExportType() + "\" can");
  return CommandDoResult::failed;
}

// The file path at place 0 is read as a SimpleCommandArgument too. An argument of an unrelated
// kind throws std::bad_cast.
std::string valueOf(const CommandArguments& arguments, std::size_t place) {
  return dynamic_cast<const SimpleCommandArgument&>(*arguments.at(place)).getArgumentValue();
}

}  // namespace

// `done` is also the answer for an export that goes on; the pending flag makes the difference, and
// `end` gives the final result later. So true and true listens and flags, true and false is simply
// done, and a first false fails whatever the second says.
CommandDoResult ExportCommand::resultOf(bool isDone, bool isPending) {
  if (!isDone) return CommandDoResult::failed;
  if (!isPending) return CommandDoResult::done;
  if (!listenToProjectControl()) return CommandDoResult::failed;
  flagAsPendingCommand();
  return CommandDoResult::done;
}

// `file_` gets the full path from the argument, so that the export and the log name the same file.
ProjectExportCommand::ProjectExportCommand(const std::string& file, const std::string& type)
    : ExportCommand(description_, CommandArguments(), exporting), type_(type) {
  file_ = appendFileAndType(arguments, file, argumentNames::exportType, type);
}

std::unique_ptr<zynscript::Command> ProjectExportCommand::make(const XMLNode& element) {
  return makeForFileAndType<ProjectExportCommand>(element, argumentNames::exportType);
}

// The managers say what cannot be held, so both are asked.
bool ProjectExportCommand::canHoldProject() const {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  // "ECXML" is checked for attributes alone, the previous PDML for geometry and attributes, and
  // any other type passes at once.
  const bool isPrevious = type_ == previousPdmlExportType();
  if (!isPrevious && type_ != "ECXML") return true;
  if (isPrevious && !mayExportPreviousVersion()) return false;
  // Kept in a variable and not put into the condition below, where a false from one manager would
  // leave the other unasked.
  const bool geometry = !isPrevious || access.getGuiGeometryNodeInterfaceManager().isGeometryBackwardsCompatible(false);
  return access.getGuiAttributeInterfaceManager().areAttributesBackwardsCompatible(false) && geometry;
}

CommandDoResult ProjectExportCommand::doAction() {
  if (!canHoldProject()) return refuseFormat(type_);
  bool isPending = false, logsNextIdle = false;
  const bool isDone =
      modelAccess(*this)->getGuiProjectInterfaceManager().exportProject(file_, type_, isPending, logsNextIdle);
  // Only for an export that is already over. One that goes on leaves the setting alone.
  if (!isPending && logsNextIdle) zynscriptmodel::SolveIdleEvent::setShouldLogNextEvent(true);
  return resultOf(isDone, isPending);
}

ProjectImportCommand::ProjectImportCommand(const std::string& file, const std::string& type)
    : Command(description_, {}, opening), type_(type) {
  file_ = appendFileAndType(arguments, file, argumentNames::importType, type);
}

std::unique_ptr<zynscript::Command> ProjectImportCommand::make(const XMLNode& element) {
  return makeForFileAndType<ProjectImportCommand>(element, argumentNames::importType);
}

CommandDoResult ProjectImportCommand::doAction() {
  const bool isDone = modelAccess(*this)->getGuiProjectInterfaceManager().importProject(file_, type_);
  return isDone ? CommandDoResult::done : CommandDoResult::failed;
}

AssemblyExportCommand::AssemblyExportCommand(const std::string& file, const std::string& type)
    : ExportCommand(description_, CommandArguments(), exporting), file_(file), type_(type) {}

// `file_` and `type_` stay empty until initialize reads them from the arguments.
AssemblyExportCommand::AssemblyExportCommand(CommandArguments fileTypeAndNode)
    : ExportCommand(description_, std::move(fileTypeAndNode), exporting) {}

std::unique_ptr<zynscript::Command> AssemblyExportCommand::make(const XMLNode& element) {
  CommandArguments arguments = readFileAndType(element, argumentNames::exportType);
  const std::vector<const XMLNode*> nodes = element.getChildren({argumentNames::geometryName});
  // The second count refuses other elements: one "geometry_name" beside one of another name gives
  // 1 and 2, and no command is made.
  if (nodes.size() != 1 || element.getChildren().size() != 1) {
    zynscript::note("one element \"geometry_name\" is needed");
    return nullptr;
  }
  append<NodeNameCommandArgument>(arguments, *nodes.front());
  return std::make_unique<AssemblyExportCommand>(std::move(arguments));
}

// Both ways end with the same three arguments and members. From a script the arguments fill the
// members; from a window the members and the selection fill the arguments. `node_` becomes null
// when the node is no geometry.
void AssemblyExportCommand::initialize() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  zyncoreinterface::GuiInterface* node = nullptr;
  if (madeFromArguments) {
    file_ = valueOf(arguments, 0);
    type_ = valueOf(arguments, 1);
    node = zynscriptmodel::getGuiInterface(*arguments.at(2), &access);
  } else {
    file_ = appendFileAndType(arguments, file_, argumentNames::exportType, type_);
    node = access.getFirstSelectedGeometryNode();
    append<NodeNameCommandArgument>(arguments, argumentNames::geometryName, node);
  }
  node_ = node ? node->asGeometry() : nullptr;
}

// The pack format goes through the same two checks as the previous PDML, with `isPack` telling the
// managers which is meant, but does not depend on the environment variable.
bool AssemblyExportCommand::canHoldAssembly() const {
  const bool isPrevious = type_ == previousPdmlExportType(), isPack = type_ == packExportType();
  if (!isPrevious && !isPack) return true;
  if (isPrevious && !mayExportPreviousVersion()) return false;
  const ZynCmdModelAccess& access = *modelAccess(*this);
  auto* const composite = dynamic_cast<zyninterface::GuiCompositeNodeInterface*>(node_);
  const bool geometry = access.getGuiGeometryNodeInterfaceManager().isGeometryBackwardsCompatible(composite, isPack);
  return access.getGuiAttributeInterfaceManager().areAttributesBackwardsCompatible(composite, isPack) && geometry;
}

CommandDoResult AssemblyExportCommand::doAction() {
  // From a window, having nothing selected ends it here. A script's command goes on without a
  // node, skips the format check and leaves the answer to the manager.
  if (!node_ && !madeFromArguments) return CommandDoResult::failed;
  if (node_ && !canHoldAssembly()) return refuseFormat(type_);
  bool isPending = false;
  // The pointer is given up as the export begins, so the command does not hold on to a node that
  // may be deleted later. The format check needs it and has to come before.
  const bool isDone = modelAccess(*this)->getGuiProjectInterfaceManager().exportAssembly(
      file_, type_, std::exchange(node_, nullptr), isPending);
  return resultOf(isDone, isPending);
}

AssemblyImportCommand::AssemblyImportCommand(const std::string& file, const std::string& type)
    : Command(description_, {}, importing), file_(file), type_(type) {}

AssemblyImportCommand::AssemblyImportCommand(CommandArguments fileTypeAndTargets)
    : Command(description_, std::move(fileTypeAndTargets), importing) {}

std::unique_ptr<zynscript::Command> AssemblyImportCommand::make(const XMLNode& element) {
  CommandArguments arguments = readFileAndType(element, argumentNames::importType);
  if (!zynscript::geometryXMLToCommandArguments(element, arguments)) return nullptr;
  return std::make_unique<AssemblyImportCommand>(std::move(arguments));
}

// File and type come first, so that whatever is appended for the targets follows them, in the
// order that the other constructor expects.
void AssemblyImportCommand::initialize() {
  if (madeFromArguments) {
    file_ = valueOf(arguments, 0);
    type_ = valueOf(arguments, 1);
  } else {
    file_ = appendFileAndType(arguments, file_, argumentNames::importType, type_);
  }
  zynscriptmodel::initializeFindableNodeCommand(madeFromArguments, arguments, targets_, modelAccess(*this));
}

CommandDoResult AssemblyImportCommand::doAction() {
  if (targets_.empty()) {
    zynscript::note("there is no geometry to import it into");
    return CommandDoResult::failed;
  }
  // The targets are given up here. Undo and redo work from `imported_`, which the manager fills,
  // and need no targets.
  const bool isDone = modelAccess(*this)->getGuiGeometryNodeInterfaceManager().importAssembly(
      std::exchange(targets_, {}), file_, type_, imported_.nodes, imported_.attributes);
  return isDone ? CommandDoResult::done : CommandDoResult::failed;
}

}  // namespace zyncmd
