// The settings of a heat sink of a board design. Its body is a heat sink as they are built from fins or pins, whose
// settings then stand here as well, or a plain block.
#pragma once

#include "datasets/BoardDesignEnums.h"
#include "datasets/ExactPlace.h"
#include "hostdata/HeatSinkDataSet.h"

namespace zyndata {

class EDAHeatsinkDataSet : public Cloned<EDAHeatsinkDataSet, HeatSinkDataSet> {
 public:
  explicit EDAHeatsinkDataSet(AttributeResolver* resolver);
  ~EDAHeatsinkDataSet() override;

  EDARotationEnum zRotation{*this, 208};
  AttachmentProperty bodyMaterial{*this, 209, "bodyMaterial", AttributeType::material};
  LengthUnit sizeLengthUnit{*this, 210, "sizeLengthUnit"};  // these two of a block
  DoubleTriplet blockSize{*this, 211, {"sizeX0", "sizeY0", "sizeZ0"}, sizeLengthUnit, ofWhole(above(0)), atMost(1e15)};
  ExactPlace blockPlace{*this, 215, "exactPlace"};

  // How the heat sink sits on what it cools.
  EDAHeatsinkIFTypeEnum interfaceType{*this, 216};
  AttachmentProperty interfaceSurface{*this, 217, "interfaceSurface", AttributeType::surface};
  SurfaceResistanceUnit interfaceResistanceUnit{*this, 218, "interfaceResistanceUnit"};
  Number interfaceResistance{*this, 219, "interfaceResistance", interfaceResistanceUnit, atLeast(0)};

  unsigned bodyType = 0;  // its TypeCode, set before the visibility is updated; 0: there is none

  // Of a body that is a heat sink itself; the others are common to all objects, or stand above.
  static constexpr bool isOfBody(unsigned id) { return id >= 147 && id <= 207; }

  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup constructionData_{"constructionData", "EDAHeatsink"};
};

}  // namespace zyndata
