// A refinement strategy without a model.
#pragma once

#include "gridding/GridModel.h"
#include "gridding/RefinementStrategy.h"

inline RefinementStrategy defaultStrategy() {
  GridModel model;
  return RefinementStrategy(GridRun(model.input()));
}
