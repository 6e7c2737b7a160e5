/*
 * Holds a reference to one attribute, together with whether it is inherited, and offers the
 * attributes to choose from. Values from the model come in through the init, reload and load
 * methods, which mark the setting as loaded; the set methods mark it as changed, and that is what
 * getModifiedAttachment reports. For the user, list builds the entries, find looks one up by name
 * and choose takes it over.
 */
#include "data/AttachmentProperty.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace zyndata {

AttachmentProperty::AttachmentProperty(DataSet& owner, unsigned id, std::string_view name, unsigned type)
    : Cloned(owner, id, name, ValueType::attachment), attachment_(owner.getAttributeResolver(), type) {}

AttachmentProperty::AttachmentProperty(unsigned id, std::string_view name, unsigned type, AttributeResolver* resolver)
    : Cloned(id, name, ValueType::attachment), attachment_(resolver, type) {}

void AttachmentProperty::initAttachment(const Interface::IProperty* attribute, bool inherits) {
  // A second call changes neither the attribute nor the inherited flag: after A was loaded, B is
  // ignored.
  if (!isLoaded()) reloadAttachment(attribute, inherits);
}

void AttachmentProperty::reloadAttachment(const Interface::IProperty* attribute, bool inherits) {
  attachment_.setAttribute(attribute);
  inherited = inherits;
  markLoaded();
}

void AttachmentProperty::loadAttachmentId(const PropertyId& attachment, bool inherits) {
  attachment_.assignFrom(attachment);
  inherited = inherits;
  markLoaded();
}

void AttachmentProperty::setAttachment(const Interface::IProperty* attribute, bool inherits) {
  attachment_.setAttribute(attribute);
  inherited = inherits;
  markChanged();
}

void AttachmentProperty::setAttachmentId(const PropertyId& attachment, bool inherits) {
  attachment_.assignFrom(attachment);
  inherited = inherits;
  markChanged();
}

bool AttachmentProperty::getModifiedAttachment(Interface::IProperty*& attribute) const {
  // The caller's pointer stays untouched without a change, so null is a real result: the object
  // shall have no attribute of its own.
  if (!isModified()) return false;
  attribute = inherited ? nullptr : getAttachment();
  return true;
}

bool AttachmentProperty::valueEquals(const Property& other) const {
  const auto* attachment = sameKind(*this, other);
  // The inherited flag is left out of the comparison; whoever cares about it has to compare it as
  // well, as membersAgree does in the groups.
  return attachment && attachment_.hasSameId(attachment->attachment_);
}

bool AttachmentProperty::copyValue(const Property& from) {
  const auto* other = sameKind(*this, from);
  if (!other || !Cloned::copyValue(from)) return false;
  attachment_.assignFrom(other->attachment_);
  inherited = other->inherited;
  return true;
}

std::vector<NamedId> AttachmentProperty::list(unsigned& chosen) const {
  std::vector<NamedId> attributes;
  if (const AttributeResolver* resolver = getAttributeResolver()) {
    attributes = resolver->listAttributes(attachment_.getTypeCode(), attachment_.getId());
  }
  const auto attached = std::find_if(attributes.begin(), attributes.end(),
                                     [&](const NamedId& attribute) { return attribute.id == attachment_.getId(); });

  std::vector<NamedId> entries;
  entries.reserve(attributes.size() + 2);
  // Both leading entries carry the id 0, so that choose leaves the object without an attribute of
  // its own, whichever of them is taken.
  if (inherited && attached != attributes.end()) entries.push_back({0, "[" + attached->name + "]"});
  if (!attachmentRequired) entries.push_back({0, std::string(noAttachment)});
  chosen = attachmentRequired ? noChoice : 0;
  if (!inherited && attached != attributes.end()) {
    // The size is still that of the leading entries alone, so this has to come before the
    // attributes are moved in. With "noAttachment" in front and B second among A, B and C, the
    // position is 1 + 1 = 2.
    chosen = static_cast<unsigned>(entries.size() + (attached - attributes.begin()));
  }
  std::move(attributes.begin(), attributes.end(), std::back_inserter(entries));
  return entries;
}

std::optional<std::vector<NamedId>> AttachmentProperty::find(std::string_view name) const {
  const AttributeResolver* const resolver = getAttributeResolver();
  // A name in brackets is not searched for while the attribute is inherited. The empty optional
  // differs from an empty list, which says that the search found nothing.
  if (!resolver || (inherited && name.starts_with('['))) return {};
  std::vector<NamedId> entries = resolver->findAttributes(attachment_.getTypeCode(), name, attachment_.getId());
  // Stands in front, before any attribute that happens to bear the same name.
  if (!attachmentRequired && name == noAttachment) entries.insert(entries.begin(), {0, std::string(name)});
  return entries;
}

void AttachmentProperty::choose(const NamedId& entry) {
  // Type and resolver stay; the id alone changes. Any choice ends the inheritance, even that of
  // the same attribute, and this method does not mark the change itself.
  attachment_ = PropertyId(attachment_.getResolver(), attachment_.getTypeCode(), entry.id);
  inherited = false;
}

std::string AttachmentProperty::getChosenName(bool& attached) const {
  std::string name;
  attached = hasValue() && getAttachment();
  if (hasValue()) getValueString(name);
  return name;
}

void TopLevelAttachmentProperty::markModified() {
  if (getAttachment()) Cloned::markModified();
}

// What stands in an object's own field is not inherited, hence false. As the first load wins,
// loading again does not overwrite the setting.
void load(AttachmentProperty& setting, Interface::IProperty* field) { setting.initAttachment(field, false); }

void keep(AttachmentProperty& setting, Interface::IProperty* field) { setting.setAttachment(field, false); }

bool take(const AttachmentProperty& setting, Interface::IProperty*& field) {
  return setting.getModifiedAttachment(field);
}

}  // namespace zyndata
