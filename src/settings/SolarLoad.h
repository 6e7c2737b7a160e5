// Where the sun stands, and how strongly it shines on a clear or cloudy day. Times are solar ones in seconds, 43200 at
// noon; days count from the first of January; angles are degrees, and the azimuth is 0 in the north and 90 in the east.
#pragma once

#include "base/Vector3D.h"
#include "datasets/SolarDataSet.h"
#include "records/GravityRecord.h"
#include "records/ModelDataRecord.h"

double solarZenithAngle(double time, double day, double latitude);        // 90 below the horizon
double solarAzimuthAngle(double time, double latitude, double day);       // 0 below the horizon
double clearSkyDirectBeam(double zenith, double day, double cloudiness);  // W/m^2

// The direction in which the beam travels, as a unit vector of the model: up follows from gravity, north from the
// settings of the sun.
enum class SunDirection { known, knownOfLaterDay, belowHorizon, upUnknown };  // the last two write no direction
SunDirection computeSunDirection(const ModelDataRecord& model, const GravityRecord& gravity, Vector3D& direction);

// What the project applies, in W/m^2: the user's own value, or that of the clouds.
double computeSolarIntensity(const ModelDataRecord& model);

// Shows the sun beside its settings.
class SolarLoad final : public zyndata::SolarCalculator {
 public:
  void compute(const zyndata::SolarInputs& inputs, zyndata::SolarResults& results) override;
};
