// What kind of model the project is: what it solves, in how many dimensions, under which sun, and which results are
// stored. With it stand the fifteen species that the solver can carry.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "base/UnitSettings.h"
#include "model/UseRef.h"
#include "records/ModelDataRecord.h"
#include "settings/SettingsEntity.h"

namespace zyndata {
class ModelSetupChangeRecord;
}

// One of the species. Its fluid belongs to the attribute library and is counted here.
class PRJConcentration {
 public:
  PRJConcentration() = default;
  explicit PRJConcentration(uint32_t number, uint32_t solve = 0, PRJEntity* fluid = nullptr, uint32_t reverse = 0)
      : number_(number), solve_(solve), fluid_(fluid), reverse_(reverse) {}

  uint32_t getNumber() const { return number_; }  // counted from 1
  uint32_t getSolve() const { return solve_; }
  void setSolve(uint32_t solve) { solve_ = solve; }
  PRJEntity* getFluid() const { return fluid_.get(); }
  void setFluid(PRJEntity* fluid) { fluid_ = fluid; }
  uint32_t getReverse() const { return reverse_; }
  void setReverse(uint32_t reverse) { reverse_ = reverse; }

  std::string getName() const { return "Concentration " + std::to_string(number_); }
  // Without a fluid no serial and no name.
  EntityRecord getFluidIdentity() const { return identityOf(fluid_.get()); }
  std::string getFluidName() const { return std::string(getFluidIdentity().getName()); }
  ZYNSerial getFluidSerial() const { return getFluidIdentity().serial; }
  ConcentrationRecord getRecord() const { return {number_, solve_, getFluidIdentity(), reverse_}; }
  void accept(ZYNVisitor& visitor) { visitor.visitPRJConcentration(*this); }

 private:
  uint32_t number_ = 0, solve_ = 0;
  UseRef<PRJEntity> fluid_;
  uint32_t reverse_ = 0;
};

class PRJModelData
    : public SettingsEntity<PRJModelData, ModelDataRecord, thermalAnalysis, &ZYNVisitor::visitPRJModelData> {
 public:
  PRJModelData() : PRJModelData(ModelDataRecord()) {}
  explicit PRJModelData(const ModelDataRecord& record) : SettingsEntity(record) { ensureConcentrations(); }
  PRJModelData(const ModelDataRecord& record, std::span<PRJEntity* const> fluids);  // of the first species

  int32_t getSolutionType() const { return data.solutionType; }
  bool isTransient() const { return data.transient == 1; }
  bool isTwoDimensional() const { return data.dimensionality == 0; }
  bool isJouleHeatingOn() const { return data.jouleHeating == 1; }
  // Takes those of the first project of the process, or the base units. Later calls change nothing.
  void setInitialUnits(const UnitSettings* units);

  // By the number of the species. Where there is none, nothing changes, and the answer is null or an empty record.
  void setConcentration(const ConcentrationRecord& record, PRJEntity* fluid);
  void setConcentration(uint32_t number, uint32_t solve, PRJEntity* fluid, uint32_t reverse);
  ConcentrationRecord getConcentrationRecord(uint32_t number) const;
  void getConcentrationRecords(std::vector<ConcentrationRecord>& records) const;  // in place of what was there
  PRJEntity* getConcentrationFluid(uint32_t number) const;
  void clearConcentrationFluid(uint32_t number);
  void deleteConcentrations() { concentrations_.clear(); }
  void ensureConcentrations();

  void accept(ZYNVisitor& visitor) override;  // the species too
  std::ostream& print(std::ostream& stream) const override;

  // Each pair serves the data set that it is named after, the plain one that of the model. The listener of the new data
  // set hears of a change.
  void fillDataSet(zyndata::DataSet& set);
  void fillSolarDataSet(zyndata::DataSet& set);
  void fillVisibilityDataSet(zyndata::DataSet& set);
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::ModelSetupChangeRecord& changes);
  void applySolarDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::ModelSetupChangeRecord& changes);
  void applyVisibilityDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                              zyndata::ModelSetupChangeRecord& changes);
  // Only whether the solution is transient.
  void applyTransientDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                             zyndata::ModelSetupChangeRecord& changes);
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);

  void fillConcentrationsDataSet(zyndata::DataSet& set);
  // Appends the records of the species that were changed.
  void applyConcentrationsDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                  std::vector<ConcentrationRecord>& changed);

 private:
  const PRJConcentration* findConcentration(uint32_t number) const;
  PRJConcentration* findConcentration(uint32_t number) {
    return const_cast<PRJConcentration*>(std::as_const(*this).findConcentration(number));
  }
  void updateVisibilityConstants();  // those in use

  std::vector<PRJConcentration> concentrations_;  // by number
};
