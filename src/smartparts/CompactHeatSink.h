// What a porous block has to do in place of the fins of a heat sink: obstruct the air as they do, and pass heat from
// the base to it.
#pragma once

#include <array>
#include <span>

#include "records/HeatSinkRecord.h"
#include "records/ResistanceAttributeRecord.h"
#include "records/SurfaceExchangeAttributeRecord.h"

SurfaceExchangeAttributeRecord heatExchangeOf(const HeatSinkRecord& sink);  // of the top of the base
ResistanceAttributeRecord finResistanceOf(const HeatSinkRecord& sink);      // of the block

// The faces through which air enters and leaves the block: plates that carry one of the losses.
struct CompactFace {
  const char* name;
  int collapsedTo, direction;
  std::size_t loss;  // of pins; plates have one for all their faces
};
inline constexpr CompactFace compactFaces[] = {{"XLowFace", 1, 1, 0},
                                               {"XHighFace", 3, 1, 0},
                                               {"ZHighFace", 3, 3, 1},
                                               {"YHighFace", 3, 2, 2},
                                               {"YLowFace", 1, 2, 2}};
inline std::span<const CompactFace> compactFacesOf(const HeatSinkRecord& sink) {
  return std::span(compactFaces).first(sink.hasPins() ? 5 : 3);
}
std::array<ResistanceAttributeRecord, 3> entryExitLossesOf(const HeatSinkRecord& sink);
