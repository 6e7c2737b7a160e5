/*
 * Checks the grid settings, which exist three times, once for each axis, next to settings of the
 * grid as a whole. The direction decides whether the x settings stand for all axes or one axis is
 * shown by itself. Sizes are judged against the extent of the domain and against each other, and
 * they map to steps in fixed tables that the presets also use. After a change, updateVisibility or
 * updateSizeLimits has to run before the result can be read.
 */
#include <gtest/gtest.h>

#include "datasets/SystemGridDataSet.h"
#include "datasets/SystemGridSteps.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

using namespace zyndata;

namespace {

// updateSizeLimits comes last because the bounds depend on the extent and on both sizes set before
// it.
void fillAxis(SystemGridAxisData& axis, double extent, double minimumSize, double maximumSize) {
  axis.setExtent(extent);
  axis.minNoMaxSize.initValue(0);
  axis.minimumSize.initValue(minimumSize);
  axis.minimumNumber.initValue(22);
  axis.maximumSize.initValue(maximumSize);
  axis.smoothingValue.initValue(7);
  axis.updateSizeLimits();
}

// The names of the axes' settings that are shown, each with its axis.
std::string shown(const SystemGridDataSet& grid) {
  std::string names;
  std::vector<Property*> settings;
  grid.getProperties(settings);
  for (const Property* setting : settings) {
    // An empty qualifier marks a setting of the whole grid; those are left out, as only the axes
    // are of interest.
    if (setting->key.qualifier.empty() || setting->visibility != Visibility::shown) continue;
    names.append(setting->key.name).append(1, '.').append(setting->key.qualifier) += ' ';
  }
  return names;
}

}  // namespace

TEST(SystemGridDataSet, ShowsAllDirectionsAsOneOrOneAlone) {
  SystemGridDataSet grid;
  for (SystemGridAxisData& axis : grid.axes) fillAxis(axis, 1, 0.001, 0.1);
  auto& [x, y, z] = grid.axes;
  // Each change makes one setting differ between the axes. The x setting that stands for all then
  // reads mixed, while minimumSize is equal everywhere and stays loaded.
  y.minNoMaxSize.value = 1;
  z.maximumSize.value = 0.2;
  grid.updateVisibility();
  EXPECT_EQ(shown(grid), "minNoMaxSize.x minimumSize.x maximumSize.x ");
  EXPECT_EQ(x.minNoMaxSize.state, ValueState::mixed);
  EXPECT_EQ(x.maximumSize.state, ValueState::mixed);
  EXPECT_EQ(x.minimumSize.state, ValueState::loaded);

  // Only y remains. Its minNoMaxSize is 1, so the minimum number takes the place of the maximum
  // size, and smoothing adds its value.
  grid.direction.setValue(2);
  grid.smoothingOn.setValue(true);
  grid.updateVisibility();
  EXPECT_EQ(shown(grid), "minNoMaxSize.y minimumSize.y minimumNumber.y smoothingValue.y ");
  EXPECT_EQ(grid.version.visibility, Visibility::shown);
  y.refreshSpecVisibility(false);
  EXPECT_EQ(shown(grid), "minNoMaxSize.y minimumSize.y smoothingValue.y ");
}

TEST(SystemGridDataSet, StepsSizesByTheDomainAndKeepsThemApart) {
  SystemGridDataSet grid;
  SystemGridAxisData& axis = grid.axes[1];
  // The sizes are fractions of the extent 2: 0.430662525 percent and 30.68254809 percent, the
  // values of the coarse preset, which sit at steps 11 and 14.
  fillAxis(axis, 2, 2 * 0.430662525 / 100, 2 * 0.3068254809);
  EXPECT_EQ(axis.minimumSize.getStep(), 11u);
  EXPECT_EQ(axis.minimumNumber.getStep(), 20u);
  EXPECT_EQ(axis.maximumSize.getStep(), 14u);
  EXPECT_EQ(axis.smoothingValue.getStep(), 7u);
  // Each call must fail for the whole to be false: 0.7 is above the maximum of about 0.614, 0.008
  // is below the minimum of about 0.0086, and a number of 0 is too small.
  EXPECT_FALSE(axis.minimumSize.setValue(0.7) || axis.maximumSize.setValue(0.008) || axis.minimumNumber.setValue(0));
  EXPECT_TRUE(axis.minimumSize.setValue(0.5));
  // With the number in use, the maximum size no longer bounds the minimum, so 0.7 is now accepted
  // once the limits are renewed.
  axis.minNoMaxSize.setValue(1);
  axis.updateSizeLimits();
  EXPECT_TRUE(axis.minimumSize.setValue(0.7));
  EXPECT_FALSE(axis.maximumSize.setValue(0.4) || axis.smoothingValue.setValue(50.5));
}

