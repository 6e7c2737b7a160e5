/*
 * Carries the system grid settings between the record and the sheet, in both directions through
 * the one list of fields in SystemGridFields. Before new values are taken over, `prepare`
 * completes the data set: it enters a chosen preset or spreads the changes of x, then raises
 * largest sizes that are too small. The exchange that follows sees these like entries of the user.
 * Undo goes without the preparation.
 */
#include "settings/PRJGridSmooth.h"

#include <algorithm>
#include <limits>

#include "data/DataChangeRecord.h"
#include "datasets/SystemGridDataSet.h"
#include "datasets/SystemGridSteps.h"

namespace {

using namespace zyndata;

// Limits for entries by hand: a number of cells has to fit a signed 32-bit integer, at most
// 2147483647, and the smoothing value ends at 50.
constexpr uint32_t mostCells = std::numeric_limits<int32_t>::max(), highestLevel = 50;

// The fields against the settings of the sheet, for a domain of this extent.
struct SystemGridFields {
  GridSmoothRecord& data;
  const Vector3D& extent;

  void exchange(Exchange& x, DataSet& all) {
    using enum Change;
    auto& set = dynamic_cast<SystemGridDataSet&>(all);
    x(set.lengthUnit, data.lengthUnit);
    x(set.direction, data.direction);
    x(set.smoothingOn, data.smoothingOn, gridSmoothing, gridConstraint);
    x(set.version, data.version, gridSmoothing, gridConstraint);
    for (int i = 0; i < 3; ++i) exchangeDirection(x, set.axes[i], data.directions[i], extent[i], all.holdsPrevious);
    x(set.automaticGridding, SwitchWord::field(data.automaticGridding), gridConstraint);
  }

