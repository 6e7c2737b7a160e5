/*
 * Copies the running product's analysis and market at the first question and tests masks against
 * that pair.
 */
#include "files/ProductMode.h"

#include "files/ProductConfig.h"

const ProductMode& currentProductMode() {
  // A setAnalysis after this no longer shows here.
  static const ProductMode mode{productConfig().getAnalysis(), productConfig().getMarket()};
  return mode;
}

bool isAvailableInProduct(uint32_t mask) { return currentProductMode().covers(mask); }
