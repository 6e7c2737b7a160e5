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
  runs_.clear();
}

void face_map::markCell(std::uint64_t row, std::uint64_t column) {
  if (row >= rows_ || column >= columns_) return;
  const std::size_t cell = (row + 1) * stride_ + column;
  if (!runs_.empty() && runs_.back().end == cell) {
    ++runs_.back().end;
  } else {
    runs_.push_back({cell, cell + 1});
  }
}

void face_map::traceOutlines(std::vector<outline>& outlines) {
  if (runs_.empty()) return;
  addEdges();
  // Upwards and to the right through the lower and upper edges of all cells. Tracing clears what it passes.
  for (auto lower = runs_.begin(), upper = lower; upper != runs_.end();) {
    const bool takeLower = lower != runs_.end() && lower->begin <= upper->begin + stride_;
    const std::size_t rise = takeLower ? 0 : stride_;
    const run cells = takeLower ? *lower++ : *upper++;
    for (std::size_t edge = cells.begin + rise; edge < cells.end + rise; ++edge) {
      if (horizontal_[edge] != 0) traceOutline(outlines, edge);
    }
  }
  runs_.clear();
}

// Adds the boundary of every marked cell, counter-clockwise; edges between two cells cancel.
void face_map::addEdges() {
  if (!allocated_) {
    // A row below the grid spares the runs a test for its end.
    horizontal_.resize((rows_ + 2) * stride_, 1);
    vertical_.resize((rows_ + 2) * stride_, stride_);
    allocated_ = true;
  }
  joinRuns();
  for (const run& cells : runs_) {
    for (std::size_t cell = cells.begin; cell < cells.end; ++cell) {
      ++horizontal_[cell];
      --horizontal_[cell + stride_];
    }
    --vertical_[cells.begin];
    ++vertical_[cells.end];
  }
}

// Puts the runs in order, each cell into one of them, in whatever order and however often the cells were marked.
void face_map::joinRuns() {
  const auto before = [](const run& a, const run& b) { return a.begin < b.begin; };
  if (!std::is_sorted(runs_.begin(), runs_.end(), before)) std::sort(runs_.begin(), runs_.end(), before);
  auto last = runs_.begin();
  for (const run& next : runs_) {
    if (next.begin > last->end) {
      *++last = next;
    } else {
      last->end = std::max(last->end, next.end);
    }
  }
  runs_.erase(last + 1, runs_.end());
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
