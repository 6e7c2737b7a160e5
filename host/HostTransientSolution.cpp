#include "HostTransientSolution.h"

#include <cstring>

#include "data/Exchange.h"
#include "data/RowDifference.h"
#include "datasets/ModelSetupChangeRecord.h"

using zyndata::RowDifference;
using zyndata::TransientSolutionDataSet;

namespace {

struct Patch {
  TimePatchRecord record;

  friend bool operator==(const Patch& a, const Patch& b) {
    return a.record.identity == b.record.identity &&
           std::memcmp(&a.record.values, &b.record.values, sizeof(PatchValues)) == 0;
  }
};
ZYNSerial keyOf(const Patch& patch) { return patch.record.identity.serial; }

struct Solution {
  ModelDataRecord model;  // of which only the kind of solution belongs here
  TransientControlRecord timing;
  std::vector<Patch> patches;
  std::vector<double> saveTimes;

  explicit Solution(const Project& project) : timing(project.transientControl.getRecord()) {
    project.modelData.getRecord(model);
    for (uint32_t i = 0; i < project.timePatches.getNumPatches(); ++i) {
      patches.push_back({project.timePatches.getPatch(static_cast<int>(i))->getRecord()});
    }
    project.transientSaveTimes.getSaveTimes(saveTimes);
  }
};

// Undo data: the timing, and of the patches and save times those that changed.
struct PreviousSolution : zyndata::DataSet {
  PreviousSolution(const Solution& before, const Solution& now)
      : transient(before.model.transient),
        timing(before.timing),
        patches(before.patches, now.patches),
        saveTimes(before.saveTimes, now.saveTimes) {}
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(zyndata::PropertySheet&) override {}

  void putInto(Project& project) const {
    Solution solution(project);
    solution.model.transient = transient;
    project.modelData.setRecord(solution.model);
    project.transientControl.setRecord(timing);
    patches.takeBack(solution.patches);
    while (const PRJTimePatch* const patch = project.timePatches.getPatch(0)) {
      project.timePatches.removePatch(patch->getSerial());
    }
    for (const auto& [record] : solution.patches) {
      project.timePatches.addPatch(std::make_unique<PRJTimePatch>(record));
    }
    saveTimes.takeBack(solution.saveTimes);
    project.transientSaveTimes.clear();
    for (const double time : solution.saveTimes) project.transientSaveTimes.addSaveTime(static_cast<float>(time));
  }

  decltype(ModelDataRecord::transient) transient;
  TransientControlRecord timing;
  RowDifference<Patch> patches;
  RowDifference<double> saveTimes;
};

}  // namespace

HostTransientSolution::HostTransientSolution(Project& project, zyndata::AttributeResolver& resolver)
    : project_(project), shown_(nullptr, &resolver) {
  load();
}

TransientSolutionDataSet* HostTransientSolution::getCurrentDataSet() {
  const bool wasReset = !shown_.getTransientOverallDataSet().transientSolution.hasValue();
  if (wasReset || project_.modelData.isTransient() != isTransient_) load();  // the model's own settings have it, too
  return &shown_;
}

void HostTransientSolution::load() {
  isTransient_ = project_.modelData.isTransient();
  shown_.resetValidStates();
  zyndata::fill(project_.modelData, shown_.getTransientOverallDataSet());
  project_.transientControl.fillDataSet(shown_.getTransientOverallDataSet());
  project_.timePatches.fillDataSet(shown_.getTimePatchesDataSet());
  project_.transientSaveTimes.fillDataSet(shown_.getSaveTimesListProperty());
  shown_.updateStates();
}

bool HostTransientSolution::setData(zyndata::DataSet& dataSet, zyninterface::PreviousDataSet& previous) {
  auto* const next = dynamic_cast<TransientSolutionDataSet*>(&dataSet);
  const auto* const kept = dynamic_cast<const PreviousSolution*>(&dataSet);
  if (!next && !kept) return false;
  const Solution before(project_);
  next ? apply(*next) : kept->putInto(project_);
  project_.state.gridOutOfDate = 1;
  project_.refreshSolvedVariables();
  previous = std::make_unique<PreviousSolution>(before, Solution(project_));
  load();
  return true;
}

void HostTransientSolution::apply(TransientSolutionDataSet& next) {
  TransientSolutionDataSet old(nullptr, next.getAttributeResolver());
  zyndata::ModelSetupChangeRecord changes;
  auto &timing = next.getTransientOverallDataSet(), &oldTiming = old.getTransientOverallDataSet();
  project_.modelData.applyTransientDataSet(timing, oldTiming, changes);
  project_.transientControl.applyDataSet(timing, oldTiming);
  project_.timePatches.applyDataSet(next.getTimePatchesDataSet(), old.getTimePatchesDataSet());
  project_.transientSaveTimes.applyDataSet(next.getSaveTimesListProperty(), old.getSaveTimesListProperty());
}
