/*
 * Holds the values of an entity as one run of bytes, divided into named parts whose rows follow a
 * RecordLayout. Taking and giving back go through the same exchange functions of the entity, once
 * with a Writer and once with a Reader, so both meet the same names and layouts. An AccountChange
 * compares two accounts and keeps only the earlier bytes of what differs. Its giveBack puts these
 * into a copy of the present account, gives that to the entity, and returns the change that leads
 * back again.
 */
#include "Account.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "host/stored/StoredValues.h"
#include "model/PRJNotes.h"
#include "project/Project.h"
#include "smartparts/GOGenericObject.h"
#include "smartparts/electronics/SmartAssembly.h"

namespace {

using Field = RecordLayout::Field;

// take adds no part under stateKey itself. It has to be the name under which exchangeValues hands
// over the object's own record, since giveTo reads that part as a StoredObjectRecord.
constexpr std::string_view nameKey = "its name", notesKey = "its notes", placeKey = "its place", stateKey = "record";
// Matched by position with what attachmentHoldersOf returns, so an object may have no more holders
// than there are keys here.
constexpr std::string_view attachedKeys[] = {"attached", "attached to its air"};  // which a fan keeps for itself

// Refers to the attached entity by serial and not by pointer, so a row stays meaningful while the
// entity is gone and finds it again once it is back.
struct AttachmentRecord {
  uint32_t kind = 0, face = 0;
  zynserial entity{};
};

// What a field refers to is known by its serial, whatever it is called by now.
bool isSameField(const RecordLayout& layout, const Field& field, const std::byte* a, const std::byte* b) {
  if (layout.isSame(field, a, b)) return true;
  // Only a reference to another entity gets a second chance. If serial 7 was called "a" and is now
  // "b", the field is the same; two invalid serials with different names are not. An identity
  // field must match as it stands.
  if (field.type != RecordLayout::typeOf<EntityRecord> || field.isIdentity()) return false;
  const auto one = std::get<EntityRecord>(layout.get(field, a)), other = std::get<EntityRecord>(layout.get(field, b));
  return one.serial == other.serial && !ZYNSerial(one.serial).isInvalid();
}

bool isSameRow(const RecordLayout& layout, const std::byte* a, const std::byte* b) {
  // Equal bytes settle it quickly. Otherwise the fields decide, because rows may differ in bytes
  // and still mean the same, as after a renaming of what they refer to.
  return std::memcmp(a, b, layout.initial.size()) == 0 ||
         std::ranges::all_of(layout.fields, [&](const Field& field) { return isSameField(layout, field, a, b); });
}

}  // namespace

// Taking one

class Account::Writer final : public ValueExchange {
 public:
  explicit Writer(Account& account) : account_(account) {}

  bool isReading() const override { return false; }
  bool knowsSheets() const override { return true; }
  // Taking only copies values out, so there is nothing to look up.
  PRJEntity* find(const EntityRecord&) const override { return nullptr; }
  void exchangeRecord(std::string_view name, const RecordLayout& layout, void* record) override {
    writeOne(name, layout, record);
  }

 private:
  std::vector<std::byte> read(std::string_view, const RecordLayout&) override { return {}; }
  void write(std::string_view name, const RecordLayout& layout, std::span<const std::byte> rows) override {
    // The last argument tells a table from a single record. It matters in addFields, which treats
    // identity fields differently in the two.
    account_.add(name, layout, rows, false);
  }
  void writeOne(std::string_view name, const RecordLayout& layout, const void* record) override {
    account_.add(name, layout, {static_cast<const std::byte*>(record), layout.initial.size()}, true);
  }
  void refuse(std::string_view name) override { throw std::logic_error(std::string(name)); }

  Account& account_;
};

// Parts keep offsets, as bytes_ may move when it grows. The layout is kept by address and must
// outlive the account. Rows must not point into bytes_ itself. A part without rows is still
// entered, and so differs from a part that is absent.
void Account::add(std::string_view name, const RecordLayout& layout, std::span<const std::byte> rows, bool isRecord) {
  const std::size_t start = bytes_.size();
  bytes_.insert(bytes_.end(), rows.begin(), rows.end());
  parts_.push_back({name, &layout, start, bytes_.size(), isRecord});
}

