// The base of every object of the project model: the project, its settings, groups, attributes, geometry and notes. An
// entity is known by its serial, not by its address or name. It belongs to its parent, a list of the project or a
// library; others use it through attachments and `UseRef`, and its use count tells how many there are.
#pragma once

#include <cstdint>
#include <functional>
#include <iosfwd>
#include <map>
#include <memory>
#include <type_traits>

#include "base/EntityRecord.h"
#include "files/ProductMode.h"
#include "model/AttachmentTable.h"

class PRJNotes;
class PRJTransfObj;
class RecordExchange;
class ZYNVisitor;

class PRJEntity {
 public:
  PRJEntity();                                     // fresh serial, no name, in every product
  explicit PRJEntity(const EntityRecord& record);  // fresh serial where the record has none
  PRJEntity(const PRJEntity& other);               // same serial and attachments, own notes, not used by anybody
  PRJEntity& operator=(const PRJEntity& other);    // keeps its own use count
  virtual ~PRJEntity();

  virtual void accept(ZYNVisitor& visitor);
  // Cut to 32 characters, which the user is told, and on one line. Null is the empty name.
  virtual void setName(const char* name);
  // The serial of the object that this one stands for: its own, except for grid spaces.
  virtual ZYNSerial getSourceSerial() const;
  // Adds the serials of the entities that this one refers to, each with the value 1.
  virtual void collectReferencedSerials(std::map<ZYNSerial, int>& /*serials*/) const {}
  // Puts another entity in place of each that this one uses beside what hangs on it, always in the same order. Null
  // stands for none, there as here.
  using ReplaceUse = std::function<PRJEntity*(PRJEntity* used)>;
  virtual void replaceUses(const ReplaceUse& /*replace*/) {}
  // What it holds beside its record, such as curves and tables, to be stored and compared (records/).
  virtual void exchangeRecords(RecordExchange& /*x*/) {}
  virtual std::ostream& print(std::ostream& stream) const;
  virtual Interface::IProperty* asProperty() { return nullptr; }
  virtual PRJTransfObj* asObject() { return nullptr; }

  const ZYNSerial& getSerial() const { return serial_; }
  bool hasSerial(const zynserial& serial) const { return serial_ == ZYNSerial(serial); }
  virtual void setSerial(const ZYNSerial& serial) { serial_ = serial; }
  void makeNewSerial();
  bool isSameEntity(const PRJEntity& other) const { return serial_ == other.serial_; }
  bool isOtherEntity(const PRJEntity& other) const { return !isSameEntity(other); }

  const char* getName() const { return name_; }
  bool hasName(const char* name) const;
  // Puts "_a" to "_z" behind the name, cut to 30 characters: the letter number n, counted round.
  void makeNameUnique(int n);
  EntityRecord getIdentity() const;

  PRJNotes* getNotes() const { return notes_.get(); }
  void setNotes(std::unique_ptr<PRJNotes> notes);

  // Whatever gives the entity new values ends in `valuesChanged`, so that parts which were built from them, or from its
  // name, notice it (ChangeNumber.h). What hangs on the entity counts by itself.
  void valuesChanged() { changes_.increase(); }
  void countAsRead() const { changes_.read(); }

  AttachmentTable& attachments() { return attachments_; }
  const AttachmentTable& attachments() const { return attachments_; }

  // Counted by `UseRef`, and for monitor points by stops, which know a serial, and by the point itself. Nothing is
  // deleted when the count falls to 0.
  uint32_t getUseCount() const { return useCount_; }
  void incrementUseCount() { ++useCount_; }
  uint32_t decrementUseCount() { return useCount_ > 0 ? --useCount_ : 0; }

  // The products that the entity belongs to (`ProductMode.h`).
  uint32_t getAvailabilityMask() const { return availabilityMask_; }
  void setAvailabilityMask(uint32_t mask) { availabilityMask_ = mask; }
  // Whether the entity is in the running product, or the visitor wants to see the others as well.
  bool isOpenTo(ZYNVisitor& visitor) const;

 private:
  ZYNSerial serial_;
  char name_[EntityRecord::maxNameLength + 1] = {};
  uint32_t availabilityMask_ = availabilityUnset;
  uint32_t useCount_ = 0;
  AttachmentTable attachments_;
  ChangeNumber changes_;
  std::unique_ptr<PRJNotes> notes_;
};

// Serial, name and use count, a line each, whatever `print` adds for the class.
std::ostream& operator<<(std::ostream& stream, const PRJEntity& entity);

// How a record names what it refers to: an entity, or an attribute as objects see it. Null is none.
template <class Thing>
requires std::is_class_v<Thing> EntityRecord identityOf(const Thing* thing) {
  if constexpr (std::is_base_of_v<PRJEntity, Thing>) {
    return thing ? thing->getIdentity() : EntityRecord();
  } else {
    return thing ? thing->entity().getIdentity() : EntityRecord();
  }
}

namespace Interface {
using IEntity = PRJEntity;
using ICountable = PRJEntity;
}  // namespace Interface
