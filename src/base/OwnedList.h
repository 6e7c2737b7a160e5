// Objects in an order, owned by the list. Putting one in, taking one out and asking where one stands cost next to the
// same among ten as among a hundred thousand: the objects stand in blocks, and each knows its own block.
//
//   class Part : public Listed { ... };
//   OwnedList<Part> parts;
//   Part& second = parts.insert(1, std::make_unique<Part>());
//   std::unique_ptr<Part> taken = parts.take(parts.indexOf(second));
#pragma once

#include <algorithm>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

// What an object of such a list is. It is in one list at a time, and stays there when it takes the values of another.
class Listed {
 public:
  Listed() = default;
  Listed(const Listed&) {}
  Listed& operator=(const Listed&) { return *this; }

 private:
  template <class T>
  friend class OwnedList;

  uint32_t block_ = 0;  // of the list that it last was in
  uint32_t place_ = 0;  // in that block at first; it moves when others come or go there
};

template <class T>
class OwnedList {
 public:
  using Owner = std::unique_ptr<T>;  // never null

  class Iterator;
  using const_iterator = Iterator;
  using value_type = Owner;

  std::size_t size() const { return blocks_.empty() ? 0 : blocks_.back().end(); }
  bool empty() const { return blocks_.empty(); }
  Iterator begin() const { return Iterator(blocks_.data(), blocks_.data() + blocks_.size()); }
  Iterator end() const { return {}; }
  const Owner& operator[](std::size_t index) const {
    const Block& block = blocks_[findBlock(index)];
    return block.owners[index - block.start];
  }
  const Owner& front() const { return blocks_.front().owners.front(); }
  const Owner& back() const { return blocks_.back().owners.back(); }
  std::size_t indexOf(const T& object) const;  // the size when it is not in the list
  // In a list that stands in the order of a value: the first place whose value is not below this one.
  template <class Value, class Projection>
  std::size_t findPlace(const Value& value, Projection valueOf) const;

  T& insert(std::size_t index, Owner object);  // up to the size
  T& add(Owner object) { return insert(size(), std::move(object)); }
  Owner take(std::size_t index);
  std::vector<Owner> takeAll();
  void clear() { std::exchange(blocks_, {}); }

 private:
  static constexpr std::size_t mostInBlock = 512;

  struct Block {  // never empty
    std::size_t start;
    uint32_t name;  // that its objects know
    std::vector<Owner> owners;

    std::size_t end() const { return start + owners.size(); }
  };

  std::size_t findBlock(std::size_t index) const {
    const auto next = std::ranges::upper_bound(blocks_, index, {}, &Block::start);
    return static_cast<std::size_t>(next - blocks_.begin()) - 1;
  }
  std::size_t findBlockNamed(uint32_t name) const {  // the number of blocks: there is none
    const std::size_t place = name < places_.size() ? places_[name] : blocks_.size();
    return place < blocks_.size() && blocks_[place].name == name ? place : blocks_.size();
  }
  std::size_t makeRoomAt(std::size_t index);
  void addBlock(std::size_t place, std::size_t start, std::vector<Owner> owners);
  void blocksMoved(std::size_t from) {
    for (; from < blocks_.size(); ++from) places_[blocks_[from].name] = static_cast<uint32_t>(from);
  }
  void moveStartsBehind(std::size_t place, std::ptrdiff_t by) {
    while (++place < blocks_.size()) blocks_[place].start += by;
  }

  std::vector<Block> blocks_;
  std::vector<uint32_t> places_;  // where the blocks stand, by their names from 1
};

// Holds until the list changes.
template <class T>
class OwnedList<T>::Iterator {
 public:
  using iterator_concept = std::forward_iterator_tag;
  using iterator_category = std::forward_iterator_tag;
  using value_type = Owner;
  using difference_type = std::ptrdiff_t;
  using pointer = const Owner*;
  using reference = const Owner&;

  Iterator() = default;
  reference operator*() const { return *at_; }
  pointer operator->() const { return at_; }
  Iterator& operator++() {
    if (++at_ == end_) enter(block_ + 1);
    return *this;
  }
  Iterator operator++(int) { return std::exchange(*this, std::next(*this)); }
  friend bool operator==(const Iterator& a, const Iterator& b) { return a.at_ == b.at_; }

 private:
  friend OwnedList;
  Iterator(const Block* first, const Block* end) : lastBlock_(end) { enter(first); }
  void enter(const Block* block) {
    block_ = block;
    at_ = block == lastBlock_ ? nullptr : block->owners.data();
    end_ = block == lastBlock_ ? nullptr : at_ + block->owners.size();
  }

