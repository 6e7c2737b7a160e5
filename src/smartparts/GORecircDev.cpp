#include "smartparts/GORecircDev.h"

#include "datasets/RecirculationDataSet.h"

namespace {

bool isCarried(uint32_t type) { return type == AttributeType::ambient || type == AttributeType::fluid; }

EntityRecord identityOf(const Interface::IProperty* attribute) {
  return attribute ? attribute->entity().getIdentity() : EntityRecord();
}

}  // namespace

// What it has the names of can be renamed.
PRJRecircDevP& GORecircDev::getRecircAttribute() {
  PRJRecircDevP& air = RecircDevice::getRecircAttribute();
  const Interface::IProperty *const ambient = getAttribute(AttributeType::ambient), *const fluid = getAttribute(
                                                                                        AttributeType::fluid);
  if (ambient && ambient->entity().hasSerial(air.getInflowAmbient().serial)) air.setAmbient(ambient->entity());
  if (fluid && fluid->entity().hasSerial(air.getSecondaryFluid().serial)) air.setFluid(fluid->entity());
  return air;
}

bool GORecircDev::attachAttribute(Interface::IProperty& attribute, int face) {
  const uint32_t type = attribute.getTypeCode();
  if (!isCarried(type) || !RecircDevice::attachAttribute(attribute, face)) return false;
  if (type == AttributeType::ambient) {
    getRecircAttribute().setAmbient(attribute.entity());
  } else {
    getRecircAttribute().setFluid(attribute.entity());
  }
  return true;
}

bool GORecircDev::detachAttribute(uint32_t type, int face) {
  return isCarried(type) && RecircDevice::detachAttribute(type, face);
}

Interface::IProperty* GORecircDev::getAttribute(uint32_t type, int face) const {
  return face == 0 && isCarried(type) ? RecircDevice::getAttribute(type) : nullptr;
}

GORecircDev::Record GORecircDev::getRecord() const {
  Record record = RecircDevice::getRecord();
  record.treatment.ambient = identityOf(getAttribute(AttributeType::ambient));
  record.treatment.fluid = identityOf(getAttribute(AttributeType::fluid));
  return record;
}

bool GORecircDev::getTotalPower(double& power, PowerMemo*) {
  constexpr uint32_t byHeat = 1;
  const PRJRecircDevP& air = getRecircAttribute();
  if (air.getThermalType() != byHeat) return false;
  power = air.getPower();
  return true;
}

void GORecircDev::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::RecirculationDataSet*>(&all)) {
    for (zyndata::AttachmentProperty* const setting : {&set->fluid, &set->inflowAmbientConditions}) {
      const uint32_t type = setting->getAttachmentId().getTypeCode();
      x(*setting, zyndata::Access{[=, this] { return getAttribute(type); },
                                  [=, this](Interface::IProperty* chosen) {
                                    return notifyAttachmentChange(chosen, type, setting->getAttributeResolver(), 0);
                                  }});
    }
  }
  RecircDevice::exchange(x, all);
}

std::unique_ptr<PRJRecircDev> GORecircDev::createPrimitive() {
  auto primitive = RecircDevice::createPrimitive();
  primitive->setRecircDevAttribute(getRecircAttribute());
  return primitive;
}
