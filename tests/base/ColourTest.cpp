/*
 * Checks a colour of three components from 0 to 1 with an index beside them: what the constructors
 * and setters refuse, how colours compare, and how they pass through streams.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "base/Colour.h"

TEST(Colour, TakesComponentsFromZeroToOne) {
  // One component out of range makes the whole colour the default one.
  EXPECT_EQ(Colour(1.2, 0.5, 0.5), Colour());
  const Colour numbered(-3, 0.2, 0.4, 0.6);
  // Equality leaves the index out: -3 here and 4 further down both equal a colour made without
  // one.
  EXPECT_EQ(numbered, Colour(0.2, 0.4, 0.6));
  EXPECT_EQ(numbered.getIndex(), -3);

  Colour colour(0.1, 0.2, 0.3);
  // Red and green would fit, but a refused call changes nothing at all.
  EXPECT_FALSE(colour.setRGB(0.5, 0.5, 2));
  EXPECT_FALSE(colour.setRed(1.0000001));
  EXPECT_FALSE(colour.setIndex(-3));
  EXPECT_EQ(colour, Colour(0.1, 0.2, 0.3));
  EXPECT_TRUE(colour.setRed(1) && colour.setGreen(0) && colour.setBlue(0.5) && colour.setIndex(4));
  EXPECT_EQ(colour, Colour(1, 0, 0.5));
  EXPECT_FALSE(Colour(0, 0, 0) == Colour(1e-9, 0, 0));
  // Red ties, so green decides and blue is not looked at.
  EXPECT_LT(Colour(0.5, 0.2, 0.9), Colour(0.5, 0.3, 0));
}

TEST(Colour, IsThreeNumbersAsText) {
  std::ostringstream text;
  text << Colour(0.123456789, 0.84, 1);
  EXPECT_EQ(text.str(), "0.123457 0.84 1");
  Colour colour(0.1, 0.2, 0.3);
  // With a number missing, the colour stays as it was.
  std::istringstream("0.5 0.6") >> colour;
  EXPECT_EQ(colour, Colour(0.1, 0.2, 0.3));
  std::istringstream("2 0 0") >> colour;  // as it comes
  EXPECT_EQ(colour.getRed(), 2);
  // A setter checks its own component only, so the red of 2 does not matter.
  EXPECT_TRUE(colour.setGreen(1));
}
