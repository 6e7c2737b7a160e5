/*
 * Lays the lines of the space tree, lets touching local spaces take over each other's axes, and
 * starts again while grids can still be removed. An Agreement drives the rounds and owns an
 * Exchange, whose neighbour lists and queue must be filled by linkNeighbours before propagate
 * works through them. Both act on the same run and root, so the spaces must be linked anew after
 * the tree has been rebuilt or grids have gone, or the lists would still name spaces that left it.
 * agreeOnLines picks one of three paths: without overlaps, before version 6, or since then.
 */
#include "gridding/LineAgreement.h"

#include <algorithm>
#include <array>
#include <deque>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "base/EnvironmentSetup.h"
#include "gridding/ClusteringReports.h"
#include "gridding/GridRun.h"
#include "gridding/GridSmoothing.h"
#include "gridding/PartGrids.h"
#include "gridding/SnapshotTree.h"
#include "gridding/SpaceLines.h"
#include "gridding/SpaceTree.h"
#include "gridding/SpaceWalks.h"

namespace {

// The static keeps the first answer, so a change of the environment while the program runs has no
// effect. Just the exact text "false" turns the exchange off; any other text leaves it on.
bool exchangesInEachCycle() {
  static const bool answer = readEnvironment("ZYNTEST_MAKE_EMBEDDING_SIMPLIFY") != "false";
  return answer;
}

// The spaces whose lines may still have to go over to a neighbour. Each waits once.
class Exchange {
 public:
  explicit Exchange(GridRun& run) : run_(run), oneNeighbourATurn_(!run.rules.row().sinceVersion6) {}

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
    // Done for the whole tree before the spaces that are not localized drop out of the list, so
    // that these too lose the pointers of an earlier round.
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
    // The sort is stable, so neighbours of equal volume stay in the order in which they were
    // linked: volumes 8, 1, 8 become 1, then the first 8, then the second.
    std::ranges::stable_sort(space->neighbours, {},
                             [](const GridSpace* other) { return other->getWorkingBox().volume(); });
  }
}

// Each exchange that succeeds queues the taker and its localized descendants again, so a change
// travels on from neighbour to neighbour. The loop ends when exchanges fail often enough for the
// queue to run dry.
void Exchange::propagate() {
  while (!queue_.empty()) {
    GridSpace& space = *queue_.front();
    queue_.pop_front();
    // The space must leave the set before its neighbours are handled: adopt may push this very
    // space, and push would drop it if it still counted as waiting.
    waiting_.erase(&space);
    for (GridSpace* neighbour : space.neighbours) {
      // With one neighbour a turn, the first exchange that succeeds ends the turn, and the
      // neighbours after it are passed over unless the space is queued again. Otherwise the loop
      // goes through the whole list.
      if (!exchange(space, *neighbour) || !oneNeighbourATurn_) continue;
      space.addNetKeyPoints(*neighbour);
      break;
    }
  }
}

std::int64_t Exchange::countGain(const GridSpace& taker, GridSpace& giver) const {
  std::vector<const GridSpace*> givers{&giver};
  // The spaces that listTouching finds then replace the single giver, so the gain is counted
  // against them together.
  if (oneNeighbourATurn_) givers = listTouching(giver, taker);
  return countGainedCells(taker, givers);
}

// Compares both directions. If the neighbour would gain 40 cells and the space 100, the neighbour
// takes the lines. At 50 against 50 the strict comparison fails, and the space itself takes them.
bool Exchange::exchange(GridSpace& space, GridSpace& neighbour) {
  const bool neighbourTakes = countGain(neighbour, space) < countGain(space, neighbour);
  return neighbourTakes ? adopt(neighbour, space) : adopt(space, neighbour);
}

bool Exchange::adopt(GridSpace& taker, const GridSpace& giver) {
  if (!taker.distributeAxesAgainst(giver)) return false;
  for (GridSpace& space : preorder(taker)) {
    if (!space.isLocalized()) continue;
    // Descendants follow the taker, which has just changed, and not the giver. They are queued
    // whatever this call returns, because their own neighbours may no longer agree with them.
    if (&space != &taker) space.distributeAxesAgainst(taker);
    push(space);
  }
  return true;
}

// Rounds of laying the lines of the tree, until they serve for all grids that are left.
class Agreement {
 public:
  Agreement(GridRun& run, const GridSpace& ends)
      : run_(run),
        root_(*run.root),
        ends_(ends),
        rules_(run.rules.row()),
        exchange_(run),
        isSmoothed_(getAxisLevelValues(smoothingOf(run).settings, ratioLimits_)) {}

  void reach();
  void reachBeforeVersion6();
  void layWithoutOverlaps();

