/*
 * Lays out the sheet of the current data set when first asked for and keeps it until another data
 * set is set. Without a data set the sheet is empty, not null.
 */
#include "zyncoreinterface/GuiInterface.h"

namespace zyncoreinterface {

const PropertySheet* SelectionDependantState::getPropertySheet() {
  if (!sheet_) {
    sheet_ = std::make_unique<PropertySheet>();
    if (dataSet_) dataSet_->fillPropertySheet(*sheet_);
  }
  return sheet_.get();
}

void SelectionDependantState::setDataSet(std::unique_ptr<DataSet> dataSet) {
  // Dropped before the data set it was filled from; the next request builds a new one.
  sheet_.reset();
  dataSet_ = std::move(dataSet);
}

}  // namespace zyncoreinterface
