/*
 * Splits the boxes of a layer until the finders offer no further cut, and returns the pieces with
 * their totals. `CutPass::run` takes them generation by generation: `cutAhead` cuts in parallel on
 * a guess, then `settle` goes through the parts in order and judges each again by the totals
 * reached so far. Where the guess asked the wrong finders, `ask` keeps the cut if it would come
 * out the same, or takes it back and cuts anew. The totals, the recent changes and the
 * interruption are shared by all parts; they are written in the serial steps alone, so the
 * parallel ones may read them without a lock.
 */
#include "gridding/LayerCutting.h"

#include <tbb/enumerable_thread_specific.h>
#include <tbb/scalable_allocator.h>

#include <algorithm>
#include <boost/container/deque.hpp>
#include <cmath>
#include <iterator>
#include <numeric>
#include <ostream>
#include <string>
#include <utility>

#include "base/NearlyEqual.h"
#include "base/TaskPool.h"
#include "files/NumberText.h"
#include "gridding/CutTree.h"
#include "gridding/GeomBoxCutting.h"
#include "gridding/RefinementStrategy.h"

GridCutBoxes makeCutBoxes(const TaggedCells& cells, const std::vector<ZYNDoubleBox>& boxes) {
  GridCutBoxes made(boxes.size());
  inParallel(boxes.size(), [&](std::size_t i) { made[i] = std::make_unique<GridCutBox>(cells, boxes[i]); });
  // Ids are given after the parallel part, in the order of the boxes, so they do not depend on
  // which thread was faster.
  for (const auto& box : made) box->ensureId();
  return made;
}

namespace {

// Of the boxes that are not covered.
struct Totals {
  double filledVolume = 0, volume = 0;
  std::int64_t cells = 0, boxes = 0;

  // A box with nothing in it is left out both when added and when removed, so the two cancel out.
  // Cutting a box of volume 10 and fill ratio 0.5 into a full and an empty half leaves a volume of
  // 5, raises the overall ratio from 0.5 to 1 and keeps the number of boxes.
  void add(const BoxShare& box, int sign = 1) {
    if (box.fillRatio == 0) return;
    filledVolume += sign * box.fillRatio * box.volume;
    volume += sign * box.volume;
    cells += sign * box.cells;
    boxes += sign;
  }
  double fillRatio() const { return filledVolume / volume; }
};

// By which share of all cells the last end cuts have changed their number.
class RecentChanges {
 public:
  // The count has to be at least 1, since `add` takes the remainder by it. The places start at -1,
  // and until each has been written once the changes do not count as small. With three places,
  // -0.02, -0.01 and 0 give a mean of -0.01, which is below a threshold of 0.02.
  explicit RecentChanges(std::size_t count) : changes_(count, -1.0) {}

  void add(double change) {
    changes_[next_] = change;
    next_ = (next_ + 1) % changes_.size();
    full_ |= next_ == 0;
    mean_ = std::accumulate(changes_.begin(), changes_.end(), 0.0) / changes_.size();
  }
  double mean() const { return mean_; }
  bool areBelow(double threshold) const { return full_ && atLeastNearly(threshold, std::abs(mean_)); }

