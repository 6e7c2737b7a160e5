// Tells a script's user that no node of a kind has the name that he gave, and which names there are, the likely first.
#pragma once

#include <string>
#include <string_view>

#include "zyncoreinterface/GuiInterface.h"
#include "zynscript/NodePath.h"

namespace zynscriptmodel {

void noteNoneNamed(const std::string& kind, const std::string& name, const zyncoreinterface::Nodes& tops);
// The same for a path, which the element of that name had. Who has left out its beginning is shown the whole one.
void noteNoneAt(const std::string& kind, const zynscript::NodePath& path, std::string_view elementName,
                std::string_view stepName, const zyncoreinterface::Nodes& tops);

}  // namespace zynscriptmodel
