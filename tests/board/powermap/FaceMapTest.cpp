#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <set>
#include <string>

#include "board/powermap/face_map.h"

namespace {

// Traces a map drawn with '#' for a marked cell; the first text is row 0.
std::vector<qx::outline> trace(const std::vector<std::string>& drawing) {
  qx::face_map faces;
  faces.resize(drawing.size(), drawing.front().size());
  faces.setDx(1);
  faces.setDy(100);
  for (std::size_t row = 0; row < drawing.size(); ++row) {
    for (std::size_t column = 0; column < drawing[row].size(); ++column) {
      if (drawing[row][column] == '#') faces.markCell(row, column);
    }
  }
  std::vector<qx::outline> outlines;
  faces.traceOutlines(outlines);
  return outlines;
}

using Points = std::vector<qx::grid_point>;

}  // namespace

TEST(FaceMap, OutlinesRunCounterClockwiseAndHolesClockwise) {
  struct Expected {
    Points points;
    std::int64_t doubledArea;
    float perimeter;
  };
  const struct {
    std::vector<std::string> drawing;
    std::vector<Expected> outlines;
  } cases[] = {
      {{"..", ".."}, {}},
      {{"...", "..#"}, {{{{2, 1}, {3, 1}, {3, 2}, {2, 2}, {2, 1}}, 2, 202}}},
      {{"##."}, {{{{0, 0}, {2, 0}, {2, 1}, {0, 1}, {0, 0}}, 4, 204}}},
      {{"###", "#.#", "###"},
       {{{{0, 0}, {3, 0}, {3, 3}, {0, 3}, {0, 0}}, 18, 606}, {{{2, 1}, {1, 1}, {1, 2}, {2, 2}, {2, 1}}, -2, 202}}},
      // Cells that touch at a corner share one outline, which passes the corner twice.
      {{"#.", ".#"}, {{{{0, 0}, {1, 0}, {1, 1}, {2, 1}, {2, 2}, {1, 2}, {1, 1}, {0, 1}, {0, 0}}, 4, 404}}},
  };
  for (const auto& [drawing, expected] : cases) {
    const std::vector<qx::outline> outlines = trace(drawing);
    ASSERT_EQ(outlines.size(), expected.size()) << drawing.front();
    for (std::size_t i = 0; i < expected.size(); ++i) {
      EXPECT_EQ(outlines[i].points, expected[i].points) << drawing.front();
      EXPECT_EQ(outlines[i].doubledArea, expected[i].doubledArea);
      EXPECT_EQ(outlines[i].perimeter, expected[i].perimeter);
    }
  }
}

TEST(FaceMap, EveryBoundaryEdgeIsTracedOnceWhateverTheRegion) {
  std::mt19937 random(1);
  qx::face_map faces;
  faces.setDx(1);
  faces.setDy(1);
  for (int round = 0; round < 500; ++round) {
    const std::int64_t rows = 1 + random() % 9, columns = 1 + random() % 9;
    faces.resize(rows, columns);
    std::set<std::pair<std::int64_t, std::int64_t>> cells;
    for (std::int64_t i = random() % (rows * columns + 1); i > 0; --i) {
      const std::int64_t row = random() % rows, column = random() % columns;  // in no order, some of them twice
      cells.insert({row, column});
      faces.markCell(row, column);
    }
    faces.markCell(rows, 0);
    faces.markCell(0, columns);
    std::int64_t edges = 0;
    for (const auto& [row, column] : cells) {
      for (const auto& neighbour :
           {std::pair(row - 1, column), {row + 1, column}, {row, column - 1}, {row, column + 1}}) {
        edges += !cells.contains(neighbour);
      }
    }

    std::vector<qx::outline> outlines;
    faces.traceOutlines(outlines);
    std::int64_t doubledArea = 0, perimeter = 0;
    for (const qx::outline& each : outlines) {
      doubledArea += each.doubledArea;
      perimeter += std::lround(each.perimeter);
      EXPECT_EQ(each.points.front(), each.points.back());
    }
    ASSERT_EQ(doubledArea, 2 * std::ssize(cells));
    ASSERT_EQ(perimeter, edges);
  }
}