TEST(SystemGridDataSet, HasPresetsAmongItsSteps) {
  const struct {
    const char* name;
    double minimumSize, maximumSize, minimumNumber;
  } cases[] = {{"none", 0.0008999999845400453, 100, 1},
               {"coarse", 0.430662525, 30.68254809, 15},
               {"medium", 0.193552775, 11.14510264, 38},
               {"fine", 0.055078619, 7.308546415, 60}};
  for (const auto& expected : cases) {
    SystemGridDataSet grid;
    unsigned code = 77;
    ASSERT_TRUE(grid.presetGridConstraints.setValueFromString(expected.name));
    // The call must succeed before the code is used as an index; it replaces the 77 set above.
    ASSERT_TRUE(grid.presetGridConstraints.getModifiedPreset(code));
    const GridPreset& preset = gridPresets[code];
    // A preset stores positions in the step tables, not sizes, so changing a table also changes
    // what the presets mean.
    EXPECT_EQ(minimumSizeSteps[preset.minimumSize], expected.minimumSize);
    EXPECT_EQ(maximumSizeSteps[preset.maximumSize], expected.maximumSize);
    EXPECT_EQ(minimumNumberSteps[preset.minimumNumber], expected.minimumNumber);
    EXPECT_EQ(preset.smoothingOn, code != PresetGridAction::noPreset);
  }
  EXPECT_EQ(minimumNumberSteps.back(), 100);
}

TEST(SystemGridDataSet, ShowsUnfinishedSettingsOnceTheUserWantsThem) {
  SystemGridDataSet grid;
  grid.updateVisibility();
  EXPECT_EQ(grid.automaticGridding.visibility, Visibility::hidden);
  // The switch is static and therefore shared by every grid, but a grid reacts to it only at its
  // next updateVisibility.
  SystemGridDataSet::setBetaEnabled(true);
  EXPECT_TRUE(SystemGridDataSet::getBetaEnabled());
  grid.updateVisibility();
  EXPECT_EQ(grid.automaticGridding.visibility, Visibility::shown);
  EXPECT_EQ(layoutOf(grid)[0],
            "systemGrid_SystemGrid: presetGridConstraints direction UNUSED_STRING minimumSize minimumSize minimumSize "
            "UNUSED_STRING minNoMaxSize minimumNumber maximumSize minNoMaxSize minimumNumber maximumSize minNoMaxSize "
            "minimumNumber maximumSize UNUSED_STRING automaticGridding UNUSED_STRING smoothingOn version "
            "smoothingValue smoothingValue smoothingValue UNUSED_STRING maximumAspectRatio totalNoOfCells");
}

TEST(DirectionEnum, CanWithholdAllDirectionsTogether) {
  DirectionEnum direction(1);
  EXPECT_TRUE(direction.setValue(0));
  // Withholding affects only 0, the choice of all directions; the single axes can still be picked.
  direction.setOverrideAllAvailable(false);
  EXPECT_FALSE(direction.setValue(0));
  EXPECT_TRUE(direction.setValue(3));
  int code = 0;
  EXPECT_TRUE(direction.getModifiedModelValue(code));
  EXPECT_EQ(code, 3);
  // A number that is no direction falls back to the first entry.
  EXPECT_EQ(DirectionEnum::indexFromModelValue(7), 0u);
}
