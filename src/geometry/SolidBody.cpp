/*
 * Follows a body's thermal attribute to its transient and enters the start and end of each
 * sub-function as key points, or nothing where either of the two is absent.
 */
#include "geometry/SolidBody.h"

#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "model/PRJTransfObj.h"

void addTransientTimes(PRJTransfObj& body, TimeCollector& times) {
  const auto* const thermal = dynamic_cast<const PRJThermalP*>(body.getAttribute(AttributeType::thermal));
  const PRJTransientP* const transient = thermal ? thermal->getTransient() : nullptr;
  if (!transient) return;
  for (const auto& function : transient->getSubFunctions()) {
    times.insertKeyPointDefault(&body, function->getTStart());
    times.insertKeyPointDefault(&body, function->getTEnd());
  }
}
