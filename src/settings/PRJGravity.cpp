/*
 * Keeps the gravity record and derives from it a normalised direction, which is not exchanged
 * itself. Each path here that replaces the data, whether a new record, an applied page or reading,
 * has to work out the direction again afterwards.
 */
#include "settings/PRJGravity.h"

#include <sstream>

#include "datasets/GravityDataSet.h"
#include "datasets/ModelSetupChangeRecord.h"
#include "records/RecordExchange.h"
#include "settings/ModelSetupListener.h"
#include "settings/SettingsDump.h"

void PRJGravity::setRecord(const GravityRecord& record) {
  data = record;
  // With userGravityValue 0 the given value does not count; that of a default record takes its
  // place.
  if (data.userGravityValue == 0) data.gravityValue = GravityRecord().gravityValue;
  updateDirection();
}

void PRJGravity::updateDirection() {
  static constexpr Vector3D alongAxes[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
  if (data.gravityOption == 1) {
    // The cast turns -1 into 4294967295, so one comparison rejects negative indices as well as
    // those from 6 up. The former direction then stays.
    const auto index = static_cast<uint32_t>(data.directionIndex);
    if (index < std::size(alongAxes)) direction_ = alongAxes[index];
  } else if (data.gravityOption == 2) {
    direction_ = {data.direction[0], data.direction[1], data.direction[2]};
  } else {
    direction_ = {0, -1, 0};
  }
  direction_ = direction_.normalized();
}

void PRJGravity::fillDataSet(zyndata::DataSet& set) {
  if (auto* const page = fillPage<zyndata::GravityDataSet>(set)) page->updateVisibility();
}

void PRJGravity::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                              zyndata::ModelSetupChangeRecord& changes) {
  const auto* const page = applyPage<zyndata::GravityDataSet>(next, previous, changes);
  if (!page) return;
  // Comes before the listener is told, so that one asking for the direction gets the new one.
  updateDirection();
  tell(page->getListener(), &ModelSetupListener::gravityChanged);
}

void PRJGravity::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::GravityDataSet*>(&all);
  if (!set) return;
  using enum zyndata::SetupChange;
  x(set->gravityType, data.gravityOption, gravity);
  x(set->gravityDirection, data.directionIndex, gravity);
  x(set->direction, data.direction, gravity);
  x(set->magnitude, data.userGravityValue, gravity);
  x(set->gravityG, data.gravityValue, gravity);
  x(set->accelerationUnit, data.gravityValueUnit, gravity);
}

void PRJGravity::exchangeRecords(RecordExchange& x) {
  x("gravity", data);
  if (x.isReading()) updateDirection();
}

std::ostream& PRJGravity::print(std::ostream& stream) const {
  // Set on the caller's stream, whose format the helper below copies, so numbers joined into a
  // text look like the others: 0.5 becomes 5.000000e-01.
  stream << std::scientific;
  stream.precision(6);
  const auto text = [&stream](const auto&... parts) {
    std::ostringstream out;
    out.copyfmt(stream);
    (out << ... << parts);
    return out.str();
  };
  std::vector<DumpLine> lines{{" Gravity option ", data.gravityOption}};
  if (data.gravityOption == 1) lines.push_back({" Input Gravity direction (normal) ", data.directionIndex});
  if (data.gravityOption == 2) {
    const auto& [x, y, z] = data.direction;
    lines.push_back({" Input Gravity direction (angled)(  ", text(x, ',', y, ',', z, ')')});
  }
  // Option 0 prints its option line alone, though a direction is kept for it too.
  if (data.gravityOption != 0) {
    lines.push_back({" g value ", data.gravityValue});
    lines.push_back({text(direction_)});
    lines.push_back({});
  }
  return dumpSettings(stream, lines);
}
