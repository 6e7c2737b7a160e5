// Sets of geometry type codes: which children a search, a removal or a walk goes into. They differ on purpose.
#pragma once

#include <cstdint>
#include <initializer_list>

class TypeSet {
 public:
  struct Range {
    uint32_t first, last;
  };
  constexpr TypeSet(std::initializer_list<Range> ranges) {
    for (const Range& range : ranges) {
      for (uint32_t type = range.first; type <= range.last; ++type) words_[type / 64] |= uint64_t{1} << type % 64;
    }
  }

  constexpr bool contains(uint32_t type) const { return type < 128 && (words_[type / 64] >> type % 64 & 1); }

 private:
  uint64_t words_[2] = {};
};

inline constexpr TypeSet searchContainers{{5, 5}, {20, 49}, {52, 54}, {70, 70}, {75, 78}, {102, 113}};
inline constexpr TypeSet removalContainers{{5, 5}, {20, 49}, {52, 54}, {70, 70}, {75, 78}, {102, 114}};
inline constexpr TypeSet walkContainers{{5, 5}, {26, 26}, {52, 54}, {70, 70}, {102, 114}};
