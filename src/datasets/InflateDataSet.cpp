/*
 * Removes the entries from the lowest key up on destruction, an order std::map's own destructor
 * does not promise, and finds them by key.
 */
#include "datasets/InflateDataSet.h"

namespace zyndata {

InflateDataSet::~InflateDataSet() {
  while (!entries_.empty()) entries_.erase(entries_.begin());
}

bool InflateDataSet::findEntry(int key, Entry*& entry) const {
  const auto found = entries_.find(key);
  entry = found == entries_.end() ? nullptr : found->second.get();
  return found != entries_.end();
}

}  // namespace zyndata
