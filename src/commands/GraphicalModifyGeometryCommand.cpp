#include "commands/GraphicalModifyGeometryCommand.h"

#include "commands/NodeUtilities.h"
#include "model/PRJTransfObj.h"

template class zynscript::MakerOf<zyncmd::GraphicalModifyGeometryCommand>;

namespace zyncmd {

std::unique_ptr<zynscript::Command> GraphicalModifyGeometryCommand::make(const zynscript::XMLNode& element) {
  return makeWithVectors<GraphicalModifyGeometryCommand>(element, {scaleAttDescription_, translationAttDescription_});
}

void GraphicalModifyGeometryCommand::initialize() {
  editedNodes = findTopmostNodes(arguments, *modelAccess(*this));
  isComplete = exchangeVector(madeFromArguments, arguments, scaleAttDescription_, scale_) &&
               exchangeVector(madeFromArguments, arguments, translationAttDescription_, translation_);
}

bool GraphicalModifyGeometryCommand::canModify(Node& node) const {
  return isChangeAResize() ? node.canResize() : node.canGraphicallyModify();
}

bool GraphicalModifyGeometryCommand::change(PRJTransfObj& object) {
  if (!isChangeAResize()) return follows(object, translation_);
  const ZYNDoubleBox box = object.getBoxToResize();
  Vector3D size = box.size();
  bool asksForMore = translation_ != Vector3D();
  for (int i = 0; i < 3; ++i) {
    if (scale_[i] == 0 || scale_[i] == 1) continue;
    asksForMore = true;
    size[i] *= scale_[i];
  }
  const auto resize = [&] { object.resizeAndMoveGlobal(scale_, translation_); };
  return !asksForMore || follows(object, box.lowerCorner() + translation_, size, resize);
}

}  // namespace zyncmd
