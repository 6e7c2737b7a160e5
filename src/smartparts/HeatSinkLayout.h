// Where the fins of a heat sink stand, as plain values before any object is made of them. They do not overlap, and
// stand on the base, when the record has no problems.
#pragma once

#include <cstddef>
#include <vector>

#include "base/Vector3D.h"
#include "records/HeatSinkRecord.h"

struct HeatSinkLayout {
  enum Kind { innerFin, leftFin, rightFin, leftBracket, rightBracket };
  struct Fin {
    Kind kind;
    int column;         // across the base, from 1
    Vector3D size, at;  // the low corner, in the frame of the base
  };
  // Between two fins that stand beside each other: of staggered pins, those of the next row of the same kind. For pins
  // there is one for each row and each column.
  struct Gap {
    int axis;
    double start, end;
    std::size_t before, after;  // positions in `fins`
  };

  std::vector<Fin> fins;  // row by row
  std::vector<Gap> gaps;

  explicit HeatSinkLayout(const HeatSinkRecord& sink) { sink.hasPins() ? layOutPins(sink) : layOutPlates(sink); }

 private:
  void layOutPlates(const HeatSinkRecord& sink);
  void layOutPins(const HeatSinkRecord& sink);
};
