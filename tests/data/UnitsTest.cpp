/*
 * Covers conversion between units and how a chosen unit acts on the numbers tied to it. A Number
 * holds its value in the base unit and converts only when text or numbers go in or out, so
 * choosing another unit changes what is shown and leaves the stored value alone. Ducts offers one
 * unit shared by two numbers and two length units that must not affect each other. The last tests
 * cover time values, whose text stays in seconds, and a proxy that reports choices of a unit.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "data/DataSet.h"
#include "data/NumericValue.h"
#include "data/TimeProperty.h"
#include "data/Units.h"
#include "support/SettingText.h"

using namespace zyndata;

namespace {

// Members are initialised in the order they are declared, so each unit has to stand before the
// numbers that refer to it.
struct Ducts : Cloned<Ducts, DataSet> {
  PressureUnit pressureUnit{*this, 1};
  Number inlet{*this, 2, "inletPressure", pressureUnit}, outlet{*this, 3, "outletPressure", pressureUnit};
  LengthUnit sizeUnit{*this, 4, "sizeLengthUnit"}, wallUnit{*this, 5, "constructionLengthUnit"};
  Number width{*this, 6, "width", sizeUnit}, wall{*this, 7, "wallThickness", wallUnit};
  void fillPropertySheet(PropertySheet&) override {}
};

}  // namespace

TEST(Units, ConvertBetweenAnyTwoOfACategory) {
  // Units are given by their index in the category. For temperatures 0 is Celsius, 1 Fahrenheit, 2
  // kelvin and 3 Rankine, so 100 from 0 to 1 gives 100 * 1.8 + 32 = 212. A temperature difference
  // takes the factor without the offset: 10 gives 18.
  const struct {
    int category, from, to;
    double value, expected;
  } cases[] = {
      {LengthUnit::category, 2, 0, 1000, 1},
      {TemperatureUnit::category, 0, 1, 100, 212},
      {TemperatureUnit::category, 2, 0, 0, -273.15},
      {TemperatureUnit::category, 1, 3, 32, 491.66999999999996},
      {TemperatureUnit::category, 3, 2, 180, 100},
      {TemperatureDifferenceUnit::category, 0, 1, 10, 18},
      {FrequencyUnit::category, 0, 3, 2.5e9, 2.5},
      {AngleUnit::category, 0, 1, 180, 3.141592654},
      {66, 1, 0, 7200, 2},                     // solar time in hours
      {61, 0, 1, 2, 0.068},                    // ounces of copper
      {63, 9, 0, 4.572000000000001e-05, 1.0},  // the last of ten
  };
  for (const auto& [category, from, to, value, expected] : cases) {
    // NAN equals nothing, so a call that leaves the result unwritten fails the comparison.
    double result = NAN;
    EXPECT_EQ(convertUnits(category, from, to, value, result), 0);
    EXPECT_DOUBLE_EQ(result, expected) << category << ": " << from << " to " << to;
  }
}

TEST(Units, AnswerACodeAndConvertNothingWhereThereIsNoUnit) {
  // Code 1 answers a category that does not exist and 3 a unit index that the category lacks, such
  // as 10 in category 63, where the last is 9. Category 70 answers 5 even for its unit 0.
  const struct {
    int category, from, to, code;
  } cases[] = {{-1, 0, 0, 1}, {71, 0, 0, 1},  {54, 0, 5, 3}, {62, 2, 0, 3},
               {0, -1, 0, 3}, {63, 10, 0, 3}, {70, 0, 0, 5}, {70, 1, 0, 3}};
  for (const auto& [category, from, to, code] : cases) {
    // The 7 must survive, since a conversion that fails may not touch the result.
    double result = 7;
    EXPECT_EQ(convertUnits(category, from, to, 1, result), code) << category;
    EXPECT_EQ(result, 7);
  }
  EXPECT_EQ(UnitEnum::getUnitKindOfCategory(70), 11);
  EXPECT_EQ(UnitEnum::getUnitKindOfCategory(21), 58);
}

TEST(Units, ThatTheListLacksAreLoadedAsTheBaseUnit) {
  Ducts ducts;
  ducts.pressureUnit.initValue(99);
  ducts.inlet.initValue(101325);
  EXPECT_EQ(textOf(ducts.inlet), "101325");
  EXPECT_TRUE(ducts.pressureUnit.setValueFromString("Atm"));
  EXPECT_EQ(textOf(ducts.inlet), "1");
}

TEST(Units, ChoiceChangesWhatIsShownAndEnteredNotWhatIsHeld) {
  Ducts ducts;
  ducts.inlet.initValue(101325);
  ducts.outlet.initValue(0);
  ASSERT_TRUE(ducts.pressureUnit.setValueFromString("Atm"));
  EXPECT_EQ(textOf(ducts.inlet), "1");
  EXPECT_TRUE(ducts.outlet.setValueFromString("2"));
  EXPECT_EQ(ducts.inlet.value, 101325);
  // Entered as 2 atmospheres, held as 2 * 101325 pascals.
  EXPECT_DOUBLE_EQ(ducts.outlet.value, 202650);

  ducts.width.initValue(0.5);
  ducts.wall.initValue(0.002);
  ASSERT_TRUE(ducts.wallUnit.setValueFromString("mm"));
  EXPECT_EQ(textOf(ducts.width), "0.5");
  EXPECT_EQ(textOf(ducts.wall), "2");
  // The copy is cut off from the numbers: wall still follows the original unit.
  const auto copy = ducts.wallUnit.clone();
  EXPECT_TRUE(copy->setValueFromString("m"));
  EXPECT_EQ(textOf(ducts.wall), "2");
}

TEST(Units, AreChosenByTheirExactSymbol) {
  TemperatureUnit temperature;
  Number ambient(1, "ambientTemperature", temperature);
  ambient.initValue(20);
  // \260 is the degree sign in Latin-1. An octal escape ends after three digits, while a
  // hexadecimal one would take a following F or C as a further digit.
  ASSERT_TRUE(temperature.setValueFromString("\260F"));
  EXPECT_EQ(textOf(temperature), "\260F");
  EXPECT_EQ(textOf(ambient), "68");
  EXPECT_FALSE(temperature.setValueFromString("Pa"));
  EXPECT_EQ(temperature.getUnitIndex(), 1u);

  EXPECT_FALSE(ResistanceUnit().setValueFromString("mK/W"));  // converted, but not on offer
  EXPECT_TRUE(ConductivityCoefficientUnit().setValueFromString("Cal/(s cm \260C^2)"));
}

TEST(Units, NoiseIsShownAndTakenAsItIs) {
  NoiseUnit unit;
  Number noise(1, "noiseLevel", unit);
  EXPECT_TRUE(noise.setValue(42.5));
  EXPECT_EQ(noise.value, 42.5);
  EXPECT_EQ(textOf(noise), "42.5");
}

TEST(TimeProperty, HasTheStoredTimeAsText) {
  TimeUnit unit;
  TimeProperty time(1, "solarTime", unit);
  ASSERT_TRUE(unit.setValueFromString("min"));
  EXPECT_TRUE(time.setValue(90));
  // 90 minutes are held as 5400 seconds, and the text gives the seconds, unlike that of a Number,
  // which follows the chosen unit.
  EXPECT_EQ(textOf(time), "5400");
  EXPECT_FALSE(time.setValue(-1));

  const auto copy = time.clone();
  copy->state = ValueState::mixed;
  EXPECT_FALSE(copy->setValueFromString("noon"));
  EXPECT_EQ(copy->state, ValueState::mixed);
  EXPECT_TRUE(copy->setValueFromString("7200"));
  EXPECT_EQ(copy->state, ValueState::changedFromMixed);
  double shown = 0;
  EXPECT_TRUE(dynamic_cast<TimeProperty&>(*copy).getValue(shown));
  // The clone still uses minutes: 7200 / 60 = 120.
  EXPECT_EQ(shown, 120);
  EXPECT_EQ(copy->valueType, ValueType::time);
}

TEST(DynamicUnitProxy, TellsOfEachChoiceAndOfItsEnd) {
  LengthUnit unit;
  // Both counters stand outside the block because the registry callback runs when the proxy is
  // destroyed at its end.
  int choices = 0, ends = 0;
  {
    DynamicUnitProxy proxy(unit);
    Number across(1, "pitch", &proxy), along(2, "pitch", &proxy);
    across.initValue(0.01);
    along.initValue(0.02);
    // Comes before the listener is set and so is not counted.
    proxy.setUnitIndex(1);
    proxy.setListener([&] { ++choices; });
    proxy.setRegistry([&](DynamicUnitProxy& ended) { ends += &ended == &proxy; });
    proxy.setUnitIndex(2);
    EXPECT_EQ(textOf(across), "10");
    EXPECT_EQ(textOf(along), "20");
    // The listener is told of this choice too, although the unit refuses it and stays at 2.
    proxy.setUnitIndex(99);
    EXPECT_EQ(unit.getUnitIndex(), 2u);
  }
  EXPECT_EQ(choices, 2);
  EXPECT_EQ(ends, 1);
}
