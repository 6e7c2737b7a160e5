// What all solid bodies have in common, whatever their shape: a material, its own or that of the assembly around it, a
// thermal attribute, and surface attributes for each face or for all. A shape says which faces it lacks:
//
//   class PRJSolidTet
//       : public SlopedSolid<Primitive<PRJSolidTet, PRJTet, TypeCode::solidTet, &ZYNVisitor::visitPRJSolidTet>> {
//    public:
//     static constexpr auto attachRules = solidRules(notOn(1) | notOn(3) | notOn(5));
#pragma once

#include <array>
#include <cstdint>
#include <iterator>

#include "model/AttachRule.h"
#include "model/GridCollector.h"
#include "model/IProperty.h"
#include "records/ThermalAttributeRecord.h"

class PRJMaterialP;
class PRJRadiationP;
class PRJSurfExchP;
class PRJSurfaceP;
class PRJThermalP;
class PRJTransfObj;

constexpr std::array<AttachRule, 6> solidRules(int refusedFaces) {
  const auto refused = static_cast<uint8_t>(refusedFaces);
  return {{{AttributeType::surface, "surfacefinish", Scope::finish, refused},
           {AttributeType::surfaceExchange, "surfaceexchange", Scope::face, refused},
           {AttributeType::radiation, "radiation", Scope::face, refused},
           {AttributeType::thermal, "thermal"},
           {AttributeType::material, "material", Scope::inheritable},
           {0, "blockcorrection"}}};
}

// For what stands in the place of solids, and carries what they do. Each row refuses these faces, too.
template <std::size_t count>
constexpr std::array<AttachRule, count> refusingOn(int faces, std::array<AttachRule, count> rules) {
  for (AttachRule& rule : rules) rule.refusedFaces |= static_cast<uint8_t>(faces);
  return rules;
}

// The keys of face 0 to 7; other codes name no face.
constexpr AttachFace faceKeyFrom(const std::array<AttachFace, 8>& keys, int face) {
  return face >= 0 && face <= 7 ? keys[face] : AttachFace("");
}

template <class Base>
class SolidBody : public Base {
 public:
  using Base::Base;

  // What the solver sees in the body.
  uint32_t getSolidRegionCode() const override {
    const Interface::IProperty* const thermal = this->getAttribute(AttributeType::thermal);
    const bool hasMaterial = this->getAttribute(AttributeType::material) != nullptr;
    if (!thermal) return hasMaterial ? solidRegion : plainRegion;
    const uint32_t model = thermal->getThermalModel();
    if (!hasMaterial) return model == ThermalModel::temperature ? solidRegion : plainRegion;
    constexpr uint32_t byModel[] = {solidRegion, fixedRegion, plainRegion, plainRegion};
    return model < std::size(byModel) ? byModel[model] : 0;
  }

  template <class A = PRJMaterialP>
  A* getMaterial() const {
    return this->template getAttributeAs<A>(AttributeType::material);
  }
  template <class A = PRJMaterialP>
  A* getCachedMaterial() const {
    return getMaterial<A>();
  }
  template <class A = PRJThermalP>
  A* getThermal() const {
    return this->template getAttributeAs<A>(AttributeType::thermal);
  }
  template <class A = PRJSurfaceP>
  A* getSurfaceFinish(int face) const {
    return this->template getAttributeAs<A>(AttributeType::surface, face);
  }
  template <class A = PRJSurfExchP>
  A* getSurfaceExchange(int face) const {
    return this->template getAttributeAs<A>(AttributeType::surfaceExchange, face);
  }
  template <class A = PRJRadiationP>
  A* getRadiation(int face) const {
    return this->template getAttributeAs<A>(AttributeType::radiation, face);
  }

 protected:
  static constexpr uint32_t plainRegion = 10, solidRegion = 11, fixedRegion = 21;
};

// The times at which the functions of the body's transient power begin and end.
void addTransientTimes(PRJTransfObj& body, TimeCollector& times);

// Prisms and tetrahedra, which tell the time grid by themselves when their power changes.
template <class Base>
class SlopedSolid : public SolidBody<Base> {
 public:
  using SolidBody<Base>::SolidBody;

  void addToGridCollector(GridCollector* boxes, TimeCollector* times) override {
    if (times) addTransientTimes(*this, *times);
    Base::addToGridCollector(boxes, times);
  }
};
