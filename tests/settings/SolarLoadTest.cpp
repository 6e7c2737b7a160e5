/*
 * Tests the position of the sun, the strength of its direct beam, and the direction in which it
 * shines into a project. Angles are in degrees and times in seconds of the day. Later tests build
 * on the first: the project turns the angles into a vector by means of its north axis and gravity,
 * and the intensity is compared with the clear sky functions.
 */
#include <gtest/gtest.h>

#include <limits>

#include "project/Project.h"
#include "project/ProjectState.h"
#include "settings/SolarLoad.h"

namespace {

// 357 - 91.25 gives 265.75, a quarter of a year before day 357, when the noon sun stands overhead
// at the equator.
constexpr double noon = 43200, midsummer = 172, equinox = 357 - 365 / 4.0;

TEST(SolarLoad, FollowsTheSunThroughTheDay) {
  EXPECT_NEAR(solarZenithAngle(noon, equinox, 0), 0, 1e-4);
  EXPECT_NEAR(solarZenithAngle(noon, midsummer, 51.5), 28, 0.5);
  // At midnight the sun is below the horizon, and the angle is held at 90.
  EXPECT_EQ(solarZenithAngle(0, midsummer, 51.5), 90);
  EXPECT_NEAR(solarAzimuthAngle(noon, 51.5, midsummer), 180, 1e-6);
  EXPECT_NEAR(solarAzimuthAngle(6 * 3600, 0, equinox), 90, 0.1);
  // Azimuth runs from north through east. A late summer sun stands beyond due west, and as 274 and
  // 266 have the same sine, this would catch a result based on the sine alone.
  EXPECT_NEAR(solarAzimuthAngle(17 * 3600, 51.5, midsummer), 274, 0.1);
  EXPECT_EQ(solarAzimuthAngle(0, 51.5, midsummer), 0);
  // Whole days are dropped, also from negative times: 46800 - 86400 is -39600 and counts as 46800
  // again. Infinity cannot be reduced and gives 0.
  EXPECT_EQ(solarAzimuthAngle(noon + 1e9 * 86400, 51.5, midsummer), solarAzimuthAngle(noon, 51.5, midsummer));
  EXPECT_EQ(solarAzimuthAngle(noon + 3600 - 86400, 51.5, midsummer), solarAzimuthAngle(noon + 3600, 51.5, midsummer));
  EXPECT_EQ(solarAzimuthAngle(std::numeric_limits<double>::infinity(), 51.5, midsummer), 0);

  const double clear = clearSkyDirectBeam(0, 1, 0);
  EXPECT_GT(clear, 850);
  EXPECT_LT(clear, 1000);
  EXPECT_EQ(clearSkyDirectBeam(0, 1, 1), 0);
  EXPECT_NEAR(clearSkyDirectBeam(0, 1, 0.25), 0.75 * clear, 1e-9);
  // Between 85 and 90 degrees the beam fades in a straight line to nothing, so half way it has
  // half the strength it has at 85.
  EXPECT_NEAR(clearSkyDirectBeam(87.5, 1, 0), clearSkyDirectBeam(85, 1, 0) / 2, 1e-9);
  EXPECT_EQ(clearSkyDirectBeam(90, 1, 0), 0);
}

TEST(SolarLoad, ShinesDownwardsFromTheSouth) {
  Project project;
  ModelDataRecord model;
  model.northAxis = 2;
  model.latitude = 51.5;
  model.solarDay = 172;
  GravityRecord gravity;
  gravity.directionIndex = 5;
  // Sets both records again on each call, so changes made to model and gravity between calls take
  // effect.
  const auto direct = [&](Vector3D& direction) {
    project.modelData.setRecord(model);
    project.gravity.setRecord(gravity);
    return project.getSunDirection(direction);
  };
  Vector3D beam;
  EXPECT_EQ(direct(beam), 1);
  EXPECT_EQ(project.state.status, ProjectStatus::none);
  // Gravity along -z makes z point up, and y points north. The vector is the way the light
  // travels: from the south towards +y, and down.
  EXPECT_NEAR(beam.x, 0, 1e-6);
  EXPECT_GT(beam.y, 0.4);
  EXPECT_LT(beam.z, -0.8);
  EXPECT_NEAR(beam.length(), 1, 1e-9);

  model.solarTime = 9 * 3600;  // from the east, to which x points
  EXPECT_EQ(direct(beam), 1);
  EXPECT_LT(beam.x, -0.5);
  const Vector3D morning = beam;
  model.solarTime += 86400;
  EXPECT_EQ(direct(beam), 1);
  EXPECT_EQ(project.state.status, ProjectStatus::sunTimeReduced);
  EXPECT_NEAR(beam.x, morning.x, 1e-5);

  gravity.directionIndex = 2;  // along the north axis
  EXPECT_EQ(direct(beam), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::noSunPosition);
  // Gravity still lies along the north axis here, yet the status is that of a sun below the
  // horizon, so that is tested first.
  for (const float time : {0.0f, std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::infinity()}) {
    model.solarTime = time;
    EXPECT_EQ(direct(beam), 0);
    EXPECT_EQ(project.state.status, ProjectStatus::sunBelowHorizon);
  }
}

TEST(SolarLoad, TakesTheUsersIntensityOrThatOfTheClouds) {
  ModelDataRecord model;
  model.solarIntensity = 321;
  model.cloudiness = 0.5;
  EXPECT_EQ(computeSolarIntensity(model), 321);
  // From here the 321 is ignored and the beam is computed, halved by the clouds. The expected
  // value uses the defaults of the record: noon, day 0 and latitude 0.
  model.byCloudiness = 1;
  EXPECT_NEAR(computeSolarIntensity(model), clearSkyDirectBeam(solarZenithAngle(noon, 0, 0), 0, 0.5), 1e-9);

  SolarLoad load;
  zyndata::SolarResults results;
  load.compute({.latitude = 51.5, .day = 172, .time = noon}, results);
  EXPECT_NEAR(results.altitude, 62, 0.5);
  EXPECT_NEAR(results.azimuth, 180, 1e-6);
  EXPECT_GT(results.intensity, 700);

  model.latitude = 51.5;
  model.solarDay = 172;
  PRJModelData settings(model);
  zyndata::SolarDataSet sheet(nullptr);
  settings.fillSolarDataSet(sheet);
  // The sheet must show the same altitude as the direct computation, about 90 - 28 degrees.
  EXPECT_NEAR(sheet.solarAltitude.value, results.altitude, 1e-5);
}

}  // namespace
