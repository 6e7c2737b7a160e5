// A setting: one entry of a data set, known by its key and its id there. A model object loads it, a user or a command
// changes it, and the object takes what was changed. Settings are members of the data set that declares them; those
// made without an owner stand alone (table cells, search lists).
#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "data/Reason.h"

namespace zyndata {

class AttributeResolver;
class DataSet;

enum class ValueState : unsigned char {
  none,
  loaded,            // holds the model's value
  mixed,             // the selected objects differ: hands out no value
  changedFromMixed,  // a value for all of them
  changed
};
enum class Visibility : unsigned char { shown, readOnly, hidden };

// The kind of a setting, which tells the host how to show it.
enum class ValueType : unsigned char {
  group,
  text,
  yesNo,
  integer,
  number,
  stepped,
  colour,
  enumeration,
  unit,
  attachment,
  attachmentGroup,
  table,
  nodeName,
  action,
  splitter,
  clickToEdit,
  junctionName = 17,  // of table columns alone
  enumGroup,
  solutionSet = 20,
  date,
  time,
  note,
  componentGroup = 25,
  list
};

// Keys that the host translates. The qualifier tells settings of one name apart, such as the directions "x", "y" and
// "z". Names, qualifiers and reasons are literals or stand in constant tables: settings do not own them.
struct PropertyKey {
  std::string_view name, qualifier;
};

// The names of a setting's texts in the host's property sheets.
namespace sheetKeys {
inline constexpr std::string_view propertyName = "propertyName", toolTipString = "toolTipString", tabName = "tabName",
                                  enumValue = "enumValue";
}

class Property {
 public:
  Property(unsigned id, std::string_view name, ValueType type) : key{name, {}}, valueType(type), propertyId(id) {}
  virtual ~Property() = default;

  // A setting of the same class, owned by the caller; null for the kinds that are not copied.
  virtual std::unique_ptr<Property> clone() const { return nullptr; }
  // Takes value and state from a setting of the same kind, nothing else; false for kinds whose value cannot be copied.
  virtual bool copyValue(const Property&) { return false; }

  virtual void setValid(bool on) { valid = on; }
  virtual void setVisible(bool shown) {
    visibility = !shown ? Visibility::hidden : isShownOnly ? Visibility::readOnly : Visibility::shown;
  }
  // Nothing takes a new value: where the setting is seen, it is read-only, whatever is shown or hidden later.
  virtual void showOnly() {
    isShownOnly = true;
    if (visibility == Visibility::shown) visibility = Visibility::readOnly;
  }
  virtual void setForceChanged(bool on) { forceChanged = on; }
  virtual void resetState() { state = ValueState::none; }
  virtual void markModified() {
    state = state == ValueState::mixed ? ValueState::changedFromMixed : ValueState::changed;
  }
  virtual bool hasValue() const { return state != ValueState::none && state != ValueState::mixed; }
  // Whether the model is to take the value.
  bool isModified() const { return valid && (state == ValueState::changedFromMixed || state == ValueState::changed); }

  // Folds in the same setting of a further selected object; true when both hold the same value.
  virtual bool merge(const Property& other);
  // What shows several objects refuses only what none of them would take, since each takes an edit by its own rules.
  virtual void allowAlso(const Property& /*other*/) {}
  // The part of merging that groups and editors share: what does not apply to, or is hidden for one object is so for
  // all.
  bool mergePresence(const Property& other);
  virtual bool valueEquals(const Property&) const { return false; }
  virtual bool isLessThan(const Property&) const { return false; }

  // The value as a user reads and enters it. `occurrence` tells equal names apart: it counts those before the chosen
  // one.
  virtual void getValueString(std::string& /*text*/, unsigned* /*occurrence*/ = nullptr) const {}
  virtual bool setValueFromString(std::string_view /*text*/, unsigned /*occurrence*/ = 0) { return false; }
  // The value as the model holds it: in the base unit, without limits, and without a change of state.
  virtual void getStoredValueString(std::string& /*text*/, unsigned* /*occurrence*/ = nullptr) const {}
  virtual bool setStoredValueFromString(std::string_view /*text*/, unsigned /*occurrence*/ = 0) { return false; }

  // Appends the settings that this one depends on, such as its unit. A group puts its members in place of the list.
  virtual void collectRelatedProperties(std::vector<Property*>&) const {}
  // Writes a line for debugging to the standard output and error streams.
  virtual void dump() const;

  void getExtraValue(unsigned& code, double& number) const { code = extraCode, number = extraValue; }
  void setExtraValue(unsigned code, double number) { extraCode = code, extraValue = number; }

  PropertyKey key;
  Reason readOnlyReason;
  ValueState state{};
  Visibility visibility{};
  bool valid = true;  // applies to the object; else it hands out nothing and is left off the sheet
  bool forceChanged = false, auxiliaryFlag = false, isShownOnly = false;
  bool isOfView = false;   // tells what is on show, or how: what it hides counts all the same
  bool isOfWhole = false;  // a size or the flow of the whole object, and of no detail
  ValueType valueType;
  unsigned propertyId, extraCode = 0;
  double extraValue = 0;
};

// Another setting as the kind of this one; null where it is none. The same setting of two data sets is nearly always of
// one class, which is far quicker to see than any other relation.
template <class T>
const T* sameKind(const T& own, const Property& other) {
  return typeid(own) == typeid(other) ? static_cast<const T*>(&other) : dynamic_cast<const T*>(&other);
}

// Gives `Self` its clone(): of a setting a copy, of a data set a fresh one with the same resolver and without values.
template <class Self, class Base>
class Cloned : public Base {
 public:
  using Base::Base;

  decltype(std::declval<const Base&>().clone()) clone() const override {
    if constexpr (std::derived_from<Self, Property>) {
      return std::make_unique<Self>(static_cast<const Self&>(*this));
    } else if constexpr (requires(AttributeResolver * resolver) { Self{resolver}; }) {
      return std::make_unique<Self>(this->getAttributeResolver());
    } else {
      return std::make_unique<Self>();
    }
  }
};

}  // namespace zyndata
