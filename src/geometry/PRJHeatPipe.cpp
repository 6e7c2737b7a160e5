/*
 * Keeps two values of a heat pipe with their units in one record and carries them to and from the
 * data set and into print. The first pair is the effective resistance, the second the maximum heat
 * flow. Name and identity live in the base, so they are set and read apart from the record.
 */
#include "geometry/PRJHeatPipe.h"

#include <ostream>
#include <string>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "hostdata/HeatPipeDataSet.h"

void PRJHeatPipe::setFromRecord(const HeatPipeRecord& record) {
  data_ = record;
  setName(std::string(record.identity.getName()).c_str());
}

HeatPipeRecord PRJHeatPipe::getRecord() const {
  HeatPipeRecord record = data_;
  // A later `setName` does not reach `data_`, so the identity has to come from the base.
  record.identity = getIdentity();
  return record;
}

bool PRJHeatPipe::canContainType(uint32_t type) const {
  constexpr TypeSet content{TypeCode::solidCuboid, TypeCode::blockWithHoles, TypeCode::monitorPoint,
                            TypeCode::networkCuboid};
  return content.contains(type);
}

void PRJHeatPipe::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::HeatPipeDataSet*>(&all)) {
    using enum zyndata::Change;
    x(set->resistanceUnit, data_.firstUnit, parameter);
    x(set->effectiveResistance, data_.firstValue, parameter);
    x(set->powerUnit, data_.secondUnit, parameter);
    x(set->maximumHeatFlow, data_.secondValue, parameter);
  }
  SpecialAssembly::exchange(x, all);
}

std::ostream& PRJHeatPipe::print(std::ostream& stream) const {
  stream << data_.secondValue << '\n'
         << data_.firstValue << '\n'
         << data_.secondUnit << '\n'
         << data_.firstUnit << '\n';
  return SpecialAssembly::print(stream);
}
