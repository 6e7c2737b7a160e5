/*
 * Keeps track of the frequency that a controller starts with, and passes attribute and sheet work
 * on to the source inside it. start_ holds a position and, by control serial, the serial of a
 * chosen frequency, so a choice follows its frequency when the list changes. getStartIn turns this
 * back into an index. controlChanged has to run after the source, its control or the frequencies
 * may have changed, as it records a choice for a control that has none yet.
 */
#include "geometry/PRJController.h"

#include <algorithm>

#include "attributes/PRJControlP.h"
#include "data/AttributeResolver.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/ControllerDataSet.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJSourceCuboid.h"
#include "records/RecordExchange.h"

using zyndata::ControllerDataSet;

void PRJController::setFromRecord(const ControllerRecord& record) {
  setStartingFrequencyIndex(record.startingFrequencyIndex);
  switchingCriterion_ = record.switchingCriterion;
}

ControllerRecord PRJController::getRecord() const {
  return {.identity = getIdentity(),
          .startingFrequencyIndex = getStartingFrequencyIndex(),
          .switchingCriterion = switchingCriterion_};
}

PRJSourceCuboid* PRJController::getSourceCuboid() const {
  // The check of the type code is what makes the static_cast below valid; sources after the first
  // are ignored.
  const auto source =
      std::ranges::find_if(children_, [](const auto& child) { return child->getTypeCode() == TypeCode::sourceCuboid; });
  return source == children_.end() ? nullptr : static_cast<PRJSourceCuboid*>(source->get());
}

PRJControlP* PRJController::getControlAttribute() const { return getAttributeAs<PRJControlP>(AttributeType::control); }

uint32_t PRJController::getStartingFrequencyIndex() const { return getStartIn(getControlAttribute()); }

// A control without a recorded choice gets the plain position, and a choice whose frequency is
// gone gives 0. Otherwise the index is looked up anew: if the chosen frequency stood at 2 and
// another is inserted before it, the result is 3.
uint32_t PRJController::getStartIn(const PRJControlP* control) const {
  const auto chosen = control ? start_.chosen.find(control->getSerial()) : start_.chosen.end();
  if (chosen == start_.chosen.end()) return start_.position;
  const std::vector<PRJControlFrequencyP*> frequencies = control->getFrequencies();
  const auto found = std::ranges::find(frequencies, chosen->second, &PRJControlFrequencyP::getSerial);
  return found == frequencies.end() ? 0 : static_cast<uint32_t>(found - frequencies.begin());
}

void PRJController::setStartingFrequencyIndex(uint32_t index) {
  // This replaces the whole of start_, so choices for other controls are dropped too;
  // controlChanged then ties the position to a frequency of the present control. Without a control
  // the position alone remains.
  start_ = {.position = index};
  controlChanged();
}

// Fixes a choice for the present control, unless it has one. Say index 2 was chosen in one control
// and controlChanges stored that position: a next control with four frequencies gets its third,
// one with two gets its first, and going back to the earlier control finds its own choice again.
void PRJController::controlChanged() {
  const PRJControlP* const control = getControlAttribute();
  if (!control || start_.chosen.contains(control->getSerial())) return;
  // The place of a choice in another control may lie beyond the list. Then the first counts, also when more come.
  if (!start_.chosen.empty() && !control->getFrequencyAt(start_.position)) start_.position = 0;
  const PRJControlFrequencyP* const frequency = control->getFrequencyAt(start_.position);
  // A control whose list is empty gets no entry, so a later call can still tie it once it has
  // frequencies.
  if (frequency) start_.chosen.emplace(control->getSerial(), frequency->getSerial());
}

bool PRJController::takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) {
  const bool isTaken = SpecialAssembly::takeChild(child, place);
  controlChanged();
  return isTaken;
}

// The next source starts where the last one did.
void PRJController::childLeft(PRJTransfObj& child) {
  // Once no source is left, getControlAttribute finds nothing, so the control is read from the
  // leaving child. If that has none, getStartIn returns the position unchanged.
  if (!getSourceCuboid()) start_.position = getStartIn(child.getAttributeAs<PRJControlP>(AttributeType::control));
}

double PRJController::getFrequency(std::size_t index) const {
  const PRJControlP* const control = getControlAttribute();
  if (!control) return 0;
  const PRJControlFrequencyP* const chosen = control->getFrequencyAt(index);
  const PRJControlFrequencyP* const frequency = chosen ? chosen : control->getFrequencyAt(0);
  return frequency ? frequency->getFrequency() : 0;
}

std::optional<std::size_t> PRJController::findFrequencyIndex(double frequency) const {
  const PRJControlP* const control = getControlAttribute();
  const auto found = control ? control->findFrequency(frequency) : std::nullopt;
  return found ? std::optional(found->row) : std::nullopt;
}

std::optional<std::size_t> PRJController::getCurrentFrequencyIndex(const zyndata::AttributeResolver* resolver) const {
  const PRJSourceCuboid* const source = getSourceCuboid();
  if (!source || !resolver) return std::nullopt;
  const std::optional<double> frequency = resolver->getResults(source->getSerial(), source->getTypeCode()).frequency;
  // There is an index only if the results of the source give a frequency that its control lists.
  return frequency ? findFrequencyIndex(*frequency) : std::nullopt;
}

