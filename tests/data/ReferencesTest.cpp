/*
 * These tests check that references to attributes, nodes and groups store an identity and look up
 * the target on each request. A target that disappears therefore reads as null, and the same
 * reference works again once it returns.
 */
#include <gtest/gtest.h>

#include "data/AttributeType.h"
#include "data/References.h"
#include "support/FakeResolver.h"

namespace zyndata {
namespace {

TEST(References, HoldAgainWhenTheirTargetIsBack) {
  FakeResolver project;
  PropertyId material(&project, AttributeType::material);
  Interface::IProperty* const copper = project.addAttribute(AttributeType::material, "Copper");
  material.setAttribute(copper);
  const ZynNodeId node(&project, project.addObject(53, "Junction"));
  GroupId aisle(&project, 1);
  aisle.setGroup(project.addGroup(1, "Cold aisle"));
  EXPECT_EQ(material.getAttribute(), copper);
  EXPECT_EQ(node.getNode(), project.objects[0].object);
  EXPECT_EQ(aisle.getGroup(), project.groups[0].group);

  // Keeps the entries for the restoration below, which assigns into the same project object
  // because the references point to it.
  const FakeResolver before = project;
  project.attributes.clear();
  project.objects.clear();
  project.groups.clear();
  EXPECT_EQ(material.getAttribute(), nullptr);
  EXPECT_EQ(node.getNode(), nullptr);
  EXPECT_EQ(aisle.getGroup(), nullptr);
  // The name was remembered when the group was set, so it survives the loss of the group.
  EXPECT_EQ(aisle.getName(), "Cold aisle");

  project = before;
  EXPECT_EQ(material.getAttribute(), copper);
  EXPECT_TRUE(node.getNode());
  EXPECT_TRUE(aisle.getGroup());
}

TEST(References, AreEmptyWithoutAResolver) {
  PropertyId attribute(nullptr, AttributeType::fluid);
  attribute.setAttribute(FakeResolver::address<Interface::IProperty>(1));
  // Without a resolver there is nothing to translate the pointer into an id, so the reference
  // stays empty.
  EXPECT_EQ(attribute.getId(), 0u);
  EXPECT_EQ(attribute.getAttribute(), nullptr);

  GroupId group(nullptr, 0);
  group.setGroup(FakeResolver::address<PRJGroup>(1));
  EXPECT_EQ(group, GroupId(nullptr, 3));
  EXPECT_EQ(group.getGroup(), nullptr);

  const ZynNodeId node(nullptr, ZYNSerial(0, 0, 0, 1));
  // Being set depends on the serial alone, not on whether the node can be found.
  EXPECT_TRUE(node.isSet());
  EXPECT_EQ(node.getNode(), nullptr);
}

}  // namespace
}  // namespace zyndata
