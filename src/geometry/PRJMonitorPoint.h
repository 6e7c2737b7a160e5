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
  // For settings that keep no count: however many refer to the point, they use it once. The uses of others count by
  // themselves.
  void addReference() {
    if (!std::exchange(ownUse_.isCounted, true)) incrementUseCount();
  }
  void dropReference() {
    if (std::exchange(ownUse_.isCounted, false)) decrementUseCount();
  }

  void exchangeRecords(RecordExchange& x) override;
  void addToGridCollector(GridCollector*, TimeCollector*) override {}

 private:
  // Stays with the point, as its use count does: a copy is not used by anybody.
  struct OwnUse {
    OwnUse() = default;
    OwnUse(const OwnUse&) {}
    OwnUse& operator=(const OwnUse&) { return *this; }

    bool isCounted = false;
  };

  uint32_t setting_ = 0, mode_ = 0;
  bool flag_ = false;
  OwnUse ownUse_;
};
