// Finds the outlines of a region of grid cells. The power-map reader owns one for each file; it marks the powered cells
// of a layer and has them traced into the layer's list of outlines.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <utility>
#include <vector>

#include "board/powermap/points.h"

namespace qx {

// A closed boundary along cell edges: counter-clockwise around a region, clockwise around a hole in it.
struct outline {
  float perimeter = 0;             // metres
  std::int64_t doubledArea = 0;    // twice the number of enclosed cells, negative for a hole
  std::vector<grid_point> points;  // corners only; the first one is repeated at the end
};

// The edges of one direction, one counter for each corner of the grid: that of the edge from this corner to the next
// one. It is +1 where a boundary runs along the edge, -1 where one runs against it, 0 elsewhere.
class face_data_container {
 public:
  void resize(std::size_t size, std::size_t step);  // step: from a corner to the next one of a run
  std::int8_t& operator[](std::size_t corner) { return counters_[corner]; }
  // Clears the straight run that leaves the corner, and gives the corner at its end.
  std::size_t takeRun(std::size_t corner);

 private:
  struct Free {
    void operator()(void* memory) const { std::free(memory); }
  };
  std::unique_ptr<std::int8_t[], Free> counters_;
  std::size_t step_ = 0;
};

class face_map {
 public:
  void resize(std::uint64_t rows, std::uint64_t columns);  // no cell is marked afterwards
  void clear() { resize(0, 0); }
  void setDx(float metres) { dx_ = metres; }
  void setDy(float metres) { dy_ = metres; }
  std::pair<float, float> getCellSize() const { return {dx_, dy_}; }

  void markCell(std::uint64_t row, std::uint64_t column);  // a cell outside the grid is left out
  void traceOutlines(std::vector<outline>& outlines);      // appends; no cell is marked afterwards

 private:
  void addEdges();
  void joinRuns();
  void traceOutline(std::vector<outline>& outlines, std::size_t start);
  grid_point pointAt(std::size_t corner) const;

  std::uint64_t rows_ = 0, columns_ = 0;
  std::size_t stride_ = 0;  // from a corner to the one above it
  // Marked cells side by side, by their lower left corners.
  struct run {
    std::size_t begin, end;
  };
  std::vector<run> runs_;
  bool allocated_ = false;  // the edges fit the grid
  face_data_container horizontal_, vertical_;
  float dx_ = 0, dy_ = 0;
};

}  // namespace qx
