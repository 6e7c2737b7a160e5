// The electrical vias of a board, up to tens of thousands of them.
#pragma once

#include "board/EDAObject.h"

class EDAElectricalViasAssembly : public EDAObject<EDAElectricalViasAssembly, EDARecord, TypeCode::electricalVias> {
 public:
  using EDAObject::EDAObject;

  void setFromEDARecord(const PartRecord&) {}  // it has none, not even a rotation
  void takeChildrenFrom(EDAAssembly& source) override {
    EDAAssembly::takeChildrenFrom(source);
    setLightweight(false);
  }

  bool offersAttribute(uint32_t type, int face = 0) const override { return PRJAssembly::offersAttribute(type, face); }
  void offerSettings(zyndata::LocationDataSet& set) const override {
    EDAObject::offerSettings(set);
    set.lightweight.setValid(false);
  }
};
