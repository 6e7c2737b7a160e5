#include "board/powermap/face_map.h"

#include <algorithm>
#include <new>

namespace qx {

void face_data_container::resize(std::size_t size, std::size_t step) {
  // Large zeroed memory costs nothing until it is written to, and a map may have few cells on a large grid.
  counters_.reset();
  counters_.reset(static_cast<std::int8_t*>(std::calloc(size, 1)));
  if (!counters_) throw std::bad_alloc();
  step_ = step;
}

std::size_t face_data_container::takeRun(std::size_t corner) {
  if (counters_[corner] > 0) {
    for (; counters_[corner] > 0; corner += step_) counters_[corner] = 0;
  } else {
    for (; counters_[corner - step_] < 0; corner -= step_) counters_[corner - step_] = 0;
  }
  return corner;
}

void face_map::resize(std::uint64_t rows, std::uint64_t columns) {
  allocated_ = allocated_ && rows == rows_ && columns == columns_;
  rows_ = rows;
  columns_ = columns;
  stride_ = columns + 1;
  cells_.clear();
}

void face_map::markCell(std::uint64_t row, std::uint64_t column) {
  if (row < rows_ && column < columns_) cells_.push_back((row + 1) * stride_ + column);
}

void face_map::traceOutlines(std::vector<outline>& outlines) {
  if (cells_.empty()) return;
  addEdges();
  // Upwards and to the right through the lower and upper edges of all cells. Tracing clears what it passes.
  for (auto lower = cells_.begin(), upper = lower; upper != cells_.end();) {
    const bool takeLower = lower != cells_.end() && *lower <= *upper + stride_;
    const std::size_t edge = takeLower ? *lower++ : *upper++ + stride_;
    if (horizontal_[edge] != 0) traceOutline(outlines, edge);
  }
  cells_.clear();
}

// Adds the boundary of every marked cell, counter-clockwise; edges between two cells cancel.
void face_map::addEdges() {
  if (!allocated_) {
    // A row below the grid spares the runs a test for its end.
    horizontal_.resize((rows_ + 2) * stride_, 1);
    vertical_.resize((rows_ + 2) * stride_, stride_);
    allocated_ = true;
  }
  if (!std::is_sorted(cells_.begin(), cells_.end())) std::sort(cells_.begin(), cells_.end());
  cells_.erase(std::unique(cells_.begin(), cells_.end()), cells_.end());
  for (const std::size_t cell : cells_) {
    ++horizontal_[cell];
    --horizontal_[cell + stride_];
    --vertical_[cell];
    ++vertical_[cell + 1];
  }
}

void face_map::traceOutline(std::vector<outline>& outlines, std::size_t start) {
  while (horizontal_[start] < 0) ++start;  // where the run that holds this edge begins
  outline& traced = outlines.emplace_back();
  traced.points.push_back(pointAt(start));
  std::size_t corner = start;
  do {
    corner = horizontal_.takeRun(corner);
    traced.points.push_back(pointAt(corner));
    corner = vertical_.takeRun(corner);
    traced.points.push_back(pointAt(corner));
  } while (corner != start);

  std::int64_t xLength = 0, yLength = 0;
  for (std::size_t i = 1; i < traced.points.size(); ++i) {
    const std::int64_t x = traced.points[i - 1].x, y = traced.points[i - 1].y;
    const std::int64_t nextX = traced.points[i].x, nextY = traced.points[i].y;
    xLength += std::abs(nextX - x);
    yLength += std::abs(nextY - y);
    traced.doubledArea += x * nextY - y * nextX;
  }
  traced.perimeter = static_cast<float>(xLength) * dx_ + static_cast<float>(yLength) * dy_;
}

grid_point face_map::pointAt(std::size_t corner) const { return {corner % stride_, corner / stride_ - 1}; }

}  // namespace qx
