/*
 * Checks the text of the surface settings: resistances converted into separately chosen units, and
 * a colour read from three numbers.
 */
#include <gtest/gtest.h>

#include "hostdata/SurfaceDataSet.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

namespace {

TEST(SurfaceDataSet, ShowsEachResistanceInAUnitOfItsOwn) {
  zyndata::SurfaceDataSet set;
  EXPECT_EQ(layoutOf(set).front(),
            "attributeData_Surface: name roughnessHeight rSurfFluid rSurfSolid emissivity areaFactor solarReflectivity "
            "electricalResistance colour displayReflectivity displayAbsorptivity");
  set.rSurfSolid.initValue(2);
  set.electricalResistance.initValue(2);
  set.surfaceResistanceUnit.setValue(2);
  set.electricalResistanceUnit.setValue(1);
  // The octal escape is the degree sign in Latin-1. It ends after three digits, whereas a
  // hexadecimal one would swallow the C.
  EXPECT_EQ(textOf(set.surfaceResistanceUnit), "\260C in^2/W");
  // A square metre has about 1550 square inches, so 2 shows as 3100.0; the electrical one is
  // multiplied by 10000.
  EXPECT_EQ(textOf(set.rSurfSolid).substr(0, 6), "3100.0");
  EXPECT_EQ(textOf(set.electricalResistance), "20000");
}

TEST(SurfaceDataSet, TakesAColourAsText) {
  zyndata::SurfaceDataSet set;
  set.colour.initValue(Colour(7, 0.25, 0.5, 1));
  EXPECT_EQ(textOf(set.colour), "0.25 0.5 1");
  // Too few numbers, one above 1, and no number: a refusal leaves the old colour.
  for (const char* refused : {"0.1 0.2", "0.1 0.2 1.5", "red"}) EXPECT_FALSE(set.colour.setValueFromString(refused));
  EXPECT_EQ(textOf(set.colour), "0.25 0.5 1");
  EXPECT_TRUE(set.colour.setValueFromString("0 0.5 0.75"));
  EXPECT_EQ(textOf(set.colour), "0 0.5 0.75");
  // The text has no index, so the old one must survive.
  EXPECT_EQ(set.colour.value.getIndex(), 7);
}

}  // namespace
