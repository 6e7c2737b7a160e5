// What the plain records of attributes share. A record is how attributes are made, stored and exchanged with the host;
// there is one struct a type, with the defaults of a new attribute as its initialisers:
//
//   struct RadiationAttributeRecord {
//     EntityRecord identity;
//     uint32_t reserved = 0, availabilityMask = 0;
//     uint32_t radiationType = 1;
//     float tolerance = 1;
//     uint32_t toleranceUnit = 0;
//   };
//
// Values are in SI units, temperatures in degrees Celsius. A unit field says in which unit its value is shown. What is
// new begins with the units of its project (`data/ChosenUnits.h`), and a new record lists none. The lists that stand
// here are for the programs around the library that give their units to the functions which start a record.
#pragma once

#include <cstdint>
#include <tuple>

#include "base/EntityRecord.h"
#include "base/UnitSettings.h"
#include "records/RecordRoom.h"

// A field that starts with the unit chosen for its quantity. The slot is that of `UnitSettings`; from 37 on, several
// are not the number of the unit category.
template <class Record>
struct UnitField {
  uint32_t Record::*field;
  uint32_t slot;
  uint32_t otherwise = 0;  // without unit settings
};

// Also those of the structs that the record lists as its `parts`, a tuple of members.
template <class Record>
void setUnits(Record& record, const UnitSettings* chosen) {
  if constexpr (requires { Record::units; }) {
    for (const auto& unit : Record::units) {
      record.*unit.field = chosen ? chosen->at(unit.slot) : unit.otherwise;
    }
  }
  if constexpr (requires { Record::parts; }) {
    std::apply([&](auto... part) { (setUnits(record.*part, chosen), ...); }, Record::parts);
  }
}

// The record of a new attribute. It has no serial, so each attribute made from it gets its own.
template <class Record>
Record& initRecord(Record& record, const char* name, const UnitSettings* units = nullptr) {
  record = Record();
  record.identity.setName(name ? name : "");
  setUnits(record, units);
  return record;
}

// The record of an attribute of any type.
class TypedAttributeRecord : public RecordRoom<504> {  // the material's
 public:
  uint32_t type = 0;  // an AttributeType
  uint32_t availabilityMask = 0;
};
