/*
 * Checks a list that owns its objects and can tell the position of an object from the object
 * itself. Its elements derive from Listed for this purpose. The main test makes random changes to
 * the list and to a plain vector of pointers and compares the two; the others cover handing over
 * all objects, searching a sorted list and telling members from strangers.
 */
#include <gtest/gtest.h>

#include <random>
#include <ranges>

#include "base/OwnedList.h"

namespace {

// Counts its living objects, so that a leak or a double deletion shows as a count other than 0.
// The copy constructor has to count as well, because the destructor subtracts for copies too.
struct Part : Listed {
  explicit Part(int number) : number(number) { ++count; }
  Part(const Part& other) : Listed(other), number(other.number) { ++count; }
  // Assigns the Listed base too, which must not change the place of the object assigned to.
  Part& operator=(const Part&) = default;
  ~Part() { --count; }
  int number;
  static inline int count = 0;
};
using Parts = OwnedList<Part>;

std::vector<Part*> read(const Parts& parts) {
  std::vector<Part*> all;
  for (const auto& part : parts) all.push_back(part.get());
  return all;
}

// Like a vector, whatever comes in and goes out anywhere, and whether it takes many blocks or one.
TEST(OwnedList, KeepsItsOrderAfterAnyMixtureOfChanges) {
  // A fixed seed, so a failure comes back in the next run.
  std::minstd_rand random(1);
  const auto below = [&](std::size_t count) { return random() % count; };
  for (const std::size_t most : {10u, 6000u}) {
    Parts parts;
    std::vector<Part*> expected;
    std::vector<std::unique_ptr<Part>> out;
    // The list grows until it holds the most, shrinks until it is empty, then grows again. Because
    // one step in four goes against the trend, insertions and removals mix at any size.
    for (std::size_t step = 0, growing = 1; step < 6 * most; ++step) {
      if (expected.size() == most) growing = 0;
      if (expected.empty()) growing = 1;
      // A third of the steps pick the very front or the very end, where mistakes are likeliest.
      // The index may equal the size, which is fine for inserting; the removal below skips it.
      const std::size_t index = below(3) == 0 ? below(2) * expected.size() : below(expected.size() + 1);
      if (below(4) == 0 ? !growing : growing) {
        // Sometimes puts back an object that was taken out earlier, to see that it carries nothing
        // over from its former place.
        auto part = out.empty() || below(2) ? std::make_unique<Part>(0) : std::move(out.back());
        // Moving out of the vector left a null pointer at its end, which must go before the next
        // removal reads out.back().
        if (!out.empty() && !out.back()) out.pop_back();
        Part* const inserted = part.get();
        EXPECT_EQ(&parts.insert(index, std::move(part)), inserted);
        expected.insert(expected.begin() + index, inserted);
      } else if (index < expected.size()) {
        out.push_back(parts.take(index));
        ASSERT_EQ(out.back().get(), expected[index]);
        expected.erase(expected.begin() + index);
        // The size stands for not found, also for an object that was in the list a moment ago.
        EXPECT_EQ(parts.indexOf(*out.back()), parts.size());
      }
      if (expected.empty()) continue;
      const std::size_t some = below(expected.size());
      ASSERT_EQ(parts[some].get(), expected[some]);
      ASSERT_EQ(parts.indexOf(*expected[some]), some);
      // Reading the whole list is slow for 6000 objects, so it happens at most 30 times per size;
      // the single lookups above run in every step with a list that is not empty.
      if (step % (most / 5) == 0) {
        ASSERT_EQ(read(parts), expected);
      }
    }
    ASSERT_EQ(parts.size(), expected.size());
  }
  // The list and the removed objects are gone at the end of each round.
  EXPECT_EQ(Part::count, 0);
}

TEST(OwnedList, HandsOverAllInTheirOrder) {
  Parts parts;
  // The same list is used for all three counts, so it must work again after takeAll has emptied
  // it.
  for (const int count : {0, 3, 2000}) {
    for (int i = 0; i < count; ++i) EXPECT_EQ(parts.add(std::make_unique<Part>(i)).number, i);
    EXPECT_EQ(parts.empty(), count == 0);
    const auto all = parts.takeAll();
    EXPECT_TRUE(std::ranges::equal(all, std::views::iota(0, count), {}, [](const auto& part) { return part->number; }));
    EXPECT_TRUE(parts.empty() && parts.begin() == parts.end());
  }
}

TEST(OwnedList, FindsPlacesInAListThatIsSorted) {
  Parts parts;
  EXPECT_EQ(parts.findPlace(0, &Part::number), 0u);
  for (int i = 0; i < 2000; ++i) parts.add(std::make_unique<Part>(2 * i));
  for (int i = 0; i < 2000; ++i) {
    // The place is the first whose number is not less than the one sought. With the even numbers
    // 0, 2, 4 in the list, 2 gives place 1 and 3 gives place 2.
    EXPECT_EQ(parts.findPlace(2 * i, &Part::number), i);
    EXPECT_EQ(parts.findPlace(2 * i + 1, &Part::number), i + 1);
  }
}

TEST(OwnedList, TellsItsObjectsFromThoseOfOthers) {
  Parts parts, others;
  Part& first = parts.add(std::make_unique<Part>(1));
  Part& second = parts.add(std::make_unique<Part>(2));
  Part& other = others.add(std::make_unique<Part>(3));
  EXPECT_EQ(parts.indexOf(other), parts.size());
  // A copy equals its original but is not in the list, so identity counts and not content.
  EXPECT_EQ(parts.indexOf(Part(second)), parts.size());
  second = other;  // an object that becomes like another one stays where it is
  EXPECT_EQ(parts.indexOf(second), 1u);
  // Moving the list must keep its objects findable although the list now has another address.
  const Parts moved = std::move(parts);
  EXPECT_EQ(moved.indexOf(first), 0u);
  EXPECT_EQ(moved.indexOf(second), 1u);
}

}  // namespace
