/*
 * Keeps a source as a map of options, keyed by solver variable, beside a curve of power over
 * temperature, and turns the options into attribute records and back. Whole options enter through
 * setOption, while setActive and the setters for total power change one in place. The getters go
 * through getOption and answer with a default where the variable has no option. Variable 0 stands
 * for no variable: setFromRecord ignores it, and the loops that compare or collect skip it. The
 * helpers at the end build a source that holds nothing but an active total of heat.
 */
#include "attributes/PRJSourceP.h"

#include <ostream>

#include "attributes/AttributeDump.h"
#include "base/NearlyEqual.h"
#include "model/ZYNVisitor.h"
#include "records/RecordExchange.h"

// Takes just the identity from the record. Its option and its availability mask are not read, and
// the mask starts as thermalAnalysis.
PRJSourceP::PRJSourceP(const SourceAttributeRecord& record) : PRJProperty(record.identity) {
  setAvailabilityMask(thermalAnalysis);
}

PRJSourceP::PRJSourceP(const SourceAttributeRecord& record, PRJTransientP* transient) : PRJSourceP(record) {
  setFromRecord(record, transient);
}

// ShownInTurn and shownVariable_ are missing from the list and so start from their defaults,
// shownVariable_ at 0. The curve goes along with the options.
PRJSourceP::PRJSourceP(const PRJSourceP& other) : PRJProperty(other), options_(other.options_), curve_(other.curve_) {}

void PRJSourceP::accept(ZYNVisitor& visitor) {
  visitor.visitPRJSourceP(*this);
  visitor.leavePRJSourceP(*this);
}

std::unique_ptr<PRJSourceP> PRJSourceP::copy() const {
  auto copy = std::make_unique<PRJSourceP>(*this);
  copy->makeNewSerial();
  return copy;
}

void PRJSourceP::setFromRecord(const SourceAttributeRecord& record, PRJTransientP* transient) {
  if (record.settings.variable != 0) setOption({record.settings, transient});
}

void PRJSourceP::resetOptions(const SourceAttributeRecord& record, PRJTransientP* transient) {
  // Clearing comes first, so a record with variable 0 leaves the source without options. The curve
  // stays as it was.
  clearOptions();
  setFromRecord(record, transient);
}

SourceAttributeRecord& PRJSourceP::toRecord(SourceAttributeRecord& record, uint32_t variable) const {
  return toRecordFromOption(record, getOption(variable));
}

// Overwrites identity, settings, transient and mask, so a record can be used again for the next
// option. It leaves `reserved` alone, which is why fillRecord clears that itself.
SourceAttributeRecord& PRJSourceP::toRecordFromOption(SourceAttributeRecord& record, const Option* option) const {
  record.identity = getIdentity();
  record.settings = option ? option->settings : SourceSettings();
  // Without an option these two are forced to 0 and do not depend on what default settings hold.
  if (!option) record.settings.sourceType = record.settings.perVolume.unit = 0;
  record.transient = option && option->transient ? option->transient->getIdentity() : EntityRecord();
  record.availabilityMask = getAvailabilityMask();
  return record;
}

void PRJSourceP::fillRecord(TypedAttributeRecord& typed) const {
  // The incoming record is read first because it names the variable wanted. That number is passed
  // to toRecord by value, so it survives when the settings are overwritten.
  auto record = typed.get<SourceAttributeRecord>();
  record.reserved = 0;
  typed.type = getTypeCode();
  typed.availabilityMask = getAvailabilityMask();
  typed.set(toRecord(record, record.settings.variable));
}

// Values are compared nearly, as floats, while variable, type and flags must match exactly.
// Transients match by serial; an option without one is compared as a default serial.
bool PRJSourceP::Option::equalsRecord(const SourceAttributeRecord& record) const {
  const SourceSettings &a = settings, &b = record.settings;
  const zynserial serial = transient ? transient->getIdentity().serial : zynserial();
  return a.variable == b.variable && a.sourceType == b.sourceType && a.active == b.active &&
         a.applyTransientToCoefficient == b.applyTransientToCoefficient &&
         allNearlyEqual({{a.perVolume.value, b.perVolume.value},
                         {a.perArea.value, b.perArea.value},
                         {a.total.value, b.total.value},
                         {a.fixedValue.value, b.fixedValue.value},
                         {a.linearCoefficient.value, b.linearCoefficient.value},
                         {a.linearValue.value, b.linearValue.value}}) &&
         serial == record.transient.serial;
}

