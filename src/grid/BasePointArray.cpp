#include "grid/BasePointArray.h"

#include <cstdint>
#include <limits>

const PRJBasePoint& BasePointArray::invalidPoint() {
  static const PRJBasePoint point(PRJBasePoint::gridPoint, 1e15f, {}, "INVALID BASE POINT");
  return point;
}

BasePointArray::BasePointArray(const BasePointArray& other) {
  for (const Block& block : other.blocks_) {
    for (const PRJBasePoint* point : block.points) append(*point);
  }
}

BasePointArray& BasePointArray::operator=(BasePointArray&& other) noexcept {
  store_.swap(other.store_);
  blocks_.swap(other.blocks_);
  begins_.swap(other.begins_);
  firsts_.swap(other.firsts_);
  std::swap(size_, other.size_);
  return *this;
}

BasePointArray::Place BasePointArray::find(int index) const {
  // No block holds more than its size, so it is not before that one.
  auto next = begins_.begin() + std::min<std::size_t>(index / blockSize + 1, begins_.size());
  if (next < begins_.end() && *next <= index) next = std::upper_bound(next, begins_.end(), index);
  return {static_cast<int>(next - begins_.begin()) - 1, index - next[-1]};
}

float BasePointArray::getPosition(int index) const {
  const Place place = find(index);
  return blocks_[place.block].positions[place.offset];
}

float BasePointArray::lowerPosition(Place place) const {
  if (place.offset > 0) return blocks_[place.block].positions[place.offset - 1];
  return place.block > 0 ? blocks_[place.block - 1].positions.back() : -std::numeric_limits<float>::infinity();
}

float BasePointArray::upperPosition(Place place) const {
  const auto& [block, offset] = place;
  if (offset < std::ssize(blocks_[block].positions)) return blocks_[block].positions[offset];
  return block + 1 < std::ssize(firsts_) ? firsts_[block + 1] : std::numeric_limits<float>::infinity();
}

PRJBasePoint* BasePointArray::keep(PRJBasePoint&& point) {
  if (store_.empty() || store_.back().size() == store_.back().capacity()) {
    store_.emplace_back().reserve(std::clamp(size_, 2, 1 << 16));
  }
  return &store_.back().emplace_back(std::move(point));
}

namespace {

void shift(std::span<int> begins, int by) {
  constexpr int together = 16;  // by vector instructions
  for (; begins.size() >= together; begins = begins.subspan(together)) {
    for (int i = 0; i < together; ++i) begins[i] += by;
  }
  for (int& begin : begins) begin += by;
}

}  // namespace

void BasePointArray::insert(Place place, std::span<PRJBasePoint* const> points) {
  const auto [number, offset] = place;
  const int count = static_cast<int>(points.size());
  Block& block = blocks_[number];
  block.points.insert(block.points.begin() + offset, points.begin(), points.end());
  block.positions.insert(block.positions.begin() + offset, count, 0);
  for (int i = 0; i < count; ++i) block.positions[offset + i] = points[i]->getPosition();
  firsts_[number] = block.positions.front();
  size_ += count;
  if (block.points.size() > blockSize) {
    divide(number);
  } else {
    shift(std::span(begins_).subspan(number + 1), count);
  }
}

// Into blocks with some room.
void BasePointArray::divide(int block) {
  const Block whole = std::move(blocks_[block]);
  const int count = static_cast<int>(whole.points.size()), parts = count / (blockSize * 3 / 4) + 1;
  blocks_.insert(blocks_.begin() + block, parts - 1, {});
  firsts_.insert(firsts_.begin() + block, parts - 1, 0);
  begins_.resize(blocks_.size());
  for (int part = 0; part < parts; ++part) {
    const std::int64_t from = std::int64_t{count} * part / parts, to = std::int64_t{count} * (part + 1) / parts;
    blocks_[block + part] = {{whole.positions.begin() + from, whole.positions.begin() + to},
                             {whole.points.begin() + from, whole.points.begin() + to}};
    firsts_[block + part] = whole.positions[from];
  }
  for (std::size_t i = block + 1; i < begins_.size(); ++i) {
    begins_[i] = begins_[i - 1] + static_cast<int>(blocks_[i - 1].points.size());
  }
}

void BasePointArray::append(PRJBasePoint point) {
  if (isEmpty() || blocks_.back().points.size() == blockSize) {
    blocks_.emplace_back();
    firsts_.push_back(0);
    begins_.push_back(size_);
  }
  insert(std::move(point), {static_cast<int>(blocks_.size()) - 1, static_cast<int>(blocks_.back().points.size())});
}

void BasePointArray::insertAt(PRJBasePoint point, int index) {
  if (holds(index)) insert(std::move(point), find(index));
}

void BasePointArray::insertGridPoints(int index, int count) {
  std::vector<PRJBasePoint*> points(count);
  for (PRJBasePoint*& point : points) point = keep(PRJBasePoint::create(0));
  insert(find(index), points);
}

void BasePointArray::replaceAt(PRJBasePoint point, int index) {
  const auto [block, offset] = find(index);
  blocks_[block].positions[offset] = point.getPosition();
  firsts_[block] = blocks_[block].positions.front();
  *blocks_[block].points[offset] = std::move(point);
}

void BasePointArray::setPosition(int index, float position) {
  const auto [block, offset] = find(index);
  if (!blocks_[block].points[offset]->setPosition(position)) return;
  blocks_[block].positions[offset] = position;
  firsts_[block] = blocks_[block].positions.front();
}

void BasePointArray::removeAt(int index) {
  if (!holds(index)) return;
  const auto [number, offset] = find(index);
  Block& block = blocks_[number];
  block.positions.erase(block.positions.begin() + offset);
  block.points.erase(block.points.begin() + offset);
  for (std::size_t i = number + 1; i < begins_.size(); ++i) --begins_[i];
  --size_;
  if (!block.points.empty()) {
    firsts_[number] = block.positions.front();
    return;
  }
  begins_.erase(begins_.begin() + number);
  firsts_.erase(firsts_.begin() + number);
  blocks_.erase(blocks_.begin() + number);
}

void BasePointArray::removePoint(const PRJBasePoint& point) {
  int index = 0;
  while (index < size_ && !(*this)[index].isSamePoint(point)) ++index;
  removeAt(index);
}
