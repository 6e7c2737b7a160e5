/*
 * Shows the size, wall thickness and material of the enclosure in the data set of the can, and
 * takes a changed size unit back to it. Both ways the enclosure has its turn before EDAObject;
 * without an enclosure, or with a data set of another class, its turn is skipped. The placement of
 * the can itself goes through exchange.
 */
#include "board/EDACan.h"

#include "board/ShownSettings.h"
#include "data/DataChangeRecord.h"
#include "hostdata/EDACanDataSet.h"
#include "smartparts/GOEnclosure.h"

using zyndata::EDACanDataSet;

GOEnclosure* EDACan::getEnclosure() const {
  return userChildren().empty() ? nullptr : dynamic_cast<GOEnclosure*>(userChildren().front().get());
}

void EDACan::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<EDACanDataSet*>(&all);
  if (GOEnclosure* const enclosure = set ? getEnclosure() : nullptr) {
    enclosure->fillSizeFields(*set);
    set->wallThickness.initValue(enclosure->getRecord().wallThickness);
    const auto [material, inherited] = enclosure->getAttachmentFor(AttributeType::material);
    set->canMaterial.initAttachment(material, inherited);
  }
  EDAObject::fillDataSet(all);
  if (set) showOnly(set->ownSize, set->wallThickness, set->canMaterial);
}

void EDACan::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<EDACanDataSet*>(&next);
  auto* const old = dynamic_cast<EDACanDataSet*>(&previous);
  if (GOEnclosure* const enclosure = now && old ? getEnclosure() : nullptr) {
    enclosure->applySizeUnit(*now, *old, record);
    zyndata::AttributeResolver* const resolver = now->getAttributeResolver();
    // The enclosure is an object of its own and so gets its own notice. The record belongs to the
    // caller, so a mark made before this call counts here too.
    if (resolver && record.hasFlag18Or0Or1()) resolver->notifyChanged(*enclosure);
  }
  EDAObject::applyDataSet(next, previous, record);
}

void EDACan::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<EDACanDataSet*>(&all)) {
    exchangePlacement(x, *set, Turning::notedWhenMoved, set->zRotation, &set->boardSide);
  }
  EDAObject::exchange(x, all);
}
