/*
 * Moves the values of objects and attributes to and from plain records, with one function for both
 * directions: the exchange tells whether it is reading. An object passes its common record, then
 * the one of its part type if that has one, then its own lists; an attribute passes the record of
 * its class, then its lists. Place and attachments go separately, through functions that the
 * caller runs after the values.
 */
#include "StoredValues.h"

#include <algorithm>
#include <cstring>

#include "board/PRJQXNet.h"
#include "project/operations/PartTypes.h"
#include "records/RecordText.h"

// The function returned keeps a pointer to this exchange, so it must not be used after the
// exchange is gone. It gives null where the entity found is not an attribute.
FindAttribute ValueExchange::finder() const {
  return [this](const EntityRecord& identity, uint32_t) { return dynamic_cast<PRJProperty*>(find(identity)); };
}

// Objects

StoredObjectRecord recordOf(const PRJTransfObj& object) {
  ObjectState state = object.state;
  state.localizationFailed = 0;  // is news of the last grid run
  return {state, object.getAvailabilityMask(), object.constructionLengthUnit, object.isLightweight(),
          object.getRotation()};
}

// Keeps the object's present localizationFailed, because recordOf has cleared it in the record.
void setFromRecord(PRJTransfObj& object, const StoredObjectRecord& record) {
  const uint32_t news = object.state.localizationFailed;
  object.state = record.state;
  object.state.localizationFailed = news;
  object.setAvailabilityMask(record.availabilityMask);
  object.constructionLengthUnit = record.constructionLengthUnit;
  object.setLightweight(record.lightweight != 0);
  const AxisTurn present = object.getRotation();
  // A plain comparison takes 0 and -0 as equal; strong_order tells them apart, so such a change
  // still reaches setRotation.
  const bool isTurned =  // also from 0 to -0, which is stored as it is
      present.axis != record.rotation.axis || std::strong_order(present.degrees, record.rotation.degrees) != 0;
  if (isTurned) object.setRotation(record.rotation);  // a copy has an orientation besides
}

namespace {

// The file that has the power map of a net belongs to the running program: what is stored names none.
void setMapFile(PartRecord& part, const PRJTransfObj& object, bool isKept) {
  // Needs part.type to be set already. Other parts, and a net object without a net, are left as
  // they are.
  const auto* const net = part.type == TypeCode::net ? dynamic_cast<const PRJQXNet*>(&object) : nullptr;
  if (!net || !net->getNet()) return;
  auto record = part.get<QXNetRecord>();
  putText(record.fileName, isKept ? net->getFileName() : "");
  part.set(record);
}

}  // namespace

// While reading, the object's own file name goes back into the part record before part->set, which
// would otherwise be handed the empty one that was stored. The type is set in both directions, as
// setMapFile goes by it.
void exchangeValues(PRJTransfObj& object, ValueExchange& x) {
  StoredObjectRecord record = recordOf(object);
  x.exchangeRecord("record", RecordLayout::of<StoredObjectRecord>(), &record);
  if (const PartType* const part = findPartType(object.getTypeCode()); part && part->get) {
    PartRecord own;
    own.type = part->typeCode;
    if (!x.isReading()) {
      part->get(object, own);
      setMapFile(own, object, false);
    }
    x.exchangeRecord("part", part->getLayout(), own.data());
    if (x.isReading()) {
      setMapFile(own, object, true);
      own.set(object.getIdentity());
      part->set(object, own, x.finder());
    }
  }
  // The common record is read first but applied after the part, so that its values stand should
  // part->set touch the same ones.
  if (x.isReading()) setFromRecord(object, record);
  object.exchangeRecords(x);
}

StoredPlace placeOf(const PRJTransfObj& object) {
  return {object.getRelativeTransform().toPlainRecord(), object.getCollapsedTo(), object.getCollapseDirection()};
}

// All that an object contains follows it, so what stands there already is left alone.
void setPlace(PRJTransfObj& object, const StoredPlace& place) {
  const StoredPlace present = placeOf(object);
  // Compares bytes rather than numbers, so a transform that differs in no more than the sign of a
  // zero is set again.
  const bool isThere = std::memcmp(&present.transform, &place.transform, sizeof place.transform) == 0;
  if (!isThere) object.setRelativeTransform(Transform3D::fromPlainRecord(place.transform));
  const bool isSame =
      object.getCollapsedTo() == place.collapsedTo && object.getCollapseDirection() == place.collapseDirection;
  if (!isSame) object.setCollapse(place.collapsedTo, place.collapseDirection);
}

// Attributes

TypedAttributeRecord readRecord(const AttributeClass& type, ValueExchange& x) {
  TypedAttributeRecord record;
  const RecordLayout& layout = type.getLayout();
  x.exchangeRecord("record", layout, record.data());
  // The layout of every attribute class must have a field of this name that holds a uint32_t: the
  // result of the search is used unchecked. The mask is copied out because setValues takes it from
  // the record's own member, not from the data.
  const auto mask = std::ranges::find(layout.fields, "availabilityMask", &RecordLayout::Field::name);
  record.availabilityMask = std::get<uint32_t>(layout.get(*mask, record.data()));
  return record;
}

void setValues(PRJProperty& attribute, const TypedAttributeRecord& record, ValueExchange& x) {
  findAttributeClass(attribute.getTypeCode())->set(attribute, record, x.finder());
  attribute.setAvailabilityMask(record.availabilityMask);
  attribute.exchangeRecords(x);
}

void exchangeValues(PRJProperty& attribute, ValueExchange& x) {
  const AttributeClass& type = *findAttributeClass(attribute.getTypeCode());
  // Returns here because setValues runs exchangeRecords itself; going on would exchange the lists
  // twice.
  if (x.isReading()) return setValues(attribute, readRecord(type, x), x);
  TypedAttributeRecord record;
  attribute.fillRecord(record);
  x.exchangeRecord("record", type.getLayout(), record.data());
  attribute.exchangeRecords(x);
}

// What hangs on them

std::vector<AttachmentTable::Attached> listAttached(const PRJEntity& holder) {
  std::vector<AttachmentTable::Attached> all = holder.attachments().getOwn();
  // Removes entries from the local list, so nothing is detached. Entities that are not attributes
  // stay in it.
  std::erase_if(all, [](const AttachmentTable::Attached& one) {
    const Interface::IProperty* const attribute = one.entity->asProperty();
    return attribute && attribute->getTypeCode() == PRJProperty::ownedByPart;
  });
  return all;
}

// A group joins if the holder is an object, and kind and face are then ignored. For any other
// holder even a group goes into the attachment table.
void attachTo(PRJEntity& holder, PRJEntity& entity, AttachKind kind, AttachFace face) {
  auto* const group = dynamic_cast<PRJGroup*>(&entity);
  PRJTransfObj* const object = group ? holder.asObject() : nullptr;
  object ? object->join(*group) : holder.attachments().attach(&entity, kind, face);
}

void detachFrom(PRJEntity& holder, AttachKind kind, AttachFace face) {
  // The index in groupKeys is taken as the GroupKind, so both must keep the same order: a kind
  // found at index 1 leaves the group of GroupKind 1.
  const auto* const group = std::ranges::find(groupKeys, kind);
  PRJTransfObj* const object = group == std::end(groupKeys) ? nullptr : holder.asObject();
  object ? object->leave(static_cast<GroupKind>(group - groupKeys)) : holder.attachments().detach(kind, face);
}
