/*
 * Turns a change of an object into flags: it marks the project as modified, and the object's type
 * decides about grid and solution.
 */
#include "model/project/ProjectState.h"

#include "data/TypeCode.h"
#include "model/PRJTransfObj.h"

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
