// What the sheet of a design object shows of the geometry in it.
#pragma once

#include "data/DataChangeRecord.h"
#include "datasets/EDABoardMaterialProperties.h"

class AttributeCarrier;
namespace zyndata {
class AttributeResolver;
}

// A user sees these values and cannot change them here.
template <class... Setting>
void showOnly(Setting&... settings) {
  (settings.showOnly(), ...);
}

// The material of an object as a whole, where it has one. Only the units in which it is shown are taken back.
void fillMaterialSummary(const AttributeCarrier& object, zyndata::EDABoardMaterialProperties& summary);
void applyMaterialSummary(const AttributeCarrier& object, const zyndata::EDABoardMaterialProperties& next,
                          zyndata::EDABoardMaterialProperties& previous, zyndata::AttributeResolver* resolver,
                          zyndata::DataChangeRecord& record);