 private:
  void layFirstLines();
  void layLines(Siblings siblings);
  bool rebuildBeforeVersion5();  // false: no grid is left
  void show(const char* stage) const {
    if (run_.snapshots && rules_.showsCycles) run_.snapshots->addStage(stage, root_, "embedding_cycle");
  }

  GridRun& run_;
  GridSpace& root_;
  const GridSpace& ends_;
  const GridRuleRow& rules_;
  Exchange exchange_;
  // Must be declared before isSmoothed_. Members are initialised in this order, and the call that
  // sets isSmoothed_ also gets these limits to fill; a later {} would set them back to zero.
  std::array<double, 3> ratioLimits_{};
  const bool isSmoothed_;
};

void Agreement::reach() {
  rebuildSpaceTree(run_);
  // isFirst skips the removal before the first round. Each later round begins with a removal that
  // succeeded, so when none does, the lines laid last fit the grids that are left.
  for (bool isFirst = true; isFirst || removeRemovableGrids(run_); isFirst = false) {
    resetLineOrder(root_);
    exchange_.linkNeighbours();
    if (isFirst && isSmoothed_) layFirstLines();
    clearAxes(root_);
    layLines(Siblings::apart);
    // When later rounds skip the exchange, the queue that linkNeighbours filled just stays until
    // the next linking empties it.
    if (isFirst || exchangesInEachCycle()) exchange_.propagate();
    show("post_embed_cycle");
  }
}

// They serve smoothing alone, and the order of the children.
void Agreement::layFirstLines() {
  generateKeyPoints(root_, ends_, Siblings::apart);
  generateLines(root_, ends_, Siblings::apart);
}

void Agreement::layLines(Siblings siblings) {
  generateKeyPoints(root_, ends_, siblings);
  if (isSmoothed_) addTransitionPoints(root_, ratioLimits_);
  generateLines(root_, ends_, siblings);
}

// --- As old gridding versions do it

void Agreement::layWithoutOverlaps() {
  layFirstLines();
  const bool abuts = hasAbuttingChildren(root_);
  // The first lines are final unless children abut or smoothing is on; just then are they cleared
  // and laid a second time.
  if (!abuts && !isSmoothed_) return;
  if (abuts) orderChildren(root_);
  clearAxes(root_);
  layLines(abuts ? Siblings::joined : Siblings::apart);
}

bool Agreement::rebuildBeforeVersion5() {
  takeOverAbuttingRegionKeyPoints(run_);
  if (rules_.fillsParts) buildIntersectionGrids(root_);
  return rebuildSpaceTree(run_);
}

// The rule row decides whether the tree is rebuilt before the first lines, after them, or not at
// all. With afterLines, grids are removed once ahead of the loop, which then runs at most once;
// otherwise it repeats as long as a removal succeeds.
void Agreement::reachBeforeVersion6() {
  using enum GridRuleRow::Rebuild;
  if (rules_.rebuild == beforeLines) rebuildBeforeVersion5();
  resetLineOrder(root_);
  exchange_.linkNeighbours();
  rules_.exchangesLines ? layFirstLines() : layWithoutOverlaps();
  if (rules_.rebuild == afterLines) {
    if (!rebuildBeforeVersion5()) return;
    removeRemovableGrids(run_);
    exchange_.linkNeighbours();
  }

  // Found once for all rounds; removals inside the loop do not change it.
  const bool abuts = hasAbuttingChildren(root_);
  bool goesOn = abuts || isSmoothed_ || rules_.rebuild == never;
  while (goesOn) {
    show("pre_embed_cycle");
    resetLineOrder(root_);
    if (rules_.ordersChildren && abuts) orderChildren(root_);
    if (rules_.exchangesLines) clearAxes(root_);  // otherwise the first lines stay among the new ones
    // Abutting siblings are laid jointly only where no lines are exchanged. Otherwise they are
    // laid apart, and propagate brings them together.
    layLines(abuts && !rules_.exchangesLines ? Siblings::joined : Siblings::apart);
    if (rules_.exchangesLines) exchange_.propagate();
    show("post_embed_cycle");
    goesOn = rules_.rebuild != afterLines && removeRemovableGrids(run_);
    if (goesOn) exchange_.linkNeighbours();
  }
  resetLineOrder(root_);
}

}  // namespace

void agreeOnLines(GridRun& run, const GridSpace& ends) {
  Agreement agreement(run, ends);
  // Leaves before the timer and the snapshot, so neither is made where grids must not overlap.
  if (!run.rules.mayOverlap) return agreement.layWithoutOverlaps();
  std::optional<StepTime> time;
  if (run.rules.row().showsCycles) time.emplace("Grid embedding time: <", "s >");
  run.rules.row().sinceVersion6 ? agreement.reach() : agreement.reachBeforeVersion6();
  if (run.snapshots) run.snapshots->addSpaces("removable_grids", run.listSpacesOutsideTree());
}
