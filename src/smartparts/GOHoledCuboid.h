// A square block with a round hole along its own z axis: the cowl of a fan, which makes it anew whenever it is built.
// It is what a cylinder of the same record leaves of the square around it, and has that cylinder's settings.
#pragma once

#include "smartparts/GOCylinder.h"

struct SolidPiece;

class GOHoledCuboid
    : public Primitive<GOHoledCuboid, GOCylinder, TypeCode::holedCuboid, &ZYNVisitor::visitGOHoledCuboid> {
 public:
  using Primitive::Primitive;
  explicit GOHoledCuboid(const Record& record) : Primitive(record.identity) { setFromRecord(record); }
  GOHoledCuboid(const ObjectRecord& object, const Record& record) : Primitive(object) { setFromRecord(record); }

  double getOpenArea() const;  // of the hole, in square metres; right for up to two steps

  bool isRealised() const override { return true; }
  uint32_t countPrimitives() override { return isValid() ? static_cast<uint32_t>(countSolids()) : 0; }

 protected:
  uint64_t countSolids() const override;
  bool handsDown(uint32_t type) const override { return type != AttributeType::thermal; }
  void makePrimitives() override;

 private:
  std::vector<SolidPiece> cut() const;
};
