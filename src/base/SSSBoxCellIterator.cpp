/*
 * Steps through an index range like an odometer: the constructor fixes the bounds, and each call
 * answers a copy of the current cell before moving on.
 */
#include "base/SSSBoxCellIterator.h"

SSSBoxCellIterator::SSSBoxCellIterator(const ZYNIntBox& range) : empty_(!range.valid) {
  for (int i = 0; i < 3; ++i) {
    if (range.lo[i] < 0 || range.lo[i] > range.hi[i]) empty_ = true;
    first_[i] = range.lo[i];
    last_[i] = range.hi[i];
  }
  reset();
}

void SSSBoxCellIterator::reset() {
  current_ = first_;
  done_ = empty_;
}

const CellTriple* SSSBoxCellIterator::next() {
  if (done_) return nullptr;
  answer_ = current_;
  for (int i = 0; i < 3; ++i) {
    if (current_[i] < last_[i]) {
      ++current_[i];
      return &answer_;
    }
    current_[i] = first_[i];
  }
  // All three axes have wrapped, so this answer is the last one.
  done_ = true;
  return &answer_;
}
