/*
 * Carries the material summary from an object's material attribute to a sheet and takes changed
 * units back. An object without a material leaves the summary and the record as they are.
 */
#include "board/ShownSettings.h"

#include "attributes/PRJMaterialP.h"
#include "data/AttributeResolver.h"
#include "model/AttributeCarrier.h"

void fillMaterialSummary(const AttributeCarrier& object, zyndata::EDABoardMaterialProperties& summary) {
  const auto* const material = object.getAttributeAs<PRJMaterialP>(AttributeType::material);
  if (material) material->fillMaterialSummary(summary);
}

void applyMaterialSummary(const AttributeCarrier& object, const zyndata::EDABoardMaterialProperties& next,
                          zyndata::EDABoardMaterialProperties& previous, zyndata::AttributeResolver* resolver,
                          zyndata::DataChangeRecord& record) {
  auto* const material = object.getAttributeAs<PRJMaterialP>(AttributeType::material);
  if (!material || !material->applyMaterialSummaryUnits(next, previous)) return;
  // Reached only when the material reports a change, so an unchanged sheet marks nothing and
  // notifies nobody.
  record.markUnit();
  if (resolver) resolver->notifyChanged(*material);
}
