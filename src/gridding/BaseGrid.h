// The grid from which the clustering takes all its lines: that of the system, with every cell divided as often as the
// finest layer asks for.
#pragma once

class GridRun;
struct RefinementStrategy;

// The lines become `run.keySpace`. The objects of the model are linked to the run afterwards.
void layBaseGrid(GridRun& run, const RefinementStrategy& strategy, int layers);

// How many times finer than the system grid a direction can be, in whole levels: cells stay above the smallest size,
// and there are at most a million. `largest` and `smallest` are cell sizes, `full` is what the layers ask for.
double findRefinement(double extent, double largest, double smallest, double full, int ratio);
