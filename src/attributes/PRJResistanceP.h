// How much an object obstructs the air that passes through it, and what it filters out: resistance cuboids carry it,
// and fans, plates and heat sinks have one of their own. A planar resistance has the coefficients that a volume has
// along z. Directions are 1 x, 2 y and 3 z, species 1 to 15; there is nothing, 0, for any other.
#pragma once

#include <cstddef>
#include <cstdint>
#include <iosfwd>
#include <span>

#include "attributes/GroupIdentities.h"
#include "attributes/OrderedCurve.h"
#include "attributes/RecordAttribute.h"
#include "base/Axis.h"
#include "base/Vector3D.h"
#include "model/ShownInTurn.h"
#include "records/ResistanceAttributeRecord.h"

namespace zyndata {
struct ResistanceCoefficientGroup;
}

class PRJResistanceP : public RecordAttribute<PRJResistanceP, ResistanceAttributeRecord, AttributeType::resistance,
                                              &ZYNVisitor::visitPRJResistanceP>,
                       public GroupIdentities,  // of the object that it serves
                       public ShownInTurn {
 public:
  explicit PRJResistanceP(const ResistanceAttributeRecord& record);
  void setFromRecord(const ResistanceAttributeRecord& record);  // keeps the curve and the aisles

  uint32_t getResistanceModel() const { return data.resistanceModel; }
  uint32_t getResistanceModelType() const { return data.resistanceModelType; }
  uint32_t getLossCoefficientMode() const { return data.lossCoefficientMode; }
  uint32_t getFlowDirectionType() const { return data.flowDirectionType; }
  const Vector3D& getAngleVector() const { return angleVector_; }

  static int directionIndex(uint32_t direction) { return axisToIndex(static_cast<int>(direction)); }  // -1: none
  float getFreeAreaRatio(uint32_t direction) const { return along(direction).freeAreaRatio; }
  float getLengthScale(uint32_t direction) const { return along(direction).lengthScale; }
  float getCoeffA(uint32_t direction) const { return along(direction).coeffA; }
  float getCoeffB(uint32_t direction) const { return along(direction).coeffB; }
  float getPowerIndex(uint32_t direction) const { return along(direction).powerIndex; }
  float getFilterEfficiency(uint32_t species) const;  // in percent

  // The resistance by the logarithm of the Reynolds number. The last point added stands before others of its x.
  void addCurvePoint(CurvePoint point) { curve_.add(point, SameX::putInFront); }
  void removeCurvePointAt(std::size_t index);
  void removeCurvePointsAtX(float x) { curve_.removeAtX(x); }
  void clearCurve() { curve_.clear(); }
  void setCurvePoints(std::span<const CurvePoint> points) { curve_.assign(points); }
  CurvePoint getCurvePoint(std::size_t index) const { return curve_.at(index); }
  CurvePoint findCurvePoint(float x) const { return curve_.find(x); }
  std::size_t getCurvePointCount() const { return curve_.size(); }

  bool isEqual(const PRJResistanceP& other) const;  // units, curve and aisles do not count
  void fillDataSet(zyndata::DataSet& set) override;
  void showEach(const std::function<void()>& look) override;  // direction, and each species that is filtered
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  std::ostream& print(std::ostream& stream) const override;

 protected:
  void writeReferences(ResistanceAttributeRecord& record) const override;

 private:
  const ResistanceDirectionData& along(uint32_t direction) const;
  void exchangeDirection(zyndata::Exchange& x, zyndata::ResistanceCoefficientGroup& group,
                         ResistanceDirectionData& direction, bool isPlanar);

  Vector3D angleVector_;  // as a user gave it, where the record has rounded numbers
  OrderedCurve curve_;
  struct Shown {                          // in the sheet
    uint32_t direction = 1, species = 0;  // counted from 0
  };
  Shown shown_;
};
