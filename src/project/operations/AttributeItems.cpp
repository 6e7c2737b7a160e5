/*
 * Changes single items inside attributes that exist already, and makes circuits and field
 * components from whole records. A typical request turns away numbers that are not finite, finds
 * the attribute by type and serial, and runs a small lambda on it that makes the change. Requests
 * that may name an owner go through onAttributeOf, which searches that smart assembly or else the
 * library; the others use onAttribute. The status handed along with the lambda is the one for an
 * attribute that was not found, so it differs between requests. A transient that a source or a
 * circuit element refers to is looked up separately, since it may stand in the library while its
 * user belongs to an assembly.
 */
#include "project/operations/AttributeItems.h"

#include "attributes/PRJCircuitP.h"
#include "attributes/PRJControlP.h"
#include "attributes/PRJFieldComponentP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJResistanceP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJSurfExchP.h"
#include "attributes/PRJTransientP.h"
#include "records/FiniteRecord.h"
#include "smartparts/electronics/SmartAssembly.h"

namespace {

// What the status says without an attribute of that type.
constexpr uint32_t noCurve = ProjectStatus::unsupportedAttribute, nothing = ProjectStatus::none;

}  // namespace

// A serial whose first word is 0 names no owner and is not looked up at all. A serial that belongs
// to no smart assembly also gives null, so to the callers both cases mean the library.
SmartAssembly* AttributeItems::findOwner(const zynserial& owner) const {
  return owner.words[0] == 0 ? nullptr : findObject<SmartAssembly>(owner);
}

// Searches one place only: once the assembly is found, the library is not asked, even if the
// assembly lacks the serial. The cast makes an attribute of another type under that serial count
// as not found.
template <class Attribute>
Attribute* AttributeItems::find(const zynserial& serial, const zynserial& owner) const {
  const SmartAssembly* const assembly = findOwner(owner);
  return assembly ? dynamic_cast<Attribute*>(assembly->findAttributeBySerial(serial))
                  : project.attributeLibrary.find<Attribute>(serial);
}

// Joins the search by owner with the change. A lookup that gives null is passed on as it is, to be
// reported as missing, so the lambdas can take a reference and need no check of their own.
template <class Attribute, class Change>
int AttributeItems::onAttributeOf(const zynserial& owner, const zynserial& serial, Change change) const {
  return on(find<Attribute>(serial, owner), change, ProjectStatus::missing);
}

// Unlike find, this goes on to the library when the assembly has no such transient, because an
// attribute of an assembly may follow a transient of the project. Null when neither has it.
PRJTransientP* AttributeItems::findTransient(const EntityRecord& identity, const zynserial& owner) const {
  auto* const own = find<PRJTransientP>(identity.serial, owner);
  return own ? own : project.attributeLibrary.find<PRJTransientP>(identity.serial);
}

// Writes the status only on failure. After a hit it still holds what an earlier step left there,
// so callers should go by the pointer.
PRJProperty* AttributeItems::findAttributeOfType(const zynserial& serial, uint32_t type) const {
  PRJProperty* const found = project.attributeLibrary.find(serial, type);
  if (!found) state.status = ProjectStatus::unsupportedAttribute;
  return found;
}

// Options of sources

int AttributeItems::addSourceOption(const zynserial& serial, const SourceAttributeRecord& option,
                                    const zynserial& owner) {
  // Checked before the search, so a record with an infinite value or NaN gives 0 without touching
  // the source, and this line sets no status to explain it.
  if (!hasFiniteNumbers(option)) return 0;
  return onAttributeOf<PRJSourceP>(
      owner, serial, [&](auto& source) { source.setFromRecord(option, findTransient(option.transient, owner)); });
}

// Adding already replaces the option of the same variable, so modifying is the same step. No owner
// is passed, which limits it to sources of the library, and nothing here asks whether the variable
// had an option before.
int AttributeItems::modifySourceOption(const zynserial& serial, const SourceAttributeRecord& option) {
  return addSourceOption(serial, option);
}

// Only the solver variable of the record picks the option; its other values are not compared. The
// answer of removeOption is handed on as the result.
int AttributeItems::deleteSourceOption(const zynserial& serial, const SourceAttributeRecord& option) {
  return onAttribute<PRJSourceP>(serial, [&](auto& source) { return source.removeOption(option.settings.variable); });
}

// The return value and the status answer two questions. For a variable on which the source does
// not act, the result is 0 and no status is set here. For an active one it is 1, with equalExists
// if all is as in the record and contentDiffers if not.
int AttributeItems::compareSourceOption(const zynserial& serial, const SourceAttributeRecord& option,
                                        const zynserial& owner) const {
  const auto* const source = find<PRJSourceP>(serial, owner);
  if (!source) return state.fail(ProjectStatus::missing);
  if (!source->isSourceActive(option.settings.variable)) return 0;
  state.status = source->equalsRecord(option) ? ProjectStatus::equalExists : ProjectStatus::contentDiffers;
  return 1;
}

