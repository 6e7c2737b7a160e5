/*
 * Checks the built-in materials and the presets of their electromagnetic fields. An init function
 * fills a material record together with the record of its surface finish; the test then wraps them
 * in the classes that read them, first the finish and then the material that points to it. The
 * presets work on a bare material record, so they are read back from its fields directly.
 */
#include <gtest/gtest.h>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/TypicalMaterials.h"

namespace {

TEST(TypicalMaterials, ConductAndMeltAsTheyShould) {
  // One row for each init function. The two copper rows agree in all values and differ only in the
  // first word of the serial, so that word is what tells the two records apart.
  const struct {
    void (*init)(MaterialAttributeRecord&, SurfaceAttributeRecord&);
    const char *name, *finish;
    uint32_t firstWord;
    float at0, resistivityAt0, permittivity, emissivity;
  } cases[] = {
      {initSiliconPureRecords, "Silicon (Pure)", "Polished Plate Aluminium", 0x28, 159.5f, 2930, 9.8f, 0.038f},
      {initCopperPureRecords, "Copper (Pure)", "Polished Copper", 0x44, 385, 1.3852e-8f, 1, 0.04f},
      {initCopperPureRecordsAlt, "Copper (Pure)", "Polished Copper", 0x283, 385, 1.3852e-8f, 1, 0.04f},
      {initEpoxyResinTypicalRecords, "Epoxy Resin (Typical)", "Ceramic", 0x48, 0.2f, 0, 4, 0.9f},
      {initAluminaTypicalRecords, "Alumina (Typical)", "Ceramic", 0x3c, 16, 1e12f, 9.8f, 0.89f},
      {initTypicalPlasticPackageRecords, "Typical Plastic Package", "Typical Plastic Package", 0xfd, 5, 0, 1, 0.9f},
      {initFR4Records, "FR4", "FR4", 0xdd, 0.3f, 0, 1, 0.9f}};
  // The names bind to the fields by position, so a field added to the struct needs its name here
  // at the same place.
  for (const auto& [init, name, finishName, firstWord, at0, resistivityAt0, permittivity, emissivity] : cases) {
    SCOPED_TRACE(name);
    MaterialAttributeRecord record;
    SurfaceAttributeRecord finishRecord;
    init(record, finishRecord);
    // The finish has to exist before the material, which receives its address, and being declared
    // first it also outlives it.
    PRJSurfaceP finish(finishRecord);
    const PRJMaterialP material(record, &finish);
    EXPECT_STREQ(material.getName(), name);
    EXPECT_EQ(record.identity.serial.words[0], firstWord);
    // The material record refers to its finish by serial, so the two records must be filled as a
    // pair.
    EXPECT_EQ(record.surfaceFinish.serial, finishRecord.identity.serial);
    EXPECT_EQ(material.getAvailabilityMask(), availabilityUnset);
    // The tolerance is absolute, so it is loose for the resin's 0.2 and tight for copper's 385.
    EXPECT_NEAR(material.getConductivityAt(1, 0), at0, 1e-4);
    EXPECT_FLOAT_EQ(material.getResistivityAt(0), resistivityAt0);
    EXPECT_EQ(record.electromagnetic.relativePermittivity[0], permittivity);
    // Liquid and solid share one specific heat in all these materials, and they share the start of
    // melting too.
    EXPECT_EQ(material.getPhaseChange().liquidSpecificHeat, material.getSpecificHeat());
    EXPECT_EQ(material.getPhaseChange().getMeltStartTemperature(), 49.5);
    EXPECT_STREQ(finish.getName(), finishName);
    EXPECT_EQ(finish.getEmissivity(), emissivity);
    EXPECT_EQ(finish.getColour().getIndex(), 0);
  }
}

TEST(TypicalMaterials, TakePresetsForFields) {
  // A preset sets the whole group of fields, not just those in which it differs from the others;
  // only copper has a conductivity, and another frequency unit with it.
  const struct {
    void (*set)(MaterialAttributeRecord&);
    uint32_t reserved;
    float permittivity, conductivity;
    uint32_t frequencyUnit;
  } cases[] = {{setEMBlockDefaults, 1, 1, 0, 3},
               {setEMBlockPlasticPackage, 0, 1, 0, 3},
               {setEMBlockFR4, 1, 4.5f, 0, 3},
               {setEMBlockCopper, 0, 1, 5.8e7f, 2}};
  for (const auto& [set, reserved, permittivity, conductivity, frequencyUnit] : cases) {
    MaterialAttributeRecord record;
    // A value that is not the expected 0, so that the check below fails if a preset leaves the
    // field alone.
    record.electromagnetic.impedance = 5;
    set(record);
    const ElectromagneticRecord& em = record.electromagnetic;
    EXPECT_EQ(em.emReserved1, reserved);
    EXPECT_EQ(em.relativePermittivity[0], permittivity);
    EXPECT_EQ(em.electricConductivity[0], conductivity);
    EXPECT_EQ(em.frequencyUnit, frequencyUnit);
    EXPECT_EQ(em.impedance, 0);
  }
}

}  // namespace
