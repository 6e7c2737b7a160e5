/*
 * Turns script text into axes, directions, vectors and geometry types and back, and settles which
 * nodes a command works on. findTopmostNodes takes the nodes from the arguments or the selection,
 * drops the refused ones and then those below another; changeNodes hands a list to a manager and
 * trims the arguments to what was taken. Nothing is kept between calls: the state is in the
 * caller's arguments and node lists.
 */
#include "commands/NodeUtilities.h"

#include <algorithm>
#include <unordered_set>

#include "zynscriptmodel/ScriptModelAccess.h"

namespace zyncmd {

using zynguinodes::GuiNode;

namespace {

using NodeSet = std::unordered_set<const GuiNode*>;

// The node itself does not count, only what is above it. It must not be null, since its parent is
// asked for first.
bool hasAncestorIn(const GuiNode* node, const NodeSet& nodes) {
  while ((node = node->getParent())) {
    if (nodes.contains(node)) return true;
  }
  return false;
}

}  // namespace

std::string_view axisToString(DirectionType axis) {
  const auto* const known = findByValue(axes, axis);
  return known ? known->text : "z_axis";
}

DirectionType axisFromString(std::string_view text) {
  const auto* const known = findByText(axes, text);
  return known ? known->value : DirectionType::z;
}

std::string_view directionToString(PrincipalDirections direction) {
  const auto* known = findByValue(directions, direction);
  return known ? known->text : noDirection;
}

// The text of `noDirection` is not in the table, so it ends as `none` like any unknown text, and a
// logged direction is read back as it was.
PrincipalDirections directionFromString(std::string_view text) {
  const auto* known = findByText(directions, text);
  return known ? known->value : PrincipalDirections::none;
}

zyncoreinterface::GuiGeometryNodeInterfaceType readGeometryType(const zynscript::CommandArguments& arguments) {
  std::string text;
  readArgument(arguments, argumentNames::geometryType, text);
  const auto type = zyncoreinterface::getGuiGeometryNodeInterfaceType(text);
  if (type == zyncoreinterface::noInterfaceType) {
    zynscript::noteNoneOf(zyncoreinterface::geometryInterfaceTypes, text);
  }
  return type;
}

// The numbers go into an array first, so `vector` keeps its old value when this fails.
bool readVector(const zynscript::CommandArguments& arguments, std::string_view name, Vector3D& vector) {
  std::array<double, 3> value;
  if (!readArgument(arguments, name, value)) return false;
  vector = {value[0], value[1], value[2]};
  return true;
}

// One note for each attribute, about the first element that lacks it. If the second and third of
// three elements have no "x", the second is named and the third is not.
void noteMissing(const std::vector<const zynscript::XMLNode*>& elements, std::span<const std::string_view> attributes,
                 std::string_view inPlace) {
  for (const std::string_view name : attributes) {
    const auto lacksIt = [name](const zynscript::XMLNode* element) {
      const auto& all = element->getAttributes();
      return std::ranges::find(all, name, &zynscript::XMLNode::Attribute::name) == all.end();
    };
    const auto first = std::ranges::find_if(elements, lacksIt);
    if (first == elements.end()) continue;
    zynscript::note("the \"" + (*first)->getName() + "\" in line " + std::to_string((*first)->line) + " has no \"" +
                    std::string(name) + "\", which counts as " + std::string(inPlace));
  }
}

bool exchangeVector(bool isMadeFromArguments, zynscript::CommandArguments& arguments, std::string_view name,
                    Vector3D& vector) {
  if (isMadeFromArguments) return readVector(arguments, name, vector);
  zynscript::append<zynscript::TripletCommandArgument>(arguments, name, vector.x, vector.y, vector.z);
  return true;
}

zyndata::Property* getPropertyFromSelection(zyncoreinterface::SelectionDependantState* state, std::string_view name) {
  return state ? zynscript::getPropertyFromName(state->getPropertySheet(), name) : nullptr;
}

// Ancestors are looked for among all nodes, not just those taken, so the order does not matter:
// with B below A and C below B, the list C, A, A, B gives A alone. `topmost` is added to, not
// cleared.
void filterTopmostNodes(const Nodes& nodes, Nodes& topmost) {
  const NodeSet all(nodes.begin(), nodes.end());
  NodeSet taken;
  for (auto* node : nodes) {
    if (!hasAncestorIn(node, all) && taken.insert(node).second) topmost.push_back(node);
  }
}

Nodes findTopmostNodes(zynscript::CommandArguments& arguments, const zynscriptmodel::ScriptModelAccess& access,
                       bool (*accepts)(zyninterface::GuiGeometryNodeInterface&)) {
  // Settled before anything is appended, because the loop at the end fills the same arguments.
  const bool areNamed = !arguments.empty();
  Nodes nodes, topmost;
  if (areNamed) {
    geometryCommandArgumentsToNodes(arguments, nodes, &access);
  } else {
    nodes = access.getSelectedGeometryNodes();
  }
  const auto isRefused = [&](auto* node) {
    auto* const geometry = node->asGeometry();  // null for a folder, which some applications show among their geometry
    if (!geometry) zynscript::note('"' + node->getNodeName() + "\" is no geometry");
    return !geometry || !accepts(*geometry);
  };
  // Before the topmost are sought, so that a refused parent does not hide its children: of a
  // folder and a box in it, the box remains. Without `accepts` the folder would remain instead.
  if (accepts) std::erase_if(nodes, isRefused);
  filterTopmostNodes(nodes, topmost);
  if (areNamed) return topmost;
  for (const auto* node : topmost) {
    zynscript::append<zynscript::NodeNameCommandArgument>(arguments, argumentNames::geometryName, node);
  }
  return topmost;
}

// `change` shrinks its own copy of the list, and the count before and after tells whether
// something was left out. Of three nodes with two left, the arguments lose the third; with none
// left the answer is `notTaken`, and the arguments stay as they are.
zynscript::CommandDoResult changeNodes(Nodes nodes, zynscript::CommandArguments& arguments,
                                       const zynscriptmodel::ScriptModelAccess& access,
                                       const std::function<bool(Nodes&)>& change) {
  const std::size_t asked = nodes.size();
  if (nodes.empty() || !change(nodes)) return zynscript::CommandDoResult::failed;
  if (nodes.empty()) return zynscript::CommandDoResult::notTaken;
  if (nodes.size() == asked) return zynscript::CommandDoResult::done;
  const NodeSet taken(nodes.begin(), nodes.end());
  // Catches what the lookups below note, so that it does not reach the user.
  const zynscript::NotesApart known;
  std::erase_if(arguments, [&](const auto& argument) {
    // The source geometry is not among the nodes taken and would otherwise be erased. An argument
    // that leads to no node stays too.
    const bool isReference = argument->getNameString() == argumentNames::sourceGeometry;
    const GuiNode* const node = isReference ? nullptr : zynscriptmodel::getGuiInterface(*argument, &access);
    return node && !taken.contains(node);
  });
  return zynscript::CommandDoResult::done;
}

bool hasNoAncestorIn(const GuiNode* node, const Nodes& nodes) {
  return !hasAncestorIn(node, NodeSet(nodes.begin(), nodes.end()));
}

void collectAncestors(const GuiNode* node, std::vector<const GuiNode*>& ancestors) {
  while ((node = node->getParent())) ancestors.push_back(node);
}

}  // namespace zyncmd
