/*
 * Lays out the blocks of a package from its record and says which of them apply. layBlocks fills
 * one table for both kinds of package, wanted or not, and listBlockCodes picks the codes that
 * count; a code is an index into that table, so the two must change together. Entered resistances
 * become heights by resistance * conductivity * area. A standoff block whose height comes out as 0
 * stays in the list, and isMade turns it down.
 */
#include "smartparts/electronics/PackageBlocks.h"

#include <cmath>
#include <utility>

#include "smartparts/electronics/PackageAttributes.h"

namespace {

enum Coverage : uint32_t { fullCoverage, peripheralCoverage, innerCoverage, bothCoverage };

struct Region {
  double length, width, height = 0;
  double area() const { return length * width; }
};

struct Standoff {
  Region outer, middle, inner;
};

// The rings of balls follow the cores: the outer one surrounds one of them, and the inner balls lie below the smaller.
Standoff layStandoff(const CompactComponentRecord& r, double underfill) {
  const Region body{r.bodyLengthX0, r.bodyWidthY0}, top{r.topCoreLengthX0, r.topCoreWidthY0},
      bottom{r.bottomCoreLengthX0, r.bottomCoreWidthY0};
  const auto [smaller, larger] = top.area() <= bottom.area() ? std::pair(top, bottom) : std::pair(bottom, top);
  // The area inside the ring of outer balls, or that of the inner balls, decides which core is
  // nearer. With a body of 100 and outer balls on 64, 36 is wanted; cores of 16 and 40 have a mean
  // of 28, so the larger one is taken.
  const double wanted = r.ballPinsCoverage == innerCoverage ? static_cast<double>(r.standoffAreaInnerBallsPins)
                                                            : body.area() - r.standoffAreaOuterBallsPins;
  Standoff made{body, (smaller.area() + larger.area()) / 2 >= wanted ? smaller : larger, smaller};
  // Without an underfill all heights stay 0, so none of these blocks is made.
  if (underfill <= 0) return made;

  const float full = r.standoffThickness, first = r.firstInterconnectResistance,
              second = r.secondInterconnectResistance;
  const auto heightFor = [&](double area, float interconnects) {
    return StandoffRegion{area, full, underfill, interconnects}.getEquivalentThickness();
  };
  // The outer block spans the whole body, but only the ring around the middle one counts for its
  // resistance.
  const double ring = body.area() - made.middle.area(), inner = made.inner.area();
  switch (r.ballPinsCoverage) {
    case fullCoverage:
      made.outer.height = heightFor(body.area(), first);
      break;
    case peripheralCoverage:
      made.outer.height = heightFor(ring, second);
      made.middle.height = full;
      break;
    case innerCoverage:
      made.outer.height = full;
      made.middle.height = heightFor(made.middle.area(), first);
      break;
    default:
      constexpr double leastShare = 1e-5;  // a gap that is narrower is none
      // If the smaller core was chosen for the middle, it coincides with the inner block: the
      // difference is 0, its height becomes 0 and it is not made.
      const bool hasGap = std::abs(made.middle.area() - inner) >= leastShare * (ring + inner);
      made.outer.height = heightFor(ring, second);
      made.middle.height = hasGap ? full : 0;
      made.inner.height = heightFor(inner, first);
  }
  return made;
}

// Half of the resistance of the leads lies in their feet, the other half between two nodes of the network.
struct Feet {
  double sides, ends;  // their heights
};
Feet layFeet(const CompactComponentRecord& r, const Package& package, double conductivity) {
  const double sides = static_cast<double>(r.bodyLengthX0) * r.yoExtent,
               ends = static_cast<double>(r.bodyWidthY0) * r.xoExtent;
  if (package.leadsNodes != 1) {
    // Each foot takes the whole entered value over the area of its own row; two equal feet in
    // parallel then come to half of it.
    return {r.firstInterconnectResistance * conductivity * sides, r.secondInterconnectResistance * conductivity * ends};
  }
  // A single node shares one resistance among all rows. With four rows, sides of 20 mm², ends of
  // 10 mm², 4 K/W and 0.5 W/(m K), the area is 60 mm² and the height 0.06 mm, which amounts to 2
  // K/W.
  const double area = package.leadRows == 4 ? 2 * (sides + ends) : package.leadRows == 2 ? 2 * sides : sides;
  const double height = 0.5 * r.firstInterconnectResistance * conductivity * area;
  return {height, height};
}

std::vector<PackageBlock> layBlocks(const CompactComponentRecord& r, double underfill, double body) {
  using namespace PackageNode;
  const Package package(r);
  const double length = r.bodyLengthX0, width = r.bodyWidthY0, x = r.xoExtent, y = r.yoExtent;
  const double low = r.bottomLayerThicknessZ0, middle = r.middleLayerThicknessZ0, high = r.topLayerThicknessZ0,
               upTo = low + middle;
  const double dx = package.leadsBefore.x, dy = package.leadsBefore.y;
  const Vector3D top(r.topCoreLengthX0, r.topCoreWidthY0, 0), bottom(r.bottomCoreLengthX0, r.bottomCoreWidthY0, 0);
  const auto centred = [&](const Vector3D& size, double z) {
    return Vector3D((length - size.x) / 2 + dx, (width - size.y) / 2 + dy, z);
  };

  // Leads, and below them what connects them to the board.
  const bool isHigh = package.hasFullHeightLeads && !package.hasRaisedCore;
  // Leads of full height lie in the top layer, and their connection fills both layers below,
  // unless the core is raised. With layers of 0.2, 0.3 and 0.5 from below, they start at 0.5;
  // otherwise they lie in the middle layer and start at 0.2.
  const double leads = isHigh ? high : middle, below = isHigh ? upTo : low;
  const Vector3D sideLeads(length, y, leads), endLeads(x, width, leads), sideConnect(length, y, below),
      endConnect(x, width, below);
  const double farX = length + dx, farY = width + y;

  const Feet feet = layFeet(r, package, body);
  const Standoff standoff = layStandoff(r, underfill);
  const double fill = underfill > 0 ? r.standoffThickness : 0;
  const char* const outerName = r.ballPinsCoverage == fullCoverage ? "Standoff" : "Standoff Outer";
  const char* const middleName = r.ballPinsCoverage == bothCoverage ? "Standoff Middle" : "Standoff Inner";
  const auto sizeOf = [](const Region& region) { return Vector3D(region.length, region.width, region.height); };

  const double twoHigh = r.twoResistorTopThicknessZ0, twoLow = r.twoResistorBottomThicknessZ0;
  // A layer of the body's material as thick as the resistance needs: 2 K/W at 0.5 W/(m K) on 1 cm²
  // gives 0.1 mm.
  const double contact = r.junctionToBoardResistance * body * length * width;

  // The place in this list is the code, so inserting a block anywhere but at the end would shift
  // the others. Entry 0 is what at() returns for unknown codes. Blocks 16 and 19 to 21 need no
  // shift by dx and dy, as they are listed only for packages where both are 0.
  return {{"", {length, width, 0}, {}},
          {"Junction", {top.x, top.y, middle}, centred(top, low), 0},  // 1
          {"Top Inner", {top.x, top.y, high}, centred(top, upTo), topInner},
          {"Bottom Inner", {bottom.x, bottom.y, low}, centred(bottom, 0), bottomInner},
          {"Top Outer 1", {length, width, middle}, {dx, dy, low}, topOuter},
          {"Top Outer 2", {length, width, high}, {dx, dy, upTo}, topOuter},
          {"Bottom Outer", {length, width, low}, {dx, dy, 0}, bottomOuter},
          {"Leads Side", sideLeads, {dx, 0, below}, leadsSide1},  // 7
          {"Leads Side", sideLeads, {dx, farY, below}, leadsSide2},
          {"Leads End", endLeads, {0, y, below}, leadsEnd1},
          {"Leads End", endLeads, {farX, y, below}, leadsEnd2},
          {"Lead Connect Side", sideConnect, {dx, 0, 0}, leadsConnectSide1},  // 11
          {"Lead Connect Side", sideConnect, {dx, farY, 0}, leadsConnectSide2},
          {"Leads Connect End", endConnect, {0, y, 0}, leadsConnectEnd1},
          {"Leads Connect End", endConnect, {farX, y, 0}, leadsConnectEnd2},
          {"Standoff", {length, width, fill}, {dx, dy, 0}},  // 15
          {outerName, sizeOf(standoff.outer), {}},
          {middleName, sizeOf(standoff.middle), centred(sizeOf(standoff.middle), 0)},
          {"Standoff Inner", sizeOf(standoff.inner), centred(sizeOf(standoff.inner), 0)},
          {"Top", {length, width, twoHigh}, {0, 0, twoLow}, topInner},  // 19
          {"Junction", {length, width, twoLow}, {}, 0},
          {"PCB Contact", {length, width, contact}, {}},
          {"Foot Connect End 1", {x, width, feet.ends}, {0, y, 0}},  // 22
          {"Foot Connect Side 1", {length, y, feet.sides}, {dx, 0, 0}},
          {"Foot Connect End 2", {x, width, feet.ends}, {farX, y, 0}},
          {"Foot Connect Side 2", {length, y, feet.sides}, {dx, farY, 0}}};
}

}  // namespace

