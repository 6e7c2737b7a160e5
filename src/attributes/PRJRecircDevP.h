// What a generic recirculation device says of its air, and of how it heats, cools and cleans it. Ambient and fluid
// belong to the project; here their serials and names are enough.
#pragma once

#include "attributes/PRJRecircDevBaseP.h"
#include "model/ShownInTurn.h"

namespace zyndata {
class RecirculationDataSet;
}

class PRJRecircDevP : public RecircAttribute<PRJRecircDevP, RecircDevRecord, &ZYNVisitor::visitPRJRecircDevP>,
                      public ShownInTurn {
 public:
  using RecircAttribute::RecircAttribute;

  float getFlowSpeed() const { return getFlowType() == 1 ? data.treatment.flowSpeed : 0; }  // 0 unless it is given
  uint32_t getThermalType() const override { return data.treatment.thermalType; }
  float getTemperatureRise() const override { return data.treatment.temperatureRise; }
  float getPower() const override { return data.treatment.power; }
  float getHeatTransferCoefficient() const { return data.treatment.heatTransferCoefficient; }
  float getMaximumPower() const { return data.treatment.maximumPower; }
  float getDesiredTemperature() const { return data.treatment.desiredTemperature; }
  uint32_t getFiltration() const { return data.treatment.filtration; }
  float getPercentageFiltration(uint32_t species) const {  // 1 to 15; 0 for any other
    const auto& all = data.treatment.percentageFiltration;
    return species >= 1 && species <= all.size() ? all[species - 1] : 0;
  }
  uint32_t getInflowOfPrimaryFluid() const { return data.treatment.inflowOfPrimaryFluid; }
  float getInflowVolumeFlowRate() const { return data.treatment.inflowVolumeFlowRate; }

  const EntityRecord& getInflowAmbient() const { return data.treatment.ambient; }
  const EntityRecord& getSecondaryFluid() const { return data.treatment.fluid; }
  void setInflowAmbient(const EntityRecord& ambient) { data.treatment.ambient = ambient; }
  void setSecondaryFluid(const EntityRecord& fluid) { data.treatment.fluid = fluid; }

  void showEach(const std::function<void()>& look) override;  // species that it filters
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  // Takes the settings of the heat exchanger alone.
  void applyHeatExchangerDataSet(zyndata::RecirculationDataSet& next, zyndata::RecirculationDataSet& previous,
                                 zyndata::DataChangeRecord& record);
  std::ostream& print(std::ostream& stream) const override;

 private:
  void exchangeHeatExchanger(zyndata::Exchange& x, zyndata::RecirculationDataSet& set);

  uint32_t shownSpecies_ = 0;  // whose filter the sheet shows, counted from 0
};
