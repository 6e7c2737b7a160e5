// The settings of the system grid: how each direction is divided, by hand or by a preset, and how it is smoothed. One
// direction is shown at a time, or all of them together by the settings of x; these read as mixed where the directions
// differ.
#pragma once

#include <array>

#include "data/DataSet.h"
#include "data/SplitterProperty.h"
#include "data/Units.h"
#include "datasets/PresetGridAction.h"
#include "datasets/SystemGridAxisData.h"

namespace zyndata {

class SystemGridDataSet : public Cloned<SystemGridDataSet, DataSet> {
 public:
  SystemGridDataSet();
  ~SystemGridDataSet() override;

  PresetGridAction presetGridConstraints{*this, 4247, "presetGridConstraints"};
  DirectionEnum direction{*this, 4226};
  LengthUnit lengthUnit{*this, 4229};
  std::array<SystemGridAxisData, 3> axes{
      {{*this, 4230, "x", lengthUnit}, {*this, 4235, "y", lengthUnit}, {*this, 4240, "z", lengthUnit}}};
  Switch automaticGridding{*this, 4248, "automaticGridding"};
  Switch smoothingOn{*this, 4227, "smoothingOn"};
  GridVersionEnum version{*this, 4228};
  Number maximumAspectRatio{*this, 4245, "maximumAspectRatio"};  // this and the next describe the present grid
  Number totalNoOfCells{*this, 4246, "totalNoOfCells"};

  void fillPropertySheet(PropertySheet& sheet) override;
  void updateVisibility() override;

  // Whether the user tries out what is not finished, such as automatic gridding. It is read from the preferences when
  // somebody first asks; until then nothing of the kind is shown.
  static bool getBetaEnabled();
  static void setBetaEnabled(bool on);

 private:
  LogicalGroup systemGrid_{"systemGrid", "SystemGrid", 2};
  SplitterProperty line_, automaticLine_;
};

}  // namespace zyndata
