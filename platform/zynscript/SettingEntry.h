// How a text that a script gives gets into a setting, and why it does not, in words that its author understands. What
// rules an entry or a number out says so itself (`zyndata::Reason`).
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace zyndata {
class Property;
class UnitEnum;
}  // namespace zyndata

namespace zynscript {

const zyndata::UnitEnum* unitOf(const zyndata::Property& setting);     // null for all but numbers with one
std::vector<std::string> choicesOf(const zyndata::Property& setting);  // what it can be, where that is one of a list

// Whether anybody can change the setting, which a note calls `name`. If not, the note says why.
bool canChange(const zyndata::Property& setting, const std::string& name);
// As a user would. `count` tells equal names of a choice apart; a number is in the setting's own unit where none is
// given. False: it is refused, and the setting may have changed.
bool enter(zyndata::Property& setting, const std::string& text, unsigned count, std::string_view unit);
void noteRefusal(const zyndata::Property& setting, const std::string& name, const std::string& text,
                 const std::string& unit);

}  // namespace zynscript
