// A setting that holds one value. The model loads it with `initValue`, reads a change with `getModifiedValue` and
// leaves its previous value with `setStoredValue`; users and commands change it with `setValue` or by text.
#pragma once

#include <string>
#include <string_view>

#include "data/Property.h"

namespace zyndata {

template <class T>
inline constexpr ValueType valueTypeOf = ValueType::enumeration;
template <>
inline constexpr ValueType valueTypeOf<bool> = ValueType::yesNo;
template <>
inline constexpr ValueType valueTypeOf<int> = ValueType::integer;
template <>
inline constexpr ValueType valueTypeOf<double> = ValueType::number;
template <>
inline constexpr ValueType valueTypeOf<std::string> = ValueType::note;

template <class T>  // bool, int, unsigned, double, std::string
class Value : public Property {
 public:
  Value(unsigned id, std::string_view name, ValueType = valueTypeOf<T>);
  Value(DataSet& owner, unsigned id, std::string_view name, ValueType = valueTypeOf<T>);

  // The first load wins: false when a value is loaded already, or the selection is mixed.
  virtual bool initValue(T);
  // A change by a user or a command; what is refused changes nothing and answers false.
  virtual bool setValue(T);
  // Counts as a change, but is neither tested nor converted.
  virtual void setStoredValue(T);

  // Without a value to hand out these answer false and leave the caller's variable alone.
  virtual bool getValue(T&) const;
  virtual bool getModifiedValue(T&) const;
  bool getVisibleValue(T&) const;

  virtual bool storedValueEquals(T) const;
  virtual bool displayedValueEquals(T) const;
  virtual void formatValue(T, std::string& text) const;
  virtual bool parseValue(T&, std::string_view text) const;

  std::unique_ptr<Property> clone() const override;
  bool copyValue(const Property&) override;
  bool valueEquals(const Property&) const override;
  bool isLessThan(const Property&) const override;
  void getValueString(std::string& text, unsigned* occurrence = nullptr) const override;
  bool setValueFromString(std::string_view text, unsigned occurrence = 0) override;
  void getStoredValueString(std::string& text, unsigned* occurrence = nullptr) const override;
  bool setStoredValueFromString(std::string_view text, unsigned occurrence = 0) override;
  void dump() const override;

  T value{};  // as the model holds it
};

extern template class Value<bool>;
extern template class Value<int>;
extern template class Value<unsigned>;
extern template class Value<double>;
extern template class Value<std::string>;

using Switch = Value<bool>;

// With a decimal point, whatever the process's locale. Skips leading blanks and ignores what follows the number.
template <class T>  // int, unsigned, double
bool parseNumber(T& number, std::string_view text);

}  // namespace zyndata
