// A place at which values are watched while the solver works. The solver may stop at it: each stop of a variable counts
// as one use.
#pragma once

#include <utility>

#include "geometry/PRJPoint.h"
#include "geometry/Primitive.h"
#include "records/MonitorPointRecord.h"

class PRJMonitorPoint
    : public Primitive<PRJMonitorPoint, PRJPoint, TypeCode::monitorPoint, &ZYNVisitor::visitPRJMonitorPoint> {
 public:
  static constexpr AttachRule attachRules[] = {{0, "fieldcomponent"}};
  static uint32_t startMask() { return currentProductMode().analysis; }
  using Primitive::Primitive;
  explicit PRJMonitorPoint(const ObjectRecord& record);  // keeps a mask that the record carries
  explicit PRJMonitorPoint(const MonitorPointRecord& record);
  PRJMonitorPoint(const EntityRecord& record, const Vector3D& position) : Primitive(record) { setPosition(position); }

  void setFromPointRecord(const MonitorPointRecord& record);  // setting, mode and flag alone
  uint32_t getMonitorSetting() const { return setting_; }
  void setMonitorSetting(uint32_t setting) { setting_ = setting; }
  uint32_t getMonitorMode() const { return mode_; }
  void setMonitorMode(uint32_t mode) { mode_ = mode; }
  bool hasMonitorFlag() const { return flag_; }

  bool isReferenced() const { return getUseCount() != 0; }
  // For settings that keep no count: however many refer to the point, it is used once. The uses of others stay.
  void addReference() {
    if (isReferenced()) return;
    incrementUseCount();
    hasOwnUse_ = true;
  }
  void dropReference() {
    if (std::exchange(hasOwnUse_, false)) decrementUseCount();
  }

  void exchangeRecords(RecordExchange& x) override;
  void addToGridCollector(GridCollector*, TimeCollector*) override {}

 private:
  uint32_t setting_ = 0, mode_ = 0;
  bool flag_ = false, hasOwnUse_ = false;
};
