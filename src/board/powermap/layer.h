// A layer of an imported net: a slab of the board with the power of its cells and the outlines of the powered region.
// Its net owns it. Lengths are metres, powers watts; what comes from the file is handed over in inches.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "board/powermap/face_map.h"
#include "board/powermap/points.h"

namespace qx {

class net;

inline constexpr float metresPerInch = 0.0254f;

// The power of one cell, in watts.
struct cell_value {
  std::uint64_t row = 0, column = 0;
  double value = 0;
};

class layer {
 public:
  layer(std::string name, float position, float thickness);  // inches; the position is the depth of the upper face

  const std::string& getName() const { return name_; }
  float z() const { return z_; }  // height of the lower face above the bottom of the net
  float thickness() const { return thickness_; }
  bool carriesCells() const { return carriesCells_; }  // such a layer is a power layer

  const std::vector<cell_value>& getCells() const { return cells_; }  // by row and column, each cell once
  std::uint64_t getRowCount() const { return rows_; }
  std::uint64_t getColumnCount() const { return columns_; }
  const std::vector<outline>& getOutlines() const { return outlines_; }
  const std::vector<std::vector<point3>>& getWallPolygons() const { return wallPolygons_; }

  void traceOutlines(face_map& faces) { faces.traceOutlines(outlines_); }
  void setCells(std::vector<cell_value> cells, std::uint64_t rows, std::uint64_t columns);  // cells as from getCells
  void measureFromBottom(float stackDepth);  // turns a depth into a height
  void buildWallPolygons(const net& owner);  // a vertical rectangle over every edge of the outlines; built once

 private:
  std::string name_;
  float z_;  // in a net that is still being read: the depth of the upper face
  float thickness_;
  std::vector<outline> outlines_;
  std::vector<std::vector<point3>> wallPolygons_;
  std::vector<cell_value> cells_;
  std::uint64_t rows_ = 0, columns_ = 0;
  bool carriesCells_ = false;
};

}  // namespace qx
