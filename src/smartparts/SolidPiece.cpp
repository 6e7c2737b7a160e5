/*
 * Describes a prism by positive sizes and quarter turns instead of signed legs, and makes the
 * cuboid or prism object from such a description.
 */
#include "smartparts/SolidPiece.h"

#include <cmath>
#include <utility>

#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSolidPrism.h"

SolidPiece makePrism(std::string name, const Point2D& corner, const Point2D& legs, double length) {
  const int turns = legs.y > 0 ? (legs.x > 0 ? 0 : 1) : (legs.x > 0 ? 3 : 2);
  Vector3D size{std::abs(legs.x), std::abs(legs.y), length};
  // An odd quarter turn lays the prism's own x along y. Legs of -2 and 3 thus give one turn and
  // the sizes 3 and 2.
  if (turns % 2 != 0) std::swap(size.x, size.y);
  return {SolidPiece::prism, std::move(name), size, {corner.x, corner.y, 0}, turns};
}

std::unique_ptr<PRJTransfObj> makeSolid(const SolidPiece& piece, const ZYNSerial& part) {
  EntityRecord identity;
  identity.setName(piece.name);
  identity.serial = part;
  if (piece.kind == SolidPiece::block) return std::make_unique<PRJSolidCuboid>(identity, piece.at, piece.size);
  auto prism = std::make_unique<PRJSolidPrism>(identity, Vector3D(), piece.size);
  prism->rotateAboutAxis('z', 90 * piece.quarterTurns);
  prism->translateLocal(piece.at);
  return prism;
}
