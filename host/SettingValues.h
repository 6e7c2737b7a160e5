// The settings of a data set as elements, with the values of the model: in base units, to the last bit, and whether or
// not a user sees them. What a setting refers to is named by its serial.
//
//   <new_value property_name="density" new_value="8930"/>
//   <table property_name="resistanceTable"><row><cell new_value="1.5"/></row></table>
//   <curve property_name="fanCurve"><point x="0" y="12"/></curve>
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "data/Property.h"
#include "zynscript/XMLNode.h"
#include "zynssv/ZYNSerial.h"

namespace Interface {
class IProperty;
}

struct SettingValue {
  using Text = std::optional<std::string>;  // none: it holds no value
  enum class Kind { single, curve, table };

  zyndata::PropertyKey key;
  Kind kind = Kind::single;
  Text text{};  // of a single value
  std::vector<std::pair<double, double>> points{};
  std::vector<std::vector<Text>> rows{};

  bool hasSameKey(const SettingValue& other) const {
    return key.name == other.key.name && key.qualifier == other.key.qualifier;
  }
  bool holdsTheSame(const SettingValue& other) const {
    return text == other.text && points == other.points && rows == other.rows;
  }
};
using SettingValues = std::vector<SettingValue>;

// `use` is told of every attribute that a value names.
SettingValues valuesOf(const std::vector<zyndata::Property*>& settings,
                       const std::function<void(Interface::IProperty&)>& use);

// Those that hold something else than the usual ones. Settings of one key are told apart by their order.
void writeValues(zynscript::XMLNode& element, const SettingValues& values, const SettingValues& usual);

// What stands for the serials of the file.
struct FileEntities {
  std::function<Interface::IProperty*(const ZYNSerial&)> findAttribute;  // null: there is none
  std::function<ZYNSerial(const ZYNSerial&)> findObject;
};
// Marks what it sets as changed. False: a setting does not apply, or a choice is none of those that are offered; once
// the others are applied, it may be. With `isLast` such a choice throws XMLError, as does all else that cannot be read.
bool readValues(const zynscript::XMLNode& element, const std::vector<zyndata::Property*>& settings,
                const FileEntities& entities, bool isLast);
