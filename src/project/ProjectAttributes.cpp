/*
 * Turns typed records into attributes of the library and back, and decides when a record stands
 * for an attribute that is already there. Creation runs through `createFromRecord`: a candidate is
 * built from the record, `findReused` applies the rule of its type, and the candidate enters the
 * library only when nothing is reused. Changes run through `setFromRecord`, which leaves thermal
 * values to `setThermal`. The host's create and set calls wrap these two, tell the observer, and
 * mark the project modified before the outcome is known, so a refused request marks it too.
 */
#include "project/ProjectAttributes.h"

#include <algorithm>

#include "attributes/PRJResistanceP.h"
#include "attributes/PRJTransientP.h"
#include "data/DataChangeRecord.h"
#include "model/PRJNotes.h"
#include "project/ProjectObserver.h"
#include "records/FiniteRecord.h"

namespace {

// Both look-ups must succeed, because later code dereferences the rule and the class without a
// test of its own.
bool isSupported(uint32_t type) { return findAttributeRule(type) && findAttributeClass(type); }

bool isForHost(uint32_t type) { return isSupported(type) && findAttributeRule(type)->isForHost; }

// Call it only after `isSupported`: the class that supplies the layout is not tested for null
// here.
bool isFinite(const TypedAttributeRecord& record) {
  return isFinite(findAttributeClass(record.type)->getLayout(), record.data());
}

// `get` yields a copy, so the identity has to be set again. Its other fields, such as the name,
// stay as they were.
void writeSerial(TypedAttributeRecord& record, const zynserial& serial) {
  auto identity = record.get<EntityRecord>();
  identity.serial = serial;
  record.set(identity);
}

// Some classes find two attributes equal when only one of them has a finish or a transient.
bool refersAlike(const PRJProperty& a, const PRJProperty& b) {
  // Only kind and face are compared, pair by pair in order; which attribute is attached there is
  // not looked at. Lists of different length are unequal, so one finish against none already makes
  // a difference.
  const auto isSamePlace = [](const auto& x, const auto& y) { return x.kind == y.kind && x.face == y.face; };
  return std::ranges::equal(a.attachments().getOwn(), b.attachments().getOwn(), isSamePlace);
}

// The class is looked up by the type of `a` alone, so `b` must be of that type. Callers that care
// about the name compare it themselves.
bool hasSameContent(const PRJProperty& a, const PRJProperty& b) {
  const AttributeClass* const type = findAttributeClass(a.getTypeCode());
  return type && type->isEqual(a, b) && refersAlike(a, b);
}

// Stored projects know the built-in thermal attributes by their names alone, so nothing else may have these.
bool fitsItsName(const PRJThermalP& thermal) {
  // An ordinary name passes with any values. For a built-in name a reference attribute is made
  // with the one model allowed, so the conducting name with `powerPerArea` is refused.
  if (!thermal.isBuiltIn()) return true;
  const bool conducts = thermal.hasName(PRJThermalP::conductingName);
  ThermalAttributeRecord record;
  initThermalRecord(record, thermal.getName()).thermalModel =
      conducts ? ThermalModel::conduction : ThermalModel::powerPerArea;
  return thermal.isEqual(PRJThermalP(record));
}

}  // namespace

FindAttribute ProjectAttributes::references(const SerialTranslationMap* translation) const {
  if (!translation) {
    return [this](const EntityRecord& identity, uint32_t type) { return library_.find(identity.serial, type); };
  }
  // The function keeps the pointer to the map, which must therefore outlive it. With an entry from
  // serial 5 to serial 9, a request for 5 tries 9 first, and falls back to 5 when no attribute of
  // that type has 9.
  return [this, translation](const EntityRecord& identity, uint32_t type) {
    const auto found = translation->find(identity.serial);
    PRJProperty* const here = found == translation->end() ? nullptr : library_.find(found->second.serial, type);
    return here ? here : library_.find(identity.serial, type);
  };
}

// Creating

int ProjectAttributes::createAttribute(TypedAttributeRecord& record, const SerialTranslationMap* translation) {
  state_.modified = 1;
  if (!isForHost(record.type)) return state_.fail(ProjectStatus::unsupportedAttribute);
  // For a reused attribute `isDone` is false: the host gets 0 and the observer hears nothing, yet
  // the record now carries the serial of that attribute.
  const Result result = createFromRecord(record, translation);
  if (result.isDone && state_.observer) state_.observer->attributeAdded(*result.attribute);
  return result.isDone;
}

