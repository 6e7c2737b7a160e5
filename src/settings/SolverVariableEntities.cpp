/*
 * Moves the values of relaxation, initial value and ranges between the project's entities and the
 * records or sheets that show and store them, and checks the ranges on the way.
 */
#include "settings/SolverVariableEntities.h"

#include <ostream>

using zyndata::Change;

void PRJSolControl::exchangePart(zyndata::Exchange& x, zyndata::VariableData& part) {
  x(part.linearRelaxation, data.linearRelaxation, Change::parameter);
}

std::ostream& PRJSolControl::print(std::ostream& stream) const {
  return stream << "Variable: " << static_cast<int32_t>(data.variableId) << "\nlinRelax: " << data.linearRelaxation
                << "\nErrorFrq: " << data.errorFrequency << "\nRelax   : " << data.relaxation << '\n';
}

InitVarRecord& PRJInitVar::getValues(InitVarRecord& record) const {
  // Copying `data` overwrites the whole record, so the caller's identity is put aside first and
  // restored after.
  const EntityRecord identity = record.identity;
  record = data;
  record.identity = identity;
  return record;
}

void PRJInitVar::exchangePart(zyndata::Exchange& x, zyndata::InitialVariableData& part) {
  x(part.initialValue, data.initType, Change::parameter);
  x(part.value, data.userValue, Change::parameter);
}

std::ostream& PRJInitVar::print(std::ostream& stream) const {
  return stream << "Variable: " << data.variableId << "\ninitType: " << data.initType
                << "\nuserValue:" << data.userValue << '\n';
}

PRJRange::PRJRange(uint32_t variableId) { data.variableId = variableId; }

bool PRJRange::setFromRecord(const RangeRecord& record) {
  if (record.variableId != data.variableId) return false;
  data.spareWord = record.spareWord;
  // When the second range is refused, the first one and the spare word have already been taken.
  return setEnds(data.first, record.first) && setEnds(data.second, record.second);
}

bool PRJRange::setEnds(RangeRecord::Ends& ends, RangeRecord::Ends next) {
  // Written as a negation so that an end that is no number is refused too, as are equal ends.
  if (!(next.low < next.high)) return false;
  ends = next;
  return true;
}
