// The one test for "the same coordinate". It is relative, so it holds for micrometres and for metres: two values are
// equal when they differ by at most 2^-22 of their mean size. Zero equals only what is below about 1.4e-14.
#pragma once

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <utility>

inline bool nearlyEqual(double a, double b) {
  double size = (std::abs(a) + std::abs(b)) * 0.5;
  if (a == 0.0 || b == 0.0) size += 0x1p-24;
  return std::abs(a - b) / size <= 0x1p-22;
}

inline bool atLeastNearly(double a, double b) { return a >= b || nearlyEqual(a, b); }

inline bool nearlyZero(double a) { return nearlyEqual(a, 0.0); }

inline bool allNearlyEqual(std::initializer_list<std::pair<double, double>> pairs) {
  return std::all_of(pairs.begin(), pairs.end(), [](const auto& pair) { return nearlyEqual(pair.first, pair.second); });
}
