/*
 * Turns records into functions of time and evaluates them in seven shapes. makeSubFunction picks
 * the class by the record's kind, and from then on the object works on its own copy of that
 * record, which setters, formulas and dump share. Each shape describes its parameters in a static
 * list; findField, isEqual and print walk that list and so need little knowledge of the single
 * shapes. The formulas are reached through evaluate, which clamps what they return. None of them
 * calls isInRange, so whether a function counts at a time is a separate question.
 */
#include "attributes/TransientSubFunctions.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <ostream>
#include <string>

#include "attributes/AttributeDump.h"
#include "base/NearlyEqual.h"
#include "datasets/TransientAttributeDataSet.h"

using Record = SubFunctionAttributeRecord;
using enum zyndata::SubFunctionParameter;

namespace {

// Gives all classes one function type, so that they fit into a single table.
template <class Self>
std::unique_ptr<PRJTransientSubFunction> make(const Record& record) {
  return std::make_unique<Self>(record);
}
// The position in the table must equal the Kind argument of the Shape, because makeSubFunction
// uses the record's kind as the index.
constexpr std::unique_ptr<PRJTransientSubFunction> (*makers[])(const Record&) = {
    make<PRJLinearTF>,   make<PRJPowerTF>,      make<PRJExponentialTF>,      make<PRJSinusoidalTF>,
    make<PRJGaussianTF>, make<PRJPulseTrainTF>, make<PRJDoubleExponentialTF>};  // by kind

}  // namespace

// The entries point to members of the record, not to values, so one static list serves all objects
// of a shape.
const PRJTransientSubFunction::Parameter PRJLinearTF::parameters[] = {
    {"Coeff", &Record::coefficient, &Record::coefficientUnit, coefficient}};
const PRJTransientSubFunction::Parameter PRJPowerTF::parameters[] = {
    {"Coeff", &Record::coefficient, &Record::coefficientUnit, coefficient},
    {"Power", &Record::parameter, nullptr, powerIndex}};
const PRJTransientSubFunction::Parameter PRJExponentialTF::parameters[] = {
    {"ACoeff", &Record::coefficient, &Record::coefficientUnit, aCoefficient},
    {"BCoeff", &Record::parameter, nullptr, bCoefficient}};
const PRJTransientSubFunction::Parameter PRJSinusoidalTF::parameters[] = {
    {"Coeff", &Record::coefficient, &Record::coefficientUnit, sinusoidalCoefficient},
    {"Period", &Record::parameter, &Record::parameterUnit, period}};
// The centre lies in parameter and the width in zeroTime. The dump calls them C and B, the
// settings B and C.
const PRJTransientSubFunction::Parameter PRJGaussianTF::parameters[] = {
    {"ACoeffValue", &Record::coefficient, nullptr, gaussianACoefficient},
    {"CCoeffValue", &Record::parameter, nullptr, gaussianBCoefficient},
    {"BCoeffValue", &Record::zeroTime, nullptr, gaussianCCoefficient}};
// Here baseLine holds the amplitude and zeroTime the high time, which is why findField must not
// offer them as base line settings.
const PRJTransientSubFunction::Parameter PRJPulseTrainTF::parameters[] = {
    {"amplitude", &Record::baseLine, nullptr, amplitude},
    {"riseTime", &Record::parameter, nullptr, riseTime},
    {"highTime", &Record::zeroTime, nullptr, highTime},
    {"fallTime", &Record::fallTime, nullptr, fallTime}};
const PRJTransientSubFunction::Parameter PRJDoubleExponentialTF::parameters[] = {
    {"amplitude", &Record::baseLine, nullptr, amplitude},
    {"riseTime", &Record::parameter, nullptr, rise},
    {"fallTime", &Record::fallTime, nullptr, decay}};

std::unique_ptr<PRJTransientSubFunction> makeSubFunction(const Record& record) {
  // The kind is checked before it is used as an index. Infinite ends pass; only NaN is refused.
  if (record.kind >= std::size(makers) || std::isnan(record.start) || std::isnan(record.end)) return nullptr;
  return makers[record.kind](record);
}

float clampTransientValue(float value) {
  // NaN fails both comparisons and comes out as -1e15.
  if (std::abs(value) < largestMultiplier) return value;
  return value > 0 ? largestMultiplier : -largestMultiplier;
}

void PRJTransientSubFunction::setFromRecord(const Record& record) {
  // The class of the object, and with it the formula, cannot change, so the kind must outlast the
  // assignment of the whole record.
  const uint32_t kind = data.kind;
  data = record;
  data.kind = kind;
  setName(std::string(record.identity.getName()).c_str());
}

bool PRJTransientSubFunction::isInRange(float time) const {
  // The range is open at its start and closed at its end, so of two functions that meet at 20 only
  // the earlier counts there. The margin absorbs rounding and is relative: 10 to 20 becomes
  // 10.0001 to 20.0002, but a start of 0 stays exactly 0.
  return time > data.start * 1.00001 && time <= data.end * 1.00001;
}

bool PRJTransientSubFunction::isEqual(const PRJTransientSubFunction& other) const {
  const auto isSame = [&](float Record::*field) { return nearlyEqual(data.*field, other.data.*field); };
  // The kinds are compared first, so both objects have the same parameter list when it is walked.
  // Fields that the shape does not list, such as the coefficient of a pulse train, do not count,
  // except for the base line and zero time.
  return data.kind == other.data.kind && getSerial() == other.getSerial() && isSame(&Record::start) &&
         isSame(&Record::end) && isSame(&Record::baseLine) && isSame(&Record::zeroTime) &&
         std::ranges::all_of(getParameters(), isSame, &Parameter::value);
}

