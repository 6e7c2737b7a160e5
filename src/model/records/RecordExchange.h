// How an object, an attribute or a block of settings tells, and takes back, what it holds beside its record: curves,
// tables, and what a record has no room for. Each is a list of plain records, and the holder names it once:
//
//   void PRJSurfExchP::exchangeRecords(RecordExchange& x) {
//     x("curve", [this] { return curve_.points(); }, [this](const auto& points) { curve_.assign(points); });
//   }
//
// What is stored and what is compared are both such an exchange. An empty list is as good as none.
#pragma once

#include <cstddef>
#include <cstring>
#include <ranges>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

#include "model/records/RecordFields.h"

class PRJEntity;

class RecordExchange {
 public:
  // The attribute that a row refers to; null: there is none.
  virtual PRJEntity* find(const EntityRecord& identity) const = 0;

  // Either asks `get` for the rows or gives `take` those that stood there.
  template <class Get, class Take>
  void operator()(std::string_view name, Get get, Take take) {
    using Row = std::ranges::range_value_t<std::invoke_result_t<Get>>;
    const RecordLayout& layout = RecordLayout::of<Row>();
    if (isReading()) {
      const std::vector<std::byte> bytes = read(name, layout);
      std::vector<Row> rows(bytes.size() / sizeof(Row));
      if (!rows.empty()) std::memcpy(static_cast<void*>(rows.data()), bytes.data(), bytes.size());
      take(rows);
    } else {
      const auto rows = get();
      write(name, layout, std::as_bytes(std::span(rows)));
    }
  }
  // The same with a single record, which can stand for fields of the holder.
  template <class Record>
  void operator()(std::string_view name, Record& record) {
    (*this)(
        name, [&record] { return std::span<const Record>(&record, 1); },
        [&record](const std::vector<Record>& rows) { record = rows.empty() ? Record() : rows.front(); });
  }

 protected:
  ~RecordExchange() = default;

  virtual bool isReading() const = 0;
  virtual std::vector<std::byte> read(std::string_view name, const RecordLayout& layout) = 0;
  virtual void write(std::string_view name, const RecordLayout& layout, std::span<const std::byte> rows) = 0;
};
