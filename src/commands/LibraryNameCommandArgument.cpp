#include "commands/LibraryNameCommandArgument.h"

#include "commands/ArgumentNames.h"
#include "commands/NodeChangingCommand.h"

namespace zyncmd {

zyninterface::GuiLibraryEntryInterface* LibraryNameCommandArgument::getGuiLibraryEntryInterface(
    const ZynCmdModelAccess& access) const {
  auto* const entry = dynamic_cast<zyninterface::GuiLibraryEntryInterface*>(
      path_.findBelow(access.getGuiLibraryInterfaceManager().getRootLibrary()));
  if (!entry) fail(1);
  return entry;
}

void LibraryNameCommandArgument::provideXMLForLog(zynscript::XMLNode& command) const {
  path_.write(command.addChild(zynscript::XMLNode(getNameString())), step);
}

zyninterface::GuiNodeInterfaceManager& LibraryKind::manager(const ZynCmdModelAccess& access) {
  return access.getGuiLibraryInterfaceManager();
}

// Without arguments it is the first selected entry alone.
void LibraryKind::findNodes(bool madeFromArguments, CommandArguments& arguments, Nodes& entries,
                            const ZynCmdModelAccess* access) {
  if (!madeFromArguments) {
    auto* const selected = access->getFirstSelectedLibrary();
    if (!selected) return;
    entries = {selected};
    zynscript::append<LibraryNameCommandArgument>(arguments, argumentNames::libraryName, selected,
                                                  access->getGuiLibraryInterfaceManager().getRootLibrary());
    return;
  }
  for (const auto& argument : arguments) {
    const auto* const named = dynamic_cast<const LibraryNameCommandArgument*>(argument.get());
    if (!named) continue;
    if (auto* const entry = named->getGuiLibraryEntryInterface(*access)) entries.push_back(entry);
  }
}

// Every child is a path, whatever it is called.
void LibraryKind::readNames(const zynscript::XMLNode& element, CommandArguments& arguments) {
  for (const zynscript::XMLNode& child : element.getChildren()) {
    if (child.getName() == argumentNames::newValue) continue;
    element.getChildren({child.getName()});  // so that it counts as known
    zynscript::append<LibraryNameCommandArgument>(arguments, child);
  }
}

}  // namespace zyncmd
