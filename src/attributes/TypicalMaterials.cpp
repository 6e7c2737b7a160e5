/*
 * Holds a fixed set of materials as compile-time tables and writes them into material and finish
 * records. Each table entry joins a material with its surface finish, and fill is the one place
 * that copies an entry out, whether it was asked for by function or looked up by serial. The
 * serials are constants, so the same material is recognised wherever it was made. The setEMBlock
 * functions work apart from the tables: they replace the electromagnetic part of a record that
 * exists already, so they must run after the record is filled, or fill overwrites their values.
 */
#include "attributes/TypicalMaterials.h"

#include "base/Colour.h"

namespace {

// From the sixteen bytes as they lie in memory.
consteval zynserial serialInMemory(std::string_view bytes) {
  // Takes only lower-case digits; an upper-case letter would give a wrong value, not an error.
  const auto digit = [](char c) { return static_cast<uint32_t>(c <= '9' ? c - '0' : c - 'a' + 10); };
  zynserial serial;
  for (std::size_t i = 0; i < 16; ++i) {
    // The first byte becomes the lowest of its word, as on a little-endian machine: the digits
    // 01020304 give the word 0x04030201. The bytes are or-ed in, which relies on words that start
    // at zero.
    serial.words[i / 4] |= (digit(bytes[2 * i]) << 4 | digit(bytes[2 * i + 1])) << 8 * (i % 4);
  }
  return serial;
}

// A finish that leaves out the two display values has them as 0.
struct TypicalFinish {
  std::string_view name;
  zynserial serial;
  float emissivity;
  Colour colour;
  float displayAbsorptivity = 0, displayReflectivity = 0;
};

// The defaults describe a plain isotropic material, so an entry names only what departs from that.
// Designated initialisers must keep the order of these members. Density, specific heat and
// conductivity have no default of their own and would silently become 0 if left out.
struct TypicalMaterial {
  std::string_view name;
  zynserial serial;
  TypicalFinish finish;
  float density, specificHeat, conductivity;
  uint32_t conductivityType = ConductivityType::isotropic, legacyKind = LegacyConductivity::constant;
  float legacyCoefficient = 0, legacyReference = 0, directional = 0;
  ResistivityRecord resistivity{};
  uint32_t resistivityTemperatureUnit = 0;
  ElectromagneticRecord electromagnetic{};
};

// Only the first of the four permittivities is the material's; the others stay at 1. Members not
// named here take the defaults of the record.
constexpr ElectromagneticRecord dielectric(float permittivity) {
  return {.emReserved1 = 1, .relativePermittivity = {permittivity, 1, 1, 1}, .frequencyUnit = 0};
}

constexpr TypicalFinish polishedAluminium{.name = "Polished Plate Aluminium",
                                          .serial = serialInMemory("d2000000db541336a23684fdf07f8880"),
                                          .emissivity = 0.038f,
                                          .colour = {0.75, 0.75, 0.75},
                                          .displayAbsorptivity = 0.5f,
                                          .displayReflectivity = 1};
constexpr TypicalFinish polishedCopper{.name = "Polished Copper",
                                       .serial = serialInMemory("0c000000db541336a23684fdf07f8880"),
                                       .emissivity = 0.04f,
                                       .colour = {0.75, 0.75, 0},
                                       .displayAbsorptivity = 0.5f,
                                       .displayReflectivity = 1};
// Epoxy resin and alumina share this serial but not the emissivity, 0.9 against 0.89. The serial
// alone therefore does not tell which values a ceramic finish has.
constexpr TypicalFinish ceramic(float emissivity) {
  return {.name = "Ceramic",
          .serial = serialInMemory("ae000000db541336a23684fdf07f8880"),
          .emissivity = emissivity,
          .colour = {0.8, 0.8, 0.8}};
}
// Shared by both copper entries, so a change here reaches both.
constexpr ResistivityRecord copperResistivity{.resistivityKind = 1,
                                              .resistivity = 3.2e-8f,
                                              .resistivityCoeff = 8e-11f,
                                              .resistivityTref = 226.85f,
                                              .resistivityTlow = -163.15f,
                                              .resistivityThigh = 1076.85f};

// The only entry whose legacy kind is linear; the others keep the constant default.
constexpr TypicalMaterial silicon{.name = "Silicon (Pure)",
                                  .serial = serialInMemory("28000000b9204c47978600813a492114"),
                                  .finish = polishedAluminium,
                                  .density = 2330,
                                  .specificHeat = 700,
                                  .conductivity = 117.5f,
                                  .conductivityType = ConductivityType::legacy,
                                  .legacyKind = LegacyConductivity::linear,
                                  .legacyCoefficient = -0.42f,
                                  .legacyReference = 100,
                                  .resistivity = {.resistivity = 2930},
                                  .electromagnetic = dielectric(9.8f)};
constexpr TypicalMaterial copper{.name = "Copper (Pure)",
                                 .serial = serialInMemory("440000008848e83a638b151966d51c84"),
                                 .finish = polishedCopper,
                                 .density = 8930,
                                 .specificHeat = 385,
                                 .conductivity = 385,
                                 .resistivity = copperResistivity};
// Has the name, finish and thermal values of the other copper, but a serial of its own, so that
// the two remain different materials. What it adds is the electromagnetic part and the temperature
// unit of the resistivity.
constexpr TypicalMaterial copperForFields{
    .name = "Copper (Pure)",
    .serial = serialInMemory("8302000023eb0941b18cbf7476a8d458"),
    .finish = polishedCopper,
    .density = 8930,
    .specificHeat = 385,
    .conductivity = 385,
    .resistivity = copperResistivity,
    .resistivityTemperatureUnit = 2,
    .electromagnetic = {
        .electricConductivity = {5.8e7f, 1, 1, 1}, .magneticConductivity = {1, 1, 1, 1}, .frequencyUnit = 2}};
// The type is legacy but the legacy kind stays constant, with coefficient and reference at 0.
constexpr TypicalMaterial epoxyResin{.name = "Epoxy Resin (Typical)",
                                     .serial = serialInMemory("480000008848e83a638b151966d51c84"),
                                     .finish = ceramic(0.9f),
                                     .density = 1120,
                                     .specificHeat = 1400,
                                     .conductivity = 0.2f,
                                     .conductivityType = ConductivityType::legacy,
                                     .electromagnetic = dielectric(4)};
constexpr TypicalMaterial alumina{.name = "Alumina (Typical)",
                                  .serial = serialInMemory("3c0000008848e83a638b151966d51c84"),
                                  .finish = ceramic(0.89f),
                                  .density = 3970,
                                  .specificHeat = 765,
                                  .conductivity = 16,
                                  .resistivity = {.resistivity = 1e12f},
                                  .electromagnetic = dielectric(9.8f)};
// The finish bears the same name as the material, so only the serials tell them apart. The legacy
// kind stays constant although a coefficient and a reference are stored with it. The
// electromagnetic part is left at its defaults, which is also what setEMBlockPlasticPackage
// assigns.
constexpr TypicalMaterial plasticPackage{.name = "Typical Plastic Package",
                                         .serial = serialInMemory("fd0000003f3cde4e6500a26d5881464a"),
                                         .finish = {.name = "Typical Plastic Package",
                                                    .serial = serialInMemory("ff0000003f3cde4e6500a26d5881464a"),
                                                    .emissivity = 0.9f,
                                                    .colour = {0.4, 0.4, 0.4}},
                                         .density = 2000,
                                         .specificHeat = 395,
                                         .conductivity = 5,
                                         .conductivityType = ConductivityType::legacy,
                                         .legacyCoefficient = -0.42f,
                                         .legacyReference = 100,
                                         .directional = 1};
// Carries no permittivity: the 4.5 of this material comes only from setEMBlockFR4.
constexpr TypicalMaterial fr4{.name = "FR4",
                              .serial = serialInMemory("dd000000db541336a23684fdf07f8880"),
                              .finish = {.name = "FR4",
                                         .serial = serialInMemory("de000000db541336a23684fdf07f8880"),
                                         .emissivity = 0.9f,
                                         .colour = {0, 0.63, 0.33}},
                              .density = 1200,
                              .specificHeat = 880,
                              .conductivity = 0.3f};

// Overwrites both records as a whole pair, so that the material and the finish it refers to always
// fit together.
void fill(const TypicalMaterial& typical, MaterialAttributeRecord& material, SurfaceAttributeRecord& finish) {
  // The general initialisation comes first; after the assignments it could undo them. What the
  // table does not cover keeps the values from here.
  initMaterialRecord(material, nullptr);
  material.identity.setName(typical.name);
  material.identity.serial = typical.serial;
  // This is the link from material to finish. It must be the same serial that the finish record
  // gets below, or the reference would lead elsewhere.
  material.surfaceFinish.serial = typical.finish.serial;
  material.density = typical.density;
  material.specificHeat = typical.specificHeat;
  material.conductivityType = typical.conductivityType;
  material.legacyKind = typical.legacyKind;
  material.conductivity = typical.conductivity;
  material.legacyCoefficient = typical.legacyCoefficient;
  material.legacyReference = typical.legacyReference;
  // One number serves all directions: a plastic package gets 1 in each, the other materials 0.
  material.directional.fill(typical.directional);
  material.electromagnetic = typical.electromagnetic;
  material.resistivity = typical.resistivity;
  material.resistivityTemperatureUnit = typical.resistivityTemperatureUnit;
  // The tables have no separate value for the liquid, so it gets the same specific heat.
  material.phaseChange.liquidSpecificHeat = typical.specificHeat;

  // As with the material, the defaults go in before the values of the entry.
  initSurfaceRecord(finish, nullptr);
  finish.identity.setName(typical.finish.name);
  finish.identity.serial = typical.finish.serial;
  finish.emissivity = typical.finish.emissivity;
  finish.displayAbsorptivity = typical.finish.displayAbsorptivity;
  finish.displayReflectivity = typical.finish.displayReflectivity;
  finish.red = typical.finish.colour.getRed();
  finish.green = typical.finish.colour.getGreen();
  finish.blue = typical.finish.colour.getBlue();
}

}  // namespace

