/*
 * Checks that inParallel returns its results by index, whatever order the tasks finish in, and how
 * it passes on exceptions.
 */
#include <gmock/gmock.h>

#include <atomic>
#include <numeric>
#include <stdexcept>
#include <string>

#include "base/TaskPool.h"

namespace {

TEST(TaskPool, AnswersInOrderAlsoFromWithinATask) {
  const auto sums = inParallel(50, [](std::size_t outer) {
    // A task that waits for tasks of its own must not block the pool, even when all workers do so.
    // The first outer task asks for no inner ones at all.
    const auto inner = inParallel(outer, [](std::size_t i) { return i + 1; });
    return std::accumulate(inner.begin(), inner.end(), std::size_t{0});
  });
  ASSERT_EQ(sums.size(), 50u);
  for (std::size_t i = 0; i < sums.size(); ++i) EXPECT_EQ(sums[i], i * (i + 1) / 2);

  // This vector packs its bits, so tasks that wrote into it directly would race on shared bytes.
  const std::vector<bool> odd = inParallel(1000, [](std::size_t i) { return i % 2 == 1; });
  for (std::size_t i = 0; i < odd.size(); ++i) EXPECT_EQ(odd[i], i % 2 == 1);
}

TEST(TaskPool, RethrowsTheFirstExceptionWhenAllTasksHaveEnded) {
  std::atomic<int> ended = 0;
  try {
    inParallel(100, [&](std::size_t i) {
      ++ended;
      if (i % 10 == 7) throw std::runtime_error(std::to_string(i));
    });
    ADD_FAILURE();
  } catch (const std::runtime_error& error) {
    // Tasks 7, 17 and so on up to 97 throw; the lowest index wins, not the earliest in time.
    EXPECT_STREQ(error.what(), "7");
  }
  EXPECT_EQ(ended, 100);
}

}  // namespace
