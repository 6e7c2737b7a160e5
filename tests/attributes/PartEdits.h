// Edits the attribute of a smart part through the part's data set, without the part.
#pragma once

#include <string>
#include <vector>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "data/GraphProperty.h"
#include "support/SettingsEdits.h"

// `Part` is what has the list of fields, `Set` its data set.
template <class Set, class Part>
struct PartEdits {
  Part& part;
  int changes = 0;
  zyndata::DataChangeRecord record = {};

  std::unique_ptr<Set> sheet() {
    auto set = std::make_unique<Set>(nullptr);
    zyndata::fill(part, *set);
    return set;
  }
  // The data set that undoes the change.
  std::unique_ptr<Set> apply(Set& next) {
    auto previous = std::make_unique<Set>(nullptr);
    record = {};
    changes += zyndata::apply(part, next, *previous, record);
    return previous;
  }
  template <class Edit>
  std::unique_ptr<Set> edit(Edit edit) {
    const auto next = sheet();
    edit(*next);
    return apply(*next);
  }
  // All that the sheet shows, with the curves.
  std::vector<std::string> read() {
    std::vector<zyndata::Property*> settings;
    const auto set = sheet();
    set->getProperties(settings);
    std::vector<std::string> texts;
    for (const zyndata::Property* const setting : settings) {
      setting->getStoredValueString(texts.emplace_back());
      const auto* const chart = dynamic_cast<const zyndata::GraphProperty*>(setting);
      if (!chart || !chart->getSelectedCurve()) continue;
      for (const auto& [x, y] : chart->getSelectedCurve()->getValues()) {
        texts.push_back(std::to_string(x) + ' ' + std::to_string(y));
      }
    }
    return texts;
  }
  // Changes every setting in turn and answers how many of them the part takes.
  int countUndone() {
    return countUndoneEdits(
        [] { return std::make_unique<Set>(nullptr); }, [this](Set& set) { zyndata::fill(part, set); },
        [this](Set& next, Set& previous) { changes += zyndata::apply(part, next, previous, record); },
        [this] { return read(); }, changes);
  }
};
template <class Set, class Part>
PartEdits<Set, Part> editsOf(Part& part) {
  return {part};
}
