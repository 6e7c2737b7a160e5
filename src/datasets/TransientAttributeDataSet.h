// The settings of a transient attribute: a multiplier that varies over time, with the temperature at a monitor point,
// or with both. Each half is a group of its own in the sheet.
#pragma once

#include <boost/container/static_vector.hpp>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/NodeNameProperty.h"
#include "data/SplitterProperty.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/TemperatureCurveProperty.h"
#include "datasets/TransientEnums.h"
#include "datasets/TransientSubFunctionTableProperty.h"
#include "datasets/TransientTimeCurveDataSet.h"

class PRJTransientSubFunction;

namespace zyndata {

// One of the functions over time that a transient adds or multiplies, with what its row shows.
struct SubFunctionEntry {
  std::string name;
  double start = 0, end = 0;  // in seconds
  std::shared_ptr<const PRJTransientSubFunction> function;
  ZYNSerial serial{};  // of the function

  friend bool operator==(const SubFunctionEntry&, const SubFunctionEntry&);  // with all that the functions say
};
inline ZYNSerial keyOf(const SubFunctionEntry& entry) { return entry.serial; }
void fillRow(const TableRow& row, const SubFunctionEntry* entry);
void readRow(const TableRow& row, SubFunctionEntry& entry);  // what the row has no value for stays

// The parameters of all shapes of sub-functions; each shape has some of them.
enum class SubFunctionParameter : unsigned {
  baselineValue,
  baselineTime,
  coefficient,
  powerIndex,
  aCoefficient,
  bCoefficient,
  sinusoidalCoefficient,
  period,
  gaussianACoefficient,
  gaussianBCoefficient,
  gaussianCCoefficient,
  amplitude,
  riseTime,
  highTime,
  fallTime,
  decay,
  rise
};

// The half that follows the time: points of a profile, or a function made of sub-functions. A table lists these; the
// settings below it are those of the one that is selected.
class TransientTimeProperties {
 public:
  explicit TransientTimeProperties(DataSet& owner);

 private:
  DataSet& owner_;

 public:
  Switch activateTime{owner_, 2184, "activateTime"};
  TransientTimeTypeEnum type{owner_, 2180, "type"};
  TimeUnit timeUnit{owner_, 2208};
  TransientTimeCurveDataSet profileChart{"transientTimeChart", *timeUnit, 7};
  TransientTimeCurveDataSet repeatedProfileChart{"transientTimeChart", *timeUnit, 7};  // only shown, as the next two
  TransientTimeCurveDataSet subFunctionChart{"subFunctionTimeChart", *timeUnit, 9};
  TransientTimeCurveDataSet functionChart{"functionTimeChart", *timeUnit, 8};
  TransientTimeOverlapEnum overlap{owner_, 2185, "overlap"};
  PiecesTableProperty<SubFunctionEntry> subFunctionTable{owner_, 2186};
  UndoValue<ZYNSerial> selectedFunction{owner_, 2210, "selectedFunction"};
  TransientSubFuncTypeEnum subFunctionType{owner_, 2187, "subFunctionType"};
  ReciprocalOfTimeUnit reciprocalOfTimeUnit{owner_, 2209};
  Switch periodic{owner_, 2205, "periodic"};
  Number tStart{owner_, 2206, "tStart", timeUnit}, tEnd{owner_, 2207, "tEnd", timeUnit};  // only shown

  Number& operator[](SubFunctionParameter parameter) { return parameters_[static_cast<std::size_t>(parameter)]; }
  const Number& operator[](SubFunctionParameter parameter) const {
    return parameters_[static_cast<std::size_t>(parameter)];
  }

  void appendTo(LogicalGroup& group);
  void updateVisibility();
  void appendChartProperties(std::vector<Property*>& properties) const;

 private:
  boost::container::static_vector<Number, 17> parameters_;  // in place: what is entered never moves
  SplitterProperty functionSplitter_, repetitionSplitter_;
};

// A multiplier over the temperature. With hysteresis, falling temperatures have a curve of their own.
struct TemperatureCurves {
  std::vector<CurvePoint> rising, falling;  // over degrees Celsius
  bool hysteresis = false;

  friend bool operator==(const TemperatureCurves&, const TemperatureCurves&) = default;
};

class TransientTempCurveDataSet : public CurveDataSet {
 public:
  explicit TransientTempCurveDataSet(const UnitProxy* temperatureUnit);

  TemperatureCurveProperty& getChart() const { return static_cast<TemperatureCurveProperty&>(getGraphProperty()); }
  void load(const TemperatureCurves& curves);
  void store(const TemperatureCurves& curves);  // as a change
  std::optional<TemperatureCurves> getChangedCurves() const;
  void show(bool shown);  // with both curves

  std::unique_ptr<DataSet> clone() const override;  // over the same unit, without curves and owner

 private:
  void fillCurves(std::span<const CurvePoint> rising, std::span<const CurvePoint> falling, bool hysteresis);
};

// The chart in an object's list of fields, as one value.
void load(TransientTempCurveDataSet& setting, const TemperatureCurves& field);
void keep(TransientTempCurveDataSet& setting, const TemperatureCurves& field);
bool take(const TransientTempCurveDataSet& setting, TemperatureCurves& field);

// The half that follows the temperature.
class TransientActivationProperties {
 public:
  explicit TransientActivationProperties(DataSet& owner);

 private:
  DataSet& owner_;

 public:
  Switch activateTemperature{owner_, 2181, "activateTemperature"};
  TemperatureUnit temperatureUnit{owner_, 6};
  TransientTempCurveDataSet chart{temperatureUnit};
  NodeNameProperty associateMonitorPoint{owner_, 0, "associateMonitorPoint"};

  void appendTo(LogicalGroup& group);
  void updateVisibility();
};

class TransientAttributeDataSet : public Cloned<TransientAttributeDataSet, AttributeDataSet> {
 public:
  explicit TransientAttributeDataSet(AttributeResolver* resolver);
  ~TransientAttributeDataSet() override;

  TransientTimeProperties time{*this};
  TransientActivationProperties temperature{*this};

  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;
  void getProperties(std::vector<Property*>& properties) const override;

 private:
  LogicalGroup multiplierVsTime_{"multiplierVsTime", "Transient", 0};
};

}  // namespace zyndata
