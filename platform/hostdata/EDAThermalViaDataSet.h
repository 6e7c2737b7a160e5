// The settings of a thermal via of a board design: its parameters, and what it is plated and filled with.
#pragma once

#include "datasets/EDABoardMaterialProperties.h"
#include "datasets/LocationDataSet.h"

namespace zyndata {

class EDAThermalViaDataSet : public Cloned<EDAThermalViaDataSet, LocationDataSet> {
 public:
  explicit EDAThermalViaDataSet(AttributeResolver* resolver);
  ~EDAThermalViaDataSet() override;

  AttachmentProperty platingMaterial{*this, 147, "platingMaterial", AttributeType::material};
  AttachmentProperty fillMaterial{*this, 148, "fillMaterial", AttributeType::material};
  LengthUnit parameterUnit{*this, 149, "parameterUnit"};
  Number realParameters[4]{{*this, 150, "realParameter1", parameterUnit},
                           {*this, 151, "realParameter2", parameterUnit},
                           {*this, 152, "realParameter3", parameterUnit},
                           {*this, 153, "realParameter4", parameterUnit}};
  Value<unsigned> codeParameters[2]{{*this, 154, "codeParameter1", ValueType::integer},
                                    {*this, 155, "codeParameter2", ValueType::integer}};
  Switch flagParameter{*this, 156, "flagParameter"};
  EDABoardMaterialProperties material{*this, 157};  // of the via as a whole

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup constructionData_{"constructionData", "EDAThermalVia"};
};

}  // namespace zyndata
