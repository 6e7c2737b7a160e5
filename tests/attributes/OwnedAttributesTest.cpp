/*
 * Checks a list that owns its attributes, and a chart that is filled by the attribute it belongs
 * to. The list is read back as a string of one-letter names, so one comparison shows both content
 * and order. The chart reaches its attribute by way of the resolver whenever it is updated.
 */
#include <gtest/gtest.h>

#include "attributes/ChartOwner.h"
#include "attributes/OwnedAttributes.h"
#include "attributes/PRJOccupancyP.h"
#include "support/FakeResolver.h"
#include "support/SettingText.h"

namespace {

std::unique_ptr<PRJOccupancyP> make(const char* name) {
  OccupancyAttributeRecord record;
  return std::make_unique<PRJOccupancyP>(initRecord(record, name));
}

std::string namesOf(const OwnedAttributes<PRJOccupancyP>& owned) {
  std::string names;
  for (const auto& item : owned) names += item->getName();
  return names;
}

TEST(OwnedAttributes, KeepTheirPlacesAndAreCopiedUnderNewSerials) {
  OwnedAttributes<PRJOccupancyP> owned;
  const PRJOccupancyP& b = owned.add(make("b"));
  owned.insert(0, make("a"));
  // A place beyond the end means the end, so c lands at index 2.
  owned.insert(9, make("c"));
  EXPECT_EQ(namesOf(owned), "abc");
  EXPECT_EQ(owned.find(b.getSerial()), &b);
  EXPECT_EQ(owned.at(3), nullptr);

  const OwnedAttributes<PRJOccupancyP> copy = owned;
  EXPECT_EQ(namesOf(copy), "abc");
  EXPECT_EQ(copy.find(b.getSerial()), nullptr);

  EXPECT_STREQ(owned.replace(2, make("d"))->getName(), "c");
  // Index 3 is one past the last item: nothing is replaced, and e is not added either.
  EXPECT_EQ(owned.replace(3, make("e")), nullptr);
  // Read before the removal, because b refers to an object that dies with the pointer that remove
  // returns.
  const ZYNSerial serial = b.getSerial();
  EXPECT_STREQ(owned.remove(serial)->getName(), "b");
  EXPECT_EQ(owned.remove(serial), nullptr);
  EXPECT_EQ(namesOf(owned), "ad");
  EXPECT_EQ(namesOf(copy), "abc");
}

TEST(ChartOwner, IsAskedAgainWhileItIsThere) {
  using Points = std::vector<std::pair<double, double>>;
  const auto occupancy = make("Office");
  FakeResolver resolver;
  resolver.addAttribute(AttributeType::occupancy, "Office", occupancy.get());
  zyndata::TemperatureUnit temperature;
  zyndata::CurveDataSet chart({"chart", 1, "x", "y", 1, 1, false, false}, temperature, nullptr);
  setChartOwner(chart, *occupancy, &resolver, [&](PRJOccupancyP& attribute, zyndata::CurveDataSet& set) {
    EXPECT_EQ(&attribute, occupancy.get());
    set.load(std::vector<CurvePoint>{{1, 2}});
    temperature.initValue(1);
  });
  chart.update();
  EXPECT_EQ(pointsOf(chart.ensureCurve()), (Points{{1, 2}}));

  // The attribute itself still lives, but the resolver no longer finds it. The update then has to
  // leave the points as they are.
  resolver.attributes.clear();
  chart.update();
  EXPECT_EQ(pointsOf(chart.ensureCurve()), (Points{{1, 2}}));
  EXPECT_TRUE(temperature.hasValue());
}

}  // namespace
