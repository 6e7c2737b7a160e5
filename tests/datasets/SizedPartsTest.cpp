/*
 * Checks data sets of sized parts and sub-domains one at a time, mostly without a resolver behind
 * them. A test sets values or flags, calls the data set's update method, and then reads back which
 * settings are shown, how the layout groups them, or whether a new value is accepted. The update
 * call comes between change and check, since visibility follows the values only from then on.
 * Limits are probed close to their edge, so several refused numbers lie exactly on the bound.
 */
#include <gmock/gmock.h>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/EnclosureDataSet.h"
#include "datasets/HoleDataSet.h"
#include "datasets/HoledCuboidDataSet.h"
#include "datasets/InitialSubDomainDataSet.h"
#include "datasets/ResistanceObjectDataSet.h"
#include "datasets/SlopingBlockDataSet.h"
#include "datasets/TECDataSet.h"
#include "support/FakeResolver.h"
#include "support/SearchList.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;
using testing::Not;

namespace {

// What a user sees of a data set's own settings.
std::vector<std::string_view> shown(const DataSet& set) {
  // getProperties appends to the vector and hands out pointers to the set's own members, so they
  // are good only while the set lives.
  std::vector<Property*> all;
  set.getProperties(all);
  std::vector<std::string_view> keys;
  for (const Property* setting : all) {
    // Ids 147 to 199 are taken as the set's own; settings with ids outside that window are
    // skipped, and so are the unit selectors inside it.
    const bool isOwn = setting->propertyId >= 147 && setting->propertyId < 200 && setting->valueType != ValueType::unit;
    // A read-only setting does not count here, because its visibility is a value of its own and
    // not shown.
    if (isOwn && setting->valid && setting->visibility == Visibility::shown) keys.push_back(setting->key.name);
  }
  return keys;
}

}  // namespace

TEST(SizedParts, CanBeSearched) {
  EXPECT_EQ(countSearchable<TECDataSet>(), 16u);
  EXPECT_EQ(countSearchable<HoledCuboidDataSet>(), 8u);
  EXPECT_EQ(countSearchable<EnclosureDataSet>(), 6u);
  EXPECT_EQ(countSearchable<SlopingBlockDataSet>(), 8u);
  EXPECT_EQ(countSearchable<HoleDataSet>(), 10u);
  EXPECT_EQ(countSearchable<ResistanceObjectDataSet>(), 2u);
}

TEST(TECDataSet, TellsItsHotSidesApart) {
  TECDataSet set(nullptr);
  std::vector<Property*> all;
  set.getProperties(all);
  // Both hot sides own a setting with the key name currentMax, so only the qualifier tells which
  // of them was found.
  const auto named = std::ranges::find_if(all, [](const Property* setting) {
    return setting->key.name == "currentMax" && setting->key.qualifier == "hotSide1";
  });
  ASSERT_NE(named, all.end());
  // The write goes through the pointer from the list and must land in the member itself: hotSide1
  // then holds 2 while hotSide2 still has no value.
  EXPECT_TRUE((*named)->setValueFromString("2"));
  EXPECT_EQ(set.hotSide1.currentMax.value, 2);
  EXPECT_FALSE(set.hotSide2.currentMax.hasValue());
  // An invalid setting drops out of the layout, so deltaTempMax is missing from the hotSide2 line
  // below but stays in the hotSide1 line.
  set.hotSide2.deltaTempMax.setValid(false);
  const auto layout = layoutOf(set);
  EXPECT_EQ(layout[1], "constructionData_TEC: UNSEEN_STRING operationalCurrent ceramicThickness ceramicMaterial");
  EXPECT_EQ(layout[2], "hotSide1_TEC: hotSideTemperature powerMax deltaTempMax currentMax voltageMax");
  EXPECT_EQ(layout[3], "hotSide2_TEC: hotSideTemperature powerMax currentMax voltageMax");
}

TEST(TECDataSet, FitsItsPlatesAndTemperatures) {
  TECDataSet set(nullptr);
  set.ownSize[2].initValue(0.004);
  set.ceramicThickness.initValue(0.001);
  set.hotSide1.hotSideTemperature.initValue(25);
  set.hotSide2.hotSideTemperature.initValue(50);
  set.updateVisibility();
  // Two plates have to leave room within the overall 0.004: twice 0.002 uses all of it and is
  // refused, while twice 0.0019 is 0.0038 and fits.
  EXPECT_FALSE(set.ceramicThickness.setValue(0.002));
  EXPECT_TRUE(set.ceramicThickness.setValue(0.0019));
  // The same rule from the other side: plates of 0.001 already take up 0.002, so the overall size
  // has to be larger than that.
  EXPECT_FALSE(set.ownSize[2].setValue(0.002));
  // Side 1 must stay strictly below side 2, so neither takes the other's value, 50 or 25. Absolute
  // zero itself, -273.15, is still allowed.
  EXPECT_FALSE(set.hotSide1.hotSideTemperature.setValue(50));
  EXPECT_TRUE(set.hotSide1.hotSideTemperature.setValue(-273.15));
  EXPECT_FALSE(set.hotSide2.hotSideTemperature.setValue(25));
}