// Functions of transients

int AttributeItems::addTransientSubFunction(const zynserial& serial, SubFunctionAttributeRecord& function,
                                            const zynserial& owner) {
  if (!hasFiniteNumbers(function)) return 0;
  return onAttributeOf<PRJTransientP>(owner, serial, [&](auto& transient) {
    // Made once as a trial, before anything is removed. If the old function went first and the
    // record then proved unusable, the transient would be left with neither.
    if (!makeSubFunction(function)) return false;  // the one that is there stays
    // A record with an invalid serial describes a new function, so there is nothing to replace.
    // With a valid one the old function has to go before the new one is added under the same
    // serial.
    if (const ZYNSerial known(function.identity.serial); !known.isInvalid()) transient.removeSubFunction(known);
    return transient.addSubFunction(function);
  });
}

// Changes the function where it stands, so it must exist already; an unknown serial fails as
// missing instead of adding one.
int AttributeItems::modifyTransientSubFunction(const zynserial& serial, const SubFunctionAttributeRecord& function) {
  if (!hasFiniteNumbers(function)) return 0;
  return onAttribute<PRJTransientP>(serial, [&](auto& transient) {
    PRJTransientSubFunction* const present = transient.getSubFunctions().find(function.identity.serial);
    if (!present) return state.fail(ProjectStatus::missing);
    present->setFromRecord(function);
    // The function was changed behind the back of its transient, which therefore has to work out
    // its time range again.
    transient.refreshTimeRange();
    return 1;
  });
}

int AttributeItems::deleteTransientSubFunction(const zynserial& serial, const SubFunctionAttributeRecord& function) {
  return onAttribute<PRJTransientP>(serial, [&](auto& transient) {
    // A transient that was found but lacks this function reports nothingToRemove, which keeps that
    // case apart from a transient that is not there.
    return transient.removeSubFunction(function.identity.serial) ? 1 : state.fail(ProjectStatus::nothingToRemove);
  });
}

// Frequencies of controls

int AttributeItems::addControlFrequency(const zynserial& serial, const ControlFrequencyAttributeRecord& frequency) {
  if (!hasFiniteNumbers(frequency)) return 0;
  // The lambda returns nothing, so the caller is not told through it whether the key was new or
  // the old frequency stayed.
  return onAttribute<PRJControlP>(
      serial, [&](auto& control) -> void { control.addFrequency(frequency); }, nothing);
}

// Does its own search instead of using onAttribute, so that the control is reported as changed
// only once both the control and the frequency are known to exist and the numbers are finite.
// Every refusal gives a plain 0.
int AttributeItems::modifyControlFrequency(const zynserial& serial, const ControlFrequencyAttributeRecord& frequency) {
  const auto* const control = project.attributeLibrary.find<PRJControlP>(serial);
  // A missing control and a missing key both end as null here, so the single check below covers
  // the two.
  PRJControlFrequencyP* const present = control ? control->getFrequencyByKey(frequency.key) : nullptr;
  if (!present || !hasFiniteNumbers(frequency)) return 0;
  state.attributeChanged(AttributeType::control, control);
  present->setFromRecord(frequency);
  return 1;
}

int AttributeItems::deleteControlFrequency(const zynserial& serial, const ControlFrequencyAttributeRecord& frequency) {
  return onAttribute<PRJControlP>(
      serial, [&](auto& control) { control.removeFrequency(frequency.key); }, nothing);
}

// The record comes as raw bytes: an EntityRecord that names the control, then the rest. Only the
// length of that first part is checked here; the whole span, identity included, goes on to
// addFrequencyPoints.
int AttributeItems::addControlFrequencyTablePoints(std::span<const std::byte> record) {
  EntityRecord identity;
  if (record.size() < sizeof identity) return 0;
  // Copied rather than cast, because a span of bytes promises no alignment for an EntityRecord.
  std::memcpy(&identity, record.data(), sizeof identity);
  return onAttribute<PRJControlP>(
      identity.serial, [&](auto& control) { return control.addFrequencyPoints(record); }, nothing);
}

// Points of curves

int AttributeItems::addSurfaceExchangeCurvePoint(const zynserial& serial, CurvePoint point) {
  if (!hasFiniteNumbers(point)) return 0;
  return onAttribute<PRJSurfExchP>(
      serial, [&](auto& exchange) { exchange.addCurvePoint(point); }, noCurve);
}

int AttributeItems::addResistanceCurvePoint(const zynserial& serial, CurvePoint point) {
  if (!hasFiniteNumbers(point)) return 0;
  return onAttribute<PRJResistanceP>(
      serial, [&](auto& resistance) { resistance.addCurvePoint(point); }, noCurve);
}

