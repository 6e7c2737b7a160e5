#include "attributes/AttributeList.h"

#include <algorithm>

#include "attributes/PRJProperty.h"
#include "model/ObjectRegistry.h"

AttributeList::AttributeList() = default;
AttributeList::~AttributeList() = default;

bool AttributeList::isListed(const PRJProperty& attribute) { return attribute.library_.list != nullptr; }

void AttributeList::setModel(const ObjectRegistry* model) {
  model_ = model;
  for (Item& item : items_) {
    forget(item);
    if (model) model->takeSerial(*item.attribute, item.attribute->library_.serial);
    enter(item);
  }
}

PRJProperty* AttributeList::at(std::size_t place) const {
  return place < items_.size() ? items_[place].attribute.get() : nullptr;
}

PRJProperty* AttributeList::find(const ZYNSerial& serial) const {
  const auto found = bySerial_.lower_bound({serial, 0});
  return found != bySerial_.end() && found->first.first == serial ? found->second : nullptr;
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
  return putBack(std::move(attribute));
}

PRJProperty& AttributeList::putBack(std::unique_ptr<PRJProperty> attribute) {
  PRJProperty& returned = *attribute;
  std::vector<std::unique_ptr<PRJProperty>> one;
  one.push_back(std::move(attribute));
  putBackAll(std::move(one));
  return returned;
}

void AttributeList::putBackAll(std::vector<std::unique_ptr<PRJProperty>> attributes) {
  const auto numberOf = [](const auto& attribute) { return attribute->library_.number; };
  std::ranges::sort(attributes, {}, numberOf);
  if (attributes.empty()) return;
  const auto first = placeOf(numberOf(attributes.front())) - items_.begin();
  const auto present = static_cast<std::ptrdiff_t>(items_.size());
  for (std::unique_ptr<PRJProperty>& attribute : attributes) {
    if (model_) model_->takeSerial(*attribute, attribute->library_.serial);
    attribute->library_.list = this;
    enter(items_.emplace_back(numberOf(attribute), std::move(attribute), bySerial_.end(), byName_.end()));
  }
  std::ranges::inplace_merge(items_.begin() + first, items_.begin() + present, items_.end(), {}, &Item::number);
}

std::unique_ptr<PRJProperty> AttributeList::remove(PRJProperty& attribute) {
  return attribute.library_.list == this ? std::move(removeAll({&attribute}).front()) : nullptr;
}

std::vector<std::unique_ptr<PRJProperty>> AttributeList::removeAll(const std::vector<PRJProperty*>& attributes) {
  for (const PRJProperty* const attribute : attributes) leave(*placeOf(*attribute));
  std::vector<std::unique_ptr<PRJProperty>> removed;
  auto first = items_.end();
  for (const PRJProperty* const attribute : attributes) {
    const auto place = placeOf(*attribute);
    first = std::min(first, place);
    removed.push_back(std::move(place->attribute));
  }
  for (const auto& attribute : removed) attribute->library_.list = nullptr;
  items_.erase(std::remove_if(first, items_.end(), [](const Item& item) { return !item.attribute; }), items_.end());
  return removed;
}

// One after another: what the deletion of an attribute sets free further on goes as well.
std::size_t AttributeList::removeUnused() {
  for (Item& item : items_) {
    if (item.attribute->getUseCount() > 0) continue;
    leave(item);
    item.attribute.reset();
  }
  return std::erase_if(items_, [](const Item& item) { return !item.attribute; });
}

void AttributeList::clear() {
  bySerial_.clear();
  byName_.clear();
  items_.clear();
}

std::vector<std::unique_ptr<PRJProperty>> AttributeList::takeAll() {
  for (const Item& item : items_) leave(item);
  std::vector<std::unique_ptr<PRJProperty>> all;
  for (Item& item : std::exchange(items_, {})) {
    item.attribute->library_.list = nullptr;
    all.push_back(std::move(item.attribute));
  }
  return all;
}

std::vector<AttributeList::Item>::iterator AttributeList::placeOf(const PRJProperty& attribute) {
  if (attribute.library_.list != this) return items_.end();
  return placeOf(attribute.library_.number);
}

// Or where it would stand.
std::vector<AttributeList::Item>::iterator AttributeList::placeOf(uint64_t number) {
  if (items_.empty() || items_.back().number < number) return items_.end();
  return std::ranges::lower_bound(items_, number, {}, &Item::number);
}

void AttributeList::enter(Item& item) {
  PRJProperty* const attribute = item.attribute.get();
  item.serial = bySerial_.emplace(std::pair(attribute->getSerial(), item.number), attribute).first;
  item.name = byName_.emplace(std::pair(std::string(attribute->getName()), item.number), attribute).first;
}

void AttributeList::forget(const Item& item) {
  bySerial_.erase(item.serial);
  byName_.erase(item.name);
}

void AttributeList::leave(const Item& item) {
  if (model_) model_->attributeLeaves(*item.attribute);
  forget(item);
}

void AttributeList::identityChanged(PRJProperty& attribute) {
  Item& item = *placeOf(attribute);
  forget(item);
  enter(item);
}
