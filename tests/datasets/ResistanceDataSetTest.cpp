#include <gmock/gmock.h>

#include "datasets/ResistanceDataSet.h"
#include "support/FakeResolver.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> shown(ResistanceDataSet& set) {
  set.updateVisibility();
  std::vector<std::string> keys;
  for (unsigned id = 2181; id <= 2231; ++id) {
    const Property& setting = *set.getProperty(id);
    if (setting.visibility != Visibility::shown || setting.valueType == ValueType::unit) continue;
    const bool qualified = !setting.key.qualifier.empty();
    keys.push_back((qualified ? std::string(setting.key.qualifier) + '.' : "") + std::string(setting.key.name));
  }
  return keys;
}

}  // namespace

TEST(ResistanceDataSet, KeepsTheCoefficientsOfBothKinds) {
  ResistanceDataSet set(nullptr);
  const std::vector<std::string> ofPlane{"planar.lossCoefficient", "externalAngledResistance",
                                         "transparentToRadiation"};
  EXPECT_EQ(shown(set), ofPlane);
  set.planar.lossCoefficient.setValue(2);

  set.resistanceType.setValueFromString("volume");
  set.formulaType.setValueFromString("advanced");
  set.lossCoefficientBasedOn.setValueFromString("deviceVelocity");
  set.direction.setValueFromString("y0");
  EXPECT_THAT(shown(set),
              ElementsAre("direction", "y0.freeAreaRatio", "y0.aCoefficient", "y0.bCoefficient", "y0.lengthScale",
                          "y0.index", "externalAngledResistance", "transparentToRadiation"));
  set.setModeFlag(true);
  EXPECT_EQ(shown(set).size(), 18u);  // all three directions

  set.resistanceType.setValueFromString("planar");
  set.formulaType.setValueFromString("standard");
  set.lossCoefficientBasedOn.setValueFromString("approachVelocity");
  EXPECT_EQ(shown(set), ofPlane);
  EXPECT_EQ(set.planar.lossCoefficient.value, 2);
}

TEST(ResistanceDataSet, TakesVolumeCoefficientsPerLength) {
  ResistanceDataSet set(nullptr);
  set.inverseLengthUnit.setValueFromString("1/mm");
  set.lengthUnit.setValueFromString("mm");
  set.planar.aCoefficient.setValue(2);
  set.volume[2].aCoefficient.setValue(2);
  set.volume[2].lengthScale.setValue(2);
  EXPECT_EQ(set.planar.aCoefficient.value, 2);
  EXPECT_DOUBLE_EQ(set.volume[2].aCoefficient.value, 2000);
  EXPECT_DOUBLE_EQ(set.volume[2].lengthScale.value, 0.002);
  EXPECT_TRUE(set.planar.freeAreaRatio.setValue(1));
  EXPECT_FALSE(set.planar.freeAreaRatio.setValue(1.01));
  EXPECT_TRUE(set.planar.index.setValue(-1));
}

TEST(ResistanceDataSet, FiltersEachSpeciesByItsOwnShare) {
  FakeResolver resolver;
  resolver.productFacts.offersConcentrations = true;
  resolver.modelFacts.concentrations = {8, 11};
  ResistanceDataSet set(&resolver);
  const auto ofFilter = [&] {
    std::vector<std::string> keys = shown(set);
    std::erase_if(keys, [](const std::string& key) {
      return key.find("ilter") == key.npos && key != "concentrationName" && key != "referenceLength";
    });
    return keys;
  };
  EXPECT_THAT(ofFilter(), IsEmpty());
  set.setConcentrationsAvailable(true);
  EXPECT_THAT(ofFilter(), ElementsAre("activateFilter"));
  set.filter.active.setValue(true);
  ASSERT_TRUE(set.filter.concentrationName.setValueFromString("concentration4"));
  EXPECT_THAT(ofFilter(), ElementsAre("activateFilter", "concentrationName", "4.percentageFilterEfficiency"));
  EXPECT_TRUE(set.filter.percentages[3].setValue(100));
  EXPECT_FALSE(set.filter.percentages[3].setValue(100.5));
  set.resistanceType.setValueFromString("volume");
  set.filter.concentrationName.setValueFromString("concentration1");
  EXPECT_THAT(ofFilter(), testing::IsSupersetOf({"1.percentageFilterEfficiency", "referenceLength"}));

  FindProperties list;
  ResistanceDataSet::appendFindProperties(list, &resolver);
  EXPECT_EQ(list.size(), 35u);
}

TEST(ResistanceDataSet, LaysOutAllItsSettings) {
  ResistanceDataSet set(nullptr);
  const std::string group = layoutOf(set)[0], coefficients =
                                                  " freeAreaRatio lossCoefficient aCoefficient bCoefficient "
                                                  "lengthScale index";
  EXPECT_TRUE(
      group.starts_with("attributeData_Resistance: name resistanceType lossCoefficientBasedOn formulaType "
                        "UNUSED_STRING direction" +
                        coefficients + coefficients + coefficients + coefficients +
                        " UNUSED_STRING externalAngledResistance UNSEEN_STRING transparentToRadiation "
                        "UNUSED_STRING activateFilter concentrationName percentageFilterEfficiency"))
      << group;
  EXPECT_TRUE(group.ends_with(" referenceLength"));
}
