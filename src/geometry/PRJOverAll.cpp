/*
 * Handles the domain's fluid, its settings and what the sheet shows of it. The fluid is attached
 * to the whole, so queries by face and the sheet's offers pass over it. The analysis mask is kept
 * twice, in the object and in `settings`.
 */
#include "geometry/PRJOverAll.h"

#include <ostream>

#include "data/AttachmentProperty.h"
#include "datasets/LocationDataSet.h"
#include "records/RecordExchange.h"

PRJOverAll::PRJOverAll(uint32_t analysisMask) {
  // With 0 the mask of the base stays. It is noted afterwards, so that `settings` gets the final
  // one.
  if (analysisMask != 0) setAvailabilityMask(analysisMask);
  noteAnalysis();
}

PRJOverAll& PRJOverAll::operator=(const PRJOverAll& other) {
  PRJCutOut::operator=(other);
  return *this;
}

bool PRJOverAll::setFromRecord(const OverAllRecord& record) {
  // If the base refuses the record, the settings stay as they were.
  if (!PRJCutOut::setFromRecord(record)) return false;
  settings = record.domain;
  return true;
}

void PRJOverAll::fillFluidAttachment(zyndata::AttachmentProperty& setting) const {
  setting.initAttachment(getAttribute(AttributeType::fluid), false);
}

void PRJOverAll::accept(ZYNVisitor& visitor) {
  // A visitor to which the domain is not open does not get to see it at all.
  if (isOpenTo(visitor)) Primitive::accept(visitor);
}

Interface::IProperty* PRJOverAll::getAttributeOnGlobalFace(uint32_t type, int face) const {
  return type == AttributeType::fluid ? nullptr : Primitive::getAttributeOnGlobalFace(type, face);
}

bool PRJOverAll::offersAttribute(uint32_t type, int face) const {
  return type == AttributeType::ambient && Primitive::offersAttribute(type, face);
}

std::ostream& PRJOverAll::print(std::ostream& stream) const {
  Primitive::print(stream);
  if (const auto* const fluid = getAttribute(AttributeType::fluid)) stream << "fluid attached \n" << fluid->entity();
  return stream << '\n';
}

void PRJOverAll::exchangeRecords(RecordExchange& x) {
  PRJCutOut::exchangeRecords(x);
  x("domain", settings);
}

void PRJOverAll::offerSettings(zyndata::LocationDataSet& set) const {
  Primitive::offerSettings(set);
  set.deActivate.setValid(false);
  set.hide.setValid(false);
  set.transparency.setValid(false);
}

void PRJOverAll::fillDataSet(zyndata::DataSet& all) {
  Primitive::fillDataSet(all);
  auto* const set = dynamic_cast<zyndata::LocationDataSet*>(&all);
  if (!set) return;
  // This follows the base, so that the fixed name replaces whatever name that filled in.
  set->name.setStoredValue("System");
  set->name.setForceChanged(true);
}
