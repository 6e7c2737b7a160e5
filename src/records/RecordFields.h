// Takes the plain records apart into their fields, by the names that these have in the code. So whoever stores, shows
// or compares records lists no field a second time, and a new field is there by itself:
//
//   const RecordLayout& layout = RecordLayout::of<FixedFlowRecord>();
//   for (const RecordLayout::Field& field : layout.fields) {
//     if (!layout.isInitial(field, record)) std::cout << field.name << '\n';
//   }
//
// A record with arrays of characters says how many fields it has, since these look like several: `static constexpr
// std::size_t fieldCount`. One that extends another says which (`Base`), and lists its own fields as its `parts`.
// Boost.PFR takes records apart in the same way, and knows the names of their fields from release 1.84 on.
#pragma once

#include <algorithm>
#include <array>
#include <boost/mp11/algorithm.hpp>
#include <boost/preprocessor/repetition/enum_params.hpp>
#include <boost/preprocessor/repetition/repeat_from_to.hpp>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "base/EntityRecord.h"

struct RecordLayout {
  // What a field is, once structs and arrays are taken apart, too.
  using Value =
      std::variant<uint32_t, int32_t, uint64_t, float, double, uint8_t, bool, zynserial, EntityRecord, std::string>;
  struct Field {
    std::string name;          // of a field in a field "treatment.power", of one in an array "walls.0.wallThickness"
    std::size_t type;          // its place among those of `Value`
    std::size_t offset, size;  // in bytes

    // Says whose record it is, and belongs to no values.
    bool isIdentity() const { return type == typeOf<EntityRecord> && name.ends_with("identity"); }
  };
  template <class T>
  static constexpr std::size_t typeOf = boost::mp11::mp_find<Value, T>::value;

  template <class Record>
  static const RecordLayout& of();  // made once; plain values and arrays are records with a field "value"

  Value get(const Field& field, const void* record) const;
  void set(const Field& field, void* record, const Value& value) const;  // of the field's type; texts are cut
  // To the last bit; but what stands behind the end of a text does not count.
  bool isSame(const Field& field, const void* record, const void* other) const;
  // Whether a field is as the initialisers of the record leave it.
  bool isInitial(const Field& field, const void* record) const { return isSame(field, record, initial.data()); }
  bool isInitial(const void* record) const {
    return std::ranges::all_of(fields, [&](const Field& field) { return isInitial(field, record); });
  }

  std::vector<Field> fields;
  std::vector<std::byte> initial;  // a record as its initialisers leave it
};

namespace recordfields {

constexpr std::size_t most = 64;

struct Anything {
  template <class T>
  operator T() const;
};

template <class Record, std::size_t... i>
constexpr bool takes(std::index_sequence<i...>) {
  return requires { Record{(static_cast<void>(i), Anything())...}; };
}

// Records of `few` fields or more, but of fewer than `many`, are halved until one count is left.
template <class Record, std::size_t few = 1, std::size_t many = most + 1>
constexpr std::size_t countFields() {
  if constexpr (requires { Record::fieldCount; }) {
    return Record::fieldCount;
  } else if constexpr (many - few == 1) {
    return few;
  } else if constexpr (takes<Record>(std::make_index_sequence<(few + many) / 2>())) {
    return countFields<Record, (few + many) / 2, many>();
  } else {
    return countFields<Record, few, (few + many) / 2>();
  }
}

template <class Record>
struct Sample {
  Record record;
};
template <class Record>
extern const Sample<Record> sample;  // is nowhere: only the addresses in it have names

template <class Pointer>
struct Place {  // clang takes the address of a field within such a class alone
  constexpr Place(Pointer field) : field(field) {}
  Pointer field;
};

// From "... {(& sample<Record>.Sample<Record>::record.Record::density)}; ..." of g++, "... {&sample.record.density}]"
// of clang.
template <Place field>
constexpr std::string_view nameOf() {
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(0, text.find('}'));
  text = text.substr(text.find_last_of(".:") + 1);
  return text.substr(0, text.find(')'));
}

template <class Record>
consteval auto namesOfFields() {
  constexpr std::size_t count = countFields<Record>();
#define NAME_FIELD(z, n, unused) nameOf<Place(&field##n)>(),
#define NAME_FIELDS(z, n, unused)                                             \
  if constexpr (count == n) {                                                 \
    auto& [BOOST_PP_ENUM_PARAMS(n, field)] = sample<Record>.record;           \
    return std::array<std::string_view, n>{BOOST_PP_REPEAT(n, NAME_FIELD, )}; \
  }
  BOOST_PP_REPEAT_FROM_TO(1, 65, NAME_FIELDS, )
#undef NAME_FIELDS
#undef NAME_FIELD
}

template <class Record, class Visit>
void forEachField(Record& record, Visit visit) {
  if constexpr (requires { typename Record::Base; }) {
    forEachField(static_cast<typename Record::Base&>(record), visit);
    [&]<std::size_t... i>(std::index_sequence<i...>) {
      (visit(nameOf<Place(std::get<i>(Record::parts))>(), record.*std::get<i>(Record::parts)), ...);
    }
    (std::make_index_sequence<std::tuple_size_v<decltype(Record::parts)>>());
  } else {
    static constexpr auto names = namesOfFields<Record>();
#define VISIT_FIELD(z, n, unused) visit(names[n], field##n);
#define VISIT_FIELDS(z, n, unused)                   \
  if constexpr (names.size() == n) {                 \
    auto& [BOOST_PP_ENUM_PARAMS(n, field)] = record; \
    BOOST_PP_REPEAT(n, VISIT_FIELD, )                \
  }
    BOOST_PP_REPEAT_FROM_TO(1, 65, VISIT_FIELDS, )
#undef VISIT_FIELDS
#undef VISIT_FIELD
  }
}

template <class T>
constexpr bool isPlain = std::is_arithmetic_v<T> || std::is_same_v<T, zynserial> || std::is_same_v<T, EntityRecord>;

template <class T>
void addFields(RecordLayout& layout, const std::string& name, const std::byte* start, T& field) {
  const auto add = [&](std::size_t type) {
    const auto offset = static_cast<std::size_t>(reinterpret_cast<const std::byte*>(&field) - start);
    layout.fields.push_back({name, type, offset, sizeof field});
  };
  if constexpr (isPlain<T>) {
    add(RecordLayout::typeOf<T>);
  } else if constexpr (std::is_same_v<std::remove_extent_t<T>, char>) {
    add(RecordLayout::typeOf<std::string>);
  } else if constexpr (requires { std::begin(field); }) {
    std::size_t i = 0;
    for (auto& element : field) addFields(layout, name + '.' + std::to_string(i++), start, element);
  } else {
    forEachField(field, [&](std::string_view inner, auto& part) {
      addFields(layout, (name.empty() ? "" : name + '.').append(inner), start, part);
    });
  }
}

}  // namespace recordfields

template <class Record>
const RecordLayout& RecordLayout::of() {
  static_assert(std::is_trivially_copyable_v<Record>);
  static const RecordLayout layout = [] {
    RecordLayout made;
    Record record{};
    const auto* const start = reinterpret_cast<const std::byte*>(&record);
    constexpr bool isStruct = !recordfields::isPlain<Record> && !requires { std::begin(record); };
    recordfields::addFields(made, isStruct ? "" : "value", start, record);
    made.initial.assign(start, start + sizeof record);
    return made;
  }();
  return layout;
}
