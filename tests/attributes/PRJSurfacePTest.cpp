/*
 * Checks how a surface finish takes its values from a record, compares them, passes them through a
 * data set and prints them. The tests start from the same record, with a display reflectivity of
 * 0.25 and colour index 3, and change what they need. Colours get most of the care, because a
 * record may come without a usable one and because comparing two colours leaves out their index.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "attributes/PRJSurfaceP.h"
#include "hostdata/SurfaceDataSet.h"
#include "support/AttributeEdits.h"

namespace {

using zyndata::SurfaceDataSet;

SurfaceAttributeRecord makeFinishRecord() {
  SurfaceAttributeRecord record;
  initSurfaceRecord(record, "Paint");
  record.displayReflectivity = 0.25f;
  record.colourIndex = 3;
  return record;
}

SurfaceAttributeRecord recordOf(const PRJSurfaceP& surface) {
  SurfaceAttributeRecord record;
  return surface.toRecord(record);
}

// A record gives no colour if its index is -1 or if a component is out of range, such as a red of
// 1.5. A new surface then has the default colour, while an existing one keeps its own.
TEST(PRJSurfaceP, StartsBlackWithoutAColourAndLaterKeepsTheOldOne) {
  SurfaceAttributeRecord record = makeFinishRecord();
  record.colourIndex = -1;
  EXPECT_EQ(PRJSurfaceP(record).getColour(), Colour());
  EXPECT_EQ(recordOf(PRJSurfaceP(record)).colourIndex, -1);
  record = makeFinishRecord();
  record.red = 1.5;
  EXPECT_EQ(PRJSurfaceP(record).getColour(), Colour());
  // The colour was refused but the index was taken, and the comparison above does not notice the
  // index.
  EXPECT_EQ(PRJSurfaceP(record).getColour().getIndex(), 3);

  PRJSurfaceP surface(makeFinishRecord());
  record.colourIndex = -1;
  record.emissivity = 0.5f;
  surface.setFromRecord(record);
  // The rest of the record is taken even though its colour is not.
  EXPECT_EQ(surface.getEmissivity(), 0.5f);
  EXPECT_EQ(surface.getColour(), Colour(0.5, 0.5, 0.5));
  EXPECT_EQ(surface.getColour().getIndex(), 3);
}

TEST(PRJSurfaceP, IsEqualByItsValues) {
  const struct {
    std::function<void(SurfaceAttributeRecord&)> change;
    bool equal;
  } cases[] = {{[](auto& r) { r.identity.setName("Other"), r.surfaceResistanceUnit = 2, r.colourIndex = 5; }, true},
               {[](auto& r) { r.emissivity = 1.0000001f; }, true},
               {[](auto& r) { r.roughnessHeight = 1e-9f; }, false},
               {[](auto& r) { r.electricalResistance = 1; }, false},
               {[](auto& r) { r.blue = 0.6; }, false}};
  for (const auto& [change, equal] : cases) {
    SurfaceAttributeRecord record = makeFinishRecord();
    change(record);
    EXPECT_EQ(PRJSurfaceP(makeFinishRecord()).isEqual(PRJSurfaceP(record)), equal) << &change - &cases[0].change;
  }
}

TEST(PRJSurfaceP, UndoesAndRepeatsAnEdit) {
  PRJSurfaceP surface(makeFinishRecord());
  const auto previous = edit<SurfaceDataSet>(surface, [](SurfaceDataSet& set) {
    // The set shows the reflectivity in percent and the surface keeps a fraction, so 0.25 appears
    // as 25 and 40 goes back as 0.4.
    EXPECT_EQ(set.displayReflectivity.value, 25);
    set.displayReflectivity.setValue(40);
    set.colour.setValue(Colour(8, 1, 0, 0));
    set.surfaceResistanceUnit.setValue(1);
    set.rSurfSolid.setStoredValue(2);
  });
  // Shared by the edit and its redo, which have to give the same result.
  const auto expectEdited = [&] {
    EXPECT_EQ(surface.getDisplayReflectivity(), 0.4f);
    EXPECT_EQ(surface.getColour(), Colour(1, 0, 0));
    EXPECT_EQ(surface.getRSurfSolid(), 2);
    EXPECT_EQ(surface.getSurfaceResistanceUnit(), 1u);
  };
  expectEdited();
  const auto next = applyTo(surface, *previous);
  EXPECT_TRUE(surface.isEqual(PRJSurfaceP(makeFinishRecord())));
  // The equality above leaves out the colour index and the unit, so their return is checked on its
  // own.
  EXPECT_EQ(surface.getColour().getIndex(), 3);
  EXPECT_EQ(surface.getSurfaceResistanceUnit(), 0u);
  applyTo(surface, *next);
  expectEdited();
}

TEST(PRJSurfaceP, IsDumpedWithItsValues) {
  std::ostringstream text;
  PRJSurfaceP(makeFinishRecord()).print(text);
  // Compares the tail from the roughness height on, down to the spaces. Here the reflectivity is
  // the stored fraction 0.25 and not the percentage of the data set.
  EXPECT_TRUE(
      text.str().ends_with("         RoughnessHeightValue = 0.000000e+00 Unit = 0\n"
                           "              RSurfFluidValue = 0.000000e+00 Unit = 0\n"
                           "              RSurfSolidValue = 0.000000e+00 Unit = 0\n"
                           "\n"
                           "              AreaFactor = 1.000000e+00\n"
                           "              Emissivity = 1.000000e+00\n"
                           "\n"
                           "    Display-Absorptivity = 0.000000e+00\n"
                           "    Display-Reflectivity = 2.500000e-01\n"
                           "      Solar Reflectivity = 0.000000e+00\n"
                           "    Electrical Resistance = 0.000000e+00\n"
                           "\n"
                           "                Colour R = 5.000000e-01\n"
                           "                Colour G = 5.000000e-01\n"
                           "                Colour B = 5.000000e-01\n" +
                           std::string(40, '-') + '\n'))
      << text.str();
}

}  // namespace