bool PRJSourceP::equalsRecord(const SourceAttributeRecord& record) const {
  const Option* const option = getOption(record.settings.variable);
  return option && option->equalsRecord(record);
}

// The option count is compared first, then each option of this source is looked up in the other.
// The record is scratch space, rewritten on every pass. Identity is written into it but not
// compared, so sources with different names can be equal.
bool PRJSourceP::isEqual(const PRJSourceP& other) const {
  if (getOptionCount() != other.getOptionCount()) return false;
  SourceAttributeRecord record;
  for (const auto& [variable, option] : options_) {
    if (variable == 0) continue;
    const Option* const theirs = other.getOption(static_cast<uint32_t>(variable));
    if (!theirs || !option.equalsRecord(other.toRecordFromOption(record, theirs))) return false;
  }
  return true;
}

void PRJSourceP::setOption(const Option& option) {
  // The key comes from the option's own settings, so the two agree; collectVariables tests the key
  // and hands out the setting. An option already there is overwritten in place.
  options_.insert_or_assign(static_cast<int32_t>(option.settings.variable), option);
}

// The pointer goes into the map: it stays valid while other options come and go, and ends with
// removal of its own option or with clearOptions.
const PRJSourceP::Option* PRJSourceP::getOption(uint32_t variable) const {
  const auto option = options_.find(static_cast<int32_t>(variable));
  return option == options_.end() ? nullptr : &option->second;
}

bool PRJSourceP::setActive(uint32_t variable, uint32_t active) {
  Option* const option = findOption(variable);
  if (option) option->settings.active = active;
  return option != nullptr;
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
  // Indexed by SourceType, so the order must follow that enum: type 2, total, picks S::total.
  // Types 4 and 5, linear and nonLinear, share linearValue. A type of 6 or more gives 0.
  constexpr S::Amount S::*amounts[] = {&S::perArea,    &S::perVolume,   &S::total,
                                       &S::fixedValue, &S::linearValue, &S::linearValue};
  const Option* const option = getOption(variable);
  const uint32_t type = getSourceType(variable);
  return option && type < std::size(amounts) ? (option->settings.*amounts[type]).value : 0;
}

float PRJSourceP::getLinearCoefficient(uint32_t variable) const {
  // getOption cannot give null here: without an option getSourceType answers perVolume, which is
  // not linear.
  return getSourceType(variable) == linear ? getOption(variable)->settings.linearCoefficient.value : 0;
}

uint32_t PRJSourceP::getApplyTransToCoeff(uint32_t variable) const {
  const Option* const option = getOption(variable);
  return option ? option->settings.applyTransientToCoefficient : 0;
}

PRJTransientP* PRJSourceP::getTransient(uint32_t variable) const {
  const Option* const option = getOption(variable);
  return option ? option->transient.get() : nullptr;
}

// Appends to what the vector holds. Inactive options count too, and a transient that two options
// use is listed twice.
void PRJSourceP::collectTransients(std::vector<PRJTransientP*>& transients) const {
  for (const auto& [variable, option] : options_) {
    if (variable != 0 && option.transient) transients.push_back(option.transient.get());
  }
}

void PRJSourceP::collectVariables(std::vector<uint32_t>& variables, bool activeOnly) const {
  for (const auto& [variable, option] : options_) {
    if (variable != 0 && (!activeOnly || option.settings.active != 0)) variables.push_back(option.settings.variable);
  }
}

bool PRJSourceP::getTotalPower(double& power) const {
  // Active must be exactly 1 here, whereas collectVariables accepts any value but 0.
  if (isSourceActive(temperature) != 1 || getSourceType(temperature) != total) return false;
  power = getSourceValue(temperature);
  return true;
}

bool PRJSourceP::hasTotalPower() const {
  double power = 0;
  return getTotalPower(power);
}

bool PRJSourceP::hasPositiveTotalPower() const {
  double power = 0;
  return getTotalPower(power) && power > 0;
}

