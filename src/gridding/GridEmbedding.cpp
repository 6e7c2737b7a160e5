#include "gridding/GridEmbedding.h"

#include <algorithm>
#include <array>
#include <deque>
#include <iterator>
#include <string>
#include <unordered_set>
#include <vector>

#include "base/EnvironmentSetup.h"
#include "gridding/ClusteringReports.h"
#include "gridding/GridDecomposer.h"
#include "gridding/GridRun.h"
#include "gridding/GridSmoothing.h"
#include "gridding/PartGrids.h"
#include "gridding/SnapshotTree.h"
#include "gridding/SpaceLines.h"
#include "gridding/SpaceTree.h"
#include "gridding/SpaceWalks.h"

namespace {

struct EmbeddingRules {
  int lastVersion;
  enum Rounds { once, untilStable } rounds;  // of removing what has become useless
  enum Rebuild { never, beforeLines, afterLines } rebuild;
  bool ordersChildren;
  bool exchangesLines;
  bool oneNeighbourATurn;
  bool onlyIfAbutting;  // or smoothed; otherwise the first lines stay
};
constexpr EmbeddingRules versions[] = {
    {2, EmbeddingRules::once, EmbeddingRules::afterLines, true, false, false, true},
    {3, EmbeddingRules::once, EmbeddingRules::afterLines, false, true, true, true},
    {4, EmbeddingRules::untilStable, EmbeddingRules::beforeLines, false, true, true, true},
    {5, EmbeddingRules::untilStable, EmbeddingRules::never, true, true, true, false},
    {888, EmbeddingRules::untilStable, EmbeddingRules::beforeLines, false, true, false, false},
};

bool exchangesInEachCycle() {
  static const bool answer = readEnvironment("ZYNTEST_MAKE_EMBEDDING_SIMPLIFY") != "false";
  return answer;
}

// The spaces whose lines may still have to go over to a neighbour. Each waits once.
class Exchange {
 public:
  explicit Exchange(GridRun& run, bool oneNeighbourATurn) : run_(run), oneNeighbourATurn_(oneNeighbourATurn) {}

  void linkNeighbours();
  void propagate();

 private:
  void push(GridSpace& space) {
    if (waiting_.insert(&space).second) queue_.push_back(&space);
  }
  bool exchange(GridSpace& space, GridSpace& neighbour);
  bool adopt(GridSpace& taker, const GridSpace& giver);
  std::int64_t countGain(const GridSpace& taker, GridSpace& giver) const;

