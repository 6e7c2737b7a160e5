// The assembly: how users group objects. It copies its content, can leave the model as a whole, and is the base of the
// containers with a meaning of their own, such as network nodes and board designs.
#pragma once

#include "model/PRJComposite.h"

class PRJAssembly : public PRJComposite {
 public:
  PRJAssembly() = default;
  // The settings of another container, without its content and what an assembly does not carry.
  explicit PRJAssembly(const PRJComposite& other) : PRJComposite(other) {
    attachments().keepKeys({"material", "gridconstraint"});
  }
  explicit PRJAssembly(const EntityRecord& record) : PRJComposite(record) {}
  explicit PRJAssembly(const ObjectRecord& record) : PRJComposite(record), lightweight_(record.lightweight != 0) {}
  PRJAssembly(const PRJAssembly& other);             // same serial; the content is copied and gets serials of its own
  PRJAssembly& operator=(const PRJAssembly& other);  // which may be part of this one

  std::unique_ptr<PRJTransfObj> clone() const override;
  void accept(ZYNVisitor& visitor) override;

  bool isLightweight() const override { return lightweight_; }
  void setLightweight(bool on) override { lightweight_ = on; }

  void offerSettings(zyndata::LocationDataSet& set) const override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

  ZYNDoubleBox getGlobalBounds() override;
  InflationBox getInflationBoxForDimension(int dimension) override;
  bool hasThinFlags() const override { return false; }
  bool hasThinFlag(uint32_t) const override { return false; }

  // The sum of its content. Deactivated or ignored, it has none, and says so.
  bool getTotalPower(double& power, PowerMemo* memo = nullptr) override;
  bool getFixedPower(double& power) override;

 private:
  bool takesPart() const { return state.deactivated != 1 && getAvailabilityMask() != ignoredGeometry; }

  bool lightweight_ = false;
};
