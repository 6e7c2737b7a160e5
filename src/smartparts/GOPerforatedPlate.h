// A plate with a regular pattern of holes in a flow of air. It makes the resistance that the air meets and, where it
// straightens the flow, a source that allows none along the plate.
#pragma once

#include "attributes/PRJEMVentP.h"
#include "attributes/PRJResistanceP.h"
#include "attributes/PRJSourceP.h"
#include "smartparts/SmartPart.h"

namespace zyndata {
class PerforatedPlateDataSet;
}

class GOPerforatedPlate : public SmartPart<GOPerforatedPlate, PerforatedPlateRecord, TypeCode::perforatedPlate,
                                           &ZYNVisitor::visitGOPerforatedPlate> {
 public:
  enum Problem : uint32_t { noSizeX = 2, noSizeY, tooManyHoles };
  static constexpr AttachRule attachRules[] = {{0, "coldaisle"}, {0, "coldaislesub"}};

  GOPerforatedPlate() = default;
  explicit GOPerforatedPlate(const PerforatedPlateRecord& record) : SmartPart(record) { updateAttributes(); }
  // A new plate whose free area follows from its holes takes it from there.
  explicit GOPerforatedPlate(const ObjectRecord& object, const PerforatedPlateRecord& record = {});
  GOPerforatedPlate(const GOPerforatedPlate&) = default;
  GOPerforatedPlate& operator=(const GOPerforatedPlate&) = default;
  ~GOPerforatedPlate() override { deletePrimitives(); }  // which refer to the plate's attributes

  bool setFromRecord(const PerforatedPlateRecord& record);  // answers whether the plate is valid
  const PRJEMVentP& getVent() const { return vent_; }

  std::vector<uint32_t> validate() const override;
  bool resize(const Vector3D& size) override;
  ZYNDoubleBox getLocalBoundingBox() override;
  Interface::IProperty* getAttribute(uint32_t type, int face = 0) const override {
    return type == AttributeType::material ? nullptr : SmartPart::getAttribute(type, face);
  }

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;

 protected:
  void makePrimitives() override;
  void groupChanged(GroupKind kind) override;

 private:
  PerforatedPlateRecord describeVent() const;
  ResistanceAttributeRecord describeResistance() const;
  void updateAttributes();
  void exchangeHoles(zyndata::Exchange& x, zyndata::PerforatedPlateDataSet& set);

  PRJEMVentP vent_{describeVent()};
  PRJResistanceP resistance_{describeResistance()};
  PRJSourceP straightening_ = makeStraightening();
  static PRJSourceP makeStraightening();
};
