// The products that a model object belongs to, as a mask, and the product that is running. An object takes part when
// the product has every bit of its mask.
#pragma once

#include <cstdint>

inline constexpr uint32_t availabilityUnset = 0;  // a new object: in every product
inline constexpr uint32_t thermalAnalysis = 1;
inline constexpr uint32_t emAnalysis = 2;
inline constexpr uint32_t electronicsMarket = 4;
inline constexpr uint32_t hvacMarket = 8;
inline constexpr uint32_t ignoredGeometry = 16;  // alone, on an assembly to be ignored: in no product
inline constexpr uint32_t allAnalysesMask = thermalAnalysis | emAnalysis;

inline constexpr uint32_t unsetInRecords = 0x17D542;

// The mask that a plain record stands for. Default records say "not set" with a number of their own. Every constructor
// and setter that takes the mask of a record takes it through here.
constexpr uint32_t maskFromRecord(uint32_t mask) { return mask == unsetInRecords ? availabilityUnset : mask; }

struct ProductMode {
  uint32_t analysis = 0;  // thermalAnalysis or emAnalysis
  uint32_t market = 0;    // electronicsMarket or hvacMarket

  constexpr bool covers(uint32_t mask) const { return (mask & ~(analysis | market)) == 0; }
};

// Read from the product configuration at the first question, and the same from then on.
const ProductMode& currentProductMode();
bool isAvailableInProduct(uint32_t mask);
