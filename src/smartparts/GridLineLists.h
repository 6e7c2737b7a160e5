// The positions of grid lines along two axes, as a text that programs show to people who look into a grid.
#pragma once

#include <ostream>
#include <string_view>
#include <vector>

struct GridLineLists {
  std::vector<double> x, y;
};

inline std::ostream& operator<<(std::ostream& stream, const GridLineLists& lists) {
  constexpr std::string_view frame = "-------------------------------";
  const auto write = [&stream](char axis, const std::vector<double>& positions) {
    stream << "         " << axis << " Grid List -\n\n";
    for (const double position : positions) stream << "             " << position << "\n\n";
  };
  stream << frame << '\n';
  write('X', lists.x);
  stream << "\n         -------------\n";
  write('Y', lists.y);
  return stream << frame << std::endl;
}
