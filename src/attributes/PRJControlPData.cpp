// A control in the sheet.
#include <algorithm>
#include <ranges>

#include "attributes/PRJControlP.h"
#include "attributes/SelectedRow.h"
#include "data/AttributeResolver.h"
#include "data/Exchange.h"
#include "datasets/ControlAttributeDataSet.h"

using zyndata::Access;
using zyndata::ControlAttributeDataSet;
using zyndata::ControlEntry;
using zyndata::EntryChange;

namespace {

// The frequencies with their curves, and the key of the one whose curve the sheet shows; 0: none.
struct Frequencies {
  std::vector<ControlEntry> entries;
  unsigned selected = 0;

  std::ptrdiff_t selectedRow() const {  // -1: none
    const auto found = std::ranges::find(entries, selected, &ControlEntry::key);
    return found == entries.end() ? -1 : found - entries.begin();
  }
  friend bool operator==(const Frequencies&, const Frequencies&) = default;
};

void load(ControlAttributeDataSet& set, const Frequencies& field) {
  set.frequencyTable.fill(field.entries);
  set.frequencyTable.selectRow(static_cast<int>(field.selectedRow()));
}

void keep(ControlAttributeDataSet& set, const Frequencies& before, const Frequencies& now) {
  keep(set.frequencyTable, before.entries, now.entries);
  if (before.selected != now.selected) set.selectedKey.setStoredValue(before.selected);
}

unsigned highestKey(const std::vector<ControlEntry>& entries) {
  unsigned highest = 0;
  for (const ControlEntry& entry : entries) highest = std::max(highest, entry.key);
  return highest;
}

// What a user has changed: the rows, which of them is selected, and the curve of that one. A new row is selected.
void takeEdits(const ControlAttributeDataSet& set, Frequencies& field) {
  int row = set.frequencyTable.getFirstSelectedRow();
  unsigned key = highestKey(field.entries);
  const std::size_t before = field.entries.size();
  std::vector<ControlEntry>& entries = field.entries;
  if (takeRowEdits(set.frequencyTable, field, row)) {
    const auto lastRow = [&] { return static_cast<int>(entries.size()) - 1; };
    const bool isAnyGone = entries.size() < before;
    if (isAnyGone && (row < 0 || row > lastRow())) row = lastRow();
    for (ControlEntry& entry : entries) {
      if (!ZYNSerial(entry.identity.serial).isInvalid()) continue;  // which is there already
      entry.key = ++key;
      entry.identity.setName("Frequency" + std::to_string(key));
      row = lastRow();
    }
  }
  const bool isSelected = row >= 0 && static_cast<std::size_t>(row) < entries.size();
  field.selected = isSelected ? entries[static_cast<std::size_t>(row)].key : 0;
  if (OrderedCurve curve; isSelected && take(set.powerTemperatureChart, curve)) {
    entries[static_cast<std::size_t>(row)].curve.assign(curve.points().begin(), curve.points().end());
  }
}

bool take(const ControlAttributeDataSet& set, Frequencies& field) {
  if (set.holdsPrevious) {
    const bool hasRows = take(set.frequencyTable.changedRows, field.entries);
    return take(set.selectedKey, field.selected) || hasRows;
  }
  const Frequencies before = field;
  if (set.allEntriesModified) {  // the sheet of another control, which hands over what it has
    for (ControlEntry entry : set.frequencyTable.getFilled()) {
      if (std::ranges::find(field.entries, entry.key, &ControlEntry::key) != field.entries.end()) continue;
      entry.identity.serial = {};
      field.entries.push_back(std::move(entry));
    }
    std::ranges::sort(field.entries, {}, &ControlEntry::key);
  } else {
    takeEdits(set, field);
  }
  return !(field == before);
}

}  // namespace

void PRJControlP::fillDataSet(zyndata::DataSet& all) {
  PRJProperty::fillDataSet(all);
  auto* const set = dynamic_cast<ControlAttributeDataSet*>(&all);
  if (!set) return;
  if (PRJControlFrequencyP* const selected = getFrequencyByKey(selectedKey_)) {
    selected->fillDataSet(*set);
  } else {
    set->powerTemperatureChart.show(false);
  }
  set->controlSummary.clearCurves();
  for (const auto& [key, frequency] : std::views::reverse(frequencies_)) {
    frequency->addToSummaryCurves(set->controlSummary);
  }
}

void PRJControlP::showEach(const std::function<void()>& look) {
  showEachOf(selectedKey_, std::views::keys(frequencies_), look);
}

void PRJControlP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<ControlAttributeDataSet*>(&all)) {
    x(set->frequencyUnit, data.frequencyUnit);
    x(set->temperatureUnit, data.temperatureUnit);
    x(set->powerUnit, data.powerUnit);
    x(*set, Access{[this] {
                     return Frequencies{listEntries(), selectedKey_};
                   },
                   [=, this](const Frequencies& next) {
                     takeEntries(next.entries, set->getAttributeResolver());
                     selectedKey_ = next.selected;
                   }});
  }
  PRJProperty::exchange(x, all);
}

void PRJControlP::copyFrequenciesFrom(const ControlAttributeDataSet& set) {
  for (ControlEntry entry : set.frequencyTable.getFilled()) {
    entry.identity.serial = {};
    addEntry(entry);
  }
}

// The host hears of each frequency that comes, goes or gets another row.
void PRJControlP::takeEntries(const std::vector<ControlEntry>& entries, zyndata::AttributeResolver* resolver) {
  const auto tell = [&](EntryChange what, uint32_t key) {
    if (resolver) resolver->notifyEntry(*this, what, key);
  };
  for (const ControlEntry& entry : listEntries()) {
    if (std::ranges::find(entries, entry.key, &ControlEntry::key) != entries.end()) continue;
    tell(EntryChange::removing, entry.key);
    removeFrequency(entry.key);
  }
  for (const ControlEntry& entry : entries) {
    PRJControlFrequencyP* const present = getFrequencyByKey(entry.key);
    if (!present) {
      if (addEntry(entry)) tell(EntryChange::added, entry.key);
    } else if (present->takeEntry(entry)) {
      tell(EntryChange::modified, entry.key);
    }
  }
}
