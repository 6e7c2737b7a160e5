/*
 * Turns the text of grid files into values and writes numbers in their format. A line is first
 * split into a fixed number of tokens, the last of which takes the rest of the line, and these are
 * then parsed one by one. The readers of flag pairs and points report each result to a shared
 * failure flag, so a caller can read a whole record and ask once at the end.
 */
#include "grid/GridRecordTokenizer.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "files/NumberScan.h"
#include "files/NumberText.h"
#include "files/OSFile.h"

LineSource linesOf(OSFile& file) {
  return [&file](std::string& line) { return file.readLine(line); };
}

std::string gridNumberText(float value) {
  char digits[32];
  // Nine significant digits identify a single-precision value. 1.5 becomes 1.50000000e+00, which
  // is 14 characters, so three blanks go in front.
  const auto end =
      std::to_chars(digits, std::end(digits), static_cast<double>(value), std::chars_format::scientific, 8);
  std::string text(digits, end.ptr);
  return text.size() < 17 ? std::string(17 - text.size(), ' ') + text : text;
}

std::optional<ZYNSerial> parseLeadingSerial(std::string_view& text) {
  std::string_view rest = text;
  const auto serial = GridRecordTokenizer::parseToken<ZYNSerial>(takeWord(rest));
  // A serial with nothing behind it is not taken, so at the end of a point line it becomes the
  // name.
  if (!serial || rest.empty()) return std::nullopt;
  text = rest;
  return serial;
}

bool trimLeadingBlanks(std::string_view& text) {
  const size_t start = text.find_first_not_of(" \t");
  if (start == text.npos) return false;
  text.remove_prefix(start);
  return true;
}

void removeCarriageReturns(std::string& text) { std::erase(text, '\r'); }

bool GridRecordTokenizer::split(int maxTokens) {
  tokens_.clear();
  if (text_.empty()) return false;
  std::string_view rest = text_;
  // One word fewer than asked for is taken here, since the rest of the line is the last token.
  // With 3, "FT 1.0 my name" gives "FT", "1.0" and "my name".
  for (int i = 1; i < maxTokens && !rest.empty(); ++i) {
    if (const std::string_view word = takeWord(rest); !word.empty()) tokens_.emplace_back(word);
  }
  if (maxTokens > 0 && !rest.empty()) {
    rest = rest.substr(0, rest.find('\n'));
    trimLeadingBlanks(rest);
    tokens_.emplace_back(rest);
  }
  return static_cast<int>(tokens_.size()) == maxTokens;
}

std::optional<GridRecordTokenizer::Flags> GridRecordTokenizer::readFlagPair(std::string_view line) {
  setText(line);
  std::optional<Flags> flags;
  if (split(2)) {
    const auto first = parseToken<int>(tokens_[0]), second = parseToken<int>(tokens_[1]);
    if (first && second) flags = Flags{*first != 0, *second != 0};
  }
  check(flags.has_value());
  return flags;
}

std::optional<GridRecordTokenizer::PointLine> GridRecordTokenizer::readPointLine(std::string_view line) {
  setText(line);
  // Without this, a name from a file with Windows line ends would keep a carriage return.
  removeCarriageReturns(text_);
  std::optional<PointLine> point;
  if (split(3)) {
    const auto flags = parseTFFlags(tokens_[0]);
    const auto position = parseToken<float>(tokens_[1]);
    if (flags && position) {
      std::string_view name = tokens_[2];
      const auto serial = parseLeadingSerial(name);
      if (!trimLeadingBlanks(name)) name = {};
      point = PointLine{flags->first, flags->second, *position, serial.value_or(ZYNSerial()), std::string(name)};
    }
  }
  check(point.has_value());
  return point;
}

std::optional<GridRecordTokenizer::Flags> GridRecordTokenizer::parseTFFlags(std::string_view token) {
  const std::string_view word = takeWord(token);
  if (word.size() != 2) return std::nullopt;
  // Any letter but T counts as false; just the length of the word can make it fail.
  return Flags{word[0] == 'T', word[1] == 'T'};
}

template <>
std::optional<int> GridRecordTokenizer::parseToken(std::string_view token) {
  const auto value = leadingInteger(token);
  // A number too large for an int is refused, not wrapped.
  if (!value || *value < std::numeric_limits<int>::min() || *value > std::numeric_limits<int>::max()) return {};
  return static_cast<int>(*value);
}

template <>
std::optional<float> GridRecordTokenizer::parseToken(std::string_view token) {
  const auto value = leadingDouble(token);
  // The comparison is negated so that it also refuses a value that is not a number, for which
  // every comparison is false.
  if (!value || !(std::abs(*value) <= std::numeric_limits<float>::max())) return {};
  return static_cast<float>(*value);
}

template <>
std::optional<std::string> GridRecordTokenizer::parseToken(std::string_view token) {
  return std::string(token);
}

template <>
std::optional<ZYNSerial> GridRecordTokenizer::parseToken(std::string_view token) {
  const std::string_view word = takeWord(token);
  if (word.size() != ZYNSerial::textLength) return {};
  const ZYNSerial serial(word);
  if (serial.isInvalid()) return {};
  return serial;
}
