// The texts of plain records: fixed fields of characters, ended by a zero byte. What the host writes may lack its end,
// so a field is never read to its last character, where the end has to stand.
#pragma once

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <string_view>

template <std::size_t Size>
std::string_view textIn(const char (&field)[Size]) {
  return {field, std::find(field, field + Size - 1, '\0')};
}

// Cut to what the field holds.
template <std::size_t Size>
void putText(char (&field)[Size], std::string_view text) {
  text = text.substr(0, std::min(text.find('\0'), Size - 1));
  std::fill(std::ranges::copy(text, field).out, std::end(field), '\0');
}
