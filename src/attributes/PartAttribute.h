// An attribute that a smart part keeps for itself: what is not geometry of a fan, an opening or a device. It shares one
// record with its part, and a constant list says which fields are its own; those of the part stay untouched:
//
//   class PRJFixedFlowP : public PartAttribute<PRJFixedFlowP, FixedFlowRecord, &ZYNVisitor::visitPRJFixedFlowP> {
//     static constexpr std::tuple own{&FixedFlowRecord::flowType, &FixedFlowRecord::flowRate, ...};
//   };
//
// It has no data set of its own. The part calls `exchange` in the middle of its list, and name and notes stay with it.
#pragma once

#include <tuple>

#include "attributes/VisitedAttribute.h"

template <class Self, class Record, auto Visit, class Base = PRJProperty>
class PartAttribute : public VisitedAttribute<Self, Visit, Base> {
 public:
  explicit PartAttribute(const Record& record) : VisitedAttribute<Self, Visit, Base>(record.identity) {
    copyOwn(record, data);
  }

  // Takes the values alone: serial and name stay.
  void setFromRecord(const Record& record) { copyOwn(record, data); }
  Record& toRecord(Record& record) const {
    record.identity = this->getIdentity();
    copyOwn(data, record);
    return record;
  }

 protected:
  Record data;  // of which only the own fields count

 private:
  static void copyOwn(const Record& from, Record& to) {
    std::apply([&](auto... field) { ((to.*field = from.*field), ...); }, Self::own);
  }
};
