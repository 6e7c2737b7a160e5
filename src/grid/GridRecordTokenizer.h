// Splits the lines of grid files into numbers, flags, serials and names. One tokenizer serves a whole record and
// remembers whether any of its lines could not be read.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "zynssv/ZYNSerial.h"

class OSFile;

// Where the lines of a grid file come from: writes the next one and answers false at the end.
using LineSource = std::function<bool(std::string& line)>;
LineSource linesOf(OSFile& file);  // from where it stands; the file has to outlive it

// A number as grid files hold it: 17 characters that give back every single-precision value.
std::string gridNumberText(float value);

class GridRecordTokenizer {
 public:
  struct Flags {
    bool first = false, second = false;
  };
  struct PointLine {
    bool gridPoint = false, active = false;
    float position = 0;
    ZYNSerial serial;  // null where the line has none
    std::string name;
  };

  void setText(std::string_view line) { text_ = line; }

  // Words, and as the last token the rest of the line without its leading blanks. False when the line holds fewer.
  bool split(int maxTokens);
  const std::vector<std::string>& getTokens() const { return tokens_; }

  // A line that holds one number: int or float.
  template <class T>
  std::optional<T> readValue(std::string_view line) {
    setText(line);
    return readCurrentValue<T>();
  }
  template <class T>
  std::optional<T> readCurrentValue() {
    std::optional<T> value;
    if (split(1)) value = parseToken<T>(tokens_[0]);
    check(value.has_value());
    return value;
  }
  std::optional<Flags> readFlagPair(std::string_view line);       // "1 0"
  std::optional<PointLine> readPointLine(std::string_view line);  // "FT 1.0 serial name" or "FT 1.0 name"

  // T is int, float, std::string or ZYNSerial. What follows a number is ignored; a number that is not finite is none.
  template <class T>
  static std::optional<T> parseToken(std::string_view token);
  static std::optional<Flags> parseTFFlags(std::string_view token);  // "TF"

  void check(bool ok) { failed_ |= !ok; }
  bool hasFailed() const { return failed_; }

 private:
  std::string text_;
  std::vector<std::string> tokens_;
  bool failed_ = false;
};

template <>
std::optional<int> GridRecordTokenizer::parseToken(std::string_view token);
template <>
std::optional<float> GridRecordTokenizer::parseToken(std::string_view token);
template <>
std::optional<std::string> GridRecordTokenizer::parseToken(std::string_view token);
template <>
std::optional<ZYNSerial> GridRecordTokenizer::parseToken(std::string_view token);

// Takes a serial with white space after it off the front of a text; without one the text is unchanged.
std::optional<ZYNSerial> parseLeadingSerial(std::string_view& text);
// Tabs are blanks too. False, and the text unchanged, when it holds nothing else.
bool trimLeadingBlanks(std::string_view& text);
void removeCarriageReturns(std::string& text);
