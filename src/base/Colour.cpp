/*
 * Narrows the three components to single precision; the index is left out.
 */
#include "base/Colour.h"

void Colour::toFloats(float (&rgb)[3]) const {
  rgb[0] = static_cast<float>(red_), rgb[1] = static_cast<float>(green_), rgb[2] = static_cast<float>(blue_);
}
