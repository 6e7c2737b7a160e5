/*
 * Prints the roughness and component heights of both board sides, top first, through the getters
 * that map side numbers to stored heights.
 */
#include "attributes/PRJPCBPrimitiveP.h"

#include <ostream>

#include "attributes/AttributeDump.h"

std::ostream& PRJPCBPrimitiveP::print(std::ostream& stream) const {
  AttributeDump dump(stream, *this);
  for (int side = 0; side < 2; ++side) {
    dump.line(1, side == 0 ? "Top" : "Bottom", ' ');
    dump.value(2, "RoughnessHeight", getRoughnessHeight(side), 0);
    dump.value(2, "ComponentHeight", getComponentHeight(side), 0);
  }
  dump.rule();
  return stream;
}
