/*
 * Keeps a float list ascending and free of near duplicates, and moves it to and from a data set
 * with undo. Adding and removing a time both go through `rangeOf`, whose binary search works only
 * while the list is ascending. Applying builds the new list through the same adding, so the data
 * set may hold its times in another order.
 */
#include "settings/PRJTransientSaveTimeList.h"

#include <algorithm>
#include <cmath>

#include "base/NearlyEqual.h"
#include "data/ListProperty.h"
#include "datasets/TransientListener.h"
#include "model/ZYNVisitor.h"
#include "settings/SettingsDump.h"

namespace {

// Those of an ascending list that are nearly equal to the time. Only the neighbours of its place can be.
auto rangeOf(std::vector<float>& times, float time) {
  // An empty range still marks the place where the time belongs, and `addSaveTime` inserts there.
  // The range holds two entries when the time lies between two that are each nearly equal to it.
  auto first = std::ranges::lower_bound(times, time);
  auto last = first;
  if (first != times.begin() && nearlyEqual(*(first - 1), time)) --first;
  if (last != times.end() && nearlyEqual(*last, time)) ++last;
  return std::ranges::subrange(first, last);
}

}  // namespace

void PRJTransientSaveTimeList::addSaveTime(float time) {
  // A NaN has no place in an ascending order and would spoil later searches.
  if (!std::isfinite(time)) return;
  if (const auto known = rangeOf(times_, time); known.empty()) times_.insert(known.begin(), time);
}

void PRJTransientSaveTimeList::removeSaveTime(float time) {
  if (!std::isfinite(time)) return;
  const auto known = rangeOf(times_, time);
  times_.erase(known.begin(), known.end());
}

void PRJTransientSaveTimeList::getSaveTimes(std::vector<double>& times) const {
  times.insert(times.end(), times_.begin(), times_.end());
}

void PRJTransientSaveTimeList::fillDataSet(zyndata::SaveTimesListProperty& list) const {
  list.deleteItems();
  for (const float time : times_) list.addSaveTime(time);
}

void PRJTransientSaveTimeList::applyDataSet(const zyndata::SaveTimesListProperty& next,
                                            zyndata::SaveTimesListProperty& previous) {
  std::vector<double> wanted;
  // Read before `previous` is filled and the own list is cleared.
  next.getSaveTimes(wanted);
  fillDataSet(previous);
  previous.markModified();
  zyndata::TransientListener* const listener = next.getTransientListener();
  for (const float time : times_) {
    if (listener) listener->timeRemoved(time);
  }
  clear();
  for (const double value : wanted) {
    const auto time = static_cast<float>(value);
    addSaveTime(time);
    if (listener) listener->timeAdded(time);
  }
}

void PRJTransientSaveTimeList::accept(ZYNVisitor& visitor) { visitor.visitPRJTransientSaveTimeList(*this); }

std::ostream& PRJTransientSaveTimeList::print(std::ostream& stream) const {
  return dumpSettings(stream, {{" TransientSaveTimeList "}}, false);
}
