/*
 * Checks how an attachment table keeps entities under a kind and a face, and what it does with
 * their use counts. A place can hold an entity of its own and one handed down, and the own one
 * hides the other. Blocks are copied, assigned and destroyed while the counts are followed, since
 * a count that is off would tell of a lost or leftover reference. The last tests follow
 * PropertyCopies, which lets several tables exchange their attributes for copies and still share
 * them as before.
 */
#include <gtest/gtest.h>

#include <memory>
#include <optional>

#include "model/AttachmentTable.h"
#include "model/IProperty.h"
#include "model/PRJEntity.h"

namespace {

// Property and entity in one object, as the table hands out entities while copying goes through
// the property. All have the same type code, so the serial alone tells them apart.
class Attribute : public Interface::IProperty, public PRJEntity {
 public:
  Attribute() { attachments().addKey("surfacefinish"); }

  uint32_t getTypeCode() const override { return 1000; }
  void accept(ZYNVisitor&) override {}
  std::unique_ptr<IProperty> clone() const override {
    auto copy = std::make_unique<Attribute>(*this);
    // A copy with the serial of its source could not be told from it.
    copy->makeNewSerial();
    return copy;
  }
  PRJEntity& entity() override { return *this; }
  IProperty* asProperty() override { return this; }
};

// Registers three kinds; "fluid" is left out, and the tests use it as the unknown one.
class Block : public PRJEntity {
 public:
  Block() {
    attachments().addKey("material");
    attachments().addKey("surfacefinish");
    attachments().addKey("blockcorrection");
  }
};

TEST(AttachmentTable, ShowsItsOwnAttributeBeforeTheOneHandedDown) {
  Attribute own, parents;
  Block block;
  AttachmentTable& table = block.attachments();
  const auto shows = [&](const PRJEntity* entity, AttachOrigin origin) {
    EXPECT_EQ(table.find("material", "object"), entity);
    EXPECT_EQ(table.getOrigin("material", "object"), origin);
  };
  shows(nullptr, AttachOrigin::none);
  table.setInherited(&parents, "material", "object");
  shows(&parents, AttachOrigin::inherited);
  table.attach(&own, "material", "object");
  shows(&own, AttachOrigin::local);
  // Detaching uncovers what was handed down, which was kept underneath all the time.
  table.detach("material", "object");
  shows(&parents, AttachOrigin::inherited);
  table.attach(&own, "material", "object");
  table.setInherited(nullptr, "material", "object");
  shows(&own, AttachOrigin::local);
  // Attaching null empties the place. Nothing shows through now, because the inherited entity was
  // withdrawn two steps before.
  table.attach(nullptr, "material", "object");
  shows(nullptr, AttachOrigin::none);
  EXPECT_EQ(own.getUseCount() + parents.getUseCount(), 0u);
}

TEST(AttachmentTable, TakesOnlyRegisteredKinds) {
  Attribute attribute;
  Block block;
  AttachmentTable& table = block.attachments();
  table.attach(&attribute, "fluid", "object");
  table.setInherited(&attribute, "fluid", "object");
  EXPECT_EQ(table.find("fluid", "object"), nullptr);
  // An unregistered kind has an origin of its own, distinct from a registered place that is merely
  // empty.
  EXPECT_EQ(table.getOrigin("fluid", "object"), AttachOrigin::unknownKind);

  table.attach(&attribute, "material", "object");
  // Registering a kind twice keeps what is attached, whereas removing it gives up the use.
  table.addKey("material");
  EXPECT_EQ(table.find("material", "object"), &attribute);
  table.removeKey("material");
  EXPECT_FALSE(table.hasKind("material"));
  EXPECT_EQ(attribute.getUseCount(), 0u);
}

TEST(AttachmentTable, CountsOneUseForEachPlace) {
  Attribute material, other;
  {
    Block block;
    // Four calls but three places: the second "XHigh" replaces the same attribute and adds no use.
    for (const AttachFace face : std::initializer_list<AttachFace>{"ZLow", "object", "XHigh", "XHigh"}) {
      block.attachments().attach(&material, "surfacefinish", face);
    }
    EXPECT_EQ(material.getUseCount(), 3u);
    block.attachments().attach(&other, "surfacefinish", "object");
    EXPECT_EQ(material.getUseCount(), 2u);

    // The copy counts its own uses, which makes four for the material and two for the other.
    Block copy(block), assigned;
    assigned.attachments().attach(&other, "material", "object");
    EXPECT_EQ(other.getUseCount(), 3u);
    // Assigning first gives up what the target held: the other goes from 3 to 2, then back to 3
    // with the copied place, and the material from 4 to 6.
    assigned = copy;
    EXPECT_EQ(material.getUseCount(), 6u);
    EXPECT_EQ(other.getUseCount(), 3u);
    EXPECT_EQ(assigned.attachments().find("surfacefinish", "ZLow"), &material);
    EXPECT_EQ(assigned.attachments().find("material", "object"), nullptr);
  }
  EXPECT_EQ(material.getUseCount() + other.getUseCount(), 0u);
}

TEST(AttachmentTable, CopiesAttributesAsTheyWereShared) {
  Attribute finish, material, kept;
  PRJEntity group;
  material.attachments().attach(&finish, "surfacefinish", "property");
  Block block;
  block.attachments().attach(&material, "material", "object");
  block.attachments().attach(&finish, "surfacefinish", "XLow");
  block.attachments().attach(&finish, "surfacefinish", "XHigh");
  block.attachments().attach(&kept, "surfacefinish", "YLow");
  // A plain entity and no property, so copying leaves it shared.
  block.attachments().attach(&group, "blockcorrection", "object");
  {
    // Declared before the blocks and so destroyed after them, as they point to the copies it
    // holds.
    PropertyCopies copies;
    copies.keep(kept);
    Block first(block), second(block);
    first.attachments().copyAttachedProperties(copies);
    second.attachments().copyAttachedProperties(copies);

    PRJEntity* const newMaterial = first.attachments().find("material", "object");
    PRJEntity* const newFinish = first.attachments().find("surfacefinish", "XLow");
    EXPECT_NE(newMaterial, &material);
    EXPECT_NE(newFinish, &finish);
    EXPECT_EQ(second.attachments().find("material", "object"), newMaterial);
    EXPECT_EQ(second.attachments().find("surfacefinish", "XHigh"), newFinish);
    EXPECT_EQ(newMaterial->attachments().find("surfacefinish", "property"), newFinish);
    // One use by the new material and two by each of the two blocks. The source keeps its three:
    // the old material and both faces of the first block.
    EXPECT_EQ(newFinish->getUseCount(), 5u);
    EXPECT_EQ(finish.getUseCount(), 3u);
    EXPECT_EQ(second.attachments().find("surfacefinish", "YLow"), &kept);
    EXPECT_EQ(second.attachments().find("blockcorrection", "object"), &group);
    EXPECT_EQ(&copies.find(material.getTypeCode(), material.getSerial())->entity(), newMaterial);
    EXPECT_EQ(copies.find(material.getTypeCode() + 1, material.getSerial()), nullptr);
  }
  {
    std::vector<std::unique_ptr<Interface::IProperty>> owned;
    Block copy(block);
    PropertyCopies copies;
    copy.attachments().copyAttachedProperties(copies);
    owned = copies.take();
    // Material, finish and the attribute at "YLow", which nobody asked to keep this time. The
    // finish on two faces counts once.
    EXPECT_EQ(owned.size(), 3u);
  }
  EXPECT_EQ(finish.getUseCount(), 3u);
  EXPECT_EQ(kept.getUseCount(), 1u);
  EXPECT_EQ(group.getUseCount(), 1u);
}

TEST(AttachmentTable, CopiesAnAttributeThatStandsWhereAnotherWasDeleted) {
  PropertyCopies copies;
  std::optional<Attribute> attribute(std::in_place);
  const Interface::IProperty* const first = &copies.copyOf(*attribute);
  // The new attribute stands at the same address as the old one, so copies looked up by address
  // would return the wrong one.
  attribute.emplace();
  EXPECT_NE(&copies.copyOf(*attribute), first);
}

}  // namespace