void initSiliconPureRecords(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish) {
  fill(silicon, material, finish);
}
void initCopperPureRecords(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish) {
  fill(copper, material, finish);
}
// Gives a material of the same name as initCopperPureRecords, but under another serial, with
// electromagnetic values as well.
void initCopperPureRecordsAlt(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish) {
  fill(copperForFields, material, finish);
}
void initEpoxyResinTypicalRecords(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish) {
  fill(epoxyResin, material, finish);
}
void initAluminaTypicalRecords(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish) {
  fill(alumina, material, finish);
}
void initTypicalPlasticPackageRecords(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish) {
  fill(plasticPackage, material, finish);
}
void initFR4Records(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish) { fill(fr4, material, finish); }

// Both records are filled even if only the finish matched. When nothing matches, neither is
// touched, so the caller's values survive a false result.
bool findTypicalRecords(const zynserial& serial, MaterialAttributeRecord& material, SurfaceAttributeRecord& finish) {
  // The order decides where a finish is shared, because the first match wins. The serial of
  // polished copper gives the copper without field values, and that of the ceramic finish gives
  // epoxy resin with emissivity 0.9, never alumina.
  for (const TypicalMaterial* const typical :
       {&silicon, &copper, &copperForFields, &epoxyResin, &alumina, &plasticPackage, &fr4}) {
    if (typical->serial != serial && typical->finish.serial != serial) continue;
    fill(*typical, material, finish);
    return true;
  }
  return false;
}

// Like the three below, assigns a whole new block, so members that are not named fall back to the
// defaults of the record and nothing of the earlier block remains.
void setEMBlockDefaults(MaterialAttributeRecord& material) { material.electromagnetic = {.emReserved1 = 1}; }
void setEMBlockPlasticPackage(MaterialAttributeRecord& material) { material.electromagnetic = {}; }
// Differs from the general defaults only in the first permittivity, 4.5.
void setEMBlockFR4(MaterialAttributeRecord& material) {
  material.electromagnetic = {.emReserved1 = 1, .relativePermittivity = {4.5f, 1, 1, 1}};
}
// Not quite the block of the copper table entry: the first magnetic conductivity is 0 here and 1
// there, so calling this after initCopperPureRecordsAlt changes that value.
void setEMBlockCopper(MaterialAttributeRecord& material) {
  material.electromagnetic = {
      .electricConductivity = {5.8e7f, 1, 1, 1}, .magneticConductivity = {0, 1, 1, 1}, .frequencyUnit = 2};
}
