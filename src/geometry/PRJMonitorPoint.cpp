/*
 * Fills a monitor point from stored records, either a general object record or one with its own
 * settings and position, and exchanges those settings by name.
 */
#include "geometry/PRJMonitorPoint.h"

#include "records/RecordExchange.h"

PRJMonitorPoint::PRJMonitorPoint(const ObjectRecord& record) : Primitive(record) {
  // A record without a mask leaves the point the one it has.
  if (record.availabilityMask != unsetInRecords) setAvailabilityMask(record.availabilityMask);
}

PRJMonitorPoint::PRJMonitorPoint(const MonitorPointRecord& record) : Primitive(record.identity) {
  setFromPointRecord(record);
  setPointPosition(record.position);
}

void PRJMonitorPoint::setFromPointRecord(const MonitorPointRecord& record) {
  setting_ = record.setting;
  mode_ = record.mode;
  flag_ = record.flag != 0;
}

void PRJMonitorPoint::exchangeRecords(RecordExchange& x) {
  x("setting", setting_);
  x("mode", mode_);
  x("flag", flag_);
}
