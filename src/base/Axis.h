// Axes are named by codes, 1 x, 2 y and 3 z; arrays with one value an axis are indexed 0, 1, 2. A cell of a grid is
// named by its index on each axis.
#pragma once

#include <array>
#include <cstdint>
#include <ostream>

// -1 for a code that names no axis.
constexpr int axisToIndex(int axis) { return axis >= 1 && axis <= 3 ? axis - 1 : -1; }

// 0 for an index that belongs to no axis.
constexpr int indexToAxis(int index) { return index >= 0 && index <= 2 ? index + 1 : 0; }

// The code of 'x', 'y' or 'z' in either case, 0 for any other letter.
constexpr int axisOfLetter(char letter) {
  if (letter >= 'x' && letter <= 'z') return letter - 'x' + 1;
  if (letter >= 'X' && letter <= 'Z') return letter - 'X' + 1;
  return 0;
}

// The index `steps` after `index` in the cycle 0, 1, 2; steps may be negative.
constexpr int cyclicIndex(int index, int steps) { return ((index + steps) % 3 + 3) % 3; }

// The axis `steps` after `axis` in the cycle x, y, z.
constexpr int nextAxis(int axis, int steps) { return cyclicIndex(axis - 1, steps) + 1; }

// Where something lies along an axis, seen from its middle. What can also be in the middle, or on neither side, has a
// number in place of this: 1 low, 2 middle, 3 high, and 0 where that is explained.
enum class Side { low, high };
constexpr int sideToCode(Side side) { return side == Side::low ? 1 : 3; }
constexpr Side oppositeSide(Side side) { return side == Side::low ? Side::high : Side::low; }

struct CellTriple {
  std::array<std::uint32_t, 3> cell{};

  std::uint32_t& operator[](int index) { return cell[index]; }
  std::uint32_t operator[](int index) const { return cell[index]; }

  // By axis code. Another code reads 0, and writes to x.
  std::uint32_t get(int axis) const { return axisToIndex(axis) < 0 ? 0 : cell[axisToIndex(axis)]; }
  std::uint32_t& at(int axis) { return cell[axisToIndex(axis) < 0 ? 0 : axisToIndex(axis)]; }

  friend bool operator==(const CellTriple&, const CellTriple&) = default;
  friend std::ostream& operator<<(std::ostream& out, const CellTriple& c) {
    return out << '(' << c[0] << ',' << c[1] << ',' << c[2] << ')';
  }
};
