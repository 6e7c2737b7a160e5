// The box that places a flow resistance in the model. Collapsed to a plate it can be tilted by up to 90 degrees, about
// an axis in its plane. Its own transform is that of the plate without the tilt; global sizes and boxes are those of
// the tilted plate.
#pragma once

#include "geometry/PRJCuboid.h"
#include "geometry/Primitive.h"
#include "geometry/TiltedPlate.h"

class PRJGrid;
class PRJResistanceP;

class PRJResistanceCuboid : public TiltedPlate<Primitive<PRJResistanceCuboid, PRJCuboid, TypeCode::resistanceCuboid,
                                                         &ZYNVisitor::visitPRJResistanceCuboid>> {
 public:
  static constexpr AttachRule attachRules[] = {{AttributeType::resistance, "resistance"}};
  static constexpr uint32_t fixedMask = thermalAnalysis;
  using TiltedPlate::TiltedPlate;
  PRJResistanceCuboid() = default;
  explicit PRJResistanceCuboid(const ObjectRecord& record);
  PRJResistanceCuboid(const PRJResistanceCuboid& other);
  PRJResistanceCuboid& operator=(const PRJResistanceCuboid&) = default;

  void attachResistance(Interface::IProperty* resistance) { setAttribute(AttributeType::resistance, resistance); }
  void detachResistance() { detachAttribute(AttributeType::resistance); }
  template <class A = PRJResistanceP>
  A* getResistance() const {
    return getAttributeAs<A>(AttributeType::resistance);
  }
  template <class A = PRJResistanceP>
  A* getCachedResistance() const {
    return getResistance<A>();
  }
  ZYNIntBox getCellIndexBox(const PRJGrid& grid);  // the cells that it covers; in grid/GeometryInGrid.cpp

  void setGlobalPosition(const Vector3D& corner) override;  // of a tilted plate, where its origin comes to stand
  // A tilted plate becomes the diagonal of the box that is asked for, and keeps its thickness and its origin.
  void setGlobalSize(const Vector3D& size, int mode) override;

  void fillObjectRecord(ObjectRecord& record, bool global) override;
  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
};
