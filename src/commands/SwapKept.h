// Undo and redo of whatever a manager replaces: hand over what is kept, and keep what comes back. A manager may throw.
#pragma once

#include <cstddef>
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

// What a manager has done before it throws is taken back: the next try finds all as it was. What it refuses has changed
// nothing.
template <class Step, class TakeBack>
bool doOrTakeBack(Step step, TakeBack takeBack) {
  try {
    return step();
  } catch (...) {
    takeBack();
    throw;
  }
}

// The same for one step of several: those before it are taken back where it is refused, too.
template <class Step, class TakeBack>
bool doWhole(Step step, TakeBack takeBack) {
  if (doOrTakeBack(step, takeBack)) return true;
  takeBack();
  return false;
}

// A step that appends to a list. What a manager has listed before it refuses has not changed, and does not stay there.
template <class T, class Step>
bool doAndList(std::vector<T>& list, Step step) {
  const std::size_t before = list.size();
  const bool isDone = step();
  if (!isDone) list.resize(before);
  return isDone;
}

// `apply(kept, replaced)` is the manager's set operation. False: it refuses, and what is kept stays for the next try.
// With nothing kept, nothing happens.
template <class Kept, class Apply>
bool swapKept(Kept& kept, Apply apply) {
  if (!holdsData(kept)) return true;
  Kept replaced;
  const auto takeBack = [&] {
    Kept none;
    if (holdsData(replaced)) apply(replaced, none);
  };
  if (!doOrTakeBack([&] { return apply(kept, replaced); }, takeBack)) return false;
  kept = std::move(replaced);
  return true;
}

}  // namespace zyncmd
