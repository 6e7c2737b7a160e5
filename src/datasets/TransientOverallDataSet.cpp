/*
 * Lays out the timing of the solution and switches its numbers between editable and read-only
 * together.
 */
#include "datasets/TransientOverallDataSet.h"

namespace zyndata {

TransientOverallDataSet::TransientOverallDataSet(TransientSolutionDataSet* owner) : owner_(owner) {
  for (Number* const result : {&periodStartTime, &numberOfSteps, &smallestStepSize, &smallestStepLocation}) {
    result->setForceChanged(true);
  }
}

void TransientOverallDataSet::setTimingEnabled(bool enabled) {
  // The transientSolution switch and the time unit are left out: if the switch became read-only
  // with the rest, the user could not turn the solution on again.
  for (Number* const time : {&totalStartTime, &totalEndTime, &periodStartTime, &periodDuration, &keypointTolerance,
                             &numberOfSteps, &smallestStepSize, &smallestStepLocation}) {
    time->visibility = enabled ? Visibility::shown : Visibility::readOnly;
  }
}

void TransientOverallDataSet::fillPropertySheet(PropertySheet& sheet) {
  sheet.clear();
  layOut(sheet, group_, transientSolution, numberOfSteps, smallestStepSize, smallestStepLocation, splitter_,
         totalStartTime, totalEndTime, periodStartTime, periodDuration, keypointTolerance);
  sheet.setMode(0);
}

}  // namespace zyndata
