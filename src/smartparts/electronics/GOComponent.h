// A component on one side of a printed circuit board, or a regular array of equal ones. It lies on the surface of the
// board whatever happens to either of them. Either the board spreads its heat, or it makes flat sources or solid blocks
// of its own. Elsewhere than on a board it works as on one that conducts.
#pragma once

#include "records/ComponentRecord.h"
#include "records/RecordExchange.h"
#include "smartparts/PartOfOneMaterial.h"

class GOPCB;

class GOComponent : public PartOfOneMaterial<GOComponent, ComponentRecord, &ComponentRecord::material,
                                             TypeCode::component, &ZYNVisitor::visitGOComponent> {
 public:
  enum Problem : uint32_t {
    wrongShareToAir = 1,
    negativePower,
    noLength,
    noWidth,
    noHeight,
    negativeBoardResistance,
    negativeSidesResistance,
    negativeCaseResistance,
    noneInX,
    noneInY,
    overlapInX,
    overlapInY,
    noMaterial,
    tooMany
  };
  static constexpr AttachRule attachRules[] = {{AttributeType::material, "material", Scope::inheritable},
                                               {AttributeType::radiation, "radiation", Scope::face}};
  static constexpr uint32_t fixedMask = 5;  // the thermal analysis of electronics

  GOComponent() = default;
  explicit GOComponent(const EntityRecord& identity) : PartOfOneMaterial(identity) {}
  explicit GOComponent(const ComponentRecord& record, Interface::IProperty* material = nullptr);
  // The component's own record says where it stands.
  explicit GOComponent(const ObjectRecord& object, const ComponentRecord& record = {},
                       Interface::IProperty* material = nullptr);

  bool setFromRecord(const ComponentRecord& record, Interface::IProperty* material);  // answers whether it is valid

  uint32_t getSide() const { return record_.sideOfBoard == 0 ? 0 : 1; }
  double getHeight() const { return record_.heightZ; }
  bool hasGeometry() const { return record_.discrete == 1; }
  bool isSolidBlock() const;  // and not a source, as on a board that does not conduct
  double getFootprintArea() const;
  double getTotalPowerValue() const;
  double getPowerToBoardSide(uint32_t side) const;  // that the board spreads there
  void placeOnBoard();
  const Transform3D& getRelativeTransform() const override;  // its height follows from the board
  const Children& children() override;
  Interface::IProperty* getAttribute(uint32_t type, int face = 0) const override;  // the radiation also of its board
  void addRotation(double degrees) override;
  double getRotationAngle() const { return rotationAngle_; }  // about its height, below 360 degrees

  std::vector<uint32_t> validate() const override;
  uint32_t countPrimitives() override;
  bool resize(const Vector3D& size) override;
  Pieces decompose() override { return hasGeometry() ? copyPrimitives() : Pieces(); }

  bool hasVolume() const override { return record_.solid != 0; }
  bool canResizeInDirection(int direction) const override;
  ZYNDoubleBox getLocalBoundingBox() override;
  ZYNDoubleBox computeGlobalBoundingBox() override { return getGlobalBox(); }
  ZYNDoubleBox getCachedGlobalBox(BoxCache& cache) override { return PRJTransfObj::getCachedGlobalBox(cache); }
  bool getTotalPower(double& power, PowerMemo* = nullptr) override { return power = getTotalPowerValue(), true; }

  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override { x("rotationAngle", rotationAngle_); }
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;

 protected:
  void makePrimitives() override;
  void moved() override { placeOnBoard(); }
  bool handsDown(uint32_t type) const override { return type == AttributeType::radiation; }
  void writeReferences(ComponentRecord& record) const override;

 private:
  struct Surface;

  GOPCB* getBoard() const;
  bool boardConducts() const;
  double getShareToAir() const;  // of its heat, where the board does not conduct
  uint32_t countTogether() const;
  ZYNDoubleBox getArrayBox() const;
  double getHeightOn(const GOPCB& board) const;
  const Transform3D& lastPlace() const { return PartOfOneMaterial::getRelativeTransform(); }  // whose height may be old
  void moveToPosition();
  void addJunctionSurfaces(const std::vector<PRJTransfObj*>& blocks);

  double rotationAngle_ = 0;
};
