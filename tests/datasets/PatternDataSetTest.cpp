#include <gmock/gmock.h>

#include "datasets/PatternDataSet.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;

namespace {

std::vector<std::string> used(PatternDataSet& pattern) {
  std::vector<Property*> settings;
  pattern.getUsedProperties(settings);
  std::vector<std::string> keys;
  for (const Property* setting : settings) {
    keys.push_back(std::string(setting->key.name) + ' ' + std::string(setting->key.qualifier));
  }
  return keys;
}

}  // namespace

TEST(PatternDataSet, NamesTheDirectionsThatAreInUse) {
  PatternDataSet pattern;
  EXPECT_THAT(layoutOf(pattern), ElementsAre(testing::EndsWith(": pitch copies direction pitch copies direction")));
  EXPECT_EQ(textOf(pattern.first.direction), "posX");
  EXPECT_EQ(textOf(pattern.second.direction), "posY");
  EXPECT_THAT(used(pattern), ElementsAre("lengthUnit "));
  EXPECT_FALSE(pattern.second.copies.setValue(0));
  EXPECT_FALSE(pattern.second.pitch.setValue(-1));
  EXPECT_TRUE(pattern.second.pitch.setValue(0));
  EXPECT_TRUE(pattern.second.copies.setValue(3));
  EXPECT_THAT(used(pattern), ElementsAre("lengthUnit ", "pitch second", "copies second", "direction second"));
  EXPECT_EQ(dynamic_cast<PatternDataSet&>(*pattern.clone()).second.copies.value, 1);
}

TEST(PatternDataSet, LivesOnInACopyWithAUnitOfItsOwn) {
  PatternDataSet copy;
  {
    PatternDataSet original;
    ASSERT_TRUE(original.lengthUnit.setValueFromString("mm"));
    ASSERT_TRUE(original.first.pitch.setValue(5));
    ASSERT_TRUE(original.first.direction.setValueFromString("negZ"));
    copy = original;
    ASSERT_TRUE(original.lengthUnit.setValueFromString("m"));
  }
  EXPECT_EQ(textOf(copy.first.pitch), "5");
  EXPECT_EQ(textOf(copy.first.direction), "negZ");
  ASSERT_TRUE(copy.lengthUnit.setValueFromString("cm"));
  EXPECT_EQ(textOf(copy.first.pitch), "0.5");
  EXPECT_EQ(copy.getProperty(6), &copy.lengthUnit);
}
