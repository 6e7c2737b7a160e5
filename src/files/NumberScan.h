// Numbers that stand between blanks in a line of text.
#pragma once

#include <concepts>
#include <string_view>
#include <type_traits>

#include "files/NumberText.h"

// The next word of a text, which moves on behind it. Empty at the end.
std::string_view takeWord(std::string_view& text);

// As `leadingDouble`, for what a solver has computed: where it has diverged, that can be "nan" or "inf".
std::optional<double> leadingResult(std::string_view text);
// The next word as such a value. False, and nothing changed, when it is none.
bool takeResult(std::string_view& text, float& to);

// The numbers in a text, from its beginning and as far as they are numbers. Answers how many there were.
template <class... Number>
int scanNumbers(std::string_view text, Number&... to) {
  int count = 0;
  const auto scan = [&]<class T>(T& number) {
    const std::string_view word = takeWord(text);
    const auto value = [&] {
      if constexpr (std::integral<T>) {
        return leadingInteger(word);
      } else {
        return leadingDouble(word);
      }
    }();
    if (!value) return false;
    number = static_cast<T>(*value);
    ++count;
    return true;
  };
  static_cast<void>((scan(to) && ...));
  return count;
}

// The same behind a label. False where the text does not have it.
template <class... Number>
bool scanLabelled(std::string_view text, std::string_view label, Number&... to) {
  const std::size_t at = text.find(label);
  if (at == text.npos) return false;
  scanNumbers(text.substr(at + label.size()), to...);
  return true;
}
