/*
 * Checks a fluid attribute: how conductivity, viscosity and density follow temperature and
 * pressure, which values a new fluid starts with, and how it is edited, undone and compared.
 * Records are the way in, each filled with default values and then changed by the test before a
 * fluid is made from it. The printed dump serves as a picture of the whole state before and after
 * an edit.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "attributes/PRJFluidP.h"
#include "datasets/FluidDataSet.h"
#include "files/CompositeFile.h"
#include "support/AttributeEdits.h"
#include "support/EnvironmentVariable.h"
#include "support/TemporaryDirectory.h"

namespace {

using zyndata::FluidDataSet;

FluidAttributeRecord air() {
  // A product file can change the starting values, so both variables are unset while the record is
  // filled.
  const EnvironmentVariable config("ZYNPRODUCTCONFIG", std::nullopt), root("ZYN_ROOT", std::nullopt);
  FluidAttributeRecord record;
  return initFluidRecord(record, "Air");
}

std::string dumpOf(const PRJFluidP& fluid) {
  std::ostringstream text;
  fluid.print(text);
  return text.str();
}

TEST(PRJFluidP, FollowsTheTemperatureAndTheLawOfIdealGases) {
  FluidAttributeRecord record = air();
  // Type 1 is linear in the temperature: at 40 degrees, 0.026 + 7e-5 * (40 - 20) = 0.0274, and in
  // the same way 2e-5 + 1e-7 * 20 = 2.2e-5 for the viscosity.
  record.conductivity = {.type = 1, .value = 0.026f, .slope = 7e-5f, .reference = 20};
  record.viscosity = {.type = 1, .value = 2e-5f, .slope = 1e-7f, .reference = 20};
  record.densityType = 1;
  record.molecularWeight = 28.96f;
  const PRJFluidP gas(record);
  EXPECT_FLOAT_EQ(gas.getConductivityAt(40), 0.0274f);
  EXPECT_FLOAT_EQ(gas.getViscosityAt(40), 2.2e-5f);
  // The law of ideal gases with the temperature in kelvin and the weight in grams per mole: 101325
  // * 0.02896 / (8.314 * 293.15) is about 1.2039.
  EXPECT_NEAR(gas.getDensityAt(101325, 20), 1.2039, 1e-4);

  const struct {
    uint32_t type;
    float conductivity, viscosity, density;
  } cases[] = {{0, 0.026f, 2e-5f, 1.1614f}, {2, 0.026f, 0, 0}, {3, 0, 0, 0}};
  // Type 0 gives the plain value at any temperature. Types without a rule for a quantity give 0,
  // and type 2 has one for the conductivity alone.
  for (const auto& [type, conductivity, viscosity, density] : cases) {
    record.conductivity.type = record.viscosity.type = record.densityType = type;
    const PRJFluidP fluid(record);
    EXPECT_EQ(fluid.getConductivityAt(40), conductivity) << type;
    EXPECT_EQ(fluid.getViscosityAt(40), viscosity) << type;
    EXPECT_EQ(fluid.getDensityAt(101325, 20), density) << type;
  }
  record.densityType = 1;
  // Without a molecular weight the law has nothing to work with, and the density is 0.
  record.molecularWeight = 0;
  EXPECT_EQ(PRJFluidP(record).getDensityAt(101325, 20), 0);
}

TEST(PRJFluidP, StartsAsAirInTheUnitsOfTheProject) {
  UnitSettings units{};
  // Each slot holds its own index, so a unit found in the record tells which slot it was taken
  // from.
  for (std::size_t slot = 0; slot < units.size(); ++slot) units[slot] = static_cast<uint32_t>(slot);
  FluidAttributeRecord record;
  initFluidRecord(record, "Air", &units);
  EXPECT_EQ(record.conductivity.slopeUnit, 26u);
  EXPECT_EQ(record.viscosity.valueUnit, 16u);
  EXPECT_EQ(record.viscosity.referenceUnit, 4u);
  EXPECT_EQ(record.diffusivityUnit, 24u);
  // The starting diffusivity is the viscosity divided by the density.
  EXPECT_EQ(air().diffusivity, 1.84e-5f / 1.1614f);
}

TEST(PRJFluidP, StartsWithWhatTheProductSets) {
  const TemporaryDirectory directory;
  const CompositeFile product =
      readCompositeText("Composite P { Attribute name \"Wet\" Composite defaultValues { Attribute fluidDensity 1.2 } }",
                        CompositeForm::text);
  // The composite is read as text but stored in the binary form. The variable below names the
  // directory, not the file.
  ASSERT_TRUE(writeCompositeFile(product.root.get(), directory.path / "product.cfg", CompositeForm::binary));
  const EnvironmentVariable config("ZYNPRODUCTCONFIG", directory.path.string());
  FluidAttributeRecord record;
  initFluidRecord(record, "Fluid");
  EXPECT_EQ(record.density, 1.2f);
  // The diffusivity is worked out after the product's density is in place; with the built-in
  // 1.1614 it would be too large.
  EXPECT_EQ(record.diffusivity, 1.84e-5f / 1.2f);
}

TEST(PRJFluidP, IsEditedUndoneAndCompared) {
  PRJFluidP fluid(air());
  const std::string before = dumpOf(fluid);
  zyndata::DataChangeRecord changes;
  const auto undo = edit<FluidDataSet>(
      fluid,
      [](FluidDataSet& set) {
        // The weight matters to the ideal gas alone, so it is hidden while the density is a fixed
        // value.
        EXPECT_EQ(set.molecularWeight.visibility, zyndata::Visibility::hidden);
        set.name.setValue("Water");
        set.conductivity.type.setValue(1);
        set.conductivity.coefficient.setValue(0.001);
        set.viscosity.value.setValue(0.001);
        set.viscosity.temperatureUnit.setValue(1);
        set.densityType.setValue(1);
        set.molecularWeight.setValue(18);
      },
      nullptr, &changes);
  EXPECT_TRUE(changes.has(zyndata::Change::attribute));
  EXPECT_EQ(fluid.getConductivityType(), 1u);
  EXPECT_EQ(fluid.getConductivityValues()[1], 0.001f);
  EXPECT_EQ(fluid.getViscosityValues()[0], 0.001f);
  EXPECT_EQ(fluid.getDensityType(), 1u);
  const std::string after = dumpOf(fluid);
  const auto redo = applyTo(fluid, *undo);
  EXPECT_EQ(dumpOf(fluid), before);
  applyTo(fluid, *redo);
  EXPECT_EQ(dumpOf(fluid), after);

  FluidDataSet next(nullptr), previous(nullptr);
  fluid.fillDataSet(next);
  next.viscosity.value.setValue(0.002);
  next.conductivity.value.setValue(0.5);
  // Both quantities were changed in the sheet, but this call takes the conductivity only; the
  // viscosity stays at 0.001.
  fluid.applyConductivityDataSet(next, previous);
  EXPECT_EQ(fluid.getConductivityValues()[0], 0.5f);
  EXPECT_EQ(fluid.getViscosityValues()[0], 0.001f);

  using Change = void (*)(FluidAttributeRecord&);
  // Units do not count in the comparison, and neither does a difference of rounding size such as
  // 1.1614001 against 1.1614. A reference temperature counts even when the type is constant and
  // does not use it.
  const struct {
    Change change;
    bool isEqual;
  } cases[] = {{[](FluidAttributeRecord& r) { r.densityUnit = 3; }, true},
               {[](FluidAttributeRecord& r) { r.density = 1.1614001f; }, true},
               {[](FluidAttributeRecord& r) { r.density = 1.17f; }, false},
               {[](FluidAttributeRecord& r) { r.viscosity.reference = 20; }, false},
               {[](FluidAttributeRecord& r) { r.conductivity.type = 1; }, false}};
  for (const auto& [change, isEqual] : cases) {
    FluidAttributeRecord other = air();
    change(other);
    EXPECT_EQ(PRJFluidP(other).isEqual(PRJFluidP(air())), isEqual) << &change - &cases[0].change;
  }
}

TEST(PRJFluidP, IsDumpedWithItsValues) {
  const std::string dump = dumpOf(PRJFluidP(air()));
  // The names are set flush right in 21 columns, so the shorter DensityType has ten blanks in
  // front and ConductivityType five.
  EXPECT_NE(dump.find("\n          DensityType = 0\n"), std::string::npos);
  EXPECT_NE(dump.find("\n     ConductivityType = 0\n"), std::string::npos);
}

}  // namespace
