/*
 * Carries a wire point's values, serial and transient between the object and its record, and
 * computes one further value from the stored ones.
 */
#include "geometry/PRJWirePoint.h"

PRJWirePoint::PRJWirePoint(const WirePointRecord& record, Interface::IProperty* transient)
    : PRJWirePoint(record.identity) {
  setFromRecord(record, transient);
}

PRJWirePoint::PRJWirePoint(const ObjectRecord& object, const WirePointRecord& record, Interface::IProperty* transient)
    : Primitive(object), values(record.values) {
  setAvailabilityMask(emAnalysis);
  setAttribute(AttributeType::transient, transient);
}

void PRJWirePoint::setFromRecord(const WirePointRecord& record, Interface::IProperty* transient) {
  if (const ZYNSerial serial(record.identity.serial); !serial.isInvalid()) setSerial(serial);
  setAttribute(AttributeType::transient, transient);
  values = record.values;
}

WirePointRecord PRJWirePoint::getRecord() const {
  WirePointRecord record{getIdentity(), values, {}};
  // Without a transient, the record keeps the empty identity that it was initialized with.
  if (Interface::IProperty* const transient = getAttribute(AttributeType::transient)) {
    record.transient = transient->entity().getIdentity();
  }
  return record;
}

// A flag of 0 gives value[2] as it stands. With any other flag, value[3] is divided by 360 times
// value[4], so 90 and 0.5 give 90 / 180 = 0.5.
float PRJWirePoint::getDerivedValue() const {
  const auto& value = values.values;
  return values.flag == 0 ? value[2] : static_cast<float>(value[3] / (value[4] * 360.0));
}

// The sheet of a point has no entry for its transient.
bool PRJWirePoint::offersAttribute(uint32_t type, int face) const {
  return type != AttributeType::transient && Primitive::offersAttribute(type, face);
}
