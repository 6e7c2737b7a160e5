// Cuts a thick sloping plate into blocks and right-angled prisms, which fill it exactly. Seen from the side, it is a
// tilted rectangle: steps of equal size run along its two long faces, with blocks between them, and two prisms close
// each end. The steps are chosen so that no corner of one face comes close to one of the other, or the grid would have
// lines side by side there.
//
//   const SlopeRealiser slope(record);   // of a valid plate
//   for (const SolidPiece& piece : slope.cut()) ...
#pragma once

#include <array>
#include <cstdint>
#include <numbers>
#include <optional>
#include <vector>

#include "smartparts/SolidPiece.h"

constexpr double degree = std::numbers::pi / 180;

struct SlopingPlateRecord;

class SlopeRealiser {
 public:
  explicit SlopeRealiser(const SlopingPlateRecord& plate);

  // The face of the plate on which a prism lies is told by its quarter turns, and by its name.
  enum Face { highY, lowZ, lowY, highZ };

  // x of a piece is z of the plate, y is y, and z leads against its x axis. Blocks come first, then the prisms of faces
  // that have only one.
  std::vector<SolidPiece> cut() const;
  uint64_t countSolids() const;                         // at most
  bool isLongFace(int face) const;                      // one with steps
  double getStepAlongY() const { return stepSize(1); }  // 0 when there are none
  double getStepAlongZ() const { return stepSize(0); }

 private:
  using Point = std::array<double, 2>;  // z and y of the plate

  double stepSize(int axis) const { return steps_ > 0 ? std::abs(way_[axis]) / steps_ : 0; }

  double width_;
  double negligible_;       // a length that only rounding leaves
  bool isStubby_;           // thicker than long, so that the ends are the long faces
  int across_;              // the axis along which the blocks reach from face to face; the steps lead along the other
  Point start_, way_;       // of the steps on the one long face
  double depth_;            // from there to the other one, along `across_`
  Point nearTip_, farTip_;  // the corners beyond the steps
  double steps_ = 0;
};

// The angle, in degrees, at which a plate of some length fills a box of this run and rise; the one nearest to `near`
// when there are several. Nothing when no plate of the thickness does.
std::optional<double> solveSlopeAngle(double run, double rise, double thickness, double near);
