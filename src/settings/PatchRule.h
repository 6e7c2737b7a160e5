// How a patch lays out the lines between two places: a grid patch along one direction, or a time patch along the time
// axis. Positions in metres or seconds.
#pragma once

#include <vector>

enum class PatchStepType {
  additionalSteps,  // `count` cells more than there are
  minimumNumber,    // at least `count` cells
  maximumSize,      // no cell above `maximumSize`; uniform only
};

// With a power above 1 the lines crowd towards the start, the end, or both ends.
enum class PatchDistribution { uniform, increasingPower, decreasingPower, symmetricalPower };

struct PatchRule {
  float start = 0, end = 0;
  PatchStepType stepType{};
  int count = 0;
  float maximumSize = 0;
  PatchDistribution distribution{};
  float power = 1;
};

// What the last application came to.
struct AppliedPatch {
  float start = 0, end = 0;      // the lines nearest to those of the rule
  int count = 0;                 // as asked; 0 for a maximum size
  std::vector<float> positions;  // of the lines that a power distribution asked for, also where none was added
};
