// How a thermal network cuts the flat cuboids of its nodes where they overlap.
#include <map>
#include <utility>

#include "base/Axis.h"
#include "base/NearlyEqual.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkCuboid.h"
#include "geometry/PRJNetworkNode.h"

namespace {

using Overlap = std::pair<PRJNetworkCuboid*, PRJNetworkCuboid*>;

// A piece of the cuboid, in the same node.
PRJNetworkCuboid* addPiece(const PRJNetworkCuboid& cuboid, const ZYNDoubleBox& box) {
  auto piece = std::make_unique<PRJNetworkCuboid>(cuboid);
  piece->makeNewSerial();
  PRJNetworkCuboid* const added = cuboid.getParent()->addChild(std::move(piece));
  if (!added) return nullptr;
  added->setGlobalSize(box.size(), 1);
  added->setGlobalPosition(box.lowerCorner());
  return added;
}

// The first cut goes over the whole width of the larger cuboid, the second beside what it shares with the smaller one.
struct Cut {
  int axis;  // as an index
  Side first;
};
constexpr Cut cuts[3][2] = {{{2, Side::high}, {1, Side::high}},
                            {{0, Side::low}, {2, Side::high}},
                            {{0, Side::low}, {1, Side::high}}};  // by the axis on which they are flat

std::vector<PRJNetworkCuboid*> cutAround(PRJNetworkCuboid& large, const ZYNDoubleBox& small) {
  std::vector<PRJNetworkCuboid*> pieces;
  ZYNDoubleBox rest = large.getGlobalBox();
  const auto addIfAny = [&](const ZYNDoubleBox& box, int axis) {
    if (box.hi[axis] <= box.lo[axis] || nearlyEqual(box.lo[axis], box.hi[axis])) return;
    if (PRJNetworkCuboid* const piece = addPiece(large, box)) pieces.push_back(piece);
  };
  for (const auto& [axis, first] : cuts[axisToIndex(large.getCollapseDirection())]) {
    ZYNDoubleBox low = rest, high = rest;
    low.hi[axis] = std::max(rest.lo[axis], small.lo[axis]);
    high.lo[axis] = std::min(rest.hi[axis], small.hi[axis]);
    addIfAny(first == Side::low ? low : high, axis);
    addIfAny(first == Side::low ? high : low, axis);
    rest.lo[axis] = low.hi[axis];
    rest.hi[axis] = high.lo[axis];
  }
  return pieces;
}

}  // namespace

std::vector<PRJNetworkCuboid*> PRJNetworkAssembly::collectPlanarNetworkCuboids() const {
  std::vector<PRJNetworkCuboid*> planar;
  for (const auto& node : children_) {
    for (const auto& child : static_cast<PRJNetworkNode&>(*node).userChildren()) {
      auto* const cuboid = dynamic_cast<PRJNetworkCuboid*>(child.get());
      if (cuboid && cuboid->getCollapsedTo() != 0) planar.push_back(cuboid);
    }
  }
  return planar;
}

bool PRJNetworkAssembly::splitOverlappingNetworkCuboids(SplitCuboids& result) {
  const std::vector<PRJNetworkCuboid*> planar = collectPlanarNetworkCuboids();
  std::vector<ZYNDoubleBox> boxes;
  for (PRJNetworkCuboid* const cuboid : planar) boxes.push_back(cuboid->getGlobalBox());
  std::vector<Overlap> overlaps;
  std::vector<int> met(planar.size());
  for (std::size_t i = 0; i < planar.size(); ++i) {
    for (std::size_t j = i + 1; j < planar.size(); ++j) {
      ZYNDoubleBox common;
      if (!boxes[i].intersectSolid(common, boxes[j])) continue;
      overlaps.emplace_back(planar[i], planar[j]);
      ++met[i], ++met[j];
    }
  }
  result.multipleOverlap = std::ranges::any_of(met, [](int times) { return times > 1; });
  if (result.multipleOverlap) return false;

  for (const auto& [first, second] : overlaps) {
    const int flat = first->getCollapseDirection();
    if (flat != second->getCollapseDirection()) continue;
    const bool isFirstLarger = first->getGlobalBox().area(flat) > second->getGlobalBox().area(flat);
    PRJNetworkCuboid &large = isFirstLarger ? *first : *second, &small = isFirstLarger ? *second : *first;
    const std::vector<PRJNetworkCuboid*> pieces = cutAround(large, small.getGlobalBox());
    if (pieces.empty()) continue;
    result.created.insert(result.created.end(), pieces.begin(), pieces.end());
    result.removed.push_back(large.getParent()->removeChild(large));
  }
  return !result.created.empty();
}
