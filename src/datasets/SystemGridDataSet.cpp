/*
 * Lays out the sheet of the system grid and shows the settings of one axis at a time. A flag for
 * unfinished features is shared by all instances and stays empty until it is first asked for or
 * set.
 */
#include "datasets/SystemGridDataSet.h"

#include <atomic>

#include "files/ZYNUserConfig.h"

namespace zyndata {
namespace {

std::atomic<std::optional<bool>> betaEnabled;

}  // namespace

SystemGridDataSet::SystemGridDataSet() {
  direction.isOfView = true;
  automaticGridding.isOfView = true;  // it counts, though the sheet shows it to few
  maximumAspectRatio.setForceChanged(true);
  totalNoOfCells.setForceChanged(true);
}
SystemGridDataSet::~SystemGridDataSet() = default;

void SystemGridDataSet::fillPropertySheet(PropertySheet& sheet) {
  auto& [x, y, z] = axes;
  layOut(sheet, systemGrid_, presetGridConstraints, direction, line_, x.minimumSize, y.minimumSize, z.minimumSize,
         line_, x.minNoMaxSize, x.minimumNumber, x.maximumSize, y.minNoMaxSize, y.minimumNumber, y.maximumSize,
         z.minNoMaxSize, z.minimumNumber, z.maximumSize, line_, automaticGridding, automaticLine_, smoothingOn, version,
         x.smoothingValue, y.smoothingValue, z.smoothingValue, line_, maximumAspectRatio, totalNoOfCells);
}

void SystemGridDataSet::updateVisibility() {
  auto& [x, y, z] = axes;
  unsigned shown = direction.getStoredIndex();
  // Index 0 stands for all directions together, 1 to 3 for x, y and z. The others are folded into
  // x, which then is the axis to show.
  if (shown == 0) {
    for (SystemGridAxisData* const other : {&y, &z}) {
      x.limitSizesAlso(*other);
      x.merge(*other);
    }
    shown = 1;
  }
  // Has to follow the merging, which makes all settings of the axes visible. With shown at 1,
  // axes[0] stays and the other two are hidden.
  for (unsigned axis = 0; axis < 3; ++axis) axes[axis].setVisible(axis + 1 == shown, smoothingOn.value);
  version.setVisible(smoothingOn.value);
  show(betaEnabled.load().value_or(false), automaticGridding, automaticLine_);
}

bool SystemGridDataSet::getBetaEnabled() {
  if (!betaEnabled.load()) betaEnabled = ZYNUserConfig::instance().getSolverUpdatePreferences().BetaEnabled;
  return *betaEnabled.load();
}

void SystemGridDataSet::setBetaEnabled(bool on) {
  // The whole set is read, changed and written back, so the other preferences keep their values.
  SolverUpdatePreferences preferences = ZYNUserConfig::instance().getSolverUpdatePreferences();
  preferences.BetaEnabled = on;
  ZYNUserConfig::instance().setSolverUpdatePreferences(preferences);
  betaEnabled = on;
}

}  // namespace zyndata
