/*
 * Derives further curves from a fan's selected pressure curve, marks the operating point on the
 * chart and checks imported rows. A refresh rebuilds the modified curve, then either removes the
 * derated pair or builds it from the same selected curve. The host's modification is applied
 * through the attribute resolver. An import passes when it runs from zero flow to zero pressure
 * without the flow ever falling.
 */
#include "datasets/FanCurveDataSet.h"

#include <string>

#include "base/ModelMessageSink.h"
#include "base/NearlyEqual.h"

namespace zyndata {
namespace {

constexpr CurveSpec fanCurveSpec{.key = "fanChart",
                                 .id = 147,
                                 .x = "volumeFlowRate",
                                 .y = "pressure",
                                 .graphType = 0,
                                 .tag = 0,
                                 .limitsFollowPoints = true,
                                 .originWhenEmpty = false,
                                 .firstOption = false,
                                 .secondOption = true};
constexpr std::string_view derated = "deratedCurve", deratedModified = "deratedModifiedCurve";

// The first row, counted from 1, that no fan curve has; 0 when there is none. The last one is looked at first.
std::size_t findBadRow(const CsvImportReader::NumberTable& rows) {
  const auto has = [&](std::size_t row, auto rule) {
    return rows[row].size() >= 2 && rule(rows[row][0], rows[row][1]);
  };
  const std::size_t last = rows.size() - 1;
  // Needs at least one row, which validate ensures. Rows (0, 50), (1, 30), (2, 0) pass and give 0;
  // with (1, 0) in the middle the result is 2, as zero pressure belongs to the last row alone.
  // Equal flows in neighbouring rows pass. A row with fewer than two cells is bad.
  if (!has(last, [](double flow, double pressure) { return nearlyZero(pressure) && flow > 0; })) return last + 1;
  if (!has(0, [](double flow, double pressure) { return nearlyZero(flow) && pressure > 0; })) return 1;
  for (std::size_t row = 1; row <= last; ++row) {
    // Safe to read, because the row before has already passed the check for two cells.
    const double before = rows[row - 1][0];
    if (!has(row,
             [&](double flow, double pressure) { return flow >= before && (row == last || !nearlyZero(pressure)); })) {
      return row + 1;
    }
  }
  return 0;
}

}  // namespace

// The factor is kept as a pointer and read anew at each refresh, so it has to outlive this object.
FanCurveDataSet::FanCurveDataSet(AttributeResolver* resolver, const UnitProxy* flowUnit, const UnitProxy* pressureUnit,
                                 const Number* deratingFactor)
    : DeviceCurveDataSet(fanCurveSpec, flowUnit, pressureUnit, resolver), deratingFactor_(deratingFactor) {}

GraphCurve& FanCurveDataSet::makeAnew(std::string_view name, CurveStyle style) {
  GraphCurve& curve = getGraphProperty().addCurve(name, style);
  // Points are appended later, so whatever the curve held from an earlier refresh must go first.
  curve.clearPoints();
  return curve;
}

void FanCurveDataSet::modify(const GraphCurve* from, std::string_view name, CurveStyle style) {
  GraphCurve& curve = makeAnew(name, style);
  // `from` is null when no curve is selected. Without a resolver the new curve stays empty.
  if (const AttributeResolver* const resolver = getAttributeResolver()) resolver->computeModifiedCurve(from, curve);
}

void FanCurveDataSet::refresh() {
  const GraphCurve* const specified = getGraphProperty().getSelectedCurve();
  modify(specified, "modifiedCurve", {2, 0});
  // A factor that is absent, unset or 1 would change nothing, so the derated curves are taken off
  // the chart.
  if (!deratingFactor_ || !deratingFactor_->hasValue() || deratingFactor_->storedValueEquals(1)) {
    getGraphProperty().removeCurve(derated);
    getGraphProperty().removeCurve(deratedModified);
    return;
  }
  const double factor = deratingFactor_->value;
  GraphCurve& slower = makeAnew(derated, {13, 0});
  if (specified) {
    for (const auto& point : specified->getPoints()) {
      // Flow goes with the speed of the fan and pressure with its square: at a factor of 0.5 the
      // point (2, 40) becomes (1, 10).
      slower.appendPoint(point->getX() * factor, point->getY() * factor * factor);
    }
  }
  // Has to follow the loop, since it works on the derated points.
  modify(&slower, deratedModified, {4, 0});
}

void FanCurveDataSet::showResults(const std::vector<ObjectResults>& results) {
  double flow = 0;
  std::optional<double> pressure;
  for (const ObjectResults& one : results) {
    // Flows add up, while the pressure is that of the last entry that has both values. Flows 0.1
    // and 0.2, each at pressure 20, give one point at 0.3 and 20. If no entry has both, no point
    // is added.
    if (!one.volumeFlow || !one.pressure) continue;
    flow += *one.volumeFlow;
    pressure = one.pressure;
  }
  if (!pressure) return;
  GraphProperty& graph = getGraphProperty();
  graph.addPoint(makeResult(151, "operatingFlowRate", graph.getXUnitProxy(), flow),
                 makeResult(150, "operatingPressure", graph.getYUnitProxy(), *pressure));
}

bool FanCurveDataSet::validate() {
  const CsvImportReader::NumberTable& rows = getGraphProperty().getCsvRows();
  constexpr unsigned tooFewRows = 4, badRow = 5;
  // Comes before findBadRow, which takes a first and a last row for granted.
  if (rows.size() < 2) {
    ModelMessageSink::post(ModelMessageSink::csvImport, ModelMessageSink::error, tooFewRows);
    return false;
  }
  const std::size_t bad = findBadRow(rows);
  if (bad == 0) return true;
  ModelMessageSink::post(ModelMessageSink::csvImport, ModelMessageSink::error, badRow, std::to_string(bad).c_str());
  return false;
}

std::unique_ptr<DataSet> FanCurveDataSet::clone() const {
  // The factor is left at its default of null, so a refresh of the copy removes the derated
  // curves.
  return std::make_unique<FanCurveDataSet>(getAttributeResolver(), getGraphProperty().getXUnitProxy(),
                                           getGraphProperty().getYUnitProxy());
}

}  // namespace zyndata
