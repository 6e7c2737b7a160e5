// A thermo-electric cooler, described as a data sheet does: by its current, its maximum ratings at two temperatures of
// the hot side, and its ceramic plates. The model has its lower half, which takes up heat, its upper half, which gives
// it off, and the plane between them.
#pragma once

#include "records/MaterialAttributeRecord.h"
#include "records/TECRecord.h"
#include "records/TECThermalRecord.h"
#include "smartparts/PartOfOneMaterial.h"

namespace zyndata {
class TECDataSet;
}

class PRJMaterialP;

class GOTEC : public PartOfOneMaterial<GOTEC, TECRecord, &TECRecord::ceramicMaterial, TypeCode::thermoElectricCooler,
                                       &ZYNVisitor::visitGOTEC> {
 public:
  enum Problem : uint32_t { thickCeramic = 1, wrongTemperatures, noCeramic };
  static constexpr uint8_t notOnSides = notOn(1) | notOn(2) | notOn(3) | notOn(4) | notOn(7);
  static constexpr AttachRule attachRules[] = {{AttributeType::material, "material", Scope::inheritable},
                                               {AttributeType::surface, "surfacefinish", Scope::finish, notOnSides},
                                               {AttributeType::radiation, "radiation", Scope::face, notOnSides}};
  using PartOfOneMaterial::PartOfOneMaterial;
  GOTEC(const GOTEC& other) : PartOfOneMaterial(other) {
    makeNewSerial();
  }  // each cooler is its own, whoever copies it
  GOTEC& operator=(const GOTEC& other);

  static void derive(TECRecord& record);

  bool hasVolume() const override { return true; }
  std::vector<uint32_t> validate() const override;
  uint32_t countPrimitives() override { return isValid() ? 3 : 0; }
  bool resize(const Vector3D& size) override;
  void adjustGlobalSize(const Vector3D& size, int mode) override;  // and thins the ceramic that would not fit
  ZYNDoubleBox getLocalBoundingBox() override;

  Interface::IProperty* getCeramicMaterial() const { return getAttachedMaterial(); }
  int getStackingAxis() const { return toGlobalAxis(3).axis; }  // from the cold side to the hot one
  // Just inside of the middle of either face, in global metres.
  Vector3D getColdSidePoint() const { return getPointAt(insideFace); }
  Vector3D getHotSidePoint() const { return getPointAt(record_.size.z - insideFace); }

  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;

 protected:
  void makePrimitives() override;
  bool handsDown(uint32_t type) const override { return type != AttributeType::material; }  // the halves have their own

 private:
  struct Half;
  static const Half halves[2];
  static constexpr double insideFace = 1e-5;

  TECThermalRecord describe(const Half& half) const;
  MaterialAttributeRecord describeMaterial(const PRJMaterialP& ceramic) const;
  Vector3D getPointAt(double height) const;
  void exchangeRating(zyndata::Exchange& x, zyndata::TECDataSet& set, std::size_t index);
};
