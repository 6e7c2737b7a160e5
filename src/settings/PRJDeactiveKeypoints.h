// The grid lines that a user has switched off, by their positions in metres, so that they stay off when the grid is
// made anew. The project owns it. Directions: 1 x, 2 y, 3 z; a fourth list, 0, is for the host alone. Nothing happens
// for any other.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
#include <span>

class ZYNVisitor;

class PRJDeactiveKeypoints {
 public:
  void addKeypoints(uint32_t direction, std::span<const float> positions);  // at the end; also what is there already
  // For each position the first entry that is within 1e-6 of it.
  void removeKeypoints(uint32_t direction, std::span<const float> positions);
  void clearKeypoints(uint32_t direction);

  std::size_t getNumKeypoints(uint32_t direction) const;
  const float* getKeypoint(uint32_t direction, std::size_t index) const;  // null past the end; any other list is 0
  void forEachKeypoint(const std::function<void(uint32_t direction, float position)>& visit) const;  // list 0 last
  void accept(ZYNVisitor& visitor);

 private:
  std::array<std::deque<float>, 4> positions_;  // by direction
};