ProjectAttributes::Result ProjectAttributes::createFromRecord(TypedAttributeRecord& record,
                                                              const SerialTranslationMap* translation) {
  if (!isSupported(record.type)) return state_.fail(ProjectStatus::unsupportedAttribute), Result();
  if (!isFinite(record)) return state_.fail(ProjectStatus::missing), Result();
  const zynserial serial = record.get<EntityRecord>().serial;
  PRJProperty* const known = library_.find(serial, record.type);

  TypedAttributeRecord wanted = record;
  if (known) writeSerial(wanted, {});  // a new attribute never shares its serial
  // The rules compare attributes, not records, so the candidate is made before reuse is decided.
  // If another is reused, it is dropped without having been in the library.
  auto candidate = findAttributeClass(record.type)->make(wanted, references(translation));
  if (record.type == AttributeType::thermal && !fitsItsName(static_cast<const PRJThermalP&>(*candidate))) {
    return state_.fail(ProjectStatus::builtInThermal), Result();
  }
  // This tests the serial that came with the record, since the one in `wanted` may have been
  // cleared. Without a serial nothing is reused, even if an equal attribute exists.
  if (!ZYNSerial(serial).isInvalid()) {
    if (PRJProperty* const reused = findReused(known, *candidate)) {
      writeSerial(record, reused->getSerial());
      return {reused};
    }
  }
  PRJProperty& made = *library_.add(std::move(candidate));
  record.set(made.getIdentity());
  if (made.getTypeCode() == AttributeType::thermal) keepBuiltIn(static_cast<PRJThermalP&>(made));
  return {&made, true};
}

// `known` is the attribute that has the serial of the candidate's record.
PRJProperty* ProjectAttributes::findReused(PRJProperty* known, const PRJProperty& candidate) {
  const bool hasSameName = known && known->hasName(candidate.getName());
  switch (findAttributeRule(candidate.getTypeCode())->reuse) {
    case Reuse::serialWithReason:
      // The status only explains the reuse: `known` is returned all the same. When nothing has the
      // serial, no status is set and a new attribute follows.
      if (known) {
        state_.fail(!hasSameName                        ? ProjectStatus::nameDiffers
                    : hasSameContent(*known, candidate) ? ProjectStatus::equalExists
                                                        : ProjectStatus::contentDiffers);
      }
      [[fallthrough]];
    case Reuse::serial:
      return known;
    case Reuse::serialAndName:
      // A known serial under another name gives null, so the record becomes a new attribute with a
      // serial of its own.
      return hasSameName ? known : nullptr;
    case Reuse::equalOfName:
      // The serial does not decide here. If its attribute differs in name or content, another one
      // equal in both may still be reused.
      if (!hasSameName || !hasSameContent(*known, candidate)) return findDuplicate(candidate);
      state_.fail(ProjectStatus::equalExists);
      return known;
  }
  return nullptr;
}

void ProjectAttributes::keepBuiltIn(PRJThermalP& thermal) {
  if (thermal.hasName(PRJThermalP::conductingName)) conducting_ = &thermal;
  if (thermal.hasName(PRJThermalP::nonConductingName)) nonConducting_ = &thermal;
}

// Reading and changing

int ProjectAttributes::getAttributeRecord(const zynserial& serial, uint32_t type, TypedAttributeRecord& record) {
  // Reading asks only for a supported type, so types that the host may not create can be read as
  // well.
  if (!isSupported(type)) return state_.fail(ProjectStatus::unsupportedAttribute);
  const PRJProperty* const attribute = library_.find(serial, type);
  if (!attribute) return state_.fail(ProjectStatus::missing);
  attribute->fillRecord(record);
  return 1;
}

int ProjectAttributes::setAttributeRecord(const zynserial& serial, const TypedAttributeRecord& record) {
  state_.modified = 1;
  if (!isForHost(record.type)) return state_.fail(ProjectStatus::unsupportedAttribute);
  const Result result = setFromRecord(serial, record);
  state_.attributeChanged(record.type, result.attribute);
  if (result.attribute && state_.observer) {
    zyndata::DataChangeRecord changes;
    changes.addChangedAttribute(static_cast<int32_t>(record.type));
    if (record.type == AttributeType::gridConstraint) changes.mark(zyndata::Change::gridConstraint);
    state_.observer->attributeRecordChanged(*result.attribute, changes);
  }
  return result.isDone;
}

ProjectAttributes::Result ProjectAttributes::setFromRecord(const zynserial& serial,
                                                           const TypedAttributeRecord& record) {
  if (!isSupported(record.type)) return state_.fail(ProjectStatus::unsupportedAttribute), Result();
  PRJProperty* const attribute = library_.find(serial, record.type);
  if (!attribute || !isFinite(record)) return state_.fail(ProjectStatus::missing), Result();
  if (record.type == AttributeType::thermal) {
    // The attribute is returned without `isDone`, which tells a refused change from a missing
    // attribute.
    if (!setThermal(static_cast<PRJThermalP&>(*attribute), record)) return {attribute};
  } else if (record.type != AttributeType::source) {  // its options are changed one by one
    findAttributeClass(record.type)->set(*attribute, record, references());
  }
  // The name is set last and for every type, so for a source it is all that changes here.
  attribute->setName(std::string(record.get<EntityRecord>().getName()).c_str());
  return {attribute, true};
}

void ProjectAttributes::adoptBuiltIns() {
  const AttributeList& thermals = library_.list(AttributeType::thermal);
  // Relies on the order of the library: the conducting one first, the other second. Once
  // `conducting_` is set, nothing is adopted any more.
  if (conducting_ || thermals.size() < 2) return;
  conducting_ = static_cast<PRJThermalP*>(thermals.at(0));
  nonConducting_ = static_cast<PRJThermalP*>(thermals.at(1));
}

