// A number with limits and a unit. The model works in the base unit and without limits; `setValue`, `getValue` and the
// texts that a user sees are in the unit chosen at present, and `setValue` refuses what the limits exclude.
#pragma once

#include <limits>
#include <string_view>
#include <type_traits>

#include "data/Value.h"

namespace zyndata {

class UnitProxy;

enum class LimitKind : unsigned { none, strict, inclusive };  // strict: the limit itself is excluded

// Equal to about seven digits, as every comparison of numbers in settings has it.
bool equalNumbers(double, double);

template <class T>
struct ValueLimits {  // in the base unit
  ValueLimits(const UnitProxy* unit = nullptr) : unit(unit) {}

  void setMinimum(T limit, LimitKind kind, Reason text = {}) { lower = limit, lowerKind = kind, lowerText = text; }
  void setMaximum(T limit, LimitKind kind, Reason text = {}) { upper = limit, upperKind = kind, upperText = text; }
  // Whether a user may enter this, given in the shown unit. "Not a number" is never accepted.
  bool accepts(T shown) const;
  void widen(const ValueLimits& other);

  // A real number starts out with the range of single precision, any other without limits.
  static constexpr bool real = std::is_floating_point_v<T>;
  LimitKind lowerKind = real ? LimitKind::strict : LimitKind::none, upperKind = lowerKind;
  T lower = real ? static_cast<T>(std::numeric_limits<float>::lowest()) : T{};
  T upper = real ? static_cast<T>(std::numeric_limits<float>::max()) : T{};
  const UnitProxy* unit;
  Reason upperText{real ? "maximumNumericLimit" : "", ""}, lowerText{real ? "minimumNumericLimit" : "", ""};
};

// A limit as a data set states it beside its number:
//   Number width{*this, 150, "width", lengthUnit, above(0), atMost(1)};
struct Limit {
  LimitKind kind{};
  bool upper = false;
  double value = 0;
  Reason text{};
  bool isOfWhole = false;
};
inline Limit above(double value, Reason text = {}) { return {LimitKind::strict, false, value, text}; }
inline Limit atLeast(double value, Reason text = {}) { return {LimitKind::inclusive, false, value, text}; }
inline Limit below(double value, Reason text = {}) { return {LimitKind::strict, true, value, text}; }
inline Limit atMost(double value, Reason text = {}) { return {LimitKind::inclusive, true, value, text}; }
// The same of a number that tells how large the whole object is, or how much air it moves.
inline Limit ofWhole(Limit limit = {}) { return limit.isOfWhole = true, limit; }

template <class T>  // double, int, unsigned, bool; only double is converted
class NumericValue : public Value<T> {
 public:
  // A unit enumeration stands for its own proxy. The unit belongs to the data set and outlives the number.
  NumericValue(unsigned id, std::string_view name, const UnitProxy* unit = nullptr, Limit = {}, Limit = {});
  NumericValue(DataSet& owner, unsigned id, std::string_view name, const UnitProxy* unit = nullptr, Limit = {},
               Limit = {});
  NumericValue(DataSet& owner, unsigned id, std::string_view name, Limit, Limit = {});

  bool setValue(T shown) override;
  bool getValue(T& shown) const override;
  bool storedValueEquals(T) const override;
  bool displayedValueEquals(T shown) const override;
  void formatValue(T, std::string& text) const override;

  std::unique_ptr<Property> clone() const override;
  void getValueString(std::string& text, unsigned* occurrence = nullptr) const override;
  void collectRelatedProperties(std::vector<Property*>&) const override;
  void allowAlso(const Property& other) override;

  ValueLimits<T> limits;  // its unit is also the value's

 private:
  T shownValue() const;
};

extern template struct ValueLimits<bool>;
extern template struct ValueLimits<int>;
extern template struct ValueLimits<unsigned>;
extern template struct ValueLimits<double>;
extern template class NumericValue<bool>;
extern template class NumericValue<int>;
extern template class NumericValue<unsigned>;
extern template class NumericValue<double>;

using Number = NumericValue<double>;
using Count = NumericValue<int>;

}  // namespace zyndata
