// How an object, an attribute or a block of settings tells, and takes back, what it holds beside its record: curves,
// tables, and what a record has no room for. Each is a list of plain records, and the holder names it once:
//
//   void PRJResistanceP::exchangeRecords(RecordExchange& x) {
//     curve_.exchangeRecords(x, "curve");
//     x("angleVector", angleVector_);
//   }
//
// What is stored and what is compared are both such an exchange. An empty list is as good as none. What only the sheet
// of the holder shows is named apart: x.ofSheet("shownVariable", shownVariable_).
#pragma once

#include <cstddef>
#include <cstring>
#include <ranges>
#include <span>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "records/RecordFields.h"

class PRJEntity;

class RecordExchange {
 public:
  virtual bool isReading() const = 0;
  virtual bool knowsSheets() const { return false; }  // as undo does; files pass over what only sheets know
  // The attribute that a row refers to; null: there is none.
  virtual PRJEntity* find(const EntityRecord& identity) const = 0;

  // Either asks `get` for the rows, or gives `take` those that stood there. When that answers false, they are refused.
  template <class Get, class Take>
  void operator()(std::string_view name, Get get, Take take) {
    using Row = std::ranges::range_value_t<std::invoke_result_t<Get>>;
    const RecordLayout& layout = RecordLayout::of<Row>();
    if (!isReading()) {
      const auto rows = get();
      return write(name, layout, std::as_bytes(std::span(rows)));
    }
    const std::vector<std::byte> bytes = read(name, layout);
    std::vector<Row> rows(bytes.size() / sizeof(Row));
    if (!rows.empty()) std::memcpy(static_cast<void*>(rows.data()), bytes.data(), bytes.size());
    if constexpr (std::is_same_v<decltype(take(rows)), bool>) {
      if (!take(rows)) refuse(name);
    } else {
      take(rows);
    }
  }
  template <class Row>
  void operator()(std::string_view name, std::vector<Row>& rows) {
    (*this)(
        name, [&rows] { return std::span<const Row>(rows); }, [&rows](const std::vector<Row>& read) { rows = read; });
  }
  // The same with a single record or value.
  template <class Record>
  void operator()(std::string_view name, Record& record) {
    const RecordLayout& layout = RecordLayout::of<Record>();
    if (!isReading()) return writeOne(name, layout, &record);
    const std::vector<std::byte> bytes = read(name, layout);
    record = Record();
    if (!bytes.empty()) std::memcpy(static_cast<void*>(&record), bytes.data(), sizeof record);
  }

  // What counts for the one who looks at the sheet alone, such as the row that he has selected.
  template <class... Content>
  void ofSheet(std::string_view name, Content&&... content) {
    if (knowsSheets()) (*this)(name, std::forward<Content>(content)...);
  }

 protected:
  ~RecordExchange() = default;

  virtual std::vector<std::byte> read(std::string_view name, const RecordLayout& layout) = 0;
  virtual void write(std::string_view name, const RecordLayout& layout, std::span<const std::byte> rows) = 0;
  virtual void writeOne(std::string_view name, const RecordLayout& layout, const void* record) {
    const std::size_t size = layout.isInitial(record) ? 0 : layout.initial.size();
    write(name, layout, {static_cast<const std::byte*>(record), size});
  }
  [[noreturn]] virtual void refuse(std::string_view name) = 0;
};
