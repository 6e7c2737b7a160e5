// The codes that one owner has for the positions of an enumeration, where another owner has others:
//
//   using CellModes = CodeMap<1, 2, 1>;                       // position 0 is code 2, position 1 is code 1
//   x(set->minNoMaxSize, CellModes::field(data.cellMode));    // in an object's list of fields
//
// The first number is the code at whose position every unknown code, and by which every unknown position counts. The
// enumeration itself states positions as its codes.
#pragma once

#include <algorithm>
#include <iterator>

#include "data/ExchangeWalk.h"

namespace zyndata {

template <int Other, int... Codes>
struct CodeMap {
  static constexpr int codes[] = {Codes...};
  static_assert(((Codes == Other) || ...));

  static constexpr int toIndex(int code) {
    const auto found = std::ranges::find(codes, code);
    return static_cast<int>((found != std::end(codes) ? found : std::ranges::find(codes, Other)) - codes);
  }
  static constexpr int toCode(int index) {
    return index >= 0 && index < static_cast<int>(std::size(codes)) ? codes[index] : Other;
  }

  template <class V>
  static auto field(V& code) {
    return Access{[&code] { return toIndex(static_cast<int>(code)); },
                  [&code](int index) { code = static_cast<V>(toCode(index)); }};
  }
};

}  // namespace zyndata
