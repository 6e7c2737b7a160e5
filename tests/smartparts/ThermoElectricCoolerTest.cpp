// Thermo-electric coolers: what their halves carry, and how they are edited.
#include <gmock/gmock.h>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJTECThermalP.h"
#include "data/DataChangeRecord.h"
#include "datasets/TECDataSet.h"
#include "smartparts/GOTEC.h"
#include "support/FakeResolver.h"
#include "support/SettingsEdits.h"

namespace {

using testing::ElementsAre;
using zyndata::TECDataSet;

// initMaterialRecord comes first, since it fills the record that the next lines then change.
PRJMaterialP makeCeramic(float conductivity) {
  MaterialAttributeRecord record;
  initMaterialRecord(record, "Ceramic");
  record.conductivityType = ConductivityType::isotropic;
  record.conductivity = conductivity;
  return PRJMaterialP(record);
}

// The ceramic is declared before the cooler and so outlives it. A test that attaches a material of
// its own must put this one back before it ends, because the cooler lives longer than the locals
// of the test body.
struct Coolers : testing::Test {
  PRJMaterialP ceramic = makeCeramic(16);
  GOTEC cooler;

  Coolers() { cooler.attachAttribute(ceramic); }

  // Looks the half up through children() on each call, so a build that is due happens first and
  // the record is current. Index 0 is the hot side, 1 the other half.
  const TECThermalRecord& half(std::size_t i) {
    return cooler.children()[i]->getAttributeAs<PRJTECThermalP>(AttributeType::thermal)->getTECRecord();
  }
  float conductivityAlong(int direction) {
    return cooler.children()[0]
        ->getAttributeAs<PRJMaterialP>(AttributeType::material)
        ->getConductivityAt(direction, 20);
  }
  // Filled from the cooler as it stands, so whatever a test then stores in it is the difference to
  // the present state.
  std::unique_ptr<TECDataSet> sheet() {
    auto set = std::make_unique<TECDataSet>(nullptr);
    cooler.fillDataSet(*set);
    return set;
  }
  // Returns the set that takes the edit back; applying that in turn yields the one that repeats
  // it.
  std::unique_ptr<TECDataSet> apply(TECDataSet& next) {
    auto old = std::make_unique<TECDataSet>(nullptr);
    zyndata::DataChangeRecord record;
    cooler.applyDataSet(next, *old, record);
    return old;
  }
};

TEST_F(Coolers, PumpHeatFromTheColdHalfToTheHotOne) {
  ASSERT_EQ(cooler.children().size(), 3u);
  EXPECT_STREQ(cooler.children()[0]->getName(), "HotSide");
  // The halves meet at 0.00235, the middle of the height of 0.0047, with the hot side above.
  EXPECT_EQ(cooler.children()[0]->getBoxInParent().lo[2], 0.00235);
  EXPECT_EQ(cooler.children()[1]->getBoxInParent().hi[2], 0.00235);
  EXPECT_EQ(cooler.children()[2]->getBoxInParent().hi[2], 0.00235);
  EXPECT_TRUE(half(0).side == 5 && half(0).hotSideTemperature == 50 && half(0).power == 36.7);
  EXPECT_TRUE(half(1).side == 6 && half(1).hotSideTemperature == 25 && half(1).power == 33.4);
  // Across the stack the ceramic of 0.00075 is spread over the half's height of 0.00235, so 16
  // becomes about 5.1. Along the stack the value is 1000 whatever the ceramic.
  EXPECT_FLOAT_EQ(conductivityAlong(1), 16 * 0.00075 / 0.00235);
  EXPECT_EQ(conductivityAlong(3), 1000);
  EXPECT_FALSE(cooler.canAttachAttribute(AttributeType::thermal));
  EXPECT_FALSE(cooler.canAttachAttribute(AttributeType::surface, 1));
  // Surfaces are taken on face 6, an end of the stack, but not on the side face 1.
  EXPECT_TRUE(cooler.canAttachAttribute(AttributeType::surface, 6));

  PRJMaterialP better = makeCeramic(32);
  cooler.attachAttribute(better);
  EXPECT_FLOAT_EQ(conductivityAlong(1), 32 * 0.00075 / 0.00235);
  EXPECT_EQ(half(0).side, 5u);
  // The local material dies with the test body while the cooler still exists, so the fixture's
  // ceramic is put back first.
  cooler.attachAttribute(ceramic);
}

TEST_F(Coolers, ConductAlongEachAxisAsTheirCeramicDoes) {
  MaterialAttributeRecord record;
  initMaterialRecord(record, "Ceramic");
  record.conductivityType = ConductivityType::orthotropic;
  record.directional = {20, 10, 5};
  PRJMaterialP layered(record);
  cooler.attachAttribute(layered);
  EXPECT_FLOAT_EQ(conductivityAlong(1), 20 * 0.00075 / 0.00235);
  // The directional values are scaled one by one, 20 to about 6.4 and 10 to about 3.2; the 5 for
  // the third axis gives way to 1000.
  EXPECT_FLOAT_EQ(conductivityAlong(2), 10 * 0.00075 / 0.00235);
  EXPECT_EQ(conductivityAlong(3), 1000);
  cooler.attachAttribute(ceramic);
}

TEST_F(Coolers, GiveNewRatingsToTheirHalvesAtOnce) {
  const PRJTransfObj* const hot = cooler.children()[0].get();
  const auto next = sheet();
  next->operationalCurrent.setStoredValue(3);
  next->hotSide2.powerMax.setStoredValue(40);
  next->ceramicThickness.setStoredValue(0.001);
  const auto old = apply(*next);
  // The edit changes the existing half instead of building a new one.
  EXPECT_EQ(cooler.children()[0].get(), hot);
  // The second group of settings feeds half 0, which is the hot side.
  EXPECT_TRUE(half(0).operationalCurrent == 3 && half(0).power == 40);
  EXPECT_FLOAT_EQ(conductivityAlong(2), 16 * 0.001 / 0.00235);
  apply(*old);
  EXPECT_TRUE(half(0).operationalCurrent == 2.5 && half(0).power == 36.7);
}

// The first temperature must stay below the second, judged on the values after the whole edit. So
// 60 and 70 pass together although 60 alone would exceed the present 50. With 60 and 55 both are
// dropped, though 55 alone would pass, and equal values fail too.
TEST_F(Coolers, CompareTheTemperaturesThatAnEditLeaves) {
  const struct {
    double first, second, keptFirst, keptSecond;
  } cases[] = {{60, 70, 60, 70}, {10, 20, 10, 20}, {60, 55, 25, 50}, {50, 50, 25, 50}, {60, 50, 25, 50}};
  for (const auto& one : cases) {
    const auto next = sheet();
    // 25 and 50 are the present values, so they are left unset and don't count as edits.
    if (one.first != 25) next->hotSide1.hotSideTemperature.setStoredValue(one.first);
    if (one.second != 50) next->hotSide2.hotSideTemperature.setStoredValue(one.second);
    const auto old = apply(*next);
    const auto kept = cooler.getRecord().hotSideTemperatures;
    EXPECT_THAT(kept, ElementsAre(one.keptFirst, one.keptSecond));
    const auto redo = apply(*old);
    EXPECT_THAT(cooler.getRecord().hotSideTemperatures, ElementsAre(25, 50));
    const auto again = apply(*redo);
    EXPECT_EQ(cooler.getRecord().hotSideTemperatures, kept);
    // Back to 25 and 50, which the next case starts from.
    apply(*again);
  }
}

TEST_F(Coolers, TakeEveryEditBack) {
  int told = 0;
  // Takes a snapshot of the settings as text, so two states can be compared without knowing the
  // type of each setting.
  const auto read = [&] {
    std::vector<zyndata::Property*> settings;
    const auto set = sheet();
    set->getProperties(settings);
    std::vector<std::string> texts;
    for (const zyndata::Property* const setting : settings) setting->getStoredValueString(texts.emplace_back());
    return texts;
  };
  const int taken = countUndoneEdits([] { return std::make_unique<TECDataSet>(nullptr); },
                                     [&](TECDataSet& set) { cooler.fillDataSet(set); },
                                     [&](TECDataSet& next, TECDataSet& previous) {
                                       const auto before = read();
                                       zyndata::DataChangeRecord record;
                                       cooler.applyDataSet(next, previous, record);
                                       // Adds 1 when the edit changed a setting and 0 when it was
                                       // refused or had no effect.
                                       told += read() != before;
                                     },
                                     read, told);
  // Sets a floor, since a cooler that refused its edits would otherwise pass by having nothing to
  // undo.
  EXPECT_GE(taken, 18);
}

TEST_F(Coolers, ThinTheirCeramicWhenTheyGetThin) {
  // Two layers of 0.00075 would fill a height of 0.0015 completely, so resize refuses and leaves
  // the size alone.
  EXPECT_FALSE(cooler.resize({0.04, 0.04, 0.0015}));
  EXPECT_EQ(cooler.getRecord().size.z, 0.0047);
  cooler.adjustGlobalSize({0.04, 0.04, 0}, 0);
  EXPECT_EQ(cooler.getRecord().ceramicThickness, 0.00075);
  cooler.adjustGlobalSize({0.04, 0.04, 0.004}, 0);
  EXPECT_EQ(cooler.getRecord().ceramicThickness, 0.00075);
  cooler.adjustGlobalSize({0.04, 0.04, 0.001}, 0);
  // Unlike resize, this call makes room: at a height of 0.001 each layer shrinks to a quarter of
  // it, so the two take up half.
  EXPECT_EQ(cooler.getRecord().ceramicThickness, 0.00025);
  EXPECT_DOUBLE_EQ(cooler.getRecord().size.z, 0.001);

  // Breaks three settings at once, to show that validate() reports the problems together and
  // doesn't stop at the first: layers that fill the height, a first temperature above the second,
  // and a serial for the ceramic with no such material attached.
  TECRecord record;
  record.ceramicThickness = record.size.z / 2;
  record.hotSideTemperatures = {51, 50};
  record.ceramicMaterial.serial.words = {0, 0, 1, 1};
  EXPECT_THAT(GOTEC(record).validate(), ElementsAre(1, 2, 3));
  EXPECT_EQ(GOTEC(record).countPrimitives(), 0u);
}

// Copying and assigning share the ceramic attribute or settings but not the identity: the target
// gets a fresh serial, unlike its former one and unlike the source's.
TEST_F(Coolers, AreNeverOneAndTheSame) {
  const GOTEC copy(cooler);
  EXPECT_NE(copy.getSerial(), cooler.getSerial());
  EXPECT_EQ(copy.getCeramicMaterial(), &ceramic);
  GOTEC other;
  const ZYNSerial before = other.getSerial();
  other = cooler;
  EXPECT_TRUE(other.getSerial() != before && other.getSerial() != cooler.getSerial());
  cooler.rotateAboutAxis('y', 90);
  // The turn about y carries the stacking direction from z to x, the first axis. The hot side then
  // lies at x = 0.0047, and its point sits 1e-5 inside that face.
  EXPECT_EQ(cooler.getStackingAxis(), 1);
  EXPECT_NEAR(cooler.getHotSidePoint().x, 0.0047 - 1e-5, 1e-12);
}

}  // namespace
