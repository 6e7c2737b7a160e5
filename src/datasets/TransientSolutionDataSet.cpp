/*
 * Passes requests on to the parts that hold the settings: the timing first, then the patches, and,
 * for valid states and forced changes, the save times as well.
 */
#include "datasets/TransientSolutionDataSet.h"

namespace zyndata {

void TransientSolutionDataSet::updateStates() {
  overall_.updateEnabledStates();
  timePatches_.updateStates();
}

Property* TransientSolutionDataSet::getProperty(unsigned id) const {
  Property* const timing = overall_.getProperty(id);
  return timing ? timing : timePatches_.getProperty(id);
}

void TransientSolutionDataSet::fillPropertySheet(PropertySheet& sheet) {
  // The timing empties the sheet before it adds its group, so it has to come before the patches.
  overall_.fillPropertySheet(sheet);
  timePatches_.fillPropertySheet(sheet);
}

// The new set shares the listener and the resolver but takes over no values.
std::unique_ptr<DataSet> TransientSolutionDataSet::clone() const {
  return std::make_unique<TransientSolutionDataSet>(getTransientListener(), getAttributeResolver());
}

void TransientSolutionDataSet::resetValidStates() {
  overall_.resetValidStates();
  timePatches_.resetValidStates();
  saveTimes_.resetState();
}

void TransientSolutionDataSet::setForceChangedAll(bool on) {
  overall_.setForceChangedAll(on);
  timePatches_.setForceChangedAll(on);
  saveTimes_.setForceChanged(on);
  forceChanged_ = on;
}

}  // namespace zyndata
