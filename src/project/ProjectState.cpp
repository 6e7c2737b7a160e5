#include "project/ProjectState.h"

#include "attributes/PRJResistanceP.h"
#include "data/TypeCode.h"
#include "model/PRJTransfObj.h"
#include "project/AttributeRules.h"

void ProjectState::changed(const PRJTransfObj& object) {
  const uint32_t type = object.getTypeCode();
  modified = 1;
  if (type != TypeCode::regionRectangle) gridOutOfDate = 1;
  if (type != TypeCode::monitorPoint) lowerSolutionTo(0);
}

void ProjectState::removed(const PRJTransfObj& object) {
  changed(object);
  if (object.getTypeCode() != TypeCode::monitorPoint) solutionOutOfDate = 1;
}

void ProjectState::attributeChanged(uint32_t type, const PRJProperty* attribute) {
  const AttributeRule& rule = *findAttributeRule(type);
  const auto* const resistance = dynamic_cast<const PRJResistanceP*>(attribute);
  const bool isPlanar = resistance && resistance->getResistanceModel() == 0;
  modified = 1;
  if (rule.grid) gridOutOfDate = 1;
  if (rule.solution || (isPlanar && resistance->getUseCount() > 0)) solutionOutOfDate = 1;
  lowerSolutionTo(rule.solutionState);
}
