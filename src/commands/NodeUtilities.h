// What several geometry commands need: the names of axes and directions in scripts, vectors as arguments, the settings
// of a selection, and the topmost of some nodes.
#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "base/Vector3D.h"
#include "commands/ArgumentNames.h"
#include "zyncoreinterface/GuiInterface.h"
#include "zyncoreinterface/InterfaceTypes.h"

namespace zynscriptmodel {
class ScriptModelAccess;
}

namespace zyncmd {

using zyncoreinterface::DirectionType;
using zyncoreinterface::Nodes;
using zyncoreinterface::PrincipalDirections;

// What scripts can say. The log has `noDirection` where a window gave none.
inline constexpr NamedValue<DirectionType> axes[] = {
    {"x_axis", DirectionType::x}, {"y_axis", DirectionType::y}, {"z_axis", DirectionType::z}};
inline constexpr NamedValue<PrincipalDirections> directions[] = {
    {"positive_x", PrincipalDirections::positiveX}, {"positive_y", PrincipalDirections::positiveY},
    {"positive_z", PrincipalDirections::positiveZ}, {"negative_x", PrincipalDirections::negativeX},
    {"negative_y", PrincipalDirections::negativeY}, {"negative_z", PrincipalDirections::negativeZ}};
inline constexpr std::string_view noDirection = "invalid_axes";

// Any text or code but those of x and y means the z axis.
std::string_view axisToString(DirectionType axis);
DirectionType axisFromString(std::string_view text);
// `noDirection` and `none` for what is no direction.
std::string_view directionToString(PrincipalDirections direction);
PrincipalDirections directionFromString(std::string_view text);

// What a script calls a type of geometry; `noInterfaceType`, with a note of the types that there are, for anything
// else.
zyncoreinterface::GuiGeometryNodeInterfaceType readGeometryType(const zynscript::CommandArguments& arguments);

// False: the argument is missing, or a number of it.
bool readVector(const zynscript::CommandArguments& arguments, std::string_view name, Vector3D& vector);
// Reads it into a command that was made from arguments; otherwise appends it to them, for the log.
bool exchangeVector(bool isMadeFromArguments, zynscript::CommandArguments& arguments, std::string_view name,
                    Vector3D& vector);

// Tells a script's user which of these attributes some element has not, and what counts in place of them.
void noteMissing(const std::vector<const zynscript::XMLNode*>& elements, std::span<const std::string_view> attributes,
                 std::string_view inPlace = "0");

// Makes a command from the names of geometry in an element and its vectors of these names; null when one is missing.
template <class C>
std::unique_ptr<C> makeWithVectors(const zynscript::XMLNode& element, std::initializer_list<std::string_view> vectors) {
  zynscript::CommandArguments arguments;
  bool isComplete = geometryXMLToCommandArguments(element, arguments);
  for (const std::string_view name : vectors) {
    isComplete = tripletXMLToCommandArguments(element, name, arguments) && isComplete;
  }
  return isComplete ? std::make_unique<C>(std::move(arguments)) : nullptr;
}

// The setting of that name on the selection's sheet, or null.
zyndata::Property* getPropertyFromSelection(zyncoreinterface::SelectionDependantState* state, std::string_view name);

// Appends, in order and each once, the nodes none of whose ancestors is among them, so that what is done to a parent is
// not done to its children once more.
void filterTopmostNodes(const Nodes& nodes, Nodes& topmost);
// The same of the nodes that the arguments name. Without arguments, of those selected, and each gets one for the log.
// Nodes that are not accepted do not count.
Nodes findTopmostNodes(zynscript::CommandArguments& arguments, const zynscriptmodel::ScriptModelAccess& access,
                       bool (*accepts)(zyninterface::GuiGeometryNodeInterface&) = nullptr);
// Lets a manager change nodes, which leaves out those that do not take it. Then the log names the others alone, and
// what they were lined up with.
zynscript::CommandDoResult changeNodes(Nodes nodes, zynscript::CommandArguments& arguments,
                                       const zynscriptmodel::ScriptModelAccess& access,
                                       const std::function<bool(Nodes&)>& change);
bool hasNoAncestorIn(const zynguinodes::GuiNode* node, const Nodes& nodes);
// The nearest first, up to the root.
void collectAncestors(const zynguinodes::GuiNode* node, std::vector<const zynguinodes::GuiNode*>& ancestors);

}  // namespace zyncmd