std::vector<std::string> PRJController::getFrequencyTexts() const {
  std::vector<std::string> texts;
  const PRJControlP* const control = getControlAttribute();
  if (!control) return texts;
  for (const PRJControlFrequencyP* frequency : control->getFrequencies()) {
    texts.push_back(frequency->getFrequencyLabel());
  }
  return texts;
}

std::vector<PRJMonitorPoint*> PRJController::getMonitorPoints() const {
  std::vector<PRJMonitorPoint*> points;
  for (const auto& child : children_) {
    if (auto* const point = dynamic_cast<PRJMonitorPoint*>(child.get())) points.push_back(point);
  }
  return points;
}

std::vector<ZYNSerial> PRJController::getMonitorPointSerials() const {
  std::vector<ZYNSerial> serials;
  for (const PRJMonitorPoint* point : getMonitorPoints()) serials.push_back(point->getSerial());
  return serials;
}

// Attributes

bool PRJController::canAttachAttribute(uint32_t type, int) const { return type == AttributeType::control; }

// The face is not passed on. Without a source, or for a type other than control, nothing is
// attached and the result is false.
bool PRJController::attachAttribute(Interface::IProperty& attribute, int) {
  PRJSourceCuboid* const source = getSourceCuboid();
  return source && canAttachAttribute(attribute.getTypeCode()) && source->attachAttribute(attribute);
}

bool PRJController::detachAttribute(uint32_t type, int) {
  PRJSourceCuboid* const source = getSourceCuboid();
  return source && canAttachAttribute(type) && source->detachAttribute(type);
}

Interface::IProperty* PRJController::getAttribute(uint32_t type, int) const {
  const PRJSourceCuboid* const source = getSourceCuboid();
  return source && type == AttributeType::control ? source->getAttribute(type) : nullptr;
}

void PRJController::appendEditedAlong(std::vector<PRJEntity*>& list) {
  if (getSourceCuboid()) list.push_back(getSourceCuboid());
}

// The record has the position alone.
void PRJController::exchangeRecords(RecordExchange& x) {
  x.ofSheet(
      "chosenFrequencies",
      [this] {
        std::vector<ChosenFrequencyRecord> rows;
        for (const auto& [control, frequency] : start_.chosen) rows.push_back({control, frequency});
        return rows;
      },
      [this](const std::vector<ChosenFrequencyRecord>& rows) {
        // The rows replace any choice that was made while the position was set from the record.
        start_.chosen.clear();
        for (const auto& [control, frequency] : rows) start_.chosen.emplace(control, frequency);
      });
}

bool PRJController::canContainType(uint32_t type) const {
  return type == TypeCode::sourceCuboid || type == TypeCode::monitorPoint;
}

// The sheet

void PRJController::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<ControllerDataSet*>(&all)) {
    using enum zyndata::Change;
    x(set->startingFrequency,
      zyndata::Access{[this] { return getStartingFrequencyIndex(); },
                      [this](uint32_t index) { setStartingFrequencyIndex(index); }},
      parameter);
    // This comes after the index, because setStartingFrequencyIndex replaces start_ as a whole and
    // would wipe the choices of other controls if it ran last.
    x(set->start, start_);
    // A stored criterion other than 1 reads as 0 here, while a written one is kept as it comes.
    x(set->frequencySwitchingCriteria,
      zyndata::Access{[this] { return uint32_t{isAllMonitorPoints()}; },
                      [this](uint32_t criterion) { switchingCriterion_ = criterion; }},
      parameter);
  }
  SpecialAssembly::exchange(x, all);
}

void PRJController::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<ControllerDataSet*>(&all);
  // Unlike in exchange, the part of the base class is skipped too for any other data set;
  // applyDataSet does the same.
  if (!set) return;
  controlChanged();  // it may have got frequencies since
  PRJSourceCuboid* const source = getSourceCuboid();
  if (source) source->fillControlAttachment(set->controlAttachment);
  std::vector<zyndata::NamedFrequency> frequencies;
  // The size of the list before each push is the index of the text at hand, which pairs each text
  // with its own frequency.
  for (std::string& text : getFrequencyTexts())
    frequencies.push_back({getFrequency(frequencies.size()), std::move(text)});
  set->startingFrequency.setFrequencies(frequencies);
  set->solveCurrentFrequency.setFrequencies(frequencies);
  // Without results, or when the solved frequency is not in the control, no current value is set
  // here.
  if (const auto current = getCurrentFrequencyIndex(set->getAttributeResolver())) {
    set->solveCurrentFrequency.initValue(static_cast<unsigned>(*current));
  }
  SpecialAssembly::fillDataSet(all);
  set->setSourceWithinController(source != nullptr);
}

void PRJController::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                 zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<ControllerDataSet*>(&next);
  auto* const old = dynamic_cast<ControllerDataSet*>(&previous);
  if (!now || !old) return;
  if (PRJSourceCuboid* const source = getSourceCuboid()) {
    source->applyControlAttachment(now->controlAttachment, old->controlAttachment, record);
  }
  SpecialAssembly::applyDataSet(next, previous, record);
}
