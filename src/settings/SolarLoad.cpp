/*
 * Computes where the sun stands from time, day and latitude, and how strong its direct beam is
 * from the zenith angle. Angles come from a `Sun`, which works in radians; the free functions turn
 * them into degrees or into a vector of the model. A sun below the horizon counts as one at
 * altitude 0, so its zenith angle is 90 and its beam fades to nothing. The azimuth needs a time
 * folded into one day first, the altitude does not.
 */
#include "settings/SolarLoad.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/Axis.h"
#include "base/NearlyEqual.h"

namespace {

constexpr double pi = std::numbers::pi, secondsPerDay = 86400, daysPerYear = 365;

double toRadians(double degrees) { return degrees * pi / 180; }
double toDegrees(double radians) { return radians * 180 / pi; }

// A time beyond the day is one of a later day, and one before it of an earlier day.
double withinDay(double time) {
  // The negated test also hands back a time that is no number.
  if (!(time > secondsPerDay || time < 0)) return time;
  const double rest = std::fmod(time, secondsPerDay);
  // `fmod` keeps the sign: 90000 gives 3600, while -3600 stays negative and becomes 82800. Whole
  // days leave 0 and become 86400, the end of a day.
  return rest > 0 ? rest : rest + secondsPerDay;
}

struct Sun {
  double time, latitude;   // the latitude in radians
  double declinationSine;  // with the opposite sign
  double altitudeSine;     // negative below the horizon

  Sun(double time, double day, double latitude) : time(time), latitude(toRadians(latitude)) {
    constexpr double sineOfTilt = 0.3987490689252462, winterSolstice = 357;
    // Largest on day 357, when the declination itself is lowest. The minus in `altitudeSine` and
    // the plus in `getAzimuth` count on this sign.
    declinationSine = sineOfTilt * std::cos(2 * pi * (day - winterSolstice) / daysPerYear);
    // Noon, 43200 s, gives 0, and 21600 s gives -pi / 2.
    const double hourAngle = (time / 3600 - 12) * pi / 12;
    altitudeSine = std::sqrt(1 - declinationSine * declinationSine) * std::cos(this->latitude) * std::cos(hourAngle) -
                   std::sin(this->latitude) * declinationSine;
  }

  bool isUp() const { return altitudeSine >= 0; }  // not when an input is no number
  // Rounding may push the sine past 1, where `asin` has no result.
  double getAltitude() const { return std::asin(std::clamp(altitudeSine, 0.0, 1.0)); }
  double getAzimuth() const {
    const double altitude = getAltitude(), size = std::cos(latitude) * std::cos(altitude);
    // At a pole, or with the sun overhead, the division below would have no meaning.
    if (nearlyZero(size)) return 0;
    const double cosine = (declinationSine + std::sin(latitude) * std::sin(altitude)) / size;
    const double fromSouth = std::acos(std::clamp(cosine, -1.0, 1.0));
    // `acos` cannot tell east from west, but the time can: before noon the sun is in the east.
    return time / 3600 < 12 ? pi - fromSouth : pi + fromSouth;
  }
};

}  // namespace

double solarZenithAngle(double time, double day, double latitude) {
  // The time needs no folding, since the hour angle enters through a cosine that repeats daily.
  return 90 - toDegrees(Sun(time, day, latitude).getAltitude());
}

// Latitude comes before the day here, unlike in `solarZenithAngle`; both are doubles, so a swap
// compiles.
double solarAzimuthAngle(double time, double latitude, double day) {
  const Sun sun(withinDay(time), day, latitude);
  const double azimuth = sun.isUp() ? sun.getAzimuth() : 0;
  // A noon sun in the north comes out as 2 * pi, which is 0 again.
  return azimuth < 2 * pi ? toDegrees(azimuth) : 0;
}

