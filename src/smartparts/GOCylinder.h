// A solid cylinder about its own z axis, from z = 0 up. The grid knows boxes and right-angled prisms alone, so the part
// stands there as a stair of blocks that follows the circle, and prisms that fill the steps to a regular polygon.
#pragma once

#include <vector>

#include "geometry/BoardComponentBody.h"
#include "records/CylinderRecord.h"
#include "smartparts/SmartPart.h"

class GOCylinder : public BoardComponentBody<
                       SmartPart<GOCylinder, CylinderRecord, TypeCode::cylinder, &ZYNVisitor::visitGOCylinder>> {
 public:
  enum Problem : uint32_t { negativeSteps = 1, noRadius, noHeight, tooManySolids };
  static constexpr AttachRule attachRules[] = {{AttributeType::material, "material", Scope::inheritable},
                                               {AttributeType::thermal, "thermal"},
                                               {AttributeType::surface, "surfacefinish", Scope::finish, notOnFaces},
                                               {AttributeType::radiation, "radiation", Scope::face, notOnFaces}};
  using BoardComponentBody::BoardComponentBody;

  // How many solids it takes; from 398 steps on, a few more.
  static uint64_t countSolidsOf(const CylinderRecord& record);
  double getHalfWidth() const;  // of the cross-section; the circle can be wider
  // Whether the running product builds cylinders. Where it does not, the grid takes each as one object.
  virtual bool isRealised() const;

  bool hasVolume() const override { return true; }
  bool canDecompose() const override { return true; }
  Pieces decompose() override { return copyPrimitives(); }
  std::vector<uint32_t> validate() const override;
  // One, and for each step one more, or five with prisms: not the number of the solids.
  uint32_t countPrimitives() override;
  // A side that changes gives the diameter, the smaller one when both do. The cylinder stays in the middle of the box.
  bool resize(const Vector3D& size) override;
  bool resizeBox(const Vector3D& size) override;

  ZYNDoubleBox getLocalBoundingBox() override;
  ZYNDoubleBox computeGlobalBoundingBox() override { return getGlobalBox(); }
  ZYNDoubleBox getCachedGlobalBox(BoxCache& cache) override { return PRJTransfObj::getCachedGlobalBox(cache); }

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group) override;
  void fillEDAComponentData(zyndata::GenObjSizeDataSet& set) override;

 protected:
  virtual uint64_t countSolids() const { return countSolidsOf(record_); }
  double getStepAngle() const;
  // The corners of the polygon in the quarter between the y and the x axis, from the y axis on: one more than steps.
  std::vector<Point2D> getQuarter() const;

  void makePrimitives() override;
  uint32_t& sizeUnit() override { return record_.lengthUnit; }
  bool canBuild() const override { return isRealised() && BoardComponentBody::canBuild(); }
  void handDownHeat() override { shareHeat(); }
  bool showsFaces() const override { return false; }

 private:
  double getPolygonRadius() const;
};
