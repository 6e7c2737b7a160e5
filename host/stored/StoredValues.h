// How an object or an attribute tells what it holds, and takes it back, as plain records: its place, its records with
// the lists that it names itself (PRJEntity::exchangeRecords), and what hangs on it. Files (ModelText.h) and undo
// (Account.h) go through the same functions: what is stored can be taken back, and the other way round.
#pragma once

#include <cstdint>
#include <vector>

#include "attributes/AttributeTypes.h"
#include "attributes/PRJProperty.h"
#include "model/PRJTransfObj.h"
#include "records/RecordExchange.h"
#include "records/StoredObjectRecord.h"

// An exchange with room for the records of a class, of which there is one each.
class ValueExchange : public RecordExchange {
 public:
  virtual void exchangeRecord(std::string_view name, const RecordLayout& layout, void* record) = 0;
  FindAttribute finder() const;  // of what the records refer to

 protected:
  ~ValueExchange() = default;
};

// Everything but name, notes, place and attachments. An object that takes its records back may move, or hang other
// attributes on itself, so whoever reads sets place and attachments afterwards.
void exchangeValues(PRJTransfObj& object, ValueExchange& x);
void exchangeValues(PRJProperty& attribute, ValueExchange& x);
// In two steps, for an attribute that is made from its record.
TypedAttributeRecord readRecord(const AttributeClass& type, ValueExchange& x);
void setValues(PRJProperty& attribute, const TypedAttributeRecord& record, ValueExchange& x);

// What all objects hold, of whatever class.
StoredObjectRecord recordOf(const PRJTransfObj& object);
void setFromRecord(PRJTransfObj& object, const StoredObjectRecord& record);

struct StoredPlace {
  Transform3D::PlainRecord transform{};
  int32_t collapsedTo = 0, collapseDirection = 1;  // as PRJTransfObj explains them
};
StoredPlace placeOf(const PRJTransfObj& object);
void setPlace(PRJTransfObj& object, const StoredPlace& place);

// What hangs on an entity itself, but for what a part has made and makes again.
std::vector<AttachmentTable::Attached> listAttached(const PRJEntity& holder);
void attachTo(PRJEntity& holder, PRJEntity& entity, AttachKind kind, AttachFace face);  // a group is joined
void detachFrom(PRJEntity& holder, AttachKind kind, AttachFace face);

template <class Key, std::size_t... i>
constexpr std::array<Key, sizeof...(i)> listKeys(std::index_sequence<i...>) {
  if constexpr (std::same_as<Key, AttachKind>) {
    return {AttachKind(attachKinds[i])...};
  } else {
    return {AttachFace(attachFaces[i])...};
  }
}
// All kinds of attachments, or all faces, by their index.
template <class Key>
inline constexpr auto allKeys = listKeys<Key>(std::make_index_sequence<Key::count>());
