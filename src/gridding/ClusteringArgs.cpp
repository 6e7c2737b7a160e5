/*
 * Starts from the defaults in the struct and lets environment variables replace them one by one;
 * the number of layers is held between 0 and mostLayers.
 */
#include "gridding/ClusteringArgs.h"

#include "gridding/ClusteringSwitches.h"

ClusteringArgs::ClusteringArgs() {
  readFlag("ZYNTEST_GRIDDING_USE_USERGRIDS", useUserGrids);
  readFlag("ZYNTEST_GRIDDING_CUTUSERGRIDS", cutUserGrids);
  readFlag("ZYNTEST_GRIDDING_USE_GRIDCONST", useGridConst);
  readFlag("ZYNTEST_GRIDDING_KEYLINE_AWARE", keylineAware);
  readFlag("ZYNTEST_GRIDDING_CUTOFF", cutoff);
  readInteger("ZYNTEST_GRIDDING_LAYERS", layers, 0, mostLayers);
  readNumbers("ZYNTEST_GRIDDING_LAYERFILLRATIOS", layerFillRatios);
}
