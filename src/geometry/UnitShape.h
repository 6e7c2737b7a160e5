// The base of the shapes that are a unit box in their own frame, or a unit square: cuboids, rectangles, tetrahedra,
// prisms and sloping plates. They hold neither size nor position; the relative transform stretches and places the box.
#pragma once

#include "model/PRJTransfObj.h"

class UnitShape : public PRJTransfObj {
 public:
  UnitShape() = default;
  explicit UnitShape(const EntityRecord& record) : PRJTransfObj(record) {}
  explicit UnitShape(const ObjectRecord& record) : PRJTransfObj(record) {}
  UnitShape(const EntityRecord& record, const Vector3D& position, const Vector3D& size);  // in the parent's frame

  ZYNDoubleBox getLocalBoundingBox() override;
  ZYNDoubleBox getLocalExtentBox() override { return UnitShape::getLocalBoundingBox(); }
  // The extent boxes enclose the whole unit box, however it is turned.
  ZYNDoubleBox getRelativeExtentBox() override;
  Vector3D getRelativeExtentSize() override;  // exact, however far away the object stands
  ZYNDoubleBox computeGlobalExtentBox() override;
  // Resize the extent box. Its lower corner stays, with mode 1 the object's origin. An axis without an extent, or that
  // is asked for nearly nothing or less, stays as it is.
  void setRelativeSize(const Vector3D& size, int mode) override;
  void setGlobalSize(const Vector3D& size, int mode) override;

  void offerSettings(zyndata::LocationDataSet& set) const override;

 protected:
  virtual bool isFlat() const { return false; }  // a square, without an extent along its own z
  // The size that comes of a request, axis by axis what is asked for or what is there now.
  virtual Vector3D settled(const Vector3D& wanted, const Vector3D& now, bool global) const;
};
