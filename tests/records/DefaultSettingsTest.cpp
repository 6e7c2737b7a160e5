/*
 * Runs the initialisers on settings records and compares single fields with fixed defaults or with
 * the units passed in. A further test writes and reads texts in a fixed character field.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <numeric>

#include "records/DefaultSettings.h"
#include "records/RecordText.h"

namespace {

TEST(DefaultSettings, StartAProjectWithTheUnitsThatTheUserPrefers) {
  UnitSettings units;
  // Entry i becomes 100 + i, so an expected number tells which entry it came from: 164 is entry
  // 64.
  std::iota(units.begin(), units.end(), 100);
  ModelDataRecord record;
  record.jouleHeating = 1;
  initModelDataRecord(record, &units);
  EXPECT_EQ(record.lengthUnit, 100u);
  EXPECT_EQ(record.extinctionUnit, 164u);
  EXPECT_EQ(record.extinctionInUseUnit, 164u);
  EXPECT_EQ(record.jouleHeating, 0);
  EXPECT_EQ(record.solarDay, 1);
  EXPECT_EQ(record.solarTime, 0);

  // The same record is used again, so the 100 and 164 of the first call must be overwritten with
  // 0.
  initModelDataRecord(record, nullptr);
  EXPECT_EQ(record.lengthUnit, 0u);
  EXPECT_EQ(record.extinctionUnit, 0u);
}

TEST(DefaultSettings, StartWithALaminarFlowUnderAtmosphericPressure) {
  TurbulenceRecord turbulence;
  initTurbulenceRecord(turbulence);
  EXPECT_EQ(turbulence.type, 0u);
  EXPECT_EQ(turbulence.multiplier, 0);
  EXPECT_EQ(turbulence.lengthScale, 0.025f);
  GlobalSettingsRecord global;
  initGlobalSettingsRecord(global);
  EXPECT_EQ(global.pressure, 101325);
  EXPECT_EQ(global.ambientTemperature, 35);
}

TEST(RecordText, EndsBeforeTheLastCharacterOfItsField) {
  char field[5];
  // With no terminator anywhere, reading has to stop by itself before the last of the 5
  // characters.
  std::memset(field, 'x', sizeof field);
  EXPECT_EQ(textIn(field), "xxxx");
  putText(field, "ab");
  EXPECT_EQ(textIn(field), "ab");
  EXPECT_EQ(field[4], '\0');
  putText(field, "abcdefgh");
  EXPECT_EQ(textIn(field), "abcd");
  EXPECT_EQ(field[4], '\0');
}

}  // namespace
