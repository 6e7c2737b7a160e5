// The cells of one grid layer and what they ask for: the layer's grid lines, and the tags of the cells that lie in a
// member, one of the boxes that the layer refines. The tagging writes them on one thread; then they are only read.
// No cell takes memory, however fine the grid is: tags are kept as boxes. A cell in two members counts twice.
//
// Ranges of cells are half-open: from the line `lo` to the line `hi` on each axis.
#pragma once

#include <tbb/scalable_allocator.h>

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "base/ZYNBox.h"
#include "grid/BoxIndex.h"
#include "gridding/TagTree.h"

enum TagBit : std::uint8_t {
  refineX = 1,
  refineY = 2,
  refineZ = 4,
  refineAny = 7,  // cells with any of these are what the boxes are cut for
  keepUncut = 8   // not to be separated from its neighbours
};
constexpr std::uint8_t tagBitOfAxis(int axis) { return 1 << axis; }

// The tags in one slab, the cells of a box with the same index on one axis. Counts can be subtracted, a mask cannot.
struct SlabCount {
  std::uint64_t refined = 0;               // cells with any bit of `refineAny`
  std::array<std::uint64_t, 5> withBit{};  // cells with each bit

  SlabCount() = default;
  SlabCount(std::uint8_t tags, std::uint64_t cells) : refined((tags & refineAny) != 0 ? cells : 0) {
    for (std::size_t bit = 0; bit < withBit.size(); ++bit) withBit[bit] = (tags >> bit & 1) * cells;
  }
  std::uint8_t mask() const {  // the bits that any cell has
    std::uint8_t mask = 0;
    for (std::size_t bit = 0; bit < withBit.size(); ++bit) mask |= (withBit[bit] != 0) << bit;
    return mask;
  }
  bool isUncut() const { return withBit[3] != 0; }  // must not be cut: has cells with `keepUncut`
  bool isEmpty() const { return refined == 0 && !isUncut(); }
  SlabCount& operator+=(const SlabCount& other) {
    refined += other.refined;
    for (std::size_t bit = 0; bit < withBit.size(); ++bit) withBit[bit] += other.withBit[bit];
    return *this;
  }
  SlabCount& operator-=(const SlabCount& other) {
    refined -= other.refined;
    for (std::size_t bit = 0; bit < withBit.size(); ++bit) withBit[bit] -= other.withBit[bit];
    return *this;
  }
  friend bool operator==(const SlabCount&, const SlabCount&) = default;
};

// The signature of a box: for each axis the counts of its slabs, from the lowest on. Tasks hand signatures on to each
// other, and with the usual allocator they would wait for one another.
using GridSignatures = std::array<std::vector<SlabCount, tbb::scalable_allocator<SlabCount>>, 3>;

class TaggedCells {
 public:
  // Lines in ascending order. Members are named by their place in the list.
  TaggedCells(std::array<std::vector<double>, 3> lines, const std::vector<ZYNDoubleBox>& members);

  const std::vector<double>& getLines(int axis) const { return lines_[axis]; }
  // The line at a position, or -1.
  int lineAt(int axis, double position) const;
  // The cells that cover a box. A bound on a line is that line; one beyond the grid is in its outermost cell.
  ZYNIntBox cellsOf(const ZYNDoubleBox& box) const;

  // Adds the tags to the cells that lie in members and passes over the others.
  void addTags(const ZYNIntBox& cells, std::uint8_t tags);

  struct Region {
    std::size_t member;
    ZYNIntBox cells;
  };
  // Where the box can hold tags: its part of each member, within the range in which that was tagged. In member order.
  std::vector<Region> taggedRegionsIn(const ZYNIntBox& box) const;
  // The slab counts of a box, from tagged regions in it.
  GridSignatures signatureOf(const ZYNIntBox& box, std::span<const Region> regions) const;

 private:
  struct Member {
    ZYNIntBox cells;
    ZYNIntBox tagged;  // the range of its cells that holds all tags; not valid without any
    TagTree tags;
  };
  std::vector<Region> membersIn(const ZYNIntBox& box) const;

  std::array<std::vector<double>, 3> lines_;
  std::vector<Member> members_;
  BoxIndex index_;  // of their cells
};
