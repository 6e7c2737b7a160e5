// The settings of a cut-out and of the domain: beside their place, what each face is to the flow.
#pragma once

#include "data/PropertyGroup.h"
#include "datasets/HoleEnums.h"
#include "datasets/LocationDataSet.h"

namespace zyndata {

class CutoutDataSet : public Cloned<CutoutDataSet, LocationDataSet> {
 public:
  explicit CutoutDataSet(AttributeResolver* resolver);
  ~CutoutDataSet() override;

  EnumPropertyGroup<BoundaryEnum> boundaries;  // ids 147 to 154

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup faces_{"boundaries", "Cutout"};
};

}  // namespace zyndata
