#include "smartparts/SlopeRealiser.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "records/SlopingPlateRecord.h"

namespace {

// With steps of the same size on both faces, only the difference of their numbers tells how far two corners lie apart.
// Those that meet are no gap.
double smallestGap(double depth, double step, double steps) {
  double smallest = std::numeric_limits<double>::infinity();
  const double nearest = std::min(std::floor(depth / step), steps - 1);
  for (const double apart : {nearest - 1, nearest, nearest + 1}) {
    const double gap = std::abs(depth - apart * step);
    if (apart >= 0 && apart < steps && gap > 1e-12 * depth) smallest = std::min(smallest, gap);
  }
  return smallest;
}

// As few as the depth allows, or one or two more where that keeps the corners further apart.
double chooseSteps(double way, double depth) {
  const double fewest = std::max(1., std::ceil(way / depth));
  std::array<double, 3> gaps;
  for (int more = 0; more < 3; ++more) {
    gaps[more] = smallestGap(depth, way / (fewest + more), fewest + more);
  }
  if (gaps[0] > gaps[1] && gaps[0] > gaps[2]) return fewest;
  return gaps[1] > gaps[0] && gaps[1] > gaps[2] ? fewest + 1 : fewest + 2;
}

void arrange(std::vector<SolidPiece>& pieces) {
  std::array<int, 4> count{};
  for (const SolidPiece& piece : pieces) {
    if (piece.kind == SolidPiece::prism) ++count[piece.quarterTurns];
  }
  using enum SlopeRealiser::Face;
  const bool singleY = count[lowY] <= 1 && count[highY] <= 1, singleZ = count[lowZ] <= 1 && count[highZ] <= 1;
  std::array<int, 4> rank;
  rank[lowY] = singleY ? 1 : 5;
  rank[highY] = singleY ? 2 : 5;
  rank[lowZ] = singleZ ? 3 : 5;
  rank[highZ] = singleZ ? 4 : 5;
  std::ranges::stable_sort(pieces, {}, [&](const SolidPiece& piece) {
    return piece.kind == SolidPiece::block ? 0 : rank[piece.quarterTurns];
  });
}

}  // namespace

SlopeRealiser::SlopeRealiser(const SlopingPlateRecord& plate)
    : width_(plate.width),
      negligible_(1e-12 * std::max(plate.length, plate.thickness)),
      isStubby_(plate.thickness > plate.length) {
  const double sine = std::sin(plate.angle * degree), cosine = std::cos(plate.angle * degree);
  Point along{plate.length * sine, plate.length * cosine}, through{plate.thickness * cosine, -plate.thickness * sine};
  if (isStubby_) std::swap(along, through);
  across_ = (isStubby_ ? 90 - plate.angle : plate.angle) <= 45 ? 0 : 1;
  const int onward = 1 - across_;

  // The corners of the rectangle are its origin, both edges and their sum. Two of them begin and end the steps.
  const Point origin{}, opposite{along[0] + through[0], along[1] + through[1]};
  const Point end = across_ == 0 ? opposite : along;
  start_ = across_ == 0 ? origin : through;
  nearTip_ = across_ == 0 ? through : origin;
  farTip_ = across_ == 0 ? along : opposite;

  const double slope = along[across_] / along[onward];
  way_[onward] = end[onward] - start_[onward];
  way_[across_] = way_[onward] * slope;
  depth_ = nearTip_[across_] + (start_[onward] - nearTip_[onward]) * slope - start_[across_];
  if (std::abs(way_[onward]) > negligible_) steps_ = chooseSteps(std::abs(way_[across_]), std::abs(depth_));
}

uint64_t SlopeRealiser::countSolids() const {
  constexpr double most = 1e18;
  return 4 + static_cast<uint64_t>(steps_ < most ? 3 * steps_ : most);
}

bool SlopeRealiser::isLongFace(int face) const { return (face == highY || face == lowY) == isStubby_; }

