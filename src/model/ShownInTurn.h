// An object or an attribute that holds more than its sheet shows at a time, such as the functions of a transient. Which
// one is on show is the user's business: whoever tells what a model holds, or what an edit has done, looks at all.
#pragma once

#include <cstdint>
#include <functional>
#include <ranges>
#include <span>

class ShownInTurn {
 public:
  // Calls `look` with each thing on show that holds something, or once where none does. What the user has chosen to see
  // stays.
  virtual void showEach(const std::function<void()>& look) = 0;

 protected:
  ~ShownInTurn() = default;

  template <class Choice, std::ranges::input_range Choices>
  static void showEachOf(Choice& shown, Choices&& choices, const std::function<void()>& look) {
    const Choice chosen = shown;
    bool hasLooked = false;
    for (const auto& choice : choices) {
      shown = choice;
      look();
      hasLooked = true;
    }
    shown = chosen;
    if (!hasLooked) look();
  }
  // For choices that count the values of a list.
  static auto placesOfValues(std::span<const float> values, uint32_t first = 0) {
    return std::views::iota(first, first + static_cast<uint32_t>(values.size())) |
           std::views::filter([=](uint32_t place) { return values[place - first] != 0; });
  }
};
