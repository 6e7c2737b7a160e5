/*
 * Holds and edits what a multiplier is made of: a profile over time, two curves over temperature
 * and a list of owned functions. Callers name a curve by its kind, which `findCurve` turns into
 * the member or null. The start, end and period are derived from the functions, so each change of
 * the list must be followed by `refreshTimeRange` or by setting them directly.
 */
#include "attributes/PRJTransientP.h"

#include <algorithm>
#include <ostream>
#include <string>

#include "base/ModelMessageSink.h"
#include "base/NearlyEqual.h"
#include "files/NumberText.h"
#include "records/RecordExchange.h"

// Copies member by member and takes only the name through the base interface, so this object keeps
// its own serial.
PRJTransientP& PRJTransientP::operator=(const PRJTransientP& other) {
  if (this == &other) return *this;
  setName(other.getName());
  data = other.data;
  profile_ = other.profile_, rising_ = other.rising_, falling_ = other.falling_;
  functions_ = other.functions_;
  start_ = other.start_, end_ = other.end_, period_ = other.period_;
  // Does not copy: the assignment of `Selection` ignores its source and empties the serial, so
  // nothing is selected afterwards.
  selected_ = other.selected_;
  return *this;
}

void PRJTransientP::accept(ZYNVisitor& visitor) {
  visitor.visitPRJTransientP(*this);
  // The functions are visited between the two calls, so a visitor can treat them as nested in this
  // attribute.
  functions_.accept(visitor);
  visitor.leavePRJTransientP(*this);
}

void PRJTransientP::setFromRecord(const TransientAttributeRecord& record) {
  data = record;
  setAvailabilityMask(maskFromRecord(record.availabilityMask));
  rising_.clear();
  falling_.clear();
  functions_.clear();
  // The same range and period that `refreshTimeRange` sets for an empty list, which the functions
  // have just become.
  start_ = end_ = 0;
  period_ = 2e15f;
}

void PRJTransientP::writeReferences(TransientAttributeRecord& record) const { std::ranges::fill(record.unused, 0); }

bool PRJTransientP::isEqual(const PRJTransientP& other) const {
  const TransientAttributeRecord &a = data, &b = other.data;
  // Hysteresis and the monitor point are not compared either, so attributes that differ only in
  // these are equal.
  return this == &other || (a.periodic == b.periodic && a.overlap == b.overlap && a.profile == b.profile &&
                            a.activation == b.activation && hasName(other.getName()));
}

std::ostream& PRJTransientP::dump(std::ostream& stream) const {
  stream << "PRJProperty={\"" << getName() << "\"," << getSerial() << "}\n"
         << "fPeriodic=" << (data.periodic ? "True" : "False") << '\n'
         << "fOverlap=" << data.overlap << '\n'
         << "fTFList[" << functions_.size() << "]\n"
         << "fTransPList[" << profile_.size() << "]={";
  for (std::size_t i = 0; i < profile_.size(); ++i) stream << " [" << i << "]={" << profile_.at(i) << '}';
  return stream << "}\n";
}

void PRJTransientP::addTimePoint(float time, float multiplier) {
  const std::size_t place = profile_.positionOf(time);
  const auto isTaken = [&](std::size_t i) { return i < profile_.size() && nearlyEqual(profile_.at(i).x, time); };
  // Checks the neighbours on both sides of the insertion place, as a nearly equal time can lie on
  // either. At place 0 the subtraction wraps to the largest index, which fails the size test in
  // `isTaken`, so no point is read.
  if (isTaken(place) || isTaken(place - 1)) return refuseTime(time);
  profile_.add({time, multiplier}, SameX::putInFront);
}

void PRJTransientP::refuseTime(float time) const {
  const std::string text = " <" + toString(time) + "> <" + getName() + ">";
  ModelMessageSink::post(ModelMessageSink::smartParts, ModelMessageSink::error, 20, text.c_str());
}

// As if its points were added one by one.
void PRJTransientP::replaceProfile(const OrderedCurve& next) {
  std::vector<CurvePoint> points;
  points.reserve(next.size());
  for (const CurvePoint& point : next.points()) {
    // Compares with the last point that was kept, which suffices because the points come in order.
    // Times 0, 5, 5, 8 leave 0, 5, 8 with the first multiplier at 5, and the second 5 is reported.
    if (!points.empty() && nearlyEqual(points.back().x, point.x)) {
      refuseTime(point.x);
    } else {
      points.push_back(point);
    }
  }
  profile_.assign(points);
}

void PRJTransientP::removeCurvePoint(float x, int curveKind) {
  if (OrderedCurve* const curve = findCurve(curveKind)) curve->removeAtX(x);
}

