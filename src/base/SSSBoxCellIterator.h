// For programs: walks the cells of an index range, x fastest, then y, then z. One not valid or not in order has none.
// Iterators over solids with a sloping face derive from this one and pass over the cells that are not theirs.
//
//   while (const CellTriple* cell = iterator->advance()) ...
#pragma once

#include "base/Axis.h"
#include "base/ZYNBox.h"

class SSSBoxCellIterator {
 public:
  explicit SSSBoxCellIterator(const ZYNIntBox& range);
  SSSBoxCellIterator(const SSSBoxCellIterator&) = default;
  SSSBoxCellIterator& operator=(const SSSBoxCellIterator&) = default;
  virtual ~SSSBoxCellIterator() = default;

  void reset();  // back to the first cell

  // The next cell of the range, or null after the last. The answer belongs to the iterator, which overwrites it.
  const CellTriple* next();
  // The next cell of the solid.
  virtual const CellTriple* advance() { return next(); }

 private:
  CellTriple first_, last_, current_, answer_;
  bool empty_, done_;
};
