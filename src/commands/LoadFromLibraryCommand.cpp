#include "commands/LoadFromLibraryCommand.h"

#include "commands/ArgumentNames.h"
#include "commands/LibraryNameCommandArgument.h"
#include "commands/SwapKept.h"

namespace zyncmd {

using zynscript::append;
using zynscript::CommandArguments;
using zynscript::NodeNameCommandArgument;
using zynscript::SimpleCommandArgument;
using zynscript::XMLNode;
using Kind = zyninterface::GuiLibraryEntryInterface::Kind;

namespace {

const zynscript::MakerOf<LoadFromLibraryCommand> maker;

}  // namespace

LoadFromLibraryCommand::LoadFromLibraryCommand(Target* target, Entry* entry, int row)
    : Command(description_), entry_(entry), row_(row) {
  if (target) targets_.push_back(target);
}

LoadFromLibraryCommand::LoadFromLibraryCommand(CommandArguments arguments)
    : Command(description_, std::move(arguments)), madeFromArguments_(true) {}

std::unique_ptr<zynscript::Command> LoadFromLibraryCommand::make(const XMLNode& element) {
  CommandArguments arguments;
  for (const XMLNode* const child : element.getChildren({argumentNames::geometryName})) {
    append<NodeNameCommandArgument>(arguments, *child);
  }
  int row = noRow;
  {
    const zynscript::OptionalLookups optional;
    element.getAttribute(argumentNames::row, row);
  }
  const XMLNode* const entry = element.getChild(argumentNames::libraryName);
  if (!entry) return nullptr;
  append<LibraryNameCommandArgument>(arguments, *entry);
  if (row != noRow) append<SimpleCommandArgument>(arguments, argumentNames::row, row);
  return std::make_unique<LoadFromLibraryCommand>(std::move(arguments));
}

void LoadFromLibraryCommand::initialize() { madeFromArguments_ ? readArguments() : writeArguments(); }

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
  if (!entry_) entry_ = access.getFirstSelectedLibrary();
  if (!entry_) return;
  if (!hasOwnTarget_) targets_ = access.getSelectedGeometryNodes();
  for (const auto* const target : targets_) {
    append<NodeNameCommandArgument>(arguments, argumentNames::geometryName, target);
  }
  append<LibraryNameCommandArgument>(arguments, argumentNames::libraryName, entry_,
                                     access.getGuiLibraryInterfaceManager().getRootLibrary());
  if (row_ != noRow) append<SimpleCommandArgument>(arguments, argumentNames::row, row_);
}

CommandDoResult LoadFromLibraryCommand::doAction() {
  const Nodes targets = std::exchange(targets_, {});
  Entry* const entry = std::exchange(entry_, nullptr);
  const Kind kind = entry ? entry->getKind() : Kind::none;
  const bool isLoaded = kind == Kind::geometry ? loadGeometry(targets, *entry)
                                               : kind == Kind::attribute && loadAttribute(targets, *entry);
  return isLoaded ? CommandDoResult::done : CommandDoResult::failed;
}

bool LoadFromLibraryCommand::loadGeometry(const Nodes& named, Entry& entry) {
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  Nodes targets = named;
  if (targets.empty()) targets.push_back(manager.getDefaultTarget());
  for (auto* const target : targets) {
    const auto* const node = target ? manager.transfer(*target, entry, row_, made_.attributes) : nullptr;
    if (node) made_.nodes.push_back(node->getId());
  }
  return !made_.nodes.empty();
}

bool LoadFromLibraryCommand::loadAttribute(const Nodes& targets, Entry& entry) {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  bool isNew = false, isAttachedToAll = true;
  auto* const attribute = access.getGuiAttributeInterfaceManager().transfer(entry, isNew);
  if (!attribute) return false;
  if (isNew) made_.attributes.push_back(attribute->getId());
  for (auto* const target : targets) {
    const bool isTaken = access.getGuiGeometryNodeInterfaceManager().attachAttribute(*target, attribute, kept_);
    isAttachedToAll = isAttachedToAll && isTaken;
  }
  if (!isNew && targets.empty()) zynscript::note("the project has it already");
  return isAttachedToAll && (isNew || !targets.empty());
}

bool LoadFromLibraryCommand::setAttached(bool on) {
  if (isAttached_ == on) return true;
  const bool isDone = swapKept(kept_, [this](const auto& kept, auto& replaced) {
    return modelAccess(*this)->getGuiGeometryNodeInterfaceManager().setData(kept, replaced);
  });
  if (isDone) isAttached_ = on;
  return isDone;
}

bool LoadFromLibraryCommand::undoAction() {
  if (!setAttached(false)) return false;
  if (made_.takeOut(*modelAccess(*this))) return true;
  setAttached(true);
  return false;
}

bool LoadFromLibraryCommand::redoAction() {
  if (!made_.bringBack(*modelAccess(*this))) return false;
  if (setAttached(true)) return true;
  made_.takeOut(*modelAccess(*this));
  return false;
}

}  // namespace zyncmd
