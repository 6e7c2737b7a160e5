#include "datasets/SystemGridDataSet.h"

#include "files/ZYNUserConfig.h"

namespace zyndata {
namespace {

std::optional<bool> betaEnabled;

}  // namespace

SystemGridDataSet::SystemGridDataSet() {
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
  if (shown == 0) {
    x.merge(y);
    x.merge(z);
    shown = 1;
  }
  for (unsigned axis = 0; axis < 3; ++axis) axes[axis].setVisible(axis + 1 == shown, smoothingOn.value);
  version.setVisible(smoothingOn.value);
  show(betaEnabled.value_or(false), automaticGridding, automaticLine_);
}

std::string_view SystemGridDataSet::hintFor(const Property& setting) const {
  if (getProperty(setting.propertyId) != &setting) return "";
  const bool areTogether = direction.getStoredIndex() == 0;
  for (const SystemGridAxisData& axis : axes) {
    if (setting.key.qualifier != axis.minNoMaxSize.key.qualifier) continue;
    if (areTogether && &axis != &axes[0]) return "follows that of x while direction is overrideAll";
    const bool goesBySize = axis.minNoMaxSize.isMaximumSize();
    if (&setting == &axis.minimumNumber && goesBySize) return "has no effect while minNoMaxSize is maximumSize";
    if (&setting == &axis.maximumSize && !goesBySize) return "has no effect while minNoMaxSize is minimumNumber";
    if (&setting == &axis.smoothingValue && !smoothingOn.value) return "has no effect while smoothingOn is false";
  }
  return &setting == &version && !smoothingOn.value ? "has no effect while smoothingOn is false" : "";
}

bool SystemGridDataSet::getBetaEnabled() {
  if (!betaEnabled) betaEnabled = ZYNUserConfig::instance().getSolverUpdatePreferences().BetaEnabled;
  return *betaEnabled;
}

void SystemGridDataSet::setBetaEnabled(bool on) {
  SolverUpdatePreferences preferences = ZYNUserConfig::instance().getSolverUpdatePreferences();
  preferences.BetaEnabled = on;
  ZYNUserConfig::instance().setSolverUpdatePreferences(preferences);
  betaEnabled = on;
}

}  // namespace zyndata
