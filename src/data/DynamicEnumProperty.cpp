#include "data/DynamicEnumProperty.h"

#include <algorithm>

namespace zyndata {

void DynamicEnumProperty::rebuildValueList() {
  codes_.clear();
  entries_.clear();
  for (const auto& [code, name] : listChoices()) {
    codes_.push_back(code);
    entries_.push_back({std::string(name)});
  }
  choose(chosenCode_);
}

void DynamicEnumProperty::choose(std::optional<unsigned> code) {
  chosenCode_ = code;
  value = code ? static_cast<unsigned>(indexOfCode(*code)) : 0;
}

bool DynamicEnumProperty::initValue(unsigned code) {
  if (!EnumValue::initValue(0)) return false;
  choose(code);
  return true;
}

void DynamicEnumProperty::setStoredValue(unsigned code) {
  choose(code);
  markModified();
}

bool DynamicEnumProperty::getModifiedValue(unsigned& code) const {
  if (!isModified()) return false;
  code = chosenCode_.value_or(getCurrentCode());
  return true;
}

bool DynamicEnumProperty::getDynamicValue(unsigned code, unsigned& offered) {
  rebuildValueList();
  offered = indexOfCode(code) < codes_.size() ? code : codeAt(0);
  return !codes_.empty();
}

bool DynamicEnumProperty::initOffered(unsigned code) {
  unsigned offered;
  if (!getDynamicValue(code, offered)) return initValue(code);
  if (!initValue(offered)) return false;
  if (offered != code) markModified();
  return true;
}

// The position is read after the list, which may have changed.
bool DynamicEnumProperty::getValue(unsigned& position) const {
  getValueList();
  return EnumValue::getValue(position);
}

void DynamicEnumProperty::getValueString(std::string& text, unsigned* occurrence) const {
  getValueList();
  EnumValue::getValueString(text, occurrence);
}

void DynamicEnumProperty::getStoredValueString(std::string& text, unsigned* occurrence) const {
  getValueList();
  EnumValue::getStoredValueString(text, occurrence);
}

bool DynamicEnumProperty::setValue(unsigned position) {
  if (position >= codes_.size()) return false;
  choose(codes_[position]);
  markModified();
  return true;
}

std::size_t DynamicEnumProperty::indexOfCode(unsigned code) const {
  return static_cast<std::size_t>(std::ranges::find(codes_, code) - codes_.begin());
}

const ValueList& DynamicEnumProperty::getValueList() const {
  if (rebuildOnRead) const_cast<DynamicEnumProperty*>(this)->rebuildValueList();
  return entries_;
}

bool DynamicEnumProperty::setStoredValueFromString(std::string_view text, unsigned) {
  unsigned position;
  if (!parseValue(position, text)) return false;
  choose(codes_[position]);
  return true;
}

bool DynamicEnumProperty::valueEquals(const Property& other) const {
  const auto* const same = sameKind(*this, other);
  return same && chosenCode_ == same->chosenCode_;
}

bool DynamicEnumProperty::copyValue(const Property& from) {
  const auto* const other = sameKind(*this, from);
  if (!other || !EnumValue::copyValue(from)) return false;
  choose(other->chosenCode_);
  return true;
}

}  // namespace zyndata
