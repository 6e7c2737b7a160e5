#include "commands/SolverControlTableCommands.h"

namespace zyncmd {
namespace {

const zynscript::MakerOf<TableCreateRowSolverControlCommand> createMaker;
const zynscript::MakerOf<TableDeleteRowSolverControlCommand> deleteMaker;

}  // namespace
}  // namespace zyncmd
