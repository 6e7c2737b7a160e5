#include "attributes/PRJFanP.h"

#include <cmath>
#include <iomanip>
#include <ostream>

#include "attributes/AttributeDump.h"
#include "attributes/ChartOwner.h"
#include "attributes/PRJTransientP.h"
#include "base/EnvironmentSetup.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/DataSetContext.h"
#include "datasets/FanDataSet.h"
#include "files/NumberText.h"
#include "files/ProductConfig.h"
#include "model/PRJTransfObj.h"

using zyndata::Access;
using zyndata::Checked;
using zyndata::FanDataSet;
using enum zyndata::Change;

namespace {

enum FanType : uint32_t { axial, rectangular };
enum Direction : uint32_t { normal, angled, circular, swirl };

// A rectangular fan does not swirl the air, and a turned one blows it straight.
bool suitsRectangular(uint32_t direction, const PRJTransfObj& fan) {
  return direction == normal || (direction != swirl && fan.getRotation().axis == 0);
}

// Read at each question. A text that is no number counts as 0.
float lawNumber(const char* variable, float otherwise) {
  const std::optional<std::string> text = readEnvironment(variable);
  return text ? static_cast<float>(leadingDouble(*text).value_or(0)) : otherwise;
}

}  // namespace

PRJFanP::PRJFanP(const FanRecord& record, PRJTransientP* transient) : PartAttribute(record) {
  attachments().addKey("transient");
  setTransient(transient);
  shareUnits();
  startCurve();
}

void PRJFanP::setFromRecord(const FanRecord& record, PRJTransientP* transient) {
  PartAttribute::setFromRecord(record);
  setTransient(transient);
  if (runsByCurve()) followValues();
  shareUnits();
}

// Flow and pressure have one unit each, whichever way they are given.
void PRJFanP::shareUnits() {
  if (runsByCurve()) {
    data.flowRateUnit = data.axisFlowRateUnit;
    data.pressureUnit = data.axisPressureUnit;
  } else {
    data.axisFlowRateUnit = data.flowRateUnit;
    data.axisPressureUnit = data.pressureUnit;
  }
}

FanRecord& PRJFanP::toRecord(FanRecord& record) const {
  record.transient = identityOf(getTransient());
  return PartAttribute::toRecord(record);
}

float PRJFanP::getHubDiameter() const { return static_cast<float>(data.hubDiameter); }

float PRJFanP::getOuterDiameter() const { return static_cast<float>(data.outerDiameter); }

float PRJFanP::getFreeAreaRatio() const { return productConfig().isSolvairProduct() ? data.freeAreaRatio : 1; }

float PRJFanP::getDeratedPower() const {
  return std::pow(getFactor(), lawNumber("ZYN_FAN_POWER_EXP", 3)) * data.inputPower;
}

float PRJFanP::getDeratedNoise() const {
  return lawNumber("ZYN_FAN_NOISE_COEFF", 50) * std::log10(getFactor()) + data.noise;
}

void PRJFanP::collectTransients(std::vector<PRJTransientP*>& transients) const {
  if (PRJTransientP* const transient = getTransient()) transients.push_back(transient);
}

void PRJFanP::exchange(zyndata::Exchange& x, FanDataSet& set, const PRJTransfObj& fan) {
  const auto canBe = [&](uint32_t type) {
    uint32_t direction = data.flowDirection;
    set.flowType.getModifiedModelValue(direction);  // which is taken next
    return type == axial || data.flowDirection != swirl || suitsRectangular(direction, fan);
  };
  x(set.fanType, Checked{data.fanType, canBe}, geometry);
  exchangeFlow(x, set);
  exchangeDirection(x, set, fan);
  exchangePower(x, set);
  exchangeAttached(x, set.getAttachmentDataSet().transient, "transient");
  x(set.curve, Access{[this] { return curve_; },
                      [&](const OrderedCurve& next) {
                        takeCurve(next, set.holdsPrevious);
                        if (auto* const context = set.getContext()) {
                          context->fanCurveChanged(fan.getIdentity(), getCurvePoints());
                        }
                      }});
}

