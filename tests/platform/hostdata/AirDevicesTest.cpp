/*
 * Checks which settings the rack and cooler sheets show for a given kind of flow. Visibility is
 * worked out by updateVisibility, so it has to be called after a change and before the sheet is
 * read.
 */
#include <gmock/gmock.h>

#include "hostdata/CoolerDataSet.h"
#include "hostdata/RackDataSet.h"
#include "support/SheetLayout.h"

using testing::ElementsAre;
using testing::IsSupersetOf;

namespace {

TEST(RackDataSet, ShowsTheFlowAsItIsGiven) {
  zyndata::RackDataSet set(nullptr);
  set.updateVisibility();
  // ElementsAre fixes the order and admits nothing else, while IsSupersetOf further down only asks
  // that the named settings are present.
  EXPECT_THAT(shownOn(set, "Rack"), ElementsAre("flowType", "volumeFlowRate", "rackPower", "rackTemperatureRise",
                                                "flowPerWatt", "sharedSettings"));
  set.flowType.setValueFromString("nonLinearFanCurve");
  EXPECT_EQ(set.flowType.getStoredModelValue(), 3u);
  set.updateVisibility();
  EXPECT_THAT(shownOn(set, "Rack"), IsSupersetOf({"volumeFlowRate", "pressure", "fanChart"}));
}

TEST(CoolerDataSet, ShowsWhatHoldsTheTemperature) {
  zyndata::CoolerDataSet set(nullptr);
  // The same set is used throughout, so other settings keep their values from one call to the
  // next.
  const auto shownBy = [&](unsigned code) {
    set.flowType.setStoredFromModelValue(code);
    set.updateVisibility();
    return shownOn(set, "Cooler");
  };
  EXPECT_THAT(shownBy(0), ElementsAre("flowType", "volumeFlowRate", "temperatureSetPointLocation",
                                      "temperatureSetPoint", "capacityLimit", "coolingFlowRate", "extraValue"));
  EXPECT_THAT(shownBy(4), IsSupersetOf({"temperatureDrop", "maximumFlowRate", "minimumFlowRate"}));
  // This limit is what brings capacityCurve into the list for flow type 5.
  set.capacityLimit.setStoredFromModelValue(2);
  EXPECT_THAT(shownBy(5),
              ElementsAre("flowType", "rackInletTemperature", "groupMaximumFlowRate", "groupMinimumFlowRate",
                          "groupTemperature", "capacityLimit", "capacityCurve", "coolingFlowRate", "extraValue"));
}

}  // namespace
