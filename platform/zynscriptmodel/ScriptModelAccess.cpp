#include "zynscriptmodel/ScriptModelAccess.h"

#include <utility>

namespace zynscriptmodel {

using zyninterface::GuiAttributeInterface;
using zyninterface::GuiAttributeInterfaceManager;
using zynscript::CommandArgument;
using zynscript::NodeNameCommandArgument;
using zynscript::XMLNode;

namespace {

constexpr std::string_view attributeName = "attribute_name", geometryName = "geometry_name";

AttributeNameFromIdInterface* namesOfScript = nullptr;
bool logsNextIdleEvent = false;

GuiAttributeInterface* asAttribute(GuiInterface* node) { return dynamic_cast<GuiAttributeInterface*>(node); }

// The only one of the nodes, or null with a note.
GuiInterface* onlyOne(const Nodes& nodes, std::string_view kind, const std::string& name) {
  if (nodes.size() == 1) return nodes.front();
  const std::string named = " is named \"" + name + '"';
  zynscript::note(nodes.empty() ? "no " + std::string(kind) + named
                                : "more than one " + std::string(kind) + named + ": name the whole path");
  return nullptr;
}

}  // namespace

AttributeNameCommandArgument::AttributeNameCommandArgument(const XMLNode& child) : CommandArgument(child.getName()) {
  const zynscript::OptionalLookups optional;
  child.getAttribute("type", type_);
  child.getAttribute("name", name_);
  child.getAttribute("count", count_);
}

AttributeNameCommandArgument::AttributeNameCommandArgument(const GuiAttributeInterface& attribute,
                                                           GuiAttributeInterfaceManager& manager)
    : CommandArgument(attributeName),
      type_(zyncoreinterface::getGuiAttributeInterfaceTypeName(attribute.getId().type)),
      name_(attribute.getNodeName()),
      count_(countNamesakesBefore(attribute, manager)) {}

GuiAttributeInterface* AttributeNameCommandArgument::getGuiAttributeInterface(
    GuiAttributeInterfaceManager& manager) const {
  const auto type = zyncoreinterface::getGuiAttributeInterfaceType(type_);
  if (namesOfScript) {
    auto* const made = namesOfScript->getAttributeFromId(name_);
    if (made && (type_.empty() || made->getId().type == type)) return made;
  }
  if (type_.empty()) return asAttribute(onlyOne(manager.findByName(name_), "attribute", name_));
  if (type == zyncoreinterface::noInterfaceType) {
    zynscript::noteNoneOf(zyncoreinterface::attributeInterfaceTypes, type_);
    return nullptr;
  }
  unsigned before = 0;
  for (GuiInterface* attribute : manager.findByName(name_)) {
    if (attribute->getId().type == type && before++ == count_) return asAttribute(attribute);
  }
  onlyOne({}, type_ + " attribute", name_);
  return nullptr;
}

void AttributeNameCommandArgument::provideXMLForLog(XMLNode& command) const {
  XMLNode& child = command.addChild(XMLNode(getNameString()));
  if (!type_.empty()) child.addAttribute("type", type_);
  child.addAttribute("name", name_);
  if (count_ > 0) child.addAttribute("count", count_);
}

void AttributeNameCommandArgument::setAttributeNameFromIdInterface(AttributeNameFromIdInterface* names) {
  namesOfScript = names;
}

AttributeNameFromIdInterface* AttributeNameCommandArgument::getAttributeNameFromIdInterface() { return namesOfScript; }

unsigned countNamesakesBefore(const GuiInterface& attribute, GuiAttributeInterfaceManager& manager) {
  unsigned count = 0;
  for (const GuiInterface* other : manager.findByName(attribute.getNodeName())) {
    if (other == &attribute) break;
    if (other->getId().type == attribute.getId().type) ++count;
  }
  return count;
}

GuiInterface* getGuiInterface(const CommandArgument& argument, const ScriptModelAccess* access) {
  const auto* named = dynamic_cast<const NodeNameCommandArgument*>(&argument);
  if (!named) return nullptr;
  auto& manager = access->getGeometryManagerInterface();
  const std::string name = named->path.getLastName();
  if (named->path.isNameAlone()) return onlyOne(manager.findByName(name), "geometry", name);
  auto* const node = dynamic_cast<GuiInterface*>(named->path.findBelow(manager.getRootNodes()));
  return node ? node : onlyOne({}, "geometry", name);
}

void geometryCommandArgumentsToNodes(const CommandArguments& arguments, Nodes& nodes, const ScriptModelAccess* access) {
  for (const auto& argument : arguments) {
    if (GuiInterface* node = getGuiInterface(*argument, access)) nodes.push_back(node);
  }
}

void attributeCommandArgumentsToNodes(const CommandArguments& arguments, Nodes& nodes,
                                      const ScriptModelAccess* access) {
  for (const auto& argument : arguments) {
    const auto* named = dynamic_cast<const AttributeNameCommandArgument*>(argument.get());
    if (!named) continue;
    if (auto* node = named->getGuiAttributeInterface(access->getAttributeManagerInterface())) nodes.push_back(node);
  }
}

void attributeNodesToCommandArguments(const Nodes& attributes, CommandArguments& arguments,
                                      const ScriptModelAccess* access) {
  for (GuiInterface* node : attributes) {
    const auto* attribute = asAttribute(node);
    if (!attribute) continue;
    zynscript::append<AttributeNameCommandArgument>(arguments, *attribute, access->getAttributeManagerInterface());
  }
}

void attributeXMLToCommandArguments(const XMLNode& element, CommandArguments& arguments) {
  for (const XMLNode* child : element.getChildren({attributeName})) {
    zynscript::append<AttributeNameCommandArgument>(arguments, *child);
  }
}

void initializeFindableNodeCommand(bool madeFromArguments, CommandArguments& arguments, Nodes& nodes,
                                   const ScriptModelAccess* access) {
  if (madeFromArguments) return geometryCommandArgumentsToNodes(arguments, nodes, access);
  if (nodes.empty()) nodes = access->getSelectedGeometryNodes();
  for (const GuiInterface* node : nodes) {
    zynscript::append<NodeNameCommandArgument>(arguments, geometryName, node);
  }
}

void initializeFindableAttributeCommand(bool madeFromArguments, CommandArguments& arguments, Nodes& attributes,
                                        const ScriptModelAccess* access) {
  if (madeFromArguments) return attributeCommandArgumentsToNodes(arguments, attributes, access);
  if (attributes.empty()) attributes = access->getSelectedAttributes();
  attributeNodesToCommandArguments(attributes, arguments, access);
}

void SolveIdleEvent::setShouldLogNextEvent(bool on) { logsNextIdleEvent = on; }

bool SolveIdleEvent::shouldLogNextEvent() { return logsNextIdleEvent; }

}  // namespace zynscriptmodel
