// A flat plate that rises at an angle: a ramp, a tilted baffle or a sloping roof. Along its own x axis it has its
// width; its lower face rises from the origin along y and z. Thin, it is one sloping primitive, and its thickness is a
// value for the solver. Thick, it is cut into solids that fill it.
#pragma once

#include <vector>

#include "records/SlopingPlateRecord.h"
#include "smartparts/SmartPart.h"

class GOSlopingPlate : public SmartPart<GOSlopingPlate, SlopingPlateRecord, TypeCode::slopingPlatePart,
                                        &ZYNVisitor::visitGOSlopingPlate> {
 public:
  enum Problem : uint32_t {
    noWidth = 1,
    noLength = 2,  // these two of a plate that is given by its angle
    noSlope = 3,
    noRise = 2,  // and these of one that is given by its sides
    noRun = 3,
    noThickness = 5,
    tooManySolids = 6
  };
  static constexpr AttachRule attachRules[] = {
      {AttributeType::material, "material", Scope::inheritable, notOn(7)},
      {AttributeType::surface, "surfacefinish", Scope::finish, notOn(7)},
      {AttributeType::thermal, "thermal", Scope::object, notOn(7)},
      {AttributeType::radiation, "radiation", Scope::face, notOn(7)},
      {AttributeType::surfaceExchange, "surfaceexchange", Scope::face, notOn(7)}};
  using SmartPart::SmartPart;
  static void derive(SlopingPlateRecord& record);  // the slope from the sides, or these from the slope

  bool isThick() const { return record_.modelingLevel == 0; }
  // Whether the running product builds it. Where it does not, the grid takes a thick plate by its two faces.
  bool isRealised() const;

  bool canDecompose() const override { return isThick(); }
  Pieces decompose() override { return isThick() ? copyPrimitives() : Pieces(); }
  std::vector<uint32_t> validate() const override;
  // A thick plate turns until it fills the box. One that is given by its sides keeps its length.
  bool resize(const Vector3D& size) override;

  // The boxes around the sloping faces of a thick plate; not valid for any other.
  ZYNDoubleBox lowerFaceLocalBox() const;
  ZYNDoubleBox upperFaceLocalBox() const;
  ZYNDoubleBox lowerFaceGlobalBox() const { return toGlobalBox(lowerFaceLocalBox()); }
  ZYNDoubleBox upperFaceGlobalBox() const { return toGlobalBox(upperFaceLocalBox()); }

  ZYNDoubleBox getLocalBoundingBox() override;
  ZYNDoubleBox computeGlobalBoundingBox() override;
  ZYNDoubleBox getCachedGlobalBox(BoxCache& cache) override;
  Transform3D getEffectiveGlobalRotation() const override;  // of the sloping face
  bool isDecomposableForGrid() const override { return false; }
  void addToGridCollector(GridCollector* boxes, TimeCollector* times) override;

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

 protected:
  void makePrimitives() override;
  bool canBuild() const override { return isRealised() && SmartPart::canBuild(); }
  void handDownHeat() override { isThick() ? shareHeat() : SmartPart::handDownHeat(); }
  int childFace(const PRJTransfObj& child, int face) const override;

 private:
  bool isBySides() const { return record_.defineUsing != 0; }
  Vector3D getThickness() const;  // from the lower face to the upper one

  void makeSolids();
};
