// An attribute that a smart part keeps for itself: what is not geometry of a fan, an opening or a device. It shares one
// record with its part, and a constant list says which fields are its own; those of the part stay untouched:
//
//   class PRJFixedFlowP : public PartAttribute<PRJFixedFlowP, FixedFlowRecord, &ZYNVisitor::visitPRJFixedFlowP> {
//     static constexpr std::tuple own{&FixedFlowRecord::flowType, &FixedFlowRecord::flowRate, ...};
//   };
//
// It has no data set of its own. The part calls `exchange` in the middle of its list, and name and notes stay with it.
#pragma once

#include <memory>
#include <tuple>

#include "attributes/PRJProperty.h"
#include "model/ZYNVisitor.h"

template <class Self, class Record, auto Visit, class Base = PRJProperty>
class PartAttribute : public Base {
 public:
  explicit PartAttribute(const Record& record) : Base(record.identity) { copyOwn(record, data); }

  void accept(ZYNVisitor& visitor) override { (visitor.*Visit)(static_cast<Self&>(*this)); }

  // The same values and attachments under a new serial.
  std::unique_ptr<Self> copy() const {
    auto copy = std::make_unique<Self>(static_cast<const Self&>(*this));
    copy->makeNewSerial();
    return copy;
  }
  std::unique_ptr<Interface::IProperty> clone() const override { return copy(); }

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
