// An attribute that hangs on an object as a whole, as a field in its list: for a class that shows it among its own
// settings.
//
//   x(set->control, attributeField(*this, set->control));
#pragma once

#include "data/AttachmentProperty.h"
#include "data/ExchangeWalk.h"
#include "model/AttributeCarrier.h"

inline auto attributeField(AttributeCarrier& object, const zyndata::AttachmentProperty& setting) {
  const uint32_t type = setting.getAttachmentId().getTypeCode();
  return zyndata::Access{[&object, type] { return object.getAttribute(type); },
                         [&object, &setting, type](Interface::IProperty* chosen) {
                           return object.notifyAttachmentChange(chosen, type, setting.getAttributeResolver(), 0);
                         },
                         type};
}
