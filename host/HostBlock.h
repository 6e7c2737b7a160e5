// A block of the project's settings as its manager hands it out: one data set, which follows the project until somebody
// edits it. What was applied, taken or refused, is not applied a second time.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "EditReview.h"
#include "SettingsEdit.h"
#include "data/ChosenUnits.h"
#include "zyninterface/SettingsManagers.h"
#include "zynscript/Command.h"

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
    if (!shown_) shown_ = ways_.make();
    if (const Changes changes = changesIn(*shown_); changes.empty() || changes == loaded_) load();
    return shown_.get();
  }

  // As a manager's `setData`. Refused as a whole, with a note, when the project has no use for a new value.
  bool set(zyndata::DataSet& given, zyninterface::PreviousDataSet& previous) {
    auto* const next = dynamic_cast<Set*>(&given);
    const bool isDone = next ? edit(*next, previous) : SettingsEdit::undo(project_, given, previous);
    if (!shown_) shown_ = ways_.make();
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
  using Changes = std::vector<std::pair<const zyndata::Property*, std::string>>;

  static Changes changesIn(const Set& set) {
    std::vector<zyndata::Property*> settings;
    set.getProperties(settings);
    Changes changes;
    for (const zyndata::Property* const setting : settings) {
      if (setting->isModified()) setting->getStoredValueString(changes.emplace_back(setting, "").second);
    }
    return changes;
  }
  static bool isAmong(const Changes& changes, const zyndata::Property& setting) {
    return std::ranges::find(changes, &setting, &Changes::value_type::first) != changes.end();
  }
  bool edit(Set& next, zyninterface::PreviousDataSet& previous) {
    const std::unique_ptr<Set> old = ways_.make();
    const Changes asked = changesIn(next);  // the project may add to them, and take some back at once
    SettingsEdit edit(project_);
    ways_.apply(next, *old);
    const zyndata::Property* const unused = findUnused(asked, next, *old);
    previous = unused ? nullptr : edit.end();
    if (!unused) {
      for (const auto& [setting, value] : asked) tellHint(*setting, next);
      return true;
    }
    edit.takeBack();
    if (!tellHint(*unused, next)) {
      zynscript::note("the project has no use for \"" + std::string(unused->key.name) + "\" as it stands");
    }
    return false;
  }
  // A new value that was asked for and that the project has not taken, or null. Of tables a row may well be gone
  // already, and a preset stands in the settings that it gives.
  const zyndata::Property* findUnused(const Changes& asked, const Set& next, const Set& old) const {
    std::vector<zyndata::Property*> settings, before;
    next.getProperties(settings);
    old.getProperties(before);
    for (std::size_t i = 0; i < settings.size(); ++i) {
      using enum zyndata::ValueType;
      const zyndata::Property& setting = *settings[i];
      const bool isPlain = setting.valueType != table && setting.valueType != action;
      if (isPlain && isAmong(asked, setting) && !isAmong(loaded_, setting) && !before[i]->isModified()) return &setting;
    }
    return nullptr;
  }
  void load() {
    shown_->resetAllStates();
    ways_.fill(*shown_);
    loaded_ = changesIn(*shown_);
  }

  Project& project_;
  Ways ways_;
  std::unique_ptr<Set> shown_;  // made when it is first asked for
  Changes loaded_;              // a choice that is not offered any more is loaded as a change to the first that is
};
