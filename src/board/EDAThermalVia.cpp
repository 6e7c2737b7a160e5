/*
 * Carries a thermal via's parameters and its two materials between the object, its record and its
 * data set. Each material is held twice, as a serial and as an attachment named plating or fill.
 * The setter in exchangeMaterial changes both together, while setPlatingAndFillMaterials changes
 * the attachments alone, which is why getRecord asks by name as well as by serial.
 */
#include "board/EDAThermalVia.h"

#include <utility>

#include "board/ShownSettings.h"
#include "data/DataChangeRecord.h"
#include "hostdata/EDAThermalViaDataSet.h"

using zyndata::Change;
using zyndata::EDAThermalViaDataSet;

void EDAThermalVia::setPlatingAndFillMaterials(Interface::IProperty* plating, Interface::IProperty* fill) {
  attachments().attach(plating ? &plating->entity() : nullptr, "material", "plating");
  attachments().attach(fill ? &fill->entity() : nullptr, "material", "fill");
}

// The base writes the stored serials, so these two are replaced after it; set before it, they
// would be lost.
void EDAThermalVia::getRecord(PartRecord& body) const {
  EDAObject::getRecord(body);
  auto record = body.get<Record>();
  record.platingMaterial.serial = getMaterialSerial("plating", platingMaterial);
  record.fillMaterial.serial = getMaterialSerial("fill", fillMaterial);
  body.set(record);
}

void EDAThermalVia::offerSettings(zyndata::LocationDataSet& set) const {
  EDAObject::offerSettings(set);
  set.position.setValid(false);
}

void EDAThermalVia::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<EDAThermalViaDataSet*>(&all);
  if (set) fillMaterialSummary(*this, set->material);
  EDAObject::fillDataSet(all);
  if (set) showOnly(set->material);
}

void EDAThermalVia::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                 zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<EDAThermalViaDataSet*>(&next);
  auto* const old = dynamic_cast<EDAThermalViaDataSet*>(&previous);
  if (now && old) applyMaterialSummary(*this, now->material, old->material, now->getAttributeResolver(), record);
  // The setter in exchangeMaterial stores new serials. Comparing them with those from before the
  // base call notes a change of either piece, and none when the same material is chosen again.
  const std::pair before(platingMaterial, fillMaterial);
  EDAObject::applyDataSet(next, previous, record);
  if (std::pair(platingMaterial, fillMaterial) != before) record.addChangedAttribute(AttributeType::material);
}

void EDAThermalVia::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<EDAThermalViaDataSet*>(&all)) {
    x(set->parameterUnit, parameterUnit, Change::parameter);
    for (std::size_t i = 0; i < realParameters.size(); ++i) x(set->realParameters[i], realParameters[i]);
    for (std::size_t i = 0; i < codeParameters.size(); ++i) x(set->codeParameters[i], codeParameters[i]);
    x(set->flagParameter, flagParameter);
    exchangeMaterial(x, set->platingMaterial, platingMaterial, "plating");
    exchangeMaterial(x, set->fillMaterial, fillMaterial, "fill");
  }
  EDAObject::exchange(x, all);
}

void EDAThermalVia::exchangeMaterial(zyndata::Exchange& x, zyndata::AttachmentProperty& setting, ZYNSerial& material,
                                     AttachFace piece) {
  const auto find = [&] { return findMaterialOf(piece, material, setting.getAttributeResolver()); };
  // Choosing null clears the serial along with the attachment, so that the next find is not given
  // the old one.
  x(setting, zyndata::Access{find, [&](Interface::IProperty* chosen) {
                               attachments().attach(chosen ? &chosen->entity() : nullptr, "material", piece);
                               material = chosen ? chosen->entity().getSerial() : ZYNSerial();
                             }});
}
