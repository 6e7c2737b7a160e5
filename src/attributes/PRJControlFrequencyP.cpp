/*
 * Answers what power a part draws at a temperature, from a curve of points in ascending
 * temperature, and shows the frequency in the sheets of its control. The power queries share one
 * lookup and differ in what they accept beyond the curve. Units for labels and charts come from
 * the control, which therefore has to outlive the frequency. Edits arrive as an entry, the same
 * form in which the values are handed out.
 */
#include "attributes/PRJControlFrequencyP.h"

#include <algorithm>
#include <cmath>

#include "attributes/ChartOwner.h"
#include "attributes/PRJControlP.h"
#include "base/NearlyEqual.h"
#include "datasets/ControlAttributeDataSet.h"
#include "files/NumberText.h"

using zyndata::ControlAttributeDataSet;
using zyndata::ControlEntry;

namespace {

// The tolerance grows with the larger value: about 0.00001 at 80. Beside 0 only 0 itself is close.
bool isClose(double a, double b) { return std::abs(a - b) <= 0x1p-23 * std::max(std::abs(a), std::abs(b)); }

// What holds below the first and above the last point.
enum class Beyond { held, refused, fromOrigin };

std::optional<double> powerOf(const OrderedCurve& curve, double temperature, Beyond rule) {
  const std::span<const CurvePoint> points = curve.points();
  if (points.empty()) return std::nullopt;
  // Finds the first point that is not clearly below the temperature. A point that is merely close
  // counts as reached, so rounding at the last point does not put a temperature outside the curve.
  const auto next = std::ranges::partition_point(points, [temperature](const CurvePoint& point) {
    return point.x < temperature && !isClose(point.x, temperature);
  });
  // Past the last point only the held rule gives a power; the other two give none.
  if (next == points.end()) return rule == Beyond::held ? std::optional<double>(points.back().y) : std::nullopt;
  if (isClose(next->x, temperature)) return next->y;
  if (next != points.begin()) return PRJControlFrequencyP::interpolate(*(next - 1), *next, temperature);
  if (rule == Beyond::refused) return std::nullopt;
  // Below the first point, a table from the origin runs on a line from (0, 0): with a first point
  // of (20, 10), 10 degrees give 5 W.
  return rule == Beyond::held ? next->y : PRJControlFrequencyP::interpolate({}, *next, temperature);
}

}  // namespace

void PRJControlFrequencyP::appendTable(std::span<const CurvePoint> points) {
  std::vector<CurvePoint> all(curve_.points().begin(), curve_.points().end());
  all.insert(all.end(), points.begin(), points.end());
  curve_.assign(all);
}

const CurvePoint* PRJControlFrequencyP::getPoint(std::size_t index) const {
  return index < curve_.size() ? &curve_.points()[index] : nullptr;
}

const CurvePoint* PRJControlFrequencyP::findPoint(float temperature) const {
  const auto points = curve_.points();
  const auto found = std::ranges::find_if(points, [=](auto& point) { return std::abs(point.x - temperature) < 1e-9f; });
  return found == points.end() ? nullptr : &*found;
}

double PRJControlFrequencyP::interpolate(CurvePoint a, CurvePoint b, double temperature) {
  const double span = double(b.x) - a.x;
  // Two points at one temperature would divide by zero, so the second one's power is taken.
  // Otherwise (20, 10) and (80, 40) give 25 at 50 degrees.
  return span == 0 ? b.y : (a.y * (b.x - temperature) + b.y * (temperature - a.x)) / span;
}

std::optional<double> PRJControlFrequencyP::getPowerAt(double temperature) const {
  return powerOf(curve_, temperature, Beyond::held);
}

std::optional<double> PRJControlFrequencyP::getPowerWithinRange(double temperature) const {
  // A single point is no curve and gives no power here, even at its own temperature, whereas
  // getPowerAt holds it everywhere.
  return hasCurve() ? powerOf(curve_, temperature, Beyond::refused) : std::nullopt;
}

