/*
 * Writes the starting values of a numbered record straight into the caller's words, driven by one
 * table instead of a struct for each kind. initHostRecord goes through the table twice: first to
 * find how many words the kind needs, then, once the record is known to be long enough, to have
 * write put each row of that kind in its place. Names, unit settings and the caller's own word
 * reach the rows through write.
 */
#include "records/NumberedRecords.h"

#include <algorithm>
#include <cstring>

#include "files/ProductMode.h"

namespace {

enum class ValueKind : uint8_t { word, real, wideReal, byte, unit, given, name };

// Words are counted from 1 behind name and serial, and from 0 in a record without them.
struct Field {
  // The range includes both ends. It counts towards the length that a record needs, but just a
  // word row is filled up to last; the other types write as many bytes as their value has, from
  // first on.
  uint8_t kind, first, last;
  ValueKind type = ValueKind::word;
  double value = 0;  // of a unit: the slot of its quantity
};

constexpr Field word(uint8_t kind, uint8_t at, double value) { return {kind, at, at, ValueKind::word, value}; }
constexpr Field zero(uint8_t kind, uint8_t first, uint8_t last) { return {kind, first, last}; }
constexpr Field zero(uint8_t kind, uint8_t at) { return {kind, at, at}; }
constexpr Field zeroByte(uint8_t kind, uint8_t at) { return {kind, at, at, ValueKind::byte}; }
constexpr Field real(uint8_t kind, uint8_t at, double value) { return {kind, at, at, ValueKind::real, value}; }
constexpr Field unit(uint8_t kind, uint8_t at, double slot) { return {kind, at, at, ValueKind::unit, slot}; }

// Rows of a kind are written from top to bottom and a later one wins, so a range of zeros has to
// stand before its exceptions: zero(25, 1, 15) clears fifteen words, then unit(25, 4, 2) sets the
// fourth again. Kind 10 has no row and gets its identity alone.
constexpr Field fields[] = {
    zero(1, 2),
    zero(1, 4, 13),
    zeroByte(1, 14),
    zero(1, 15, 19),
    zero(1, 28, 32),
    zero(1, 41),
    zero(2, 2),
    zero(3, 2),
    zero(4, 2),
    zero(5, 2),
    zero(6, 2),
    zero(7, 2, 3),
    zero(8, 2, 7),
    zeroByte(8, 8),
    zero(8, 18),
    zero(9, 2),
    word(9, 3, 1),
    zero(9, 4),
    zero(9, 6, 14),
    {.kind = 11, .first = 1, .last = 9, .type = ValueKind::name},
    unit(12, 1, 62),
    unit(12, 2, 28),
    {13, 2, 3, ValueKind::wideReal, 1},
    {13, 4, 5, ValueKind::wideReal, 1},
    unit(13, 6, 28),
    unit(13, 7, 5),
    word(14, 0, unsetInRecords),
    zero(14, 1),
    word(14, 2, 1),
    zero(14, 3, 4),
    zero(15, 1, 5),
    unit(15, 6, 0),
    zero(16, 1, 14),
    {17, 0, 0, ValueKind::given},
    zero(17, 1, 7),
    zero(17, 15),
    zero(18, 1),
    {18, 3, 5, ValueKind::word, 1},
    zero(18, 6, 8),
    zero(19, 1),
    zero(19, 3),
    {19, 4, 5, ValueKind::word, 1},
    zero(19, 6, 9),
    {19, 10, 11, ValueKind::word, 1},
    zero(20, 1),
    zero(20, 3),
    unit(20, 4, 55),
    zero(20, 5, 7),
    zero(20, 71),
    zero(20, 73),
    zero(21, 1),
    real(21, 2, 1),
    unit(21, 3, 48),
    real(21, 4, 1),
    unit(21, 5, 2),
    zero(21, 6, 9),
    zero(22, 1, 2),
    word(22, 3, 1),
    zero(22, 4, 8),
    unit(22, 9, 52),
    unit(22, 10, 53),
    unit(22, 11, 54),
    unit(22, 12, 51),
    zero(22, 13, 17),
    zeroByte(22, 18),
    zero(23, 1),
    zero(23, 3, 4),
    zero(24, 1, 2),
    real(24, 3, 50),
    zero(24, 4, 6),
    unit(24, 7, 2),
    zero(24, 8, 9),
    unit(24, 10, 48),
    zero(24, 11, 12),
    word(24, 13, 0xFFFFFFFF),
    zero(24, 14, 18),
    zero(25, 1, 15),
    unit(25, 4, 2),
    unit(25, 6, 2),
    unit(25, 9, 32),
    unit(25, 11, 2),
    unit(25, 13, 2),
    unit(25, 15, 2),
    zero(26, 1, 26),
    unit(26, 24, 4),
    unit(26, 25, 2),
    zero(27, 1, 9),
    zero(28, 1),
    unit(28, 2, 2),
    real(28, 3, 1),
    unit(28, 4, 2),
    zero(28, 5, 6),
    real(28, 7, 0.1),
    unit(28, 8, 2),
    zero(28, 9),
    real(28, 10, 1.5),
    zero(29, 1, 2),
    unit(29, 3, 0),
    real(29, 4, 1),
    unit(29, 5, 0),
    zero(29, 6),
    word(29, 7, 1),
    zero(29, 8),
    unit(29, 9, 0),
    zero(29, 10),
    real(29, 11, 1),
    {30, 1, 1, ValueKind::given},
    zero(31, 2),
    {31, 4, 5, ValueKind::wideReal, 75},
    {31, 6, 7, ValueKind::wideReal, 90},
    unit(31, 8, 4),
    zero(31, 9, 33),
    word(31, 34, 6),
    zero(31, 35),
};

constexpr uint32_t kinds = 31;
constexpr std::size_t identityWords = sizeof(EntityRecord) / sizeof(uint32_t);

constexpr bool hasIdentity(uint32_t kind) { return kind != 14 && kind != 17; }

uint32_t unitOf(std::size_t slot, const UnitSettings* units) {
  constexpr std::size_t frequency = 48;
  return units ? units->at(slot) : slot == frequency ? 3 : 0;
}

void write(const Field& field, uint32_t* words, const EntityRecord& identity, const UnitSettings* units,
           uint32_t given) {
  // Copies bytes, because a double may start at a word that is not aligned for it. An array goes
  // in whole, so the row of a name must span the size of identity.name.
  const auto put = [words](const auto& value) { std::memcpy(words, &value, sizeof value); };
  switch (field.type) {
    case ValueKind::word:
      return std::fill_n(words, field.last - field.first + 1, static_cast<uint32_t>(field.value)), void();
    case ValueKind::real:
      return put(static_cast<float>(field.value));
    case ValueKind::wideReal:
      return put(field.value);
    case ValueKind::byte:
      // Clears a single byte and leaves the other three of the word.
      return put(uint8_t{0});
    case ValueKind::unit:
      return put(unitOf(static_cast<std::size_t>(field.value), units));
    case ValueKind::given:
      return put(given);
    case ValueKind::name:
      return put(identity.name);
  }
}

}  // namespace

bool initHostRecord(uint32_t kind, std::span<uint32_t> record, const char* name, const UnitSettings* units,
                    uint32_t given) {
  if (kind < 1 || kind > kinds) return false;
  // Turns a row's word number into an index. The identity takes 13 words, so word 35 of kind 31 is
  // index 47 and the kind needs 48 words; word 4 of kind 14 is index 4, and 5 words do.
  const auto placeOf = [&](uint8_t word) { return hasIdentity(kind) ? identityWords + word - 1 : word; };
  std::size_t needed = hasIdentity(kind) ? identityWords : 0;
  for (const Field& field : fields) {
    if (field.kind == kind) needed = std::max(needed, placeOf(field.last) + 1);
  }
  // The check stands before the first write, so that a record that is too short stays as it was.
  if (record.size() < needed) return false;

  EntityRecord identity;
  identity.setName(name ? name : "");
  // In kinds 14 and 17 word 0 holds a value of their own, which an identity would cover.
  if (hasIdentity(kind)) std::memcpy(record.data(), &identity, sizeof identity);
  for (const Field& field : fields) {
    if (field.kind == kind) write(field, record.data() + placeOf(field.first), identity, units, given);
  }
  return true;
}
