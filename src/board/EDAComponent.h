// A component of a board design, as its designer knows it. What stands for it in the thermal model, from a plain block
// to a package with its dies, is among its content; ComponentPower.h finds it and its powers.
#pragma once

#include "board/EDAObject.h"

namespace zyndata {
class EDAComponentDataSet;
}

class EDAComponent : public EDAObject<EDAComponent, EDAComponentRecord, TypeCode::designComponent> {
 public:
  using EDAObject::EDAObject;

  uint32_t temperatureUnit = 0;
  double caseTemperatureLimit = 75, junctionTemperatureLimit = 90;  // in the base unit
  std::string packageName, partNumber, referenceDesignator;
  bool solvesFixedTemperature = false;
  uint32_t modelCode = zyndata::ComponentModel::unknown;
  bool isIgnored = false;  // whether it was left out of the model when it was last edited

  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

  template <class Object, class Place, class Copy>
  static void eachField(Object& component, Place& record, Copy copy) {
    copy(component.caseTemperatureLimit, record.caseTemperatureLimit);
    copy(component.junctionTemperatureLimit, record.junctionTemperatureLimit);
    copy(component.temperatureUnit, record.temperatureUnit);
    copy(component.packageName, record.packageName);
    copy(component.partNumber, record.partNumber);
    copy(component.referenceDesignator, record.referenceDesignator);
    copy(component.solvesFixedTemperature, record.solvesFixedTemperature);
    copy(component.modelCode, record.modelCode, zyndata::ComponentModel::unknown, zyndata::ComponentModel::unknown);
    copy(component.isIgnored, record.isIgnored);
  }

 private:
  bool applyBody(zyndata::EDAComponentDataSet& next, zyndata::EDAComponentDataSet& previous,
                 zyndata::DataChangeRecord& record);
  bool applyPowers(zyndata::EDAComponentDataSet& next, zyndata::EDAComponentDataSet& previous,
                   zyndata::DataChangeRecord& record);
  bool applyPowerUnit(const zyndata::EDAComponentDataSet& next, zyndata::EDAComponentDataSet& previous,
                      zyndata::DataChangeRecord& record);
};
