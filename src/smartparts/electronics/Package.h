// What the record of a compact package says, worked out once: whether it has leads, where they leave its sides free,
// what room they take, and which nodes its thermal network has. Settings of the record that do not apply count for
// nothing here.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "base/Vector3D.h"
#include "records/CompactComponentRecord.h"

// The nodes of a package by their numbers: 1 to 16 are its places, and a junction is 16 more than its own number.
namespace PackageNode {
enum : int {
  topInner = 1,
  bottomInner,
  topOuter,
  bottomOuter,
  internal1,
  internal2,
  side,
  end,
  leadsSide1,
  leadsEnd1,
  leadsSide2,
  leadsEnd2,
  leadsConnectSide1,  // from here on the solver's own, between the leads and the board
  leadsConnectEnd1,
  leadsConnectSide2,
  leadsConnectEnd2,
  firstJunction
};
}

struct Package {
  explicit Package(const CompactComponentRecord& record);

  bool isGeneral;  // else there are two resistors, and the leads count for nothing
  bool isPeripheral, hasRaisedCore;
  bool hasFullHeightLeads = false;
  std::array<bool, 4> freeSides{true, true, true, true};  // low x, high x, low y, high y
  int leadRows = 0;                                       // 0 to 4
  int leadsNodes = 0, sideNodes;
  Vector3D body;                     // without the standoff
  Vector3D leadsBefore, leadsAfter;  // what the leads add to it

  bool hasKnownNodes() const { return leadsNodes != 3 && leadsNodes <= 4 && sideNodes <= 2; }
  // The numbers of all nodes, in the order in which they are offered.
  std::vector<uint64_t> nodeIds(std::span<const int> junctions) const;
};
