// The form of every enumeration: a list of rows, each a value's name and the model's own code for it.
//
//   struct GravityTypeEnum : CodedEnum<GravityTypeEnum> {
//     using CodedEnum::CodedEnum;
//     static constexpr EnumRow rows[] = {{"gravityOff", 0}, {"gravityNormal", 1}, {"gravityAngled", 2}};
//   };
//
// The model loads and reads it by code, users by name or position. A class may also state a `defaultKey`, lists in
// which entries are withheld, and the other constants at the end of CodedEnum.
#pragma once

#include <algorithm>
#include <concepts>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/EnumValue.h"

namespace zyndata {

struct EnumRow {
  std::string_view name;
  int code;
};
struct Withheld {  // an entry that may not be chosen, and why
  unsigned index;
  Reason reason;
};

inline constexpr std::optional<int> noCode;  // leaves the caller's code as it was

ValueList makeValueList(std::span<const EnumRow>, std::initializer_list<Withheld> = {});
unsigned indexOfCode(std::span<const EnumRow>, int code, unsigned other);

template <class Self>
class CodedEnum : public Cloned<Self, EnumValue> {
 public:
  explicit CodedEnum(unsigned id, std::string_view name = Self::defaultKey) : Cloned<Self, EnumValue>(id, name) {}
  CodedEnum(DataSet& owner, unsigned id, std::string_view name = Self::defaultKey)
      : Cloned<Self, EnumValue>(owner, id, name) {}

  const ValueList& getValueList() const override {
    static const std::vector<ValueList> lists = Self::lists();
    const unsigned list = self().listInForce();
    return lists[list < lists.size() ? list : 0];
  }
  bool hasValueLabels() const override { return Self::labelled; }
  // A name that is not on offer never stands for a value that another list has.
  bool parseValue(unsigned& index, std::string_view text) const override {
    if (EnumValue::parseValue(index, text)) return true;
    index = std::max(index, static_cast<unsigned>(std::size(Self::rows)));
    return false;
  }

  bool initFromModelValue(int code) { return this->initValue(self().indexFromModelValue(code)); }
  template <std::integral Code>
  bool getModifiedModelValue(Code& code) const {
    unsigned index;
    if (!this->getModifiedValue(index)) return false;
    if (index < std::size(Self::rows) || Self::otherCode) code = static_cast<Code>(self().modelValueFromIndex(index));
    return true;
  }
  void setStoredFromModelValue(int code) { this->setStoredValue(self().indexFromModelValue(code)); }
  int getStoredModelValue() const { return self().modelValueFromIndex(this->value); }
  unsigned getStoredIndex() const { return this->value; }

  // A class whose codes depend on the list in force hides these two with its own.
  static unsigned indexFromModelValue(int code) { return indexOfCode(Self::rows, code, Self::otherIndex); }
  static int modelValueFromIndex(unsigned index) {
    return index < std::size(Self::rows) ? Self::rows[index].code : Self::otherCode.value_or(static_cast<int>(index));
  }

  // What a class may state beside its rows.
  static constexpr unsigned otherIndex = 0;           // for a code without a row
  static constexpr std::optional<int> otherCode = 0;  // for an index without a row; may be `noCode`
  static constexpr bool labelled = false;             // its values are shown with labels made of key and name
  static std::vector<ValueList> lists() { return {without({})}; }  // constant, shared by all settings of the class
  unsigned listInForce() const { return this->selector; }          // the first when there is no such list
  static ValueList without(std::initializer_list<Withheld> withheld) { return makeValueList(Self::rows, withheld); }
  static ValueList first(std::size_t count) { return makeValueList(std::span(Self::rows).first(count)); }

 private:
  const Self& self() const { return static_cast<const Self&>(*this); }
};

// An enumeration that can withhold entries, or give reasons, for one setting alone.
template <class Self>
class ShapedEnum : public CodedEnum<Self> {
 public:
  using CodedEnum<Self>::CodedEnum;

  // This setting's own list, to be changed in place; at the first call a copy of the list in force.
  ValueList& ownList() {
    if (ownList_.empty()) ownList_ = CodedEnum<Self>::getValueList();
    return ownList_;
  }
  const ValueList& getValueList() const override {
    return ownList_.empty() ? CodedEnum<Self>::getValueList() : ownList_;
  }
  void copyValueList(const EnumValue& other) override {
    CodedEnum<Self>::copyValueList(other);
    if (auto* same = dynamic_cast<const Self*>(&other)) ownList_ = same->ownList_;
  }

 private:
  ValueList ownList_;
};

}  // namespace zyndata
