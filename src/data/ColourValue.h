// A colour that users choose; its text is that of `Colour`. Choosing one keeps the number that goes with the old one.
#pragma once

#include "base/Colour.h"
#include "data/Value.h"

namespace zyndata {

template <>
inline constexpr ValueType valueTypeOf<Colour> = ValueType::colour;

extern template class Value<Colour>;

using ColourValue = Value<Colour>;

}  // namespace zyndata
