// A box of space that is neither a solid nor a source. It can carry a fluid and an output request; without them it
// serves whoever needs a plain box in the model. The grid takes no lines from it.
#pragma once

#include "geometry/PRJCuboid.h"
#include "geometry/Primitive.h"

class PRJEMOutputP;
class PRJFluidP;

class PRJRegionCuboid
    : public Primitive<PRJRegionCuboid, PRJCuboid, TypeCode::regionCuboid, &ZYNVisitor::visitPRJRegionCuboid> {
 public:
  static constexpr AttachRule attachRules[] = {{AttributeType::fluid, "fluid"}, {AttributeType::emOutput, "emoutput"}};
  static uint32_t startMask() { return currentProductMode().analysis; }
  using Primitive::Primitive;
  PRJRegionCuboid(const ObjectRecord& record, uint32_t meanFlow) : Primitive(record), meanFlow_(meanFlow) {}

  template <class A = PRJFluidP>
  A* getFluid() const {
    return getAttributeAs<A>(AttributeType::fluid);
  }
  template <class A = PRJEMOutputP>
  A* getEMOutput() const {
    return getAttributeAs<A>(AttributeType::emOutput);
  }

  void setMeanFlow(uint32_t meanFlow) { meanFlow_ = meanFlow; }
  void fitToObject(PRJTransfObj& object);  // covers the object's global extent box

  std::ostream& print(std::ostream& stream) const override;
  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void addToGridCollector(GridCollector*, TimeCollector*) override {}

 private:
  uint32_t meanFlow_ = 0;  // 1: a region that the user made
};
