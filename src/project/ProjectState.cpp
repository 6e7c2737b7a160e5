/*
 * Turns changes of objects and attributes into marks on the project. Marks are only set here and
 * the solution state is only lowered, so several changes add up in whatever order they come. What
 * an attribute changes is looked up in the rules by its type.
 */
#include "project/ProjectState.h"

#include "attributes/PRJResistanceP.h"
#include "data/DataChangeRecord.h"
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

void ProjectState::changed(const PRJTransfObj& object, const zyndata::DataChangeRecord& record) {
  modified = 1;
  // This goes through the plain change, so the exceptions for region rectangles and monitor points
  // hold here, too.
  if (record.getReach() == zyndata::Reach::grid) changed(object);
  const bool isSolved = object.getTypeCode() != TypeCode::monitorPoint;
  if (record.getReach() == zyndata::Reach::solution && isSolved) lowerSolutionTo(0);
  if (!record.getChangedGroups().empty()) solutionOutOfDate = 1;
  for (const AttributeRule& rule : attributeRules) {
    if (record.isAttached(rule.type)) attributeAttached(object, rule.type);
  }
}

void ProjectState::attributeAttached(const PRJTransfObj& object, uint32_t type) {
  const AttributeRule* const rule = findAttributeRule(type);
  if (!rule) return;
  modified = 1;
  // For a deactivated object only the grid mark of the rule counts.
  object.state.deactivated == 0 ? mark(rule->whenAttached) : mark({.grid = rule->whenAttached.grid});
}

void ProjectState::mark(const Outdated& outdated) {
  if (outdated.grid) gridOutOfDate = 1;
  if (outdated.solution) solutionOutOfDate = 1;
  lowerSolutionTo(outdated.solutionState);
}

void ProjectState::attributeChanged(uint32_t type, const PRJProperty* attribute) {
  const auto* const resistance = dynamic_cast<const PRJResistanceP*>(attribute);
  const bool isPlanar = resistance && resistance->getResistanceModel() == 0;
  modified = 1;
  // The type must have a rule. A null attribute is allowed: the cast gives null, and the rule
  // alone decides.
  mark(findAttributeRule(type)->whenChanged);
  if (isPlanar && resistance->getUseCount() > 0) solutionOutOfDate = 1;
}
