#pragma once

#include <array>
#include <cstdint>

using UnitSettings = std::array<std::uint32_t, 69>;  // the chosen unit of each unit category; 0 where none is chosen
