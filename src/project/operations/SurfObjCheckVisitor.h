// Finds what a geometry object lies on: the solid that contains its box and, for a flat object, the cut-out or the
// domain that has it on one of its faces. Of several the last one in the model counts. Deactivated content is left out.
//
//   SurfObjCheckVisitor check(plate, 1e-6);
//   project.geometricModel.accept(check);
//   if (check.domain) ... check.getFaceOn(check.domain) ...
#pragma once

#include "base/ZYNBox.h"
#include "model/ZYNVisitor.h"

class SurfObjCheckVisitor final : public ZYNVisitor {
 public:
  SurfObjCheckVisitor(PRJTransfObj& object, double tolerance);  // relative to the size of the bounds

  PRJTransfObj* container = nullptr;
  PRJTransfObj* cutOut = nullptr;
  PRJTransfObj* domain = nullptr;

  // The other object's own face that the object lies on, 1 to 6 as in `Placement`; 0: none, or no object.
  int getFaceOn(PRJTransfObj* other) const;

  uint32_t getTraversalMode() override { return 1; }
  void visitPRJTransfObj(PRJTransfObj& object) override;
  void visitPRJSolidCuboid(PRJSolidCuboid& object) override;
  void visitPRJSolidPrism(PRJSolidPrism& object) override;
  void visitPRJCutOut(PRJCutOut& object) override;
  void visitPRJOverAll(PRJOverAll& object) override;

 private:
  bool isWithinTolerance(ZYNDoubleBox& shared) const;
  bool liesOnFaceOf(PRJTransfObj& other) const;

  PRJTransfObj& object_;
  double tolerance_;
  ZYNDoubleBox box_;
};
