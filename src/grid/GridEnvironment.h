// Developer switches of the grid generator. A switch is on when the environment variable exists, whatever its value.
#pragma once

class GridEnvironment {
 public:
  GridEnvironment() { readEnvironment(); }
  static const GridEnvironment& instance();  // as the environment was at the first call

  bool isAbuttingDisallowed() const { return abuttingDisallowed_; }  // of local grids
  bool isNoBleedingGrid() const { return noBleedingGrid_; }          // lines of local grids end at their faces
  bool isNoBleedingGridExtraLines() const { return noBleedingExtraLines_; }
  bool isTinyModel() const { return tinyModel_; }                    // lines may lie closer together
  bool isUse82GridAlgorithm() const { return use82GridAlgorithm_; }  // nobody asks

 private:
  void readEnvironment();

  bool abuttingDisallowed_, noBleedingGrid_, noBleedingExtraLines_, tinyModel_, use82GridAlgorithm_;
};
