#include "attributes/PRJTransientP.h"

#include <ostream>
#include <string>

#include "base/ModelMessageSink.h"
#include "base/NearlyEqual.h"
#include "files/NumberText.h"

void PRJTransientP::accept(ZYNVisitor& visitor) {
  visitor.visitPRJTransientP(*this);
  visitor.leavePRJTransientP(*this);
}

void PRJTransientP::setFromRecord(const TransientAttributeRecord& record) {
  data = record;
  setAvailabilityMask(maskFromRecord(record.availabilityMask));
  rising_.clear();
  falling_.clear();
}

bool PRJTransientP::isEqual(const PRJTransientP& other) const {
  const TransientAttributeRecord &a = data, &b = other.data;
  return this == &other || (a.periodic == b.periodic && a.overlap == b.overlap && a.profile == b.profile &&
                            a.activation == b.activation && hasName(other.getName()));
}

std::ostream& PRJTransientP::dump(std::ostream& stream) const {
  stream << "PRJProperty={\"" << getName() << "\"," << getSerial() << "}\n"
         << "fPeriodic=" << (data.periodic ? "True" : "False") << '\n'
         << "fOverlap=" << data.overlap << '\n'
         << "fTFList[0]\n"
         << "fTransPList[" << profile_.size() << "]={";
  for (std::size_t i = 0; i < profile_.size(); ++i) stream << " [" << i << "]={" << profile_.at(i) << '}';
  return stream << "}\n";
}

void PRJTransientP::addTimePoint(float time, float multiplier) {
  const std::size_t place = profile_.positionOf(time);
  const auto isTaken = [&](std::size_t i) { return i < profile_.size() && nearlyEqual(profile_.at(i).x, time); };
  if (isTaken(place) || isTaken(place - 1)) {
    const std::string text = " <" + toString(time) + "> <" + getName() + ">";
    ModelMessageSink::post(ModelMessageSink::smartParts, ModelMessageSink::error, 20, text.c_str());
    return;
  }
  profile_.add({time, multiplier}, SameX::putInFront);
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

OrderedCurve* PRJTransientP::findCurve(int curveKind) {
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
