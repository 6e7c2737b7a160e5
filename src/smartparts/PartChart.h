// The chart of a part with a characteristic curve. It finds the part by its serial, since users may delete the part
// while the chart is on show. Beside the curve it shows how the last solution ran the objects that the solver knows the
// part by, all of one type.
#pragma once

#include <utility>
#include <vector>

#include "data/AttributeResolver.h"
#include "datasets/DeviceCurveDataSet.h"
#include "smartparts/GOGenericObject.h"

inline void setChartPart(zyndata::DeviceCurveDataSet& chart, const GOGenericObject& part, std::vector<ZYNSerial> solved,
                         uint32_t type) {
  chart.setSolvedObjects(std::move(solved), type);
  chart.setOwner([serial = part.getSerial()](zyndata::CurveDataSet& set) {
    const zyndata::AttributeResolver* const resolver = set.getAttributeResolver();
    auto* const owner = resolver ? dynamic_cast<GOGenericObject*>(resolver->getObject(serial)) : nullptr;
    if (owner) owner->refreshDataSet(set);
  });
}
