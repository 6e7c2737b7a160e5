// Developer switches of the grid generator. A switch is on when the environment variable exists, whatever its value.
#pragma once

#include "grid/GridRules.h"

class GridEnvironment {
 public:
  GridEnvironment() { readEnvironment(); }
  static const GridEnvironment& instance();  // as the environment was at the first call

  bool isAbuttingDisallowed() const { return abuttingDisallowed_; }  // of local grids
  bool isNoBleedingGrid() const { return noBleedingGrid_; }          // lines of local grids end at their faces
  bool isNoBleedingGridExtraLines() const { return noBleedingExtraLines_; }
  bool isTinyModel() const { return tinyModel_; }                    // lines may lie closer together
  bool isUse82GridAlgorithm() const { return use82GridAlgorithm_; }  // nobody asks
  bool isV10Forced() const { return v10Forced_; }                    // local grids must not overlap
  bool isV11Forced() const { return v11Forced_; }                    // local grids may overlap, also if V10 is forced

  // Of a project that keeps this gridding version. Another one counts as 6. Tells the user when a switch has its way.
  GridRules decideRules(int version) const;

 private:
  void readEnvironment();

  bool abuttingDisallowed_, noBleedingGrid_, noBleedingExtraLines_, tinyModel_, use82GridAlgorithm_, v10Forced_,
      v11Forced_;
};
