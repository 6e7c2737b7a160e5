// The opening through which air leaves a room, into a recirculation device if it stands in one.
#pragma once

#include "geometry/PRJExtractRectangle.h"
#include "smartparts/GORectangle.h"

class GOExtractRectangle
    : public Primitive<GOExtractRectangle, GORectangle, TypeCode::extract, &ZYNVisitor::visitGOExtractRectangle> {
 public:
  using Record = OpeningRecord;
  static constexpr std::array<AttachRule, 0> attachRules{};

  GOExtractRectangle() = default;
  explicit GOExtractRectangle(const Record& record) { startFromRecord(record, false); }  // with a name of its own
  explicit GOExtractRectangle(const ObjectRecord& object, const Record& record = {}) : Primitive(object) {
    startFromRecord(record, true);
  }

  Record getRecord() const {
    Record record;
    record.identity = getIdentity();
    getRectangleRecord(record);
    return record;
  }
  void setFromRecord(const Record& record) { takeRecord(record); }

 private:
  void makePrimitives() override { shapeFace(add<PRJExtractRectangle>(faceName())); }
};
