// Sets for programs, by records, what a project solves and how. Each setting marks what it puts out of date, and never
// takes a mark back; it answers what the observer answers, and 1 without one. Reading is up to the members of the
// project, but for what is chosen by an analysis.
#pragma once

#include <span>

#include "project/operations/ProjectOperations.h"
#include "records/CutOutRecord.h"

class SettingsRecords : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  // A change of the sun puts the solution out of date when it shines otherwise than before.
  int setModelData(const ModelDataRecord& record);
  int setTurbulence(const TurbulenceRecord& record);
  int setGravity(const GravityRecord& record);
  int setGlobalSettings(const GlobalSettingsRecord& record);  // with transients of the library
  int setOverallControl(const OverallControlRecord& record);
  int setTransientControl(const TransientControlRecord& record);
  int setSolverExport(const SolverExportRecord& record);  // which marks nothing

  // With fluids of the library. The first two refresh the solved variables, and answer whether there are any.
  int setConcentrations(std::span<const ConcentrationRecord> records);
  int setConcentration(const ConcentrationRecord& record) { return setConcentrations({&record, 1}); }
  void storeConcentration(const ConcentrationRecord& record);

  // Of an analysis; 0: of the running product.
  GridSmoothRecord& getGridSmoothRecord(GridSmoothRecord& record, uint32_t mode = 0) const;
  int setGridSmoothRecord(const GridSmoothRecord& record);  // by its mask; 0: for both

  int setEMCSolCntl(const EMCSolCntlRecord& record) { return set(project.emcSolverControl, record); }
  int setEMCAdvCntl(const EMCAdvCntlRecord& record) { return set(project.emcAdvancedControl, record); }
  int setFarField(const FarFieldRecord& record) { return set(project.farField, record); }
  int setCylindricalSurface(const CylindricalSurfaceRecord& record) { return set(project.cylindricalSurface, record); }
  int setEMModelData(const EMModelDataRecord& record) { return set(project.emModelData, record, {.grid = true}); }
  int setEMCCellCombining(const EMCCellCombiningRecord& record) { return set(project.emcCellCombining, record); }
  int setEMCBroadbandEmission(const EMCBroadbandEmissionRecord& record) {
    return set(project.emcBroadbandEmission, record);
  }

  // The domain of the running product, as any object is read. 0 without one.
  int getSolutionDomain(ObjectRecord& record) const;
  // Changes it when the record has its serial. Otherwise a new domain takes the place of the one of that analysis, and
  // the record gets its serial and name.
  int setSolutionDomain(ObjectRecord& record);
  // The words that a domain keeps for the host. They are read from the domain of the electromagnetic analysis, and
  // stored in that of the analysis that they name.
  DomainSettings getDomainWords() const;
  void setDomainWords(const DomainSettings& words);

 private:
  struct Marks {
    bool grid = false, solution = false, solutionState = false;
  };
  void mark(const Marks& marks);
  template <class Entity, class Record>
  int set(Entity& entity, const Record& record, const Marks& marks = {}) {
    mark(marks);
    entity.setRecord(record);
    return 1;
  }
  int ask(int (ProjectObserver::*event)()) { return state.observer ? (state.observer->*event)() : 1; }
  bool shinesOtherwise(const ModelDataRecord& before, const ModelDataRecord& now) const;
};
