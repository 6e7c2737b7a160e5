#include "commands/SolverControlTableCommands.h"

template class zynscript::MakerOf<zyncmd::TableCreateRowSolverControlCommand>;
template class zynscript::MakerOf<zyncmd::TableDeleteRowSolverControlCommand>;
