/*
 * Keeps what hangs on an object as entries in ascending order of kind and face, each with an own
 * entity, an inherited one or both. attach and setInherited write through change, which keeps the
 * order and removes emptied entries; find and getOrigin read through look. PropertyCopies clones
 * attributes together with what they carry and use, and gives an original one copy however often
 * it is met: copyOf and copyAttachedProperties call each other until all that can be reached is
 * copied.
 */
#include "model/AttachmentTable.h"

#include <algorithm>
#include <tuple>

#include "model/IProperty.h"
#include "model/PRJGroup.h"
#include "model/PRJTransfObj.h"

namespace {

std::pair<uint32_t, ZYNSerial> keyOf(const Interface::IProperty& property) {
  return {property.getTypeCode(), property.entity().getSerial()};
}

// Nothing is built from the constraints of the grid.
constexpr bool isBuiltUpon(AttachKind kind) { return kind != "gridconstraint"; }

}  // namespace

bool canHangUnder(AttachKind kind, const PRJEntity& entity) {
  if (const auto* const group = dynamic_cast<const PRJGroup*>(&entity)) {
    return groupKeys[static_cast<std::size_t>(group->getKind())] == kind;
  }
  const Interface::IProperty* const attribute = const_cast<PRJEntity&>(entity).asProperty();
  if (!attribute) return !dynamic_cast<const PRJTransfObj*>(&entity);
  const uint32_t type = attribute->getTypeCode();
  // Rows without a type hold 0, so "fan" refuses a thermal attribute, while one that is
  // ownedByPart fits under any kind.
  return type == Interface::IProperty::ownedByPart || type == attachKinds[kind.index()].type;
}

// From the back, because copyOf stores a copy after those it uses. Where A uses B, owned_ is B, A,
// and A is destroyed before B.
PropertyCopies::~PropertyCopies() {
  while (!owned_.empty()) owned_.pop_back();
}

void PropertyCopies::keep(Interface::IProperty& property) { replacements_.emplace(keyOf(property), &property); }

Interface::IProperty& PropertyCopies::copyOf(Interface::IProperty& original) {
  if (Interface::IProperty* const known = find(original.getTypeCode(), original.entity().getSerial())) return *known;
  std::unique_ptr<Interface::IProperty> copy = original.clone();
  Interface::IProperty& made = *copy;
  // Entered before what the copy carries and uses is followed, so that an attribute that leads
  // back to this one gets this copy and the recursion ends.
  replacements_.emplace(keyOf(original), &made);
  // The copy stands for itself as well, so asking for a copy of it gives it back.
  keep(made);
  made.entity().attachments().copyAttachedProperties(*this);
  made.entity().replaceUses([this](PRJEntity* used) {  // as a source does its transients
    return used ? &copyOf(*used->asProperty()).entity() : nullptr;
  });
  owned_.push_back(std::move(copy));
  return made;
}

Interface::IProperty* PropertyCopies::find(uint32_t type, const ZYNSerial& serial) const {
  const auto known = replacements_.find({type, serial});
  return known == replacements_.end() ? nullptr : known->second;
}

std::vector<std::unique_ptr<Interface::IProperty>> PropertyCopies::take() {
  // The receiver gets users before what they use: A, then B.
  std::ranges::reverse(owned_);
  return std::exchange(owned_, {});
}

AttachmentTable::AttachmentTable() = default;
AttachmentTable::AttachmentTable(const AttachmentTable&) = default;
AttachmentTable& AttachmentTable::operator=(const AttachmentTable&) = default;
AttachmentTable::~AttachmentTable() = default;

void AttachmentTable::removeKey(AttachKind kind) {
  kinds_ &= ~bit(kind);
  if (std::erase_if(entries_, [kind](const Entry& entry) { return entry.kind == kind; }) > 0) changes_.increase();
}

void AttachmentTable::keepKeys(std::initializer_list<AttachKind> kinds) {
  uint32_t kept = 0;
  for (const AttachKind kind : kinds) kept |= bit(kind);
  // Kinds can only be lost here; one in the list that the table lacks is not added.
  kinds_ &= kept;
  if (std::erase_if(entries_, [kept](const Entry& entry) { return !(kept & bit(entry.kind)); }) > 0) {
    changes_.increase();
  }
}

