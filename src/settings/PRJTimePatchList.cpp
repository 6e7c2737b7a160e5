/*
 * Owns the time patches and brings them in line with the rows of a sheet. Row and patch belong
 * together by position alone, while single patches are found by serial. Applying a sheet first
 * saves the old state, then drops surplus patches from the end, and last overwrites or appends the
 * rest.
 */
#include "settings/PRJTimePatchList.h"

#include <algorithm>
#include <ostream>

#include "datasets/TransientListener.h"
#include "datasets/TransientSolutionDataSet.h"

namespace {

auto findIn(auto& patches, const ZYNSerial& serial) {
  return std::ranges::find_if(patches, [&](const auto& patch) { return patch->hasSerial(serial); });
}

}  // namespace

// The patch is moved only once it is accepted, so after a refusal the caller's pointer is still
// filled.
bool PRJTimePatchList::addPatch(std::unique_ptr<PRJTimePatch>&& patch) {
  if (!patch || findPatch(patch->getSerial())) return false;
  patches_.push_back(std::move(patch));
  return true;
}

std::unique_ptr<PRJTimePatch> PRJTimePatchList::removePatch(const ZYNSerial& serial) {
  const auto found = findIn(patches_, serial);
  if (found == patches_.end()) return nullptr;
  // The patch has to be taken out before erase, which would otherwise destroy it with its slot.
  std::unique_ptr<PRJTimePatch> patch = std::move(*found);
  patches_.erase(found);
  return patch;
}

PRJTimePatch* PRJTimePatchList::findPatch(const ZYNSerial& serial) const {
  const auto found = findIn(patches_, serial);
  return found != patches_.end() ? found->get() : nullptr;
}

PRJTimePatch* PRJTimePatchList::getPatch(int index) const {
  return index >= 0 && index < static_cast<int>(patches_.size()) ? patches_[index].get() : nullptr;
}

void PRJTimePatchList::fillDataSet(zyndata::DataSet& all) const {
  auto* const set = dynamic_cast<zyndata::TransientTimePatchesDataSet*>(&all);
  if (!set) return;
  // Old rows go first, so that row i belongs to patch i even when a sheet is filled again.
  set->deleteTimePatches();
  for (const auto& patch : patches_) patch->fillDataSet(set->addTimePatch());
}

void PRJTimePatchList::truncate(std::size_t count, zyndata::TransientListener* listener) {
  while (patches_.size() > count) {
    // Keeps the patch alive until the listener has its identity, though the list no longer holds
    // it by then.
    const std::unique_ptr<PRJTimePatch> patch = std::move(patches_.back());
    patches_.pop_back();
    if (listener) listener->timePatchRemoved(patch->getIdentity());
  }
}

void PRJTimePatchList::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous) {
  const auto* const set = dynamic_cast<zyndata::TransientTimePatchesDataSet*>(&next);
  auto* const old = dynamic_cast<zyndata::TransientTimePatchesDataSet*>(&previous);
  if (!set || !old) return;
  fillDataSet(*old);
  // Must come before the loop below, which overwrites the units. The sheet was just filled from
  // this list, so it has a row for each patch.
  for (std::size_t i = 0; i < patches_.size(); ++i) patches_[i]->keepUnits(*old->getTimePatches()[i]);

  const auto* const solution = set->getTransientSolutionDataSet();
  zyndata::TransientListener* const listener = solution ? solution->getTransientListener() : nullptr;
  const auto& records = set->getTimePatches();
  truncate(records.size(), listener);
  for (std::size_t i = 0; i < records.size(); ++i) {
    // With one patch and three rows, the first patch is modified and two are added. With three
    // patches and one row, truncate has removed two and the first is modified. A patch is reported
    // as modified even if its values are the same.
    const bool isNew = i == patches_.size();
    if (isNew) patches_.push_back(std::make_unique<PRJTimePatch>(TimePatchRecord()));
    PRJTimePatch& patch = *patches_[i];
    patch.applyDataSet(*records[i]);
    if (listener) isNew ? listener->timePatchAdded(patch) : listener->timePatchModified(patch);
  }
}

std::ostream& PRJTimePatchList::print(std::ostream& stream) const {
  stream << " Time PatchList \n";
  for (const auto& patch : patches_) stream << *patch;
  return stream;
}