  GridRun& run_;
  bool oneNeighbourATurn_;
  std::deque<GridSpace*> queue_;
  std::unordered_set<const GridSpace*> waiting_;
};

void Exchange::linkNeighbours() {
  queue_.clear();
  waiting_.clear();
  std::vector<GridSpace*> spaces = listBreadthFirst(*run_.root);
  for (std::size_t i = 0; i < spaces.size(); ++i) {
    spaces[i]->neighbours.clear();
    spaces[i]->setName(std::to_string(i).c_str());
  }
  std::erase_if(spaces, [](const GridSpace* space) { return !space->isLocalized(); });
  forEachMeetingPair(spaces, [&](GridSpace& a, GridSpace& b) {
    if (!classifySpaces(a, b).touches()) return;
    a.neighbours.push_back(&b);
    b.neighbours.push_back(&a);
    push(a);
    push(b);
  });
  if (oneNeighbourATurn_) return;
  for (GridSpace* space : spaces) {  // the smaller ones cover a face first
    std::ranges::stable_sort(space->neighbours, {},
                             [](const GridSpace* other) { return other->getWorkingBox().volume(); });
  }
}

void Exchange::propagate() {
  while (!queue_.empty()) {
    GridSpace& space = *queue_.front();
    queue_.pop_front();
    waiting_.erase(&space);
    for (GridSpace* neighbour : space.neighbours) {
      if (!exchange(space, *neighbour) || !oneNeighbourATurn_) continue;
      space.addNetKeyPoints(*neighbour);
      break;
    }
  }
}

std::int64_t Exchange::countGain(const GridSpace& taker, GridSpace& giver) const {
  std::vector<const GridSpace*> givers{&giver};
  if (oneNeighbourATurn_) givers = listTouching(giver, taker);
  return countGainedCells(taker, givers);
}

bool Exchange::exchange(GridSpace& space, GridSpace& neighbour) {
  const bool neighbourTakes = countGain(neighbour, space) < countGain(space, neighbour);
  return neighbourTakes ? adopt(neighbour, space) : adopt(space, neighbour);
}

bool Exchange::adopt(GridSpace& taker, const GridSpace& giver) {
  if (!taker.distributeAxesAgainst(giver)) return false;
  for (GridSpace& space : preorder(taker)) {
    if (!space.isLocalized()) continue;
    if (&space != &taker) space.distributeAxesAgainst(taker);
    push(space);
  }
  return true;
}

// What overlaps still is taken out, and the rest finds its places anew.
bool rebuild(GridRun& run) {
  if (run.rules.version < 5) takeOverAbuttingRegionKeyPoints(run);
  if (run.rules.version < 4) buildIntersectionGrids(*run.root);
  return rebuildSpaceTree(run);
}

void runCycles(GridRun& run, const GridSpace& ends, const EmbeddingRules& rules) {
  GridSpace& root = *run.root;
  if (rules.rebuild == EmbeddingRules::beforeLines) rebuild(run);
  resetLineOrder(root);
  Exchange exchange(run, rules.oneNeighbourATurn);
  exchange.linkNeighbours();
  std::array<double, 3> ratioLimits{};
  const bool smooths = getAxisLevelValues(smoothingOf(run).settings, ratioLimits);

  // From version 5 on the first lines serve smoothing alone, and the order of the children.
  if (!rules.exchangesLines) {
    generateAllLines(run, ends);
  } else if (run.rules.version < 5 || smooths || rules.ordersChildren) {
    generateKeyPoints(root, ends, Siblings::apart);
    generateLines(root, ends, Siblings::apart);
  }
  if (rules.rebuild == EmbeddingRules::afterLines) {
    if (!rebuild(run)) return;
    removeRemovableGrids(run);
    exchange.linkNeighbours();
  }

  const bool abuts = (rules.ordersChildren || rules.onlyIfAbutting) && hasAbuttingChildren(root);
  const Siblings siblings = abuts && !rules.exchangesLines ? Siblings::joined : Siblings::apart;
  const auto showCycle = [&](const char* name) {
    if (run.snapshots && run.rules.version >= 5) run.snapshots->addStage(name, root, "embedding_cycle");
  };
  for (bool exchanges = rules.exchangesLines; abuts || smooths || !rules.onlyIfAbutting;) {
    if (run.rules.version == 5) showCycle("pre_embed_cycle");
    resetLineOrder(root);
    if (rules.ordersChildren && abuts) orderChildren(root);
    if (rules.exchangesLines) clearAxes(root);  // otherwise the first lines stay among the new ones
    generateKeyPoints(root, ends, siblings);
    if (smooths) addTransitionPoints(root, ratioLimits);
    generateLines(root, ends, siblings);
    if (exchanges) exchange.propagate();
    showCycle("post_embed_cycle");
    if (rules.rounds == EmbeddingRules::once || !removeRemovableGrids(run)) break;
    exchange.linkNeighbours();
    exchanges = rules.oneNeighbourATurn || exchangesInEachCycle();
  }
  resetLineOrder(root);
  if (run.snapshots) run.snapshots->addSpaces("removable_grids", run.listSpacesOutsideTree());
}

}  // namespace

void embedLocalGrids(GridRun& run, const GridSpace& ends) {
  const EmbeddingRules& rules =
      *std::ranges::lower_bound(versions, run.rules.version, {}, &EmbeddingRules::lastVersion);
  if (run.rules.version < 5) return runCycles(run, ends, rules);
  const StepTime time("Grid embedding time: <", "s >");
  runCycles(run, ends, rules);
}
