// Where the lines of a list stand while further ones come in between two positions. Key points stay. Those between two
// key points are a run, which is spaced evenly after each new one: then their number tells their places, and a line
// costs the same however many there are.
//
// An end is infinite where there is no key point. Such a run is never spaced.
#pragma once

#include <limits>
#include <map>
#include <vector>

#include "grid/EvenSpacing.h"

class LineRuns {
 public:
  using Cell = EvenSpacing::Cell;
  static constexpr float endless = std::numeric_limits<float>::infinity();

  // No line comes in above `reach`.
  explicit LineRuns(float lowerEnd, float reach = endless) : reach_(reach), ends_{lowerEnd} {}

  // The lines that are there, in ascending order up to a key point or an infinite end. One that is special keeps its
  // place among the others of its run.
  void appendGridPoint(float position, bool isSpecial = false);
  void appendEnd(float position);

  int getNumRuns() const { return static_cast<int>(runs_.size()); }
  int findRun(float position) const;
  Cell findCell(int run, float position) const;  // the last one that does not begin above the position
  Cell findWidestCell(int run) const;            // the first of equal ones

  // A new line in a cell of a run, which is then spaced evenly; not, however, when it begins at the line that is
  // nearest to the reach.
  void insert(int run, const Cell& cell, float position);
  void spaceAll();

  // How many cells a run has, and how many it has once they are no wider than that on the average.
  int countCells(int run) const { return runs_[run].count + 1; }
  int countCells(int run, double width) const;
  void addPoints(int run, int count) { runs_[run].count += count; }  // to a run that is spaced evenly

  // Whether all runs but the first, which is empty, are those of `part`, and all are spaced evenly.
  bool endWith(const LineRuns& part) const;
  void takeEnd(const LineRuns& part);  // what has become of those

  // What has become of a run.
  struct Run {
    int original = 0, count = 0;  // grid points
  };
  struct Special {
    int run, original, place;  // counted from 1
  };
  const Run& getRun(int run) const { return runs_[run]; }
  const std::vector<Special>& getSpecials() const { return specials_; }
  const std::vector<float>* findUneven(int run) const;  // the positions of a run that is not spaced

 private:
  EvenSpacing spacing(int run) const { return {ends_[run], ends_[run + 1], runs_[run].count}; }
  bool isSpaced(int run, float first, float second) const;

  float reach_;
  std::vector<float> ends_;  // one more than runs
  std::vector<Run> runs_;
  std::map<int, std::vector<float>> uneven_;
  std::vector<Special> specials_;
};
