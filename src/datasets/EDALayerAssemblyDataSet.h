// The settings of the stack of layers in a board design: whether they are spaced equally, and where each lies.
#pragma once

#include <span>

#include "data/TableProperty.h"
#include "datasets/LocationDataSet.h"

namespace zyndata {

class EDALayerAssemblyDataSet : public Cloned<EDALayerAssemblyDataSet, LocationDataSet> {
 public:
  explicit EDALayerAssemblyDataSet(AttributeResolver* resolver);
  ~EDALayerAssemblyDataSet() override;

  Switch equispaced{*this, 147, "equispaced"};
  TableProperty layerOffsetTable{*this, 148, "layerOffsetTable"};  // only shown
  LengthUnit layerOffsetLengthUnit;                                // of the table alone: no id finds it

  void setLayerOffsets(std::span<const double> offsets);  // in m, in the order of the layers
  void fillPropertySheet(PropertySheet& sheet) override;

  static void appendFindProperties(FindProperties& list);

 private:
  LogicalGroup constructionData_{"constructionData", "EDALayerAssembly"};
};

}  // namespace zyndata
