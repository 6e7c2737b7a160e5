// A multiplier that varies over time or with the temperature at a monitor point. Other attributes and settings refer to
// it for their value during a transient solution. It has a time profile and a curve for rising temperatures; with
// hysteresis, falling temperatures have a curve of their own.
#pragma once

#include <cstddef>
#include <cstdint>
#include <iosfwd>
#include <span>

#include "attributes/OrderedCurve.h"
#include "attributes/RecordAttribute.h"
#include "model/records/TransientAttributeRecord.h"

class PRJTransientP : public RecordAttribute<PRJTransientP, TransientAttributeRecord, AttributeType::transient,
                                             &ZYNVisitor::visitPRJTransientP> {
 public:
  enum CurveKind : int { timeProfile = 0, risingTemperature = 1, fallingTemperature = 4 };

  using RecordAttribute::RecordAttribute;

  void accept(ZYNVisitor& visitor) override;
  // Also takes the mask, and drops the temperature curves. The time profile stays.
  void setFromRecord(const TransientAttributeRecord& record);
  static uint32_t startMask(const TransientAttributeRecord& record) { return recordedMask(record); }

  // The same name and kind of multiplier, whatever the curves.
  bool isEqual(const PRJTransientP& other) const;
  std::ostream& dump(std::ostream& stream) const;
  std::ostream& print(std::ostream& stream) const override { return dump(stream); }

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
  std::span<const CurvePoint> getTimePoints() const { return profile_.points(); }

 private:
  OrderedCurve* findCurve(int curveKind);

  OrderedCurve profile_, rising_, falling_;
};
