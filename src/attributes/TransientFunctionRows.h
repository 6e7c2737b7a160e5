// The functions of a transient as the rows of its sheet, with what the sheet shows of the selected one.
#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <vector>

#include "attributes/PRJTransientP.h"
#include "datasets/TransientAttributeDataSet.h"

// The functions over time, and the one whose parameters the sheet shows.
struct TransientFunctionRows {
  std::vector<zyndata::SubFunctionEntry> entries;
  ZYNSerial selected;

  std::ptrdiff_t selectedRow() const {  // -1: none
    const auto found = std::ranges::find(entries, selected, &zyndata::SubFunctionEntry::serial);
    return found == entries.end() ? -1 : found - entries.begin();
  }
  friend bool operator==(const TransientFunctionRows&, const TransientFunctionRows&) = default;
};

zyndata::SubFunctionEntry entryOf(std::unique_ptr<PRJTransientSubFunction> function);
void load(zyndata::TransientAttributeDataSet& set, const TransientFunctionRows& field);
void keep(zyndata::TransientAttributeDataSet& set, const TransientFunctionRows& before,
          const TransientFunctionRows& now);
bool take(const zyndata::TransientAttributeDataSet& set, TransientFunctionRows& field);
