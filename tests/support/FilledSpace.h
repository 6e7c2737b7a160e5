// What the solids of a part fill, in the part's own frame. Plates without thickness fill nothing.
#pragma once

#include "data/TypeCode.h"
#include "model/PRJComposite.h"

// Measures and probes the space that a part's direct children fill, treating each as a unit cube
// placed by its relative transform. volumeOfSolids multiplies the scale factors, halved for a
// prism, so overlapping solids count twice there. countSolidsAt maps a point back into each
// child's unit cube, and lookThrough hands such counts to its check over a lattice of points.
// Children that are collapsed are skipped in both sums.
inline double volumeOfSolids(PRJComposite& part) {
  double volume = 0;
  for (const auto& solid : part.children()) {
    const Vector3D size = solid->getRelativeTransform().getScaleFactors();
    const double ofTheBox = solid->getTypeCode() == TypeCode::solidPrism ? 0.5 : 1;
    if (solid->getCollapsedTo() == 0) volume += size.x * size.y * size.z * ofTheBox;
  }
  return volume;
}

inline int countSolidsAt(PRJComposite& part, const Vector3D& point) {
  int count = 0;
  for (const auto& solid : part.children()) {
    if (solid->getCollapsedTo() != 0) continue;
    const Vector3D p = solid->getRelativeTransform().inverse().transformPoint(point);
    const bool isInBox = p.x > 0 && p.x < 1 && p.y > 0 && p.y < 1 && p.z > 0 && p.z < 1;
    // The comparisons are strict, so a point on a face shared by two solids belongs to neither. A
    // prism is the half of the cube below the diagonal x + y = 1.
    count += isInBox && (solid->getTypeCode() != TypeCode::solidPrism || p.x + p.y < 1);
  }
  return count;
}

// Calls `check(point, number of solids there)` at points all over a box and around it.
template <class Check>
void lookThrough(PRJComposite& part, const ZYNDoubleBox& box, Check check) {
  constexpr int points = 13;
  const Vector3D size = box.size();
  const double height = box.lo[2] + 0.4567 * size.z;
  // Two steps beyond each end put points outside the box: i = -2 lies at about -0.12 of the size,
  // i = 14 at about 1.11.
  for (int i = -2; i < points + 2; ++i) {
    for (int j = -2; j < points + 2; ++j) {
      const Vector3D point{box.lo[0] + 0.4567 * size.x, box.lo[1] + (i + 0.4321) / points * size.y,
                           box.lo[2] + (j + 0.5678) / points * size.z};
      const Vector3D level{box.lo[0] + (i + 0.4321) / points * size.x, box.lo[1] + (j + 0.5678) / points * size.y,
                           height};
      for (const Vector3D& p : {point, level}) check(p, countSolidsAt(part, p));
    }
  }
}
