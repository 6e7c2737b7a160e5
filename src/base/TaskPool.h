// The library's one pool of threads. Work that can be taken apart is handed to it in numbered tasks; what comes out
// does not depend on the number of cores.
#pragma once

#include <tbb/blocked_range.h>
#include <tbb/parallel_for.h>

#include <cstddef>
#include <exception>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

// Runs make(0) to make(count - 1) and returns their results in this order, or nothing when they have none. A thread
// that waits here helps with other tasks of its grid run, so a task may call it again; hold no lock across it. Once all
// have ended, the first exception in this order is rethrown.
template <class Make>
auto inParallel(std::size_t count, Make make) {
  using Result = std::invoke_result_t<Make&, std::size_t>;
  constexpr bool hasResult = !std::is_void_v<Result>;
  struct Outcome {
    std::optional<std::conditional_t<hasResult, Result, std::monostate>> result;
    std::exception_ptr error;
  };

  std::vector<Outcome> outcomes(count);
  const auto run = [&](std::size_t task) {
    try {
      if constexpr (hasResult) {
        outcomes[task].result.emplace(make(task));
      } else {
        make(task);
      }
    } catch (...) {
      outcomes[task].error = std::current_exception();
    }
  };
  if (count == 1) {
    run(0);
  } else {
    tbb::parallel_for(std::size_t{0}, count, run);
  }

  for (const Outcome& outcome : outcomes) {
    if (outcome.error) std::rethrow_exception(outcome.error);
  }
  if constexpr (hasResult) {
    std::vector<Result> results;
    results.reserve(count);
    for (Outcome& outcome : outcomes) results.push_back(std::move(*outcome.result));
    return results;
  }
}

// Objects that tasks have made, and that are freed side by side, too.
template <class T>
class MadeByTasks : public std::vector<std::unique_ptr<T>> {
 public:
  using std::vector<std::unique_ptr<T>>::vector;
  MadeByTasks(MadeByTasks&&) = default;
  MadeByTasks& operator=(MadeByTasks&&) = default;
  ~MadeByTasks() {
    tbb::parallel_for(tbb::blocked_range<std::size_t>(0, this->size(), 256), [this](const auto& range) {
      for (std::size_t i = range.begin(); i < range.end(); ++i) (*this)[i].reset();
    });
  }
};
