// What settings hold, to compare it: the values of the model in base units, to the last bit, and whether or not a user
// sees them. An attribute or a node that a setting refers to is its serial, a group its number.
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "data/Property.h"

struct SettingValue {
  using Text = std::optional<std::string>;  // none: it holds no value
  using Points = std::vector<std::pair<double, double>>;
  enum class Kind { single, curve, table };

  zyndata::PropertyKey key;
  Kind kind = Kind::single;
  Text text{};                   // of a single value
  std::vector<Points> curves{};  // that users edit and see, such as that of falling temperatures with hysteresis
  std::vector<std::vector<Text>> rows{};
};

std::string shownValueOf(const zyndata::Property& setting);  // as its user reads it, with the unit
SettingValue valueOf(const zyndata::Property& setting);

bool isSameSetting(const zyndata::Property& a, const zyndata::Property& b);  // of two data sets
// The same setting among those of another data set; null where that has none. It nearly always stands at `place`, but a
// data set makes some of its settings only when they are needed.
zyndata::Property* findCounterpart(const zyndata::Property& setting, const std::vector<zyndata::Property*>& others,
                                   std::size_t place);