 private:
  std::vector<double> changes_;
  double mean_ = -1.0;
  std::size_t next_ = 0;
  bool full_ = false;
};

// What decides which finders a box gets.
struct Judgement {
  bool isFull = false, isAccepted = false, isInterrupted = false, isStalled = false, isSmall = false;
};

// What is known of a box before it is cut, and of the cut.
struct CutRecord : Judgement {
  int level = 0, number = 0;
  std::int64_t boxes = 0;
  const char* finder = "";
  int box = 0;
  double fillRatio = 0, globalFillRatio = 0, target = 0;
  std::int64_t cellsBefore = 0, changeSinceStart = 0, change = 0;
  float relativeChange = 0, reduction = 0, changeShare = 0;
  double recentChange = 0;
  double emptyCells = 0, emptyShare = 0, averageVolume = 0, relativeVolume = 0, volumeShare = 0;
};

// Header and lines are both written from this list, so a column added here appears in both at the
// same place.
std::vector<std::pair<const char*, std::string>> columnsOf(const CutRecord& cut) {
  return {{"level", toString(cut.level)},
          {"cutNum", toString(cut.number)},
          {"nBox", toString(cut.boxes)},
          {"cutter", cut.finder},
          {"box", toString(cut.box)},
          {"", ""},
          {"fill_ratio", toString(cut.fillRatio)},
          {"avgGF", toString(cut.globalFillRatio)},
          {"levelMaxFillRatio", toString(cut.target)},
          {"fillRatioOK", toString(int{cut.isFull})},
          {"qualityOK", toString(int{cut.isAccepted})},
          {"term_critera_reached_", toString(int{cut.isInterrupted})},
          {"", ""},
          {"n_1Cells", toString(cut.cellsBefore)},
          {"totCellDiff", toString(cut.changeSinceStart)},
          {"iterCellDiff", toString(cut.change)},
          {"dCn", toString(double{cut.relativeChange})},
          {"cellReduction", toString(double{cut.reduction})},
          {"dCn_C0", toString(double{cut.changeShare})},
          {"dCn_C0_mov", toString(cut.recentChange)},
          {"dCn_C0_TooSmall", toString(int{cut.isStalled})},
          {"", ""},
          {"empty_cells", toString(cut.emptyCells)},
          {"empty_cell_ratio", toString(cut.emptyShare)},
          {"avgVol", toString(cut.averageVolume)},
          {"rel_vol", toString(cut.relativeVolume)},
          {"vol_frq", toString(cut.volumeShare)},
          {"volFraqTooSmall", toString(int{cut.isSmall})},
          {"initalEndCutPhase", "0"}};
}

// The order of the tests matters: a stalled pass or a small box gets the end finders, however full
// it is. The sets are handed out themselves, not copied, because `ask` compares them by address.
FinderSet chooseFinders(const Judgement& box) {
  if (box.isStalled || box.isSmall) return endFinders;
  if (box.isInterrupted && box.isFull) return endAndMaskFinders;
  if (!box.isInterrupted && box.isAccepted) return findersWithoutInflection;
  return allFinders;
}

FinderSettings settingsOf(const RefinementStrategy& strategy) {
  FinderSettings settings;
  settings.refinementRatio = strategy.refinementRatio;
  // The clamp comes before the conversion, as a double outside the range of int must not be
  // converted.
  settings.maskChangeMargin = static_cast<int>(std::clamp(strategy.params[5], 0.0, 1e9));
  return settings;
}

// A box while it is being cut.
struct Part {
  std::unique_ptr<GridCutBox> box;  // none once it has halves
  // Copied at the start, because the totals still need it when the box has moved on into a half.
  // It reads `box`, which therefore has to be declared first.
  BoxShare share = box->getShare();
  struct Halves* halves = nullptr;
  FinderSet finders{};  // that have been asked
  ChosenCut cut{};      // what they answered

  // Known once the cut that made it is settled.
  int id = -1;
  int place = 0;  // in the tree
  CutTree* cuts = nullptr;
};
struct Halves {
  Part upper, lower;
};
// Each thread keeps what it makes in blocks of its own.
using MadeHalves = tbb::enumerable_thread_specific<boost::container::deque<
    Halves, tbb::scalable_allocator<Halves>, boost::container::deque_options_t<boost::container::block_size<64>>>>;

// Finders are asked in the order of their set until one offers a cut, so those before it are known
// to have none. If B of A, B, C made the cut, A counts here, but not B or C. Without a cut, the
// whole set counts.
bool wasAsked(const Part& part, const Finder* finder) {
  const auto found = std::ranges::find(part.finders, part.cut.finder);
  return std::find(part.finders.begin(), found, finder) != found;
}

// The part may have been cut further ahead of its turn and then has no box of its own. Its low
// corner is that of its lowest piece, its high corner that of its highest: pieces from 0 to 2, 2
// to 4 and 4 to 8 give 0 to 8.
ZYNDoubleBox boundsOf(const Part& part) {
  const Part *lowest = &part, *highest = &part;
  while (lowest->halves) lowest = &lowest->halves->lower;
  while (highest->halves) highest = &highest->halves->upper;
  ZYNDoubleBox bounds = *lowest->box;
  bounds.hi = highest->box->hi;
  return bounds;
}

// Makes one box of it again.
void takeBackCuts(Part& part) {
  if (part.halves) {
    auto& [upper, lower] = *part.halves;
    // Both halves must be whole again before they can be joined, so this goes down to the last
    // pieces first. The emptied halves stay in the store of the pass, and nothing points to them
    // any more.
    takeBackCuts(upper);
    takeBackCuts(lower);
    part.box = std::move(lower.box);
    part.box->takeBack(*upper.box);
    part.halves = nullptr;
  }
  part.box->updateTagMask();
}

// Visits the boxes in turn; the parts of one that was cut come last. All cuts before it decide which finders a box
// gets, but that can nearly always be told long before its turn. So the cuts are made ahead of it, side by side, then
// settled one after the other, and taken back where other finders are asked in the end.
class CutPass {
 public:
  CutPass(const RefinementStrategy& strategy, int layerLevel, std::ostream* statistics, const CutWatcher& watch)
      : strategy_(strategy),
        settings_(settingsOf(strategy)),
        level_(layerLevel - 1),
        statistics_(statistics),
        watch_(watch),
        recent_(static_cast<std::size_t>(strategy.params[0])) {}

