/*
 * Holds one typed value together with its state, and turns it into text and back. Text is parsed
 * into a local copy first, and the value is replaced only when that succeeds, so refused input
 * leaves the setting as it was. Derived classes adjust the behaviour through the virtual steps for
 * parsing, formatting, comparing and setting, which the other methods call.
 */
#include "data/Value.h"

#include <charconv>
#include <iostream>
#include <locale>
#include <sstream>

#include "data/ColourValue.h"
#include "data/DataSet.h"
#include "files/NumberText.h"

namespace zyndata {

template <class T>
bool parseNumber(T& number, std::string_view text) {
  if constexpr (std::is_unsigned_v<T>) {  // which the stream would count down from the largest number
    // Only a minus before the first digit counts: "-5" is refused, while "5-3" goes on and reads
    // as 5. Without any digit the whole text is searched.
    if (text.substr(0, text.find_first_of("0123456789")).find('-') != text.npos) return false;
  }
  T read;
  if constexpr (std::is_arithmetic_v<T>) {  // nearly all texts are a plain number, which needs no stream
    const char* const last = text.data() + text.size();
    // Keeps words such as "inf" and exponents out of the short way. What it does not read to the
    // end goes to the stream: "2.5" for an int stops at the point here, and the stream then gives
    // 2.
    const bool isPlain = text.find_first_not_of("0123456789.-") == text.npos;
    if (const auto [end, error] = std::from_chars(text.data(), last, read);
        isPlain && end == last && error == std::errc())
      return number = read, true;
  }
  std::istringstream in{std::string(text)};
  // A new stream takes the global locale, and one with a decimal comma would read "2.5" as 2.
  in.imbue(std::locale::classic());
  if (!(in >> read)) return false;
  number = read;
  return true;
}
// The body is visible only in this file, so each type that others parse needs a line here.
template bool parseNumber(int&, std::string_view);
template bool parseNumber(unsigned&, std::string_view);
template bool parseNumber(double&, std::string_view);

template <class T>
Value<T>::Value(unsigned id, std::string_view name, ValueType type) : Property(id, name, type) {}

template <class T>
Value<T>::Value(DataSet& owner, unsigned id, std::string_view name, ValueType type) : Property(id, name, type) {
  // During this call the object is still a plain `Value<T>`: virtual calls do not reach a derived
  // class yet.
  owner.addProperty(*this);
}

template <class T>
bool Value<T>::initValue(T loaded) {
  // Other states accept the load, a changed value included, which then counts as loaded.
  if (state == ValueState::loaded || state == ValueState::mixed) return false;
  value = std::move(loaded);
  state = ValueState::loaded;
  return true;
}

template <class T>
bool Value<T>::setValue(T changed) {
  value = std::move(changed);
  // Named with its class, so an override of `markModified` is passed over here, whereas
  // `setStoredValue` does call it.
  Property::markModified();
  return true;
}

template <class T>
void Value<T>::setStoredValue(T stored) {
  value = std::move(stored);
  markModified();
}

template <class T>
bool Value<T>::getValue(T& out) const {
  if (!hasValue() || !valid) return false;
  out = value;
  return true;
}

template <class T>
bool Value<T>::getModifiedValue(T& out) const {
  // Unlike `getValue`, this does not ask for `valid`.
  if (!isModified()) return false;
  out = value;
  return true;
}

template <class T>
bool Value<T>::getVisibleValue(T& out) const {
  if (!hasValue() || !valid || visibility == Visibility::hidden) return false;
  out = value;
  return true;
}

template <class T>
bool Value<T>::storedValueEquals(T other) const {
  // Exact, also for doubles. `valueEquals` and `isLessThan` both build on it, so an override
  // changes them too.
  return value == other;
}

template <class T>
bool Value<T>::displayedValueEquals(T other) const {
  return storedValueEquals(std::move(other));
}

template <class T>
void Value<T>::formatValue(T shown, std::string& text) const {
  if constexpr (std::is_same_v<T, std::string>) {
    text = std::move(shown);
  } else if constexpr (std::is_same_v<T, bool>) {
    text = shown ? "true" : "false";
  } else if constexpr (std::is_same_v<T, double>) {
    text = toString(shown);
  } else if constexpr (std::is_same_v<T, Colour>) {
    text = toString(shown.getRed()) + ' ' + toString(shown.getGreen()) + ' ' + toString(shown.getBlue());
  } else {
    text = std::to_string(shown);
  }
}

template <class T>
bool Value<T>::parseValue(T& out, std::string_view text) const {
  if constexpr (std::is_same_v<T, std::string>) {
    out = text;
    return true;
  } else if constexpr (std::is_same_v<T, bool>) {
    // Exactly these two words: "True", "1" or a leading blank are refused.
    if (text != "true" && text != "false") return false;
    out = text == "true";
    return true;
  } else if constexpr (std::is_same_v<T, Colour>) {
    Colour read;
    return parseNumber(read, text) && out.setRGB(read.getRed(), read.getGreen(), read.getBlue());
  } else {
    return parseNumber(out, text);
  }
}

template <class T>
std::unique_ptr<Property> Value<T>::clone() const {
  // Copies only the `Value<T>` part, so a derived class has to override this to keep its own type.
  return std::make_unique<Value>(*this);
}

template <class T>
bool Value<T>::copyValue(const Property& from) {
  const auto* same = sameKind(*this, from);
  if (!same) return false;
  // Set directly, without `setValue`, so the state comes from the source instead of becoming a
  // change.
  value = same->value;
  state = same->state;
  return true;
}

template <class T>
bool Value<T>::valueEquals(const Property& other) const {
  const auto* same = sameKind(*this, other);
  return same && storedValueEquals(same->value);
}

template <class T>
bool Value<T>::isLessThan(const Property& other) const {
  const auto* same = sameKind(*this, other);
  // Equality is asked first, so that two values which an override takes as equal are not less than
  // each other in either direction.
  return same && !storedValueEquals(same->value) && value < same->value;
}

template <class T>
void Value<T>::getValueString(std::string& text, unsigned*) const {
  formatValue(value, text);
}

template <class T>
bool Value<T>::setValueFromString(std::string_view text, unsigned) {
  T entered = value;
  // `setValue` is virtual and may still refuse a text that parsed well.
  return parseValue(entered, text) && setValue(std::move(entered));
}

template <class T>
void Value<T>::getStoredValueString(std::string& text, unsigned*) const {
  formatValue(value, text);
}

template <class T>
bool Value<T>::setStoredValueFromString(std::string_view text, unsigned) {
  T stored = value;
  if (!parseValue(stored, text)) return false;
  // Leaves the state alone, so unlike `setStoredValue` this does not count as a change.
  value = std::move(stored);
  return true;
}

template <class T>
void Value<T>::dump() const {
  Property::dump();
  std::cerr << " Value<" << value << "> Current State <" << static_cast<unsigned>(state) << ">" << std::endl;
}

// A further type needs a line here, and must support ==, < and output to a stream.
template class Value<bool>;
template class Value<int>;
template class Value<unsigned>;
template class Value<double>;
template class Value<std::string>;
template class Value<Colour>;

}  // namespace zyndata
