// What several geometry commands need: the names of axes and directions in scripts, the settings of a selection, and
// the topmost of some nodes.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "zyncoreinterface/GuiInterface.h"
#include "zyncoreinterface/InterfaceTypes.h"

namespace zyncmd {

using zyncoreinterface::DirectionType;
using zyncoreinterface::Nodes;
using zyncoreinterface::PrincipalDirections;

// Any text or code but those of x and y means the z axis.
std::string_view axisToString(DirectionType axis);
DirectionType axisFromString(std::string_view text);
// "invalid_axes" and `none` for what is no direction.
std::string_view directionToString(PrincipalDirections direction);
PrincipalDirections directionFromString(std::string_view text);

// The setting of that name on the selection's sheet, or null.
zyndata::Property* getPropertyFromSelection(zyncoreinterface::SelectionDependantState* state, std::string_view name);

// Appends, in order and each once, the nodes none of whose ancestors is among them, so that what is done to a parent is
// not done to its children once more.
void filterTopmostNodes(const Nodes& nodes, Nodes& topmost);
bool hasNoAncestorIn(const zynguinodes::GuiNode* node, const Nodes& nodes);
// The nearest first, up to the root.
void collectAncestors(const zynguinodes::GuiNode* node, std::vector<const zynguinodes::GuiNode*>& ancestors);

}  // namespace zyncmd
