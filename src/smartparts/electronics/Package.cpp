/*
 * Turns the raw settings of a record into body size, room for leads and node counts. The
 * constructor works in stages and returns as soon as the later settings stop applying, so members
 * it has not reached keep their defaults. nodeIds then reads only the finished counts.
 */
#include "smartparts/electronics/Package.h"

#include <algorithm>

namespace {

constexpr uint32_t most = 5;  // one more than there can be
// Indexed by leadsInterconnect: the entries come in pairs with equal rows, and the odd one of each
// pair has leads of full height.
constexpr int rowsOfLeads[] = {4, 4, 2, 2, 1, 1};

// A count of 9 becomes 5, so the cast cannot overflow and the value still shows as too many.
int countOf(uint32_t nodes) { return static_cast<int>(std::min(nodes, most)); }

}  // namespace

Package::Package(const CompactComponentRecord& r)
    : isGeneral(r.modelType != 0),
      isPeripheral(r.packageType == 1),
      hasRaisedCore(r.topStyle == 1),
      sideNodes(countOf(r.numberOfSideNodes)),
      body(r.bodyLengthX0, r.bodyWidthY0,
           isGeneral ? r.bottomLayerThicknessZ0 + r.middleLayerThicknessZ0 + r.topLayerThicknessZ0
                     : r.twoResistorTopThicknessZ0 + r.twoResistorBottomThicknessZ0) {
  if (!isPeripheral) return;
  leadsNodes = countOf(r.numberOfLeadsNodes);
  if (r.leadsInterconnect >= std::size(rowsOfLeads)) return;
  leadRows = rowsOfLeads[r.leadsInterconnect];
  hasFullHeightLeads = r.leadsInterconnect % 2 == 1;
  if (leadRows < 4) leadsNodes = std::min(leadsNodes, leadRows);

  // Below a raised core, leads at half its height leave nothing of a side either.
  if (hasFullHeightLeads || hasRaisedCore) {
    // Two rows stand at low y and high y and leave both x sides free; a single row leaves high y
    // free too.
    freeSides = {leadRows < 4, leadRows < 4, false, leadRows < 2};
    if (leadRows == 4) sideNodes = 0;
    if (leadRows == 2) sideNodes = std::min(sideNodes, 1);
  }
  if (!isGeneral) return;
  const double x = leadRows == 4 ? r.xoExtent : 0, y = r.yoExtent;
  leadsBefore = {x, y, 0};
  leadsAfter = {x, leadRows > 1 ? y : 0, 0};
}

std::vector<uint64_t> Package::nodeIds(std::span<const int> junctions) const {
  using namespace PackageNode;
  std::vector<uint64_t> ids{topInner, bottomInner, topOuter, bottomOuter, internal1, internal2};
  if (sideNodes > 0) ids.push_back(side);
  if (sideNodes == 2) ids.push_back(end);
  if (leadsNodes > 0) ids.push_back(leadsSide1);
  // With four rows, the second node stands for the ends; with fewer, for the opposite side.
  if (leadsNodes > 1) ids.push_back(leadRows == 4 ? leadsEnd1 : leadsSide2);
  if (leadsNodes == 4 && leadRows == 4) ids.insert(ids.end(), {leadsSide2, leadsEnd2});
  for (const int junction : junctions) ids.push_back(firstJunction - 1 + static_cast<uint64_t>(junction));
  return ids;
}