// The sun's intensity outside the atmosphere, times what air, ozone, gases, water vapour and dust let through.
double clearSkyDirectBeam(double zenith, double day, double cloudiness) {
  constexpr double fadeStart = 85, visibility = 50, solarConstant = 1367, beamFactor = 0.975;
  double fade = 1;
  if (zenith > fadeStart) {
    // At 88 degrees the beam is that of 85 degrees times 0.4. The share must be taken before
    // `zenith` is overwritten.
    fade = (90 - zenith) / (90 - fadeStart);
    zenith = fadeStart;
  }
  // The path through the air: about 1 for an overhead sun, 2 at 60 degrees and 10 at 85.
  const double air = 1 / (std::cos(toRadians(zenith)) + 0.15 * std::pow(93.9 - zenith, -1.253));
  const double ozone = 0.34 * air;
  const double throughAir = std::exp(-0.0903 * std::pow(air, 0.84) * (1 + air - std::pow(air, 1.01)));
  const double throughOzone = 1 - 0.1611 * ozone * std::pow(1 + 139.48 * ozone, -0.3035) -
                              0.002715 * ozone / (1 + 0.044 * ozone + 0.0003 * ozone * ozone);
  const double throughGases = std::exp(-0.0127 * std::pow(air, 0.26));
  const double throughWater = 1 - 2.4959 * air / (std::pow(1 + 79.034 * air, 0.6828) + 6.385 * air);
  const double throughDust = std::pow(0.97 - 1.265 * std::pow(visibility, -0.66), std::pow(air, 0.9));
  const double distance = 1 + 0.034 * std::cos(2 * pi * day / daysPerYear);
  return throughAir * throughOzone * throughGases * throughWater * throughDust * fade * (1 - cloudiness) * distance *
         solarConstant * beamFactor;
}

SunDirection computeSunDirection(const ModelDataRecord& model, const GravityRecord& gravity, Vector3D& direction) {
  const double time = withinDay(model.solarTime);
  const Sun sun(time, model.solarDay, model.latitude);
  if (!sun.isUp()) return SunDirection::belowHorizon;
  constexpr int alongAxis = 1;
  const int up = gravity.directionIndex / 2, north = axisToIndex(model.northAxis);
  // The index needs its own test, as -1 / 2 is 0 and would pass for the first axis.
  const bool isUpKnown = gravity.gravityOption == alongAxis && gravity.directionIndex >= 0 && up < 3;
  if (!isUpKnown || up == north) return SunDirection::upUnknown;

  const double sign = gravity.directionIndex % 2 == 0 ? 1 : -1;
  const double altitude = sun.getAltitude(), azimuth = sun.getAzimuth() - toRadians(model.northAngle);
  // The beam travels away from the sun: one in the south, at azimuth pi, sends it north.
  const double northwards = -std::cos(azimuth) * std::cos(altitude);
  const double sideways = sign * std::cos(altitude) * std::sin(azimuth);
  const int next = cyclicIndex(up, 1), last = cyclicIndex(up, 2);
  direction[up] = sign * std::sin(altitude);
  direction[next] = next == north ? northwards : sideways;
  // The sideways axis changes its sense when north is the next axis instead of the last, which
  // keeps the axes equally handed.
  direction[last] = next == north ? -sideways : northwards;
  // Folding leaves a time within the day untouched, so comparing doubles exactly is enough.
  return time == model.solarTime ? SunDirection::known : SunDirection::knownOfLaterDay;
}

double computeSolarIntensity(const ModelDataRecord& model) {
  if (model.byCloudiness == 0) return model.solarIntensity;
  // At night the zenith angle is 90, which makes the intensity 0.
  return clearSkyDirectBeam(solarZenithAngle(model.solarTime, model.solarDay, model.latitude), model.solarDay,
                            model.cloudiness);
}

void SolarLoad::compute(const zyndata::SolarInputs& inputs, zyndata::SolarResults& results) {
  const double zenith = solarZenithAngle(inputs.time, inputs.day, inputs.latitude);
  results = {.intensity = clearSkyDirectBeam(zenith, inputs.day, inputs.cloudiness),
             .azimuth = solarAzimuthAngle(inputs.time, inputs.latitude, inputs.day),
             .altitude = 90 - zenith};
}
