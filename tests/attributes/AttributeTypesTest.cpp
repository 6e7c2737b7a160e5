/*
 * Takes the table of attribute classes through making, comparing, editing and resetting, and
 * checks how references and the availability mask come out of a typed record. The functions of a
 * class turn records into attributes and back; a reference is found by a function that the caller
 * hands over, and null stands for no such function.
 */
#include <gtest/gtest.h>

#include "attributes/AttributeTypes.h"
#include "attributes/PRJTransientP.h"
#include "datasets/AttributeDataSet.h"
#include "support/AttributeEdits.h"

namespace {

TEST(AttributeTypes, MakeCompareEditAndResetAnAttributeOfAnyType) {
  for (const AttributeClass& row : getAttributeClasses()) {
    SCOPED_TRACE(row.defaultName);
    TypedAttributeRecord record = row.makeRecord("Mine", nullptr);
    EXPECT_EQ(record.type, row.type);
    EXPECT_EQ(record.get<EntityRecord>().getName(), "Mine");

    // Two attributes from one record are equal in content and yet different entities.
    const std::unique_ptr<PRJProperty> attribute = row.make(record, nullptr), other = row.make(record, nullptr);
    EXPECT_EQ(attribute->getTypeCode(), row.type);
    EXPECT_TRUE(attribute->isOtherEntity(*other));
    EXPECT_TRUE(row.isEqual(*attribute, *other));

    const auto set = row.makeDataSet(nullptr);
    attribute->fillDataSet(*set);
    EXPECT_TRUE(set->name.setValue("Yours"));
    applyTo(*attribute, *set);
    EXPECT_STREQ(attribute->getName(), "Yours");

    attribute->fillRecord(record);
    // `record` now says "Yours", but setting from it leaves the name of `other` alone, as the next
    // check shows.
    row.set(*other, record, nullptr);
    EXPECT_STREQ(other->getName(), "Mine");
    other->setName("Yours");  // some types compare it
    EXPECT_TRUE(row.isEqual(*attribute, *other));
  }
  // Neither number is the code of a type, so the answer is null rather than some default class.
  EXPECT_EQ(findAttributeClass(0), nullptr);
  EXPECT_EQ(findAttributeClass(1000), nullptr);
}

TEST(AttributeTypes, FindWhatARecordRefersToByItsType) {
  TransientAttributeRecord transientRecord;
  // Declared ahead of the attributes that refer to it, so that it outlives them.
  PRJTransientP transient(initRecord(transientRecord, "Pulse"));
  const AttributeClass& thermal = *findAttributeClass(AttributeType::thermal);
  const auto attribute = thermal.make(thermal.makeRecord("Chip", nullptr), [](const EntityRecord&, uint32_t) {
    // A new record names no transient, so making an attribute from it must not ask for one.
    ADD_FAILURE() << "The record refers to nothing.";
    return nullptr;
  });
  attribute->attachTransient(&transient);

  TypedAttributeRecord record;
  attribute->fillRecord(record);
  const auto copy = thermal.make(record, [&](const EntityRecord& identity, uint32_t type) {
    EXPECT_EQ(type, AttributeType::transient);
    return identity == transient.getIdentity() ? &transient : nullptr;
  });
  EXPECT_EQ(copy->getTransient(), &transient);
  // The record still names the transient, but without a function to find it the reference is
  // dropped.
  thermal.set(*copy, record, nullptr);
  EXPECT_EQ(copy->getTransient(), nullptr);
}

TEST(AttributeTypes, TakeTheAvailabilityOfTheTypedRecord) {
  const AttributeClass& constraint = *findAttributeClass(AttributeType::gridConstraint);
  TypedAttributeRecord record = constraint.makeRecord("Fine", nullptr);
  const auto attribute = constraint.make(record, nullptr);
  // The mask is changed on the typed record itself after the attribute was made, so only `set` can
  // bring it over.
  record.availabilityMask = hvacMarket;
  constraint.set(*attribute, record, nullptr);
  EXPECT_EQ(attribute->getAvailabilityMask(), hvacMarket);
}

}  // namespace
