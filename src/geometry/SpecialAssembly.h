// An assembly that means something by itself: a thermal network, one of its nodes, a heat pipe, a controller. Visitors
// see it before its content, and after it where `Leave` names a visit. It carries what its table lists and nothing
// else, and users can neither ignore it nor make it lightweight.
//
//   class PRJHeatPipe : public SpecialAssembly<PRJHeatPipe, TypeCode::heatPipe, &ZYNVisitor::visitPRJHeatPipe> { ... };
#pragma once

#include "datasets/LocationDataSet.h"
#include "geometry/Primitive.h"
#include "model/PRJAssembly.h"

template <class Self, uint32_t Type, auto Visit, auto Leave = nullptr>
class SpecialAssembly : public Primitive<Self, PRJAssembly, Type, Visit> {
 public:
  using Primitive<Self, PRJAssembly, Type, Visit>::Primitive;

  void accept(ZYNVisitor& visitor) override {
    if (!this->isOpenTo(visitor)) return;
    (visitor.*Visit)(static_cast<Self&>(*this));
    PRJAssembly::accept(visitor);
    if constexpr (Leave != nullptr) (visitor.*Leave)(static_cast<Self&>(*this));
  }
  void offerSettings(zyndata::LocationDataSet& set) const override {
    PRJAssembly::offerSettings(set);
    set.ignoreGeometry.setValid(false);
    set.lightweight.setValid(false);
  }
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override { PRJComposite::exchange(x, set); }

 protected:
  const AttachRule* findAttachRule(uint32_t type) const override { return this->findOwnRule(type); }
};
