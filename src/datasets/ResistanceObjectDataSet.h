// The settings of an object that resists the flow. A flat one can be tilted about the two axes in its plane.
#pragma once

#include "data/FindProperties.h"
#include "datasets/LocationDataSet.h"
#include "datasets/PartEnums.h"

namespace zyndata {

class ResistanceObjectDataSet : public Cloned<ResistanceObjectDataSet, LocationDataSet> {
 public:
  explicit ResistanceObjectDataSet(AttributeResolver* resolver);
  ~ResistanceObjectDataSet() override;

  AngleUnit angleUnit{*this, 148};
  Number rotate{*this, 147, "rotate", angleUnit, atLeast(-90), atMost(90)};
  RotateAxisEnum about{*this, 149};

  // The axis across a flat object is left out. Without the mode flag both settings are shown of any object.
  void updateRotationVisibility(unsigned collapseDirection, bool collapsed);
  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list);

 private:
  LogicalGroup rotationData_{"rotationData", "ResistanceObject"};
};

}  // namespace zyndata
