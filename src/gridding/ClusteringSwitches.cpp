/*
 * Reads settings from the environment, each function changing a value that the caller has already
 * set to its default. Unusable text never raises an error: it leaves the value alone or, where it
 * holds no number, counts as 0.
 */
#include "gridding/ClusteringSwitches.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <string>

#include "base/EnvironmentSetup.h"
#include "files/NumberText.h"

namespace {

// A text without a number counts as 0, one that names an infinite number or none as nothing.
std::optional<double> finiteNumber(const std::string& text) {
  if (const auto number = leadingDouble(text)) return number;
  // Decides where leadingDouble finds nothing: "abc" is read by strtod as 0, while "inf" isn't
  // finite and leaves the setting alone.
  return std::isfinite(std::strtod(text.c_str(), nullptr)) ? std::optional(0.0) : std::nullopt;
}

}  // namespace

void readFlag(const char* variable, bool& flag) {
  if (readEnvironment(variable) == (flag ? "false" : "true")) flag = !flag;
}

void readNumber(const char* variable, double& number) {
  if (const auto text = readEnvironment(variable)) number = finiteNumber(*text).value_or(number);
}

void readNumbers(const char* variable, std::array<double, 16>& numbers) {
  const auto text = readEnvironment(variable);
  std::size_t start = 0;
  for (double& number : numbers) {
    if (!text || start > text->size()) return;
    const std::size_t end = std::min(text->find(',', start), text->size());
    // An unusable entry keeps its own default and the next still goes to its place: "0.5,nan,0.7"
    // sets the first and third number only.
    number = finiteNumber(text->substr(start, end - start)).value_or(number);
    start = end + 1;
  }
}

void readInteger(const char* variable, int& integer, int least, int most, Outside outside) {
  const auto text = readEnvironment(variable);
  if (!text) return;
  const std::int64_t asked = leadingInteger(*text).value_or(0);
  // Clamped in 64 bits, so a huge number isn't cut short before the comparison. In a range of 0 to
  // 16, "20" gives 16, or no change with refuse.
  const auto nearest = static_cast<int>(std::clamp<std::int64_t>(asked, least, most));
  if (nearest == asked || outside == Outside::clamp) integer = nearest;
}
