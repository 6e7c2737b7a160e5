/*
 * Checks which ambient concentration a global page shows. The chosen species decides on one share,
 * provided that the product offers concentrations and the model has species; otherwise the species
 * setting is hidden too. The page learns both facts through the resolver, and
 * updateConcentrationVisibility has to run before visibility is read.
 */
#include <gtest/gtest.h>

#include "datasets/GlobalDataSet.h"
#include "support/FakeResolver.h"

using namespace zyndata;

namespace {

// Puts a blank after each qualifier, so an empty string means that no share is visible.
std::string shownShares(GlobalDataSet& page) {
  std::string shown;
  page.updateConcentrationVisibility();
  for (const Number& share : page.ambientConcentrations) {
    if (share.visibility == Visibility::shown) shown.append(share.key.qualifier) += ' ';
  }
  return shown;
}

}  // namespace

TEST(GlobalDataSet, ShowsTheShareOfTheChosenSpeciesAlone) {
  FakeResolver resolver;
  resolver.productFacts.offersConcentrations = true;
  resolver.modelFacts.concentrations = {8, 9, 11};
  LogicalGroup group("model");
  GlobalDataSet page({group, nullptr, &resolver});
  // Species 11 is row 3 of the table. Its share is at index 3 but carries the qualifier 4.
  page.concentrationName.initValue(ConcentrationProperty::mapValue(11));
  EXPECT_EQ(shownShares(page), "4 ");
  Number& share = page.ambientConcentrations[3];
  // Both ends of the range from 0 to 1 belong to it.
  EXPECT_TRUE(share.setValue(1) && share.setValue(0));
  EXPECT_FALSE(share.setValue(1.001) || share.setValue(-0.001));

  PropertySheet sheet;
  page.fillPropertySheet(sheet);
  EXPECT_EQ(group.members.size(), 21u);
  EXPECT_EQ(page.getProperty(8971), &share);

  resolver.modelFacts.concentrations.clear();
  // The setting still holds the list made from the old facts, so it is rebuilt before the page is
  // asked again.
  page.concentrationName.rebuildValueList();
  EXPECT_EQ(shownShares(page), "");
  EXPECT_EQ(page.concentrationName.visibility, Visibility::hidden);
}

TEST(GlobalDataSet, HidesSpeciesWhereTheProductHasNone) {
  FakeResolver resolver;
  // Species in the model aren't enough, since offersConcentrations isn't set here.
  resolver.modelFacts.concentrations = {8};
  LogicalGroup group("model");
  GlobalDataSet page({group, nullptr, &resolver});
  EXPECT_EQ(shownShares(page), "");
  EXPECT_EQ(page.concentrationName.visibility, Visibility::hidden);
}