template <class Record>
void Account::addRecord(std::string_view name, const Record& record) {
  add(name, RecordLayout::of<Record>(), std::as_bytes(std::span(&record, 1)), true);
}

void Account::addAttached(std::string_view name, const PRJEntity& holder) {
  std::vector<AttachmentRecord> rows;
  for (const auto& [kind, face, entity] : listAttached(holder)) {
    rows.push_back({kind.index(), face.index(), entity->getSerial()});
  }
  // Added even when nothing is attached: a comparison needs the part on both sides to notice a
  // first attachment.
  add(name, RecordLayout::of<AttachmentRecord>(), std::as_bytes(std::span(rows)), false);
}

void Account::take(PRJEntity& entity) {
  // Starts afresh, so an account can be taken again for another entity.
  parts_.clear();
  bytes_.clear();
  Writer writer(*this);
  PRJTransfObj* const object = entity.asObject();
  auto* const attribute = entity.asProperty() ? static_cast<PRJProperty*>(&entity) : nullptr;
  // The project gets no parts for name, notes or place, and giveTo has to branch off at the same
  // point.
  if (!object && !attribute) return entity.exchangeRecords(writer);  // the project
  EntityRecord name;
  name.setName(entity.getName());
  addRecord(nameKey, name);
  std::string_view notes;
  if (const PRJNotes* const own = entity.getNotes()) notes = own->getText();
  add(notesKey, RecordLayout::of<uint8_t>(), std::as_bytes(std::span(notes)), false);
  if (attribute) {
    exchangeValues(*attribute, writer);
    return addAttached(attachedKeys[0], entity);
  }
  addRecord(placeKey, placeOf(*object));
  exchangeValues(*object, writer);
  const auto* key = attachedKeys;
  for (const PRJEntity* const holder : attachmentHoldersOf(*object)) addAttached(*key++, *holder);
}

const Account::Part* Account::find(std::string_view name, std::size_t place) const {
  // Two accounts of similar entities mostly agree in their order, so the given place is tried
  // before the search. The pointer holds only until parts_ changes.
  if (place < parts_.size() && parts_[place].name == name) return &parts_[place];
  const auto found = std::ranges::find(parts_, name, &Part::name);
  return found == parts_.end() ? nullptr : &*found;
}

// Row must be of the size the part was added with. An absent part gives no rows, so callers that
// use front() rely on take having added it. Bytes are copied, since their place in bytes_ need not
// suit the alignment of Row.
template <class Row>
std::vector<Row> Account::rowsOf(std::string_view name) const {
  const Part* const part = find(name);
  std::vector<Row> rows(part ? part->countRows() : 0);
  if (!rows.empty()) std::memcpy(static_cast<void*>(rows.data()), &bytes_[part->start], part->end - part->start);
  return rows;
}

bool Account::hasSame(std::string_view name, const Account& other) const {
  const Part *const own = find(name), *const there = other.find(name);
  // Two absent parts are the same; one absent part is a difference.
  if (!own || !there) return own == there;
  const std::size_t size = own->end - own->start;
  // Compares plain bytes, more strictly than isSameRow: a renamed reference counts as a difference
  // here. The test for size 0 keeps the index from pointing past the end of bytes_.
  return size == there->end - there->start &&
         (size == 0 || std::memcmp(&bytes_[own->start], &other.bytes_[there->start], size) == 0);
}

