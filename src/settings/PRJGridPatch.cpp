/*
 * Copies a patch of grid lines, works out the box it covered when last applied, and hands it to
 * visitors and dumps. The box comes from `applied`, so it has a meaning only after a line list has
 * applied the patch.
 */
#include "settings/PRJGridPatch.h"

#include "base/Axis.h"
#include "base/ModelMessageSink.h"
#include "model/GridBuildError.h"
#include "model/ZYNVisitor.h"

std::unique_ptr<PRJGridPatch> PRJGridPatch::clone() const {
  auto copy = std::make_unique<PRJGridPatch>(*this);
  copy->makeNewSerial();
  return copy;
}

ZYNDoubleBox PRJGridPatch::getAppliedBox(uint32_t direction) const {
  const auto refuse = [](const char* message, const char* why) {
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, ModelMessageSink::wholeText, message);
    throw GridBuildError(why);
  };
  if (direction != direction_) {
    refuse(
        "A gridpatch was applied to a localising base grid\nbut the application direction is not the same as the "
        "patch direction",
        "inconsistent patch application direction");
  }
  const int index = axisToIndex(static_cast<int>(direction));
  // The constructor and setRecord take any direction, so a request can match the patch and still
  // name no axis to index with.
  if (index < 0) {
    refuse("A gridpatch was applied to a localising base grid\nbut the application direction is not valid",
           "bad patch application direction");
  }
  // For direction 2, applied from 0.25 to 0.5, the corners are (0, 0.25, 0) and (1, 0.5, 1).
  Vector3D low{0, 0, 0}, high{1, 1, 1};
  low[index] = applied.start;
  high[index] = applied.end;
  return ZYNDoubleBox::fromCorners(low, high, false, 3);
}

void PRJGridPatch::accept(ZYNVisitor& visitor) { visitor.visitPRJGridPatch(*this); }

std::ostream& PRJGridPatch::print(std::ostream& stream) const {
  return printValues(
      stream,
      {"GridPatch ",
       {"start location    ", "start location unit", "end location      ", "end location Unit ", "GridPatchStep     "}},
      direction_);
}
