/*
 * Brings one library entry into the project, taken from arguments read out of XML or from what the
 * caller or the selection gives. initialize() finds the targets and the entry and, unless the
 * command was made from arguments, writes the arguments too; doAction() moves both out of the
 * members and branches on the entry's kind. New objects are listed in made_ and replaced
 * attachments in kept_, and undo and redo work from these two. So initialize() has to run before
 * doAction().
 */
#include "commands/LoadFromLibraryCommand.h"

#include "commands/ArgumentNames.h"
#include "commands/LibraryNameCommandArgument.h"
#include "commands/SwapKept.h"

template class zynscript::MakerOf<zyncmd::LoadFromLibraryCommand>;

namespace zyncmd {

using zynscript::append;
using zynscript::CommandArguments;
using zynscript::NodeNameCommandArgument;
using zynscript::SimpleCommandArgument;
using zynscript::XMLNode;
using Kind = zyninterface::GuiLibraryEntryInterface::Kind;

LoadFromLibraryCommand::LoadFromLibraryCommand(const Target* target, const Entry* entry, int row)
    : Command(description_), givenTarget_(target), givenEntry_(entry), row_(row) {}

LoadFromLibraryCommand::LoadFromLibraryCommand(CommandArguments arguments)
    : Command(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> LoadFromLibraryCommand::make(const XMLNode& element) {
  CommandArguments arguments;
  for (const XMLNode* const child : element.getChildren({argumentNames::geometryName})) {
    append<NodeNameCommandArgument>(arguments, *child);
  }
  int row = noRow;
  {
    // The braces end the optional lookups before the library name is read, which the command
    // cannot do without.
    const zynscript::OptionalLookups optional;
    element.getAttribute(argumentNames::row, row);
  }
  const XMLNode* const entry = element.getChild(argumentNames::libraryName);
  if (!entry) return nullptr;
  append<LibraryNameCommandArgument>(arguments, *entry);
  if (row != noRow) append<SimpleCommandArgument>(arguments, argumentNames::row, row);
  return std::make_unique<LoadFromLibraryCommand>(std::move(arguments));
}

void LoadFromLibraryCommand::initialize() { madeFromArguments ? readArguments() : writeArguments(); }

void LoadFromLibraryCommand::readArguments() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  for (const auto& argument : arguments) {
    if (const auto* const named = dynamic_cast<const LibraryNameCommandArgument*>(argument.get())) {
      entry_ = named->getGuiLibraryEntryInterface(access);
    }
  }
  zynscriptmodel::geometryCommandArgumentsToNodes(arguments, targets_, &access);
  readArgument(arguments, argumentNames::row, row_);
}

void LoadFromLibraryCommand::writeArguments() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  auto& libraries = access.getGuiLibraryInterfaceManager();
  const bool isTargetThere = givenTarget_.find(access.getGuiGeometryNodeInterfaceManager(), targets_);
  if (isTargetThere) {
    // Where the target or the entry is not found, entry_ stays null: no arguments are written and
    // doAction() ends as failed.
    entry_ = givenEntry_.isEmpty() ? access.getFirstSelectedLibrary()
                                   : dynamic_cast<Entry*>(givenEntry_.findFirst(libraries));
  }
  if (!entry_) return;
  if (!hasOwnTarget_) targets_ = access.getSelectedGeometryNodes();
  nameTargets(targets_);
  append<LibraryNameCommandArgument>(arguments, argumentNames::libraryName, entry_, libraries.getRootLibrary());
  if (row_ != noRow) append<SimpleCommandArgument>(arguments, argumentNames::row, row_);
}

void LoadFromLibraryCommand::nameTargets(const Nodes& targets) {
  for (const auto* const target : targets) {
    append<NodeNameCommandArgument>(arguments, argumentNames::geometryName, target);
  }
}

CommandDoResult LoadFromLibraryCommand::doAction() {
  // Emptied on taking, so no pointer to a node outlives the action; a second call without
  // initialize() finds no entry and fails.
  const Nodes targets = std::exchange(targets_, {});
  Entry* const entry = std::exchange(entry_, nullptr);
  const Kind kind = entry ? entry->getKind() : Kind::none;
  if (entry && kind == Kind::none) zynscript::note("a library is not loaded as a whole");
  const bool isLoaded = kind == Kind::geometry ? loadGeometry(targets, *entry)
                                               : kind == Kind::attribute && loadAttribute(targets, *entry);
  // Judged by the data held, not by the result: a load that failed halfway can still be undone.
  flags.canBeUndone = holdsUndoData();  // where the attribute hung there already, there is no step
  return isLoaded ? CommandDoResult::done : CommandDoResult::failed;
}

bool LoadFromLibraryCommand::loadGeometry(const Nodes& named, Entry& entry) {
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  Nodes targets = named;
  // The default target can be null as well; then nothing is made and the load fails.
  if (targets.empty()) targets.push_back(manager.getDefaultTarget());
  for (auto* const target : targets) {
    doAndList(made_.attributes, [&] {
      const auto* const node = target ? manager.transfer(*target, entry, row_, made_.attributes) : nullptr;
      if (node) made_.nodes.push_back(node->getId());
      return node != nullptr;
    });
  }
  // One node is enough: with three targets of which two refuse, the load still counts as done.
  return !made_.nodes.empty();
}

bool LoadFromLibraryCommand::loadAttribute(const Nodes& targets, Entry& entry) {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  bool isNew = false;
  auto* const attribute = access.getGuiAttributeInterfaceManager().transfer(entry, isNew);
  if (!attribute) return false;
  // Only a new attribute is listed, so undo leaves one that the project had before where it is.
  if (isNew) made_.attributes.push_back(attribute->getId());
  Nodes attached;
  // The predicate does the attaching, once for each target, and copy_if collects the targets that
  // took it.
  std::ranges::copy_if(targets, std::back_inserter(attached), [&](auto* target) {
    auto& manager = access.getGuiGeometryNodeInterfaceManager();
    return doAndList(kept_, [&] { return manager.attachAttribute(*target, attribute, kept_); });
  });
  if (attached.size() < targets.size()) {
    // With two of three targets attached, the three geometry names go and two come back behind the
    // library name, so the arguments tell what really happened.
    std::erase_if(arguments,
                  [](const auto& argument) { return argument->getNameString() == argumentNames::geometryName; });
    nameTargets(attached);
    return false;
  }
  if (!isNew && targets.empty()) zynscript::note("the project has it already");
  return isNew || !targets.empty();
}

bool LoadFromLibraryCommand::setAttached(bool on) {
  // The swap is its own reverse, so a second call with the same `on` would turn the attachments
  // back again.
  if (isAttached_ == on) return true;
  const bool isDone = swapKept(kept_, [this](const auto& kept, auto& replaced) {
    return modelAccess(*this)->getGuiGeometryNodeInterfaceManager().setData(kept, replaced);
  });
  if (isDone) isAttached_ = on;
  return isDone;
}

// Detaches first, because an attribute still in use would stay in the project.
bool LoadFromLibraryCommand::undoAction() {
  return setAttached(false) &&
         doWhole([this] { return made_.takeOut(*modelAccess(*this)); }, [this] { setAttached(true); });
}

// The reverse order of undo: the attribute has to be there again before anything is attached to
// it.
bool LoadFromLibraryCommand::redoAction() {
  return made_.bringBack(*modelAccess(*this)) &&
         doWhole([this] { return setAttached(true); }, [this] { made_.takeOut(*modelAccess(*this)); });
}

}  // namespace zyncmd
