// What stands behind data/Exchange.h: the forms of a field in an object's list, which are a plain member, `Checked` and
// `Access`; what a row does for each kind of setting; and the walk over the rows.
#pragma once

#include <any>
#include <cmath>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <limits>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "data/CodedEnum.h"
#include "data/DataSet.h"
#include "data/Value.h"

namespace zyndata {

// A field whose new values have to pass a rule. Undo data is not asked again: of two settings that exclude each other,
// one has to go back first.
template <class V, class Rule>
struct Checked {
  V& field;
  Rule rule;  // of the new value; false: refused
};
template <class V, class Rule>
Checked(V&, Rule) -> Checked<V, Rule>;

// A value that the object hands out and takes through operations of its own. `set` answers false when it refuses and
// has changed nothing; one that takes everything answers nothing. Without `set` the value is only shown, and the
// setting read-only. An attribute of the whole object names its type, a group 0: the record tells by that how far a
// change reaches.
struct ShownOnly {};
template <class Get, class Set = ShownOnly>
struct Access {
  Get get;
  Set set{};
  std::optional<std::uint32_t> attached{};
};
template <class Get>
Access(Get) -> Access<Get>;
template <class Get, class Set>
Access(Get, Set) -> Access<Get, Set>;
template <class Get, class Set>
Access(Get, Set, std::uint32_t) -> Access<Get, Set>;

template <class Field>
inline constexpr bool isShownOnly = false;
template <class Get>
inline constexpr bool isShownOnly<Access<Get, ShownOnly>> = true;

// What a row does, for each kind of setting. A kind that holds more than one value overloads the three beside its
// class.
template <class T, class V>
void load(Value<T>& setting, const V& field) {
  setting.initValue(static_cast<T>(field));
}
template <class T, class V>
void keep(Value<T>& setting, const V& field) {  // as the previous value
  setting.setStoredValue(static_cast<T>(field));
}
template <class T, class V>
bool take(const Value<T>& setting, V& field) {  // whether it was changed
  T changed;
  if (!setting.getModifiedValue(changed)) return false;
  if constexpr (std::is_same_v<T, double> && std::is_same_v<V, float>) {
    using Limits = std::numeric_limits<float>;
    if (std::isfinite(changed) && std::abs(changed) > Limits::max()) return false;
    // What is not 0 does not become it: many fields are divided by.
    if (changed != 0 && static_cast<V>(changed) == 0) changed = std::copysign(Limits::min(), changed);
  }
  field = static_cast<V>(std::move(changed));
  return true;
}

template <class E, class V>
void load(CodedEnum<E>& setting, const V& code) {  // by what the class itself offers, here and below
  static_cast<E&>(setting).initFromModelValue(static_cast<int>(code));
}
template <class E, class V>
void keep(CodedEnum<E>& setting, const V& code) {
  static_cast<E&>(setting).setStoredFromModelValue(static_cast<int>(code));
}
template <class E, class V>
bool take(const CodedEnum<E>& setting, V& code) {
  int changed = static_cast<int>(code);
  if (!static_cast<const E&>(setting).getModifiedModelValue(changed)) return false;
  code = static_cast<V>(changed);
  return true;
}

// One walk over an object's list of fields. Made by `fill` and `apply`.
class Exchange {
 public:
  template <class Setting, class Field, class... Flag>
  void operator()(Setting& setting, Field&& field, Flag... flags) {
    if (!isOn(setting)) return;
    if (step_ == Step::load) {
      load(setting, read(field));
      if constexpr (isShownOnly<std::remove_cvref_t<Field>>) setting.showOnly();
    } else if constexpr (!isShownOnly<std::remove_cvref_t<Field>>) {
      const auto present = read(field);
      if (step_ == Step::note) {
        noted_.emplace_back(present);
      } else if (step_ == Step::keep) {
        const auto& before = std::any_cast<const std::remove_cv_t<decltype(present)>&>(noted_.at(row_++));
        if (!wasTaken(keyOf(setting)) && before == present) return;
        if constexpr (requires { keep(setting, before, present); }) {  // what differs is enough to go back
          keep(setting, before, present);
        } else {
          keep(setting, before);
        }
      } else if (Row& row = nextRow(keyOf(setting)); takeInto(setting, field, present)) {
        row.taken = true;
        std::optional<std::uint32_t> attached;
        if constexpr (requires { field.attached; }) attached = field.attached;
        mark_({static_cast<std::uint64_t>(flags)...}, isUnit(setting), attached);
      }
    }
  }

 private:
  template <class Object>
  friend void fill(Object&, DataSet&);
  template <class Object, class Record>
  friend bool apply(Object&, DataSet&, DataSet&, Record&);

  enum class Step { load, note, take, takeAgain, keep };
  struct Key {
    unsigned id = 0;
    std::string_view name;
    bool operator==(const Key&) const = default;
  };
  struct Row {
    Key key;
    bool taken = false;
  };

  explicit Exchange(Step step) : step_(step) {}
  void start(Step step) { step_ = step, row_ = 0; }

  // What is switched off is neither read nor written.
  static bool isOn(const Property& setting) { return setting.valid; }
  template <class Other>
  requires(!std::derived_from<Other, Property>) static bool isOn(const Other&) { return true; }
  static bool isUnit(const Property& setting) { return setting.valueType == ValueType::unit; }
  template <class Other>
  requires(!std::derived_from<Other, Property>) static bool isUnit(const Other&) { return false; }
  static Key keyOf(const Property& setting) { return {setting.propertyId, setting.key.name}; }
  template <class Other>
  requires(!std::derived_from<Other, Property>) static Key keyOf(const Other&) { return {}; }

  template <class V>
  static V read(const V& field) {
    return field;
  }
  template <class V, class Rule>
  static V read(const Checked<V, Rule>& field) {
    return field.field;
  }
  template <class Get, class Set>
  static auto read(const Access<Get, Set>& field) {
    return field.get();
  }

  template <class V>
  bool write(V& field, const V& next) const {
    field = next;
    return true;
  }
  template <class V, class Rule>
  bool write(const Checked<V, Rule>& field, const V& next) const {
    if (!holdsPrevious_ && !field.rule(next)) return false;
    field.field = next;
    return true;
  }
  template <class Get, class Set, class V>
  bool write(const Access<Get, Set>& field, const V& next) const {
    if constexpr (std::is_void_v<decltype(field.set(next))>) {
      field.set(next);
      return true;
    } else {
      return field.set(next);
    }
  }

  template <class Setting, class Field, class V>
  bool takeInto(const Setting& setting, Field& field, const V& present) const {
    if constexpr (requires { holdsEdits(setting); }) {  // which count once, such as a row less
      if (step_ == Step::takeAgain && holdsEdits(setting)) return false;
    }
    V next = present;
    if (!take(setting, next)) return false;
    return !(step_ == Step::takeAgain && next == present) && write(field, next);
  }

  Row& nextRow(const Key&);   // of the new data set, in the order of the list
  bool wasTaken(const Key&);  // asked in the same order, for the rows of the old one
  bool anyTaken() const;

  Step step_;
  bool holdsPrevious_ = false;
  std::function<void(std::initializer_list<std::uint64_t>, bool isUnit, std::optional<std::uint32_t> attached)> mark_;
  std::vector<std::any> noted_;  // what every field held before
  std::vector<Row> rows_;
  std::size_t row_ = 0, compared_ = 0;
};

}  // namespace zyndata
