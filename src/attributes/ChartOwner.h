// The way back from a chart in a data set to the attribute whose curve it shows. The chart holds the attribute by its
// id in the project, so it can still be updated when a user has deleted the attribute: it then keeps what it shows.
//
//   setChartOwner(set.chart, *this, set.getAttributeResolver(),
//                 [](PRJFluidP& fluid, zyndata::CurveDataSet& chart) { fluid.fillCurveDataSet(chart); });
#pragma once

#include <utility>

#include "attributes/OrderedCurve.h"
#include "data/CurveDataSet.h"
#include "data/References.h"
#include "model/IProperty.h"

template <class Attribute, class Fill>
void setChartOwner(zyndata::CurveDataSet& chart, const Attribute& attribute, zyndata::AttributeResolver* resolver,
                   Fill fill) {
  zyndata::PropertyId id(resolver, attribute.getTypeCode());
  id.setAttribute(&attribute);
  chart.setOwner([id, fill = std::move(fill)](zyndata::CurveDataSet& set) {
    if (auto* const owner = dynamic_cast<Attribute*>(id.getAttribute())) fill(*owner, set);
  });
}

inline void loadChart(zyndata::CurveDataSet& chart, uint32_t xUnit, uint32_t yUnit, const OrderedCurve& curve) {
  const zyndata::GraphProperty& graph = chart.getGraphProperty();
  if (zyndata::UnitEnum* const unit = graph.getXAxisUnit()) unit->initValue(xUnit);
  if (zyndata::UnitEnum* const unit = graph.getYAxisUnit()) unit->initValue(yUnit);
  chart.load(curve.points());
}

// Takes a curve that was changed in its chart, where that stands alone; the old chart gets the one before.
inline bool applyChart(const zyndata::CurveDataSet& next, zyndata::CurveDataSet& previous, OrderedCurve& curve) {
  OrderedCurve changed;
  if (!take(next, changed)) return false;
  keep(previous, std::exchange(curve, changed));
  return true;
}
