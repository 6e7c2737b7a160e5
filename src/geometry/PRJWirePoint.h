// A corner of a wire, which owns its points and leads through them in their order. It exists in the electromagnetic
// analysis alone.
#pragma once

#include "geometry/PRJPoint.h"
#include "geometry/Primitive.h"
#include "records/WirePointRecord.h"

class PRJWirePoint : public Primitive<PRJWirePoint, PRJPoint, TypeCode::wirePoint, &ZYNVisitor::visitPRJWirePoint> {
 public:
  static constexpr AttachRule attachRules[] = {{AttributeType::transient, "transient"}};
  PRJWirePoint() { setAvailabilityMask(emAnalysis); }
  explicit PRJWirePoint(const EntityRecord& identity) : Primitive(identity) { setAvailabilityMask(emAnalysis); }
  explicit PRJWirePoint(const WirePointRecord& record, Interface::IProperty* transient = nullptr);
  PRJWirePoint(const ObjectRecord& object, const WirePointRecord& record, Interface::IProperty* transient = nullptr);

  // Takes the record's serial, if it has one, but not its name. The transient is the one given, whatever the record
  // names; null detaches.
  void setFromRecord(const WirePointRecord& record, Interface::IProperty* transient = nullptr);
  WirePointRecord getRecord() const;
  float getDerivedValue() const;

  bool offersAttribute(uint32_t type, int face = 0) const override;

  WirePointValues values;
};