bool PRJControlFrequencyP::isWithinRange(double temperature) const {
  return !hasCurve() || getPowerWithinRange(temperature).has_value();
}

std::optional<double> PRJControlFrequencyP::interpolateTable(const OrderedCurve& table, double temperature) {
  return powerOf(table, temperature, Beyond::fromOrigin);
}

std::string PRJControlFrequencyP::getFrequencyLabel() const {
  constexpr int category = 48;
  constexpr const char* symbols[] = {"Hz", "kHz", "MHz", "GHz"};
  const uint32_t unit = control_->getFrequencyUnit();
  double shown = 0;
  zyndata::convertUnits(category, 0, static_cast<int>(unit), data.frequency, shown);
  // The conversion gets the unit as it is; the limit of 3 only keeps the symbol inside the array.
  return toString(shown) + symbols[std::min<uint32_t>(unit, 3)];
}

bool PRJControlFrequencyP::isEqual(const PRJControlFrequencyP& other) const {
  const auto samePoint = [](const CurvePoint& a, const CurvePoint& b) {
    return nearlyEqual(a.x, b.x) && nearlyEqual(a.y, b.y);
  };
  // Key, name and serial do not count. Curves have to agree point by point, so a differing number
  // of points makes them unequal.
  return allNearlyEqual({{data.frequency, other.data.frequency},
                         {data.minTemperature, other.data.minTemperature},
                         {data.maxTemperature, other.data.maxTemperature}}) &&
         std::ranges::equal(curve_.points(), other.curve_.points(), samePoint);
}

ControlEntry PRJControlFrequencyP::toEntry() const {
  return {.key = data.key,
          .frequency = data.frequency,
          .low = data.minTemperature,
          .high = data.maxTemperature,
          .curve = {curve_.points().begin(), curve_.points().end()},
          .identity = getIdentity()};
}

void PRJControlFrequencyP::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<ControlAttributeDataSet*>(&all);
  if (!set) return;
  // The callback holds the key and not this object. It looks the frequency up in the control it is
  // given, and leaves the chart alone if that has none with the key.
  setChartOwner(set->powerTemperatureChart, *control_, set->getAttributeResolver(),
                [key = getKey()](const PRJControlP& control, zyndata::CurveDataSet& chart) {
                  if (const auto* const frequency = control.getFrequencyByKey(key)) frequency->resetCurveDataSet(chart);
                });
  set->showEntry(getFrequencyLabel(), toEntry());
}

void PRJControlFrequencyP::resetCurveDataSet(zyndata::CurveDataSet& chart) const {
  loadChart(chart, control_->getTemperatureUnit(), control_->getPowerUnit(), curve_);
}

bool PRJControlFrequencyP::takeEntry(const ControlEntry& entry) {
  // Taken before the fields are overwritten, as both the curve and the result are compared with
  // it.
  const ControlEntry before = toEntry();
  data.frequency = entry.frequency;
  data.minTemperature = entry.low;
  data.maxTemperature = entry.high;
  if (entry.curve != before.curve) curve_.assign(entry.curve);
  // A change of the curve alone returns false, because the row shows just the frequency and its
  // limits. The entry's key and identity are not taken over.
  return entry.frequency != before.frequency || entry.low != before.low || entry.high != before.high;
}

void PRJControlFrequencyP::addToSummaryCurves(zyndata::ControlCurvesDataSet& summary) const {
  if (curve_.empty()) return;
  summary.setCurve(getFrequencyLabel(), curve_.points());
  const double low = data.minTemperature, high = data.maxTemperature;
  // A limit outside the curve gets no point, nor does any limit of a curve with a single point.
  if (const auto power = getPowerWithinRange(low)) summary.addLowLimitPoint(low, *power);
  if (const auto power = getPowerWithinRange(high)) summary.addHighLimitPoint(high, *power);
}