int AttributeItems::addSourceCurvePoint(const zynserial& serial, CurvePoint point) {
  if (!hasFiniteNumbers(point)) return 0;
  return onAttribute<PRJSourceP>(
      serial, [&](auto& source) { source.insertCurvePoint(point); }, nothing);
}

// The curve number is passed to the material unchecked by this method; only the point is tested.
int AttributeItems::addMaterialCurvePoint(const zynserial& serial, uint32_t curve, CurvePoint point) {
  if (!hasFiniteNumbers(point)) return 0;
  return onAttribute<PRJMaterialP>(
      serial, [&](auto& material) { material.addCurvePoint(curve, point); }, nothing);
}

int AttributeItems::addTransientCurvePoint(const zynserial& serial, CurvePoint point) {
  if (!hasFiniteNumbers(point)) return 0;
  return onAttribute<PRJTransientP>(
      serial, [&](auto& curve) { curve.addTimePoint(point.x, point.y); }, noCurve);
}

int AttributeItems::addTransientTemperaturePoint(const zynserial& serial, CurvePoint point) {
  if (!hasFiniteNumbers(point)) return 0;
  return onAttribute<PRJTransientP>(
      serial, [&](auto& curve) { curve.addRisePoint(point.x, point.y); }, noCurve);
}

int AttributeItems::addTransientSecondTemperaturePoint(const zynserial& serial, CurvePoint point) {
  if (!hasFiniteNumbers(point)) return 0;
  return onAttribute<PRJTransientP>(
      serial, [&](auto& curve) { curve.addFallPoint(point.x, point.y); }, noCurve);
}

// Shared by the three removals below. The curve kind decides what x means: a time for timeProfile,
// a temperature for the rising and falling curves.
int AttributeItems::removePoint(const zynserial& serial, float x, int curveKind) {
  return onAttribute<PRJTransientP>(
      serial, [&](auto& curve) { curve.removeCurvePoint(x, curveKind); }, noCurve);
}

int AttributeItems::removeTransientCurvePoint(const zynserial& serial, float time) {
  return removePoint(serial, time, PRJTransientP::timeProfile);
}

int AttributeItems::removeTransientTemperaturePoint(const zynserial& serial, float temperature) {
  return removePoint(serial, temperature, PRJTransientP::risingTemperature);
}

int AttributeItems::removeTransientSecondTemperaturePoint(const zynserial& serial, float temperature) {
  return removePoint(serial, temperature, PRJTransientP::fallingTemperature);
}

// What materials and circuits own

int AttributeItems::addCircuitElement(const zynserial& serial, CircuitElementAttributeRecord& element,
                                      const zynserial& owner) {
  if (!hasFiniteNumbers(element)) return 0;
  return onAttributeOf<PRJCircuitP>(
      owner, serial, [&](auto& circuit) { circuit.addElement(element, findTransient(element.transient, owner)); });
}

int AttributeItems::addDebyeTerm(const zynserial& serial, DebyeAttributeRecord& term, const zynserial& owner) {
  if (!hasFiniteNumbers(term)) return 0;
  return onAttributeOf<PRJMaterialP>(owner, serial, [&](auto& material) { material.addDebyeTerm(term); });
}

// Circuits and field components, which no request of the host makes

template <class Attribute, class Record>
int AttributeItems::create(Record& record, const zynserial& owner) {
  // Past this check the project is marked before anything is made, so it stays marked even when
  // the library then refuses the record.
  if (!hasFiniteNumbers(record)) return 0;
  state.modified = 1;
  if (SmartAssembly* const assembly = findOwner(owner)) {
    // The attribute is built from the record and handed to the assembly, and the identity is read
    // back from the one it now holds, so that the caller learns the serial under which to find it.
    record.identity = assembly->addAttribute(std::make_unique<Attribute>(record)).getIdentity();
    return 1;
  }
  // The library takes records of all types in one form, so the type and the mask are set beside
  // the content.
  TypedAttributeRecord typed;
  typed.type = Attribute::attributeType;
  typed.availabilityMask = record.availabilityMask;
  typed.set(record);
  const ProjectAttributes::Result result = project.attributes.createFromRecord(typed);
  // On a refusal the caller's identity stays as it was, and the result is 0.
  if (result.isDone) record.identity = result.attribute->getIdentity();
  return result.isDone;
}

int AttributeItems::createCircuitFromRecord(CircuitAttributeRecord& record, const zynserial& owner) {
  return create<PRJCircuitP>(record, owner);
}

int AttributeItems::createFieldComponentFromRecord(FieldComponentAttributeRecord& record, const zynserial& owner) {
  return create<PRJFieldComponentP>(record, owner);
}
