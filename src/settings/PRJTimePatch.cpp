/*
 * Carries a time patch to and from its row in the sheet of the transient solution. Numbers and
 * name travel both ways, but the units only come back: from the sheet as a whole, or from the row
 * if keepUnits has left them there.
 */
#include "settings/PRJTimePatch.h"

#include "data/ExchangeWalk.h"
#include "datasets/TransientTimePatch.h"
#include "model/ZYNVisitor.h"

std::unique_ptr<PRJTimePatch> PRJTimePatch::clone() const {
  auto copy = std::make_unique<PRJTimePatch>(*this);
  // The copy starts with the serial of the original, and a PRJTimePatchList that holds the
  // original would refuse it.
  copy->makeNewSerial();
  return copy;
}

namespace {

// One list of pairs for both directions; the caller's function decides which side is written. The
// units are missing because a row has no setting of its own for each.
void forEachValue(zyndata::TransientTimePatch& set, PatchValues& values, auto row) {
  row(set.start, values.start);
  row(set.end, values.end);
  row(set.stepsType, values.stepType);
  row(set.steps, values.cellCount);
  row(set.stepSize, values.maximumSize);
  row(set.distributionType, values.distribution);
  row(set.index, values.power);
}

}  // namespace

void PRJTimePatch::fillDataSet(zyndata::TransientTimePatch& set) {
  set.name.initValue(getName());
  forEachValue(set, values_, [](auto& setting, const auto& value) { zyndata::load(setting, value); });
}

void PRJTimePatch::applyDataSet(zyndata::TransientTimePatch& set) {
  setName(set.name.value.c_str());
  forEachValue(set, values_, []<class V>(const auto& setting, V& value) { value = static_cast<V>(setting.value); });
  const unsigned unit = set.getTimeUnit().value;
  // Say a patch has the units 2, 2, 2 and the sheet has 1. Applying the sheet stores 1, 1, 1;
  // applying the previous row, in which keepUnits left 2, 2, 2, restores them. The numbers
  // themselves are not converted.
  const auto [start, end, size] = set.previousUnits.value_or(std::array{unit, unit, unit});
  values_.startUnit = start, values_.endUnit = end, values_.maximumSizeUnit = size;
}

void PRJTimePatch::keepUnits(zyndata::TransientTimePatch& previous) const {
  previous.previousUnits = {values_.startUnit, values_.endUnit, values_.maximumSizeUnit};
}

void PRJTimePatch::accept(ZYNVisitor& visitor) { visitor.visitPRJTimePatch(*this); }

std::ostream& PRJTimePatch::print(std::ostream& stream) const {
  return printValues(stream, {"TimePatch ",
                              {"start time        ", "start time unit   ", "end time          ", "end time unit     ",
                               "TimePatchStep     "}});
}
