// The gaps that the grid closes: two solids are apart in the model, and touch in the grid, where heat goes from one to
// the other. A gap is what lies between two faces, with nothing in it but what is all around both.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <utility>

class ModelCells;

constexpr std::size_t wallsOfDomain = SIZE_MAX;  // in place of a part

// How many there are between two parts, or within one, by the numbers of the parts.
std::map<std::pair<std::size_t, std::size_t>, std::size_t> countClosedGaps(const ModelCells& model);
