#include <gtest/gtest.h>

#include "datasets/OrthotropicConductivityProperties.h"

using namespace zyndata;

namespace {

struct FluidSet : DataSet {
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(PropertySheet&) override {}
  OrthotropicConductivityProperties conductivity{*this, 2178, "orthotropic"};
};

}  // namespace

TEST(OrthotropicConductivity, OfAFluidFollowsOneUnit) {
  FluidSet fluid;
  auto& [unit, kX, kY, kZ] = fluid.conductivity;
  EXPECT_EQ(fluid.getProperty(10), &unit);
  EXPECT_EQ(fluid.getProperty(2185), &kX);
  EXPECT_EQ(fluid.getProperty(2187), &kZ);
  EXPECT_EQ(fluid.getProperty(2188), nullptr);
  EXPECT_EQ(kY.key.qualifier, "orthotropic");

  unit.setValueFromString("Btu/(hr ft R)");
  for (Number* component : {&kX, &kY, &kZ}) {
    component->initValue(1);
    double shown = 0;
    component->getValue(shown);
    EXPECT_DOUBLE_EQ(shown, 0.577345378739161);
    EXPECT_TRUE(component->setValue(0));
    EXPECT_FALSE(component->setValue(-1));
  }

  Group group("conductivity");
  fluid.conductivity.appendComponents(group);
  EXPECT_EQ(std::vector<Property*>(group.members.begin(), group.members.end()),
            (std::vector<Property*>{&kX, &kY, &kZ}));
  fluid.conductivity.setComponentsVisible(false);
  double hidden;
  EXPECT_FALSE(kX.getVisibleValue(hidden));
  EXPECT_EQ(unit.visibility, Visibility::shown);
}

TEST(OrthotropicConductivity, CanBeSearchedFor) {
  std::vector<std::unique_ptr<Property>> list;
  OrthotropicConductivityProperties::appendFindProperties(list, 2178);
  OrthotropicConductivityProperties::appendFindProperties(list, 2178);
  ASSERT_EQ(list.size(), 6u);
  EXPECT_EQ(list[2]->key.name, "findkZ");
  EXPECT_EQ(list[2]->propertyId, 2187u);
  std::vector<Property*> units;
  list.front()->collectRelatedProperties(units);
  list.back()->collectRelatedProperties(units);
  ASSERT_EQ(units.size(), 2u);
  EXPECT_EQ(units[0], units[1]);
}
