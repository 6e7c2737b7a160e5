// Numbers to text and back. Everything that reads a number out of a file, or writes one, does it here: the process's
// locale has no influence.
#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The number a text begins with, after white space and a '+'. What follows it is ignored. Nothing when there is none,
// for "nan" and "inf", and when it is too large; a double too small to hold is 0.
std::optional<double> leadingDouble(std::string_view text);
std::optional<std::int64_t> leadingInteger(std::string_view text);

// As `leadingDouble`, but the first ',' is read as the decimal point.
std::optional<double> parseCsvNumber(std::string_view text);
double doubleFromText(std::string_view text);  // the same; 0 when there is no number

// Whole numbers of 32 bits without sign; 0 when there is none.
std::uint32_t unsignedLongFromText(std::string_view text);
bool isUnsignedLongText(std::string_view text);

std::string toString(double value);               // 6 significant digits: "0.1", "1.23457e+06"
std::string toStringFullPrecision(double value);  // 15 significant digits
std::string shownNumber(double value);            // for users: as `toString`, but "1234568" has no exponent
template <std::integral T>
std::string toString(T value) {
  return std::to_string(value);
}
