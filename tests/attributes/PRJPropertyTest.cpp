/*
 * Checks what attributes share through their base class: when a visitor gets to see them, and when
 * renaming one marks a change. PlainAttribute adds just a clone and a type code chosen by the
 * test, and NameDataSet is a bare attribute data set that carries the name.
 */
#include <gtest/gtest.h>

#include "attributes/PRJProperty.h"
#include "data/AttributeType.h"
#include "datasets/AttributeDataSet.h"
#include "support/AttributeEdits.h"
#include "support/RecordingVisitor.h"

namespace {

class PlainAttribute : public PRJProperty {
 public:
  explicit PlainAttribute(uint32_t type = ownedByPart) : PRJProperty(EntityRecord()), type_(type) {}
  std::unique_ptr<Interface::IProperty> clone() const override { return std::make_unique<PlainAttribute>(*this); }
  uint32_t getTypeCode() const override { return type_; }

 private:
  uint32_t type_;
};

class NameDataSet : public zyndata::Cloned<NameDataSet, zyndata::AttributeDataSet> {
 public:
  NameDataSet() : Cloned("Part") {}
};

TEST(PRJProperty, IsVisitedInItsProducts) {
  PlainAttribute attribute;
  RecordingVisitor visitor;
  // Both base classes must lead to the same visit. The second call adds nothing because the mask
  // now excludes the running product, and inactiveToo lifts that restriction. The visitor's calls
  // add up across the test.
  static_cast<Interface::IProperty&>(attribute).accept(visitor);
  attribute.setAvailabilityMask(hvacMarket);  // not the running product's
  static_cast<PRJEntity&>(attribute).accept(visitor);
  EXPECT_EQ(visitor.calls, std::vector<std::string>{"visitPRJProperty"});
  visitor.inactiveToo = true;
  attribute.accept(visitor);
  EXPECT_EQ(visitor.calls.size(), 2u);
}

TEST(PRJProperty, MarksTheNameOfAFluidAlone) {
  // Both types take the new name; only the fluid marks the attribute as changed.
  for (const uint32_t type : {AttributeType::fluid, AttributeType::material}) {
    PlainAttribute attribute(type);
    zyndata::DataChangeRecord changes;
    edit<NameDataSet>(
        attribute, [](NameDataSet& set) { set.name.setValue("Air"); }, nullptr, &changes);
    EXPECT_STREQ(attribute.getName(), "Air");
    EXPECT_EQ(changes.has(zyndata::Change::attribute), type == AttributeType::fluid);
  }
}

}  // namespace
