/*
 * Creates, copies, deletes, flushes, renames and exports attributes, mostly through the attribute
 * interface manager. A command made from XML carries arguments; where attributes are named or
 * selected, initialize() turns them into nodes, and doAction() works on these. Creating, copying
 * and deleting keep the ids of the attributes in a MadeNodes, whose takeOut() and bringBack()
 * serve undo and redo in opposite directions. Flushing keeps the data sets of what it removed
 * instead. Node pointers are held only until the command is done, because attributes can go away
 * afterwards.
 */
#include "commands/AttributeCommands.h"

#include <algorithm>

#include "commands/ScriptIdManager.h"
#include "commands/SwapKept.h"

template class zynscript::MakerOf<zyncmd::CreateAttributeCommand>;
template class zynscript::MakerOf<zyncmd::CopyAttributeCommand>;
template class zynscript::MakerOf<zyncmd::DeleteAttributeCommand>;
template class zynscript::MakerOf<zyncmd::FlushAttributeCommand>;
template class zynscript::MakerOf<zyncmd::RenameAttributeCommand>;
template class zynscript::MakerOf<zyncmd::CSVExportAttributeCommand>;

namespace zyncmd {
namespace {

using zynscript::append;
using zynscript::CommandArguments;
using zynscript::FilePathCommandArgument;
using zynscript::SimpleCommandArgument;
using zynscript::XMLNode;
using zynscriptmodel::initializeFindableAttributeCommand;

constexpr CommandDoResult resultOf(bool done) { return done ? CommandDoResult::done : CommandDoResult::failed; }

void describeType(CommandArguments& arguments, GuiAttributeInterfaceType type) {
  append<SimpleCommandArgument>(arguments, argumentNames::attributeType,
                                zyncoreinterface::getGuiAttributeInterfaceTypeName(type));
}

// False, and the user is told, when the text is no type.
bool readType(const CommandArguments& arguments, GuiAttributeInterfaceType& type) {
  std::string text;
  readArgument(arguments, argumentNames::attributeType, text);
  type = zyncoreinterface::getGuiAttributeInterfaceType(text);
  // The value that stands for no type doubles as the sign of an unknown text, so it can never be
  // read as a valid type.
  if (type != zyncoreinterface::noInterfaceType) return true;
  zynscript::noteNoneOf(zyncoreinterface::attributeInterfaceTypes, text);
  fail(101, text);
  return false;
}

// Null when the element names no attribute.
template <class C>
std::unique_ptr<C> makeForNamed(const XMLNode& element) {
  CommandArguments arguments;
  const bool areNamed = zynscriptmodel::attributeXMLToCommandArguments(element, arguments);
  // Arguments gathered so far are thrown away when no attribute is named.
  return areNamed ? std::make_unique<C>(std::move(arguments)) : nullptr;
}

}  // namespace

// Creating

CreateAttributeCommand::CreateAttributeCommand(GuiAttributeInterfaceType type, bool flag)
    : Command(description_), flag_(flag) {
  // The type is kept only as an argument, so doAction() reads it the same way for a command from
  // the interface and one from a script. The flag is no argument and stays false for a script.
  describeType(arguments, type);
}

CreateAttributeCommand::CreateAttributeCommand(CommandArguments arguments)
    : Command(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> CreateAttributeCommand::make(const XMLNode& element) {
  CommandArguments arguments;
  appendChoice(arguments, argumentNames::attributeType, element, zyncoreinterface::attributeInterfaceTypes);
  // Only the id may be missing; the type is looked up before this.
  const zynscript::OptionalLookups optional;
  append<SimpleCommandArgument>(arguments, argumentNames::id, element);
  return std::make_unique<CreateAttributeCommand>(std::move(arguments));
}

CommandDoResult CreateAttributeCommand::doAction() {
  GuiAttributeInterfaceType type;
  // The variable has no value until readType() succeeds, so it must not be used before this check.
  if (!readType(arguments, type)) return CommandDoResult::failed;
  auto* const attribute = modelAccess(*this)->getGuiAttributeInterfaceManager().createAttribute(type, flag_);
  if (!attribute) return CommandDoResult::failed;
  // Undo and redo find the attribute by this id.
  made_.attributes = {attribute->getId()};
  std::string id;
  readArgument(arguments, argumentNames::id, id);
  // Ties the script's name to the real id. This has to happen before the argument is erased below,
  // after which the command no longer knows the name.
  if (!id.empty()) ScriptIdManager::setId(id, attribute->getId());
  // Later commands are logged with the attribute's own name.
  std::erase_if(arguments, [](const auto& argument) { return argument->getNameString() == argumentNames::id; });
  return CommandDoResult::done;
}

// Copying

CopyAttributeCommand::CopyAttributeCommand(CommandArguments arguments) : Command(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> CopyAttributeCommand::make(const XMLNode& element) {
  return makeForNamed<CopyAttributeCommand>(element);
}

void CopyAttributeCommand::initialize() {
  initializeFindableAttributeCommand(madeFromArguments, arguments, originals_, modelAccess(*this));
}

// An original that cannot be copied does not stop the others. If one of three is refused, two
// copies are made and recorded, the arguments are rewritten to name those two originals, and the
// result is failed. holdsUndoData() is then true, since the two copies exist and can be taken out
// again.
CommandDoResult CopyAttributeCommand::doAction() {
  auto& manager = modelAccess(*this)->getGuiAttributeInterfaceManager();
  Nodes copied;
  for (zyncoreinterface::GuiInterface* const original : originals_) {
    auto* const attribute = dynamic_cast<zyninterface::GuiAttributeInterface*>(original);
    if (!attribute) zynscript::note('"' + original->getNodeName() + "\" is no attribute");
    const auto* const copy = attribute ? manager.copyAttribute(*attribute) : nullptr;
    if (!copy) continue;
    // The copy is recorded at once, so copies_ matches what exists even if a later original fails.
    copies_.attributes.push_back(copy->getId());
    copied.push_back(original);
  }
  // The check for emptiness is needed because zero copies of zero originals would otherwise count
  // as success.
  const bool allCopied = !originals_.empty() && copied.size() == originals_.size();
  if (!allCopied) {
    arguments.clear();
    zynscriptmodel::attributeNodesToCommandArguments(copied, arguments, modelAccess(*this));
  }
  originals_.clear();
  return resultOf(allCopied);
}

// Deleting

DeleteAttributeCommand::DeleteAttributeCommand(CommandArguments arguments)
    : Command(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> DeleteAttributeCommand::make(const XMLNode& element) {
  return makeForNamed<DeleteAttributeCommand>(element);
}

// Only ids are kept, since the nodes themselves do not outlive the deletion. Redo uses the same
// ids again.
void DeleteAttributeCommand::initialize() {
  Nodes attributes;
  initializeFindableAttributeCommand(madeFromArguments, arguments, attributes, modelAccess(*this));
  zyncoreinterface::Ids ids;
  for (const auto* const attribute : attributes) ids.push_back(attribute->getId());
  deleted_ = MadeNodes(std::move(ids));
}

CommandDoResult DeleteAttributeCommand::doAction() {
  // Nothing to delete is a failure, and takeOut() is then not called.
  return resultOf(!deleted_.attributes.empty() && deleted_.takeOut(*modelAccess(*this)));
}

// Flushing

FlushAttributeCommand::FlushAttributeCommand(GuiAttributeInterfaceType type) : Command(description_) {
  // For all types no argument is written; doAction() takes its absence to mean the same.
  if (type != zyncoreinterface::noInterfaceType) describeType(arguments, type);
}

FlushAttributeCommand::FlushAttributeCommand(CommandArguments arguments)
    : Command(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> FlushAttributeCommand::make(const XMLNode& element) {
  // Stands before the only lookup, so an element without a type is accepted.
  const zynscript::OptionalLookups optional;
  CommandArguments arguments;
  appendChoice(arguments, argumentNames::attributeType, element, zyncoreinterface::attributeInterfaceTypes);
  return std::make_unique<FlushAttributeCommand>(std::move(arguments));
}

CommandDoResult FlushAttributeCommand::doAction() {
  // A type that is given but unknown ends the command here. Otherwise type_ would keep the value
  // that stands for all, and every unused attribute would be flushed.
  if (zynscript::findArgument(arguments, argumentNames::attributeType) && !readType(arguments, type_)) {
    return CommandDoResult::failed;
  }
  flush();
  // Can only be decided after flush() has filled flushed_.
  flags.canBeUndone = !flushed_.empty();  // where all are used, there is no step
  return CommandDoResult::done;
}

void FlushAttributeCommand::flush() {
  auto& manager = modelAccess(*this)->getGuiAttributeInterfaceManager();
  // redoAction() can come here with the data sets of an earlier run, which must not mix with the
  // new ones.
  flushed_.clear();
  const bool takesAll = type_ == zyncoreinterface::noInterfaceType;
  // The comma makes the result true whatever the manager returns, so finding nothing to flush does
  // not count as a failure.
  const auto flushNow = [&] { return takesAll ? manager.flushAll(flushed_) : manager.flush(type_, flushed_), true; };
  // undoAction() is handed over as the way back; it recreates what flushed_ holds by then.
  doOrTakeBack(flushNow, [this] { undoAction(); });
}

bool FlushAttributeCommand::undoAction() {
  // With nothing flushed, undo succeeds without asking the manager.
  return flushed_.empty() || modelAccess(*this)->getGuiAttributeInterfaceManager().createAttributes(flushed_);
}

bool FlushAttributeCommand::redoAction() {
  // Tries to remove the same attributes again. If the manager refuses, a new flush takes what is
  // unused now and refills flushed_, so that the next undo matches it.
  if (!modelAccess(*this)->getGuiAttributeInterfaceManager().flushAgain(flushed_)) flush();
  return true;
}

// Renaming

RenameAttributeCommand::RenameAttributeCommand(std::string newName, zyninterface::GuiAttributeInterface& attribute)
    : RenameCommand(description_, std::move(newName), {&attribute}) {}

RenameAttributeCommand::RenameAttributeCommand(CommandArguments arguments)
    : RenameCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> RenameAttributeCommand::make(const XMLNode& element) {
  return makeFrom<RenameAttributeCommand>(element);
}

// Exporting

CSVExportAttributeCommand::CSVExportAttributeCommand(const std::string& file)
    : Command(description_, {}, {.canBeUndone = false}) {
  append<FilePathCommandArgument>(arguments, argumentNames::filename, file, false);
}

CSVExportAttributeCommand::CSVExportAttributeCommand(CommandArguments arguments)
    : Command(description_, std::move(arguments), {.canBeUndone = false}) {}

// The file name is looked up before the result is checked, so both lookups take place even when no
// attribute is named.
std::unique_ptr<zynscript::Command> CSVExportAttributeCommand::make(const XMLNode& element) {
  CommandArguments arguments;
  const bool areNamed = zynscriptmodel::attributeXMLToCommandArguments(element, arguments);
  append<FilePathCommandArgument>(arguments, argumentNames::filename, element, false);
  if (!areNamed) return nullptr;
  return std::make_unique<CSVExportAttributeCommand>(std::move(arguments));
}

void CSVExportAttributeCommand::initialize() {
  // attributes_ stays empty then, and doAction() fails.
  if (!madeFromArguments && !modelAccess(*this)->getFirstSelectedAttribute()) return;  // no other one takes its place
  initializeFindableAttributeCommand(madeFromArguments, arguments, attributes_, modelAccess(*this));
}

CommandDoResult CSVExportAttributeCommand::doAction() {
  std::string file;
  readArgument(arguments, argumentNames::filename, file);
  if (file.empty()) zynscript::note("no file is named");
  // The order matters: front() may only be called once the list is known to have an entry.
  const bool isWritten = !file.empty() && !attributes_.empty() && attributes_.front()->exportToCSV(file);
  // Cleared after a failure as well, so no node pointer is left behind.
  attributes_.clear();
  return resultOf(isWritten);
}

}  // namespace zyncmd
