/*
 * Passes a layer's settings between the object, its record and its data set. Size and the summary
 * of materials belong to the first child, the block with holes, so filling and applying reach
 * through to it, and a layer without such a block passes on just its own settings. The dielectric
 * material is kept both as a serial and as an attachment, and the record takes its serial from the
 * two together.
 */
#include "board/EDALayer.h"

#include "board/EDABoard.h"
#include "board/ShownSettings.h"
#include "hostdata/EDALayerDataSet.h"
#include "smartparts/GOBlockWithHoles.h"

using zyndata::EDALayerDataSet;

// Just the first child is tested; a block further back does not count.
GOBlockWithHoles* EDALayer::getLayerBlock() const {
  return userChildren().empty() ? nullptr : dynamic_cast<GOBlockWithHoles*>(userChildren().front().get());
}

void EDALayer::setDielectricMaterialFrom(const Interface::IProperty* attribute) {
  dielectricMaterial = attribute ? attribute->entity().getSerial() : ZYNSerial();
}

void EDALayer::setDielectricMaterial(Interface::IProperty* attribute) {
  attachments().attach(attribute ? &attribute->entity() : nullptr, "material", "dielectric");
}

// The base has to write first: it puts the bare serial into the record, which is then read back
// and replaced.
void EDALayer::getRecord(PartRecord& body) const {
  EDAObject::getRecord(body);
  auto record = body.get<Record>();
  record.dielectricMaterial.serial = getMaterialSerial("dielectric", dielectricMaterial);
  body.set(record);
}

void EDALayer::offerSettings(zyndata::LocationDataSet& set) const {
  EDAObject::offerSettings(set);
  set.position.setValid(false);
}

void EDALayer::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<EDALayerDataSet*>(&all);
  if (set) {
    const auto [material, inherited] = getAttachmentFor(AttributeType::material);
    set->layerMaterial.initAttachment(material, inherited);
    Interface::IProperty* const own = findMaterialOf("dielectric", dielectricMaterial, set->getAttributeResolver());
    const auto* const board = dynamic_cast<const EDABoard*>(getParent() ? getParent()->getParent() : nullptr);
    // An own material wins. Without one, that of the board is shown as inherited; with no board
    // two levels up either, the setting is null.
    set->dielectricMaterial.initAttachment(own || !board ? own : board->getMaterial(), own ? inherited : true);
    if (GOBlockWithHoles* const block = getLayerBlock()) {
      set->hasHolesWithMaterial = block->hasHoleWithMaterial();
      block->fillSizeData(*set);
      fillMaterialSummary(*block, set->material);
    }
  }
  EDAObject::fillDataSet(all);
  if (set) showOnly(set->ownSize, set->layerMaterial, set->dielectricMaterial, set->material);
}

void EDALayer::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<EDALayerDataSet*>(&next);
  auto* const old = dynamic_cast<EDALayerDataSet*>(&previous);
  if (GOBlockWithHoles* const block = now && old ? getLayerBlock() : nullptr) {
    zyndata::AttributeResolver* const resolver = now->getAttributeResolver();
    // Comes before the test of the record, which is handed to this call to note changes of size.
    block->applySizeLengthUnit(*now, *old, record);
    if (resolver && record.hasFlag18Or0Or1()) resolver->notifyChanged(*block);
    applyMaterialSummary(*block, now->material, old->material, resolver, record);
  }
  EDAObject::applyDataSet(next, previous, record);
}

void EDALayer::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<EDALayerDataSet*>(&all)) {
    x(set->layerType, kind);
    x(set->layerValue, value);
  }
  EDAObject::exchange(x, all);
}
