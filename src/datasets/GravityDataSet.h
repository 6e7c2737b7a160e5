// Whether gravity acts, in which direction, and how strongly.
#pragma once

#include "data/DoubleTriplet.h"
#include "data/FindProperties.h"
#include "data/SplitterProperty.h"
#include "data/Units.h"
#include "datasets/GravityEnums.h"
#include "datasets/SettingsPage.h"
#include "datasets/SolverEnums.h"

namespace zyndata {

class GravityDataSet : public ModelSetupBase<GravityDataSet> {
 public:
  explicit GravityDataSet(const Host& host);

  GravityTypeEnum gravityType{*this, 8704};
  // Holds one of the six axis directions, for normal gravity; the triplet below serves angled
  // gravity. Both keep their values, and the type decides which one shows.
  GravityDirectionEnum gravityDirection{*this, 8705};
  // The components take 8707 to 8709, the ids in appendFindProperties(), so the next member starts
  // at 8710.
  DoubleTriplet direction{*this, 8706, {"directionXN", "directionYN", "directionZN"}};  // at an angle
  AutoUserTypeEnum magnitude{*this, 8710, "value"};                                     // 9.81 m/s^2 or `gravityG`
  // Declared before gravityG, whose constructor takes it.
  AccelerationUnit accelerationUnit{*this, 8712};
  Number gravityG{*this, 8711, "gravityG", accelerationUnit};

  void updateVisibility() override;
  void fillPropertySheet(PropertySheet&) override;
  static void appendFindProperties(FindProperties& list);

 private:
  SplitterProperty splitter_;
};

}  // namespace zyndata
