/*
 * Turns the rows of an enumeration into the list it offers, and a model's code into a position.
 */
#include "data/CodedEnum.h"

#include <algorithm>

namespace zyndata {

ValueList makeValueList(std::span<const EnumRow> rows, std::initializer_list<Withheld> withheld) {
  ValueList list(rows.size());
  std::transform(rows.begin(), rows.end(), list.begin(),
                 [](const EnumRow& row) { return EnumValueEntry{.name = std::string(row.name)}; });
  // An index without a row throws here instead of writing past the list.
  for (const Withheld& entry : withheld) list.at(entry.index).setHidden(true).unavailableReason = entry.reason;
  return list;
}

unsigned indexOfCode(std::span<const EnumRow> rows, int code, unsigned other) {
  // Where rows share a code, the first one wins.
  const auto row = std::find_if(rows.begin(), rows.end(), [code](const EnumRow& row) { return row.code == code; });
  return row == rows.end() ? other : static_cast<unsigned>(row - rows.begin());
}

}  // namespace zyndata
