// The base of the data sets of positioned objects: what they carry beside settings. By an object record, programs give
// an object back a placement that settings cannot describe.
#pragma once

#include <array>
#include <memory>

#include "data/DataSet.h"

class DataSetContext;
class PRJTransfObj;
struct ObjectRecord;

namespace zyndata {

class GeometryDataSet : public DataSet {
 public:
  using DataSet::DataSet;

  // Keeps a record of the object as it is now, in global coordinates or in those of its parent; null keeps the last
  // one.
  void setObjectRecord(PRJTransfObj* object, bool global) { keepRecord(objectRecord_, object, global); }
  void setSecondObjectRecord(PRJTransfObj* object, bool global) { keepRecord(secondObjectRecord_, object, global); }
  const ObjectRecord* getObjectRecord() const { return objectRecord_.get(); }
  const ObjectRecord* getSecondObjectRecord() const { return secondObjectRecord_.get(); }
  void clearObjectRecordKeys();  // the records then name no object
  bool isObjectRecordCollapsed() const;

  void copyGeometryFields(const GeometryDataSet& other) {
    geometryFields = other.geometryFields;
    runsBackwards = other.runsBackwards;
  }
  // Set by whoever applies the data set, for model code that runs meanwhile.
  void setContext(DataSetContext* context) { context_ = context; }
  DataSetContext* getContext() const { return context_; }

  std::array<unsigned, 4> geometryFields{};  // with a meaning of their own in each concrete data set
  bool runsBackwards = false;  // undo data of steps that build on each other: what was changed last goes back first
  unsigned partIndex = ~0u;
  unsigned enclosureWall = ~0u;  // the index of an enclosure's wall

 private:
  using HeldRecord = std::unique_ptr<ObjectRecord, void (*)(ObjectRecord*)>;  // see model/PRJTransfObjData.cpp
  static void keepRecord(HeldRecord& held, PRJTransfObj* object, bool global);

  HeldRecord objectRecord_{nullptr, nullptr}, secondObjectRecord_{nullptr, nullptr};
  DataSetContext* context_ = nullptr;
};

}  // namespace zyndata
