/*
 * Manages the source, the people and the control attached to a cuboid, and works out the power
 * that they bring in. Attaching and detaching pass through tellController, so that a controller
 * around the cuboid hears of a new control. Edits from a data set come through applyAttachment,
 * which settles source and occupancy together because one can displace the other. Inside a
 * controller the cuboid reports no total power of its own and shows its control setting.
 */
#include "geometry/PRJSourceCuboid.h"

#include <ostream>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/SourceCuboidDataSet.h"
#include "geometry/PRJController.h"
#include "model/AttributeField.h"
#include "records/RecordExchange.h"

using zyndata::Change;

bool PRJSourceCuboid::canAttachAttribute(uint32_t type, int face) const {
  // Only what is attached at this moment counts, so the one has to be detached before the other is
  // allowed.
  if (type == AttributeType::source && getAttribute(AttributeType::occupancy)) return false;
  if (type == AttributeType::occupancy && getAttribute(AttributeType::source)) return false;
  return BoardComponentBody::canAttachAttribute(type, face);
}

// A controller around it chooses among the frequencies of its control.
template <class Change>
bool PRJSourceCuboid::tellController(uint32_t type, Change change) {
  // For types other than control, and outside a controller, the pointer stays null and the change
  // simply runs.
  auto* const controller = type == AttributeType::control ? dynamic_cast<PRJController*>(getParent()) : nullptr;
  // The controller is told before the change, while the old control is still attached, and again
  // afterwards, even if the change reports failure. An early return between the two calls would
  // leave it with the first message alone.
  if (controller) controller->controlChanges();
  const bool isDone = change();
  if (controller) controller->controlChanged();
  return isDone;
}

bool PRJSourceCuboid::attachAttribute(Interface::IProperty& attribute, int face) {
  return tellController(attribute.getTypeCode(), [&] { return BoardComponentBody::attachAttribute(attribute, face); });
}

bool PRJSourceCuboid::detachAttribute(uint32_t type, int face) {
  return tellController(type, [&] { return BoardComponentBody::detachAttribute(type, face); });
}

bool PRJSourceCuboid::isInController() const {
  return getParent() && getParent()->getTypeCode() == TypeCode::controller;
}

bool PRJSourceCuboid::hasActivePotentialSource() const {
  return getSource() && getSource()->isSourceActive(PRJSourceP::electricPotential);
}

bool PRJSourceCuboid::hasFixedPotentialSource() const {
  return hasActivePotentialSource() &&
         getSource()->getSourceType(PRJSourceP::electricPotential) == PRJSourceP::fixedValue;
}

bool PRJSourceCuboid::hasNonFixedPotentialSource() const {
  // Without an active potential source both this and the fixed test are false, so the one is not
  // simply the opposite of the other.
  return hasActivePotentialSource() && !hasFixedPotentialSource();
}

bool PRJSourceCuboid::getTotalPower(double& power, PowerMemo*) {
  // Here, and where there is neither an active heat source nor an occupancy, power keeps the value
  // that the caller gave it.
  if (isInController()) return false;
  const PRJSourceP* const source = getSource();
  // A source that is attached but not active for temperature does not hide the people: their heat
  // load is then the answer.
  if (!source || !source->isSourceActive(PRJSourceP::temperature)) {
    if (const PRJOccupancyP* const people = getOccupancy()) power = people->getHeatLoad();
    return getOccupancy() != nullptr;
  }
  power = source->getSourceValue(PRJSourceP::temperature);
  const uint32_t type = source->getSourceType(PRJSourceP::temperature);
  if (type == PRJSourceP::perArea || type == PRJSourceP::perVolume) {
    const std::vector<Vector3D> edges = getGlobalEdges();
    // Fewer than three edges enclose no volume, so a value per volume gives 0 on a plate.
    power *= type == PRJSourceP::perVolume && edges.size() < 3 ? 0 : measure(edges);
  }
  // For a type numbered above total, power has already been overwritten with the source's value.
  // The caller must therefore look at the result before using it.
  return type <= PRJSourceP::total;
}

bool PRJSourceCuboid::getFixedPower(double& power) { return getSource() && getSource()->getTotalPower(power); }

int PRJSourceCuboid::getRegionSide() const {
  // Values other than 0 and 1 name no side and give the code 0.
  if (side_ > highSide) return 0;
  // The side is known in the cuboid's own directions. It is translated because a turned cuboid can
  // have its high side at the low end of a global axis.
  return sideToCode(toGlobalSide(getCollapseDirection(), side_ == highSide ? Side::high : Side::low));
}

std::ostream& PRJSourceCuboid::print(std::ostream& stream) const {
  return BoardComponentBody::print(stream) << "Side - " << static_cast<int32_t>(side_) << '\n';
}

void PRJSourceCuboid::appendEditedAlong(std::vector<PRJEntity*>& list) {
  if (isInController()) list.push_back(getParent());
}

void PRJSourceCuboid::exchangeRecords(RecordExchange& x) { x("side", side_); }

// Values

