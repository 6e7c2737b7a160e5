/*
 * Keeps one list for each attribute rule and reaches it through the type code. A type without a
 * rule has no list, which look-ups and removal answer with an empty result. Libraries that have
 * exchanged attributes are joined through `successors_`, so that the one that ends first hands on
 * what is still in use.
 */
#include "project/AttributeLibrary.h"

AttributeLibrary::AttributeLibrary(const ObjectRegistry& model) {
  for (AttributeList& list : lists_) list.setModel(&model);
}

AttributeLibrary::~AttributeLibrary() {
  if (AttributeLibrary* const next = successors_.next()) {
    const auto removeAllUnused = [this] {
      std::size_t count = 0;
      for (AttributeList& list : lists_) count += list.removeUnused();
      return count;
    };
    // The removal of one attribute can end the last use of another, as a material refers to its
    // surface, so the pass repeats until it removes nothing.
    while (removeAllUnused() > 0) {
    }
    next->takeAll(*this);
  }
  clear();
}

AttributeList* AttributeLibrary::findList(uint32_t type) {
  const AttributeRule* const rule = findAttributeRule(type);
  // `lists_` has the order of `attributeRules`, so the rule's distance from the start of that
  // array is the index of its list.
  return rule ? &lists_[static_cast<std::size_t>(rule - attributeRules)] : nullptr;
}

const AttributeList& AttributeLibrary::list(uint32_t type) const {
  static const AttributeList none;
  const AttributeList* const found = const_cast<AttributeLibrary*>(this)->findList(type);
  return found ? *found : none;
}

EntityRecord AttributeLibrary::getIdentity(uint32_t type, std::size_t place) const {
  return identityOf(list(type).at(place));
}

PRJProperty* AttributeLibrary::find(const ZYNSerial& serial) const {
  for (const AttributeList& list : lists_) {
    if (PRJProperty* const found = list.find(serial)) return found;
  }
  return nullptr;
}

std::unique_ptr<PRJProperty> AttributeLibrary::remove(PRJProperty& attribute) {
  AttributeList* const list = findList(attribute.getTypeCode());
  return list ? list->remove(attribute) : nullptr;
}

PRJProperty& AttributeLibrary::putBack(std::unique_ptr<PRJProperty> removed) {
  // The attribute must be of a type that the library keeps, as one that `remove` returned is.
  return findList(removed->getTypeCode())->putBack(std::move(removed));
}

std::size_t AttributeLibrary::removeUnused(uint32_t type) {
  AttributeList* const list = findList(type);
  return list ? list->removeUnused() : 0;
}

void AttributeLibrary::takeAll(AttributeLibrary& other) {
  for (std::size_t i = 0; i < lists_.size(); ++i) {
    for (std::unique_ptr<PRJProperty>& attribute : other.lists_[i].takeAll()) add(std::move(attribute));
  }
  successors_.join(other.successors_);
}

// What other attributes refer to goes last: they count their uses of it to the end.
void AttributeLibrary::clear() {
  AttributeList *const surfaces = findList(AttributeType::surface), *const transients =
                                                                        findList(AttributeType::transient);
  for (AttributeList& list : lists_) {
    if (&list != surfaces && &list != transients) list.clear();
  }
  surfaces->clear();
  transients->clear();
}
