// Tells a script's user that no node of a kind has the name that he gave, and which names there are, the likely first.
#pragma once

#include <string>

#include "zyncoreinterface/GuiInterface.h"

namespace zynscriptmodel {

void noteNoneNamed(const std::string& kind, const std::string& name, const zyncoreinterface::Nodes& tops);

}  // namespace zynscriptmodel
