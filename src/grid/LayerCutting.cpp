/*
 * Splits boxes generation by generation until no box yields a proposal. Each box is searched ahead
 * in parallel, then settled in order against the running sums, and only then cut, again in
 * parallel, with its two parts going into the next generation. The sums, the recent changes and
 * the flag of interruption are written only in the serial steps, so the tasks may read them
 * without locks. Boxes that stay uncut go to the result, and the cut tree of each first box links
 * its pieces at the end.
 */
#include "grid/LayerCutting.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <ostream>
#include <span>
#include <string>
#include <tuple>
#include <utility>

#include "base/NearlyEqual.h"
#include "base/TaskPool.h"
#include "files/NumberText.h"
#include "grid/CutTree.h"
#include "grid/GeomBoxCutting.h"
#include "grid/RefinementStrategy.h"

GridCutBoxes makeCutBoxes(const TaggedCells& cells, const std::vector<ZYNDoubleBox>& boxes) {
  GridCutBoxes made =
      inParallel(boxes.size(), [&](std::size_t i) { return std::make_unique<GridCutBox>(cells, boxes[i]); });
  // Numbers are given after the parallel part, in the order of the boxes, whichever task finished
  // first.
  for (const auto& box : made) box->ensureId();
  return made;
}

namespace {

// Of the boxes that are not covered.
struct Totals {
  double filledVolume = 0, volume = 0;
  std::int64_t cells = 0, boxes = 0;

  // A cut takes the box out with -1 and adds its parts. If a volume of 8, half full, falls into a
  // full and an empty half, the filled volume stays 4, the volume drops from 8 to 4 and the fill
  // ratio rises from 0.5 to 1.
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
  // The count must not be zero, as each addition divides by it. Unused places hold -1, so the mean
  // stays strongly negative until the ring has gone round once: with 4 places and one change of
  // -0.02 it is -0.755.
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

// What is known of a box before it is cut, and of the cut.
struct CutRecord {
  int level = 0, number = 0;
  std::int64_t boxes = 0;
  const char* finder = "";
  int box = 0;
  double fillRatio = 0, globalFillRatio = 0, target = 0;
  bool isFull = false, isAccepted = false, isInterrupted = false;
  std::int64_t cellsBefore = 0, changeSinceStart = 0, change = 0;
  float relativeChange = 0, reduction = 0, changeShare = 0;
  double recentChange = 0;
  bool isStalled = false;
  double emptyCells = 0, emptyShare = 0, averageVolume = 0, relativeVolume = 0, volumeShare = 0;
  bool isSmall = false;
};

// The header and the rows both come from here, so that names and values cannot get out of step.
// The empty pairs give blank columns.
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

// The order of the tests matters: a stalled or small box gets only the end finders, however full
// it is. Otherwise, with a target of 0.8 and 0.82 reached overall, a box at 0.9 gets the end and
// mask finders, and one at 0.6 all of them.
FinderSet chooseFinders(const CutRecord& cut) {
  if (cut.isStalled || cut.isSmall) return endFinders;
  if (cut.isInterrupted && cut.isFull) return endAndMaskFinders;
  if (!cut.isInterrupted && cut.isAccepted) return findersWithoutInflection;
  return allFinders;
}

FinderSettings settingsOf(const RefinementStrategy& strategy) {
  FinderSettings settings;
  settings.refinementRatio = strategy.refinementRatio;
  // Clamped as a double first, since a conversion to int beyond its range is undefined.
  settings.maskChangeMargin = static_cast<int>(std::clamp(strategy.params[5], 0.0, 1e9));
  return settings;
}

// A box whose turn comes.
struct Visit {
  std::unique_ptr<GridCutBox> box;
  int id = -1;
  BoxShare share;
  CutTree* cuts = nullptr;  // of the first box that it comes from
  int part = 0;             // there

  // What the finders propose, and what its parts would add to the sums.
  FinderSet finders{};
  std::optional<ChosenCut> proposal{};
  BoxShare lower{}, upper{};

