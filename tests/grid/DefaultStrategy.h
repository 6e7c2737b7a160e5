// A refinement strategy without a model.
#pragma once

#include "grid/GridModel.h"
#include "grid/RefinementStrategy.h"

inline RefinementStrategy defaultStrategy() {
  GridModel model;
  return RefinementStrategy(GridRun(model.input()));
}