  const Owner *at_ = nullptr, *end_ = nullptr;  // null behind the last object
  const Block *block_ = nullptr, *lastBlock_ = nullptr;
};

template <class T>
std::size_t OwnedList<T>::indexOf(const T& object) const {
  const std::size_t known = findBlockNamed(static_cast<const Listed&>(object).block_);
  if (known == blocks_.size()) return size();
  const auto& [start, name, owners] = blocks_[known];
  const std::size_t first = std::min<std::size_t>(static_cast<const Listed&>(object).place_, owners.size() - 1);
  for (std::size_t distance = 0; distance < owners.size(); ++distance) {
    for (const std::size_t place : {first - distance, first + distance}) {  // below 0 it wraps, and is none either
      if (place < owners.size() && owners[place].get() == &object) return start + place;
    }
  }
  return size();
}

template <class T>
template <class Value, class Projection>
std::size_t OwnedList<T>::findPlace(const Value& value, Projection valueOf) const {
  const auto isBelow = [&](const Owner& owner) { return std::invoke(valueOf, *owner) < value; };
  const auto block = std::ranges::partition_point(blocks_, isBelow,
                                                  [](const Block& one) -> const Owner& { return one.owners.back(); });
  if (block == blocks_.end()) return size();
  const auto place = std::ranges::partition_point(block->owners, isBelow);
  return block->start + static_cast<std::size_t>(place - block->owners.begin());
}

template <class T>
T& OwnedList<T>::insert(std::size_t index, Owner object) {
  const std::size_t place = makeRoomAt(index);
  Block& block = blocks_[place];
  T& inserted = *object;
  static_cast<Listed&>(inserted).block_ = block.name;
  static_cast<Listed&>(inserted).place_ = static_cast<uint32_t>(index - block.start);
  block.owners.insert(block.owners.begin() + static_cast<std::ptrdiff_t>(index - block.start), std::move(object));
  moveStartsBehind(place, 1);
  return inserted;
}

// The block that takes an object there. What is added at the end fills block after block.
template <class T>
std::size_t OwnedList<T>::makeRoomAt(std::size_t index) {
  if (blocks_.empty() || (index == size() && blocks_.back().owners.size() == mostInBlock)) {
    addBlock(blocks_.size(), index, {});
    return blocks_.size() - 1;
  }
  const std::size_t place = findBlock(index);
  std::vector<Owner>& owners = blocks_[place].owners;
  if (owners.size() < mostInBlock) return place;
  const auto middle = owners.begin() + mostInBlock / 2;
  std::vector<Owner> upper(std::make_move_iterator(middle), std::make_move_iterator(owners.end()));
  owners.erase(middle, owners.end());
  addBlock(place + 1, blocks_[place].end(), std::move(upper));
  return findBlock(index);
}

template <class T>
void OwnedList<T>::addBlock(std::size_t place, std::size_t start, std::vector<Owner> owners) {
  uint32_t name = 1;
  while (findBlockNamed(name) < blocks_.size()) ++name;
  if (name >= places_.size()) places_.resize(name + 1);
  for (uint32_t i = 0; i < owners.size(); ++i) {
    Listed& object = *owners[i];
    object.block_ = name;
    object.place_ = i;
  }
  blocks_.insert(blocks_.begin() + static_cast<std::ptrdiff_t>(place), Block{start, name, std::move(owners)});
  blocksMoved(place);
}

template <class T>
typename OwnedList<T>::Owner OwnedList<T>::take(std::size_t index) {
  const std::size_t place = findBlock(index);
  std::vector<Owner>& owners = blocks_[place].owners;
  const auto at = owners.begin() + static_cast<std::ptrdiff_t>(index - blocks_[place].start);
  Owner taken = std::move(*at);
  owners.erase(at);
  moveStartsBehind(place, -1);
  if (!owners.empty()) return taken;
  blocks_.erase(blocks_.begin() + static_cast<std::ptrdiff_t>(place));
  blocksMoved(place);
  return taken;
}

template <class T>
std::vector<typename OwnedList<T>::Owner> OwnedList<T>::takeAll() {
  std::vector<Owner> all;
  all.reserve(size());
  for (Block& block : std::exchange(blocks_, {})) std::ranges::move(block.owners, std::back_inserter(all));
  return all;
}
