// The opening through which air enters a room, out of a recirculation device if it stands in one. How it flows in is
// said by an attribute that the opening keeps for itself.
#pragma once

#include <optional>

#include "attributes/PRJSupplyRectangleP.h"
#include "geometry/PRJSupplyRectangle.h"
#include "smartparts/GORectangle.h"

class GOSupplyRectangle
    : public Primitive<GOSupplyRectangle, GORectangle, TypeCode::supply, &ZYNVisitor::visitGOSupplyRectangle> {
 public:
  using Record = SupplyOpeningRecord;
  static constexpr std::array<AttachRule, 0> attachRules{};

  GOSupplyRectangle() = default;  // without the attribute, until a record brings one
  explicit GOSupplyRectangle(const Record& record) : supply_(record) { startFromRecord(record, false); }
  explicit GOSupplyRectangle(const ObjectRecord& object, const Record& record = {})
      : Primitive(object), supply_(record) {
    startFromRecord(record, true);
  }

  PRJSupplyRectangleP* getSupplyAttribute() { return supply_ ? &*supply_ : nullptr; }

  Record getRecord() const {
    Record record;
    if (supply_) supply_->toRecord(record);
    record.identity = getIdentity();
    getRectangleRecord(record);
    return record;
  }
  void setFromRecord(const Record& record) {
    takeRecord(record);
    supply_ ? supply_->setFromRecord(record) : void(supply_.emplace(record));
  }

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override {
    if (supply_) supply_->exchange(x, set);
    Primitive::exchange(x, set);
  }

 private:
  void makePrimitives() override {
    PRJSupplyRectangle& face = add<PRJSupplyRectangle>(faceName());
    face.setSupplyAttribute(getSupplyAttribute());
    shapeFace(face);
  }

  std::optional<PRJSupplyRectangleP> supply_;
};
