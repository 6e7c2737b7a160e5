// A control in the sheet.
#include <algorithm>
#include <ranges>

#include "attributes/PRJControlP.h"
#include "data/AttributeResolver.h"
#include "data/Exchange.h"
#include "datasets/ControlAttributeDataSet.h"

using zyndata::ControlAttributeDataSet;
using zyndata::ControlEntry;
using zyndata::EntryChange;
using zyndata::RowChange;
using zyndata::RowOperation;

void PRJControlP::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<ControlAttributeDataSet*>(&all)) {
    set->frequencyTable.loadPieces(listEntries());
    set->frequencyTable.selectRow(selectedRow_);
    if (PRJControlFrequencyP* const selected = getSelected()) {
      selected->fillDataSet(*set);
    } else {
      set->powerTemperatureChart.show(false);
    }
    set->controlSummary.clearCurves();
    for (const auto& [key, frequency] : std::views::reverse(frequencies_)) {
      frequency->addToSummaryCurves(set->controlSummary);
    }
  }
  PRJProperty::fillDataSet(all);
}

PRJControlFrequencyP* PRJControlP::getSelected() const {
  return selectedRow_ < 0 ? nullptr : getFrequencyAt(static_cast<std::size_t>(selectedRow_));
}

void PRJControlP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<ControlAttributeDataSet*>(&all)) {
    x(set->frequencyUnit, data.frequencyUnit);
    x(set->temperatureUnit, data.temperatureUnit);
    x(set->powerUnit, data.powerUnit);
  }
  PRJProperty::exchange(x, all);
}

void PRJControlP::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<ControlAttributeDataSet*>(&next);
  auto* const old = dynamic_cast<ControlAttributeDataSet*>(&previous);
  if (now && old) {
    int row = selectedRow_;
    std::vector<uint32_t> keys;
    for (const auto& [key, frequency] : frequencies_) keys.push_back(key);
    if (now->allEntriesModified) {
      takeAll(*now, *old);
    } else {
      takeRows(*now, *old);
      PRJControlFrequencyP* const selected = getSelected();
      if (selected && selected->applyCurveDataSet(now->powerTemperatureChart, old->powerTemperatureChart)) {
        // The curve that undo gives back is that of this frequency, wherever it stood.
        const auto place = std::ranges::find(keys, selected->getKey());
        row = place == keys.end() ? -1 : static_cast<int>(place - keys.begin());
      }
    }
    old->frequencyTable.selectRow(row);
  }
  PRJProperty::applyDataSet(next, previous, record);
}

void PRJControlP::copyFrequenciesFrom(const ControlAttributeDataSet& set) {
  for (ControlEntry entry : set.frequencyTable.getPieces()) {
    entry.identity.serial = {};
    addEntry(entry);
  }
}

void PRJControlP::takeAll(const ControlAttributeDataSet& next, ControlAttributeDataSet& previous) {
  std::vector<bool> isNew;
  const std::vector<PRJControlFrequencyP*> before = getFrequencies();
  copyFrequenciesFrom(next);
  for (auto known = before.begin(); const auto& [key, frequency] : frequencies_) {
    isNew.push_back(known == before.end() || *known != frequency.get());
    if (!isNew.back()) ++known;
  }
  previous.frequencyTable.keepPieces(listEntries());
  for (std::size_t row = isNew.size(); row-- > 0;) {
    if (isNew[row]) previous.frequencyTable.recordRowDeleted(row);
  }
}

void PRJControlP::takeRows(ControlAttributeDataSet& next, ControlAttributeDataSet& previous) {
  int row = next.frequencyTable.getFirstSelectedRow();
  const auto lastRow = [this] { return static_cast<int>(frequencies_.size()) - 1; };
  applyRowChanges(
      next.frequencyTable, previous.frequencyTable, [&] { previous.frequencyTable.keepPieces(listEntries()); },
      [&](const RowChange& change) {
        takeRow(next, change);
        if (next.holdsPrevious) return;
        if (change.operation == RowOperation::added) row = lastRow();
        if (change.operation == RowOperation::deleted && (row < 0 || row > lastRow())) row = lastRow();
      });
  selectedRow_ = row <= lastRow() ? row : -1;
  next.frequencyTable.selectRow(selectedRow_);
}

namespace {

void takeCells(PRJControlFrequencyP& frequency, const zyndata::TableRow& row) {
  ControlEntry entry{.frequency = frequency.getFrequency(),
                     .low = frequency.getMinTemperature(),
                     .high = frequency.getMaxTemperature()};
  readRow(row, entry);
  frequency.setFrequency(entry.frequency);
  frequency.setMinTemperature(entry.low);
  frequency.setMaxTemperature(entry.high);
}

}  // namespace

void PRJControlP::takeRow(const ControlAttributeDataSet& next, const RowChange& change) {
  const auto tell = [&](EntryChange what, uint32_t key) {
    if (auto* const resolver = next.getAttributeResolver()) resolver->notifyEntry(*this, what, key);
  };
  PRJControlFrequencyP* frequency = getFrequencyAt(change.index);
  const bool isNew = change.operation == RowOperation::added;
  if (isNew) {
    const ControlEntry* const kept = next.frequencyTable.getKeptPiece(change);
    frequency = kept ? addEntry(*kept) : addDefaultFrequency();
  }
  if (!frequency) return;
  if (change.operation == RowOperation::deleted) {
    tell(EntryChange::removing, frequency->getKey());
    removeFrequency(frequency->getKey());
  } else {
    takeCells(*frequency, *change.row);
    tell(isNew ? EntryChange::added : EntryChange::modified, frequency->getKey());
  }
}
