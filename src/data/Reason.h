// Why something cannot be entered at present, as the key of a text that windows translate, and in the words that a
// script is told. Whoever gives one gives both.
#pragma once

#include <string_view>

namespace zyndata {

// Literals, or texts that outlive what refers to them.
struct Reason : std::string_view {
  constexpr Reason() = default;
  constexpr Reason(const char (&)[1]) {}  // "": none
  constexpr Reason(std::string_view key, std::string_view words) : std::string_view(key), words(words) {}

  std::string_view words;
};

}  // namespace zyndata
