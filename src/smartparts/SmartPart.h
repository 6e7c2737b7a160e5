// What every smart part with a record gets from a line that says what it is. All else of a part is its record, its
// settings, its checks and the function that makes its primitives:
//
//   class GOCylinder : public SmartPart<GOCylinder, CylinderRecord, TypeCode::cylinder, &ZYNVisitor::visitGOCylinder> {
//    public:
//     static constexpr AttachRule attachRules[] = {{AttributeType::material, "material", Scope::inheritable},
//                                                  {AttributeType::surface, "surfacefinish", Scope::finish,
//                                                  notOnFaces}};
//     using SmartPart::SmartPart;
//     static void derive(CylinderRecord& record);  // what follows from other fields; for a part that has such
//
//     std::vector<uint32_t> validate() const override;  // of record_
//     bool resize(const Vector3D& size) override {
//       CylinderRecord wanted = record_;
//       wanted.height = std::abs(size.z);
//       return tryRecord(wanted);  // then it may move itself
//     }
//     void exchange(zyndata::Exchange& x, zyndata::DataSet& all) override {
//       if (auto* set = dynamic_cast<CylinderDataSet*>(&all)) x(set->radius, record_.radius, Change::geometry);
//       SmartPart::exchange(x, all);
//     }
//
//    private:
//     void makePrimitives() override { add<PRJSolidCuboid>("Cuboid Centre", corner, size); }
//     void handDownHeat() override { shareHeat(); }
//   };
//
// A record begins with `EntityRecord identity`, and its member initialisers are the values of a new part. What follows
// from the values, such as a box, is no member: it is worked out when somebody asks, or made with the primitives.
#pragma once

#include <utility>

#include "geometry/Primitive.h"
#include "smartparts/GOGenericObject.h"

template <class Self, class RecordType, uint32_t Type, auto Visit, class Base = GOGenericObject>
class SmartPart : public Primitive<Self, Base, Type, Visit> {
  using Parts = Primitive<Self, Base, Type, Visit>;

 public:
  using Record = RecordType;
  static constexpr uint32_t typeCode = Type;

  SmartPart() { follow(); }
  explicit SmartPart(const EntityRecord& identity) : Parts(identity) { follow(); }
  explicit SmartPart(const Record& record) : Parts(record.identity), record_(record) { follow(); }
  explicit SmartPart(const ObjectRecord& object, const Record& record = {}) : Parts(object), record_(record) {
    follow();
  }

  Record getRecord() const {
    Record record = record_;
    record.identity = this->getIdentity();
    writeReferences(record);
    return record;
  }
  // Takes the values, and the attributes that the record names; null where it names none. Serial and name stay.
  template <class... Attribute>
  void setFromRecord(const Record& record, Attribute*... attributes) {
    record_ = record;
    follow();
    this->rebuildLater();
    (this->setAttribute(Attribute::attributeType, attributes), ...);
  }

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override {
    Parts::exchange(x, set);
    follow();
  }

 protected:
  // Keeps the values only when the part has no problems with them.
  bool tryRecord(const Record& wanted) {
    const Record before = std::exchange(record_, wanted);
    follow();
    if (this->isValid()) {
      this->rebuildLater();
      return true;
    }
    record_ = before;
    return false;
  }
  // Puts into the record what follows from something else than `record_`: the identities of attached attributes.
  virtual void writeReferences(Record& /*record*/) const {}

  Record record_;  // its identity is the one that it came with, not the part's own

 private:
  void follow() {
    if constexpr (requires { Self::derive(record_); }) Self::derive(record_);
  }
};
