/*
 * Makes nodes of one type at source nodes and can take them back. The sources come from the names
 * in a script or from the selection, and in either case they stand in the arguments, so that the
 * log says what was used. The action fills construction records, and undo and redo work from these
 * and no longer from the sources.
 */
#include "commands/CreateGeometryCommand.h"

#include "commands/ArgumentNames.h"
#include "commands/NodeUtilities.h"

template class zynscript::MakerOf<zyncmd::CreateGeometryCommand>;

namespace zyncmd {
namespace {

using zynscript::append;
using zynscript::FilePathCommandArgument;
using zynscript::NodeNameCommandArgument;
using zynscript::SimpleCommandArgument;

}  // namespace

CreateGeometryCommand::CreateGeometryCommand(Type type, std::string file)
    : Command(description_), type_(type), file_(std::move(file)) {}

CreateGeometryCommand::CreateGeometryCommand(zynscript::CommandArguments arguments)
    : Command(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> CreateGeometryCommand::make(const zynscript::XMLNode& element) {
  zynscript::CommandArguments arguments;
  appendChoice(arguments, argumentNames::geometryType, element, zyncoreinterface::geometryInterfaceTypes);
  auto file = std::make_unique<FilePathCommandArgument>(argumentNames::filename, element, false);
  // An empty path is left out, so the absence of the argument stands for no file.
  if (!file->getArgumentValue().empty()) arguments.push_back(std::move(file));
  if (!zynscript::geometryXMLOrSelectionToCommandArguments(element, arguments)) return nullptr;
  return std::make_unique<CreateGeometryCommand>(std::move(arguments));
}

void CreateGeometryCommand::initialize() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  if (madeFromArguments) return readArguments(access);
  append<SimpleCommandArgument>(arguments, argumentNames::geometryType,
                                zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(type_));
  if (!file_.empty()) {
    // The path is read back from the argument, so that the action uses the same text as the log.
    file_ = append<FilePathCommandArgument>(arguments, argumentNames::filename, file_, false).getArgumentValue();
  }
  sources_ = access.getSelectedGeometryNodes();
  for (const auto* source : sources_) append<NodeNameCommandArgument>(arguments, argumentNames::sourceGeometry, source);
}

void CreateGeometryCommand::readArguments(const ZynCmdModelAccess& access) {
  type_ = readGeometryType(arguments);
  readArgument(arguments, argumentNames::filename, file_);
  // Names that lead to no node still count as names: the selection must not take their place.
  bool namesSources = false;
  for (const auto& argument : arguments) {
    if (!dynamic_cast<const NodeNameCommandArgument*>(argument.get())) continue;
    namesSources = true;
    if (auto* const source = zynscriptmodel::getGuiInterface(*argument, &access)) sources_.push_back(source);
  }
  if (!namesSources) {  // and the log has to say what was selected
    sources_ = access.getSelectedGeometryNodes();
    // Appending waits until the loop over the arguments has ended, as growing the list there could
    // invalidate its iterators.
    for (const auto* source : sources_) {
      append<NodeNameCommandArgument>(arguments, argumentNames::sourceGeometry, source);
    }
  }
  if (sources_.empty()) fail(2, {}, 2);
}

CommandDoResult CreateGeometryCommand::doAction() {
  // A script without usable sources has already had its message from readArguments.
  if (sources_.empty()) return madeFromArguments ? CommandDoResult::nothingToActOn : CommandDoResult::failed;
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  const bool done = manager.createNodes(type_, sources_, created_, file_);
  sources_.clear();
  return done ? CommandDoResult::done : CommandDoResult::failed;
}

bool CreateGeometryCommand::undoAction() {
  return modelAccess(*this)->getGuiGeometryNodeInterfaceManager().undoCreateNodes(created_);
}

bool CreateGeometryCommand::redoAction() {
  // The file is needed again here, so doAction clears the sources but not file_.
  return modelAccess(*this)->getGuiGeometryNodeInterfaceManager().createNodes(created_, file_);
}

}  // namespace zyncmd
