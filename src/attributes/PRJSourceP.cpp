#include "attributes/PRJSourceP.h"

#include "model/ZYNVisitor.h"

PRJSourceP::PRJSourceP(const SourceAttributeRecord& record) : PRJProperty(record.identity) {
  setAvailabilityMask(thermalAnalysis);
}

void PRJSourceP::accept(ZYNVisitor& visitor) {
  visitor.visitPRJSourceP(*this);
  visitor.leavePRJSourceP(*this);
}

std::unique_ptr<Interface::IProperty> PRJSourceP::clone() const {
  auto copy = std::make_unique<PRJSourceP>(*this);
  copy->makeNewSerial();
  return copy;
}

void PRJSourceP::setFromRecord(const SourceAttributeRecord& record, PRJTransientP* transient) {
  setOption({record.settings, transient});
}

void PRJSourceP::setOption(const Option& option) {
  options_.insert_or_assign(static_cast<int32_t>(option.settings.variable), option);
}

const PRJSourceP::Option* PRJSourceP::getOption(uint32_t variable) const {
  const auto option = options_.find(static_cast<int32_t>(variable));
  return option == options_.end() ? nullptr : &option->second;
}

uint32_t PRJSourceP::isSourceActive(uint32_t variable) const {
  const Option* const option = getOption(variable);
  return option ? option->settings.active : 0;
}

uint32_t PRJSourceP::getSourceType(uint32_t variable) const {
  const Option* const option = getOption(variable);
  return option ? option->settings.sourceType : static_cast<uint32_t>(perVolume);
}

float PRJSourceP::getSourceValue(uint32_t variable) const {
  using S = SourceSettings;
  constexpr S::Amount S::*amounts[] = {&S::perArea,    &S::perVolume,   &S::total,
                                       &S::fixedValue, &S::linearValue, &S::linearValue};
  const Option* const option = getOption(variable);
  const uint32_t type = getSourceType(variable);
  return option && type < std::size(amounts) ? (option->settings.*amounts[type]).value : 0;
}

PRJTransientP* PRJSourceP::getTransient(uint32_t variable) const {
  const Option* const option = getOption(variable);
  return option ? option->transient.get() : nullptr;
}

bool PRJSourceP::getTotalPower(double& power) const {
  if (isSourceActive(temperature) != 1 || getSourceType(temperature) != total) return false;
  power = getSourceValue(temperature);
  return true;
}

bool PRJSourceP::hasPositiveTotalPower() const {
  double power = 0;
  return getTotalPower(power) && power > 0;
}