const AttachmentTable::Entry* AttachmentTable::look(AttachKind kind, AttachFace face) const {
  if (!hasKind(kind)) return nullptr;
  // Counted before the search, since a miss is also a result that a later attach can change.
  if (isBuiltUpon(kind)) changes_.read();
  for (const Entry& entry : entries_) {
    if (entry.kind == kind && entry.face == face) return &entry;
  }
  return nullptr;
}

template <class Change>
void AttachmentTable::change(AttachKind kind, AttachFace face, bool adds, Change change) {
  if (!hasKind(kind)) return;
  auto place = std::ranges::lower_bound(entries_, std::tuple(kind, face), {},
                                        [](const Entry& entry) { return std::tuple(entry.kind, entry.face); });
  if (place == entries_.end() || place->kind != kind || place->face != face) {
    if (!adds) return;
    place = entries_.insert(place, Entry{kind, face, false, {}, nullptr});
  }
  const PRJEntity* const before = place->get();
  change(*place);
  // Compared by what get() gives, so attaching the same entity again is no change.
  if (place->get() != before && isBuiltUpon(kind)) changes_.increase();
  // An entry without an entity must not stay, as find and list use get() without a test.
  if (!place->own && !place->inherited) entries_.erase(place);
}

void AttachmentTable::attach(PRJEntity* entity, AttachKind kind, AttachFace face) {
  if (entity && !canHangUnder(kind, *entity)) return;
  change(kind, face, entity != nullptr, [entity](Entry& entry) { entry.own = entity; });
}

void AttachmentTable::setInherited(PRJEntity* entity, AttachKind kind, AttachFace face) {
  change(kind, face, entity != nullptr, [entity](Entry& entry) {
    // A built entry holds here what countNoUses moved over from own, and the parent must not
    // replace that.
    if (!entry.isBuilt) entry.inherited = entity;
  });
}

void AttachmentTable::countNoUses() {
  for (Entry& entry : entries_) {
    if (!entry.own) continue;
    entry.inherited = entry.own.get();
    entry.isBuilt = true;
    entry.own = {};
  }
}

void AttachmentTable::forgetInherited() {
  for (Entry& entry : entries_) {
    // An entity attached since countNoUses wins over the one moved aside. This has to come before
    // inherited is cleared.
    if (entry.isBuilt && !entry.own) entry.own = entry.inherited;
    entry.inherited = nullptr;
    entry.isBuilt = false;
  }
  std::erase_if(entries_, [](const Entry& entry) { return !entry.own; });
}

PRJEntity* AttachmentTable::find(AttachKind kind, AttachFace face) const {
  const Entry* const entry = look(kind, face);
  if (entry) entry->get()->countAsRead();
  return entry ? entry->get() : nullptr;
}

AttachOrigin AttachmentTable::getOrigin(AttachKind kind, AttachFace face) const {
  if (!hasKind(kind)) return AttachOrigin::unknownKind;
  const Entry* entry = look(kind, face);
  if (!entry) return AttachOrigin::none;
  return entry->hasOwn() ? AttachOrigin::local : AttachOrigin::inherited;
}

std::vector<AttachmentTable::Attached> AttachmentTable::getOwn() const {
  return list([](const Entry& entry) { return entry.hasOwn(); });
}

std::vector<AttachmentTable::Attached> AttachmentTable::getAll() const {
  return list([](const Entry&) { return true; });
}

template <class Test>
std::vector<AttachmentTable::Attached> AttachmentTable::list(Test test) const {
  changes_.read();
  std::vector<Attached> attached;
  for (const Entry& entry : entries_) {
    if (!test(entry)) continue;
    entry.get()->countAsRead();
    attached.push_back({entry.kind, entry.face, entry.get()});
  }
  return attached;
}

void AttachmentTable::copyAttachedProperties(PropertyCopies& copies) {
  for (Entry& entry : entries_) {
    // Only own attributes are replaced; groups and inherited entities stay as they are. Kind and
    // face are kept, so the order of the entries holds.
    Interface::IProperty* const property = entry.own ? entry.own->asProperty() : nullptr;
    if (property) entry.own = &copies.copyOf(*property).entity();
  }
}
