/*
 * Moves single fields between a record's raw bytes and a typed value, going by the type index,
 * offset and size that the layout holds. Reading turns the index back into a C++ type, while
 * writing goes by the type that the value holds. Comparing starts with the bytes and reads values
 * only where these can mislead.
 */
#include "records/RecordFields.h"

#include <algorithm>
#include <cstring>

namespace {

using Value = RecordLayout::Value;

// Calls `visit` with an empty value of the type at that place.
template <class Visit, std::size_t... i>
void withType(std::size_t type, Visit visit, std::index_sequence<i...>) {
  (void)((type == i && (visit(std::variant_alternative_t<i, Value>()), true)) || ...);
}
template <class Visit>
void withType(std::size_t type, Visit visit) {
  withType(type, visit, std::make_index_sequence<std::variant_size_v<Value>>());
}

}  // namespace

Value RecordLayout::get(const Field& field, const void* record) const {
  const auto* const at = static_cast<const char*>(record) + field.offset;
  Value result;
  withType(field.type, [&](auto value) {
    if constexpr (std::is_same_v<decltype(value), std::string>) {
      // The last character is never looked at: a full field of 32 without a zero byte gives 31.
      value.assign(at, std::find(at, at + field.size - 1, '\0'));
    } else {
      std::memcpy(static_cast<void*>(&value), at, sizeof value);
    }
    result = std::move(value);
  });
  return result;
}

void RecordLayout::set(const Field& field, void* record, const Value& value) const {
  auto* const at = static_cast<char*>(record) + field.offset;
  std::visit(
      [&](const auto& own) {
        if constexpr (std::is_same_v<decltype(own), const std::string&>) {
          const std::size_t size = std::min(own.size(), field.size - 1);
          // The rest is zeroed, so no remains of a longer text stay behind.
          std::fill(std::copy_n(own.data(), size, at), at + field.size, '\0');
        } else {
          std::memcpy(at, &own, sizeof own);
        }
      },
      value);
}

bool RecordLayout::isSame(const Field& field, const void* record, const void* other) const {
  const auto at = [&](const void* one) { return static_cast<const std::byte*>(one) + field.offset; };
  if (std::memcmp(at(record), at(other), field.size) == 0) return true;
  const bool isText = field.type == typeOf<std::string> || field.type == typeOf<EntityRecord>;
  // Bytes behind the zero may differ in equal texts, so the values decide.
  return isText && get(field, record) == get(field, other);
}
