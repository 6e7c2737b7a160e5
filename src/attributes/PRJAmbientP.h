// What stands outside an open boundary: pressure, temperatures, wind, turbulence and species. The two temperatures can
// vary in time, each by a transient of its own. Faces of cut-outs and of the domain carry an ambient, and some parts
// do.
#pragma once

#include <cstdint>
#include <iosfwd>
#include <vector>

#include "attributes/RecordAttribute.h"
#include "base/Vector3D.h"
#include "model/ShownInTurn.h"
#include "records/AmbientAttributeRecord.h"

class PRJAmbientP : public RecordAttribute<PRJAmbientP, AmbientAttributeRecord, AttributeType::ambient,
                                           &ZYNVisitor::visitPRJAmbientP>,
                    public ShownInTurn {
 public:
  // The transients are those given, whatever the record names.
  explicit PRJAmbientP(const AmbientAttributeRecord& record, PRJTransientP* ambient = nullptr,
                       PRJTransientP* radiant = nullptr);
  PRJAmbientP(const PRJAmbientP& other) : RecordAttribute(other) {}  // shows the first species
  PRJAmbientP& operator=(const PRJAmbientP&) = default;
  void setFromRecord(const AmbientAttributeRecord& record, PRJTransientP* ambient = nullptr,
                     PRJTransientP* radiant = nullptr);

  float getPressure() const { return data.pressure; }
  float getTemperature() const { return data.temperature; }
  float getRadiantTemperature() const { return data.radiantTemperature; }
  float getHTC() const { return data.heatTransferCoefficient; }
  float getTurbKE() const { return data.turbulentKineticEnergy; }
  float getTurbDiss() const { return data.turbulentDissipation; }
  Vector3D getExternalVelocity() const { return {data.wind[0].value, data.wind[1].value, data.wind[2].value}; }
  float getConcentration(uint32_t species) const { return data.concentrations.at(species - 1); }  // 1 to 15

  PRJTransientP* getAmbientTransient() const { return getTransient("ambproperty"); }
  PRJTransientP* getRadiantTransient() const { return getTransient("radproperty"); }
  void setAmbientTransient(PRJTransientP* transient) { attachTransient(transient, "ambproperty"); }
  void setRadiantTransient(PRJTransientP* transient) { attachTransient(transient, "radproperty"); }
  void collectTransients(std::vector<PRJTransientP*>& transients) const;

  // The same surroundings, with the very same transients; units do not count.
  bool isEqual(const PRJAmbientP& other) const;
  void showEach(const std::function<void()>& look) override;  // species
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  std::ostream& print(std::ostream& stream) const override;

 protected:
  void writeReferences(AmbientAttributeRecord& record) const override;

 private:
  float* findConcentration(uint32_t index);

  uint32_t shownSpecies_ = 0;  // whose concentration the sheet shows, counted from 0
};
