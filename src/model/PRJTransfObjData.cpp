// How a positioned object shows its values in a location data set and takes them back.
#include <string>
#include <vector>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "data/TypeCode.h"
#include "datasets/LocationDataSet.h"
#include "model/IProperty.h"
#include "model/PRJComposite.h"
#include "model/PRJNotes.h"

using zyndata::Access;
using zyndata::Change;
using zyndata::DataChangeRecord;
using zyndata::LocationDataSet;

namespace zyndata {

// Holds a heap copy of the object's record and hands over the matching delete with it. The serial
// is cleared, so the copy does not carry the object's own. A null object changes nothing: a record
// held from before stays.
void GeometryDataSet::keepRecord(HeldRecord& held, PRJTransfObj* object, bool global) {
  if (!object) return;
  held = HeldRecord(new ObjectRecord(object->getObjectRecord(global)), [](ObjectRecord* record) { delete record; });
  held->identity.serial = {};
}

// Clears the serial in both held records; a slot that holds none is skipped.
void GeometryDataSet::clearObjectRecordKeys() {
  for (HeldRecord* held : {&objectRecord_, &secondObjectRecord_}) {
    if (*held) (*held)->identity.serial = {};
  }
}

bool GeometryDataSet::isObjectRecordCollapsed() const { return objectRecord_ && objectRecord_->collapsedTo != 0; }

}  // namespace zyndata

namespace {

// A placement that a command kept as a record, as a row of its own: it is always taken. Its undo is the exact place.
struct RecordedPlace {
  const Transform3D& transform;
};
// The row only refers to the record's transform, so there is no value to load into it and none to
// keep from it.
void load(const RecordedPlace&, const Transform3D&) {}
void keep(const RecordedPlace&, const Transform3D&) {}
// Returns true without comparing, so the placement counts as taken even where it equals the
// present one.
bool take(const RecordedPlace& place, Transform3D& field) {
  field = place.transform;
  return true;
}

// An object takes only what it offers, also from the data set of one that offers more. That data set is the caller's,
// who may mean it for several objects, so all that was switched off comes on again.
class OnlyOffered {
 public:
  // Switches off each setting of next that is on while its counterpart in offered is off. One that
  // was off already is not noted, or the destructor would switch it on; one without a counterpart
  // in offered stays on.
  OnlyOffered(const LocationDataSet& next, const LocationDataSet& offered) {
    if (next.holdsPrevious) return;  // what was offered then
    std::vector<zyndata::Property*> settings;
    next.getProperties(settings);
    for (zyndata::Property* const setting : settings) {
      const zyndata::Property* const own = offered.getProperty(setting->propertyId);
      if (!setting->valid || !own || own->valid) continue;
      setting->valid = false;
      withheld_.push_back(setting);
    }
  }
  // The noted pointers come from next, so that data set has to outlive this object.
  ~OnlyOffered() {
    for (zyndata::Property* const setting : withheld_) setting->valid = true;
  }
  // A copy would switch the settings on again at its own end, while the original still needs them
  // off.
  OnlyOffered(const OnlyOffered&) = delete;
  OnlyOffered& operator=(const OnlyOffered&) = delete;

 private:
  std::vector<zyndata::Property*> withheld_;
};

// A global record counts as none here, because its transform would be wrong as a placement
// relative to the parent.
const ObjectRecord* localRecordOf(const LocationDataSet& set) {
  const ObjectRecord* const record = set.getObjectRecord();
  return record && !record->isGlobal ? record : nullptr;
}

}  // namespace

