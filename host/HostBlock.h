// A block of the project's settings as its manager hands it out: one data set, which follows the project until somebody
// edits it. Once the edit was applied, the data set shows the project again, whether the edit was taken or refused.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "data/ChosenUnits.h"
#include "datasets/SolverExportDataSet.h"
#include "host/edits/EditReview.h"
#include "host/edits/SettingsEdit.h"
#include "zyninterface/SettingsManagers.h"

template <class Set>
class HostBlock {
 public:
  struct Ways {
    std::function<std::unique_ptr<Set>()> make;  // without values
    std::function<void(Set&)> fill;
    std::function<void(Set& next, Set& old)> apply;
  };

  HostBlock(Project& project, Ways ways) : project_(project), ways_(std::move(ways)) {}

  Set* get() {
    if (!shown_ || std::ranges::includes(loaded_, changesIn(*shown_))) load();
    return shown_.get();
  }

  // As a manager's `setData`. Refused as a whole, with a note, when the project does not take one of the new values.
  bool set(zyndata::DataSet& given, zyninterface::PreviousDataSet& previous) {
    auto* const next = dynamic_cast<Set*>(&given);
    const bool isDone = next ? edit(*next, previous) : SettingsEdit::undo(project_, given, previous);
    load();
    return isDone;
  }

  // The units of the block become those that the project has chosen since `before`.
  void takeUnits(const UnitSettings& before) {
    const std::unique_ptr<Set> next = ways_.make(), old = ways_.make();
    ways_.fill(*next);
    zyndata::chooseUnits(*next, project_.getUnitSettings(), before);
    if (next->isModified()) ways_.apply(*next, *old);
  }

 private:
  using Changes = std::set<std::pair<const zyndata::Property*, std::string>>;

  static Changes changesIn(const Set& set) {
    std::vector<zyndata::Property*> settings;
    set.getProperties(settings);
    Changes changes;
    for (const zyndata::Property* const setting : settings) {
      if (!setting->isModified()) continue;
      std::string value;
      setting->getStoredValueString(value);
      changes.emplace(setting, value);
    }
    if constexpr (std::derived_from<Set, zyndata::SolverExportDataSet>) {
      changes.emplace(nullptr, set.getExportFilePath());  // which is no setting
    }
    return changes;
  }
  bool edit(Set& next, zyninterface::PreviousDataSet& previous) {
    const std::unique_ptr<Set> old = ways_.make(), now = ways_.make();
    const EditReview review(next);
    SettingsEdit edit(project_);
    ways_.apply(next, *old);
    ways_.fill(*now);
    const bool isTaken = review.tell(*old, *now).worst != EditResult::refused;
    if (isTaken) previous = edit.end();
    if (!isTaken) edit.takeBack();
    return isTaken;
  }
  void load() {
    if (!shown_) shown_ = ways_.make();
    shown_->resetAllStates();
    ways_.fill(*shown_);
    loaded_ = changesIn(*shown_);
  }

  Project& project_;
  Ways ways_;
  std::unique_ptr<Set> shown_;  // made when it is first asked for
  Changes loaded_;              // a choice that is not offered any more is loaded as a change to the first that is
};
