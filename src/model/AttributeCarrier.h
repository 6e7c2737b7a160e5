// What hangs on a positioned object: attributes, groups and grid constraints, and how data sets show and change them.
// This is the part of PRJTransfObj that deals with them; nothing else derives from it.
//
// A class says what it carries in a table of `AttachRule`, which geometry/Primitive.h hands to the operations here. A
// type without a row is refused. Face 0 is the whole object, the others are those of `Placement`.
#pragma once

#include <array>
#include <cstdint>
#include <map>

#include "model/AttachRule.h"
#include "model/IProperty.h"
#include "model/PRJEntity.h"
#include "model/PRJGroup.h"

class GridConstIF;

namespace zyndata {
class AttachmentDataSet;
class AttachmentProperty;
class AttachmentPropertyGroup;
class AttributeResolver;
class DataChangeRecord;
class GridConstraintProperty;
}  // namespace zyndata

class AttributeCarrier : public PRJEntity {
 public:
  // Attributes by type and face.
  virtual bool canAttachAttribute(uint32_t type, int face = 0) const;
  virtual bool attachAttribute(Interface::IProperty& attribute, int face = 0);
  virtual bool detachAttribute(uint32_t type, int face = 0);
  virtual Interface::IProperty* getAttribute(uint32_t type, int face = 0) const;
  virtual int getAttributeOrigin(uint32_t type, int face = 0) const;  // an AttributeOrigin
  virtual void setInheritedMaterial(Interface::IProperty* material);  // by the parent
  virtual void propagateInheritedMaterial() {}                        // to the content, if there is any
  // By the part that made the object; null takes it back. What the object has of its own comes first, on all its faces
  // when it is for all.
  virtual void setInherited(uint32_t type, Interface::IProperty* attribute, int face = 0);
  virtual void setInheritedGroup(GroupKind kind, PRJGroup* group);

  template <class A>  // the attribute's own class; null when it is another one
  A* getAttributeAs(uint32_t type, int face = 0) const {
    return dynamic_cast<A*>(getAttribute(type, face));
  }
  // Attaches, or detaches for null.
  void setAttribute(uint32_t type, Interface::IProperty* attribute, int face = 0) {
    attribute ? attachAttribute(*attribute, face) : detachAttribute(type, face);
  }
  bool hasAttributeOfType(uint32_t type) const;  // on any face
  bool collectFaceAttributes(uint32_t type, std::map<int, Interface::IProperty*>& byFace) const;
  // A face's attribute that hangs on the object itself; null where the material brings it, or the parent.
  Interface::IProperty* getOwnAttribute(uint32_t type, int face) const;
  struct Attachment {
    Interface::IProperty* attribute;
    bool inherited;  // a material that the parent hands down
  };
  Attachment getAttachmentFor(uint32_t type) const;  // of the whole object

  // Groups.
  virtual bool canJoin(GroupKind kind) const { return attachments().hasKind(keyOf(kind)); }
  virtual void join(PRJGroup& group) { attachments().attach(&group, keyOf(group.getKind()), "object"); }
  virtual void leave(GroupKind kind) { attachments().detach(keyOf(kind), "object"); }
  // Whether it may be in a cold and in a hot aisle at once.
  virtual bool allowsColdAndHotAisle() const { return false; }
  virtual bool allowsColdAndHotAisleSub() const { return false; }
  PRJGroup* getGroup(GroupKind kind) const;

  // Grid constraints, one for each axis and analysis. `mode` is an availability mask, of which only the electromagnetic
  // analysis alone makes a difference.
  virtual bool canHaveGridConstraint() const { return true; }
  virtual void attachGridConstraint(Interface::IProperty& constraint, int axis);
  virtual void detachGridConstraint(int axis, uint32_t mode);
  // The constraint that a smart part hands to the primitives it makes. It counts in place of their own.
  virtual Interface::IProperty* getOwnerGridConstraint(int /*axis*/, uint32_t /*mode*/) const { return nullptr; }
  void replaceGridConstraint(Interface::IProperty& constraint, int axis);
  Interface::IProperty* getGridConstraintAttribute(int axis, uint32_t mode) const;
  GridConstIF* getGridConstraint(int axis, uint32_t mode) const;
  // For the running product, by axis index; an entry that is there already stays.
  bool collectGridConstraints(std::array<GridConstIF*, 3>& constraints) const;

  // Whether the object's sheet offers an attribute of that type, for the whole object or on one of its faces 1 to 7.
  virtual bool offersAttribute(uint32_t type, int face = 0) const;
  void offerAttachments(zyndata::AttachmentDataSet& set) const;

  // All of them as settings. Applying gives the previous ones to `previous`, and tells the resolver of the settings.
  void fillAttachmentDataSet(zyndata::AttachmentDataSet& set);
  void applyAttachmentDataSet(zyndata::AttachmentDataSet& next, zyndata::AttachmentDataSet& previous,
                              zyndata::DataChangeRecord& record);

  // An attribute by face: the choice for all faces at once, and that of each.
  virtual void getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group);
  virtual bool applyFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& next,
                                   zyndata::AttachmentPropertyGroup& previous);
  // An attribute of the whole object, whatever data set the setting stands in. True when something changed; the caller
  // marks the record. Choosing the material that is handed down changes nothing, but undo makes it the object's own
  // again.
  bool exchangeAttachment(zyndata::AttachmentProperty& next, zyndata::AttachmentProperty& previous,
                          bool isUndo = false);
  // An attribute that this object has as a whole where others have it by face.
  void fillAttachmentProperty(uint32_t type, zyndata::AttachmentPropertyGroup& group);
  bool applyAttachmentProperty(uint32_t type, zyndata::AttachmentPropertyGroup& next,
                               zyndata::AttachmentPropertyGroup& previous);
  // Makes the slope's own attribute that of the whole object.
  Interface::IProperty* promoteFaceSevenAttachment(uint32_t type, zyndata::AttachmentPropertyGroup& group);
  void fillGridConstraintProperty(zyndata::GridConstraintProperty& group);
  bool applyGridConstraintProperty(zyndata::GridConstraintProperty& next, zyndata::GridConstraintProperty& previous,
                                   zyndata::DataChangeRecord& record);
  void applyAxisGridConstraint(zyndata::GridConstraintProperty& next, zyndata::GridConstraintProperty& previous,
                               Interface::IProperty* attribute, int axis, bool notify);
  // Attaches, or detaches for null, and tells the resolver. False: the object does not carry that type.
  bool notifyAttachmentChange(Interface::IProperty* attribute, uint32_t type, zyndata::AttributeResolver* resolver,
                              int face);

 protected:
  AttributeCarrier();
  explicit AttributeCarrier(const EntityRecord& record);
  AttributeCarrier(const AttributeCarrier& other);  // with what hangs on it, but without what its parent handed down
  AttributeCarrier& operator=(const AttributeCarrier& other);

  // Takes the changed attribute of a type that the object carries. For a class whose attributes depend on each other.
  virtual void applyAttachment(uint32_t type, zyndata::AttachmentDataSet& next, zyndata::AttachmentDataSet& previous,
                               zyndata::DataChangeRecord& record);
  // The row of a type, in the table of the class or of its bases; null: not carried.
  virtual const AttachRule* findAttachRule(uint32_t /*type*/) const { return nullptr; }
  virtual bool attachesByFace() const { return false; }  // whether any row does
  virtual AttachFace faceKey(int face) const;
  virtual bool isDeactivated() const = 0;

  static constexpr AttachKind keyOf(GroupKind kind) { return groupKeys[static_cast<std::size_t>(kind)]; }
};
