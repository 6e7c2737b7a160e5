#include <gtest/gtest.h>

#include "datasets/OverallControlDataSet.h"
#include "support/FakeResolver.h"

using namespace zyndata;

namespace {

std::string laidOut(OverallControlDataSet& page, LogicalGroup& group) {
  std::string names;
  PropertySheet sheet;
  group.clearMembers();
  page.fillPropertySheet(sheet);
  for (const Property* setting : group.members) {
    if (setting->visibility == Visibility::shown) names.append(setting->key.name) += ' ';
  }
  return names;
}

}  // namespace

TEST(OverallControlDataSet, ShowsWhatTheOtherSettingsNeed) {
  LogicalGroup group("solver");
  FakeResolver resolver;
  resolver.productFacts.electronicsMarket = true;
  OverallControlDataSet page({group, nullptr, &resolver});
  page.useMonitorPointConvergenceForTemp.initValue(true);
  page.updateVisibility(false);
  EXPECT_EQ(laidOut(page, group),
            "solverOption outerIteration fanRelaxation usePlateConduction useDoublePrecisionSolver "
            "useNetworkAssemblyBlockCorrection useFreezeFlow storeError estimatedFreeConvectionVelocity ");
  page.solverOption.initFromModelValue(2);
  page.storeError.initValue(true);
  page.updateVisibility(true);
  EXPECT_EQ(laidOut(page, group),
            "solverOption outerIteration fanRelaxation usePlateConduction useDoublePrecisionSolver "
            "useNetworkAssemblyBlockCorrection useMultiGridDamping useFreezeFlow storeError errorVariable "
            "estimatedFreeConvectionVelocity monitorPoint useMonitorPointConvergenceForTemp requiredAccuracy "
            "numberOfIterations residualThreshold ");
}

TEST(OverallControlDataSet, OffersNetworksToElectronicsAndRefusesWhatIsOutOfRange) {
  LogicalGroup group("solver");
  OverallControlDataSet page({group});
  EXPECT_FALSE(page.useNetworkAssemblyBlockCorrection.valid);
  EXPECT_EQ(page.clone(), nullptr);
  for (Count* const count : {&page.outerIteration, &page.numberOfIterations}) {
    EXPECT_TRUE(count->setValue(1) && count->setValue(32767));
    EXPECT_FALSE(count->setValue(0) || count->setValue(32768));
  }
  EXPECT_TRUE(page.fanRelaxation.setValue(0) && page.fanRelaxation.setValue(1) && page.requiredAccuracy.setValue(0));
  EXPECT_FALSE(page.fanRelaxation.setValue(1.1) || page.estimatedFreeConvectionVelocity.setValue(0) ||
               page.residualThreshold.setValue(0));
}
