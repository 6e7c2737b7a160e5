// The numbered interface of the program around the library: it works on a project without knowing its classes, by a
// code and a record. Nothing here asks for a right, so no command and no message of another process may come this way.
//
//   auto record = makeRequest(rack.getSerial(), CurvePoint{0.01f, 40});
//   NumberedRequests(project).objectRecordOperation(310, NumberedRequests::bytesOf(record));
//
// A record holds the arguments of the operation that the table in the .cpp names for the code, in their order, a truth
// value as a word. A text follows behind it, and so does a list, of which the last word is the count. What the
// operation gives back, such as the serial of a new object, is in the record afterwards. A record that is too short is
// refused as an unknown code is, and changes nothing.
#pragma once

#include <cstddef>
#include <span>
#include <type_traits>

#include "project/ProjectAttributes.h"
#include "project/operations/ProjectOperations.h"
#include "records/PartRecord.h"

template <class First, class... Rest>
struct RequestRecord {
  First first{};
  RequestRecord<Rest...> rest{};
};
template <class Last>
struct RequestRecord<Last> {
  Last first{};
};

template <class Last>
RequestRecord<Last> makeRequest(const Last& last) {
  return {last};
}
template <class First, class Second, class... Rest>
RequestRecord<First, Second, Rest...> makeRequest(const First& first, const Second& second, const Rest&... rest) {
  return {first, makeRequest(second, rest...)};
}

class NumberedRequests : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;
  using Bytes = std::span<std::byte>;

  int objectRecordOperation(uint32_t code, Bytes record);  // 301 to 336
  // 401 to 405. The translation finds what stands here for attributes of another project.
  int attributeRecordOperation(uint32_t code, Bytes record, const SerialTranslationMap* translation = nullptr);
  int settingsRecordOperation(uint32_t code, Bytes record);  // 601 to 626
  int listRecordOperation(uint32_t code, Bytes record);      // 701 to 723
  int keypointRecordOperation(uint32_t code, Bytes record);  // 802 and 803: `editDeactivatedKeypoints` has the record

  template <class Record>
  requires std::is_trivially_copyable_v<Record>
  static Bytes bytesOf(Record& record) { return std::as_writable_bytes(std::span(&record, 1)); }

  // --- Requests that are more than one operation.

  // While the project lacks them, the first assembly without a parent becomes its System assembly, and the next one its
  // Root Assembly. A part is made from the record that was remembered last, if that is of its type. A hole in an
  // enclosure goes into one of its walls, which are counted as in `ObjectFactory::addWallHole`.
  int create(const zynserial& parent, ObjectRecord& record, uint32_t wall);
  int rememberPart(const PartRecord& record);
  int findOrCreateBlockCorrection(EntityRecord& group);

  // The type of the record says what is meant: the attribute itself, or an item of it, such as a function of a
  // transient. Of a source it is one option where `sourceAction` says so: 1 to add it, 2 to modify it, 3 to delete it.
  int addAttribute(const zynserial& attribute, TypedAttributeRecord& record, uint32_t sourceAction,
                   const SerialTranslationMap* translation);
  int modifyAttribute(const zynserial& attribute, TypedAttributeRecord& record, uint32_t sourceAction);
  int deleteAttribute(const zynserial& attribute, TypedAttributeRecord& record, uint32_t sourceAction);
};
