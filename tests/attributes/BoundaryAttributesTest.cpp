/*
 * Edits ambient and radiation attributes through their data sets and compares them with what their
 * records say. An edit answers the data set that takes it back, and applying that one answers the
 * next, so undo and redo form a chain; for ambients, whole dumps before and after show that
 * nothing else has changed. The fake resolver supplies the transients by name and the species that
 * the model has. Further tests change one field of a record at a time to see which of them count
 * in a comparison.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "attributes/AttributeValues.h"
#include "attributes/PRJAmbientP.h"
#include "attributes/PRJRadiationP.h"
#include "attributes/PRJTransientP.h"
#include "datasets/AmbientDataSet.h"
#include "datasets/RadiationDataSet.h"
#include "support/AttributeEdits.h"
#include "support/FakeResolver.h"

namespace {

using zyndata::AmbientDataSet;
using zyndata::RadiationDataSet;

AmbientAttributeRecord ambientRecord(const char* name) {
  AmbientAttributeRecord record;
  initAmbientRecord(record, name);
  // Gives each species a value of its own. Species count from 1 and the array from 0, so species 6
  // starts with 0.01 * 5 = 0.05.
  for (std::size_t i = 0; i < record.concentrations.size(); ++i) record.concentrations[i] = 0.01f * float(i);
  record.wind = {{{1, 0}, {2, 0}, {3, 0}}};
  record.pressure = 5;
  return record;
}

std::string dumpOf(const PRJAmbientP& ambient) {
  std::ostringstream text;
  ambient.print(text);
  return text.str();
}

// The transients are members, so they outlive the ambients that the tests make and attach them to.
struct Ambients : testing::Test {
  FakeResolver resolver;
  PRJTransientP day = makeTransient("Day"), sun = makeTransient("Sun");

  Ambients() {
    resolver.addAttribute(AttributeType::transient, "Day", &day);
    resolver.addAttribute(AttributeType::transient, "Sun", &sun);
    resolver.productFacts.offersConcentrations = true;
    resolver.modelFacts.concentrations = {8, 9, 84};
  }
};

TEST_F(Ambients, TakeSpeciesWindAndTransientsInOneEditWithUndoAndRedo) {
  PRJAmbientP ambient(ambientRecord("Outside"), &day);
  const std::string before = dumpOf(ambient);
  const auto undo = edit<AmbientDataSet>(
      ambient,
      [&](AmbientDataSet& set) {
        // Species 1 is shown at first, and its value is 0.01 * 0 = 0.
        EXPECT_EQ(set.ambientConcentration.value, 0);
        EXPECT_TRUE(set.concentrationName.setValueFromString("concentration6"));
        // Goes to the species chosen on the line before, so the order of the two matters: 6 gets
        // 0.5 and 1 keeps its 0.
        set.ambientConcentration.setValue(0.5);
        set.externalVelocity[1].setValue(0.1);
        set.temperatureUnit.setValue(1);
        set.ambientTransient.setAttachment(&sun, false);
        // "Day" was the ambient transient until now; the edit moves it to the radiant one, which
        // was empty, and undo has to put both back.
        set.radiantTransient.setAttachment(&day, false);
      },
      &resolver);
  const std::string after = dumpOf(ambient);
  EXPECT_EQ(ambient.getConcentration(6), 0.5f);
  EXPECT_EQ(ambient.getConcentration(1), 0);
  EXPECT_EQ(ambient.getExternalVelocity(), (Vector3D{1, 0.1f, 3}));
  EXPECT_EQ(ambient.getAmbientTransient(), &sun);
  EXPECT_EQ(ambient.getRadiantTransient(), &day);

  // `undo` answers `redo`, that one `again`, and `again` leads back to the first state, so a step
  // has to work more than once.
  const auto redo = applyTo(ambient, *undo);
  EXPECT_EQ(dumpOf(ambient), before);
  EXPECT_EQ(ambient.getRadiantTransient(), nullptr);
  const auto again = applyTo(ambient, *redo);
  EXPECT_EQ(dumpOf(ambient), after);
  applyTo(ambient, *again);
  EXPECT_EQ(dumpOf(ambient), before);
}

TEST_F(Ambients, ShowASpeciesThatThereIs) {
  PRJAmbientP ambient(ambientRecord("Outside"));
  edit<AmbientDataSet>(
      ambient, [](AmbientDataSet& set) { set.concentrationName.setValueFromString("concentration6"); }, &resolver);
  // The species chosen by the first edit is no longer among those of the model when the next one
  // begins.
  resolver.modelFacts.concentrations = {9, 10};
  edit<AmbientDataSet>(
      ambient,
      [](AmbientDataSet& set) {
        // 0.01 is the value of species 2, so the data set has moved to one that exists instead of
        // showing the 0.05 of species 6.
        EXPECT_FLOAT_EQ(static_cast<float>(set.ambientConcentration.value), 0.01f);
        set.ambientConcentration.setValue(0.25);
      },
      &resolver);
  EXPECT_EQ(ambient.getConcentration(2), 0.25f);
  EXPECT_FLOAT_EQ(ambient.getConcentration(6), 0.05f);

  // A number that no species has: its value is left out, the rest is taken.
  edit<AmbientDataSet>(
      ambient,
      [](AmbientDataSet& set) {
        set.concentrationName.setStoredValue(20);
        set.ambientConcentration.setValue(0.75);
        set.gaugePressure.setValue(9);
      },
      &resolver);
  EXPECT_EQ(ambient.getPressure(), 9);
  // Goes through all fifteen species, since the value must not have landed under another number
  // either.
  for (uint32_t species = 1; species <= 15; ++species) EXPECT_NE(ambient.getConcentration(species), 0.75f);
}

TEST_F(Ambients, GoThroughTheirRecordAndAreCompared) {
  const AmbientAttributeRecord record = ambientRecord("Outside");
  PRJAmbientP ambient(record, &day, &sun);
  AmbientAttributeRecord read;
  // A record holds the identities of the transients, not pointers to them.
  EXPECT_TRUE(ambient.toRecord(read).radiantTransient == sun.getIdentity());
  EXPECT_TRUE(read.ambientTransient == day.getIdentity());
  EXPECT_EQ(read.concentrations, record.concentrations);
  EXPECT_TRUE(ambient.copy()->isEqual(ambient));

  using Change = void (*)(AmbientAttributeRecord&);
  // Each case changes one field of a copy. The unit does not count, and neither does a pressure
  // one float step above 5, while wind, the last species (0.14 against 0) and the solar switch do.
  const struct {
    Change change;
    bool isEqual;
  } cases[] = {{[](AmbientAttributeRecord& r) { r.temperatureUnit = 3; }, true},
               {[](AmbientAttributeRecord& r) { r.pressure = 5.0000005f; }, true},
               {[](AmbientAttributeRecord& r) { r.wind[2].value = 3.1f; }, false},
               {[](AmbientAttributeRecord& r) { r.concentrations[14] = 0; }, false},
               {[](AmbientAttributeRecord& r) { r.solarActive = 1; }, false}};
  for (const auto& [change, isEqual] : cases) {
    AmbientAttributeRecord other = record;
    change(other);
    EXPECT_EQ(ambient.isEqual(PRJAmbientP(other, &day, &sun)), isEqual) << &change - &cases[0].change;
  }
  // The records are the same here; the missing radiant transient alone makes the difference.
  EXPECT_FALSE(ambient.isEqual(PRJAmbientP(record, &day)));
  // Given no transients, this detaches both. The copies made above are gone by now, so the use
  // counts come down to 0.
  ambient.setFromRecord(record);
  EXPECT_EQ(day.getUseCount() + sun.getUseCount(), 0u);
  const std::string dump = dumpOf(ambient);
  EXPECT_NE(dump.find("\n             TemperatureValue = "), std::string::npos);
  EXPECT_TRUE(dump.ends_with(" Solar active : 0\n    No Ambient Transient\n    No Radiant Transient\n"));
}

TEST(PRJRadiationP, IsEditedDumpedAndCompared) {
  RadiationAttributeRecord record;
  initRadiationRecord(record, "Shiny");
  PRJRadiationP radiation(record);
  // Changed after the attribute was made: the unit of the tolerance does not count in the
  // comparison.
  record.toleranceUnit = 4;
  EXPECT_TRUE(radiation.isEqual(PRJRadiationP(record)));
  const auto undo = edit<RadiationDataSet>(radiation, [](RadiationDataSet& set) {
    // Hidden with the type that the record begins with; the edit then sets type and tolerance
    // together, and both are taken.
    EXPECT_EQ(set.subdividedSurfaceTolerance.visibility, zyndata::Visibility::hidden);
    set.surface.setValue(2);
    set.subdividedSurfaceTolerance.setValue(0.1);
  });
  EXPECT_EQ(radiation.getRadiationType(), 2u);
  EXPECT_EQ(radiation.getSubSurfTol(), 0.1f);
  EXPECT_FALSE(radiation.isEqual(PRJRadiationP(record)));
  std::ostringstream text;
  radiation.print(text);
  EXPECT_NE(text.str().find("\n        RadiationType = 2\n"), std::string::npos);
  applyTo(radiation, *undo);
  EXPECT_TRUE(radiation.isEqual(PRJRadiationP(record)));
}

}  // namespace
