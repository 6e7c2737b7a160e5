// How the grid generator refines by itself. A project says whether it does; how, is the same for all of them, unless a
// developer changes it through the environment.
#pragma once

#include <array>

struct ClusteringArgs {
  ClusteringArgs();  // as the environment is now

  static constexpr int mostLayers = 16;

  bool useUserGrids = true;   // local grids of the user count like objects
  bool cutUserGrids = false;  // a box may end inside one of them
  bool useGridConst = true;   // lines come from the base grid; otherwise cells are divided evenly
  bool keylineAware = true;   // and the faces of objects are among these lines
  bool cutoff = true;         // layers go on after the last regular one, and only cut
  int layers = 4;             // regular ones
  // How much of a box has to ask for refinement before it is cut no further, by layer.
  std::array<double, mostLayers> layerFillRatios{0.9, 0.8, 0.75, 0.7, 0.6, 0.6, 0.6, 0.6,
                                                 0.6, 0.6, 0.6,  0.6, 0.6, 0.6, 0.6, 0.6};
};
