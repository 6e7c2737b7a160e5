/*
 * Holds the layers and vias of a power map and turns them from the order of reading into a stack
 * measured from the bottom. The slots for layers are made first, then filled, and a via can be
 * added only once both of its layers exist. loadNet then normalises the stack before it computes
 * the via boxes.
 */
#include "board/powermap/net.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "base/DeveloperLines.h"
#include "base/NearlyEqual.h"
#include "board/powermap/power_map_reader.h"

namespace qx {

layer* net::getLayer(std::size_t index) const { return index < layers_.size() ? layers_[index].get() : nullptr; }

const layer* net::getPowerLayer(std::size_t index) const {
  for (auto each = layers_.rbegin(); each != layers_.rend(); ++each) {
    // The index drops only at a power layer, because the test before it stops the others. From the
    // top, with power, plain, power, index 1 gives the third layer.
    if (*each && (*each)->carriesCells() && index-- == 0) return each->get();
  }
  return nullptr;
}

float net::getTotalHeight() const {
  // Works before and after normalise: the last layer is first the deepest, where depth plus
  // thickness is the whole stack, and later the topmost, where height plus thickness is the same.
  return layers_.empty() || !layers_.back() ? 0 : layers_.back()->z() + layers_.back()->thickness();
}

float net::getHalfMinCellSize() const { return 0.5f * std::min(dx_, dy_); }

void net::clear() {
  // Vias refer to layers, so they go first.
  vias_.clear();
  layers_.clear();
}

void net::setLayerCount(std::size_t count) {
  clear();
  layers_.resize(count);
}

bool net::setLayer(std::size_t index, std::string name, float position, float thickness) {
  if (index >= layers_.size()) return false;
  layer defined(std::move(name), position, thickness);
  if (layers_[index]) {
    *layers_[index] = std::move(defined);  // vias may point to it
  } else {
    layers_[index] = std::make_unique<layer>(std::move(defined));
  }
  return true;
}

bool net::addVia(std::size_t start, std::size_t end, float x, float y, float diameter, float power, float plating) {
  const layer *startLayer = getLayer(start), *endLayer = getLayer(end);
  // An index past the end and a slot not yet filled are both refused.
  if (!startLayer || !endLayer) return false;
  vias_.emplace_back(*startLayer, *endLayer, x, y, diameter, power, plating);
  return true;
}

void net::setGrid(float xOffset, float yOffset, float dx, float dy, std::uint64_t nx, std::uint64_t ny) {
  xOffset_ = xOffset * metresPerInch;
  yOffset_ = yOffset * metresPerInch;
  dx_ = dx * metresPerInch;
  dy_ = dy * metresPerInch;
  nx_ = nx;
  ny_ = ny;
}

void net::normalise() {
  // Empty slots go first, since the steps below use each layer without a test.
  std::erase(layers_, nullptr);
  for (via& each : vias_) each.orderLayers();  // a layer may have been defined anew since the via was read

  // Taken before the loop, which overwrites the depth of the last layer.
  const float stackDepth = getTotalHeight();
  float smallest = 100;
  double previousBottom = 0;
  for (const auto& each : layers_) {
    // Depth and bottom are read before measureFromBottom replaces them.
    const double depth = each->z(), bottom = depth + each->thickness();
    each->measureFromBottom(stackDepth);
    if (!each->carriesCells()) continue;
    smallest = std::min(smallest, each->thickness());
    // Layers that touch may still be apart by a rounding error.
    if (depth > previousBottom && !nearlyEqual(depth, previousBottom)) {
      smallest = std::min(smallest, static_cast<float>(depth - previousBottom));
    }
    // Only power layers move this on, so a gap spans the plain layers between. Power layers at
    // depths 0 to 1 and 4 to 6 have a gap of 3, but the thickness 1 is the smallest.
    previousBottom = bottom;
  }
  // From here on index 0 is the bottom layer, and getPowerLayer relies on that when it starts from
  // the back.
  std::reverse(layers_.begin(), layers_.end());
  minLayerGap_ = smallest;
}

void net::computeViaBoxes() {
  for (via& each : vias_) each.computeBox();
}

// loadNet leaves this out, so whoever wants the walls has to call it after loading.
void net::buildWallPolygons() {
  for (const auto& each : layers_) {
    if (each) each->buildWallPolygons(*this);
  }
}

void net::print(std::ostream& out) const {
  out << "Net : name=" << name_ << " x_offset=" << xOffset_ << " y_offset=" << yOffset_ << " dx=" << dx_
      << " dy=" << dy_ << " nx=" << nx_ << " ny=" << ny_ << " fTotalPower=" << totalPower_ << '\n'
      << "Number of vias [" << vias_.size() << "]\n";
}

std::unique_ptr<net> loadNet(const std::string& path) {
  std::unique_ptr<net> loaded = power_map_reader(path).read();
  loaded->normalise();
  loaded->computeViaBoxes();
  std::ostringstream told;
  told << "CSV file has been loaded \n";
  loaded->print(told);
  tellDevelopers(told.str() + '\n');
  return loaded;
}

bool checkFile(const std::string& path) { return power_map_reader(path).checkFormat(); }

}  // namespace qx
