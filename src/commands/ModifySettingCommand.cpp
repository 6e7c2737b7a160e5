#include "commands/ModifySettingCommand.h"

namespace zyncmd {
namespace {

using zynscript::MakerOf;

const MakerOf<ModifySolverControlPropertyCommand> solverControlMaker;
const MakerOf<TableModifyRowSolverControlCommand> solverControlTableMaker;
const MakerOf<ModifyModelConfigPropertyCommand> modelConfigMaker;

}  // namespace
}  // namespace zyncmd
