/*
 * Cuts words off a text and reads numbers from them; `takeWord` shortens the caller's view, so
 * repeated calls walk along the line.
 */
#include "files/NumberScan.h"

#include <algorithm>
#include <charconv>

std::string_view takeWord(std::string_view& text) {
  constexpr std::string_view blanks = " \t\n\v\f\r";
  text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
  const std::string_view word = text.substr(0, text.find_first_of(blanks));
  text.remove_prefix(word.size());
  return word;
}

std::optional<double> leadingResult(std::string_view text) {
  if (const std::optional<double> number = leadingDouble(text)) return number;
  // Unlike `leadingDouble`, from_chars lets "nan" and "inf" through, but it still refuses "1e999".
  const std::string_view word = takeWord(text);
  double value;
  const bool isResult = std::from_chars(word.data(), word.data() + word.size(), value).ec == std::errc();
  return isResult ? std::optional(value) : std::nullopt;
}

bool takeResult(std::string_view& text, float& to) {
  // The word is used up even when it is no number.
  const std::optional<double> value = leadingResult(takeWord(text));
  if (value) to = static_cast<float>(*value);
  return value.has_value();
}