float Record::*PRJTransientSubFunction::findField(zyndata::SubFunctionParameter setting) const {
  for (const Parameter& parameter : getParameters()) {
    if (parameter.setting == setting) return parameter.value;
  }
  // The shape's own parameters were searched before this, so these two settings are only a
  // fallback for kinds 0 to 3.
  const bool hasBaseLine = data.kind < 4;  // the others keep parameters of their own there
  if (hasBaseLine && setting == baselineValue) return &Record::baseLine;
  return hasBaseLine && setting == baselineTime ? &Record::zeroTime : nullptr;
}

std::optional<float> PRJTransientSubFunction::getParameter(zyndata::SubFunctionParameter setting) const {
  float Record::*const field = findField(setting);
  return field ? std::optional(data.*field) : std::nullopt;
}

bool PRJTransientSubFunction::setParameter(zyndata::SubFunctionParameter setting, float value) {
  float Record::*const field = findField(setting);
  if (field) data.*field = value;
  return field != nullptr;
}

std::ostream& PRJTransientSubFunction::print(std::ostream& stream) const {
  AttributeDump dump(stream);
  constexpr int indent = 3;
  dump.rule();
  dump.value(indent, "TStart", data.start, data.startUnit);
  dump.value(indent, "TEnd", data.end, data.endUnit);
  dump.value(indent, "ZeroTime", data.zeroTime, data.zeroTimeUnit);
  dump.label(indent, "BaseLine") << " = " << data.baseLine << '\n';
  dump.rule();
  for (const Parameter& parameter : getParameters()) {
    if (parameter.dumpedUnit) {
      dump.value(indent, parameter.label, data.*parameter.value, data.*parameter.dumpedUnit);
    } else {
      dump.label(indent, parameter.label) << " = " << data.*parameter.value << '\n';
    }
  }
  if (!getParameters().empty()) dump.rule();
  return stream;
}

float PRJLinearTF::at(float time) const { return (time - data.zeroTime) * data.coefficient + data.baseLine; }

float PRJPowerTF::at(float time) const {
  const double x = (time - data.zeroTime) * data.coefficient, power = data.parameter;
  // A negative x has no real power for a fractional exponent, so it gives 0. At the zero time
  // itself the base line holds.
  if (!(x > 0)) return nearlyZero(x) ? data.baseLine : 0;
  // Compares logarithms so that the power is not computed when it would exceed 1e15. With x = 1000
  // and power 6, 41.4 is more than 34.5, and the limit is returned without the base line.
  if (power > 1 && std::log(x) * power > std::log(largestMultiplier)) return largestMultiplier;
  return data.baseLine + static_cast<float>(std::pow(x, power));
}

// What overflows is positive, whatever its sign.
float PRJExponentialTF::at(float time) const {
  const float factor = data.parameter;
  // Must come before the overflow test, or a large x would give the limit although the term is
  // zero.
  if (factor == 0) return data.baseLine;
  const double x = (time - data.zeroTime) * data.coefficient, most = std::log(std::numeric_limits<float>::max());
  // The largest float has a logarithm of about 88.7. A factor of 100 with x = 85 gives 4.6 + 85 =
  // 89.6 and is stopped here. A factor below 1 cannot raise the result, so x alone decides.
  if (x >= most || (std::abs(factor) >= 1 && std::log(std::abs(factor)) + x >= most)) return largestMultiplier;
  return data.baseLine + factor * static_cast<float>(std::exp(x));
}

float PRJSinusoidalTF::at(float time) const {
  const float period = data.parameter;
  // Written as a negation so that NaN is caught along with zero and negative periods.
  if (!(period > 0)) return 0;
  const double angle = (time - data.zeroTime) * 2 * std::numbers::pi / period;
  return static_cast<float>(std::sin(angle)) * data.coefficient + data.baseLine;
}

float PRJGaussianTF::at(float time) const {
  const float height = data.coefficient, centre = data.parameter, width = data.zeroTime;
  if (width == 0 || height == 0) return 0;
  // The exponent has no factor of one half: one width away from the centre the value is height /
  // e, about 0.37 of the height.
  const double x = (time - centre) / width;
  return height * static_cast<float>(std::exp(-x * x));
}

float PRJPulseTrainTF::at(float time) const {
  const float amplitude = data.baseLine, rise = data.parameter;
  // One pulse, laid out from the start of the range. With start 0, rise 2, high 3 and fall 5 the
  // corners are 2, 5 and 10; for amplitude 10, time 1 gives 5 and time 7 gives (10 - 7) * 10 / 5 =
  // 6.
  const float risen = data.start + rise, falling = risen + data.zeroTime, fallen = falling + data.fallTime;
  if (time < data.start || time >= fallen) return 0;
  // A rise of zero never gets here, because time is at least the start. In the same way the last
  // division is reached only when fallen lies after falling.
  if (time < risen) return amplitude / rise * (time - data.start);
  return time < falling ? amplitude : (fallen - time) * amplitude / (fallen - falling);
}

float PRJDoubleExponentialTF::at(float time) const {
  // Time counts from the start of the range, not from zeroTime, and the function is 0 up to and
  // including that start.
  const float passed = time - data.start;
  if (!(passed > 0)) return 0;
  return (std::exp(-passed / data.parameter) - std::exp(-passed / data.fallTime)) * data.baseLine;
}
