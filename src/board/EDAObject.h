// What every object of a board design gets from a line that says what it is: its type code, its copies with a serial of
// their own, and its record. The class lists its fields against those of the record:
//
//   class EDALayer : public EDAObject<EDALayer, EDALayerRecord, TypeCode::designPowerLayer> {
//    public:
//     using EDAObject::EDAObject;
//     uint32_t kind = 0;
//     double value = 0;
//
//     template <class Object, class Place, class Copy>
//     static void eachField(Object& layer, Place& record, Copy copy) {
//       copy(layer.kind, record.kind, dielectric);  // a code beyond it reads as 0
//       copy(layer.value, record.value);
//     }
//   };
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/CutText.h"
#include "board/EDAAssembly.h"
#include "data/Exchange.h"
#include "records/EDARecord.h"
#include "records/PartRecord.h"
#include "records/RecordText.h"

namespace eda {

struct Read {
  template <class Field, class Place>
  void operator()(Field& field, const Place& place) const {
    field = static_cast<Field>(place);
  }
  template <std::size_t size>
  void operator()(std::string& field, const char (&place)[size]) const {
    field = textIn(place);
  }
  void operator()(ZYNSerial& field, const EntityRecord& place) const { field = place.serial; }
  void operator()(uint32_t& code, uint32_t place, uint32_t last, uint32_t other = 0) const {
    code = place <= last ? place : other;
  }
};

struct Write {
  template <class Field, class Place, class... Codes>
  void operator()(const Field& field, Place& place, Codes...) const {
    place = static_cast<Place>(field);
  }
  template <std::size_t size>
  void operator()(const std::string& field, char (&place)[size]) const {
    putText(place, field);
  }
  void operator()(const ZYNSerial& field, EntityRecord& place) const { place.serial = field; }
};

// A text as users enter it; all texts of these records are as long.
inline auto entered(std::string& field, std::string_view name) {
  return zyndata::Access{[&field] { return field; },
                         [&field, name](const std::string& text) {
                           field = cutText(text, sizeof(EDAComponentRecord::partNumber) - 1, name);
                         }};
}

}  // namespace eda

template <class Self, class RecordType, uint32_t Type>
class EDAObject : public EDAAssembly {
 public:
  using Record = RecordType;
  static constexpr uint32_t typeCode = Type;
  using EDAAssembly::EDAAssembly;

  uint32_t getTypeCode() const override { return Type; }
  std::unique_ptr<PRJTransfObj> clone() const override {
    auto copy = std::make_unique<Self>(static_cast<const Self&>(*this));
    copy->makeNewSerial();
    return copy;
  }

  // Texts are cut to what the record holds.
  void getRecord(PartRecord& body) const {
    auto record = body.get<Record>();
    eda::Write()(rotationCode, record.head.rotation);
    Self::eachField(static_cast<const Self&>(*this), record, eda::Write());
    body.set(record);
  }
  void setFromEDARecord(const PartRecord& body) {
    const auto record = body.get<Record>();
    eda::Read()(rotationCode, record.head.rotation, 3);
    Self::eachField(static_cast<Self&>(*this), record, eda::Read());
  }

  template <class Object, class Place, class Copy>
  static void eachField(Object&, Place&, Copy) {}  // of a class without any
};
