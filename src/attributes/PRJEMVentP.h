// The holes of a perforated plate as the electromagnetic analysis sees them: the attribute that the plate keeps for it.
#pragma once

#include "attributes/AttributeDump.h"
#include "attributes/PartAttribute.h"
#include "records/PerforatedPlateRecord.h"

class PRJEMVentP : public PartAttribute<PRJEMVentP, PerforatedPlateRecord, &ZYNVisitor::visitPRJEMVentP> {
  using R = PerforatedPlateRecord;

 public:
  static constexpr std::tuple own{&R::thickness, &R::firstReserved, &R::holeType,      &R::holeSize,      &R::coverage,
                                  &R::pitchX,    &R::pitchY,        &R::freeAreaRatio, &R::secondReserved};
  using PartAttribute::PartAttribute;

  std::ostream& print(std::ostream& stream) const override {
    AttributeDump(stream, *this);
    return stream;
  }
};
