// The solid block, from which users and smart parts build most bodies. It has a material, its own or that of the
// assembly around it, a thermal attribute, and surface attributes for each face or for all.
#pragma once

#include "geometry/BoardComponentBody.h"
#include "geometry/PRJCuboid.h"
#include "geometry/Primitive.h"

class GeomGridInterface;
class PRJMaterialP;
class PRJRadiationP;
class PRJSurfExchP;
class PRJSurfaceP;
class PRJThermalP;
struct BlockWithHolesRecord;

class PRJSolidCuboid
    : public BoardComponentBody<
          Primitive<PRJSolidCuboid, PRJCuboid, TypeCode::solidCuboid, &ZYNVisitor::visitPRJSolidCuboid>> {
 public:
  static constexpr AttachRule attachRules[] = {
      {AttributeType::surface, "surfacefinish", Scope::finish, notOn(7)},
      {AttributeType::surfaceExchange, "surfaceexchange", Scope::face, notOn(7)},
      {AttributeType::radiation, "radiation", Scope::face, notOn(7)},
      {AttributeType::thermal, "thermal"},
      {AttributeType::material, "material", Scope::inheritable},
      {0, "blockcorrection"}};
  using BoardComponentBody::BoardComponentBody;
  PRJSolidCuboid(const PRJSolidCuboid& other) : BoardComponentBody(other) {}  // asks the grid for itself
  PRJSolidCuboid& operator=(const PRJSolidCuboid&) = default;
  // The solid block that covers the same space as a block with holes, under its serial and name.
  PRJSolidCuboid(const PRJTransfObj& block, const BlockWithHolesRecord& record);

  bool hasVolume() const override { return getCollapsedTo() == 0; }
  uint32_t getSolidRegionCode() const override { return getRegionCodeFromAttributes(); }
  uint32_t getRegionCodeFromAttributes() const;  // what the solver sees in the block
  bool hasPositiveTotalPower() const;
  int getGlobalElectricalDirection() const;  // 0 the longest, or a global axis

  template <class A = PRJMaterialP>
  A* getMaterial() const {
    return getAttributeAs<A>(AttributeType::material);
  }
  template <class A = PRJMaterialP>
  A* getCachedMaterial() const {
    return getMaterial<A>();
  }
  template <class A = PRJThermalP>
  A* getThermal() const {
    return getAttributeAs<A>(AttributeType::thermal);
  }
  template <class A = PRJSurfaceP>
  A* getSurfaceFinish(int face) const {
    return getAttributeAs<A>(AttributeType::surface, face);
  }
  template <class A = PRJSurfExchP>
  A* getSurfaceExchange(int face) const {
    return getAttributeAs<A>(AttributeType::surfaceExchange, face);
  }
  template <class A = PRJRadiationP>
  A* getRadiation(int face) const {
    return getAttributeAs<A>(AttributeType::radiation, face);
  }

  // The box of the grid cells that cover the block. Asked again when the block has moved or was resized.
  ZYNDoubleBox getCachedCellExtent(GeomGridInterface& grid);
  void clearCachedGeometry() override { coveredBox_ = {}; }

 protected:
  void offerSettings(zyndata::LocationDataSet& set) const override;
  AttachFace faceKey(int face) const override { return face == 7 ? AttachFace("AllFaces") : PRJCuboid::faceKey(face); }

 private:
  ZYNDoubleBox coveredBox_, cellExtent_;  // the block's global box, and the cells that were found for it
};
