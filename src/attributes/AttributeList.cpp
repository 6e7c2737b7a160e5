/*
 * Owns the attributes, placed by their numbers, and keeps two indexes to them, by serial and by
 * name. Entering and forgetting change both indexes together with the attribute's link to its
 * list, and a model, if set, is told of arrivals and departures.
 */
#include "attributes/AttributeList.h"

#include <algorithm>

#include "model/ObjectRegistry.h"

void AttributeList::setModel(const ObjectRegistry* model) {
  model_ = model;
  for (PRJProperty* const attribute : all()) {
    // Not `leave`, which would tell the new model of a departure.
    forget(*attribute);
    enter(*attribute);
  }
}

PRJProperty* AttributeList::find(const ZYNSerial& serial) const {
  if (items_.empty()) return nullptr;
  const auto [begin, end] = bySerial_.equal_range(serial);
  // Several attributes may share a serial; the lowest number, the one added first, wins.
  const auto first = std::min_element(
      begin, end, [](const auto& a, const auto& b) { return a.second->library_.number < b.second->library_.number; });
  return first == end ? nullptr : first->second;
}

std::vector<PRJProperty*> AttributeList::findAllByName(std::string_view name) const {
  std::vector<PRJProperty*> found;
  findByName(name, [&found](PRJProperty& attribute) {
    found.push_back(&attribute);
    return false;  // so that it goes on
  });
  return found;
}

PRJProperty& AttributeList::add(std::unique_ptr<PRJProperty> attribute) {
  attribute->library_.number = nextNumber_++;
  // `putBack` keeps the number it finds, so a removed attribute returns to its old place: 3 goes
  // between 2 and 4.
  return putBack(std::move(attribute));
}

PRJProperty& AttributeList::putBack(std::unique_ptr<PRJProperty> attribute) {
  const auto numberOf = [](const PRJProperty& one) { return one.library_.number; };
  enter(*attribute);
  const std::size_t place = items_.findPlace(numberOf(*attribute), numberOf);
  return items_.insert(place, std::move(attribute));
}

std::unique_ptr<PRJProperty> AttributeList::remove(PRJProperty& attribute) {
  if (attribute.library_.list != this) return nullptr;
  leave(attribute);
  return items_.take(items_.indexOf(attribute));
}

// One after another: what the deletion of an attribute sets free further on goes as well.
std::size_t AttributeList::removeUnused() {
  const std::size_t before = size();
  for (std::size_t i = 0; i < size();) {
    PRJProperty& attribute = *items_[i];
    if (attribute.getUseCount() > 0) {
      ++i;
    } else {
      // The index stays, as the next attribute moves up. If A alone uses B behind it, deleting A
      // leaves B unused at this index, and it goes next.
      remove(attribute);
    }
  }
  return before - size();
}

void AttributeList::clear() {
  // The indexes hold plain pointers, so they are emptied before the attributes are destroyed.
  // Unlike `takeAll`, this does not tell the model.
  bySerial_.clear();
  byName_.clear();
  items_.clear();
}

std::vector<std::unique_ptr<PRJProperty>> AttributeList::takeAll() {
  for (PRJProperty* const attribute : all()) leave(*attribute);
  return items_.takeAll();
}

void AttributeList::enter(PRJProperty& attribute) {
  // Comes before the indexing, so that the attribute is filed under the serial it has after this
  // call.
  if (model_) model_->takeSerial(attribute, attribute.library_.serial);
  attribute.library_.list = this;
  bySerial_.emplace(attribute.getSerial(), &attribute);
  byName_[attribute.getName()].emplace(attribute.library_.number, &attribute);
}

void AttributeList::forget(PRJProperty& attribute) {
  const auto [begin, end] = bySerial_.equal_range(attribute.getSerial());
  // Matched by address, since others may have the same serial. Serial and name must still be those
  // it was entered under, or its entries are not found.
  bySerial_.erase(std::ranges::find(begin, end, &attribute, [](const auto& item) { return item.second; }));
  const auto named = byName_.find(attribute.getName());
  named->second.erase(attribute.library_.number);
  if (named->second.empty()) byName_.erase(named);
  attribute.library_.list = nullptr;
}

void AttributeList::leave(PRJProperty& attribute) {
  if (model_) model_->attributeLeaves(attribute);
  forget(attribute);
}
