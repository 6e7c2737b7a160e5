// A heat pipe: blocks and network cuboids that together carry heat from one end to the other.
#pragma once

#include <cstdint>
#include <iosfwd>

#include "geometry/SpecialAssembly.h"
#include "records/NetworkRecords.h"

class PRJHeatPipe : public SpecialAssembly<PRJHeatPipe, TypeCode::heatPipe, &ZYNVisitor::visitPRJHeatPipe> {
 public:
  // Nothing can be attached, but its content has the material of what contains the pipe.
  static constexpr AttachRule attachRules[] = {{AttributeType::material, "material", Scope::inheritable, 0xff}};
  using SpecialAssembly::SpecialAssembly;
  explicit PRJHeatPipe(const HeatPipeRecord& record) { setFromRecord(record); }

  void setFromRecord(const HeatPipeRecord& record);  // the serial stays
  HeatPipeRecord getRecord() const;

  bool canContainType(uint32_t type) const override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  std::ostream& print(std::ostream& stream) const override;

 private:
  HeatPipeRecord data_;  // its identity does not count
};