std::vector<int> listBlockCodes(const CompactComponentRecord& record) {
  const Package package(record);
  if (!package.isGeneral) return {20, 19, 21};
  // Where blocks share space, the inner one follows the outer: 3 after 6, 1 after 4, 2 after 5,
  // and a foot after the connection in which it stands.
  std::vector<int> codes{6, 3, 4, 1};
  const auto append = [&codes](std::initializer_list<int> more) { codes.insert(codes.end(), more); };
  if (package.isPeripheral) {
    append({11, 7, 23});
    if (package.leadRows >= 2) append({12, 8, 25});
    if (package.leadRows == 4) append({13, 14, 9, 10, 22, 24});
  }
  if (!package.hasRaisedCore) append({5});
  append({2});
  if (package.isPeripheral) {
    append({15});
  } else {
    append({16});
    if (record.ballPinsCoverage != fullCoverage) append({17});
    if (record.ballPinsCoverage == bothCoverage) append({18});
  }
  return codes;
}

PackageBlocks::PackageBlocks(const CompactComponentRecord& record, double underfill, double body)
    : blocks_(layBlocks(record, underfill, body)), codes_(listBlockCodes(record)) {}

const PackageBlock& PackageBlocks::at(int code) const {
  const bool isKnown = code > 0 && static_cast<std::size_t>(code) < blocks_.size();
  return blocks_[isKnown ? static_cast<std::size_t>(code) : 0];
}

Vector3D PackageBlocks::getJunctionCentre() const {
  // Only the list for two resistors starts with 20, so the first code tells which block holds the
  // junction; reordering that list would break this.
  const PackageBlock& junction = at(codes_.front() == 20 ? 20 : 1);
  return junction.position + junction.size / 2;
}
