// The curve of a fan: how much pressure it builds up over the air that it moves. Its ends are two values of the device,
// the pressure at which no air moves and the flow against no pressure: a changed curve gives them to the device, and a
// changed value moves the end of the curve. Fans and recirculation devices have one.
#pragma once

#include <cstddef>
#include <span>

#include "attributes/OrderedCurve.h"

namespace zyndata {
class CurveDataSet;
}

class FanCurve {
 public:
  std::span<const CurvePoint> getCurvePoints() const { return curve_.points(); }  // in ascending flow
  std::size_t getCurvePointCount() const { return curve_.size(); }
  CurvePoint getCurvePoint(std::size_t index) const { return curve_.at(index); }  // (0, 0) where there is none
  CurvePoint findCurvePoint(float flow) const { return curve_.find(flow); }

  // A point takes the place of those at its flow; an inserted one stands before them.
  void addCurvePoint(CurvePoint point) { addCurvePoints({&point, 1}); }
  void addCurvePoints(std::span<const CurvePoint> points);
  void insertCurvePoint(CurvePoint point);
  void removeCurvePointAt(std::size_t index);  // nothing where there is none
  void removeCurvePointsAtFlow(float flow);
  void clearCurve() { curve_.clear(); }  // the two values stay

  void exchangeCurve(RecordExchange& x) { curve_.exchangeRecords(x, "fanCurve"); }

  // Takes a curve that was changed in its chart; the old chart gets the one before.
  void applyCurveDataSet(const zyndata::CurveDataSet& next, zyndata::CurveDataSet& previous);

  // Points at or beyond the new flow fall away, except for the first, which then stands at that flow, too.
  void setMaximumFlow(float flow);
  void setStagnationPressure(float pressure);

 protected:
  struct Ends {
    float &flow, &pressure;
  };
  virtual Ends curveEnds() = 0;
  ~FanCurve() = default;

  void startCurve();    // a straight one between the two values
  void followValues();  // the device has taken both from a record
  // The curve as a field of an exchange list. Undo data brings curve and values back each by itself.
  void takeCurve(const OrderedCurve& next, bool isUndo);

  OrderedCurve curve_;

 private:
  void followCurve();
};
