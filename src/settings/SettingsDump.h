// The text dump of a block of settings for developers: a banner, a line for each label with its value, and a banner.
#pragma once

#include <cstdint>
#include <iosfwd>
#include <string>
#include <variant>
#include <vector>

struct DumpLine {
  std::string label;  // the blanks before and behind it are its own
  std::variant<std::monostate, int32_t, uint32_t, float, std::string> value{};
};

// Numbers are written in the stream's present form. Some dumps have no banner at their end.
std::ostream& dumpSettings(std::ostream& stream, const std::vector<DumpLine>& lines, bool isClosed = true);