// There may be fewer by now.
void Account::replaceRows(Part& part, std::size_t first, std::size_t count, std::span<const std::byte> rows) {
  // Clamps to what is there: in a part of 3 rows, first 2 and count 4 replace just the last row,
  // and a first beyond the end appends.
  first = std::min(first, part.countRows());
  count = std::min(count, part.countRows() - first);
  const auto at = bytes_.begin() + static_cast<std::ptrdiff_t>(part.start + first * part.rowSize());
  const std::size_t before = bytes_.size();
  bytes_.insert(bytes_.erase(at, at + static_cast<std::ptrdiff_t>(count * part.rowSize())), rows.begin(), rows.end());
  // Unsigned and meant to wrap: 24 bytes replaced by 16 give a number that, when added, takes 8
  // away.
  const std::size_t more = bytes_.size() - before;  // or less, which counts round
  part.end += more;
  // Parts lie in bytes_ in the order of parts_, so only the later ones move.
  for (Part* next = &part + 1; next != parts_.data() + parts_.size(); ++next) next->start += more, next->end += more;
}

// Giving it to what it is of

class Account::Reader final : public ValueExchange {
 public:
  // Keeps references only, so the account and the function must outlive the reader.
  Reader(const Account& account, const FindEntity& find) : account_(account), find_(find) {}

  bool isReading() const override { return true; }
  bool knowsSheets() const override { return true; }
  PRJEntity* find(const EntityRecord& identity) const override {
    const ZYNSerial serial(identity.serial);
    return serial.isInvalid() ? nullptr : find_(serial);
  }
  void exchangeRecord(std::string_view name, const RecordLayout& layout, void* record) override {
    // If the account has no such part, nothing is copied and the record keeps its values.
    std::ranges::copy(read(name, layout), static_cast<std::byte*>(record));
  }

  // Puts back what hangs on an entity, and takes off what does not.
  void hang(PRJEntity& holder, std::string_view key) const;

 private:
  std::vector<std::byte> read(std::string_view name, const RecordLayout&) override {
    const Part* const part = account_.find(name);
    if (!part) return {};
    return {account_.bytes_.begin() + part->start, account_.bytes_.begin() + part->end};
  }
  // Giving leaves the account as it is.
  void write(std::string_view, const RecordLayout&, std::span<const std::byte>) override {}
  void refuse(std::string_view name) override { throw std::logic_error(std::string(name)); }

  const Account& account_;
  const FindEntity& find_;
};

void Account::Reader::hang(PRJEntity& holder, std::string_view key) const {
  const std::vector<AttachmentRecord> rows = account_.rowsOf<AttachmentRecord>(key);
  // Listed once, before anything is taken off. The second loop can still rely on it, because what
  // matches a row is not detached.
  std::vector<AttachmentTable::Attached> present = listAttached(holder);
  const auto isRow = [](const AttachmentTable::Attached& one, const AttachmentRecord& row) {
    return one.kind.index() == row.kind && one.face.index() == row.face && one.entity->hasSerial(row.entity);
  };
  for (const auto& one : present) {
    const bool stays = std::ranges::any_of(rows, [&](const AttachmentRecord& row) { return isRow(one, row); });
    // All that must go is taken off first, so a place is free when another entity is attached to
    // the same kind and face.
    if (!stays) detachFrom(holder, one.kind, one.face);
  }
  for (const AttachmentRecord& row : rows) {
    const bool isThere = std::ranges::any_of(present, [&](const auto& one) { return isRow(one, row); });
    // An entity that cannot be found is passed over, and the other rows are still attached.
    PRJEntity* const entity = isThere ? nullptr : find_(ZYNSerial(row.entity));
    if (entity) attachTo(holder, *entity, allKeys<AttachKind>[row.kind], allKeys<AttachFace>[row.face]);
  }
}

void Account::giveTo(PRJEntity& entity, const Account& present, const FindEntity& find) const {
  Reader reader(*this, find);
  PRJTransfObj* const object = entity.asObject();
  auto* const attribute = entity.asProperty() ? static_cast<PRJProperty*>(&entity) : nullptr;
  if (!object && !attribute) return entity.exchangeRecords(reader);  // the project
  // Name and notes are set only where the wanted account differs from the present one. Empty notes
  // remove the notes object.
  if (!hasSame(nameKey, present)) entity.setName(std::string(rowsOf<EntityRecord>(nameKey).front().getName()).c_str());
  if (!hasSame(notesKey, present)) {
    const std::vector<char> notes = rowsOf<char>(notesKey);
    entity.setNotes(notes.empty() ? nullptr : std::make_unique<PRJNotes>(std::string(notes.begin(), notes.end())));
  }
  object ? giveTo(*object, present, reader) : giveTo(*attribute, present, reader);
  // Comes after name, notes and values are in place, so whoever reacts to it finds them complete.
  entity.valuesChanged();
}

