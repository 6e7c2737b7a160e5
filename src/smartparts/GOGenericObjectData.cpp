// How smart parts show their values in a data set and take them back.
#include "data/DataChangeRecord.h"
#include "datasets/LocationDataSet.h"
#include "smartparts/GOGenericObject.h"
#include "smartparts/GroupMembership.h"

using zyndata::AttachmentPropertyGroup;

// Groups exist only in the data set of a location, so any other kind of data set goes straight to
// the base class.
void GOGenericObject::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::LocationDataSet*>(&all)) exchangeGroups(x, *set, *this);
  PRJComposite::exchange(x, all);
}

// Size and collapse are the business of the part's own settings.
void GOGenericObject::offerSettings(zyndata::LocationDataSet& set) const {
  // The base class goes first, because the lines below withdraw some of what it offers.
  PRJComposite::offerSettings(set);
  set.size.setValid(false);
  if (!canCollapse()) set.collapse.setValid(false);
  if (canJoinGroups(*this)) offerGroups(set, *this);
}

// Face 0 is offered whether or not the part shows faces. Faces 1 to 6 need showsFaces, and the
// base class may still refuse either.
bool GOGenericObject::offersAttribute(uint32_t type, int face) const {
  return (face == 0 || (showsFaces() && face <= 6)) && PRJComposite::offersAttribute(type, face);
}

void GOGenericObject::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                   zyndata::DataChangeRecord& record) {
  // This object is made before the base class applies the new values and lives until after
  // rebuildLater, so it spans the whole change.
  const GroupChanges groups(*this, record);
  PRJComposite::applyDataSet(next, previous, record);
  rebuildLater();
}

// A part that shows no faces has one setting for the whole. applyFaceAttributes makes the same
// choice, and both must agree, or values would be read one way and written the other.
void GOGenericObject::getFaceAttributes(uint32_t type, AttachmentPropertyGroup& group) {
  showsFaces() ? PRJComposite::getFaceAttributes(type, group) : fillAttachmentProperty(type, group);
}

bool GOGenericObject::applyFaceAttributes(uint32_t type, AttachmentPropertyGroup& next,
                                          AttachmentPropertyGroup& previous) {
  return showsFaces() ? PRJComposite::applyFaceAttributes(type, next, previous)
                      : applyAttachmentProperty(type, next, previous);
}

void GOGenericObject::exchangePiece(zyndata::Exchange& x, zyndata::AttachmentProperty& setting, AttachKind kind,
                                    AttachFace piece) {
  // The first function reads what hangs on the piece now, or null; the second is given the choice.
  // Both capture by reference, so they may be used only while this call lasts.
  x(setting, zyndata::Access{[&] {
                               PRJEntity* const attached = attachments().find(kind, piece);
                               return attached ? attached->asProperty() : nullptr;
                             },
                             [&](Interface::IProperty* chosen) { attachToPiece(setting, chosen, kind, piece); }});
}

void GOGenericObject::attachToPiece(const zyndata::AttachmentProperty& setting, Interface::IProperty* chosen,
                                    AttachKind kind, AttachFace piece) {
  // The resolver hears of the change before the attachment is replaced. For a detachment there is
  // no attribute to ask for its type, so the type comes from the setting.
  if (zyndata::AttributeResolver* const resolver = setting.getAttributeResolver()) {
    const uint32_t type = setting.getAttachmentId().getTypeCode();
    chosen ? resolver->notifyAttached(*chosen, *this, 0, 0) : resolver->notifyDetached(*this, type, 0, 0);
  }
  // A null detaches what was there. The primitives are made anew later, since attributeChanged is
  // not called for pieces.
  attachments().attach(chosen ? &chosen->entity() : nullptr, kind, piece);
  rebuildLater();
}
