/*
 * Keeps a byte of tags for each cell of several member boxes and counts the tagged cells slab by
 * slab along the three axes. The constructor turns member boxes into ranges of cells between grid
 * lines and indexes them; addTags marks cells, and taggedRegionsIn finds the parts worth counting.
 * Counting adds packed numbers for runs of equal cells, so that long uniform rows cost little.
 */
#include "grid/TaggedCells.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <new>
#include <utility>

#include "base/NearlyEqual.h"

namespace {

ZYNDoubleBox boxOf(const ZYNIntBox& cells) {
  ZYNDoubleBox box;
  std::ranges::copy(cells.lo, box.lo.begin());
  std::ranges::copy(cells.hi, box.hi.begin());
  return box;
}

}  // namespace

TaggedCells::TaggedCells(std::array<std::vector<double>, 3> lines, const std::vector<ZYNDoubleBox>& members)
    : lines_(std::move(lines)) {
  std::vector<ZYNDoubleBox> boxes;
  // The index is built in the order of members_, so what it finds can be used as positions there.
  for (const ZYNDoubleBox& box : members) boxes.push_back(boxOf(members_.emplace_back(cellsOf(box)).cells));
  index_ = BoxIndex(boxes);
}

namespace {

struct Bracket {
  int below, above;  // the same line where the search starts at the last one
};

// The neighbouring lines around a position, from the line `first` on. A line at the position is `below`, unless it is
// the last one.
Bracket bracket(const std::vector<double>& lines, int first, double position) {
  const int last = static_cast<int>(lines.size()) - 1;
  const auto next = lines.begin() + std::min(first + 1, last);
  const auto above = std::partition_point(
      next, lines.begin() + last, [position](double line) { return line <= position || nearlyEqual(line, position); });
  const int index = static_cast<int>(above - lines.begin());
  return {std::max(index - 1, first), index};
}

}  // namespace

int TaggedCells::lineAt(int axis, double position) const {
  const std::vector<double>& lines = lines_[axis];
  if (lines.empty()) return -1;
  const auto [below, above] = bracket(lines, 0, position);
  // Both have to be tried, since a match with the last line is `above`.
  for (const int line : {below, above}) {
    if (nearlyEqual(lines[line], position)) return line;
  }
  return -1;
}

ZYNIntBox TaggedCells::cellsOf(const ZYNDoubleBox& box) const {
  std::array<int, 3> lo{}, hi{};
  for (int axis = 0; axis < 3; ++axis) {
    const std::vector<double>& lines = lines_[axis];
    // Fewer than two lines enclose no cell, so the range stays empty.
    if (lines.size() < 2) continue;
    const Bracket low = bracket(lines, 0, box.lo[axis]);
    lo[axis] = nearlyEqual(lines[low.above], box.lo[axis]) ? low.above : low.below;
    const Bracket high = bracket(lines, lo[axis], box.hi[axis]);
    hi[axis] = nearlyEqual(lines[high.below], box.hi[axis]) ? high.below : high.above;
  }
  return {lo[0], hi[0], lo[1], hi[1], lo[2], hi[2], 0, 3};
}

std::uint8_t* TaggedCells::Member::row(int y, int z) const {
  const auto [nx, ny, nz] = cells.getExtents();
  // Tags lie row after row along x, then y, then z, counted from the member's own low corner. The
  // wide type keeps the product from overflowing an int.
  const std::size_t plane = z - cells.lo[2];
  return tags.get() + (plane * ny + (y - cells.lo[1])) * nx;
}

std::vector<TaggedCells::Region> TaggedCells::membersIn(const ZYNIntBox& box) const {
  std::vector<Region> regions;
  for (const std::size_t member : index_.findMeeting(boxOf(box))) {
    Region region{member, members_[member].cells};
    // What the index finds is cut down to the shared cells, and members that share none are
    // dropped.
    if (box.clipInto(region.cells)) regions.push_back(std::move(region));
  }
  return regions;
}

namespace {

constexpr int tagsAtOnce = 8;

}  // namespace

// A cell that lies in several members is tagged in each of them.
void TaggedCells::addTags(const ZYNIntBox& cells, std::uint8_t tags) {
  if (tags == 0) return;
  for (const auto& [index, window] : membersIn(cells)) {
    Member& member = members_[index];
    if (member.tags) {
      // Grows to the box around everything tagged so far; cells outside it are still 0.
      member.tagged.uniteWith(window);
    } else {
      // Memory that is 0 without being written: most of it never is.
      member.tags.reset(static_cast<std::uint8_t*>(std::calloc(member.cells.volume() + tagsAtOnce, 1)));
      if (!member.tags) throw std::bad_alloc();
      member.tagged = window;
    }
    const int from = window.lo[0] - member.cells.lo[0], to = window.hi[0] - member.cells.lo[0];
    for (int z = window.lo[2]; z < window.hi[2]; ++z) {
      for (int y = window.lo[1]; y < window.hi[1]; ++y) {
        std::uint8_t* const row = member.row(y, z);
        for (int x = from; x < to; ++x) row[x] |= tags;
      }
    }
  }
}

std::vector<TaggedCells::Region> TaggedCells::taggedRegionsIn(const ZYNIntBox& box) const {
  std::vector<Region> regions = membersIn(box);
  std::erase_if(regions, [this](Region& region) {
    const Member& member = members_[region.member];
    return !member.tags || !member.tagged.clipInto(region.cells);
  });
  return regions;
}

namespace {

// The six numbers of a SlabCount side by side, so that a cell is counted with one addition of 16 bytes. None of them
// can exceed `mostCellsAtOnce`.
constexpr int packedBits = 21;
struct Packed {
  std::array<std::uint64_t, 2> words{};

