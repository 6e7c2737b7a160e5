// Grid lines at 0, 1, 2 and so on.
#pragma once

#include <numeric>
#include <vector>

inline std::vector<double> uniformLines(int cells) {
  std::vector<double> lines(cells + 1);
  std::iota(lines.begin(), lines.end(), 0);
  return lines;
}
