/*
 * Builds a material from its record, writes it back in the present or the older form, and
 * compares, prints and traverses it. The record is not the whole state: the surface finish is an
 * attachment, while conductivity tables and Debye terms are members of their own. Reading
 * therefore goes through takeRecord, which converts old conductivity and attaches the finish, and
 * writeReferences fills in the matching fields on the way out. Tables and Debye terms travel
 * separately, through exchangeRecords.
 */
#include "attributes/PRJMaterialP.h"

#include <ostream>

#include "attributes/AttributeDump.h"
#include "attributes/PRJSurfaceP.h"
#include "base/NearlyEqual.h"
#include "records/RecordExchange.h"

PRJMaterialP::PRJMaterialP(const MaterialAttributeRecord& record, PRJSurfaceP* finish) : RecordAttribute(record) {
  // The key is added before takeRecord attaches the finish under it.
  attachments().addKey("surfacefinish");
  takeRecord(record, finish);
}

// A record whose first serial word is 0 gets the unset mask, whatever mask it carries.
uint32_t PRJMaterialP::startMask(const MaterialAttributeRecord& record) {
  return record.identity.serial.words[0] != 0 ? maskFromRecord(record.availabilityMask) : availabilityUnset;
}

// Takes the record's mask without looking at the serial, unlike startMask.
void PRJMaterialP::setFromRecord(const MaterialAttributeRecord& record, PRJSurfaceP* finish) {
  takeRecord(record, finish);
  setAvailabilityMask(maskFromRecord(record.availabilityMask));
}

void PRJMaterialP::takeRecord(const MaterialAttributeRecord& record, PRJSurfaceP* finish) {
  // Naming the base class matters: a plain setFromRecord(record) would pick the method above,
  // which calls this one again without end. It also has to come first, since the next steps rework
  // the data it sets.
  RecordAttribute::setFromRecord(record);
  data.phaseChange = record.phaseChange.completed();
  // Can change both the data and the isotropic table, so an old line over the temperature ends up
  // as points.
  convertLegacyConductivity(data, curves_[isotropic]);
  attachments().attach(finish, "surfacefinish", "property");
}

// The finish is read from the attachment, so the record names the one in use now. Coefficient and
// reference are zeroed because the table holds the line; toLegacyRecord puts them back for the
// older form.
void PRJMaterialP::writeReferences(MaterialAttributeRecord& record) const {
  record.surfaceFinish = identityOf(getSurfaceFinish());
  if (record.conductivityType == ConductivityType::legacy) return;  // of a kind that there is not: it stays so
  record.legacyKind = getLegacyConductivityKind().value_or(LegacyConductivity::constant);
  record.legacyCoefficient = record.legacyReference = 0;
}

MaterialAttributeRecord& PRJMaterialP::toLegacyRecord(MaterialAttributeRecord& record) const {
  toRecord(record);
  // A table of two points may exist without being in use. Without the second test its line would
  // overwrite the conductivity of a constant material.
  if (const auto line = getLinearCoefficients(); line && !isConstantConductivity()) {
    record.conductivity = line->value;
    record.legacyCoefficient = line->slope;
    record.legacyReference = line->reference;
  }
  return record;
}

PRJSurfaceP* PRJMaterialP::getSurfaceFinish() const {
  // Both names must match those in takeRecord. The cast gives null for an attachment of another
  // class.
  return dynamic_cast<PRJSurfaceP*>(attachments().find("surfacefinish", "property"));
}

// A missing finish matches any other, so equality does not carry over: a material without one can
// equal two materials whose finishes differ.
bool PRJMaterialP::isEqual(const PRJMaterialP& other) const {
  const MaterialAttributeRecord &a = data, &b = other.data;
  const ResistivityRecord &r = a.resistivity, &s = b.resistivity;
  const PRJSurfaceP *const finish = getSurfaceFinish(), *const otherFinish = other.getSurfaceFinish();
  return a.conductivityType == b.conductivityType && a.transparent == b.transparent &&
         a.transparencyModel == b.transparencyModel && r.resistivityKind == s.resistivityKind &&
         getConductivityRecord().isEqual(other.getConductivityRecord()) &&
         allNearlyEqual({{a.density, b.density},
                         {a.specificHeat, b.specificHeat},
                         {a.absorptionCoefficient, b.absorptionCoefficient},
                         {a.refractiveIndex, b.refractiveIndex},
                         {a.transmittance, b.transmittance},
                         {a.reflectance, b.reflectance},
                         {r.resistivity, s.resistivity},
                         {r.resistivityCoeff, s.resistivityCoeff},
                         {r.resistivityTref, s.resistivityTref},
                         {r.resistivityTlow, s.resistivityTlow},
                         {r.resistivityThigh, s.resistivityThigh}}) &&
         (!finish || !otherFinish || finish->isEqual(*otherFinish)) && a.phaseChange == b.phaseChange;
}

