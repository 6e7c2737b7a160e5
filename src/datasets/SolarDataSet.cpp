/*
 * Shows the sun's load on a project and works out its intensity and position on request.
 * updateVisibility decides which inputs can be edited, and calculate hands the inputs to a
 * SolarCalculator and puts the answers into three result numbers. fillPropertySheet leaves those
 * out, so a host that wants them has to call addResultsToGroup.
 */
#include "datasets/SolarDataSet.h"

#include <utility>

namespace zyndata {

SolarDataSet::SolarDataSet(ModelSetupListener* listener) : listener_(listener) {}

void SolarDataSet::updateVisibility() {
  const auto enabled = [](bool on) { return on ? Visibility::shown : Visibility::readOnly; };
  const bool byCloudiness = solarCalculationType.isByCloudiness();
  angle.visibility = enabled(angleMeasuredFrom.getStoredModelValue() != 0);
  calculatedSolarIntensity.visibility = enabled(byCloudiness);
  show(byCloudiness, cloudiness);
  show(!byCloudiness, solarIntensity);
  // The results depend on the inputs, so they are marked as changed at each update although nobody
  // edits them.
  for (Number* const result : {&calculatedSolarIntensity, &azimuthAngle, &solarAltitude}) result->setForceChanged(true);
}

// They stay on the sheet.
std::string_view SolarDataSet::hintFor(const Property& setting) const {
  // A unit is exempt, since it says how a number is read and not what the sun does.
  const bool isUsed = solarRadiation.value || &setting == &solarRadiation || setting.valueType == ValueType::unit;
  return isUsed ? "" : "has no effect while solarRadiation is false";
}

void SolarDataSet::calculate(SolarCalculator& calculator) {
  // The results start at 0, so one that the calculator leaves alone is shown as 0. Cloudiness and
  // intensity are both passed, whichever of them is visible.
  SolarResults results;
  calculator.compute({.latitude = latitude.value,
                      .day = solarDay.value,
                      .time = solarTime.value,
                      .cloudiness = cloudiness.value,
                      .intensity = solarIntensity.value},
                     results);
  for (const auto& [shown, result] : {std::pair{&calculatedSolarIntensity, results.intensity},
                                      {&azimuthAngle, results.azimuth},
                                      {&solarAltitude, results.altitude}}) {
    shown->resetState();
    shown->initValue(result);
  }
}

void SolarDataSet::fillPropertySheet(PropertySheet& sheet) {
  sheet.clear();
  layOut(sheet, group_, solarRadiation, angleMeasuredFrom, angle, angleUnit, latitude, solarDay, solarTime,
         solarCalculationType, solarIntensity, cloudiness);
}

void SolarDataSet::addInputsToGroup(LogicalGroup& group) {
  append(group, latitude, solarDay, solarTime, solarCalculationType, solarIntensity, cloudiness);
}

void SolarDataSet::addResultsToGroup(LogicalGroup& group) {
  append(group, calculatedSolarIntensity, azimuthAngle, solarAltitude);
}

void SolarDataSet::appendTimeProperty(FindProperties& list) {
  list.push_back(std::make_unique<TimeProperty>(9223, "time"));
}

}  // namespace zyndata
