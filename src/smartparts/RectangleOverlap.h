// Which of many rectangles share an area with another one. Those that only touch do not.
#pragma once

#include <array>
#include <cstddef>
#include <span>
#include <vector>

using PlaneRectangle = std::array<double, 4>;  // x start, x end, y start, y end

bool shareArea(const PlaneRectangle& a, const PlaneRectangle& b);
// For each of them the place of one that it shares an area with; its own place when there is none.
std::vector<std::size_t> findOverlaps(std::span<const PlaneRectangle> rectangles);
