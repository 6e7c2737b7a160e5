// How heat passes between a solid and the fluid: through the surface of the solid, or through the volume that it stands
// in, and against which temperature. Faces of solids carry it, and heat sinks have one of their own. The coefficient of
// a volume can follow the speed of the fluid by a profile.
#pragma once

#include <cstddef>
#include <cstdint>
#include <iosfwd>

#include "attributes/OrderedCurve.h"
#include "attributes/RecordAttribute.h"
#include "records/SurfaceExchangeAttributeRecord.h"

namespace zyndata {
class CurveDataSet;
}

class PRJSurfExchP : public RecordAttribute<PRJSurfExchP, SurfaceExchangeAttributeRecord,
                                            AttributeType::surfaceExchange, &ZYNVisitor::visitPRJSurfExchP> {
 public:
  using RecordAttribute::RecordAttribute;

  uint32_t getHTCMode() const { return data.htcMode; }
  float getHTC() const { return data.htc; }
  uint32_t getRefTempMode() const { return data.refTempMode; }
  float getRefTemp() const { return data.refTemp; }

  // The profile over the speed. The last point added stands before others of its speed.
  void addCurvePoint(CurvePoint point) { curve_.add(point, SameX::putInFront); }
  void removeCurvePointAt(std::size_t index);
  void removeCurvePointsAtX(float x) { curve_.removeAtX(x); }
  CurvePoint getCurvePoint(std::size_t index) const { return curve_.at(index); }
  CurvePoint findCurvePoint(float x) const { return curve_.find(x); }
  std::size_t getCurvePointCount() const { return curve_.size(); }

  bool isEqual(const PRJSurfExchP& other) const;  // units and profile do not count
  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override { curve_.exchangeRecords(x, "curve"); }
  void fillCurveDataSet(zyndata::CurveDataSet& chart) const;
  std::ostream& print(std::ostream& stream) const override;

 private:
  OrderedCurve curve_;
};