  static void exchangeDirection(Exchange& x, SystemGridAxisData& axis, GridSmoothRecord::Direction& direction,
                                double extent, bool isUndo) {
    using enum Change;
    // The sliders hold numbers with decimals. Undo brings back whatever a record has brought.
    const auto whole = [isUndo](uint32_t& number, uint32_t most) {
      return Access{[&number] { return static_cast<double>(number); },
                    [&number, limit = isUndo ? std::numeric_limits<uint32_t>::max() : most](double next) {
                      // 7.9 becomes 7, -3 becomes 0, and a smoothing value of 80 becomes 50, or
                      // stays 80 in undo. The clamp has to come before the cast, as converting a
                      // double outside the range of the integer is undefined.
                      number = static_cast<uint32_t>(std::clamp<double>(next, 0, limit));
                    }};
    };
    x(axis.minNoMaxSize, CodeMap<1, 1, 0>::field(direction.minNoMaxSize), gridSmoothing, gridConstraint);
    x(axis.minimumSize, direction.minimumSize, gridSmoothing, gridConstraint);
    x(axis.minimumNumber, whole(direction.minimumNumber, mostCells), gridSmoothing, gridConstraint);
    // With an extent of 2, a kept 5 percent is shown as 0.1, and an entry of 0.3 is kept as 15
    // percent. Without a positive extent the percentage stays as it was, since the division would
    // have no meaning.
    x(axis.maximumSize,
      Access{[&direction, extent] { return direction.maximumSize * extent / 100; },
             [&direction, extent](double size) {
               if (extent > 0) direction.maximumSize = static_cast<float>(size * 100 / extent);
               return extent > 0;
             }},
      gridSmoothing, gridConstraint);
    x(axis.smoothingValue, whole(direction.smoothingValue, highestLevel), gridSmoothing, gridConstraint);
  }
};

// Pairs each setting of one axis with its counterpart on another. A setting that is left out here
// does not follow x when all directions are edited together.
template <class Do>
void forEachSetting(SystemGridAxisData& axis, SystemGridAxisData& other, Do apply) {
  apply(axis.minNoMaxSize, other.minNoMaxSize);
  apply(axis.minimumSize, other.minimumSize);
  apply(axis.minimumNumber, other.minimumNumber);
  apply(axis.maximumSize, other.maximumSize);
  apply(axis.smoothingValue, other.smoothingValue);
}

// As if the user had entered its values by hand.
void enterPreset(SystemGridDataSet& set, const GridPreset& preset, const Vector3D& extent) {
  set.direction.setStoredFromModelValue(0);
  set.smoothingOn.setStoredValue(preset.smoothingOn);
  set.version.setStoredFromModelValue(true);
  set.axes[0].minNoMaxSize.setStoredFromModelValue(0);
  for (int i = 0; i < 3; ++i) {
    SystemGridAxisData& axis = set.axes[i];
    axis.minimumNumber.setStoredValue(minimumNumberSteps[preset.minimumNumber]);
    axis.smoothingValue.setStoredValue(preset.smoothingValue);
    // The steps of the sizes are percentages: a step of 5 over an extent of 2 enters 0.1. Without
    // an extent both sizes stay untouched, while the number and the smoothing value have already
    // been entered.
    if (!(extent[i] > 0)) continue;
    axis.minimumSize.setStoredValue(minimumSizeSteps[preset.minimumSize] * extent[i] / 100);
    axis.maximumSize.setStoredValue(maximumSizeSteps[preset.maximumSize] * extent[i] / 100);
  }
}

// All directions together are edited by the settings of x.
void copyChangesOfX(SystemGridDataSet& set) {
  for (int i = 1; i < 3; ++i) {
    forEachSetting(set.axes[0], set.axes[i], [](const auto& x, auto& other) {
      // A change of x wins over one made to the other axis. Where x is unchanged, an edit of the
      // other axis no longer counts as modified. Where neither was edited, the two may go on
      // differing.
      if (x.isModified()) {
        other.copyValue(x);
      } else if (other.isModified()) {
        other.state = ValueState::loaded;
      }
    });
  }
}

// Who chooses the largest size gets one that is above the smallest.
void raiseMaximumSize(SystemGridAxisData& axis, const GridSmoothRecord::Direction& present, double extent) {
  const bool isChosen = axis.minNoMaxSize.isModified() && axis.minNoMaxSize.isMaximumSize();
  // An entry of the user's own stands. Otherwise the sizes in the record are compared: with an
  // extent of 2, a largest size of 1 percent is 0.02; against a smallest of 0.05 that is too
  // little, and 0.1 is entered.
  if (!isChosen || axis.maximumSize.isModified() || present.maximumSize * extent / 100 > present.minimumSize) return;
  axis.maximumSize.setStoredValue(2.0 * present.minimumSize);
}

void prepare(SystemGridDataSet& set, const GridSmoothRecord& present, const Vector3D& extent) {
  uint32_t direction = present.direction, preset = 0;
  set.direction.getModifiedModelValue(direction);
  // A preset goes first because it enters values for all three axes itself, so nothing has to be
  // copied from x.
  if (set.presetGridConstraints.getModifiedPreset(preset)) {
    enterPreset(set, gridPresets[preset], extent);
  } else if (direction == 0) {
    copyChangesOfX(set);
  }
  // Comes last, so that a choice copied from x is also checked on y and z, each against its own
  // sizes and extent.
  for (int i = 0; i < 3; ++i) raiseMaximumSize(set.axes[i], present.directions[i], extent[i]);
}

}  // namespace

void PRJGridSmooth::setRecord(const GridSmoothRecord& record) {
  data = record;
  setAvailabilityMask(maskFromRecord(record.availabilityMask));
}

double PRJGridSmooth::getMaxSizePercent(int direction) const {
  return data.directions[direction == 1 || direction == 2 ? direction - 1 : 2].maximumSize;
}

void PRJGridSmooth::fillDataSet(DataSet& all, const Vector3D& extent) {
  auto* const set = dynamic_cast<SystemGridDataSet*>(&all);
  if (!set) return;
  for (int i = 0; i < 3; ++i) set->axes[i].setExtent(extent[i]);
  SystemGridFields fields{data, extent};
  zyndata::fill(fields, *set);
  // The limits and the visibility are renewed after the fill, so that they follow the values just
  // loaded.
  for (SystemGridAxisData& axis : set->axes) axis.updateSizeLimits();
  set->updateVisibility();
}

void PRJGridSmooth::applyDataSet(DataSet& next, DataSet& previous, DataChangeRecord& changes, const Vector3D& extent) {
  auto* const set = pageOf<SystemGridDataSet>(next, previous);
  if (!set) return;
  // The preparation writes into the data set that the exchange then reads, so it has to come
  // first. An undo must bring back the earlier values as they were, without presets or raised
  // sizes.
  if (!set->holdsPrevious) prepare(*set, data, extent);
  SystemGridFields fields{data, extent};
  zyndata::apply(fields, *set, previous, changes);
  changes.mark(Change::flag25);
}
