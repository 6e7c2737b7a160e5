#include "commands/LibraryNameCommandArgument.h"

#include "commands/ArgumentNames.h"
#include "commands/NodeChangingCommand.h"
#include "zynscriptmodel/NodeNames.h"

namespace zyncmd {

zyninterface::GuiLibraryEntryInterface* LibraryNameCommandArgument::getGuiLibraryEntryInterface(
    const ZynCmdModelAccess& access) const {
  const Nodes& libraries = access.getGuiLibraryInterfaceManager().getRootLibrary();
  auto* const entry = dynamic_cast<zyninterface::GuiLibraryEntryInterface*>(path_.findBelow(libraries));
  if (entry) return entry;
  fail(1);
  zynscriptmodel::noteNoneAt("entry of a library", path_, getNameString(), step, libraries);
  return nullptr;
}

void LibraryNameCommandArgument::provideXMLForLog(zynscript::XMLNode& command) const {
  path_.write(command.addChild(zynscript::XMLNode(getNameString())), step);
}

zyninterface::GuiNodeInterfaceManager& LibraryKind::manager(const ZynCmdModelAccess& access) {
  return access.getGuiLibraryInterfaceManager();
}

GuiInterface* LibraryKind::find(const zynscript::CommandArgument& argument, const ZynCmdModelAccess* access) {
  const auto* const named = dynamic_cast<const Name*>(&argument);
  return named ? named->getGuiLibraryEntryInterface(*access) : nullptr;
}

// Of those selected, it is the first entry alone.
void LibraryKind::nameNodes(Nodes& entries, CommandArguments& arguments, const ZynCmdModelAccess* access) {
  auto* const selected = access->getFirstSelectedLibrary();
  if (!selected) return;
  entries = {selected};
  zynscript::append<Name>(arguments, argumentNames::libraryName, selected,
                          access->getGuiLibraryInterfaceManager().getRootLibrary());
}

// Every child is a path, whatever it is called.
bool LibraryKind::readNames(const zynscript::XMLNode& element, CommandArguments& arguments) {
  const std::size_t before = arguments.size();
  for (const zynscript::XMLNode& child : element.getChildren()) {
    if (child.getName() == argumentNames::newValue) continue;
    element.getChildren({child.getName()});  // so that it counts as known
    zynscript::append<Name>(arguments, child);
  }
  const bool areNamed = arguments.size() > before;
  if (!areNamed) element.getChild(argumentNames::libraryName);  // so that it is told as missing
  return areNamed;
}

}  // namespace zyncmd
