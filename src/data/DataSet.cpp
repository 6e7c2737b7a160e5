#include "data/DataSet.h"

#include <algorithm>

namespace zyndata {

void DataSet::addProperty(Property& property) {
  if (entries_.capacity() == 0) entries_.reserve(64);
  isSorted_ = isSorted_ && (entries_.empty() || entries_.back().id < property.propertyId);
  entries_.push_back({property.propertyId, entered_++, &property});
}

void DataSet::registerProperty(unsigned id, Property& property) {
  property.propertyId = id;
  addProperty(property);
}

void DataSet::removeProperty(Property& property) {
  sorted();
  std::erase_if(entries_, [&](const Entry& entry) { return entry.id == property.propertyId; });
}

const std::vector<DataSet::Entry>& DataSet::sorted() const {
  if (!isSorted_) {
    std::sort(entries_.begin(), entries_.end(),
              [](const Entry& a, const Entry& b) { return a.id != b.id ? a.id < b.id : a.order < b.order; });
    const auto sameId = [](const Entry& a, const Entry& b) { return a.id == b.id; };
    const auto end = std::unique(entries_.begin(), entries_.end(), sameId);
    hasSharedIds_ = hasSharedIds_ || end != entries_.end();
    entries_.erase(end, entries_.end());
    isSorted_ = true;
  }
  return entries_;
}

bool DataSet::hasSharedIds() const {
  sorted();
  return hasSharedIds_;
}

Property* DataSet::getProperty(unsigned id) const {
  const auto& entries = sorted();
  const auto found = std::lower_bound(entries.begin(), entries.end(), id,
                                      [](const Entry& entry, unsigned id) { return entry.id < id; });
  return found != entries.end() && found->id == id ? found->property : nullptr;
}

void DataSet::getProperties(std::vector<Property*>& properties) const {
  properties.reserve(properties.size() + entries_.size());
  for (const Entry& entry : sorted()) properties.push_back(entry.property);
}

namespace {

bool isOnShow(const Property& setting) { return setting.valid && setting.visibility != Visibility::hidden; }

}  // namespace

bool DataSet::merge(const DataSet& other) {
  bool agree = false;
  auto theirs = other.sorted().begin();
  const auto end = other.entries_.end();
  for (const Entry& mine : sorted()) {
    while (theirs != end && theirs->id < mine.id) ++theirs;
    if (theirs == end) break;
    if (theirs->id != mine.id) continue;
    if (isOnShow(*mine.property) && isOnShow(*theirs->property)) mine.property->allowAlso(*theirs->property);
    agree = mine.property->merge(*theirs->property) || agree;
  }
  return agree;
}

namespace {

std::vector<Property*> propertiesOf(const DataSet& set) {
  std::vector<Property*> properties;
  set.getProperties(properties);
  return properties;
}

}  // namespace

void DataSet::resetAllStates() {
  for (Property* property : propertiesOf(*this)) property->resetState();
}

void DataSet::setForceChangedAll(bool on) {
  for (Property* property : propertiesOf(*this)) property->setForceChanged(on);
}

void DataSet::resetValidStates() {
  for (Property* property : propertiesOf(*this)) {
    if (property->valid) property->resetState();
  }
}

void DataSet::markAllModified() {
  for (Property* property : propertiesOf(*this)) {
    if (property->valid) property->markModified();
  }
}

bool DataSet::isModified() const { return std::ranges::any_of(propertiesOf(*this), &Property::isModified); }

void appendMembers(LogicalGroup& group, std::initializer_list<Property*> members) {
  for (Property* member : members) {
    if (member->valid) group.members.push_back(member);
  }
}

void layOutMembers(PropertySheet& sheet, LogicalGroup& group, std::initializer_list<Property*> members) {
  group.clearMembers();
  appendMembers(group, members);
  sheet.addGroup(group);
}

}  // namespace zyndata
