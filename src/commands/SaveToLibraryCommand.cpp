#include "commands/SaveToLibraryCommand.h"

#include "commands/ArgumentNames.h"
#include "commands/LibraryNameCommandArgument.h"
#include "commands/NodeChangingCommand.h"

template class zynscript::MakerOf<zyncmd::SaveToLibraryCommand>;

namespace zyncmd {

using zynscript::append;
using zynscript::CommandArguments;
using zynscript::XMLNode;

namespace {

constexpr zynscript::CommandFlags savingEntries{.mayTakeAWhile = true};

}  // namespace

SaveToLibraryCommand::SaveToLibraryCommand(LibraryTypeToSave type, const Nodes& nodes, const Library* library)
    : Command(description_, {}, savingEntries), type_(type), given_(nodes), givenLibrary_(library) {}

SaveToLibraryCommand::SaveToLibraryCommand(LibraryTypeToSave type, CommandArguments libraryAndNodes)
    : Command(description_, std::move(libraryAndNodes), savingEntries), type_(type) {}

// An element that names both saves its geometry alone.
std::unique_ptr<zynscript::Command> SaveToLibraryCommand::make(const XMLNode& element) {
  const XMLNode* const library = element.getChild(argumentNames::libraryName);
  CommandArguments arguments;
  if (library) append<LibraryNameCommandArgument>(arguments, *library);
  const std::size_t none = arguments.size();
  for (const XMLNode* const child : element.getChildren({argumentNames::geometryName})) {
    append<zynscript::NodeNameCommandArgument>(arguments, *child);
  }
  const bool hasGeometry = arguments.size() > none;
  CommandArguments attributes;
  zynscriptmodel::attributeXMLToCommandArguments(element, attributes);
  if (!hasGeometry) std::ranges::move(attributes, std::back_inserter(arguments));
  if (!library || arguments.size() == none) return nullptr;
  return std::make_unique<SaveToLibraryCommand>(hasGeometry ? saveGeometry : saveAttributes, std::move(arguments));
}

void SaveToLibraryCommand::initialize() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  if (madeFromArguments) {
    const auto& named = dynamic_cast<const LibraryNameCommandArgument&>(*arguments.front());
    library_ = dynamic_cast<Library*>(named.getGuiLibraryEntryInterface(access));
  } else {
    auto& libraries = access.getGuiLibraryInterfaceManager();
    library_ = dynamic_cast<Library*>(givenLibrary_.isEmpty() ? access.getFirstSelectedLibrary()
                                                              : givenLibrary_.findFirst(libraries));
    if (!library_) return;
    append<LibraryNameCommandArgument>(arguments, argumentNames::libraryName, library_, libraries.getRootLibrary());
  }
  const bool isGeometry = type_ == saveGeometry;
  zyninterface::GuiNodeInterfaceManager& manager =
      isGeometry ? GeometryKind::manager(access) : AttributeKind::manager(access);
  if (!given_.find(manager, nodes_)) return;
  const auto findNodes =
      isGeometry ? zynscriptmodel::initializeFindableNodeCommand : zynscriptmodel::initializeFindableAttributeCommand;
  findNodes(madeFromArguments, arguments, nodes_, &access);
}

CommandDoResult SaveToLibraryCommand::doAction() {
  const Nodes nodes = std::exchange(nodes_, {});
  Library* const library = std::exchange(library_, nullptr);
  if (!library) return fail(107);
  const ZynCmdModelAccess& access = *modelAccess(*this);
  if (nodes.empty()) return CommandDoResult::failed;
  const bool isSaved = type_ == saveGeometry
                           ? access.getGuiGeometryNodeInterfaceManager().saveToLibrary(nodes, *library)
                           : access.getGuiAttributeInterfaceManager().saveAllToLibrary(nodes, *library);
  return isSaved ? CommandDoResult::done : CommandDoResult::failed;
}

}  // namespace zyncmd
