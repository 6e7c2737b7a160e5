/*
 * Moves numbers between the unit that a user sees and the base unit, in which the value and its
 * limits are kept. An entry is checked in the shown unit first, and only then converted and
 * stored. Reading and display go the other way, through shownValue(). Only double is converted or
 * compared with a tolerance; the other types pass unchanged.
 */
#include "data/NumericValue.h"

#include <algorithm>
#include <cmath>

#include "data/Units.h"
#include "files/NumberText.h"

namespace zyndata {
namespace {

// Preferred to the template for double, so that real numbers get the tolerance while the other
// types compare exactly.
bool equal(double a, double b) { return equalNumbers(a, b); }
template <class T>
bool equal(T a, T b) {
  return a == b;
}

template <class T>
void setLimit(ValueLimits<T>& limits, const Limit& limit) {
  if (limit.kind == LimitKind::none) return;
  if (limit.upper) {
    limits.setMaximum(static_cast<T>(limit.value), limit.kind, limit.text);
  } else {
    limits.setMinimum(static_cast<T>(limit.value), limit.kind, limit.text);
  }
}

}  // namespace

bool equalNumbers(double a, double b) {
  // The first test settles two zeros, where the quotient would be 0/0, and equal infinities. The
  // tolerance is relative, about 1.2e-7: 1000 and 1000.0001 are equal, but nothing except zero
  // equals zero.
  return a == b || std::abs(a - b) / std::max(std::abs(a), std::abs(b)) <= 0x1p-23;
}

template <class T>
bool ValueLimits<T>::accepts(T shown) const {
  if constexpr (real) {
    if (std::isnan(shown)) return false;
  }
  const auto inShownUnit = [this](T limit) {
    if constexpr (real) {
      if (unit) unit->fromSI(limit);
    }
    return limit;
  };
  const auto allows = [&](LimitKind kind, T limit, bool inside) {
    // Within the tolerance of a limit its kind alone decides, so that rounding in the conversion
    // does not shut out an inclusive limit: atMost(1) takes 1.00000005, while below(1) refuses
    // 0.99999995.
    return equal(shown, limit) ? kind == LimitKind::inclusive : inside;
  };
  if (lowerKind != LimitKind::none) {
    const T limit = inShownUnit(lower);
    if (!allows(lowerKind, limit, shown > limit)) return false;
  }
  if (upperKind != LimitKind::none) {
    const T limit = inShownUnit(upper);
    if (!allows(upperKind, limit, shown < limit)) return false;
  }
  return true;
}

template <class T>
void ValueLimits<T>::widen(const ValueLimits& other) {
  const auto isWider = [](LimitKind kind, T limit, LimitKind otherKind, T otherLimit, bool isBeyond) {
    // No limit is the widest: where this side has none it stays open, and where the other has none
    // this one opens. At equal limits inclusive wins, so above(0) widened by atLeast(0) lets zero
    // in.
    if (kind == LimitKind::none || otherKind == LimitKind::none) return kind != LimitKind::none;
    return isBeyond || (limit == otherLimit && otherKind == LimitKind::inclusive);
  };
  if (isWider(lowerKind, lower, other.lowerKind, other.lower, other.lower < lower)) {
    setMinimum(other.lower, other.lowerKind, other.lowerText);
  }
  if (isWider(upperKind, upper, other.upperKind, other.upper, other.upper > upper)) {
    setMaximum(other.upper, other.upperKind, other.upperText);
  }
}

template <class T>
NumericValue<T>::NumericValue(unsigned id, std::string_view name, const UnitProxy* unit, Limit first, Limit second)
    : Value<T>(id, name), limits(unit) {
  setLimit(limits, first);
  setLimit(limits, second);
  // Taken from the first limit alone.
  this->isOfWhole = first.isOfWhole;
}

template <class T>
NumericValue<T>::NumericValue(DataSet& owner, unsigned id, std::string_view name, const UnitProxy* unit, Limit first,
                              Limit second)
    : Value<T>(owner, id, name), limits(unit) {
  setLimit(limits, first);
  setLimit(limits, second);
  this->isOfWhole = first.isOfWhole;
}

template <class T>
NumericValue<T>::NumericValue(DataSet& owner, unsigned id, std::string_view name, Limit first, Limit second)
    : NumericValue(owner, id, name, nullptr, first, second) {}

template <class T>
bool NumericValue<T>::setValue(T shown) {
  // Must come before the conversion, since accepts() expects the shown unit. With metres as base
  // and millimetres shown, atMost(1) is compared as 1000, and an entry of 1000 is stored as 1.
  if (!limits.accepts(shown)) return false;
  if constexpr (std::is_same_v<T, double>) {
    if (limits.unit) limits.unit->toSI(shown);
  }
  return Value<T>::setValue(shown);
}

template <class T>
T NumericValue<T>::shownValue() const {
  T shown = this->value;
  if constexpr (std::is_same_v<T, double>) {
    if (limits.unit) limits.unit->fromSI(shown);
  }
  return shown;
}

template <class T>
bool NumericValue<T>::getValue(T& shown) const {
  // A mixed, empty or invalid setting leaves `shown` as it was.
  if (!this->hasValue() || !this->valid) return false;
  shown = shownValue();
  return true;
}

template <class T>
bool NumericValue<T>::storedValueEquals(T other) const {
  return equal(this->value, other);
}

template <class T>
bool NumericValue<T>::displayedValueEquals(T shown) const {
  return equal(shownValue(), shown);
}

template <class T>
void NumericValue<T>::formatValue(T shown, std::string& text) const {
  if constexpr (std::is_same_v<T, double>) {
    text = toStringFullPrecision(shown);
  } else {
    Value<T>::formatValue(shown, text);
  }
}

template <class T>
std::unique_ptr<Property> NumericValue<T>::clone() const {
  return std::make_unique<NumericValue>(*this);
}

template <class T>
void NumericValue<T>::getValueString(std::string& text, unsigned*) const {
  this->formatValue(shownValue(), text);
}

template <class T>
void NumericValue<T>::collectRelatedProperties(std::vector<Property*>& related) const {
  if (limits.unit) related.push_back(&limits.unit->getUnit());
}

template <class T>
void NumericValue<T>::allowAlso(const Property& other) {
  if (const auto* const theirs = sameKind(*this, other)) limits.widen(theirs->limits);
}

// The member templates are defined in this file, so a further number type needs its instantiation
// here to link.
template struct ValueLimits<bool>;
template struct ValueLimits<int>;
template struct ValueLimits<unsigned>;
template struct ValueLimits<double>;
template class NumericValue<bool>;
template class NumericValue<int>;
template class NumericValue<unsigned>;
template class NumericValue<double>;

}  // namespace zyndata
