// The model of an imported electrical net, as a power-map file describes it: layers with the power of their cells, and
// the vias that join them. `loadNet` makes it complete; afterwards it is only read, and the imported net objects share
// it. Lengths are metres, powers watts.
#pragma once

#include <cstddef>
#include <cstdint>
#include <iosfwd>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "board/powermap/layer.h"
#include "board/powermap/via.h"

namespace qx {

class net {
 public:
  explicit net(std::string name) : name_(std::move(name)) {}

  const std::string& getName() const { return name_; }
  const std::vector<std::unique_ptr<layer>>& getLayers() const { return layers_; }  // the bottom one first
  const std::vector<via>& getVias() const { return vias_; }
  std::vector<via>& getVias() { return vias_; }
  layer* getLayer(std::size_t index) const;             // null for an empty slot, or none
  const layer* getPowerLayer(std::size_t index) const;  // counts from the top, and only layers that carry cells

  // The grid that the cells of all layers lie in: nx columns and ny rows.
  float getXOffset() const { return xOffset_; }
  float getYOffset() const { return yOffset_; }
  float getDx() const { return dx_; }
  float getDy() const { return dy_; }
  std::uint64_t getNx() const { return nx_; }
  std::uint64_t getNy() const { return ny_; }

  // Of the file that it was read from, which need not be there any more. Other programs get the net as this text.
  const std::string& getText() const { return text_; }
  void setText(std::string text) { text_ = std::move(text); }

  float getTotalPower() const { return totalPower_; }
  float getTotalHeight() const;
  float getMinLayerGap() const { return minLayerGap_; }  // or the thickness of the thinnest power layer, if smaller
  float getHalfMinCellSize() const;

  // Filling, in the order of the file: layer slots from the top down, lengths in inches. What names no slot, or an
  // empty one where a layer is needed, is refused.
  void clear();
  void setLayerCount(std::size_t count);  // removes all layers and vias
  bool setLayer(std::size_t index, std::string name, float position, float thickness);
  bool addVia(std::size_t start, std::size_t end, float x, float y, float diameter, float power, float plating);
  void setGrid(float xOffset, float yOffset, float dx, float dy, std::uint64_t nx, std::uint64_t ny);
  void setTotalPower(float power) { totalPower_ = power; }

  void normalise();  // depths become heights and the bottom layer comes first; runs once
  void computeViaBoxes();
  void buildWallPolygons();
  void print(std::ostream& out) const;

 private:
  std::string name_, text_;
  std::vector<std::unique_ptr<layer>> layers_;
  std::vector<via> vias_;
  float xOffset_ = 0, yOffset_ = 0, dx_ = 0, dy_ = 0;
  float minLayerGap_ = 0, totalPower_ = 0;
  std::uint64_t nx_ = 0, ny_ = 0;
};

// Reads a power-map file and tells developers of it. Throws QXPMReadException.
std::unique_ptr<net> loadNet(const std::string& path);

// Whether the file begins like a power-map file.
bool checkFile(const std::string& path);

}  // namespace qx
