#include "smartparts/SectionCut.h"

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <optional>
#include <set>

namespace {

constexpr int open = -1, solid = 0;  // what a cell holds, or the number of a filled hole

// The lines along which one axis is cut, in ascending order: both ends, and the edges of the holes between them.
class CutLines {
 public:
  CutLines(int axis, double low, double high, double tolerance, std::span<const HoleCut> holes)
      : low_(low), high_(high), tolerance_(tolerance) {
    std::set<double> lines{low, high};
    for (const HoleCut& hole : holes) {
      for (const double edge : {hole.low[axis], hole.low[axis] + hole.size[axis]}) {
        if (!(edge > low - tolerance && edge < high + tolerance)) continue;
        const auto near = lines.lower_bound(edge - tolerance);
        if (near == lines.end() || *near > edge + tolerance) lines.insert(edge);
      }
    }
    lines_.assign(lines.begin(), lines.end());
  }

  int countCells() const { return static_cast<int>(lines_.size()) - 1; }
  double at(int line) const { return lines_[static_cast<std::size_t>(line)]; }

  // The cells that a hole covers: from the first one on, up to the second. None for a hole without lines of its own.
  struct Range {
    int first, end;
  };
  std::optional<Range> cellsOf(double low, double size) const {
    const int first = find(low), end = find(low + size);
    return first >= 0 && end > first ? std::optional(Range{first, end}) : std::nullopt;
  }

 private:
  int find(double edge) const {
    if (edge <= low_ + tolerance_) return 0;
    if (edge >= high_ - tolerance_) return countCells();
    const auto near = std::ranges::lower_bound(lines_, edge - tolerance_);
    return near != lines_.end() && *near <= edge + tolerance_ ? static_cast<int>(near - lines_.begin()) : -1;
  }

  double low_, high_, tolerance_;
  std::vector<double> lines_;
};

// The cells of the bands, one after the other. Each holds what the last hole there has put into it.
class Bands {
 public:
  Bands(int run, int band, const std::array<CutLines, 2>& lines, std::span<const HoleCut> holes)
      : cells_(static_cast<std::size_t>(lines[run].countCells())),
        entering_(static_cast<std::size_t>(lines[band].countCells())) {
    for (const HoleCut& hole : holes) {
      const auto along = lines[run].cellsOf(hole.low[run], hole.size[run]);
      const auto across = lines[band].cellsOf(hole.low[band], hole.size[band]);
      if (!along || !across) continue;
      const int content = hole.fill == 0 ? open : hole.fill;
      entering_[static_cast<std::size_t>(across->first)].push_back(static_cast<int>(covers_.size()));
      covers_.push_back({*along, across->end, content});
    }
  }

  const std::vector<int>& cellsOfNext() {
    std::erase_if(present_, [this](int cover) { return covers_[static_cast<std::size_t>(cover)].lastBand <= next_; });
    const std::vector<int>& entering = entering_[static_cast<std::size_t>(next_)];
    const auto middle = static_cast<std::ptrdiff_t>(present_.size());
    present_.insert(present_.end(), entering.begin(), entering.end());
    std::inplace_merge(present_.begin(), present_.begin() + middle, present_.end());
    std::ranges::fill(cells_, solid);
    for (const int cover : present_) {
      const auto& [along, lastBand, content] = covers_[static_cast<std::size_t>(cover)];
      std::fill(cells_.begin() + along.first, cells_.begin() + along.end, content);
    }
    ++next_;
    return cells_;
  }

 private:
  struct Cover {
    CutLines::Range along;
    int lastBand;  // the first one that it does not reach
    int content;
  };
  std::vector<int> cells_;
  std::vector<Cover> covers_;               // in the order of the holes
  std::vector<std::vector<int>> entering_;  // by band, those that begin there
  std::vector<int> present_;                // in the band, in the order of the holes
  int next_ = 0;
};

}  // namespace

std::vector<Section> cutIntoSections(std::array<double, 2> low, std::array<double, 2> high,
                                     std::span<const HoleCut> holes) {
  const double tolerance = std::min(high[0] - low[0], high[1] - low[1]) * 0.0001;
  std::vector<HoleCut> cuts;
  std::ranges::copy_if(holes, std::back_inserter(cuts),
                       [=](const HoleCut& hole) { return hole.size[0] > tolerance && hole.size[1] > tolerance; });
  const std::array<CutLines, 2> lines{CutLines(0, low[0], high[0], tolerance, cuts),
                                      CutLines(1, low[1], high[1], tolerance, cuts)};
  const int run = lines[0].countCells() >= lines[1].countCells() ? 0 : 1, band = 1 - run;

  std::vector<Section> sections;
  const auto addBand = [&](const std::vector<int>& cells, int first, int end) {
    for (std::size_t from = 0, to; from < cells.size(); from = to) {
      to = from;
      while (to < cells.size() && cells[to] == cells[from]) ++to;
      if (cells[from] == open) continue;
      Section section{{}, {}, cells[from], band == 0 ? end : 0};
      section.low[run] = lines[run].at(static_cast<int>(from));
      section.high[run] = lines[run].at(static_cast<int>(to));
      section.low[band] = lines[band].at(first);
      section.high[band] = lines[band].at(end);
      sections.push_back(section);
    }
  };
  Bands bands(run, band, lines, cuts);
  std::vector<int> cells = bands.cellsOfNext();
  int first = 0;
  const int count = lines[band].countCells();
  for (int next = 1; next < count; ++next) {
    const std::vector<int>& following = bands.cellsOfNext();
    if (following == cells) continue;
    addBand(cells, first, next);
    cells = following;
    first = next;
  }
  addBand(cells, first, count);
  return sections;
}
