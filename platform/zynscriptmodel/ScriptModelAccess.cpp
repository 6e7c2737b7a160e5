/*
 * Turns command arguments into nodes and nodes into arguments. A command made from arguments has
 * its names looked up, and one made by the application takes its own nodes or the selection and
 * writes arguments for them. That selection is the managers' present one, or the snapshot last
 * given to `showSelection`, whose nodes are looked up again by id at each request. Attribute names
 * are tried first among those of the running script, which are set per thread, and then in the
 * manager.
 */
#include "zynscriptmodel/ScriptModelAccess.h"

#include <algorithm>
#include <atomic>

#include "files/Text.h"
#include "zynscriptmodel/NodeNames.h"

namespace zynscriptmodel {

using zyninterface::GuiAttributeInterface;
using zyninterface::GuiAttributeInterfaceManager;
using zynscript::CommandArgument;
using zynscript::NodeNameCommandArgument;
using zynscript::XMLNode;

namespace {

constexpr std::string_view attributeName = "attribute_name", geometryName = "geometry_name";

// One pointer per thread, so a script does not find names that were set on another thread. The
// object is not owned: whoever sets it has to set null again before it goes.
thread_local AttributeNameFromIdInterface* namesOfScript = nullptr;
// Atomic, so one thread may set it while another reads it. Reading does not reset it.
std::atomic<bool> logsNextIdleEvent = false;

GuiAttributeInterface* asAttribute(GuiInterface* node) { return dynamic_cast<GuiAttributeInterface*>(node); }

// The only one of the nodes, or null with a note, which shows how a script tells the last of several apart.
template <class Show>
GuiInterface* onlyOne(const Nodes& nodes, const std::string& kind, const std::string& name,
                      zyninterface::GuiNodeInterfaceManager& manager, Show show) {
  if (nodes.size() == 1) return nodes.front();
  if (nodes.empty()) {
    noteNoneNamed(kind, name, manager.getRootNodes());
  } else {
    // Reached with two nodes or more, so there is a last one for `show` to turn into an example
    // that the user can copy.
    zynscript::note("more than one " + kind + " is named \"" + name + "\": name the whole path, as in " +
                    show(*nodes.back()));
  }
  return nullptr;
}

}  // namespace

// Ids are kept in place of pointers, because a node may be deleted while the command waits. The
// name is kept too, since a node that is gone can no longer be asked for it when the note is
// written.
ChosenNodes::ChosenNodes(const Nodes& nodes) {
  nodes_.reserve(nodes.size());
  for (const GuiInterface* const node : nodes) nodes_.push_back({node->getId(), node->getNodeName()});
}

ChosenNodes::ChosenNodes(const GuiInterface* node) {
  if (node) nodes_.push_back({node->getId(), node->getNodeName()});
}

bool ChosenNodes::find(zyninterface::GuiNodeInterfaceManager& manager, Nodes& found) const {
  std::vector<std::string> gone;
  for (const auto& [id, name] : nodes_) {
    if (GuiInterface* const node = manager.getGuiNodeInterface(id))
      found.push_back(node);
    else
      gone.push_back('"' + name + '"');
  }
  if (!gone.empty()) zynscript::note(listNames(gone) + (gone.size() > 1 ? " are" : " is") + " not there any more");
  // An empty choice counts as success. Of three nodes with one gone, 1 < 3 gives true; with three
  // gone, 3 < 3 gives false.
  return nodes_.empty() || gone.size() < nodes_.size();
}

// Does not go on to the second node when the first is gone, or the command would act on something
// else than the user chose first. Null has two meanings, nothing chosen or gone, and only the
// latter leaves a note.
GuiInterface* ChosenNodes::findFirst(zyninterface::GuiNodeInterfaceManager& manager) const {
  if (nodes_.empty()) return nullptr;
  GuiInterface* const first = manager.getGuiNodeInterface(nodes_.front().id);
  if (!first) zynscript::note('"' + nodes_.front().name + "\" is not there any more");
  return first;
}

Nodes ScriptModelAccess::getSelectedGeometryNodes() const {
  return getSelected(&Selection::geometry, getGeometryManagerInterface());
}

Nodes ScriptModelAccess::getSelectedAttributes() const {
  return getSelected(&Selection::attributes, getAttributeManagerInterface());
}

GuiInterface* ScriptModelAccess::getFirstSelectedGeometryNode() const {
  auto& manager = getGeometryManagerInterface();
  return getFirst(&Selection::geometry, manager, manager.getSelection());
}

GuiInterface* ScriptModelAccess::getFirstSelectedAttribute() const {
  auto& manager = getAttributeManagerInterface();
  return getFirst(&Selection::attributes, manager, manager.getSelection());
}

GuiInterface* ScriptModelAccess::getFirstSelectedLibraryEntry() const {
  return getFirst(&Selection::libraries, libraries(), libraries().getSelectedLibraries());
}

std::size_t ScriptModelAccess::countSelectedGeometryNodes() const {
  // The snapshot is counted without a lookup, so this neither leaves notes nor marks the selection
  // as gone.
  return shown_ ? shown_->geometry.getCount() : getGeometryManagerInterface().getSelection().size();
}

Nodes ScriptModelAccess::getSelected(Chosen kind, zyninterface::GuiNodeInterfaceManager& manager) const {
  if (!shown_) return manager.getSelection();
  Nodes found;
  // Set here but not cleared by a later success: one request that found nothing stays on record
  // until the next `showSelection`.
  if (!(shown_->*kind).find(manager, found)) isGone_ = true;
  return found;
}

// The callers work out `present` in either case, but it counts only while no snapshot is shown.
GuiInterface* ScriptModelAccess::getFirst(Chosen kind, zyninterface::GuiNodeInterfaceManager& manager,
                                          const Nodes& present) const {
  if (!shown_) return present.empty() ? nullptr : present.front();
  GuiInterface* const found = (shown_->*kind).findFirst(manager);
  // Null from an empty choice means that nothing was selected, which is no loss, so the choice is
  // asked as well.
  if (!found && !(shown_->*kind).isEmpty()) isGone_ = true;
  return found;
}

// Reads the managers and not `shown_`, so it gives the present selection even while a snapshot is
// shown.
Selection ScriptModelAccess::getSelection() const {
  return {ChosenNodes(getGeometryManagerInterface().getSelection()),
          ChosenNodes(getAttributeManagerInterface().getSelection()), ChosenNodes(libraries().getSelectedLibraries()),
          getProject()};
}

// Keeps the pointer, not a copy: the snapshot has to live until the next call. The mark is reset
// so that one command's lost selection is not held against the next.
void ScriptModelAccess::showSelection(const Selection* selection) {
  shown_ = selection;
  isGone_ = false;
}

bool ScriptModelAccess::isProjectOpen() const { return !shown_ || shown_->project == getProject(); }

// The top of its tree, whose number no other project has.
zynguinodes::GuiNodeId ScriptModelAccess::getProject() const {
  const Nodes top = getGeometryManagerInterface().getRootNodes();
  return top.empty() ? zynguinodes::GuiNodeId() : top.front()->getId();
}

AttributeNameCommandArgument::AttributeNameCommandArgument(const XMLNode& child) : CommandArgument(child.getName()) {
  const zynscript::OptionalLookups optional;
  child.expectOneOf("type", zynscript::textsOf(zyncoreinterface::attributeInterfaceTypes));
  child.getAttribute("type", name_.type);
  child.getAttribute("name", name_.name);
  // Tells a written count of 0 from a missing one. Both mean the first attribute, but only the
  // missing one leads to a note when there are several.
  name_.isCounted = child.getAttribute("count", name_.count);
}

AttributeNameCommandArgument::AttributeNameCommandArgument(const GuiAttributeInterface& attribute,
                                                           GuiAttributeInterfaceManager& manager)
    : CommandArgument(attributeName), name_(nameOf(attribute, manager)) {}

AttributeNameCommandArgument::Name AttributeNameCommandArgument::nameOf(const GuiAttributeInterface& attribute,
                                                                        GuiAttributeInterfaceManager& manager) {
  // The count has just been worked out, so the name is marked as counted, and a later search by it
  // leaves no note about several of that name.
  return {std::string(zyncoreinterface::getGuiAttributeInterfaceTypeName(attribute.getId().type)),
          attribute.getNodeName(), countNamesakesBefore(attribute, manager), true};
}

GuiAttributeInterface* AttributeNameCommandArgument::getGuiAttributeInterface(
    GuiAttributeInterfaceManager& manager) const {
  GuiAttributeInterface* const attribute = find(manager);
  // The first success fixes what the log will say; later calls search again but leave this name
  // alone. Until then the log gets the name as it was given.
  if (attribute && !found_) found_ = nameOf(*attribute, manager);
  return attribute;
}

// Tries in this order: the script's own names, then, without a type, the one attribute of that
// name, then, with a type, the one at position `count`. A script's own name therefore wins over an
// attribute of the model that is called the same.
GuiAttributeInterface* AttributeNameCommandArgument::find(GuiAttributeInterfaceManager& manager) const {
  const auto& [typeName, name, count, isCounted] = name_;
  const auto type = zyncoreinterface::getGuiAttributeInterfaceType(typeName);
  if (namesOfScript && count == 0) {  // a count tells attributes of one name apart
    auto* const made = namesOfScript->getAttributeFromId(name);
    // An attribute of another type than the one named is passed over, and the search goes on in
    // the manager.
    if (made && (typeName.empty() || made->getId().type == type)) {
      noteNamesakeOf(*made, name, manager, !typeName.empty());
      return made;
    }
  }
  Nodes named = manager.findByName(name);
  if (typeName.empty()) {
    // A count of 1 asks for a second attribute, so a single one must not be returned for it. With
    // several, `onlyOne` refuses whatever the count is, because without a type it is not clear
    // what was counted.
    if (count > 0 && named.size() == 1) {
      zynscript::noteFewerNamed(name, 1);
      return nullptr;
    }
    return asAttribute(onlyOne(named, "attribute", name, manager, [&](GuiInterface& last) {
      const Name whole = nameOf(*asAttribute(&last), manager);
      return "<attribute_name type=\"" + whole.type + "\" name=\"" + name + '"' +
             (whole.count > 0 ? " count=\"" + std::to_string(whole.count) + '"' : "") + "/>";
    }));
  }
  // Stands before the filter, so that a wrong type leads to a note about types and not about the
  // name.
  if (type == zyncoreinterface::noInterfaceType) {
    zynscript::noteNoneOf(zyncoreinterface::attributeInterfaceTypes, typeName);
    return nullptr;
  }
  const auto isOfOtherType = [&](const GuiInterface* attribute) { return attribute->getId().type != type; };
  // Has to come before `count` is used, which runs over attributes of one type. With three left, 0
  // to 2 pick one, and 3 ends in the note that there are fewer.
  std::erase_if(named, isOfOtherType);
  if (!isCounted && named.size() > 1) zynscript::noteFirstOfSeveral(name);
  if (count < named.size()) return asAttribute(named[count]);
  if (named.empty()) {
    Nodes choices = manager.getRootNodes();
    std::erase_if(choices, isOfOtherType);
    noteNoneNamed(typeName + " attribute", name, choices);
  } else {
    zynscript::noteFewerNamed(name, named.size());
  }
  return nullptr;
}

void AttributeNameCommandArgument::provideXMLForLog(XMLNode& command) const {
  // `value_or` returns a copy, which this reference keeps alive to the end of the function.
  const auto& [type, name, count, isCounted] = found_.value_or(name_);
  XMLNode& child = command.addChild(XMLNode(getNameString()));
  if (!type.empty()) child.addAttribute("type", type);
  child.addAttribute("name", name);
  if (count > 0) child.addAttribute("count", count);
}

void AttributeNameCommandArgument::setAttributeNameFromIdInterface(AttributeNameFromIdInterface* names) {
  namesOfScript = names;
}

AttributeNameFromIdInterface* AttributeNameCommandArgument::getAttributeNameFromIdInterface() { return namesOfScript; }

void noteNamesakeOf(const GuiInterface& made, const std::string& id, GuiAttributeInterfaceManager& manager,
                    bool isTypeNamed) {
  const std::string name = made.getNodeName();
  const auto isMeantToo = [&](const GuiInterface* other) {
    return !isTypeNamed || other->getId().type == made.getId().type;
  };
  // When name and id are equal there is nothing to explain. Otherwise `made` has another name than
  // the one searched for, so whatever is found is a different attribute.
  if (name == id || !std::ranges::any_of(manager.findByName(id), isMeantToo)) return;
  zynscript::note('"' + id + "\" is the id of \"" + name + "\", and means that one, not the attribute of this name");
}

// Goes through `findByName` in the same order as `find`, so the result leads back to this
// attribute. If the manager gives thermal, flow, thermal, the last gets 1, as the flow attribute
// is not counted.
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
  // A name alone may stand anywhere in the model but has to be unique; a longer path is followed
  // down from the root nodes.
  if (named->path.isNameAlone()) {
    return onlyOne(manager.findByName(name), "geometry", name, manager,
                   [](GuiInterface& last) { return zynscript::NodePath(&last).asText(geometryName, "node"); });
  }
  auto* const node = dynamic_cast<GuiInterface*>(named->path.findBelow(manager.getRootNodes()));
  if (!node) noteNoneAt("geometry", named->path, geometryName, "node", manager.getRootNodes());
  return node;
}