uint32_t PRJSourceP::getTotalPowerUnit() const {
  constexpr uint32_t powerUnits = 7;
  const Option* const heat = getOption(temperature);
  // Units 0 to 6 pass and 7 or more become 0. Neither the type nor the active flag matters, unlike
  // in getTotalPower.
  return heat && heat->settings.total.unit < powerUnits ? heat->settings.total.unit : 0;
}

void PRJSourceP::setTotalPowerUnit(uint32_t unit) {
  if (Option* const heat = findOption(temperature)) heat->settings.total.unit = unit;
}

// Works on an inactive option as well, but does nothing when there is no heat option or it is of
// another type. The value is narrowed to float.
void PRJSourceP::setTotalPower(double power) {
  Option* const heat = findOption(temperature);
  if (heat && heat->settings.sourceType == total) heat->settings.total.value = static_cast<float>(power);
}

std::ostream& PRJSourceP::print(std::ostream& stream) const {
  const AttributeDump dump(stream, *this);
  return stream << '\n';
}

std::ostream& PRJSourceP::Option::print(std::ostream& stream) const {
  AttributeDump dump(stream);
  dump.rule();
  dump.line(2, "Variable", settings.variable);
  dump.line(2, "Active", settings.active);
  dump.line(2, "ApplyTransToCoeff", settings.applyTransientToCoefficient);
  const struct {
    const char* name;
    const SourceSettings::Amount& amount;
  } amounts[] = {{"SourcePerVolume", settings.perVolume},
                 {"SourcePerArea", settings.perArea},
                 {"TotalSource", settings.total},
                 {"FixedValue", settings.fixedValue},
                 {"LinearCoeff", settings.linearCoefficient},
                 {"LinearValue", settings.linearValue}};
  for (const auto& [name, amount] : amounts) dump.value(3, name, amount.value, amount.unit);
  stream << "            " << (transient ? transient->getName() : "No Transient") << '\n';
  dump.rule();
  return stream;
}

void PRJSourceP::replaceUses(const ReplaceUse& replace) {
  for (auto& [variable, option] : options_) {
    // Where the replacement is null or not a transient, the cast gives null and the option goes on
    // without one. Its settings stay.
    option.transient = dynamic_cast<PRJTransientP*>(replace(option.transient.get()));
  }
}

// The first function makes rows for writing, the second takes rows that were read. Transients
// travel as identities and are looked up again through x.find.
void PRJSourceP::exchangeRecords(RecordExchange& x) {
  x(
      "options",
      [this] {
        std::vector<SourceAttributeRecord> rows;
        for (const auto& [variable, option] : options_) {
          SourceAttributeRecord& row = rows.emplace_back();
          row.settings = option.settings;
          if (option.transient) row.transient = option.transient->getIdentity();
        }
        return rows;
      },
      [&](const std::vector<SourceAttributeRecord>& rows) {
        // Rows replace the options instead of joining them. If two rows name the same variable,
        // the later one wins.
        clearOptions();
        for (const SourceAttributeRecord& row : rows) {
          setOption({row.settings, dynamic_cast<PRJTransientP*>(x.find(row.transient))});
        }
      });
  curve_.exchangeRecords(x, "power");
  x.ofSheet("shownVariable", shownVariable_);
}

std::unique_ptr<PRJSourceP> makeHeatSource(const char* name, double watts) {
  SourceAttributeRecord record;
  // This constructor sets no option, so the source is empty until setHeat gives it one.
  auto source = std::make_unique<PRJSourceP>(initSourceRecord(record, name));
  setHeat(*source, watts);
  return source;
}

void setHeat(PRJSourceP& source, double watts) {
  // Options for other variables go as well, but the curve is not touched. After setHeat(source,
  // 2.5), getTotalPower succeeds with 2.5.
  source.clearOptions();
  source.setOption({{.variable = PRJSourceP::temperature,
                     .sourceType = PRJSourceP::total,
                     .perVolume = {.carried = 7},
                     .perArea = {.carried = 6},
                     .total = {.value = static_cast<float>(watts), .carried = 5},
                     .fixedValue = {.carried = 4},
                     .linearCoefficient = {.carried = 19},
                     .linearValue = {.carried = 4},
                     .active = 1},
                    nullptr});
}
