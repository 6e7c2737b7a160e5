#include "data/DataSet.h"

#include <algorithm>
#include <typeinfo>

#include "data/EnumValue.h"
#include "data/NumericValue.h"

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

namespace {

// A setting that can outlive its data set, and with it the unit of its number. Most are plain numbers, of which the
// value alone is kept.
std::unique_ptr<Property> keptCopy(const Property& setting) {
  if (typeid(setting) == typeid(Number)) return std::make_unique<Value<double>>(static_cast<const Number&>(setting));
  std::unique_ptr<Property> copy = setting.clone();
  if (auto* const number = dynamic_cast<Number*>(copy.get())) number->limits.unit = nullptr;
  if (auto* const count = dynamic_cast<Count*>(copy.get())) count->limits.unit = nullptr;
  return copy;
}

}  // namespace

std::unique_ptr<DataSet> ChangedSettings::of(std::unique_ptr<DataSet> old) {
  if (!old || !old->isReducible()) return old;
  auto reduced = std::make_unique<ChangedSettings>(old->getAttributeResolver());
  reduced->holdsPrevious = old->holdsPrevious;
  const std::vector<Property*> properties = propertiesOf(*old);
  for (std::size_t position = 0; position < properties.size(); ++position) {
    const Property& setting = *properties[position];
    if (!setting.isModified()) continue;
    std::unique_ptr<Property> copy = keptCopy(setting);
    if (!copy || !copy->copyValue(setting)) return old;
    reduced->changes_.push_back({position, std::move(copy)});
  }
  return reduced;
}

void ChangedSettings::putInto(DataSet& fresh) const {
  const std::vector<Property*> properties = propertiesOf(fresh);
  for (const auto& [position, setting] : changes_) {
    Property* there = position < properties.size() ? properties[position] : nullptr;
    // What a data set of a base class held stands at another place in one of the object's own class.
    if (!there || there->propertyId != setting->propertyId) there = fresh.getProperty(setting->propertyId);
    if (!there) continue;
    there->setValid(true);  // as it was, though the object may not offer it to users
    there->copyValue(*setting);
  }
  fresh.holdsPrevious = holdsPrevious;
}

Property* ChangedSettings::getProperty(unsigned id) const {
  const auto found = std::find_if(changes_.begin(), changes_.end(),
                                  [id](const Kept& change) { return change.setting->propertyId == id; });
  return found == changes_.end() ? nullptr : found->setting.get();
}

void ChangedSettings::getProperties(std::vector<Property*>& properties) const {
  for (const Kept& change : changes_) properties.push_back(change.setting.get());
}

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
