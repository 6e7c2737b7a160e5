// How a list of rows differs from what it was: the rows that changed, as they were and as they are, each with its
// place. Programs undo by these in place of whole tables.
//
// A row is a plain value. `keyOf(row)` tells which thing it is about, as a value that has an order; no other row of the
// list has the same. A row without one, such as a user has begun, answers `{}` and is known by all that it says.
#pragma once

#include <algorithm>
#include <cstddef>
#include <map>
#include <set>
#include <type_traits>
#include <utility>
#include <vector>

#include "data/UndoValue.h"

namespace zyndata {

inline int keyOf(double) { return 0; }  // a number is known by its place

template <class Row>
class RowDifference {
 public:
  RowDifference() = default;
  RowDifference(const std::vector<Row>& before, const std::vector<Row>& now);

  bool isEmpty() const { return before_.empty() && now_.empty(); }
  // Gives the rows that changed back as they were. What else has happened to the list stays, and what has gone back
  // already is left alone.
  void takeBack(std::vector<Row>& rows) const;

 private:
  using Key = std::remove_cvref_t<decltype(keyOf(std::declval<const Row&>()))>;
  struct Placed {
    std::size_t place;
    Row row;
  };
  static bool hasKey(const Row& row) { return !(keyOf(row) == Key{}); }
  static std::set<Key> keysOf(const Row* first, const Row* end);

  std::vector<Placed> before_, now_;
  std::size_t countBefore_ = 0;
};

template <class Row>
std::set<typename RowDifference<Row>::Key> RowDifference<Row>::keysOf(const Row* first, const Row* end) {
  std::set<Key> keys;
  for (; first != end; ++first) {
    if (hasKey(*first)) keys.insert(keyOf(*first));
  }
  return keys;
}

template <class Row>
RowDifference<Row>::RowDifference(const std::vector<Row>& before, const std::vector<Row>& now)
    : countBefore_(before.size()) {
  const Row *was = before.data(), *is = now.data(), *wasEnd = was + before.size(), *isEnd = is + now.size();
  while (was != wasEnd && is != isEnd && *was == *is) ++was, ++is;
  while (was != wasEnd && is != isEnd && wasEnd[-1] == isEnd[-1]) --wasEnd, --isEnd;
  const std::set<Key> former = keysOf(was, wasEnd), present = keysOf(is, isEnd);
  while (was != wasEnd || is != isEnd) {
    if (was != wasEnd && is != isEnd && *was == *is) {
      ++was, ++is;
      continue;
    }
    const bool stays = was != wasEnd && present.contains(keyOf(*was)),
               isKnown = is != isEnd && former.contains(keyOf(*is));
    const bool hasGone = was != wasEnd && (is == isEnd || !stays || isKnown),
               hasCome = is != isEnd && (was == wasEnd || !isKnown || stays);
    if (hasGone) before_.push_back({static_cast<std::size_t>(was - before.data()), *was}), ++was;
    if (hasCome) now_.push_back({static_cast<std::size_t>(is - now.data()), *is}), ++is;
  }
}

template <class Row>
void RowDifference<Row>::takeBack(std::vector<Row>& rows) const {
  std::map<Key, bool> changed;  // and whether there was one before
  for (const Placed& one : now_) changed[keyOf(one.row)] = false;
  for (const Placed& one : before_) changed[keyOf(one.row)] = true;
  changed.erase(Key{});
  std::vector<bool> goes(rows.size());
  bool isBack = rows.size() == countBefore_;
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const auto found = changed.find(keyOf(rows[i]));
    goes[i] = found != changed.end();
    if (goes[i]) isBack = isBack && found->second;
  }
  const auto stands = [&](const Placed& one) { return one.place < rows.size() && rows[one.place] == one.row; };
  if (isBack && std::ranges::all_of(before_, stands)) return;

  for (const Placed& one : now_) {
    if (hasKey(one.row)) continue;
    std::size_t place = one.place;
    if (!stands(one) || goes[place]) {
      for (place = 0; place < rows.size() && (goes[place] || !(rows[place] == one.row));) ++place;
    }
    if (place < rows.size()) goes[place] = true;
  }
  std::vector<Row> all;
  all.reserve(countBefore_);
  auto back = before_.begin();
  for (std::size_t i = 0; i < rows.size(); ++i) {
    if (goes[i]) continue;
    for (; back != before_.end() && back->place <= all.size(); ++back) all.push_back(back->row);
    all.push_back(std::move(rows[i]));
  }
  for (; back != before_.end(); ++back) all.push_back(back->row);
  rows = std::move(all);
}

// The hidden setting of undo data that holds it. In an object's list of fields it stands for the whole list of rows.
template <class Row>
using ChangedRows = UndoValue<RowDifference<Row>>;
inline constexpr unsigned changedRowsOffset = 1u << 20;  // of its id, from that of the table

template <class Row>
void load(ChangedRows<Row>&, const std::vector<Row>&) {}
template <class Row>
void keep(ChangedRows<Row>& setting, const std::vector<Row>& before, const std::vector<Row>& now) {
  RowDifference<Row> difference(before, now);
  if (!difference.isEmpty()) setting.setStoredValue(std::move(difference));
}
template <class Row>
bool take(const ChangedRows<Row>& setting, std::vector<Row>& rows) {
  if (setting.isModified()) setting.value.takeBack(rows);
  return setting.isModified();
}

}  // namespace zyndata
