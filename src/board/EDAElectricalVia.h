// One electrical via among those of a board.
#pragma once

#include "board/EDAObject.h"

class EDAElectricalVia : public EDAObject<EDAElectricalVia, EDARecord, TypeCode::electricalVia> {
 public:
  using EDAObject::EDAObject;

  bool offersAttribute(uint32_t type, int face = 0) const override { return PRJAssembly::offersAttribute(type, face); }
};
