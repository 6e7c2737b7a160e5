/*
 * Stretches objects by moving one face on each of at most two axes. initialize() finds the nodes
 * and exchanges both vectors with the arguments; change() then picks the axes and sides for one
 * object, works out the corner and size it should end with, and leaves the stretching and these
 * expectations to follows().
 */
#include "commands/ResizeByDeltaGeometryCommand.h"

#include "base/Axis.h"
#include "base/NearlyEqual.h"
#include "commands/NodeUtilities.h"
#include "model/PRJTransfObj.h"

template class zynscript::MakerOf<zyncmd::ResizeByDeltaGeometryCommand>;

namespace zyncmd {
namespace {

constexpr std::string_view sizeDeltaName = "size_delta", translationName = "translation";

}  // namespace

std::unique_ptr<zynscript::Command> ResizeByDeltaGeometryCommand::make(const zynscript::XMLNode& element) {
  return makeWithVectors<ResizeByDeltaGeometryCommand>(element, {sizeDeltaName, translationName});
}

void ResizeByDeltaGeometryCommand::initialize() {
  editedNodes = findTopmostNodes(arguments, *modelAccess(*this));
  isComplete = exchangeVector(madeFromArguments, arguments, sizeDeltaName, sizeDelta_) &&
               exchangeVector(madeFromArguments, arguments, translationName, translation_);
}

bool ResizeByDeltaGeometryCommand::change(PRJTransfObj& object) {
  // Takes the first axes that grow: (3, 0, 5) gives 1 and 3, (0, 4, 5) gives 2 and 3. An axis
  // without growth may fill the second place and moves by 0.
  const int first = nearlyZero(sizeDelta_.x) ? 2 : 1;
  const int second = first == 1 && !nearlyZero(sizeDelta_.y) ? 2 : 3;
  resized_ = {};
  resized_.axis = 1;
  PRJTransfObj::Face faces[2];
  const ZYNDoubleBox box = object.getBoxToResize();
  Vector3D corner = box.lowerCorner();
  for (int i = 0; i < 2; ++i) {
    const int axis = i == 0 ? first : second;
    // The sign of the translation plays no part.
    const bool isLow = translation_[axisToIndex(axis)] != 0;
    faces[i] = {axis, isLow ? Side::low : Side::high};
    const double growth = sizeDelta_[axisToIndex(axis)];
    // Outwards is negative at the low face. From 10 to 30 with a growth of 4, the corner goes to 6
    // and the size to 24, so the high face stays at 30.
    resized_.vector[axisToIndex(axis)] = isLow ? -growth : growth;
    if (isLow) corner[axisToIndex(axis)] -= growth;
    resized_.flags[i] = isLow ? 1 : 3;
    resized_.flags[i + 2] = axis;
  }
  const bool asksForMore = resized_.vector != Vector3D();
  const Vector3D size = box.size() + sizeDelta_;  // a corner that is dragged moves two faces
  const auto resize = [&] { object.stretchFaces(resized_.vector, faces[0], faces[1]); };
  // Without any distance there is nothing to stretch, which counts as success.
  return !asksForMore || follows(object, corner, size, resize);
}

}  // namespace zyncmd
