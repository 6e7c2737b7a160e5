// Attributes that belong to one other attribute, in order: the Debye terms of a material, the elements of a circuit.
// They live and die with it, and are copied with it, each under a serial of its own.
#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

#include "model/ZYNVisitor.h"
#include "records/RecordExchange.h"
#include "zynssv/ZYNSerial.h"

template <class T>
class OwnedAttributes {
 public:
  OwnedAttributes() = default;
  OwnedAttributes(const OwnedAttributes& other) {
    items_.reserve(other.size());
    for (const auto& item : other.items_) items_.emplace_back(static_cast<T*>(item->clone().release()));
  }
  OwnedAttributes(OwnedAttributes&&) noexcept = default;
  OwnedAttributes& operator=(OwnedAttributes other) noexcept {
    items_.swap(other.items_);
    return *this;
  }

  std::size_t size() const { return items_.size(); }
  bool empty() const { return items_.empty(); }
  void clear() { items_.clear(); }

  T* at(std::size_t place) const { return place < items_.size() ? items_[place].get() : nullptr; }  // null past the end
  T* find(const ZYNSerial& serial) const { return at(placeOf(serial)); }
  // The number of attributes when there is none of this serial.
  std::size_t placeOf(const ZYNSerial& serial) const {
    const auto found = std::ranges::find_if(items_, [&](const auto& item) { return item->getSerial() == serial; });
    return static_cast<std::size_t>(found - items_.begin());
  }

  T& add(std::unique_ptr<T> item) { return insert(size(), std::move(item)); }
  T& insert(std::size_t place, std::unique_ptr<T> item) {  // past the end: as the last
    const auto before = items_.begin() + static_cast<std::ptrdiff_t>(std::min(place, size()));
    return **items_.insert(before, std::move(item));
  }
  // These answer what was there, and do nothing where there is nothing.
  std::unique_ptr<T> replace(std::size_t place, std::unique_ptr<T> item) {
    return place < size() ? std::exchange(items_[place], std::move(item)) : nullptr;
  }
  std::unique_ptr<T> remove(const ZYNSerial& serial) { return removeAt(placeOf(serial)); }
  std::unique_ptr<T> removeAt(std::size_t place) {
    if (place >= size()) return nullptr;
    std::unique_ptr<T> removed = std::move(items_[place]);
    items_.erase(items_.begin() + static_cast<std::ptrdiff_t>(place));
    return removed;
  }

  // As a list of their records. `make` answers null for one that cannot be.
  template <class Record, class Make>
  void exchangeRecords(RecordExchange& x, std::string_view name, Make make) {
    x(
        name,
        [this] {
          std::vector<Record> rows(size());
          for (std::size_t i = 0; i < size(); ++i) items_[i]->toRecord(rows[i]);
          return rows;
        },
        [&](const std::vector<Record>& rows) {
          clear();
          for (const Record& row : rows) items_.push_back(make(row));
          return std::ranges::none_of(items_, [](const auto& item) { return item == nullptr; });
        });
  }

  // Each is shown to the visitor, also one that he adds.
  void accept(ZYNVisitor& visitor) const {
    for (std::size_t i = 0; i < items_.size(); ++i) items_[i]->accept(visitor);
  }

  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }

 private:
  std::vector<std::unique_ptr<T>> items_;  // none is null
};
