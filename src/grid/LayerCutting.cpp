#include "grid/LayerCutting.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <numeric>
#include <ostream>
#include <string>
#include <utility>

#include "base/NearlyEqual.h"
#include "base/TaskPool.h"
#include "files/NumberText.h"
#include "grid/GeomBoxCutting.h"
#include "grid/RefinementStrategy.h"

GridCutBoxes makeCutBoxes(const TaggedCells& cells, const std::vector<ZYNDoubleBox>& boxes) {
  GridCutBoxes made =
      inParallel(boxes.size(), [&](std::size_t i) { return std::make_unique<GridCutBox>(cells, boxes[i]); });
  for (const auto& box : made) box->ensureId();
  return made;
}

namespace {

// Of the boxes that are not covered.
struct Totals {
  double filledVolume = 0, volume = 0;
  std::int64_t cells = 0, boxes = 0;

  void add(const GridCutBox& box, int sign = 1) {
    if (box.hasMark(CutBox::covered)) return;
    filledVolume += sign * box.getFillRatio() * box.volume();
    volume += sign * box.volume();
    cells += sign * box.getCells().volume();
    boxes += sign;
  }
  double fillRatio() const { return filledVolume / volume; }
};

// By which share of all cells the last end cuts have changed their number.
class RecentChanges {
 public:
  explicit RecentChanges(std::size_t count) : changes_(count, -1.0) {}

  void add(double change) {
    changes_[next_] = change;
    next_ = (next_ + 1) % changes_.size();
    full_ |= next_ == 0;
  }
  double mean() const { return std::accumulate(changes_.begin(), changes_.end(), 0.0) / changes_.size(); }
  bool areBelow(double threshold) const { return full_ && atLeastNearly(threshold, std::abs(mean())); }

 private:
  std::vector<double> changes_;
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

FinderSet chooseFinders(const CutRecord& cut) {
  if (cut.isStalled || cut.isSmall) return endFinders;
  if (cut.isInterrupted && cut.isFull) return endAndMaskFinders;
  if (!cut.isInterrupted && cut.isAccepted) return findersWithoutInflection;
  return allFinders;
}

FinderSettings settingsOf(const RefinementStrategy& strategy) {
  FinderSettings settings;
  settings.refinementRatio = strategy.refinementRatio;
  settings.maskChangeMargin = static_cast<int>(std::clamp(strategy.params[5], 0.0, 1e9));
  return settings;
}

// Visits the boxes in turn; the parts of one that was cut come last.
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
  CutRecord measure(const GridCutBox& box) const;
  std::unique_ptr<GridCutBox> cut(GridCutBox& box);
  void noteCut(CutRecord& cut, const GridCutBox& box, const Finder& finder);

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
  LayerCut result;
  for (const auto& box : boxes) totals_.add(*box);
  totals_.boxes = static_cast<std::int64_t>(boxes.size());
  cellsAtStart_ = totals_.cells;
  std::deque<std::unique_ptr<GridCutBox>> pending(std::make_move_iterator(boxes.begin()),
                                                  std::make_move_iterator(boxes.end()));
  while (!pending.empty()) {
    std::unique_ptr<GridCutBox> box = std::move(pending.front());
    pending.pop_front();
    if (std::unique_ptr<GridCutBox> piece = box->hasMark(CutBox::covered) ? nullptr : cut(*box)) {
      pending.push_back(std::move(piece));
      pending.push_back(std::move(box));
    } else {
      box->updateTagMask();
      result.boxes.push_back(std::move(box));
    }
  }
  result.boxCount = totals_.boxes;
  result.globalFillRatio = totals_.fillRatio();
  result.splitInterrupted = interrupted_;
  return result;
}

CutRecord CutPass::measure(const GridCutBox& box) const {
  CutRecord cut{.level = level_, .fillRatio = box.getFillRatio(), .target = strategy_.fillRatio};
  cut.globalFillRatio = totals_.fillRatio();
  cut.isInterrupted = interrupted_ || atLeastNearly(cut.globalFillRatio, cut.target);
  cut.isFull = atLeastNearly(cut.fillRatio, cut.target);
  cut.isAccepted = strategy_.acceptsBox(box, cut.target);
  cut.isStalled = recent_.areBelow(strategy_.params[1]);
  cut.cellsBefore = totals_.cells;
  cut.emptyCells = box.getCells().volume() * (1 - cut.fillRatio);
  cut.emptyShare = cut.emptyCells / cellsAtStart_;
  cut.averageVolume = totals_.volume / totals_.boxes;
  cut.relativeVolume = box.volume() / cut.averageVolume;
  cut.volumeShare = box.volume() / totals_.volume;
  cut.isSmall = atLeastNearly(strategy_.params[2], cut.volumeShare);
  return cut;
}

std::unique_ptr<GridCutBox> CutPass::cut(GridCutBox& box) {
  CutRecord record = measure(box);
  interrupted_ = record.isInterrupted;
  const std::optional<ChosenCut> chosen = chooseCut(box, chooseFinders(record), settings_);
  if (!chosen) return nullptr;
  const Totals before = totals_;
  totals_.add(box, -1);
  std::unique_ptr<GridCutBox> piece = box.cut(chosen->position);
  if (!piece) {
    totals_ = before;
    return nullptr;
  }
  totals_.add(box);
  totals_.add(*piece);
  noteCut(record, box, *chosen->finder);
  if (watch_) watch_({*piece, chosen->finder->name, record.fillRatio, record.relativeVolume});
  return piece;
}

void CutPass::noteCut(CutRecord& cut, const GridCutBox& box, const Finder& finder) {
  cut.change = totals_.cells - cut.cellsBefore;
  cut.changeShare = static_cast<float>(cut.change) / static_cast<float>(cellsAtStart_);
  if (&finder == &endFinder) recent_.add(cut.changeShare);
  ++cuts_;
  if (!statistics_) return;
  cut.number = cuts_;
  cut.boxes = totals_.boxes;
  cut.finder = finder.name;
  cut.box = box.getId();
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
