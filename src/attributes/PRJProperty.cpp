/*
 * Gives attributes their shared behaviour: identity, exchange with data sets, and attachments.
 * Changes of name or serial pass through changeIdentity, which keeps the library's list in step.
 * Filling and applying a data set both start here, while derived classes extend exchange and call
 * this one for the name.
 */
#include "attributes/PRJProperty.h"

#include "attributes/AttributeList.h"
#include "attributes/PRJTransientP.h"
#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/AttributeDataSet.h"
#include "model/PRJNotes.h"
#include "model/ZYNVisitor.h"

using zyndata::Access;
using zyndata::AttributeDataSet;

// Takes the attribute out of its list before the change and enters it again afterwards, so the
// list never holds it under an outdated identity. Without a list just the change runs.
template <class Change>
void PRJProperty::changeIdentity(const Change& change) {
  AttributeList* const list = library_.list;
  if (list) list->forget(*this);
  change();
  if (list) list->enter(*this);
}

PRJProperty& PRJProperty::operator=(const PRJProperty& other) {
  // Copies the entity part alone; library_ keeps its value, so the attribute stays in its own
  // list.
  changeIdentity([&] { PRJEntity::operator=(other); });
  return *this;
}

void PRJProperty::setName(const char* name) {
  changeIdentity([&] { PRJEntity::setName(name); });
}

void PRJProperty::setSerial(const ZYNSerial& serial) {
  changeIdentity([&] { PRJEntity::setSerial(serial); });
}

void PRJProperty::accept(ZYNVisitor& visitor) {
  if (isOpenTo(visitor)) visitor.visitPRJProperty(*this);
}

void PRJProperty::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<AttributeDataSet*>(&all);
  if (!set) return;
  zyndata::fill(*this, *set);
  // Comes after the fill, so that visibility can follow from the values just filled in.
  set->updateVisibility();
  if (const PRJNotes* const notes = getNotes()) set->getNoteDataSet().note.initValue(notes->getText());
  if (isBuiltIn()) set->setForceChangedAll(true);
}

void PRJProperty::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<AttributeDataSet*>(&next);
  auto* const old = dynamic_cast<AttributeDataSet*>(&previous);
  // Built-in attributes ignore edits altogether, notes included.
  if (!now || !old || isBuiltIn()) return;
  zyndata::apply(*this, *now, *old, record);
  valuesChanged();
  exchangeNotes(*this, now->getNoteDataSet(), old->getNoteDataSet());
}

void PRJProperty::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  auto* const set = dynamic_cast<AttributeDataSet*>(&all);
  if (!set) return;
  const Access name{[this] { return std::string(getName()); },
                    [this](const std::string& text) {
                      const bool valid = isValidName(text);
                      // Goes through setName so that the list is updated too. An invalid name is
                      // refused and the old one stays.
                      if (valid) setName(text.c_str());
                      return valid;
                    }};
  if (getTypeCode() == AttributeType::fluid) {
    x(set->name, name, zyndata::Change::attribute);
  } else {
    x(set->name, name);
  }
}

PRJTransientP* PRJProperty::getTransient(AttachFace face) const {
  // Null when nothing is attached or the attached entity is of another type.
  return dynamic_cast<PRJTransientP*>(attachments().find("transient", face));
}

void PRJProperty::attachTransient(PRJTransientP* transient, AttachFace face) {
  attachments().attach(transient, "transient", face);
}

void PRJProperty::applyTransientAttachment(const zyndata::AttachmentProperty& next,
                                           zyndata::AttachmentProperty& previous) {
  Interface::IProperty* chosen = nullptr;
  // A null choice that counts as modified means detach, so the return value decides here and not
  // the pointer.
  if (!next.getModifiedAttachment(chosen)) return;
  // Must come before attachChosen, which replaces the transient that is saved here.
  previous.setAttachment(getTransient(), false);
  attachChosen(chosen, next, "transient", "property");
}

void PRJProperty::exchangeAttached(zyndata::Exchange& x, zyndata::AttachmentProperty& setting, AttachKind kind,
                                   AttachFace face) {
  x(setting, Access{[&] {
                      PRJEntity* const attached = attachments().find(kind, face);
                      return attached ? attached->asProperty() : nullptr;
                    },
                    [&](Interface::IProperty* chosen) { attachChosen(chosen, setting, kind, face); }});
}

void PRJProperty::attachChosen(Interface::IProperty* chosen, const zyndata::AttachmentProperty& setting,
                               AttachKind kind, AttachFace face) {
  // The resolver, if there is one, is told before the attachment itself changes. With nothing
  // chosen, the type of what is detached comes from the setting's id.
  if (zyndata::AttributeResolver* const resolver = setting.getAttributeResolver()) {
    if (chosen) {
      resolver->notifyAttached(*chosen, *this, 0, 0);
    } else {
      resolver->notifyDetached(*this, setting.getAttachmentId().getTypeCode(), 0, 0);
    }
  }
  // A null entity is passed on when nothing is chosen, for the same kind and face.
  attachments().attach(chosen ? &chosen->entity() : nullptr, kind, face);
}

std::unique_ptr<PRJProperty> asAttribute(std::unique_ptr<Interface::IProperty> made) {
  auto* const attribute = dynamic_cast<PRJProperty*>(made.get());
  // Ownership moves only if the cast succeeds. Otherwise made still owns the object and destroys
  // it, and the caller gets null.
  if (attribute) made.release();
  return std::unique_ptr<PRJProperty>(attribute);
}
