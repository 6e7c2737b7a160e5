// The host reads these records as they lie in memory: words of 32 bits, counted from 1 behind the name.
#include <gtest/gtest.h>

#include <bit>
#include <cstring>
#include <numeric>

#include "records/FanRecord.h"
#include "records/FixedFlowRecord.h"
#include "records/MonitorArrayRecord.h"
#include "records/PerforatedPlateRecord.h"
#include "records/RecirculationRecords.h"
#include "records/SupplyOpeningRecord.h"
#include "records/WireRecord.h"

namespace {

// One expectation: the place of a word, counted from 1, and the bits it must hold.
struct Word {
  std::size_t number;
  uint32_t value;
};
// Turns a float into its bits, so that floats and integers go into the same table. The two are not
// interchangeable: real(1) is 0x3F800000, while a plain 1 is the integer.
constexpr uint32_t real(float value) { return std::bit_cast<uint32_t>(value); }
// The number that stands in a slot of the unit settings during the test. Slot 11 holds 1011, so a
// record that copies its unit from the wrong slot shows a different number.
constexpr uint32_t unit(uint32_t slot) { return 1000 + slot; }

// Compares the listed words and no others, so a gap in a table means that the word is not checked.
// The caller must keep the numbers within the record, since nothing here tests them against its
// size.
template <class Record>
void expectWords(const Record& record, std::initializer_list<Word> words) {
  for (const auto& [number, value] : words) {
    uint32_t word;
    // Word 1 begins directly behind the EntityRecord, and word n lies 4 * (n - 1) bytes further
    // on; for word 3 that is 8. Copying the bytes reads the word whatever type the field has.
    // Inserting or widening a field moves the words behind it, and the tables below then fail.
    std::memcpy(&word, reinterpret_cast<const char*>(&record) + sizeof(EntityRecord) + 4 * (number - 1), sizeof word);
    EXPECT_EQ(word, value) << number;
  }
}

TEST(AirRecords, StartWithTheirDefaultsInTheirPlaces) {
  UnitSettings units;
  // Fills the slots with 1000, 1001, 1002 and so on, matching unit() above.
  std::iota(units.begin(), units.end(), unit(0));
  RackRecord rack;
  // The init functions return the record they filled, so the call can stand directly in the check.
  expectWords(initRackRecord(rack, "Rack", &units), {{2, 0},
                                                     {3, real(0.2265348f)},
                                                     {4, unit(11)},
                                                     {10, 0},
                                                     {11, real(124.541f)},
                                                     {12, unit(13)},
                                                     {14, real(3000)},
                                                     {17, unit(37)},
                                                     {18, real(7.551159e-5f)},
                                                     {19, unit(63)},
                                                     {20, 1},
                                                     {22, unit(4)},
                                                     {23, real(1.368648f)},
                                                     {26, unit(37)},
                                                     {27, real(80)}});
  CRACUnitRecord cooler;
  // Word 33 is half of word 3: 1.368648 / 2 is 0.684324, up to rounding.
  expectWords(initCoolingUnitRecord(cooler, "Cooler", &units), {{3, real(1.368648f)},
                                                                {11, real(498.164f)},
                                                                {15, real(50000)},
                                                                {18, unit(5)},
                                                                {19, real(1.368648f)},
                                                                {25, real(0.5427396f)},
                                                                {28, unit(4)},
                                                                {29, real(11.11111f)},
                                                                {33, real(0.6843238f)},
                                                                {36, real(20)},
                                                                {38, 1},
                                                                {39, real(20)},
                                                                {44, unit(37)}});
  RecircDevRecord device;
  // Different words may draw on the same slot: 43 and 70 both take slot 11, and 18, 74 and 82 take
  // slot 4.
  expectWords(initRecirculationDeviceRecord(device, "Device", &units), {{3, real(0.008f)},
                                                                        {5, unit(0)},
                                                                        {6, unit(0)},
                                                                        {15, unit(10)},
                                                                        {18, unit(4)},
                                                                        {24, unit(19)},
                                                                        {42, 0},
                                                                        {43, unit(11)},
                                                                        {70, unit(11)},
                                                                        {74, unit(4)},
                                                                        {76, real(1)},
                                                                        {77, unit(37)},
                                                                        {78, 1},
                                                                        {80, unit(5)},
                                                                        {82, unit(4)}});
  SupplyOpeningRecord supply;
  // The size has a negative first number, and word 6 holds it without the sign. The third number,
  // 4, does not appear among these words; word 8 has a small fixed 1e-6 instead.
  expectWords(initSupplyRectangleRecord(supply, "Supply", {-2, 3, 4}, &units), {{2, 3},
                                                                                {5, 0},
                                                                                {6, real(2)},
                                                                                {7, real(3)},
                                                                                {8, real(1e-6f)},
                                                                                {9, unit(0)},
                                                                                {13, real(1)},
                                                                                {14, real(1)},
                                                                                {16, unit(30)},
                                                                                {18, unit(31)},
                                                                                {19, 2},
                                                                                {21, 0}});
  OpeningRecord extract;
  // Here it is the third number that is negative. It arrives as 4 in word 5, followed by the first
  // number, 2, in word 6.
  expectWords(initExtractRectangleRecord(extract, "Extract", {2, 3, -4}, &units),
              {{2, 3}, {5, real(4)}, {6, real(2)}, {9, unit(0)}});
  FixedFlowRecord flow;
  expectWords(
      initRecord(flow, "Flow", &units),
      {{2, unit(0)}, {7, unit(11)}, {9, unit(10)}, {12, unit(4)}, {16, unit(31)}, {20, real(1)}, {21, real(1)}});
  FanRecord fan;
  expectWords(initRecord(fan, "Fan", &units), {{2, unit(0)},
                                               {10, 4},
                                               {12, real(0.008f)},
                                               {15, unit(13)},
                                               {16, 1},
                                               {19, unit(25)},
                                               {26, real(1)},
                                               {28, real(90)},
                                               {35, unit(3)},
                                               {38, real(45)},
                                               {67, real(1)}});
  // Fills the same record again, this time with a size. The outer diameter becomes 2 and the hub
  // 0.8 of that, 0.8 * 2 = 1.6. The depth is the third number without its sign.
  initFanRecord(fan, "Fan", &units, {2, 3, -4});
  EXPECT_EQ(fan.hubDiameter, 1.6);
  EXPECT_EQ(fan.outerDiameter, 2);
  EXPECT_EQ(fan.depth, 4);
  WireRecord wire;
  // The units in words 3 and 4 come from two neighbouring slots, 51 and 52, so mixing them up
  // would show as 1052 in place of 1051.
  expectWords(initWireRecord(wire, "Wire", &units),
              {{2, unit(0)}, {3, unit(51)}, {4, unit(52)}, {5, real(0.001f)}, {6, unit(0)}, {20, 0}, {36, 0}});
  MonitorArrayRecord points;
  // The three sizes stand in words 3 to 5 in the order given, with the sign of -3 dropped. The
  // words from 7 on are integers.
  expectWords(initMonitorArrayRecord(points, "Array", &units, {2, -3, 4}),
              {{2, unit(0)}, {3, real(2)}, {4, real(3)}, {5, real(4)}, {7, 0}, {8, 2}, {10, 2}});
  PerforatedPlateRecord plate;
  // Words 10 and 11 both mean one, but the first is a float and the second an integer, so their
  // bits differ.
  expectWords(initRecord(plate, "Plate", &units),
              {{4, unit(0)}, {7, 1}, {10, real(1)}, {11, 1}, {12, 2}, {13, 1}, {21, 1}});
}

}  // namespace
