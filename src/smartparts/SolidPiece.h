// A solid of a round or tilted body before an object is made of it. Such a part first lists its pieces, and then makes
// them in one loop:
//
//   for (const SolidPiece& piece : cut()) add(makeSolid(piece, getOwnerSerial()));
#pragma once

#include <memory>
#include <string>

#include "base/Vector3D.h"
#include "model/PRJTransfObj.h"

struct SolidPiece {
  enum Kind { block, prism } kind;
  std::string name;
  Vector3D size;         // of a prism: both legs of its right-angled triangle, then its length
  Vector3D at;           // the low corner; of a prism the right angle
  int quarterTurns = 0;  // of a prism about the z axis, from x towards y

  double area() const { return size.x * size.y / (kind == prism ? 2 : 1); }  // of the cross-section
};

// A prism along z. From its right angle the legs lead along x and y, backwards where they are negative.
SolidPiece makePrism(std::string name, const Point2D& corner, const Point2D& legs, double length);

std::unique_ptr<PRJTransfObj> makeSolid(const SolidPiece& piece, const ZYNSerial& part);  // of which it is a piece

// The signs of x and y in the four quarters of a round cross-section, clockwise from the first. What is worked out for
// that one stands in all.
inline constexpr Point2D quarters[] = {{1, 1}, {1, -1}, {-1, -1}, {-1, 1}};
