// The grid patches of a project: for each direction a list in the order in which they are applied. The list owns them.
//
// Each direction has a patch that was looked at last, and one direction is the current one. Searches move both, so the
// host can step through the patches.
#pragma once

#include <array>
#include <iosfwd>
#include <memory>
#include <vector>

#include "settings/PRJGridPatch.h"

class PRJGridPatchList {
 public:
  // Another direction than x and y is z.
  uint32_t getNumPatches(uint32_t direction) const;
  PRJGridPatch* getPatch(int number, uint32_t direction);  // from 1; null past either end
  PRJGridPatch* findPatch(const ZYNSerial& serial);        // null when there is none

  bool addPatch(std::unique_ptr<PRJGridPatch> patch);  // at the end of its own direction
  // After the patch with that serial, in the list of that one. Refused when there is none; the caller still owns it.
  bool insertPatchAfter(std::unique_ptr<PRJGridPatch>&& patch, const ZYNSerial& serial);
  std::unique_ptr<PRJGridPatch> removePatch(const ZYNSerial& serial);
  void clear() { *this = {}; }

  PRJGridPatch* getCurrentPatch() const;  // null without patches in the current direction
  PRJGridPatch* selectDirection(uint32_t direction);

  std::ostream& print(std::ostream& stream) const;

 private:
  struct Direction {
    std::vector<std::unique_ptr<PRJGridPatch>> patches;
    std::size_t current = 0;
  };
  static int directionToIndex(uint32_t direction) { return direction == 1 || direction == 2 ? direction - 1 : 2; }
  Direction& directionOf(uint32_t direction) { return directions_[directionToIndex(direction)]; }

  std::array<Direction, 3> directions_;
  int current_ = 0;
};
