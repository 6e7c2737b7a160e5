/*
 * Lets a multiplier follow time, temperature or both, each with its own switch and its own group
 * on the sheet. By time it is a profile or a function put together from the sub-functions of a
 * table, whose shape decides which parameters are seen. By temperature it is a pair of curves with
 * hysteresis: load and store bring them into the chart, and getChangedCurves hands them back once
 * they were changed. The data set at the end joins the two parts and passes visibility, layout and
 * the gathering of properties on to them.
 */
#include "datasets/TransientAttributeDataSet.h"

#include <algorithm>

#include "data/StringProperty.h"
#include "data/TypeCode.h"

namespace zyndata {
namespace {

enum class Quantity { number, time, rate };

// Sets one bit for each kind, so shapes({5, 6}) is 32 + 64 = 96. A kind has to be less than the
// number of bits in unsigned.
constexpr unsigned shapes(std::initializer_list<unsigned> kinds) {
  unsigned mask = 0;
  for (const unsigned kind : kinds) mask |= 1u << kind;
  return mask;
}

// In the order of SubFunctionParameter, which is also that of the ids and of the sheet.
struct ParameterRow {
  std::string_view key;
  Quantity quantity;
  unsigned shapes;  // that have it, a bit for each row of TransientSubFuncTypeEnum
};
constexpr unsigned firstParameterId = 2188;
// A row's place here is also its place in parameters_ and its distance from the first id:
// baselineValue is 2188 and rise, the 17th, is 2204. A row put in the middle would shift the ids
// after it.
constexpr ParameterRow parameterRows[] = {{"baselineValue", Quantity::number, shapes({0, 1, 2, 3})},
                                          {"baselineTime", Quantity::time, shapes({0, 1, 2, 3})},
                                          {"coefficient", Quantity::rate, shapes({0, 1})},
                                          {"powerIndex", Quantity::number, shapes({1})},
                                          {"aCoefficient", Quantity::rate, shapes({2})},
                                          {"bCoefficient", Quantity::number, shapes({2})},
                                          {"sinusoidalCoefficient", Quantity::number, shapes({3})},
                                          {"period", Quantity::time, shapes({3})},
                                          {"gaussianACoefficient", Quantity::number, shapes({4})},
                                          {"gaussianBCoefficient", Quantity::time, shapes({4})},
                                          {"gaussianCCoefficient", Quantity::time, shapes({4})},
                                          {"amplitude", Quantity::number, shapes({5, 6})},
                                          {"riseTime", Quantity::time, shapes({5})},
                                          {"highTime", Quantity::time, shapes({5})},
                                          {"fallTime", Quantity::time, shapes({5})},
                                          {"decay", Quantity::time, shapes({6})},
                                          {"rise", Quantity::time, shapes({6})}};

constexpr CurveSpec temperatureCurves{.key = "transientTemperatureChart",
                                      .id = 2178,
                                      .x = "temperature",
                                      .y = "multiplier",
                                      .graphType = 6,
                                      .tag = 1,
                                      .limitsFollowPoints = false,
                                      .originWhenEmpty = true};

}  // namespace

// The casts are unchecked, so the columns have to stay as the constructor of
// TransientTimeProperties adds them: a text, then two numbers.
void fillRow(const TableRow& row, const SubFunctionEntry* entry) {
  if (entry) {
    static_cast<StringProperty&>(*row[0]).initValue(entry->name);
    static_cast<Number&>(*row[1]).initValue(entry->start);
    static_cast<Number&>(*row[2]).initValue(entry->end);
  }
  // Without an entry the cells keep their values and are forced to count as changed; with one, the
  // force is taken off.
  for (const Cell& cell : row) cell->setForceChanged(!entry);
}

// A cell without a value leaves its field of the entry as the caller passed it.
void readRow(const TableRow& row, SubFunctionEntry& entry) {
  if (row[0]->hasValue()) entry.name = static_cast<const StringProperty&>(*row[0]).value;
  if (row[1]->hasValue()) entry.start = static_cast<const Number&>(*row[1]).value;
  if (row[2]->hasValue()) entry.end = static_cast<const Number&>(*row[2]).value;
}

TransientTimeProperties::TransientTimeProperties(DataSet& owner) : owner_(owner) {
  // The place is the value of Quantity, so the order must stay number, time, rate. A plain number
  // has no unit.
  const UnitProxy* const units[] = {nullptr, timeUnit, reciprocalOfTimeUnit};  // by quantity
  unsigned id = firstParameterId;
  for (const ParameterRow& row : parameterRows) {
    parameters_.emplace_back(owner, id++, row.key, units[static_cast<std::size_t>(row.quantity)]);
  }
  for (Number* const shown : {&tStart, &tEnd}) shown->setForceChanged(true);
  for (TransientTimeCurveDataSet* const shown : {&repeatedProfileChart, &subFunctionChart, &functionChart}) {
    shown->markCurvesEdited();
  }
  subFunctionTable.addColumn({"name", ValueType::text});
  subFunctionTable.addColumn({"startTime", timeUnit, atLeast(0)});
  subFunctionTable.addColumn({"endTime", timeUnit, atLeast(0)});
}

void TransientTimeProperties::appendTo(LogicalGroup& group) {
  append(group, activateTime, type);
  profileChart.addToGroup(group);
  repeatedProfileChart.addToGroup(group);
  append(group, overlap, functionSplitter_);
  functionChart.addToGroup(group);
  append(group, subFunctionTable, subFunctionType);
  for (Number& parameter : parameters_) append(group, parameter);
  subFunctionChart.addToGroup(group);
  append(group, repetitionSplitter_, periodic, tStart, tEnd);
}

void TransientTimeProperties::updateVisibility() {
  const bool isOn = activateTime.value, isProfile = isOn && type.isProfile(), isFunction = isOn && !isProfile;
  const bool isSelected = subFunctionTable.getFirstSelectedRow() != -1;
  // Without a selected row there is no sub-function to describe, so the type stays hidden whatever
  // it has stored.
  const unsigned shape = isSelected ? subFunctionType.getStoredIndex() : TransientSubFuncTypeEnum::none;

  show(isOn, type, periodic, tStart, tEnd, repetitionSplitter_);
  profileChart.show(isProfile);
  repeatedProfileChart.show(isProfile);
  show(isFunction, overlap, subFunctionTable, functionSplitter_);
  // The chart of the whole function needs a filled row in the table, that of the sub-function a
  // selected one.
  functionChart.show(isFunction && !subFunctionTable.getFilled().empty());
  subFunctionChart.show(isFunction && isSelected);
  subFunctionType.setVisible(isFunction && shape != TransientSubFuncTypeEnum::none);
  for (std::size_t i = 0; i < parameters_.size(); ++i) {
    // Moves the bit of this shape to the lowest place. For shape 5, amplitude gives 96 >> 5 = 3,
    // whose lowest bit is set, and decay gives 64 >> 5 = 2, whose lowest bit is not. The shift is
    // made for none as well, so its value too has to be below the number of bits.
    parameters_[i].setVisible(isFunction && (parameterRows[i].shapes >> shape & 1) != 0);
  }
}

void TransientTimeProperties::appendChartProperties(std::vector<Property*>& properties) const {
  for (const CurveDataSet* const chart : {&profileChart, &repeatedProfileChart, &subFunctionChart, &functionChart}) {
    chart->getProperties(properties);
  }
}

TransientTempCurveDataSet::TransientTempCurveDataSet(const UnitProxy* temperatureUnit)
    : CurveDataSet(temperatureCurves, std::make_unique<TemperatureCurveProperty>(temperatureCurves.id, temperatureUnit),
                   nullptr) {}

// Differs from store in three ways: the switch is set up afresh, the points pass through shownFor,
// and the chart is not marked as modified afterwards.
void TransientTempCurveDataSet::load(const TemperatureCurves& curves) {
  getChart().getHysteresisProperty().resetState();  // a reload counts as well
  getChart().getHysteresisProperty().initValue(curves.hysteresis);
  fillCurves(shownFor(curves.rising), shownFor(curves.falling), curves.hysteresis);
}

void TransientTempCurveDataSet::store(const TemperatureCurves& curves) {
  getChart().getHysteresisProperty().setStoredValue(curves.hysteresis);
  fillCurves(curves.rising, curves.falling, curves.hysteresis);
  getChart().setModified();
}

void TransientTempCurveDataSet::fillCurves(std::span<const CurvePoint> rising, std::span<const CurvePoint> falling,
                                           bool hysteresis) {
  // Has to come first, since the two getters give null until the curves exist.
  getChart().ensureCurves();
  fill(*getChart().getIncreasingCurve(), rising);
  fill(*getChart().getDecreasingCurve(), falling);
  getChart().getDecreasingCurve()->setShown(hysteresis);
  const auto isOrigin = [](const CurvePoint& point) { return point == CurvePoint(); };  // which stands for no curve
  // all_of is true of an empty span, so a curve without points counts like one at the origin. With
  // hysteresis on and both curves empty, the falling one then waits to start as a copy of the
  // rising one.
  getChart().awaitsFirstCurve =
      hysteresis && std::ranges::all_of(rising, isOrigin) && std::ranges::all_of(falling, isOrigin);
}

// Empty unless the chart was changed, and in that case the two pointers are still null and not to
// be read.
std::optional<TemperatureCurves> TransientTempCurveDataSet::getChangedCurves() const {
  GraphCurve *rising = nullptr, *falling = nullptr;
  bool hysteresis = false;
  if (!getChart().getChangedCurves(rising, falling, hysteresis)) return std::nullopt;
  return TemperatureCurves{pointsOf(rising), pointsOf(falling), hysteresis};
}

void TransientTempCurveDataSet::show(bool shown) {
  getChart().setVisible(shown);
  // A chart that is shown needs its curves; one that stays hidden is not given them here.
  if (shown) getChart().ensureCurves();
}

// The clone is given the temperature unit alone and is built anew, without the points or the
// hysteresis of this one.
std::unique_ptr<DataSet> TransientTempCurveDataSet::clone() const {
  return std::make_unique<TransientTempCurveDataSet>(getChart().getXUnitProxy());
}

void load(TransientTempCurveDataSet& setting, const TemperatureCurves& field) { setting.load(field); }
void keep(TransientTempCurveDataSet& setting, const TemperatureCurves& field) { setting.store(field); }
// Returns whether the field was written; without a change it keeps what it had.
bool take(const TransientTempCurveDataSet& setting, TemperatureCurves& field) {
  auto changed = setting.getChangedCurves();
  if (changed) field = std::move(*changed);
  return changed.has_value();
}

TransientActivationProperties::TransientActivationProperties(DataSet& owner) : owner_(owner) {
  auto monitorPoints =
      std::make_shared<SimpleNodeNamePropertyParent>(TypeCode::monitorPoint, owner.getAttributeResolver());
  monitorPoints->setExclusive(false);
  associateMonitorPoint.setParent(std::move(monitorPoints));
}

void TransientActivationProperties::appendTo(LogicalGroup& group) {
  append(group, activateTemperature, associateMonitorPoint);
  chart.addToGroup(group);
}

void TransientActivationProperties::updateVisibility() {
  associateMonitorPoint.setVisible(activateTemperature.value);
  // Showing the chart also makes its curves, so they come into being at the latest when the switch
  // is seen to be on.
  chart.show(activateTemperature.value);
}

TransientAttributeDataSet::TransientAttributeDataSet(AttributeResolver* resolver) : Cloned("Transient", resolver) {
  // The group from the base class serves the temperature here, as time has a group of its own.
  attributeData.key.name = "multiplierVsTemperature";
}
TransientAttributeDataSet::~TransientAttributeDataSet() = default;

void TransientAttributeDataSet::updateVisibility() {
  time.updateVisibility();
  temperature.updateVisibility();
}

void TransientAttributeDataSet::fillPropertySheet(PropertySheet& sheet) {
  AttributeDataSet::fillPropertySheet(sheet);
  // The group belongs to the data set and outlasts a single filling, so without this a second one
  // would list the members twice.
  multiplierVsTime_.clearMembers();
  multiplierVsTime_.members.push_back(&name);
  // In front, the group of time has place 0 and that of temperature place 1, which the mode below
  // relies on.
  sheet.insertGroupAtFront(multiplierVsTime_);
  temperature.appendTo(attributeData);
  time.appendTo(multiplierVsTime_);
  // Just one active part decides the mode. With both or neither, 1 and 1 or 0 and 0, the sheet
  // keeps the mode it has.
  const bool byTime = time.activateTime.value, byTemperature = temperature.activateTemperature.value;
  if (byTime != byTemperature) sheet.setMode(byTime ? 0 : 1);  // the place of its group
}

void TransientAttributeDataSet::getProperties(std::vector<Property*>& properties) const {
  // The charts of both parts are gathered here, ahead of the properties that the base class adds.
  time.appendChartProperties(properties);
  temperature.chart.getProperties(properties);
  AttributeDataSet::getProperties(properties);
}

}  // namespace zyndata
