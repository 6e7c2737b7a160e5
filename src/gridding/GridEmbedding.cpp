/*
 * Lays the grid lines of the space tree in rounds and lets touching local grids take over each
 * other's lines. `Embedding` runs the rounds: it lays lines, has `Exchange` pass them between
 * neighbours, removes grids that have become removable and starts again if there were any.
 * `Exchange` works through a queue that a space enters again whenever lines have come over to it.
 * Its neighbour links hold only for the tree they were made from, so `linkNeighbours` has to run
 * after each change of the tree and before `propagate`. The rules row decides which of these steps
 * take place.
 */
#include "gridding/GridEmbedding.h"

#include <algorithm>
#include <array>
#include <deque>
#include <optional>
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

bool exchangesInEachCycle() {
  // Read once per process. Only the exact value "false" turns it off; an unset variable leaves it
  // on.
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
    // `waiting_` holds the same spaces as `queue_`, so both have to change together.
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
    // Names become positions in breadth-first order, starting with "0" for the root, so they
    // change whenever the tree does.
    spaces[i]->setName(std::to_string(i).c_str());
  }
  std::erase_if(spaces, [](const GridSpace* space) { return !space->isLocalized(); });
  forEachMeetingPair(spaces, [&](GridSpace& a, GridSpace& b) {
    // Only spaces that touch another one start out in the queue; one without neighbours has
    // nothing to exchange.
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
    // Taken off before the exchange, so that the space can be queued again if it adopts lines
    // itself.
    waiting_.erase(&space);
    for (GridSpace* neighbour : space.neighbours) {
      // With one neighbour a turn, the first successful exchange ends the turn and the remaining
      // neighbours are not looked at. Otherwise all of them are tried.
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
  // If the neighbour would gain 300 cells and this space 500, the neighbour takes the lines. At a
  // tie this space does.
  const bool neighbourTakes = countGain(neighbour, space) < countGain(space, neighbour);
  return neighbourTakes ? adopt(neighbour, space) : adopt(space, neighbour);
}

bool Exchange::adopt(GridSpace& taker, const GridSpace& giver) {
  // Nothing is queued unless lines really came over, and this is what lets `propagate` come to an
  // end.
  if (!taker.distributeAxesAgainst(giver)) return false;
  for (GridSpace& space : preorder(taker)) {
    if (!space.isLocalized()) continue;
    // What lies inside the taker has to follow its new lines. It is queued even if nothing changed
    // in it, since its own neighbours may now be affected.
    if (&space != &taker) space.distributeAxesAgainst(taker);
    push(space);
  }
  return true;
}

// Rounds of laying the lines of the tree, until they serve for all grids that are left.
class Embedding {
 public:
  Embedding(GridRun& run, const GridSpace& ends)
      : run_(run),
        ends_(ends),
        rules_(run.rules.row()),
        exchange_(run, rules_.oneNeighbourATurn),
        isSmoothed_(getAxisLevelValues(smoothingOf(run).settings, ratioLimits_)) {}

  void runCycles();

 private:
  bool rebuild();
  bool layFirstLines();  // false: no grid is left
  void layLines(bool abuts);
  void show(const char* stage) const {
    if (run_.snapshots && rules_.showsCycles) run_.snapshots->addStage(stage, *run_.root, "embedding_cycle");
  }

  GridRun& run_;
  const GridSpace& ends_;
  const GridRuleRow& rules_;
  Exchange exchange_;
  // Filled by the initializer of `isSmoothed_`, so it has to be declared before that one;
  // otherwise its own initializer would wipe the values. `exchange_` likewise needs `rules_`
  // before it.
  std::array<double, 3> ratioLimits_{};
  const bool isSmoothed_;
};

// What overlaps still is taken out, and the rest finds its places anew.
bool Embedding::rebuild() {
  if (rules_.takesLinesOfRegions) takeOverAbuttingRegionKeyPoints(run_);
  if (rules_.fillsParts) buildIntersectionGrids(*run_.root);
  return rebuildSpaceTree(run_);
}

// Where neighbours exchange lines, the first ones serve smoothing alone, and the order of the children.
bool Embedding::layFirstLines() {
  if (!rules_.exchangesLines) {
    generateAllLines(run_, ends_);
  } else if (rules_.laysFirstLines || isSmoothed_ || rules_.ordersChildren) {
    generateKeyPoints(*run_.root, ends_, Siblings::apart);
    generateLines(*run_.root, ends_, Siblings::apart);
  }
  if (rules_.rebuild != GridRuleRow::Rebuild::afterLines) return true;
  if (!rebuild()) return false;
  // The rebuilt tree may lack spaces that the links made in `runCycles` still name, so they are
  // made anew.
  removeRemovableGrids(run_);
  exchange_.linkNeighbours();
  return true;
}

void Embedding::layLines(bool abuts) {
  GridSpace& root = *run_.root;
  // Siblings are treated as joined only where no exchange follows that could match their lines.
  const Siblings siblings = abuts && !rules_.exchangesLines ? Siblings::joined : Siblings::apart;
  resetLineOrder(root);
  if (rules_.ordersChildren && abuts) orderChildren(root);
  if (rules_.exchangesLines) clearAxes(root);  // otherwise the first lines stay among the new ones
  generateKeyPoints(root, ends_, siblings);
  // Transition points have to be there before the lines are generated from the key points.
  if (isSmoothed_) addTransitionPoints(root, ratioLimits_);
  generateLines(root, ends_, siblings);
}

void Embedding::runCycles() {
  GridSpace& root = *run_.root;
  if (rules_.rebuild == GridRuleRow::Rebuild::beforeLines) rebuild();
  resetLineOrder(root);
  exchange_.linkNeighbours();
  if (!layFirstLines()) return;

  const bool abuts = (rules_.ordersChildren || rules_.onlyIfAbutting) && hasAbuttingChildren(root);
  // Without `onlyIfAbutting` there is at least one round. With it, a tree without abutting
  // children gets one only for smoothing.
  bool goesOn = abuts || isSmoothed_ || !rules_.onlyIfAbutting, exchanges = rules_.exchangesLines;
  while (goesOn) {
    if (rules_.ordersChildren) show("pre_embed_cycle");
    layLines(abuts);
    if (exchanges) exchange_.propagate();
    show("post_embed_cycle");
    // Another round takes place only if a grid has gone, so the number of rounds is bounded by the
    // number of grids.
    goesOn = rules_.repeatsCycles && removeRemovableGrids(run_);
    if (goesOn) exchange_.linkNeighbours();
    // The first round goes by `exchangesLines`, later ones by this.
    exchanges = rules_.oneNeighbourATurn || exchangesInEachCycle();
  }
  resetLineOrder(root);
  if (run_.snapshots) run_.snapshots->addSpaces("removable_grids", run_.listSpacesOutsideTree());
}

}  // namespace

void embedLocalGrids(GridRun& run, const GridSpace& ends) {
  // Lives until the function returns, so that the time covers all rounds.
  std::optional<StepTime> time;
  if (run.rules.row().showsCycles) time.emplace("Grid embedding time: <", "s >");
  Embedding(run, ends).runCycles();
}
