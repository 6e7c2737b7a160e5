/*
 * Tests that new serials differ, that serials come back from their text, that malformed text gives
 * a null serial, and how serials are ordered.
 */
#include <gtest/gtest.h>

#include <sstream>
#include <unordered_set>

#include "zynssv/ZYNSerial.h"

TEST(ZYNSerial, NewSerialsDifferAndSurviveText) {
  std::unordered_set<ZYNSerial> seen;
  for (int i = 0; i < 100; ++i) {
    ZYNSerial serial;
    serial.makeNewSerial();
    EXPECT_NE(static_cast<const zynserial&>(serial).words[0], 0u);
    EXPECT_EQ(ZYNSerial(serial.makeString()), serial);
    EXPECT_TRUE(seen.insert(serial).second);
  }
}

TEST(ZYNSerial, TextIsThirtyTwoDigitsInStorageOrder) {
  // The constructor takes the words in reverse: 2, given last, leads the text.
  const ZYNSerial serial(4, 3, 0xabcdef01, 2);
  std::ostringstream stream;
  stream << serial;
  EXPECT_EQ(stream.str(), "00000002abcdef010000000300000004");
  char text[33];
  ZYNSerial().makeString(text);
  EXPECT_STREQ(text, "00000000000000000000000000000000");
}

TEST(ZYNSerial, TextThatIsNoSerialGivesNull) {
  for (const char* text : {"", "12", "00000002abcdef0100000003000000040", "0000000gabcdef010000000300000004",
                           "-0000002abcdef010000000300000004"}) {
    EXPECT_TRUE(ZYNSerial(text).isInvalid()) << text;
  }
}

TEST(ZYNSerial, OrderComparesUnsignedWordsFirstWordFirst) {
  // As a signed number 0x80000000 would be below 1, so this pair shows the unsigned comparison.
  const ZYNSerial small(9, 9, 9, 1), large(0, 0, 0, 0x80000000u);
  EXPECT_LT(small, large);
  EXPECT_LT(ZYNSerial(1, 0, 0, 1), ZYNSerial(0, 1, 0, 1));
}
