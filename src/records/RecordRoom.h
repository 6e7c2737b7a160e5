// Room for the plain records of several types, which are read and written whole. Records that begin alike, as all do
// with their identity, can be read and written up to there: `get<EntityRecord>()` answers that of any of them.
#pragma once

#include <cstddef>
#include <cstring>
#include <type_traits>

template <std::size_t largest>
class RecordRoom {
 public:
  template <class Record>
  Record get() const {
    static_assert(fits<Record>);
    Record record;
    std::memcpy(&record, bytes_, sizeof record);
    return record;
  }
  template <class Record>
  void set(const Record& record) {
    static_assert(fits<Record>);
    std::memcpy(bytes_, &record, sizeof record);
  }
  // Of the record as it lies in memory (RecordFields.h).
  void* data() { return bytes_; }
  const void* data() const { return bytes_; }

 private:
  template <class Record>
  static constexpr bool fits = std::is_trivially_copyable_v<Record> && sizeof(Record) <= largest;

  alignas(double) std::byte bytes_[largest]{};
};
