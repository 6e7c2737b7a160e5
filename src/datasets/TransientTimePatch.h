// A span of a transient solution's time, with the rule for the time steps in it. The data set of all patches owns them:
// one for each patch of the model, and one through which the selected ones are edited together.
#pragma once

#include <array>
#include <optional>

#include "data/StringProperty.h"
#include "datasets/TimeStepEnums.h"
#include "datasets/TransientOverallDataSet.h"

namespace zyndata {

class TransientTimePatch {
 public:
  explicit TransientTimePatch(TransientOverallDataSet& overall);
  TransientTimePatch(const TransientTimePatch&) = delete;
  TransientTimePatch& operator=(const TransientTimePatch&) = delete;

 private:
  TransientOverallDataSet& overall_;  // lends the unit, and says whether there is a transient solution

 public:
  StringProperty name{300, "name"};
  Number start{301, "start", overall_.timeUnit, atLeast(0)};
  Number end{302, "end", overall_.timeUnit, atLeast(0)};
  TransientTimeStepsEnum stepsType{303};
  Count steps{304, "steps", nullptr, atLeast(0), atMost(10000)};
  Number stepSize{305, "stepSize", overall_.timeUnit, above(0)};
  TransientTimeStepDistributionEnum distributionType{306};
  Number index{307, "index", nullptr, above(0)};  // of the power by which the steps grow

  std::array<Property*, 8> settings() {
    return {&name, &start, &end, &stepsType, &steps, &stepSize, &distributionType, &index};
  }
  TimeUnit& getTimeUnit() const { return overall_.timeUnit; }
  std::optional<std::array<unsigned, 3>> previousUnits;  // of start, end and step size; of undo data alone

  bool isSelected() const { return selected_; }
  void setSelected(bool on) { selected_ = on; }

  // What is shown and which limits hold follows the kind of steps; without a transient solution nothing can be edited.
  void updateDependentProperties();

  void resetAllStates();
  void setEditable(bool editable);
  void setAllReadOnly() { setEditable(false); }
  void copyTo(TransientTimePatch& target) { target.copyFrom(*this); }
  void copyFrom(TransientTimePatch& source);  // as the model loads them
  bool merge(TransientTimePatch& other);      // true when the two agree in any setting
  void applyModifiedValuesFrom(TransientTimePatch& editor);

  // The group has all but name, start and end, which stand in the table of patches.
  void fillPropertySheet(PropertySheet& sheet);
  void setForceChangedAll(bool on);

  static bool isBefore(const TransientTimePatch& a, const TransientTimePatch& b);  // by start, end and name

 private:
  bool selected_ = false;
  LogicalGroup group_{"UNSEEN_STRING", "TransientTimePatch"};
};

}  // namespace zyndata
