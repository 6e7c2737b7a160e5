/*
 * These tests check that the difference between two row lists turns the newer list back into the
 * older one. A random run compares many small edits, and a fixed example covers rows that have
 * moved or changed since.
 */
#include <gtest/gtest.h>

#include <random>

#include "data/RowDifference.h"

using namespace zyndata;

namespace {

struct Entry {
  int key = 0, value = 0;  // key 0: it is begun
  friend bool operator==(const Entry&, const Entry&) = default;
};
int keyOf(const Entry& entry) { return entry.key; }
using Entries = std::vector<Entry>;

void PrintTo(const Entry& entry, std::ostream* out) { *out << entry.key << ':' << entry.value; }

}  // namespace

TEST(RowDifference, TakesAnyEditsBackOnce) {
  // The fixed seed makes a failure repeatable.
  std::mt19937 random(7);
  const auto below = [&](std::size_t end) { return static_cast<int>(random() % end); };
  for (int round = 0; round < 20000; ++round) {
    Entries before;
    int key = 0;
    // A quarter of the rows get key 0, which may occur repeatedly; other keys count up and stay
    // unique.
    for (int count = below(8); count > 0; --count) before.push_back({below(4) == 0 ? 0 : ++key, below(3)});
    Entries now = before;
    for (int edits = 1 + below(4); edits > 0; --edits) {
      const auto place = now.begin() + below(now.size() + 1);
      const Entry entry{below(3) == 0 ? 0 : ++key, below(3)};
      // At the end there is no row to change, erase or replace, so insertion is the one choice.
      const int edit = place == now.end() ? 0 : below(4);
      if (edit == 0) now.insert(place, entry);
      if (edit == 1) place->value = below(3);
      if (edit == 2) now.erase(place);
      if (edit == 3) *place = entry;
    }
    const RowDifference<Entry> difference(before, now);
    EXPECT_EQ(difference.isEmpty(), before == now);
    Entries rows = now;
    // The second pass must change nothing.
    for (int i = 0; i < 2; ++i) {
      difference.takeBack(rows);
      ASSERT_EQ(rows, before) << testing::PrintToString(now);
    }
  }
}

TEST(RowDifference, FindsARowWhereverItStandsByNow) {
  // Row 1 gets its 7 back, row 2 returns and row 4 goes. Row 3 was equal in both lists, so its
  // later value 5 stays.
  const RowDifference<Entry> difference({{1, 7}, {2, 1}, {3, 3}}, {{1, 9}, {3, 3}, {4, 4}});
  Entries rows{{4, 4}, {3, 5}, {1, 9}};  // the third has changed in the meantime
  difference.takeBack(rows);
  EXPECT_EQ(rows, (Entries{{1, 7}, {2, 1}, {3, 5}}));
}
