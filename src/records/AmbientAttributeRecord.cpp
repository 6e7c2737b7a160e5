/*
 * Starts an ambient record from its defaults and the chosen units, then lets the product
 * configuration override temperatures and heat transfer coefficient.
 */
#include "records/AmbientAttributeRecord.h"

#include "files/ProductConfig.h"

AmbientAttributeRecord& initAmbientRecord(AmbientAttributeRecord& record, const char* name, const UnitSettings* units) {
  constexpr std::size_t velocitySlot = 10;
  initRecord(record, name, units);
  // `UnitField` reaches direct members only, so the units inside the wind array are set here.
  for (auto& component : record.wind) component.unit = units ? units->at(velocitySlot) : 0;
  const ProductConfig& product = productConfig();
  // Without a configured value both temperatures stay at 35.
  if (const auto temperature = product.getDefaultDouble("ambientTemperature")) {
    record.temperature = record.radiantTemperature = static_cast<float>(*temperature);
  }
  if (const auto coefficient = product.getDefaultDouble("ambientHTC")) {
    record.heatTransferCoefficient = static_cast<float>(*coefficient);
  }
  return record;
}
