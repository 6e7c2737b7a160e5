// Undo and redo of whatever a manager replaces: hand over what is kept, and keep what comes back. A manager may throw.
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

// What a step has done before it throws, or before it answers false, is taken back: the next try finds all as it was.
template <class Step, class TakeBack>
bool doWhole(Step step, TakeBack takeBack) {
  try {
    if (step()) return true;
  } catch (...) {
    takeBack();
    throw;
  }
  takeBack();
  return false;
}

// `apply(kept, replaced)` is the manager's set operation. False: it refuses, and what is kept stays for the next try.
// With nothing kept, nothing happens.
template <class Kept, class Apply>
bool swapKept(Kept& kept, Apply apply) {
  if (!holdsData(kept)) return true;
  Kept replaced;
  try {
    if (!apply(kept, replaced)) return false;
  } catch (...) {  // what was replaced before goes back
    Kept none;
    if (holdsData(replaced)) apply(replaced, none);
    throw;
  }
  kept = std::move(replaced);
  return true;
}

}  // namespace zyncmd
