/*
 * Makes serials, turns them into text and back, and asks the system who runs the process. Word 0
 * comes first in the text, and each word has its highest digit first, whatever the machine's byte
 * order.
 */
#include "zynssv/ZYNSerial.h"

#include <pwd.h>
#include <unistd.h>

#include <cerrno>
#include <charconv>
#include <cstring>
#include <ostream>
#include <system_error>

namespace {

constexpr std::size_t digitsPerWord = 8;

}  // namespace

ZYNSerial::ZYNSerial(std::string_view text) {
  if (text.size() != textLength) return;
  zynserial read;
  for (std::size_t i = 0; i < read.words.size(); ++i) {
    const char* const first = text.data() + i * digitsPerWord;
    const auto [end, error] = std::from_chars(first, first + digitsPerWord, read.words[i], 16);
    // Parsing stops at the first character that is no digit, so "1234567g" ends after seven and is
    // refused. Nothing has reached `plain_` by then, which stays null.
    if (error != std::errc{} || end != first + digitsPerWord) return;
  }
  plain_ = read;
}

void ZYNSerial::makeNewSerial() {
  // Drawn again while word 0 is 0, which would mark a record without a serial.
  do {
    if (getentropy(plain_.words.data(), sizeof plain_.words) != 0) {
      throw std::system_error(errno, std::generic_category(), "no random numbers for a serial");
    }
  } while (plain_.words[0] == 0);
}

std::string ZYNSerial::makeString() const {
  std::string text(textLength, '0');
  for (std::size_t i = 0; i < plain_.words.size(); ++i) {
    char digits[digitsPerWord];
    const std::size_t count = std::to_chars(digits, digits + digitsPerWord, plain_.words[i], 16).ptr - digits;
    // `to_chars` writes no leading zeros: 1f has two digits, which go to places 6 and 7 of the
    // word's eight.
    std::memcpy(text.data() + (i + 1) * digitsPerWord - count, digits, count);
  }
  return text;
}

void ZYNSerial::makeString(char (&text)[textLength + 1]) const {
  std::memcpy(text, makeString().c_str(), textLength + 1);
}

std::ostream& operator<<(std::ostream& out, const ZYNSerial& serial) { return out << serial.makeString(); }

std::string getUserName() {
  passwd entry{}, *found = nullptr;
  std::array<char, 4096> buffer;
  if (getpwuid_r(getuid(), &entry, buffer.data(), buffer.size(), &found) != 0 || !found) {
    return std::to_string(getuid());
  }
  // The name lies in `buffer`, so it is copied into the result before that goes.
  return found->pw_name;
}

unsigned getUserID() { return getuid(); }
