/*
 * Builds, copies, names and identifies the entities of the model. Names from a record and from a
 * caller both pass through a temporary EntityRecord before they reach the fixed array, so the
 * stored name has one form whichever way it came. Assignment and naming finish with valuesChanged,
 * once the new values are in place.
 */
#include "model/PRJEntity.h"

#include <algorithm>
#include <cstring>
#include <ostream>
#include <string>

#include "base/CutText.h"
#include "model/PRJNotes.h"
#include "model/ZYNVisitor.h"

namespace {

// The duplicate carries the text alone, under a fresh serial; no notes stay none.
std::unique_ptr<PRJNotes> duplicate(const PRJNotes* notes) { return notes ? notes->duplicate() : nullptr; }

}  // namespace

PRJEntity::PRJEntity() { serial_.makeNewSerial(); }

PRJEntity::PRJEntity(const EntityRecord& record) : serial_(record.serial) {
  if (serial_.isInvalid()) serial_.makeNewSerial();
  EntityRecord checked;
  checked.setName(record.getName());
  std::ranges::copy(checked.name, name_);
}

PRJEntity::PRJEntity(const PRJEntity& other)
    : serial_(other.serial_),
      availabilityMask_(other.availabilityMask_),
      attachments_(other.attachments_),
      notes_(duplicate(other.getNotes())) {
  std::ranges::copy(other.name_, name_);
}

PRJEntity& PRJEntity::operator=(const PRJEntity& other) {
  // Without this, the entity's own notes would be replaced by a duplicate with another serial.
  if (this == &other) return *this;
  serial_ = other.serial_;
  std::ranges::copy(other.name_, name_);
  availabilityMask_ = other.availabilityMask_;
  attachments_ = other.attachments_;
  notes_ = duplicate(other.getNotes());
  valuesChanged();
  return *this;
}

PRJEntity::~PRJEntity() = default;

void PRJEntity::accept(ZYNVisitor& visitor) { visitor.visitPRJEntity(*this); }

void PRJEntity::setName(const char* name) {
  const std::string_view given = name ? name : "";
  EntityRecord checked;
  checked.setName(given);
  std::ranges::copy(checked.name, name_);
  valuesChanged();
  // The given length decides, not the stored one: 32 characters pass in silence, 33 are reported.
  if (given.size() > EntityRecord::maxNameLength) tellThatTextWasCut("a name", EntityRecord::maxNameLength, name_);
}

void PRJEntity::makeNewSerial() {
  // Goes through the virtual setSerial, so a class that overrides it learns of the new serial.
  ZYNSerial next;
  next.makeNewSerial();
  setSerial(next);
}

ZYNSerial PRJEntity::getSourceSerial() const { return serial_; }

bool PRJEntity::hasName(const char* name) const { return name && std::strcmp(name, name_) == 0; }

void PRJEntity::makeNameUnique(int n) {
  // The stem leaves room for two characters, so setName has nothing to cut. With n = 27 the letter
  // is 'b'; n must not be negative.
  const std::string stem = std::string(name_).substr(0, EntityRecord::maxNameLength - 2);
  setName((stem + '_' + static_cast<char>('a' + n % 26)).c_str());
}

EntityRecord PRJEntity::getIdentity() const {
  EntityRecord record;
  record.serial = serial_;
  std::ranges::copy(name_, record.name);
  return record;
}

void PRJEntity::setNotes(std::unique_ptr<PRJNotes> notes) { notes_ = std::move(notes); }

bool PRJEntity::isOpenTo(ZYNVisitor& visitor) const {
  return isAvailableInProduct(availabilityMask_) || visitor.visitsInactive();
}

std::ostream& PRJEntity::print(std::ostream& stream) const { return stream << *this; }

std::ostream& operator<<(std::ostream& stream, const PRJEntity& entity) {
  return stream << "Serial - " << entity.getSerial() << "\nName - " << entity.getName() << "\nUse Count - "
                << entity.getUseCount() << '\n';
}