  Packed& operator+=(const Packed& other) {
    words[0] += other.words[0];
    words[1] += other.words[1];
    return *this;
  }
  // A number that drops below 0 borrows from its neighbour. The running sum over the columns pays
  // that back, as unsigned arithmetic wraps around.
  Packed& operator-=(const Packed& other) {
    words[0] -= other.words[0];
    words[1] -= other.words[1];
    return *this;
  }
  Packed operator*(std::uint64_t count) const { return {{words[0] * count, words[1] * count}}; }
};
// Keeps a full count from carrying into the next number.
static_assert(TaggedCells::mostCellsAtOnce < 1 << packedBits);

constexpr std::array<Packed, 256> packedTags = [] {
  std::array<Packed, 256> packed{};
  for (unsigned tags = 0; tags < packed.size(); ++tags) {
    const std::uint64_t numbers[] = {(tags & refineAny) != 0, tags & 1,      tags >> 1 & 1,
                                     tags >> 2 & 1,           tags >> 3 & 1, tags >> 4 & 1};
    // Tags 5 set bits 0 and 2, so the second number of word 0 and the first of word 1 become 1.
    for (int i = 0; i < 6; ++i) packed[tags].words[i / 3] |= numbers[i] << i % 3 * packedBits;
  }
  return packed;
}();

void unpackInto(SlabCount* slabs, const Packed* packed, int count) {
  for (int slab = 0; slab < count; ++slab) {
    const auto number = [words = packed[slab].words](int i) {
      return words[i / 3] >> i % 3 * packedBits & ((1 << packedBits) - 1);
    };
    slabs[slab] += {number(0), {number(1), number(2), number(3), number(4), number(5)}};
  }
}

// The end of the run of equal tags that begins at `begin`. Eight tags are read at once, also beyond the row.
int endOfRun(const std::uint8_t* tags, int begin, int cells) {
  static_assert(std::endian::native == std::endian::little);
  // Repeats the tag in all eight bytes, so that xor leaves 0 where the cells are equal.
  const std::uint64_t same = tags[begin] * 0x0101010101010101u;
  for (int x = begin; x < cells; x += tagsAtOnce) {
    std::uint64_t read;
    std::memcpy(&read, tags + x, tagsAtOnce);
    // The lowest differing byte is the first differing cell. Tags 3, 3, 1 give a lowest set bit of
    // 17, and 17 / 8 = 2. It can lie beyond the row, hence the limit.
    if (read != same) return std::min(x + std::countr_zero(read ^ same) / 8, cells);
  }
  return cells;
}

// Adds each run of equal cells in a row at the column where it begins, and takes it away where it ends. Answers the sum
// of the row.
Packed countRow(const std::uint8_t* tags, int cells, Packed* changes) {
  Packed sum;
  for (int x = 0; x < cells;) {
    const int begin = std::exchange(x, endOfRun(tags, x, cells));
    if (tags[begin] == 0) continue;
    const Packed& cell = packedTags[tags[begin]];
    // The row 0 0 5 5 5 0 adds the cell at column 2, subtracts it at 5 and answers three times the
    // cell. A run that reaches the end subtracts at `cells`, so `changes` needs one entry more
    // than the row.
    changes[begin] += cell;
    changes[x] -= cell;
    sum += cell * (x - begin);
  }
  return sum;
}

}  // namespace

GridSignatures emptySlabs(const ZYNIntBox& box) {
  GridSignatures slabs;
  for (int axis = 0; axis < 3; ++axis) slabs[axis].resize(box.getExtents()[axis]);
  return slabs;
}

GridSignatures TaggedCells::signatureOfSubBox(const Region& part) const {
  GridSignatures slabs = emptySlabs(part.cells);
  addSignatureOfSubBox(part, part.cells, slabs);
  return slabs;
}

// The part has to lie inside both its member and the box, its member must have tags, and it may
// hold at most mostCellsAtOnce cells, or the packed numbers overflow.
void TaggedCells::addSignatureOfSubBox(const Region& part, const ZYNIntBox& box, GridSignatures& slabs) const {
  const Member& member = members_[part.member];
  const auto extents = part.cells.getExtents();
  const auto [nx, ny, nz] = extents;
  std::vector<Packed, tbb::scalable_allocator<Packed>> packed(std::size_t{1} + nx + ny + nz);
  Packed* const columns = packed.data();
  Packed* const rows = columns + nx + 1;  // one column more, where the last runs end
  Packed* const planes = rows + ny;

  const std::size_t toNextRow = member.cells.getExtents()[0];
  const int firstColumn = part.cells.lo[0] - member.cells.lo[0];
  for (int z = 0; z < nz; ++z) {
    const std::uint8_t* row = member.row(part.cells.lo[1], part.cells.lo[2] + z) + firstColumn;
    for (int y = 0; y < ny; ++y, row += toNextRow) {
      __builtin_prefetch(row + 8 * toNextRow);  // rows lie too far apart for the processor to foresee them
      const Packed sum = countRow(row, nx, columns);
      rows[y] += sum;
      planes[z] += sum;
    }
  }
  // Summing the changes gives each column its count: after +c at 2 and -c at 5, columns 2 to 4
  // hold c.
  for (int x = 1; x < nx; ++x) columns[x] += columns[x - 1];
  const Packed* const counts[] = {columns, rows, planes};
  for (int axis = 0; axis < 3; ++axis) {
    // The slabs are numbered from the low side of the box, so the part's counts are shifted to
    // where it begins.
    unpackInto(slabs[axis].data() + (part.cells.lo[axis] - box.lo[axis]), counts[axis], extents[axis]);
  }
}
