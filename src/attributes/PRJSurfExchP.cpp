/*
 * Carries the heat exchange settings between the record, the profile and a data set, and compares
 * and prints them. Filling a data set ties its chart to this attribute through a callback that
 * ends in `fillCurveDataSet`, while the exchange passes the single values and the curve row by
 * row. Both act only on a surface exchange data set and then hand any data set on to
 * `PRJProperty`.
 */
#include "attributes/PRJSurfExchP.h"

#include <ostream>

#include "attributes/AttributeDump.h"
#include "attributes/ChartOwner.h"
#include "base/NearlyEqual.h"
#include "data/Exchange.h"
#include "datasets/SurfaceExchangeDataSet.h"

using zyndata::SurfaceExchangeDataSet;

// An index at or past the end is ignored, so an empty profile accepts any index without effect.
void PRJSurfExchP::removeCurvePointAt(std::size_t index) {
  if (index < curve_.size()) curve_.removeAt(index);
}

// Modes and the constant flag must match exactly, while the measured values go through
// `allNearlyEqual`. As units are left out, a coefficient of 10 in one unit equals a coefficient of
// 10 in another.
bool PRJSurfExchP::isEqual(const PRJSurfExchP& other) const {
  const SurfaceExchangeAttributeRecord &a = data, &b = other.data;
  return a.htcMode == b.htcMode && a.refTempMode == b.refTempMode && a.heatTransferMethod == b.heatTransferMethod &&
         a.constantCoefficient == b.constantCoefficient &&
         allNearlyEqual({{a.htc, b.htc},
                         {a.refTemp, b.refTemp},
                         {a.extentOfHeatTransferDelta, b.extentOfHeatTransferDelta},
                         {a.wettedAreaVolumeTransferRatio, b.wettedAreaVolumeTransferRatio},
                         {a.auxiliaryValue, b.auxiliaryValue}});
}

void PRJSurfExchP::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<SurfaceExchangeDataSet*>(&all)) {
    // The callback captures nothing and gets the attribute as an argument, so it holds no pointer
    // of its own to this object.
    setChartOwner(set->curve, *this, set->getAttributeResolver(),
                  [](const PRJSurfExchP& exchange, zyndata::CurveDataSet& chart) { exchange.fillCurveDataSet(chart); });
  }
  PRJProperty::fillDataSet(all);
}

void PRJSurfExchP::fillCurveDataSet(zyndata::CurveDataSet& chart) const {
  loadChart(chart, data.speedUnit, data.resistanceUnit, curve_);
}

void PRJSurfExchP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<SurfaceExchangeDataSet*>(&all)) {
    x(set->heatTransferMethod, data.heatTransferMethod);
    x(set->extentOfHeatTransferDelta, data.extentOfHeatTransferDelta);
    x(set->lengthUnit, data.extentUnit);
    x(set->surfaceCoefficientType, data.htcMode);
    // The coefficient of a volume is a constant or the profile. Choosing it also chooses whether that of a surface is
    // calculated; undo gives that back by the row above.
    constexpr uint32_t constant = 0, profile = 1;
    // A flag other than 0 reads as type 0, constant, and a flag of 0 reads as type 1, profile.
    // Storing type 1 therefore clears the flag and, outside undo, sets `htcMode` to 1. This row
    // has to follow that of `surfaceCoefficientType`, which writes the same `htcMode` and could
    // otherwise replace the mode chosen here.
    x(set->volumeCoefficientType, zyndata::Access{[this] { return data.constantCoefficient != 0 ? constant : profile; },
                                                  [this, isUndo = set->holdsPrevious](uint32_t type) {
                                                    data.constantCoefficient = type == constant;
                                                    if (!isUndo) data.htcMode = type;
                                                  }});
    x(set->constantCoeffValue, data.htc);
    x(set->specifiedCoeffValue, data.htc);  // after the other: it wins
    x(set->htcUnit, data.htcUnit);
    x(set->velocityUnit, data.speedUnit);
    x(set->resistanceUnit, data.resistanceUnit);
    x(set->curve, curve_);
    x(set->wettedAreaVolumeTransferRatio, data.wettedAreaVolumeTransferRatio);
    x(set->inverseLengthUnit, data.wettedAreaVolumeTransferRatioUnit);
    x(set->referenceTemperatureType, data.refTempMode);
    x(set->specifiedTempValue, data.refTemp);
    x(set->temperatureUnit, data.refTempUnit);
  }
  PRJProperty::exchange(x, all);
}

// Adds the coefficient and the reference temperature with their modes and units. The profile, the
// extent and the wetted area ratio are not written here.
std::ostream& PRJSurfExchP::print(std::ostream& stream) const {
  AttributeDump dump(stream, *this);
  dump.line(1, "HTCMode", data.htcMode);
  dump.value(1, "HTC", data.htc, data.htcUnit);
  stream << '\n';
  dump.line(1, "RefTempMode", data.refTempMode);
  dump.value(1, "RefTemp", data.refTemp, data.refTempUnit);
  dump.rule();
  return stream;
}