void Account::giveTo(PRJProperty& attribute, const Account&, Reader& reader) const {
  // Attributes are given all their values, without a look at what differs.
  exchangeValues(attribute, reader);
  reader.hang(attribute, attachedKeys[0]);
}

// An object goes by what is around it, and so by its place: that comes first, and once more when all else is there.
void Account::giveTo(PRJTransfObj& object, const Account& present, Reader& reader) const {
  // The parts with a way of their own below. A difference in any other part calls for the full
  // exchange of values.
  constexpr std::string_view plain[] = {nameKey, notesKey, placeKey, stateKey, attachedKeys[0], attachedKeys[1]};
  const bool hasOtherValues = std::ranges::any_of(parts_, [&](const Part& part) {
    return std::ranges::find(plain, part.name) == std::end(plain) && !hasSame(part.name, present);
  });
  const bool hangsOther = std::ranges::any_of(attachedKeys, [&](auto key) { return !hasSame(key, present); });
  // The place is also set when only other values differ, since these depend on it.
  const bool moves = hasOtherValues || !hasSame(placeKey, present);
  const auto place = [&] { setPlace(object, rowsOf<StoredPlace>(placeKey).front()); };
  if (moves) place();
  if (hasOtherValues) {
    exchangeValues(object, reader);
  } else if (!hasSame(stateKey, present)) {
    // If only the object's own record differs, that alone is set and the full exchange is spared.
    setFromRecord(object, rowsOf<StoredObjectRecord>(stateKey).front());
  }
  // After a full exchange the attachments are gone through again, even if both accounts agree on
  // them. Inherited material is passed on only once they hang as wanted.
  if (hasOtherValues || hangsOther) {
    const auto* key = attachedKeys;
    for (PRJEntity* const holder : attachmentHoldersOf(object)) reader.hang(*holder, *key++);
    object.propagateInheritedMaterial();
  }
  if (hasOtherValues) place();
  if (auto* const part = dynamic_cast<GOGenericObject*>(&object)) part->rebuildLater();
}

// What differs

AccountChange::AccountChange(const Account& before, const Account& now) {
  // Parts of equal size are compared field by field, others by whole rows. A part that only one of
  // the accounts has makes no piece.
  for (std::size_t i = 0; i < before.parts_.size(); ++i) {
    const Account::Part& was = before.parts_[i];
    const Account::Part* const is = now.find(was.name, i);
    if (!is) continue;
    const std::span all(before.bytes_), allNow(now.bytes_);
    const auto rows = all.subspan(was.start, was.end - was.start),
               rowsNow = allNow.subspan(is->start, is->end - is->start);
    if (rows.size() != rowsNow.size()) {
      addRows(was, rows, rowsNow);
    } else if (!rows.empty() && std::memcmp(rows.data(), rowsNow.data(), rows.size()) != 0) {
      addFields(was, rows, rowsNow);
    }
  }
}

void AccountChange::addFields(const Account::Part& part, std::span<const std::byte> before,
                              std::span<const std::byte> now) {
  const std::size_t size = part.rowSize();
  for (std::size_t at = 0; at < before.size(); at += size) {
    // Both sides have the same size here, so one offset serves for both.
    if (std::memcmp(&before[at], &now[at], size) == 0) continue;
    for (std::size_t i = 0; i < part.layout->fields.size(); ++i) {
      const Field& field = part.layout->fields[i];
      const bool isOther = !isSameField(*part.layout, field, &before[at], &now[at]);
      if (!isOther || (part.isRecord && field.isIdentity())) continue;  // which follows its name
      // One piece for each field that differs, with its row and its earlier value, so that giving
      // it back leaves the neighbouring fields alone.
      pieces_.push_back({part.name, part.layout, static_cast<uint32_t>(at / size), 1, static_cast<int32_t>(i),
                         static_cast<uint32_t>(field.size)});
      const auto value = before.subspan(at + field.offset, field.size);
      bytes_.insert(bytes_.end(), value.begin(), value.end());
    }
  }
}

