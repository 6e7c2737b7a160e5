/*
 * Initialises records by their kind number inside a plain buffer of 32-bit words and then reads
 * single words back. The buffer is filled with a marker beforehand, so a test can tell words that
 * were set from words that were left alone.
 */
#include <gtest/gtest.h>

#include <bit>
#include <cstring>

#include "records/NumberedRecords.h"

namespace {

constexpr uint32_t old = 0x55555555;
constexpr std::size_t identityWords = 13;

class NumberedRecords : public testing::Test {
 protected:
  // The word with this number behind the identity.
  uint32_t word(std::size_t number) const { return record[identityWords + number - 1]; }
  // Reads the same bits as a float; converting the number instead would give a different value.
  float real(std::size_t number) const { return std::bit_cast<float>(word(number)); }

  std::vector<uint32_t> record = std::vector<uint32_t>(100, old);
};

TEST_F(NumberedRecords, StartWithANameNoSerialAndTheirDefaults) {
  UnitSettings units{};
  units[2] = 7;
  units[48] = 9;
  ASSERT_TRUE(initHostRecord(24, record, "Probe", &units));
  EntityRecord identity;
  std::memcpy(static_cast<void*>(&identity), record.data(), sizeof identity);
  EXPECT_EQ(identity.serial, zynserial());
  EXPECT_EQ(identity.getName(), "Probe");
  EXPECT_EQ(real(3), 50);
  EXPECT_EQ(word(7), 7u);
  EXPECT_EQ(word(10), 9u);
  EXPECT_EQ(word(13), 0xFFFFFFFF);
  EXPECT_EQ(word(18), 0u);
  // The marker is still there, so a record of kind 24 ends with word 18 behind the identity.
  EXPECT_EQ(word(19), old);

  ASSERT_TRUE(initHostRecord(21, record, nullptr));
  EXPECT_EQ(word(3), 3u) << "the unit of a frequency";
  EXPECT_EQ(real(4), 1);
  ASSERT_TRUE(initHostRecord(11, record, "Probe"));
  EXPECT_STREQ(reinterpret_cast<const char*>(&record[identityWords]), "Probe");
  ASSERT_TRUE(initHostRecord(13, record, "Probe"));
  double wide = 0;
  // The double spans two words of the buffer, so its bytes are copied out.
  std::memcpy(&wide, &record[identityWords + 3], sizeof wide);
  EXPECT_EQ(wide, 1);
  units[4] = 5;
  ASSERT_TRUE(initControlFrequencyRecord(record, "Fast", &units));
  std::memcpy(&wide, &record[identityWords + 5], sizeof wide);
  EXPECT_EQ(wide, 90);
  EXPECT_EQ(word(8), 5u);
  EXPECT_EQ(word(34), 6u);
}

TEST_F(NumberedRecords, MayHaveNoIdentityAndAWordOfTheCaller) {
  ASSERT_TRUE(initHostRecord(17, record, "Unused", nullptr, 42));
  // Here the caller's 42 stands in word 0, where the other records have their identity, and word 8
  // is skipped.
  EXPECT_EQ(record[0], 42u);
  EXPECT_EQ(record[7], 0u);
  EXPECT_EQ(record[8], old);
  EXPECT_EQ(record[15], 0u);
}

TEST_F(NumberedRecords, AreLeftAloneWhenTheyAreTooShortOrUnknown) {
  const std::vector<uint32_t> before = record;
  for (uint32_t kind = 1; kind <= 31; ++kind) {
    // 12 words are one fewer than the identity alone takes; kind 14 is tried with 4.
    EXPECT_FALSE(initHostRecord(kind, std::span(record).first(kind == 14 ? 4 : 12), "Name")) << kind;
  }
  EXPECT_FALSE(initHostRecord(0, record, "Name"));
  EXPECT_FALSE(initHostRecord(32, record, "Name"));
  // A refused call must not have written even a part of the record.
  EXPECT_EQ(record, before);
  for (uint32_t kind = 1; kind <= 31; ++kind) EXPECT_TRUE(initHostRecord(kind, record, "Name")) << kind;
}

}  // namespace
