#include "commands/CurveModifyCommand.h"

namespace zyncmd {
namespace {

const zynscript::MakerOf<CurveModifyGeometryCommand> geometryMaker;
const zynscript::MakerOf<CurveModifyAttributeCommand> attributeMaker;

}  // namespace
}  // namespace zyncmd