TEST(HoledCuboidDataSet, IsAWallOrABlockWithHoles) {
  // One class serves three roles: the wall layout is the default, setBlockWithHoles swaps in the
  // block's settings, and disableAll removes the construction group with its heading.
  HoledCuboidDataSet wall(nullptr), block(nullptr), solid(nullptr);
  EXPECT_EQ(layoutOf(wall)[1], "constructionData_EnclosureWall: sideExists modelingLevel wallThickness");
  block.setBlockWithHoles();
  EXPECT_EQ(layoutOf(block)[1], "constructionData_HoledCuboid: UNSEEN_STRING holeDirection collapseTo");
  solid.disableAll();
  EXPECT_THAT(layoutOf(solid), Not(testing::Contains(testing::StartsWith("constructionData"))));

  wall.sideExists.initValue(true);
  // With false the existence of the side can be seen but not edited, while the thickness stays
  // open; the call with true further down makes the switch editable again.
  wall.updateWallVisibility(false);
  EXPECT_EQ(wall.sideExists.visibility, Visibility::readOnly);
  EXPECT_EQ(wall.wallThickness.visibility, Visibility::shown);
  // Level 2 has no use for a thickness, so the next update hides it although the side still
  // exists.
  wall.modelingLevel.setStoredFromModelValue(2);
  wall.updateWallVisibility(true);
  EXPECT_EQ(wall.sideExists.visibility, Visibility::shown);
  EXPECT_EQ(wall.wallThickness.visibility, Visibility::hidden);
  // Once the side is gone its modeling level is hidden too, so the existence switch governs the
  // settings after it.
  wall.sideExists.setValue(false);
  wall.updateWallVisibility(true);
  EXPECT_EQ(wall.modelingLevel.visibility, Visibility::hidden);
}

TEST(EnclosureDataSet, HoldsItsWallsWithinAnExternalSize) {
  EnclosureDataSet set(nullptr);
  EXPECT_EQ(layoutOf(set)[1], "constructionData_Enclosure: sizeDefinition UNSEEN_STRING modelingLevel wallThickness");
  EXPECT_EQ(set.modelingLevel.getValueList().size(), 2u);
  // Both bounds exclude their own value: 0.03 is refused for the third size and 0.005 for the
  // thickness. Once they are cleared, a size far below 0.03 and a thickness far above 0.005 go in.
  set.setExternalSizeLimits(0.02, 0.02, 0.03, 0.005);
  EXPECT_FALSE(set.ownSize[2].setValue(0.03));
  EXPECT_FALSE(set.wallThickness.setValue(0.005));
  set.clearExternalSizeLimits();
  EXPECT_TRUE(set.ownSize[2].setValue(0.001));
  EXPECT_TRUE(set.wallThickness.setValue(1e30));
}

TEST(SlopingBlockDataSet, ShowsWhatGivesItsSlope) {
  SlopingBlockDataSet set(nullptr);
  set.updateVisibility();
  EXPECT_THAT(shown(set),
              ElementsAre("modelingLevel", "widthX0", "defineUsing", "lengthY0Verbose", "angle", "thicknessZ0"));
  // The choice swaps one pair of settings for another: lengthY0Verbose and angle make way for
  // opposite and adjacent at the same place, but only after the next updateVisibility.
  set.defineUsing.setValueFromString("sides");
  set.updateVisibility();
  EXPECT_THAT(shown(set),
              ElementsAre("modelingLevel", "widthX0", "defineUsing", "opposite", "adjacent", "thicknessZ0"));
  // The entered angle is read in the chosen unit, and a right angle is about 1.5708 rad, so 1.571
  // is too much and 1.57 is just below.
  set.angleUnit.setValueFromString("rad");
  EXPECT_FALSE(set.angle.setValue(1.571));
  EXPECT_TRUE(set.angle.setValue(1.57));
}

TEST(HoleDataSet, NamesTheAxesOfItsPlane) {
  // Four settings share two numbers here: both length settings exchange with length, both width
  // settings with width. Only the edited one may write back. With direction 2, holeLengthX brings
  // 0.3 and holeLengthY still holds 0.1, which must not overwrite it.
  struct TestHole {
    void exchange(Exchange& x, DataSet& all) {
      auto& set = dynamic_cast<HoleDataSet&>(all);
      x(set.holeLengthX, length);
      x(set.holeLengthY, length);
      x(set.holeWidthY, width);
      x(set.holeWidthZ, width);
    }
    double length = 0.1, width = 0.2;
  } hole;
  // The direction is the axis that the two sizes leave out: 1 leaves out X, so the length runs
  // along Y and the width along Z.
  const struct {
    unsigned direction;
    std::string_view length, width;
  } cases[] = {{1, "holeLengthY", "holeWidthZ"}, {2, "holeLengthX", "holeWidthZ"}, {3, "holeLengthX", "holeWidthY"}};
  for (const auto& [direction, length, width] : cases) {
    HoleDataSet set(nullptr), undo(nullptr), redo(nullptr);
    fill(hole, set);
    set.updateVisibility();
    set.updateSizeVisibility(direction);
    EXPECT_THAT(shown(set), ElementsAre(length, width, "holeReplaceWith"));
    (direction == 1 ? set.holeLengthY : set.holeLengthX).setValue(0.3);
    DataChangeRecord record;
    // The blank undo set collects the values that the edit replaces, so applying it in turn brings
    // back 0.1.
    apply(hole, set, undo, record);
    EXPECT_EQ(hole.length, 0.3);
    apply(hole, undo, redo, record);
    EXPECT_EQ(hole.length, 0.1);
  }
}