// A built-in thermal attribute takes a new name, but no other values.
bool ProjectAttributes::setThermal(PRJThermalP& thermal, const TypedAttributeRecord& typed) {
  adoptBuiltIns();
  const auto record = typed.get<ThermalAttributeRecord>();
  auto* const transient = library_.find<PRJTransientP>(record.transient.serial);
  // Applies to any thermal attribute, so an ordinary one cannot take a built-in name without the
  // matching values.
  if (!fitsItsName(PRJThermalP(record, transient))) return state_.fail(ProjectStatus::builtInThermal);
  // Must come before the test for built-ins: unchanged values succeed, and the caller can then set
  // the new name.
  if (thermal.getTransient() == transient && thermal.equalsRecord(record)) return true;
  if (&thermal == conducting_.get() || &thermal == nonConducting_.get()) {
    return state_.fail(ProjectStatus::builtInThermal);
  }
  findAttributeClass(AttributeType::thermal)->set(thermal, typed, references());
  return true;
}

// Deleting and copying

int ProjectAttributes::deleteAttribute(const zynserial& serial, uint32_t type) {
  state_.modified = 1;
  PRJProperty* const attribute = library_.find(serial, type);
  if (!attribute) return state_.fail(ProjectStatus::missing);
  // The observer is told before the uses are counted, so a use that it gives up in this call no
  // longer prevents the removal.
  if (state_.observer) state_.observer->attributeRemoving(*attribute);
  if (attribute->getUseCount() > 0) {
    const bool isBuiltIn = PRJThermalP::isBuiltInName(attribute->getName());
    return state_.fail(isBuiltIn ? ProjectStatus::builtInThermal : ProjectStatus::attributeInUse);
  }
  library_.remove(*attribute);
  return 1;
}

void ProjectAttributes::purgeUnusedAttributes(uint32_t type) {
  for (const AttributeRule& rule : attributeRules) {
    // Unlike the other operations, this marks the project modified only when something was
    // removed.
    if ((type == 0 || type == rule.type) && library_.removeUnused(rule.type) > 0) state_.modified = 1;
  }
}

PRJProperty* ProjectAttributes::addAttributeCopy(const PRJProperty& original) {
  state_.modified = 1;
  std::unique_ptr<PRJProperty> copy = asAttribute(original.clone());
  if (!copy) return nullptr;
  // A copy that still counts as the same entity gets a new serial, as the library finds attributes
  // by type and serial.
  if (copy->isSameEntity(original)) copy->makeNewSerial();
  if (const PRJNotes* const notes = original.getNotes()) copy->setNotes(notes->duplicate());
  return library_.add(std::move(copy));
}

void ProjectAttributes::takeAll(ProjectAttributes& other) {
  // Without this test, a call on itself would clear its own built-in thermals.
  if (this == &other) return;
  // Cleared before the move, so that the other project does not go on pointing at attributes that
  // are now kept here.
  other.conducting_ = other.nonConducting_ = {};
  library_.takeAll(other.library_);
}

// Comparing

PRJProperty* ProjectAttributes::findDuplicate(const PRJProperty& candidate) {
  const AttributeList& list = library_.list(candidate.getTypeCode());
  // A control is matched by name alone, and no status is set for it.
  if (candidate.getTypeCode() == AttributeType::control) return list.findByName(candidate.getName());
  PRJProperty* const found = list.findByName(
      candidate.getName(), [&](const PRJProperty& attribute) { return hasSameContent(attribute, candidate); });
  if (found) state_.fail(ProjectStatus::equalExists);
  return found;
}

bool ProjectAttributes::isDistinct(const PRJProperty& a, const PRJProperty& b) {
  if (!a.hasName(b.getName()) || !hasSameContent(a, b)) return true;
  // The answer of `fail` serves as the false result, so the status also names the equal attribute
  // as the reason.
  return state_.fail(ProjectStatus::equalExists);
}

bool ProjectAttributes::findEqualForRecord(TypedAttributeRecord& record) const {
  if (!isSupported(record.type)) return false;
  // This candidate serves only for the comparison and never enters the library. The first match in
  // the list's order wins.
  const auto candidate = findAttributeClass(record.type)->make(record, references());
  for (const PRJProperty* const attribute : library_.all(record.type)) {
    if (!hasSameContent(*attribute, *candidate)) continue;
    writeSerial(record, attribute->getSerial());
    return true;
  }
  return false;
}

int ProjectAttributes::findOrCreateAttribute(TypedAttributeRecord& record) {
  state_.modified = 1;
  const AttributeRule* const rule = findAttributeRule(record.type);
  if (rule && rule->isSoughtByContent && findEqualForRecord(record)) return 1;
  // Answers 0 also when the record's serial led to an attribute that is reused; the record then
  // has its serial.
  return createFromRecord(record).isDone;
}