// Appends to what is there, and does not drop duplicates: two arguments for one node add it twice.
void geometryCommandArgumentsToNodes(const CommandArguments& arguments, Nodes& nodes, const ScriptModelAccess* access) {
  for (const auto& argument : arguments) {
    if (GuiInterface* node = getGuiInterface(*argument, access)) nodes.push_back(node);
  }
}

void attributeCommandArgumentsToNodes(const CommandArguments& arguments, Nodes& nodes,
                                      const ScriptModelAccess* access) {
  for (const auto& argument : arguments) {
    const auto* named = dynamic_cast<const AttributeNameCommandArgument*>(argument.get());
    // Arguments of another kind are skipped without a note, so a command may mix them.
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

// Looks nothing up. True says that the element has such children, not that their attributes exist.
bool attributeXMLToCommandArguments(const XMLNode& element, CommandArguments& arguments) {
  const auto names = element.getChildren({attributeName});
  for (const XMLNode* const name : names) zynscript::append<AttributeNameCommandArgument>(arguments, *name);
  return !names.empty();
}

void initializeFindableNodeCommand(bool madeFromArguments, CommandArguments& arguments, Nodes& nodes,
                                   const ScriptModelAccess* access) {
  // Returns even when no name was found: the command then has no nodes to add, and must not fall
  // back on the selection, which the script did not mean.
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
  // Types and counts are worked out now, so the arguments describe the order of namesakes at this
  // moment.
  attributeNodesToCommandArguments(attributes, arguments, access);
}

void SolveIdleEvent::setShouldLogNextEvent(bool on) { logsNextIdleEvent = on; }

bool SolveIdleEvent::shouldLogNextEvent() { return logsNextIdleEvent; }

}  // namespace zynscriptmodel