TEST(HoleDataSet, ShowsWhatTakesItsPlace) {
  // Replacement 0 needs no further settings, 1 asks for a material and 2 for a resistance. Level 2
  // drops position and thickness again.
  const struct {
    int replacement, level;
    std::vector<std::string_view> settings;
  } cases[] = {{0, 0, {}},
               {1, 0, {"holeMaterial", "holeModelLevel", "holePosition", "holeThickness"}},
               {1, 2, {"holeMaterial", "holeModelLevel"}},
               {2, 1, {"holeResistance", "holeModelLevel", "holePosition", "holeThickness"}}};
  for (const auto& [replacement, level, settings] : cases) {
    HoleDataSet set(nullptr);
    set.holeReplaceWith.initFromModelValue(replacement);
    set.holeModelLevel.initFromModelValue(level);
    set.updateVisibility();
    // Direction 0 shows neither a length nor a width, so the expected list can start with
    // holeReplaceWith.
    set.updateSizeVisibility(0);
    std::vector<std::string_view> expected{"holeReplaceWith"};
    expected.insert(expected.end(), settings.begin(), settings.end());
    EXPECT_EQ(shown(set), expected);
  }
}

TEST(InitialSubDomainDataSet, ShowsWhatTheModelSolves) {
  FakeResolver resolver;
  // The concentrations are given by variable number and not by position: 8 shows up as
  // concentration1 and 84 as concentration6.
  resolver.modelFacts = {.solutionType = 1, .laminar = true, .concentrations = {8, 84}};
  InitialSubDomainDataSet set(&resolver);
  set.updateVisibility();
  EXPECT_THAT(shown(set), ElementsAre("pressure", "xVelocity", "yVelocity", "zVelocity", "density", "concentration1",
                                      "concentration6"));
  // Assigning a whole new struct also puts solutionType and laminar back to their defaults, which
  // is why temperature appears and density goes.
  resolver.modelFacts = {.solvesTurbulence = true, .concentrations = {}};
  set.updateVisibility();
  EXPECT_THAT(shown(set), ElementsAre("pressure", "xVelocity", "yVelocity", "zVelocity", "temperature", "turbVis",
                                      "kETurb", "dissTurb"));
  // Type 2 leaves temperature alone, even though solvesTurbulence is still true from the step
  // before.
  resolver.modelFacts.solutionType = 2;
  set.updateVisibility();
  EXPECT_THAT(shown(set), ElementsAre("temperature"));

  // The lookup works without the model solving for the variable, as the concentrations are empty
  // by now; an unknown number such as 13 gives null.
  EXPECT_EQ(set.getConcentrationProperty(84), set.getProperty(169));
  EXPECT_EQ(set.getConcentrationProperty(13), nullptr);
  EXPECT_FALSE(set.getConcentrationProperty(8)->setValue(1.0001));
  const std::string group = layoutOf(set)[1];
  // The layout ignores visibility: only temperature is shown at this point, yet the hidden
  // settings are listed as well.
  EXPECT_TRUE(
      group.starts_with("initialValues_SubDomain: pressure xVelocity yVelocity zVelocity temperature kETurb "
                        "dissTurb concentration1 concentration2"));
  EXPECT_TRUE(group.ends_with("concentration15 density turbVis"));
}

TEST(ResistanceObjectDataSet, TiltsAboutTheAxesInItsPlane) {
  ResistanceObjectDataSet set(nullptr);
  set.updateRotationVisibility(3, true);
  EXPECT_EQ(set.about.getValueList().size(), 3u);
  // The flag hides both settings whatever the direction, and it takes effect with the
  // updateRotationVisibility call that follows it.
  set.setModeFlag(true);
  set.updateRotationVisibility(2, false);
  EXPECT_FALSE(set.about.offers(3));
  EXPECT_THAT(shown(set), testing::IsEmpty());
  set.setModeFlag(false);
  set.updateRotationVisibility(2, false);
  EXPECT_THAT(shown(set), ElementsAre("rotate", "about"));
  EXPECT_EQ(layoutOf(set)[1], "rotationData_ResistanceObject: rotate about");
  // In radians the bound lies between 1.5 and 1.6, in keeping with a right angle, and negative
  // tilts are accepted.
  set.angleUnit.setValueFromString("rad");
  EXPECT_TRUE(set.rotate.setValue(-1.5));
  EXPECT_FALSE(set.rotate.setValue(1.6));
}
