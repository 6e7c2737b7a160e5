// The choice of one attribute of a type: a material, a surface finish, a source. Offered are "noAttachment", unless one
// is required, and all attributes of the type that the project has at that moment. An attribute that the object
// inherits stands first, in brackets; choosing that entry or "noAttachment" leaves the object without one of its own.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/DataSet.h"
#include "data/ListedChoice.h"
#include "data/References.h"

namespace zyndata {

class AttachmentProperty : public Cloned<AttachmentProperty, ListedChoice<NamedId>> {
 public:
  // `type` is an AttributeType. In a data set, with that data set's resolver.
  AttachmentProperty(DataSet& owner, unsigned id, std::string_view name, unsigned type);
  // Stands alone: table cells, search lists.
  AttachmentProperty(unsigned id, std::string_view name, unsigned type, AttributeResolver* resolver);

  bool inherited = false;  // shown, but not the object's own
  bool attachmentRequired = false;
  bool enabled = true;  // for the controller's data set

  // From the model. The first load wins; a reload always does.
  void initAttachment(const Interface::IProperty* attribute, bool inherited);
  void reloadAttachment(const Interface::IProperty* attribute, bool inherited);
  void loadAttachmentId(const PropertyId& attachment, bool inherited);

  // As a change.
  void setAttachment(const Interface::IProperty* attribute, bool inherited);
  void setAttachmentId(const PropertyId& attachment, bool inherited);

  bool getModifiedAttachment(Interface::IProperty*& attribute) const;  // null: none of the object's own
  Interface::IProperty* getAttachment() const { return attachment_.getAttribute(); }
  const PropertyId& getAttachmentId() const { return attachment_; }
  AttributeResolver* getAttributeResolver() const { return attachment_.getResolver(); }

  bool valueEquals(const Property& other) const override;
  bool copyValue(const Property& from) override;

  // For property sheets that keep the last list on show.
  void updateChoiceIndex() { value = positionOf(attachment_.getId()); }
  std::string getChosenName(bool& attached) const;

 protected:
  std::vector<NamedId> list(unsigned& chosen) const override;
  void choose(const NamedId& entry) override;
  std::optional<std::vector<NamedId>> find(std::string_view name) const override;
  bool countsFirstLast() const override { return inherited && getAttachment(); }  // the entry in brackets

 private:
  PropertyId attachment_;
};

// The entry for the whole object beside those for its faces or directions. Marked as changed while it is empty, it
// stays as it is, so that theirs are applied.
class TopLevelAttachmentProperty : public Cloned<TopLevelAttachmentProperty, AttachmentProperty> {
 public:
  using Cloned::Cloned;
  void markModified() override;
};

// An attachment in an object's list of fields.
void load(AttachmentProperty& setting, Interface::IProperty* field);
void keep(AttachmentProperty& setting, Interface::IProperty* field);
bool take(const AttachmentProperty& setting, Interface::IProperty*& field);

}  // namespace zyndata