std::vector<SolidPiece> SlopeRealiser::cut() const {
  std::vector<SolidPiece> pieces;
  pieces.reserve(countSolids());
  const auto pointAt = [&](double across, double onward) {
    return across_ == 0 ? Point2D{across, onward} : Point2D{onward, across};
  };
  std::array<int, 4> prisms{};
  const auto addPrism = [&](const Point2D& corner, const Point2D& legs) {
    if (std::abs(legs.x) <= negligible_ || std::abs(legs.y) <= negligible_) return;
    static constexpr const char* kinds[] = {"HighYPrism", "LowZPrism", "LowYPrism", "HighZPrism"};
    SolidPiece prism = makePrism({}, corner, legs, width_);
    const int face = prism.quarterTurns;
    prism.name = kinds[face] + std::to_string(prisms[face]++);
    pieces.push_back(std::move(prism));
  };
  int blocks = 0;
  const auto addBlock = [&](const Point2D& one, const Point2D& other) {
    const Vector3D size{std::abs(other.x - one.x), std::abs(other.y - one.y), width_};
    if (size.x <= negligible_ || size.y <= negligible_) return;
    const Vector3D at{std::min(one.x, other.x), std::min(one.y, other.y), 0};
    pieces.push_back({SolidPiece::block, "Cuboid" + std::to_string(blocks++), size, at});
  };

  // Where a step begins on the one long face. The other one lies by `depth_` across.
  const auto cornerAt = [&](double step) {
    const double part = steps_ > 0 ? step / steps_ : 0;
    return std::pair(start_[across_] + part * way_[across_], start_[1 - across_] + part * way_[1 - across_]);
  };
  for (double step = 0; step < steps_; ++step) {
    const auto [from, low] = cornerAt(step);
    const auto [to, high] = cornerAt(step + 1);
    addPrism(pointAt(to, low), pointAt(from - to, high - low));
    addBlock(pointAt(to, low), pointAt(from + depth_, high));
    addPrism(pointAt(from + depth_, high), pointAt(to - from, low - high));
  }

  // Both ends: from the line on which the steps begin or end to the corner beyond.
  for (const bool isFar : {false, true}) {
    const Point& tip = isFar ? farTip_ : nearTip_;
    const auto [one, level] = cornerAt(isFar ? steps_ : 0);
    std::array<double, 2> sides{one, one + depth_};
    std::ranges::sort(sides);
    if (isFar || across_ == 0) std::ranges::reverse(sides);
    for (const double side : sides) {
      addPrism(pointAt(tip[across_], level), pointAt(side - tip[across_], tip[1 - across_] - level));
    }
  }
  arrange(pieces);
  return pieces;
}

// A plate of the length l and the thickness t has the run  l cos(a) + t sin(a)  and the rise  l sin(a) + t cos(a).
// Without l, that is  run sin(a) - rise cos(a) + t cos(2 a) = 0.
std::optional<double> solveSlopeAngle(double run, double rise, double thickness, double near) {
  if (!(run + rise > 0)) return std::nullopt;
  constexpr double diagonal = std::numbers::pi / 4;
  const auto excess = [&](double a) { return run * std::sin(a) - rise * std::cos(a) + thickness * std::cos(2 * a); };
  const auto lengthAt = [&](double a) { return run * std::cos(a) + rise * std::sin(a) - thickness * std::sin(2 * a); };
  // Between two of these angles there is one solution at most.
  std::array<double, 4> bounds{0, diagonal, diagonal + std::atan(std::cbrt((run - rise) / (run + rise))), 2 * diagonal};
  std::ranges::sort(bounds);
  std::optional<double> best;
  for (std::size_t i = 1; i < bounds.size(); ++i) {
    double low = bounds[i - 1], high = bounds[i];
    const bool startsBelow = excess(low) < 0;
    if (startsBelow == (excess(high) < 0)) continue;
    for (double middle = (low + high) / 2; low < middle && middle < high; middle = (low + high) / 2) {
      ((excess(middle) < 0) == startsBelow ? low : high) = middle;
    }
    const double angle = low / degree;
    const bool isNearer = !best || std::abs(angle - near) < std::abs(*best - near);
    if (lengthAt(low) > 0 && isNearer) best = angle;
  }
  return best;
}
