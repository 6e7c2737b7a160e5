// The numbers that govern one layer of refinement. All start from the system grid of the project, and developers change
// them through the environment.
#pragma once

#include <array>
#include <optional>

class GridRun;
class GridSpaceAdaptive;

struct RefinementStrategy {
  enum Kind {
    geometric,
    cutoff  // of the layers after the last regular one, which look at local grids alone and make no finer cells
  };
  explicit RefinementStrategy(const GridRun& run, Kind kind = geometric);

  const Kind kind;
  int refinementRatio;            // of the cell sizes of two levels
  int haloCells = 2;              // that an object tags on all sides around it
  int gridHaloCells;              // the same for a local grid
  double fillRatio = 0.6;         // a box with that share of tagged cells is full enough
  bool removeIneffective = true;  // boxes in which nothing found its level get no grid
  bool doSimplify = true;         // boxes that fit together are joined after the cuts
  bool useGeneratorGrids = true;  // a layer is cut member by member, not as a whole
  bool includeLastLayerKeypoints = true;
  bool tagAssemblies = false;  // as objects of their own
  // How many end cuts show that there is little left to gain, and the share of cells that counts as little; the share
  // of the volume below which a box is only trimmed; how far the levels of an object may lie apart before the lower
  // ones are raised, and from what distance on they are left alone; the margin for cuts where tags change. Nothing
  // reads the others.
  std::array<double, 10> params{15, 0.01, 0.01, 8, 15};
  std::array<double, 3> maxCellSize{}, minCellSize{};  // by axis, metres: of level 0, and of the finest cells allowed

  double getCellSize(int index, int level) const;  // of the last level up to this one whose cells are allowed
  bool acceptsBox(double filled, std::optional<double> threshold = {}) const;  // a box with that share needs no cut
  // A layer takes over what its members have not resolved.
  void collectRecords(GridSpaceAdaptive& layer) const;
};
