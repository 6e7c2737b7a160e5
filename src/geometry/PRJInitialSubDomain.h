// A box of the domain in which the solver starts from values of its own. It has no attributes, gives the grid no lines,
// and cannot be copied: an assembly is copied without it. The project makes it.
#pragma once

#include <cstdint>
#include <vector>

#include "geometry/PRJCuboid.h"
#include "geometry/Primitive.h"
#include "settings/PRJInitVarList.h"

class PRJInitialSubDomain : public Primitive<PRJInitialSubDomain, PRJCuboid, TypeCode::initialSubDomain,
                                             &ZYNVisitor::visitPRJInitialSubDomain> {
 public:
  static constexpr std::array<AttachRule, 0> attachRules{};
  static uint32_t startMask() { return thermalAnalysis; }

  PRJInitialSubDomain() = default;
  explicit PRJInitialSubDomain(const ObjectRecord& record) : Primitive(record) { setAvailabilityMask(startMask()); }
  explicit PRJInitialSubDomain(const EntityRecord& record) : Primitive(record) { setAvailabilityMask(startMask()); }
  PRJInitialSubDomain(const EntityRecord& record, const Vector3D& position, const Vector3D& size)
      : Primitive(record, position, size) {
    setAvailabilityMask(startMask());
  }

  std::unique_ptr<PRJTransfObj> clone() const override { return nullptr; }
  bool offersAttribute(uint32_t, int) const override { return false; }
  void addToGridCollector(GridCollector*, TimeCollector*) override {}

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void offerSettings(zyndata::LocationDataSet& set) const override;
  void fillDataSet(zyndata::DataSet& set) override;

  PRJInitVarList initialValues;

 private:
  void keepValuesOf(const std::vector<uint32_t>& variables);  // and of no others
};