void PRJMaterialP::accept(ZYNVisitor& visitor) {
  visitor.visitPRJMaterialP(*this);
  // The Debye terms are visited just in traversal modes above 1, and between the visit and the
  // leave call, so a visitor meets them as children of the material.
  if (visitor.getTraversalMode() > 1) debyeTerms_.accept(visitor);
  visitor.leaveEntity(*this);
}

std::ostream& PRJMaterialP::print(std::ostream& stream) const {
  constexpr const char* indent = "        ";
  AttributeDump dump(stream, *this);
  stream << "    Surface: \n";
  if (const PRJSurfaceP* const finish = getSurfaceFinish()) {
    stream << *finish;
  } else {
    stream << '\n';
  }
  dump.value(2, "Density", data.density, data.densityUnit);
  dump.value(2, "SpecificHeat", data.specificHeat, data.specificHeatUnit);
  dump.label(1, "ConductivityType: ") << data.conductivityType << '\n';

  // One constant, three by axis, or a pair. The biaxial pair sits in the x and z places with their
  // units, and y is not printed. A conductivity that follows the temperature matches none of the
  // branches, so the dump shows its type alone.
  const auto& [x, y, z] = data.directional;
  if (isConstantConductivity() && isIsotropic()) {
    dump.value(2, "Conductivity", data.conductivity, data.conductivityUnit);
  } else if (isConstantConductivity() && isOrthotropic()) {
    stream << indent << "Conductivity: Unit = " << data.xConductivityUnit << ' ' << data.yConductivityUnit << ' '
           << data.zConductivityUnit << '\n'
           << indent << "Values = (" << x << ", " << y << ", " << z << ") \n";
  } else if (isConstantConductivity() && isBiaxial()) {
    stream << indent << "Conductivity: Unit = " << data.xConductivityUnit << ' ' << data.zConductivityUnit << '\n'
           << indent << "Values = (" << x << ", " << z << ") \n";
  }
  // Model 0 is described by refractive index and absorption, model 1 by transmittance and
  // reflectance; for other models nothing is printed.
  if (isTransparent() && data.transparencyModel == 0) {
    stream << indent << "Transparency model 0,  Refractive index = " << data.refractiveIndex << '\n';
    dump.value(2, "Absorption coefficient", data.absorptionCoefficient, data.absorptionUnit);
  } else if (isTransparent() && data.transparencyModel == 1) {
    stream << indent << "Transparency model 1,  Transmittance = " << data.transmittance << " Reflectance "
           << data.reflectance << '\n';
  }
  dump.rule();
  return stream;
}

PRJDebyeP* PRJMaterialP::getDebyeTerm(int i) const {
  // Negative numbers are caught before the cast, which would turn -1 into the largest index.
  return i < 0 ? nullptr : debyeTerms_.at(static_cast<std::size_t>(i));
}

// Returns the caller's own record either way, so the result does not tell whether the term exists;
// getDebyeTerm does.
DebyeAttributeRecord& PRJMaterialP::getDebyeRecord(int i, DebyeAttributeRecord& record) const {
  const PRJDebyeP* const term = getDebyeTerm(i);
  return term ? term->toRecord(record) : record;
}

bool PRJMaterialP::hasDebyeTerm(const DebyeAttributeRecord& record) const {
  // A temporary term, made to compare by PRJDebyeP's own rule; it is never added to the material.
  const PRJDebyeP wanted(record);
  return std::ranges::any_of(debyeTerms_, [&](const auto& term) { return term->isEqual(wanted); });
}

// The material owns the new term. Equal terms are not looked for here, so a caller who wants none
// twice asks hasDebyeTerm first. The serial written back is what removeDebyeTerm needs later.
void PRJMaterialP::addDebyeTerm(DebyeAttributeRecord& record) {
  record.identity.serial = debyeTerms_.add(std::make_unique<PRJDebyeP>(record)).getSerial();
}

void PRJMaterialP::exchangeRecords(RecordExchange& x) {
  // In the order of Component, which indexes both this list and curves_. A component added to the
  // enum needs a name at the same place, or the loop reads past the end.
  constexpr std::string_view names[] = {"conductivity",  "conductivityX",       "conductivityY",
                                        "conductivityZ", "conductivityInPlane", "conductivityNormal"};
  for (uint32_t component = 0; component < components; ++component) {
    curves_[component].exchangeRecords(x, names[component]);
  }
  // The function given here builds a term from a record, so the list can create terms as it takes
  // records in.
  debyeTerms_.exchangeRecords<DebyeAttributeRecord>(
      x, "debyeTerms", [](const DebyeAttributeRecord& record) { return std::make_unique<PRJDebyeP>(record); });
}
