/*
 * Sets up the controller's settings, decides whether they can be edited, and offers matching
 * properties for a search. setAttachment accepts a control and ignores other attributes.
 * setSourceWithinController switches the four settings between editable and read-only, and belongs
 * at the end of a fill.
 */
#include "datasets/ControllerDataSet.h"

#include "datasets/FrequencyChoiceProperty.h"

namespace zyndata {

ControllerDataSet::ControllerDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  solveCurrentFrequency.setForceChanged(true);
}

ControllerDataSet::~ControllerDataSet() = default;

void ControllerDataSet::setAttachment(const Interface::IProperty* attribute) {
  const AttributeResolver* const resolver = getAttributeResolver();
  const unsigned id = attribute && resolver ? resolver->getAttributeId(*attribute) : 0;
  // Looking the id up among the controls has to lead back to the same object. This turns away an
  // attribute of another type, even if a control has the same id.
  if (id != 0 && resolver->getAttribute(AttributeType::control, id) == attribute) {
    controlAttachment.setAttachment(attribute, false);
  }
}

void ControllerDataSet::setSourceWithinController(bool within) {
  for (Property* const setting : std::initializer_list<Property*>{
           &controlAttachment, &startingFrequency, &solveCurrentFrequency, &frequencySwitchingCriteria}) {
    // Without a source the settings stay in sight but cannot be edited; the attachment is also
    // disabled and given a reason to show.
    setting->visibility = within ? Visibility::shown : Visibility::readOnly;
  }
  controlAttachment.readOnlyReason =
      within ? Reason() : Reason("requiresSourceWithinController", "a source has to stand within the controller");
  controlAttachment.enabled = within;
}

void ControllerDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, controlAttachment, startingFrequency, frequencySwitchingCriteria,
         solveCurrentFrequency);
  LocationDataSet::fillPropertySheet(sheet);
}

void ControllerDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver, bool amongAll) {
  // Ids and keys repeat those of the member properties, 147 to 150, and have to change together
  // with them.
  list.push_back(std::make_unique<AttachmentProperty>(147, "controlAttachment", AttributeType::control, resolver));
  for (const auto& [id, key] : {std::pair{148u, "startingFrequency"}, {149u, "solveCurrentFrequency"}}) {
    // Positions mean something just within one control's list, so a search over all controls
    // chooses by frequency instead.
    if (amongAll) {
      list.push_back(std::make_unique<FrequencyChoiceProperty>(id, key, resolver));
    } else {
      list.push_back(std::make_unique<ControlFrequencyEnum>(id, key));
    }
  }
  list.push_back(find<FrequencySwitchingCriteriaEnum>(150, FrequencySwitchingCriteriaEnum::defaultKey));
}

}  // namespace zyndata
