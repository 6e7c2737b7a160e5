#include "commands/TableGeometryCommands.h"

template class zynscript::MakerOf<zyncmd::TableCreateRowGeometryCommand>;
template class zynscript::MakerOf<zyncmd::TableDeleteRowGeometryCommand>;
template class zynscript::MakerOf<zyncmd::TableModifyRowGeometryCommand>;
