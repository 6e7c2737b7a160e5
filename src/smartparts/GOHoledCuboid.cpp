/*
 * Builds the solid around a round hole by mirroring one quarter of a polygon into four. The
 * corners of that quarter yield blocks and, if wanted, prisms, and one list of pieces serves both
 * the open area and the primitives. Four flat plates then close the outer sides of the square. The
 * count is worked out without building anything, so it must change along with the pieces.
 */
#include "smartparts/GOHoledCuboid.h"

#include "geometry/PRJSolidCuboid.h"
#include "smartparts/SolidPiece.h"

uint64_t GOHoledCuboid::countSolids() const {
  constexpr uint64_t sides = 4;
  if (record_.stepCount <= 0) return sides;
  // With three steps and prisms there are 8 blocks, 12 prisms and 4 plates, which makes 24;
  // without prisms 12.
  return static_cast<uint64_t>(record_.stepCount) * (record_.usePrisms == 1 ? 8 : 4);
}

// Outside each corner of the polygon a block that reaches to the corner of the square, and prisms along its sides.
std::vector<SolidPiece> GOHoledCuboid::cut() const {
  const std::vector<Point2D> corners = getQuarter();
  const double half = getHalfWidth(), height = record_.height;
  std::vector<SolidPiece> pieces;
  for (std::size_t k = 1; k < corners.size(); ++k) {
    const auto [x, y] = corners[k];
    const auto [innerX, outerY] = corners[k - 1];
    const auto nameOf = [k](const char* kind, int quarter) {
      return kind + std::to_string(quarter + 1) + '-' + std::to_string(k);
    };
    // The last corner gets no block, only prisms.
    for (int i = 0; i < 4 && k + 1 < corners.size(); ++i) {
      // In a negative quarter the block starts at the edge of the square: with a half width of 10
      // and a corner at 6, it runs from 6 to 10 or from -10 to -6.
      const Vector3D at{quarters[i].x > 0 ? x : -half, quarters[i].y > 0 ? y : -half, 0};
      pieces.push_back({SolidPiece::block, nameOf("SolidCuboid", i), {half - x, half - y, height}, at});
    }
    for (int i = 0; i < 4 && record_.usePrisms == 1; ++i) {
      const auto [toX, toY] = quarters[i];
      // The right angle lies at this corner's x and the previous one's y; the legs end at the two
      // corners.
      pieces.push_back(makePrism(nameOf("SolidPrism", i), {toX * x, toY * outerY},
                                 {toX * (innerX - x), toY * (y - outerY)}, height));
    }
  }
  return pieces;
}

double GOHoledCuboid::getOpenArea() const {
  if (!isValid()) return 0;
  double area = 4 * record_.radius * record_.radius;
  // All blocks of a quarter reach the same corner of the square, so from three steps on they
  // overlap and their common part is subtracted more than once.
  for (const SolidPiece& piece : cut()) area -= piece.area();
  return area;
}

void GOHoledCuboid::makePrimitives() {
  for (const SolidPiece& piece : cut()) add(makeSolid(piece, getOwnerSerial()));
  const double half = getHalfWidth();
  const struct {
    int normal;  // an axis
    double x, y;
  } plates[] = {{2, -half, half}, {2, -half, -half}, {1, -half, -half}, {1, half, -half}};
  int number = 0;
  for (const auto& [normal, x, y] : plates) {
    constexpr int toLowFace = 1;
    Vector3D size{2 * half, 2 * half, record_.height};
    size[axisToIndex(normal)] = 1;  // which nobody sees
    add<PRJSolidCuboid>("SurroundCuboid" + std::to_string(++number), Vector3D{x, y, 0}, size)
        .setCollapse(toLowFace, normal);
  }
}