// Names each value once, with its way out of the object and back into it; what is done with a row
// is up to x. The order of the rows matters where two of them write the same thing, as with the
// two transparencies and with the rows that place the object. Another kind of data set is left
// alone.
void PRJTransfObj::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  auto* const set = dynamic_cast<LocationDataSet*>(&all);
  if (!set) return;
  using enum Change;
  const uint32_t type = getTypeCode();
  const bool isUndo = set->holdsPrevious;
  const bool isNode = type == TypeCode::monitorPoint || type == TypeCode::networkPart,
             isBranch = isNode || type == TypeCode::assembly;

  // The recorded placement comes before position and size, so that these work on the object where
  // the record has put it.
  if (const ObjectRecord* const record = localRecordOf(*set)) {
    RecordedPlace place{record->transform};
    x(place, Access{[&] { return getRelativeTransform(); }, [&](const Transform3D& t) { setRelativeTransform(t); }},
      geometry);
  }
  x(set->name, Access{[&] { return std::string(getName()); }, [&](const std::string& text) { setName(text.c_str()); }},
    name, isNode ? nodeName : name);
  x(set->localizeGrid, state.localizedGrid, geometry, flag2);
  // Switching off needs canBeDeactivated(), except in an undo, which has to bring back the earlier
  // state whatever holds now. Switching on is always possible. For an object that is no branch,
  // the last argument merely repeats geometry.
  x(set->deActivate,
    Access{[&] { return state.deactivated == 1; },
           [&](bool off) { state.deactivated = off && (isUndo || canBeDeactivated()); }},
    geometry, flag2, flag3, flag5, power, flag15, isBranch ? activation : geometry);
  x(set->hide, state.hidden, flag2, flag3, flag5, flag15, display);
  x(set->visualizationState, state.visualizationState, visualization, display);
  x(set->transparency, state.transparency, transparency, display);
  x(set->specifiedTransparency, state.transparency, transparency, display);  // after the other: it wins
  x(set->collapse,
    Access{[&] {
             // Side 0 means not collapsed. The direction is then left out, so an object that is
             // not collapsed always shows the same default value.
             const auto side = static_cast<unsigned>(getCollapsedTo());
             const auto direction = static_cast<unsigned>(getCollapseDirection());
             return side == 0 ? zyndata::Collapse{} : zyndata::Collapse{direction, side};
           },
           [&](const zyndata::Collapse& to) {
             // Side 0 goes to clearCollapse(), because the value then carries no direction that
             // means anything.
             to.side == 0 ? clearCollapse() : setCollapse(static_cast<int>(to.side), static_cast<int>(to.direction));
           }},
    geometry, flag2);
  x(set->lengthUnit, state.lengthUnit, parameter);
  x(set->position, Access{[&] { return getRelativeOrigin(); }, [&](const Vector3D& point) { moveOriginTo(point); }},
    geometry);
  if (set->size.valid) {  // or a smart part would be built for a size that nobody sees
    x(set->size, Access{[&] { return getRelativeExtentSize(); }, [&](const Vector3D& size) { resizeTo(size); }},
      geometry);
  }
  x(set->exactPlace,  // last: undo gives back what the others only come near to
    Access{[&] {
             return zyndata::Place{getRelativeTransform(), getCollapsedTo(), getCollapseDirection()};
           },
           [&](const zyndata::Place& place) {
             // The transform goes first, and the collapse is compared with what the object has
             // after that. Where both side and direction agree already, setCollapse() is not
             // called.
             setRelativeTransform(place.transform);
             const bool sameCollapse =
                 getCollapsedTo() == place.collapsedTo && getCollapseDirection() == place.collapseDirection;
             if (!sameCollapse) setCollapse(place.collapsedTo, place.collapseDirection);
           }},
    geometry);
}

// Sets what the object allows at present. Filling needs it for the sheet, and applying needs it on
// the previous data set, against which OnlyOffered compares.
void PRJTransfObj::offerSettings(LocationDataSet& set) const {
  set.canBeDeactivated = canBeDeactivated();
  offerAttachments(set.getAttachmentDataSet());
}

// What is offered comes first, then the values, and visibility last, when the settings are in
// place. Without notes, the note in the data set stays as it is.
void PRJTransfObj::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<LocationDataSet*>(&all);
  if (!set) return;
  offerSettings(*set);
  set->transparency.initValue(getEffectiveTransparency());  // the first load wins, against the object's own value
  zyndata::fill(*this, *set);
  fillAttachmentDataSet(set->getAttachmentDataSet());
  if (const PRJNotes* const notes = getNotes()) set->getNoteDataSet().note.initValue(notes->getText());
  set->updateDeActivateVisibility();
  set->updateVisibility();
}

// Applies next to the object, while previous receives the offer of this object and serves as the
// other side of the exchange. Unless both are location data sets, nothing happens.
void PRJTransfObj::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, DataChangeRecord& record) {
  auto* const now = dynamic_cast<LocationDataSet*>(&next);
  auto* const old = dynamic_cast<LocationDataSet*>(&previous);
  if (!now || !old) return;
  // Has to come before OnlyOffered, which reads from this data set what is on and what is off.
  offerSettings(*old);
  // Lives to the end of the method, so the settings stay off for the attachments and notes too and
  // come on again only after them.
  const OnlyOffered only(*now, *old);
  zyndata::apply(*this, *now, *old, record);
  // The attachment data set has a flag of its own; without this line an undo would reach the
  // attachments as an ordinary edit.
  now->getAttachmentDataSet().holdsPrevious = now->holdsPrevious;
  applyAttachmentDataSet(now->getAttachmentDataSet(), old->getAttachmentDataSet(), record);
  exchangeNotes(*this, now->getNoteDataSet(), old->getNoteDataSet());
}

// Climbs from the object to its ancestors until one has a transparency of its own; -1 passes the
// question on to the parent. With -1 here, -1 in the parent and 0.4 above it, the result is 0.4.
// If even the topmost object has -1, the result is 0.
double PRJTransfObj::getEffectiveTransparency() const {
  constexpr double ofTheParent = -1;
  for (const PRJTransfObj* object = this; object; object = object->getParent()) {
    if (object->state.transparency != ofTheParent) return object->state.transparency;
  }
  return 0;
}
