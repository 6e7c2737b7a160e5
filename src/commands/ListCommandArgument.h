// An argument with several texts, in order, for the commands of programs. Each is written as a child element of the
// argument's name.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "zynscript/Command.h"

namespace zyncmd {

class ListCommandArgument : public zynscript::CommandArgument {
 public:
  ListCommandArgument(std::string_view name, std::vector<std::string> values)
      : CommandArgument(name), values_(std::move(values)) {}

  void provideXMLForLog(zynscript::XMLNode& command) const override {
    for (const std::string& value : values_) command.addChild(zynscript::XMLNode(getNameString(), value));
  }

 private:
  std::vector<std::string> values_;
};

}  // namespace zyncmd
