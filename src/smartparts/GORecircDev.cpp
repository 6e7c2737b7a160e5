/*
 * Keeps the ambient and fluid attached to a recirculation device in step with the identities in
 * the device's own attribute. Asking for that attribute writes both identities into it, so
 * attaching, detaching and building the primitive go through the same refresh. The data set
 * exchange handles the two attachments itself before the base takes the remaining settings.
 */
#include "smartparts/GORecircDev.h"

#include "datasets/RecirculationDataSet.h"
#include "model/AttributeField.h"

namespace {

bool isCarried(uint32_t type) { return type == AttributeType::ambient || type == AttributeType::fluid; }

}  // namespace

PRJRecircDevP& GORecircDev::getRecircAttribute() {
  PRJRecircDevP& air = RecircDevice::getRecircAttribute();
  air.setInflowAmbient(identityOf(getAttribute(AttributeType::ambient)));
  air.setSecondaryFluid(identityOf(getAttribute(AttributeType::fluid)));
  return air;
}

bool GORecircDev::attachAttribute(Interface::IProperty& attribute, int face) {
  if (!isCarried(attribute.getTypeCode()) || !RecircDevice::attachAttribute(attribute, face)) return false;
  getRecircAttribute();  // which its primitive refers to
  return true;
}

bool GORecircDev::detachAttribute(uint32_t type, int face) {
  if (!isCarried(type) || !RecircDevice::detachAttribute(type, face)) return false;
  // Asking for the attribute is enough to bring its two identities in line with what is still
  // attached.
  getRecircAttribute();
  return true;
}

Interface::IProperty* GORecircDev::getAttribute(uint32_t type, int face) const {
  return face == 0 && isCarried(type) ? RecircDevice::getAttribute(type) : nullptr;
}

GORecircDev::Record GORecircDev::getRecord() const {
  // The base fills the record from the stored attribute without refreshing it, so both identities
  // are looked up again here.
  Record record = RecircDevice::getRecord();
  record.treatment.ambient = identityOf(getAttribute(AttributeType::ambient));
  record.treatment.fluid = identityOf(getAttribute(AttributeType::fluid));
  return record;
}

bool GORecircDev::getTotalPower(double& power, PowerMemo*) {
  constexpr uint32_t byHeat = 1;
  const PRJRecircDevP& air = getRecircAttribute();
  // With another thermal type the caller's power stays untouched.
  if (air.getThermalType() != byHeat) return false;
  power = air.getPower();
  return true;
}

void GORecircDev::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::RecirculationDataSet*>(&all)) {
    for (zyndata::AttachmentProperty* const setting : {&set->fluid, &set->inflowAmbientConditions}) {
      x(*setting, attributeField(*this, *setting));
    }
  }
  RecircDevice::exchange(x, all);
}

std::unique_ptr<PRJRecircDev> GORecircDev::createPrimitive() {
  auto primitive = RecircDevice::createPrimitive();
  // The call is virtual, so the identities are current before the primitive gets the attribute.
  primitive->setRecircDevAttribute(getRecircAttribute());
  return primitive;
}
