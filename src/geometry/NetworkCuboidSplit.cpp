// How a thermal network cuts the flat cuboids of its nodes where they overlap.
#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "base/Axis.h"
#include "base/NearlyEqual.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkCuboid.h"
#include "geometry/PRJNetworkNode.h"

namespace {

// A flat cuboid as it stands in its network, which may be turned.
struct Plate {
  PRJNetworkCuboid* cuboid;
  Transform3D toNetwork;
  ZYNDoubleBox box = cuboid->getLocalBoundingBox().transformed(toNetwork);
  int flat = toNetwork.transformAxis(cuboid->getCollapseDirection()).axis;
};

// What stands askew in its network cannot be cut along the axes.
bool isAskew(const Transform3D& toNetwork) {
  for (int i = 0; i < 3; ++i) {
    const Vector3D& edge = toNetwork.row(i);
    if (!nearlyEqual(std::max({std::abs(edge.x), std::abs(edge.y), std::abs(edge.z)}), edge.length())) return true;
  }
  return false;
}

// Whether a length along an axis of the plate is more than what rounding leaves.
bool counts(double length, const ZYNDoubleBox& plate, int index) {
  return length > 1e-7 * (plate.hi[index] - plate.lo[index]);
}

// Those that only touch do not overlap, but along an axis on which one is flat there is nothing more to share.
bool overlap(const Plate& a, const Plate& b) {
  for (int i = 0; i < 3; ++i) {
    const double from = std::max(a.box.lo[i], b.box.lo[i]), to = std::min(a.box.hi[i], b.box.hi[i]);
    const bool isOneFlat = i == axisToIndex(a.flat) || i == axisToIndex(b.flat);
    const bool isShared =
        isOneFlat ? atLeastNearly(to, from) : counts(to - from, a.box, i) && counts(to - from, b.box, i);
    if (!isShared) return false;
  }
  return true;
}

// A piece of the plate, in the same node. It is as thick as the cuboid was, which may lie in the middle of it.
PRJNetworkCuboid* addPiece(const Plate& plate, const ZYNDoubleBox& box) {
  Vector3D low, high{1, 1, 1};
  for (int i = 0; i < 3; ++i) {
    const auto [axis, reversed] = plate.toNetwork.transformAxis(indexToAxis(i));
    if (axis == plate.flat) continue;
    const int k = axisToIndex(axis);
    double from = plate.box.lo[k], to = plate.box.hi[k];
    if (reversed) std::swap(from, to);
    std::tie(low[i], high[i]) = std::minmax({(box.lo[k] - from) / (to - from), (box.hi[k] - from) / (to - from)});
  }
  auto piece = std::make_unique<PRJNetworkCuboid>(*plate.cuboid);
  piece->makeNewSerial();
  piece->setRelativeTransform(Transform3D::makeScaling(high - low) * Transform3D::makeTranslation(low) *
                              plate.cuboid->getRelativeTransform());
  return plate.cuboid->getParent()->addChild(std::move(piece));
}

// The first cut goes over the whole width of the larger cuboid, the second beside what it shares with the smaller one.
struct Cut {
  int axis;  // as an index
  Side first;
};
constexpr Cut cuts[3][2] = {{{2, Side::high}, {1, Side::high}},
                            {{0, Side::low}, {2, Side::high}},
                            {{0, Side::low}, {1, Side::high}}};  // by the axis on which they are flat

std::vector<PRJNetworkCuboid*> cutAround(const Plate& large, const ZYNDoubleBox& small) {
  std::vector<PRJNetworkCuboid*> pieces;
  ZYNDoubleBox rest = large.box;
  const auto addIfAny = [&](const ZYNDoubleBox& box, int axis) {
    if (!counts(box.hi[axis] - box.lo[axis], large.box, axis)) return;
    if (PRJNetworkCuboid* const piece = addPiece(large, box)) pieces.push_back(piece);
  };
  for (const auto& [axis, first] : cuts[axisToIndex(large.flat)]) {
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
  std::vector<Plate> plates;
  for (PRJNetworkCuboid* const cuboid : collectPlanarNetworkCuboids()) {
    const Transform3D place = cuboid->getRelativeTransform() * cuboid->getParent()->getRelativeTransform();
    const Plate plate{cuboid, place};
    if (!isAskew(place) && plate.box.area(plate.flat) > 0) plates.push_back(plate);
  }
  std::vector<std::pair<const Plate*, const Plate*>> overlaps;
  std::vector<int> met(plates.size());
  for (std::size_t i = 0; i < plates.size(); ++i) {
    for (std::size_t j = i + 1; j < plates.size(); ++j) {
      if (!overlap(plates[i], plates[j])) continue;
      overlaps.emplace_back(&plates[i], &plates[j]);
      ++met[i], ++met[j];
    }
  }
  result.multipleOverlap = std::ranges::any_of(met, [](int times) { return times > 1; });
  if (result.multipleOverlap) return false;

  for (const auto& [first, second] : overlaps) {
    const int flat = first->flat;
    if (flat != second->flat) continue;
    const bool isFirstLarger = first->box.area(flat) > second->box.area(flat);
    const Plate &large = isFirstLarger ? *first : *second, &small = isFirstLarger ? *second : *first;
    const std::vector<PRJNetworkCuboid*> pieces = cutAround(large, small.box);
    if (pieces.empty()) continue;
    result.created.insert(result.created.end(), pieces.begin(), pieces.end());
    result.removed.push_back(large.cuboid->getParent()->removeChild(*large.cuboid));
  }
  return !result.created.empty();
}
