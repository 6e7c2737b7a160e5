// Cuts a rectangle with holes into plain rectangles: what is solid, and what fills the holes. Nothing overlaps, and
// nothing stands in an open hole. Coordinates are in metres along the two axes of the rectangle.
#pragma once

#include <array>
#include <span>
#include <vector>

struct HoleCut {
  std::array<double, 2> low, size;
  int fill;  // 0 open, otherwise the hole's number. Where holes overlap the last one counts.
};

struct Section {
  std::array<double, 2> low, high;
  int fill;  // 0 solid, otherwise the hole's number, from 1
  int band;  // cut into columns: number of the band's last column, from 1; into rows: 0
};

// Runs of equal cells in bands of equal rows, or of equal columns where there are more of these than of rows. What is
// smaller than a ten-thousandth of the shorter side makes no difference; a hole of that size is left out.
std::vector<Section> cutIntoSections(std::array<double, 2> low, std::array<double, 2> high,
                                     std::span<const HoleCut> holes);
