#include "files/Text.h"

#include <time.h>

#include <algorithm>

namespace {

unsigned char upper(unsigned char c) { return c >= 'a' && c <= 'z' ? c - 'a' + 'A' : c; }

}  // namespace

int compareNoCase(std::string_view a, std::string_view b) {
  const auto order = std::lexicographical_compare_three_way(
      a.begin(), a.end(), b.begin(), b.end(), [](char left, char right) { return upper(left) <=> upper(right); });
  return order < 0 ? -1 : order > 0;
}

std::string& toUpperInPlace(std::string& text) {
  std::transform(text.begin(), text.end(), text.begin(), upper);
  return text;
}

std::string_view trimTrailingBlanks(std::string_view text) { return text.substr(0, text.find_last_not_of(' ') + 1); }

std::string listNames(const std::vector<std::string>& names, std::size_t lineLength) {
  std::string list;
  for (const std::string& name : names) {
    if (!list.empty() && list.size() + 2 + name.size() > lineLength) return list + ", ...";
    list.append(list.empty() ? "" : ", ").append(name);
  }
  return list;
}

std::string currentDateTimeString() {
  const time_t now = time(nullptr);
  tm local{};
  localtime_r(&now, &local);
  char text[32];
  return {text, strftime(text, sizeof text, "%Y-%m-%d %H:%M", &local)};
}
