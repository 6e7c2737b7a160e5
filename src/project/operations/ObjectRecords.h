// Reads and changes objects by the two records from which they are made: the ObjectRecord that all have, and the
// PartRecord of those with values of their own. Where the project uses global coordinates, so do the records.
#pragma once

#include "project/operations/PartTypes.h"
#include "project/operations/ProjectOperations.h"

class ObjectRecords : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  void fillGeometryRecord(ObjectRecord& record, PRJTransfObj& object) const {
    record = object.getObjectRecord(project.usesGlobalCoordinates());
  }
  int getGeometryRecord(const zynserial& serial, ObjectRecord& record) const;

  // The object keeps its class and its parent. It joins the groups that the record names; where the record names none
  // of a kind, it stays in its own. With `keepsPlace` it also keeps its place, its size and its length unit.
  int updateObjectBySerial(const zynserial& serial, const ObjectRecord& record, bool keepsPlace = false);
  // Updates the object that has the record's serial, which the status tells. 0: there is none, or the project does not
  // look for it (`checkDuplicateSerials`).
  int updateObjectFromRecord(const ObjectRecord& record);

  // The type word is that of the object, and 0 where its class has no such record. The class decides how a record is
  // read: one with another type word is refused. Attributes that the record names are those of a smart assembly around
  // the object, or else of the library.
  int getSmartPartRecord(PartRecord& record, const PRJTransfObj& object) const;
  int getSmartPartRecordBySerial(const zynserial& serial, PartRecord& record) const;
  int setSmartPartRecord(PRJTransfObj& object, const PartRecord& record);
  int setSmartPartRecordBySerial(const zynserial& serial, const PartRecord& record);

  // Puts the object into each group of the record that it can join. Of two that exclude each other it stays in the
  // later one.
  void joinGroups(PRJTransfObj& object, const ObjectRecord& record);

 private:
  bool isUsable(const ObjectRecord& record, bool keepsPlace) const;
  int update(PRJTransfObj& object, const ObjectRecord& record, bool keepsPlace);
  void setAnalysis(PRJTransfObj& domain, uint32_t mask);
  int apply(PRJTransfObj& object, const PartRecord& record);
};