// The sheet shows the flow and the pressure of the kind that is chosen. The four behind them, which nobody sees, bring
// both kinds back.
void PRJFanP::exchangeFlow(zyndata::Exchange& x, FanDataSet& set) {
  const bool isUndo = set.holdsPrevious;
  const Access curveFlow{[this] { return data.axisFlowRate; },
                         [this, isUndo](float flow) {
                           isUndo ? void(data.axisFlowRate = flow) : setMaximumFlow(flow);
                           return true;
                         }};
  const Access curvePressure{[this] { return data.axisPressure; },
                             [this, isUndo](float pressure) {
                               isUndo ? void(data.axisPressure = pressure) : setStagnationPressure(pressure);
                               return true;
                             }};
  const auto takeUnit = [](uint32_t& unit, uint32_t& ofCurve) {
    return Access{[&unit] { return unit; }, [&](uint32_t next) { unit = ofCurve = next; }};
  };

  x(set.flowSpecification, data.flowType, parameter);
  x(set.pressureAtStagnation,
    Access{[this] { return getPressure(); },
           [&](float next) { return runsByCurve() ? curvePressure.set(next) : (data.pressure = next, true); }},
    parameter);
  x(set.pressureUnit, takeUnit(data.pressureUnit, data.axisPressureUnit), parameter);
  x(set.flowRate,
    Access{[this] { return getFlowRate(); },
           [&](float next) { return runsByCurve() ? curveFlow.set(next) : (data.flowRate = next, true); }},
    parameter);
  x(set.volRateUnit, takeUnit(data.flowRateUnit, data.axisFlowRateUnit), parameter);
  x(set.fixedFlowRate, data.flowRate);
  x(set.curveFlowRate, curveFlow);
  x(set.fixedPressure, data.pressure);
  x(set.curvePressure, curvePressure);
  x(set.deratingFactor, data.deratingFactor, power, parameter);
  x(set.freeAreaRatio, data.freeAreaRatio, parameter);
}

void PRJFanP::exchangeDirection(zyndata::Exchange& x, FanDataSet& set, const PRJTransfObj& fan) {
  const auto canBlow = [&](uint32_t direction) { return data.fanType == axial || suitsRectangular(direction, fan); };
  x(set.flowType, Checked{data.flowDirection, canBlow}, parameter);
  zyndata::Number* const components[] = {&set.xFlowDirection, &set.yFlowDirection, &set.zFlowDirection};
  for (int i = 0; i < 3; ++i) x(*components[i], data.direction[i], parameter);
  x(set.swirlModel, data.swirlType, parameter);
  x(set.swirlDirection, data.swirlDirection, parameter);
  x(set.swirlSpeed, data.swirlSpeed, parameter);
  x(set.twistAngle, data.twistAngle, parameter);
  x(set.swirlAngle, data.swirlAngle, parameter);
  x(set.angularVelocityUnit, data.swirlSpeedUnit, parameter);
  x(set.jetAngle, data.spreadAngle, parameter);
}

void PRJFanP::exchangePower(zyndata::Exchange& x, FanDataSet& set) {
  x(set.powerOn, data.powerOn, power, parameter);
  x(set.power, data.inputPower, power, parameter);
  x(set.powerUnit, data.inputPowerUnit, parameter);
  x(set.deratedPower, Access{[this] { return getDeratedPower(); }});
  x(set.fanNoise, data.noise, parameter);
  x(set.deratedNoise, Access{[this] { return getDeratedNoise(); }});
  x(set.fanFailed, data.failed, power, parameter);
}

void PRJFanP::fillCurveDataSet(zyndata::DataSet& set) const {
  if (auto* const chart = dynamic_cast<zyndata::FanCurveDataSet*>(&set)) {
    loadChart(*chart, data.axisFlowRateUnit, data.axisPressureUnit, curve_);
  }
}

void PRJFanP::printCurve(AttributeDump& dump, std::ostream& stream) const {
  if (curve_.empty()) return;
  stream << "    Fan-curve for NonLinear Fan\n";
  dump.line(2, "No. of Points", curve_.size());
  for (std::size_t i = 0; i < curve_.size(); ++i) {
    stream << "        " << std::setw(6) << i << ' ' << curve_.at(i) << ' ' << 0.0f << ' ' << 0.0f << '\n';
  }
  stream << '\n';
}

std::ostream& PRJFanP::print(std::ostream& stream) const {
  AttributeDump dump(stream, *this);
  dump.line(1, "FanType", data.fanType);
  dump.line(1, "FlowType", data.flowType);
  dump.value(1, "FlowRate", data.flowRate, data.flowRateUnit);
  dump.value(1, "Pressure", data.pressure, data.pressureUnit);
  dump.line(1, "SwirlType", data.swirlType);
  dump.line(1, "SwirlDirection", data.swirlDirection);
  dump.value(1, "SwirlSpeed", data.swirlSpeed, data.swirlSpeedUnit);
  dump.value(1, "InputPower", data.inputPower, data.inputPowerUnit);
  dump.line(1, "Failed", data.failed);
  stream << '\n';
  printCurve(dump, stream);
  dump.flowDirection(data.flowDirection == angled, getDirectionVector());
  dump.line(1, "FreeAreaRatio", data.freeAreaRatio);
  dump.value(1, "SpreadAngle", data.spreadAngle, data.spreadAngleUnit);
  dump.value(1, "TwistAngle", data.twistAngle, data.twistAngleUnit);
  dump.line(1, "OperatingPressure", data.operatingPressure);
  dump.value(1, "AxisFlowRate", data.axisFlowRate, data.axisFlowRateUnit);
  dump.value(1, "AxisPressure", data.axisPressure, data.axisPressureUnit);
  dump.transient(getTransient());
  dump.rule();
  return stream;
}
