// The counts in the records of smart parts decide how much is built, and they come from project files: a part that
// would have more primitives than anybody can use is invalid.
#pragma once

#include <cstdint>
#include <initializer_list>

inline constexpr uint64_t maximumPrimitives = 10'000'000;

// Of a part whose primitives are as many as the product of `counts`. A part that is made of other parts gives theirs as
// the last count: tooManyPrimitives({record.pinsInX, record.pinsInY, solidsOfPin}).
constexpr bool tooManyPrimitives(std::initializer_list<uint64_t> counts) {
  uint64_t product = 1, rest = maximumPrimitives;  // product * rest <= maximumPrimitives
  bool tooMany = false;
  for (const uint64_t count : counts) {
    if (count == 0) return false;
    tooMany = tooMany || count > rest;
    if (tooMany) continue;
    product *= count;
    rest = maximumPrimitives / product;
  }
  return tooMany;
}
