// A plate with a regular pattern of holes in a flow of air. It makes the resistance that the air meets and, where it
// straightens the flow, a source that allows none along the plate.
#pragma once

#include "attributes/PRJEMVentP.h"
#include "smartparts/SmartPart.h"

class PRJResistanceP;
struct ResistanceAttributeRecord;
namespace zyndata {
class PerforatedPlateDataSet;
}

class GOPerforatedPlate : public SmartPart<GOPerforatedPlate, PerforatedPlateRecord, TypeCode::perforatedPlate,
                                           &ZYNVisitor::visitGOPerforatedPlate> {
 public:
  enum Problem : uint32_t { noSizeX = 2, noSizeY, tooManyHoles };
  static constexpr AttachRule attachRules[] = {{0, "coldaisle"}, {0, "coldaislesub"}};

  using SmartPart::SmartPart;
  GOPerforatedPlate() = default;
  // A new plate whose free area follows from its holes takes it from there.
  explicit GOPerforatedPlate(const ObjectRecord& object, const PerforatedPlateRecord& record = {});

  bool setFromRecord(const PerforatedPlateRecord& record);  // answers whether the plate is valid
  PRJEMVentP getVent() const;                               // for the electromagnetic analysis

  std::vector<uint32_t> validate() const override;
  bool resize(const Vector3D& size) override;
  ZYNDoubleBox getLocalBoundingBox() override;
  Interface::IProperty* getAttribute(uint32_t type, int face = 0) const override {
    return type == AttributeType::material ? nullptr : SmartPart::getAttribute(type, face);
  }

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

 protected:
  void makePrimitives() override;

 private:
  ResistanceAttributeRecord describeResistance() const;
  std::unique_ptr<PRJResistanceP> makeResistance() const;
  void exchangeHoles(zyndata::Exchange& x, zyndata::PerforatedPlateDataSet& set);
};