  // Once it is settled that it is cut: where its parts stand in the next generation, and what makes them known.
  int next = -1;
  int lowerPart = 0, upperId = 0;
};

// Visits the boxes in turn; the parts of one that was cut come last. Whether a box is cut depends on all cuts before
// it, but only through sums, and the slabs of a box tell what its parts add to them. So the cuts of a generation are
// settled one after the other and then made side by side.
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
  bool settle(Visit& visit);
  void makeCut(Visit& visit, Visit& upper, Visit& lower) const;
  CutRecord measure(const BoxShare& box) const;
  void searchAhead(Visit& visit) const;
  void search(Visit& visit, FinderSet finders) const;
  void noteCut(CutRecord& cut, const Visit& visit);

  const RefinementStrategy& strategy_;
  const FinderSettings settings_;
  const int level_;
  std::ostream* const statistics_;
  const CutWatcher& watch_;
  Totals totals_;
  std::int64_t cellsAtStart_ = 0;
  RecentChanges recent_;
  int cuts_ = 0;
  bool interrupted_ = false;
};

LayerCut CutPass::run(GridCutBoxes boxes) {
  // Visits point into this vector, so it must keep its size.
  std::vector<CutTree> cuts(boxes.size());
  std::vector<Visit> visits, parts;
  for (std::size_t i = 0; i < boxes.size(); ++i) {
    const BoxShare share = boxes[i]->getShare();
    totals_.add(share);
    boxes[i]->ensureId();
    const int id = boxes[i]->getId();
    visits.push_back({std::move(boxes[i]), id, share, &cuts[i], 0});
  }
  totals_.boxes = static_cast<std::int64_t>(boxes.size());
  cellsAtStart_ = totals_.cells;
  // Needs the complete sums and the number of cells at the start, by which the measuring divides.
  inParallel(visits.size(), [&](std::size_t i) { searchAhead(visits[i]); });

  // The vectors only grow: a core waits long for what another one has written, so each visit is left to the task that
  // makes its box.
  LayerCut result;
  int count = static_cast<int>(visits.size()), partCount = 0;
  // Only the first visits, as many as the count says, are alive; what stands behind them is left
  // over from a larger generation.
  for (; count > 0; std::swap(visits, parts), count = std::exchange(partCount, 0)) {
    const std::span generation = std::span(visits).first(count);
    for (Visit& visit : generation) {
      if (!settle(visit)) continue;
      // Several visits may share a tree, and numbers are handed out in turn, so both happen here
      // and not in the tasks.
      visit.lowerPart = visit.cuts->cut(visit.part, visit.proposal->plane);
      visit.upperId = CutBox::nextId();
      // Each cut takes two neighbouring places, the upper part first: the third cut gets 4 and 5,
      // and the count becomes 6.
      visit.next = std::exchange(partCount, partCount + 2);
    }
    // Before the tasks start, as they write into these places and a later growth would move them.
    if (std::ssize(parts) < partCount) parts.resize(partCount);
    inParallel(generation.size(), [&](std::size_t i) {
      Visit& visit = visits[i];
      visit.next < 0 ? visit.box->updateTagMask() : makeCut(visit, parts[visit.next], parts[visit.next + 1]);
    });
    for (Visit& visit : generation) {
      if (visit.next >= 0) continue;
      visit.cuts->setPiece(visit.part, *visit.box);
      result.boxes.push_back(std::move(visit.box));
    }
  }
  inParallel(cuts.size(), [&](std::size_t i) { cuts[i].linkPieces(); });
  result.boxCount = totals_.boxes;
  result.globalFillRatio = totals_.fillRatio();
  result.splitInterrupted = interrupted_;
  return result;
}

void CutPass::makeCut(Visit& visit, Visit& upper, Visit& lower) const {
  auto piece = visit.box->cutUnlinked(visit.proposal->position, visit.upperId);
  // The whole visit is assigned anew, because the place may hold one of an earlier generation,
  // whose proposal and next place must not survive.
  upper = {std::move(piece), visit.upperId, visit.upper, visit.cuts, visit.lowerPart + 1};
  lower = {std::move(visit.box), visit.id, visit.lower, visit.cuts, visit.lowerPart};
  searchAhead(upper);
  searchAhead(lower);
}

// With the finders that would be asked now. When its turn comes, they are nearly always the same.
void CutPass::searchAhead(Visit& visit) const {
  if (visit.share.fillRatio > 0) search(visit, chooseFinders(measure(visit.share)));
}

// Decides on a box with the sums as they are now. The proposal from the search ahead is kept if
// the same set of finders would be asked, or if it came from the end finder; otherwise the search
// is repeated.
bool CutPass::settle(Visit& visit) {
  if (visit.share.fillRatio == 0) return false;
  CutRecord record = measure(visit.share);
  interrupted_ = record.isInterrupted;
  const FinderSet finders = chooseFinders(record);
  const bool holdsForAll = visit.proposal && visit.proposal->finder == &endFinder;  // which every set begins with
  if (!holdsForAll && finders.data() != visit.finders.data()) search(visit, finders);
  if (!visit.proposal) return false;
  // Before the cut is noted, which takes the change from the difference between these sums and the
  // cells in the record.
  totals_.add(visit.share, -1);
  totals_.add(visit.lower);
  totals_.add(visit.upper);
  noteCut(record, visit);
  return true;
}

CutRecord CutPass::measure(const BoxShare& box) const {
  CutRecord cut{.level = level_, .fillRatio = box.fillRatio, .target = strategy_.fillRatio};
  cut.globalFillRatio = totals_.fillRatio();
  // Once a settled box has found the target reached, it counts as reached for the rest of the
  // pass, even if the overall ratio falls again.
  cut.isInterrupted = interrupted_ || atLeastNearly(cut.globalFillRatio, cut.target);
  cut.isFull = atLeastNearly(cut.fillRatio, cut.target);
  cut.isAccepted = strategy_.acceptsBox(cut.fillRatio, cut.target);
  cut.isStalled = recent_.areBelow(strategy_.params[1]);
  cut.cellsBefore = totals_.cells;
  cut.emptyCells = box.cells * (1 - cut.fillRatio);
  cut.emptyShare = cut.emptyCells / cellsAtStart_;
  cut.averageVolume = totals_.volume / totals_.boxes;
  cut.relativeVolume = box.volume / cut.averageVolume;
  cut.volumeShare = box.volume / totals_.volume;
  cut.isSmall = atLeastNearly(strategy_.params[2], cut.volumeShare);
  return cut;
}

void CutPass::search(Visit& visit, FinderSet finders) const {
  visit.finders = finders;
  visit.proposal = chooseCut(*visit.box, finders, settings_);
  // The parts are measured without cutting, so that the sums can be brought up to date before the
  // box itself is touched.
  if (visit.proposal) std::tie(visit.lower, visit.upper) = visit.box->sharesAfter(visit.proposal->position);
}

// Needed without statistics too, since the recent changes steer later choices. With 10000 cells at
// the start and a drop from 8000 to 7600, the change is -400, its share -0.04, the relative change
// -0.05 and the reduction 0.76.
void CutPass::noteCut(CutRecord& cut, const Visit& visit) {
  const Finder& finder = *visit.proposal->finder;
  cut.change = totals_.cells - cut.cellsBefore;
  cut.changeShare = static_cast<float>(cut.change) / static_cast<float>(cellsAtStart_);
  if (&finder == &endFinder) recent_.add(cut.changeShare);
  ++cuts_;
  if (watch_) {
    ZYNDoubleBox piece = *visit.box;
    // The watcher sees the upper part, from the plane to the old upper face.
    piece.lo[visit.proposal->plane.axis] = visit.proposal->plane.position;
    watch_({piece, finder.name, cut.fillRatio, cut.relativeVolume});
  }
  if (!statistics_) return;
  cut.number = cuts_;
  cut.boxes = totals_.boxes;
  cut.finder = finder.name;
  cut.box = visit.id;
  cut.changeSinceStart = totals_.cells - cellsAtStart_;
  cut.relativeChange = static_cast<float>(cut.change) / static_cast<float>(cut.cellsBefore);
  cut.reduction = static_cast<float>(totals_.cells) / static_cast<float>(cellsAtStart_);
  cut.recentChange = recent_.mean();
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
