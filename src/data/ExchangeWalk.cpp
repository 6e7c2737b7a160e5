#include "data/ExchangeWalk.h"

#include <algorithm>

namespace zyndata {

Exchange::Row& Exchange::nextRow(const Key& key) {
  if (step_ == Step::take) rows_.push_back({key});
  return rows_.at(row_++);
}

// The old data set may have more rows than the new one, which then is a plainer data set of a mixed selection.
bool Exchange::wasTaken(const Key& key) {
  const auto from = rows_.begin() + static_cast<std::ptrdiff_t>(compared_);
  const auto row = std::find_if(from, rows_.end(), [&](const Row& row) { return row.key == key; });
  if (row == rows_.end()) return false;
  compared_ = static_cast<std::size_t>(row - rows_.begin()) + 1;
  return row->taken;
}

bool Exchange::anyTaken() const {
  return std::any_of(rows_.begin(), rows_.end(), [](const Row& row) { return row.taken; });
}

}  // namespace zyndata
