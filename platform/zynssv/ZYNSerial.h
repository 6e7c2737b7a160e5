// The identity of a model object: sixteen random bytes, all zero for "no object". Records and files hold the plain
// value `zynserial`; texts show it as 32 hexadecimal digits.
#pragma once

#include <array>
#include <compare>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <iosfwd>
#include <string>
#include <string_view>

// The plain value, as records store it. A record whose first word is 0 has no serial.
struct zynserial {
  std::array<std::uint32_t, 4> words{};

  friend auto operator<=>(const zynserial&, const zynserial&) = default;
};
static_assert(sizeof(zynserial) == 16);

class ZYNSerial {
 public:
  static constexpr std::size_t textLength = 32;

  ZYNSerial() = default;
  ZYNSerial(const zynserial& plain) : plain_(plain) {}
  // The words of a stored record, last storage word first.
  ZYNSerial(std::uint32_t fourth, std::uint32_t third, std::uint32_t second, std::uint32_t first)
      : plain_{{first, second, third, fourth}} {}
  // A text that is no serial gives the null serial.
  explicit ZYNSerial(std::string_view text);

  void makeNewSerial();
  bool isInvalid() const { return plain_ == zynserial{}; }

  operator const zynserial&() const { return plain_; }
  std::string makeString() const;
  void makeString(char (&text)[textLength + 1]) const;

  friend auto operator<=>(const ZYNSerial&, const ZYNSerial&) = default;

 private:
  zynserial plain_;
};

std::ostream& operator<<(std::ostream&, const ZYNSerial&);

template <>
struct std::hash<ZYNSerial> {
  std::size_t operator()(const ZYNSerial& serial) const noexcept {
    const auto& words = static_cast<const zynserial&>(serial).words;
    return (std::size_t{words[0]} << 32 | words[1]) ^ (std::size_t{words[2]} << 32 | words[3]);
  }
};

// The person who runs the process.
std::string getUserName();
unsigned getUserID();
