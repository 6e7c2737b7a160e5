// The load of the sun on a project: where it stands, on which day and at what time, and how strongly it shines. What
// follows from that is shown beside it and never applied.
#pragma once

#include "data/DataSet.h"
#include "data/DateProperty.h"
#include "data/FindProperties.h"
#include "data/TimeProperty.h"
#include "data/Units.h"
#include "datasets/EditHints.h"
#include "datasets/ModelSetupEnums.h"

class ModelSetupListener;

namespace zyndata {

struct SolarInputs {
  double latitude = 0;  // degrees
  int day = 0;          // of the year, from 1
  double time = 0;      // seconds
  double cloudiness = 0;
  double intensity = 0;  // W/m^2
};
struct SolarResults {
  double intensity = 0;              // W/m^2
  double azimuth = 0, altitude = 0;  // degrees
};
class SolarCalculator {
 public:
  virtual void compute(const SolarInputs& inputs, SolarResults& results) = 0;

 protected:
  ~SolarCalculator() = default;
};

class SolarDataSet : public DataSet, public EditHints {
 public:
  // The listener is told by the model after an apply; it outlives the data set and may be null.
  explicit SolarDataSet(ModelSetupListener* listener);

  Switch solarRadiation{*this, 9216, "solarRadiation"};
  AngleMeasuredFromEnum angleMeasuredFrom{*this, 9218, "angleMeasuredFrom"};  // north, from this axis
  AngleUnit angleUnit{*this, 9221};
  Number angle{*this, 9220, "angle", angleUnit};
  Number latitude{*this, 9219, "latitude", angleUnit, atLeast(-90), atMost(90)};
  DateProperty solarDay{*this, 9222, "solarDay"};
  TimeUnit timeUnit{*this, 9224};
  TimeProperty solarTime{*this, 9223, "solarTime", timeUnit};
  SolarCalculationTypeEnum solarCalculationType{*this, 9225};
  PowerAreaUnit powerAreaUnit{*this, 9227};
  Number solarIntensity{*this, 9226, "solarIntensity", powerAreaUnit, atLeast(0)};
  Number cloudiness{*this, 9228, "cloudiness", atLeast(0), atMost(1)};

  Number calculatedSolarIntensity{9229, "calculatedSolarIntensity", powerAreaUnit};  // the results stand alone
  Number azimuthAngle{9230, "azimuthAngle", angleUnit}, solarAltitude{9231, "solarAltitude", angleUnit};

  ModelSetupListener* getListener() const { return listener_; }
  void updateVisibility() override;
  std::string_view hintFor(const Property& setting) const override;
  void calculate(SolarCalculator& calculator);  // the results, from the settings as they stand
  bool getForceChangedAll() const { return solarRadiation.forceChanged; }

  std::unique_ptr<DataSet> clone() const override { return std::make_unique<SolarDataSet>(listener_); }
  bool merge(const DataSet&) override { return false; }   // there is one project
  void fillPropertySheet(PropertySheet& sheet) override;  // the only group of its sheet

  // For hosts that lay the settings out in groups of their own.
  void addSwitchToGroup(LogicalGroup& group) { append(group, solarRadiation); }
  void addOrientationToGroup(LogicalGroup& group) { append(group, angleMeasuredFrom, angle); }
  void addInputsToGroup(LogicalGroup& group);
  void addResultsToGroup(LogicalGroup& group);
  static void appendTimeProperty(FindProperties& list);

 private:
  ModelSetupListener* listener_;
  LogicalGroup group_{"UNSEEN_STRING", "SolarConfig"};
};

}  // namespace zyndata
