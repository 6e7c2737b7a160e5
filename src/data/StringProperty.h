// A text that an editor checks against a pattern, such as an object's name. The setting itself takes any text.
#pragma once

#include <string>
#include <string_view>

#include "data/Value.h"

namespace zyndata {

class StringProperty : public Value<std::string> {
 public:
  StringProperty(unsigned id, std::string_view name, ValueType type = ValueType::text)
      : Value<std::string>(id, name, type) {}
  StringProperty(DataSet& owner, unsigned id, std::string_view name, ValueType type = ValueType::text)
      : Value<std::string>(owner, id, name, type) {}

  // A text of the same name, id and pattern, without a value.
  std::unique_ptr<Property> clone() const override {
    auto copy = std::make_unique<StringProperty>(propertyId, key.name);
    copy->setPattern(pattern_);
    return copy;
  }

  std::string_view getPattern() const { return pattern_; }
  void setPattern(std::string_view pattern) { pattern_ = pattern; }

 private:
  std::string_view pattern_ = R"([\w \W]{1,32})";  // a regular expression, and a literal
};

}  // namespace zyndata
