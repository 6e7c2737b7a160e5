/*
 * Owns the patches of time and keeps three things in step: the patches, the table rows whose cells
 * point into them, and the editor that stands for the selected ones. Patches are made or deleted
 * first; refreshTimePatchTable then sorts them, makes the rows and hands the selection to the
 * table, which calls back selectTimePatches and so refills the editor. Edits go the other way,
 * from the editor to each selected patch. Rows go before the patches they point to are destroyed.
 */
#include "datasets/TransientTimePatchesDataSet.h"

#include <algorithm>

namespace zyndata {

TransientTimePatch& TransientTimePatchesDataSet::addTimePatch() {
  // The vector holds pointers, so the returned reference outlasts growth and sorting, until the
  // patch is deleted.
  return *timePatches_.emplace_back(std::make_unique<TransientTimePatch>(overall_));
}

TransientTimePatch& TransientTimePatchesDataSet::createTimePatch(std::string_view name, double start, double end) {
  TransientTimePatch& patch = addTimePatch();
  patch.name.initValue(std::string(name));
  patch.start.initValue(start);
  patch.end.initValue(end);
  patch.stepsType.initValue(0);
  patch.steps.initValue(0);
  // One step as long as the patch, ready for a change to steps by size.
  patch.stepSize.initValue(end - start);
  patch.distributionType.initValue(0);
  patch.index.initValue(1.5);
  // Comes last, since the limits are derived from the values set above.
  patch.updateDependentProperties();
  return patch;
}

TransientTimePatch& TransientTimePatchesDataSet::createNewTimePatch(std::string_view name, double start, double end) {
  TransientTimePatch& patch = addTimePatch();
  patch.name.setValue(std::string(name));
  patch.start.setStoredValue(start);
  patch.end.setStoredValue(end);
  // Unlike a loaded patch, this one starts with at least one step required, 10 steps and a
  // distribution, so that index is shown.
  patch.stepsType.setValue(1);
  patch.steps.setValue(10);
  patch.stepSize.setStoredValue(end - start);
  patch.distributionType.setValue(1);
  patch.index.setValue(1.5);
  patch.updateDependentProperties();
  return patch;
}

void TransientTimePatchesDataSet::deleteTimePatches() {
  timePatchTable.deleteAllRows();
  timePatches_.clear();
  // Goes through the table back to selectTimePatches, which leaves the editor read-only.
  timePatchTable.setSelectedRows({});
}

void TransientTimePatchesDataSet::removeTimePatch(int position) {
  const auto index = static_cast<std::size_t>(std::max(position, 0));
  // On an empty list, position 0 is already too large, so nothing happens and the rows stay.
  if (index >= timePatches_.size()) return;
  timePatchTable.deleteAllRows();
  timePatches_.erase(timePatches_.begin() + static_cast<std::ptrdiff_t>(index));
}

void TransientTimePatchesDataSet::deleteSelectedTimePatches() {
  timePatchTable.deleteAllRows();
  std::erase_if(timePatches_, [](const auto& patch) { return patch->isSelected(); });
}

// Times 0, 5 and 20 give "Time Patch 1" from 0 to 5 and "Time Patch 2" from 5 to 20. Fewer than
// two times leave no patch.
void TransientTimePatchesDataSet::setTimePatchesFromTimes(std::span<const double> times) {
  deleteTimePatches();
  for (std::size_t k = 1; k < times.size(); ++k) {
    createTimePatch("Time Patch " + std::to_string(k), times[k - 1], times[k]);
  }
  refreshTimePatchTable();
}

void TransientTimePatchesDataSet::refreshTimePatchTable() {
  timePatchTable.deleteAllRows();
  std::ranges::stable_sort(timePatches_,
                           [](const auto& a, const auto& b) { return TransientTimePatch::isBefore(*a, *b); });
  std::set<int> selected;
  for (const auto& patch : timePatches_) {
    // The count before appending is the index of the row about to be made. Indexes only grow, so
    // the end is the right hint for the insertion.
    if (patch->isSelected()) selected.insert(selected.end(), static_cast<int>(timePatchTable.getNumberOfRows()));
    timePatchTable.appendTimePatchRow(*patch);
  }
  // Only now do all rows exist. The call marks the patches again by their new positions and
  // refills the editor.
  timePatchTable.setSelectedRows(selected);
  timePatchTable.setLoaded();
}

void TransientTimePatchesDataSet::updateTimePatch(std::size_t position) {
  if (position < timePatches_.size()) timePatches_[position]->updateDependentProperties();
}

void TransientTimePatchesDataSet::selectTimePatches(const std::set<int>& positions) {
  markSelectedTimePatches(positions);
  refreshEditorPatch();
}

void TransientTimePatchesDataSet::markSelectedTimePatches(const std::set<int>& positions) {
  int position = 0;
  // Sets or clears the mark of every patch; positions beyond the last have no effect. The editor
  // is not refreshed here.
  for (const auto& patch : timePatches_) patch->setSelected(positions.contains(position++));
}

std::vector<TransientTimePatch*> TransientTimePatchesDataSet::getSelectedTimePatches() const {
  std::vector<TransientTimePatch*> selected;
  for (const auto& patch : timePatches_) {
    if (patch->isSelected()) selected.push_back(patch.get());
  }
  return selected;
}

bool TransientTimePatchesDataSet::hasSelectedTimePatch() const {
  return std::ranges::any_of(timePatches_, [](const auto& patch) { return patch->isSelected(); });
}

std::vector<std::pair<double, double>> TransientTimePatchesDataSet::getSelectedIntervals() const {
  std::vector<std::pair<double, double>> intervals;
  for (const TransientTimePatch* const patch : getSelectedTimePatches()) {
    intervals.emplace_back(patch->start.value, patch->end.value);
  }
  return intervals;
}

void TransientTimePatchesDataSet::refreshEditorPatch() {
  editorPatch.resetAllStates();
  const std::vector<TransientTimePatch*> selected = getSelectedTimePatches();
  if (selected.empty()) {
    editorPatch.setAllReadOnly();
    return;
  }
  editorPatch.copyFrom(*selected.front());
  // Merging stops at the first patch that agrees with the editor in no setting.
  for (std::size_t i = 1; i < selected.size() && editorPatch.merge(*selected[i]); ++i) {
  }
}

void TransientTimePatchesDataSet::applyEditorPatch() {
  // Settings not modified in the editor keep each patch's own value, so differing patches stay
  // different there.
  for (TransientTimePatch* const patch : getSelectedTimePatches()) patch->applyModifiedValuesFrom(editorPatch);
  refreshEditorPatch();
}

void TransientTimePatchesDataSet::setTableEditable(bool editable) {
  timePatchTable.visibility = editable ? Visibility::shown : Visibility::readOnly;
}

void TransientTimePatchesDataSet::updateStates() {
  setTableEditable(overall_.transientSolution.value);
  for (const auto& patch : timePatches_) patch->updateDependentProperties();  // the cells of the table
  // Updating the editor would make it editable in a transient solution, so without a selection it
  // is made read-only instead.
  if (hasSelectedTimePatch()) {
    editorPatch.updateDependentProperties();
  } else {
    editorPatch.resetAllStates();
    editorPatch.setAllReadOnly();
  }
}

TransientTimePatchesDataSet::Names TransientTimePatchesDataSet::collectTimePatchNames() const {
  Names names;
  for (const auto& patch : timePatches_) names.insert(patch->name.value);
  return names;
}

std::string TransientTimePatchesDataSet::makeNewTimePatchName() const {
  const Names names = collectTimePatchNames();
  // Takes the lowest free number: with 1 and 3 in use, the name ends in 2. It ends because the set
  // of names is finite.
  for (std::size_t n = 1;; ++n) {
    std::string name = "New Time Patch " + std::to_string(n);
    if (!isTimePatchNameUsed(name, names)) return name;
  }
}

TransientTimePatchesDataSet::NewPatch TransientTimePatchesDataSet::getNewTimePatchDefaults() const {
  // The last patch by position, which is the latest only when they are sorted. With none, the new
  // one runs from 0 to 1; after an end of 20, from 20 to 21.
  const double start = timePatches_.empty() ? 0 : timePatches_.back()->end.value;
  return {makeNewTimePatchName(), start, start + 1};
}

void TransientTimePatchesDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, group_, timePatchTable);
  editorPatch.fillPropertySheet(sheet);
}

void TransientTimePatchesDataSet::setForceChangedAll(bool on) {
  editorPatch.setForceChangedAll(on);
  DataSet::setForceChangedAll(on);
}

}  // namespace zyndata
