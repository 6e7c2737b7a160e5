// A multiplier that varies over time or with the temperature at a monitor point. Other attributes and settings refer to
// it for their value during a transient solution. Over time it follows a profile of points, or functions that are added
// or multiplied; either may repeat. Over the temperature it has a curve, and with hysteresis falling temperatures have
// one of their own.
#pragma once

#include <cstddef>
#include <cstdint>
#include <iosfwd>
#include <span>
#include <vector>

#include "attributes/OrderedCurve.h"
#include "attributes/OwnedAttributes.h"
#include "attributes/PeriodicCurve.h"
#include "attributes/RecordAttribute.h"
#include "attributes/TransientSubFunctions.h"
#include "model/ShownInTurn.h"
#include "records/TransientAttributeRecord.h"

namespace zyndata {
class AttributeResolver;
class CurveDataSet;
class TransientAttributeDataSet;
class TransientTempCurveDataSet;
class TransientTimeCurveDataSet;
struct SubFunctionEntry;
}  // namespace zyndata

class PRJTransientP : public RecordAttribute<PRJTransientP, TransientAttributeRecord, AttributeType::transient,
                                             &ZYNVisitor::visitPRJTransientP>,
                      public ShownInTurn {
 public:
  enum CurveKind : int { timeProfile = 0, risingTemperature = 1, fallingTemperature = 4 };
  using SubFunctions = OwnedAttributes<PRJTransientSubFunction>;

  using RecordAttribute::RecordAttribute;
  PRJTransientP(const PRJTransientP&) = default;
  PRJTransientP& operator=(const PRJTransientP& other);  // the serial stays

  void accept(ZYNVisitor& visitor) override;
  // Also takes the mask, and drops the functions and the temperature curves. The time profile stays.
  void setFromRecord(const TransientAttributeRecord& record);
  static uint32_t startMask(const TransientAttributeRecord& record) { return recordedMask(record); }

  // The same name and kind of multiplier, whatever the curves.
  bool isEqual(const PRJTransientP& other) const;
  std::ostream& dump(std::ostream& stream) const;
  std::ostream& print(std::ostream& stream) const override { return dump(stream); }

  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void showEach(const std::function<void()>& look) override;  // function
  void fillTimeChart(zyndata::CurveDataSet& chart) const;     // with the profile
  void fillTemperatureChart(zyndata::TransientTempCurveDataSet& chart) const;

  bool isPeriodic() const { return data.periodic != 0; }
  bool isProfile() const { return data.profile != 0; }
  bool isHysteresis() const { return data.hysteresis != 0; }
  uint32_t getOverlap() const { return data.overlap; }
  uint32_t getActivation() const { return data.activation; }
  void setActivation(uint32_t activation) { data.activation = activation; }

  // The multiplier over time, in seconds. See PRJTransientPTime.cpp.
  float evaluate(float time) const;
  bool isInsideDefinedRange(float time) const;
  float getStartTime() const;
  float getEndTime() const;
  float getPeriod() const;  // 2e15: none
  float getCoverageStart() const { return isPeriodic() ? -1e15f : getStartTime(); }
  float getCoverageEnd() const { return isPeriodic() ? 1e15f : getEndTime(); }
  bool coversInterval(float start, float end) const { return getCoverageStart() <= start && end <= getCoverageEnd(); }

  // Its key times and samples, in ascending time: of the functions as they are, five periods of repeating ones, and of
  // the multiplier in a window of time.
  std::vector<double> collectKeyTimes() const;
  std::vector<TimePoint> sampleChart() const;
  std::vector<double> collectWindowKeyTimes(double start, double end) const;
  std::vector<TimePoint> sampleWindow(double start, double end) const;
  std::vector<TimePoint> sampleProfileWindow(double start, double end) const;  // whatever the form
  std::vector<TimePoint> sampleFunctionWindow(double start, double end) const;
  void fillFunctionChart(zyndata::TransientTimeCurveDataSet& chart) const;
  void fillWindowChart(zyndata::TransientTimeCurveDataSet& chart, double start, double end) const;

  // The functions, in the order in which they were added.
  const SubFunctions& getSubFunctions() const { return functions_; }
  bool addSubFunction(SubFunctionAttributeRecord& record);  // which receives the serial; false: refused
  bool removeSubFunction(const ZYNSerial& serial);          // false when there is none
  bool hasEqualSubFunction(const SubFunctionAttributeRecord& record) const;
  // Past the end the record stays as it was.
  SubFunctionAttributeRecord& getSubFunctionRecord(std::size_t index, SubFunctionAttributeRecord& record) const;
  void copySubFunctions(const SubFunctions& functions);
  void appendSubFunctionCopies(std::span<const zyndata::SubFunctionEntry> entries);  // of a data set
  void refreshTimeRange();  // after a function was changed in place

  // Where the temperature is read; no serial while the multiplier follows the time alone.
  ZYNSerial getMonitorPoint() const { return data.activation == 0 ? ZYNSerial() : ZYNSerial(data.monitorPoint); }
  void setMonitorPoint(const PRJEntity* monitorPoint);      // null changes nothing
  bool clearMonitorPointIf(const PRJEntity* monitorPoint);  // whether it was this one

  // A time that is there already is refused with a message, a temperature in silence.
  void addTimePoint(float time, float multiplier);
  void addRisePoint(float temperature, float multiplier) { rising_.add({temperature, multiplier}, SameX::keepOld); }
  void addFallPoint(float temperature, float multiplier) { falling_.add({temperature, multiplier}, SameX::keepOld); }

  // Nothing happens where there is no such curve or point.
  void removeCurvePoint(float x, int curveKind);
  void removeCurvePointAt(std::size_t index, int curveKind);
  void copyCurveFrom(const PRJTransientP& other, int curveKind);  // not the falling one

  // (0, 0) where there is none.
  CurvePoint findTimePoint(float time) const { return profile_.find(time); }
  CurvePoint findRisePoint(float temperature) const { return rising_.find(temperature); }
  CurvePoint getRisePointAt(std::size_t index) const { return rising_.at(index); }
  CurvePoint getFallPointAt(std::size_t index) const { return falling_.at(index); }
  CurvePoint getPointValues(std::size_t index) const { return profile_.at(index); }
  std::span<const CurvePoint> getTimePoints() const { return profile_.points(); }
  std::size_t getNumPoints(int curveKind) const;

 private:
  struct Selection {  // in the table of functions; none is selected in a copy
    Selection() = default;
    Selection(const Selection&) {}
    Selection& operator=(const Selection&) { return function = {}, *this; }
    ZYNSerial function;
  };

  void writeReferences(TransientAttributeRecord& record) const override;
  OrderedCurve* findCurve(int curveKind);
  void refuseTime(float time) const;
  void replaceProfile(const OrderedCurve& next);

  float evaluateProfile(float time) const;
  float evaluateFunctions(float time, float asked) const;
  float foldTime(float time) const;
  std::vector<TimePoint> profilePoints() const;

  PRJTransientSubFunction* getSelected() const;
  std::vector<zyndata::SubFunctionEntry> listEntries() const;
  void takeEntries(const std::vector<zyndata::SubFunctionEntry>& entries, zyndata::AttributeResolver* resolver);
  void exchangeTime(zyndata::Exchange& x, zyndata::TransientAttributeDataSet& set);
  void exchangeTemperature(zyndata::Exchange& x, zyndata::TransientAttributeDataSet& set);

  OrderedCurve profile_, rising_, falling_;
  SubFunctions functions_;
  float start_ = 0, end_ = 0, period_ = 2e15f;  // of the functions
  Selection selected_;
};