  LayerCut run(GridCutBoxes boxes);

 private:
  void cutAhead(Part& part, int generations);
  void cutOnce(Part& part);
  bool settle(Part& part);
  void ask(Part& part, FinderSet finders);
  Judgement judge(const BoxShare& box) const;
  float shareOfStart(std::int64_t cells) const { return static_cast<float>(cells) / static_cast<float>(cellsAtStart_); }
  void show(const Part& part, const Judgement& judgement, const Totals& before) const;

  const RefinementStrategy& strategy_;
  const FinderSettings settings_;
  const int level_;
  std::ostream* const statistics_;
  const CutWatcher& watch_;
  MadeHalves made_;
  Totals totals_;
  std::int64_t cellsAtStart_ = 0;
  RecentChanges recent_;
  int cuts_ = 0;
  // Once set it stays set, since `judge` includes the old value and `settle` stores the result.
  bool interrupted_ = false;
};

LayerCut CutPass::run(GridCutBoxes boxes) {
  std::vector<CutTree> cuts(boxes.size());
  std::vector<Part> first;
  for (std::size_t i = 0; i < boxes.size(); ++i) {
    boxes[i]->ensureId();
    const int id = boxes[i]->getId();
    Part& part = first.emplace_back(std::move(boxes[i]));
    part.id = id;
    part.cuts = &cuts[i];
    totals_.add(part.share);
  }
  // This also counts the boxes without fill, which `add` has left out. Later cuts change the
  // number by the filled ones alone.
  totals_.boxes = static_cast<std::int64_t>(boxes.size());
  cellsAtStart_ = totals_.cells;

  LayerCut result;
  std::vector<Part*> generation, next, unseen;
  // The pointers are taken once `first` is complete, because a growing vector moves its elements.
  for (Part& part : first) generation.push_back(&part);
  for (int settled = 0; !generation.empty(); ++settled, generation.swap(next), next.clear()) {
    unseen.clear();
    // A part that was cut ahead in an earlier generation already has its finders, and only the
    // others need work.
    std::ranges::copy_if(generation, std::back_inserter(unseen), [](Part* part) { return part->finders.empty(); });
    // At first the finders still change often, and what was made too far ahead is lost.
    const int generations = std::clamp(settled / 2, 4, 16);
    // The depth is 4 for the first ten generations, 10 at the twentieth and 16 from the
    // thirty-second on.
    inParallel(unseen.size(), [&](std::size_t i) { cutAhead(*unseen[i], generations); });
    for (Part* part : generation) {
      if (!settle(*part)) {
        part->cuts->setPiece(part->place, *part->box, part->id);
        result.boxes.push_back(std::move(part->box));
        continue;
      }
      auto& [upper, lower] = *part->halves;
      lower.place = part->cuts->cut(part->place, *part->cut.plane);
      upper.place = lower.place + 1;
      // The lower half goes on under the id of the box that was cut. The new id is drawn here and
      // not while cutting ahead, so cuts that are taken back use up none and the numbering follows
      // the order of settling.
      lower.id = part->id;
      upper.id = CutBox::nextId();
      lower.cuts = upper.cuts = part->cuts;
      next.insert(next.end(), {&upper, &lower});
    }
  }
  // Pieces can be linked only when each has its place in the tree. The trees are independent of
  // one another, so this runs in parallel.
  inParallel(cuts.size(), [&](std::size_t i) { cuts[i].linkPieces(); });
  result.boxCount = totals_.boxes;
  result.globalFillRatio = totals_.fillRatio();
  result.splitInterrupted = interrupted_;
  return result;
}

// A small box is cut to the end.
void CutPass::cutAhead(Part& part, int generations) {
  constexpr std::int64_t fewCells = 8'192;
  cutOnce(part);
  if (!part.halves) return;
  Part* const halves[] = {&part.halves->upper, &part.halves->lower};
  if (part.share.cells < fewCells) {
    // Below the limit the generations no longer matter: one task finishes the box, as its pieces
    // are too little work to share out. A larger box stops after the given number of generations,
    // this cut included.
    for (Part* half : halves) cutAhead(*half, generations);
  } else if (generations > 1) {
    inParallel(2, [&](std::size_t i) { cutAhead(*halves[i], generations - 1); });
  }
}

void CutPass::cutOnce(Part& part) {
  // This uses the totals as they stand now, which may differ when the turn of the part comes. The
  // finders are noted even if no cut follows, which marks the part as seen.
  part.finders = chooseFinders(judge(part.share));
  if (part.share.fillRatio > 0) part.cut = chooseCut(*part.box, part.finders, settings_);
  if (!part.cut.plane) return part.box->updateTagMask();
  auto upper = part.box->cutUnlinked(part.cut.position);
  // The box itself shrinks to the lower half, and the upper one is new. Halves are held by
  // pointer, which works because a deque does not move its elements when it grows at the end.
  part.halves = &made_.local().emplace_back(Part{std::move(upper)}, Part{std::move(part.box)});
}

bool CutPass::settle(Part& part) {
  if (part.share.fillRatio == 0) return false;
  const Judgement judgement = judge(part.share);
  interrupted_ = judgement.isInterrupted;
  // This has to come before the totals change: `cutOnce` judges the part again and must arrive at
  // the same finders.
  ask(part, chooseFinders(judgement));
  if (!part.halves) return false;
  const Totals before = totals_;
  totals_.add(part.share, -1);
  totals_.add(part.halves->lower.share);
  totals_.add(part.halves->upper.share);
  // Cuts by other finders do not count here. With 1,000 cells at the start, an end cut that saves
  // 5 adds -0.005.
  if (part.cut.finder == &endFinder) recent_.add(shareOfStart(totals_.cells - before.cells));
  ++cuts_;
  if (statistics_ || watch_) show(part, judgement, before);
  return true;
}

// Where the answer follows from what other finders said, nothing is read again.
void CutPass::ask(Part& part, FinderSet finders) {
  if (finders.data() == part.finders.data()) return;
  // This finds the first of the new finders that is not known to have failed. If C made the cut
  // after A and B had none, then asking B and C leads to C again, and the cut stands along with
  // those below it.
  const auto next = std::ranges::find_if_not(finders, [&](const Finder* finder) { return wasAsked(part, finder); });
  if (next != finders.end() && *next == part.cut.finder) return;
  takeBackCuts(part);
  part.cut = {};
  // The new finders have all been asked in vain, so the box stays whole.
  if (next == finders.end()) return;
  // The cuts had divided the box, so its signatures are computed again for the whole before a
  // finder reads them.
  part.box->computeSignatures();
  cutAhead(part, 1);
}

Judgement CutPass::judge(const BoxShare& box) const {
  return {.isFull = atLeastNearly(box.fillRatio, strategy_.fillRatio),
          .isAccepted = strategy_.acceptsBox(box.fillRatio, strategy_.fillRatio),
          .isInterrupted = interrupted_ || atLeastNearly(totals_.fillRatio(), strategy_.fillRatio),
          .isStalled = recent_.areBelow(strategy_.params[1]),
          .isSmall = atLeastNearly(strategy_.params[2], box.volume / totals_.volume)};
}

// Called after the totals have moved on, so the state before the cut comes in as `before`. The
// part must have been cut, since its finder and its halves are read.
void CutPass::show(const Part& part, const Judgement& judgement, const Totals& before) const {
  CutRecord cut{judgement};
  cut.level = level_;
  cut.number = cuts_;
  cut.boxes = totals_.boxes;
  cut.finder = part.cut.finder->name;
  cut.box = part.id;
  cut.fillRatio = part.share.fillRatio;
  cut.globalFillRatio = before.fillRatio();
  cut.target = strategy_.fillRatio;
  cut.cellsBefore = before.cells;
  cut.changeSinceStart = totals_.cells - cellsAtStart_;
  cut.change = totals_.cells - before.cells;
  cut.relativeChange = static_cast<float>(cut.change) / static_cast<float>(before.cells);
  cut.reduction = shareOfStart(totals_.cells);
  cut.changeShare = shareOfStart(cut.change);
  cut.recentChange = recent_.mean();
  // A box of 100 cells with a fill ratio of 0.8 has 20 empty ones.
  cut.emptyCells = part.share.cells * (1 - part.share.fillRatio);
  cut.emptyShare = cut.emptyCells / cellsAtStart_;
  cut.averageVolume = before.volume / before.boxes;
  cut.relativeVolume = part.share.volume / cut.averageVolume;
  cut.volumeShare = part.share.volume / before.volume;
  if (watch_) watch_({boundsOf(part.halves->upper), cut.finder, cut.fillRatio, cut.relativeVolume});
  if (!statistics_) return;
  for (const auto& [name, value] : columnsOf(cut)) *statistics_ << value << ',';
  *statistics_ << '\n';
}

}  // namespace

LayerCut cutBoxes(GridCutBoxes boxes, const RefinementStrategy& strategy, int layerLevel, std::ostream* statistics,
                  const CutWatcher& watch) {
  return CutPass(strategy, layerLevel, statistics, watch).run(std::move(boxes));
}

void writeStatisticsHeader(std::ostream& statistics) {
  for (const auto& [name, value] : columnsOf({})) statistics << name << ',';
  statistics << '\n';
}
