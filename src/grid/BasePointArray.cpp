/*
 * Points lie in a store in the order of their arrival, while blocks of small entries, a position
 * and a point's number, hold the line order. An index or a position first becomes a place, a block
 * with an offset, which leads to the entry and from there to the point. Lookups go by begins_,
 * firsts_ and size_, so changes to the blocks have to keep these in step. Nothing here sorts:
 * callers pass positions that fit.
 */
#include "grid/BasePointArray.h"

#include <bit>
#include <cstdint>
#include <limits>

const PRJBasePoint& BasePointArray::invalidPoint() {
  static const PRJBasePoint point(PRJBasePoint::gridPoint, 1e15f, {}, "INVALID BASE POINT");
  return point;
}

BasePointArray::BasePointArray(const BasePointArray& other) {
  for (int i = 0; i < other.size(); ++i) append(other[i]);
}

BasePointArray& BasePointArray::operator=(BasePointArray&& other) noexcept {
  store_.swap(other.store_);
  blocks_.swap(other.blocks_);
  begins_.swap(other.begins_);
  firsts_.swap(other.firsts_);
  std::swap(size_, other.size_);
  std::swap(kept_, other.kept_);
  return *this;
}

// Needs a non-empty array and an index from 0 to size(), the latter giving the place behind the
// last point. With 1200 points in blocks that begin at 0, 400 and 800, index 700 is first sought
// in block 700 * 3 / 1200 = 1 and found there at offset 300.
BasePointArray::Place BasePointArray::find(int index) const {
  const int last = static_cast<int>(begins_.size()) - 1;
  if (last == 0) return {0, index};
  // The blocks are about equally full.
  int block = std::min(static_cast<int>(std::int64_t{index} * (last + 1) / size_), last);
  while (begins_[block] > index) --block;
  while (block < last && begins_[block + 1] <= index) ++block;
  return {block, index - begins_[block]};
}

// Part p has room for 2 << p points, so after adding 2 the highest bit tells the part: number 5
// becomes 7, three bits wide, which means part 1 and slot 7 - 4 = 3.
const PRJBasePoint& BasePointArray::pointAt(Place place) const {
  const auto number = static_cast<unsigned>(entryAt(place).number) + 2;
  const int part = std::bit_width(number) - 2;
  return store_[part][number - (2u << part)];
}

float BasePointArray::lowerPosition(Place place) const {
  if (place.offset > 0) return blocks_[place.block][place.offset - 1].position;
  return place.block > 0 ? blocks_[place.block - 1].back().position : -std::numeric_limits<float>::infinity();
}

float BasePointArray::upperPosition(Place place) const {
  const auto& [block, offset] = place;
  if (offset < std::ssize(blocks_[block])) return blocks_[block][offset].position;
  return block + 1 < std::ssize(firsts_) ? firsts_[block + 1] : std::numeric_limits<float>::infinity();
}

int BasePointArray::keep(PRJBasePoint&& point) {
  if (store_.empty() || store_.back().size() == std::size_t{1} << store_.size()) {
    store_.emplace_back();
    // With the full room reserved, push_back never reallocates, which would move the points
    // already there.
    store_.back().reserve(std::size_t{1} << store_.size());
  }
  store_.back().push_back(std::move(point));
  return kept_++;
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

void BasePointArray::insert(Place place, std::span<const Entry> entries) {
  const auto [number, offset] = place;
  const int count = static_cast<int>(entries.size());
  Block& block = blocks_[number];
  block.insert(block.begin() + offset, entries.begin(), entries.end());
  firsts_[number] = block.front().position;
  size_ += count;
  if (block.size() > blockSize) {
    divide(number);
  } else {
    shift(std::span(begins_).subspan(number + 1), count);
  }
}

// Into blocks with some room.
void BasePointArray::divide(int block) {
  const Block whole = std::move(blocks_[block]);
  // Aims at three quarters of blockSize at most: 513 entries make 513 / 384 + 1 = 2 parts, of 256
  // and 257.
  const int count = static_cast<int>(whole.size()), parts = count / (blockSize * 3 / 4) + 1;
  blocks_.insert(blocks_.begin() + block, parts - 1, {});
  firsts_.insert(firsts_.begin() + block, parts - 1, 0);
  begins_.resize(blocks_.size());
  for (int part = 0; part < parts; ++part) {
    const std::int64_t from = std::int64_t{count} * part / parts, to = std::int64_t{count} * (part + 1) / parts;
    blocks_[block + part] = {whole.begin() + from, whole.begin() + to};
    firsts_[block + part] = whole[from].position;
  }
  for (std::size_t i = block + 1; i < begins_.size(); ++i) {
    begins_[i] = begins_[i - 1] + static_cast<int>(blocks_[i - 1].size());
  }
}

void BasePointArray::append(PRJBasePoint point) {
  // A full last block is left as it is and a new one begun, so appending never divides.
  if (isEmpty() || blocks_.back().size() == blockSize) {
    blocks_.emplace_back();
    firsts_.push_back(0);
    begins_.push_back(size_);
  }
  insert(std::move(point), {static_cast<int>(blocks_.size()) - 1, static_cast<int>(blocks_.back().size())});
}

void BasePointArray::insertAt(PRJBasePoint point, int index) {
  if (holds(index)) insert(std::move(point), find(index));
}

void BasePointArray::insertGridPoints(int index, int count) {
  std::vector<Entry> entries(count);
  // Position 0 is out of order here, so searches by position have to wait until setPosition has
  // reached each new point.
  for (Entry& entry : entries) entry = {0, keep(PRJBasePoint::create(0))};
  insert(find(index), entries);
}

void BasePointArray::replaceAt(PRJBasePoint point, int index) {
  const Place place = find(index);
  // Has to come first, because the next line moves the point away.
  moveTo(place, point.getPosition());
  pointAt(place) = std::move(point);
}

void BasePointArray::setPosition(int index, float position) {
  const Place place = find(index);
  if (pointAt(place).setPosition(position)) moveTo(place, position);
}

void BasePointArray::moveTo(Place place, float position) {
  blocks_[place.block][place.offset].position = position;
  if (place.offset == 0) firsts_[place.block] = position;
}

void BasePointArray::removeAt(int index) {
  if (!holds(index)) return;
  const auto [number, offset] = find(index);
  Block& block = blocks_[number];
  block.erase(block.begin() + offset);
  shift(std::span(begins_).subspan(number + 1), -1);
  --size_;
  if (!block.empty()) {
    firsts_[number] = block.front().position;
    return;
  }
  // An empty block may not stay: lowerPosition reads the last entry of the block before without a
  // check.
  begins_.erase(begins_.begin() + number);
  firsts_.erase(firsts_.begin() + number);
  blocks_.erase(blocks_.begin() + number);
}

void BasePointArray::removePoint(const PRJBasePoint& point) {
  // Without a match the index ends at size_, for which removeAt does nothing.
  int index = 0;
  while (index < size_ && !(*this)[index].isSamePoint(point)) ++index;
  removeAt(index);
}
