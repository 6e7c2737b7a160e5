#include "model/ProductMode.h"

// The library does not read the product configuration yet, which is the same as an empty one: neither analysis nor
// market.
const ProductMode& currentProductMode() {
  static const ProductMode mode;
  return mode;
}

bool isAvailableInProduct(uint32_t mask) { return currentProductMode().covers(mask); }
