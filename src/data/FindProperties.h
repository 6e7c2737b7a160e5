// The settings by which programs let users search objects and attributes: constant rows of key, id and kind, from which
// the stand-alone properties of a search list are made. The list owns them.
#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "data/NumericValue.h"
#include "data/StringProperty.h"
#include "data/Units.h"

namespace zyndata {

using FindProperties = std::vector<std::unique_ptr<Property>>;

struct FindRow {
  std::string_view key;
  unsigned id;
  std::unique_ptr<Property> (*make)(unsigned id, std::string_view key);
};

// The kinds: find<StringProperty>, find<Switch>, find<Number>, find<CollapseEnum>, findIn<LengthUnit>.
template <class Setting>
std::unique_ptr<Property> find(unsigned id, std::string_view key) {
  return std::make_unique<Setting>(id, key);
}
// A number in a unit, which all searches share.
template <class Unit>
std::unique_ptr<Property> findIn(unsigned id, std::string_view key) {
  static Unit unit;
  return std::make_unique<Number>(id, key, unit);
}

// The ids of the rows count from the first one; the qualifier is that of all.
inline void appendFindProperties(FindProperties& list, std::span<const FindRow> rows, unsigned firstId = 0,
                                 std::string_view qualifier = {}) {
  for (const FindRow& row : rows) {
    list.push_back(row.make(firstId + row.id, row.key));
    list.back()->key.qualifier = qualifier;
  }
}

}  // namespace zyndata
