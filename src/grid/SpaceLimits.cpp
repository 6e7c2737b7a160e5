#include "grid/SpaceLimits.h"

SpaceLimits limitsOf(const GridSpace*) { return {}; }
