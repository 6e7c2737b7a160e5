// The attributes and groups that hang on a model object, by kind and face. Each place can hold one of the object's own,
// which counts as a use, and one handed down from the containing object, which does not; the object's own comes first.
// Attributes and groups belong to the project, which keeps them while they are used.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "model/AttachKeys.h"
#include "model/ChangeNumber.h"
#include "model/UseRef.h"
#include "zynssv/ZYNSerial.h"

class PRJEntity;
namespace Interface {
class IProperty;
}

// Whoever looks a kind up takes what is there for an attribute of its class.
bool canHangUnder(AttachKind kind, const PRJEntity& entity);

enum class AttachOrigin {
  unknownKind,  // the object does not take this kind
  none,
  local,
  inherited
};

// The copies of attributes that one copying of objects makes: one for each original, however often it is attached. It
// owns the copies until they are taken over. Make it before the objects, and a new one for the next copying.
class PropertyCopies {
 public:
  PropertyCopies() = default;
  PropertyCopies(const PropertyCopies&) = delete;
  PropertyCopies& operator=(const PropertyCopies&) = delete;
  ~PropertyCopies();

  // The attribute is not copied but stays shared.
  void keep(Interface::IProperty& property);
  // The copy of an attribute, made when first asked for together with copies of what hangs on it and what it uses.
  Interface::IProperty& copyOf(Interface::IProperty& original);
  // What stands for an attribute by now: its copy, or itself where it was kept. Null when nobody has asked for it.
  Interface::IProperty* find(uint32_t type, const ZYNSerial& serial) const;
  // Hands over the copies. Each stands before those that hang on it, so they can be deleted in their order.
  std::vector<std::unique_ptr<Interface::IProperty>> take();

 private:
  std::map<std::pair<uint32_t, ZYNSerial>, Interface::IProperty*> replacements_;  // by type and serial
  std::vector<std::unique_ptr<Interface::IProperty>> owned_;                      // each after those that hang on it
};

class AttachmentTable {
 public:
  AttachmentTable();
  AttachmentTable(const AttachmentTable&);
  AttachmentTable& operator=(const AttachmentTable&);
  ~AttachmentTable();

  // The kinds that the object takes. Of any other kind nothing is attached and nothing found.
  void addKey(AttachKind kind) { kinds_ |= bit(kind); }
  void removeKey(AttachKind kind);
  void keepKeys(std::initializer_list<AttachKind> kinds);  // and removes all others
  bool hasKind(AttachKind kind) const { return kinds_ & bit(kind); }

  // Null detaches. What was handed down stays and shows again.
  void attach(PRJEntity* entity, AttachKind kind, AttachFace face);
  void detach(AttachKind kind, AttachFace face) { attach(nullptr, kind, face); }
  // Null removes. Nothing is handed down to a place that a build has filled.
  void setInherited(PRJEntity* entity, AttachKind kind, AttachFace face);
  // For the primitives of a part: what hangs on the object stays its own, but counts no use any more.
  void countNoUses();
  // For a copy, which has no parent yet: it keeps its own, and counts them.
  void forgetInherited();

  PRJEntity* find(AttachKind kind, AttachFace face) const;
  AttachOrigin getOrigin(AttachKind kind, AttachFace face) const;

  bool empty() const { return entries_.empty(); }  // nothing hangs here, nor was handed down
  // What is attached to the object itself, by kind and face.
  struct Attached {
    AttachKind kind;
    AttachFace face;
    PRJEntity* entity;
  };
  std::vector<Attached> getOwn() const;
  std::vector<Attached> getAll() const;  // with what was handed down

  // Puts copies in place of the object's own attributes. Groups stay as they are.
  void copyAttachedProperties(PropertyCopies& copies);

 private:
  struct Entry {
    AttachKind kind;
    AttachFace face;
    bool isBuilt = false;  // the object's own stands in the second place, uncounted
    UseRef<PRJEntity> own;
    PRJEntity* inherited = nullptr;

    bool hasOwn() const { return own || isBuilt; }
    PRJEntity* get() const { return own ? own.get() : inherited; }
  };

  static_assert(AttachKind::count <= 32);
  static constexpr uint32_t bit(AttachKind kind) { return uint32_t{1} << kind.index(); }
  const Entry* look(AttachKind kind, AttachFace face) const;
  template <class Test>
  std::vector<Attached> list(Test test) const;
  template <class Change>
  void change(AttachKind kind, AttachFace face, bool adds, Change change);

  std::vector<Entry> entries_;  // by kind, then face; none is empty
  uint32_t kinds_ = 0;
  ChangeNumber changes_;  // of what hangs here; each attribute and group has its own
};
