/*
 * Reads and writes numbers with std::from_chars and std::to_chars, which know no locale. The
 * readers share one way of skipping to the number, and the 32-bit ones narrow what the 64-bit one
 * has found. Only a double out of range goes to strtod, under a guard for the decimal point.
 */
#include "files/NumberText.h"

#include <stdlib.h>

#include <charconv>
#include <cmath>
#include <limits>

#include "files/ClassicLocale.h"

namespace {

// Where the number begins for std::from_chars, which takes neither white space nor '+'.
std::string_view skipToNumber(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(" \t\n\v\f\r"), text.size()));
  // "+-5" keeps its '+', so that from_chars refuses it and does not read -5.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  return text;
}

std::optional<std::uint32_t> leadingUnsigned(std::string_view text) {
  const std::optional<std::int64_t> value = leadingInteger(text);
  // Checked in 64 bits, so that "-1" and "4294967296" are refused and not wrapped.
  if (!value || *value < 0 || *value > std::numeric_limits<std::uint32_t>::max()) return std::nullopt;
  return static_cast<std::uint32_t>(*value);
}

std::string general(double value, int digits) {
  char text[32];
  return {text, std::to_chars(text, text + sizeof text, value, std::chars_format::general, digits).ptr};
}

}  // namespace

std::optional<double> leadingDouble(std::string_view text) {
  text = skipToNumber(text);
  double value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error == std::errc::result_out_of_range) {  // too large or too small: only the C function tells which
    // from_chars has left `value` alone. "1e999" becomes infinity here and is dropped below;
    // "1e-999" becomes 0.
    const ClassicLocale pointNotComma;
    value = strtod(std::string(text.data(), end).c_str(), nullptr);
  } else if (error != std::errc{}) {
    return std::nullopt;
  }
  return std::isfinite(value) ? std::optional(value) : std::nullopt;
}

std::optional<std::int64_t> leadingInteger(std::string_view text) {
  text = skipToNumber(text);
  std::int64_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  return error == std::errc{} ? std::optional(value) : std::nullopt;
}

std::optional<double> parseCsvNumber(std::string_view text) {
  const std::size_t comma = text.find(',');
  if (comma == text.npos) return leadingDouble(text);
  std::string pointed(text);
  // "1,5,2" becomes "1.5,2" and gives 1.5: a later comma ends the number.
  pointed[comma] = '.';
  return leadingDouble(pointed);
}

double doubleFromText(std::string_view text) { return parseCsvNumber(text).value_or(0); }

std::uint32_t unsignedLongFromText(std::string_view text) { return leadingUnsigned(text).value_or(0); }

bool isUnsignedLongText(std::string_view text) { return leadingUnsigned(text).has_value(); }

std::string toString(double value) { return general(value, 6); }

std::string toStringFullPrecision(double value) { return general(value, 15); }

std::string shownNumber(double value) {
  const double size = std::abs(value);
  // From 999999.5 on, six digits would round to "1e+06". Zero leaves here too, before the
  // logarithm.
  if (size < 999'999.5 || size > 1e15) return toString(value);
  // 12345678 has its seventh digit at 10^(7 - 6) = 10 and is shown as "12345680".
  const double lastDigit = std::pow(10, std::floor(std::log10(size)) - 6);  // of the seven in single precision
  return toStringFullPrecision(std::round(value / lastDigit) * lastDigit);
}