void PRJTransientP::removeCurvePointAt(std::size_t index, int curveKind) {
  OrderedCurve* const curve = findCurve(curveKind);
  if (curve && index < curve->size()) curve->removeAt(index);
}

void PRJTransientP::copyCurveFrom(const PRJTransientP& other, int curveKind) {
  if (curveKind == timeProfile) profile_ = other.profile_;
  if (curveKind == risingTemperature) rising_ = other.rising_;
}

std::size_t PRJTransientP::getNumPoints(int curveKind) const {
  // The cast only lets a const method reuse `findCurve`, which returns an address and changes
  // nothing; the result is const again.
  const OrderedCurve* const curve = const_cast<PRJTransientP*>(this)->findCurve(curveKind);
  return curve ? curve->size() : 0;
}

bool PRJTransientP::addSubFunction(SubFunctionAttributeRecord& record) {
  auto function = makeSubFunction(record);
  // A record that makes no function leaves the list and the time range as they were.
  if (!function) return false;
  // Hands the serial of the stored function back to the caller, who can later pass it to
  // `removeSubFunction`.
  record.identity = functions_.add(std::move(function)).getIdentity();
  refreshTimeRange();
  return true;
}

bool PRJTransientP::removeSubFunction(const ZYNSerial& serial) {
  // Removal repeats until nothing is found, so several functions under one serial would all go.
  bool removed = false;
  while (functions_.remove(serial)) removed = true;
  refreshTimeRange();
  return removed;
}

bool PRJTransientP::hasEqualSubFunction(const SubFunctionAttributeRecord& record) const {
  // Builds a temporary function so that the functions' own `isEqual` decides. A record that makes
  // none is equal to nothing.
  const auto described = makeSubFunction(record);
  return described && std::ranges::any_of(functions_, [&](const auto& own) { return own->isEqual(*described); });
}

SubFunctionAttributeRecord& PRJTransientP::getSubFunctionRecord(std::size_t index,
                                                                SubFunctionAttributeRecord& record) const {
  const PRJTransientSubFunction* const function = functions_.at(index);
  return function ? function->toRecord(record) : record;
}

void PRJTransientP::copySubFunctions(const SubFunctions& functions) {
  functions_ = functions;
  refreshTimeRange();
}

void PRJTransientP::refreshTimeRange() {
  start_ = end_ = 0;
  if (functions_.empty()) {
    period_ = 2e15f;
    return;
  }
  // The list is in order of adding, not of time, so the earliest start and the latest end may
  // belong to different functions. Functions over 2 to 5 and 0 to 3 give a range of 0 to 5, and a
  // period of 5 if the multiplier repeats.
  const auto startOf = [](const auto& function) { return function->getTStart(); };
  const auto endOf = [](const auto& function) { return function->getTEnd(); };
  start_ = startOf(*std::ranges::min_element(functions_, {}, startOf));
  end_ = endOf(*std::ranges::max_element(functions_, {}, endOf));
  if (isPeriodic()) period_ = end_ - start_;
}

void PRJTransientP::setMonitorPoint(const PRJEntity* monitorPoint) {
  if (monitorPoint) data.monitorPoint = monitorPoint->getSerial();
}

bool PRJTransientP::clearMonitorPointIf(const PRJEntity* monitorPoint) {
  // Tests the stored serial itself, because `getMonitorPoint` gives an empty one while the
  // multiplier follows time alone and the reference would then be missed.
  if (!monitorPoint || monitorPoint->getSerial() != ZYNSerial(data.monitorPoint)) return false;
  data.monitorPoint = {};
  return true;
}

OrderedCurve* PRJTransientP::findCurve(int curveKind) {
  // The kinds are 0, 1 and 4. Any other number, 2 and 3 included, gives null, which callers must
  // check.
  switch (curveKind) {
    case timeProfile:
      return &profile_;
    case risingTemperature:
      return &rising_;
    case fallingTemperature:
      return &falling_;
    default:
      return nullptr;
  }
}

void PRJTransientP::exchangeRecords(RecordExchange& x) {
  profile_.exchangeRecords(x, "overTime");
  rising_.exchangeRecords(x, "risingTemperature");
  falling_.exchangeRecords(x, "fallingTemperature");
  functions_.exchangeRecords<SubFunctionAttributeRecord>(x, "functions", makeSubFunction);
  // The range is not among the exchanged records, so after reading it is worked out again, once
  // the functions are there.
  if (x.isReading()) refreshTimeRange();
  zynserial selected = selected_.function;
  x.ofSheet("selectedFunction", selected);
  selected_.function = selected;
}