void PRJSourceCuboid::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::SourceCuboidDataSet*>(&all)) {
    // The side counts as geometry because it decides which cells hold the source of a plate.
    x(set->applySourceTo, side_, Change::geometry);
    x(set->control, attributeField(*this, set->control));
  }
  BoardComponentBody::exchange(x, all);
}

// Both are offered, whichever is attached: choosing one takes the other away.
bool PRJSourceCuboid::offersAttribute(uint32_t type, int face) const {
  if (type == AttributeType::source || type == AttributeType::occupancy) return face == 0;
  return BoardComponentBody::offersAttribute(type, face);
}

void PRJSourceCuboid::offerSettings(zyndata::LocationDataSet& set) const {
  BoardComponentBody::offerSettings(set);
  if (productFacts(set.getAttributeResolver()).withholdsOptionalEntries) {
    // The occupancy is withdrawn after the base has made its offers, so that they cannot bring it
    // back.
    set.getAttachmentDataSet().offer(false, {AttributeType::occupancy});
  }
}

void PRJSourceCuboid::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::LocationDataSet*>(&all);
  if (!set) return;
  auto* const own = dynamic_cast<zyndata::SourceCuboidDataSet*>(set);
  zyndata::AttachmentDataSet& attachments = set->getAttachmentDataSet();
  Interface::IProperty *const source = getAttribute(AttributeType::source), *const people =
                                                                                getAttribute(AttributeType::occupancy);
  // Where optional entries are withheld, the occupancy's visibility is left alone and the source
  // is hidden inside a controller. Elsewhere the attached one hides the other: with people the
  // source disappears, with a source alone the occupancy does, and with neither both can be
  // chosen.
  if (productFacts(attachments.getAttributeResolver()).withholdsOptionalEntries) {
    if (own) attachments.source.setVisible(!isInController());
  } else {
    attachments.source.setVisible(!people);
    attachments.occupancy.setVisible(people || !source);
  }
  BoardComponentBody::fillDataSet(all);
  if (!own) return;
  own->hasPeople = people != nullptr;
  own->control.setVisible(isInController());  // it tells a controller alone what to do
}

void PRJSourceCuboid::applyAttachment(uint32_t type, zyndata::AttachmentDataSet& next,
                                      zyndata::AttachmentDataSet& previous, zyndata::DataChangeRecord& record) {
  if (type == AttributeType::source) return exchangeHeatSources(next, previous, record);
  // Nothing is done for the occupancy, as the call for the source has dealt with both.
  if (type != AttributeType::occupancy) BoardComponentBody::applyAttachment(type, next, previous, record);
}

// Choosing a source takes the people away. The old data set gets both, and puts both back.
void PRJSourceCuboid::exchangeHeatSources(zyndata::AttachmentDataSet& next, zyndata::AttachmentDataSet& previous,
                                          zyndata::DataChangeRecord& record) {
  zyndata::AttributeResolver* const resolver = next.getAttributeResolver();
  previous.offer(true, {AttributeType::source, AttributeType::occupancy});
  // A data set that holds previous values may have to restore either of the two, so both must be
  // on offer there as well.
  if (next.holdsPrevious) next.offer(true, {AttributeType::source, AttributeType::occupancy});
  Interface::IProperty *const source = getAttribute(AttributeType::source), *const people =
                                                                                getAttribute(AttributeType::occupancy);
  Interface::IProperty *chosenSource = source, *chosenPeople = people;
  const bool choosesSource = next.source.getModifiedAttachment(chosenSource);
  // The order decides. Choosing a source first clears the people, and the occupancy setting is
  // read afterwards, so that a data set that brings both, as when putting back, can still name
  // them.
  if (choosesSource) chosenPeople = nullptr;
  next.occupancy.getModifiedAttachment(chosenPeople);
  // Up to here nothing is attached or recorded, so an edit that changes neither ends without a
  // trace.
  if (chosenSource == source && chosenPeople == people) return;

  // The old values are stored before the first notification, and both of them even if only one
  // changes.
  previous.source.setAttachment(source, false);
  previous.occupancy.setAttachment(people, false);
  const auto choose = [&](uint32_t type, const Interface::IProperty* present, Interface::IProperty* chosen) {
    if (chosen == present) return;
    notifyAttachmentChange(chosen, type, resolver, 0);
    // On a deactivated cuboid the attachment is noted without a change of power or geometry.
    state.deactivated == 1 ? record.markAttached(type) : record.markAttached(type, Change::power, Change::geometry);
  };
  // The people are dealt with first, so that they make way before the new source is announced.
  choose(AttributeType::occupancy, people, chosenPeople);
  choose(AttributeType::source, source, chosenSource);
}

void PRJSourceCuboid::fillControlAttachment(zyndata::AttachmentProperty& setting) {
  setting.initAttachment(getAttribute(AttributeType::control), false);
}

void PRJSourceCuboid::applyControlAttachment(zyndata::AttachmentProperty& next, zyndata::AttachmentProperty& previous,
                                             zyndata::DataChangeRecord& record) {
  // The record is marked only if the exchange reports a change, so an untouched setting leaves no
  // mark.
  if (exchangeAttachment(next, previous)) {
    record.markAttached(AttributeType::control, Change::power, Change::geometry);
  }
}
