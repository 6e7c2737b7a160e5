/*
 * Moves the time span, the period and the keypoint tolerance of a transient solution between a
 * record and its sheet, and passes the new record to the listener of the solution.
 */
#include "settings/PRJTransientControl.h"

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/TransientListener.h"
#include "datasets/TransientSolutionDataSet.h"
#include "model/ZYNVisitor.h"

void PRJTransientControl::accept(ZYNVisitor& visitor) { visitor.visitPRJTransientControl(*this); }

void PRJTransientControl::fillDataSet(zyndata::DataSet& set) { zyndata::fill(*this, set); }

void PRJTransientControl::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous) {
  zyndata::DataChangeRecord nobodyAsks;
  if (!zyndata::apply(*this, next, previous, nobodyAsks)) return;
  // The cast to a reference throws for another kind of sheet, so it waits until apply has
  // succeeded. Without a solution or a listener the record is still changed, but nobody hears of
  // it.
  const auto& set = dynamic_cast<zyndata::TransientOverallDataSet&>(next);
  const auto* const solution = set.getTransientSolutionDataSet();
  if (auto* const listener = solution ? solution->getTransientListener() : nullptr) {
    listener->transientControlChanged(record_);
  }
}

void PRJTransientControl::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::TransientOverallDataSet*>(&all);
  if (!set) return;
  // The unit travels beside the times, and nothing is converted here.
  x(set->timeUnit, record_.timeUnit);
  x(set->totalStartTime, record_.totalStartTime);
  x(set->totalEndTime, record_.totalEndTime);
  x(set->periodStartTime, record_.periodStartTime);
  x(set->periodDuration, record_.periodDuration);
  x(set->keypointTolerance, record_.keypointTolerance);
}
