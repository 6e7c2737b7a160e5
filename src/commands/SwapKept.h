// Undo and redo of whatever a manager replaces: hand over what is kept, and keep what comes back.
#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace zyncmd {

template <class T>
bool holdsData(const std::vector<T>& kept) {
  return !kept.empty();
}
template <class T>
bool holdsData(const std::unique_ptr<T>& kept) {
  return kept != nullptr;
}

// `apply(kept, replaced)` is the manager's set operation. False: it refuses, and what is kept stays for the next try.
// With nothing kept, nothing happens.
template <class Kept, class Apply>
bool swapKept(Kept& kept, Apply apply) {
  if (!holdsData(kept)) return true;
  Kept replaced;
  if (!apply(kept, replaced)) return false;
  kept = std::move(replaced);
  return true;
}

}  // namespace zyncmd
