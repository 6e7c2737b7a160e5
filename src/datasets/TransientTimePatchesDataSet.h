// All patches of time of a transient solution: a table of them, and the steps of those that are selected there, which
// are edited together. Part of the data set of the transient solution.
//
// The model and commands fill it: `deleteTimePatches`, then `addTimePatch` and the settings for each. Whoever fills it
// for a sheet ends with `refreshTimePatchTable`. Undo data stays as it was filled: the refresh sorts the patches, and
// the model matches them by position.
#pragma once

#include <memory>
#include <set>
#include <span>
#include <string>
#include <unordered_set>
#include <utility>
#include <vector>

#include "datasets/TransientTimePatch.h"
#include "datasets/TransientTimePatchTableProperty.h"

namespace zyndata {

class TransientTimePatchesDataSet : public DataSet {
 public:
  using Names = std::unordered_set<std::string>;
  struct NewPatch {
    std::string name;
    double start, end;  // in seconds, as all times here
  };

  explicit TransientTimePatchesDataSet(TransientOverallDataSet& overall) : overall_(overall) {}

 private:
  TransientOverallDataSet& overall_;

 public:
  TransientTimePatchTableProperty timePatchTable{*this, 200, overall_.timeUnit};
  TransientTimePatch editorPatch{overall_};  // what the selected patches have in common; not one of them

  TransientSolutionDataSet* getTransientSolutionDataSet() const { return overall_.getTransientSolutionDataSet(); }
  const std::vector<std::unique_ptr<TransientTimePatch>>& getTimePatches() const { return timePatches_; }

  // Make and delete patches. None but the last brings the table up to date; those that delete leave it empty.
  TransientTimePatch& addTimePatch();                                                       // without values
  TransientTimePatch& createTimePatch(std::string_view name, double start, double end);     // as the model loads it
  TransientTimePatch& createNewTimePatch(std::string_view name, double start, double end);  // as a user enters it
  void deleteTimePatches();
  void removeTimePatch(int position);  // below 0: the first
  void deleteSelectedTimePatches();
  void setTimePatchesFromTimes(std::span<const double> times);  // one between each time and the next

  // Sorts the patches and makes the rows of the table anew; the selected patches stay selected.
  void refreshTimePatchTable();
  void updateTimePatch(std::size_t position);

  void selectTimePatches(const std::set<int>& positions);  // and shows them in the editor
  void markSelectedTimePatches(const std::set<int>& positions);
  void deselectAllTimePatches() { markSelectedTimePatches({}); }
  bool hasSelectedTimePatch() const;
  std::vector<std::pair<double, double>> getSelectedIntervals() const;

  void refreshEditorPatch();
  void applyEditorPatch();  // what was changed in it reaches all selected patches

  void setTableEditable(bool editable);
  void updateStates();  // after a change of the "transientSolution" switch

  Names collectTimePatchNames() const;
  static bool isTimePatchNameUsed(const std::string& name, const Names& names) { return names.contains(name); }
  std::string makeNewTimePatchName() const;
  NewPatch getNewTimePatchDefaults() const;  // a second from the end of the last one

  void fillPropertySheet(PropertySheet& sheet) override;
  void setForceChangedAll(bool on) override;
  std::unique_ptr<DataSet> clone() const override { return nullptr; }  // the whole solution is

 private:
  std::vector<TransientTimePatch*> getSelectedTimePatches() const;

  std::vector<std::unique_ptr<TransientTimePatch>> timePatches_;
  LogicalGroup group_{"UNSEEN_STRING", "TransientTimePatches"};
};

}  // namespace zyndata