void AccountChange::addRows(const Account::Part& part, std::span<const std::byte> before,
                            std::span<const std::byte> now) {
  // Finds the equal rows at either end and keeps what lies between as a single piece. From A B C
  // to A C, one row is equal at the front and one at the end: the piece holds B, at row 1, in
  // place of 0 present rows.
  const std::size_t size = part.rowSize(), common = std::min(before.size(), now.size());
  std::size_t first = 0, last = 0;  // in bytes, from either end
  while (first < common && isSameRow(*part.layout, &before[first], &now[first])) first += size;
  const auto isSameEnd = [&] {
    return isSameRow(*part.layout, &before[before.size() - last - size], &now[now.size() - last - size]);
  };
  while (first + last < common && isSameEnd()) last += size;
  const auto rows = before.subspan(first, before.size() - first - last);
  const auto countOf = [size](std::size_t all) { return static_cast<uint32_t>(all / size); };
  pieces_.push_back({part.name, part.layout, countOf(first), countOf(now.size() - first - last), wholeRows,
                     static_cast<uint32_t>(rows.size())});
  // Values follow each other in the order of the pieces, without offsets; putInto counts on that.
  bytes_.insert(bytes_.end(), rows.begin(), rows.end());
}

bool AccountChange::concerns(std::string_view part) const {
  return std::ranges::find(pieces_, part, &Piece::part) != pieces_.end();
}

// Whole rows never pass, as they hold more than units. A change without pieces does pass.
bool AccountChange::isOfUnitsAlone() const {
  return std::ranges::all_of(pieces_, [](const Piece& piece) {
    if (piece.field == wholeRows) return false;
    return std::string_view(piece.layout->fields[static_cast<std::size_t>(piece.field)].name).ends_with("Unit");
  });
}

// A field reads as part, point, field name, and whole rows as the part alone. A part with several
// changed fields is named each time.
std::string AccountChange::describe() const {
  std::string text;
  for (const Piece& piece : pieces_) {
    text.append(text.empty() ? "" : " ").append(piece.part);
    if (piece.field != wholeRows)
      text.append(".").append(piece.layout->fields[static_cast<std::size_t>(piece.field)].name);
  }
  return text;
}

void AccountChange::putInto(Account& account) const {
  std::span<const std::byte> left(bytes_);
  for (const Piece& piece : pieces_) {
    const auto value = left.first(piece.size);
    // Moves on before any piece can be skipped; otherwise the next ones would read the wrong
    // bytes.
    left = left.subspan(piece.size);
    // The account itself is not const here, only the result of find, so writing through the
    // pointer is allowed.
    Account::Part* const part = const_cast<Account::Part*>(account.find(piece.part));
    if (!part || part->layout != piece.layout) continue;  // others have put a thing of another type in its place
    if (piece.field == wholeRows) {
      account.replaceRows(*part, piece.row, piece.countNow, value);
    } else if (piece.row < part->countRows()) {
      const std::size_t row = part->start + piece.row * part->rowSize();
      std::ranges::copy(value, account.bytes_.begin() + row + part->layout->fields[piece.field].offset);
    }
  }
}

AccountChange AccountChange::giveBack(PRJEntity& entity, const FindEntity& find) const {
  const Account present(entity);
  // Starts from what the entity holds now, so values changed since then stay, unless a piece
  // covers them.
  Account wanted = present;
  putInto(wanted);
  wanted.giveTo(entity, present, find);
  // Reads the entity again instead of using the wanted account, because not all may have been
  // taken over, such as an attachment whose entity was not found.
  return {present, Account(entity)};
}
