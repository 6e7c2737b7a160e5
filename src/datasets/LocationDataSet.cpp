/*
 * Combines the shared properties of the base class with the parts this object owns: attachments,
 * notes and optional groups. The groups exist only after createGroupAttachmentDataSet was called,
 * so the other methods check for them first. Filling a sheet rebuilds the location group from its
 * members before the parts add theirs, while merging folds another data set into this one and
 * returns true as soon as one part does.
 */
#include "datasets/LocationDataSet.h"

namespace zyndata {

LocationDataSet::LocationDataSet(AttributeResolver* resolver) : Cloned(resolver), attachments_(resolver) {
  show(false, visualizationState, specifiedTransparency);
  visualizationState.isOfView = true;  // which windows ask for in a menu
  transparency.sliderFlag = false;
  ignoreGeometry.setValid(false);
  lightweight.setValid(false);
}

LocationDataSet::~LocationDataSet() = default;

GroupAttachmentDataSet& LocationDataSet::createGroupAttachmentDataSet() {
  if (!groups_) groups_ = std::make_unique<GroupAttachmentDataSet>(getAttributeResolver());
  return *groups_;
}

// Acts only while deActivate is false. Once it is true the visibility stays as it was, whatever
// canBeDeactivated says.
void LocationDataSet::updateDeActivateVisibility() {
  if (!deActivate.value) deActivate.visibility = canBeDeactivated ? Visibility::shown : Visibility::readOnly;
}

void LocationDataSet::assignValues(const LocationDataSet& other) {
  // Without this, an object would load its own values while reading them.
  if (this == &other) return;
  name.initValue(other.name.value);
  deActivate.initValue(other.deActivate.value);
  localizeGrid.initValue(other.localizeGrid.value);
  hide.initValue(other.hide.value);
  collapse.initValue(other.collapse.value);
  lengthUnit.initValue(other.lengthUnit.value);
  size.assignValues(other.size);
  position.assignValues(other.position);
  copyGeometryFields(other);
}

void LocationDataSet::fillPropertySheet(PropertySheet& sheet) {
  // The group is a member that outlives the call, so a second fill would otherwise list the
  // properties twice.
  location_.clearMembers();
  location_.members.push_back(&name);
  append(location_, position, size, collapse, localizeGrid, deActivate, hide, visualizationState, transparency,
         ignoreGeometry, lightweight);
  sheet.insertGroupAtFront(location_);
  updateDeActivateVisibility();
  attachments_.fillPropertySheet(sheet);
  if (groups_) groups_->fillPropertySheet(sheet);
  notes_.fillPropertySheet(sheet);
}

bool LocationDataSet::merge(const DataSet& other) {
  bool agree = false;
  if (const auto* location = dynamic_cast<const LocationDataSet*>(&other)) {
    // One object that can be deactivated is enough to turn this on, and a later merge does not
    // turn it off again.
    if (!canBeDeactivated && location->canBeDeactivated) {  // it then concerns the others
      canBeDeactivated = true;
      updateDeActivateVisibility();
    }
    agree = attachments_.merge(location->attachments_);
    if (groups_ && location->groups_) {
      // The merge stands left of the || so that it runs even when agree is already true; the last
      // line of the method does likewise.
      agree = groups_->merge(*location->groups_) || agree;
    } else if (groups_) {
      // Groups that the other object lacks cannot be edited for both.
      groups_->hideGroups();
    }
  }
  return GeometryDataSet::merge(other) || agree;
}

Property* LocationDataSet::getProperty(unsigned id) const {
  Property* const own = GeometryDataSet::getProperty(id);
  return own ? own : attachments_.getProperty(id);
}

void LocationDataSet::getProperties(std::vector<Property*>& properties) const {
  GeometryDataSet::getProperties(properties);
  attachments_.getProperties(properties);
  notes_.getProperties(properties);
  if (groups_) groups_->getProperties(properties);  // last, since not every data set of a class has them
}

void LocationDataSet::getFindProperties(FindProperties& list, AttributeResolver* resolver) {
  // The single axes have ids that follow the one of their triplet: size is 136, so its x, y and z
  // are 137 to 139, and position at 140 leads to 141 to 143.
  static constexpr FindRow rows[] = {
      {"name", 128, find<StringProperty>},        {"deActivate", 129, find<Switch>},
      {"localizeGrid", 130, find<Switch>},        {"hide", 132, find<Switch>},
      {"lightweight", 146, find<Switch>},         {"ignoreGeometry", 145, find<Switch>},
      {"collapse", 144, find<CollapseEnum>},      {"findPositionX", 141, findIn<LengthUnit>},
      {"findPositionY", 142, findIn<LengthUnit>}, {"findPositionZ", 143, findIn<LengthUnit>},
      {"findSizeX", 137, findIn<LengthUnit>},     {"findSizeY", 138, findIn<LengthUnit>},
      {"findSizeZ", 139, findIn<LengthUnit>},
  };
  appendFindProperties(list, rows);
  AttachmentDataSet::appendFindProperties(list, resolver);
}

}  // namespace zyndata
